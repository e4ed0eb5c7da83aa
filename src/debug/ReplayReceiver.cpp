/*
 * Asks the online service for a waiting recording at a regular interval and plays what it gets.
 */
#include "debug/ReplayReceiver.h"

#include "context/DeviceInfo.h"
#include "debug/panels/SelectorPanels.h"
#include "framework/core/MapValue.h"

namespace {
constexpr float SecondsBetweenLooks = 2;
}

ReplayReceiver::ReplayReceiver(OnlineStore& store)
    : OnlineClient(store), _timer(SecondsBetweenLooks, [this] { Look(); }) {}

void ReplayReceiver::Look() {
  // No request is made while debugging is forced off or nobody is signed in.
  if (DeviceInfo::IsDebugForcedOff() || Store().GetSession().User.empty()) return;
  Ask("TakeInstantReplay", {}, [](const OnlineAnswer<AnyValue::Map>& answer) {
    // An empty text means there is nothing to play.
    const std::string recording = TextIn(answer.Value, "data");
    if (!recording.empty()) ReplaySelectorPanel::PlayReplay(recording);
  });
}
