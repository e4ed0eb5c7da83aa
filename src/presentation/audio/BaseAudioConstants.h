/*
 * Defines the ids of the click and toggle sounds and offers them through
 * `IAudioIdOptionsAccessor`. The accessor reads the struct's list, so an id needs an entry there
 * to become an option.
 */
#pragma once

#include "framework/values/IAudioIdOptionsAccessor.h"

/// Audio ids of the controls.
struct BaseAudioConstants {
  static constexpr const char* UI_CLICK = "ui_click";
  static constexpr const char* UI_TOGGLE_ON = "ui_toggle_on";
  static constexpr const char* UI_TOGGLE_OFF = "ui_toggle_off";

  static const OrderedMap<std::string, std::string>& AudioConstantsList() {
    // Built at the first call and then kept, so the returned reference stays valid.
    static const OrderedMap<std::string, std::string> list{{UI_CLICK, "Typical button click"},
                                                           {UI_TOGGLE_OFF, "Typical toggle off"},
                                                           {UI_TOGGLE_ON, "Typical toggle on"}};
    return list;
  }
  static std::vector<std::string> GetAllConstants() { return AudioConstantsList().Keys(); }
};

class BaseAudioConstantsAccessor : public IAudioIdOptionsAccessor {
 public:
  // Derived from the descriptions, so the two methods can't disagree.
  std::vector<std::string> GetAudioOptions() const override { return GetAudioDescriptionsById().Keys(); }
  OrderedMap<std::string, std::string> GetAudioDescriptionsById() const override {
    return BaseAudioConstants::AudioConstantsList();
  }
};
