#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/Signal.h"
#include "liveops/events/BadgeViewData.h"

class LocalImage;

/// Badge of an event or of an unlimited booster, with an optional countdown. Hidden when the countdown ends.
class BadgeView : public Component {
 public:
  static constexpr const char* ClassName = "BadgeView";
  Handle<::Button> Button;
  /// Picture of the event.
  Handle<LocalImage> Image;
  Handle<EngineObject> BoosterContainer;
  Handle<UiImage> BoosterImage;
  Handle<EngineObject> TimerContainer;
  Handle<Label> Timer;

  void Describe(Fields& fields) override;
  void Populate(const BadgeViewData& badge);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  /// Returns an empty text if no time is left.
  std::string TimeLeft() const;
  BadgeViewData _badge;
};

/// Badges in front of the map, one per place.
class BadgesHudView : public Component {
 public:
  static constexpr const char* ClassName = "BadgesHudView";
  std::shared_ptr<ObjectTemplate> ExampleBadgeView;
  /// By place.
  SerializedEngineObjectDictionary BadgeLocations;

  void Describe(Fields& fields) override;
  void Populate();

 protected:
  void OnFirstFrame() override;

 private:
  OrderedMap<std::string, Handle<BadgeView>> _badgeViews;
  Subscription _dataChanges, _playerChanges;
};
