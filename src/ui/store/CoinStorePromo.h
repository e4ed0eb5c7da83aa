#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/content/LiveOpsEventIdentifier.h"
#include "presentation/skeletons/SimpleSpineView.h"
#include "ui/rewards/RewardableItemGroupView.h"

class CharacterConfiguration;
class LiveOpsEventTracker;
class LocalImage;
class PromoLiveOpsPrompt;

/// What an event sells, in the coin store. A tap opens the event's own message.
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
  /// Null when the event has nothing for the banner, and then nothing is shown.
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
  std::string _textBeforeTimer, _currentCharacterRigName;
};

/// The place for the banner, with what stands there while nothing is promoted.
class CoinStoreLiveOpsPromoWindow : public Component {
 public:
  static constexpr const char* ClassName = "CoinStoreLiveOpsPromoWindow";
  Handle<EngineObject> NormalContainer;
  std::vector<Handle<EngineObject>> PromoContainers;
  Handle<CoinStoreLiveOpsPromoCell> PromoView;

  void Describe(Fields& fields) override;
  /// Shows the first running event that sells something, and gives its prompt; null when there is none.
  std::shared_ptr<PromoLiveOpsPrompt> Refresh();
};
