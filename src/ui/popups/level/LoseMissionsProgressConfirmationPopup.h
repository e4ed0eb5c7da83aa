#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "ui/popups/level/ContinueGameBasePopup.h"

class LocalImage;
struct MissionLevelProgressSnapshot;
class MissionProgress;

/// Row with a fixed number of mission pictures.
class MissionBadgesLayoutView : public Component {
 public:
  static constexpr const char* ClassName = "MissionBadgesLayoutView";
  std::vector<Handle<UiImage>> BadgeImagesList;

  void Describe(Fields& fields) override;
  void FillImages(const std::vector<std::shared_ptr<Sprite>>& sprites);
};

/// Repeats the offer of moves and shows the mission progress that a loss would delete.
class LoseMissionsProgressConfirmationPopup : public ContinueGameBasePopup {
 public:
  static constexpr const char* ClassName = "LoseMissionsProgressConfirmationPopup";
  static constexpr const char* DefaultIcon = "_default_";

  Handle<EngineObject> EventBadgeContainer;
  Handle<LocalImage> EventImageArt;
  Handle<EngineObject> MissionBadgesContainer;
  /// Only the layout for the right number of pictures is visible.
  std::vector<Handle<MissionBadgesLayoutView>> LayoutsInOrder;
  /// Missions with the same description share a label.
  std::vector<Handle<Label>> MissionProgressLabels;
  /// By the class id of the objective. `DefaultIcon` is the fallback.
  SerializedSpriteDictionary MissionIcons;

  void Describe(Fields& fields) override;
  void Populate(Input input) override;
  void OptOut() override;

 private:
  using Icons = std::vector<std::shared_ptr<Sprite>>;
  struct Line {
    std::string Description;
    int Progress = 0;
  };
  void ShowEvent(const std::vector<MissionLevelProgressSnapshot>& missions);
  void ShowMissions(const std::vector<MissionLevelProgressSnapshot>& missions, Icons* icons);
  void AddLine(const MissionProgress& mission, int progress);
  void ShowBadges(Icons icons);
  bool HasRoom() const;

  std::vector<Line> _lines;
};
