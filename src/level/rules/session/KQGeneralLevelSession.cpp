/*
 * Assembles what a level played by swapping pieces adds to the base session: communicators,
 * workers, input, cascade, the shapes that match and the effects of powerup pairs. The overrides
 * find one another's objects by type through GetCommunicator and GetWorker, so adding has to come
 * before the lookup. A push flag from the session setup picks the input worker and adds a
 * communicator and a cascade extension. The additions of the play decide on the computer player
 * and the difficulty extension.
 */
#include "level/rules/session/KQGeneralLevelSession.h"

#include "level/engine/board/SquareLayout.h"
#include "level/match3/cascade/CascadeCellPullExtension.h"
#include "level/match3/cascade/CascadeMechanic.h"
#include "level/match3/cascade/CascadePushExtension.h"
#include "level/match3/cascade/SwapPushInputWorker.h"
#include "level/match3/elements/OpaqueWrapper.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/matching/PatternMatchModule.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/rules/ai/KQPlayerAiResponder.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/difficulty/CascadeDynamicExtension.h"
#include "level/rules/difficulty/DynamicDifficultyWorker.h"
#include "level/rules/obstacles/LockObstacle.h"
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/ColorClearPowerup.h"
#include "level/rules/powerups/DestroyAllEffect.h"
#include "level/rules/powerups/DoubleBurstPowerup.h"
#include "level/rules/powerups/LineClearEffect.h"
#include "level/rules/powerups/LineClearPowerup.h"
#include "level/rules/powerups/PowerupMultiplierEffect.h"
#include "level/rules/powerups/RandomCreatedLineClearPopEffect.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQSwapInputProcessorMechanic.h"
#include "level/rules/session/KQSwapLevelValidationWorker.h"

KQGeneralLevelSession::KQGeneralLevelSession(std::shared_ptr<KQBoardFactory> factory)
    : KQLevelSession(std::move(factory)) {}

const KQSessionSetup* KQGeneralLevelSession::GetSetup() const {
  return dynamic_cast<const KQSessionSetup*>(GetSessionSetup().get());
}

const KQLevelAdditions* KQGeneralLevelSession::GetKQAdditions() const {
  return dynamic_cast<const KQLevelAdditions*>(GetAdditions().get());
}

// A missing setup, or one of another kind, counts as push being off.
bool KQGeneralLevelSession::IsPushEnabled() const {
  const KQSessionSetup* setup = GetSetup();
  return setup && setup->IsPushEnabled;
}

// The computer player gets the same two sequence ids that the base session gives to its receivers
// for cell input and for continuing, so it acts in the steps where a person would.
void KQGeneralLevelSession::SetupResponders() {
  const KQLevelAdditions* additions = GetKQAdditions();
  if (!additions || !additions->Ai) return;
  const auto player = AddResponder<KQPlayerAiResponder>();
  player->SequencePlayerInput = SequencePlayerInput;
  player->SequenceContinueGame = SequenceInsertCoinOrLose;
}

void KQGeneralLevelSession::SetupCommunicators() {
  KQLevelSession::SetupCommunicators();
  if (IsPushEnabled()) AddCommunicator<PushCommunicator>();
}

void KQGeneralLevelSession::SetupHelpers() {
  // CreateValidBoard gets this worker through GetLevelValidationWorker and relies on it being
  // there, so it has to be added before the session is built.
  AddWorker<KQSwapLevelValidationWorker>();
  if (IsPushEnabled()) {
    AddWorker<SwapPushInputWorker>();
  } else {
    AddWorker<SwapInputWorker>();
  }
  AddWorker<KQDynamicDifficultyWorker>();
}

std::shared_ptr<LevelMechanic> KQGeneralLevelSession::MakeInputMechanic() {
  auto input = std::make_shared<KQSwapInputProcessorMechanic>();
  input->OptionalClosestCell.emplace();
  return input;
}

std::shared_ptr<LevelMechanic> KQGeneralLevelSession::MakeInputValidationMechanic() {
  return std::make_shared<ValidSwapMoveSearchMechanic>();
}

LevelMoveValidationWorker* KQGeneralLevelSession::GetLevelValidationWorker() {
  return GetWorker<KQSwapLevelValidationWorker>();
}

std::shared_ptr<LevelMechanic> KQGeneralLevelSession::MakeCascadeMechanic() {
  auto cascade = std::make_shared<CascadeMechanic>();
  cascade->AddExtension<CascadeCellPullExtension>();
  if (IsPushEnabled()) cascade->AddExtension<CascadePushExtension>()->Gravity = SquareDirection::Bottom;
  const KQLevelAdditions* additions = GetKQAdditions();
  // SetupHelpers adds the difficulty worker with or without this addition; the extension of the
  // cascade is the part that depends on it.
  if (additions && additions->DynamicDifficulty) cascade->AddExtension<CascadeDynamicExtension>();
  return cascade;
}

