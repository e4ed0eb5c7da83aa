/*
 * Translates between the game's ad interface and a library that is called by method name. Calls go
 * through the bridge, and replies are converted from AnyValue to the expected type. Events come
 * back as a name with text arguments, and Tell passes them to the listener. Vantor is that
 * listener and also owns the client; Start creates the client for the platform and hands over the
 * player id stored until then.
 */
#include "services/ads/Vantor.h"

#include "framework/core/Log.h"
#include "sdk/ads/VantorBridge.h"

namespace {

const Logger logger("Vantor");

// A reply of another type gives the type's empty value: false, 0 or an empty string. For the
// questions about ads this means "no ad", so a missing reply doesn't count as success.
template <class T>
T Convert(const AnyValue& value) {
  const T* found = value.As<T>();
  return found ? *found : T{};
}

/// Client for Android. Calls the library's methods by name.
class AndroidVantor2Client : public IVantor2Client {
 public:
  // The callback keeps a reference to the listener, so the listener must outlive the client. Start
  // meets this by passing the object that owns the client.
  AndroidVantor2Client(IVantor2Listener& listener, const std::string& paramsName, bool test,
                       const std::string& playerId)
      : _vantor(paramsName, test,
                [&listener](const std::string& event, const VantorBridge::Texts& arguments) {
                  Tell(listener, event, arguments);
                }) {
    // The class is named because virtual calls don't reach derived classes during construction.
    // The bridge already exists here, as members are initialized before the body.
    AndroidVantor2Client::setCorvaneID(playerId);
  }

  // The names in quotes must match the library's methods exactly. The compiler can't check them,
  // so renaming a C++ method must not change its text.
  bool displayAd() override { return Ask<bool>("displayAd"); }
  bool displayRewardedAd() override { return Ask<bool>("displayRewardedAd"); }
  bool isRewardedAdAvailable() override { return Ask<bool>("isRewardedAdAvailable"); }
  std::string getLastAdNets() override { return Ask<std::string>("getLastAdNets"); }
  std::string getVersion() override { return Ask<std::string>("getVersion"); }
  std::string getAdparamString(const std::string& key, const std::string& defaultValue) override {
    return Ask<std::string>("getAdparamString", key, defaultValue);
  }
  int getAdparamInt(const std::string& key, int defaultValue) override {
    // Read as a 64-bit integer, the type requested from AnyValue, and then narrowed to int.
    return static_cast<int>(Ask<int64_t>("getAdparamInt", key, defaultValue));
  }
  bool getAdparamBool(const std::string& key, bool defaultValue) override {
    return Ask<bool>("getAdparamBool", key, defaultValue);
  }
  void setSound(bool sound) override { _vantor.Call("setSound", {sound}); }
  std::string getAdparamArray(const std::string& key, const std::string& defaultValue) override {
    return Ask<std::string>("getAdparamArray", key, defaultValue);
  }
  void setLogging(bool log) override { _vantor.Call("setLogging", {log}); }
  // The library's method has a different name from the one in the interface.
  void setAdParamsTimeout(int timeout) override { _vantor.Call("setListenerTimeout", {timeout}); }
  bool isAdDisplaying() override { return Ask<bool>("isAdDisplaying"); }
  bool isTimeForAd() override { return Ask<bool>("isTimeForAd"); }
  std::string getGender() override { return Ask<std::string>("getGender"); }
  std::string getAgeRange() override { return Ask<std::string>("getAgeRange"); }
  void showBanner(CVBannerAdPosition position) override {
    // The position is sent as a number, so the enum's values must agree with those of the library.
    _vantor.Call("showBanner", {static_cast<int>(position)});
  }
  void clearBanner() override { _vantor.Call("clearBanner"); }
  void allowDemographicAds() override { _vantor.Call("allowDemographicAds"); }
  std::string getSourceNames() override { return Ask<std::string>("getSourceNames"); }
  bool requestAdFromSource(const std::string& source) override {
    return Ask<bool>("requestAdFromSource", source);
  }
  bool displayAdFromSource(const std::string& source) override {
    return Ask<bool>("displayAdFromSource", source);
  }
  std::string getAdSourceInfo(const std::string& source) override {
    logger.Debug("getAdSourceInfo {}", source);
    return Ask<std::string>("getAdSourceInfo", source);
  }
  void requestNativeAd() override { _vantor.Call("requestNativeAd"); }
  // Doesn't wait for an ad. If none is ready, it requests one, unless the library reports an
  // error, and returns null; the caller has to ask again later.
  std::unique_ptr<NativeAd> displayNativeAd() override {
    if (!Ask<bool>("isNativeAdReady")) {
      if (!Ask<bool>("isNativeAdError")) requestNativeAd();
      return nullptr;
    }
    auto ad = std::make_unique<NativeAd>();
    ad->titleText = Ask<std::string>("getNativeAdAttribute", "Title");
    ad->mainText = Ask<std::string>("getNativeAdAttribute", "Text");
    ad->callToAction = Ask<std::string>("getNativeAdAttribute", "CallToAction");
    ad->iconImage = Picture("getNativeAdIconImage");
    ad->privacyImage = Picture("getNativeAdPrivacyImage");
    // Called after the texts and pictures have been read, so the library hears that the ad is
    // ready when its content is complete.
    _vantor.Call("readyToDisplayNativeAd");
    return ad;
  }
  void nativeDisplayAdFinished() override { _vantor.Call("nativeDisplayAdFinished"); }
  void nativeAdClick() override { _vantor.Call("clickOnNativeAd"); }
  void nativeAdPrivacyClick() override { _vantor.Call("clickOnNativePrivacy"); }
  void setCorvaneID(const std::string& playerId) override {
    // An empty id means that the player isn't known yet, so the library isn't told.
    if (!playerId.empty()) _vantor.Call("setCorvaneID", {playerId});
  }
  std::string getVantorError() override { return Ask<std::string>("getVantorError"); }

