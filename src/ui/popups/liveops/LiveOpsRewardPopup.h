#pragma once

#include "ui/popups/liveops/LiveOpsSimplePopup.h"
#include "ui/rewards/RewardableItemGroupView.h"

/// Rewards of an event. Can only be closed by collecting them, even if the event has ended. Nothing is
/// granted before that.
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

 protected:
  void OnDestroy() override;

 private:
  bool _isOffered = false;
};
