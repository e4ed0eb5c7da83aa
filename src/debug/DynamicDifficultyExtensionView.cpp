/*
 * Displays what the difficulty adjustment reports while a level runs. The view listens for two
 * packages: a debugging update refreshes the labels, the tier list and the result list, and a move
 * restarts the numbering of cascades. The result list appends clones of an example item, while the
 * tier list makes its labels once and then rewrites their text.
 */
#include "debug/DynamicDifficultyExtensionView.h"

#include <spdlog/fmt/fmt.h>

#include <algorithm>

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/values/NormalNumberFormatter.h"
#include "level/engine/session/LimitCheckMechanic.h"

namespace {

constexpr float ItemHeight = 100;

/// For example "12.50%".
std::string Percentage(float part) {
  // The part is a fraction in which 1 means 100%, so 0.125 becomes 12.5 and is shown with two
  // decimals.
  return NormalNumberFormatter::DisplayFloat(part * 100, "n2") + "%";
}

}  // namespace

void LatestCascadeResultItem::Describe(Fields& fields) {
  fields("LocationLbl", LocationLbl, FieldRule::Required);
  fields("PercentageLbl", PercentageLbl, FieldRule::Required);
  fields("ResultLbl", ResultLbl, FieldRule::Required);
}

void LatestCascadeResultItem::Refresh(const ManipulationResult& result, int cascadeNumber) {
  // Rows and columns count from 0 in the result but from 1 on screen: A = 0 and B = 4 in the
  // second cascade give "(2) (R:1, C:5)".
  LocationLbl->Text =
      fmt::format("({}) (R:{}, C:{})", cascadeNumber, result.Location.A + 1, result.Location.B + 1);
  PercentageLbl->Text = Percentage(result.CalculateTotalOriginalPercentage()) + " to " +
                        Percentage(result.CalculateTotalNewPercentage());
  const bool isGood = result.WasSuccessful();
  ResultLbl->Text = result.GetDisplayOfDesiredOptions() + ", " + (isGood ? "YES" : "NO");
  ResultLbl->Color = isGood ? Color{0.1f, 0.6f, 0.1f} : Color{0.85f, 0.1f, 0.1f};
}

void LatestCascadeResultWindow::Describe(Fields& fields) {
  fields("ExampleItem", ExampleItem, FieldRule::Required);
  fields("Content", Content, FieldRule::Required);
  fields("ClearBtn", ClearBtn, FieldRule::Required);
}

void LatestCascadeResultWindow::OnCreate() {
  ClearBtn->Clicked.ListenForever([this] {
    // Destroys the cloned objects before dropping their handles, since the list is the only record
    // of which clones belong to this window.
    for (const auto& item : _items) item->Object().Destroy();
    _items.clear();
    FitContent();
  });
}

void LatestCascadeResultWindow::Refresh(const std::vector<ManipulationResult>& results, int cascadeNumber) {
  for (const ManipulationResult& result : results) {
    // The clone is activated explicitly, so the example item itself can stay inactive in the
    // scene.
    EngineObject& made = GetEngine().Clone(ExampleItem->Object(), &Content->Object());
    made.SetActive(true);
    _items.emplace_back(made.GetComponent<LatestCascadeResultItem>())->Refresh(result, cascadeNumber);
  }
  FitContent();
}

void LatestCascadeResultWindow::FitContent() {
  // The height follows from the number of items, so this has to run after each change of the list:
  // three items give 300, an empty list 0. The width is kept.
  Content->SetSize({Content->Size().X, ItemHeight * static_cast<float>(_items.size())});
}

void TierListWindow::Describe(Fields& fields) {
  fields("ExampleItem", ExampleItem, FieldRule::Required);
  fields("Content", Content, FieldRule::Required);
}

void TierListWindow::Refresh(const std::vector<float>& tiers) {
  // Labels are only made while there are none. Later updates reuse them, and the smaller of both
  // sizes limits the loop below, so that neither list is read past its end.
  if (_items.empty()) {
    for (size_t i = 0; i < tiers.size(); ++i) {
      EngineObject& made = GetEngine().Clone(ExampleItem->Object(), Content.Get());
      made.SetActive(true);
      _items.emplace_back(made.GetComponent<Label>());
    }
  }
  for (size_t i = 0; i < std::min(tiers.size(), _items.size()); ++i) {
    _items[i]->Text = fmt::format("Tier {}: {}", i + 1, Percentage(tiers[i]));
  }
}

DynamicDifficultyExtensionView::DynamicDifficultyExtensionView() {
  Packages.On<DebuggingUpdate>([this](const DebuggingUpdate& update) { Refresh(update); });
  // A move sets the counter to 0, and `Refresh` increments it before use, so the first cascade
  // with results after a move has number 1.
  Packages.On<MoveUpdate>([this](const MoveUpdate&) { _cascadeCounter = 0; });
}

void DynamicDifficultyExtensionView::Describe(Fields& fields) {
  fields("StatsWindow", StatsWindow, FieldRule::Required);
  fields("ProgressionLbl", ProgressionLbl, FieldRule::Required);
  fields("CurveLbl", CurveLbl, FieldRule::Required);
  fields("TierWindow", TierWindow, FieldRule::Required);
  fields("ResultWindow", ResultWindow, FieldRule::Required);
  fields("ToggleButton", ToggleButton, FieldRule::Required);
}

void DynamicDifficultyExtensionView::DoAwakeSetup() {
  ModuleView::DoAwakeSetup();
  ToggleButton->Object().SetActive(DeviceInfo::ShowDebug());
  ToggleButton->Clicked.ListenForever([this] { StatsWindow->SetActive(!StatsWindow->IsSelfActive()); });
}

void DynamicDifficultyExtensionView::Refresh(const DebuggingUpdate& update) {
  ProgressionLbl->Text = Percentage(update.ActiveProgressionValue);
  CurveLbl->Text = NormalNumberFormatter::DisplayFloat(update.ActiveCurveValue, "n2");
  TierWindow->Refresh(update.ActiveTiers);
  // Updates without results don't use up a number: results, no results, then results again are
  // listed as cascades 1 and 2.
  if (!update.Results.empty()) ResultWindow->Refresh(update.Results, ++_cascadeCounter);
}
