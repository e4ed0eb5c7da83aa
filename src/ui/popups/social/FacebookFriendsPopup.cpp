/*
 * Shows friends in rows of toggles and sends invitations or lives to the chosen ones. The toggles'
 * state lives in the FriendCellData lists, not in the cells: cells write to the list that
 * GetFriendData returns, ShowList redraws from it, and GetChosen collects from it when sending.
 * One derived popup invites friends and joins a circle or another server, the other asks for or
 * sends lives with two lists behind tabs. Answers from the network come later, so their callbacks
 * check a handle to the popup or do without it. The FriendsPopups functions at the end open these
 * popups.
 */
#include "ui/popups/social/FacebookFriendsPopup.h"

#include <algorithm>
#include <sstream>

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/TextField.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "framework/network/HttpClient.h"
#include "framework/values/TimeUtils.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "sdk/online/ServiceConnection.h"
#include "sdk/social/SocialNetwork.h"
#include "service/ServiceProtocol.h"
#include "services/online/OnlineServices.h"
#include "ui/social/FacebookButtonRig.h"

namespace {

/// Friends on other devices can only join through a server.
SocialNetwork* NetworkOnServer() {
  // A network without passwords counts as one without a server, so callers get null for it as well
  // as for a missing network.
  auto* network = Services::Get<SocialNetwork>();
  return network && network->HasPasswords() ? network : nullptr;
}

/// Opens the login window if the server has ended the session, for example after a reset password. Returns
/// false otherwise.
bool AskToReconnect() {
  // Offline it returns false, which leaves the message about the failure to the caller.
  if (!DeviceInfo::HasInternet() || !FacebookButtonRig::WillConnectOrReconnectToFacebook()) return false;
  SocialPopups::DoConnectToFacebookPopupFlow(FacebookConnectEntryPointOptions::Inbox, nullptr);
  return true;
}

}  // namespace

void FacebookFriendsPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("Scroller", Scroller, FieldRule::Required);
  fields("RowCellForFriendCells", RowCellForFriendCells, FieldRule::Required);
  fields("SelectAllToggle", SelectAllToggle, FieldRule::Required);
  fields("AskOrSendButton", AskOrSendButton, FieldRule::Required);
  fields("EmptyText", EmptyText, FieldRule::Required);
  fields("CopyButton", CopyButton, FieldRule::Required);
}

void FacebookFriendsPopup::OnStart() {
  Scroller->SetSource(this);
  SelectAllToggle->Changed.ListenForever([this](bool isOn) { SelectAllToggleChanged(isOn); });
  // Send reads the toggles before the popup closes. Its requests may still be running afterwards.
  OnAnswer(AskOrSendButton, [this] {
    Send();
    Close();
  });
  OnTap(CopyButton, [this] {
    Engine::Current().GetDevice().CopyText(_joinLine);
    GeneralPopups::DisplayBannerAfterDelay("FacebookShareBanner", "INVITE_LINE_COPIED", 0, nullptr);
  });
  ShowList();
}

// Call it once per opening, since the friends are appended without a check for duplicates. They
// start unselected, unlike the friends in AddGameFriends. The invitation is requested without
// waiting for them, and whichever answer arrives redraws the list.
void FacebookFriendsPopup::LoadInviteableFriends() {
  Services::Need<ISocialService>().GetInviteableFriends([self = Handle(this)](const auto& friends) {
    // The player may have closed the popup meanwhile.
    if (!self) return;
    for (const FacebookFriend& who : friends) self->InviteableFacebookFriendsList.push_back({who, false});
    self->ShowList();
  });
  LoadCircle();
}

void FacebookFriendsPopup::LoadCircle() {
  SocialNetwork* network = NetworkOnServer();
  if (!network) return;
  network->GetInvitation([self = Handle(this)](const SocialResult& line) {
    if (!self) return;
    // A failure caused by an ended session swaps this popup for the login window. After other
    // failures the popup stays open, and the copy button is hidden if there is no line to copy.
    if (!line && AskToReconnect()) return self->Close();
    self->_joinLine = line.RawResult;
    self->ShowList();
  });
}

