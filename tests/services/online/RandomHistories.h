#pragma once

#include <gtest/gtest.h>

#include <random>
#include <string>
#include <vector>

#include "KilledProgram.h"

/// Tests a model with random histories. `World::FindFault` executes the steps of a history in a new world. It
/// returns the first thing that is wrong, or an empty text. `Step::Text` describes a step.
template <class World, class Step>
class RandomHistories {
 public:
  using Steps = std::vector<Step>;

  static std::string Describe(const Steps& steps) {
    std::string text;
    for (const Step& step : steps) text += (text.empty() ? "" : ", ") + step.Text();
    return text;
  }
  /// GAME_KILL_ROUNDS sets the number of histories, and GAME_TEST_SEED the first one.
  static void Check(int rounds, int length, Step (*makeStep)(std::mt19937& random)) {
    const char* first = getenv("GAME_TEST_SEED");
    const int start = first ? std::atoi(first) : 1;
    for (int seed = start; seed < start + KilledProgram::Rounds(rounds); ++seed) {
      std::mt19937 random(static_cast<unsigned>(seed));
      Steps steps;
      for (int i = 0; i < length; ++i) steps.push_back(makeStep(random));
      std::string fault = World::FindFault(steps);
      if (fault.empty()) continue;
      fault = Shorten(steps, fault);
      ADD_FAILURE() << "history " << seed << ": " << Describe(steps) << " -> " << fault;
    }
  }

 private:
  /// Leaves out steps as long as something is still wrong.
  static std::string Shorten(Steps& steps, std::string fault) {
    for (size_t i = steps.size(); i-- > 0;) {
      Steps fewer = steps;
      fewer.erase(fewer.begin() + static_cast<std::ptrdiff_t>(i));
      if (const std::string found = World::FindFault(fewer); !found.empty()) {
        steps = std::move(fewer), fault = found;
      }
    }
    return fault;
  }
};
