#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/Signal.h"

/// Events of the ad library, sent on its own thread.
class IVantor2Listener {
 public:
  virtual ~IVantor2Listener() = default;
  virtual void FireAdDismissed() = 0;
  virtual void FireAdRewarded() = 0;
  virtual void FireAdParamsReady() = 0;
  virtual void FireAdDisplayTimeout() = 0;
  virtual void FireAdCrashData(const std::string& value, const std::string& key) = 0;
  virtual void FireLogAdData(const std::string& json) = 0;
  virtual void FireRequestError() = 0;
  virtual void FireRequestSuccess() = 0;
};

enum class VantorPlatforms { None = 0, Android = 1, iOS = 2 };

enum class CVBannerAdPosition {
  TopLeft = 0,
  TopCenter = 1,
  TopRight = 2,
  Centered = 3,
  BottomLeft = 4,
  BottomCenter = 5,
  BottomRight = 6
};

/// An ad drawn by the game. Pictures may be empty.
struct NativeAd {
  std::string titleText, mainText, callToAction;
  std::vector<uint8_t> iconImage, privacyImage;
  std::string adNetworkName;
};

/// Interface of the ad library. The base class is a client without ads: no ad is available, and all settings
/// return the caller's default. Most names match the library's.
class IVantor2Client {
 public:
  virtual ~IVantor2Client() = default;
  virtual bool displayAd() { return false; }
  virtual bool displayRewardedAd() { return false; }
  virtual bool isRewardedAdAvailable() { return false; }
  virtual std::string getLastAdNets() { return ""; }
  virtual std::string getVersion() { return ""; }
  virtual std::string getAdparamString(const std::string& key, const std::string& defaultValue) {
    return defaultValue;
  }
  virtual int getAdparamInt(const std::string& key, int defaultValue) { return defaultValue; }
  virtual bool getAdparamBool(const std::string& key, bool defaultValue) { return defaultValue; }
  virtual void setSound(bool sound) {}
  virtual std::string getAdparamArray(const std::string& key, const std::string& defaultValue) {
    return defaultValue;
  }
  virtual void setLogging(bool log) {}
  virtual void setAdParamsTimeout(int timeout) {}
  virtual bool isAdDisplaying() { return false; }
  virtual bool isTimeForAd() { return false; }
  virtual std::string getGender() { return ""; }
  virtual std::string getAgeRange() { return ""; }
  virtual void showBanner(CVBannerAdPosition position) {}
  virtual void clearBanner() {}
  virtual void allowDemographicAds() {}
  virtual void hideVolumeControl(bool hide) {}
  virtual std::string getSourceNames() { return ""; }
  virtual bool requestAdFromSource(const std::string& source) { return false; }
  virtual bool displayAdFromSource(const std::string& source) { return false; }
  virtual std::string getAdSourceInfo(const std::string& source) { return ""; }
  virtual void requestNativeAd() {}
  /// Returns null if no ad is loaded, and then requests one unless the library reports an error.
  virtual std::unique_ptr<NativeAd> displayNativeAd() { return nullptr; }
  virtual void nativeDisplayAdFinished() {}
  virtual void nativeAdClick() {}
  virtual void nativeAdPrivacyClick() {}
  virtual void setCorvaneID(const std::string& playerId) {}
  virtual std::string getVantorError() { return ""; }
};
using InactiveClient = IVantor2Client;

struct Vantor2ClientFactory {
  /// listener must outlive the client. Returns a client without ads for platforms other than Android.
  static std::unique_ptr<IVantor2Client> getVantor2Client(IVantor2Listener& listener,
                                                          const std::string& paramsName,
                                                          VantorPlatforms platform, bool test,
                                                          const std::string& playerId);
};

/// Access to the ad library: `vantor->displayAd()`. Events are sent on the library's thread.
class Vantor : private IVantor2Listener {
 public:
  Signal<> adDismissed, adRewarded, adParamsReady, adDisplayTimeout;
  Signal<const std::string&, const std::string&> adCrashData;
  Signal<const std::string&> logAdData;
  Signal<> requestError, requestSuccess;

  ~Vantor() override;
  /// Call it after all listeners have subscribed.
  void Start(const std::string& paramsName, VantorPlatforms platform, bool test = false);
  IVantor2Client* operator->() const { return _adc.get(); }
  /// Tells the library the player's id. Can be called before the start.
  static void setCorvaneID(const std::string& playerId);

 private:
  void FireAdDismissed() override { adDismissed(); }
  void FireAdRewarded() override { adRewarded(); }
  void FireAdParamsReady() override { adParamsReady(); }
  void FireAdDisplayTimeout() override { adDisplayTimeout(); }
  void FireAdCrashData(const std::string& value, const std::string& key) override { adCrashData(value, key); }
  void FireLogAdData(const std::string& json) override { logAdData(json); }
  void FireRequestError() override { requestError(); }
  void FireRequestSuccess() override { requestSuccess(); }

  static inline std::string _corvaneID;
  static inline IVantor2Client* _current = nullptr;
  std::unique_ptr<IVantor2Client> _adc = std::make_unique<InactiveClient>();
};
