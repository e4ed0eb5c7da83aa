/*
 * Lets a timer save the player, but only if something has changed since the last save.
 */
#include "meta/account/OnlineOfflineManager.h"

#include "meta/account/AccountManager.h"

void OnlineOfflineManager::Initialize() {
  _timer.emplace(SyncFrequencySeconds, [this] { Sync(); });
}

void OnlineOfflineManager::Sync() {
  if (_account.ShouldSave()) _account.Save(false);
}
