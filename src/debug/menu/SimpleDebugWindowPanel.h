#pragma once

#include "debug/menu/DebugContentWindow.h"
#include "debug/menu/DebugScrollablePanel.h"

/// A page for developers that is a list of rows, told anew whenever it comes into sight.
class SimpleDebugWindowPanel : public DebugContentWindowPanel {
 public:
  /// A line between two groups of rows.
  static constexpr const char* Separator = "------------------------------";

  void Load();

 protected:
  void OnFirstFrame() override;
  void OnEnable() override;

  /// Adds the rows.
  virtual void AddOptions() = 0;
  /// Without an action it only tells something.
  void ActionOption(std::string title, std::function<void()> action = nullptr);
  void DebugToggle(const std::string& on, const std::string& off, std::function<bool()> get,
                   std::function<void()> onToggle);
  /// A row that says how something is, and changes it when it is tapped.
  void SelfTitledOption(std::function<std::string()> title, std::function<void()> change);
  /// To type in; the action gets the text when the player is done.
  void FieldOption(std::string text, std::function<void(const std::string&)> onEdited);
  /// A page behind this one.
  template <class T>
  void PanelOption(std::string row, const std::string& title) {
    ActionOption(std::move(row), [this, title] { Navigator->GoToPanel<T>(title); });
  }

 private:
  DebugScrollablePanel& ScrollablePanel() const;
  bool _didStart = false;
};
