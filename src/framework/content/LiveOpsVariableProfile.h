#pragma once

#include <memory>

#include "framework/profiles/ExtendableProfile.h"

/// Base of all content that can be tuned after the release, with one profile per content key. Concrete
/// classes declare `static constexpr const char* CLASS_ID` and pass it to this constructor.
class LiveOpsVariableProfile : public ExtendableProfile {
 public:
  explicit LiveOpsVariableProfile(const char* classId) { ClassId = classId; }

  /// Sets the built-in values, which apply if there is no data.
  virtual void LoadDefaults() {}
  virtual bool IsValid() const { return true; }

  /// Returns the profile as a T, or else the built-in values.
  template <class T>
  static std::shared_ptr<T> LoadProfileData(const std::shared_ptr<LiveOpsVariableProfile>& dataSource) {
    if (auto profile = std::dynamic_pointer_cast<T>(dataSource)) return profile;
    auto made = std::make_shared<T>();
    made->LoadDefaults();
    return made;
  }
};

/// Profiles by content key.
using LiveOpsVariableMap = OrderedMap<std::string, std::shared_ptr<LiveOpsVariableProfile>>;
