#pragma once

#include <functional>

#include "engine/video/VideoPlayer.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

/// The ad library's full-screen window: a video with a countdown. Closing a rewarded video early requires a
/// confirmation.
class AdFilm : public Component {
 public:
  static constexpr const char* ClassName = "AdFilm";

  Handle<VideoPlayer> Film;
  Handle<Label> Countdown;
  /// Its icon appears at the end of the video; until then the countdown is shown there.
  Handle<Button> CloseButton;
  Handle<EngineObject> CloseMark;
  /// Asks for confirmation.
  Handle<EngineObject> Question;
  Handle<Button> StayButton, LeaveButton;

  double Length = 6;
  /// The video is watched for a reward. Without one there is no confirmation.
  bool IsRewarded = false;
  std::function<void()> OnSeen, OnClosed;

  void Describe(Fields& fields) override;
  void Close();
  /// Closes the window. Asks for confirmation first if a reward would be lost.
  void Leave();

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  double _seen = 0;
  Subscription _backKey;
};
