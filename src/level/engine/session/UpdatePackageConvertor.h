#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "level/engine/session/UpdatePackage.h"

/// Reads packages back by their "ClassId". The rules that define the packages supply the table.
class UpdatePackageConvertor : public ProfileConverter<BaseUpdatePackage> {
 public:
  const char* Name() const override { return "UpdatePackageConvertor"; }
  std::shared_ptr<BaseUpdatePackage> Create(const DeclaredClass&, const AnyValue::Map& data) const override {
    return ConvertType(TextIn(data, "ClassId"));
  }
  /// An empty package of that class, or none when the class is unknown.
  virtual std::shared_ptr<BaseUpdatePackage> ConvertType(const std::string& classId) const = 0;
};
