#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/content/LiveOpsVariableProfile.h"
#include "framework/profiles/ProfileParser.h"

/// Maps content keys to classes of profiles. All keys are registered at the start.
class LiveOpsVariableParser {
 public:
  template <class T>
  void AddContent(const std::string& key = T::ContentVariableKey) {
    _contentTypes.Add(key, {&Import<T>, &Make<T>});
    _converter->AddClassIdConverter<T>();
  }
  std::vector<std::string> ContentKeys() const { return _contentTypes.Keys(); }

  /// Returns null if the key is unknown or the text is invalid.
  std::shared_ptr<LiveOpsVariableProfile> ImportContentForKey(const std::string& key,
                                                              std::string_view data) const;
  /// Returns the built-in values of the key's class, or null for an unknown key.
  std::shared_ptr<LiveOpsVariableProfile> MakeDefaultProfileForContent(const std::string& key) const;
  /// Returns a converter for `LiveOpsVariableProfile` and its subclasses, to be registered with the
  /// `ProfileParser`.
  std::shared_ptr<const BaseProfileConverter> ProfileConverters() const { return _converter; }

 private:
  struct ContentType {
    std::shared_ptr<LiveOpsVariableProfile> (*Import)(std::string_view data);
    std::shared_ptr<LiveOpsVariableProfile> (*Make)();
  };
  template <class T>
  static std::shared_ptr<LiveOpsVariableProfile> Import(std::string_view data) {
    return ProfileParser::ImportProfile<T>(data);
  }
  template <class T>
  static std::shared_ptr<LiveOpsVariableProfile> Make() {
    return LiveOpsVariableProfile::LoadProfileData<T>(nullptr);
  }

  OrderedMap<std::string, ContentType> _contentTypes;
  std::shared_ptr<ClassIdJsonConverter<LiveOpsVariableProfile>> _converter =
      std::make_shared<ClassIdJsonConverter<LiveOpsVariableProfile>>();
};
