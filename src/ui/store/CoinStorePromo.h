#pragma once

#include <optional>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/content/LiveOpsEventIdentifier.h"
#include "presentation/skeletons/SimpleSpineView.h"
#include "ui/popups/liveops/PromoCharacter.h"
#include "ui/rewards/RewardableItemGroupView.h"

class CharacterConfiguration;
class LiveOpsEventTracker;
class LocalImage;
class PromoLiveOpsPrompt;

/// Banner for an event's offer in the coin store. Opens the event's message when tapped.
class CoinStoreLiveOpsPromoCell : public Component {
 public:
  static constexpr const char* ClassName = "CoinStoreLiveOpsPromoCell";

  Handle<Button> BuyButton;
  Handle<LocalImage> CustomBackground;
  Handle<EngineObject> TimerContainer, SaleBadgeContainer;
  Handle<Label> TimerLabel, LargeTitleText, Description, SaleBadgeText;
  Handle<RewardableItemGroupView> Rewards;
  /// Optional.
  Handle<SimpleSpineView> Character;

  void Describe(Fields& fields) override;
  /// Returns null if the event has no content for the banner.
  std::shared_ptr<PromoLiveOpsPrompt> Populate(const LiveOpsEventTracker& event);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void SetCharacterView(const CharacterConfiguration& character);
  std::string TimeLeft() const;

  LiveOpsEventIdentifier _openKey{""};
  int64_t _invalidation = 0;
  bool _usesLongFormat = false, _usesHoursFormat = false;
  std::string _textBeforeTimer;
  std::optional<PromoCharacter> _shownCharacter;
};

/// Place for the banner, and the objects shown without an offer.
class CoinStoreLiveOpsPromoWindow : public Component {
 public:
  static constexpr const char* ClassName = "CoinStoreLiveOpsPromoWindow";
  Handle<EngineObject> NormalContainer;
  std::vector<Handle<EngineObject>> PromoContainers;
  Handle<CoinStoreLiveOpsPromoCell> PromoView;

  void Describe(Fields& fields) override;
  /// Shows the first running event with an offer and returns its prompt, or null.
  std::shared_ptr<PromoLiveOpsPrompt> Refresh();
};
