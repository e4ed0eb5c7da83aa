/*
 * Keeps a table that maps class names to functions making empty packages, and looks names up in
 * it. The constructor fills the table through the header's Add template, which hands each type's
 * ClassKind and a small maker function to AddOne. ConvertType only reads the table, so a type can
 * be made by name only once it has been registered, here or by a derived class.
 */
#include "level/match3/packages/MatchThreeUpdatePackageConvertor.h"

#include "level/engine/session/GoalCheckMechanic.h"
#include "level/engine/session/ReactToEventMechanic.h"
#include "level/engine/session/ScorePackage.h"
#include "level/engine/session/SessionReadyUpdate.h"
#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/LineClearBooster.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/boosters/PlusMoveBooster.h"
#include "level/match3/cascade/CascadeStep.h"
#include "level/match3/hits/CustomMechanic.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/input/PlayerInputBeginMechanic.h"
#include "level/match3/input/SwapInputProcessorMechanic.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/match3/input/TraceMatchInputProcessorMechanic.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/match3/lifecycle/GameStartMechanic.h"
#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "level/match3/powerups/PowerLaunchPackage.h"
#include "level/match3/stages/OrderModule.h"
#include "level/match3/stages/OrderQueueMechanic.h"

// Each listed type needs a ClassKind and a default constructor, because its maker calls
// make_shared without arguments. A repeated name throws out of the constructor, so no half-filled
// convertor is left.
MatchThreeUpdatePackageConvertor::MatchThreeUpdatePackageConvertor() {
  // Session
  Add<BaseUpdatePackage, UpdatePackage, SessionReadyUpdate, BoardEventUpdatePackage, ScorePackage,
      StarPackage, MoveUpdate, GoalSuccessUpdate, LimitReachedUpdate>();
  // Board and pieces
  Add<BoardCreationUpdatePackage, MatchThreeBoardCreationUpdate, CascadeUpdatePackage,
      ItemDeleteUpdatePackage, TransformElementUpdatePackage, FormElementUpdatePackage, PowerLaunchPackage,
      CellHitByEffectUpdate, BigMatchFeedbackPackage>();
  // Player's turn
  Add<PlayerInputBeginUpdate, HintTimerStartPackage, HintUpdatePackage, BoardShuffleUpdatePackage,
      SwapInputSelectionUpdate, SwapUpdatePackage, TraceUpdatePackage, EndTurnUpdate>();
  // Boosters and continuing a game. The general, horizontal and vertical line packages each need
  // an entry of their own, as a lookup finds one exact name.
  Add<BoosterSelectedUpdate, BoosterUsedUpdate, BoosterLaunchPackage, LineBoosterLaunchPackage,
      HorizontalLineBoosterLaunchPackage, VerticalLineBoosterLaunchPackage, TilePopBoosterLaunchPackage,
      PlusBoosterUpdate, ContinueGameUpdate>();
  // Customers
  Add<OrderModule::CreationUpdatePackage, CustomerEnterUpdatePackage, CustomerLeaveUpdatePackage,
      CustomerReactUpdatePackage, CustomerTauntUpdatePackage, ItemDeliveryUpdatePackage,
      CustomerLimitCheckMechanic::CharacterLimitReachedUpdate>();
  // Start and end
  Add<GameStartUpdatePackage, GameHideLoadingUpdatePackage, BoardAnimateUpdatePackage, LevelCheatUpdate,
      GameWonUpdate, GameSummaryUpdate>();
}

// Gives a new package on each call, with its fields still at their defaults. An unknown name gives
// null rather than an exception, so callers must check.
std::shared_ptr<BaseUpdatePackage> MatchThreeUpdatePackageConvertor::ConvertType(
    const std::string& classId) const {
  // Find gives a pointer to the stored function pointer, so the null check is about the name, not
  // the maker.
  const Maker* make = _makers.Find(classId);
  return make ? (*make)() : nullptr;
}

// Called once per type, from left to right. Registering SessionReadyUpdate again in a derived
// class would throw here.
void MatchThreeUpdatePackageConvertor::AddOne(const Kind& kind, Maker make) {
  const std::string name(kind.Name());
  if (!_makers.Add(name, make)) throw std::logic_error("two packages have the class name " + name);
}
