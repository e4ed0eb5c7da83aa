/*
 * Loads templates pack by pack whenever the active scene changes, and turns them into objects on
 * load or on request. `Start` must come first, since `ReloadOnScene` does nothing before it. A
 * synchronous load is complete when `ReloadOnScene` returns. An asynchronous one leaves a request
 * in each content, and repeated calls of `CheckIsFinishedLoading` turn finished requests into
 * templates and objects.
 */
#include "presentation/scenes/DynamicPrefabLoader.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/Resources.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "presentation/scenes/BaseLoadedContent.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

namespace {
const Logger logger("DynamicPrefabLoader");
}

void DynamicPrefabLoader::Content::Describe(Fields& fields) {
  fields("Path", Path);
  fields("Prefab", Prefab);
  fields("Parent", Parent);
  fields("RequiredState", RequiredState);
  fields("WillInstantiatePrefabOnLoad", WillInstantiatePrefabOnLoad);
  fields("WillHoldOntoPrefabs", WillHoldOntoPrefabs);
  fields("WillAttachLoadedContentToParent", WillAttachLoadedContentToParent);
  fields("OverridePositionInContainer", OverridePositionInContainer);
}

bool DynamicPrefabLoader::Content::CreateAsset(const StateTest& isStateActive,
                                               const CleanAction& cleanAsset) {
  // An existing object is kept, so repeated calls never create a second one. A template that
  // failed to load is also ignored here.
  if (Asset || !Prefab) return false;
  Asset = &HelperEngine::MakeFromPrefab(*Prefab, Parent.Get(), true);
  OptionalContentBehavior = Asset->GetComponent<BaseLoadedContent>();
  if (OptionalContentBehavior) {
    OptionalContentBehavior->OnLoad(*this, isStateActive, cleanAsset);
  } else {
    SafeInvoke(cleanAsset, *Asset);
  }
  return true;
}

// Does more than report: the call that finds the request done also stores the template and may
// create the object. Without these calls an asynchronous load never completes.
float DynamicPrefabLoader::Content::CheckProgress(const StateTest& isStateActive,
                                                  const CleanAction& cleanAsset) {
  if (HasAlreadyLoaded(false)) return 1;
  if (!Request) return 2;
  // Kept below 1, because `IsDone` takes 1 as complete. A request that reports 1.0 before it is
  // done gives 0.99.
  if (!Request->IsDone()) return std::min(Request->Progress(), 0.99f);
  // The request is cleared even if it has no result. A failed load therefore counts as finished in
  // `HasAlreadyLoaded(false)` and doesn't hold up the scene.
  Prefab = std::exchange(Request, nullptr)->Result<ObjectTemplate>();
  if (WillInstantiatePrefabOnLoad) CreateAsset(isStateActive, cleanAsset);
  return 1;
}

// Once an object with a `BaseLoadedContent` exists, that component decides. Otherwise a template
// is enough. If `ignoreRequest` is false, a content with neither template nor request also counts,
// such as one skipped because of its state.
bool DynamicPrefabLoader::Content::HasAlreadyLoaded(bool ignoreRequest) const {
  if (Asset && OptionalContentBehavior) return OptionalContentBehavior->DidAlreadyLoad();
  return Prefab || (!ignoreRequest && !Request);
}

// The component unloads first, while its object still exists. A held template lets the next
// `LoadNext` create the object without loading again.
void DynamicPrefabLoader::Content::Unload() {
  if (OptionalContentBehavior) OptionalContentBehavior->Unload();
  OptionalContentBehavior = nullptr;
  if (Asset) Asset->DestroyNow();
  Asset = nullptr;
  if (!WillHoldOntoPrefabs) Prefab = nullptr;
}

void DynamicPrefabLoader::Pack::Describe(Fields& fields) {
  fields("PathPrefix", PathPrefix);
  fields("EnabledScenes", EnabledScenes);
  fields("Contents", Contents);
}

// A pack without any scenes is never enabled.
bool DynamicPrefabLoader::Pack::IsEnabledFor(const std::string& scene) const {
  return std::any_of(EnabledScenes.begin(), EnabledScenes.end(), [&](const std::string& one) {
    return one == scene || one == KQConstants::GlobalSceneKey;
  });
}

// True for a pack without contents.
bool DynamicPrefabLoader::Pack::HasAlreadyLoaded(bool ignoreRequest) const {
  return std::all_of(Contents.begin(), Contents.end(),
                     [&](const auto& content) { return content->HasAlreadyLoaded(ignoreRequest); });
}

