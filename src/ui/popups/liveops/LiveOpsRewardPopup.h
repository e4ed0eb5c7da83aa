#pragma once

#include "ui/popups/liveops/LiveOpsSimplePopup.h"
#include "ui/rewards/RewardableItemGroupView.h"

/// Shows rewards of an event that were just granted. The player can only close the popup by claiming them.
class LiveOpsRewardPopup : public LiveOpsArtworkPopup {
 public:
  static constexpr const char* ClassName = "LiveOpsRewardPopup";
  Handle<LiveOpsButton> Claim;
  Handle<RewardableItemGroupView> Rewards;

  void Describe(Fields& fields) override;
  bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt) override;
  bool AllowsBackKey() const override { return false; }
  void WillHide() override { FullScreenPopup::ShowSceneBelow(true); }
  void DidOpen() override {
    FullScreenPopup::ShowSceneBelow(false);
    LiveOpsArtworkPopup::DidOpen();
  }
};
