#pragma once

#include <vector>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

/// Shows the player's coins. Opens the coin store when tapped.
class BalanceView : public Component {
 public:
  static constexpr const char* ClassName = "BalanceView";
  /// Keeps the previous amount while set.
  bool StopRefresh = false;
  Handle<Button> Btn;
  Handle<Label> AmountLbl;
  /// Optional effect for increases.
  Handle<EngineObject> CoinVFXObject;

  void Describe(Fields& fields) override;
  /// Clears `StopRefresh` after the delay in seconds, with an effect and a sound. If the view is hidden or
  /// has no CoinVFXObject, clears it immediately and without them.
  void PlayCoinIncreaseVFX(float delay);

 protected:
  void OnFirstFrame() override;
  void OnFrame() override { Refresh(); }
  /// Completes an interrupted increase.
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Refresh();
  Routine ShowIncrease(float delay);
};

/// Controls all balance views, so that they can keep the previous amount during a payment.
class BalanceViewUpdater {
 public:
  static void StopRefresh(bool setStopRefresh);
  static void PlayCoinIncreaseVFXForAllBalanceViews(float delay);
  /// Ignores views that are already registered.
  static void AddListener(BalanceView& view);
  static void RemoveListener(BalanceView& view);

 private:
  static inline std::vector<BalanceView*> _balanceViews;
};
