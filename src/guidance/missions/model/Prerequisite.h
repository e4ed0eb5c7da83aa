#pragma once

#include <algorithm>

#include "framework/profiles/CopiedProfile.h"

class Prerequisite;
/// Missing entries count as true.
using PrerequisiteList = std::vector<std::shared_ptr<const Prerequisite>>;

/// A condition that data sets: on a booster, a mission, a delivery. Each class that data may name has a line
/// in `KQMissionConfiguration`.
class Prerequisite : public CopiedProfile<Prerequisite> {
 public:
  virtual std::string LocalizedDescriptionKey() const { return ""; }
  virtual bool Evaluate() const = 0;

  static bool AllAreTrue(const PrerequisiteList& list) {
    for (const auto& condition : list) {
      if (condition && !condition->Evaluate()) return false;
    }
    return true;
  }
  static bool ContainsNone(const PrerequisiteList& list) {
    return std::find(list.begin(), list.end(), nullptr) != list.end();
  }

 protected:
  using CopiedProfile::CopiedProfile;
};

/// Always holds, or never.
class NegateablePrerequisite : public CopiedByValue<NegateablePrerequisite, Prerequisite> {
 public:
  static constexpr const char* CLASS_ID = "NegateablePrerequisite";
  bool Negative = false;

  explicit NegateablePrerequisite(bool negative = false) : CopiedByValue(CLASS_ID), Negative(negative) {}
  bool Evaluate() const override { return !Negative; }
  void Describe(Fields& fields) override {
    Prerequisite::Describe(fields);
    fields("Negative", Negative);
  }

 protected:
  NegateablePrerequisite(const char* classId, bool negative) : CopiedByValue(classId), Negative(negative) {}
};
