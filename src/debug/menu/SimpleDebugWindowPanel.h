#pragma once

#include "debug/menu/DebugContentWindow.h"
#include "debug/menu/DebugScrollablePanel.h"

/// A debug page with a list of rows, which is refreshed each time it is shown.
class SimpleDebugWindowPanel : public DebugContentWindowPanel {
 public:
  /// Separates groups of rows.
  static constexpr const char* Separator = "------------------------------";

  void Load();

 protected:
  void OnFirstFrame() override;
  void OnEnable() override;

  /// Adds the rows.
  virtual void AddOptions() = 0;
  /// Without an action the row only shows information.
  void ActionOption(std::string title, std::function<void()> action = nullptr);
  void DebugToggle(const std::string& on, const std::string& off, std::function<bool()> get,
                   std::function<void()> onToggle);
  /// A row that shows a state and changes it when tapped.
  void SelfTitledOption(std::function<std::string()> title, std::function<void()> change);
  /// A text input. The action receives the text at the end of the input.
  void FieldOption(std::string text, std::function<void(const std::string&)> onEdited);
  /// A row that opens another page.
  template <class T>
  void PanelOption(std::string row, const std::string& title) {
    ActionOption(std::move(row), [this, title] { Navigator->GoToPanel<T>(title); });
  }

 private:
  DebugScrollablePanel& ScrollablePanel() const;
  bool _didStart = false;
};
