#pragma once

#include <functional>

#include "engine/core/EngineObject.h"
#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"

class AudioSource;
class VideoPlayer;

/// Templates of the game's videos by key.
class VideoContent : public Component {
 public:
  static constexpr const char* ClassName = "VideoContent";
  SerializedPrefabDictionary Paths;

  void Describe(Fields& fields) override { fields("Paths", Paths); }
  /// Returns null if there is none.
  std::shared_ptr<ObjectTemplate> LoadVideoPrefab(const std::string& key) const { return Paths.Get(key); }
};

/// A video with its soundtrack. If both buttons exist, skipping takes two taps.
class VideoController : public Component {
 public:
  static constexpr const char* ClassName = "VideoController";
  using DoneAction = std::function<void(bool didSkip)>;

  Handle<VideoPlayer> Player;
  Handle<AudioSource> Audio;
  /// SkipEnableBtn covers the screen and shows SkipDirectBtn, which skips the video.
  Handle<Button> SkipEnableBtn, SkipDirectBtn;
  std::function<void()> OnStart;
  DoneAction OnDoneWithDidSkip;

  /// Returns null if the template isn't a video.
  static VideoController* DisplayVideo(const ObjectTemplate& prefab, EngineObject& container,
                                       std::function<void()> onStart, DoneAction onDoneWithDidSkip);
  /// Loads the video and its soundtrack in the background, so that `DisplayVideo` starts them without delay
  /// within the next 20 seconds.
  static void Prepare(const ObjectTemplate& prefab);

  void Describe(Fields& fields) override;
  void Skip() { Done(true); }
  void Finish() { Done(false); }

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override { SetUpMusic(); }

 private:
  void SetUpMusic();
  void Done(bool didSkip);
  bool _didSetupMusic = false;
};

/// Shows the intro video.
class CinematicVideoActivator {
 public:
  /// Returns true after a new installation, and after an update of the major or minor version.
  static bool ShouldShowAtStartup();
  static bool IsPlaying();
  /// If videoContent is null, uses the one from the content packs. Returns false and doesn't run the action
  /// if there is no intro video.
  static bool Show(EngineObject& container, const VideoContent* videoContent, std::function<void()> onStop);
  /// Call this about a second before `Show`, which otherwise starts with a pause.
  static void Prepare(const VideoContent* videoContent);

 private:
  /// Returns null if there is no intro video.
  static std::shared_ptr<ObjectTemplate> LoadPrefab(const VideoContent* videoContent);
  static inline Handle<VideoController> _activeCinematic;
};
