#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "guidance/missions/model/Prerequisite.h"

/// Base class of conditions that refer to a level of the main path.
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

/// The player has reached the level.
class LevelUnlockedPrereq : public CopiedByValue<LevelUnlockedPrereq, LevelTypePrerequisite> {
 public:
  static constexpr const char* CLASS_ID = "LevelUnlockedPrereq";
  explicit LevelUnlockedPrereq(std::string levelId = "") : CopiedByValue(CLASS_ID) {
    LevelId = std::move(levelId);
  }
  bool Evaluate() const override;
};

/// The player has won or skipped the level.
class LevelCompletedPrereq : public CopiedByValue<LevelCompletedPrereq, LevelTypePrerequisite> {
 public:
  static constexpr const char* CLASS_ID = "LevelCompletedPrereq";
  explicit LevelCompletedPrereq(std::string levelId = "") : CopiedByValue(CLASS_ID) {
    LevelId = std::move(levelId);
  }
  bool Evaluate() const override;
};

/// Creates a converter that reads prerequisites by their class id. Supports the two classes above; higher
/// modules add theirs.
std::shared_ptr<ClassIdJsonConverter<Prerequisite>> MakePrerequisiteConverter();
