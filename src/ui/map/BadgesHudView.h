#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/Signal.h"
#include "liveops/events/BadgeViewData.h"

class LocalImage;

/// One badge, with the time that is left. It hides itself when that is over.
class BadgeView : public Component {
 public:
  static constexpr const char* ClassName = "BadgeView";
  Handle<::Button> Button;
  /// Of an event.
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
  /// Empty: it is over.
  std::string TimeLeft() const;
  BadgeViewData _badge;
};

/// The badges beside the map, one in each place.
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
  Subscription _dataChanges;
};
