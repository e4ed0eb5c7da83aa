#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "guidance/missions/model/Prerequisite.h"

/// Asks about one level of the main path.
class LevelTypePrerequisite : public Prerequisite {
 public:
  /// The level's exported location.
  std::string LevelId;

  void Describe(Fields& fields) override {
    Prerequisite::Describe(fields);
    fields("LevelId", LevelId);
  }

 protected:
  using Prerequisite::Prerequisite;
};

/// The player has come as far as the level.
class LevelUnlockedPrereq : public CopiedByValue<LevelUnlockedPrereq, LevelTypePrerequisite> {
 public:
  static constexpr const char* CLASS_ID = "LevelUnlockedPrereq";
  explicit LevelUnlockedPrereq(std::string levelId = "") : CopiedByValue(CLASS_ID) {
    LevelId = std::move(levelId);
  }
  bool Evaluate() const override;
};

/// The player has won the level.
class LevelCompletedPrereq : public CopiedByValue<LevelCompletedPrereq, LevelTypePrerequisite> {
 public:
  static constexpr const char* CLASS_ID = "LevelCompletedPrereq";
  explicit LevelCompletedPrereq(std::string levelId = "") : CopiedByValue(CLASS_ID) {
    LevelId = std::move(levelId);
  }
  bool Evaluate() const override;
};

/// Chooses the class when data is read. Knows the two above; the game adds those that stand higher.
std::shared_ptr<ClassIdJsonConverter<Prerequisite>> MakePrerequisiteConverter();
