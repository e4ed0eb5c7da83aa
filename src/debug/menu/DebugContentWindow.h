#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/OrderedMap.h"

class DebugContentWindow;
class SimpleDebugWindowPanel;

/// Base of all debug pages.
class DebugContentWindowPanel : public Component {
 public:
  static constexpr const char* ClassName = "DebugContentWindowPanel";
  /// The window that shows the page.
  Handle<DebugContentWindow> Navigator;
  /// The page's key, or else its title.
  std::string PanelId;

  /// Returns to the previous page.
  void Close();
};

/// A page that can be requested by key.
struct AvailablePanel : Describable {
  std::string Key, Title;
  /// Template with a `DebugContentWindowPanel` on its root.
  std::shared_ptr<ObjectTemplate> Prefab;
  /// The first page of the window.
  bool IsDefault = false;

  void Describe(Fields& fields) override;
};

/// Shows one debug page at a time, with a history for going back.
class DebugContentWindow : public Component {
 public:
  static constexpr const char* ClassName = "DebugContentWindow";
  Handle<Button> BackBtn;
  Handle<Label> TitleLbl;
  Handle<EngineObject> Container;
  /// Template for the list pages that `GoToPanel<T>` opens.
  std::shared_ptr<ObjectTemplate> DefaultPanel;
  std::vector<AvailablePanel> Panels;

  void Describe(Fields& fields) override;

  void GoToPanel(const std::string& key);
  /// Opens a list page: `GoToPanel<LevelDebugPanel>("Level Play Options")`.
  template <class T>
  void GoToPanel(const std::string& title) {
    GoToPanel(ComponentClass::Of<T>(), title);
  }
  void GoBack();
  DebugContentWindowPanel* GetActivePanel() const { return _activeContent.Get(); }

 protected:
  void OnCreate() override;

 private:
  void GoToPanel(const ComponentClass& panel, const std::string& title);
  void PutAside();
  void MakePanel(const AvailablePanel& panel);
  void InitializePanel(DebugContentWindowPanel& panel, const std::string& title, const std::string& key);
  const AvailablePanel* Find(const std::string& key) const;

  Handle<DebugContentWindowPanel> _activeContent;
  /// Previous pages.
  std::vector<Handle<DebugContentWindowPanel>> _backlogOfPanels;
};
