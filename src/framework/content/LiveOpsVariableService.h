#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/content/LiveOpsEventIdentifier.h"
#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/threading/AsyncSeries.h"

/// Says from afar which version of the content a key has: a live-ops event's
/// identifier, or empty for the default.
class ILiveOpsVariableProvider {
 public:
  virtual ~ILiveOpsVariableProvider() = default;
  /// No update happens while any provider is not ready.
  virtual bool IsReady() const = 0;
  /// The highest priority wins a key.
  virtual int GetPriority() const = 0;
  virtual OrderedMap<std::string, std::string> GetVariableKeys() = 0;
};

/// Uses content. Receives all of it whenever it may have changed.
class ILiveOpsVariableListener {
 public:
  virtual ~ILiveOpsVariableListener() = default;
  virtual bool IsValidTriggerPoint(int triggerPoint) const = 0;
  /// A key whose profile is null has no data; see
  /// `LiveOpsVariableProfile::LoadProfileData`.
  virtual void OnVariablesChanged(const LiveOpsVariableMap& data) = 0;
};

/// Knows the content that live-ops events carry.
class ILiveOpsVariableDatabase {
 public:
  virtual ~ILiveOpsVariableDatabase() = default;
  /// Nothing when the event is unknown or has no content for the key; null when
  /// its content is to use the default.
  virtual std::optional<std::shared_ptr<LiveOpsVariableProfile>> GetVariableProfileForKey(
      const LiveOpsEventIdentifier& id) = 0;
};

/// Serves tunable content by key: from a live-ops event where a provider names
/// one, else as cached from the last change, else from the game's default
/// files. Owned by the application context. Main thread only.
class LiveOpsVariableService : public IAsyncInitializable {
 public:
  static constexpr int TriggerPointAlways = 0;
  static constexpr int TriggerPointTransition = 5;
  static constexpr int TriggerPointImmediate = 10;

  /// The store must outlive the service.
  LiveOpsVariableService(IDataStore& dataStore, std::shared_ptr<LiveOpsVariableDefaultsManager> defaults);
  ~LiveOpsVariableService() override;

  /// Set by the live-ops manager. While there is none, nobody is told of
  /// changes.
  ILiveOpsVariableDatabase* VariableDatabase = nullptr;
  /// On a failed look-up, keep the whole old state instead of falling back to
  /// the default of that key.
  bool WillRevertToCacheUponAnyError = false;

  void AsyncInitialize(std::function<void()> callback) override;

  // Through the instance; nothing happens without one. Whoever adds itself
  // removes itself before it ends.
  /// Returns where to take the first profiles from (`GetFallbackProfile`); null
  /// without an instance.
  static LiveOpsVariableDefaultsManager* AddListener(ILiveOpsVariableListener* listener);
  static void RemoveListener(ILiveOpsVariableListener* listener);
  static void AddProvider(ILiveOpsVariableProvider* provider);
  static void RemoveProvider(ILiveOpsVariableProvider* provider);

  void TriggerUpdate(int triggerPoint) { UpdateVariables(triggerPoint); }
  void ApplyDownloadedContent(bool didChange);
  LiveOpsVariableDefaultsManager& Defaults() const { return *_defaults; }
  /// The merged values of all providers.
  OrderedMap<std::string, std::string> GetVariables() const;
  /// Those of the last change that was applied.
  const std::optional<OrderedMap<std::string, std::string>>& GetLastSeenVariables() const {
    return _lastSeenVariables;
  }

 protected:
  /// Applies the providers' values and tells the listeners of this trigger
  /// point.
  virtual void OnVarChanged(int triggerPoint, bool shouldReload);

 private:
  void UpdateVariables(int triggerPoint);
  /// Applies the providers' values to the cache and says whether anything
  /// changed; nothing on an error that keeps the old state.
  std::optional<bool> Apply(const OrderedMap<std::string, std::string>& variables, bool shouldReload,
                            LiveOpsVariableMap& cache);
  void RecordError(const std::string& code, const std::string& data);

  IDataStore& _dataStore;
  std::shared_ptr<LiveOpsVariableDefaultsManager> _defaults;
  std::vector<ILiveOpsVariableListener*> _listeners;
  std::vector<ILiveOpsVariableProvider*> _providers;
  bool _haveDownloadsChangedSinceLastUpdate = false;
  std::optional<OrderedMap<std::string, std::string>> _lastSeenVariables;
};
