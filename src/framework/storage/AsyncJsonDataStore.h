#pragma once

#include "framework/storage/JsonDataStore.h"

/// A store that serializes pending objects only when it is written, on the thread that writes.
class AsyncJsonDataStore : public JsonDataStore {
 public:
  using JsonDataStore::JsonDataStore;
  ~AsyncJsonDataStore() override { Detach(); }

  void Set(const std::string& key, const std::string& value) override;
  void Remove(const std::string& key) override;
  void SetPending(const std::string& key, std::shared_ptr<const Describable> object,
                  bool immediate) override {
    SetPending({{key, std::move(object)}}, immediate);
  }
  /// Sets several objects at once, so that a concurrent write sees either all or none of the changes.
  void SetPending(const OrderedMap<std::string, std::shared_ptr<const Describable>>& objects, bool immediate);
  std::optional<Bytes> ToBytes() override;

 private:
  void DropPending(const std::string& key);

  /// Protected by `DataLock`.
  OrderedMap<std::string, std::shared_ptr<const Describable>> _pendingChanges;
};
