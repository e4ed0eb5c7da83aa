/*
 * Lists the player's messages in rows and carries out the answer to a row. RefreshInbox is the
 * single place that rebuilds _content and decides which views are visible; it runs on enabling and
 * on changes of the player or the friends. The list then asks for the size and cell of a row by
 * its index in _content. A pressed cell returns its messages, which are either collected as lives
 * or answered by sending lives.
 */
#include "ui/drawer/InboxNavigatorWindow.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "services/social/InboxService.h"
#include "ui/drawer/DrawerView.h"

namespace {

InboxService::Ids GetIds(const InboxNavigatorWindow::Messages& messages) {
  InboxService::Ids ids;
  // A missing id becomes an empty string, so the result has as many entries as there are messages.
  for (const FacebookGiftData& message : messages) ids.push_back(message.id.value_or(""));
  return ids;
}

}  // namespace

void InboxNavigatorWindow::Describe(Fields& fields) {
  fields("FacebookConnectButton", FacebookConnectButton, FieldRule::Required);
  fields("InviteButton", InviteButton, FieldRule::Required);
  fields("ConnectView", ConnectView, FieldRule::Required);
  fields("NoMessagesView", NoMessagesView, FieldRule::Required);
  fields("SingleItemCell", SingleItemCell, FieldRule::Required);
  fields("MultipleItemCell", MultipleItemCell, FieldRule::Required);
  fields("Scroller", Scroller, FieldRule::Required);
  fields("SendAllLives", SendAllLives, FieldRule::Required);
}

void InboxNavigatorWindow::OnCreate() {
  Scroller->SetSource(this);
  // Taken before RefreshInbox changes the size. RefreshInbox computes from this value, so repeated
  // refreshes don't add the extra room again and again.
  _listHeight = Scroller->GetRect()->SizeDelta().Y;
  const auto connect = [] {
    SocialPopups::DoConnectToFacebookPopupFlow(FacebookConnectEntryPointOptions::Inbox, nullptr);
  };
  FacebookConnectButton->AddOnClickAction(connect);
  InviteButton->AddOnClickAction([this, connect] {
    // The player has to connect before inviting. In that case the drawer stays open.
    if (FacebookButtonRig::WillConnectOrReconnectToFacebook()) return connect();
    FriendsPopups::DoInviteMoreFacebookFriends();
    CloseDrawer();
  });
  SendAllLives->Clicked.ListenForever([this] {
    FriendsPopups::OpenSendLivesPopup();
    CloseDrawer();
  });
}

void InboxNavigatorWindow::CloseDrawer() {
  // Does nothing if the window isn't placed inside a drawer.
  if (auto* drawer = Object().GetComponentInParent<DrawerView>()) drawer->Close();
}

void InboxNavigatorWindow::OnEnable() {
  _playerChanges = Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen(
      [this] { RefreshInbox(); });
  // Shows what is known now; the friends requested below cause another refresh through the
  // listener, which is registered before the request.
  RefreshInbox();
  // Friends may have joined since the start of the game.
  PlayerFriendsManager& friends = Services::Need<PlayerFriendsManager>();
  _friendChanges = friends.Listeners.Listen([this] { RefreshInbox(); });
  friends.RefreshFriendsData(nullptr);
}

void InboxNavigatorWindow::RefreshInbox() {
  const bool isConnected = !FacebookButtonRig::WillConnectOrReconnectToFacebook();
  ConnectView->SetActive(!isConnected);
  _content =
      isConnected ? GroupMessages(Services::Need<InboxService>().GetMessages()) : std::vector<Messages>();
  NoMessagesView->SetActive(isConnected && _content.empty());
  Scroller->Object().SetActive(!_content.empty());
  // The button needs a connected player, an active login in the SDK and at least one friend who
  // can receive a life.
  const bool maySend = isConnected && Services::Need<ISocialService>().IsLoggedIntoFacebookSdk() &&
                       !Services::Need<PlayerFriendsManager>().GetFriendsPlayerMaySendALife().empty();
  SendAllLives->Object().SetActive(maySend);
  // Without the button, the list uses its space.
  const float room = maySend ? 0 : SendAllLives->GetRect()->Size().Y;
  // With a stored height of 600 and a button of 80, the list gets 600 while the button is visible
  // and 680 while it is hidden.
  Scroller->GetRect()->SetSizeDelta({Scroller->GetRect()->SizeDelta().X, _listHeight + room});
  if (isConnected) {
    Scroller->ReloadInPlace();
  } else {
    FacebookConnectButton->Refresh();
  }
}

