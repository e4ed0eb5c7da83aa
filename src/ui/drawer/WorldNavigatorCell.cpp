/*
 * Fills a world's row in the list, including its shop icons, stars and friends. Populate sets the
 * parts that every row has, then stops for locked worlds, whose template lacks the rest. For
 * unlocked worlds it goes on to the colors, shops and click action. Cells are reused, so values
 * left from the previous world have to be overwritten or hidden.
 */
#include "ui/drawer/WorldNavigatorCell.h"

#include "engine/resources/ObjectLink.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/social/SocialService.h"
#include "presentation/views/FacebookProfileImage.h"
#include "ui/drawer/WorldNavigatorFriendsPanel.h"

void WorldNavigatorCellShop::Describe(Fields& fields) {
  fields("IconLocked", _iconLocked, FieldRule::Required);
  fields("IconUnlocked", _iconUnlocked, FieldRule::Required);
  fields("IconCompleted", _iconCompleted, FieldRule::Required);
}

// Shows the icon again, since SetShopStates hides all of them first, and leaves exactly one of the
// three pictures active.
void WorldNavigatorCellShop::SetState(WorldNavigatorCellShopState state) {
  Object().SetActive(true);
  _iconLocked->SetActive(state == WorldNavigatorCellShopState::Locked);
  _iconUnlocked->SetActive(state == WorldNavigatorCellShopState::Unlocked);
  _iconCompleted->SetActive(state == WorldNavigatorCellShopState::Completed);
}

void WorldNavigatorCell::Describe(Fields& fields) {
  fields("WorldImage", WorldImage);
  fields("NameText", NameText, FieldRule::Required);
  fields("LevelsText", LevelsText, FieldRule::Required);
  fields("Button", Button);
  fields("HighestWorldUnlockedObject", _highestWorldUnlockedObject);
  fields("PlayerPicture", _playerPicture);
  fields("TextBackground", _textBackground);
  fields("BackgroundImages", _backgroundImages);
  fields("TextUnselectedColor", _textUnselectedColor);
  fields("TextSelectedColor", _textSelectedColor);
  fields("BackgroundUnselectedColor", _backgroundUnselectedColor);
  fields("BackgroundSelectedColor", _backgroundSelectedColor);
  fields("TextBackgroundUnselectedColor", _textBackgroundUnselectedColor);
  fields("TextBackgroundSelectedColor", _textBackgroundSelectedColor);
  fields("ShopsBackground", _shopsBackground);
  fields("ShopsCompletedObject", _shopsCompletedObject);
  fields("ShopsCompletedText", _shopsCompletedText);
  fields("Shops", _shops);
  fields("CompletedStarsText", _completedStarsText);
  fields("FriendsPanel", _friendsPanel);
  fields("StarBackgroundCompleted", _starBackgroundCompleted);
  fields("StarBackgroundUncompleted", _starBackgroundUncompleted);
}

void WorldNavigatorCell::OnCreate() {
  if (!Button) return;
  Button->Clicked.ListenForever([this] {
    // Copied, so that the action may change or destroy this cell.
    if (const auto onClick = _onClick) onClick(WorldID);
  });
}

void WorldNavigatorCell::Populate(const WorldNavigatorCellData& data) {
  WorldID = data.WorldNumberID;
  NameText->Text = data.WorldName;
  LevelsText->Text = data.LevelsRange;
  NameText->Style.Color = LevelsText->Style.Color =
      data.IsSelected ? _textSelectedColor : _textUnselectedColor;
  // An empty list hides the panel, so a reused row doesn't keep the friends of its previous world.
  if (_friendsPanel) {
    _friendsPanel->Object().SetActive(!data.FriendsInWorld.empty());
    _friendsPanel->Populate(data.FriendsInWorld);
  }
  // The parts used below may be null in the locked template and are mostly used without a check,
  // so anything a locked row needs has to be set above this line.
  if (!data.IsUnlocked) return;
  const bool hasAllStars = data.WorldStarInfo.HasAllStars();
  _starBackgroundCompleted->SetActive(hasAllStars);
  _starBackgroundUncompleted->SetActive(!hasAllStars);
  _completedStarsText->Text = data.WorldStarInfo.GetDisplayFraction();
  if (_textBackground) {
    _textBackground->Color = data.IsSelected ? _textBackgroundSelectedColor : _textBackgroundUnselectedColor;
  }
  for (const auto& image : _backgroundImages) {
    image->Color = data.IsSelected ? _backgroundSelectedColor : _backgroundUnselectedColor;
  }
  SetShopStates(data);
  _highestWorldUnlockedObject->SetActive(data.IsHighestUnlockedWorld);
  if (data.IsHighestUnlockedWorld) _playerPicture->Populate(SocialService::UserId(), "");
  _onClick = data.OnClick;
  if (data.WorldImageSprite) WorldImage->Sprite = data.WorldImageSprite;
  // The world already on the map can't be chosen again.
  Button->IsInteractable = !data.IsSelected;
}

void WorldNavigatorCell::SetShopStates(const WorldNavigatorCellData& data) {
  using State = WorldNavigatorCellShopState;
  // Hides every icon first. A row that showed three shops and now shows one would otherwise keep
  // two old icons.
  for (const auto& shop : _shops) shop->Object().SetActive(false);
  size_t completed = 0;
  for (size_t i = 0; i < data.Shops.size(); ++i) {
    const auto& [shop, progress] = data.Shops[i];
    // Missing progress counts as not completed.
    const bool isCompleted = progress && progress->Completed;
    completed += isCompleted;
    // Comes after the count, so shops without an icon still matter: with four icons and five
    // shops, the fifth has no icon but must be completed too.
    if (i >= _shops.size()) continue;
    // Completion wins over the star count. With 12 stars collected, an uncompleted shop that needs
    // 10 is unlocked and one that needs 15 is locked.
    _shops[i]->SetState(isCompleted ? State::Completed
                        : data.WorldStarInfo.CompletedSoFar >= shop->NumberOfStarsNeededToUnlock
                            ? State::Unlocked
                            : State::Locked);
  }
  // A world without shops isn't complete: 0 equals 0, but the first condition fails. With three of
  // three completed, the summary replaces the icons' background.
  const bool areAllCompleted = completed > 0 && completed == data.Shops.size();
  _shopsCompletedObject->SetActive(areAllCompleted);
  // One number serves for both sides because the text belongs to the state where all shops are
  // completed, for example "3/3".
  _shopsCompletedText->Text = fmt::format("{0}/{0}", completed);
  _shopsBackground->SetActive(!areAllCompleted && !data.Shops.empty());
}
