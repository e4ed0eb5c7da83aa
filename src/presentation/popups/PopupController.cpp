/*
 * Shows one popup at a time and keeps the others in two lists: `_queuedPopups` for those waiting
 * for their turn, `_backloggedPopups` for those pushed aside by an immediate one.
 * `MakePopupPrefab` creates a popup, `ShowPopup` queues it or passes it to `DisplayPopup`, and
 * `Open` makes it visible after its delay. `ClosePopup` brings up the next popup, animates the old
 * one out and ends in `DestroyPopup`, which keeps or destroys the object.
 */
#include "presentation/popups/PopupController.h"

#include <algorithm>

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/PrefabContentPack.h"

namespace {

bool Contains(const PopupController::Popups& list, const Popup* popup) {
  return std::any_of(list.begin(), list.end(), [&](const auto& one) { return one == popup; });
}

void Remove(PopupController::Popups& list, const Popup* popup) {
  // Also drops handles whose popup no longer exists, so passing null just tidies the list.
  std::erase_if(list, [&](const auto& one) { return !one || one == popup; });
}

}  // namespace

void PopupController::Describe(Fields& fields) {
  fields("Dimmer", Dimmer);
  fields("AvailablePopups", AvailablePopups);
}

void PopupController::LoadAtAwake() {
  if (Dimmer) Dimmer->Prepare(Popup::DefaultAnimationDuration);
}

void PopupController::OnFirstFrame() {
  for (const auto& pack : AvailablePopups) {
    // Set up before the loader starts, so that what it loads finds its parent and its preparation
    // in place.
    pack->CleanAsset = [this](EngineObject& made) { PrepareMade(made); };
    for (const auto& content : pack->Contents) {
      content->Parent = &Object();
      content->WillAttachLoadedContentToParent = true;
    }
  }
  _loader = std::make_unique<DynamicPrefabLoader>([this] { return AvailablePopups; }, nullptr, GetClassName(),
                                                  true);
  _loader->WillLoadAsync = DeviceInfo::AllowAsyncLoading;
  _loader->WillUnloadAssets = DeviceInfo::AllowUnloading;
  _loader->Start();
}

void PopupController::PrepareMade(EngineObject& object) {
  auto* popup = object.GetComponent<Popup>();
  // A reused popup may still be closing. Its end must be reported before it is filled again.
  if (popup && popup->IsClosing) popup->PopupAnimator.Finish();
  // Last among its siblings, which is in front: with 5 children, the index is 4.
  object.SetSiblingIndex(static_cast<int>(object.Parent()->Children().size()) - 1);
  object.SetActive(false);
  // Reset after `Finish`, because the end of the closing reads this flag to choose between
  // `DidClose` and `DidHide`.
  if (popup) popup->_isClosed = false;
  CleanCompletions(popup);
}

Popup* PopupController::MakePopupPrefab(const std::string& key) {
  for (const auto& pack : AvailablePopups) {
    EngineObject* object = pack->GetAssetByKey(key);
    if (!object) continue;
    auto* popup = object->GetComponent<Popup>();
    // `DestroyPopup` later uses this key to look up whether the popup may be reused.
    if (popup) popup->Identifier = key;
    return popup;
  }
  return nullptr;
}

bool PopupController::AllowsReuseOfPopup(const std::string& key) const {
  for (const auto& pack : AvailablePopups) {
    for (const auto& content : pack->Contents) {
      const auto* items = dynamic_cast<PrefabContentPack*>(content->OptionalContentBehavior.Get());
      if (items && items->ContainsKey(key)) return items->AllowsReuse(key);
    }
  }
  // Popups with a key that no `PrefabContentPack` lists are destroyed after use.
  return false;
}

void PopupController::CleanCompletions(Popup* popup) {
  if (!popup) return;
  // A new signal drops the subscribers of the previous use. The listeners can hold a plain
  // pointer, because the signals are members of that same popup.
  popup->OnCloseCompletion = {};
  popup->OnCloseCompletion.ListenForever([this, popup] { ClosePopup(popup); });
  popup->OnOpenCompletion = {};
  popup->OnOpenCompletion.ListenForever([popup] { popup->IsOpening = false; });
}

Popup* PopupController::ShowPopup(Popup* popup, bool immediate) {
  if (!popup || popup->_isClosed) return nullptr;
  if (_displayedPopup == popup) {
    popup->Object().SetActive(true);
    return popup;
  }
  if (_isBlockedFromDisplaying || (_displayedPopup && !immediate)) {
    // The caller gets the popup back although it is still waiting. If A is shown, B is queued and
    // C is shown immediately, A returns after C, and B comes last.
    if (!Contains(_queuedPopups, popup)) _queuedPopups.push_back(popup);
    return popup;
  }
  if (_displayedPopup) BacklogPopup(*_displayedPopup);
  // A popup on display must not stay in a list, or `TakeNext` would show it again after it has
  // closed.
  Remove(_queuedPopups, popup);
  Remove(_backloggedPopups, popup);
  DisplayPopup(*popup);
  return popup;
}

