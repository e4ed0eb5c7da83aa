#pragma once

#include <atomic>

#include "framework/core/Fields.h"

/// Base of kept objects: holds what a newer version of the game wrote into them and this one can't read, so
/// that it is written back.
class UnknownMembers {
 public:
  virtual ~UnknownMembers() = default;

  /// Null when the object has none.
  static const AnyValue::Map* Of(const Describable& object) {
    const auto* kept = _areThere ? dynamic_cast<const UnknownMembers*>(&object) : nullptr;
    return kept ? kept->_members.get() : nullptr;
  }
  /// Nothing for an object of another kind.
  static void Keep(Describable& object, AnyValue::Map members) {
    auto* keeper = dynamic_cast<UnknownMembers*>(&object);
    if (!keeper) return;
    keeper->_members = std::make_shared<const AnyValue::Map>(std::move(members));
    _areThere = true;
  }
  static void Copy(const Describable& from, Describable& to) {
    const auto* source = _areThere ? dynamic_cast<const UnknownMembers*>(&from) : nullptr;
    auto* target = source ? dynamic_cast<UnknownMembers*>(&to) : nullptr;
    if (target) target->_members = source->_members;
  }

 private:
  /// Most players never have any, and asking each object for them would slow down every save.
  static inline std::atomic<bool> _areThere = false;
  std::shared_ptr<const AnyValue::Map> _members;
};
