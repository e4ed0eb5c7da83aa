/*
 * Asks for consent and keeps both answer buttons locked until the text has been scrolled close to
 * its end. Populate connects the taps, and OnFrame waits for it before it sets the locked start
 * state and begins to listen for scrolling. Scrolling by the player and by the Scrolling routine
 * both end in OnScrollValueChanged, which unlocks the buttons once. Vertical positions run from 1
 * at the top to 0 at the end.
 */
#include "ui/popups/privacy/GDPRSoftSellConsentPopup.h"

#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/Label.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "services/consent/GDPRManager.h"

void GDPRSoftSellConsentPopup::Describe(Fields& fields) {
  MultiActionPopup::Describe(fields);
  fields("PrivacyPolicy", PrivacyPolicy);
  fields("Website", Website);
  fields("Scroll", Scroll, FieldRule::Required);
  fields("DisabledButtonsCoverAndAutoScroll", DisabledButtonsCoverAndAutoScroll, FieldRule::Required);
  fields("MoreBelow", MoreBelow, FieldRule::Required);
  fields("DeclineButtonAnimator", DeclineButtonAnimator, FieldRule::Required);
  fields("AcceptButtonAnimator", AcceptButtonAnimator, FieldRule::Required);
}

void GDPRSoftSellConsentPopup::Populate(std::vector<Action> actions) {
  MultiActionPopup::Populate(std::move(actions));
  OnTap(PrivacyPolicy, [this] { ShowPrivacyPolicy(); });
  OnTap(Website, [this] { ShowWebsite(); });
  OnTap(DisabledButtonsCoverAndAutoScroll, [this] { AutoScrollToBottomOfAgreement(); });
  // The popup is still inactive, so the search must include inactive objects.
  OnTap(MoreBelow->GetComponentInChildren<Button>(true), [this] { AutoScrollToBottomOfAgreement(); });
  _didPopulate = true;
}

void GDPRSoftSellConsentPopup::OnFrame() {
  MultiActionPopup::OnFrame();
  if (!_didPopulate) return;
  // Runs from the frame after the setup. A text 400 high in a view of 600 fits, so the end
  // position 0 is passed on by hand and unlocks the buttons.
  if (_didFixScroll) {
    // A text that fits isn't scrolled, so there would be no event.
    if (Scroll->Content->Size().Y <= Scroll->GetRect()->Size().Y) OnScrollValueChanged({0.5f, 0});
    return;
  }
  _didFixScroll = true;
  Scroll->SetNormalizedPosition({0.5f, 1});
  DeclineButtonAnimator->Play("Disabled");
  AcceptButtonAnimator->Play("Disabled");
  _onScroll = Scroll->Changed.Listen([this](Vec2 position) { OnScrollValueChanged(position); });
}

void GDPRSoftSellConsentPopup::OnScrollValueChanged(Vec2 position) {
  // With a clearance of 0.05, position 0.06 changes nothing and 0.05 unlocks. The flag makes this
  // final, so scrolling back up doesn't lock the buttons again.
  if (_buttonsSetToEnabled || position.Y > ScrollClearance) return;
  _buttonsSetToEnabled = true;
  DisabledButtonsCoverAndAutoScroll->Object().SetActive(false);
  MoreBelow->SetActive(false);
  DeclineButtonAnimator->Play("Normal");
  AcceptButtonAnimator->Play("Normal");
}

void GDPRSoftSellConsentPopup::AutoScrollToBottomOfAgreement() {
  // Without the flag, a second tap would start another routine, and the two together would scroll
  // twice as fast.
  if (_isScrolling || Scroll->NormalizedPosition().Y <= ScrollClearance) return;
  _isScrolling = true;
  StartRoutine(Scrolling(this));
}

Routine GDPRSoftSellConsentPopup::Scrolling(Handle<GDPRSoftSellConsentPopup> popup) {
  for (float position; (position = popup->Scroll->NormalizedPosition().Y) > 0.01f;) {
    // From 1 down to 0.01 this takes about 198 frames, or 3.3 seconds at 60 frames per second. The
    // position is read anew each time, so scrolling by the player is taken into account.
    popup->Scroll->SetVerticalPosition(std::max(0.0f, position - 0.005f));
    co_await NextFrame();
  }
  popup->Scroll->SetVerticalPosition(0);
  popup->_isScrolling = false;
}

void GDPRSoftSellConsentPopup::ShowPrivacyPolicy() {
  OpenPage(GDPRManager::GetPrivacyPolicyUrl(), *PrivacyPolicy);
}

void GDPRSoftSellConsentPopup::ShowWebsite() {
  OpenPage(GDPRManager::GetInfoUrl(), *Website);
}

void GDPRSoftSellConsentPopup::OpenPage(const std::string& address, Button& link) {
  // The callback may run after the popup is gone, so it holds the label by a handle.
  GetEngine().GetDevice().OpenAddress(address, [text = Handle(link.Object().GetComponent<Label>())] {
    if (text) LocalizedRichUiText::Show(text, "NO_BROWSER_TITLE");
  });
}
