#pragma once

#include <memory>
#include <vector>

#include "level/engine/session/LevelCommunicator.h"
#include "level/match3/cascade/CascadeExtension.h"
#include "level/match3/cascade/CascadingElementGenerator.h"

/// In a push level, pieces fall the way of the player's last swap. It is noted here.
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

/// Turns the cascade the way of the last swap.
class CascadePushExtension : public GravityExtension {
 public:
  KIND(CascadePushExtension, GravityExtension)
  CascadePushExtension() { AddRequiredCommunicator<PushCommunicator>(); }
  void DoPreSteps() override;
  int GetActiveMovementDirection() const override { return Gravity; }
  std::shared_ptr<GenerationInformation> BuildGenerationInformation() const override;
  /// -1 changes nothing.
  void ApplyNewGravity(int direction);

  /// Set by who installs the extension.
  int Gravity = 0;
};

class PushElementProfile : public CellElementProfile {
 public:
  KIND(PushElementProfile, CellElementProfile)
  void Describe(Fields& fields) override;

  std::vector<int> AllowedGravityDirections;
};

/// Generates only while pieces come from its side of the board.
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

  /// The sides that pieces may come from, which lie against the fall. Empty means the sides without a
  /// neighbour.
  std::vector<int> AllowedGravityDirections;
};
