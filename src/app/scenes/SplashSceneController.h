#pragma once

#include "ui/scenes/KQSceneController.h"

/// Shows the game's picture until everything is ready, and then goes on to the first level.
class SplashSceneController : public KQSceneController {
 public:
  static constexpr const char* ClassName = "SplashSceneController";
  const char* GetClassName() const override { return ClassName; }

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;

 private:
  Routine WaitForTheGame();
};
