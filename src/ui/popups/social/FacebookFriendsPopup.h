#pragma once

#include "meta/social/SocialService.h"
#include "presentation/popups/Popup.h"
#include "ui/popups/social/FriendCells.h"

/// Base of the popups in which the player chooses friends and does something for all of them at once.
class FacebookFriendsPopup : public Popup, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "FacebookFriendsPopup";
  static constexpr int NumberOfCellsPerRow = 2;

  Handle<RecyclingList> Scroller;
  std::shared_ptr<ObjectTemplate> RowCellForFriendCells;
  Handle<Toggle> SelectAllToggle;
  Handle<Button> AskOrSendButton;
  /// Seen while there is nobody to choose.
  Handle<Label> EmptyText;

  void Describe(Fields& fields) override;
  void OnStart() override;

  int GetNumberOfCells(RecyclingList&) override;
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(RowCellForFriendCells); }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 protected:
  /// Those in sight.
  virtual std::vector<FriendCellData>& GetFriendData() { return InviteableFacebookFriendsList; }
  virtual const char* GetEmptyKey() const { return "NOBODY_TO_INVITE"; }
  /// After the list has changed or another one is in sight.
  void ShowList();
  void LoadInviteableFriends();
  virtual void Send() { SendInvitesToOtherFriends(); }
  void SendInvitesToOtherFriends();
  static ISocialService::Friends GetChosen(const std::vector<FriendCellData>& friends);

  std::vector<FriendCellData> InviteableFacebookFriendsList;

 private:
  void SelectAllToggleChanged(bool isOn);
  /// The big mark says whether all are chosen.
  void RefreshSelectAll();

  bool _isMarkingAll = false;
};

/// Asks other friends to come and play.
class InviteFriendsPopup : public FacebookFriendsPopup {
 public:
  static constexpr const char* ClassName = "InviteFriendsPopup";
  void PopulateWithInvite();
};

/// Asks friends who play for a life, or sends them one; and invites others.
class AskOrSendLivesPopup : public FacebookFriendsPopup {
 public:
  static constexpr const char* ClassName = "AskOrSendLivesPopup";
  Handle<Label> Title, AskOrSendButtonText;
  /// The tabs. The one in sight can't be pressed.
  Handle<Button> GameFriendsTab, OtherFriendsTab;
  /// Sending may be offered unasked.
  static inline bool ShouldOfferSend = true;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void PopulateWithAsk(bool isAsk);
  void ShowTab(bool isGameFriends);

 protected:
  std::vector<FriendCellData>& GetFriendData() override;
  const char* GetEmptyKey() const override;
  void Send() override;

 private:
  void AskOrSendLivesToGameFriends();

  std::vector<FriendCellData> _friendsPlayingThisGame;
  bool _isAskLives = false, _isGameFriendsListShowing = true;
};
