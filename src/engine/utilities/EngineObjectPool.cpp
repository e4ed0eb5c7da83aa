/*
 * Keeps objects made from a template in two lists, free and in use, and moves them between the
 * lists instead of creating and destroying them. Taking an object resets and activates it as
 * asked; returning it deactivates and resets it. The lists hold handles that become empty when an
 * object is destroyed elsewhere, so methods that take, create or shrink drop such entries first.
 */
#include "engine/utilities/EngineObjectPool.h"

#include <algorithm>

#include "engine/resources/ObjectTemplate.h"
#include "framework/core/Log.h"

namespace {

const Logger logger("EngineObjectPool");

int CountLiving(const std::vector<Handle<EngineObject>>& objects) {
  return static_cast<int>(std::ranges::count_if(objects, [](const auto& object) { return bool(object); }));
}

}  // namespace

// MaxSize and OptionalClean still have their defaults here, so the first objects are made without
// a limit or an additional reset.
EngineObjectPool::EngineObjectPool(std::shared_ptr<const ObjectTemplate> templateObject, int size,
                                   EngineObject* parent)
    : _template(std::move(templateObject)), _defaultParent(parent) {
  ExpandPool(size);
}

int EngineObjectPool::Count() const {
  return CountLiving(_notInUse) + CountLiving(_inUse);
}

int EngineObjectPool::CountInUse() const {
  return CountLiving(_inUse);
}

void EngineObjectPool::ForgetDestroyed() {
  std::erase_if(_notInUse, [](const auto& object) { return !object; });
  std::erase_if(_inUse, [](const auto& object) { return !object; });
}

// The size is the total including objects in use, not the number to add. With 3 living objects, a
// size of 5 makes 2 more, or 1 if MaxSize is 4. A smaller size changes nothing.
void EngineObjectPool::ExpandPool(int newSize) {
  ForgetDestroyed();
  for (int missing = Bounded(newSize) - Count(); missing > 0; --missing) {
    EngineObject& made = _template->Instantiate(_defaultParent.Get());
    made.SetActive(false);
    _notInUse.push_back(&made);
    CleanBeforeUse(made);
  }
}

EngineObject* EngineObjectPool::Take(ObjectList::iterator free, bool isActive) {
  // Must be read before the erase, which invalidates the iterator.
  EngineObject* object = free->Get();
  _notInUse.erase(free);
  _inUse.push_back(object);
  object->SetActive(isActive);
  return object;
}

EngineObject* EngineObjectPool::GetObjectFromPoolIfAble(bool returnObjectIsActive) {
  ForgetDestroyed();
  if (_notInUse.empty()) return nullptr;
  // Repeats the reset done on return, to undo changes made while the object was free.
  CleanBeforeUse(*_notInUse.front());
  return Take(_notInUse.begin(), returnObjectIsActive);
}

EngineObject* EngineObjectPool::GetObjectFromPool(bool returnObjectIsActive) {
  if (EngineObject* object = GetObjectFromPoolIfAble(returnObjectIsActive)) return object;
  // At the limit this creates nothing: with MaxSize 3 and 3 living objects, the requested 4 is cut
  // to 3 and the result is null. Otherwise the new object, already reset, is the last free one.
  ExpandPool(Count() + 1);
  return _notInUse.empty() ? nullptr : Take(_notInUse.end() - 1, returnObjectIsActive);
}

void EngineObjectPool::ReturnPooledItem(EngineObject& object) {
  // A second entry for the same object would later hand it to two users at once.
  if (std::ranges::find(_notInUse, &object, &Handle<EngineObject>::Get) != _notInUse.end()) return;
  object.SetActive(false);
  std::erase_if(_inUse, [&](const auto& used) { return used == &object; });
  _notInUse.push_back(&object);
  CleanBeforeUse(object);
}

void EngineObjectPool::CleanBeforeUse(EngineObject& object) {
  Transform& place = object.GetTransform();
  place.SetLocalPosition({});
  place.SetLocalRotation(0);
  place.SetLocalScale(1);
  if (OptionalClean) OptionalClean(object);
}

void EngineObjectPool::RemoveObjectsFromPool(const std::vector<EngineObject*>& objects) {
  for (EngineObject* object : objects) {
    // Objects in use aren't found in the free list and stay alive.
    if (object && std::erase_if(_notInUse, [&](const auto& free) { return free == object; }))
      object->Destroy();
  }
}

void EngineObjectPool::DestroyFree(int count) {
  // The count must lie between 0 and the number of free objects. Callers run ForgetDestroyed
  // first, because each handle is dereferenced here.
  const auto end = _notInUse.begin() + count;
  for (auto free = _notInUse.begin(); free != end; ++free) (*free)->Destroy();
  _notInUse.erase(_notInUse.begin(), end);
}

void EngineObjectPool::ReducePoolToOnlyThoseInUse() {
  ForgetDestroyed();
  if (_notInUse.empty()) {
    logger.Warn("WARNING: Object pool could not be reduced! No free objects to remove!");
    return;
  }
  DestroyFree(static_cast<int>(_notInUse.size()));
}

void EngineObjectPool::ReducePoolToNewSize(int newSize) {
  ForgetDestroyed();
  const int free = static_cast<int>(_notInUse.size());
  if (free == 0) {
    logger.Warn("WARNING: Object pool could not be reduced! No free objects to remove");
    return;
  }
  // With 5 objects in use, 3 free and a new size of 4, the surplus is 4, so it warns and destroys
  // the 3 free ones. A negative surplus is clamped to 0 and destroys nothing.
  const int surplus = Count() - Bounded(newSize);
  if (surplus > free) {
    logger.Warn(
        "WARNING: Could not remove {0} objects from pool. Not enough free objects. Removing {1} objects "
        "instead.",
        surplus, free);
  }
  DestroyFree(std::clamp(surplus, 0, free));
}
