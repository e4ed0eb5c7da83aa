/*
 * Answers an ad library's calls by method name and plays a video window in place of an
 * advertisement. The window's callbacks turn its end and its closing into events, which timers
 * hand to the listener through a shared, locked record. A JSON file, read anew for each video or
 * availability question, decides whether a video exists, whether it is shown and when the reward
 * comes.
 */
#include "sdk/ads/VantorBridge.h"

#include <mutex>

#include "engine/core/Engine.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/ThreadUtil.h"
#include "sdk/ads/AdFilm.h"

namespace {
enum class RewardTime { BeforeDismissal, AfterDismissal, Never };
}

template <>
struct EnumNames<RewardTime> {
  static constexpr const char* Names[] = {"BeforeDismissal", "AfterDismissal", "Never"};
};

namespace {

/// The current video; only one at a time.
Handle<AdFilm> shownFilm;

struct Behaviour : Describable {
  bool HasVideo = true;
  bool RefusesToShow = false;
  RewardTime Reward = RewardTime::BeforeDismissal;
  /// Seconds between the dismissal and the reward, if the reward comes later.
  double RewardDelay = 1;
  double Length = 6;

  void Describe(Fields& fields) override {
    fields("HasVideo", HasVideo);
    fields("RefusesToShow", RefusesToShow);
    fields("Reward", Reward);
    fields("RewardDelay", RewardDelay);
    fields("Length", Length);
  }
  static Behaviour Load() {
    Behaviour behaviour;
    const auto text = TextResources::ReadFile(Engine::Current().Options().OnlineFolder + "/ads.json");
    // A missing or empty file leaves the defaults above: a video of 6 seconds, rewarded before the
    // dismissal.
    if (text && !text->empty()) JsonHelper::DeserializeObject(*text, behaviour);
    return behaviour;
  }
};

}  // namespace

/// Outlives the bridge, since delayed events may still be pending.
struct VantorBridge::Telling {
  std::mutex Lock;
  Listener Target;

  static void Tell(const std::shared_ptr<Telling>& telling, const std::string& event, double seconds = 0) {
    ThreadUtil::OneShotTimer(
        [telling, event] {
          // The listener runs under the lock, so the destructor waits for a running call, and
          // later timers find no target.
          std::lock_guard lock(telling->Lock);
          if (telling->Target) telling->Target(event, {});
        },
        static_cast<int64_t>(seconds * 1000));
  }
};

VantorBridge::VantorBridge(const std::string& paramsName, bool test, Listener listener)
    : _telling(std::make_shared<Telling>()) {
  // Set without the lock because no timer knows this record yet; the first event is scheduled
  // afterwards.
  _telling->Target = std::move(listener);
  _latest = _telling;
  Telling::Tell(_telling, "adParamsReady");
}

VantorBridge::~VantorBridge() {
  std::lock_guard lock(_telling->Lock);
  _telling->Target = nullptr;
}

void VantorBridge::Raise(const std::string& event) {
  // Reaches only the bridge created last, and does nothing once its record is gone.
  if (const auto telling = _latest.lock()) Telling::Tell(telling, event);
}

AnyValue VantorBridge::Call(const std::string& method, const AnyValue::List& arguments) {
  if (method == "isRewardedAdAvailable" || method == "isTimeForAd") return Behaviour::Load().HasVideo;
  if (method == "displayRewardedAd") return DisplayFilm(true);
  if (method == "displayAd") return DisplayFilm(false);
  if (method == "isAdDisplaying") return static_cast<bool>(shownFilm);
  if (method == "getVersion") return "1.0";
  if (method == "getLastAdNets") return "house";
  // Returns the game's default for every setting.
  if (method.starts_with("getAdparam")) return arguments.at(1);
  // Native ads aren't available.
  if (method == "isNativeAdError") return true;
  return {};
}

bool VantorBridge::DisplayFilm(bool isRewarded) {
  const Behaviour behaviour = Behaviour::Load();
  // Nothing here resets `shownFilm`, so this relies on the handle turning false when the window is
  // destroyed.
  if (!behaviour.HasVideo || behaviour.RefusesToShow || shownFilm) return false;
  const auto window = Engine::Current().GetResources().Load<ObjectTemplate>("sdk/ad-film");
  if (!window) return false;
  EngineObject& object = window->InstantiateInPlace();
  object.KeepAcrossScenes();
  shownFilm = object.GetComponent<AdFilm>();
  shownFilm->Length = behaviour.Length;
  shownFilm->IsRewarded = isRewarded;
  // Shared by both callbacks: each captures its own copies, so a plain bool set in one would stay
  // false in the other.
  const auto wasSeen = std::make_shared<bool>(false);
  shownFilm->OnSeen = [=, telling = _telling] {
    *wasSeen = true;
    if (isRewarded && behaviour.Reward == RewardTime::BeforeDismissal) Telling::Tell(telling, "adRewarded");
  };
  shownFilm->OnClosed = [=, telling = _telling] {
    Telling::Tell(telling, "adDismissed");
    // With a RewardDelay of 1, the dismissal is sent without delay and the reward with one of 1000
    // milliseconds. A video left early gives none.
    if (isRewarded && *wasSeen && behaviour.Reward == RewardTime::AfterDismissal) {
      Telling::Tell(telling, "adRewarded", behaviour.RewardDelay);
    }
  };
  return true;
}
