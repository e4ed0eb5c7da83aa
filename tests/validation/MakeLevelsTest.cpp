#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "framework/resources/TextResources.h"

namespace fs = std::filesystem;
using testing::HasSubstr;

namespace {

/// Runs `tools/make-levels`, which turns drawings into levels.
class MakeLevels : public testing::Test {
 protected:
  ~MakeLevels() override { fs::remove_all(_folder); }
  std::string Run(const std::string& drawing) const {
    const fs::path file = _folder / "new.txt", bundle = _folder / "bundle";
    fs::create_directories(_folder);
    std::ofstream(file) << drawing;
    const std::string command =
        "python3 tools/make-levels " + bundle.string() + " " + file.string() + " 2>&1";
    FILE* output = popen(command.c_str(), "r");
    std::string text;
    for (int c; (c = std::fgetc(output)) != EOF;) text += static_cast<char>(c);
    pclose(output);
    return text;
  }
  const fs::path _folder = fs::temp_directory_path() / "make-levels";
  const std::string _shipped = TextResources::ReadFile("tools/levels/01.txt").value_or("");
};

}  // namespace

TEST_F(MakeLevels, RefusesMistakesWithTheirLine) {
  const struct {
    std::string From, To, Message;
  } slips[] = {
      {"mode: orders", "mode: ordres", "new.txt:3: unknown mode \"ordres\" (valid: orders, boss, "},
      {"moves: 16", "moves 16", "new.txt:4: \"moves 16\" needs the form \"key: value\""},
      {"moves: 16", "moves: ten", "new.txt:4: \"ten\" must be a whole number"},
      {"moves: 16", "moves: 16\nhard: true", "new.txt:5: unknown value \"true\" (valid: yes)"},
      {"tutorial: first-swap", "tutorial: swap", "new.txt:8: unknown tutorial \"swap\" (valid: first-swap, "},
      {"bear red", "wolf red", "new.txt:7: unknown customer \"wolf-red\" (valid: bear-red, "},
      {"_RYGYBRB_", "_RYGYBRQ_", "new.txt: unknown sign \"Q\" (valid: "},
      {"_RYGYBRB_", "_RYGYBRB", "new.txt: the board needs 8 rows of 9 signs"},
      {"moves: 16\n", "", "new.txt: missing keys: moves"},
  };
  for (const auto& [from, to, message] : slips) {
    std::string drawing = _shipped;
    ASSERT_NE(drawing.find(from), drawing.npos) << from;
    EXPECT_THAT(Run(drawing.replace(drawing.find(from), from.size(), to)), HasSubstr(message));
  }
  EXPECT_FALSE(fs::exists(_folder / "bundle"));
}

TEST_F(MakeLevels, WritesIntoABundle) {
  EXPECT_THAT(Run(_shipped), HasSubstr("bundle/Universes/Levels/Level_new.json"));
  const std::string level =
      TextResources::ReadFile(_folder / "bundle/Universes/Levels/Level_new.json").value_or("");
  EXPECT_THAT(level, HasSubstr("\"UniqueIdentifier\": \"new\""));
}
