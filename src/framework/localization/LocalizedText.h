#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// A text for the player in content files: a key of the text tables, or a literal text with optional
/// translations.
class LocalizedText : public Describable {
 public:
  bool IsLocalizationKey = false;
  std::string DefaultTitle;
  OrderedMap<std::string, std::string> Localizations;

  LocalizedText() = default;
  LocalizedText(std::string text, bool isKey) : IsLocalizationKey(isKey), DefaultTitle(std::move(text)) {}
  void Describe(Fields& fields) override;

  LocalizedText Copy() const;
  std::string GetText() const;
  /// Returns whether it has no text in any language.
  bool IsEmpty() const { return DefaultTitle.empty() && Localizations.empty(); }
};

/// Alternative texts, of which one is chosen at random.
class GroupedLocalizedText : public Describable {
 public:
  std::vector<LocalizedText> List;

  void Describe(Fields& fields) override;
  GroupedLocalizedText Copy() const;
  /// Returns null for an empty group.
  const LocalizedText* GetRandom() const;
};
