#include "service/requests/SupportRequests.h"

#include <spdlog/fmt/fmt.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"

namespace {

namespace fs = std::filesystem;
using DataMap = AnyValue::Map;

constexpr std::string_view TeamSuffix = "-team.txt", PlayerSuffix = "-player.txt";
constexpr const char* AboutFile = "about.json";
constexpr size_t MaxLetters = 1'000, MaxLetterLength = 10'000, MaxAboutLength = 20'000;
/// The total length of an account's letters, since games load them all at once.
constexpr size_t MaxConversationLength = 500'000;

bool IsFromTeam(const fs::path& file) {
  return file.filename().string().ends_with(TeamSuffix);
}

/// Returns the Unix time in milliseconds with which the name begins. The team may use any name; then it is
/// the time at which the file was written.
int64_t TimeOf(const fs::path& letter) {
  constexpr int64_t earliest = 1'000'000'000'000;
  const int64_t named = std::atoll(letter.filename().c_str());
  if (named >= earliest) return named;
  std::error_code error;
  const auto written = std::chrono::file_clock::to_sys(fs::last_write_time(letter, error));
  return std::chrono::duration_cast<std::chrono::milliseconds>(written.time_since_epoch()).count();
}

/// Oldest first.
std::vector<fs::path> ListLetters(const fs::path& conversation) {
  std::vector<fs::path> files;
  std::error_code error;
  for (fs::directory_iterator file(conversation, error), end; !error && file != end; file.increment(error)) {
    if (file->path().extension() == ".txt") files.push_back(file->path());
  }
  std::ranges::sort(files, {}, [](const fs::path& file) { return std::pair(TimeOf(file), file); });
  return files;
}

std::string ReadLetter(const fs::path& file) {
  return TextResources::ReadFile(file).value_or("");
}

DataMap GetLetters(const fs::path& conversation) {
  AnyValue::List letters;
  for (const fs::path& file : ListLetters(conversation)) {
    std::string text = ReadLetter(file);
    // Editors end a file with a line break.
    text.erase(text.find_last_not_of(" \r\n") + 1);
    letters.push_back(DataMap{{"isFromTeam", IsFromTeam(file)}, {"text", std::move(text)}});
  }
  return {{"letters", std::move(letters)}};
}

void StoreLetter(const fs::path& conversation, const std::string& text) {
  if (text.empty() || text.size() > MaxLetterLength) throw OnlineRefusal("the letter is empty or too long");
  const auto files = ListLetters(conversation);
  // The game repeats a letter if the answer was lost.
  if (!files.empty() && !IsFromTeam(files.back()) && ReadLetter(files.back()) == text) return;
  size_t length = text.size();
  for (const fs::path& file : files) length += ReadLetter(file).size();
  if (files.size() >= MaxLetters || length > MaxConversationLength) throw OnlineRefusal("too many letters");
  // Unique, since two devices may write at the same time.
  const std::string name =
      fmt::format("{:015}-{}{}", TimeUtils::Source.load()(), MakeGuid().substr(0, 8), PlayerSuffix);
  Disk::Local()->Write(conversation / name, Bytes(text.begin(), text.end()));
}

/// about: information about the player, which replaces that of earlier letters.
DataMap Send(const fs::path& conversation, const std::string& letter, const DataMap* about) {
  const std::string text = about ? WriteJson(AnyValue(*about), {.IsIndented = true}) : "";
  if (text.size() > MaxAboutLength) throw OnlineRefusal("too much information about the player");
  StoreLetter(conversation, letter);
  if (about) Disk::Local()->Write(conversation / AboutFile, Bytes(text.begin(), text.end()));
  return {};
}

}  // namespace

void SupportRequests::Add(OnlineRequests& requests, const std::string& folder) {
  requests.On("SupportAnswerCount", [folder](OnlineDatabase&, const std::string& user, const DataMap&) {
    return DataMap{{"count", std::ranges::count_if(ListLetters(FolderOf(folder, user)), IsFromTeam)}};
  });
  requests.On("SupportLetters", [folder](OnlineDatabase&, const std::string& user, const DataMap&) {
    return GetLetters(FolderOf(folder, user));
  });
  requests.On("SupportSend", [folder](OnlineDatabase& data, const std::string& user, const DataMap& said) {
    // Each is a file, and somebody reads them.
    data.CountTry("letters of " + data.CallerAddress(), 1'000, std::chrono::hours(24));
    return Send(FolderOf(folder, user), TextIn(said, "text"), FindIn<DataMap>(said, "about"));
  });
}

std::vector<std::string> SupportRequests::ReadTexts(const std::string& folder, const std::string& account) {
  const fs::path conversation = FolderOf(folder, account);
  std::vector<std::string> texts;
  for (const fs::path& file : ListLetters(conversation)) texts.push_back(ReadLetter(file));
  if (auto about = TextResources::ReadFile(conversation / AboutFile)) texts.push_back(*about);
  return texts;
}
