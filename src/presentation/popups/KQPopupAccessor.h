#pragma once

#include "presentation/popups/PopupController.h"

class BannerPopup;
class DeliveryTaskRewardPopup;
struct ContinueGameInput;
class ForceUpdatePopup;
class BaseNodeButton;
class GateNodeButton;
class GateNodeProfile;
class KQMiniLevelProfile;
class KQWorldProfile;
class LevelErrorPopup;
class NodeProfile;
class ShopNodeProfile;
class MissionSkipPopup;
class PauseGamePopup;
class ProblemOkPopup;
class RewardGrant;
class SagaMapProgressProfile;
class SimpleActionPopup;
class SimpleInfoPopup;
class Static3PanelTutorialPopup;
struct MysteryBoxRewardResult;

/// The main layer of popups, and the one place that opens them by what they are for. There is one at a time;
/// without one nothing opens.
class KQPopupAccessor : public PopupController {
 public:
  static constexpr const char* ClassName = "KQPopupAccessor";
  static KQPopupAccessor* Instance() { return _instance.Get(); }

  static void CloseActivePopup();
  static void CloseAnyPopup(Popup* popup);
  template <class T>
  static void CloseAllPopupsOfType() {
    if (KQPopupAccessor* layer = Instance()) layer->InstanceCloseAllPopupsOfType<T>();
  }
  /// Makes the popup of a key, to be shown later, and fills it when told how:
  /// `Make<PausePopup>("PausePopup")`, `Make<WonPopup>("WonPopup", &WonPopup::Populate, score)`.
  /// Null, with a line in the log, when the key has no such popup.
  template <class T>
  static T* Make(const std::string& key) {
    Popup* made = MakeOrReport(key);
    T* popup = dynamic_cast<T*>(made);
    if (made && !popup) ReportClass(key, T::ClassName);
    return popup;
  }
  template <class T, class Fill, class... Args>
  static T* Make(const std::string& key, Fill fill, Args&&... args) {
    T* popup = Make<T>(key);
    if (popup) std::invoke(fill, *popup, std::forward<Args>(args)...);
    return popup;
  }
  /// The same, shown at once in front of what is there. Null also for a popup that closed while it was
  /// filled.
  template <class T, class... Args>
  static T* Open(const std::string& key, Args&&... args) {
    T* popup = Make<T>(key, std::forward<Args>(args)...);
    return Show(popup) ? popup : nullptr;
  }
  static Popup* Show(Popup* popup, bool immediate = true);

  // Made and filled, to be shown by the caller.
  static Popup* GetLevelEnterPopup(std::shared_ptr<KQMiniLevelProfile> level,
                                   std::shared_ptr<NodeProfile> node, std::shared_ptr<KQWorldProfile> world);
  static Popup* GetGateEnterPopup(std::shared_ptr<GateNodeProfile> gate,
                                  std::shared_ptr<KQWorldProfile> world, BaseNodeButton* button);
  static Popup* GetEnterShopPopup(bool isLocked, std::shared_ptr<ShopNodeProfile> shop,
                                  std::shared_ptr<KQWorldProfile> world);

  /// The way to more lives. `onObtained` runs once there is one.
  static Popup* OpenBuyMoreLivesPopup(const std::string& source, Action onObtained = nullptr,
                                      Action onFailed = nullptr);
  /// By the booster's id. Null when the store has none. One of the actions runs after the popup.
  static Popup* OpenBoosterPurchasePopup(const std::string& boosterId, const std::string& source,
                                         Action onSuccess, Action onFailOrClose = nullptr);
  // The end of a level, and the way out of it.
  /// The idea is what a tutorial may explain when the player leaves the level; mostly empty.
  static Popup* OpenWonPopup(int previousScore, int score, int stars, const std::string& tutorialIdea = "");
  static Popup* OpenLostPopup(bool leftBeforePlaying);

