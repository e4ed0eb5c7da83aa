/*
 * Sets up a loader for persistent template packs and starts it once the application context is
 * initialized. The first frame creates the loader and the listener for scene changes; OnFrame()
 * then polls the context until the start has been triggered.
 */
#include "app/scenes/KQPersistantBehaviour.h"

#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "presentation/skeletons/SpineAnimationContent.h"
#include "presentation/skeletons/SpineAnimationController.h"

namespace {
const Logger logger("KQPersistantBehaviour");
}

void KQPersistantBehaviour::Describe(Fields& fields) {
  fields("AvailableContent", AvailableContent);
}

void KQPersistantBehaviour::OnFirstFrame() {
  // A surplus instance stops here, so it has no loader and OnFrame() does nothing for it either.
  if (Instance() != this) return;
  DynamicPrefabLoader::SetDefaultParent(AvailableContent, Object());
  _loader =
      std::make_unique<DynamicPrefabLoader>([this] { return AvailableContent; }, nullptr, "Persistant", true);
  _loader->WillLoadAsync = DeviceInfo::AllowAsyncLoading;
  _onSceneChanged =
      GetEngine().GetScenes().ActiveChanged.Listen([](const std::string& previous, const std::string& next) {
        // Activating a scene of the same name keeps the caches.
        if (previous == next) return;
        SpineAnimationController::CleanPersistantData();
        if (auto* characters = SpineAnimationCharacterContent::Instance()) characters->Clear();
      });
}

void KQPersistantBehaviour::OnFrame() {
  const ApplicationContext* context = ApplicationContext::Instance();
  if (_didInitializeContext || !_loader || !context || !context->IsInitialized()) return;
  // Set before the routine starts, since OnFrame() may run again during the routine's wait and
  // would start another one.
  _didInitializeContext = true;
  StartRoutine(StartLoader());
}

Routine KQPersistantBehaviour::StartLoader() {
  co_await Seconds(0.01);
  logger.Debug("Persistant - Run - {}", ApplicationLifecycle::GetElapsed());
  _loader->Start();
}
