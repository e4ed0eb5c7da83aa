/*
 * Builds a message's row of buttons from its prompt, and for artwork messages also sets the image.
 * Populate creates one view per button, lets ArrangeButtons fit them into the row, and only then
 * applies offsets and scaling. The order matters, because the layout would overwrite individual
 * positions. Each button, whatever its look, ends in DoAction with its own action.
 */
#include "ui/popups/liveops/LiveOpsSimplePopup.h"

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/HelperEngine.h"
#include "engine/widgets/Layout.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/PromptActions.h"
#include "liveops/events/StoreLiveOps.h"
#include "presentation/controls/LocalImage.h"
#include "ui/popups/liveops/LiveOpsButton.h"
#include "ui/popups/liveops/LiveOpsPlacement.h"
#include "ui/social/FacebookButtonRig.h"

namespace {

/// Keeps the button's size.
void ScaleContents(LiveOpsButton& button, float scale) {
  // The larger rectangle and the smaller scale cancel out, and only the contents shrink. At a
  // scale of 0.5, a button 300 wide becomes 600 wide and is drawn at 300 again.
  RectTransform& rect = *button.GetRect();
  rect.SetSize(rect.Size() / scale);
  button.GetTransform().SetLocalScale(scale);
}

}  // namespace

void LiveOpsSimplePopup::Describe(Fields& fields) {
  LiveOpsPopup::Describe(fields);
  fields("ExampleButton", ExampleButton);
  fields("ExamplePurchaseButton", ExamplePurchaseButton);
  fields("ExampleFacebookButton", ExampleFacebookButton);
  fields("ButtonContainer", ButtonContainer);
}

bool LiveOpsSimplePopup::Populate(const LiveOpsEventTracker& tracker,
                                  const std::shared_ptr<LiveOpsPrompt>& prompt) {
  if (!LiveOpsPopup::Populate(tracker, prompt)) return false;
  // A popup without a container is still valid; it just shows no buttons.
  if (!ButtonContainer) return true;
  // The cast is sound because the base Populate has returned false for any other class.
  const auto& buttons = static_cast<const SimpleLiveOpsPrompt&>(*prompt).Buttons;
  std::vector<Handle<LiveOpsButton>> views;
  for (const LiveOpsPromptButton& button : buttons) views.push_back(AddButton(button));
  const float scale = ArrangeButtons();
  for (size_t i = 0; i < views.size(); ++i) {
    // Buttons that couldn't be made stay in the list as null, so that views and buttons share
    // their indices.
    if (!views[i]) continue;
    MoveByPlacement(views[i], buttons[i].OptionalPlacement);
    ScaleContents(*views[i], scale);
    // The coins for connecting hang over the button's corner, and must be in front of the next button.
    if (views[i]->GetComponent<FacebookButtonRig>())
      views[i]->Object().SetSiblingIndex(static_cast<int>(views.size()));
  }
  return true;
}

// The action's class selects the template. Returns null if that template isn't set or has no
// LiveOpsButton, and the message then appears without this button.
Handle<LiveOpsButton> LiveOpsSimplePopup::AddButton(const LiveOpsPromptButton& button) {
  const bool isConnect = dynamic_cast<FacebookConnectLiveOpsPromptAction*>(button.Action.get());
  const auto purchase = std::dynamic_pointer_cast<PurchaseLiveOpsPromptAction>(button.Action);
  const auto& look = purchase ? ExamplePurchaseButton : isConnect ? ExampleFacebookButton : ExampleButton;
  if (!look) return nullptr;
  auto* view = HelperEngine::MakeFromPrefab(*look, ButtonContainer.Get(), true).GetComponent<LiveOpsButton>();
  if (!view) return nullptr;
  view->SetText(button.Title.GetText());
  // Must follow SetText, since SetPurchase immediately replaces the title with the price.
  if (auto* price = dynamic_cast<LiveOpsPurchaseButton*>(view)) price->SetPurchase(purchase);
  const auto act = [this, action = button.Action] { DoAction(action); };
  // A button with this rig gets its action through the rig instead of through Btn.
  if (auto* friends = view->GetComponent<FacebookButtonRig>()) {
    friends->AddOnClickAction(act);
  } else {
    OnTap(view->Btn, act);
  }
  return view;
}

// Returns the scale for the contents of the buttons. With a length of 620 and a spacing of 20, two
// buttons get 300 each and the scale is 1. Three get about 193 each, which gives a scale of about
// 0.64. A single button would give more than 1 and is limited to 1.
float LiveOpsSimplePopup::ArrangeButtons() {
  const auto& buttons = ButtonContainer->Children();
  auto* row = ButtonContainer->GetComponent<HorizontalLayout>();
  if (!row || buttons.empty()) return 1;
  const float length = ButtonContainer->GetRect()->LocalRect().Size().X;
  const auto widthOfEach = [&](auto count) { return (length - row->Spacing * (count - 1)) / count; };
  const float width = widthOfEach(static_cast<float>(buttons.size()));
  for (const EngineObject* button : buttons) {
    // Buttons are only ever narrowed; one that is already small enough keeps its width.
    if (auto* size = button->GetComponent<LayoutSize>()) size->Width = std::min(size->Width, width);
  }
  // Arranged only once, because the row would move the buttons back.
  row->Arrange();
  row->SetEnabled(false);
  // Three buttons have too little space for their texts and icons, so these are scaled down.
  return std::min(1.0f, width / widthOfEach(2.0f));
}

void LiveOpsArtworkPopup::Describe(Fields& fields) {
  LiveOpsSimplePopup::Describe(fields);
  fields("Image", Image, FieldRule::Required);
}

bool LiveOpsArtworkPopup::Populate(const LiveOpsEventTracker& tracker,
                                   const std::shared_ptr<LiveOpsPrompt>& prompt) {
  const auto artwork = std::dynamic_pointer_cast<ArtworkLiveOpsPrompt>(prompt);
  // The prompt's class and the image are checked first, so that no buttons are created for a
  // prompt that can't be shown.
  if (!artwork || !Image || !LiveOpsSimplePopup::Populate(tracker, prompt)) return false;
  Image->Set(KQLiveOpsManager::PathForImageName(artwork->Image), !artwork->Image.IsDownloadedImage);
  MoveByPlacement(Image, artwork->OptionalPlacement);
  return true;
}
