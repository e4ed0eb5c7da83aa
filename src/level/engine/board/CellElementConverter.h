#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/CellElementFactory.h"
#include "level/engine/profiles/SessionSetup.h"

/// Converters that select the profile classes of a level's elements. Games subclass the first two to add
/// their own profile classes.

class CellElementConverter : public ProfileConverter<CellElementProfile> {
 public:
  /// setup: the level's kind of session, or null if unknown.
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

/// Creates the profile of an extension by its class id. Returns null for unknown ids.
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
  std::vector<std::string> ListClassIds() const override {
    return Factory ? Factory->RequiredExtensionProfiles().Keys() : std::vector<std::string>();
  }

  const std::shared_ptr<const CellElementFactory> Factory;
};
