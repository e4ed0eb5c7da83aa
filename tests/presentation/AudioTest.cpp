/*
 * Drives the audio manager through its static calls and checks the clip, volume and mute state of
 * its players. The fixture builds a small sound pack in the test's folder, instantiates the
 * manager from a template and runs frames until its loader has finished, so a test can play an id
 * at once. Fades and ducking need time to pass, so the tests run a number of frames between a
 * request and its check. The last two tests look at which audio id a button or toggle picks for a
 * click.
 */
#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/ComponentClasses.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "presentation/PresentationComponents.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/controls/ClickyButton.h"

using Audio = BaseAudioManager;

namespace {

/// Frames take 0.1 s, longer than the time for which a repeated sound is suppressed.
class AudioTest : public EngineTest {
 protected:
  AudioTest() {
    // The component classes are registered before the template is instantiated, because its JSON
    // names AudioManager and AudioContentPack.
    AudioOutput::Install(*Game);
    AddPresentationComponents(Game->GetClasses());
    std::filesystem::create_directories(Folder / "data/sounds");
    for (const char* name : {"match-1", "match-2", "music-map", "music-level", "win"}) {
      std::filesystem::copy(fmt::format("{}/data/sounds/{}.ogg", GAME_SOURCE_FOLDER, name),
                            Folder / "data/sounds");
    }
    // The id "tier" is declared twice. The tests expect its sounds to be match-1 and match-2, so
    // the first entry has to win over the later one with "win".
    Write("templates/sounds.json", R"({"Components": {"AudioContentPack": {"AudioConfig": [
      {"AudioIDString": "tier", "AudioType": "PickOneByNumber", "AudioSourceName": "voice",
       "AssetList": [{"Asset": "match-1"}, {"Asset": "match-2"}]},
      {"AudioIDString": "tier", "AssetList": [{"Asset": "win"}]},
      {"AudioIDString": "fanfare", "AudioSourceName": "voice", "MusicDuckSeconds": 0.5, "AssetList": [{"Asset": "win"}]},
      {"AudioIDString": "a", "AudioType": "SingleLooping", "AudioSourceName": "music", "AssetList": [{"Asset": "music-map"}]},
      {"AudioIDString": "b", "AudioType": "SingleLooping", "AudioSourceName": "music", "AssetList": [{"Asset": "music-level"}]},
      {"AudioIDString": "c", "AudioType": "SingleLooping", "AudioSourceName": "music", "AssetList": [{"Asset": "win"}]}]}}})");
    Write("templates/audio.json", R"({"Name": "Audio", "Components": {"AudioManager": {"AvailablePacks": [
      {"EnabledScenes": ["_global_"], "Contents": [{"Path": "sounds", "WillInstantiatePrefabOnLoad": true}]}]}}})");
    Game->GetResources().Load<ObjectTemplate>("audio")->Instantiate();
    Game->Run(1);
    Manager = Audio::Instance();
    while (!Manager->Loader->CheckIsFinishedLoading()) Game->Run(1);
  }
  // The key is the AudioSourceName, followed by an underscore and the tag if the sound was played
  // with one, as in "voice_guest". The result is empty both for a source without a clip and for
  // one that has stopped.
  std::string Playing(const char* key) {
    const AudioSource& source = Manager->GetPlayer(key);
    return source.Clip && source.IsPlaying() ? source.Clip->ResourceName : "";
  }
  /// Names and volumes of the playing music.
  std::string Music() {
    std::string heard;
    // Matches every key that contains "music", so a second source that is still fading out is
    // listed as well and makes the comparison fail. Each entry ends with a space, which the
    // expected strings repeat.
    for (const auto& [key, source] : Manager->GetPlayers()) {
      if (key.find("music") != key.npos && source->IsPlaying()) {
        heard += fmt::format("{} {:.1f} ", source->Clip->ResourceName, source->Volume);
      }
    }
    return heard;
  }
  Audio* Manager;
};

}  // namespace

