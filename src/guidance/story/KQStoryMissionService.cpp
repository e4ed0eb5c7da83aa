/*
 * Connects deliveries to the player's save, the chat view and the reward popup. Claiming a reward
 * first plays the task's introductory chat if it is still due. Then several rewards, or one that
 * isn't a mystery box, go to the popup, while a single box is granted after a chat with the
 * thanks. Callbacks carry control from step to step: a step with nothing to show runs its callback
 * at once, so that the claim goes on. A chat that is ended early doesn't run its callback, so the
 * reward then stays unclaimed.
 */
#include "guidance/story/KQStoryMissionService.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "guidance/narrative/ChatPageNarrativeExtension.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/popups/DeliveryTaskReward.h"
#include "presentation/popups/MissionPopups.h"

namespace {
const Logger logger("KQStoryMissionService");

/// Shows the text in a speech bubble, and then runs onDone. Without a view, character or text, only runs
/// onDone.
void Say(const LocalizedText& text, const std::optional<StaticSpineCharacterDisplayData>& character,
         const std::function<void()>& onDone) {
  DeliveryNarrativeViewManager* view = DeliveryNarrativeViewManager::Instance();
  // Here onDone runs before Say returns, whereas after a chat it runs some frames later. Callers
  // must cope with both.
  if (!view || !character || text.DefaultTitle.empty()) return SafeInvoke(onDone);
  const auto page = std::make_shared<ChatPageNarrativeExtension>();
  page->ChatDataInOrder.emplace_back();
  page->ChatDataInOrder.back().CharacterDisplayData = *character;
  page->ChatDataInOrder.back().Text = text;
  const auto step = std::make_shared<NarrativeStep>();
  step->AddExtension(page);
  // A sequence of one step with one page lets the thanks use the same player as the chats from the
  // content.
  const auto story = std::make_shared<MissionNarrativeSequence>();
  story->Steps.push_back(step);
  // In the next frame: the end of another chat may have called this, and would also end the new one.
  view->Delay([view, story, onDone] { view->RunNarrativeSequence(story, onDone); }, 0);
}

}  // namespace

StoryMissionSaveData& KQStoryMissionService::SaveData() const {
  return Services::Need<PlayerManager>().PlayerData().StoryMissionSave;
}

void KQStoryMissionService::GivePlayerRewards(const std::vector<RewardGrant>& rewards,
                                              std::function<bool()> mayGrant, Action onDone) {
  // The task may have been completed before the player has seen its introductory chat.
  ShowNarrativeForActiveMission([=, this] { ShowRewards(rewards, mayGrant, onDone); });
}

void KQStoryMissionService::ShowRewards(const std::vector<RewardGrant>& rewards,
                                        std::function<bool()> mayGrant, Action onDone) {
  const ChainMissionProgress* chain = GetActiveChainMission();
  std::optional<StaticSpineCharacterDisplayData> character;
  LocalizedText thanks;
  if (chain && chain->Data) {
    character = chain->Data->CharacterData;
    // The index still points to the completed task, because ContinueAfterReward moves on only
    // after the reward has been granted. Hence the thanks belong to the task being paid.
    thanks = chain->Data->NarrativeMissions.at(static_cast<size_t>(chain->IndexOfActiveMission())).Thanks;
  }
  // Only a box on its own takes the direct path. A box together with coins makes two rewards, so
  // both go to the popup.
  const bool isBox = rewards.size() == 1 && rewards[0].Id.find("mystery_") != std::string::npos;
  if (!isBox) {
    DeliveryTaskReward reward{rewards, thanks.GetText(), character, std::move(mayGrant)};
    MissionPopups::OpenDeliveryTaskRewardPopup(std::move(reward), std::move(onDone));
    return;
  }
  // A mystery box opens its own popup, which doesn't name the delivery. The thanks before it do.
  Say(thanks, character, [=] {
    // Asked at the last moment, since mayGrant also marks the task as rewarded and records the
    // payment. It returns false if the task was replaced or paid during the chat, and then nothing
    // is granted.
    if (!mayGrant()) return SafeInvoke(onDone);
    Services::Need<RewardablesManager>().RewardAll(rewards, CollectionSourceOptions::DeliveryTask, onDone);
  });
}

