/*
 * Checks a boss fight at three depths: whole turns of a level, a Boss object hit directly, and
 * single attacks on a prepared board. The helpers build a boss that is hurt by red pieces, the
 * level around it and the customer data it needs. Tests of timing turn the packages of each turn
 * into a short text, so that a whole fight can be compared at once. Packages gathered earlier have
 * to be taken out before the step under test, or they would be counted with it.
 */
#include <gmock/gmock.h>

#include "level/match3/boosters/Booster.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/boss/BossAttack.h"
#include "level/rules/boss/BossMechanics.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "level/rules/modes/ModeLevel.h"
#include "level/rules/session/KQCharacterLimitCheckMechanic.h"

namespace {

using testing::ElementsAre;

// The same weakness that MakeBoss writes as text, in the form that a Boss made without a level
// needs.
const std::vector<ElementSet> WeakToRed = {ElementSet::MakeFromKey("element_cell_tile!match_RED")};

// The default of 100 turns is longer than any fight here, so taunts appear only in a test that
// asks for a lower limit.
std::shared_ptr<KQRequiredLevelDataProfile> MakeData(int turnsBeforeTaunt = 100) {
  auto data = std::make_shared<KQRequiredLevelDataProfile>();
  auto preset = std::make_shared<CustomerPreset>();
  preset->MaxIgnoredTurnsBeforeCustomerTaunt = turnsBeforeTaunt;
  data->CustomerPresets.AddCustomerPreset("Boss Customer", preset);
  return data;
}

// Damage is counted for each piece, so a match of three reds takes three times this amount.
std::shared_ptr<BossProfile> MakeBoss(int health, int damage = 1) {
  auto boss = std::make_shared<BossProfile>();
  boss->Health = health;
  boss->DamagePerObject = damage;
  boss->Weaknesses = {"element_cell_tile!match_RED"};
  return boss;
}

// The start is a share of the full health from 0 to 1, so 0.33 of 30 means that the stage begins
// at about 10.
std::shared_ptr<AttackStageProfile> MakeStage(float start) {
  auto stage = std::make_shared<AttackStageProfile>();
  stage->HealthPercentageStart = start;
  return stage;
}

std::shared_ptr<BossModeSessionProfile> MakeBossLevel(const std::vector<std::string>& rows,
                                                      const std::shared_ptr<BossProfile>& boss) {
  auto level = std::make_shared<BossModeSessionProfile>();
  level->SetBoardProfile(MakeModeBoard(rows));
  level->Boss = boss;
  return level;
}

/// Plays these turns and returns the boss's actions in each: "t" tell, "a" attack, "!" taunt, "s" stunned,
/// "r" recovered.
std::vector<std::string> PlayTurns(ModeLevel& level, int turns, int turnWithBooster = 0) {
  std::vector<std::string> told;
  for (int turn = 1; turn <= turns; ++turn) {
    EXPECT_EQ(level.Show(), "PLAYER_INPUT");
    // Drops what was sent before the move, so that each text holds only the actions of its own
    // turn.
    level.TakePackages();
    if (turn == turnWithBooster)
      level.Session->GetCommunicator<BoosterCommunicator>()->UsedMidGameBoosterThisTurn = true;
    level.PlayAnyMove();
    // The letters are added in the order in which the packages were sent, so "t!" means that the
    // tell came before the taunt.
    std::string& text = told.emplace_back();
    for (const auto& package : level.Take<UpdatePackage>()) {
      if (As<BossTellUpdatePackage>(package.get())) text += 't';
      if (As<BossAttackUpdatePackage>(package.get())) text += 'a';
      if (As<BossTauntUpdatePackage>(package.get())) text += '!';
      if (const auto* stun = As<BossStunUpdatePackage>(package.get())) text += stun->IsStunned ? 's' : 'r';
    }
  }
  return told;
}

// Six rows with a refill keep the board full, so the fight can go on for as many turns as a test
// needs.
std::shared_ptr<BossModeSessionProfile> MakeLongBossLevel(const std::shared_ptr<BossProfile>& boss) {
  auto level = MakeBossLevel(std::vector<std::string>(6, "??????"), boss);
  AddRefill(*level->Board, 6);
  return level;
}

}  // namespace

TEST(BossLevel, TellsInTheTurnBeforeEachAttack) {
  const auto boss = MakeBoss(30);
  // Without weaknesses no move can hurt the boss, so chance matches on the board don't disturb the
  // count of turns.
  boss->Weaknesses.clear();
  boss->DefaultAttack->NumberOfTurnsBetweenAttacks = 2;
  ModeLevel level(MakeLongBossLevel(boss), MakeData(4));
  // The attacks come in turns 3 and 6, with a tell one turn before each and the next tell in turn
  // 8. The taunts come in turns 4 and 8, after each four turns in which the boss was ignored.
  EXPECT_THAT(PlayTurns(level, 8), ElementsAre("", "t", "a", "!", "t", "a", "", "t!"));

  ModeLevel withBooster(MakeLongBossLevel(boss), MakeData());
  // A booster in turn 2 holds the count back by one turn, so the tell moves from turn 2 to 3 and
  // the attack from 3 to 4.
  EXPECT_THAT(PlayTurns(withBooster, 4, 2), ElementsAre("", "", "t", "a"));
}