void KQGeneralLevelSession::MakeBaseMatchAndPowerupPatterns(ICellRelationships& board) {
  auto& powerups = *GetCommunicator<PowerupCommunicator>();
  // The next call creates powerups through Creator, so it's set first. It points to the layout of
  // the board, which LoadCommunicators creates just before it calls this method.
  powerups.Creator = &GetCommunicator<BoardCommunicator>()->Layout();
  MakeSquareMatchPatternsAndPowerupRules(board, powerups);
  MakeComboPowerupPatterns(powerups);
}

void KQGeneralLevelSession::MakeSquareMatchPatternsAndPowerupRules(const ICellRelationships& board,
                                                                   PowerupCommunicator& powerups) {
  // Shapes that contain hidden or locked pieces create no powerup.
  const auto canForm = [](const Cell& cell) {
    return !cell.GetElement<OpaqueWrapper>() && !cell.GetElement<LockObstacle>();
  };
  auto module = std::make_shared<PatternMatchModule>();
  const auto add = [&](std::unique_ptr<PatternGroup> group, const std::shared_ptr<RuleObject>& result) {
    // TypeId is read before the group is moved away, because the pointer is null afterwards. A
    // null result leaves the shape as a plain match without a rule.
    if (result) powerups.AddRule(group->TypeId, result);
    module->AddPattern(std::move(group));
  };
  IElementCreator& creator = *powerups.Creator;
  add(std::make_unique<FootPatternGroup>(board, canForm), creator.Make<ColorChangerPowerup>());
  // Five in a row also contain four and three in a row, so the line of 5 is added before the lines
  // of 4 and 3.
  add(std::make_unique<LinePatternGroup>(board, 5, canForm), creator.Make<ColorClearPowerup>());
  add(std::make_unique<TPatternGroup>(board, canForm), creator.Make<DoubleBurstPowerup>());
  add(std::make_unique<AnglePatternGroup>(board, canForm), creator.Make<DoubleBurstPowerup>());
  add(std::make_unique<RectanglePatternGroup>(board, canForm),
      std::make_shared<RandomCreatedLineClearPopEffect>(2));
  add(std::make_unique<SquarePatternGroup>(board, canForm),
      std::make_shared<RandomCreatedLineClearPopEffect>(1));
  add(std::make_unique<LinePatternGroup>(board, 4, canForm), creator.Make<LineClearPowerup>());
  // A square with a locked piece is refused by canForm above but can still match here, and then
  // creates nothing. The appended id keeps it apart from the square that has a powerup rule.
  auto simpleSquare = std::make_unique<SquarePatternGroup>(board);
  simpleSquare->AppendId("simple");
  add(std::move(simpleSquare), nullptr);
  add(std::make_unique<LinePatternGroup>(board, 3), nullptr);
  GetCommunicator<MatchCommunicator>()->AddMatchModule(std::move(module));
}

// Six kinds give 21 possible pairs, counting a kind with itself. This registers 18 of them, each
// in one order: three directly, six in the loop and nine from the table. The pop effect has no
// entry with itself, a line clear or a double burst.
void KQGeneralLevelSession::MakeComboPowerupPatterns(PowerupCommunicator& powerups) {
  const Kind& lineClear = LineClearPowerup::ClassKind;
  const Kind& doubleBurst = DoubleBurstPowerup::ClassKind;
  const Kind& pop = RandomCreatedLineClearPopEffect::ClassKind;
  const Kind& colorClear = ColorClearPowerup::ClassKind;
  const Kind& colorChanger = ColorChangerPowerup::ClassKind;
  const Kind& rainbow = RainbowChangerPowerup::ClassKind;

  powerups.AddComboEffect(lineClear, lineClear, std::make_shared<LineClearEffect>(1));
  powerups.AddComboEffect(lineClear, doubleBurst, std::make_shared<LineClearEffect>(3));
  powerups.AddComboEffect(doubleBurst, doubleBurst, std::make_shared<DoubleBurstEffect>());
  for (const Kind* multiplier : {&colorClear, &colorChanger}) {
    for (const Kind* partner : {&lineClear, &doubleBurst, &pop}) {
      powerups.AddComboEffect(*multiplier, *partner, std::make_shared<PowerupMultiplierEffect>());
    }
  }
  struct FullClear {
    const Kind& First;
    const Kind& Second;
    bool IsMegaMatch;
  };
  // The three rows that start with colorClear pass false for the mega match, the other six pass
  // true.
  const FullClear fullClears[] = {
      {rainbow, lineClear, true},         {rainbow, doubleBurst, true},      {rainbow, pop, true},
      {colorClear, colorClear, false},    {colorClear, colorChanger, false}, {colorClear, rainbow, false},
      {colorChanger, colorChanger, true}, {colorChanger, rainbow, true},     {rainbow, rainbow, true},
  };
  for (const FullClear& combo : fullClears) {
    powerups.AddComboEffect(combo.First, combo.Second, std::make_shared<DestroyAllEffect>(combo.IsMegaMatch));
  }
}
