#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"

/// The ad library of a device without advertisers: it always has the same short film, from the game's own
/// world. Its methods are called by name on the main thread; what it has to tell comes on a thread of its
/// own.
///
/// How it behaves is a file beside the other services outside, `ads.json`, read before each film:
///
///   {"HasVideo": true, "RefusesToShow": false, "Reward": "BeforeDismissal", "RewardDelay": 1, "Length": 6}
class VantorBridge {
 public:
  using Texts = std::vector<std::string>;
  /// Called on the library's thread.
  using Listener = std::function<void(const std::string& event, const Texts& arguments)>;

  VantorBridge(const std::string& paramsName, bool test, Listener listener);
  /// Nothing is told any more when this returns.
  ~VantorBridge();

  /// Nothing for what it doesn't know.
  AnyValue Call(const std::string& method, const AnyValue::List& arguments = {});
  /// Has the library tell something by hand, for developers and tests.
  static void Raise(const std::string& event);

 private:
  struct Telling;
  bool DisplayFilm(bool isRewarded);

  std::shared_ptr<Telling> _telling;
  static inline std::weak_ptr<Telling> _latest;
};
