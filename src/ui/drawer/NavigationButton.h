#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"

/// One of the drawer's windows, as designers list it.
class AvailableWindow : public Describable {
 public:
  std::string Key;
  /// A key of the texts.
  std::string Title;
  std::shared_ptr<Sprite> DefaultIcon;
  std::shared_ptr<ObjectTemplate> ButtonPrefab, WindowPrefab;
  /// Offered to developers only.
  bool IsDebug = false;
  /// Made when it is first opened, and kept.
  Handle<EngineObject> WindowInstance;

  void Describe(Fields& fields) override;
};

/// Opens a window of the drawer. Subclasses know when theirs has news.
class NavigationButton : public Component {
 public:
  static constexpr const char* ClassName = "NavigationButton";
  /// Slides out while its window is shown.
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
