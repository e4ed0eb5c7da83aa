#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "presentation/popups/Popup.h"

/// Boosters as a gift, so that a tutorial can show how they are used. The player gets them however the popup
/// is left; one that the game never got to close comes again.
class ClaimBoosterTutorialPopup : public Popup {
 public:
  static constexpr const char* ClassName = "ClaimBoosterTutorialPopup";
  Handle<UiImage> ImageIcon;
  Handle<Label> AmountToRewardLabel, DisplayName, Description;
  Handle<Button> ClaimButton;

  void Describe(Fields& fields) override;
  /// `includeFake` shows one more than is given: the one that the tutorial lends. The action remembers the
  /// gift, and is kept together with it.
  void Populate(const std::string& boosterId, int amountGiven, bool includeFake, Action onClick);
  void RefreshBoosterProduct(const std::string& boosterId, int amountGiven);
  void OnStart() override;
  void Back() override { Claim(); }

 private:
  void Claim();

  std::string _boosterId;
  int _amount = 0;
  Action _onClick;
};
