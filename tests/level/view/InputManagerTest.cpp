/*
 * Feeds touches to the engine's input and checks which states an extension of the level's input
 * manager sees, frame by frame.
 */
#include "level/view/input/InputManager.h"

#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/platform/Input.h"

namespace {

class NotingExtension : public InputExtension {
 public:
  // Gets one entry for each update, so a skipped update shows as a missing entry.
  std::vector<TouchState> Seen;
  void Update() override { Seen.push_back(Platform->GetTouchState()); }
};

TEST_F(EngineTest, LevelInputSeesATouchFromBeginToEndButNotWhileFrozen) {
  auto& input = Game->Create("input").AddComponent<InputManager>();
  auto extension = input.AddExtension<NotingExtension>();
  EXPECT_EQ(InputManager::Instance()->GetExtension<InputExtension>(), extension);
  Game->GetInput().PushTouch(0, TouchPhase::Began, {10, 20});
  Game->RunFrame();
  Game->RunFrame();
  Game->SetTimeScale(0);
  Game->RunFrame();
  Game->SetTimeScale(1);
  Game->GetInput().PushTouch(0, TouchPhase::Ended, {10, 20});
  Game->RunFrame();
  Game->RunFrame();
  // Five frames ran but four states are expected: the frame at time scale 0 adds none.
  EXPECT_THAT(extension->Seen,
              testing::ElementsAre(TouchState::Began, TouchState::Mid, TouchState::End, TouchState::None));
}

}  // namespace
