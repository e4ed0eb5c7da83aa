#pragma once

#include "level/engine/profiles/LevelProfile.h"
#include "level/engine/session/UpdatePackage.h"

class NodeProfile;

/// The session and its board have been created.
class SessionReadyUpdate : public UpdatePackage {
 public:
  KIND(SessionReadyUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  /// The level's map node. Only passed through by the level engine, and not serialized.
  std::shared_ptr<const NodeProfile> Node;
  std::shared_ptr<const LevelProfile> Level;
  std::shared_ptr<const SessionSetup> Setup;
};
