#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/profiles/LevelProfile.h"
#include "level/match3/board/EdgeRules.h"
#include "level/rules/session/KQSessionSetup.h"

/// Ids of a level's tutorials.
class LevelTutorialProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  std::string AtLevelBeginTutorialID;
  std::string InLevelTutorialConcept;
  std::string AtLevelEndTutorialID;
};

/// A level of this game. Subclassed by the modes.
class KQSessionProfile : public LevelProfile {
 public:
  /// Id of the session setup for this class. Different for each mode.
  static constexpr const char* SessionId = "profile_level_basic";

  void Describe(Fields& fields) override;
  int CodeVersion() const override { return 1; }
  std::shared_ptr<BoardProfile> GetBoardProfile() const override { return Board; }
  void SetBoardProfile(std::shared_ptr<BoardProfile> profile) override;
  /// All levels have 9 columns and 8 rows.
  Point GetBoardSize() const override { return Point(9, 8); }
  std::shared_ptr<const SessionSetup> GetSetup() const override { return Setup; }
  /// Sets null for a setup of another game.
  void AttachSetup(std::shared_ptr<const SessionSetup> setup) override {
    Setup = std::dynamic_pointer_cast<const KQSessionSetup>(std::move(setup));
  }
  void ReplaceDataWithProfile(const LevelProfile& other) override;
  bool UpgradeSchemaVersion() override;

  int Moves = 25;
  std::vector<int> StarGoals = {0, 0, 0};
  std::shared_ptr<LevelTutorialProfile> TutorialProfile = std::make_shared<LevelTutorialProfile>();
  std::shared_ptr<MatchThreeBoardProfile> Board = std::make_shared<MatchThreeBoardProfile>();
  /// Not part of the file; set by AttachSetup.
  std::shared_ptr<const KQSessionSetup> Setup = std::make_shared<KQSessionSetup>(SessionId);
};
