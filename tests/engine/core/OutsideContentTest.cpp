#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/art/Image.h"
#include "engine/audio/SoundCheck.h"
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
  for (const std::string& bad :
       {std::string(), good.substr(0, 20), good.substr(0, good.size() - 12), Changed(good, 16, "\x7f"),
        "GIF89a" + good, good.substr(0, good.size() / 2)}) {
    EXPECT_FALSE(Image::Decode(bad)) << bad.size();
  }
}

TEST_F(OutsideContentTest, BrokenSoundsAreNotUnpacked) {
  const std::string wav(
      "RIFF\x24\0\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\x40\x1f\0\0\x40\x1f\0\0\x01\0\x08\0data\0\0\0\0", 44);
  EXPECT_TRUE(IsSound(wav));
  EXPECT_FALSE(IsSound(Changed(wav, 32, std::string(1, '\0')))) << "frames of no bytes";
  EXPECT_FALSE(IsSound(Changed(wav, 20, "\x11"))) << "packed";
  EXPECT_FALSE(IsSound(wav + std::string(8000 * 601, '\0'))) << "too long";

  const std::string ogg = TextResources::ReadFile("data/sounds/big-word-1.ogg").value_or("");
  EXPECT_TRUE(IsSound(ogg));
  EXPECT_FALSE(IsSound(ogg.substr(0, 40)));
  EXPECT_FALSE(IsSound(Changed(ogg, 28 + 12, std::string("\x01\0\0\0", 4)))) << "one sample a second";
  EXPECT_FALSE(IsSound(ogg + ogg)) << "a second stream";
  // Pages that consist of one-byte packets.
  const std::string page = std::string("OggS") + std::string(22, '\0') + "\xff" + std::string(255, '\x01');
  std::string small = ogg;
  for (int i = 0; i < 200; ++i) small += page + std::string(255, '\0');
  EXPECT_FALSE(IsSound(small));
}

TEST_F(OutsideContentTest, TemplatesThatUseThemselvesEnd) {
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
