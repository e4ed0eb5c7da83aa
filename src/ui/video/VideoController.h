#pragma once

#include <functional>

#include "engine/core/EngineObject.h"
#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"

class AudioSource;
class VideoPlayer;

/// The templates of the game's films, by key. Part of a content pack, or of the scene that shows them.
class VideoContent : public Component {
 public:
  static constexpr const char* ClassName = "VideoContent";
  SerializedPrefabDictionary Paths;

  void Describe(Fields& fields) override { fields("Paths", Paths); }
  /// Null when there is none.
  std::shared_ptr<ObjectTemplate> LoadVideoPrefab(const std::string& key) const { return Paths.Get(key); }
};

/// A film with its soundtrack. With both buttons it takes two taps to skip it.
class VideoController : public Component {
 public:
  static constexpr const char* ClassName = "VideoController";
  using DoneAction = std::function<void(bool didSkip)>;

  Handle<VideoPlayer> Player;
  Handle<AudioSource> Audio;
  /// A tap anywhere shows the other one, which skips.
  Handle<Button> SkipEnableBtn, SkipDirectBtn;
  std::function<void()> OnStart;
  DoneAction OnDoneWithDidSkip;

  /// Null when the template is no film.
  static VideoController* DisplayVideo(const ObjectTemplate& prefab, EngineObject& container,
                                       std::function<void()> onStart, DoneAction onDoneWithDidSkip);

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

/// Shows the film that tells how it all began.
class CinematicVideoActivator {
 public:
  /// After a fresh install, and after an update that changed the first or second part of the version.
  static bool ShouldShowAtStartup();
  static bool IsPlaying();
  /// Without content of its own the caller gets that of the game's packs. The action only comes when a film
  /// was shown.
  static bool Show(EngineObject& container, const VideoContent* videoContent, std::function<void()> onStop);

 private:
  static inline Handle<VideoController> _activeCinematic;
};
