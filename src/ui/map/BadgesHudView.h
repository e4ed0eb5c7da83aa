#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "framework/core/Signal.h"

/// The places for badges on the map's screen.
struct BadgeLocation {
  static constexpr const char* TopLeft = "TopLeft";
  static constexpr const char* SubTopLeft = "SubTopLeft";
  static constexpr const char* BottomLeft = "BottomLeft";
  static constexpr const char* BottomRight = "BottomRight";
};

/// One badge: a booster that is free for a while, and for how long.
class BadgeView : public Component {
 public:
  static constexpr const char* ClassName = "BadgeView";
  Handle<UiImage> BoosterImage;
  Handle<Label> Timer;

  void Describe(Fields& fields) override;
  void Populate(const std::string& boosterId);

 protected:
  /// Hides itself when the time is over.
  void OnFrame() override;

 private:
  std::string _boosterId;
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
  void Show(const std::string& location, const std::string& boosterId);
  OrderedMap<std::string, Handle<BadgeView>> _badgeViews;
  Subscription _dataChanges;
};
