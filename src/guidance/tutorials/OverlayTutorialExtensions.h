/*
 * Declares tutorial steps that are configured through described fields: cutouts in the overlay, a
 * banner with a character, a button, and arrows or hands. Each step gets a done callback in Start
 * and must run it for the step to complete. The button step also lets other code press its button
 * through ITutorialButtonController.
 */
#pragma once

#include "engine/utilities/AdvancePlacement.h"
#include "guidance/tutorials/TutorialExtension.h"

/// Highlights parts of the screen.
class AreaShowcaseTutorialExtension : public CopiedByValue<AreaShowcaseTutorialExtension, TutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "AreaShowcaseTutorialExtension";
  // Handed to the overlay as a whole in one call, not area by area.
  std::vector<AdvancePlacement> ShowcaseAreaList;

  AreaShowcaseTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Areas to Showcase"; }
  void Describe(Fields& fields) override;

 protected:
  // Runs done immediately, so this step doesn't wait for the player.
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};

/// Shows a character with a speech bubble.
class BannerTutorialExtension : public CopiedByValue<BannerTutorialExtension, TutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "BannerTutorialExtension";
  AdvancePlacement Placement;
  ChatViewData CharacterChatData;

  BannerTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Character Info Banner"; }
  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;

 protected:
  // Done runs when the character has appeared, not when the player has read the text.
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};

/// Shows a button and waits for a tap on it.
class ButtonTutorialExtension : public CopiedByValue<ButtonTutorialExtension, TutorialExtension>,
                                public ITutorialButtonController {
 public:
  static constexpr const char* CLASS_ID = "ButtonTutorialExtension";
  /// Seconds.
  float DelayBeforeAppearance = 0;
  LocalizedText Text;
  AdvancePlacement Placement;

  ButtonTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Simple Button"; }
  // Separate from DelayBeforeAppearance, which Start applies itself once it runs.
  float DefaultDelay() const override { return 1; }
  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;
  void ForceButtonClick() override;
  // False during the delay, after Cleanup and after a forced click, because the handle is empty
  // then.
  bool IsButtonClickable() const override { return ExitButton && ExitButton->IsRunning(); }

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;

 private:
  // Set when the delay is over and the button is shown. It is only used to press and query the
  // button, while closing goes through the view manager.
  Handle<Button> ExitButton;
};

/// An arrow or a hand.
class EmphasisComponent : public Describable {
 public:
  enum class ComponentType { Arrow, Pointer };

  /// Name of a `SquareDirection`. For arrows only.
  std::string SquareDirectionToPoint;
  /// Name of a `ComponentType`.
  std::string Type;
  AdvancePlacement Placement;

  void Describe(Fields& fields) override;
  // The comparison is exact, so an empty text or "pointer" in lower case gives an arrow.
  ComponentType GetType() const { return Type == "Pointer" ? ComponentType::Pointer : ComponentType::Arrow; }
  // Falls back to Top if the name isn't known.
  int GetDirection() const;
};

/// Points at places on the screen.
class EmphasisComponentTutorialExtension
    : public CopiedByValue<EmphasisComponentTutorialExtension, TutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "EmphasisComponentTutorialExtension";
  // Shown in list order. Arrows and hands can be mixed.
  std::vector<EmphasisComponent> Components;

  EmphasisComponentTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Emphasis Component Options"; }
  void Describe(Fields& fields) override;
  // Clears arrows and hands with one call each, not component by component.
  void Cleanup(bool isAnimated) override;

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};
