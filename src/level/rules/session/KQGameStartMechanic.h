#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/match3/lifecycle/GameStartMechanic.h"
#include "level/rules/session/KQSessionProfile.h"

class KQPlacementRulesBoardElement;

/// What the tutorial at the beginning of a level needs to know.
struct EnterLevelTutorialData {
  void Describe(Fields& fields);

  std::shared_ptr<const LevelTutorialProfile> TutorialProfile;
  /// The cells that it is about. One entry without a position: what it is about isn't on the board.
  std::optional<std::vector<std::optional<PositionProfile>>> GeneratedItemPositions;
};

class KQGameStartUpdatePackage : public GameStartUpdatePackage {
 public:
  KIND(KQGameStartUpdatePackage, GameStartUpdatePackage)
  void Describe(Fields& fields) override;

  ::EnterLevelTutorialData EnterLevelTutorialData;
};

/// Starts the game, with its first tutorial.
class KQGameStartMechanic : public GameStartMechanic {
 public:
  KIND(KQGameStartMechanic, GameStartMechanic)
  KQGameStartMechanic();
  static const std::string& TutorialBoardElementLink();
  void LoadLevelProfile(const LevelProfile& profile) override;
  bool Act() override;
  /// None when the level has no such rules.
  std::shared_ptr<KQPlacementRulesBoardElement> FindRules() const;

 private:
  EnterLevelTutorialData GetEnterLevelDataForTutorial() const;

  const KQSessionProfile* _profile = nullptr;
};
