/*
 * Keeps the tree of engine objects consistent while objects move, change activity and end. An
 * object is owned through the sibling list that holds it: its parent's children, its scene's
 * top-level objects or the engine's kept ones. Activity changes first set the flags of the whole
 * subtree and only then call component functions, so these see the final state. Destruction runs
 * the components' last functions, ends all handles, unlinks the object and hands its memory to the
 * engine for later release.
 */
#include "engine/core/EngineObject.h"

#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("Engine");
}

EngineObject::~EngineObject() {
  // Children are owned through plain pointers. A child destroyed by itself has already left this
  // list in `DestroyNow`, so it isn't deleted twice.
  for (EngineObject* child : _children) delete child;
}

Scene* EngineObject::GetScene() const {
  return _scene;
}

RectTransform& EngineObject::MakeRect() {
  if (!_rect) {
    // The local position is read before the rectangle exists and written back afterwards, so the
    // object keeps it.
    const Vec3 position = _transform.LocalPosition();
    _rect = std::make_unique<RectTransform>(*this);
    _transform.SetLocalPosition(position);
  }
  return *_rect;
}

// The list depends on `_parent` and `_scene`. Remove the object from it before changing either,
// and add it again afterwards.
std::vector<EngineObject*>& EngineObject::Siblings() const {
  if (_parent) return _parent->_children;
  return _scene ? _scene->_roots : _engine._keptRoots;
}

void EngineObject::MoveToScene(Scene* scene) {
  _scene = scene;
  for (EngineObject* child : _children) child->MoveToScene(scene);
}

void EngineObject::SetParent(EngineObject* parent, bool keepsWorldPlace) {
  // A top-level object that gets a null parent also returns here, so a persistent object doesn't
  // return to a scene this way.
  if (parent == _parent || IsDestroyed()) return;
  // The walk starts at the new parent itself, so it also refuses to make an object its own parent.
  for (EngineObject* above = parent; above; above = above->_parent) {
    if (above != this) continue;
    logger.Error("{} can't become a child of its own descendant {}", Path(), parent->Path());
    return;
  }
  // World values must be read while the old parent is still linked.
  const Vec3 position = _transform.Position();
  const float rotation = _transform.Rotation();
  const Vec3 scale = _transform.WorldScale();

  std::erase(Siblings(), this);
  _parent = parent;
  MoveToScene(parent ? parent->_scene : &_engine.GetScenes().Active());
  Siblings().push_back(this);
  _transform.Changed();
  if (keepsWorldPlace) {
    const Vec3 outer = parent ? parent->_transform.WorldScale() : Vec3(1, 1, 1);
    // A world scale of 2 under a parent with scale 4 becomes local scale 0.5. An outer scale of 0
    // can't be divided out, so the world scale is used unchanged.
    const auto share = [](float inner, float around) { return around == 0 ? inner : inner / around; };
    _transform.SetLocalScale({share(scale.X, outer.X), share(scale.Y, outer.Y), share(scale.Z, outer.Z)});
    _transform.SetRotation(rotation);
    _transform.SetPosition(position);
  }
  RefreshActivity();
}

