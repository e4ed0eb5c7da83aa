#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "ui/popups/road/DebugLevelView.h"

/// Debug part of the popups before levels. Shows the descriptions of the node and its world, wins the node's
/// next level, or lets the computer play the selected one.
class DebugLevelPopupComponentView : public DebugLevelView {
 public:
  static constexpr const char* ClassName = "DebugLevelPopupComponentView";
  Handle<Label> TitleText, DescriptionText, WorldTitleText;
  Handle<Button> BeatThisLevelButton;

  void Describe(Fields& fields) override;
  void PopulateWithLevel(std::shared_ptr<NodeProfile> node, const WorldProfile* world) override;
  void Clean() override;
  bool RunAutoPlay() override;

 protected:
  void OnCreate() override;

 private:
  void CheatWinLevel();
  static Routine Play(Handle<DebugLevelPopupComponentView> view);
  std::shared_ptr<NodeProfile> _node;
};
