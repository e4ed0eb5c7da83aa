#pragma once

#include "framework/threading/MaintenanceTimer.h"
#include "sdk/online/OnlineClient.h"

/// Plays the recordings that are sent to this player with `./serve --send-replay`.
class ReplayReceiver : public OnlineClient {
 public:
  explicit ReplayReceiver(OnlineStore& store);

 private:
  void Look();
  MaintenanceTimer _timer;
};
