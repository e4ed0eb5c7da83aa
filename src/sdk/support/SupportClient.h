#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "sdk/recorder/Recorder.h"

/// Client of player support. A conversation is a shared folder with one text file per message. Support staff
/// answer by adding files whose names end with "-team.txt". The game provides the screens. Main thread only.
class SupportClient {
 public:
  struct Message {
    bool IsFromTeam = false;
    std::string Text;
  };

  /// shared: folder of all conversations; own: this device's folder.
  SupportClient(std::filesystem::path shared, const std::filesystem::path& own);

  /// Open the screens, which can then read the conversation.
  std::function<void()> ShowFaqScreen, ShowConversationScreen;
  /// Response to `RequestUnreadMessagesCount`: a number as text.
  Signal<const std::string&> UnreadMessagesCounted;

  void Install(const AnyValue::Map& configuration);
  /// Responds later, or never without a connection.
  void RequestUnreadMessagesCount(bool isOnline);
  // options: information about the player for support.
  void ShowFaqs(const AnyValue::Map& options);
  void ShowConversation(const AnyValue::Map& options);

  /// Selects the player's conversation.
  void SetPlayer(const std::string& id);
  /// Oldest first. Marks the messages as read.
  std::vector<Message> ReadConversation();
  /// Returns false if the message can't be sent.
  bool Send(const std::string& text);

 private:
  std::vector<std::filesystem::path> Files() const;

  std::filesystem::path _shared;
  std::filesystem::path _readFile;
  Recorder _records;
  std::string _player;
  Subscription _answer;
};
