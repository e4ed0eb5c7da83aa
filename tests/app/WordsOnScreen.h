#pragma once

#include <gmock/gmock.h>

#include <regex>
#include <set>

#include "engine/core/Engine.h"
#include "engine/core/EngineService.h"
#include "engine/widgets/Label.h"

/// Checks all visible texts, and fails for keys, ids and placeholders that were not replaced.
class WordsOnScreen : public EngineService {
 public:
  explicit WordsOnScreen(const Engine& engine) : _engine(engine) {}
  ~WordsOnScreen() override { EXPECT_THAT(_odd, testing::IsEmpty()) << "is on the screen"; }

  void OnDraw() override {
    // Every fifth frame is enough, because no player reads a text that is visible for less time.
    if (++_frame % 5 != 0) return;
    for (const Label* label : _engine.FindComponents<Label>()) {
      if (label->Text != _last[label] && IsOdd(_last[label] = label->Text)) _odd.insert(label->Text);
    }
  }
  static bool IsOdd(const std::string& text) {
    static const std::regex odd(
        R"(.*(\$\$|\{\d|INSERT_KEY|Please Name).*|[A-Za-z]+[_.][\w.{}-]+|Error - .*)");
    return std::regex_match(text, odd);
  }

 private:
  const Engine& _engine;
  int _frame = 0;
  std::map<const Label*, std::string> _last;
  std::set<std::string> _odd;
};
