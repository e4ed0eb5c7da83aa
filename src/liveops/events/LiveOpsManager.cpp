/*
 * Runs live events from the incoming message to the last reward. Messages wait in a queue until
 * Flush reads the event's file, starts the event if necessary and shows the prompt.
 * UpdateAllEvents then ends events whose time is up, and InvalidateEvent grants what was earned
 * and remembers that the run is over. ActiveData holds the records and the ids of ended events,
 * QueuedData the waiting and open messages, and the caches what reading each file has shown.
 * Downloads just set flags, so that files are replaced at a flush and not in between.
 */
#include "liveops/events/LiveOpsManager.h"

#include <spdlog/fmt/ranges.h>
#include <cmath>

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/content/LiveOpsAnalytics.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/profiles/ReadingFile.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/Guid.h"
#include "framework/values/ListUtils.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/MissionLifecycle.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/LiveOpsMissionService.h"
#include "liveops/events/MessageDate.h"
#include "liveops/events/RewardLiveOps.h"
#include "meta/account/AccountData.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/TimedReward.h"
#include "meta/social/SocialService.h"

namespace {

const Logger logger("LiveOpsManager");
using Events = KQAnalyticsEventOptions;
using Parameters = KQAnalyticsParameterOptions;

/// Returns the identifier of the event without a content id.
LiveOpsEventIdentifier WithoutContent(const LiveOpsEventIdentifier& id) {
  // The record and the variables belong to the event and not to one of its messages, so their keys
  // must not contain a content id.
  return LiveOpsEventIdentifier(id.EventId, "", id.VariantId);
}

void AddOnce(std::vector<std::string>& list, const std::string& text) {
  if (!ListUtils::Contains(list, text)) list.push_back(text);
}

/// Returns whether the prompt has a button for rewards.
bool OffersRewards(const LiveOpsPrompt* prompt) {
  // Null and prompts without buttons end up as a null pointer here, and so as false.
  const auto* simple = dynamic_cast<const SimpleLiveOpsPrompt*>(prompt);
  return simple && std::ranges::any_of(simple->Buttons, [](const LiveOpsPromptButton& button) {
           return dynamic_cast<const RewardLiveOpsPromptAction*>(button.Action.get()) != nullptr;
         });
}

/// Notices parts whose class only newer versions of the game know.
class EventReader : public ContentReader {
 public:
  using ContentReader::ContentReader;
  bool HasUnknownParts = false;

 protected:
  // An unknown part doesn't stop the reading. The flag lets GetLiveOpsEventForId set the whole
  // event aside, instead of running it with a part missing.
  std::shared_ptr<Describable> MakeObject(const DeclaredClass& declared, const AnyValue::Map& data) override {
    auto object = ContentReader::MakeObject(declared, data);
    if (!object) HasUnknownParts = true;
    return object;
  }
};

/// Announces the rewards of a withdrawn event, whose own prompt and pictures are gone.
std::shared_ptr<LiveOpsPrompt> MakeEventOverPrompt() {
  auto prompt = std::make_shared<RewardLiveOpsPrompt>();
  prompt->Title.Text = LocalizedText("EVENT_OVER_TITLE", true);
  prompt->Description.Text = LocalizedText("EVENT_OVER_TEXT", true);
  prompt->Image.ImageName = "beach-gift";
  return prompt;
}

}  // namespace

LiveOpsManager::~LiveOpsManager() {
  auto& variables = Services::Need<LiveOpsVariableService>();
  variables.RemoveProvider(this);
  // Clears the pointer only if it still leads here, so that another database that has been set
  // since stays in use.
  if (variables.VariableDatabase == this) variables.VariableDatabase = nullptr;
}

void LiveOpsManager::AsyncInitialize(std::function<void()> callback) {
  _everyFrame = TaskQueue::AddEveryFrameTask([this] { UpdateAllEvents(); });
  auto& variables = Services::Need<LiveOpsVariableService>();
  variables.VariableDatabase = this;
  variables.AddProvider(this);
  // Restores messages with a reward button that were open at the end of the previous run, and messages whose
  // event may have been installed since the last Flush.
  LiveOpsQueueData& queue = QueuedData();
  // Each list is emptied before its messages are queued again. Messages that still can't start go
  // back to the delayed ones at the next Flush.
  for (auto* waiting : {&queue.UnclaimedInputMessages, &queue.DelayedInputMessages}) {
    for (auto& message : std::exchange(*waiting, {})) queue.QueuedInputMessages.push_back(std::move(message));
  }
  SafeInvoke(callback);
}

void LiveOpsManager::Queue(const LiveOpsInputData& message) {
  LiveOpsQueueData& queue = QueuedData();
  // If the message has replaced an outdated one, it is queued in any case. Otherwise a message
  // that is already waiting is ignored, without a second analytics event.
  if (!queue.RemoveOutdated(message) && queue.IsMessageAlreadyQueued(message)) return;
  AnalyticsEventService::Send(Events::MessageReceived, {{Parameters::MessageId, message.MessageKey}});
  queue.QueuedInputMessages.push_back(message);
  KeepQueue();
}

