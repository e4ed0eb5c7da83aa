#pragma once

#include <memory>
#include <string>

class CellElement;
class CellElementProfile;
class ElementSet;
class Kind;

/// Creates copies of elements. Returns null if no prototype is registered for an id, class or set.
class IElementCreator {
 public:
  virtual ~IElementCreator() = default;
  virtual std::shared_ptr<CellElement> Make(const CellElementProfile& profile) = 0;
  virtual std::shared_ptr<CellElement> Make(const CellElement& example) = 0;
  virtual std::shared_ptr<CellElement> Make(const std::string& classId) = 0;
  virtual std::shared_ptr<CellElement> MakeOfKind(const Kind& kind) = 0;
  /// Returns a copy of a random registered element that matches the set.
  virtual std::shared_ptr<CellElement> MakeFromSet(const ElementSet& set) = 0;

  template <class T>
  std::shared_ptr<T> Make() {
    return std::static_pointer_cast<T>(MakeOfKind(T::ClassKind));
  }
};
