#pragma once

#include "ui/popups/liveops/LiveOpsButton.h"
#include "ui/popups/liveops/LiveOpsPopup.h"
#include "ui/rewards/RewardableItemGroupView.h"

class CharacterConfiguration;
class LocalImage;
class SimpleSpineView;

/// Shows the offer of an event.
class LiveOpsPromoPopup : public LiveOpsPopup {
 public:
  static constexpr const char* ClassName = "LiveOpsPromoPopup";
  Handle<LiveOpsPurchaseButton> BuyButton;
  Handle<LocalImage> Image;
  /// Its parent is a badge, which is hidden if there is no text.
  Handle<Label> DiscountLabel;
  /// Optional.
  Handle<SimpleSpineView> Character;
  Handle<Label> ItemDescriptions;
  Handle<EngineObject> TopLimitedTimeOfferContainer;
  Handle<Label> TopLimitedTimeOfferLabel;
  /// Layouts for one reward, two rewards and so on. The last one is also used for larger numbers.
  std::vector<Handle<RewardableItemGroupView>> RewardsLayouts;

  void Describe(Fields& fields) override;
  bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt) override;
  void DoAction(const std::shared_ptr<LiveOpsPromptAction>& action) override;

 protected:
  void SetTimerLabel(const std::string& timer) override;

 private:
  void ShowRewards(const std::vector<RewardGrant>& rewards);
  void ShowCharacter(const CharacterConfiguration& configuration);

  Subscription _storeChanges;
};
