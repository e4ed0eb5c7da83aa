#pragma once

#include <optional>
#include <string>

#include "level/engine/board/CellPosition.h"
#include "level/engine/session/UpdatePackage.h"

/// A booster is used, either on a cell or to continue the game.
class BoosterUsedUpdate : public UpdatePackage {
 public:
  KIND(BoosterUsedUpdate, UpdatePackage)
  explicit BoosterUsedUpdate(std::string boosterId = "", std::optional<PositionProfile> launchPosition = {})
      : BoosterId(std::move(boosterId)), LaunchPosition(launchPosition) {}
  void Describe(Fields& fields) override {
    UpdatePackage::Describe(fields);
    fields("BoosterId", BoosterId);
    fields("LaunchPosition", LaunchPosition);
  }

  std::string BoosterId;
  std::optional<PositionProfile> LaunchPosition;
};