// Seven gifts and three requests become six rows: one with five gifts, then two single gifts and
// three single requests. Full rows come in the order in which they fill up, so gifts and requests
// can alternate there.
std::vector<InboxNavigatorWindow::Messages> InboxNavigatorWindow::GroupMessages(const Messages& inbox) {
  std::vector<Messages> rows;
  Messages gifts, wishes;
  for (const FacebookGiftData& message : inbox) {
    Messages& group = message.type == GiftType::Lives ? gifts : wishes;
    group.push_back(message);
    // Moves the full group into the list and leaves an empty one for the next messages.
    if (group.size() == MessagesInARow) rows.push_back(std::exchange(group, {}));
  }
  for (const Messages* left : {&gifts, &wishes}) {
    for (const FacebookGiftData& message : *left) rows.push_back({message});
  }
  return rows;
}

// Both the height and the cell of a row come from this choice, so the space that the list reserves
// matches what it shows. The index must be within _content.
const std::shared_ptr<ObjectTemplate>& InboxNavigatorWindow::TemplateOf(int dataIndex) const {
  return _content[static_cast<size_t>(dataIndex)].size() > 1 ? MultipleItemCell : SingleItemCell;
}

float InboxNavigatorWindow::GetCellViewSize(RecyclingList& list, int dataIndex) {
  return list.HeightOf(TemplateOf(dataIndex));
}

ListCell* InboxNavigatorWindow::GetCellView(RecyclingList& list, int dataIndex, int) {
  auto* cell = list.TakeCell<InboxCell>(TemplateOf(dataIndex));
  const Messages& messages = _content[static_cast<size_t>(dataIndex)];
  const bool isGift = messages[0].type == GiftType::Lives;
  if (cell) {
    // The cell gets its own copy of the messages, so it stays valid when RefreshInbox replaces
    // _content while they are being processed.
    cell->Populate({messages, [this, isGift](const Messages& all) {
                      isGift ? ProcessGiftedLivesMessages(all) : ProcessAskForLivesMessages(all);
                    }});
  }
  return cell;
}

void InboxNavigatorWindow::ProcessGiftedLivesMessages(const Messages& messages) {
  LivesModule& lives = Services::Need<PlayerManager>().LivesModule;
  Messages taken;
  for (const FacebookGiftData& message : messages) {
    // Stops at the first life that can't be added. If the third of five fails, two messages are
    // deleted, three stay in the inbox and the popup opens.
    if (!lives.AddLives(1, true, CollectionSourceOptions::Inbox, message.id)) break;
    taken.push_back(message);
  }
  // Saved atomically with the lives: both are in the player's document.
  Services::Need<InboxService>().DeleteLivesMessageBatch(GetIds(taken));
  if (taken.size() < messages.size()) LivesPopups::OpenLivesAlreadyFullPopup();
}

void InboxNavigatorWindow::ProcessAskForLivesMessages(const Messages& messages) {
  ISocialService::Friends friends;
  for (const FacebookGiftData& message : messages) {
    const std::string id = message.fromId.value_or("");
    const FacebookFriend* known = Services::Need<PlayerFriendsManager>().GetFriendWhoPlaysByID(id);
    // A sender who isn't in the friends list can still be answered, using the name and id from the
    // message.
    friends.push_back(known ? *known : FacebookFriend{message.from.value_or(""), id, "", ""});
  }
  // The messages are captured by copy because the answer may arrive after the row's data is gone.
  // The window itself isn't captured, so the callback doesn't depend on it still existing.
  Services::Need<ISocialService>().SendLives(1, friends, [messages](bool isSent) {
    // If sending failed, keep the requests in the inbox.
    Services::Need<InboxService>().DeleteMessages(isSent ? GetIds(messages) : InboxService::Ids());
    if (!isSent) FriendsPopups::ShowSendingFailed();
  });
}
