#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "presentation/popups/Popup.h"

/// Gives the player boosters that a tutorial will explain. They are granted however the player closes the
/// popup. If the game ends before that, the gift is offered again.
class ClaimBoosterTutorialPopup : public Popup {
 public:
  static constexpr const char* ClassName = "ClaimBoosterTutorialPopup";
  Handle<UiImage> ImageIcon;
  Handle<Label> AmountToRewardLabel, DisplayName, Description;
  Handle<Button> ClaimButton;
  /// Key of the tutorial. Each tutorial gives its boosters once.
  std::string Tutorial;

  void Describe(Fields& fields) override;
  /// includeFake: shows an additional booster, which the tutorial lends. onClick must record that the
  /// boosters were given; both are saved together.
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
