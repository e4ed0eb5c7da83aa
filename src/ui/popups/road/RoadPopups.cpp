#include "engine/core/ComponentClasses.h"
#include "framework/core/Log.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "ui/UiComponents.h"
#include "ui/popups/road/EnterLevelPopup.h"

void AddRoadPopups(ComponentClasses& classes) {
  classes.Add<EnterLevelPopup>();
}

// Not there yet.
namespace {
const Logger logger("RoadPopups");
}
Popup* KQPopupAccessor::GetGateEnterPopup(std::shared_ptr<GateNodeProfile>, std::shared_ptr<KQWorldProfile>,
                                          BaseNodeButton*) {
  logger.Warn("the gate's popup isn't there yet");
  return nullptr;
}
Popup* KQPopupAccessor::GetEnterShopPopup(bool, std::shared_ptr<ShopNodeProfile>,
                                          std::shared_ptr<KQWorldProfile>) {
  logger.Warn("the shop's popup isn't there yet");
  return nullptr;
}
Popup* KQPopupAccessor::OpenBuyMoreLivesPopup(const std::string&, Action, Action) {
  logger.Warn("the popup for more lives isn't there yet");
  return nullptr;
}
Popup* KQPopupAccessor::ShowGainDiamondFragmentPopup(bool, Action onCompletion) {
  logger.Warn("the diamond's popup isn't there yet");
  onCompletion();
  return nullptr;
}
