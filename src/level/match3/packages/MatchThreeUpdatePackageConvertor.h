#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "framework/core/OrderedMap.h"
#include "level/engine/session/UpdatePackageConvertor.h"

/// Reads packages by their class name. Knows the packages that the generic rules send; games add their own.
class MatchThreeUpdatePackageConvertor : public UpdatePackageConvertor {
 public:
  MatchThreeUpdatePackageConvertor();
  std::shared_ptr<BaseUpdatePackage> ConvertType(const std::string& classId) const override;

 protected:
  /// Class names must be unique, or packages couldn't be read back.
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
