/*
 * Describes a play by its level, version and place on the map, and keeps the last recorded plays
 * in the account's playthrough data.
 */
#include "meta/player/PlaythroughManager.h"

#include "context/DeviceInfo.h"
#include "level/engine/profiles/LevelProfile.h"
#include "level/engine/session/ILevelSessionAccessor.h"
#include "meta/catalogue/NodeProfile.h"

ReplayLocationProfile PlaythroughManager::MakeLocation(const ILevelSessionAccessor& session,
                                                       const LevelProfile* level, const NodeProfile* node) {
  auto location = ReplayLocationProfile::Create(&session, level, DeviceInfo::GetVersion());
  // Without a node, the version, location and number stay as Create left them.
  if (!node) return location;
  const SaveVersion* version = node->GetNodeVersionByUniqueId(location.UniqueId);
  // An id that the node doesn't know gets the text of a default SaveVersion.
  location.LevelVersion = (version ? *version : SaveVersion()).ToString();
  location.Location = LevelLocation(node, location.UniqueId).Export();
  location.LevelNumber = node->GetAnalyticsIdForUniqueId(location.UniqueId);
  return location;
}

void PlaythroughManager::RecordPlaythrough(const ReplayLocationProfile& profile,
                                           const std::string& recording) {
  // Room is made before adding: with five entries the first is erased, and the new one becomes the
  // fifth.
  auto& recent = Data().MostRecentPlaythroughs;
  while (recent.size() >= MostRecentPlaythroughSizeLimitation) recent.erase(recent.begin());
  recent.push_back(profile.Copy());
  recent.back().OptionalConnectedPlaythroughData = DeviceInfo::IsDeveloperBuild ? recording : "";
}
