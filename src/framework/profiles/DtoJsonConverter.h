#pragma once

#include "framework/profiles/ProfileConverter.h"

/// Returns the class name without namespaces, for messages.
std::string SimpleClassName(const std::type_info& type);

/// Creates player data by class id from registered prototypes. An unknown id, written by a newer version,
/// selects the declared class, which keeps the unknown members.
template <class T>
class DtoJsonConverter : public ProfileConverter<T> {
 public:
  const char* Name() const override { return "DtoJsonConverter"; }

  template <class U>
  void AddClassIdConverter() {
    auto example = std::make_shared<U>();
    if (example->ClassId.empty()) {
      _logger.Error("Dto: {} does not support class ids", SimpleClassName(typeid(U)));
    } else if (!_typeMap.Add(example->ClassId, example)) {
      _logger.Error("Dto: {} already exists", example->ClassId);
    }
  }

  std::shared_ptr<T> Create(const DeclaredClass& declared, const AnyValue::Map& data) const override {
    const std::string classId = TextIn(data, "ClassId");
    if (const auto* example = _typeMap.Find(classId)) return (*example)->Make();
    _logger.Warn("Dto: {} does not exist", classId);
    return this->MakeDeclared(declared);
  }

 private:
  OrderedMap<std::string, std::shared_ptr<const T>> _typeMap;
  Logger _logger{"DtoJsonConverter"};
};
