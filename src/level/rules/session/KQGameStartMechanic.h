#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/match3/lifecycle/GameStartMechanic.h"
#include "level/rules/session/KQSessionProfile.h"

class KQPlacementRulesBoardElement;

/// Data for the tutorial at the start of a level.
struct EnterLevelTutorialData {
  void Describe(Fields& fields);

  std::shared_ptr<const LevelTutorialProfile> TutorialProfile;
  /// Cells that the tutorial is about. Contains a single empty position if the tutorial explains a powerup
  /// that isn't on the board.
  std::optional<std::vector<std::optional<PositionProfile>>> GeneratedItemPositions;
};

class KQGameStartUpdatePackage : public GameStartUpdatePackage {
 public:
  KIND(KQGameStartUpdatePackage, GameStartUpdatePackage)
  void Describe(Fields& fields) override;

  ::EnterLevelTutorialData EnterLevelTutorialData;
};

/// Tells the view to start the game, with the data for its first tutorial.
class KQGameStartMechanic : public GameStartMechanic {
 public:
  KIND(KQGameStartMechanic, GameStartMechanic)
  KQGameStartMechanic();
  static const std::string& TutorialBoardElementLink();
  void LoadLevelProfile(const LevelProfile& profile) override;
  bool Act() override;
  /// Returns the tutorial's placement rules, or null if the level has none.
  std::shared_ptr<KQPlacementRulesBoardElement> FindRules() const;

 private:
  EnterLevelTutorialData GetEnterLevelDataForTutorial() const;

  const KQSessionProfile* _profile = nullptr;
};
