#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/content/ContentFiles.h"
#include "liveops/events/ContentReferences.h"

class KQMiniLevelProfile;
class KQRequiredLevelDataProfile;
class KQSessionProfile;
class KQWorldProfile;
class ReferenceReporter;

/// Finds levels that can't be won, and references in levels to unknown customers, bosses and tutorials.
class LevelCheck {
 public:
  using Findings = std::vector<ContentReferences::Finding>;

  /// Customers, bosses and themes of all levels.
  static constexpr const char* Presets = "Presets/RequiredGlobalPresets.json";

  /// files: the presets and tutorials that the levels will use.
  explicit LevelCheck(const ContentFiles::Source& files);

  /// Finds shipped elements without a preset. They would be invisible, since some find their pictures by it.
  Findings ComparePresets(const ContentFiles::Source& shipped) const;
  Findings CheckReferences(const KQSessionProfile& level) const;
  Findings CheckReferences(const KQMiniLevelProfile& entry) const;
  Findings CheckReferences(const KQWorldProfile& world) const;
  /// Lets the computer play the level, at most 20 times.
  Findings Play(const std::shared_ptr<const KQSessionProfile>& level) const;

 private:
  /// Levels refer to a tutorial by its topic.
  void CheckTutorial(const std::string& topic, const char* triggerPoint, ReferenceReporter report) const;
  void CheckCustomer(const std::string& name, ReferenceReporter report) const;
  void CheckBoss(const std::string& name, ReferenceReporter report) const;

  /// Null if the file can't be read. Levels aren't checked then.
  std::shared_ptr<const KQRequiredLevelDataProfile> _presets;
  /// Topics of the tutorials, by the point of the game at which they start.
  OrderedMap<std::string, std::vector<std::string>> _tutorials;
};
