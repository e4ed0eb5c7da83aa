#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/CellElementFactory.h"
#include "level/engine/profiles/SessionSetup.h"

/// The converters that choose the classes of a level's element exports. Each reading of a level has its own,
/// made for its setup; games derive the first two to read some class ids as their own profiles.

class CellElementConverter : public ProfileConverter<CellElementProfile> {
 public:
  /// Without a setup it reads what any kind of session may hold.
  explicit CellElementConverter(std::shared_ptr<const ::SessionSetup> setup = nullptr)
      : SessionSetup(std::move(setup)) {}
  const char* Name() const override { return "CellElementConverter"; }
  std::shared_ptr<CellElementProfile> Create(const DeclaredClass&, const AnyValue::Map&) const override {
    return std::make_shared<CellElementProfile>();
  }

  const std::shared_ptr<const ::SessionSetup> SessionSetup;
};

class BoardElementConverter : public ProfileConverter<BoardElementProfile> {
 public:
  explicit BoardElementConverter(std::shared_ptr<const ::SessionSetup> setup = nullptr)
      : SessionSetup(std::move(setup)) {}
  const char* Name() const override { return "BoardElementConverter"; }
  std::shared_ptr<BoardElementProfile> Create(const DeclaredClass&, const AnyValue::Map&) const override {
    return std::make_shared<BoardElementProfile>();
  }

  const std::shared_ptr<const ::SessionSetup> SessionSetup;
};

/// Asks the registered elements which profile belongs to an extension's id; an unknown id reads as none.
class CellElementExtensionConverter : public ProfileConverter<CellElementExtensionProfile> {
 public:
  explicit CellElementExtensionConverter(std::shared_ptr<const CellElementFactory> factory)
      : Factory(std::move(factory)) {}
  const char* Name() const override { return "CellElementExtensionConverter"; }
  std::shared_ptr<CellElementExtensionProfile> Create(const DeclaredClass&,
                                                      const AnyValue::Map& data) const override {
    const auto* example =
        Factory ? Factory->RequiredExtensionProfiles().Find(TextIn(data, "ClassId")) : nullptr;
    return example ? (*example)->Make() : nullptr;
  }

  const std::shared_ptr<const CellElementFactory> Factory;
};
