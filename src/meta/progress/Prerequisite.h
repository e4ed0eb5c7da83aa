#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/profiles/ExtendableProfile.h"
#include "framework/profiles/ProfileConverter.h"

/// A condition that data sets: on a booster, a mission, a delivery.
class Prerequisite : public ExtendableProfile {
 public:
  virtual bool Evaluate() const = 0;
  /// Missing entries count as true.
  static bool AllAreTrue(const std::vector<std::shared_ptr<const Prerequisite>>& list) {
    for (const auto& condition : list) {
      if (condition && !condition->Evaluate()) return false;
    }
    return true;
  }
  /// Chooses the class when data is read.
  static std::shared_ptr<const BaseProfileConverter> MakeConverter();
};

/// The player has come as far as a level of the main path.
class LevelUnlockedPrereq : public Prerequisite {
 public:
  static constexpr const char* CLASS_ID = "LevelUnlockedPrereq";
  /// The level's exported location.
  std::string LevelId;

  explicit LevelUnlockedPrereq(std::string levelId = "") : LevelId(std::move(levelId)) { ClassId = CLASS_ID; }
  void Describe(Fields& fields) override {
    Prerequisite::Describe(fields);
    fields("LevelId", LevelId);
  }
  bool Evaluate() const override;
};