// Delayed messages don't count, because Flush doesn't try them again before new content has
// arrived.
bool LiveOpsManager::HasPendingMessages() const {
  return !QueuedData().QueuedInputMessages.empty() || HasUnannouncedPrizes();
}

bool LiveOpsManager::HasUnannouncedPrizes() const {
  return !QueuedData().UnannouncedPrizes.empty();
}

void LiveOpsManager::ApplyDownloadedContent(bool didChange, const std::function<void()>& done) {
  // An attempt counts only if the content is up to date afterwards. Without the hook, each attempt
  // counts.
  if (!IsContentUpToDate || IsContentUpToDate()) _didAttemptToDownloadedChanges = true;
  if (didChange) _didReceiveDownloadedChanges = true;
  SafeInvoke(done);
}

// Without a trigger, messages of all events may start. With one, only those whose event lists it
// in AllowedTriggers do, and the others stay queued. The order matters: reload files, end
// withdrawn events, announce prizes, start messages, and apply variables at the end.
void LiveOpsManager::Flush(const std::string& trigger) {
  const bool wasAttempted = std::exchange(_didAttemptToDownloadedChanges, false);
  const bool wasReceived = _didReceiveDownloadedChanges;
  // While bundles are missing, changes are applied at each flush, so that withdrawn events end once they have
  // arrived.
  if (wasAttempted) _didReceiveDownloadedChanges = false;
  logger.Trace("Flushing LiveOps Messages: Did Attempt-{0}, Did Download{1}", wasAttempted, wasReceived);
  LiveOpsQueueData& queue = QueuedData();
  std::vector<LiveOpsInputData> messages;
  // New content may include the files that delayed messages wait for, so these are tried again in
  // this flush.
  if (wasReceived) {
    ReloadEvents(wasAttempted);
    messages = std::exchange(queue.DelayedInputMessages, {});
  } else if (wasAttempted) {
    // The attempt has brought nothing new, so waiting longer for missing files is pointless.
    // Messages stay only if their event needs another version.
    std::erase_if(queue.DelayedInputMessages, [this](const LiveOpsInputData& message) {
      return !NeedsOtherVersion(LiveOpsEventIdentifier(message.MessageKey));
    });
  }
  // Must follow ReloadEvents, because with the old cache a withdrawn event would still seem to
  // have its file.
  if (wasAttempted) EndWithdrawnEvents();
  // The loop works on a copy, since Announce may remove prizes from the list through
  // DidClaimRewards.
  if (trigger.empty()) {
    // New gifts are announced as soon as their messages start.
    for (const LiveOpsPrizes& prizes : std::vector(queue.UnannouncedPrizes)) Announce(prizes);
  }
  // The queue is emptied first, because the loop below puts messages back into it, which must wait
  // for a later flush.
  for (auto& message : std::exchange(queue.QueuedInputMessages, {})) messages.push_back(std::move(message));

  bool hasStartedAny = false;
  for (const LiveOpsInputData& message : messages) {
    const LiveOpsEventIdentifier id(message.MessageKey);
    const ProfilePtr profile = GetLiveOpsEventForId(id);
    // Must be asked before the check for null: such events have no usable profile either, and
    // would be handled as missing files.
    if (NeedsOtherVersion(id)) {
      queue.DelayedInputMessages.push_back(message);
    } else if (!profile) {
      HandleMissingProfileDuringFlush(message, id.EventId, wasAttempted);
    } else if (!trigger.empty() && !ListUtils::Contains(profile->AllowedTriggers, trigger)) {
      queue.QueuedInputMessages.push_back(message);
    } else if (PrepareAndStartMessage(id, &message, profile)) {
      logger.Trace("Successful Event {0}", id.Key);
      hasStartedAny = true;
    }
  }
  // Comes after the loop, because events that have just started may bring variables of their own.
  if (wasAttempted || wasReceived || hasStartedAny) {
    logger.Trace("Updating Variables for LiveOps Messages");
    Services::Need<LiveOpsVariableService>().ApplyDownloadedContent(wasReceived);
  }
}

void LiveOpsManager::ReloadEvents(bool isContentUpToDate) {
  // Must be taken before the cache is cleared, since events whose file is gone by now would be
  // left out.
  const std::vector<LiveOpsEventTracker> running = GetActiveEvents();
  ResetCache();
  if (isContentUpToDate) return;
  // Missing files may be part of a bundle that hasn't arrived yet. Until then, events go on with their old
  // ones.
  for (const LiveOpsEventTracker& event : running) {
    // The failed read has cached null, which the old profile replaces. An event that needs another
    // version also stays in _eventsOfOtherVersions, so its messages are still delayed.
    if (!GetLiveOpsEventForId(event.Id)) Cache(event.Id, event.Profile);
  }
}

void LiveOpsManager::EndWithdrawnEvents() {
  const bool isComplete = !IsContentComplete || IsContentComplete();
  for (const auto& data : ActiveData().ActiveEvents.Values()) {
    const LiveOpsEventIdentifier id = data->GetIdentifier();
    // An invalid file counts as present here. UpdateAllEvents ends events with such a file.
    if (FindFile(id) || NeedsOtherVersion(id)) continue;
    // While bundles are missing, the file may be in one of them. Then an event ends only if this
    // device has already had the file during this run, as noted in KnownRuns. The tracker gets an
    // empty event, so no extension is called, but earned rewards are still granted.
    if (isComplete || ListUtils::Contains(QueuedData().KnownRuns, data->UniqueId))
      InvalidateEvent(LiveOpsEventTracker(id, nullptr, data));
  }
}

