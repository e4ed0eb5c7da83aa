/*
 * Updates the extensions one after another each frame and wraps the events they send for the
 * session. An extension receives the platform and camera when it is added, before its first
 * update.
 */
#include "level/view/input/InputManager.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/engine/session/Ping.h"

void InputExtension::Ping(std::shared_ptr<InputEvent> input) const {
  if (Callback) Callback->Ping(std::make_shared<InputPing>(std::move(input)));
}

void InputManager::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("SceneCamera", SceneCamera);
}

void InputManager::AddExtension(std::shared_ptr<InputExtension> extension) {
  extension->Load(_devicePlatform, SceneCamera.Get());
  _inputExtensions.push_back(std::move(extension));
}

void InputManager::OnFrame() {
  if (std::abs(GetEngine().Time().Scale) < 0.001f) return;
  // By index, since an extension may add others, which run in the same frame, or remove all.
  for (size_t i = 0; i < _inputExtensions.size(); ++i) {
    // The copy keeps the extension alive if its own update clears the list.
    const std::shared_ptr<InputExtension> extension = _inputExtensions[i];
    extension->Update();
  }
}
