#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Handle.h"
#include "engine/core/Transform.h"

class Scene;

/// A thing in a scene: a name, a place, children and components. Made by `Engine::Create` or from an
/// `ObjectTemplate`; owned by the engine, which frees it after `Destroy`.
class EngineObject : public Tracked {
 public:
  std::string Name;
  /// The collision layer; see `Layers`.
  int Layer = 0;

  Engine& GetEngine() const { return _engine; }
  Transform& GetTransform() { return _transform; }
  const Transform& GetTransform() const { return _transform; }
  /// Null for objects that stand in the world.
  RectTransform* GetRect() const { return _rect.get(); }
  /// Gives the object a rectangle unless it has one.
  RectTransform& MakeRect();
  /// The scene it belongs to; null for objects kept across scenes.
  Scene* GetScene() const;

  EngineObject* Parent() const { return _parent; }
  /// In drawing order. Copy the list before a walk that may change it.
  const std::vector<EngineObject*>& Children() const { return _children; }
  /// Null moves it to the top of its scene. With `keepsWorldPlace` it stays where it is seen.
  void SetParent(EngineObject* parent, bool keepsWorldPlace = false);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  /// A descendant by names: "Frame/Title"; "" is the object itself.
  EngineObject* Find(std::string_view path);
  /// Its names from the top, for messages.
  std::string Path() const;

  void SetActive(bool isActive);
  bool IsSelfActive() const { return _isActive; }
  /// Active itself and in all its parents.
  bool IsActive() const { return _isActiveInScene; }

  /// At the end of this frame; until then everything still reads it.
  void Destroy();
  /// At once: handles read as empty when this returns. The memory stays until no handler can be using it.
  void DestroyNow();
  /// Survives scene changes; only for objects without a parent.
  void KeepAcrossScenes();

  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(ComponentClass::Of<T>()));
  }
  Component& AddComponent(const ComponentClass& componentClass);

  // Components by class, base class or interface.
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
  /// On the object itself or below it, in tree order; inactive objects are passed over unless asked for.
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
  /// On the object itself or the nearest parent that has one.
  template <class T>
  T* GetComponentInParent() const {
    for (const EngineObject* object = this; object; object = object->_parent) {
      if (T* found = object->GetComponent<T>()) return found;
    }
    return nullptr;
  }
  /// By the name that templates use.
  Component* FindComponent(std::string_view className) const;
  /// Those removed in this frame are still there, marked as destroyed.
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
  /// Follows a change of activity down the tree: creates, enables or disables components.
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
