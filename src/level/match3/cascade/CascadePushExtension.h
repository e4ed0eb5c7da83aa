#pragma once

#include <memory>
#include <vector>

#include "level/engine/session/LevelCommunicator.h"
#include "level/match3/cascade/CascadeExtension.h"
#include "level/match3/cascade/CascadingElementGenerator.h"

/// Direction of gravity in push levels, where pieces fall in the direction of the player's last swap.
class PushCommunicator : public LevelCommunicator {
 public:
  KIND(PushCommunicator, LevelCommunicator)
  std::shared_ptr<LevelCommunicator> Make() const override { return std::make_shared<PushCommunicator>(); }

  /// -1 before the first swap.
  int LatestGravityDirection = -1;
};

class PushGenerationInformation : public GenerationInformation {
 public:
  KIND(PushGenerationInformation, GenerationInformation)
  int Gravity = 0;
};

/// Applies the direction of the last swap to the cascade.
class CascadePushExtension : public GravityExtension {
 public:
  KIND(CascadePushExtension, GravityExtension)
  CascadePushExtension() { AddRequiredCommunicator<PushCommunicator>(); }
  void DoPreSteps() override;
  int GetActiveMovementDirection() const override { return Gravity; }
  std::shared_ptr<GenerationInformation> BuildGenerationInformation() const override;
  /// -1 keeps the current direction.
  void ApplyNewGravity(int direction);

  /// Direction code. The initial value is set by the code that adds the extension.
  int Gravity = 0;
};

class PushElementProfile : public CellElementProfile {
 public:
  KIND(PushElementProfile, CellElementProfile)
  void Describe(Fields& fields) override;

  std::vector<int> AllowedGravityDirections;
};

/// Only generates while pieces enter from its side of the board.
class PushCascadingElementGenerator : public CascadingElementGenerator {
 public:
  CELL_ELEMENT(PushCascadingElementGenerator, CascadingElementGenerator)
  CellElementPtr Copy() const override;
  std::shared_ptr<CellElementProfile> MakeProfile() const override {
    return std::make_shared<PushElementProfile>();
  }
  std::shared_ptr<CellElementProfile> ExportProfile() const override;
  void ImportProfile(const CellElementProfile& profile, IElementCreator& creator) override;
  bool CanGenerateElement(const GenerationInformation& info) const override;

  /// Sides from which pieces may enter, each opposite to a direction of gravity. If empty, all sides without
  /// a neighbouring cell.
  std::vector<int> AllowedGravityDirections;
};
