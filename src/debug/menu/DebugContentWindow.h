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

/// Base of all pages for developers.
class DebugContentWindowPanel : public Component {
 public:
  static constexpr const char* ClassName = "DebugContentWindowPanel";
  /// Who shows it.
  Handle<DebugContentWindow> Navigator;
  /// Its key, or its title when it has none.
  std::string PanelId;

  /// Back to the page before.
  void Close();
};

/// A page that can be asked for by its key.
struct AvailablePanel : Describable {
  std::string Key, Title;
  /// With a `DebugContentWindowPanel` at its top.
  std::shared_ptr<ObjectTemplate> Prefab;
  /// The one that the window begins with.
  bool IsDefault = false;

  void Describe(Fields& fields) override;
};

/// Shows one page for developers at a time, and leads back through those before it.
class DebugContentWindow : public Component {
 public:
  static constexpr const char* ClassName = "DebugContentWindow";
  Handle<Button> BackBtn;
  Handle<Label> TitleLbl;
  Handle<EngineObject> Container;
  /// What all pages that are lists look like.
  std::shared_ptr<ObjectTemplate> DefaultPanel;
  std::vector<AvailablePanel> Panels;

  void Describe(Fields& fields) override;

  void GoToPanel(const std::string& key);
  /// A page that is a list: `GoToPanel<LevelDebugPanel>("Level Play Options")`.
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
  /// The page before last.
  std::vector<Handle<DebugContentWindowPanel>> _backlogOfPanels;
};
