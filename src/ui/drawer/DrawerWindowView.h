#pragma once

#include "engine/widgets/Label.h"
#include "ui/drawer/NavigationButton.h"

/// Frame that contains the current window of the drawer.
class DrawerWindowView : public Component {
 public:
  static constexpr const char* ClassName = "DrawerWindowView";
  Handle<Label> TitleLbl;
  Handle<RectTransform> Container;

  void Describe(Fields& fields) override;
  void LoadWindow(AvailableWindow& window);
  /// Hides the window, which keeps its state.
  void UnloadWindow();
  EngineObject* GetContentObject() const { return _windowContent.Get(); }

 private:
  Handle<EngineObject> _windowContent;
};