DynamicPrefabLoader::Content* DynamicPrefabLoader::Pack::GetContentByKey(const std::string& key) {
  // The index is built on the first lookup, so paths changed or contents added afterwards aren't
  // found through it.
  if (_quickAccessor.empty()) {
    for (const auto& content : Contents) {
      if (!_quickAccessor.Add(content->Path, content.get())) {
        logger.Error("the pack '{}' holds '{}' twice", PathPrefix, content->Path);
      }
    }
  }
  if (Content* found = _quickAccessor.Get(key)) return found;
  // Only contents whose object was created with a `BaseLoadedContent` can match here, so a key
  // inside a nested pack isn't found before that.
  for (const auto& content : Contents) {
    if (content->OptionalContentBehavior && content->OptionalContentBehavior->ContainsKey(key)) {
      return content.get();
    }
  }
  return nullptr;
}

EngineObject* DynamicPrefabLoader::Pack::GetAssetByKey(const std::string& key) {
  Content* content = GetContentByKey(key);
  if (!content) return nullptr;
  // The component gets the first chance to serve the key. If it returns null, the content's own
  // object is used.
  if (content->OptionalContentBehavior) {
    if (EngineObject* served = content->OptionalContentBehavior->GetAssetByKey(key, CleanAsset))
      return served;
  }
  if (!content->Asset && content->Prefab) {
    content->Asset = &HelperEngine::MakeFromPrefab(*content->Prefab, content->Parent.Get(), true);
  }
  EngineObject* asset = content->Asset.Get();
  if (asset) SafeInvoke(CleanAsset, *asset);
  return asset;
}

void DynamicPrefabLoader::SetDefaultParent(const PackList& packs, EngineObject& parent) {
  for (const auto& pack : packs) {
    for (const auto& content : pack->Contents) {
      if (!content->Parent) content->Parent = &parent;
    }
  }
}

bool DynamicPrefabLoader::DynamicContentLoader::LoadNext(const ContentList& contents,
                                                         const std::string& pathPrefix,
                                                         const CleanAction& cleanAsset,
                                                         const StateTest& isStateActive, bool isAsync) {
  Resources& resources = Engine::Current().GetResources();
  bool didStart = false;
  for (const auto& content : contents) {
    // Skipped contents get no request, so they don't delay `CheckIsFinishedLoading`. An empty test
    // skips nothing.
    if (isStateActive && !isStateActive(content->RequiredState)) continue;
    if (!content->Prefab) {
      const std::string path = pathPrefix + content->Path;
      didStart = true;
      // The object can't be created yet; `CheckProgress` does that when the request is done.
      if (isAsync) {
        content->Request = resources.LoadAsync<ObjectTemplate>(path);
        continue;
      }
      content->Prefab = resources.Load<ObjectTemplate>(path);
      // Drops a request left from an asynchronous load, since the template has just been loaded
      // directly.
      content->Request = nullptr;
    }
    // Also reached when the template was already there, for example held from an earlier scene.
    // The result is then true only if an object was created.
    if (content->WillInstantiatePrefabOnLoad && content->CreateAsset(isStateActive, cleanAsset)) {
      didStart = true;
    }
  }
  return didStart;
}

bool DynamicPrefabLoader::DynamicContentLoader::Unload(const ContentList& contents) {
  bool didUnload = false;
  for (const auto& content : contents) {
    // A content with a template but no object is passed over and keeps its template.
    if (!content->Asset) continue;
    content->Unload();
    didUnload = true;
  }
  return didUnload;
}

DynamicPrefabLoader::DynamicPrefabLoader(std::function<PackList()> get, StateTest stateActive,
                                         std::string loggingName, bool shouldAddLoader)
    : GetActivePacks(std::move(get)),
      IsStateActive(std::move(stateActive)),
      _loggingName(std::move(loggingName)) {
  if (shouldAddLoader) BaseSceneContentLoader::AddLoader(*this);
  // The listener captures `this`, so the subscription must not outlive the loader. `Destroy`
  // resets it.
  _onActiveSceneChanged = Engine::Current().GetScenes().ActiveChanged.Listen(
      [this](const std::string& previous, const std::string& next) { OnActiveSceneChanged(previous, next); });
}

DynamicPrefabLoader::~DynamicPrefabLoader() {
  // Named with its class because a destructor doesn't reach overrides in derived classes.
  DynamicPrefabLoader::Destroy();
}

void DynamicPrefabLoader::Destroy() {
  BaseSceneContentLoader::RemoveLoader(*this);
  _onActiveSceneChanged.Reset();
  // Also serves as the mark of a destroyed loader: reloading, progress checks and
  // `ForceUnloadOfAllAssets` return early without it.
  GetActivePacks = nullptr;
}

void DynamicPrefabLoader::Start() {
  // Must be set before `ReloadOnScene`, which returns early otherwise.
  _didStart = true;
  BaseSceneContentLoader::AddLoader(*this);
  ReloadOnScene(Engine::Current().GetScenes().Active().Name);
}

void DynamicPrefabLoader::OnActiveSceneChanged(const std::string&, const std::string& next) {
  ReloadOnScene(next);
}

