#pragma once

#include "engine/animation/Animator.h"
#include "engine/core/Routine.h"
#include "engine/widgets/ScrollView.h"
#include "ui/popups/general/MultiActionPopup.h"

/// Asks a new player for his consent. His answer counts once he has seen the end of what he is asked.
class GDPRSoftSellConsentPopup : public MultiActionPopup {
 public:
  static constexpr const char* ClassName = "GDPRSoftSellConsentPopup";
  /// So near to the end, from 0 at the end to 1, counts as read.
  static constexpr float ScrollClearance = 0.05f;

  Handle<Button> PrivacyPolicy, Website;
  Handle<ScrollView> Scroll;
  /// Lies over the buttons while they are locked; a tap on it leads to the end.
  Handle<Button> DisabledButtonsCoverAndAutoScroll;
  /// Says until then that the text goes on, and leads there, too.
  Handle<EngineObject> MoreBelow;
  Handle<Animator> DeclineButtonAnimator, AcceptButtonAnimator;

  void Describe(Fields& fields) override;
  /// First to decline, then to accept.
  void Populate(std::vector<Action> actions) override;
  bool AllowsBackKey() const override { return false; }
  virtual void ShowPrivacyPolicy();
  virtual void ShowWebsite();
  void AutoScrollToBottomOfAgreement();

 protected:
  void OnFrame() override;

 private:
  void OnScrollValueChanged(Vec2 position);
  /// Without a browser, the link says so.
  void OpenPage(const std::string& address, Button& link);
  static Routine Scrolling(Handle<GDPRSoftSellConsentPopup> popup);

  bool _isScrolling = false;
  bool _buttonsSetToEnabled = false;
  bool _didPopulate = false;
  bool _didFixScroll = false;
  Subscription _onScroll;
};
