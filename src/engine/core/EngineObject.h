#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Handle.h"
#include "engine/core/Transform.h"

class Scene;

/// An object of a scene, with a name, a transform, children and components. Created by `Engine::Create` or an
/// `ObjectTemplate`; owned by the engine, which frees it after `Destroy`.
class EngineObject : public Tracked {
 public:
  std::string Name;
  /// Collision layer; see `Layers`.
  int Layer = 0;

  Engine& GetEngine() const { return _engine; }
  Transform& GetTransform() { return _transform; }
  const Transform& GetTransform() const { return _transform; }
  /// Null for objects that aren't part of a UI.
  RectTransform* GetRect() const { return _rect.get(); }
  /// Returns the object's rectangle, and creates it if necessary.
  RectTransform& MakeRect();
  /// Null for persistent objects.
  Scene* GetScene() const;

  EngineObject* Parent() const { return _parent; }
  /// In a UI, from back to front. Copy the list if it may change during the iteration.
  const std::vector<EngineObject*>& Children() const { return _children; }
  /// parent: if null, a child becomes a top-level object of the active scene. keepsWorldPlace: keeps the
  /// world position, rotation and scale.
  void SetParent(EngineObject* parent, bool keepsWorldPlace = false);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  /// Finds a descendant by path, such as "Frame/Title". An empty path returns the object itself.
  EngineObject* Find(std::string_view path);
  /// Path from the top-level object, for messages.
  std::string Path() const;

  void SetActive(bool isActive);
  bool IsSelfActive() const { return _isActive; }
  /// True if the object and all its parents are active.
  bool IsActive() const { return _isActiveInScene; }

  /// Destroys the object at the end of the frame. It can be used until then.
  void Destroy();
  /// Destroys the object immediately. Its memory stays valid until the end of the frame.
  void DestroyNow();
  /// Keeps the object across scene changes. Only for top-level objects.
  void KeepAcrossScenes();

  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(ComponentClass::Of<T>()));
  }
  Component& AddComponent(const ComponentClass& componentClass);

  // These functions find components by class, base class or interface.
  template <class T>
  T* GetComponent() const {
    for (const auto& component : _components) {
      if (T* found = Cast<T>(component.get())) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetComponents() const {
    std::vector<T*> found;
    Collect(found);
    return found;
  }
  /// Searches the object and its descendants in tree order. Skips inactive objects by default.
  template <class T>
  T* GetComponentInChildren(bool withInactive = false) const {
    if (!withInactive && !_isActiveInScene) return nullptr;
    if (T* found = GetComponent<T>()) return found;
    for (EngineObject* child : _children) {
      if (T* found = child->GetComponentInChildren<T>(withInactive)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool withInactive = false) const {
    std::vector<T*> found;
    CollectInChildren(found, withInactive);
    return found;
  }
  /// Searches the object and its parents, the nearest first.
  template <class T>
  T* GetComponentInParent() const {
    for (const EngineObject* object = this; object; object = object->_parent) {
      if (T* found = object->GetComponent<T>()) return found;
    }
    return nullptr;
  }
  /// Finds a component by the `ClassName` of its class. Returns null if there is none.
  Component* FindComponent(std::string_view className) const;
  /// In the order of addition.
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

 private:
  friend class Engine;
  friend class ObjectTemplate;
  friend class Scenes;
  friend class Transform;
  friend class RectTransform;
  friend class Component;

  explicit EngineObject(Engine& engine) : _engine(engine), _transform(*this) {}
  ~EngineObject() override;

  template <class T>
  static T* Cast(Component* component) {
    if (component->IsDestroyed()) return nullptr;
    return dynamic_cast<T*>(component);
  }
  template <class T>
  void Collect(std::vector<T*>& found) const {
    for (const auto& component : _components) {
      if (T* match = Cast<T>(component.get())) found.push_back(match);
    }
  }
  template <class T>
  void CollectInChildren(std::vector<T*>& found, bool withInactive) const {
    if (!withInactive && !_isActiveInScene) return;
    Collect(found);
    for (EngineObject* child : _children) child->CollectInChildren(found, withInactive);
  }

  std::vector<EngineObject*>& Siblings() const;
  Component& Attach(const ComponentClass& componentClass);
  /// Applies a change of activity to the tree: creates, enables or disables components.
  void RefreshActivity();
  void MarkActivity(bool isParentActive);
  void CreateTree();
  void EnableTree();
  void DisableTree();
  void DestroyTree();
  void EndTree();
  void MoveToScene(Scene* scene);

  Engine& _engine;
  EngineObject* _parent = nullptr;
  Scene* _scene = nullptr;
  std::vector<EngineObject*> _children;
  std::vector<std::unique_ptr<Component>> _components;
  Transform _transform;
  std::unique_ptr<RectTransform> _rect;
  bool _isActive = true;
  bool _isActiveInScene = false;
  bool _isEnding = false;
};

template <class T>
T* Component::GetComponent() const {
  return _object->GetComponent<T>();
}