void DynamicPrefabLoader::ReloadOnScene(const std::string& next) {
  if (!_didStart || !GetActivePacks) return;
  // Makes `CheckIsFinishedLoading` look at the packs again instead of returning the result for the
  // previous scene.
  _isLoaded = false;
  if (Debug_ShouldLogWhenStartPack) {
    logger.Trace("Ctrl - Reload - {} - {}", _loggingName, ApplicationLifecycle::GetElapsed());
  }
  // Unloading comes first, so that objects of the old scene don't remain in memory while the new
  // ones load.
  if (WillUnloadAssets()) UnloadFor(next);
  for (const auto& pack : GetActivePacks()) {
    if (pack->IsEnabledFor(next) &&
        DynamicContentLoader::LoadNext(pack->Contents, pack->PathPrefix, pack->CleanAsset, IsStateActive,
                                       WillLoadAsync())) {
      ReportLoading(*pack);
    }
  }
  // Synchronous loads are complete at this point. For asynchronous ones `CheckIsFinishedLoading`
  // does this later.
  if (!WillLoadAsync()) MarkDidLoad();
  BaseSceneContentLoader::AddLoader(*this);
}

// Checks each content, not just its pack: in a pack enabled for the next scene, a content whose
// state isn't active is still unloaded.
void DynamicPrefabLoader::UnloadFor(const std::string& next) {
  bool didUnload = false;
  for (const auto& pack : GetActivePacks()) {
    for (const auto& content : pack->Contents) {
      const bool isWanted =
          pack->IsEnabledFor(next) && (!IsStateActive || IsStateActive(content->RequiredState));
      if (isWanted || !content->Asset) continue;
      content->Unload();
      didUnload = true;
    }
  }
  // Runs once after all contents have let go of their templates, and not at all if nothing was
  // unloaded.
  if (didUnload) Engine::Current().GetResources().FreeUnused();
}

bool DynamicPrefabLoader::CheckIsFinishedLoading() {
  if (!_didStart || !GetActivePacks) return false;
  if (_isLoaded) return true;
  bool isLoading = false;
  for (const auto& pack : GetActivePacks()) {
    if (pack->HasAlreadyLoaded(false)) continue;
    bool isPackLoading = false;
    for (const auto& content : pack->Contents) {
      // The loop must not stop at the first unfinished content, because `IsDone` also completes
      // the requests of the others.
      if (!content->IsDone(IsStateActive, pack->CleanAsset)) isPackLoading = true;
    }
    if (isPackLoading) {
      isLoading = true;
    } else if (Debug_ShouldLogWhenCompletePack) {
      logger.Trace("Ctrl - Done - {}({}) - {}", pack->PathPrefix, _loggingName,
                   ApplicationLifecycle::GetElapsed());
    }
  }
  // One unfinished pack is enough to keep the loader unfinished, so positions are set only after
  // the last one.
  if (isLoading) return false;
  MarkDidLoad();
  return true;
}

void DynamicPrefabLoader::ForceImmediateLoadOfPack(Pack& pack) {
  // Passes true so that a pending request doesn't count as loaded. The contents are then loaded
  // synchronously, which replaces such requests.
  if (pack.HasAlreadyLoaded(true)) return;
  if (DynamicContentLoader::LoadNext(pack.Contents, pack.PathPrefix, pack.CleanAsset, nullptr, false)) {
    ReportLoading(pack);
  }
}

void DynamicPrefabLoader::ForceUnloadOfAllAssets() {
  if (!GetActivePacks) return;
  for (const auto& pack : GetActivePacks()) DynamicContentLoader::Unload(pack->Contents);
  Engine::Current().GetResources().FreeUnused();
}

// Callers must have checked `GetActivePacks`. Positions are applied here, once all objects exist,
// because creating further siblings could shift them.
void DynamicPrefabLoader::MarkDidLoad() {
  for (const auto& pack : GetActivePacks()) {
    for (const auto& content : pack->Contents) {
      const int position = content->OverridePositionInContainer;
      if (!content->Asset || position < 0 || !content->Parent) continue;
      // Limited to the last index: position 5 under a parent with 3 children becomes 2.
      content->Asset->SetSiblingIndex(
          std::min(position, static_cast<int>(content->Parent->Children().size()) - 1));
    }
  }
  if (Debug_ShouldLogWhenCompletePack) {
    logger.Trace("Ctrl - Done - {} - {}", _loggingName, ApplicationLifecycle::GetElapsed());
  }
  _isLoaded = true;
}

void DynamicPrefabLoader::ReportLoading(const Pack& pack) const {
  if (!Debug_ShouldLogWhenStartPack) return;
  logger.Trace("Ctrl - Loading - {}({}) - {}", pack.PathPrefix, _loggingName,
               ApplicationLifecycle::GetElapsed());
}
