#pragma once

#include <functional>

#include "engine/video/VideoPlayer.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

/// The window of the ad library, over everything that the game shows: a film with a countdown. Who leaves
/// before its end is asked first.
class AdFilm : public Component {
 public:
  static constexpr const char* ClassName = "AdFilm";

  Handle<VideoPlayer> Film;
  Handle<Label> Countdown;
  /// Leaves. Its mark is seen from the film's end on; before, the countdown stands in its place.
  Handle<Button> CloseButton;
  Handle<EngineObject> CloseMark;
  /// Asks whether the player means it.
  Handle<EngineObject> Question;
  Handle<Button> StayButton, LeaveButton;

  double Length = 6;
  /// For a reward; otherwise nobody is asked.
  bool IsRewarded = false;
  std::function<void()> OnSeen, OnClosed;

  void Describe(Fields& fields) override;
  void Close();
  /// Asks first when a reward would be lost.
  void Leave();

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  double _seen = 0;
  Subscription _backKey;
};
