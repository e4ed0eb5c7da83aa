#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "TestFolder.h"
#include "engine/core/Engine.h"

/// Options for an engine without a display that loads the shipped data.
inline EngineOptions WithShippedData(float frameTime, std::string persistentFolder = MakeTestFolder()) {
  EngineOptions options;
  options.DataFolder = GAME_SOURCE_FOLDER "/data";
  options.PersistentFolder = std::move(persistentFolder);
  options.FixedFrameTime = frameTime;
  options.IsHeadless = true;
  // Tests share the cache of rasterised drawings, since rasterising them takes several seconds.
  if (const char* cache = std::getenv("XDG_CACHE_HOME")) options.CacheFolder = cache;
  return options;
}
