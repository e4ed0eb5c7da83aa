#pragma once

#include <vector>

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "presentation/views/FacebookProfileImage.h"
#include "presentation/views/StateViewSwitcher.h"
#include "ui/map/BaseNodeButton.h"

/// Appearance of the nodes for a kind of level.
class LevelNodeSettings : public Describable {
 public:
  std::shared_ptr<Sprite> UnlockedImage, LockedImage;
  Color Overlay{0, 0, 0, 0}, Glow{0, 0, 0, 0};

  void Describe(Fields& fields) override;
};

/// A node on the truck's road.
class MainPathNodeButton : public BaseNodeButton {
 public:
  float DelayBetweenStarsActivate = 0.5f, DelayAfterStarsBeforeTruckMove = 0.5f;
  /// The stars of a level, or the locks of a gate.
  std::vector<Handle<Animator>> Stars;
  Handle<UiImage> UnlockedState, LockedState, Overlay, Glow;
  // Friends at this node.
  Handle<EngineObject> FriendsContainer;
  Handle<FacebookProfileImage> FrontFriendImage;
  Handle<EngineObject> SecondFriendFrame, ThirdFriendFrame;
  /// By the id of the level's setup.
  SerializedDictionary<std::shared_ptr<LevelNodeSettings>> NodeSettings;

  void Describe(Fields& fields) override;
  void LoadWithProfiles(std::shared_ptr<::MiniLevelProfile> level, std::shared_ptr<KQWorldProfile> world,
                        std::shared_ptr<::NodeProfile> node, UniverseProgressModule& progress) override;
  bool NodeIsLocked() override;
  bool NodeIsInteractable() override { return !NodeIsLocked(); }

  virtual int StarsEarned() = 0;
  virtual bool ShowStars() = 0;
  /// Shows the earned stars or opened locks one by one.
  virtual void AnimateAchievedStars(Action onCompletion) = 0;

  void Debug_TurnOnAllFriends();

 protected:
  void PrepareAndSetStateAlterations() override;
  std::string GetPressAnimation() override { return State("_PressCurrent"); }
  std::string GetActivateState() const override { return State("_Activate"); }
  /// Middle part of the animator's state names, after "ANIM_".
  virtual std::string GetStateNodePrefix() const = 0;
  virtual std::string GetSettingsKey() const = 0;
  virtual void DisplayStars(bool willAnimateCompletionLater) = 0;

  std::string State(const char* suffix) const { return "ANIM_" + GetStateNodePrefix() + suffix; }
  bool LevelIsCurrent() const;
  bool LevelIsHighestCompleted() const;
  /// Only for unlocked nodes: returns whether the player has passed this node or completed the game.
  bool IsDone() const;
  static void PlayStar(const Handle<Animator>& star, const std::string& state);
};

/// A node with a single level.
class LevelNodeButton : public MainPathNodeButton {
 public:
  static constexpr const char* ClassName = "LevelNodeButton";
  Handle<StateViewSwitcher> HardModeSwitcher;
  /// Placeholders for stars that haven't been earned.
  std::vector<Handle<UiImage>> LockedStars;
  Handle<Label> LevelNumber;

  void Describe(Fields& fields) override;
  int StarsEarned() override;
  bool ShowStars() override { return !NodeIsLocked() && StarsEarned() > 0; }
  void AnimateAchievedStars(Action onCompletion) override;
  void Debug_ForceHardMode();

 protected:
  void LoadSettings() override;
  void PrepareAndSetStateAlterations() override;
  std::string GetPressAnimation() override { return State(IsDone() ? "_PressComplete" : "_PressCurrent"); }
  std::string GetStateNodePrefix() const override { return "LevelNode"; }
  std::string GetSettingsKey() const override;
  void DisplayStars(bool willAnimateCompletionLater) override;
  void HaveEnoughtLivesAction() override;
};

/// A gate across the road, with a lock for each boss.
class GateNodeButton : public MainPathNodeButton {
 public:
  static constexpr const char* ClassName = "GateNodeButton";
  Handle<UiImage> GateCompletedMedallionImage;
  /// By the number of bosses that were beaten instead of skipped, starting at one.
  std::vector<std::shared_ptr<Sprite>> GateCompletedImages;

  void Describe(Fields& fields) override;
  bool NodeIsInteractable() override { return !NodeIsLocked() && !DidComplete(); }
  int ProgressDone();
  bool DidComplete();
  int StarsEarned() override;
  bool ShowStars() override { return true; }
  void AnimateAchievedStars(Action onCompletion) override;
  /// Call it after a boss was skipped.
  void RefreshProgress() { PrepareAndSetStateAlterations(); }

 protected:
  std::string GetStateNodePrefix() const override { return "GateNode"; }
  std::string GetSettingsKey() const override;
  void DisplayStars(bool willAnimateCompletionLater) override;
  void HaveEnoughtLivesAction() override;

 private:
  class GateProgressProfile& GateProgress();
};
