#pragma once

#include "app/content/ContentFiles.h"
#include "liveops/events/ContentReferences.h"

class LiveOpsEventProfile;

/// Finds references to unknown places on the map, mystery boxes, missions, deliveries, tutorials, customers
/// and characters. The game ignores them, so players would miss a reward, or get a feature too early or
/// never.
class SettingsCheck {
 public:
  /// Valid ids.
  struct Ids {
    std::vector<std::string> Boxes, Missions, Deliveries, Customers;
    /// Their ConceptKeys, by id.
    OrderedMap<std::string, std::string> Tutorials;
    /// Adds the ids that the content defines.
    void AddFrom(const Describable& content);
  };

  /// files: the settings that the content will use. The map is the one of the running game.
  explicit SettingsCheck(const ContentFiles::Source& files);

  std::vector<ContentReferences::Finding> Check(const Describable& content) const;

 private:
  /// The default content of an event replaces that of the game. event: may be null.
  Ids ListIds(const LiveOpsEventProfile* event) const;

  /// By content key.
  OrderedMap<std::string, std::shared_ptr<const Describable>> _settings;
  std::vector<std::string> _customers;
};
