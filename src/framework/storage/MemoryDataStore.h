#pragma once

#include <mutex>

#include "framework/core/Fields.h"
#include "framework/storage/IDataStore.h"

/// A store that exists only in memory. `SetPending` does nothing; `AsyncJsonDataStore` implements it.
class MemoryDataStore : public IDataStore {
 public:
  std::string Get(const std::string& key, const std::string& defaultValue) const override;
  void Set(const std::string& key, const std::string& value) override;
  void SetPending(const std::string& key, std::shared_ptr<const Describable> object,
                  bool immediate) override {}
  void Remove(const std::string& key) override;
  bool Contains(const std::string& key) const override;
  std::string LastSeenError() const override { return _lastSeenError; }
  void SetLastSeenError(const std::string& error) override { _lastSeenError = error; }

 protected:
  mutable std::mutex DataLock;
  /// Shared with the writing thread instead of copied, because the player's document is large.
  using Text = std::shared_ptr<const std::string>;
  using Texts = OrderedMap<std::string, Text>;
  static Text MakeText(std::string text) {
    // A text that was built step by step may occupy twice its length.
    text.shrink_to_fit();
    return std::make_shared<const std::string>(std::move(text));
  }
  /// Protected by `DataLock`. Values are never null.
  Texts MemoryData;

 private:
  std::string _lastSeenError;
};
