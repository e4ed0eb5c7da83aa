/*
 * Plays generated sounds through the engine and checks what comes out, first by the state of the
 * source, then by the samples that SDL's disk driver writes to a file, and at last by running the
 * limiter alone. AudibleTest sets SDL's environment variables before it installs the output, Play
 * starts a source, Listen runs frames until enough sound was written, and Heard reads the file
 * back. The disk tests take real time and compare with tolerances, because sound and frames don't
 * advance in the same steps.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <numbers>
#include <thread>

#include "TestFolder.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/Limiter.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/Resources.h"

namespace {

constexpr uint32_t Rate = 8000;
constexpr double Pi = std::numbers::pi;

/// Writes a sound file with these samples.
void WriteSound(const std::filesystem::path& file, const std::string& samples) {
  const uint32_t rate = Rate, size = static_cast<uint32_t>(samples.size());
  std::string bytes = "RIFF";
  const auto add = [&](uint32_t number, int count) {
    for (int i = 0; i < count; ++i) bytes += static_cast<char>(number >> (8 * i));
  };
  // Between this field and the samples lie 36 bytes: 4 for WAVE, 24 for the format and 8 for the
  // header of the data. For 4000 samples the field is 4036.
  add(36 + size, 4);
  bytes += "WAVEfmt ";
  add(16, 4);
  add(1, 2);
  add(1, 2);
  add(rate, 4);
  // One channel of one byte makes the bytes per second equal to the rate.
  add(rate, 4);
  add(1, 2);
  add(8, 2);
  bytes += "data";
  add(size, 4);
  bytes += samples;
  std::filesystem::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << bytes;
}

// Half a second. Samples of 8 bits are unsigned, so 0x80 is the middle and 0 would be the lowest
// peak.
const std::string Silence(Rate / 2, static_cast<char>(0x80));

TEST(Audio, KeepsTimeWithoutASoundCard) {
  const std::filesystem::path folder = MakeTestFolder();
  WriteSound(folder / "sounds/beep.wav", Silence);
  EngineOptions options;
  options.DataFolder = folder.string();
  options.FixedFrameTime = 0.1f;
  options.IsHeadless = true;
  Engine engine(options);
  AudioOutput::Install(engine);
  const auto clip = engine.GetResources().Load<AudioClip>("beep");
  ASSERT_TRUE(clip);
  EXPECT_NEAR(clip->Length(), 0.5, 0.01);
  auto& source = engine.Create("Source").AddComponent<AudioSource>();
  source.Play();
  EXPECT_FALSE(source.IsPlaying()) << "nothing to play";
  source.Clip = clip;
  source.Play();
  source.PlayOneShot(clip);
  // The clip lasts 0.5 s: after 3 frames of 0.1 s it still plays, and after 7 it is over.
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
}

/// SDL writes the mixed sound to a file.
class AudibleTest : public testing::Test {
 protected:
  AudibleTest() {
    std::filesystem::create_directories(Folder / "sounds");
    setenv("SDL_DISKAUDIOFILE", _file.c_str(), 1);
    Open("disk");
  }
  ~AudibleTest() override {
    _engine.reset();
    unsetenv("SDL_AUDIODRIVER");
    unsetenv("SDL_DISKAUDIOFILE");
  }
  void Open(const char* driver) {
    // The old engine has to be gone before the new one starts, and the driver has to be set before
    // Install.
    _engine.reset();
    setenv("SDL_AUDIODRIVER", driver, 1);
    EngineOptions options;
    options.DataFolder = Folder.string();
    _engine = std::make_unique<Engine>(options);
    AudioOutput::Install(*_engine);
  }
  AudioSource* Play(const char* name, bool isLooping = true, AudioSource* leader = nullptr) {
    auto& source = _engine->Create(name).AddComponent<AudioSource>();
    source.Clip = _engine->GetResources().Load<AudioClip>(name);
    source.IsLooping = isLooping;
    source.InStepWith = leader;
    source.Play();
    return &source;
  }
  void Listen(double seconds) {
    // A frame of output has two samples of 2 bytes. The goal counts from the present size, so
    // calls add up: 0.7 s are 30870 frames or 123480 more bytes. After 10000 rounds, at least 50
    // s, the loop gives up.
    const auto wanted = std::filesystem::file_size(_file) + static_cast<uintmax_t>(seconds * OutputRate) * 4;
    for (int i = 0; i < 10000 && std::filesystem::file_size(_file) < wanted; ++i) {
      _engine->RunFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }
  /// The left side of the sound since the device was opened.
  std::vector<int> Heard() const {
    std::ifstream file(_file, std::ios::binary);
    std::vector<int> samples;
    for (int16_t pair[2]; file.read(reinterpret_cast<char*>(pair), sizeof pair);) samples.push_back(pair[0]);
    return samples;
  }

  static constexpr int OutputRate = 44100;
  const std::filesystem::path Folder = MakeTestFolder();

  std::unique_ptr<Engine> _engine;

 private:
  const std::string _file = Folder / "heard";
};

/// Mixes a song with a positive peak every half second and a tune with a negative peak in the middle of each
/// quarter second. The tune starts later, in step with the song.
TEST_F(AudibleTest, ALoopBeginsInStepWithAnother) {
  std::string song = Silence, tune = Silence.substr(0, Rate / 4);
  // Peaks of 40 samples last 5 ms; 0xF0 lies 112 above the middle and 0x10 as far below it, so the
  // two sounds can be told apart in the mix.
  song.replace(0, 40, 40, static_cast<char>(0xF0));
  tune.replace(Rate / 8, 40, 40, static_cast<char>(0x10));
  WriteSound(Folder / "sounds/song.wav", song);
  WriteSound(Folder / "sounds/tune.wav", tune);
  AudioSource* leader = Play("song");
  // 0.7 s is no multiple of the tune's 0.25 s, so a tune that counted from its own start would
  // have its peaks elsewhere.
  Listen(0.7);
  Play("tune", true, leader);
  Listen(1);

  std::vector<int> ups, downs;
  int last = 0, at = 0;
  for (const int sample : Heard()) {
    if (sample > 8000 && last <= 8000) ups.push_back(at);
    if (sample < -8000 && last >= -8000) downs.push_back(at);
    last = sample;
    ++at;
  }
  ASSERT_GT(ups.size(), 2u);
  ASSERT_GT(downs.size(), 2u);
  // A quarter of a second has 11025 samples, and the tune's peak belongs in the middle, at 5512.
  for (const int down : downs) EXPECT_NEAR((down - ups[0]) % (OutputRate / 4), OutputRate / 8, 20) << down;
}

TEST_F(AudibleTest, StoppingASoundCausesNoClick) {
  std::string tone = Silence;
  for (size_t i = 0; i < tone.size(); ++i)
    tone[i] =
        static_cast<char>(128 + std::lround(100 * std::sin(static_cast<double>(i) * 2 * Pi * 50 / Rate)));
  WriteSound(Folder / "sounds/tone.wav", tone);
  AudioSource* source = Play("tone");
  // 50 Hz for 0.505 s are 25.25 periods, which aims the stop at a crest, where a sudden end would
  // jump furthest.
  Listen(0.505);
  source->Stop();
  Listen(0.3);
  const std::vector<int> heard = Heard();
  EXPECT_GT(std::ranges::max(heard), 20000);
  EXPECT_EQ(heard.back(), 0);
  // The steps of the tone itself are up to 180, and its 8 bits add some noise.
  for (size_t i = 1; i < heard.size(); ++i) ASSERT_LT(std::abs(heard[i] - heard[i - 1]), 600) << i;
}

/// The song has a peak after 1.2 s.
TEST_F(AudibleTest, ASongContinuesAfterTheDeviceWasLost) {
  std::string song = Silence + Silence + Silence;
  song.replace(Rate * 12 / 10, 40, 40, static_cast<char>(0xF0));
  WriteSound(Folder / "sounds/song.wav", song);
  Play("song", false);
  const double start = _engine->Time().UnscaledNow;
  Listen(0.3);
  SDL_Event removed{};
  removed.type = SDL_AUDIODEVICEREMOVED;
  removed.adevice.which = 2;
  SDL_PushEvent(&removed);
  // Opens the device again.
  _engine->RunFrame();
  // Reopening begins the file anew, so the peak is due after what was left of the 1.2 s. With 0.3
  // s played that is 0.9 s; a song that began again would need 1.2 s, which is outside the
  // tolerance.
  const double rest = 1.2 - (_engine->Time().UnscaledNow - start);
  Listen(rest + 0.3);
  const std::vector<int> heard = Heard();
  const auto peak = std::ranges::find_if(heard, [](int sample) { return sample > 8000; });
  EXPECT_NEAR(static_cast<double>(peak - heard.begin()) / OutputRate, rest, 0.15);
}

/// The search follows a change of scenes, but not within the first two seconds.
TEST_F(AudibleTest, FindsADeviceThatWasMissingAtTheStart) {
  std::filesystem::create_directories(Folder / "scenes");
  std::ofstream(Folder / "scenes/Map.json") << "{}";
  std::string song = Silence;
  song.replace(0, 40, 40, static_cast<char>(0xF0));
  WriteSound(Folder / "sounds/song.wav", song);
  Open("missing");
  Play("song");
  std::this_thread::sleep_for(std::chrono::milliseconds(2100));
  setenv("SDL_AUDIODRIVER", "disk", 1);
  _engine->GetScenes().Load("Map");
  // The change of scenes destroyed the first source, so the song needs a new one.
  Play("song");
  Listen(0.6);
  EXPECT_GT(std::ranges::max(Heard()), 8000);
}

}  // namespace

/// `Sound` returns amplitudes relative to full scale; `Loudest` is a 16-bit sample.
TEST(Limiter, LimitsLoudSoundAndKeepsTheRest) {
  struct Case {
    const char* Name;
    float (*Sound)(int sample);
    int Loudest;
  };
  // 0.3 of full scale has to pass unchanged: 0.3 * 32767 = 9830. The louder sounds must end near
  // 28500.
  const Case cases[] = {
      {"a quiet tone", [](int i) { return 0.3f * std::sin(static_cast<float>(i) * 0.1f); }, 9830},
      {"a loud tone", [](int i) { return 2.5f * std::sin(static_cast<float>(i) * 0.1f); }, 28500},
      {"clicks of one sample", [](int i) { return i % 700 == 0 ? 3 : 0.1f; }, 28500},
      {"a louder one in the wake of a loud one",
       [](int i) { return i % 2000 < 100   ? 1.5f
                          : i % 2000 < 150 ? 3
                                           : 0.0f; }, 28500},
  };
  for (const Case& each : cases) {
    Limiter limiter;
    int loudest = 0;
    for (int i = 0; i < 44100; ++i) {
      // Mixing at MixLevel leaves room in 16 bits for amplitudes above 1.
      const auto mixed = static_cast<int16_t>(each.Sound(i) * Limiter::MixLevel * 32767);
      int16_t pair[] = {mixed, mixed};
      limiter.Run(pair, 1);
      loudest = std::max(loudest, std::abs(pair[0]));
    }
    EXPECT_NEAR(loudest, each.Loudest, 300) << each.Name;
  }
}
