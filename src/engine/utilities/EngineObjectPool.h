#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/EngineObject.h"

class ObjectTemplate;

/// Reuses objects created from a template. Objects that were destroyed elsewhere, for example with their
/// parent, are removed automatically.
class EngineObjectPool {
 public:
  using CleanAction = std::function<void(EngineObject& object)>;

  /// Below 1: unlimited.
  int MaxSize = -1;
  /// Additional reset of an object. Called when it is created, reused or returned.
  CleanAction OptionalClean;

  EngineObjectPool(std::shared_ptr<const ObjectTemplate> templateObject, int size,
                   EngineObject* parent = nullptr);

  int Count() const;
  int CountInUse() const;
  void ExpandPool(int newSize);
  /// Returns null if no object is free.
  EngineObject* GetObjectFromPoolIfAble(bool returnObjectIsActive);
  /// Creates an object if none is free. Returns null at the limit.
  EngineObject* GetObjectFromPool(bool returnObjectIsActive);
  /// Does nothing if the object is already free.
  void ReturnPooledItem(EngineObject& object);

  /// Destroys the given objects if they are free.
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
