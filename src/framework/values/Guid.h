#pragma once

#include <string>

/// A new id that no other device makes, as "123e4567-e89b-42d3-a456-426614174000".
std::string MakeGuid();
