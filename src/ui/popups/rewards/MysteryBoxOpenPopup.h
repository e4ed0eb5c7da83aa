#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "ui/popups/rewards/MysteryBoxView.h"
#include "ui/tutorials/PopupTutorialInterfaces.h"

/// Opens a mystery box. Can only be closed by collecting the contents.
class MysteryBoxOpenPopup : public FullScreenPopup,
                            public IPopupButtonTutorial,
                            public IMysteryBoxRewardTutorialHighlight {
 public:
  static constexpr const char* ClassName = "MysteryBoxOpenPopup";

  Handle<MysteryBoxView> Box;
  /// DefaultBackgroundContainer is used if the box has no background of its own.
  Handle<EngineObject> DefaultBackgroundContainer, CustomBackgroundContainer;
  SerializedPrefabDictionary BackgroundPrefabs;
  Handle<EngineObject> DescriptionBoxContainer;
  Handle<Label> DescriptionLbl;

  void Describe(Fields& fields) override;
  Button* GetButtonForTutorial() const override { return Box->CloseBtn.Get(); }
  RewardableItemView* GetRewardView(const std::string& rewardId, bool lookForPrefixOnly) const override {
    return Box->Rewards->GetRewardView(rewardId, lookForPrefixOnly);
  }
  void Initialize(MysteryBoxView::Box box, Action onClaimed);
  void OnStart() override;
  /// Returns false until the close button has appeared.
  bool AllowsBackKey() const override { return Box->CloseBtn->Object().IsActive(); }
  void Close() override;
  void Open();
  void PrepareForTutorials() override;
  void CleanupFromTutorials() override;

 private:
  Action _onClaimed;
};
