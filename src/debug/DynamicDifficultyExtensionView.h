#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "level/rules/difficulty/DebuggingUpdate.h"
#include "level/view/playback/ModuleView.h"

/// Shows the colours whose probability was adjusted for a new piece, and whether it got one of them.
class LatestCascadeResultItem : public Component {
 public:
  static constexpr const char* ClassName = "LatestCascadeResultItem";
  Handle<Label> LocationLbl, PercentageLbl, ResultLbl;

  void Describe(Fields& fields) override;
  void Refresh(const ManipulationResult& result, int cascadeNumber);
};

/// Lists the new pieces whose colour probabilities were adjusted. Grows until it is cleared.
class LatestCascadeResultWindow : public Component {
 public:
  static constexpr const char* ClassName = "LatestCascadeResultWindow";
  Handle<LatestCascadeResultItem> ExampleItem;
  Handle<RectTransform> Content;
  Handle<Button> ClearBtn;

  void Describe(Fields& fields) override;
  void Refresh(const std::vector<ManipulationResult>& results, int cascadeNumber);

 protected:
  void OnCreate() override;

 private:
  void FitContent();
  std::vector<Handle<LatestCascadeResultItem>> _items;
};

/// Shows how strongly the dynamic difficulty acts, for each distance between a new piece and the cell that
/// needs its colour.
class TierListWindow : public Component {
 public:
  static constexpr const char* ClassName = "TierListWindow";
  Handle<Label> ExampleItem;
  Handle<EngineObject> Content;

  void Describe(Fields& fields) override;
  void Refresh(const std::vector<float>& tiers);

 private:
  std::vector<Handle<Label>> _items;
};

/// Shows the state of the dynamic difficulty adjustment in a running level.
class DynamicDifficultyExtensionView : public ModuleView {
 public:
  static constexpr const char* ClassName = "DynamicDifficultyExtensionView";
  Handle<EngineObject> StatsWindow;
  Handle<Label> ProgressionLbl, CurveLbl;
  Handle<TierListWindow> TierWindow;
  Handle<LatestCascadeResultWindow> ResultWindow;
  Handle<Button> ToggleButton;

  DynamicDifficultyExtensionView();
  void Describe(Fields& fields) override;
  void DoAwakeSetup() override;

 private:
  void Refresh(const DebuggingUpdate& update);
  /// Cascades with adjusted pieces since the last move.
  int _cascadeCounter = 0;
};