TEST_F(AudioTest, OnlyTheNewestMusicStaysAfterQuickChanges) {
  EXPECT_TRUE(Audio::PlayAudio("a"));
  EXPECT_TRUE(Manager->GetPlayer("music").IsMuted) << "nothing is heard before the settings are known";
  Audio::EnsureMusicAlignsWithSetting();
  Audio::MuteAnyGameSoundForVideoAdDisplay();
  Audio::UnMuteAnyGameSoundForVideoAdDisplay();
  EXPECT_FALSE(Manager->GetPlayer("music").IsMuted) << "after a video";
  Game->Run(12);
  EXPECT_EQ(Music(), "music-map 1.0 ");
  // The change to "b" gets only 0.5 s before "c" replaces it. After another 1.2 s nothing of the
  // first two pieces may be heard.
  Audio::PlayAudio("b");
  Game->Run(5);
  Audio::PlayAudio("c");
  Game->Run(12);
  EXPECT_EQ(Music(), "win 1.0 ");
  EXPECT_EQ(Playing("music"), "win");
  EXPECT_EQ(Manager->GetPlayers().size(), 3u) << "no source is left behind";
  // The same music is wanted again 0.5 s after its stop. What remains of the stop must not silence
  // the new request.
  Audio::StopMusic("c");
  Game->Run(5);
  Audio::PlayAudio("c");
  Game->Run(12);
  EXPECT_EQ(Music(), "win 1.0 ");
  Audio::StopAllMusic();
  Game->Run(12);
  EXPECT_EQ(Music(), "");
}

TEST_F(AudioTest, TheMusicStepsBackForAFanfareAndReturns) {
  Audio::PlayAudio("a");
  Audio::EnsureMusicAlignsWithSetting();
  Game->Run(12);
  // The fanfare plays on "voice", so Music() doesn't list it. Its MusicDuckSeconds is 0.5: after
  // 0.3 s the music is down at 0.4, and after 1.5 s it is back at 1.0.
  Audio::PlayAudio("fanfare");
  Game->Run(3);
  EXPECT_EQ(Music(), "music-map 0.4 ");
  Game->Run(12);
  EXPECT_EQ(Music(), "music-map 1.0 ");
}

TEST_F(AudioTest, ANumberChoosesFromTheSeriesOnceAtATime) {
  EXPECT_FALSE(Audio::PlayAudio("unknown"));
  Audio::PlayAudio("tier");
  EXPECT_EQ(Playing("voice"), "") << "no number, no sound";
  // Numbers outside the series are limited to its ends: -3 gives match-1 and 99 gives match-2. The
  // second call comes in the same frame and is suppressed, so match-1 keeps playing.
  Audio::PlayAudio("tier", "", -3);
  Audio::PlayAudio("tier", "", 99);
  EXPECT_EQ(Playing("voice"), "match-1");
  Audio::PlayAudio("tier", "guest", 99);
  EXPECT_EQ(Playing("voice_guest"), "match-2") << "a tag has a source of its own";
  // Two frames are 0.2 s, enough for the repeated id to be accepted again.
  Game->Run(2);
  Audio::PlayAudio("tier", "", 99);
  EXPECT_EQ(Playing("voice"), "match-2");
  Audio::ClosePlayerWithUniqueTag("guest");
  EXPECT_FALSE(Manager->GetPlayers().Contains("voice_guest"));
  Game->Run(2);
  EXPECT_TRUE(Audio::Instance());
}

TEST_F(AudioTest, ButtonsTakeTurnsWithTheirTwoSounds) {
  // This button belongs to no object and has no triggers set, and must still answer with the
  // default id.
  ClickyButton button;
  EXPECT_EQ(button.GetAudioId(), "ui_click");
  auto& shown = Game->Create("Button").AddComponent<ClickyButton>();
  shown.OptionalAudioTrigger = "on";
  shown.OptionalSecondaryAudioTrigger = "off";
  std::string heard;
  for (int i = 0; i < 3; ++i) {
    shown.HandleClick();
    // The id is read after the click, so it names the sound of the click just handled: "on" for
    // the first, "off" for the second, then "on" again.
    heard += shown.GetAudioId() + " ";
  }
  EXPECT_EQ(heard, "on off on ");
}

TEST_F(AudioTest, AToggleThatIsPutBackAtOnceOnlyClicks) {
  auto& toggle = Game->Create("Toggle").AddComponent<ClickyToggle>();
  // Both triggers are ids that play on the "music" source, so either of them would show up in
  // Playing("music").
  toggle.OptionalAudioTrigger = "a";
  toggle.OptionalSecondaryAudioTrigger = "c";
  // The listener switches the toggle off again while the click is still being reported, so neither
  // trigger may sound.
  const Subscription offer = toggle.Changed.Listen([&](bool) { toggle.SetOn(false); });
  toggle.HandleClick();
  EXPECT_EQ(Playing("music"), "");
}
