/*
 * Fills a scrolling debug page with rows. Load empties the list, lets the subclass add rows
 * through the option helpers, and then reports that the data is complete. It runs on the first
 * frame and again on later enablings, so a title computed in AddOptions is only as fresh as the
 * last Load.
 */
#include "debug/menu/SimpleDebugWindowPanel.h"

#include "engine/core/EngineObject.h"

DebugScrollablePanel& SimpleDebugWindowPanel::ScrollablePanel() const {
  return *Object().GetComponentInChildren<DebugScrollablePanel>(true);
}

void SimpleDebugWindowPanel::OnFirstFrame() {
  Load();
  _didStart = true;
}

void SimpleDebugWindowPanel::OnEnable() {
  // Until the first frame has passed, OnFirstFrame does the loading.
  if (_didStart) Load();
}

void SimpleDebugWindowPanel::Load() {
  ScrollablePanel().Clear();
  AddOptions();
  ScrollablePanel().FinishedAddingData();
}

void SimpleDebugWindowPanel::ActionOption(std::string title, std::function<void()> action) {
  DebugCellData row{std::move(title), nullptr, nullptr};
  // Wrapped only if there is an action, since calling an empty std::function throws.
  if (action) row.EntryAction = [action = std::move(action)](DebugCellView&) { action(); };
  ScrollablePanel().AddCellDataToScrollList(std::move(row));
}

void SimpleDebugWindowPanel::DebugToggle(const std::string& on, const std::string& off,
                                         std::function<bool()> get, std::function<void()> onToggle) {
  SelfTitledOption([=] { return get() ? on : off; }, std::move(onToggle));
}

void SimpleDebugWindowPanel::SelfTitledOption(std::function<std::string()> title,
                                              std::function<void()> change) {
  // Evaluated first, because title is moved into the row's action below.
  std::string now = title();
  ScrollablePanel().AddCellDataToScrollList(
      {std::move(now),
       [title = std::move(title), change = std::move(change)](DebugCellView& row) {
         change();
         row.ChangeTitle(title());
       },
       nullptr});
}

void SimpleDebugWindowPanel::FieldOption(std::string text, std::function<void(const std::string&)> onEdited) {
  ScrollablePanel().AddCellDataToScrollList({std::move(text), nullptr, std::move(onEdited)});
}
