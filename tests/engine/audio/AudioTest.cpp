#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/audio/AudioOutput.h"
#include "engine/audio/Limiter.h"
#include "engine/core/Engine.h"
#include "engine/resources/Resources.h"

namespace {

constexpr uint32_t Rate = 8000;

/// Writes a sound file with these samples.
void WriteSound(const std::filesystem::path& file, const std::string& samples) {
  const uint32_t rate = Rate, size = static_cast<uint32_t>(samples.size());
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
  bytes += samples;
  std::filesystem::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << bytes;
}

const std::string Silence(Rate / 2, static_cast<char>(0x80));

TEST(Audio, KeepsTimeWithoutASoundCard) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "game-audio-test";
  WriteSound(folder / "sounds/beep.wav", Silence);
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

/// Mixes a song with a positive peak every half second and a tune with a negative peak in the middle of each
/// quarter second. The tune starts later, in step with the song.
TEST(Audio, ALoopBeginsInStepWithAnother) {
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("game-step-" + std::to_string(getpid()));
  std::string song = Silence, tune = Silence.substr(0, Rate / 4);
  song.replace(0, 40, 40, static_cast<char>(0xF0));
  tune.replace(Rate / 8, 40, 40, static_cast<char>(0x10));
  WriteSound(folder / "sounds/song.wav", song);
  WriteSound(folder / "sounds/tune.wav", tune);
  const std::string heard = folder / "heard";
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
  {
    EngineOptions options;
    options.DataFolder = folder.string();
    Engine engine(options);
    AudioOutput::Install(engine);
    const auto play = [&](const char* name, AudioSource* leader) {
      auto& source = engine.Create(name).AddComponent<AudioSource>();
      source.Clip = engine.GetResources().Load<AudioClip>(name);
      source.IsLooping = true;
      source.InStepWith = leader;
      source.Play();
      return &source;
    };
    const auto listen = [&](double seconds) {
      const auto wanted = std::filesystem::file_size(heard) + static_cast<uintmax_t>(seconds * 44100) * 4;
      for (int i = 0; i < 10000 && std::filesystem::file_size(heard) < wanted; ++i) {
        engine.RunFrame();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
      }
    };
    AudioSource* leader = play("song", nullptr);
    listen(0.7);
    play("tune", leader);
    listen(1);
  }
  unsetenv("SDL_AUDIODRIVER");
  unsetenv("SDL_DISKAUDIOFILE");
  std::ifstream file(heard, std::ios::binary);
  std::vector<int> ups, downs;
  int16_t last = 0;
  for (int16_t pair[2]; file.read(reinterpret_cast<char*>(pair), sizeof pair); last = pair[0]) {
    const int at = static_cast<int>(file.tellg() / 4);
    if (pair[0] > 8000 && last <= 8000) ups.push_back(at);
    if (pair[0] < -8000 && last >= -8000) downs.push_back(at);
  }
  ASSERT_GT(ups.size(), 2u);
  ASSERT_GT(downs.size(), 2u);
  for (const int at : downs) EXPECT_NEAR((at - ups[0]) % (44100 / 4), 44100 / 8, 20) << at;
  std::filesystem::remove_all(folder);
}

}  // namespace

/// `Sound` returns amplitudes relative to full scale; `Loudest` is a 16-bit sample.
TEST(Limiter, LimitsLoudSoundAndKeepsTheRest) {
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
