#pragma once

#include "engine/utilities/AdvancePlacement.h"
#include "engine/utilities/SerializedDictionary.h"
#include "guidance/story/CharacterChatView.h"

/// A character with an instruction for the player.
class TutorialDirectivePopup : public Popup {
 public:
  static constexpr const char* ClassName = "TutorialDirectivePopup";
  static constexpr const char* TopLocationId = "top";
  static constexpr const char* BottomLocationId = "bottom";
  static constexpr const char* GateLocationId = "gate";
  static constexpr const char* StageLocationId = "stage";
  static constexpr const char* UnderStageLocationId = "underStage";
  static constexpr const char* PopupLocationId = "popup";

  /// Parent of all visible parts. Moved by the placement.
  Handle<EngineObject> ViewToAnimateMoving;
  Handle<::CharacterChatView> CharacterChatView;
  SerializedEngineObjectDictionary EmphasisPositions;

  void Describe(Fields& fields) override;
  void Populate(const ChatViewData& chat, Action onOpened, const AdvancePlacement& placement);
  void Clean() override;
  /// If the popup covers any of these areas, moves it to the position that covers them least. The areas are
  /// in world coordinates.
  void KeepClearOf(const std::vector<Rect>& shown);
  static std::vector<std::string> GetSavedPositionIds();
};
