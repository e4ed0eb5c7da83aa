#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class Describable;

using Bytes = std::vector<uint8_t>;

/// Stores texts by key.
class IDataStore {
 public:
  virtual ~IDataStore() = default;
  virtual std::string Get(const std::string& key, const std::string& defaultValue) const = 0;
  virtual void Set(const std::string& key, const std::string& value) = 0;
  /// Stores the object's text, either immediately or with the next write. The object must not change until
  /// then.
  virtual void SetPending(const std::string& key, std::shared_ptr<const Describable> object,
                          bool immediate) = 0;
  virtual void Remove(const std::string& key) = 0;
  virtual bool Contains(const std::string& key) const = 0;
  /// Empty if no error has occurred since the last `SetLastSeenError("")`.
  virtual std::string LastSeenError() const = 0;
  virtual void SetLastSeenError(const std::string& error) = 0;
};

/// A store that can be written to a file and read back.
class ILocalDataStore {
 public:
  virtual ~ILocalDataStore() = default;
  virtual std::optional<Bytes> ToBytes() = 0;
  virtual void FromBytes(const std::optional<Bytes>& bytes) = 0;
};
