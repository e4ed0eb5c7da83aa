#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RecyclingList.h"
#include "meta/player/FacebookFriend.h"

class FacebookProfileImage;

/// A friend in a selection list.
struct FriendCellData {
  FacebookFriend FriendInfo;
  bool ToggleIsOn = false;
};

/// A friend with picture, name and check mark.
class AskOrSendLivesFriendCell : public Component {
 public:
  static constexpr const char* ClassName = "AskOrSendLivesFriendCell";
  Handle<FacebookProfileImage> ProfilePicture;
  Handle<Label> Name;
  Handle<Toggle> SelectionToggle;
  /// Optional. Shown while the friend is selected.
  Handle<EngineObject> SelectedPaperBackgroundOverlay;
  /// Colours of the name.
  Color SelectedColor, UnselectedColor;

  void Describe(Fields& fields) override;
  void Populate(const FriendCellData& data, std::function<void(bool)> onToggleChanged);

 protected:
  void OnCreate() override;

 private:
  void ShowSelection(bool isSelected);

  std::function<void(bool)> _onToggleChanged;
};

/// A row of several friends.
class FriendRowCell : public ListCell {
 public:
  static constexpr const char* ClassName = "FriendRowCell";
  std::vector<Handle<AskOrSendLivesFriendCell>> SubCells;
  void Describe(Fields& fields) override;
};
