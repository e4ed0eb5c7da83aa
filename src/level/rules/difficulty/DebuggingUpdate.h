#pragma once

#include <optional>
#include <string>
#include <vector>

#include "level/engine/board/CellPosition.h"
#include "level/engine/session/UpdatePackage.h"

/// How the chance of one colour was changed for one new piece.
struct ManipulationAttempt {
  void Describe(Fields& fields);

  float PreviousValue = 0;
  float NewValue = 0;
  /// As "match_RED".
  std::string DesiredMatchValue;
};

/// What was wanted of one new piece, and what it became.
struct ManipulationResult {
  void Describe(Fields& fields);
  std::vector<std::string> GetDesiredOptions() const;
  /// As "(RED,BLU,)".
  std::string GetDisplayOfDesiredOptions() const;
  float CalculateTotalOriginalPercentage() const;
  float CalculateTotalNewPercentage() const;
  bool WasSuccessful() const;

  PositionProfile Location;
  std::vector<ManipulationAttempt> Attempts;
  /// The colour, or "OTHER".
  std::string ResultingMatchValue;
  /// The cell that lacks a piece of that colour.
  std::optional<PositionProfile> OptInfluencerLocation;
  std::vector<PositionProfile> AllPossibleInfluencerLocations;
};

/// Tells tools how the refill was steered.
class DebuggingUpdate : public UpdatePackage {
 public:
  KIND(DebuggingUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  float ActiveCurveValue = 0;
  float ActiveProgressionValue = 0;
  std::vector<float> ActiveTiers;
  std::vector<ManipulationResult> Results;
};