const char* FacebookFriendsPopup::GetEmptyKey() const {
  return NetworkOnServer() ? "INVITE_WITH_LINE" : "INVITE_NEEDS_SERVER";
}

void FacebookFriendsPopup::ShowList() {
  const bool isEmpty = GetFriendData().empty();
  EmptyText->Object().SetActive(isEmpty);
  LocalizedRichUiText::Show(EmptyText, GetEmptyKey());
  SelectAllToggle->Object().SetActive(!isEmpty);
  AskOrSendButton->Object().SetActive(HasFriends());
  CopyButton->Object().SetActive(!_joinLine.empty() && IsCopyButtonShown());
  // Keeps the scroll position, so a late answer or a tap on "select all" doesn't throw the player
  // back to the top.
  Scroller->ReloadInPlace();
  RefreshSelectAll();
}

void FacebookFriendsPopup::RefreshSelectAll() {
  const auto& friends = GetFriendData();
  // Setting the toggle from code must not count as a tap. With two of three friends selected it is
  // set to off, and without this flag a change event would then deselect the other two.
  _isMarkingAll = true;
  // all_of is true for an empty list, hence the separate test.
  SelectAllToggle->SetOn(!friends.empty() && std::ranges::all_of(friends, &FriendCellData::ToggleIsOn));
  _isMarkingAll = false;
}

void FacebookFriendsPopup::SelectAllToggleChanged(bool isOn) {
  // Ignores changes made by RefreshSelectAll. A tap writes the new state to the data first and
  // then redraws the rows from it.
  if (_isMarkingAll) return;
  for (FriendCellData& data : GetFriendData()) data.ToggleIsOn = isOn;
  ShowList();
}

int FacebookFriendsPopup::GetNumberOfCells(RecyclingList&) {
  // Rounds up so that a partly filled row counts. With 3 cells per row, 7 friends give (7 + 2) / 3
  // = 3 rows, and no friends give 2 / 3 = 0.
  return (static_cast<int>(GetFriendData().size()) + NumberOfCellsPerRow - 1) / NumberOfCellsPerRow;
}

ListCell* FacebookFriendsPopup::GetCellView(RecyclingList& list, int dataIndex, int) {
  auto* row = list.TakeCell<FriendRowCell>(RowCellForFriendCells);
  auto& friends = GetFriendData();
  if (row) {
    // With 3 cells per row, row 2 starts at friend 6 and is named "Cell 6 to 8".
    const int first = dataIndex * NumberOfCellsPerRow;
    row->Object().Name =
        "Cell " + std::to_string(first) + " to " + std::to_string(first + NumberOfCellsPerRow - 1);
  }
  for (size_t i = 0; row && i < row->SubCells.size(); ++i) {
    // The row's SubCells must match NumberOfCellsPerRow: with more of them a friend would appear
    // in two rows, with fewer some would be missing.
    const size_t index = static_cast<size_t>(dataIndex * NumberOfCellsPerRow) + i;
    // Set in both directions, because a reused row may have had hidden cells before. In the last
    // row, cells beyond the end of the list are hidden.
    row->SubCells[i]->Object().SetActive(index < friends.size());
    if (index >= friends.size()) continue;
    // Captures the index instead of a reference, which would dangle when the list grows. The index
    // belongs to the list as it was drawn, so a change to the list has to be followed by ShowList.
    row->SubCells[i]->Populate(friends[index], [this, index](bool isOn) {
      GetFriendData()[index].ToggleIsOn = isOn;
      RefreshSelectAll();
    });
  }
  return row;
}

ISocialService::Friends FacebookFriendsPopup::GetChosen(const std::vector<FriendCellData>& friends) {
  ISocialService::Friends chosen;
  for (const FriendCellData& data : friends) {
    if (data.ToggleIsOn) chosen.push_back(data.FriendInfo);
  }
  return chosen;
}

void FacebookFriendsPopup::SendInvitesToOtherFriends() {
  const auto friends = GetChosen(InviteableFacebookFriendsList);
  // No callback is given, so the popup doesn't report how the invitation went.
  if (!friends.empty()) Services::Need<ISocialService>().InviteFriends(friends, nullptr);
}

