#pragma once

#include <memory>

#include "framework/profiles/ExtendableProfile.h"

/// Base of everything that designers tune after release: one profile a content
/// key. A concrete class declares `static constexpr const char* CLASS_ID` and
/// hands it to this constructor.
class LiveOpsVariableProfile : public ExtendableProfile {
 public:
  explicit LiveOpsVariableProfile(const char* classId) { ClassId = classId; }

  /// The built-in values, for when there is no data at all.
  virtual void LoadDefaults() {}
  virtual bool IsValid() const { return true; }

  /// What a listener makes of the profile it received: the profile as its own
  /// class, else the built-in values.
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
