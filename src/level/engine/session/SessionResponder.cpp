/*
 * Flattens a package and its nested tasks into one list, depth first.
 */
#include "level/engine/session/SessionResponder.h"

namespace {

// If A contains B and C, and B contains D, the order is A, B, D, C. Packages that aren't an
// `UpdatePackage` have no tasks to follow.
void Collect(const std::shared_ptr<BaseUpdatePackage>& package,
             std::vector<std::shared_ptr<BaseUpdatePackage>>& packages) {
  packages.push_back(package);
  if (const auto* group = As<UpdatePackage>(package.get())) {
    for (const auto& task : group->Tasks) Collect(task, packages);
  }
}

}  // namespace

std::vector<std::shared_ptr<BaseUpdatePackage>> SessionResponder::GetAllIndividualPackages(
    const std::shared_ptr<BaseUpdatePackage>& container) {
  std::vector<std::shared_ptr<BaseUpdatePackage>> packages;
  Collect(container, packages);
  return packages;
}