bool KQStoryMissionService::IsRewardPending() const {
  const PlayerData& player = Services::Need<PlayerManager>().PlayerData();
  return std::ranges::any_of(player.UnclaimedBoxes, [&](const MysteryBoxRewardResultPtr& box) {
    // A box counts only if its id is among the payments of deliveries. While such a box is
    // unclaimed, ContinueAfterReward doesn't activate the next task.
    return player.StoryMissionSave.Payments.Contains(box->Id);
  });
}

void KQStoryMissionService::ShowNarrativeForActiveMission(Action onDone) {
  DeliveryNarrativeViewManager* view = DeliveryNarrativeViewManager::Instance();
  // A positive answer also means that the chain, its definition, the task at this index and its
  // chat exist, so the lines below use them without checks.
  if (!view || !ShouldShowNarrativeForActiveChainMission()) return SafeInvoke(onDone);
  const ChainMissionProgress& chain = *GetActiveChainMission();
  // The id and the index are copied for the callback. The delivery may be replaced while the chat
  // is running, which would leave a reference to the chain dangling.
  const std::string id = chain.Data->UniqueID;
  const auto index = static_cast<size_t>(chain.IndexOfActiveMission());
  const auto story = std::static_pointer_cast<NarrativeSequence>(
      chain.Data->NarrativeMissions[index].NarrativeIntro->Copy());
  view->RunNarrativeSequence(story, [this, id, index, onDone = std::move(onDone)] {
    // Looks up the chain again and marks the chat as seen only if the same task of the same chain
    // is active. If the chat began at index 1 and the index is now 2, nothing is marked.
    ChainMissionProgress* now = GetActiveChainMission();
    if (!now || !now->Data || now->Data->UniqueID != id) {
      logger.Debug(
          "Finished Showing Narrative - No Active Chain Progress OR ChainMission UniqueID mis-match");
    } else if (now->IndexOfActiveMission() != static_cast<int>(index)) {
      logger.Debug("Show Narrative - Active Index mis-match");
    } else {
      logger.Debug("Show Narrative Finished - Marking Has Seen as True");
      now->MissionNarrativesHasSeenList[index] = true;
      // Restarts the chain's time limit once its introduction has been shown.
      if (index == 0) StartTimer();
    }
    // Runs after a mismatch too, otherwise a claim waiting for this chat would stop here.
    SafeInvoke(onDone);
  });
}

// With forceDidReward, the next ContinueAfterReward goes on to the following task without a
// payment having been recorded. Without it, the reward can be claimed.
void KQStoryMissionService::Debug_CheatTaskCompletion(bool forceDidReward) {
  const ChainMissionProgress* chain = GetActiveChainMission();
  const auto task = chain ? chain->GetActiveMissionProgress() : nullptr;
  if (!task) return;
  task->ForceObjectiveToComplete();
  task->DidReward = forceDidReward;
}

// Leaves out ids that are unknown or invalid, but checks neither unlock requirements nor
// deprecation. The list can therefore contain deliveries that wouldn't be drawn.
std::vector<std::shared_ptr<const StoryMission>> KQStoryMissionService::Debug_GetListOfAllDeliveries() const {
  std::vector<std::shared_ptr<const StoryMission>> all;
  for (const std::string& id : AllowedStories().ActiveStoryMissionUniqueIDs) {
    auto story = Stories().GetMissionStoryFromId(id);
    if (story && story->IsValid()) all.push_back(std::move(story));
  }
  return all;
}

void KQStoryMissionService::Debug_StartFreshDeliverySaveFile() {
  // Also drops the payments, so tasks rewarded before are no longer skipped when their delivery
  // starts again.
  SaveData() = {};
}
