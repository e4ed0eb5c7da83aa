#pragma once

#include <vector>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

/// Shows the player's coins. A tap leads to the coin store.
class BalanceView : public Component {
 public:
  static constexpr const char* ClassName = "BalanceView";
  /// While set, the old amount stays.
  bool StopRefresh = false;
  Handle<Button> Btn;
  Handle<Label> AmountLbl;
  /// Optional: shown while coins come in.
  Handle<EngineObject> CoinVFXObject;

  void Describe(Fields& fields) override;
  /// Shows the new amount, with a sparkle and a sound, after so many seconds.
  void PlayCoinIncreaseVFX(float delay);

 protected:
  void OnFirstFrame() override;
  void OnFrame() override { Refresh(); }
  /// An increase that is cut off still counts.
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Refresh();
  Routine ShowIncrease(float delay);
};

/// All balances on the screen at once: while coins are on their way, they keep the old amount.
class BalanceViewUpdater {
 public:
  static void StopRefresh(bool setStopRefresh);
  static void PlayCoinIncreaseVFXForAllBalanceViews(float delay);
  /// A view is known once, however often it comes.
  static void AddListener(BalanceView& view);
  static void RemoveListener(BalanceView& view);

 private:
  static inline std::vector<BalanceView*> _balanceViews;
};
