/*
 * Tests recording and replaying a session, the strength setting of the computer player, and the
 * figures of the value analyzer. The replay test plays a session by hand, exports the recording as
 * text, reads it back, and feeds it to a second session with the same seed. Both sessions must
 * then send identical package text. The other two tests call their classes directly, without a
 * session.
 */
#include <gmock/gmock.h>

#include "framework/profiles/ProfileParser.h"
#include "level/PlayLevel.h"
#include "level/engine/extensions/AiResponder.h"
#include "level/engine/extensions/InstantReplayRecorderResponder.h"
#include "level/engine/extensions/ValueAnalyzer.h"
#include "level/engine/session/TestSession.h"

namespace {

/// Reports a touched cell and a random number drawn by the session.
class TouchUpdate : public UpdatePackage {
 public:
  KIND(TouchUpdate, UpdatePackage)
  void Describe(Fields& fields) override {
    // Both fields are described so that they appear in the JSON that the replay test compares. A
    // replay that drew other random numbers would differ in Number.
    UpdatePackage::Describe(fields);
    fields("Cell", Cell);
    fields("Number", Number);
  }
  std::optional<CellPosition> Cell;
  int Number = 0;
};

/// Waits for touches in two sequences. A touch in column 1 ends the current sequence.
std::shared_ptr<TestSession> TouchSession(int32_t seed) {
  return TestSession::Make(
      [](TestSession& session) {
        session.AddCommunicator<CellPositionInputCommunicator>();
        session.AddInputReceiver<CellPositionLevelInputReceiver>();
        const auto answer = [](TestMechanic& mechanic) {
          // With no touch queued the mechanic reports that it did nothing, which lets the session
          // come to rest until the next input.
          const auto touch = mechanic.GetCommunicator<CellPositionInputCommunicator>()->DequeueNextEvent();
          if (!touch) return false;
          auto update = std::make_shared<TouchUpdate>();
          update->Cell = touch->CellPosition;
          // Draws from the generator that PlayLevel::Step puts in scope, so the same seed and the
          // same touches give the same numbers.
          update->Number = LevelSessionRandomManager::RandNumber(0, 1000000);
          mechanic.SendPackage(update);
          // Reads the cell without a check, so this session must be given touches that have one.
          if (touch->CellPosition->B == 1)
            mechanic.AssociatedSequence->SequenceExiter()->CommandActiveSequenceToExit();
          return true;
        };
        for (const char* id : {"First", "Second"}) {
          session.AddSequence(MakeSequence(id, SequenceExitCondition::OnManualExitCommand, {answer}));
        }
      },
      seed);
}

TEST(InstantReplay, ARecordingGivesTheSamePackages) {
  PlayLevel played(TouchSession(42));
  const auto recorder = played.Session->AddResponder<InstantReplayRecorderResponder>();
  played.Start();
  played.Touch(CellPosition{3, 0}, TouchState::Mid);  // rejected, so not recorded
  // This touch and the next are answered in "First". The next is in column 1 and ends that
  // sequence, so the touch at {2, 2} is answered in "Second".
  played.Touch(CellPosition{0, 0}, TouchState::Began);
  played.Touch(CellPosition{0, 1}, TouchState::Mid, {0.25, -1});
  played.Touch(CellPosition{2, 2}, TouchState::End);

  // Creates the one event class this test sends, whatever class the text declares.
  class InputConverter : public ProfileConverter<InputEvent> {
    const char* Name() const override { return "InputConverter"; }
    std::shared_ptr<InputEvent> Create(const DeclaredClass&, const AnyValue::Map&) const override {
      return std::make_shared<CellPositionInputEvent>();
    }
  };
  const auto recording = ProfileParser::ImportProfile<RecordedSessionProfile>(
      recorder->ExportRecording(), {std::make_shared<InputConverter>()});
  ASSERT_TRUE(recording);
  // Four touches were sent, and the rejected one is missing.
  EXPECT_EQ(recording->Recording.size(), 3u);
  EXPECT_EQ(recording->Recording[2].Ping->SentDuringAllSequencesString, "Second");

  recording->Recording.emplace(recording->Recording.begin() + 1);  // damaged: an entry without its input
  // The seed comes from the recording and not from the constant above, so the test also covers
  // that it is stored.
  PlayLevel replayed(TouchSession(recording->Seed));
  replayed.Session->AddResponder<InstantReplayPlayerResponder>()->Recording = recording;
  replayed.Start();
  // Start returns at the first cycle that does not continue. The extra cycles give the player time
  // to supply the remaining touches and to get past the damaged entry.
  for (int i = 0; i < 10; ++i) replayed.Step();
  EXPECT_EQ(replayed.TakeJson(), played.TakeJson());
}

// Carries a score and does nothing when played, since the test looks only at which move is chosen.
class ListedMove : public AiMove {
 public:
  explicit ListedMove(int score) { Score = score; }
  void DoMove(ILevelSessionAccessor&) override {}
};

class ListAi : public AiResponder {
 public:
  std::vector<std::string> GetAllAiOptions() const override { return {}; }
  std::shared_ptr<IAiMoveScorer> GetMoveScorer(const std::string&) override { return nullptr; }
};

TEST(ComputerPlayer, ItsStrengthIsHowOftenItPlaysABestMove) {
  IAiMoveScorer::Moves moves;
  // The best score 9 and the lowest score 1 both occur twice, so the choice has to cope with ties
  // at either end.
  for (int score : {5, 1, 9, 9, 3, 1}) moves.push_back(std::make_shared<ListedMove>(score));
  // A fixed seed makes the counts below repeatable.
  Random random(1);
  const LevelSessionRandomManager::Scope scope(random);
  ListAi ai;
  const auto countOf = [&](int strength, int score) {
    ai.Strength = strength;
    int count = 0;
    for (int i = 0; i < 1000; ++i) count += ai.ChooseMoveBasedOnStrength(moves)->Score == score;
    return count;
  };
  // At strength 0 a move with the lowest score is chosen each time, and at strength 100 one with
  // the highest.
  EXPECT_EQ(countOf(0, 1), 1000);
  EXPECT_EQ(countOf(100, 9), 1000);
  // 51 of 101 rolls choose the best move. Of the other rolls, four in five also choose a move with score 9.
  EXPECT_NEAR(countOf(50, 9), 900, 40);
}

TEST(ValueAnalyzer, Figures) {
  ValueAnalyzer analyzer;
  analyzer.Compute({3, 1, 2, 2.5}, 1);
  EXPECT_EQ(analyzer.Low, 1);
  EXPECT_EQ(analyzer.High, 3);
  EXPECT_EQ(analyzer.Median, 2.5);
  EXPECT_EQ(analyzer.Average, 2.125);
  EXPECT_EQ(analyzer.Mode, 2);
  EXPECT_EQ(analyzer.ModeCount, 2);
}

}  // namespace
