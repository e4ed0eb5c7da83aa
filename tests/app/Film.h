#pragma once

#include <gtest/gtest.h>
#include <spdlog/fmt/fmt.h>

#include "engine/core/Engine.h"
#include "engine/graphics/Graphics.h"
#include "framework/threading/TaskQueue.h"

/// With FILM set to a folder, saves about four screenshots there for each second of game time.
class Film {
 public:
  void Start(Engine& game) {
    const char* folder = std::getenv("FILM");
    if (!folder) return;
    const std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
    const int framesBetween = static_cast<int>(0.25f / game.Options().FixedFrameTime);
    _frames = TaskQueue::AddEveryFrameTask([=, this, &game] {
      if (_frame++ % framesBetween != 0) return;
      game.GetService<Graphics>()->SaveScreenshot(
          fmt::format("{}/{}-{:04}.png", folder, test, _frame / framesBetween));
    });
  }

 private:
  int _frame = 0;
  Subscription _frames;
};