void PopupController::DisplayPopup(Popup& popup) {
  // Determined before `Finish`, which resets `IsClosing`. Otherwise a popup that was just closing
  // would count as visible and not be opened again.
  const bool isInSight = popup.Object().IsActive() && !popup.IsClosing;
  // Set before `Finish`, because the end of a hiding animation checks it and then leaves the popup
  // alone.
  _displayedPopup = &popup;
  popup._isOnDisplay = true;
  popup._isAnswered = false;
  // A popup that is still closing must finish first.
  if (popup.IsClosing) popup.PopupAnimator.Finish();
  // Popups that stay visible are moved behind the dimmer, the latest one furthest back.
  if (Dimmer) Dimmer->Object().SetSiblingIndex(0);
  for (const auto& visible : GetVisibleBackloggedPopups()) visible->Object().SetSiblingIndex(0);
  if (isInSight) return;
  popup.IsOpening = true;
  popup.IsClosing = false;
  popup.Object().SetActive(false);
  const bool isDimmed = Dimmer && Dimmer->IsActive();
  Delay(
      [this, opened = Handle(&popup)] {
        if (opened) Open(*opened);
      },
      isDimmed ? 0 : popup.DelayBeforeOpen);
}

void PopupController::Open(Popup& popup) {
  // During the delay, the popup may have been closed, or another one may have taken its place.
  if (_displayedPopup != &popup) {
    popup.IsOpening = false;
    return;
  }
  // Already open: the popup was hidden and shown again during the delay, which started a second opening.
  if (popup.Object().IsSelfActive()) return;
  if (Dimmer) Dimmer->AnimateVignetteIn();
  PlayPopupOpenAudio();
  popup.Object().SetActive(true);
  popup.GetTransform().SetLocalScale(0);
  const auto didOpen = [opened = Handle(&popup)] {
    // Not reported if the popup was closed or hidden during the animation.
    if (opened && opened->IsOpening) opened->DidOpen();
  };
  if (!popup.ShouldPlayScaleOpenAnimation()) {
    return AnimatePopup(popup, popup.AnimationDuration, {1, 1, 1}, didOpen);
  }
  Delay(
      [opened = Handle(&popup)] {
        if (opened) opened->GetTransform().SetLocalScale(1);
      },
      0.01f);
  // Timed by `AnimationDuration` and not by the animator, so the two should match.
  Delay(didOpen, popup.AnimationDuration);
}

void PopupController::BacklogPopup(Popup& popup) {
  if (Contains(_backloggedPopups, &popup)) return;
  // Added before the hiding starts, because `didHide` destroys a popup that it doesn't find in
  // this list.
  _backloggedPopups.push_back(&popup);
  popup._isOnDisplay = false;
  if (popup.AllowsDisplayBehindOtherPopups) return;
  // Not fully open yet, so it disappears without sound or animation, but both hooks are still
  // called.
  if (popup.IsOpening) {
    popup.Object().SetActive(false);
    popup.IsOpening = false;
    popup.WillHide();
    popup.DidHide();
    return;
  }
  PlayPopupCloseAudio();
  popup.WillHide();
  const auto didHide = [this, hidden = Handle(&popup)] {
    // The popup may have been shown again meanwhile.
    if (!hidden || _displayedPopup == hidden) return;
    hidden->Object().SetActive(false);
    hidden->IsClosing = false;
    // If the popup was closed while hiding, `ClosePopup` took it off the list and left the rest to
    // this animation.
    if (!Contains(_backloggedPopups, hidden.Get())) DestroyPopup(*hidden);
  };
  if (!popup.DoCloseAnimation(true, didHide)) AnimatePopup(popup, popup.AnimationDuration, {}, didHide);
}

Popup* PopupController::TakeNext() {
  // Afterwards, the last and first entries are known to exist. The backlog goes first, latest
  // popup first, then the queue in order: backlog A, B and queue C, D give B, A, C, D.
  Remove(_backloggedPopups, nullptr);
  Remove(_queuedPopups, nullptr);
  Popup* next = nullptr;
  if (!_backloggedPopups.empty()) {
    next = _backloggedPopups.back().Get();
    _backloggedPopups.pop_back();
  } else if (!_queuedPopups.empty()) {
    next = _queuedPopups.front().Get();
    _queuedPopups.erase(_queuedPopups.begin());
  }
  return next;
}

void PopupController::ClosePopup(Popup* popup) {
  if (!popup) return;
  popup->_isClosed = true;
  popup->_isOnDisplay = false;
  const bool isInSight = popup->Object().IsActive();
  bool isQuick = !isInSight;
  if (_displayedPopup == popup) {
    // A popup that is waiting for its delay or still opening is removed without an animation.
    isQuick = isQuick || popup->IsOpening;
    _displayedPopup = nullptr;
    // The next popup is displayed before the old one has gone, so the dimmer stays up between
    // them.
    if (Popup* next = _isBlockedFromDisplaying ? nullptr : TakeNext()) DisplayPopup(*next);
  } else {
    Remove(_backloggedPopups, popup);
    Remove(_queuedPopups, popup);
  }
  FadeOutWhenIdle();
  // An animation is already running, and its completion destroys the popup.
  if (popup->IsClosing) return;
  if (isQuick) {
    popup->IsOpening = false;
    popup->WillHide();
    popup->DidClose();
    return DestroyPopup(*popup);
  }
  PlayPopupCloseAudio();
  popup->WillHide();
  const auto destroy = [this, closed = Handle(popup)] {
    if (closed) DestroyPopup(*closed);
  };
  if (!popup->DoCloseAnimation(false, destroy)) AnimatePopup(*popup, popup->AnimationDuration, {}, destroy);
}

