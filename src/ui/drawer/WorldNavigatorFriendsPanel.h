#pragma once

#include <vector>

#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/Label.h"

struct FriendDataForWorld;
class FacebookProfileImage;

/// A friend and the friend's next level.
class WorldNavigatorFriendsPanelCell : public Component {
 public:
  static constexpr const char* ClassName = "WorldNavigatorFriendsPanelCell";
  void Describe(Fields& fields) override;
  void Populate(const FriendDataForWorld& data);

 private:
  Handle<Label> _firstName, _level;
  Handle<FacebookProfileImage> _facebookImage;
};

/// Friends in a world. Part of the world's row.
class WorldNavigatorFriendsPanel : public Component {
 public:
  static constexpr const char* ClassName = "WorldNavigatorFriendsPanel";
  void Describe(Fields& fields) override;
  void Populate(const std::vector<FriendDataForWorld>& friends);

 private:
  std::shared_ptr<ObjectTemplate> _friendCell;
  int _maxFriends = 4;
  /// Reused when this row shows another world.
  std::vector<Handle<WorldNavigatorFriendsPanelCell>> _cells;
};
