#pragma once

#include <functional>
#include <string>

#include "framework/core/Fields.h"

/// The version of a stored profile: grows with each changed save.
class SaveVersion : public Describable {
 public:
  int32_t FileNumber = 0;

  void Describe(Fields& fields) override { fields("FileNumber", FileNumber); }
  std::string ToString() const { return "p-0-f-" + std::to_string(FileNumber) + "-"; }
};

class IVersionHolder {
 public:
  virtual ~IVersionHolder() = default;
  /// Null for what carries no version.
  virtual SaveVersion* GetVersion() { return nullptr; }
};

/// Base of the data that designers write. Its class id chooses the concrete class when it is read back.
class ExtendableProfile : public Describable, public IVersionHolder {
 public:
  std::string ClassId;

  void Describe(Fields& fields) override { fields("ClassId", ClassId); }

  /// Called by each constructor of a class chain with its word: "element", "element_cell", ...
  void AppendId(const std::string& id) { ClassId = ClassId.empty() ? id : ClassId + "_" + id; }

  /// Hands the profile's text to the action when it differs from the last save; says whether it did.
  bool Save(const std::function<void(const std::string& text)>& saveAction, bool changeFileVersion);

  const std::string& OptionalRecentSave() const { return _save; }
  void SetOptionalRecentSave(const std::string& text);

 private:
  std::string _save;
};