TEST(BossLevel, AStunLastsItsTurnsAndTheCounterGoesOnAfterwards) {
  // All tiles hurt this boss, so the first move is sure to hit, and 1000 points of health keep it
  // alive through all the turns.
  const auto boss = MakeBoss(1000);
  boss->Weaknesses = {"element_cell_tile"};
  boss->AmountOfTurnsStunIsActive = 1;
  // The stage starts at full health, so the first hit already enters it and stuns the boss.
  boss->Stages = {MakeStage(1)};
  boss->DefaultAttack->NumberOfTurnsBetweenAttacks = 1;
  ModeLevel level(MakeLongBossLevel(boss), MakeData());
  // The stun begins in turn 1 and ends in turn 2. The boss tells in turns 2 and 3 and attacks only
  // in turn 4.
  EXPECT_THAT(PlayTurns(level, 4), ElementsAre("s", "rt", "t", "a"));
}

TEST(BossLevel, OneHeavyHitPassesAllStagesOnItsWay) {
  // One hit takes the health from 30 to 5, a share of about 0.17, which is below the starts of
  // both stages.
  const auto boss = MakeBoss(30, 25);
  boss->Stages = {MakeStage(0.33f), MakeStage(0.66f)};
  boss->Stages[0]->AttackProfile = std::make_shared<BossSwipeAttackProfile>();
  Boss fighter(boss, WeakToRed);
  // A blue piece isn't a weakness, so the hit is refused and the health stays at 30 for the next
  // one.
  EXPECT_FALSE(fighter.AttemptHit(ElementOption::MakeFromKey("element_cell_tile!match_BLU")));
  EXPECT_TRUE(fighter.AttemptHit(ElementOption::MakeFromKey("element_cell_tile!match_RED")));
  EXPECT_EQ(fighter.CurrentHealth, 5);
  // A single call goes through both stages and ends in the one with the lowest start, 0.33, with
  // its own attack. The stage at 0.66 is used up on the way and doesn't come back.
  EXPECT_TRUE(fighter.AttemptMoveToNewStage());
  EXPECT_EQ(fighter.ActiveStage->Rules->HealthPercentageStart, 0.33f);
  EXPECT_TRUE(As<BossSwipeAttack>(fighter.GetActiveAttack()));
  EXPECT_TRUE(fighter.Stages.empty());
}

TEST(BossLevel, IsWonWhenTheHealthIsGoneAndLostWhenTheMovesAre) {
  ModeLevel won(MakeBossLevel(OneRedMatch, MakeBoss(30, 10)), MakeData());
  ASSERT_EQ(won.Show(), "PLAYER_INPUT");
  won.TakePackages();
  // The swap matches three reds. Each takes 10, which brings the health from 30 to 0.
  won.Swap({1, 2}, {0, 2});
  EXPECT_EQ(won.Show(), "COMPLETE");
  const auto packages = won.Take<BaseUpdatePackage>();
  std::vector<int> healths;
  int points = 0;
  bool hasWon = false;
  for (const auto& package : packages) {
    if (const auto* health = As<BossHealthUpdatePackage>(package.get())) healths.push_back(health->Health);
    // Only packages of exactly 1000 points are added up, which leaves out the other scores of the
    // move. Each red takes 10 points of health, so three of them give 3 * 1000.
    if (const auto* score = As<ScorePackage>(package.get()); score && score->Points == 1000) points += 1000;
    if (const auto* summary = As<GameSummaryUpdate>(package.get())) hasWon = summary->HasWon;
  }
  EXPECT_THAT(healths, ElementsAre(20, 10, 0));
  EXPECT_EQ(points, 3000) << "a hundred for each point of health";
  EXPECT_TRUE(hasWon);

  const auto king = std::make_shared<CustomerPreset>();
  king->CharacterName = "king";
  const auto data = MakeData();
  // The boss refers to its preset by the key "the king", while the update below reports the
  // preset's own name, "king".
  data->CustomerPresets.AddCustomerPreset("the king", king);
  const auto boss = MakeBoss(40, 10);
  boss->CharacterName = "the king";
  const auto level = MakeBossLevel(OneRedMatch, boss);
  // With one move and 40 points of health the match of three reds isn't enough: 40 - 3 * 10 leaves
  // 10.
  level->Moves = 1;
  ModeLevel lost(level, data);
  lost.Show();
  lost.Swap({1, 2}, {0, 2});
  EXPECT_EQ(lost.Show(), "INSERT_COIN_OR_LOSE");
  const auto limits = lost.Take<KQCharacterLimitReachedUpdate>();
  ASSERT_EQ(limits.size(), 1u);
  EXPECT_EQ(limits[0]->LeftoverProgress.at(0).Character, "king") << "who is left to be beaten";
  EXPECT_EQ(limits[0]->LeftoverProgress.at(0).Leftover, 10);
}

