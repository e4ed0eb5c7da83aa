#pragma once

#include <functional>

#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Services.h"
#include "framework/core/Signal.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "meta/player/LiveOpsTrackingData.h"

class LiveOpsInputData;
class LiveOpsQueueData;

/// Turns messages from outside into events: keeps the messages until the game has a moment for them
/// (`Flush`), starts their events, shows their prompts, and ends each event when its time has come. While an
/// event runs it may replace tunable content. `KQLiveOpsManager` tells where all that is kept and shown. Main
/// thread only.
class LiveOpsManager : public IAsyncInitializable,
                       public ILiveOpsVariableDatabase,
                       public ILiveOpsVariableProvider {
 public:
  static constexpr int ScheduleUpdateMs = 1000;

  /// Null while there is none.
  static LiveOpsManager* Instance() { return Services::Get<LiveOpsManager>(); }
  ~LiveOpsManager() override;
  void AsyncInitialize(std::function<void()> callback) override;

  // Messages.
  /// One whose key waits already changes nothing.
  void Queue(const LiveOpsInputData& message);
  bool HasPendingMessages() const;
  /// Starts the events of the messages that wait for this moment of the game, which may open popups; empty:
  /// of all. Those whose event isn't known yet wait for the next downloaded content.
  void Flush(const std::string& trigger);
  /// New content was put in place.
  void ApplyDownloadedContent(bool didChange, const std::function<void()>& done);

  // Events.
  /// Null when there is none, or when it can't be read.
  std::shared_ptr<LiveOpsEventProfile> GetLiveOpsEventForId(const LiveOpsEventIdentifier& id);
  /// For developers: takes the place of the event's file.
  void Cache(const LiveOpsEventIdentifier& id, std::shared_ptr<LiveOpsEventProfile> profile);
  void ResetCache();
  std::vector<LiveOpsEventTracker> GetActiveEvents();
  /// As it is now; its data is null when the event isn't running.
  LiveOpsEventTracker GetTracker(const LiveOpsEventIdentifier& id);
  /// It is over, or never was.
  bool IsEventInvalidated(const LiveOpsEventIdentifier& id);
  /// The player got everything that there is: in the whole event, or in the prompt that the tracker names.
  static bool IsSilenced(const LiveOpsEventTracker& tracker);
  /// Views of events have something to change.
  virtual void DidSilenceEvent() {}
  /// Ends it.
  void InvalidateEvent(LiveOpsEventTracker tracker);
  /// Ends the event with this `LiveOpsEventData::UniqueId`, if it still runs, or an event without a record by
  /// its key.
  void EndRun(const std::string& uniqueId);
  /// Opens a prompt of a running event once more. False: there was nothing to open.
  bool ShowActiveEventMessage(const LiveOpsEventIdentifier& id);
  /// Something is given in this frame, for the running event's step of that id. False: it was given before.
  bool RecordPayment(const std::string& id, const std::vector<RewardGrant>& rewards);
  /// Gives a reward of an event. A box is shown to the player now, or else waits until the game shows it.
  void GiveReward(const RewardGrant& reward, const std::string& source, bool isBoxShown);
  /// Gives what the player hasn't asked for, and has the message tell of it at the next quiet moment.
  void GivePrizes(const LiveOpsEventIdentifier& message, const std::vector<RewardGrant>& rewards);
  /// The player takes what a prompt offered, in this frame.
  void DidClaimRewards(const LiveOpsEventTracker& tracker);
  /// The prompt went away before the player could take anything.
  void OfferRewardsAgain(const LiveOpsEventIdentifier& id);

  /// Each frame; does something once in a second.
  bool UpdateAllEvents();

  // As a provider of content.
  bool IsReady() const override { return true; }
  int GetPriority() const override { return 1; }
  OrderedMap<std::string, std::string> GetVariableKeys() override;
  std::optional<std::shared_ptr<LiveOpsVariableProfile>> GetVariableProfileForKey(
      const LiveOpsEventIdentifier& id) override;

 protected:
  /// What the player has to do with events. The document is exchanged now and then: asked for each time.
  virtual LiveOpsTrackingData& ActiveData() const = 0;
  virtual LiveOpsQueueData& QueuedData() const = 0;
  /// A message joined the queue, and nobody will send it a second time.
  virtual void KeepQueue() = 0;
  /// The text of an event's file.
  virtual std::optional<std::string> ReadEvent(const std::string& eventId) = 0;
  /// An event was read and is valid.
  virtual void DidReadEvent(const LiveOpsEventProfile& event) const {}
  /// False: no popup was shown.
  virtual bool ShowMessagePopup(const LiveOpsEventTracker& tracker,
                                const std::shared_ptr<LiveOpsPrompt>& prompt) = 0;
  virtual void RecordDidViewMessage(const LiveOpsEventTracker& tracker);
  /// No event's time ends meanwhile: what began in time counts for it.
  virtual bool IsLevelRunning() const { return false; }

 private:
  using ProfilePtr = std::shared_ptr<LiveOpsEventProfile>;
  void HandleMissingProfileDuringFlush(const LiveOpsInputData& message, const std::string& eventId,
                                       bool wasDownloadAttempted);
  bool PrepareAndStartMessage(const LiveOpsEventIdentifier& id, const LiveOpsInputData* message,
                              ProfilePtr profile);
  /// For the log: the reason why something didn't start; empty when it did.
  using Refusal = std::string;
  Refusal StartMessage(LiveOpsEventTracker& tracker, const LiveOpsInputData* message);
  Refusal StartEvent(LiveOpsEventTracker& tracker, const LiveOpsInputData* message);
  void GenerateEvent(LiveOpsEventTracker& tracker);
  Refusal ShowPrompt(LiveOpsEventTracker& tracker);
  void TellOfPrizes();
  /// False: nothing was to be told there.
  bool ForgetPrizes(const LiveOpsEventIdentifier& message);
  bool MayEventsEnd() const;
  bool WasEventPreviouslyInvalidated(const LiveOpsEventIdentifier& id) const;
  /// The event's file isn't there, but may come with the next download.
  bool MayStillArrive(const std::string& eventId) const;
  std::vector<LiveOpsInputData> TakeUnclaimed(const LiveOpsEventIdentifier& id);
  static void AddReceivedMessageDataToEventData(LiveOpsEventData& data, const LiveOpsInputData& message);
  /// The reason is only logged.
  static void RecordError(const std::string& code, const std::string& data, const std::string& reason = "");

  struct UnopenedBox {
    std::string PaymentId, Reward;
  };
  /// Boxes of recorded payments that are about to be given.
  std::vector<UnopenedBox> _unopenedBoxes;
  /// By event id; null for those that can't be had.
  OrderedMap<std::string, ProfilePtr> _cachedEventProfilesByEventId;
  std::vector<std::string> _missingEventProfilesByEventId;
  // Since the last flush.
  bool _didAttemptToDownloadedChanges = false;
  bool _didReceiveDownloadedChanges = false;
  /// A flush has seen new content in this run.
  bool _haveDownloadsArrived = false;
  int64_t _lastSchedule = 0;
  Subscription _everyFrame;
};
