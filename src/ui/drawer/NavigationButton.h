#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"

/// Settings of a drawer window.
class AvailableWindow : public Describable {
 public:
  std::string Key;
  /// Text key.
  std::string Title;
  std::shared_ptr<Sprite> DefaultIcon;
  std::shared_ptr<ObjectTemplate> ButtonPrefab, WindowPrefab;
  /// Only available while the debug tools are on.
  bool IsDebug = false;
  /// Created on first use and then kept.
  Handle<EngineObject> WindowInstance;

  void Describe(Fields& fields) override;
};

/// A button that opens a drawer window. Subclasses define when it has a notification.
class NavigationButton : public Component {
 public:
  static constexpr const char* ClassName = "NavigationButton";
  /// Shifted to the left while its window is shown.
  Handle<RectTransform> Container;
  Handle<Button> Btn;
  Handle<UiImage> Icon, Background;
  Handle<EngineObject> RedNotification;
  std::string WindowId;
  std::function<void()> OnClickAction;

  void Describe(Fields& fields) override;
  virtual bool ShouldDisplay() const { return true; }
  virtual void Populate(const AvailableWindow& windowOption, std::function<void()> onClickAction);
  virtual void RefreshNotification();
};
