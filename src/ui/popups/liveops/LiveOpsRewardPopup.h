#pragma once

#include "ui/popups/liveops/LiveOpsSimplePopup.h"
#include "ui/rewards/RewardableItemGroupView.h"

/// Rewards of an event. The player can only close the popup by collecting them, even if the event has ended.
/// Rewards that were already granted at the event's end are only displayed.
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
  bool IsTakenElsewhere() const override;

 private:
  std::shared_ptr<IRewardableMessageExtension> _source;
  std::vector<RewardGrant> _rewards;
  bool _isOffered = false;
};
