/*
 * Adds an instance of each listed template below its own object when the scene creates it, passing
 * over null entries, and times the loop.
 */
#include "app/level/KQLevelContent.h"

#include "context/StepTimes.h"
#include "engine/core/EngineObject.h"
#include "engine/utilities/HelperEngine.h"

void KQLevelContent::Describe(Fields& fields) {
  fields("PrefabsToLoad", PrefabsToLoad);
}

void KQLevelContent::OnCreate() {
  StepTimes::Report("KQLevelContent | Loading Content");
  for (const auto& prefab : PrefabsToLoad) {
    if (prefab) HelperEngine::MakeFromPrefab(*prefab, &Object(), true);
  }
  StepTimes::Report("KQLevelContent | Content Loaded");
}
