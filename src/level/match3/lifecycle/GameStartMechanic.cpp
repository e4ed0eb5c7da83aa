/*
 * Announces the start of the game in a package that carries the updates of the chosen boosters, in
 * the order of PreBoosters.
 */
#include "level/match3/lifecycle/GameStartMechanic.h"

void GameStartUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("PreBoosterUpdates", PreBoosterUpdates);
}

bool GameStartMechanic::Act() {
  auto package = std::make_shared<GameStartUpdatePackage>();
  package->PreBoosterUpdates = SetupBoosters();
  SendPackage(std::move(package));
  return true;
}

std::vector<std::shared_ptr<UpdatePackage>> GameStartMechanic::SetupBoosters() {
  std::vector<std::shared_ptr<UpdatePackage>> updates;
  for (const auto& booster : PreBoosters) {
    // A booster may return null, which adds nothing to the package.
    if (auto update = booster->CreateBoosterPreTimeUpdate(GetCommunication(), GetWorkerAccessor())) {
      updates.push_back(std::move(update));
    }
  }
  return updates;
}
