#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"

class LiveOpsClient;

/// Adapter to the live-ops service: identifies the player, sends events and attributes, and provides the
/// service's variables as content. Owned by the application context. Main thread only.
class LeanplumGameService : public IAsyncInitializable, public ILiveOpsVariableProvider {
 public:
  static constexpr const char* NoUserId = "__NONE__";
  struct Price {
    int64_t Micros = 0;
    std::string Currency;
  };

  explicit LeanplumGameService(std::shared_ptr<LiveOpsClient> client);
  ~LeanplumGameService() override;

  /// Starts the service, or calls `ReloadUser` if it has already started.
  void AsyncInitialize(std::function<void()> callback) override;
  bool HasStarted() const { return _hasStarted; }
  /// Sent after the start; queued events can then be sent.
  Signal<> Started;

  // Provider of content variables.
  bool IsReady() const override;
  int GetPriority() const override { return 0; }
  /// Includes variables without a value.
  OrderedMap<std::string, std::string> GetVariableKeys() override;

  /// Requests the variables again. `IsReady` returns false until the response.
  void ForceLeanplumUpdate(bool isProcessingDelayed, std::function<void()> callback);

  /// Number of the active automated player. `GetId` adds it to the user id.
  static inline std::optional<int> AutomatedPlayer;

  /// Returns the player's id or `NoUserId`, with a prefix for an automated player.
  std::string GetId() const;
  void ReloadUser(std::optional<std::string> id = std::nullopt);
  // Before the start, SendEvent and SendAttributes do nothing.
  void SendEvent(const std::string& key, const AnyValue::Map& parameters, double value);
  void SendAttributes(const AnyValue::Map& attributes);
  /// Reports a purchase confirmed by the store. The price is optional.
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
