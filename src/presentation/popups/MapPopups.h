#pragma once

#include <memory>

#include "presentation/popups/PopupOpenings.h"

class BaseNodeButton;
class GateNodeButton;
class GateNodeProfile;
class KQMiniLevelProfile;
class KQWorldProfile;
class NodeProfile;
class ShopNodeProfile;

/// What the map opens. Defined beside the popups.
class MapPopups : public PopupOpenings {
 public:
  static Popup* GetLevelEnterPopup(std::shared_ptr<KQMiniLevelProfile> level,
                                   std::shared_ptr<NodeProfile> node, std::shared_ptr<KQWorldProfile> world);
  static Popup* GetGateEnterPopup(std::shared_ptr<GateNodeProfile> gate,
                                  std::shared_ptr<KQWorldProfile> world, BaseNodeButton* button);
  static Popup* GetEnterShopPopup(bool isLocked, std::shared_ptr<ShopNodeProfile> shop,
                                  std::shared_ptr<KQWorldProfile> world);
  /// The button shows the gate anew once a boss was skipped; it may be null.
  static Popup* OpenGateSkipPopup(std::shared_ptr<GateNodeProfile> gate, GateNodeButton* button);
  /// The action shows the player the shop that has just opened.
  static Popup* ShowShopIntroPopup(Action panAndSelectShopAction);
};
