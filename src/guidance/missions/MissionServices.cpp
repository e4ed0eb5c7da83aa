#include "guidance/missions/MissionServices.h"

#include "context/StartSteps.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "guidance/missions/MissionLifecycle.h"

namespace {

/// Advances objectives that count collected rewards. Doesn't grant anything itself.
class ObjectiveTrackerRewardModule : public RewardablesModule {
 public:
  std::vector<std::string> GetAllPossibleRewardables() const override { return {}; }
  bool DoesSupportRewardable(const std::string&) const override { return true; }
  bool Reward(const RewardGrant& reward, const std::string& source, std::function<void()> onDone) override {
    Services::Need<KQMissionLifecycle>().CountReward(reward, source);
    onDone();
    return false;
  }
};

}  // namespace

void MakeMissionServices(Services& services, StartSteps& steps) {
  auto& missions = services.Set<MissionLifecycle>(std::make_shared<KQMissionLifecycle>());
  // Added last, so that it runs after all other modules.
  Services::Need<RewardablesManager>().AddModule(std::make_shared<ObjectiveTrackerRewardModule>());
  steps.Add("MissionLifecycle", missions);
}
