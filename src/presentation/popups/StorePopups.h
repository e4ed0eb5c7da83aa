#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

class RewardGrant;
class SimpleInfoPopup;

/// Boosters, payments and videos. Defined beside the popups.
class StorePopups : public PopupOpenings {
 public:
  /// By the booster's id. Null when the store has none. One of the actions runs after the popup.
  static Popup* OpenBoosterPurchasePopup(const std::string& boosterId, const std::string& source,
                                         Action onSuccess, Action onFailOrClose = nullptr);
  /// Through `IStoreUIController::OpenCoinStore`, which also says why.
  static Popup* OpenCoinStorePopup();
  /// Thanks for what was paid for.
  static Popup* ShowPaymentSuccessPopup(const std::vector<RewardGrant>& rewards);
  /// The texts are keys.
  static SimpleInfoPopup* ShowPaymentFailedPopup(const std::string& titleKey, const std::string& messageKey);
  /// The action starts the payment, once the player sees that it runs.
  static Popup* ShowPaymentProcessingPopup(Action onOpenCompletion);
  /// Thanks for a video with these.
  static Popup* MakeVideoSuccessPopup(const std::vector<RewardGrant>& rewards);
  static SimpleInfoPopup* ShowVideoFailedPopup() { return OpenSimplePopup("VideoErrorPopup"); }
  static Popup* GetRewardedVideoProcessingPopup() { return Make<Popup>("VideoPlayingPopup"); }
  static Popup* GetInterstitialVideoProcessingPopup() { return Make<Popup>("InterstitialPopup"); }
};
