/*
 * Lists friends in a world's row, up to a limit. Cells are created on demand and kept, so a later
 * world with fewer friends hides the surplus instead of destroying it.
 */
#include "ui/drawer/WorldNavigatorFriendsPanel.h"

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/localization/LocalizationManager.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/views/FacebookProfileImage.h"

void WorldNavigatorFriendsPanelCell::Describe(Fields& fields) {
  fields("FirstName", _firstName, FieldRule::Required);
  fields("Level", _level, FieldRule::Required);
  fields("FacebookImage", _facebookImage, FieldRule::Required);
}

void WorldNavigatorFriendsPanelCell::Populate(const FriendDataForWorld& data) {
  LocalizationManager& texts = *LocalizationManager::Instance;
  // Escaped because the name comes from outside the game's texts and could contain markup.
  _firstName->Text = TextLayout::Escape(data.FirstName);
  _level->Text = data.IsAtGate ? texts.Localize("LEVEL_BOSS_ALLCAPS")
                               : texts.Localize("WORLD_FRIEND_LEVEL", {std::to_string(data.DisplayLevel)});
  _facebookImage->Populate(data.FacebookId, "");
}

void WorldNavigatorFriendsPanel::Describe(Fields& fields) {
  fields("FriendCell", _friendCell, FieldRule::Required);
  fields("MaxFriends", _maxFriends);
}

void WorldNavigatorFriendsPanel::Populate(const std::vector<FriendDataForWorld>& friends) {
  // A negative limit becomes 0; converted directly to size_t it would be huge. Six friends with a
  // limit of 4 give 4 cells.
  const size_t count = std::min(friends.size(), static_cast<size_t>(std::max(0, _maxFriends)));
  while (_cells.size() < count) {
    _cells.push_back(HelperEngine::MakeFromPrefab(*_friendCell, &Object(), true)
                         .GetComponent<WorldNavigatorFriendsPanelCell>());
  }
  for (size_t i = 0; i < _cells.size(); ++i) {
    // A template without the cell component adds a null entry, which still counts above, so the
    // loop there ends.
    if (!_cells[i]) continue;
    _cells[i]->Object().SetActive(i < count);
    if (i < count) _cells[i]->Populate(friends[i]);
  }
}
