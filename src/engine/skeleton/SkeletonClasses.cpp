/*
 * Registers the skeleton components and the loader for rigs with the engine.
 */
#include "engine/skeleton/SkeletonClasses.h"

#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/resources/Resources.h"
#include "engine/skeleton/SkeletonRenderer.h"

void InstallSkeletons(Engine& engine) {
  engine.GetClasses().Add<SkeletonRenderer>();
  engine.GetClasses().Add<SkeletonPartRenderer>();
  engine.GetClasses().Add<SkeletonParts>();
  engine.GetClasses().Add<BoneFollower>();
  Resources& resources = engine.GetResources();
  // The loader gives null if there is no text or `Parse` rejects it. It keeps a reference to
  // `resources`, which has to outlive it.
  resources.AddKind<SkeletonData>("rig", [&resources](const std::string& name) -> std::shared_ptr<Resource> {
    const auto text = resources.LoadText("rigs/" + name);
    return text ? SkeletonData::Parse(*text, "rigs/" + name + ".json") : nullptr;
  });
}
