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

/// Popups of the map. Implemented in the popups' source files.
class MapPopups : public PopupOpenings {
 public:
  static Popup* GetLevelEnterPopup(std::shared_ptr<KQMiniLevelProfile> level,
                                   std::shared_ptr<NodeProfile> node, std::shared_ptr<KQWorldProfile> world);
  static Popup* GetGateEnterPopup(std::shared_ptr<GateNodeProfile> gate,
                                  std::shared_ptr<KQWorldProfile> world, BaseNodeButton* button);
  static Popup* GetEnterShopPopup(bool isLocked, std::shared_ptr<ShopNodeProfile> shop,
                                  std::shared_ptr<KQWorldProfile> world);
  /// button is updated after a boss was skipped. It may be null.
  static Popup* OpenGateSkipPopup(std::shared_ptr<GateNodeProfile> gate, GateNodeButton* button);
  /// The action shows the newly opened shop on the map.
  static Popup* ShowShopIntroPopup(Action panAndSelectShopAction);
};
