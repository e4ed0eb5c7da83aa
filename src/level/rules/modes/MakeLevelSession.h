/*
 * Declares the function that turns a level profile into a created session, which the caller still
 * has to load, build and start.
 */
#pragma once

#include <cstdint>
#include <memory>

#include "level/rules/session/KQGeneralLevelSession.h"

class KQSessionProfile;
class LevelAdditions;

/// Creates the session for this kind of level.
std::shared_ptr<KQGeneralLevelSession> MakeLevelSession(const KQSessionProfile& level,
                                                        std::shared_ptr<const LevelAdditions> additions,
                                                        int32_t seed);
