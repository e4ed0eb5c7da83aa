#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RecyclingList.h"
#include "meta/progress/RecordProgressResult.h"
#include "meta/social/PlayerFriendsManager.h"

class ShopNodeProfile;
class ShopProgressProfile;
class FacebookProfileImage;
class WorldNavigatorFriendsPanel;

/// One world of the list.
struct WorldNavigatorCellData {
  std::function<void(int)> OnClick;
  int WorldNumberID = 0;
  std::string WorldName;
  /// As "16 - 30".
  std::string LevelsRange;
  /// The player has reached it.
  bool IsUnlocked = false;
  /// The map shows it.
  bool IsSelected = false;
  bool IsHighestUnlockedWorld = false;
  std::shared_ptr<Sprite> WorldImageSprite;
  /// The second is null for a shop that was never entered.
  std::vector<std::pair<std::shared_ptr<ShopNodeProfile>, std::shared_ptr<ShopProgressProfile>>> Shops;
  MainPathStarsInfoForWorld WorldStarInfo;
  std::vector<FriendDataForWorld> FriendsInWorld;
};

enum class WorldNavigatorCellShopState { Locked = 0, Unlocked = 1, Completed = 2 };

/// The state of a shop, as a small picture.
class WorldNavigatorCellShop : public Component {
 public:
  static constexpr const char* ClassName = "WorldNavigatorCellShop";
  void Describe(Fields& fields) override;
  void SetState(WorldNavigatorCellShopState state);

 private:
  Handle<EngineObject> _iconLocked, _iconUnlocked, _iconCompleted;
};

/// A world in the navigator's list. Locked ones have a template of their own, with just name and levels.
class WorldNavigatorCell : public ListCell {
 public:
  static constexpr const char* ClassName = "WorldNavigatorCell";
  Handle<UiImage> WorldImage;
  Handle<Label> NameText, LevelsText;
  Handle<::Button> Button;
  int WorldID = 0;

  void Describe(Fields& fields) override;
  void Populate(const WorldNavigatorCellData& data);

 protected:
  void OnCreate() override;

 private:
  void SetShopStates(const WorldNavigatorCellData& data);

  Handle<EngineObject> _highestWorldUnlockedObject;
  Handle<FacebookProfileImage> _playerPicture;
  std::vector<Handle<UiImage>> _backgroundImages;
  Color _textUnselectedColor, _textSelectedColor;
  Color _backgroundUnselectedColor, _backgroundSelectedColor;
  Handle<EngineObject> _shopsBackground, _shopsCompletedObject;
  Handle<Label> _shopsCompletedText;
  std::vector<Handle<WorldNavigatorCellShop>> _shops;
  Handle<Label> _completedStarsText;
  Handle<WorldNavigatorFriendsPanel> _friendsPanel;
  Handle<EngineObject> _starBackgroundCompleted, _starBackgroundUncompleted;
  std::function<void(int)> _onClick;
};
