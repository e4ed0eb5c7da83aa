#pragma once

#include <string>
#include <vector>

#include "level/engine/profiles/LevelProfile.h"

/// The catalogue's entry of one level: what the map and the popups tell of it without reading its board.
class KQMiniLevelProfile : public MiniLevelProfile {
 public:
  // Booster ids that this level locks, beside those that the player hasn't unlocked yet.
  std::vector<std::string> LockedPreBoosters;
  std::vector<std::string> LockedMidBoosters;
  std::string PreLevelTutorialID;
  bool IsHardLevel = false;

  void Describe(Fields& fields) override {
    MiniLevelProfile::Describe(fields);
    fields("LockedPreBoosters", LockedPreBoosters);
    fields("LockedMidBoosters", LockedMidBoosters);
    fields("PreLevelTutorialID", PreLevelTutorialID);
    fields("IsHardLevel", IsHardLevel);
  }
  std::shared_ptr<MiniLevelProfile> Make() const override { return std::make_shared<KQMiniLevelProfile>(); }
  std::shared_ptr<MiniLevelProfile> Copy() const override {
    return std::make_shared<KQMiniLevelProfile>(*this);
  }
};