void InviteFriendsPopup::Describe(Fields& fields) {
  FacebookFriendsPopup::Describe(fields);
  fields("BelowList", BelowList, FieldRule::Required);
  fields("HowToJoin", HowToJoin, FieldRule::Required);
  fields("LineField", LineField, FieldRule::Required);
  fields("JoinButton", JoinButton, FieldRule::Required);
  fields("JoinMessage", JoinMessage, FieldRule::Required);
}

void InviteFriendsPopup::OnStart() {
  FacebookFriendsPopup::OnStart();
  OnTap(JoinButton, [this] { Join(); });
  // Confirming the text field goes through the button, so both ways of joining run the same
  // handler.
  LineField->Confirmed.ListenForever([this] { JoinButton->Invoke(); });
}

void InviteFriendsPopup::ShowList() {
  FacebookFriendsPopup::ShowList();
  BelowList->SetActive(HasFriends());
  LocalizedRichUiText::Show(HowToJoin, GetEmptyKey());
}

void InviteFriendsPopup::Join() {
  // Players may paste the whole message that contained the address.
  std::istringstream words(LineField->Text());
  std::string address, code;
  // Sorts each word into address or code, and the last of each kind wins. In a pasted sentence,
  // `code` ends up as some ordinary word, which does no harm because an address takes precedence
  // below.
  for (std::string word; words >> word;) (ServerAddress::IsAllowed(word) ? address : code) = word;
  if (address.empty() && code.empty()) return LineField->BeginEdit();
  // Blocks a second attempt while this one is running. ShowProblem enables the button again, and
  // success closes the popup.
  JoinButton->IsInteractable = false;
  // A code alone refers to the server already in use. An address with another server's id leads to
  // JoinServer, while one with the same id just joins the circle it names.
  const ServerAddress server = address.empty() ? HttpClient::OwnServer : ServerAddress::Parse(address);
  if (server.Id() != HttpClient::OwnServer.Id()) {
    JoinServer(server);
  } else if (NetworkOnServer()) {
    JoinCircle(address.empty() ? code : server.Circle);
  } else {
    ShowProblem("JOIN_NEEDS_LINE");
  }
}

void InviteFriendsPopup::JoinCircle(const std::string& code) {
  // Reached with an address of the own server that names no circle. It is answered without a
  // request.
  if (code.empty()) return ShowProblem("JOIN_UNKNOWN_CIRCLE");
  Services::Need<SocialNetwork>().JoinCircle(code, [self = Handle(this)](const SocialResult& result) {
    if (!self) return;
    if (!result) {
      const bool isUnknown = result.Error == ServiceProtocol::UnknownCircleError;
      return self->ShowProblem(isUnknown ? "JOIN_UNKNOWN_CIRCLE" : "FRIENDS_NOT_REACHED");
    }
    self->Close();
    // Loads the friends again, since joining a circle can bring new ones.
    Services::Need<PlayerFriendsManager>().RefreshFriendsData(nullptr);
    GeneralPopups::DisplayBannerAfterDelay("FacebookShareBanner", "JOINED_BANNER", 0, nullptr);
  });
}

void InviteFriendsPopup::JoinServer(const ServerAddress& address) {
  LocalizedRichUiText::Show(JoinMessage, "LOADING");
  // The store serves to find out whether the server can be reached. The member keeps it alive
  // until the answer arrives.
  _friendsServer = std::make_shared<OnlineStore>(
      "", [address](const std::string& run) { return std::make_unique<ServiceConnection>(address, run); });
  _friendsServer->AvailabilityChanged.ListenForever([self = Handle(this), address](bool isThere) {
    if (!self) return;
    // The store would try again, but a single attempt is enough.
    const auto server = std::move(self->_friendsServer);
    // The store has moved into a local variable, so it outlives this callback, which it raised
    // itself, and is released when the callback returns.
    if (!isThere) return self->ShowProblem("JOIN_SERVER_AWAY");
    self->Close();
    ProblemPopups::OpenProblemOkPopup("JOIN_SERVER_TITLE", "JOIN_SERVER_MESSAGE", "OKAY_BUTTON",
                                      [address](ProblemOkPopup&) {
                                        // The running game doesn't change servers. The address is
                                        // stored before quitting, and both wait until the player
                                        // answers the popup.
                                        NextServer = address.ToText();
                                        Engine::Current().Quit();
                                      });
  });
}

