#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/UiImage.h"
#include "meta/player/FacebookGiftData.h"

class FacebookProfileImage;

/// Data of a row: a single message, or several of the same kind.
struct InboxCellData {
  using Messages = std::vector<FacebookGiftData>;
  Messages DataList;
  std::function<void(const Messages&)> ProcessMessagesAction;

  GiftType Type() const { return DataList.front().type; }
  bool IsConsolidated() const { return DataList.size() > 1; }
};

/// Shows a row with one or several messages, and lets the player respond.
class InboxCell : public ListCell {
 public:
  static constexpr const char* ClassName = "InboxCell";
  /// In the order of the messages. Unused pictures are hidden.
  std::vector<Handle<FacebookProfileImage>> FriendsProfilePictures;
  Handle<Label> DescriptionText, AcceptOrSendButtonText;
  Handle<Button> AcceptOrSendButton;
  Handle<UiImage> SendOrReceiveHeartImage;
  std::shared_ptr<Sprite> GiftedLivesImage, AskForLivesImage;

  void Describe(Fields& fields) override;
  void Populate(InboxCellData data);
  void ProcessMessages();
  static std::string GetDescriptionKey(const InboxCellData& data);

 protected:
  void OnCreate() override;

 private:
  InboxCellData _data;
};