void LiveOpsManager::HandleMissingProfileDuringFlush(const LiveOpsInputData& message,
                                                     const std::string& eventId, bool wasDownloadAttempted) {
  LiveOpsQueueData& queue = QueuedData();
  // The profile is also null for files that can't be parsed or are invalid. Their messages are
  // dropped here without a second error, since reading the file has already recorded one.
  if (!ListUtils::Contains(_missingEventProfilesByEventId, eventId) ||
      queue.IsMessageAlreadyQueued(message)) {
    return;
  }
  // Once the content is up to date, a missing file won't turn up by waiting, so the message is
  // dropped. Before that, it waits for the next download.
  if (wasDownloadAttempted) return RecordError("Failed to Find", eventId);
  queue.DelayedInputMessages.push_back(message);
}

std::shared_ptr<LiveOpsEventProfile> LiveOpsManager::GetLiveOpsEventForId(const LiveOpsEventIdentifier& id) {
  // A cached null counts as known too, so a missing or broken file isn't read again before the
  // cache is reset.
  if (const ProfilePtr* known = _cachedEventProfilesByEventId.Find(id.EventId)) return *known;
  ProfilePtr profile;
  if (const auto text = ReadEvent(id.EventId)) {
    const ReadingFile file("LiveOps/Actions/" + id.EventId + ".json");
    bool isNewer = false;
    profile = Parse(*text, isNewer);
    if (!profile) {
      RecordError("Failed to Parse", id.EventId);
    } else if (isNewer) {
      RecordError("Needs a newer version of the game", id.EventId);
      // Stores no profile, because parts of it are missing. An event that merely lacks matching
      // content keeps its profile in this map, so that UpdateAllEvents can tell when its time is
      // up.
      _eventsOfOtherVersions.Set(id.EventId, nullptr);
      profile = nullptr;
    } else if (const std::string invalid = profile->FindInvalidPart(); !invalid.empty()) {
      RecordError("Failed to Validate", id.EventId, invalid);
      // Callers get null, but FindFile still finds the profile here, for ending the event and
      // announcing its prizes.
      _invalidEventProfilesByEventId.Set(id.EventId, std::exchange(profile, nullptr));
    } else if (!DidReadEvent(*profile)) {
      RecordError("Needs content of another version", id.EventId);
      _eventsOfOtherVersions.Set(id.EventId, std::exchange(profile, nullptr));
    }
  } else if (!ListUtils::Contains(_missingEventProfilesByEventId, id.EventId)) {
    _missingEventProfilesByEventId.push_back(id.EventId);
  }
  // The content of events is checked only once the game is ready. Until then, their files are read again.
  if (!profile || IsReady()) _cachedEventProfilesByEventId.Set(id.EventId, profile);
  return profile;
}

LiveOpsManager::ProfilePtr LiveOpsManager::Parse(const std::string& text, bool& isNewer) {
  // Malformed text must not stop the game. The log names the file through the ReadingFile that the
  // caller has created, and the caller gets null.
  try {
    const AnyValue value = ParseJson(text);
    EventReader reader(value, ProfileParser::GetConverters());
    ProfilePtr event;
    reader.Visit(event);
    reader.ReportUnknown();
    isNewer = reader.HasUnknownParts;
    return event;
  } catch (const std::exception& error) {
    logger.Error("{}: {}", ReadingFile::Name(), error.what());
    return nullptr;
  }
}

bool LiveOpsManager::NeedsOtherVersion(const LiveOpsEventIdentifier& id) {
  // Called for its side effect: reading the file enters the event in _eventsOfOtherVersions if it
  // belongs there.
  GetLiveOpsEventForId(id);
  return _eventsOfOtherVersions.Contains(id.EventId);
}

// Also returns events that were read but are invalid, unlike GetLiveOpsEventForId. Missing files
// and those for another version give null.
LiveOpsManager::ProfilePtr LiveOpsManager::FindFile(const LiveOpsEventIdentifier& id) {
  const ProfilePtr event = GetLiveOpsEventForId(id);
  return event ? event : _invalidEventProfilesByEventId.Get(id.EventId);
}

void LiveOpsManager::Cache(const LiveOpsEventIdentifier& id, std::shared_ptr<LiveOpsEventProfile> profile) {
  _cachedEventProfilesByEventId.Set(id.EventId, std::move(profile));
}

// The caches must be cleared together. An id left in _eventsOfOtherVersions, for example, would go
// on delaying messages although the new file is usable.
void LiveOpsManager::ResetCache() {
  _cachedEventProfilesByEventId.Clear();
  _invalidEventProfilesByEventId.Clear();
  _missingEventProfilesByEventId.clear();
  _eventsOfOtherVersions.Clear();
}

