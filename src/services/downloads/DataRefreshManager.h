#pragma once

#include <cstdint>
#include <functional>

#include "context/ApplicationContext.h"
#include "framework/core/Services.h"
#include "framework/core/Signal.h"

class DLCManager;

/// Does what is due when the game starts, goes to the background, comes back and ends. After a long absence
/// it asks what is new, and it is the one gate through which new content comes into the game: only where
/// nobody plays, on the map. Owned by the application context. Main thread.
class DataRefreshManager : public IDataRefreshing {
 public:
  using Action = std::function<void()>;
  /// Milliseconds. What comes later waits for the next visit to the map.
  static constexpr int RefreshGameDataDownloadsTimeout = 5000;
  static constexpr int64_t LongAbsence = 30 * 60 * 1000;

  explicit DataRefreshManager(DLCManager& content) : _content(content) {}
  /// Null before there is one.
  static DataRefreshManager* Instance() { return Services::Get<DataRefreshManager>(); }

  /// For views of the player's and the game's data: called whenever it has changed.
  static inline Signal<> DisplayUpdaters;
  static void UpdateDisplay() { DisplayUpdaters(); }
  /// Called after new content has come into the game.
  static inline Signal<> DataResponders;

  void ApplicationStart() override;
  void ApplicationPause(bool isPaused) override;
  void OnResume() override;
  void ApplicationWillQuit() override;
  /// Remembers the device's time for the next start, and counts how often it went backwards.
  void CheckForTimeCheats() override;

  bool HasThePlayerHasBeenAwayLongerThan(int64_t timeframe) const;
  /// Asks what is new while a transition covers the screen. Forced, it takes no longer than its time.
  void DoDataRefresh(bool forceTimeout);
  /// New content is there, or there is none.
  bool AreDownloadsReady() const;
  /// Calls back with whether anything changed; at once when nothing waits.
  void ApplyAnyPendingGameDataDownloads(std::function<void(bool didChange)> callback, bool updateDisplays);

  // Answered and done by those who know, once they exist.
  std::function<bool()> DidLaunchFromNotification;
  /// Of the live-ops service.
  std::function<void(Action done)> UpdateVariables;
  /// For answers of the support, for friends, and for the texts in the device's language.
  Action RequestNotificationUpdate, RefreshFriends, RefreshTexts;
  /// Shows the map's new state. Empty while the map isn't shown.
  std::function<void(Action done)> RefreshMap;
  /// Makes the offer to send lives due. Called by every refresh on the map.
  Action AllowOfferToSendLives;
  /// Shows that offer, if it is due, after a refresh on the map.
  Action OfferToSendLives;

 private:
  struct Refresh;
  void RefreshGameDataDownloads(bool allowApplyOfDownloads, Action completionActual, bool forceTimeout);
  void Join(const std::shared_ptr<Refresh>& refresh);

  DLCManager& _content;
  int64_t _pauseStartTime = 0;
  bool _applicationDidStart = false;
  /// Seen before the player was loaded.
  int _cheatsToCount = 0;
};
