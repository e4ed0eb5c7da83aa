/*
 * Fills the cells of a friend list and passes on changes of their check marks. A cell can be
 * populated repeatedly, so Populate replaces picture, name, check mark and callback together. The
 * toggle gets one lasting listener in OnCreate, which looks up the current callback at each
 * change.
 */
#include "ui/popups/social/FriendCells.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/views/FacebookProfileImage.h"

void AskOrSendLivesFriendCell::Describe(Fields& fields) {
  fields("ProfilePicture", ProfilePicture, FieldRule::Required);
  fields("Name", Name, FieldRule::Required);
  fields("SelectionToggle", SelectionToggle, FieldRule::Required);
  fields("SelectedPaperBackgroundOverlay", SelectedPaperBackgroundOverlay);
  fields("SelectedColor", SelectedColor);
  fields("UnselectedColor", UnselectedColor);
}

void AskOrSendLivesFriendCell::OnCreate() {
  SelectionToggle->Changed.ListenForever([this](bool isOn) {
    ShowSelection(isOn);
    SafeInvoke(_onToggleChanged, isOn);
  });
}

void AskOrSendLivesFriendCell::ShowSelection(bool isSelected) {
  if (SelectedPaperBackgroundOverlay) SelectedPaperBackgroundOverlay->SetActive(isSelected);
  Name->Style.Color = isSelected ? SelectedColor : UnselectedColor;
}

void AskOrSendLivesFriendCell::Populate(const FriendCellData& data,
                                        std::function<void(bool)> onToggleChanged) {
  ProfilePicture->Populate(data.FriendInfo.facebookId, data.FriendInfo.profilePictureUrl);
  // Escaped, because players choose their own names.
  Name->Text = TextLayout::Escape(data.FriendInfo.name);
  // Cleared before SetOn, so that setting the check mark can't reach the former friend's callback.
  _onToggleChanged = nullptr;
  SelectionToggle->SetOn(data.ToggleIsOn);
  // Called directly too, so the colours don't depend on whether SetOn reports a change.
  ShowSelection(data.ToggleIsOn);
  _onToggleChanged = std::move(onToggleChanged);
}

void FriendRowCell::Describe(Fields& fields) {
  fields("SubCells", SubCells, FieldRule::Required);
}
