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

/// Data of a world in the list.
struct WorldNavigatorCellData {
  std::function<void(int)> OnClick;
  int WorldNumberID = 0;
  std::string WorldName;
  /// For example "16 - 30".
  std::string LevelsRange;
  /// The player has reached this world.
  bool IsUnlocked = false;
  /// The map shows this world.
  bool IsSelected = false;
  bool IsHighestUnlockedWorld = false;
  std::shared_ptr<Sprite> WorldImageSprite;
  /// The progress is null if none has been recorded for the shop.
  std::vector<std::pair<std::shared_ptr<ShopNodeProfile>, std::shared_ptr<ShopProgressProfile>>> Shops;
  MainPathStarsInfoForWorld WorldStarInfo;
  std::vector<FriendDataForWorld> FriendsInWorld;
};

enum class WorldNavigatorCellShopState { Locked = 0, Unlocked = 1, Completed = 2 };

/// Small icon with the state of a shop.
class WorldNavigatorCellShop : public Component {
 public:
  static constexpr const char* ClassName = "WorldNavigatorCellShop";
  void Describe(Fields& fields) override;
  void SetState(WorldNavigatorCellShopState state);

 private:
  Handle<EngineObject> _iconLocked, _iconUnlocked, _iconCompleted;
};

/// A world in the list. Locked worlds have a separate template without picture, stars and shops.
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
  /// Optional, behind the texts.
  Handle<UiImage> _textBackground;
  std::vector<Handle<UiImage>> _backgroundImages;
  Color _textUnselectedColor, _textSelectedColor;
  Color _backgroundUnselectedColor, _backgroundSelectedColor;
  Color _textBackgroundUnselectedColor, _textBackgroundSelectedColor;
  Handle<EngineObject> _shopsBackground, _shopsCompletedObject;
  Handle<Label> _shopsCompletedText;
  std::vector<Handle<WorldNavigatorCellShop>> _shops;
  Handle<Label> _completedStarsText;
  Handle<WorldNavigatorFriendsPanel> _friendsPanel;
  Handle<EngineObject> _starBackgroundCompleted, _starBackgroundUncompleted;
  std::function<void(int)> _onClick;
};