void InviteFriendsPopup::ShowProblem(const char* key) {
  LocalizedRichUiText::Show(JoinMessage, key);
  LineField->SetText("");  // Otherwise the next line would be added to this one.
  // Undoes the lock from Join. A failing path that doesn't come through here would leave the
  // button disabled.
  JoinButton->IsInteractable = true;
}

void AskOrSendLivesPopup::Describe(Fields& fields) {
  FacebookFriendsPopup::Describe(fields);
  fields("Title", Title, FieldRule::Required);
  fields("AskOrSendButtonText", AskOrSendButtonText, FieldRule::Required);
  fields("GameFriendsTab", GameFriendsTab, FieldRule::Required);
  fields("OtherFriendsTab", OtherFriendsTab, FieldRule::Required);
}

void AskOrSendLivesPopup::OnStart() {
  FacebookFriendsPopup::OnStart();
  OnTap(GameFriendsTab, [this] { ShowTab(true); });
  OnTap(OtherFriendsTab, [this] { ShowTab(false); });
  ShowTab(true);
  // Friends may have joined or left since the start of the game.
  Services::Need<PlayerFriendsManager>().RefreshFriendsData([self = Handle(this)] {
    if (!self) return;
    // Merges into the list instead of rebuilding it, so selections made while waiting are kept.
    self->AddGameFriends();
    self->ShowList();
  });
}

void AskOrSendLivesPopup::PopulateWithAsk(bool isAsk) {
  // Must come before AddGameFriends, which uses it to pick the friends who may be asked or the
  // ones who may receive a life.
  _isAskLives = isAsk;
  LocalizedRichUiText::Show(Title, isAsk ? "POPUP_ASK_FOR_LIVES_TITLE" : "POPUP_SEND_LIVES_TITLE");
  LocalizedRichUiText::Show(AskOrSendButtonText, isAsk ? "FRIEND_ASK_BUTTON" : "SEND_BUTTON");
  AddGameFriends();
  LoadInviteableFriends();
  if (isAsk) {
    AnalyticsEventService::Send(KQAnalyticsEventOptions::FacebookAskLivesPromptViewed);
  } else {
    // Opening the popup for sending counts as the daily offer, however it was opened.
    // TryPeriodicSendLivesPopup reads both values.
    ShouldOfferSend = false;
    Services::Need<PlayerManager>().PlayerData().TimeLastOfferedSendLives =
        TimeUtils::GetTimeNowInMilliseconds();
  }
}

void AskOrSendLivesPopup::AddGameFriends() {
  const auto& friends = Services::Need<PlayerFriendsManager>();
  // Drops friends who no longer play, then adds new ones already selected. Entries that stay keep
  // their place and selection: if A is deselected, B leaves and C joins, the list becomes A
  // deselected, C selected.
  std::erase_if(_friendsPlayingThisGame, [&](const FriendCellData& data) {
    return !friends.GetFriendWhoPlaysByID(data.FriendInfo.facebookId);
  });
  for (const FacebookFriend& who :
       _isAskLives ? friends.GetFriendsPlayerMayAskALife() : friends.GetFriendsPlayerMaySendALife()) {
    const bool isListed = std::ranges::any_of(_friendsPlayingThisGame, [&](const FriendCellData& data) {
      return data.FriendInfo.facebookId == who.facebookId;
    });
    if (!isListed) _friendsPlayingThisGame.push_back({who, true});
  }
}

void AskOrSendLivesPopup::ShowTab(bool isGameFriends) {
  // Set before ShowList, because GetFriendData, GetEmptyKey and the rows depend on it. The tab in
  // view is disabled, so it can't be chosen again.
  _isGameFriendsListShowing = isGameFriends;
  GameFriendsTab->IsInteractable = !isGameFriends;
  OtherFriendsTab->IsInteractable = isGameFriends;
  ShowList();
  // Without the scroll position of the other list.
  Scroller->ReloadData();
}

