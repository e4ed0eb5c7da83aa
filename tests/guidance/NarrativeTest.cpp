/*
 * Plays short narratives with a NarrativeSequenceRunner and records what reaches the view. `View`
 * takes the place of screen and clock: delayed actions wait until RunNext, and a page stays open
 * until the test calls ClosePage. `Told` holds page texts and end signals in order.
 */
#include <gmock/gmock.h>

#include "guidance/narrative/ChatPageNarrativeExtension.h"
#include "guidance/narrative/NarrativeSequenceRunner.h"

namespace {

using testing::ElementsAre;

/// View that stores delayed actions until the test runs them.
struct View : INarrativeView, IRunnerResponder, IDeliveryNarrativeView {
  std::vector<std::string> Told;
  std::vector<std::pair<float, std::function<void()>>> Waiting;
  std::function<void()> ClosePage;
  std::shared_ptr<NarrativeSequenceRunner> Runner;

  void Run(std::shared_ptr<NarrativeSequence> sequence) {
    auto run = std::make_shared<ActiveSequenceData>();
    run->Sequence = std::move(sequence);
    auto step = std::make_shared<NarrativeStep::StartStepData>();
    step->View = this;
    // The local pointer keeps the runner alive during the call. A sequence without pages ends
    // inside it, and CleanUpFromSequence then clears `Runner`.
    const auto runner = Runner = std::make_shared<NarrativeSequenceRunner>(*this, run, step);
    runner->RunNarrativeSequence();
  }
  void StartDelayedAction(float delay, std::function<void()> action) override {
    // Actions without a delay run at once and never show up in `Waiting`.
    if (delay <= 0) return action();
    Waiting.emplace_back(delay, std::move(action));
  }
  float RunNext() {
    // Copies the entry and removes it before running it, because the action may add new entries.
    const auto [delay, action] = Waiting.front();
    Waiting.erase(Waiting.begin());
    action();
    return delay;
  }
  bool IsThisTheActivelyRunningStep(const NarrativeStep* step) const override {
    return Runner && Runner->IsPlaying(step);
  }
  void RespondToSequenceIsDone(const ActiveSequencePtr&) override { Told.push_back("done"); }
  void CleanUpFromSequence(const ActiveSequencePtr&) override {
    Told.push_back("clean");
    Runner = nullptr;
  }
  void DisplayCharacterChatViewPage(const std::vector<ChatViewData>& chats,
                                    std::function<void()> done) override {
    Told.push_back(chats[0].Text.DefaultTitle);
    ClosePage = std::move(done);
  }
};

std::shared_ptr<NarrativeStep> Page(const std::string& text) {
  auto page = std::make_shared<ChatPageNarrativeExtension>();
  // An empty text gives a page without any chat, which the runner has to pass over.
  if (!text.empty()) page->ChatDataInOrder.emplace_back().Text.DefaultTitle = text;
  auto step = std::make_shared<NarrativeStep>();
  step->AddExtension(page);
  return step;
}

struct FaultyExtension : CopiedByValue<FaultyExtension, NarrativeExtension> {
  static constexpr const char* CLASS_ID = "FaultyExtension";
  FaultyExtension() : CopiedByValue(CLASS_ID) {}
  void Start(const StartExtensionData&) override { throw std::runtime_error("no such button"); }
  std::string GetDisplayName() const override { return ""; }
};

}  // namespace

TEST(Narratives, PlayTheirStepsInOrder) {
  auto story = std::make_shared<NarrativeSequence>();
  story->Steps = {Page("hello"), Page(""), Page("bye")};
  story->Steps[0]->DelaySecondsUntilExit = 0.2f;
  story->Steps[2]->DelaySecondsUntilAppear = 1.5f;
  View view;
  view.Run(story);
  view.ClosePage();
  // Closing a page twice must count once. Otherwise a second exit would wait, and the next RunNext
  // but one would return 0.2 instead of 1.5.
  view.ClosePage();
  EXPECT_EQ(view.RunNext(), 0.2f);
  EXPECT_THAT(view.Told, ElementsAre("hello")) << "an empty page is passed over";
  EXPECT_EQ(view.RunNext(), 1.5f);
  view.ClosePage();
  EXPECT_THAT(view.Told, ElementsAre("hello", "bye", "done", "clean"));
  EXPECT_TRUE(view.Waiting.empty());
}

TEST(Narratives, ThatAreBrokenOffFallSilent) {
  auto story = std::make_shared<NarrativeSequence>();
  story->Steps = {Page("hello")};
  story->Steps[0]->DelaySecondsUntilAppear = 1;
  View view;
  view.Run(story);
  // Quitting cleans up without reporting "done". The delayed start of the page is still waiting
  // and must do nothing when it runs afterwards.
  view.Runner->ForceQuit();
  view.RunNext();
  EXPECT_THAT(view.Told, ElementsAre("clean"));

  view.Run(std::make_shared<NarrativeSequence>());
  EXPECT_THAT(view.Told, ElementsAre("clean", "done", "clean")) << "nothing to tell";
}

TEST(Narratives, SkipAStepWithAnError) {
  auto story = std::make_shared<NarrativeSequence>();
  story->Steps = {std::make_shared<NarrativeStep>(), Page("bye")};
  story->Steps[0]->AddExtension(std::make_shared<FaultyExtension>());
  View view;
  view.Run(story);
  // The error must not leave `Run`, and the next step has to follow without waiting, so its page
  // is already open here.
  ASSERT_TRUE(view.ClosePage);
  view.ClosePage();
  EXPECT_THAT(view.Told, ElementsAre("bye", "done", "clean"));
}
