#pragma once

#include "guidance/story/StoryMissionService.h"

/// This game's service: uses the player's document and the game's popups.
class KQStoryMissionService : public StoryMissionService {
 public:
  /// Shows the introductory chat of the current task, if it is due and the scene can show chats.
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
  /// Grants a single mystery box immediately. Other rewards are granted when the player claims them in the
  /// reward popup.
  void ShowRewards(const std::vector<RewardGrant>& rewards, std::function<bool()> mayGrant, Action onDone);
  bool IsRewardPending() const override;
};
