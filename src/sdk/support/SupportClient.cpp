#include "sdk/support/SupportClient.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/storage/OutsideFile.h"
#include "framework/storage/OutsideName.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/TimeUtils.h"

namespace {

const Logger logger("SupportClient");
constexpr std::string_view TeamSuffix = "-team.txt";
constexpr size_t MaxLetterCount = 1'000, MaxLetterLength = 100'000;

bool IsFromTeam(const std::filesystem::path& file) {
  return file.filename().string().ends_with(TeamSuffix);
}

void Write(const std::filesystem::path& file, const std::string& text) {
  Disk::Local()->Write(file, Bytes(text.begin(), text.end()));
}

}  // namespace

SupportClient::SupportClient(std::filesystem::path shared, const std::filesystem::path& own)
    : _shared(std::move(shared)), _readFile(own / "support-read"), _records(own / "support.jsonl") {}

void SupportClient::Install(const AnyValue::Map& configuration) {
  _records.Write("install", configuration);
}

void SupportClient::SetPlayer(const std::string& id) {
  // Used as a folder name.
  const bool isName = std::ranges::all_of(
      id, [](char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '-'; });
  _player = isName ? id : "";
}

std::vector<std::filesystem::path> SupportClient::Files() const {
  std::vector<std::filesystem::path> files;
  const auto folder = PathInside(_shared, _player);
  if (!folder) return files;
  std::error_code error;
  for (std::filesystem::directory_iterator file(*folder, error), end; !error && file != end;
       file.increment(error)) {
    if (file->path().extension() == ".txt") files.push_back(*file);
  }
  std::ranges::sort(files);
  // Keeps the newest ones.
  if (files.size() > MaxLetterCount) files.erase(files.begin(), files.end() - MaxLetterCount);
  return files;
}

void SupportClient::RequestUnreadMessagesCount(bool isOnline) {
  if (!isOnline) return;
  _answer = TaskQueue::AddDelayedAction(
      [this] {
        const auto all = std::ranges::count_if(Files(), IsFromTeam);
        const int read = std::atoi(TextResources::ReadFile(_readFile).value_or("0").c_str());
        UnreadMessagesCounted(std::to_string(std::max<int64_t>(0, all - read)));
      },
      0.1f);
}

void SupportClient::ShowFaqs(const AnyValue::Map& options) {
  _records.Write("faqs", options);
  SafeInvoke(ShowFaqScreen);
}

void SupportClient::ShowConversation(const AnyValue::Map& options) {
  _records.Write("conversation", options);
  SafeInvoke(ShowConversationScreen);
}

std::vector<SupportClient::Message> SupportClient::ReadConversation() {
  std::vector<Message> messages;
  int answers = 0;
  for (const auto& file : Files()) {
    messages.push_back({IsFromTeam(file), ReadOutsideFile(file, MaxLetterLength).value_or("")});
    answers += messages.back().IsFromTeam;
  }
  try {
    if (answers > 0) Write(_readFile, std::to_string(answers));
  } catch (const std::exception& error) {
    logger.Warn("what was read isn't kept: {0}", error.what());
  }
  return messages;
}

bool SupportClient::Send(const std::string& text) {
  const auto folder = PathInside(_shared, _player);
  if (!folder || text.empty()) return false;
  try {
    Write(*folder / fmt::format("{:015}-player.txt", TimeUtils::GetTimeNowInMilliseconds()), text);
    return true;
  } catch (const std::exception& error) {
    logger.Warn("a letter to the team can't be sent: {0}", error.what());
    return false;
  }
}
