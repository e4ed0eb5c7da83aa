#pragma once

#include "level/rules/modes/FulfillOrdersLevelSession.h"

/// The first customer wants every target of the level, also those that are still to come; the others come as
/// usual.
class GatherModeLevelSession : public FulfillOrdersLevelSession {
 public:
  using FulfillOrdersLevelSession::FulfillOrdersLevelSession;
  static constexpr const char* GatherCharacterName = "Gather Customer";

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void SetupStage() override;
};
