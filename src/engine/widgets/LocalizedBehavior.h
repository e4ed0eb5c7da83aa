/*
 * Calls `OnLanguageChanged` on the first frame, after each call of `SetLocalizeKey` and when the
 * language changes, so a derived class can update its text in one override.
 */
#pragma once

#include <string>

#include "engine/core/Component.h"
#include "framework/localization/LocalizationManager.h"

/// Base of components with localized texts. Updates them when the language changes.
class LocalizedBehavior : public Component {
 public:
  std::string LocalizeKey = "INSERT_KEY_HERE";

  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields("LocalizeKey", LocalizeKey);
  }
  void SetLocalizeKey(const std::string& key) {
    LocalizeKey = key;
    OnLanguageChanged();
  }

 protected:
  void OnFirstFrame() override {
    // The callback captures `this`, so the subscription must end with the component; `OnDestroy`
    // resets it.
    _languageChanges = LocalizationManager::LanguageChangedCallbacks.Listen([this] { OnLanguageChanged(); });
    OnLanguageChanged();
  }
  void OnDestroy() override { _languageChanges.Reset(); }
  virtual void OnLanguageChanged() {}

 private:
  Subscription _languageChanges;
};
