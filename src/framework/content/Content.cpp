#include "framework/content/Content.h"

#include "framework/content/LiveOpsVariableService.h"

class BaseContent::Listener : public ILiveOpsVariableListener {
 public:
  Listener(BaseContent& owner, std::string key, ContentChange change, Conversion convert)
      : _owner(owner), _key(std::move(key)), _change(change), _convert(convert), _profile(convert(nullptr)) {
    LiveOpsVariableService::AddListener(this);
  }
  ~Listener() override { LiveOpsVariableService::RemoveListener(this); }

  const LiveOpsVariableProfile& Get() {
    if (!_isLoaded) LoadFirst();
    return *_profile;
  }
  bool IsValidTriggerPoint(int triggerPoint) const override {
    return triggerPoint <= static_cast<int>(_change);
  }
  void OnVariablesChanged(const LiveOpsVariableMap& data) override {
    _isLoaded = true;
    // Null if the default is unreadable: the built-in values then apply. A profile of the wrong class is
    // ignored.
    const Profile* next = data.Find(_key);
    if (next && (!*next || _convert(*next) == *next)) _profile = _convert(*next);
    _owner.Changed();
  }

 private:
  /// Loads the cached or default profile on first use, because the owner may have been created before the
  /// service and its defaults.
  void LoadFirst() {
    const auto* defaults = LiveOpsVariableService::AddListener(this);
    if (!defaults || !defaults->IsLoaded()) return;
    _isLoaded = true;
    _profile = _convert(defaults->GetFallbackProfile(_key));
  }

  BaseContent& _owner;
  std::string _key;
  ContentChange _change;
  Conversion _convert;
  Profile _profile;
  bool _isLoaded = false;
};

BaseContent::BaseContent(std::string key, ContentChange change, Conversion convert)
    : _listener(std::make_unique<Listener>(*this, std::move(key), change, convert)) {}

BaseContent::~BaseContent() = default;

const LiveOpsVariableProfile& BaseContent::Get() const {
  return _listener->Get();
}
