#pragma once

#include "engine/animation/Animator.h"
#include "engine/core/Routine.h"
#include "engine/widgets/ScrollView.h"
#include "ui/popups/general/MultiActionPopup.h"

/// Asks a new player for consent. The buttons are enabled when the player has reached the end of the text.
class GDPRSoftSellConsentPopup : public MultiActionPopup {
 public:
  static constexpr const char* ClassName = "GDPRSoftSellConsentPopup";
  /// The text counts as read at this distance from its end, as a fraction of the scroll range.
  static constexpr float ScrollClearance = 0.05f;

  Handle<Button> PrivacyPolicy, Website;
  Handle<ScrollView> Scroll;
  /// Covers the locked buttons. A tap scrolls to the end.
  Handle<Button> DisabledButtonsCoverAndAutoScroll;
  /// Indicates that the text continues. A tap scrolls to the end.
  Handle<EngineObject> MoreBelow;
  Handle<Animator> DeclineButtonAnimator, AcceptButtonAnimator;

  void Describe(Fields& fields) override;
  /// Actions for declining and accepting, in this order.
  void Populate(std::vector<Action> actions) override;
  bool AllowsBackKey() const override { return false; }
  virtual void ShowPrivacyPolicy();
  virtual void ShowWebsite();
  void AutoScrollToBottomOfAgreement();

 protected:
  void OnFrame() override;

 private:
  void OnScrollValueChanged(Vec2 position);
  /// If no browser can be opened, the link shows a message.
  void OpenPage(const std::string& address, Button& link);
  static Routine Scrolling(Handle<GDPRSoftSellConsentPopup> popup);

  bool _isScrolling = false;
  bool _buttonsSetToEnabled = false;
  bool _didPopulate = false;
  bool _didFixScroll = false;
  Subscription _onScroll;
};
