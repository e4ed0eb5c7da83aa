#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Button.h"
#include "ui/scenes/KQSceneController.h"

/// Controller for test scenes that need no setup.
class EmptySceneController : public KQSceneController {
 public:
  static constexpr const char* ClassName = "EmptySceneController";
  const char* GetClassName() const override { return ClassName; }
};

/// Opens test scenes and leaves them again: back to the scene below, or to the map if there is none.
class DebugSceneExit : public Component {
 public:
  static constexpr const char* ClassName = "DebugSceneExit";
  Handle<Button> CloseButton;

  void Describe(Fields& fields) override;
  void Leave();

  /// Replaces the current scene.
  static void Open(const std::string& scene);
  /// Adds the scene to the current one.
  static void OpenOver(const std::string& scene);

 protected:
  void OnCreate() override;
};
