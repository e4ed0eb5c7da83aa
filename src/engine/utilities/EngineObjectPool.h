#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/EngineObject.h"

class ObjectTemplate;

/// Keeps objects made from one template for use again and again. Owned by the view that shows them. An object
/// that was destroyed meanwhile, with its parent for instance, drops out by itself.
class EngineObjectPool {
 public:
  using CleanAction = std::function<void(EngineObject& object)>;

  /// Below 1: no bound.
  int MaxSize = -1;
  /// Also resets an object whenever it is taken or returned.
  CleanAction OptionalClean;

  EngineObjectPool(std::shared_ptr<const ObjectTemplate> templateObject, int size,
                   EngineObject* parent = nullptr);

  int Count() const;
  int CountInUse() const;
  void ExpandPool(int newSize);
  /// Null when nothing is free.
  EngineObject* GetObjectFromPoolIfAble(bool returnObjectIsActive);
  /// Makes another one when nothing is free; null at the bound.
  EngineObject* GetObjectFromPool(bool returnObjectIsActive);
  /// An object that is free already stays as it is.
  void ReturnPooledItem(EngineObject& object);

  /// Destroys those of the objects that are free.
  void RemoveObjectsFromPool(const std::vector<EngineObject*>& objects);
  void ReducePoolToOnlyThoseInUse();
  void ReducePoolToNewSize(int newSize);

 private:
  using ObjectList = std::vector<Handle<EngineObject>>;
  int Bounded(int size) const { return MaxSize > 0 && MaxSize < size ? MaxSize : size; }
  EngineObject* Take(ObjectList::iterator free, bool isActive);
  void CleanBeforeUse(EngineObject& object);
  void DestroyFree(int count);
  void ForgetDestroyed();

  std::shared_ptr<const ObjectTemplate> _template;
  Handle<EngineObject> _defaultParent;
  ObjectList _notInUse;
  ObjectList _inUse;
};
