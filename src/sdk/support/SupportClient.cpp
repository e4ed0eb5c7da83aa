/*
 * Exchanges messages between the player and the team, and counts the team's unread answers.
 * `LoadConversation` stores how many answers the player has seen, together with the account, and
 * `RequestUnreadMessagesCount` subtracts that number from the service's count. Opening the
 * questions or the conversation records the event and keeps its options, which `Send` attaches to
 * later messages.
 */
#include "sdk/support/SupportClient.h"

#include <algorithm>
#include <sstream>

#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/core/SafeInvoke.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"

namespace {

const Logger logger("SupportClient");

using Answer = OnlineAnswer<AnyValue::Map>;

}  // namespace

SupportClient::SupportClient(OnlineStore& store, const std::filesystem::path& own)
    : OnlineClient(store), _readFile(own / "support-read"), _records(own / "support.jsonl") {}

void SupportClient::Install(const AnyValue::Map& configuration) {
  _records.Write("install", configuration);
}

// The file holds the number and the account, such as "3 abc". A missing file or another player's
// account gives 0, so everything counts as unread.
int SupportClient::ReadSeen() const {
  std::istringstream kept(TextResources::ReadFile(_readFile).value_or(""));
  int seen = 0;
  std::string account;
  kept >> seen >> account;
  return account == Store().GetSession().User ? seen : 0;
}

void SupportClient::RequestUnreadMessagesCount(bool isOnline) {
  if (!isOnline) return;
  Ask("SupportAnswerCount", {}, [this](const Answer& answer) {
    const auto* count = FindIn<int64_t>(answer.Value, "count");
    if (!count) return;
    // The service may have lost messages. All others then count as unread, since new ones may be among them.
    const int seen = ReadSeen();
    // With 3 seen, a count of 5 reports "2", and a count of 2 also reports "2".
    UnreadMessagesCounted(std::to_string(*count < seen ? *count : *count - seen));
  });
}

void SupportClient::ShowFaqs(const AnyValue::Map& options) {
  _about = options;
  _records.Write("faqs", options);
  SafeInvoke(ShowFaqScreen);
}

void SupportClient::ShowConversation(const AnyValue::Map& options) {
  _about = options;
  _records.Write("conversation", options);
  SafeInvoke(ShowConversationScreen);
}

void SupportClient::LoadConversation(std::function<void(const std::vector<Message>&)> callback) {
  // Taken now, since the session could belong to another player when the answer arrives.
  const std::string account = Store().GetSession().User;
  Ask("SupportLetters", {}, [this, account, callback = std::move(callback)](const Answer& answer) {
    const auto* letters = FindIn<AnyValue::List>(answer.Value, "letters");
    // Without a list the callback isn't called, and the stored number stays.
    if (!letters) return;
    std::vector<Message> messages;
    for (const AnyValue& one : *letters) {
      const auto* letter = one.As<AnyValue::Map>();
      const auto* isFromTeam = letter ? FindIn<bool>(*letter, "isFromTeam") : nullptr;
      if (isFromTeam) messages.push_back({*isFromTeam, TextIn(*letter, "text")});
    }
    const std::string seen =
        fmt::format("{} {}", std::ranges::count_if(messages, &Message::IsFromTeam), account);
    // Writes only if something has changed. A failure is just logged, so the player can still read
    // the messages.
    try {
      if (seen != TextResources::ReadFile(_readFile))
        Disk::Local()->Write(_readFile, Bytes(seen.begin(), seen.end()));
    } catch (const std::exception& error) {
      logger.Warn("the number of read messages can't be saved: {0}", error.what());
    }
    callback(messages);
  });
}

void SupportClient::Send(const std::string& text, std::function<void(bool)> callback) {
  Ask("SupportSend", {{"text", text}, {"about", _about}},
      [callback = std::move(callback)](const Answer& answer) {
        if (!answer) logger.Warn("a message to the team can't be sent: {0}", answer.Error);
        callback(static_cast<bool>(answer));
      });
}
