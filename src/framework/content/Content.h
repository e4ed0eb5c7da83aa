#pragma once

#include <memory>
#include <string>

#include "framework/content/LiveOpsVariableProfile.h"
#include "framework/core/Signal.h"

/// Defines when changed content takes effect.
enum class ContentChange {
  /// When downloaded content or new live-ops events are applied, and at the next scene.
  AtTransition = 5,
  /// Like `AtTransition`, and also as soon as an event ends.
  AtOnce = 10
};

/// Common part of all `Content` types.
class BaseContent {
 public:
  ~BaseContent();

  /// Raised after every update of the live-ops variables that applies to this content, even if its profile is
  /// unchanged. Contents are normally updated in the order of their creation, so an owner of several contents
  /// should listen to the last one.
  Signal<> Changed;

 protected:
  using Profile = std::shared_ptr<LiveOpsVariableProfile>;
  /// Casts the profile to the required class, or returns the built-in values.
  using Conversion = Profile (*)(const Profile&);
  BaseContent(std::string key, ContentChange change, Conversion convert);
  const LiveOpsVariableProfile& Get() const;

 private:
  class Listener;
  std::unique_ptr<Listener> _listener;
};

/// A tunable profile; always refers to the one in effect. Use it as a member `Content<MapSettingsProfile>
/// _settings;` and read `_settings->MaxLevelId`. A new profile needs a `ContentVariableKey` in its class and
/// a line in `KQLiveOpsVariableParser`. Main thread only.
template <class T>
class Content : public BaseContent {
 public:
  explicit Content(ContentChange change = ContentChange::AtTransition)
      : Content(T::ContentVariableKey, change) {}
  /// For classes that are used for several keys.
  explicit Content(std::string key, ContentChange change = ContentChange::AtTransition)
      : BaseContent(std::move(key), change, [](const Profile& profile) -> Profile {
          return LiveOpsVariableProfile::LoadProfileData<T>(profile);
        }) {}

  const T& operator*() const { return static_cast<const T&>(Get()); }
  const T* operator->() const { return &**this; }
};
