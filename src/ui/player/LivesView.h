#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

class PlayerManager;

/// Shows the player's lives and the time until the next one. If lives are missing, a tap offers more.
class LivesView : public Component {
 public:
  static constexpr const char* ClassName = "LivesView";
  enum class LivesState { Regenerating = 0, Full = 1, InfiniteUse = 2 };

  Handle<Button> Btn;
  /// Shown while the view can be pressed.
  Handle<EngineObject> ButtonContainer;
  Handle<EngineObject> InfiniteLivesContainer;
  Handle<Label> InfiniteLivesTimer, TimerLbl, AmountLbl, FullLbl;

  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  static PlayerManager& Player();
  static LivesState GetState();
  void ShowState(LivesState state);
  void RefreshAmount();
  void ShowTimeToNextLife();
};
