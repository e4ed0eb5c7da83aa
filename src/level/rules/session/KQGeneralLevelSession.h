#pragma once

#include <memory>

#include "level/rules/session/KQLevelSession.h"

class KQBoardFactory;
class KQLevelAdditions;
class KQSessionSetup;
class PowerupCommunicator;

/// The play of a level in which neighbours are swapped. Every mode derives it.
class KQGeneralLevelSession : public KQLevelSession {
 public:
  explicit KQGeneralLevelSession(std::shared_ptr<KQBoardFactory> factory);

  /// None when the session was created without one of this game.
  const KQSessionSetup* GetSetup() const;
  const KQLevelAdditions* GetKQAdditions() const;

 protected:
  void SetupResponders() override;
  void SetupCommunicators() override;
  void SetupHelpers() override;
  void MakeBaseMatchAndPowerupPatterns(ICellRelationships& board) override;
  std::shared_ptr<LevelMechanic> MakeInputMechanic() override;
  std::shared_ptr<LevelMechanic> MakeCascadeMechanic() override;
  std::shared_ptr<LevelMechanic> MakeInputValidationMechanic() override;
  LevelMoveValidationWorker* GetLevelValidationWorker() override;

 private:
  /// Which shapes match, the most valuable first, and what they make.
  void MakeSquareMatchPatternsAndPowerupRules(const ICellRelationships& board, PowerupCommunicator& powerups);
  static void MakeComboPowerupPatterns(PowerupCommunicator& powerups);
  bool IsPushEnabled() const;
};
