/*
 * Chooses the session class from the dynamic type of the level profile, hands it the board factory
 * that belongs to the level's setup, and creates it with the additions and the seed. Loading the
 * profile, building and starting are left to the caller, as UnattendedPlay::Run does. The choice
 * must agree with the type check in the session's PopulateWithLevelProfile, which rejects other
 * profiles.
 */
#include "level/rules/modes/MakeLevelSession.h"

#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/BossModeLevelSession.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "level/rules/modes/CollectionLevelSession.h"
#include "level/rules/modes/CollectionSessionProfile.h"
#include "level/rules/modes/FulfillOrdersLevelSession.h"
#include "level/rules/modes/GatherModeLevelSession.h"
#include "level/rules/modes/GatherModeSessionProfile.h"
#include "level/rules/modes/HarvestModeLevelSession.h"
#include "level/rules/modes/HarvestModeSessionProfile.h"
#include "level/rules/modes/UnpackingLevelSession.h"
#include "level/rules/modes/UnpackingSessionProfile.h"

std::shared_ptr<KQGeneralLevelSession> MakeLevelSession(const KQSessionProfile& level,
                                                        std::shared_ptr<const LevelAdditions> additions,
                                                        int32_t seed) {
  // The cast is unchecked: the parser must have a KQBoardFactory registered for this setup.
  auto factory = std::static_pointer_cast<KQBoardFactory>(
      KQLevelProfileParser::Instance().GetFactoryForSessionSetup(level.GetSetup().get()));
  std::shared_ptr<KQGeneralLevelSession> session;
  // Subclasses must be checked before their base class.
  if (dynamic_cast<const UnpackingSessionProfile*>(&level)) {
    session = std::make_shared<UnpackingLevelSession>(std::move(factory));
  } else if (dynamic_cast<const CollectionSessionProfile*>(&level)) {
    session = std::make_shared<CollectionLevelSession>(std::move(factory));
  } else if (dynamic_cast<const GatherModeSessionProfile*>(&level)) {
    session = std::make_shared<GatherModeLevelSession>(std::move(factory));
  } else if (dynamic_cast<const HarvestModeSessionProfile*>(&level)) {
    session = std::make_shared<HarvestModeLevelSession>(std::move(factory));
  } else if (dynamic_cast<const FulfillOrdersSessionProfile*>(&level)) {
    // Gather and harvest profiles derive from this one and would pass this test too, so they have
    // to be caught above.
    session = std::make_shared<FulfillOrdersLevelSession>(std::move(factory));
  } else if (dynamic_cast<const BossModeSessionProfile*>(&level)) {
    session = std::make_shared<BossModeLevelSession>(std::move(factory));
  } else {
    // A profile that matches no test ends up here, so a new mode with its own session needs a
    // branch above.
    session = std::make_shared<KQGeneralLevelSession>(std::move(factory));
  }
  // Uses the same setup that selected the factory, so board and session agree.
  session->Create(level.GetSetup(), std::move(additions), seed);
  return session;
}
