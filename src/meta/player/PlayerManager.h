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

/// The way to everything that is kept of the player, by area: who uses a module includes its header. Each
/// reads and changes the document that the account holds at that moment. Owned by the application context.
/// Main thread only.
class PlayerManager : public IAsyncInitializable {
  struct Modules;
  std::unique_ptr<Modules> _modules;

 public:
  /// Gives the account an empty document. The account must outlive the manager.
  explicit PlayerManager(IPlayerAccount& account);
  ~PlayerManager() override;

  ::TimedRewardInventoryModule& TimedRewardInventoryModule;
  ::WalletModule& WalletModule;
  ::LivesModule& LivesModule;
  ::UniverseProgressModule& UniverseProgressModule;
  ::BoosterInventoryModule& BoosterInventoryModule;
  DiamondFragmentInventoryModule& DiamondFragmentsModule;
  /// Another player, or something that views show of this one.
  Signal<> SomethingAboutThePlayerChangedListeners;

  ::PlayerData& PlayerData() const { return *_account.GetPlayerData(); }
  void AsyncInitialize(std::function<void()> callback) override;
  /// A new player's document, for the account to take.
  std::shared_ptr<::PlayerData> NewPlayer(const std::string& userId) const;
  static OrderedMap<std::string, int32_t> GetDefaultBoosters();
  void NotifyListenersSomethingAboutThePlayerChanged() { SomethingAboutThePlayerChangedListeners(); }

  /// From the first move of a level to its end: a game that is quit in between costs a life at the next
  /// start.
  void SavePlayerInSession(bool playerIsInSession);
  void CheckForPreviouslyInSessionLifeDeduction();
  void Debug_ClearAllTutorialProgress();

 private:
  IPlayerAccount& _account;
  MaintenanceTimer _livesTimer;
  Subscription _progressListener;
};
