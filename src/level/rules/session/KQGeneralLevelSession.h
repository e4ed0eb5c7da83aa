#pragma once

#include <memory>

#include "level/rules/session/KQLevelSession.h"

class KQBoardFactory;
class KQLevelAdditions;
class KQSessionSetup;
class PowerupCommunicator;

/// Base of all modes in which adjacent pieces are swapped.
class KQGeneralLevelSession : public KQLevelSession {
 public:
  explicit KQGeneralLevelSession(std::shared_ptr<KQBoardFactory> factory);

  /// Null if the session was created with another kind of setup.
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
  /// Defines the shapes that match, the most valuable first, and the powerups that they create.
  void MakeSquareMatchPatternsAndPowerupRules(const ICellRelationships& board, PowerupCommunicator& powerups);
  static void MakeComboPowerupPatterns(PowerupCommunicator& powerups);
  bool IsPushEnabled() const;
};
