/*
 * Draws an inbox row from its messages and hands them back to the owner of the list when the
 * button is pressed. Populate stores the data and derives pictures, text and icon from it;
 * ProcessMessages later takes that data out and passes it to the action. The list must hold at
 * least one message when it is populated, because the kind of the row is read from the first one.
 */
#include "ui/drawer/InboxCells.h"

#include <algorithm>

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/views/FacebookProfileImage.h"
#include "presentation/views/LocalizedRichUiText.h"

namespace {

std::string GetSenderName(const FacebookGiftData& message) {
  // The name in the friends list takes precedence over the one in the message. If both are
  // missing, the result is an empty string.
  const FacebookFriend* who =
      Services::Need<PlayerFriendsManager>().GetFriendWhoPlaysByID(message.fromId.value_or(""));
  return who && !who->name.empty() ? who->name : message.from.value_or("");
}

}  // namespace

void InboxCell::Describe(Fields& fields) {
  fields("FriendsProfilePictures", FriendsProfilePictures, FieldRule::Required);
  fields("DescriptionText", DescriptionText, FieldRule::Required);
  fields("AcceptOrSendButton", AcceptOrSendButton, FieldRule::Required);
  fields("AcceptOrSendButtonText", AcceptOrSendButtonText, FieldRule::Required);
  fields("SendOrReceiveHeartImage", SendOrReceiveHeartImage, FieldRule::Required);
  fields("GiftedLivesImage", GiftedLivesImage);
  fields("AskForLivesImage", AskForLivesImage);
}

void InboxCell::OnCreate() {
  AcceptOrSendButton->Clicked.ListenForever([this] { ProcessMessages(); });
}

std::string InboxCell::GetDescriptionKey(const InboxCellData& data) {
  const bool isGift = data.Type() == GiftType::Lives;
  if (!data.IsConsolidated())
    return isGift ? "INBOX_SINGLE_SENT_LIFE_{0}NAME" : "INBOX_SINGLE_ASK_LIFE_{0}NAME";
  // Compares every sender with the first. For example, three requests from A, A and B give
  // INBOX_MANY_ASK_LIVES_{0}NAME_DIFF, while A, A and A end in _SAME.
  const bool isOneFriend = std::ranges::all_of(
      data.DataList, [&](const FacebookGiftData& other) { return other.fromId == data.DataList[0].fromId; });
  return std::string(isGift ? "INBOX_MANY_SENT_LIVES_{0}NAME" : "INBOX_MANY_ASK_LIVES_{0}NAME") +
         (isOneFriend ? "_SAME" : "_DIFF");
}

void InboxCell::Populate(InboxCellData data) {
  _data = std::move(data);
  const bool isGift = _data.Type() == GiftType::Lives;
  // With five pictures and two messages, pictures 0 and 1 are filled and the other three are
  // hidden. Hiding matters because a reused row may still show earlier senders.
  for (size_t i = 0; i < FriendsProfilePictures.size(); ++i) {
    const bool isShown = i < _data.DataList.size();
    FriendsProfilePictures[i]->Object().SetActive(isShown);
    if (isShown) FriendsProfilePictures[i]->Populate(_data.DataList[i].fromId.value_or(""), "");
  }
  // Escaped, because players choose their own names.
  DescriptionText->Text = LocalizationManager::Instance->Localize(
      GetDescriptionKey(_data), {TextLayout::Escape(GetSenderName(_data.DataList[0]))});
  LocalizedRichUiText::Show(AcceptOrSendButtonText, isGift ? "ACCEPT_BUTTON" : "SEND_BUTTON");
  SendOrReceiveHeartImage->Sprite = isGift ? GiftedLivesImage : AskForLivesImage;
}

void InboxCell::ProcessMessages() {
  // Cleared first, since the list is rebuilt and may reuse this row.
  const InboxCellData data = std::exchange(_data, {});
  // A second press before the row is populated again finds an empty list and does nothing.
  if (!data.DataList.empty()) data.ProcessMessagesAction(data.DataList);
}
