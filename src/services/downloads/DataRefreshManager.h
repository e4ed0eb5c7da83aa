#pragma once

#include <cstdint>
#include <functional>

#include "context/ApplicationContext.h"
#include "framework/core/Services.h"
#include "framework/core/Signal.h"

class DLCManager;

/// Handles the start, pause, resume and end of the game. After a long pause it checks for updates. New
/// content is only applied on the map. Owned by the application context. Main thread only.
class DataRefreshManager : public IDataRefreshing {
 public:
  using Action = std::function<void()>;
  /// Milliseconds. Later responses are applied when the map is next opened or refreshed.
  static constexpr int RefreshGameDataDownloadsTimeout = 5000;
  static constexpr int64_t LongAbsence = 30 * 60 * 1000;

  explicit DataRefreshManager(DLCManager& content) : _content(content) {}
  /// Returns null if it doesn't exist.
  static DataRefreshManager* Instance() { return Services::Get<DataRefreshManager>(); }

  /// Tells views to update, for example after new content or rewards.
  static inline Signal<> DisplayUpdaters;
  static void UpdateDisplay() { DisplayUpdaters(); }
  /// Sent after new content was applied.
  static inline Signal<> DataResponders;

  void ApplicationStart() override;
  void ApplicationPause(bool isPaused) override;
  void OnResume() override;
  void ApplicationWillQuit() override;
  /// Stores the device's time, and records if the clock was set back since the last check.
  void CheckForTimeCheats() override;

  bool HasThePlayerHasBeenAwayLongerThan(int64_t timeframe) const;
  /// Checks for updates during a transition. With forceTimeout, it waits no longer than
  /// `RefreshGameDataDownloadsTimeout`.
  void DoDataRefresh(bool forceTimeout);
  /// Returns whether the check for new content is complete.
  bool AreDownloadsReady() const;
  /// Calls back with whether anything has changed; immediately if there is nothing to apply.
  void ApplyAnyPendingGameDataDownloads(std::function<void(bool didChange)> callback, bool updateDisplays);

  // Hooks, installed by `GameContext`, `MakeDownloadServices` and the map.
  std::function<bool()> DidLaunchFromNotification;
  /// Updates the variables of the live-ops service.
  std::function<void(Action done)> UpdateVariables;
  /// Check for support replies, update friends, and update texts if the device's language has changed.
  Action RequestNotificationUpdate, RefreshFriends, RefreshTexts;
  /// Updates the map, or only calls back if the map isn't open. Empty until the map is opened for the first
  /// time.
  std::function<void(Action done)> RefreshMap;
  /// Allows `OfferToSendLives` to make its offer. Called by each `DoDataRefresh` on the map.
  Action AllowOfferToSendLives;
  /// Offers to send lives, if this was allowed. Called after `DoDataRefresh` has updated the map.
  Action OfferToSendLives;

 private:
  struct Refresh;
  void RefreshGameDataDownloads(bool allowApplyOfDownloads, Action completionActual, bool forceTimeout);
  void Join(const std::shared_ptr<Refresh>& refresh);

  DLCManager& _content;
  int64_t _pauseStartTime = 0;
  bool _applicationDidStart = false;
  /// Clock changes that were detected before the player was loaded.
  int _cheatsToCount = 0;
};
