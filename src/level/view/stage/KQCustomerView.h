#pragma once

#include "level/view/stage/CustomerView.h"
#include "presentation/skeletons/SpineDisplayAdapter.h"

class BoneFollower;
class CustomerPresetsProfile;

/// Animations of characters on the stage. Content refers to them by name.
enum class CharacterAnimationOptions {
  None,
  CelebrateCycle,
  Eat,
  Idle,
  React,
  Taunt,
  UpAndSit,
  UpAndGo,
  Walk,
  Worry,
  NoMoves,
  LoseCycle,
  Complete,
  BossActivate,
  BossTell,
  BossBringArmsOut
};
template <>
struct EnumNames<CharacterAnimationOptions> {
  static constexpr const char* Names[] = {"None",     "CelebrateCycle", "Eat",      "Idle",
                                          "React",    "Taunt",          "UpAndSit", "UpAndGo",
                                          "Walk",     "Worry",          "NoMoves",  "LoseCycle",
                                          "Complete", "BossActivate",   "BossTell", "BossBringArmsOut"};
};

/// States that select variants of the animations. Mutually exclusive: `None`, `Turned` and `Off`; also
/// `BossGun`, `BossSlap` and `BossSwipe`.
enum class CharacterStateOptions { None, Turned, Off, BossGun, BossSlap, BossSwipe, BossStun, BossArmsOff };
template <>
struct EnumNames<CharacterStateOptions> {
  static constexpr const char* Names[] = {"None",     "Turned",    "Off",      "BossGun",
                                          "BossSlap", "BossSwipe", "BossStun", "BossArmsOff"};
};

/// This game's character view: a skeleton, or a picture if the character has no rig. Priority rules decide
/// which animation requests are played.
class KQCustomerView : public CustomerView {
 public:
  static constexpr const char* ClassName = "KQCustomerView";
  using Animation = CharacterAnimationOptions;
  using State = CharacterStateOptions;

  void Describe(Fields& fields) override;
  void SetLocation(int location) override;
  void MoveTo(bool isIn, Vec3 toPosition, float duration, float multiplier, Action action) override;
  Routine Move() override;

  virtual void Initialize();
  virtual void LoadTargetBone();
  /// If true, the character is mirrored.
  virtual void FlipCharacter(bool value);
  /// Switches to the idle animation of the current place.
  virtual void RefreshPlacementIdle();
  virtual void AdjustSkeletonForWalk() { FlipCharacter(true); }
  /// Loads the rig, or else the picture, of the customer preset with this name.
  virtual void LoadSkeleton(const CustomerPresetsProfile& presets, const std::string& name);
  /// Negative: can't be used as an idle animation.
  virtual int GetPriorityOfPersistantAnimation(Animation animation) const;
  virtual bool InterruptsOthers(Animation animation) const;
  virtual bool BlocksInterrupts(Animation animation) const;
  virtual bool AllowQueue(Animation animation) const;
  /// Handled as one request. If the priority rules drop it, the completion never runs.
  virtual void QueueAnimations(const std::vector<Animation>& animations, Action completion = {});
  void QueueAnimation(Animation animation, Action completion = {}) {
    QueueAnimations({animation}, std::move(completion));
  }

  void AddState(State state, bool immediate);
  void RemoveState(State state, bool addPersistantIdle);
  void ClearAnyPositionalStates();
  void ClearAnyBossWeaponStates();
  bool DoesCurrentStateContainBossWeaponsState() const;
  void AddPersistantAnimation(Animation animation, bool immediate) {
    SpineAdapter->AddPersistantAnimation(static_cast<int>(animation), immediate);
  }
  void RemovePersistantAnimation(Animation animation) {
    SpineAdapter->RemovePersistantAnimation(static_cast<int>(animation), false);
  }
  void RemoveAllPersistantAnimations() { SpineAdapter->RemoveAllPersistantAnimations(); }
  std::string GetUniqueAudioSourceTag() const { return "customer-" + UniqueCharacterId; }

  std::shared_ptr<SpineDisplayAdapter> SpineAdapter = std::make_shared<SpineDisplayAdapter>();
  std::shared_ptr<SpriteDisplayAdapter> SpriteAdapter = std::make_shared<SpriteDisplayAdapter>();
  /// Target of flying pieces.
  Handle<BoneFollower> DeliveryTargetBoneFollower;

 protected:
  void OnCreate() override;
  void OnFirstFrame() override { SpineAdapter->OnStart(); }
  void OnDestroy() override;

 private:
  void OnAnimationStart(const SpineAnimationIdPtr& id);

  bool _isInitialized = false;
  std::string _lastEnumId, _lastAnimId;
};