// Leaves out records without a usable file. Records whose time is up are still included until
// UpdateAllEvents ends them.
std::vector<LiveOpsEventTracker> LiveOpsManager::GetActiveEvents() {
  std::vector<LiveOpsEventTracker> events;
  for (const auto& data : ActiveData().ActiveEvents.Values()) {
    const LiveOpsEventIdentifier id = data->GetIdentifier();
    if (auto profile = GetLiveOpsEventForId(id)) events.emplace_back(id, std::move(profile), data);
  }
  return events;
}

LiveOpsEventTracker LiveOpsManager::GetTracker(const LiveOpsEventIdentifier& id) {
  return LiveOpsEventTracker(id, GetLiveOpsEventForId(id), ActiveData().GetActiveEventForIdentifier(id));
}

bool LiveOpsManager::WasEventPreviouslyInvalidated(const LiveOpsEventIdentifier& id) const {
  const LiveOpsTrackingData& player = ActiveData();
  const auto data = player.GetActiveEventForIdentifier(id);
  // An event id in the list rules out every further run, while a unique id rules out just that
  // run. The latter matters if the player's data still contains, or contains again, the record of
  // a run that has ended.
  return ListUtils::Contains(player.InvalidatedEventIds, id.EventId) ||
         (data && ListUtils::Contains(player.InvalidatedUniqueIds, data->UniqueId));
}

bool LiveOpsManager::IsEventInvalidated(const LiveOpsEventIdentifier& id) {
  const ProfilePtr profile = GetLiveOpsEventForId(id);
  if (!profile || WasEventPreviouslyInvalidated(id)) return true;
  // A premium event that hasn't started counts as invalidated too. Other events store no record,
  // so its absence says nothing about them.
  return profile->IsPremiumEvent(id) && !ActiveData().GetActiveEventForIdentifier(id);
}

bool LiveOpsManager::IsSilenced(const LiveOpsEventTracker& tracker) {
  if (tracker.Data && tracker.Data->IsSilenced(*tracker.Profile)) return true;
  // The prompt depends on the content id, so one message of an event may be spent while another
  // can still be shown.
  const auto prompt = tracker.Profile->GetMessagePrompt(tracker.Id);
  return prompt && prompt->IsSpent(tracker);
}

bool LiveOpsManager::ShowActiveEventMessage(const LiveOpsEventIdentifier& id) {
  ProfilePtr profile = GetLiveOpsEventForId(id);
  const LiveOpsEventTracker event = GetTracker(id);
  // Passes no message, so the prompt is neither queued again nor offered again in the next run.
  return profile && event.Data && !IsSilenced(event) &&
         PrepareAndStartMessage(id, nullptr, std::move(profile));
}

bool LiveOpsManager::PrepareAndStartMessage(const LiveOpsEventIdentifier& id, const LiveOpsInputData* message,
                                            ProfilePtr profile) {
  LiveOpsEventTracker tracker(id, std::move(profile), ActiveData().GetActiveEventForIdentifier(id));
  const Refusal refusal = StartMessage(tracker, message);
  if (!refusal.empty()) RecordError("Failed to Start", id.Key, refusal);
  return refusal.empty();
}

// An empty result means that there is no error to report, not that a prompt was shown: messages of
// ended or silenced events return it as well.
LiveOpsManager::Refusal LiveOpsManager::StartMessage(LiveOpsEventTracker& tracker,
                                                     const LiveOpsInputData* message) {
  if (Refusal refusal = StartEvent(tracker, message); !refusal.empty()) return refusal;
  // The record may belong to a run that UpdateAllEvents hasn't ended yet, or the message itself
  // may have set an end that has passed.
  if (message && tracker.Data && !tracker.Data->IsActive(*tracker.Profile)) {
    // A message that ends its event has nothing to show. Others start the event again once it has ended.
    if (message->EventEndTimerOverride.empty()) QueuedData().QueuedInputMessages.push_back(*message);
    return "";
  }
  // Must follow StartEvent, which may have created the record that this check looks at.
  if (IsSilenced(tracker)) return "";
  // A message without a content id can start an event or change its end without showing anything.
  if (tracker.Id.HasContent()) {
    if (Refusal refusal = ShowPrompt(tracker); !refusal.empty()) return refusal;
  }
  // Rewards that weren't collected before the application ended are offered again in the next run.
  const auto prompt = tracker.Profile->GetMessagePrompt(tracker.Id);
  if (message && OffersRewards(prompt.get())) {
    LiveOpsInputData unclaimed = *message;
    // Ties the stored message to this run. In the next session, StartEvent refuses it if that run
    // is over, instead of starting a new one for it.
    if (tracker.Data) unclaimed.Run = tracker.Data->UniqueId;
    QueuedData().UnclaimedInputMessages.push_back(std::move(unclaimed));
  }
  RecordDidViewMessage(tracker);
  return "";
}

