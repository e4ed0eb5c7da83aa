#pragma once

#include "engine/widgets/Label.h"
#include "ui/drawer/NavigationButton.h"

/// The frame in which the drawer shows one window at a time.
class DrawerWindowView : public Component {
 public:
  static constexpr const char* ClassName = "DrawerWindowView";
  Handle<Label> TitleLbl;
  Handle<RectTransform> Container;

  void Describe(Fields& fields) override;
  void LoadWindow(AvailableWindow& window);
  /// Hides it; it keeps its state for the next time.
  void UnloadWindow();
  EngineObject* GetContentObject() const { return _windowContent.Get(); }

 private:
  Handle<EngineObject> _windowContent;
};
