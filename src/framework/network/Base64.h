#pragma once

#include <string>

#include "framework/storage/IDataStore.h"

std::string ToBase64(const Bytes& bytes);
/// Throws for invalid text.
Bytes FromBase64(const std::string& text);
