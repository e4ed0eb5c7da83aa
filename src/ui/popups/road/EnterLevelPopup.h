#pragma once

#include "engine/widgets/Label.h"
#include "meta/catalogue/WorldProfile.h"
#include "presentation/popups/Popup.h"
#include "presentation/views/StateViewSwitcher.h"

/// Stands between a level's node and the level.
class EnterLevelPopup : public Popup {
 public:
  static constexpr const char* ClassName = "EnterLevelPopup";
  Handle<Label> ModeText, LevelNumberText;
  Handle<Button> EnterLevelButton;
  /// The look of a hard level, and of the others.
  Handle<StateViewSwitcher> HardModeViewSwitcher;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void Initialize(std::shared_ptr<KQMiniLevelProfile> level, std::shared_ptr<NodeProfile> node,
                  std::shared_ptr<KQWorldProfile> world);
  void DidClose() override;

 private:
  std::shared_ptr<KQMiniLevelProfile> _level;
  std::shared_ptr<NodeProfile> _node;
  bool _shouldGoToLevel = false;
};
