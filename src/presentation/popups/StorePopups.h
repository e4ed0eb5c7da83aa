#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

class RewardGrant;
class SimpleInfoPopup;

/// Popups for boosters, payments and videos. Implemented in the popups' source files.
class StorePopups : public PopupOpenings {
 public:
  /// Returns null if the store doesn't sell this booster. One of the actions runs when the player has
  /// answered.
  static Popup* OpenBoosterPurchasePopup(const std::string& boosterId, const std::string& source,
                                         Action onSuccess, Action onFailOrClose = nullptr);
  /// Use `IStoreUIController::OpenCoinStore` instead, which also reports the entry point to analytics.
  /// lacksCoins: the player can't afford something. The title says so.
  static Popup* OpenCoinStorePopup(bool lacksCoins);
  /// Shows the rewards of a completed purchase.
  static Popup* ShowPaymentSuccessPopup(const std::vector<RewardGrant>& rewards);
  /// The arguments are text keys.
  static SimpleInfoPopup* ShowPaymentFailedPopup(const std::string& titleKey, const std::string& messageKey);
  /// The action runs when the popup is open, and starts the payment.
  static Popup* ShowPaymentProcessingPopup(Action onOpenCompletion);
  /// Creates the popup with the rewards for a watched video. The caller shows it.
  static Popup* MakeVideoSuccessPopup(const std::vector<RewardGrant>& rewards);
  static SimpleInfoPopup* ShowVideoFailedPopup() { return OpenSimplePopup("VideoErrorPopup"); }
  static Popup* GetRewardedVideoProcessingPopup() { return Make<Popup>("VideoPlayingPopup"); }
  static Popup* GetInterstitialVideoProcessingPopup() { return Make<Popup>("InterstitialPopup"); }
};
