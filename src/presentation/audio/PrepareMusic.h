#pragma once

#include <string>

/// Decodes the music of an audio id in advance, so that it starts without delay a few seconds later.
void PrepareMusic(const std::string& audioID);
