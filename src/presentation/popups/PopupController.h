#pragma once

#include <memory>
#include <string>
#include <vector>

#include "presentation/popups/AnimatedDimmer.h"
#include "presentation/popups/Popup.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// A layer of popups: shows one at a time. A more urgent one pushes the shown one into the backlog, others
/// wait in the queue; the backlog comes back first, latest on top. Stands on an object of a canvas, with its
/// dimmer and its popups below it.
class PopupController : public Component {
 public:
  using Action = std::function<void()>;
  using Popups = std::vector<Handle<Popup>>;
  static constexpr const char* ClassName = "PopupController";

  Handle<AnimatedDimmer> Dimmer;
  DynamicPrefabLoader::PackList AvailablePopups;

  void Describe(Fields& fields) override;

  /// Null when there is no such popup. It is inactive until it is shown.
  Popup* MakePopupPrefab(const std::string& key);
  bool AllowsReuseOfPopup(const std::string& key) const;
  /// Drops all callbacks but the layer's own.
  void CleanCompletions(Popup* popup);
  /// Immediate: in front of the shown one; otherwise it waits for its turn. Null for a popup that was closed
  /// before.
  Popup* ShowPopup(Popup* popup, bool immediate);
  void ClosePopup() { ClosePopup(_displayedPopup.Get()); }
  /// Also one that waits. Popups call it through their `Close`.
  void ClosePopup(Popup* popup);
  /// Hides everything until `Unblock`; what is asked for meanwhile waits.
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
  /// Something is shown or waits.
  bool IsActive() const;
  bool IsAnimating() const;
  bool IsBlockedFromDisplaying() const { return _isBlockedFromDisplaying; }
  Popups GetVisibleBackloggedPopups() const;
  Popups GetAllActiveAndBackloggedAndQueuedPopups() const;

  /// At once for 0 seconds.
  void Delay(Action action, float seconds);
  virtual void DestroyPopup(Popup& popup);
  /// Grows or shrinks it.
  virtual void AnimatePopup(Popup& popup, float duration, Vec3 scale, Action completion);
  virtual void PlayPopupOpenAudio();
  virtual void PlayPopupCloseAudio();

 protected:
  /// Tells the layers apart in the log.
  virtual const char* GetClassName() const { return ClassName; }
  virtual void LoadAtAwake();
  // Overrides call these too.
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
  /// The latest last.
  Popups _backloggedPopups;
  /// The oldest first.
  Popups _queuedPopups;
  Handle<Popup> _displayedPopup;
  std::unique_ptr<DynamicPrefabLoader> _loader;
};
