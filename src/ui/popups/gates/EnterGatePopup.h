#pragma once

#include "presentation/popups/Popup.h"
#include "ui/popups/gates/GateLevelSelectView.h"
#include "ui/popups/gates/GateTruckView.h"

class DebugLevelView;
class GateNodeButton;
class GateNodeProfile;
class WorldProfile;

/// A gate with its three bosses: the way to the next one, or past him for a price. Whenever a boss was beaten
/// or skipped, the truck first drives on to the next. The template has to hide it behind other popups, since
/// it starts that anew each time it comes into sight.
class EnterGatePopup : public Popup {
 public:
  static constexpr const char* ClassName = "EnterGatePopup";

  Handle<Button> SkipButton, EnterLevelButton;
  Handle<EngineObject> EnterLevelButtonContainer;
  /// Holds the marks and the lines between them.
  Handle<EngineObject> LevelSelectContainer;
  Handle<GateLevelSelectView> ExampleLevelSelectView;
  Handle<EngineObject> ExampleLineView;
  Handle<GateTruckView> Truck;
  /// In developers' builds.
  Handle<DebugLevelView> DebugView;
  std::vector<Handle<GateLevelSelectView>> GateLevelViews;
  /// Once, when the truck has arrived; for tutorials.
  Action OnAnimationEndAction;
  std::shared_ptr<::WorldProfile> WorldProfile;
  std::shared_ptr<::GateNodeProfile> GateNodeProfile;
  Handle<::GateNodeButton> GateNodeButton;
  /// A tutorial uses the popup.
  bool IsSkipButtonSpeciallyDisabled = false;

  void Describe(Fields& fields) override;
  void PopulateWithLevel(std::shared_ptr<::GateNodeProfile> nodeProfile,
                         std::shared_ptr<::WorldProfile> world, Handle<::GateNodeButton> button);
  void OnStart() override;
  void Clean() override;
  void PrepareForTutorials() override;
  void CleanupFromTutorials() override;

  void EnterNextLevel();
  void RespondToSkip();
  int GetDefeatedLevels() const;
  /// The truck is about to drive on.
  static bool WillAnimateTruck();
  static bool IsAllowedToSkip(int numberDefeated) { return numberDefeated < 2; }
  /// Null when there is none.
  GateLevelSelectView* GetGateLevelView(int index) const;

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDisable() override { _hasAppeared = false; }

 private:
  void RefreshGates(int truckPosition, int numberDefeated);
  // The parts of the truck's way.
  void AnimateTruckToLevel();
  void DriveFrom(int finished);
  void UnlockLevel(int index);
  Vec2 PositionOf(int index) const;

  bool _hasAppeared = false;
};
