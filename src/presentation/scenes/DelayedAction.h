#pragma once

#include <functional>

#include "engine/core/Routine.h"

/// A routine that runs the action after some seconds of game time, if there is one.
Routine RunAfter(double seconds, std::function<void()> action);
