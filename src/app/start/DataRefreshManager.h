#pragma once

#include "context/ApplicationContext.h"

/// Does what is due when the game starts, goes to the background, comes back and ends. Owned by the
/// application context, which it asks for its services only once they are there.
class DataRefreshManager : public IDataRefreshing {
 public:
  explicit DataRefreshManager(ApplicationContext& context) : _context(context) {}

  void ApplicationStart() override;
  void ApplicationPause(bool isPaused) override;
  void OnResume() override;
  void ApplicationWillQuit() override;
  /// Remembers the device's time for the next start, and counts how often it went backwards.
  void CheckForTimeCheats() override;

 private:
  ApplicationContext& _context;
  /// Seen before the player was loaded.
  int _cheatsToCount = 0;
};
