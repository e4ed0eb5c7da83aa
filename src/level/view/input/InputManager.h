#pragma once

#include <concepts>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/graphics/Camera.h"
#include "level/view/input/DevicePlatform.h"

class ILevelSessionCallbacks;
class InputEvent;

/// Converts one kind of player input into events for the level's session. Owned by InputManager.
class InputExtension {
 public:
  virtual ~InputExtension() = default;
  virtual void Load(const DevicePlatform& platform, Camera* camera) {
    Platform = &platform;
    SceneCamera = camera;
  }
  /// Called once a frame, except while the time scale is 0.
  virtual void Update() = 0;
  /// callbacks must outlive the extension or be detached first.
  void AttachCallbacks(ILevelSessionCallbacks* callbacks) { Callback = callbacks; }

 protected:
  void Ping(std::shared_ptr<InputEvent> input) const;

  ILevelSessionCallbacks* Callback = nullptr;
  const DevicePlatform* Platform = nullptr;
  Handle<Camera> SceneCamera;
};

/// Updates the level's input extensions. Popups and HUD views send their commands through the extensions
/// found here. Exists as long as the level scene.
class InputManager : public Component {
 public:
  static constexpr const char* ClassName = "InputManager";
  static InputManager* Instance() { return _instance.Get(); }

  /// Returns the extension of the running level, or null.
  template <class T>
  static std::shared_ptr<T> Find() {
    return _instance ? _instance->GetExtension<T>() : nullptr;
  }

  Handle<Camera> SceneCamera;

  void Describe(Fields& fields) override;

  void AddExtension(std::shared_ptr<InputExtension> extension);
  template <std::derived_from<InputExtension> T>
  std::shared_ptr<T> AddExtension() {
    auto extension = std::make_shared<T>();
    AddExtension(extension);
    return extension;
  }
  /// Returns the first extension of this class or a subclass, or null.
  template <class T>
  std::shared_ptr<T> GetExtension() const {
    for (const auto& extension : _inputExtensions) {
      if (auto found = std::dynamic_pointer_cast<T>(extension)) return found;
    }
    return nullptr;
  }
  void ClearExtensions() { _inputExtensions.clear(); }

 protected:
  void OnCreate() override { _instance = this; }
  void OnFrame() override;

 private:
  static inline Handle<InputManager> _instance;
  DesktopPlatform _devicePlatform;
  std::vector<std::shared_ptr<InputExtension>> _inputExtensions;
};
