#pragma once

#include "engine/utilities/AdvancePlacement.h"
#include "engine/utilities/SerializedDictionary.h"

/// Named places on a scene's screen, for tutorials. There is one instance.
class EmphasisPositionController : public Component {
 public:
  static constexpr const char* ClassName = "EmphasisPositionController";
  using Placements = OrderedMap<std::string, Handle<RectTransform>>;

  static constexpr const char* DefaultPosition = "default";
  static constexpr const char* TopMidPosition = "top-mid";
  static constexpr const char* BotMidPosition = "bot-mid";
  static constexpr const char* LeftMidPosition = "left-mid";
  static constexpr const char* RightMidPosition = "right-mid";
  static constexpr const char* StagePosition = "stage";
  static constexpr const char* ButtonPosition = "button";
  static constexpr const char* Button2Position = "button2";
  static constexpr const char* UnderStagePosition = "underStage";
  static constexpr const char* PopupPosition = "popup";
  static constexpr const char* BossHealthPosition = "boss-health";
  static constexpr const char* BossWeaknessPosition = "boss-weakness";
  static constexpr const char* Popup2Position = "popup-2";
  static constexpr const char* Popup2ButtonPosition = "popup-2-button";
  static constexpr const char* LivesPosition = "lives";
  static const std::vector<std::string> EmphasisPositionsIDs;

  SerializedEngineObjectDictionary EmphasisPositions;

  void Describe(Fields& fields) override;
  /// Returns null if it doesn't exist.
  static EmphasisPositionController* Instance() { return _instance.Get(); }
  /// Does nothing without an instance.
  static void MovePosition(RectTransform& rect, const AdvancePlacement* placement, bool useDefaults,
                           bool useSizes);
  /// Empty without an instance.
  static Placements GetEmphasisComponentPlacementLocationOverrides();
  /// Returns the rectangles of these objects in the order of the ids. Leaves out objects without a rectangle.
  static Placements MakePositionalOverrides(const SerializedEngineObjectDictionary& objects,
                                            const std::vector<std::string>& ids);

 protected:
  void OnCreate() override;

 private:
  static inline Handle<EmphasisPositionController> _instance;
};
