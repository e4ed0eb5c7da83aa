#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "framework/core/Signal.h"
#include "sdk/online/OnlineClient.h"
#include "sdk/recorder/Recorder.h"

/// Client of player support. The online service keeps the conversation of the logged-in account
/// (`SupportRequests`); the game provides the screens. Main thread only.
class SupportClient : public OnlineClient {
 public:
  struct Message {
    bool IsFromTeam = false;
    std::string Text;
  };

  /// own: this device's folder.
  SupportClient(OnlineStore& store, const std::filesystem::path& own);

  /// Open the screens, which can then load the conversation.
  std::function<void()> ShowFaqScreen, ShowConversationScreen;
  /// Response to `RequestUnreadMessagesCount`: a number as text.
  Signal<const std::string&> UnreadMessagesCounted;

  void Install(const AnyValue::Map& configuration);
  /// Responds later, or never without a connection.
  void RequestUnreadMessagesCount(bool isOnline);
  // options: information about the player. The team receives it with the next message.
  void ShowFaqs(const AnyValue::Map& options);
  void ShowConversation(const AnyValue::Map& options);

  /// Calls back with the messages, oldest first, and marks them as read. Doesn't call back without an answer.
  void LoadConversation(std::function<void(const std::vector<Message>&)> callback);
  /// Calls back with whether the service has the message. Repeat it otherwise; it is stored only once.
  void Send(const std::string& text, std::function<void(bool)> callback);

 private:
  /// Number of the team's messages that the player has seen in the current account.
  int ReadSeen() const;

  AnyValue::Map _about;
  std::filesystem::path _readFile;
  Recorder _records;
};
