#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "sdk/recorder/Recorder.h"

/// The line to the people who help players. A conversation is a folder that games share with them, with one
/// text file a message: those whose names end in "-team.txt" are their answers, which they write there. The
/// screens belong to the game. Main thread.
class SupportClient {
 public:
  struct Message {
    bool IsFromTeam = false;
    std::string Text;
  };

  /// `shared` holds all conversations, `own` is the device's.
  SupportClient(std::filesystem::path shared, const std::filesystem::path& own);

  /// What opens the screens. They may ask for the conversation below.
  std::function<void()> ShowFaqScreen, ShowConversationScreen;
  /// The answer to `RequestUnreadMessagesCount`, as a number in text.
  Signal<const std::string&> UnreadMessagesCounted;

  void Install(const AnyValue::Map& configuration);
  /// Answers later; not at all without a connection.
  void RequestUnreadMessagesCount(bool isOnline);
  // With what the people are to know of the player.
  void ShowFaqs(const AnyValue::Map& options);
  void ShowConversation(const AnyValue::Map& options);

  /// Whose conversation it is.
  void SetPlayer(const std::string& id);
  /// The oldest first. They count as read from now on.
  std::vector<Message> ReadConversation();
  /// False when it can't be sent.
  bool Send(const std::string& text);

 private:
  std::vector<std::filesystem::path> Files() const;

  std::filesystem::path _shared;
  std::filesystem::path _readFile;
  Recorder _records;
  std::string _player;
  Subscription _answer;
};