// Leaves the event's record in the tracker, either the running one or a new one. Events without a
// timer succeed without a record.
LiveOpsManager::Refusal LiveOpsManager::StartEvent(LiveOpsEventTracker& tracker,
                                                   const LiveOpsInputData* message) {
  if (WasEventPreviouslyInvalidated(tracker.Id)) return "the event is over for this player";
  // The message was kept from an earlier session and belongs to one run. It must neither start
  // another one nor change its end.
  if (message && !message->Run.empty()) {
    const bool isRunning = tracker.Data && tracker.Data->UniqueId == message->Run;
    return isRunning ? "" : "the event has ended since the message was shown";
  }
  if (tracker.Data) {
    // The event goes on as it is, and the message can change no more than its end.
    if (message) AddReceivedMessageDataToEventData(*tracker.Data, *message);
    return "";
  }
  if (!tracker.Profile->IsPremiumEvent(tracker.Id)) return "";
  GenerateEvent(tracker);
  if (tracker.Data) {
    // Applied before the check below, so that a message whose own end has passed doesn't start the
    // event.
    if (message) AddReceivedMessageDataToEventData(*tracker.Data, *message);
    tracker.Data->UniqueId = MakeRunId(tracker.Id.EventId);
    // Copied into the record because the file may be withdrawn before the event ends, and
    // InvalidateEvent then has no timer to ask.
    tracker.Data->IsOnlyRun = tracker.Data->GetTimer(*tracker.Profile)->OnlyAllowPremiumTimerToBeSeenOnce;
  }
  if (!tracker.Data || !tracker.Data->IsActive(*tracker.Profile)) {
    const bool isLate = tracker.Data != nullptr;
    // The event isn't in ActiveEvents yet, so no rewards are granted. A late run is still recorded
    // as over, and an event that may run only once won't be tried again.
    InvalidateEvent(tracker);
    return isLate ? "the event's time is up" : "an extension of the event refused to start";
  }
  // Extensions get the tracker by reference, so the record that is stored next includes what they
  // have changed.
  for (const auto& extension : tracker.Profile->GetAllExtensionsForEvent(tracker.Id)) {
    extension->StartEvent(tracker);
  }
  ActiveData().ActiveEvents.Set(tracker.Id.EventId, tracker.Data);
  // The event's first message may give a box that only its own content has.
  if (!tracker.Profile->Variables.empty())
    Services::Need<LiveOpsVariableService>().TriggerUpdate(LiveOpsVariableService::TriggerPointAlways);
  return "";
}

// Finds the first run that hasn't ended. If runs 0 and 1 of "gift" are over, the id is the hash of
// "gift 2". Without a clock or random part in the text, two devices with the same list of ended
// runs give the next run the same id.
std::string LiveOpsManager::MakeRunId(const std::string& eventId) const {
  for (int run = 0;; ++run) {
    std::string id = HashToId(fmt::format("{} {}", eventId, run));
    if (!ListUtils::Contains(ActiveData().InvalidatedUniqueIds, id)) return id;
  }
}

// Asks the extensions in the order of the file, regardless of GetPriority. The first to supply a
// record ends the search, and a refusal leaves the tracker without one. If none does either, a
// plain record is made that starts now.
void LiveOpsManager::GenerateEvent(LiveOpsEventTracker& tracker) {
  const std::string key = WithoutContent(tracker.Id).Key;
  for (const auto& extension : tracker.Profile->GetAllExtensionsForEvent(tracker.Id)) {
    if (!extension->GenerateEvent(key, tracker)) {
      tracker.Data = nullptr;
      return;
    }
    if (tracker.Data) return;
  }
  tracker.Data = std::make_shared<LiveOpsEventData>();
  tracker.Data->Key = key;
  tracker.Data->PersonalStartTime = TimeUtils::GetTimeNowInMilliseconds();
}

void LiveOpsManager::AddReceivedMessageDataToEventData(LiveOpsEventData& data,
                                                       const LiveOpsInputData& message) {
  // "IGNORE" removes an earlier override, so that the timer of the file applies again. A date
  // replaces the override. Text that can't be read leaves it unchanged, as does an empty one, but
  // without a warning.
  if (message.EventEndTimerOverride == "IGNORE") {
    data.OverrideEndTime = 0;
  } else if (const auto end = ReadMessageDate(message.EventEndTimerOverride)) {
    data.OverrideEndTime = *end;
  } else if (!message.EventEndTimerOverride.empty()) {
    logger.Warn("the message {0} has an end that can't be read: \"{1}\" isn't like \"12-31-2030 18:00 Z\"",
                message.MessageKey, message.EventEndTimerOverride);
  }
}

LiveOpsManager::Refusal LiveOpsManager::ShowPrompt(LiveOpsEventTracker& tracker) {
  const auto prompt = tracker.Profile->GetMessagePrompt(tracker.Id);
  if (!prompt) {
    return fmt::format("the event has no prompt \"{}\" (valid: {})", tracker.Id.ContentId,
                       fmt::join(tracker.Profile->PromptsById.Keys(), ", "));
  }
  // Gifts take another way: GiveGift first gives the rewards, and then Announce starts and shows
  // the prompt.
  if (dynamic_cast<const RewardLiveOpsPrompt*>(prompt.get())) return GiveGift(tracker);
  if (!prompt->StartPrompt(tracker)) return "an action of the prompt refused to start";
  const auto immediate = std::dynamic_pointer_cast<EmptyLiveOpsPrompt>(prompt);
  // Every other kind of prompt needs a popup. An EmptyLiveOpsPrompt has none and runs its action
  // at once.
  if (!immediate) return ShowMessagePopup(tracker, prompt) ? "" : "the prompt has nothing to show";
  immediate->Action->StartAction(tracker, nullptr);
  return "";
}

