#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class Describable;

using Bytes = std::vector<uint8_t>;

/// Texts by key.
class IDataStore {
 public:
  virtual ~IDataStore() = default;
  virtual std::string Get(const std::string& key, const std::string& defaultValue) const = 0;
  virtual void Set(const std::string& key, const std::string& value) = 0;
  /// Stores the object's text, at once or when the store is next written; until then the object must not
  /// change.
  virtual void SetPending(const std::string& key, std::shared_ptr<const Describable> object,
                          bool immediate) = 0;
  virtual void Remove(const std::string& key) = 0;
  virtual bool Contains(const std::string& key) const = 0;
  /// Empty when nothing went wrong since it was last cleared.
  virtual std::string LastSeenError() const = 0;
  virtual void SetLastSeenError(const std::string& error) = 0;
};

/// A store that can be written out whole and read back.
class ILocalDataStore {
 public:
  virtual ~ILocalDataStore() = default;
  virtual std::optional<Bytes> ToBytes() = 0;
  virtual void FromBytes(const std::optional<Bytes>& bytes) = 0;
};
