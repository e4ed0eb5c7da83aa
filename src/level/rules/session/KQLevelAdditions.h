#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/session/LevelAdditions.h"
#include "level/rules/difficulty/DynamicDifficultyLevelCurve.h"

/// Enables the difficulty adjustment with a curve.
struct DynamicDifficultyLevelAddition {
  void Describe(Fields& fields) { fields("Curve", Curve); }
  const DynamicDifficultyLevelCurve& GetCurve() const { return Curve; }

  DynamicDifficultyLevelCurve Curve;
};

/// Lets the computer play.
struct AiLevelAddition {
  void Describe(Fields& fields);

  std::string AiLevel = "ai_average";
  int Strength = 100;
  /// The only key in use is `KQPlayerAiResponder::ExtraMoves`.
  OrderedMap<std::string, int> NumberOfBoostersAllowed;
};

/// Settings of a single play, chosen by the player or a tool.
class KQLevelAdditions : public LevelAdditions {
 public:
  void Describe(Fields& fields) override;
  std::shared_ptr<LevelAdditions> Make() const override { return std::make_shared<KQLevelAdditions>(); }
  std::shared_ptr<LevelAdditions> Copy() const override { return std::make_shared<KQLevelAdditions>(*this); }
  /// For example "additions: _ai-ai_average-100_dd-On_boosters-2".
  std::string ToString() const;

  void EnableDynamicDifficulty() { DynamicDifficulty.emplace(); }
  void DisableDynamicDifficulty() { DynamicDifficulty.reset(); }
  void EnableAi() { Ai.emplace(); }
  void DisableAi() { Ai.reset(); }

  /// Boosters used before the level, in this order.
  std::vector<std::string> IncludedPreBoosters;
  std::optional<DynamicDifficultyLevelAddition> DynamicDifficulty;
  std::optional<AiLevelAddition> Ai;
};
