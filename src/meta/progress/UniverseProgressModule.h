#pragma once

#include <memory>
#include <string>

#include "meta/player/IPlayerAccount.h"

class GateNodeProfile;
class GateProgressProfile;
class SagaMapProgressProfile;
class UniverseProgressProfile;
struct LevelLocation;

/// Finds the player's progress in each universe of the catalogue.
class UniverseProgressModule {
 public:
  static constexpr const char* Main = "main";

  explicit UniverseProgressModule(IPlayerAccount& account) : _account(account) {}

  /// Every universe from its start.
  void InitUniverseProgresses(PlayerData& data) const;
  /// Made when the player has none there.
  std::shared_ptr<UniverseProgressProfile> GetUniverseProgress(const std::string& universe) const;
  /// Of the universe that is played. Null before the catalogue is there.
  std::shared_ptr<SagaMapProgressProfile> GetActiveSagaMapProgressProfile() const;
  std::shared_ptr<SagaMapProgressProfile> GetMainSagaMapProgressProfile() const;
  /// Of the universe that is played, made when there is none. The player's document is exchanged whenever it
  /// was synchronised, so ask again each time.
  std::shared_ptr<GateProgressProfile> GetGateProgress(const GateNodeProfile* gate) const;
  /// Opens the way where its last node was completed by anything else than a won level.
  void CheckForIncrementUnlocked() const;
  bool HasCompletedLinearPathLevel(const LevelLocation& location) const;
  bool HasUnlockedLinearPathLevel(const LevelLocation& location) const;

 private:
  std::shared_ptr<SagaMapProgressProfile> GetSaga(const std::string& universe) const;

  IPlayerAccount& _account;
};
