#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

class LevelErrorPopup;
class PauseGamePopup;
struct ContinueGameInput;

/// Popups of the level scene. Implemented in the popups' source files.
class LevelPopups : public PopupOpenings {
 public:
  /// Warns that the progress in the shop will be lost.
  static Popup* OpenWarnLoseAllShopProgressPopup(Action giveUpAction, Action keepGoingAction = nullptr);
  /// Key of the pause popup. Until it closes, the board shows no further updates.
  static constexpr const char* PausePopup = "PausePopup";
  /// hasMoved: if true, leaving the level costs a life, except while lives are unlimited.
  static PauseGamePopup* OpenPausePopup(bool hasMoved);
  /// Offers more moves. The level receives the player's decision.
  static Popup* OpenOutOfMovesPopup(ContinueGameInput input);
  /// Repeats the offer of more moves, and lists the mission progress that would be lost.
  static Popup* OpenWarnLoseMissionProgressPopup(ContinueGameInput input);
  static LevelErrorPopup* OpenLevelErrorPopup(const std::string& message, const std::string& stackTrace);
};
