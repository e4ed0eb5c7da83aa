#pragma once

#include <string>

/// Returns a new globally unique id, for example "123e4567-e89b-42d3-a456-426614174000".
std::string MakeGuid();
