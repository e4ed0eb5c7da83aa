/*
 * Picks the recording of the replay selection and parses it anew at each request.
 */
#include "app/level/LevelReplayBuilder.h"

#include "framework/profiles/ProfileParser.h"
#include "level/engine/extensions/InstantReplayRecorderResponder.h"
#include "meta/catalogue/UniverseSelector.h"

void LevelReplayBuilder::Setup(const UniverseSelector& selector) {
  const auto selection = selector.GetLevelSelection(ReplaySelectionKey);
  if (!selection) return;
  _autoReplayData = selection->Preload;
  // A recording runs only while its selection is also the active one; otherwise the data is merely
  // kept.
  _shouldAutoReplay = !_autoReplayData.empty() && selector.GetActiveLevelSelection() == selection;
}

std::shared_ptr<const RecordedSessionProfile> LevelReplayBuilder::GetReplayProfile() const {
  return ProfileParser::ImportProfile<RecordedSessionProfile>(_autoReplayData);
}
