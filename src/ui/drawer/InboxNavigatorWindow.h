#pragma once

#include "framework/core/Signal.h"
#include "ui/drawer/InboxCells.h"
#include "ui/social/FacebookButtonRig.h"

/// Drawer window with messages from friends: lives to collect and requests to answer. Offers to connect if
/// the player isn't logged in to the social network.
class InboxNavigatorWindow : public Component, public RecyclingListSource {
 public:
  using Messages = InboxCellData::Messages;
  static constexpr const char* ClassName = "InboxNavigatorWindow";
  /// Number of messages of the same kind that share a row of the list.
  static constexpr size_t MessagesInARow = 5;

  /// InviteButton is part of the empty inbox and invites friends who don't play yet.
  Handle<FacebookButtonRig> FacebookConnectButton, InviteButton;
  /// ConnectView is shown while the player isn't connected. Otherwise, NoMessagesView is shown if the inbox
  /// is empty.
  Handle<EngineObject> ConnectView, NoMessagesView;
  std::shared_ptr<ObjectTemplate> SingleItemCell, MultipleItemCell;
  Handle<RecyclingList> Scroller;
  /// Opens the popup for sending lives. Hidden while the player can't send any.
  Handle<Button> SendAllLives;

  void Describe(Fields& fields) override;
  void RefreshInbox();
  /// Groups messages of the same kind into rows of `MessagesInARow`. Each remaining message gets its own row
  /// at the end, gifts first.
  static std::vector<Messages> GroupMessages(const Messages& inbox);

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(_content.size()); }
  float GetCellViewSize(RecyclingList& list, int dataIndex) override;
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override {
    _playerChanges.Reset();
    _friendChanges.Reset();
  }

 private:
  void CloseDrawer();
  const std::shared_ptr<ObjectTemplate>& TemplateOf(int dataIndex) const;
  void ProcessGiftedLivesMessages(const Messages& messages);
  void ProcessAskForLivesMessages(const Messages& messages);

  std::vector<Messages> _content;
  /// Size delta of the list while `SendAllLives` is visible.
  float _listHeight = 0;
  Subscription _playerChanges, _friendChanges;
};
