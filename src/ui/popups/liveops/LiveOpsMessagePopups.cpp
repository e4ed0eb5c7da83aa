/*
 * Chooses the popup for an event's prompt by the prompt's class, fills it and shows it, and
 * registers the component classes of these popups and their buttons.
 */
#include "engine/core/ComponentClasses.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/StoreLiveOps.h"
#include "presentation/popups/LiveOpsPopups.h"
#include "ui/UiComponents.h"
#include "ui/popups/liveops/LiveOpsButton.h"
#include "ui/popups/liveops/LiveOpsMissionProgressPopup.h"
#include "ui/popups/liveops/LiveOpsPromoPopup.h"
#include "ui/popups/liveops/LiveOpsRewardPopup.h"

namespace {

// The first match wins, so derived classes must come before their bases. A mission progress prompt
// is also an artwork prompt and a simple prompt, and would get the plain popup if those were
// tested first.
const char* KeyFor(const LiveOpsPrompt* prompt) {
  if (dynamic_cast<const PromoLiveOpsPrompt*>(prompt)) return "LiveOpsPopup_PromoBundle";
  if (dynamic_cast<const RewardLiveOpsPrompt*>(prompt)) return "Generic_RewardPopup";
  if (dynamic_cast<const MissionProgressLiveOpsPrompt*>(prompt)) return "Event_InAppMessage";
  if (dynamic_cast<const EmbeddedImageLiveOpsPrompt*>(prompt)) return "UI_InAppMessage";
  if (dynamic_cast<const ArtworkLiveOpsPrompt*>(prompt)) return "Custom_InAppMessage";
  if (dynamic_cast<const SimpleLiveOpsPrompt*>(prompt)) return "LiveOpsPopup_A";
  return nullptr;
}

}  // namespace

Popup* LiveOpsPopups::OpenLiveOpsPopup(const LiveOpsEventTracker& tracker,
                                       const std::shared_ptr<LiveOpsPrompt>& prompt) {
  const char* key = KeyFor(prompt.get());
  auto* popup = key ? Make<LiveOpsPopup>(key) : nullptr;
  // A popup that can't show the prompt is closed before it reaches Show. A null prompt or an
  // unknown class has no key, and Show then gets null.
  if (popup && !popup->Populate(tracker, prompt)) popup->Close();
  return Show(popup);
}

void AddLiveOpsPopups(ComponentClasses& classes) {
  classes.Add<LiveOpsArtworkPopup>();
  classes.Add<LiveOpsButton>();
  classes.Add<LiveOpsMissionProgressPopup>();
  classes.Add<LiveOpsPromoPopup>();
  classes.Add<LiveOpsPurchaseButton>();
  classes.Add<LiveOpsRewardPopup>();
  classes.Add<LiveOpsSimplePopup>();
}
