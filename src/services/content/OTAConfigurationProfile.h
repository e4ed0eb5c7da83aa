#pragma once

#include <algorithm>

#include "framework/core/OrderedMap.h"
#include "framework/profiles/ExtendableProfile.h"

/// Some of the game's files: those of a type whose names begin alike.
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

/// Which files belong to which bundle, as the people plan it who make them. The game doesn't read it.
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
  /// Empty when no bundle has it.
  std::string GetBundleOfSelection(const FileSelection& selection) const {
    for (const auto& [name, bundle] : Bundles) {
      if (std::ranges::count(bundle.Selections, selection) > 0) return name;
    }
    return "";
  }
  /// Takes it from the bundle that had it. Nothing changes when there is none of that name.
  void AddFileSelection(const std::string& bundleName, const FileSelection& selection) {
    if (!Bundles.Contains(bundleName)) return;
    for (auto& [name, bundle] : Bundles) std::erase(bundle.Selections, selection);
    Bundles[bundleName].Selections.push_back(selection);
  }
  void RemoveFileSelection(const std::string& bundleName, const FileSelection& selection) {
    if (BundleConfiguration* bundle = Bundles.Find(bundleName)) std::erase(bundle->Selections, selection);
  }
};
