#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

class LevelErrorPopup;
class PauseGamePopup;
struct ContinueGameInput;

/// What a running level opens. Defined beside the popups.
class LevelPopups : public PopupOpenings {
 public:
  /// The player is about to leave a shop with one level won.
  static Popup* OpenWarnLoseAllShopProgressPopup(Action giveUpAction, Action keepGoingAction = nullptr);
  /// While it is open, the board shows nothing new.
  static constexpr const char* PausePopup = "PausePopup";
  /// Once a move is made, leaving the level costs a life.
  static PauseGamePopup* OpenPausePopup(bool hasMoved);
  /// Offers more moves. The level learns what the player decided.
  static Popup* OpenOutOfMovesPopup(ContinueGameInput input);
  /// The same offer once more, with what missions would lose.
  static Popup* OpenWarnLoseMissionProgressPopup(ContinueGameInput input);
  static LevelErrorPopup* OpenLevelErrorPopup(const std::string& message, const std::string& stackTrace);
};
