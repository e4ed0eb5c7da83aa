#pragma once

#include "framework/core/Signal.h"
#include "ui/drawer/InboxCells.h"
#include "ui/social/FacebookButtonRig.h"

/// The drawer's window with what friends have sent: lives to take, and wishes to answer. Without a session at
/// the social network it offers to connect.
class InboxNavigatorWindow : public Component, public RecyclingListSource {
 public:
  using Messages = InboxCellData::Messages;
  static constexpr const char* ClassName = "InboxNavigatorWindow";
  /// So many of one kind share a row.
  static constexpr size_t MessagesInARow = 5;

  /// The second one stands in an empty inbox and leads to friends who don't play yet.
  Handle<FacebookButtonRig> FacebookConnectButton, InviteButton;
  /// Seen with that button, and in an empty inbox.
  Handle<EngineObject> ConnectView, NoMessagesView;
  std::shared_ptr<ObjectTemplate> SingleItemCell, MultipleItemCell;
  Handle<RecyclingList> Scroller;
  /// To all friends who may be sent a life.
  Handle<Button> SendAllLives;

  void Describe(Fields& fields) override;
  void RefreshInbox();
  /// Full rows first, in the order in which they filled up; then the gifts that are left over, then the
  /// wishes.
  static std::vector<Messages> GroupMessages(const Messages& inbox);

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(_content.size()); }
  float GetCellViewSize(RecyclingList& list, int dataIndex) override;
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override { _playerChanges.Reset(); }

 private:
  void CloseDrawer();
  const std::shared_ptr<ObjectTemplate>& TemplateOf(int dataIndex) const;
  void ProcessGiftedLivesMessages(const Messages& messages);
  void ProcessAskForLivesMessages(const Messages& messages);

  std::vector<Messages> _content;
  /// Of the list beside the button, against the window.
  float _listHeight = 0;
  Subscription _playerChanges;
};
