#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// A text for the player that content carries: a key of the text tables, or the text itself with other
/// languages beside it.
class LocalizedText : public Describable {
 public:
  bool IsLocalizationKey = false;
  std::string DefaultTitle;
  OrderedMap<std::string, std::string> Localizations;

  LocalizedText() = default;
  LocalizedText(std::string text, bool isKey) : IsLocalizationKey(isKey), DefaultTitle(std::move(text)) {}
  void Describe(Fields& fields) override;

  LocalizedText Copy() const { return *this; }
  std::string GetText() const;
};

/// Texts of which the player sees one, by chance.
class GroupedLocalizedText : public Describable {
 public:
  std::vector<LocalizedText> List;

  void Describe(Fields& fields) override { fields("List", List); }
  GroupedLocalizedText Copy() const { return *this; }
  /// Null for an empty group.
  const LocalizedText* GetRandom() const;
};
