#pragma once

#include "guidance/story/StoryMissionService.h"

/// This game's service: uses the player's document and the game's popups.
class KQStoryMissionService : public StoryMissionService {
 public:
  /// Shows the introductory chat of the current task, unless it was already shown.
  void ShowNarrativeForActiveMission(Action onDone);

  // For debugging.
  void Debug_CheatTaskCompletion(bool forceDidReward);
  std::vector<std::shared_ptr<const StoryMission>> Debug_GetListOfAllDeliveries() const;
  void Debug_OverrideSetNewDelivery(const std::string& id) { StartFreshStoryMission(id); }
  void Debug_StartFreshDeliverySaveFile();

 protected:
  StoryMissionSaveData& SaveData() const override;
  void GivePlayerRewards(const std::vector<RewardGrant>& rewards, std::function<bool()> mayGrant,
                         Action onDone) override;
  /// Grants a mystery box immediately, and other rewards when the player closes the reward popup.
  void ShowRewards(const std::vector<RewardGrant>& rewards, std::function<bool()> mayGrant, Action onDone);
  bool IsRewardPending() const override;
};
