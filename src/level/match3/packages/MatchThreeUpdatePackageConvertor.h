#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "framework/core/OrderedMap.h"
#include "level/engine/session/UpdatePackageConvertor.h"

/// Reads recorded packages back by their class. Knows every package of the generic rules; a game adds its
/// own.
class MatchThreeUpdatePackageConvertor : public UpdatePackageConvertor {
 public:
  MatchThreeUpdatePackageConvertor();
  std::shared_ptr<BaseUpdatePackage> ConvertType(const std::string& classId) const override;

 protected:
  /// A class name is known once: two classes of one name could not be told apart in a recording.
  template <class... Package>
  void Add() {
    (AddOne(
         Package::ClassKind,
         +[]() -> std::shared_ptr<BaseUpdatePackage> { return std::make_shared<Package>(); }),
     ...);
  }

 private:
  using Maker = std::shared_ptr<BaseUpdatePackage> (*)();
  void AddOne(const Kind& kind, Maker make);

  OrderedMap<std::string, Maker> _makers;
};
