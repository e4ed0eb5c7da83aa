#pragma once

#include <vector>

#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/Label.h"

struct FriendDataForWorld;
class FacebookProfileImage;

/// One friend, with the level that is next for them.
class WorldNavigatorFriendsPanelCell : public Component {
 public:
  static constexpr const char* ClassName = "WorldNavigatorFriendsPanelCell";
  void Describe(Fields& fields) override;
  void Populate(const FriendDataForWorld& data);

 private:
  Handle<Label> _firstName, _level;
  Handle<FacebookProfileImage> _facebookImage;
};

/// The friends who are in a world, below it in the navigator's list.
class WorldNavigatorFriendsPanel : public Component {
 public:
  static constexpr const char* ClassName = "WorldNavigatorFriendsPanel";
  void Describe(Fields& fields) override;
  void Populate(const std::vector<FriendDataForWorld>& friends);

 private:
  std::shared_ptr<ObjectTemplate> _friendCell;
  int _maxFriends = 4;
  /// Kept for the next world that this row shows.
  std::vector<Handle<WorldNavigatorFriendsPanelCell>> _cells;
};
