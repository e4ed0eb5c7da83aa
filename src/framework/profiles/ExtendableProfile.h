#pragma once

#include <functional>
#include <string>

#include "framework/core/Fields.h"

/// Version of a stored profile. `ExtendableProfile::Save` can increment it.
class SaveVersion : public Describable {
 public:
  int32_t FileNumber = 0;

  void Describe(Fields& fields) override { fields("FileNumber", FileNumber); }
  std::string ToString() const { return "p-0-f-" + std::to_string(FileNumber) + "-"; }
};

class IVersionHolder {
 public:
  virtual ~IVersionHolder() = default;
  /// Null for classes without a version.
  virtual SaveVersion* GetVersion() { return nullptr; }
};

/// Base of content classes. The class id selects the concrete class when reading.
class ExtendableProfile : public Describable, public IVersionHolder {
 public:
  std::string ClassId;

  void Describe(Fields& fields) override { fields("ClassId", ClassId); }

  /// Each constructor in a class hierarchy appends its part of the id: "element", "element_cell", ...
  void AppendId(const std::string& id) { ClassId = ClassId.empty() ? id : ClassId + "_" + id; }

  /// Passes the profile's text to the action if it has changed since the last save. Returns whether it has.
  bool Save(const std::function<void(const std::string& text)>& saveAction, bool changeFileVersion);

  const std::string& OptionalRecentSave() const { return _save; }
  void SetOptionalRecentSave(const std::string& text);

 private:
  std::string _save;
};