TEST(BossAttacks, ChangeTheBoardAsTheyTell) {
  struct Case {
    const char* What;
    const char* Attack;
    std::vector<std::string> Rows;
    size_t Replacements;
    int PiecesLeft;
    /// Whether the upper left piece is frozen.
    bool HasFrost = false;
  };
  // The first three boards have 8 pieces, 4 of them red. Sparing the frozen one leaves 3 to
  // replace, half of 4 is 2, and 0.3 * 4 = 1.2 is rounded up to 2. The boards with "YBG#" have 7
  // pieces and no red, so 3 destroyed leave 4 and 2 rocks leave 5. "Y##B" has room for only 2 of
  // the 5 rocks.
  const std::vector<Case> cases = {
      {"frozen pieces are spared",
       R"({"ClassId": "boss_attack_swipe", "PercentageOfWeaknessesToDestroy": 1})",
       {"RBGR", "BRBR"},
       3,
       5,
       true},
      {"half of what hurts",
       R"({"ClassId": "boss_attack_swipe", "PercentageOfWeaknessesToDestroy": 0.5})",
       {"RBGR", "BRBR"},
       2,
       6},
      {"a part is rounded up",
       R"({"ClassId": "boss_attack_swipe", "PercentageOfWeaknessesToDestroy": 0.3})",
       {"RBGR", "BRBR"},
       2,
       6},
      {"plain pieces when nothing hurts",
       R"({"ClassId": "boss_attack_swipe", "NumberOfTilesToBeDestroyed": 3})",
       {"YBG#", "BYBY"},
       3,
       4},
      {"rocks thrown onto pieces",
       R"({"ClassId": "boss_attack_throw", "MinNumberOfHitsPerAttack": 2, "MaxNumberOfHitsPerAttack": 2,
           "AttackItem": {"ClassId": "element_cell_rock"}})",
       {"YBG#", "BYBY"},
       2,
       5},
      {"no more than there is room for",
       R"({"ClassId": "boss_attack_throw", "MinNumberOfHitsPerAttack": 5, "MaxNumberOfHitsPerAttack": 5,
           "AttackItem": {"ClassId": "element_cell_rock"}})",
       {"Y##B"},
       2,
       0},
      {"nothing to throw",
       R"({"ClassId": "boss_attack_throw", "MaxNumberOfHitsPerAttack": 5})",
       {"YBGY"},
       0,
       4},
  };
  for (const Case& example : cases) {
    SCOPED_TRACE(example.What);
    // Uses the converters of the level files, so that the ClassId in the text picks the class of
    // the attack as it does in a real level.
    const auto profile = ProfileParser::ImportProfileWith<BossAttackProfile>(
        example.Attack, KQLevelProfileParser::Instance().MakeConverters());
    ASSERT_TRUE(profile);
    // The level needs some board to start with. It is replaced below by the one of the case.
    ModeLevel level(MakeBossLevel({"GPYGPY"}, MakeBoss(1)), MakeData());
    auto& board = *level.Session->GetCommunicator<MatchThreeBoardCommunicator>();
    const auto rows = MakeModeBoard(example.Rows);
    // Rows count from the bottom, so row 1 is the upper one of two. The frost has to be in the
    // profile before the board loads it.
    if (example.HasFrost) AddToCell(*rows, {1, 0}, "element_cell_frost-spread");
    board.Load(rows);
    board.Build();
    // Takes out what starting and building sent, so that only the attack's own update is found
    // below.
    level.TakePackages();
    LevelSequence sequence;
    sequence.SetSession(level.Session.get(), nullptr);
    // The attack is called directly and no turn is played, so the pieces are counted just as the
    // attack leaves them.
    Boss::GenerateAttackFromProfile(profile)->DoAttack(Boss(MakeBoss(1), WeakToRed),
                                                       level.Session->GetCommunication(), sequence);
    const auto attacks = level.Take<BossAttackUpdatePackage>();
    // An update is sent even when there is nothing to throw, and then its list of replacements is
    // empty.
    ASSERT_EQ(attacks.size(), 1u);
    EXPECT_EQ(attacks[0]->Replacements.size(), example.Replacements);
    int pieces = 0;
    // Only a Tile counts as a piece, so a rock that took the place of one lowers the number.
    for (const Cell* cell : board.Layout().GetAllCells()) pieces += cell->GetElement<Tile>() != nullptr;
    EXPECT_EQ(pieces, example.PiecesLeft);
  }
}
