#pragma once

#include <optional>
#include <string>
#include <vector>

#include "level/engine/board/CellPosition.h"
#include "level/engine/session/UpdatePackage.h"

/// Adjustment of a colour's probability for a new piece.
struct ManipulationAttempt {
  void Describe(Fields& fields);

  float PreviousValue = 0;
  float NewValue = 0;
  /// For example "match_RED".
  std::string DesiredMatchValue;
};

/// Desired and actual colour of a new piece.
struct ManipulationResult {
  void Describe(Fields& fields);
  std::vector<std::string> GetDesiredOptions() const;
  /// For example "(RED,BLU,)".
  std::string GetDisplayOfDesiredOptions() const;
  float CalculateTotalOriginalPercentage() const;
  float CalculateTotalNewPercentage() const;
  bool WasSuccessful() const;

  PositionProfile Location;
  std::vector<ManipulationAttempt> Attempts;
  /// A colour, or "OTHER".
  std::string ResultingMatchValue;
  /// Nearby cell that needed a piece for a match and influenced the choice.
  std::optional<PositionProfile> OptInfluencerLocation;
  std::vector<PositionProfile> AllPossibleInfluencerLocations;
};

/// For debug tools: how the difficulty adjustment affected the new pieces.
class DebuggingUpdate : public UpdatePackage {
 public:
  KIND(DebuggingUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  float ActiveCurveValue = 0;
  float ActiveProgressionValue = 0;
  std::vector<float> ActiveTiers;
  std::vector<ManipulationResult> Results;
};
