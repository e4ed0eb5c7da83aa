#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/core/EngineObject.h"
#include "framework/core/OrderedMap.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"
#include "level/view/playback/IControllerAccessor.h"

class LevelViewController;
class ModuleViewExtension;

/// Package handlers, by package class. By default, a view or extension accepts the packages that have a
/// handler.
class PackageHandlers {
 public:
  /// Gives the watcher one mark when it is called, or else when its last copy is destroyed.
  using Mark = std::function<void()>;
  /// The handler takes the package and optionally the watcher and the mark.
  template <class T, class Handler>
  void On(Handler show) {
    _handlers.push_back(
        {&T::ClassKind, [show = std::move(show)](const WatcherPtr& watcher, const Mark& mark) mutable {
           const T& package = static_cast<const T&>(*watcher->Package);
           if constexpr (std::invocable<Handler&, const T&, const WatcherPtr&, const Mark&>) {
             show(package, watcher, mark);
           } else if constexpr (std::invocable<Handler&, const T&, const WatcherPtr&>) {
             show(package, watcher);
           } else {
             show(package);
           }
         }});
  }
  bool Accept(const BaseUpdatePackage& package) const { return Find(package) != nullptr; }
  bool Show(const WatcherPtr& watcher) const {
    const Entry* handler = Find(*watcher->Package);
    if (handler) handler->Show(watcher, watcher->MakeMark());
    return handler;
  }

 private:
  struct Entry {
    const Kind* Package;
    std::function<void(const WatcherPtr&, const Mark&)> Show;
  };
  const Entry* Find(const BaseUpdatePackage& package) const {
    for (const Entry& handler : _handlers) {
      if (package.GetKind().Is(*handler.Package)) return &handler;
    }
    return nullptr;
  }
  std::vector<Entry> _handlers;
};

/// Interface of a view for its extensions.
class IModuleView {
 public:
  using Action = std::function<void()>;
  virtual ~IModuleView() = default;

  /// Runs the action after this time, multiplied by the controller's speed factor. Cancelled if the view is
  /// deactivated or destroyed.
  virtual void Delay(Action action, float time) = 0;
  virtual RunningRoutine RunCoroutine(Routine routine) = 0;
  virtual IControllerAccessor* GetAccessor() const = 0;
  virtual Transform& GetTransform() const = 0;
  virtual void ClearTransform(Transform& transform) = 0;
  /// Moves the item in a straight line, then waits and runs the action. Pass it to `RunCoroutine`.
  virtual Routine MoveAndDestroyItemAnimation(Handle<Transform> item, Vec3 toPosition, float duration,
                                              float delayBeforeDestroy, Action onDestroyAction) = 0;
  virtual ModuleViewExtension* FindExtension(std::type_index extensionClass) const = 0;
  /// Returns the extension of exactly this class, or null.
  template <class T>
  T* GetExtension() const {
    return static_cast<T*>(FindExtension(typeid(T)));
  }
};

/// Interface of views that use the objects added by `CanvasExtender`.
class ICanvasUser {
 public:
  virtual ~ICanvasUser() = default;
  virtual void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) = 0;
};

/// Part of a view, and owned by it. Packages are offered to the extensions before the view itself.
class ModuleViewExtension {
 public:
  virtual ~ModuleViewExtension() = default;
  virtual void AddedToModule(IModuleView& view) {}
  /// Called every frame, after the view's `DoUpdateCycle`.
  virtual void OnUpdate() {}
  virtual void DoUpdateCycle() {}
  virtual void Clean() {}
  virtual bool IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const {
    return Packages.Accept(package);
  }
  /// Must give the watcher one mark.
  virtual void DoUpdate(const WatcherPtr& watcher) { Packages.Show(watcher); }

  IModuleView* Parent = nullptr;

 protected:
  PackageHandlers Packages;
};

/// Base of the level's views, such as the board, the HUD and the stage. A package goes to the first extension
/// that accepts it, in the order of their addition, or else to the view itself.
class ModuleView : public Component, public IModuleView {
 public:
  ~ModuleView() override;

  void Delay(Action action, float time) override;
  RunningRoutine RunCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
  IControllerAccessor* GetAccessor() const override { return Accessor; }
  Transform& GetTransform() const override { return Component::GetTransform(); }
  void ClearTransform(Transform& transform) override;
  Routine MoveAndDestroyItemAnimation(Handle<Transform> item, Vec3 toPosition, float duration,
                                      float delayBeforeDestroy, Action onDestroyAction) override;
  ModuleViewExtension* FindExtension(std::type_index extensionClass) const override;

  /// If true, the level starts only after the view has set `IsReadyForStart`.
  virtual bool DoesBlockReadyForStart() const { return false; }
  /// Throws if there is already an extension of this class.
  virtual void AddExtension(std::shared_ptr<ModuleViewExtension> extension);
  template <class T, class... Args>
  T* AddExtension(Args&&... args) {
    auto extension = std::make_shared<T>(std::forward<Args>(args)...);
    AddExtension(std::shared_ptr<ModuleViewExtension>(extension));
    return extension.get();
  }
  virtual void AddedToController(LevelViewController& controller) {}
  virtual void Clean();
  /// Called once when the view is created. Add extensions here.
  virtual void DoAwakeSetup() {}
  virtual void DoUpdateCycle();
  virtual bool DoesViewRespondToPackage(const BaseUpdatePackage& package) const {
    return Packages.Accept(package);
  }
  /// Must give the watcher one mark.
  virtual bool DoUpdateOnView(const WatcherPtr& watcher) { return Packages.Show(watcher); }

  std::vector<ModuleViewExtension*> GetExtensions() const;
  bool IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const;
  void DoUpdate(const WatcherPtr& watcher);
  Routine MoveItemAnimation(Handle<Transform> item, Vec3 toPosition, float duration, Action onCompletion,
                            float delayBeforeCompletion);
  Routine ItemDestroyAnimation(float delayBeforeDestroy, Action onDestroyAction);
  /// 1 without a controller.
  float SpeedMultiplier() const { return Accessor ? Accessor->ActiveSpeedMultiplier() : 1; }

  /// Set when the view is added to its controller.
  IControllerAccessor* Accessor = nullptr;
  bool IsReadyForStart = false;

 protected:
  PackageHandlers Packages;
  // Overrides must call these.
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  OrderedMap<std::type_index, std::shared_ptr<ModuleViewExtension>> _extensions;
};

template <class T>
T* IControllerAccessor::GetActiveModule() const {
  for (ModuleView* view : GetViews()) {
    if (T* found = dynamic_cast<T*>(view)) return found;
  }
  return nullptr;
}
