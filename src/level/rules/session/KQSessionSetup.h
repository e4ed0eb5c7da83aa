#pragma once

#include <string>

#include "level/engine/profiles/SessionSetup.h"

/// Kind of a level: its mode, and whether pieces fall in the direction of the last swap.
class KQSessionSetup : public SessionSetup {
 public:
  KQSessionSetup() = default;
  explicit KQSessionSetup(std::string id, bool isPushEnabled = false)
      : SessionSetup(std::move(id)), IsPushEnabled(isPushEnabled) {}
  void Describe(Fields& fields) override;
  bool Equals(const SessionSetup& other) const override;
  std::string MakeHashString() const override { return Id + (IsPushEnabled ? "True" : "False"); }
  /// For example "Fulfill Orders: Normal".
  std::string GetDisplayName() const override;

  bool IsPushEnabled = false;
};
