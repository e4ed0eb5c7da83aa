#pragma once

#include <string>

#include "framework/core/Fields.h"

/// Fills an object from the JSON text of a data file. Faults are logged with file and place; false when the
/// text can't be read at all.
bool ReadSettings(const std::string& file, const std::string& text, Describable& into);
