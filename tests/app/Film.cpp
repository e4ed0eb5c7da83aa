/*
 * Registers a task that counts the frames of a running test and saves a screenshot at a fixed
 * interval.
 */
#include "Film.h"

#include <gtest/gtest.h>
#include <spdlog/fmt/fmt.h>

#include "engine/core/Engine.h"
#include "engine/graphics/Graphics.h"
#include "framework/threading/TaskQueue.h"

void Film::Start(Engine& game) {
  const char* folder = std::getenv("FILM");
  if (!folder) return;
  const std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
  // At 30 frames per second this is 7.5, cut to 7: frames 0, 7 and 14 are saved.
  const int framesBetween = static_cast<int>(0.25f / game.Options().FixedFrameTime);
  _frames = TaskQueue::AddEveryFrameTask([=, this, &game] {
    if (_frame++ % framesBetween != 0) return;
    game.GetService<Graphics>()->SaveScreenshot(
        fmt::format("{}/{}-{:04}.png", folder, test, _frame / framesBetween));
  });
}