void LiveOpsManager::RecordDidViewMessage(const LiveOpsEventTracker& tracker) {
  ActiveData().AddMessage(tracker.Id.Key);
  AnalyticsEventService::Send(Events::MessagesView, {{Parameters::MessageId, tracker.Id.Key}});
}

// The cache keeps null for each event that is moved, so its file isn't read again. The event stays
// invalid until ResetCache, even if the cause goes away.
void LiveOpsManager::RejectInvalidEvents() {
  for (auto& [id, profile] : _cachedEventProfilesByEventId) {
    if (profile && !profile->FindInvalidPart().empty())
      _invalidEventProfilesByEventId.Set(id, std::exchange(profile, nullptr));
  }
}

// Runs every frame, but does its work just once per ScheduleUpdateMs and only when the game is
// ready. Returns whether it did.
bool LiveOpsManager::UpdateAllEvents() {
  if (!IsReady()) return false;
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  // The clock may have been set back.
  if (std::abs(now - _lastSchedule) < ScheduleUpdateMs) return false;
  _lastSchedule = now;
  // Asked once for the whole pass, because MayEventsEnd remembers the state of the level. A second
  // call would lose the wait after a level's end.
  const bool mayEnd = MayEventsEnd();
  const ISocialService* social = SocialService::Instance();
  const bool isConnected = social && social->IsLoggedIntoFacebook();
  // Connecting makes events invalid that ask for it.
  if (std::exchange(_wasConnected, isConnected) != isConnected) RejectInvalidEvents();
  for (const auto& data : ActiveData().ActiveEvents.Values()) {
    const LiveOpsEventIdentifier id = data->GetIdentifier();
    // The file may be an invalid one, while profile is null then. Such an event is ended below,
    // and its valid extensions still take part in that.
    ProfilePtr profile = GetLiveOpsEventForId(id), file = FindFile(id);
    // Events without their content end in time, so that players get the rewards that they have earned.
    const ProfilePtr waiting = _eventsOfOtherVersions.Get(id.EventId);
    // Before its time is up, such an event is skipped below, unless ReloadEvents has kept an old
    // profile for it.
    if (waiting && !data->IsActive(*waiting)) profile = file = waiting;
    LiveOpsEventTracker tracker(id, file, data);
    const bool wasEnded = WasEventPreviouslyInvalidated(id);
    // The player's record may arrive before the event's file. See `EndWithdrawnEvents`.
    if (!file && !wasEnded) continue;
    // Remembers that this device has had the file during this run, which allows EndWithdrawnEvents
    // to end it even while bundles are missing.
    if (profile && !ListUtils::Contains(QueuedData().KnownRuns, data->UniqueId)) {
      QueuedData().KnownRuns.push_back(data->UniqueId);
      // Another device of the player may have started the event. If it is over, its rewards may still be
      // boxes that only its own content has.
      if (!profile->Variables.empty())
        Services::Need<LiveOpsVariableService>().TriggerUpdate(LiveOpsVariableService::TriggerPointImmediate);
    }
    // Before the event ends, messages that still wait for a flush get the chance to extend it.
    if (profile && !wasEnded && !data->IsActive(*profile)) {
      ApplyWaitingEnds(id, profile, data);
      // Another message may still be on its way. With an end of 5000 and messages complete until
      // 4000, the event waits; once they are complete until 5000, it may end.
      if (MessagesCompleteUntil && data->GetInvalidationTime(*profile) > MessagesCompleteUntil()) continue;
    }
    // Asks for the activity again, since a waiting message may have moved the end.
    if (!profile || !data->IsActive(*profile) || wasEnded) {
      // If events may not end now, the record stays and a later update tries again. Meanwhile its
      // extensions aren't updated.
      if (mayEnd) InvalidateEvent(tracker);
      continue;
    }
    for (const auto& extension : profile->GetAllExtensionsForEvent(id)) extension->UpdateEvent(tracker);
  }
  return true;
}

void LiveOpsManager::ApplyWaitingEnds(const LiveOpsEventIdentifier& id, const ProfilePtr& profile,
                                      const std::shared_ptr<LiveOpsEventData>& data) {
  const LiveOpsQueueData& queue = QueuedData();
  // Later messages overwrite the end that earlier ones have set, so queued messages win over
  // delayed ones. Both stay in their lists, and Flush handles them as usual.
  for (const auto* messages : {&queue.DelayedInputMessages, &queue.QueuedInputMessages}) {
    for (const LiveOpsInputData& message : *messages) {
      const LiveOpsEventTracker announced(LiveOpsEventIdentifier(message.MessageKey), profile, data);
      // If the player has finished this run, the message starts the next one.
      if (announced.Id.EventId == id.EventId && message.Run.empty() && !IsSilenced(announced))
        AddReceivedMessageDataToEventData(*data, message);
    }
  }
}

std::vector<RewardGrant> LiveOpsManager::RecordPayment(const std::string& id,
                                                       const std::vector<RewardGrant>& rewards) {
  GoodsRecords& payments = ActiveData().Payments;
  // A payment counts once. If the same id is reported again, the empty list keeps the caller from
  // giving the rewards twice.
  if (payments.Contains(id)) return {};
  payments.AddPayment(id, rewards);
  return MysteryBoxModule::OfPayment(id, rewards);
}

