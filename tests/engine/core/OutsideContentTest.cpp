/*
 * Gives the engine damaged pictures, templates that use each other, names that climb out of the
 * data folder and a component that throws while it is created. Each must end in a plain failure or
 * a log line rather than a crash or an endless loop. The fixture supplies the engine, its log and
 * the folders.
 */
#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/art/Image.h"
#include "engine/core/Component.h"
#include "engine/core/ComponentClasses.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/resources/TextResources.h"

namespace {

class OutsideContentTest : public EngineTest {
 protected:
  /// A copy with some bytes replaced.
  static std::string Changed(std::string bytes, size_t at, const std::string& with) {
    // Overwrites in place, so the length stays the same as long as the new bytes fit.
    return bytes.replace(at, with.size(), with);
  }
};

class Failing : public Component {
 public:
  static constexpr const char* ClassName = "Failing";
  static inline int Frames = 0;

 protected:
  void OnCreate() override { throw std::runtime_error("its template lacks a part"); }
  void OnFrame() override { ++Frames; }
};

TEST_F(OutsideContentTest, BrokenPicturesAreNone) {
  ASSERT_TRUE((Image{2, 2, std::vector<uint32_t>(4, ~0u)}.SavePng(Folder / "good.png")));
  const std::string good = TextResources::ReadFile(Folder / "good.png").value_or("");
  ASSERT_TRUE(Image::Decode(good));
  // Cutting 12 bytes removes the closing IEND chunk. Offset 16 is the top byte of the width in a
  // PNG header, so 2 becomes 0x7f000002.
  for (const std::string& bad :
       {std::string(), good.substr(0, 20), good.substr(0, good.size() - 12), Changed(good, 16, "\x7f"),
        "GIF89a" + good, good.substr(0, good.size() / 2)}) {
    EXPECT_FALSE(Image::Decode(bad)) << bad.size();
  }
}

TEST_F(OutsideContentTest, TemplatesThatUseThemselvesEnd) {
  // Each level would double the children, so unrolling has to stop at the circle; the template
  // itself still loads.
  Write("templates/a.json", R"({"Children": [{"Use": "b"}, {"Use": "b"}]})");
  Write("templates/b.json", R"({"Children": [{"Use": "a"}, {"Use": "a"}]})");
  EXPECT_TRUE(Game->GetResources().Load<ObjectTemplate>("a"));
  EXPECT_THAT(Log->Lines, testing::Contains(testing::HasSubstr("in a circle")));
}

TEST_F(OutsideContentTest, NamesDoNotLeadOutOfTheData) {
  Write("inside.json", "1");
  std::ofstream(Folder / "outside.json") << "2";
  const Resources& resources = Game->GetResources();
  EXPECT_TRUE(resources.LoadText("inside"));
  EXPECT_FALSE(resources.LoadText("../outside"));
  EXPECT_FALSE(resources.LoadText("x/../../outside"));
  EXPECT_FALSE(resources.LoadText((Folder / "outside").string()));
}

TEST_F(OutsideContentTest, AComponentThatCouldNotBeMadeDoesNotRun) {
  Game->Create("Object").AddComponent<Failing>();
  Game->RunFrame();
  EXPECT_EQ(Failing::Frames, 0);
}

}  // namespace
