#include "app/level/KQLevelContent.h"

#include "context/DeviceInfo.h"
#include "engine/core/EngineObject.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"

namespace {
const Logger logger("KQLevelContent");
}

void KQLevelContent::Describe(Fields& fields) {
  fields("PrefabsToLoad", PrefabsToLoad);
}

void KQLevelContent::OnCreate() {
  ReportTime("Loading Content");
  for (const auto& prefab : PrefabsToLoad) {
    if (prefab) HelperEngine::MakeFromPrefab(*prefab, &Object(), true);
  }
  ReportTime("Content Loaded");
}

void KQLevelContent::ReportTime(const std::string& step) {
  if (!DeviceInfo::ShowDebug()) return;
  logger.Trace("Timer | KQLevelContent | {} ({})", step, ApplicationLifecycle::GetElapsed());
}
