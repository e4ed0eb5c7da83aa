#pragma once

#include <gmock/gmock.h>

#include "GamePlayer.h"
#include "LogLines.h"

class KQUniverseManager;
class NodeProfile;
class PlayerManager;
class Popup;
class SagaMapProgressProfile;

/// The whole game in a scene that contains only popups.
class PopupStage : public testing::Test, protected GamePlayer {
 protected:
  explicit PopupStage(float frameTime = 1 / 30.0f);
  ~PopupStage() override;
  void LoadWorld(int number);
  static KQUniverseManager& Catalogue();
  static PlayerManager& Player();
  static std::shared_ptr<SagaMapProgressProfile> Progress();
  static int Coins();
  static Popup* Shown();
  template <class T = NodeProfile>
  static std::shared_ptr<T> Node(const char* location) {
    return std::dynamic_pointer_cast<T>(FindNode(location));
  }
  void Run(float seconds);
  /// Waits for the callbacks of the video library that are due. They run one after another on the timers'
  /// thread.
  static void WaitForVideoCallbacks();
  /// Taps repeatedly, as an impatient player does.
  static void TapOften(const char* path);

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();

 private:
  static std::shared_ptr<NodeProfile> FindNode(const char* location);

  float _syncFrequency = 0;
};
