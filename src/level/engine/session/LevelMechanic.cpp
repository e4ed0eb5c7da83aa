/*
 * Hands a mechanic's packages to its sequence; without a sequence, the package is dropped and the
 * id is empty.
 */
#include "level/engine/session/LevelMechanic.h"

#include "level/engine/session/LevelSequence.h"

std::string LevelMechanic::SendPackage(std::shared_ptr<BaseUpdatePackage> package,
                                       const std::string& referenceId) {
  return AssociatedSequence ? AssociatedSequence->SendPackage(std::move(package), referenceId)
                            : std::string();
}
