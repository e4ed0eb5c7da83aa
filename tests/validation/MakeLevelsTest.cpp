/*
 * Runs the Python level tool as a subprocess on drawings in a test folder and checks its printed
 * text and the files it leaves. Both tests start from the shipped level 01, draw one or more
 * variants, then call Run once. Paths to the tool and that level are relative, so the working
 * directory must be the one that holds tools/.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "TestFolder.h"
#include "framework/resources/TextResources.h"

namespace fs = std::filesystem;
using testing::HasSubstr;

namespace {

/// Runs `tools/make-levels`, which turns drawings into levels.
class MakeLevels : public testing::Test {
 protected:
  /// Adds a drawing that has the name of the level's id.
  void Draw(const std::string& id, const std::string& drawing) {
    // The temporary stream closes at the end of this statement, so the drawing is on disk before
    // Run starts the tool.
    std::ofstream(_folder / (id + ".txt")) << drawing;
  }
  /// Returns the printed text.
  std::string Run() const {
    const std::string folder = _folder.string();
    // The shell expands *.txt, so one run takes every drawing; 2>&1 is needed because popen
    // captures only standard output.
    const std::string command = "python3 tools/make-levels " + folder + "/bundle " + folder + "/*.txt 2>&1";
    FILE* output = popen(command.c_str(), "r");
    std::string text;
    // An int keeps EOF distinct from every byte value.
    for (int c; (c = std::fgetc(output)) != EOF;) text += static_cast<char>(c);
    pclose(output);
    return text;
  }
  const fs::path _folder = MakeTestFolder();
  const std::string _shipped = TextResources::ReadFile("tools/levels/01.txt").value_or("");
};

}  // namespace

// Each slip changes one place in its own copy, and its index names the file: slip 0 must print
// "0.txt:3: unknown mode". Messages that begin with a space expect no line number.
TEST_F(MakeLevels, RefusesMistakesWithTheirLine) {
  const struct {
    std::string From, To, Message;
  } slips[] = {
      {"mode: orders", "mode: ordres", "3: unknown mode \"ordres\" (valid: orders, boss, "},
      {"moves: 16", "moves 16", "4: \"moves 16\" needs the form \"key: value\""},
      {"moves: 16", "moves: ten", "4: \"ten\" must be a whole number"},
      {"moves: 16", "moves: 16\nhard: true", "5: unknown value \"true\" (valid: yes)"},
      {"tutorial: first-swap", "tutorial: swap", "8: unknown tutorial \"swap\" (valid: first-swap, "},
      {"bear red", "wolf red", "7: unknown customer \"wolf-red\" (valid: bear-red, "},
      {"_RYGYBRB_", "_RYGYBRQ_", " unknown sign \"Q\" (valid: "},
      {"_RYGYBRB_", "_RYGYBRB", " the board needs 8 rows of 9 signs"},
      {"moves: 16\n", "", " missing keys: moves"},
  };
  for (size_t i = 0; i < std::size(slips); ++i) {
    const auto& [from, to, message] = slips[i];
    std::string drawing = _shipped;
    // Stops if the shipped level no longer contains the text, since replace would throw at npos.
    ASSERT_NE(drawing.find(from), drawing.npos) << from;
    Draw(std::to_string(i), drawing.replace(drawing.find(from), from.size(), to));
  }
  const std::string printed = Run();
  for (size_t i = 0; i < std::size(slips); ++i)
    EXPECT_THAT(printed, HasSubstr(std::to_string(i) + ".txt:" + slips[i].Message));
  EXPECT_FALSE(fs::exists(_folder / "bundle"));
}

TEST_F(MakeLevels, WritesIntoABundle) {
  Draw("new", _shipped);
  EXPECT_THAT(Run(), HasSubstr("bundle/Universes/Levels/Level_new.json"));
  const std::string level =
      TextResources::ReadFile(_folder / "bundle/Universes/Levels/Level_new.json").value_or("");
  EXPECT_THAT(level, HasSubstr("\"UniqueIdentifier\": \"new\""));
}
