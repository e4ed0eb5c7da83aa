#pragma once

#include <string>

#include "level/engine/profiles/SessionSetup.h"

/// The kind of a level: its mode, and whether pieces are pushed along with the last swap instead of falling.
class KQSessionSetup : public SessionSetup {
 public:
  KQSessionSetup() = default;
  explicit KQSessionSetup(std::string id, bool isPushEnabled = false)
      : SessionSetup(std::move(id)), IsPushEnabled(isPushEnabled) {}
  void Describe(Fields& fields) override;
  bool Equals(const SessionSetup& other) const override;
  std::string MakeHashString() const override { return Id + (IsPushEnabled ? "True" : "False"); }
  /// As "Fulfill Orders: Normal".
  std::string GetDisplayName() const override;

  bool IsPushEnabled = false;
};
