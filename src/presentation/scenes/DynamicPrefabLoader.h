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

/// Loads packs of templates for the scenes that need them, and creates their objects. The owner, such as the
/// popup or audio system, defines the packs in a template and keeps them. Follows all scene changes from
/// `Start` until its destruction. A scene is loaded when all started loaders have finished.
class DynamicPrefabLoader {
 public:
  using StateTest = std::function<bool(const std::vector<std::string>& states)>;
  using CleanAction = std::function<void(EngineObject& object)>;

  /// A template of a pack and the object created from it. `Path` is also its key.
  class Content : public Describable {
   public:
    std::string Path;
    std::shared_ptr<ObjectTemplate> Prefab;
    /// Parent of the object.
    Handle<EngineObject> Parent;
    /// States in which the content is needed, checked with `IsStateActive`.
    std::vector<std::string> RequiredState;
    bool WillInstantiatePrefabOnLoad = false;
    bool WillHoldOntoPrefabs = false;
    /// Objects created by this content's component become children of `Parent`, not of the content's object.
    bool WillAttachLoadedContentToParent = false;
    /// Index among the parent's children; -1 keeps the default position.
    int OverridePositionInContainer = -1;

    Handle<EngineObject> Asset;
    Handle<BaseLoadedContent> OptionalContentBehavior;
    std::shared_ptr<ResourceRequest> Request;

    void Describe(Fields& fields) override;
    /// Returns whether an object was created.
    bool CreateAsset(const StateTest& isStateActive, const CleanAction& cleanAsset);
    /// Returns the loading progress: 1 or more when complete.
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
    /// Prepended to each content's path, for example "popups/".
    std::string PathPrefix;
    /// Names of scenes; "_global_" means all.
    std::vector<std::string> EnabledScenes;
    ContentList Contents;
    /// Prepares an object for use. Called whenever the object is requested, and on creation if it has no
    /// `BaseLoadedContent`.
    CleanAction CleanAsset;

    void Describe(Fields& fields) override;
    bool IsEnabledFor(const std::string& scene) const;
    bool HasAlreadyLoaded(bool ignoreRequest) const;
    /// Returns the content with this path, or else the first one whose component provides the key, or null.
    Content* GetContentByKey(const std::string& key);
    /// Returns the object for this key and creates it if necessary. Null if the pack has no such content or
    /// hasn't loaded it.
    EngineObject* GetAssetByKey(const std::string& key);

   private:
    OrderedMap<std::string, Content*> _quickAccessor;
  };
  using PackList = std::vector<std::shared_ptr<Pack>>;
  /// Sets the parent for contents that don't define one.
  static void SetDefaultParent(const PackList& packs, EngineObject& parent);

  /// Functions for lists of contents. Also used by nested packs.
  struct DynamicContentLoader {
    /// Returns whether anything was started or created.
    static bool LoadNext(const ContentList& contents, const std::string& pathPrefix,
                         const CleanAction& cleanAsset, const StateTest& isStateActive, bool isAsync);
    /// Returns whether anything was unloaded.
    static bool Unload(const ContentList& contents);
  };

  static inline bool Debug_ShouldLogWhenStartPack = false;
  static inline bool Debug_ShouldLogWhenCompletePack = false;

  std::function<bool()> WillLoadAsync = [] { return false; };
  /// Whether a change of scene unloads contents that the next scene doesn't need.
  std::function<bool()> WillUnloadAssets = [] { return false; };
  /// Returns the owner's packs. Called each time they are needed.
  std::function<PackList()> GetActivePacks;
  /// If empty, all contents are active.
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
  /// Loads all contents immediately, regardless of their `RequiredState`.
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
