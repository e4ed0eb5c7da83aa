#pragma once

#include <functional>

#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Services.h"
#include "framework/core/Signal.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "meta/player/LiveOpsTrackingData.h"

class LiveOpsInputData;
class LiveOpsPrizes;
class LiveOpsQueueData;

/// Converts external messages to events: queues messages until a suitable moment (`Flush`), starts their
/// events, shows their prompts, and ends expired events. Running events can replace tunable content.
/// `KQLiveOpsManager` implements storage and display. Main thread only.
class LiveOpsManager : public IAsyncInitializable,
                       public ILiveOpsVariableDatabase,
                       public ILiveOpsVariableProvider {
 public:
  static constexpr int ScheduleUpdateMs = 1000;

  /// Returns null if it doesn't exist.
  static LiveOpsManager* Instance() { return Services::Get<LiveOpsManager>(); }
  ~LiveOpsManager() override;
  void AsyncInitialize(std::function<void()> callback) override;

  // Messages
  // `Queue` ignores messages whose key is already queued, unless they have a new end.
  void Queue(const LiveOpsInputData& message);
  bool HasPendingMessages() const;
  /// Returns whether the player hasn't seen the message about granted rewards yet.
  bool HasUnannouncedPrizes() const;
  /// Starts the events of messages for this trigger, which may open popups. An empty trigger means all.
  /// Messages whose event file is missing wait for ApplyDownloadedContent, and are dropped if the file is
  /// still missing then.
  void Flush(const std::string& trigger);
  /// Call it after each successful installation of new content, even if nothing has changed. The next Flush
  /// applies the change.
  void ApplyDownloadedContent(bool didChange, const std::function<void()>& done);
  /// Returns the time up to which all messages have arrived. Events that end later go on until then, since a
  /// message may extend them. Optional.
  std::function<int64_t()> MessagesCompleteUntil;
  /// Returns whether the content is up to date. Until then, messages wait for missing event files, and events
  /// don't count as withdrawn. Optional.
  std::function<bool()> IsContentUpToDate;
  /// Returns whether all bundles on offer are installed, including broken ones and those for later versions
  /// of the game. Until then, running events whose file has never been on this device don't end: they may run
  /// on the player's other devices. Optional.
  std::function<bool()> IsContentComplete;

  // Events
  // Returns null if the event is missing or invalid.
  std::shared_ptr<LiveOpsEventProfile> GetLiveOpsEventForId(const LiveOpsEventIdentifier& id);
  /// For debugging: replaces the event's file.
  void Cache(const LiveOpsEventIdentifier& id, std::shared_ptr<LiveOpsEventProfile> profile);
  void ResetCache();
  std::vector<LiveOpsEventTracker> GetActiveEvents();
  /// Returns the current state. Data is null if the event isn't running or has no record.
  LiveOpsEventTracker GetTracker(const LiveOpsEventIdentifier& id);
  /// Returns whether the event has ended, hasn't started or doesn't exist. Events that never store a record
  /// (see `IsPremiumEvent`) always count as started.
  bool IsEventInvalidated(const LiveOpsEventIdentifier& id);
  /// Returns whether the event or the tracker's prompt is no longer shown, because the player has received
  /// all its rewards.
  static bool IsSilenced(const LiveOpsEventTracker& tracker);
  /// Updates the views after an event has ended or its rewards were received.
  virtual void DidSilenceEvent() {}
  /// Ends the event.
  void InvalidateEvent(LiveOpsEventTracker tracker);
  /// Ends a run of an event, if it is still active. uniqueId: the run's `LiveOpsEventData::UniqueId`, or the
  /// event's key if the run has no record.
  void EndRun(const std::string& uniqueId);
  /// Opens a prompt of a running event. Returns false if it can't be shown.
  bool ShowActiveEventMessage(const LiveOpsEventIdentifier& id);
  /// Records that rewards are granted for this payment id. Returns them; grant them in the same frame, so
  /// that both are part of the same save. Returns none if they were already granted.
  std::vector<RewardGrant> RecordPayment(const std::string& id, const std::vector<RewardGrant>& rewards);
  bool IsPaid(const std::string& id) const { return ActiveData().Payments.Contains(id); }
  /// Grants an event's reward. isTaken: the player has just tapped a button for it. Otherwise mystery boxes
  /// and unlimited items wait in the player's document for `DidClaimRewards`.
  void GiveReward(const RewardGrant& reward, const std::string& source, bool isTaken);
  /// Grants rewards that the player hasn't collected, and shows the message about them at the next suitable
  /// moment.
  void GivePrizes(const LiveOpsEventIdentifier& message, const std::vector<RewardGrant>& rewards);
  /// Call it when the player has collected or seen the rewards of a message, in the same frame.
  void DidClaimRewards(const LiveOpsEventIdentifier& message);
  /// Call it when the player closes a message. The next run then doesn't show it again.
  void DidClose(const LiveOpsEventIdentifier& message);

  /// Runs every frame, but updates the events only once a second. Returns whether it updated them.
  bool UpdateAllEvents();

  // Provider of content variables.
  bool IsReady() const override { return true; }
  int GetPriority() const override { return 1; }
  OrderedMap<std::string, std::string> GetVariableKeys() override;
  std::optional<std::shared_ptr<LiveOpsVariableProfile>> GetVariableProfileForKey(
      const LiveOpsEventIdentifier& id) override;

 protected:
  /// The player's records of events. Part of the player's document, which is replaced by syncs: don't keep
  /// the reference.
  virtual LiveOpsTrackingData& ActiveData() const = 0;
  virtual LiveOpsQueueData& QueuedData() const = 0;
  /// Saves the queue, because messages aren't sent again.
  virtual void KeepQueue() = 0;
  /// Returns the text of an event's file.
  virtual std::optional<std::string> ReadEvent(const std::string& eventId) = 0;
  /// Called after a valid event was read. Returns whether this version of the game has all of its content.
  virtual bool DidReadEvent(const LiveOpsEventProfile& event) const { return true; }
  /// Returns false if no popup was shown.
  virtual bool ShowMessagePopup(const LiveOpsEventTracker& tracker,
                                const std::shared_ptr<LiveOpsPrompt>& prompt) = 0;
  virtual void RecordDidViewMessage(const LiveOpsEventTracker& tracker);
  /// While true, events don't expire, so that the result of the current level counts.
  virtual bool IsLevelRunning() const { return false; }

 private:
  using ProfilePtr = std::shared_ptr<LiveOpsEventProfile>;
  void ReloadEvents(bool isContentUpToDate);
  /// Ends running events without a file. Call it when the content is up to date.
  void EndWithdrawnEvents();
  /// Returns null for invalid text. isNewer: receives whether parts of the event are unknown.
  static ProfilePtr Parse(const std::string& text, bool& isNewer);
  bool NeedsOtherVersion(const LiveOpsEventIdentifier& id);
  /// Returns the event's file, even if it is invalid. Null if it is missing or can't be parsed.
  ProfilePtr FindFile(const LiveOpsEventIdentifier& id);
  void HandleMissingProfileDuringFlush(const LiveOpsInputData& message, const std::string& eventId,
                                       bool wasDownloadAttempted);
  bool PrepareAndStartMessage(const LiveOpsEventIdentifier& id, const LiveOpsInputData* message,
                              ProfilePtr profile);
  /// Reason for not starting an event, for the log. Empty: started.
  using Refusal = std::string;
  Refusal StartMessage(LiveOpsEventTracker& tracker, const LiveOpsInputData* message);
  Refusal StartEvent(LiveOpsEventTracker& tracker, const LiveOpsInputData* message);
  void GenerateEvent(LiveOpsEventTracker& tracker);
  Refusal ShowPrompt(LiveOpsEventTracker& tracker);
  /// Grants a gift, and then shows its message.
  Refusal GiveGift(const LiveOpsEventTracker& tracker);
  /// Extends an event whose time is up if a message with a later end hasn't been shown yet.
  void ApplyWaitingEnds(const LiveOpsEventIdentifier& id, const std::shared_ptr<LiveOpsEventProfile>& profile,
                        const std::shared_ptr<LiveOpsEventData>& data);
  void Announce(const LiveOpsPrizes& prizes);
  /// Returns false if there is no open message with this key and a button for rewards.
  bool ForgetOpenMessage(const LiveOpsEventIdentifier& message);
  /// Moves events that have become invalid since their file was read to `_invalidEventProfilesByEventId`.
  void RejectInvalidEvents();
  /// Call it once per update.
  bool MayEventsEnd();
  bool WasEventPreviouslyInvalidated(const LiveOpsEventIdentifier& id) const;
  static void AddReceivedMessageDataToEventData(LiveOpsEventData& data, const LiveOpsInputData& message);
  /// reason is only logged.
  static void RecordError(const std::string& code, const std::string& data, const std::string& reason = "");

  /// Not random: two devices that start the same event while offline must get the same id, so that its
  /// rewards are granted only once.
  std::string MakeRunId(const std::string& eventId) const;

  /// By event id. Null if the event isn't available.
  OrderedMap<std::string, ProfilePtr> _cachedEventProfilesByEventId;
  /// Files that were rejected. Their running events end: a button for connecting, for example, makes an event
  /// invalid once the player is connected.
  OrderedMap<std::string, ProfilePtr> _invalidEventProfilesByEventId;
  std::vector<std::string> _missingEventProfilesByEventId;
  /// Events whose content this version of the game lacks, or parts of whose file it doesn't know (then null).
  /// They don't open here, but go on for the player's other devices, and their messages wait for an update.
  OrderedMap<std::string, ProfilePtr> _eventsOfOtherVersions;
  /// The content has become up to date since the last flush.
  bool _didAttemptToDownloadedChanges = false;
  /// New content was installed since the last flush with content that was up to date.
  bool _didReceiveDownloadedChanges = false;
  int64_t _lastSchedule = 0;
  // At the last update.
  bool _wasLevelRunning = false;
  bool _wasConnected = false;
  Subscription _everyFrame;
};
