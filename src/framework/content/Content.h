#pragma once

#include <memory>
#include <string>

#include "framework/content/LiveOpsVariableProfile.h"
#include "framework/core/Signal.h"

/// When a change of tunable content may reach its user.
enum class ContentChange {
  /// Between scenes.
  AtTransition = 5,
  /// Also in the middle of one, when a live-ops event ends.
  AtOnce = 10
};

/// What all kinds of `Content` share.
class BaseContent {
 public:
  ~BaseContent();

  /// Another profile came into effect. Contents change in the order of their making, so who has several
  /// listens to the last one.
  Signal<> Changed;

 protected:
  using Profile = std::shared_ptr<LiveOpsVariableProfile>;
  /// Gives the profile as the wanted class, or the built-in values.
  using Conversion = Profile (*)(const Profile&);
  BaseContent(std::string key, ContentChange change, Conversion convert);
  const LiveOpsVariableProfile& Get() const;

 private:
  class Listener;
  std::unique_ptr<Listener> _listener;
};

/// A tunable profile, always the one in effect: a member `Content<MapSettingsProfile> _settings;`, read as
/// `_settings->MaxLevelId`. A new one needs a `ContentVariableKey` in its class and a line in
/// `KQLiveOpsVariableParser`. Main thread only.
template <class T>
class Content : public BaseContent {
 public:
  explicit Content(ContentChange change = ContentChange::AtTransition)
      : Content(T::ContentVariableKey, change) {}
  /// For a class that stands behind several keys.
  explicit Content(std::string key, ContentChange change = ContentChange::AtTransition)
      : BaseContent(std::move(key), change, [](const Profile& profile) -> Profile {
          return LiveOpsVariableProfile::LoadProfileData<T>(profile);
        }) {}

  const T& operator*() const { return static_cast<const T&>(Get()); }
  const T* operator->() const { return &**this; }
};
