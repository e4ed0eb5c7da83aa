/*
 * Answers three questions about a prompt by passing them on to the actions of its buttons: can it
 * be shown, has it been used up, and is its content valid. A button without an action never stands
 * in the way, because it only closes the prompt. The Describe methods name the fields, and derived
 * prompts call their base first.
 */
#include "liveops/events/LiveOpsPrompt.h"

#include <algorithm>

void LiveOpsPromptButton::Describe(Fields& fields) {
  fields("Title", Title);
  fields("Action", Action);
  fields("OptionalPlacement", OptionalPlacement, FieldRule::OmitNone);
}

void LiveOpsPromptText::Describe(Fields& fields) {
  fields("Text", Text);
  fields("OptionalPlacement", OptionalPlacement, FieldRule::OmitNone);
}

void LiveOpsPromptImage::Describe(Fields& fields) {
  fields("IsDownloadedImage", IsDownloadedImage);
  fields("ImageName", ImageName);
}

void EmptyLiveOpsPrompt::Describe(Fields& fields) {
  LiveOpsPrompt::Describe(fields);
  fields("Action", Action);
}

bool SimpleLiveOpsPrompt::StartPrompt(LiveOpsEventTracker& tracker) {
  // Without any button, the player could only close the prompt with the back key.
  if (Buttons.empty()) XButton = LiveOpsPromptButton();
  const auto canStart = [&](const LiveOpsPromptButton& button) {
    return !button.Action || button.Action->StartPrompt(tracker);
  };
  // The close button comes first and the first refusal ends the check, so later actions may remain
  // unprepared when this returns false.
  return (!XButton || canStart(*XButton)) && std::all_of(Buttons.begin(), Buttons.end(), canStart);
}

// Spent means that at least one button has a real action and all such actions are spent. If one of
// two rewards is still open, the prompt is shown again. The close button isn't considered.
bool SimpleLiveOpsPrompt::IsSpent(const LiveOpsEventTracker& tracker) const {
  bool isSpent = false;
  for (const LiveOpsPromptButton& button : Buttons) {
    const LiveOpsPromptAction* action = button.Action.get();
    // Buttons that only close the prompt are no reason to show it again.
    if (!action || dynamic_cast<const EmptyLiveOpsPromptAction*>(action)) continue;
    if (!action->IsSpent(tracker)) return false;
    isSpent = true;
  }
  return isSpent;
}

bool SimpleLiveOpsPrompt::IsMessageValid() const {
  const auto isValid = [](const LiveOpsPromptButton& button) {
    return !button.Action || button.Action->IsActionValid();
  };
  return (!XButton || isValid(*XButton)) && std::all_of(Buttons.begin(), Buttons.end(), isValid);
}

void SimpleLiveOpsPrompt::Describe(Fields& fields) {
  LiveOpsPrompt::Describe(fields);
  fields("XButton", XButton);
  fields("Title", Title);
  fields("Description", Description);
  fields("Buttons", Buttons);
}

// Unlike the base class, this goes on to the next button after a refusal.
bool NonCloseableLiveOpsPrompt::StartPrompt(LiveOpsEventTracker& tracker) {
  for (const LiveOpsPromptButton& button : Buttons) {
    if (button.Action) button.Action->StartPrompt(tracker);
  }
  return true;
}

// Button actions aren't checked here: one non-empty text is enough.
bool NonCloseableLiveOpsPrompt::IsMessageValid() const {
  return !Title.Text.IsEmpty() || !Description.Text.IsEmpty();
}

void ArtworkLiveOpsPrompt::Describe(Fields& fields) {
  SimpleLiveOpsPrompt::Describe(fields);
  fields("Image", Image);
  fields("OptionalPlacement", OptionalPlacement, FieldRule::OmitNone);
}
