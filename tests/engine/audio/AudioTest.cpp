#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/audio/AudioOutput.h"
#include "engine/audio/Limiter.h"
#include "engine/core/Engine.h"
#include "engine/resources/Resources.h"

namespace {

/// Half a second of silence, as a sound file has it.
void WriteSound(const std::filesystem::path& file) {
  const uint32_t rate = 8000, size = rate / 2;
  std::string bytes = "RIFF";
  const auto add = [&](uint32_t number, int count) {
    for (int i = 0; i < count; ++i) bytes += static_cast<char>(number >> (8 * i));
  };
  add(36 + size, 4);
  bytes += "WAVEfmt ";
  add(16, 4);
  add(1, 2);
  add(1, 2);
  add(rate, 4);
  add(rate, 4);
  add(1, 2);
  add(8, 2);
  bytes += "data";
  add(size, 4);
  bytes.append(size, static_cast<char>(0x80));
  std::filesystem::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << bytes;
}

TEST(Audio, KeepsTimeWithoutASoundCard) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "game-audio-test";
  WriteSound(folder / "sounds/beep.wav");
  std::ofstream(folder / "sounds/broken.wav") << "no sound";
  EngineOptions options;
  options.DataFolder = folder.string();
  options.FixedFrameTime = 0.1f;
  options.IsHeadless = true;
  Engine engine(options);
  AudioOutput::Install(engine);
  EXPECT_EQ(engine.GetResources().Load<AudioClip>("broken"), nullptr);

  const auto clip = engine.GetResources().Load<AudioClip>("beep");
  ASSERT_TRUE(clip);
  EXPECT_NEAR(clip->Length(), 0.5, 0.01);
  auto& source = engine.Create("Source").AddComponent<AudioSource>();
  source.Play();
  EXPECT_FALSE(source.IsPlaying()) << "nothing to play";
  source.Clip = clip;
  source.Play();
  source.PlayOneShot(clip);
  for (int i = 0; i < 3; ++i) engine.RunFrame();
  EXPECT_TRUE(source.IsPlaying());
  for (int i = 0; i < 4; ++i) engine.RunFrame();
  EXPECT_FALSE(source.IsPlaying());

  source.IsLooping = true;
  source.Play();
  for (int i = 0; i < 20; ++i) engine.RunFrame();
  EXPECT_TRUE(source.IsPlaying());
  source.Object().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
  std::filesystem::remove_all(folder);
}

}  // namespace

/// Each sound is given in shares of the loudest that can be played.
TEST(Limiter, KeepsWhatIsTooLoudInBoundsAndLeavesTheRest) {
  struct Case {
    const char* Name;
    float (*Sound)(int sample);
    int Loudest;
  };
  const Case cases[] = {
      {"a quiet tone", [](int i) { return 0.3f * std::sin(static_cast<float>(i) * 0.1f); }, 9830},
      {"a loud tone", [](int i) { return 2.5f * std::sin(static_cast<float>(i) * 0.1f); }, 31000},
      {"clicks of one sample", [](int i) { return i % 700 == 0 ? 3 : 0.1f; }, 31000},
      {"a louder one in the wake of a loud one",
       [](int i) { return i % 2000 < 100   ? 1.5f
                          : i % 2000 < 150 ? 3
                                           : 0.0f; }, 31000},
  };
  for (const Case& each : cases) {
    Limiter limiter;
    int loudest = 0;
    for (int i = 0; i < 44100; ++i) {
      const auto mixed = static_cast<int16_t>(each.Sound(i) * Limiter::MixLevel * 32767);
      int16_t pair[] = {mixed, mixed};
      limiter.Run(pair, 1);
      loudest = std::max(loudest, std::abs(pair[0]));
    }
    EXPECT_NEAR(loudest, each.Loudest, 300) << each.Name;
  }
}
