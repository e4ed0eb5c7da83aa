/*
 * Copies boosters, manages their activation times, and creates copies of all registered boosters
 * that suit a given time.
 */
#include "level/match3/boosters/Booster.h"

#include <algorithm>

std::shared_ptr<Booster> Booster::Copy() const {
  std::shared_ptr<Booster> copy = Make();
  // Assigned, not appended, as the constructor may already have extended the id. Subclasses with
  // further state to keep must override `Copy`.
  copy->ClassId = ClassId;
  copy->ActivationTypes = ActivationTypes;
  return copy;
}

bool Booster::UsesTime(Time type) const {
  return std::find(ActivationTypes.begin(), ActivationTypes.end(), type) != ActivationTypes.end();
}

void Booster::AddActivationType(Time type) {
  if (!UsesTime(type)) ActivationTypes.push_back(type);
}

std::vector<std::shared_ptr<Booster>> BoosterFactory::MakeBoostersForTime(Booster::Time type) const {
  std::vector<std::shared_ptr<Booster>> boosters;
  for (const auto& [id, example] : EligibleComponents) {
    if (example->UsesTime(type)) boosters.push_back(example->Copy());
  }
  return boosters;
}
