#include "app/scenes/AndroidBackHandler.h"

#include "engine/core/Engine.h"
#include "engine/graphics/MinimizeWindow.h"
#include "engine/platform/Input.h"

void AndroidBackHandler::OnCreate() {
  if (_instance) return Object().Destroy();
  _instance = this;
  if (!Object().Parent()) Object().KeepAcrossScenes();
}

void AndroidBackHandler::OnFrame() {
  if (_instance == this && GetEngine().GetInput().IsBackPressed() && (!Handler || Handler()))
    MinimizeAndroidApp();
}

void AndroidBackHandler::MinimizeAndroidApp() {
  MinimizeWindow();
}
