#pragma once

#include <gtest/gtest.h>

#include "Film.h"
#include "GamePlayer.h"
#include "LogLines.h"

/// Fixture for tests on the map of the shipped game.
class MapPlayer : public testing::Test, protected GamePlayer {
 protected:
  explicit MapPlayer(EngineOptions options = MakeOptions());
  ~MapPlayer() override;

  bool OpenMap();
  /// Closes all popups. Returns true once none has appeared for half a second.
  bool ComeToRest();

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();

 private:
  Film _film;
};