// Timed rewards that the player hasn't taken yet are kept by the box module. Other rewards that
// aren't boxes go to the RewardablesManager. Boxes are opened here, but shown only if isTaken is
// set.
void LiveOpsManager::GiveReward(const RewardGrant& reward, const std::string& source, bool isTaken) {
  auto& manager = Services::Need<RewardablesManager>();
  const auto boxes = manager.GetModule<MysteryBoxModule>();
  if (boxes && !isTaken && TimedReward::IsTimed(reward.Id)) return boxes->Keep(reward);
  if (!boxes || !boxes->DoesSupportRewardable(reward.Id)) return manager.Reward(reward, source);
  const MysteryBoxRewardResultPtr box = boxes->Open(reward.Id, source, reward.BoxId);
  // A box that can't be opened now is kept, so that the player doesn't lose it.
  if (!box) return boxes->Keep(reward);
  // Boxes bypass RewardablesManager::Reward, so missions must be told about them here.
  Services::Need<KQMissionLifecycle>().CountReward(reward, source);
  if (isTaken) boxes->Show(box);
}

// Events don't expire during a level, or while the player is collecting a mission's reward.
bool LiveOpsManager::MayEventsEnd() {
  // The result of a level is recorded a few frames after its end, so events wait for the next update.
  const bool wasLevelRunning = std::exchange(_wasLevelRunning, IsLevelRunning());
  // If three calls find a level running, then ended, then still ended, the results are false,
  // false and true, provided that no mission's reward blocks it.
  return !_wasLevelRunning && !wasLevelRunning &&
         !Services::Need<LiveOpsMissionService>().ShouldBlockMissionRewarding;
}

void LiveOpsManager::GivePrizes(const LiveOpsEventIdentifier& message,
                                const std::vector<RewardGrant>& rewards) {
  for (const RewardGrant& reward : rewards) {
    GiveReward(reward, LiveOpsMessageEntryPointOptions::MessageReward, false);
  }
  // The rewards are already given at this point. The entry stays until DidClaimRewards, so that a
  // flush can announce them again if the player hasn't seen them.
  QueuedData().UnannouncedPrizes.push_back({message.Key, rewards});
}

LiveOpsManager::Refusal LiveOpsManager::GiveGift(const LiveOpsEventTracker& tracker) {
  const auto source = tracker.Profile->GetExtension<IRewardableMessageExtension>(tracker.Id);
  const auto rewards = source ? source->GrantRewards(tracker) : std::vector<RewardGrant>();
  // GrantRewards returns nothing for one-time rewards that were already granted, so a repeated
  // message ends here with a refusal.
  if (rewards.empty()) return "there are no rewards to give";
  GivePrizes(tracker.Id, rewards);
  Announce({tracker.Id.Key, rewards});
  return "";
}

void LiveOpsManager::Announce(const LiveOpsPrizes& prizes) {
  const LiveOpsEventIdentifier id(prizes.MessageKey);
  // The prompt of an invalid event is good enough to announce rewards, hence FindFile.
  const ProfilePtr event = FindFile(id);
  auto prompt = event ? event->GetMessagePrompt(id) : nullptr;
  // The event's file may have changed since. A prompt of another class wouldn't show the rewards, and would
  // open again and again.
  if (!std::dynamic_pointer_cast<RewardLiveOpsPrompt>(prompt)) prompt = MakeEventOverPrompt();
  // The popup gets a temporary event that contains just the stored rewards. With the real one, it
  // would ask for the next rewards, which may be others or none.
  const auto given = std::make_shared<LiveOpsEventProfile>();
  given->Extensions.emplace_back().Default = std::make_shared<GivenRewardsExtension>(prizes.Rewards);
  LiveOpsEventTracker tracker(id, given);
  // If nothing can be shown, the prizes count as announced. Otherwise each flush without a trigger
  // would try again.
  if (!prompt->StartPrompt(tracker) || !ShowMessagePopup(tracker, prompt)) DidClaimRewards(id);
}

void LiveOpsManager::DidClaimRewards(const LiveOpsEventIdentifier& message) {
  ForgetOpenMessage(message);
  const auto isAnnounced = [&](const LiveOpsPrizes& prizes) { return prizes.MessageKey == message.Key; };
  if (std::erase_if(QueuedData().UnannouncedPrizes, isAnnounced) > 0) {
    const auto boxes = Services::Need<RewardablesManager>().GetModule<MysteryBoxModule>();
    // Boxes appear only after a message that had prizes to announce, not after other messages with
    // rewards.
    if (boxes) boxes->ShowUnclaimed(nullptr);
  }
  DidSilenceEvent();
}

void LiveOpsManager::DidClose(const LiveOpsEventIdentifier& message) {
  // The player has closed the message, so it must not come back in the next run. Nothing is saved
  // if it wasn't in the list.
  if (ForgetOpenMessage(message)) KeepQueue();
}

