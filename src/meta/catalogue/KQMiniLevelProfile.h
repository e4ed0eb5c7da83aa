#pragma once

#include <string>
#include <vector>

#include "level/engine/profiles/LevelProfile.h"

/// Catalogue entry of a level: data for the map and the popups, without the board.
class KQMiniLevelProfile : public MiniLevelProfile {
 public:
  // Boosters locked by this level, in addition to those that are unlocked later on the map.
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
