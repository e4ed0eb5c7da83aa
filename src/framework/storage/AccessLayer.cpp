/*
 * Implements the parts of a delegating layer that involve its own state: the attached store and
 * the error, both of which are also passed down to the target.
 */
#include "framework/storage/AccessLayer.h"

#include <stdexcept>

AccessLayer::AccessLayer(std::shared_ptr<IDataStoreAccess> target) : Target(std::move(target)) {
  if (!Target) throw std::invalid_argument("Value cannot be null. Parameter name: target");
}

void AccessLayer::SetLocal(ILocalDataStore* local) {
  Local = local;
  Target->SetLocal(local);
}

void AccessLayer::FlagReadyToWrite() {
  // Without a store, or if it yields no bytes, nothing is written.
  const std::optional<Bytes> bytes = Local ? Local->ToBytes() : std::nullopt;
  if (bytes) WriteData(*bytes);
}

std::string AccessLayer::LastSeenError() const {
  const std::string error = _lastSeenError.Get();
  return error.empty() ? Target->LastSeenError() : error;
}

void AccessLayer::SetLastSeenError(const std::string& error) {
  _lastSeenError.Set(error);
  Target->SetLastSeenError(error);
}
