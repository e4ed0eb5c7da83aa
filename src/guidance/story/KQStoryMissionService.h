#pragma once

#include "guidance/story/StoryMissionService.h"

/// The game's: on the player's document, with the game's popups.
class KQStoryMissionService : public StoryMissionService {
 public:
  /// Shows the chat before the task, if it wasn't seen.
  void ShowNarrativeForActiveMission(Action onDone);

  // For developers.
  void Debug_CheatTaskCompletion(bool forceDidReward);
  std::vector<std::shared_ptr<const StoryMission>> Debug_GetListOfAllDeliveries() const;
  void Debug_OverrideSetNewDelivery(const std::string& id) { StartFreshStoryMission(id); }
  void Debug_StartFreshDeliverySaveFile();

 protected:
  StoryMissionSaveData& SaveData() const override;
  void GivePlayerRewards(const std::vector<RewardGrant>& rewards, std::function<bool()> mayGrant,
                         Action onDone) override;
  /// Grants a box at once; other rewards when the player closes their popup.
  void ShowRewards(const std::vector<RewardGrant>& rewards, std::function<bool()> mayGrant, Action onDone);
  bool IsRewardOnItsWay() const override;
};