int EngineObject::SiblingIndex() const {
  const auto& siblings = Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void EngineObject::SetSiblingIndex(int index) {
  auto& siblings = Siblings();
  std::erase(siblings, this);
  // The index counts without the object itself: in A, B, C, moving A to 1 gives B, A, C. Indices
  // outside the list mean its start or end.
  siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
}

EngineObject* EngineObject::Find(std::string_view path) {
  if (path.empty()) return this;
  const size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  const std::string_view rest = slash == path.npos ? "" : path.substr(slash + 1);
  for (EngineObject* child : _children) {
    if (child->Name != name) continue;
    // Siblings may share a name. If the first "Frame" has no "Title", the next "Frame" is searched
    // too.
    if (EngineObject* found = child->Find(rest)) return found;
  }
  return nullptr;
}

std::string EngineObject::Path() const {
  return _parent ? _parent->Path() + "/" + Name : Name;
}

void EngineObject::SetActive(bool isActive) {
  if (_isActive == isActive || IsDestroyed()) return;
  _isActive = isActive;
  RefreshActivity();
}

void EngineObject::RefreshActivity() {
  const bool isParentActive = !_parent || _parent->_isActiveInScene;
  if (_isActiveInScene == (isParentActive && _isActive)) return;
  MarkActivity(isParentActive);
  if (_isActiveInScene) {
    // The whole tree is created before any part of it is enabled.
    CreateTree();
    EnableTree();
  } else {
    DisableTree();
  }
}

void EngineObject::MarkActivity(bool isParentActive) {
  // `_isActive` isn't touched, so a child that was hidden by itself stays hidden when its parent
  // is shown again.
  _isActiveInScene = isParentActive && _isActive && !_isEnding;
  for (EngineObject* child : _children) child->MarkActivity(_isActiveInScene);
}

// The component functions called below may add, move, hide or destroy any object, so the loops around them
// use indices or copies. Destroyed objects keep their memory until the end of the frame.

void EngineObject::CreateTree() {
  for (size_t i = 0; i < _components.size(); ++i) _components[i]->Create();
  for (EngineObject* child : std::vector(_children)) child->CreateTree();
}

void EngineObject::EnableTree() {
  for (size_t i = 0; i < _components.size(); ++i) _components[i]->Enable();
  for (EngineObject* child : std::vector(_children)) child->EnableTree();
}

void EngineObject::DisableTree() {
  // A component function called earlier in this pass may have activated this part again.
  if (_isActiveInScene) return;
  for (size_t i = 0; i < _components.size(); ++i) {
    _engine.StopRoutines(*_components[i]);
    _components[i]->Disable();
  }
  for (EngineObject* child : std::vector(_children)) child->DisableTree();
}

void EngineObject::DestroyTree() {
  for (size_t i = 0; i < _components.size(); ++i) _components[i]->End();
  for (EngineObject* child : std::vector(_children)) child->DestroyTree();
}

// Runs after all `End` calls, so handles into the tree still work during those.
void EngineObject::EndTree() {
  for (const auto& component : _components) component->EndLife();
  for (EngineObject* child : _children) child->EndTree();
  _transform.EndLife();
  if (_rect) _rect->EndLife();
  EndLife();
}

void EngineObject::Destroy() {
  // The request is stored as a handle, which becomes null if the object is destroyed before its
  // turn.
  _engine._destroyRequests.push_back(this);
}

void EngineObject::DestroyNow() {
  if (_isEnding || IsDestroyed()) return;
  _isEnding = true;
  if (_isActiveInScene) {
    MarkActivity(false);
    DisableTree();
  }
  DestroyTree();
  EndTree();
  // `Siblings` needs `_parent`, so the parent is cleared only after this. Only the top of the
  // destroyed tree is queued, as its destructor deletes the children.
  std::erase(Siblings(), this);
  _parent = nullptr;
  _engine._destroyedObjects.push_back(this);
}

void EngineObject::KeepAcrossScenes() {
  if (_parent) {
    logger.Warn("{} has a parent, so it can't be kept across scenes by itself", Path());
    return;
  }
  if (!_scene) return;
  std::erase(Siblings(), this);
  MoveToScene(nullptr);
  Siblings().push_back(this);
}

Component* EngineObject::FindComponent(std::string_view className) const {
  for (const auto& component : _components) {
    if (component->_class->Name == className && !component->IsDestroyed()) return component.get();
  }
  return nullptr;
}

Component& EngineObject::Attach(const ComponentClass& componentClass) {
  // The reference is to the component, not to its slot in the list, so it stays valid when
  // `Create` adds more components.
  Component& added = *_components.emplace_back(componentClass.Make());
  added._object = this;
  added._class = &componentClass;
  return added;
}

Component& EngineObject::AddComponent(const ComponentClass& componentClass) {
  Component& added = Attach(componentClass);
  added.Create();
  added.Enable();
  return added;
}
