/*
 * Offers more moves and settles the answer for the waiting level. Opening looks up the product and
 * fills the popup before showing it; a store change repeats the lookup and the filling for the
 * open popup. Purchase, refusal and an answer given elsewhere all end in Close, where the state
 * flags decide whether Decline still has to run, which either answers the level or leaves that to
 * a warning popup.
 */
#include "ui/popups/level/OutOfMovesPopup.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "level/view/hud/IBoosterAttentionEffectsController.h"
#include "level/view/input/InputManager.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/store/OutOfMovesControlsManager.h"
#include "liveops/store/StoreManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LevelPopups.h"

namespace {

const Logger logger("OutOfMovesPopup");

AnimatedDimmer* GetDimmer() {
  const KQPopupAccessor* layer = KQPopupAccessor::Instance();
  return layer ? layer->Dimmer.Get() : nullptr;
}

void RemoveCutouts() {
  if (AnimatedDimmer* dimmer = GetDimmer()) dimmer->RemoveVignetteCutouts();
}

/// The level waits for an answer. If the popup that asks for it can't be opened, declines the offer and
/// returns null.
Popup* OpenOrDecline(const std::function<Popup*()>& open) {
  try {
    if (Popup* popup = open()) return popup;
  } catch (const std::exception& error) {
    logger.Error("The offer of more moves can't be shown: {}", error.what());
  }
  ContinueGameBasePopup::DoNotContinueGame();
  return nullptr;
}

std::shared_ptr<const Product> FindOffer(const ContinueGameInput& input) {
  return Services::Need<StoreManager>().GetExtraMoves(input.NumberOfOutOfMovesAttempts,
                                                      input.PricingConsiderations);
}

}  // namespace

void LeftoverView::Describe(Fields& fields) {
  fields("Icon", Icon, FieldRule::Required);
  fields("Amount", Amount, FieldRule::Required);
}

void OutOfMovesPopup::Describe(Fields& fields) {
  ContinueGameBasePopup::Describe(fields);
  fields("LeftoverContainer", LeftoverContainer);
  fields("ExampleLeftover", ExampleLeftover);
}

void OutOfMovesPopup::Populate(Input input) {
  ContinueGameBasePopup::Populate(std::move(input));
  if (!Configuration.Plus5MovesProduct) return;
  ShowLeftover();
  _storeChanges = Services::Need<StoreManager>().StoreChanged.Listen([this] { StoreDataWasRefreshed(); });
}

void OutOfMovesPopup::ShowLeftover() {
  // Populate runs again after a store change, so the earlier copies have to go first.
  for (const auto& old : std::exchange(_leftovers, {})) {
    if (old) old->Destroy();
  }
  if (!LeftoverContainer || !ExampleLeftover) return;
  // The check for an active container lets the window shrink only once. With a height of 900 and a
  // container of 200 it becomes 700, and a later refresh leaves it there.
  if (Configuration.Leftover.empty() && LeftoverContainer->IsSelfActive()) {
    // The goals aren't listed while more customers wait. The parts below hang on the window's lower edge.
    LeftoverContainer->SetActive(false);
    RectTransform& window = *LeftoverContainer->Parent()->GetRect();
    window.SetSize(window.Size() - Vec2{0, LeftoverContainer->GetRect()->Size().Y});
  }
  for (const auto& [picture, amount] : Configuration.Leftover) {
    EngineObject& object = GetEngine().Clone(ExampleLeftover->Object(), ExampleLeftover->Object().Parent());
    object.SetActive(true);
    auto* item = object.GetComponent<LeftoverView>();
    item->Icon->Sprite = picture;
    item->Amount->Text = std::to_string(amount);
    _leftovers.push_back(&object);
  }
}

void OutOfMovesPopup::StoreDataWasRefreshed() {
  if (_boughtMoves || _isClosing) return;
  Input input = Configuration;
  // If the store no longer has an offer, Populate opts out and thereby closes the popup.
  input.Plus5MovesProduct = FindOffer(input);
  Populate(std::move(input));
}

void OutOfMovesPopup::ContinueGame() {
  _boughtMoves = true;
  ContinueGameBasePopup::ContinueGame();
}

void OutOfMovesPopup::Close() {
  // Only the first call gets through, so the offer is declined at most once.
  if (std::exchange(_isClosing, true)) return;
  if (!_boughtMoves && !_isAnsweredElsewhere) Decline();
  Popup::Close();
}

void OutOfMovesPopup::OnFrame() {
  ContinueGameBasePopup::OnFrame();
  const auto level = InputManager::Find<ContinueGameInputExtension>();
  // Looks for the change from waiting to not waiting. For false, true, true, false the popup
  // closes on the fourth frame; the first false doesn't count, as the level may not be waiting
  // yet.
  const bool wasWaiting = std::exchange(_isLevelWaiting, level && level->IsLevelWaiting());
  if (!wasWaiting || _isLevelWaiting) return;
  _isAnsweredElsewhere = true;
  Close();
}

void OutOfMovesPopup::Decline() {
  // No offer, so no "play on": end the level without the warnings, whose "play on" would reopen this popup.
  if (!Configuration.Plus5MovesProduct) return DoNotContinueGame();
  OpenOrDecline([&]() -> Popup* {
    if (Configuration.NeedsShopWarning) {
      // Holds a copy of the configuration, since this popup may be gone when the player decides.
      const auto playOn = [input = Configuration] { LevelPopups::OpenOutOfMovesPopup(input); };
      return LevelPopups::OpenWarnLoseAllShopProgressPopup(DoNotContinueGame, playOn);
    }
    // Null isn't a failure here: without missions to warn about, OpenOrDecline declines directly.
    return Configuration.MissionsSummary ? LevelPopups::OpenWarnLoseMissionProgressPopup(Configuration)
                                         : nullptr;
  });
}

// Has side effects besides its answer: it stops the booster effects that DidHideAnimation
// restarts, and clears old cutouts before it prepares the one for the stage.
bool OutOfMovesPopup::ShouldPlayScaleOpenAnimation() const {
  if (Configuration.Controller) Configuration.Controller->StopAllBoosterAttentionEffectsForLevel();
  RemoveCutouts();
  AnimatedDimmer* dimmer = GetDimmer();
  if (dimmer && Configuration.Stage) dimmer->PrepareVignetteCutout(*Configuration.Stage);
  return true;
}

void OutOfMovesPopup::DidHideAnimation(bool wasBacklogged) {
  if (!wasBacklogged && Configuration.Controller) {
    Configuration.Controller->StartAllBoosterAttentionEffectsForLevel();
  }
  RemoveCutouts();
  ContinueGameBasePopup::DidHideAnimation(wasBacklogged);
}

// Clears the cutouts here as well, in case the popup is destroyed without having been hidden.
void OutOfMovesPopup::WillDestroy() {
  ContinueGameBasePopup::WillDestroy();
  RemoveCutouts();
}

Popup* LevelPopups::OpenOutOfMovesPopup(ContinueGameInput input) {
  return OpenOrDecline([&] {
    // Looked up anew on each opening, so a popup reopened from the shop warning doesn't reuse the
    // old product.
    input.Plus5MovesProduct = FindOffer(input);
    const bool isSimple = Services::Need<OutOfMovesControlsManager>().GetTriggers().IsSimplifiedUiEnabled;
    auto* popup = Make<OutOfMovesPopup>(isSimple ? "OutOfMovesPopup_v2" : "OutOfMovesPopup");
    if (popup) popup->Populate(std::move(input));
    return Show(popup);
  });
}
