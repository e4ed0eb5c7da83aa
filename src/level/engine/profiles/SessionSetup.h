/*
 * Identifies a session kind by its id, which by default also serves as hash string, display name
 * and basis of equality.
 */
#pragma once

#include <string>

#include "framework/core/Fields.h"

/// Kind of session in which a level is played.
class SessionSetup : public Describable {
 public:
  SessionSetup() = default;
  explicit SessionSetup(std::string id) : Id(std::move(id)) {}
  void Describe(Fields& fields) override { fields("Id", Id); }
  // Level parsers look up board factories by this string. A subclass that compares more than the
  // id in Equals should reflect that here too.
  virtual std::string MakeHashString() const { return Id; }
  virtual std::string GetDisplayName() const { return Id; }
  virtual bool Equals(const SessionSetup& other) const { return Id == other.Id; }
  bool operator==(const SessionSetup& other) const { return Equals(other); }

  std::string Id;
};
