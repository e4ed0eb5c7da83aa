#pragma once

#include <memory>

#include "meta/social/SocialService.h"
#include "presentation/popups/Popup.h"
#include "ui/popups/social/FriendCells.h"

class OnlineStore;
class TextField;
struct ServerAddress;

/// Base of popups in which the player selects friends for a common action. Friends on other devices join the
/// player's circle with an address, which can be copied.
class FacebookFriendsPopup : public Popup, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "FacebookFriendsPopup";
  static constexpr int NumberOfCellsPerRow = 2;

  Handle<RecyclingList> Scroller;
  std::shared_ptr<ObjectTemplate> RowCellForFriendCells;
  Handle<Toggle> SelectAllToggle;
  Handle<Button> AskOrSendButton;
  /// Shown if the list is empty.
  Handle<Label> EmptyText;
  /// Copies the line that starts the game of a friend on another device. Hidden without a server.
  Handle<Button> CopyButton;

  void Describe(Fields& fields) override;
  void OnStart() override;

  int GetNumberOfCells(RecyclingList&) override;
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(RowCellForFriendCells); }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 protected:
  /// The currently visible list.
  virtual std::vector<FriendCellData>& GetFriendData() { return InviteableFacebookFriendsList; }
  /// By default, explains how friends on other devices can join.
  virtual const char* GetEmptyKey() const;
  /// Returns whether the action button has anybody to address.
  virtual bool HasFriends() const { return !InviteableFacebookFriendsList.empty(); }
  virtual bool IsCopyButtonShown() const { return true; }
  /// Call it after the list has changed or another one was selected.
  virtual void ShowList();
  void LoadInviteableFriends();
  virtual void Send() { SendInvitesToOtherFriends(); }
  void SendInvitesToOtherFriends();
  static ISocialService::Friends GetChosen(const std::vector<FriendCellData>& friends);

  std::vector<FriendCellData> InviteableFacebookFriendsList;

 private:
  void SelectAllToggleChanged(bool isOn);
  /// Updates the check mark that shows whether all are selected.
  void RefreshSelectAll();
  void LoadCircle();

  bool _isMarkingAll = false;
  /// Line to copy, or empty.
  std::string _joinLine;
};

/// Invites friends who don't play yet. Also takes the line that a friend has copied here.
class InviteFriendsPopup : public FacebookFriendsPopup {
 public:
  static constexpr const char* ClassName = "InviteFriendsPopup";
  /// The space below the list of friends. Hidden without friends.
  Handle<EngineObject> BelowList;
  /// Explains there how friends on other devices can join. Without friends, the list shows this text itself.
  Handle<Label> HowToJoin;
  /// For a friend's line, or only its code.
  Handle<TextField> LineField;
  Handle<Button> JoinButton;
  /// Explains the field, or why the line was refused.
  Handle<Label> JoinMessage;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void PopulateWithInvite() { LoadInviteableFriends(); }

 protected:
  void ShowList() override;

 private:
  /// Follows the line in the field.
  void Join();
  void JoinCircle(const std::string& code);
  /// The game starts again with another server, if there is one at this address.
  void JoinServer(const ServerAddress& address);
  void ShowProblem(const char* key);

  /// Tries to reach the friend's server.
  std::shared_ptr<OnlineStore> _friendsServer;
};

/// Asks friends for lives or sends them lives. Also invites others.
class AskOrSendLivesPopup : public FacebookFriendsPopup {
 public:
  static constexpr const char* ClassName = "AskOrSendLivesPopup";
  Handle<Label> Title, AskOrSendButtonText;
  /// The tab of the visible list is disabled.
  Handle<Button> GameFriendsTab, OtherFriendsTab;
  /// If true, the popup for sending lives may open automatically.
  static inline bool ShouldOfferSend = true;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void PopulateWithAsk(bool isAsk);
  void ShowTab(bool isGameFriends);

 protected:
  std::vector<FriendCellData>& GetFriendData() override;
  const char* GetEmptyKey() const override;
  bool HasFriends() const override {
    return !_friendsPlayingThisGame.empty() || FacebookFriendsPopup::HasFriends();
  }
  bool IsCopyButtonShown() const override {
    return !_isGameFriendsListShowing && InviteableFacebookFriendsList.empty();
  }
  void Send() override;

 private:
  /// Adds the friends who can get a life or be asked for one, unless they are already in the list.
  void AddGameFriends();
  void AskOrSendLivesToGameFriends();

  std::vector<FriendCellData> _friendsPlayingThisGame;
  bool _isAskLives = false, _isGameFriendsListShowing = true;
};
