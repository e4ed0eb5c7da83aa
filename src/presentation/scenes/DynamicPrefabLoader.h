#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Handle.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "framework/core/Signal.h"

class BaseLoadedContent;
class ResourceRequest;

/// Loads packs of object templates for the scenes that want them, and makes their objects. Its owner, such as
/// the popups or the sound, sets up the packs in a template and keeps them; this loader follows the scene
/// changes from `Start` until its end. A scene counts as loaded once all started loaders have finished.
class DynamicPrefabLoader {
 public:
  using StateTest = std::function<bool(const std::vector<std::string>& states)>;
  using CleanAction = std::function<void(EngineObject& object)>;

  /// One template of a pack, and the object made from it. `Path` is also its key.
  class Content : public Describable {
   public:
    std::string Path;
    std::shared_ptr<ObjectTemplate> Prefab;
    /// Where the object is made.
    Handle<EngineObject> Parent;
    /// Asked of the loader's state test.
    std::vector<std::string> RequiredState;
    bool WillInstantiatePrefabOnLoad = false;
    bool WillHoldOntoPrefabs = false;
    /// For contents that make objects of their own: those belong below `Parent` too.
    bool WillAttachLoadedContentToParent = false;
    /// Among the parent's children; -1 leaves it where it was made.
    int OverridePositionInContainer = -1;

    Handle<EngineObject> Asset;
    Handle<BaseLoadedContent> OptionalContentBehavior;
    std::shared_ptr<ResourceRequest> Request;

    void Describe(Fields& fields) override;
    /// Says whether there is a new object.
    bool CreateAsset(const StateTest& isStateActive, const CleanAction& cleanAsset);
    /// 1 and above: done.
    float CheckProgress(const StateTest& isStateActive, const CleanAction& cleanAsset);
    bool IsDone(const StateTest& isStateActive, const CleanAction& cleanAsset) {
      return CheckProgress(isStateActive, cleanAsset) >= 1;
    }
    bool HasAlreadyLoaded(bool ignoreRequest) const;
    void Unload();
  };
  using ContentList = std::vector<std::shared_ptr<Content>>;

  class Pack : public Describable {
   public:
    /// Stands before each content's path: "popups/".
    std::string PathPrefix;
    /// Names of scenes; "_global_" stands for all.
    std::vector<std::string> EnabledScenes;
    ContentList Contents;
    /// Prepares each object that is handed out, and those made without a `BaseLoadedContent`.
    CleanAction CleanAsset;

    void Describe(Fields& fields) override;
    bool IsEnabledFor(const std::string& scene) const;
    bool HasAlreadyLoaded(bool ignoreRequest) const;
    /// The content with that path, else the first whose behaviour knows the key; null when there is none.
    Content* GetContentByKey(const std::string& key);
    /// Its object, made when it isn't there yet; null when there is none.
    EngineObject* GetAssetByKey(const std::string& key);

   private:
    OrderedMap<std::string, Content*> _quickAccessor;
  };
  using PackList = std::vector<std::shared_ptr<Pack>>;
  /// Contents that name no parent make their objects below this one.
  static void SetDefaultParent(const PackList& packs, EngineObject& parent);

  /// Operations on lists of contents; packs inside packs use them too.
  struct DynamicContentLoader {
    /// Says whether anything was started or made.
    static bool LoadNext(const ContentList& contents, const std::string& pathPrefix,
                         const CleanAction& cleanAsset, const StateTest& isStateActive, bool isAsync);
    /// Says whether there was anything to unload.
    static bool Unload(const ContentList& contents);
  };

  static inline bool Debug_ShouldLogWhenStartPack = false;
  static inline bool Debug_ShouldLogWhenCompletePack = false;

  std::function<bool()> WillLoadAsync = [] { return false; };
  /// Whether a change of scene releases what the next one doesn't want.
  std::function<bool()> WillUnloadAssets = [] { return false; };
  /// The owner's packs; asked each time.
  std::function<PackList()> GetActivePacks;
  /// None: every content counts as active.
  StateTest IsStateActive;

  DynamicPrefabLoader(std::function<PackList()> get, StateTest stateActive, std::string loggingName,
                      bool shouldAddLoader);
  virtual ~DynamicPrefabLoader();
  DynamicPrefabLoader(const DynamicPrefabLoader&) = delete;

  virtual void Destroy();
  virtual void Start();
  virtual void OnActiveSceneChanged(const std::string& previous, const std::string& next);
  virtual void ReloadOnScene(const std::string& next);
  bool CheckIsFinishedLoading();
  /// All its contents, whatever their state.
  void ForceImmediateLoadOfPack(Pack& pack);
  void ForceUnloadOfAllAssets();

  bool DidStart() const { return _didStart; }
  bool IsLoaded() const { return _isLoaded; }

 private:
  void UnloadFor(const std::string& next);
  void MarkDidLoad();
  void ReportLoading(const Pack& pack) const;

  std::string _loggingName;
  bool _didStart = false;
  bool _isLoaded = false;
  Subscription _onActiveSceneChanged;
};
