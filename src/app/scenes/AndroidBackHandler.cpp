/*
 * Lets the first instance receive the back key and destroys surplus ones, so that one press runs
 * the handler once.
 */
#include "app/scenes/AndroidBackHandler.h"

#include "engine/core/Engine.h"
#include "engine/platform/Input.h"
#include "framework/core/SafeInvoke.h"

void AndroidBackHandler::OnCreate() {
  if (_instance) return Object().Destroy();
  _instance = this;
  if (!Object().Parent()) Object().KeepAcrossScenes();
}

void AndroidBackHandler::OnFrame() {
  if (_instance == this && GetEngine().GetInput().IsBackPressed()) SafeInvoke(Handler);
}
