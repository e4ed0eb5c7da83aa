#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"

class IBoosterAttentionEffectsController;
class PlayerManager;

/// Button of a booster below the board. It is locked, in stock, free for a limited time, selected, or for
/// sale.
class MidGameBoosterView : public Component {
 public:
  static constexpr const char* ClassName = "MidGameBoosterView";

  std::string Id;
  /// Selected in the level.
  bool Selected = false;
  /// Shows the booster or a lock.
  Handle<UiImage> Icon;
  Handle<Toggle> Btn;
  /// Shown while the stock is empty.
  Handle<UiImage> AddMoreImage;
  std::shared_ptr<Sprite> LockIcon;
  /// Optional. Shows the level that unlocks the booster. Its parent object is hidden if there is no text.
  Handle<Label> UnlockLbl;
  Handle<Label> AmountLbl;
  Handle<EngineObject> NormalContainer, NormalBackground;
  // Shown while the booster is free.
  Handle<EngineObject> InfiniteUseContainer, InfiniteUseBackground;
  Handle<Label> InfiniteUseTimerLabel;
  /// Effects for the selected booster, by id.
  SerializedEngineObjectDictionary ActivationEffectById;
  Handle<Animator> EffectsAnimator, AmountIncreaseAnimator;
  /// Seconds between a purchase and the effect on the counter.
  float AmountIncreaseVFXDelay = 0.3f;
  /// The selection of this booster is pending or active in the level.
  bool DidSendSelection = false;

  void Describe(Fields& fields) override;
  /// `player` must outlive the button.
  void Initialize(const std::string& id, std::shared_ptr<Sprite> icon, PlayerManager& player, bool isLocked,
                  IBoosterAttentionEffectsController& bar);
  void ShowUnlock(const std::string& text);
  bool IsLocked() const { return _isLocked; }
  /// Disabling also clears a selection request that the level hasn't answered.
  void SetInteractable(bool isInteractable);

  void Select();
  void Deselect();
  /// Returns whether this use was free.
  bool UsedBooster();
  void RefreshInventory();
  void StartAttentionEffect();
  void StopAttentionEffect();

  /// For tutorials that require this booster: the player gets one for free.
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
  /// The booster was free when it was selected. It then stays free for this use.
  bool _isSelectionFree = false;
  bool _playerRequiredTutorialIsActive = false;
  bool _hasTutorialInventory = false;
  int _lastAmount = -1;
};
