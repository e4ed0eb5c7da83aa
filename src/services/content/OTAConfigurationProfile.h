#pragma once

#include <algorithm>

#include "framework/core/OrderedMap.h"
#include "framework/profiles/ExtendableProfile.h"

/// A selection of the game's files: a type and the common prefix of their names.
struct FileSelection {
  std::string FileType, IdentifierPrefix;

  bool operator==(const FileSelection&) const = default;
  void Describe(Fields& fields) {
    fields("FileType", FileType);
    fields("IdentifierPrefix", IdentifierPrefix);
  }
};

struct BundleConfiguration {
  int32_t Priority = 0, MinVersion = 0, MaxVersion = 0;
  std::vector<FileSelection> Selections;

  void Describe(Fields& fields) {
    fields("Priority", Priority);
    fields("MinVersion", MinVersion);
    fields("MaxVersion", MaxVersion);
    fields("Selections", Selections);
  }
};

/// Assigns files to bundles. Not used by the game.
class OTAConfigurationProfile : public ExtendableProfile {
 public:
  static constexpr const char* LEVEL_BUNDLE = "Level Bundle";
  static constexpr const char* TUTORIAL_BUNDLE = "Tutorial Data Bundle";
  static inline const std::vector<std::string> PersistantBundles = {LEVEL_BUNDLE};

  OrderedMap<std::string, BundleConfiguration> Bundles;

  void Describe(Fields& fields) override {
    ExtendableProfile::Describe(fields);
    fields("Bundles", Bundles);
  }
  static bool IsPersistantBundle(const std::string& name) {
    return std::ranges::count(PersistantBundles, name) > 0;
  }
  /// Returns an empty name if no bundle contains it.
  std::string GetBundleOfSelection(const FileSelection& selection) const {
    for (const auto& [name, bundle] : Bundles) {
      if (std::ranges::count(bundle.Selections, selection) > 0) return name;
    }
    return "";
  }
  /// Removes the selection from its previous bundle. Does nothing if there is no bundle with this name.
  void AddFileSelection(const std::string& bundleName, const FileSelection& selection) {
    if (!Bundles.Contains(bundleName)) return;
    for (auto& [name, bundle] : Bundles) std::erase(bundle.Selections, selection);
    Bundles[bundleName].Selections.push_back(selection);
  }
  void RemoveFileSelection(const std::string& bundleName, const FileSelection& selection) {
    if (BundleConfiguration* bundle = Bundles.Find(bundleName)) std::erase(bundle->Selections, selection);
  }
};