 private:
  // Wraps the arguments in AnyValue, so one template serves methods with and without arguments.
  // The result type can't be deduced and must be named in the call.
  template <class T, class... Args>
  T Ask(const char* method, const Args&... arguments) {
    return Convert<T>(_vantor.Call(method, {AnyValue(arguments)...}));
  }
  std::vector<uint8_t> Picture(const char* method) {
    // The string serves as a byte container. Its full length is copied, so zero bytes inside the
    // picture don't end it early.
    const std::string bytes = Ask<std::string>(method);
    return {bytes.begin(), bytes.end()};
  }
  // Runs on the thread on which the library reports the event, so listeners must move work for the
  // main thread there themselves. Events with an unknown name are ignored. Missing arguments make
  // at() throw instead of reading past the end.
  static void Tell(IVantor2Listener& listener, const std::string& event,
                   const VantorBridge::Texts& arguments) {
    if (event == "adDismissed") return listener.FireAdDismissed();
    if (event == "adRewarded") return listener.FireAdRewarded();
    if (event == "adParamsReady") return listener.FireAdParamsReady();
    if (event == "adDisplayTimeout") return listener.FireAdDisplayTimeout();
    if (event == "adCrashData") return listener.FireAdCrashData(arguments.at(0), arguments.at(1));
    if (event == "logAdData") return listener.FireLogAdData(arguments.at(0));
    if (event == "requestError") return listener.FireRequestError();
    if (event == "requestSuccess") return listener.FireRequestSuccess();
  }

  VantorBridge _vantor;
};

}  // namespace

std::unique_ptr<IVantor2Client> Vantor2ClientFactory::getVantor2Client(IVantor2Listener& listener,
                                                                       const std::string& paramsName,
                                                                       VantorPlatforms platform, bool test,
                                                                       const std::string& playerId) {
  // Other platforms get a client object too, so callers don't have to handle null.
  if (platform != VantorPlatforms::Android) return std::make_unique<InactiveClient>();
  return std::make_unique<AndroidVantor2Client>(listener, paramsName, test, playerId);
}

void Vantor::Start(const std::string& paramsName, VantorPlatforms platform, bool test) {
  // An id set before the start was only stored, so it is passed on here.
  _adc = Vantor2ClientFactory::getVantor2Client(*this, paramsName, platform, test, _corvaneID);
  _current = _adc.get();
}

Vantor::~Vantor() {
  // Cleared only if it still points to this object's client. Otherwise it would be left dangling,
  // or a client started by another object would be lost.
  if (_current == _adc.get()) _current = nullptr;
}

void Vantor::setCorvaneID(const std::string& playerId) {
  // Stored even when a client is running, so that another Start uses the latest id.
  _corvaneID = playerId;
  if (_current) _current->setCorvaneID(playerId);
}
