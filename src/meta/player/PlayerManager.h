#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "framework/core/OrderedMap.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "framework/threading/MaintenanceTimer.h"
#include "meta/player/IPlayerAccount.h"

class BoosterInventoryModule;
class DiamondFragmentInventoryModule;
class LivesModule;
class TimedRewardInventoryModule;
class UniverseProgressModule;
class WalletModule;

/// Access to the player's data through one module per area; include the module's header to use it. Modules
/// always use the account's current document. Owned by the application context. Main thread only.
class PlayerManager : public IAsyncInitializable {
  struct Modules;
  std::unique_ptr<Modules> _modules;

 public:
  /// Sets an empty document, which is used until the account is loaded. account must outlive the manager.
  explicit PlayerManager(IPlayerAccount& account);
  ~PlayerManager() override;

  ::TimedRewardInventoryModule& TimedRewardInventoryModule;
  ::WalletModule& WalletModule;
  ::LivesModule& LivesModule;
  ::UniverseProgressModule& UniverseProgressModule;
  ::BoosterInventoryModule& BoosterInventoryModule;
  DiamondFragmentInventoryModule& DiamondFragmentsModule;
  /// Sent when the player's data may have changed, for example after a sync. Not sent for every change.
  Signal<> SomethingAboutThePlayerChangedListeners;

  ::PlayerData& PlayerData() const { return *_account.GetPlayerData(); }
  void AsyncInitialize(std::function<void()> callback) override;
  /// Creates a new player's document for the account.
  std::shared_ptr<::PlayerData> NewPlayer(const std::string& userId) const;
  static OrderedMap<std::string, int32_t> GetDefaultBoosters();
  void NotifyListenersSomethingAboutThePlayerChanged() { SomethingAboutThePlayerChangedListeners(); }

  /// playerIsInSession: true from the first move of a level until its end. If the game ends in between, the
  /// next start may take a life.
  void SavePlayerInSession(bool playerIsInSession);
  void CheckForPreviouslyInSessionLifeDeduction();
  void Debug_ClearAllTutorialProgress();

 private:
  IPlayerAccount& _account;
  MaintenanceTimer _livesTimer;
  Subscription _progressListener;
};
