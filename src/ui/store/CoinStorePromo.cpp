/*
 * Shows the offer of a running event as a banner in the coin store. The window tries the active
 * events in order until the cell accepts one, then switches between the normal and the promo
 * objects. The cell remembers the event's key and end time from Populate; clicks and the check in
 * each frame use them. When the event ends, the cell signals a store change, which makes the store
 * popup refresh the window and look for another offer.
 */
#include "ui/store/CoinStorePromo.h"

#include "context/KQTimeUtils.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/StoreLiveOps.h"
#include "liveops/store/StoreManager.h"
#include "presentation/controls/LocalImage.h"

namespace {

constexpr const char* DefaultRig = "customer.unpacking";
constexpr const char* DefaultSkin = "default";
constexpr const char* DefaultAnimation = "wave";

// Converts either choice to a new string, so the result doesn't depend on the lifetime of text.
std::string Or(const std::string& text, const char* otherwise) {
  return text.empty() ? otherwise : text;
}

}  // namespace

void CoinStoreLiveOpsPromoCell::Describe(Fields& fields) {
  fields("BuyButton", BuyButton, FieldRule::Required);
  fields("CustomBackground", CustomBackground, FieldRule::Required);
  fields("TimerContainer", TimerContainer, FieldRule::Required);
  fields("TimerLabel", TimerLabel, FieldRule::Required);
  fields("LargeTitleText", LargeTitleText, FieldRule::Required);
  fields("Description", Description, FieldRule::Required);
  fields("Rewards", Rewards, FieldRule::Required);
  fields("SaleBadgeContainer", SaleBadgeContainer, FieldRule::Required);
  fields("SaleBadgeText", SaleBadgeText, FieldRule::Required);
  fields("Character", Character);
}

// Subscribes once. The listener reads _openKey at the moment of the click, so it opens the message
// of the event shown last.
void CoinStoreLiveOpsPromoCell::OnCreate() {
  BuyButton->Clicked.ListenForever(
      [this] { Services::Need<LiveOpsManager>().ShowActiveEventMessage(_openKey); });
}

// All conditions are checked before the first change, so a rejected event leaves the banner as it
// was and the window can try the next one.
std::shared_ptr<PromoLiveOpsPrompt> CoinStoreLiveOpsPromoCell::Populate(const LiveOpsEventTracker& event) {
  const auto sold = event.Profile->GetExtension<ProductLiveOpsExtension>(event.Id);
  const auto product = sold ? sold->GetProduct() : nullptr;
  if (!product) return nullptr;
  // Combines the event and variant of the tracker with the prompt that the product names for the
  // store. The same key finds the texts here and opens the message on a click.
  const LiveOpsEventIdentifier id(event.Id.EventId, sold->StoreDisplayPromptId, event.Id.VariantId);
  const auto prompt = std::dynamic_pointer_cast<PromoLiveOpsPrompt>(event.Profile->GetMessagePrompt(id));
  if (!prompt) return nullptr;

  _openKey = id;
  // Without event data the end time is 0, which lies in the past, so TimeLeft returns an empty
  // text and the timer is hidden.
  _invalidation = event.Data ? event.Data->GetInvalidationTime(*event.Profile) : 0;
  LargeTitleText->Text = prompt->Title.GetText();
  Description->Text = prompt->Description.GetText();
  SaleBadgeText->Text = prompt->SaleBadgeText.GetText();
  SaleBadgeContainer->SetActive(!SaleBadgeText->Text.empty());
  Rewards->Populate(product->Rewards, true, false);
  const LiveOpsPromptImage& artwork = prompt->ImageForStoreSlot;
  CustomBackground->Object().SetActive(artwork.HasImage());
  if (artwork.HasImage()) {
    CustomBackground->Set(KQLiveOpsManager::PathForImageName(artwork), !artwork.IsDownloadedImage);
  }
  SetCharacterView(prompt->Character);
  if (const auto timer = event.Profile->GetExtension<TimedLiveOpsExtension>(event.Id)) {
    _usesHoursFormat = timer->ShouldUseHoursFormat;
    // The hours format is a variant of the long one, so it switches the long format on as well.
    _usesLongFormat = timer->ShouldUseLongDaysFormat || _usesHoursFormat;
    _textBeforeTimer = timer->OptionalBeforeTimerText.GetText();
  }
  return prompt;
}

void CoinStoreLiveOpsPromoCell::SetCharacterView(const CharacterConfiguration& character) {
  if (!Character) return;
  Character->Object().SetActive(character.IsEnabled);
  if (!character.IsEnabled) return;
  // Each name falls back separately: a configuration with only a skin uses that skin on the
  // default rig with the default animation.
  PromoCharacter wanted{Or(character.RigName, DefaultRig), Or(character.SkinName, DefaultSkin),
                        Or(character.StoreBannerAnimationName, DefaultAnimation)};
  // The store can refresh many times while the same offer runs; an unchanged character isn't set
  // up again.
  if (_shownCharacter == wanted) return;
  wanted.ShowIn(*Character);
  _shownCharacter = std::move(wanted);
}

std::string CoinStoreLiveOpsPromoCell::TimeLeft() const {
  // In milliseconds. An end time of 10000 at time 4000 leaves 6000; at 10000 or later the text is
  // empty.
  const int64_t left = _invalidation - TimeUtils::GetTimeNowInMilliseconds();
  if (left <= 0) return "";
  const std::string time = _usesLongFormat ? KQTimeUtils::GetLongFormat(_usesHoursFormat, left)
                                           : KQTimeUtils::GetShortFormat(left);
  // The long format fills a line.
  return _textBeforeTimer.empty() ? time : _textBeforeTimer + (_usesLongFormat ? "<br>" : " ") + time;
}

void CoinStoreLiveOpsPromoCell::OnFrame() {
  if (Services::Need<LiveOpsManager>().IsEventInvalidated(_openKey)) {
    // Updates the store, which then no longer shows this offer.
    Services::Need<StoreManager>().StoreChanged();
    // The refresh may have filled this banner with another event or hidden it, so the timer isn't
    // touched until the next frame.
    return;
  }
  TimerLabel->Text = TimeLeft();
  TimerContainer->SetActive(!TimerLabel->Text.empty());
}

void CoinStoreLiveOpsPromoWindow::Describe(Fields& fields) {
  fields("NormalContainer", NormalContainer, FieldRule::Required);
  fields("PromoContainers", PromoContainers);
  fields("PromoView", PromoView, FieldRule::Required);
}

// The first usable event wins. If the first has ended, the second has no product and the third has
// a full offer, the third is shown and later ones aren't tried.
std::shared_ptr<PromoLiveOpsPrompt> CoinStoreLiveOpsPromoWindow::Refresh() {
  std::shared_ptr<PromoLiveOpsPrompt> shown;
  LiveOpsManager& events = Services::Need<LiveOpsManager>();
  for (const LiveOpsEventTracker& event : events.GetActiveEvents()) {
    // The list may still contain an event that has already ended.
    if (events.IsEventInvalidated(event.Id)) continue;
    if ((shown = PromoView->Populate(event))) break;
  }
  // The normal and the promo objects are switched in opposite directions, so the two groups aren't
  // active together.
  NormalContainer->SetActive(!shown);
  for (const auto& container : PromoContainers) container->SetActive(shown != nullptr);
  return shown;
}
