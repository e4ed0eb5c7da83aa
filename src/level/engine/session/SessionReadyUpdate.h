#pragma once

#include "level/engine/profiles/LevelProfile.h"
#include "level/engine/session/UpdatePackage.h"

class NodeProfile;

/// The session and its board are built; comes before every other package of a play.
class SessionReadyUpdate : public UpdatePackage {
 public:
  KIND(SessionReadyUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  /// The place on the map, for those who know the map; the level engine hands it through unread and
  /// unwritten.
  std::shared_ptr<const NodeProfile> Node;
  std::shared_ptr<const LevelProfile> Level;
  std::shared_ptr<const SessionSetup> Setup;
};
