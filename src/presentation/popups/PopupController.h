#pragma once

#include <memory>
#include <string>
#include <vector>

#include "presentation/popups/AnimatedDimmer.h"
#include "presentation/popups/Popup.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// A popup layer with one current popup. While there is one, an immediate popup moves it to the backlog, and
/// others wait in the queue. When the current popup closes, the latest one from the backlog is next, then the
/// queue. Must be on an object of a canvas, with the popups and the optional dimmer below it.
class PopupController : public Component {
 public:
  using Action = std::function<void()>;
  using Popups = std::vector<Handle<Popup>>;
  static constexpr const char* ClassName = "PopupController";

  Handle<AnimatedDimmer> Dimmer;
  DynamicPrefabLoader::PackList AvailablePopups;

  void Describe(Fields& fields) override;

  /// Returns null if there is no such popup. The popup is inactive until it is shown.
  Popup* MakePopupPrefab(const std::string& key);
  bool AllowsReuseOfPopup(const std::string& key) const;
  /// Removes all callbacks except the layer's own.
  void CleanCompletions(Popup* popup);
  /// immediate: moves the current popup to the backlog. Otherwise, the new popup waits in the queue if there
  /// is a current one. While the layer is blocked, new popups always wait. Returns null if the popup was
  /// already closed.
  Popup* ShowPopup(Popup* popup, bool immediate);
  void ClosePopup() { ClosePopup(_displayedPopup.Get()); }
  /// Also works for waiting popups. Called by `Popup::Close`.
  void ClosePopup(Popup* popup);
  /// Moves the current popup to the backlog. No popup is opened until `Unblock`.
  void Block();
  void Unblock();
  template <class T>
  void InstanceCloseAllPopupsOfType() {
    for (const auto& popup : GetAllActiveAndBackloggedAndQueuedPopups()) {
      if (popup && dynamic_cast<T*>(popup.Get())) popup->Close();
    }
  }

  Popup* GetActivePopup() const { return _displayedPopup.Get(); }
  bool IsPopupDisplaying(const Popup* popup) const { return popup && _displayedPopup == popup; }
  bool DoesPopupExist(const Popup* popup) const;
  /// Whether a popup with this key is visible or waiting.
  bool DoesPopupExist(const std::string& key) const;
  /// A popup is visible or waiting.
  bool IsActive() const;
  bool IsAnimating() const;
  bool IsBlockedFromDisplaying() const { return _isBlockedFromDisplaying; }
  Popups GetVisibleBackloggedPopups() const;
  Popups GetAllActiveAndBackloggedAndQueuedPopups() const;

  /// 0 seconds: runs immediately.
  void Delay(Action action, float seconds);
  virtual void DestroyPopup(Popup& popup);
  /// Animates the popup's scale.
  virtual void AnimatePopup(Popup& popup, float duration, Vec3 scale, Action completion);
  virtual void PlayPopupOpenAudio();
  virtual void PlayPopupCloseAudio();

 protected:
  /// Name of the layer in the log.
  virtual const char* GetClassName() const { return ClassName; }
  virtual void LoadAtAwake();
  // Overrides of OnFirstFrame must call the base function; otherwise no popups are available.
  void OnCreate() override { LoadAtAwake(); }
  void OnFirstFrame() override;
  void OnDestroy() override { _loader.reset(); }

 private:
  void PrepareMade(EngineObject& object);
  void DisplayPopup(Popup& popup);
  void Open(Popup& popup);
  void BacklogPopup(Popup& popup);
  void FadeOutWhenIdle();
  Popup* TakeNext();

  bool _isBlockedFromDisplaying = false;
  /// Latest last.
  Popups _backloggedPopups;
  /// Oldest first.
  Popups _queuedPopups;
  Handle<Popup> _displayedPopup;
  std::unique_ptr<DynamicPrefabLoader> _loader;
};