bool LiveOpsManager::ForgetOpenMessage(const LiveOpsEventIdentifier& message) {
  return std::erase_if(QueuedData().UnclaimedInputMessages, [&](const LiveOpsInputData& open) {
           // Converts the stored key to an identifier first, so that both sides are compared in
           // the same form.
           return LiveOpsEventIdentifier(open.MessageKey).Key == message.Key;
         }) > 0;
}

// Ends a run, or records a start that failed. Extensions are called first, while the record is
// still active, then earned rewards are granted, and only then is the record removed. The tracker
// is a copy, because a missing record is filled in here.
void LiveOpsManager::InvalidateEvent(LiveOpsEventTracker tracker) {
  const std::string& eventId = tracker.Id.EventId;
  if (!tracker.Data) tracker.Data = ActiveData().GetActiveEventForIdentifier(tracker.Id);
  if (tracker.Data) {
    for (const auto& extension : tracker.Profile->GetAllExtensionsForEvent(tracker.Id)) {
      // The profile may come from an invalid file, whose broken extensions must not be called.
      if (extension->IsExtensionValid()) extension->EndEvent(tracker);
    }
    // If the message came too late, the event hasn't started.
    if (ActiveData().ActiveEvents.Contains(eventId)) tracker.Data->GrantEarnedRewards();
    AddOnce(ActiveData().InvalidatedUniqueIds, tracker.Data->UniqueId);
    std::erase(QueuedData().KnownRuns, tracker.Data->UniqueId);
  }
  ActiveData().ActiveEvents.Remove(eventId);
  const auto timer = tracker.Profile->GetExtension<TimedLiveOpsExtension>(tracker.Id);
  // A withdrawn event has an empty profile and so no timer. Then the copy that StartEvent has put
  // into the record decides.
  if (timer ? timer->OnlyAllowPremiumTimerToBeSeenOnce : tracker.Data && tracker.Data->IsOnlyRun) {
    AddOnce(ActiveData().InvalidatedEventIds, eventId);
  }
  // Must follow the removal, because GetVariableKeys goes through the running events and would
  // still claim this event's variables.
  Services::Need<LiveOpsVariableService>().TriggerUpdate(LiveOpsVariableService::TriggerPointImmediate);
  DidSilenceEvent();
}

// Accepts the unique id of a run or the key of an event. A running record with this unique id is
// ended directly.
void LiveOpsManager::EndRun(const std::string& uniqueId) {
  for (const auto& data : ActiveData().ActiveEvents.Values()) {
    if (data->UniqueId != uniqueId) continue;
    const LiveOpsEventIdentifier id = data->GetIdentifier();
    return InvalidateEvent(LiveOpsEventTracker(id, GetLiveOpsEventForId(id), data));
  }
  // Without a separator, this can only be the id of a run. It isn't active any more, so there is
  // nothing to end.
  if (uniqueId.find(LiveOpsEventIdentifier::IdSeparator) == std::string::npos) return;
  const LiveOpsEventIdentifier id(uniqueId);
  const ProfilePtr profile = GetLiveOpsEventForId(id);
  if (!profile) return;
  // An ended event without a record is remembered by its id. Otherwise its next message would start it again.
  if (!profile->IsPremiumEvent(id)) AddOnce(ActiveData().InvalidatedEventIds, id.EventId);
  InvalidateEvent(LiveOpsEventTracker(id, profile));
}

OrderedMap<std::string, std::string> LiveOpsManager::GetVariableKeys() {
  OrderedMap<std::string, std::string> keys;
  for (const LiveOpsEventTracker& event : GetActiveEvents()) {
    for (const auto& [key, group] : event.Profile->Variables) {
      // The event has nothing for its variant, so the variable stays free for another event.
      if (!group.Get(event.Id.VariantId)) continue;
      // The first running event keeps the variable. Later ones that want it are just logged.
      if (!keys.Add(key, WithoutContent(event.Id).Key)) {
        logger.Error("Multiple Events are requesting control of the same variable.");
      }
    }
  }
  std::string list;
  for (const auto& [key, event] : keys) list += "{" + key + " : " + event + "}, ";
  logger.Debug("[Event Manager] Variables requested from LiveOps Event Service: {0}", list);
  return keys;
}

// The ContentId holds the key of a variable here, not the id of a prompt. No value means that the
// event doesn't know the variable, and a null profile that it has nothing for this variant.
std::optional<std::shared_ptr<LiveOpsVariableProfile>> LiveOpsManager::GetVariableProfileForKey(
    const LiveOpsEventIdentifier& id) {
  const ProfilePtr profile = GetLiveOpsEventForId(id);
  const auto* group = profile ? profile->Variables.Find(id.ContentId) : nullptr;
  if (!group) return std::nullopt;
  return group->Get(id.VariantId);
}

// The reason goes to the log only. Analytics receives the code and the data.
void LiveOpsManager::RecordError(const std::string& code, const std::string& data,
                                 const std::string& reason) {
  logger.Warn("[Event Manager] {0}: {1}{2}{3}", code, data, reason.empty() ? "" : ", ", reason);
  AnalyticsEventService::Send(
      LiveOpsAnalytics::Events::MessagesFailure,
      {{BaseAnalytics::Parameters::ErrorCode, code}, {BaseAnalytics::Parameters::Data, data}});
}
