#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"

/// Stand-in for the ad library, without advertisers: always shows the same short video. Its methods are
/// called by name on the main thread; events are sent on a separate thread.
/// Its behaviour is configured with `ads.json` in the own service's folder, which is read before each video:
///
///   {"HasVideo": true, "RefusesToShow": false, "Reward": "BeforeDismissal", "RewardDelay": 1, "Length": 6}
class VantorBridge {
 public:
  using Texts = std::vector<std::string>;
  /// Called on the library's thread.
  using Listener = std::function<void(const std::string& event, const Texts& arguments)>;

  VantorBridge(const std::string& paramsName, bool test, Listener listener);
  /// No events are sent after this returns.
  ~VantorBridge();

  /// Returns none for unknown methods.
  AnyValue Call(const std::string& method, const AnyValue::List& arguments = {});
  /// Sends an event manually, for tests.
  static void Raise(const std::string& event);

 private:
  struct Telling;
  bool DisplayFilm(bool isRewarded);

  std::shared_ptr<Telling> _telling;
  static inline std::weak_ptr<Telling> _latest;
};