void PopupController::DestroyPopup(Popup& popup) {
  popup.WillDestroy();
  if (AllowsReuseOfPopup(popup.Identifier)) {
    popup.Object().SetActive(false);
    popup.Clean();
  } else {
    popup.Object().Destroy();
  }
  FadeOutWhenIdle();
}

void PopupController::FadeOutWhenIdle() {
  // `IsActive` also counts waiting popups, so the dimmer stays until both lists are empty and
  // nothing is displayed.
  if (Dimmer && !IsActive()) Dimmer->AnimateVignetteOut();
}

void PopupController::Block() {
  if (std::exchange(_isBlockedFromDisplaying, true)) return;
  if (Popup* shown = _displayedPopup.Get()) {
    // In the backlog, the popup is the first to return after `Unblock`. Until then, `ShowPopup`
    // only queues and `ClosePopup` brings up nothing new.
    BacklogPopup(*shown);
    _displayedPopup = nullptr;
  }
  // `FadeOutWhenIdle` wouldn't do this, because the popup in the backlog still counts as active.
  if (Dimmer) Dimmer->AnimateVignetteOut();
}

void PopupController::Unblock() {
  if (!std::exchange(_isBlockedFromDisplaying, false)) return;
  // `TakeNext` may return null, which `ShowPopup` ignores.
  if (!_displayedPopup) ShowPopup(TakeNext(), true);
}

bool PopupController::DoesPopupExist(const Popup* popup) const {
  return popup &&
         (_displayedPopup == popup || Contains(_queuedPopups, popup) || Contains(_backloggedPopups, popup));
}

bool PopupController::DoesPopupExist(const std::string& key) const {
  return std::ranges::any_of(GetAllActiveAndBackloggedAndQueuedPopups(),
                             [&](const Handle<Popup>& popup) { return popup->Identifier == key; });
}

bool PopupController::IsActive() const {
  return !GetAllActiveAndBackloggedAndQueuedPopups().empty();
}

bool PopupController::IsAnimating() const {
  return _displayedPopup && (_displayedPopup->IsOpening || _displayedPopup->IsClosing);
}

PopupController::Popups PopupController::GetVisibleBackloggedPopups() const {
  Popups visible = _backloggedPopups;
  std::erase_if(visible, [](const Handle<Popup>& popup) {
    return !popup || !popup->Object().IsActive() || !popup->AllowsDisplayBehindOtherPopups;
  });
  return visible;
}

PopupController::Popups PopupController::GetAllActiveAndBackloggedAndQueuedPopups() const {
  Popups all;
  const auto add = [&](const Handle<Popup>& popup) {
    // Skips popups that no longer exist, so callers can use each entry without checking it.
    if (popup && !Contains(all, popup.Get())) all.push_back(popup);
  };
  for (const auto& popup : _backloggedPopups) add(popup);
  for (const auto& popup : _queuedPopups) add(popup);
  add(_displayedPopup);
  return all;
}

void PopupController::Delay(Action action, float seconds) {
  // Without a delay, the action runs before this function returns, not in a later frame.
  if (seconds <= 0) return SafeInvoke(action);
  Component::Delay(std::move(action), seconds);
}

namespace {

// The popup must exist at the start. If it is destroyed later, the loop ends and the completion
// still runs, so completions check their own handles.
Routine Scale(Handle<Popup> popup, float duration, Vec3 to, std::function<void()> completion) {
  const FrameTime& time = Engine::Current().Time();
  const double start = time.Now;
  const Vec3 from = popup->GetTransform().LocalScale();
  while (popup && !popup->GetTransform().LocalScale().IsNear(to)) {
    const float elapsed = static_cast<float>(time.Now - start);
    // From 1 to 0 in 0.3 s, the scale is 0.5 after 0.15 s. Once the time is up, the exact target
    // is set, which ends the loop and avoids dividing by a duration of 0.
    popup->GetTransform().SetLocalScale(elapsed < duration ? Lerp(from, to, elapsed / duration) : to);
    co_await NextFrame();
  }
  SafeInvoke(completion);
}

}  // namespace

void PopupController::AnimatePopup(Popup& popup, float duration, Vec3 scale, Action completion) {
  StartRoutine(Scale(&popup, duration, scale, std::move(completion)));
}

void PopupController::PlayPopupOpenAudio() {
  BaseAudioManager::PlayAudio("popup_open");
}

void PopupController::PlayPopupCloseAudio() {
  BaseAudioManager::PlayAudio("popup_close");
}
