#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"

class IBoosterAttentionEffectsController;
class PlayerManager;

/// One booster beside the board: locked, in stock, free for a while, selected, or to be bought.
class MidGameBoosterView : public Component {
 public:
  static constexpr const char* ClassName = "MidGameBoosterView";

  std::string Id;
  /// As the level has it.
  bool Selected = false;
  /// The booster, or the lock.
  Handle<UiImage> Icon;
  Handle<Toggle> Btn;
  /// Shown when there is none left.
  Handle<UiImage> AddMoreImage;
  std::shared_ptr<Sprite> LockIcon;
  /// Optional: which level unlocks it. Stands in an object of its own.
  Handle<Label> UnlockLbl;
  Handle<Label> AmountLbl;
  Handle<EngineObject> NormalContainer, NormalBackground;
  // While it is free.
  Handle<EngineObject> InfiniteUseContainer, InfiniteUseBackground;
  Handle<Label> InfiniteUseTimerLabel;
  /// Shown while that booster is selected.
  SerializedEngineObjectDictionary ActivationEffectById;
  Handle<Animator> EffectsAnimator, AmountIncreaseAnimator;
  /// Seconds from a purchase to the burst of the count.
  float AmountIncreaseVFXDelay = 0.3f;
  /// The level was asked to select it, and it has not been used since.
  bool DidSendSelection = false;

  void Describe(Fields& fields) override;
  /// The player and the bar must outlive the button.
  void Initialize(const std::string& id, std::shared_ptr<Sprite> icon, PlayerManager& player, bool isLocked,
                  IBoosterAttentionEffectsController& bar);
  void ShowUnlock(const std::string& text);
  bool IsLocked() const { return _isLocked; }
  /// While the player may not use it, a wish that the level never answered is forgotten.
  void SetInteractable(bool isInteractable);

  void Select();
  void Deselect();
  /// Answers whether that use was free.
  bool UsedBooster();
  void RefreshInventory();
  void StartAttentionEffect();
  void StopAttentionEffect();

  /// A tutorial asks for this booster, and lends one.
  void SetPlayerRequiredTutorialIsActive(bool isActive);
  void ActivateTutorialInventory() { SetTutorialInventory(true); }
  void DeactivateTutorialInventory() { SetTutorialInventory(false); }

 protected:
  void OnFrame() override;

 private:
  void ToggleBooster(bool isOn);
  void AttemptSelectionOfBooster();
  void OfferMore();
  void CelebrateIncrease();
  void SetInventory(int amount);
  void SetTutorialInventory(bool isLent);
  void SetNormalOrInfiniteUseItemsActive(bool isNormal);
  void ShowSelection(const char* state);
  bool IsFreeNow() const;

  PlayerManager* _player = nullptr;
  Handle<IBoosterAttentionEffectsController> _bar;
  Subscription _toggles;
  bool _isLocked = false;
  bool _isUnlimitedActive = false;
  /// What was free when it was selected stays free for that use.
  bool _isSelectionFree = false;
  bool _playerRequiredTutorialIsActive = false;
  bool _hasTutorialInventory = false;
  int _lastAmount = -1;
};