std::vector<FriendCellData>& AskOrSendLivesPopup::GetFriendData() {
  // Each list holds its own selection, so switching tabs loses nothing.
  return _isGameFriendsListShowing ? _friendsPlayingThisGame : InviteableFacebookFriendsList;
}

const char* AskOrSendLivesPopup::GetEmptyKey() const {
  if (!_isGameFriendsListShowing) return FacebookFriendsPopup::GetEmptyKey();
  return _isAskLives ? "NOBODY_TO_ASK" : "NOBODY_TO_SEND_TO";
}

// Covers both lists, whichever tab is in view, so friends selected on the hidden tab are included.
void AskOrSendLivesPopup::Send() {
  AskOrSendLivesToGameFriends();
  SendInvitesToOtherFriends();
}

void AskOrSendLivesPopup::AskOrSendLivesToGameFriends() {
  const auto friends = GetChosen(_friendsPlayingThisGame);
  if (friends.empty()) return;
  // Holds copies and no pointer to the popup, which closes right after Send. Friends are marked
  // only after success, so a failed attempt doesn't use up their turn.
  const auto remember = [isAsk = _isAskLives, friends](bool isSent) {
    if (!isSent) return FriendsPopups::ShowSendingFailed();
    Services::Need<PlayerFriendsManager>().MarkListOfFriendsSentOrAskedLifeDateAsNow(isAsk, friends);
    GeneralPopups::DisplayBannerAfterDelay("FacebookShareBanner",
                                           isAsk ? "LIVES_ASKED_BANNER" : "LIVES_SENT_BANNER", 0.3f, nullptr);
  };
  ISocialService& service = Services::Need<ISocialService>();
  _isAskLives ? service.AskForLives(1, friends, remember) : service.SendLives(1, friends, remember);
}

Popup* FriendsPopups::OpenAskForLivesPopup() {
  return Open<AskOrSendLivesPopup>("AskOrSendLivesPopup", &AskOrSendLivesPopup::PopulateWithAsk, true);
}

Popup* FriendsPopups::OpenSendLivesPopup() {
  return Open<AskOrSendLivesPopup>("AskOrSendLivesPopup", &AskOrSendLivesPopup::PopulateWithAsk, false);
}

void FriendsPopups::ShowSendingFailed() {
  // An ended session is dealt with by the login window. Otherwise the message depends on whether
  // the device is offline or the friends couldn't be reached.
  if (AskToReconnect()) return;
  if (DeviceInfo::HasInternet()) {
    ProblemPopups::ShowGeneralErrorPopup("FRIENDS_NOT_REACHED");
  } else {
    ProblemPopups::ShowNoInternetPopup();
  }
}

void FriendsPopups::SetShouldOfferSendingLives(bool shouldOffer) {
  AskOrSendLivesPopup::ShouldOfferSend = shouldOffer;
}

void FriendsPopups::TryPeriodicSendLivesPopup() {
  if (!AskOrSendLivesPopup::ShouldOfferSend || !Services::Need<ISocialService>().IsLoggedIntoFacebookSdk())
    return;
  // Checked before the time, so a day without eligible friends doesn't open an empty popup or
  // reset the timer.
  if (Services::Need<PlayerFriendsManager>().GetFriendsPlayerMaySendALife().empty()) return;
  const int64_t passed = TimeUtils::GetTimeNowInMilliseconds() -
                         Services::Need<PlayerManager>().PlayerData().TimeLastOfferedSendLives;
  // Negative if the clock was ahead at the last offer.
  if (passed < 0 || passed >= TimeUtils::MILLISECONDS_IN_A_DAY) OpenSendLivesPopup();
}

void FriendsPopups::DoInviteMoreFacebookFriends() {
  if (!DeviceInfo::HasInternet()) {
    ProblemPopups::ShowNoInternetPopup();
    return;
  }
  Open<InviteFriendsPopup>("InviteFriendsPopup", &InviteFriendsPopup::PopulateWithInvite);
}
