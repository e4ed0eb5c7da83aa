/*
 * Checks that a series of automatic plays survives a play that throws and one that gets no
 * session, and that it stops early at the first win. FourPlays overrides the runner's hooks: it
 * numbers the plays, makes a tiny session for each, and turns the outcome into a recording. The
 * recordings are collected in a PlayResults group, which the test examines once the completion
 * callback has released its promise.
 */
#include <gmock/gmock.h>

#include <future>

#include "level/engine/extensions/AutoPlayerRunner.h"
#include "level/engine/session/LevelSessionRoutine.h"
#include "level/engine/session/TestSession.h"

namespace {

// Has no board and no setup. That is enough here, because FourPlays::CreateSession ignores the
// level it is given.
class PlainLevel : public LevelProfile {
 public:
  std::shared_ptr<BoardProfile> GetBoardProfile() const override { return nullptr; }
  void SetBoardProfile(std::shared_ptr<BoardProfile>) override {}
  Point GetBoardSize() const override { return {}; }
  std::shared_ptr<const SessionSetup> GetSetup() const override { return nullptr; }
  void AttachSetup(std::shared_ptr<const SessionSetup>) override {}
};

class PlayResult : public AutoPlayLevelRecording {
 public:
  bool DidWin() const override { return HasWon; }
  bool HasWon = false;
};

class PlayResults : public AutoPlayGroupRecording {
 public:
  using AutoPlayGroupRecording::AutoPlayGroupRecording;
  std::vector<std::shared_ptr<AutoPlayLevelRecording>> GetRecordings() const override { return _recordings; }
  void AddRecording(std::shared_ptr<AutoPlayLevelRecording> recording) override {
    _recordings.push_back(recording);
  }
  std::shared_ptr<AutoPlayGroupRecording> Make() const override { return std::make_shared<PlayResults>(); }

 private:
  std::vector<std::shared_ptr<AutoPlayLevelRecording>> _recordings;
};

/// The first play fails with a broken rule, the second can't be created, and all others are won.
class FourPlays : public AutoPlayerRunner {
 protected:
  std::shared_ptr<LevelSession> CreateSession(std::shared_ptr<const LevelProfile>,
                                              std::shared_ptr<const LevelAdditions>) override {
    // Plays count from 1, and the number is also the seed of the session. The test can thus tell
    // from a recorded seed which play it came from.
    const int play = ++_plays;
    if (play == 2) return nullptr;
    return TestSession::Make(
        [play](TestSession& session) {
          session.AddSequence(
              MakeSequence("", SequenceExitCondition::OnSingleIteration, {[play](TestMechanic&) -> bool {
                             // Thrown from inside the mechanic, so the failure happens while the
                             // session is running and not while it is being created.
                             if (play == 1) throw std::runtime_error("broken rule");
                             return true;
                           }}));
        },
        play);
  }
  std::shared_ptr<AutoPlayLevelRecording> MakeRecordingObject() override {
    return std::make_shared<PlayResult>();
  }
  std::shared_ptr<AutoPlayGroupRecording> MakeGroupRecording(const NodeProfile*,
                                                             const LevelProfile& level) override {
    return std::make_shared<PlayResults>("", level);
  }
  std::shared_ptr<AutoPlayLevelRecording> BuildRecording(const std::shared_ptr<LevelSession>& session,
                                                         std::exception_ptr failure) override {
    auto recording = AutoPlayerRunner::BuildRecording(session, failure);
    // The unchecked cast relies on MakeRecordingObject returning a PlayResult. A play counts as
    // won when it ended without an exception.
    std::static_pointer_cast<PlayResult>(recording)->HasWon = !failure;
    if (failure) recording->ExceptionMessage = "failed";
    return recording;
  }
  // Left empty because the failures are intended; the test looks for them in the recordings.
  void ErrorHandler(std::exception_ptr) override {}

 private:
  int _plays = 0;
};

TEST(AutoPlayer, GoesOnAfterFailedPlaysAndStopsOnceALevelIsWon) {
  const auto level = std::make_shared<PlainLevel>();
  QueuedAutoPlayRun run;
  run.IsEarlyExitMode = true;
  std::promise<void> done;
  // The callback captures the promise by reference, so the test must not leave this scope before
  // the callback has run. The wait below ensures that, and also keeps the results from being read
  // too early.
  const auto results = std::make_shared<FourPlays>()->RunAutoPlayOnLevelForTime(
      "test", 5, {nullptr, "", level}, std::make_shared<RequiredLevelDataProfile>(), run,
      [&](std::shared_ptr<AutoPlayGroupRecording>) { done.set_value(); });
  done.get_future().get();
  // Five plays are requested. Play 1 throws, play 2 has no session, and play 3 wins and ends the
  // series, so the failed plays have recordings too and plays 4 and 5 do not take place.
  ASSERT_EQ(results->GetRecordings().size(), 3u);
  EXPECT_TRUE(results->HasError());
  EXPECT_THAT(results->GetRecordings()[2]->ReplayRecording, ::testing::StartsWith(R"({"Seed":3,)"));
  LevelSessionRoutine::AbortAllThreads();
}

}  // namespace
