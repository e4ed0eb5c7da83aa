#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "presentation/popups/Popup.h"

class GateNodeButton;
class GateNodeProfile;
class GateProgressProfile;
class Product;
class VideoAdRewardsModule;

/// Offers to skip a gate's next boss, and explains that the gate's reward will be smaller.
class GateSkipPopup : public Popup {
 public:
  static constexpr const char* ClassName = "GateSkipPopup";

  Handle<Button> SkipWithVideoBtn, SkipWithCoinsBtn;
  Handle<Label> SkipCoinsPriceLbl, MysteryBoxEffectLbl;
  /// Reward of the gate before and after the skip.
  Handle<UiImage> FromMysteryBox, ToMysteryBox;

  void Describe(Fields& fields) override;
  /// button may be null.
  void Populate(std::shared_ptr<GateNodeProfile> node, GateNodeButton* button, VideoAdRewardsModule* video);
  void OnStart() override;
  void BuySkipWithCoins();
  void BuySkipWithVideo();

 protected:
  void OnFrame() override { RefreshVideoAdButton(); }

 private:
  std::shared_ptr<GateProgressProfile> GetProgress() const;
  /// product is null if nothing was paid.
  void RewardSkip(const std::string& skipType, const Product* product);
  void RefreshVideoAdButton();

  std::shared_ptr<GateNodeProfile> _nodeProfile;
  Handle<GateNodeButton> _gateNodeButton;
  VideoAdRewardsModule* _videoModule = nullptr;
};
