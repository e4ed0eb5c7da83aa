/*
 * Fills a container with one debug page at a time, made from a template. A page that is left for
 * another one is only deactivated and put in the history, so it keeps its state. A page that is
 * left by going back is destroyed. InitializePanel ends each of these ways, and the history must
 * be up to date before it runs, because the back button's visibility depends on it.
 */
#include "debug/menu/DebugContentWindow.h"

#include <algorithm>

#include "debug/menu/SimpleDebugWindowPanel.h"
#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"

void DebugContentWindowPanel::Close() {
  if (Navigator) Navigator->GoBack();
}

void AvailablePanel::Describe(Fields& fields) {
  fields("Key", Key);
  fields("Title", Title);
  fields("Prefab", Prefab);
  fields("IsDefault", IsDefault);
}

void DebugContentWindow::Describe(Fields& fields) {
  fields("BackBtn", BackBtn, FieldRule::Required);
  fields("TitleLbl", TitleLbl, FieldRule::Required);
  fields("Container", Container, FieldRule::Required);
  fields("DefaultPanel", DefaultPanel, FieldRule::Required);
  fields("Panels", Panels);
}

void DebugContentWindow::OnCreate() {
  BackBtn->Clicked.ListenForever([this] { GoBack(); });
  // A page may have been requested before the window became visible.
  if (_activeContent) return;
  // If several pages are marked as default, the last one is used.
  const auto first =
      std::find_if(Panels.rbegin(), Panels.rend(), [](const auto& one) { return one.IsDefault; });
  if (first != Panels.rend()) MakePanel(*first);
}

const AvailablePanel* DebugContentWindow::Find(const std::string& key) const {
  const auto found = std::ranges::find(Panels, key, &AvailablePanel::Key);
  return found == Panels.end() ? nullptr : &*found;
}

// Moves the active page to the history. Without an active page nothing is added, so the first page
// gets no back button.
void DebugContentWindow::PutAside() {
  if (!_activeContent) return;
  _backlogOfPanels.push_back(_activeContent);
  _activeContent->Object().SetActive(false);
  _activeContent = nullptr;
}

void DebugContentWindow::GoToPanel(const std::string& key) {
  const AvailablePanel* panel = Find(key);
  // Looked up before PutAside, so an unknown key leaves the current page showing.
  if (!panel) return;
  PutAside();
  MakePanel(*panel);
}

// The class must derive from SimpleDebugWindowPanel, since the cast isn't checked. The title also
// serves as the page's id.
void DebugContentWindow::GoToPanel(const ComponentClass& panel, const std::string& title) {
  PutAside();
  EngineObject& made = HelperEngine::MakeFromPrefab(*DefaultPanel, Container.Get(), true);
  auto& list = static_cast<SimpleDebugWindowPanel&>(made.AddComponent(panel));
  InitializePanel(list, title, title);
}

void DebugContentWindow::MakePanel(const AvailablePanel& panel) {
  EngineObject& made = HelperEngine::MakeFromPrefab(*panel.Prefab, Container.Get(), true);
  if (auto* page = made.GetComponent<DebugContentWindowPanel>())
    InitializePanel(*page, panel.Title, panel.Key);
}

void DebugContentWindow::InitializePanel(DebugContentWindowPanel& panel, const std::string& title,
                                         const std::string& key) {
  _activeContent = &panel;
  panel.Navigator = this;
  panel.PanelId = key;
  TitleLbl->Text = title;
  BackBtn->Object().SetActive(!_backlogOfPanels.empty());
  // Needed for pages from the history, which PutAside deactivated.
  panel.Object().SetActive(true);
}

void DebugContentWindow::GoBack() {
  // The first page can't be left: with an empty history it stays as it is.
  if (_backlogOfPanels.empty()) return;
  if (_activeContent) _activeContent->Object().Destroy();
  const Handle<DebugContentWindowPanel> last = _backlogOfPanels.back();
  _backlogOfPanels.pop_back();
  // Only pages in Panels are found by their id. A list page opened as "Level Play Options"
  // normally isn't, so its id is shown, which is that same title.
  const AvailablePanel* known = Find(last->PanelId);
  InitializePanel(*last, known ? known->Title : last->PanelId, last->PanelId);
}
