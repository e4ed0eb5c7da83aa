#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"

class LiveOpsClient;

/// The game's side of the live-ops service: names the player to it, tells it what he does, and offers its
/// variables as content. Owned by the application context. Main thread.
class LeanplumGameService : public IAsyncInitializable, public ILiveOpsVariableProvider {
 public:
  static constexpr const char* NoUserId = "__NONE__";
  struct Price {
    int64_t Micros = 0;
    std::string Currency;
  };

  explicit LeanplumGameService(std::shared_ptr<LiveOpsClient> client);
  ~LeanplumGameService() override;

  /// Starts the service once; later it only names the player again.
  void AsyncInitialize(std::function<void()> callback) override;
  bool HasStarted() const { return _hasStarted; }
  /// Events that had to wait can go now.
  Signal<> Started;

  // As a provider of content.
  bool IsReady() const override;
  int GetPriority() const override { return 0; }
  /// Also those that the service sent no value for.
  OrderedMap<std::string, std::string> GetVariableKeys() override;

  /// The variables are not ready again before the answer. With `isProcessingDelayed` they also wait for the
  /// callback, which comes in any case.
  void ForceLeanplumUpdate(bool isProcessingDelayed, std::function<void()> callback);

  /// The number of the automated player that plays in place of a person. Its events are not his.
  static inline std::optional<int> AutomatedPlayer;

  /// The player's own id, or `NoUserId`; behind the automated player's when that plays.
  std::string GetId() const;
  void ReloadUser(std::optional<std::string> id = std::nullopt);
  // Nothing happens before the start.
  void SendEvent(const std::string& key, const AnyValue::Map& parameters, double value);
  void SendAttributes(const AnyValue::Map& attributes);
  /// A purchase that the store has confirmed; without a price that is told too.
  void SendGooglePurchase(const std::string& productId, const std::optional<Price>& price,
                          const std::string& data, const std::string& signature);

 private:
  void SetupLeanplumForTheFirstTime(const std::string& userId);
  void Reinitialize();

  std::shared_ptr<LiveOpsClient> _client;
  bool _hasStarted = false;
  bool _isLoadingLeanplum = false;
  bool _shouldWaitToProcessUpdate = false;
  std::string _lastUserId;
  std::vector<Subscription> _subscriptions;
};