  // Gates, shops and boxes.
  /// The button shows the gate anew once a boss was skipped; it may be null.
  static Popup* OpenGateSkipPopup(std::shared_ptr<GateNodeProfile> gate,
                                  std::shared_ptr<SagaMapProgressProfile> progress, GateNodeButton* button);
  /// An opened box. The player gets what is in it however the popup ends; the action runs after that.
  static Popup* OpenMysteryBoxOpenPopup(std::shared_ptr<const MysteryBoxRewardResult> box, Action onClaimed);
  /// The same, to be shown by the caller. Null when it can't be: then the player has got everything already.
  static Popup* GetMysteryBoxOpenPopup(std::shared_ptr<const MysteryBoxRewardResult> box, Action onClaimed);
  static Popup* ShowGainDiamondFragmentPopup(bool isWorkingTowardsFirstDiamondBox, Action onCompletion);
  /// The player is about to leave a shop with one level won.
  static Popup* OpenWarnLoseAllShopProgressPopup(Action giveUpAction, Action keepGoingAction = nullptr);
  /// The action shows the player the shop that has just opened.
  static Popup* ShowShopIntroPopup(Action panAndSelectShopAction);
  static Popup* OpenWonShopLevelPopup(std::shared_ptr<ShopNodeProfile> shop, int score);
  static Popup* OpenLostShopPopup(std::shared_ptr<ShopNodeProfile> shop, bool leftBeforePlaying,
                                  const std::string& levelId);

  // What is asked on the map after some levels.
  static Popup* OpenRateThisAppPopup();
  static Popup* OpenSendToCSPopup();
  static Popup* OpenNotificationsPermissionPopup();

  // What the game opens. Each is defined beside its popup in `ui/popups`, mostly in one line with `Open`.
  using Action = std::function<void()>;

  // Problems, and words that need no answer.
  /// For what is opened by its key alone.
  static SimpleInfoPopup* OpenSimplePopup(const std::string& key);
  static LevelErrorPopup* OpenLevelErrorPopup(const std::string& message, const std::string& stackTrace);
  static ProblemOkPopup* OpenProblemOkPopup(const std::string& titleKey, const std::string& messageKey,
                                            const std::string& buttonTextKey,
                                            std::function<void(ProblemOkPopup&)> okAction);
  /// With the usual message unless a key is given.
  static void ShowGeneralErrorPopup(const std::string& customMessageKey = "");
  static SimpleInfoPopup* ShowNoInternetPopup() { return OpenSimplePopup("DisconnectPopup"); }
  /// Null while one is displayed.
  static ForceUpdatePopup* OpenForcedUpdateAvailablePopup();
  /// The action runs when the banner has gone.
  static BannerPopup* DisplayBannerAfterDelay(const std::string& key, const std::string& textKey, float delay,
                                              Action completion);

  // Store and videos.
  /// The texts are keys.
  static SimpleInfoPopup* ShowPaymentFailedPopup(const std::string& titleKey, const std::string& messageKey);
  /// The action starts the payment, once the player sees that it runs.
  static Popup* ShowPaymentProcessingPopup(Action onOpenCompletion);
  static SimpleInfoPopup* ShowVideoSuccessPopup() { return OpenSimplePopup("VideoSuccessPopup"); }
  static SimpleInfoPopup* ShowVideoFailedPopup() { return OpenSimplePopup("VideoErrorPopup"); }
  static Popup* GetRewardedVideoProcessingPopup() { return Make<Popup>("VideoPlayingPopup"); }
  static Popup* GetInterstitialVideoProcessingPopup() { return Make<Popup>("InterstitialPopup"); }

  // Missions, tutorials and friends.
  /// The rewards are given when they are claimed; the action runs after that.
  static DeliveryTaskRewardPopup* OpenDeliveryTaskRewardPopup(std::vector<RewardGrant> rewards,
                                                              Action onClaimAction);
  static MissionSkipPopup* OpenMissionSkipPopup(float price, Action onPurchaseSuccess);
  /// The action runs when the popup closes.
  static Static3PanelTutorialPopup* OpenStatic3PanelTutorialPopup(const std::string& id, Action onClick);
  /// The action logs out.
  static SimpleActionPopup* ShowFacebookLogout(Action action);

  // Lives.
  static SimpleInfoPopup* OpenLivesAlreadyFullPopup() { return OpenSimplePopup("LivesFullPopup"); }
  static void ShowLivesFullBanner(Action afterBannerDismissalAction);

  // In a level.
  static PauseGamePopup* OpenPausePopup();
  /// Offers more moves. The level learns what the player decided.
  static Popup* OpenOutOfMovesPopup(ContinueGameInput input);
  /// The same offer once more, with what missions would lose.
  static Popup* OpenWarnLoseMissionProgressPopup(ContinueGameInput input);

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;

 private:
  static Popup* MakeOrReport(const std::string& key);
  static void ReportClass(const std::string& key, const char* wanted);

  static inline Handle<KQPopupAccessor> _instance;
};
