/*
 * Keeps two maps in step: from key to name, and from name to set. Each name has one key and each
 * key one name, so adding or renaming a preset first removes what would collide with it.
 */
#include "level/engine/profiles/RequiredLevelDataProfile.h"

void ElementSetProfile::Describe(Fields& fields) {
  fields("KeyToPreset", _keyToPreset);
  if (!fields.IsReading()) return;
  _presets.Clear();
  for (const auto& [key, name] : _keyToPreset) {
    if (!_presets.Add(name, ElementSet::MakeFromKey(key))) {
      throw std::invalid_argument("two element presets have the name " + name);
    }
  }
}

void ElementSetProfile::AddPreset(const std::string& name, const ElementSet& set) {
  // The argument may refer to a set stored in this profile, which the deletions below would
  // destroy.
  const ElementSet added = set;
  DeletePreset(name);
  DeleteKey(added.GetKey());
  _presets.Set(name, added);
  _keyToPreset.Set(added.GetKey(), name);
}

void ElementSetProfile::DeletePreset(const std::string& name) {
  _presets.Remove(name);
  for (const std::string& key : _keyToPreset.Keys()) {
    if (_keyToPreset.At(key) == name) _keyToPreset.Remove(key);
  }
}

void ElementSetProfile::DeleteKey(const std::string& key) {
  _keyToPreset.Remove(key);
  for (const std::string& name : _presets.Keys()) {
    if (_presets.At(name).GetKey() == key) _presets.Remove(name);
  }
}

void ElementSetProfile::ReplacePresetWith(const std::string& from, const std::string& to) {
  const ElementSet* found = _presets.Find(from);
  if (!found || from == to) return;
  // Copied first, because the removals below can invalidate the found pointer. If the target name
  // is in use, its old set and key are dropped.
  const ElementSet moved = *found;
  DeletePreset(to);
  _presets.Remove(from);
  _presets.Set(to, moved);
  for (auto& [key, name] : _keyToPreset) {
    if (name == from) {
      name = to;
      break;
    }
  }
}

void RequiredLevelDataProfile::Describe(Fields& fields) {
  fields("ElementPresets", ElementPresets);
}
