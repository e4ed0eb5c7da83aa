#pragma once

#include <atomic>

#include "framework/core/Fields.h"

/// Base of stored objects. Keeps members written by a newer version of the game, so that they are written
/// back.
class UnknownMembers {
 public:
  virtual ~UnknownMembers() = default;

  /// Returns null if there are none.
  static const AnyValue::Map* Of(const Describable& object) {
    const auto* kept = _areThere ? dynamic_cast<const UnknownMembers*>(&object) : nullptr;
    return kept ? kept->_members.get() : nullptr;
  }
  /// Does nothing for objects without this base.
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
  /// True once any object has unknown members. Until then, `Of` and `Copy` skip the cast.
  static inline std::atomic<bool> _areThere = false;
  std::shared_ptr<const AnyValue::Map> _members;
};
