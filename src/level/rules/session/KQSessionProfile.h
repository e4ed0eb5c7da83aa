#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/profiles/LevelProfile.h"
#include "level/match3/board/EdgeRules.h"
#include "level/rules/session/KQSessionSetup.h"

/// The tutorials that belong to a level, by their ids.
class LevelTutorialProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  std::string AtLevelBeginTutorialID;
  std::string InLevelTutorialConcept;
  std::string AtLevelEndTutorialID;
};

/// A level of this game. Each mode derives it and adds what its goal needs.
class KQSessionProfile : public LevelProfile {
 public:
  /// The setup's id that belongs to this class; each mode has its own.
  static constexpr const char* SessionId = "profile_level_basic";

  void Describe(Fields& fields) override;
  int CodeVersion() const override { return 1; }
  std::shared_ptr<BoardProfile> GetBoardProfile() const override { return Board; }
  void SetBoardProfile(std::shared_ptr<BoardProfile> profile) override;
  /// Every level has the same size: 9 columns, 8 rows.
  Point GetBoardSize() const override { return Point(9, 8); }
  std::shared_ptr<const SessionSetup> GetSetup() const override { return Setup; }
  /// None for a setup of another game.
  void AttachSetup(std::shared_ptr<const SessionSetup> setup) override {
    Setup = std::dynamic_pointer_cast<const KQSessionSetup>(std::move(setup));
  }
  void ReplaceDataWithProfile(const LevelProfile& other) override;
  bool UpgradeSchemaVersion() override;

  int Moves = 25;
  std::vector<int> StarGoals = {0, 0, 0};
  std::shared_ptr<LevelTutorialProfile> TutorialProfile = std::make_shared<LevelTutorialProfile>();
  std::shared_ptr<MatchThreeBoardProfile> Board = std::make_shared<MatchThreeBoardProfile>();
  /// Not in the file: the catalogue knows it.
  std::shared_ptr<const KQSessionSetup> Setup = std::make_shared<KQSessionSetup>(SessionId);
};
