#pragma once

#include <memory>
#include <string>

#include "meta/player/IPlayerAccount.h"

class GateNodeProfile;
class GateProgressProfile;
class SagaMapProgressProfile;
class UniverseProgressProfile;
struct LevelLocation;

/// Access to the player's progress in each universe of the catalogue.
class UniverseProgressModule {
 public:
  static constexpr const char* Main = "main";

  explicit UniverseProgressModule(IPlayerAccount& account) : _account(account) {}

  /// Resets the progress in all universes.
  void InitUniverseProgresses(PlayerData& data) const;
  /// Creates the progress if necessary.
  std::shared_ptr<UniverseProgressProfile> GetUniverseProgress(const std::string& universe) const;
  /// For the active universe, or the main universe if none is selected. Created if necessary.
  std::shared_ptr<SagaMapProgressProfile> GetActiveSagaMapProgressProfile() const;
  std::shared_ptr<SagaMapProgressProfile> GetMainSagaMapProgressProfile() const;
  /// For the active universe; created if necessary. Don't keep the result, since syncs replace the player's
  /// document.
  std::shared_ptr<GateProgressProfile> GetGateProgress(const GateNodeProfile* gate) const;
  /// Adapts the progress to the current catalogue, and unlocks the next node if the highest one is complete.
  void CheckForIncrementUnlocked() const;
  bool HasCompletedLinearPathLevel(const LevelLocation& location) const;
  bool HasUnlockedLinearPathLevel(const LevelLocation& location) const;

 private:
  std::shared_ptr<SagaMapProgressProfile> GetSaga(const std::string& universe) const;

  IPlayerAccount& _account;
};
