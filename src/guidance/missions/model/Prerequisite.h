#pragma once

#include <algorithm>

#include "framework/profiles/CopiedProfile.h"

class Prerequisite;
/// Null entries count as met.
using PrerequisiteList = std::vector<std::shared_ptr<const Prerequisite>>;

/// A condition defined by content, for example for a booster, a mission or a delivery. Subclasses must be
/// registered in `KQMissionConfiguration`.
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

/// Always met, or never with `Negative`.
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
