/*
 * Keeps the direction of an element as a name plus its resolved value or pair, and translates
 * between these, the variants and the configuration. Names are resolved against the configuration,
 * so LoadConfig has to run before ImportVariants. Copies share the configuration pointer but have
 * their own selection.
 */
#include "level/match3/elements/DirectionalExtension.h"

#include "level/engine/board/CellElement.h"

std::unique_ptr<CellElementExtension> DirectionalExtension::Copy() const {
  auto copy = std::make_unique<DirectionalExtension>();
  copy->DirectionKey = DirectionKey;
  copy->DirectionValue = DirectionValue;
  copy->_configuration = _configuration;
  return copy;
}

void DirectionalExtension::ImportVariants(const VariantMap& variants) {
  const AnyValue* key = variants.Find("direction");
  if (!key) return;
  DirectionKey = VariantText(*key);
  // Without a configuration only the name is stored, and DirectionValue keeps its earlier value.
  if (_configuration) DirectionValue = _configuration->ValidDirections.Get(DirectionKey, DirectionValue);
}

void DirectionalExtension::ExportVariants(VariantMap& variants) const {
  AddVariant(variants, "direction", DirectionKey);
}

void DirectionalExtension::LoadConfig(const ElementConfiguration& config) {
  // A config without directions leaves the earlier configuration in place.
  if (auto configuration = config.GetConfig<DirectionConfiguration>())
    _configuration = std::move(configuration);
}

std::vector<CellElementPtr> DirectionalExtension::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  if (!_configuration) return variants;
  for (const auto& [key, direction] : _configuration->ValidDirections) {
    variants.push_back(Element->Copy());
    auto& extension = *variants.back()->GetExtension<DirectionalExtension>();
    extension.DirectionKey = key;
    extension.DirectionValue = direction;
    // Has to come after both fields are set, or the ids would still describe the direction of the
    // source element.
    variants.back()->RebuildVariantIds();
  }
  return variants;
}

std::unique_ptr<CellElementExtension> ParallelDirectionalExtension::Copy() const {
  auto copy = std::make_unique<ParallelDirectionalExtension>();
  copy->_configuration = _configuration;
  if (Direction) copy->SetDirection(*Direction);
  return copy;
}

void ParallelDirectionalExtension::ImportVariants(const VariantMap& variants) {
  if (const AnyValue* key = variants.Find("direction")) LoadDirectionKey(VariantText(*key));
  // Runs even if the key is missing or unknown, so that a configured element with at least one
  // valid pair ends up with a selection.
  Validate();
}

void ParallelDirectionalExtension::ExportVariants(VariantMap& variants) const {
  if (Direction) AddVariant(variants, "direction", DirectionKey);
}

void ParallelDirectionalExtension::LoadConfig(const ElementConfiguration& config) {
  if (auto valid = config.GetConfig<ParallelDirectionConfiguration>()) _configuration = std::move(valid);
}

std::vector<CellElementPtr> ParallelDirectionalExtension::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  for (const ParallelDirectionSet& set : ValidDirections()) {
    variants.push_back(Element->Copy());
    auto& extension = *variants.back()->GetExtension<ParallelDirectionalExtension>();
    extension.SetDirection(set);
    extension.Validate();
    variants.back()->RebuildVariantIds();
  }
  return variants;
}

// Sets the name and the pair together. Export checks the pair but writes the name, so the two must
// stay in step.
void ParallelDirectionalExtension::SetDirection(const ParallelDirectionSet& set) {
  DirectionKey = set.Name;
  Direction = set;
}

void ParallelDirectionalExtension::LoadSingleDirection(int direction) {
  for (const ParallelDirectionSet& set : ValidDirections()) {
    // The order of the configuration decides: if the first pair holds 1 and 3 and the second 3 and
    // 5, direction 3 selects the first. Without a match the selection stays unchanged.
    if (set.Contains(direction)) return SetDirection(set);
  }
}

void ParallelDirectionalExtension::LoadDirectionKey(const std::string& key) {
  for (const ParallelDirectionSet& set : ValidDirections()) {
    if (set.Name == key) return SetDirection(set);
  }
}

void ParallelDirectionalExtension::Validate() {
  // An angle of 0 counts as missing. A pair with another angle is kept without a comparison with
  // the valid ones.
  if (Direction && Direction->Angle != 0) return;
  for (const ParallelDirectionSet& set : ValidDirections()) {
    if (!Direction || set == *Direction) return SetDirection(set);
  }
}

const std::vector<ParallelDirectionSet>& ParallelDirectionalExtension::ValidDirections() const {
  // Static because a reference to it is returned. It lets callers loop without a null check before
  // the configuration is loaded.
  static const std::vector<ParallelDirectionSet> none;
  return _configuration ? _configuration->ValidDirections : none;
}
