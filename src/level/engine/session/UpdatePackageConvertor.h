#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "level/engine/session/UpdatePackage.h"

/// Creates packages by their "ClassId". Subclasses define the known classes.
class UpdatePackageConvertor : public ProfileConverter<BaseUpdatePackage> {
 public:
  const char* Name() const override { return "UpdatePackageConvertor"; }
  std::shared_ptr<BaseUpdatePackage> Create(const DeclaredClass&, const AnyValue::Map& data) const override {
    return ConvertType(TextIn(data, "ClassId"));
  }
  /// Returns an empty package of this class, or null if the class is unknown.
  virtual std::shared_ptr<BaseUpdatePackage> ConvertType(const std::string& classId) const = 0;
};
