#pragma once

#include "presentation/popups/Popup.h"
#include "ui/popups/gates/GateLevelSelectView.h"
#include "ui/popups/gates/GateTruckView.h"

class DebugLevelView;
class GateNodeButton;
class GateNodeProfile;
class WorldProfile;

/// Popup of a gate with its three bosses. The player can play against the next boss or, except for the last
/// one, skip it. Afterwards the truck drives to the following boss. The drive starts when this popup appears,
/// so the popup must be hidden while the skip popup is open: `AllowsDisplayBehindOtherPopups` must be off.
class EnterGatePopup : public Popup {
 public:
  static constexpr const char* ClassName = "EnterGatePopup";

  Handle<Button> SkipButton, EnterLevelButton;
  Handle<EngineObject> EnterLevelButtonContainer;
  /// Contains the boss icons and the lines between them.
  Handle<EngineObject> LevelSelectContainer;
  Handle<GateLevelSelectView> ExampleLevelSelectView;
  Handle<EngineObject> ExampleLineView;
  Handle<GateTruckView> Truck;
  /// Only in debug builds.
  Handle<DebugLevelView> DebugView;
  std::vector<Handle<GateLevelSelectView>> GateLevelViews;
  /// Called once, when the truck has arrived and the next boss is unlocked. For tutorials.
  Action OnAnimationEndAction;
  std::shared_ptr<::WorldProfile> WorldProfile;
  std::shared_ptr<::GateNodeProfile> GateNodeProfile;
  Handle<::GateNodeButton> GateNodeButton;
  /// Set while a tutorial uses the popup.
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
  /// Returns whether the truck will move.
  static bool WillAnimateTruck();
  static bool IsAllowedToSkip(int numberDefeated) { return numberDefeated < 2; }
  /// Returns null if there is none.
  GateLevelSelectView* GetGateLevelView(int index) const;

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDisable() override { _hasAppeared = false; }

 private:
  void RefreshGates(int truckPosition, int numberDefeated);
  // AnimateTruckToLevel, DriveFrom and UnlockLevel are the steps of the truck's animation.
  void AnimateTruckToLevel();
  void DriveFrom(int finished);
  void UnlockLevel(int index);
  Vec2 PositionOf(int index) const;

  bool _hasAppeared = false;
};
