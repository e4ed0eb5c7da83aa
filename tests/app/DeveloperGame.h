/*
 * Starts a test game with the developer tools, adding their data to the options before the game is
 * built and the tools themselves afterwards.
 */
#pragma once

#include "GamePlayer.h"
#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "debug/DeveloperTools.h"
#include "engine/core/Scenes.h"

/// The game with the developer tools enabled.
class DeveloperGame : public GamePlayer {
 public:
  explicit DeveloperGame(EngineOptions options = MakeOptions()) : GamePlayer(WithTools(std::move(options))) {
    DeveloperTools::Add(*Game);
    DeviceInfo::AreDeveloperToolsOn = true;
  }
  ~DeveloperGame() {
    // Both settings are static, so without this reset they would carry over into later tests of
    // the same process.
    DeviceInfo::AreDeveloperToolsOn = false;
    KQConstants::Debugging::Debug_PlayOption = KQConstants::Debugging::Debug_PlayOptions::Player;
  }

  bool GoToMap() {
    Game->GetScenes().Load(KQConstants::MapSceneName);
    return RunUntil([&] { return IsOnMap(); });
  }

 private:
  static EngineOptions WithTools(EngineOptions options) {
    DeveloperTools::AddData(options);
    return options;
  }
};
