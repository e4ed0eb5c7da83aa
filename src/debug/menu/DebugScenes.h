#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Button.h"
#include "ui/scenes/KQSceneController.h"

/// For scenes in which things are tried out, and which have nothing to set up.
class EmptySceneController : public KQSceneController {
 public:
  static constexpr const char* ClassName = "EmptySceneController";
  const char* GetClassName() const override { return ClassName; }
};

/// The way into such scenes, and out of them: back to the scene below, or to the map when there is none.
class DebugSceneExit : public Component {
 public:
  static constexpr const char* ClassName = "DebugSceneExit";
  Handle<Button> CloseButton;

  void Describe(Fields& fields) override;
  void Leave();

  /// In place of the scene in sight.
  static void Open(const std::string& scene);
  /// Over the scene in sight.
  static void OpenOver(const std::string& scene);

 protected:
  void OnCreate() override;
};
