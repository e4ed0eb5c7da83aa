#include "service/requests/ContentRequests.h"

#include <chrono>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/OutsideName.h"
#include "framework/values/Guid.h"

namespace {

namespace fs = std::filesystem;
using DataMap = AnyValue::Map;
using SteadyClock = std::chrono::steady_clock;

const Logger logger("ContentRequests");

/// A longer file was probably put there by mistake.
constexpr size_t MaxMessageLength = 1'000;

// Downloads

std::string ReadManifest(const fs::path& downloads) {
  return TextResources::ReadFile(downloads / ContentRequests::ManifestName)
      .value_or(ContentRequests::EmptyManifest);
}

/// Returns the bundle's address if it is stored elsewhere, else its path below the address of the service's
/// files.
DataMap FindBundle(const fs::path& downloads, const std::string& shortCode) {
  const AnyValue manifest = ParseJson(ReadManifest(downloads));
  const auto* members = manifest.As<DataMap>();
  const auto* bundles = members ? FindIn<AnyValue::List>(*members, "bundles") : nullptr;
  for (const AnyValue& one : bundles ? *bundles : AnyValue::List()) {
    const auto* bundle = one.As<DataMap>();
    const std::string url = bundle && TextIn(*bundle, "ShortCode") == shortCode ? TextIn(*bundle, "Url") : "";
    if (!url.empty()) return {{"url", url}};
  }
  const auto file = PathInside(downloads, shortCode);
  if (!file || !fs::is_regular_file(*file)) throw OnlineRefusal("no such file");
  return {{"path", std::string(ContentRequests::DownloadsFolder) + "/" + shortCode}};
}

// Live ops

DataMap ReadVariables(const fs::path& file) {
  if (!fs::exists(file)) return {{"variables", DataMap()}};
  std::string problem = "it is no object";
  try {
    const AnyValue read = ParseJson(TextResources::ReadFile(file).value_or(""));
    if (const auto* variables = read.As<DataMap>()) return {{"variables", *variables}};
  } catch (const JsonError& error) {
    problem = error.what();
  }
  // Games keep the last variables, so the operator would notice nothing.
  logger.Error("{}: {}", file.string(), problem);
  throw OnlineRefusal("the variables can't be read");
}

/// Reads changed messages again, and notices changes at most once in a while, since many games ask.
class MessageFolder {
 public:
  explicit MessageFolder(fs::path folder) : _folder(std::move(folder)) {}

  /// Returns nothing new if the game already knows this version.
  DataMap Read(const std::string& knownVersion) {
    constexpr auto timeBetweenListings = std::chrono::milliseconds(500);
    std::lock_guard lock(_lock);
    if (const auto now = SteadyClock::now(); now >= _nextListing) {
      _nextListing = now + timeBetweenListings;
      Update();
    }
    if (knownVersion == _version) return {};
    DataMap messages;
    for (const auto& [name, message] : _messages) messages.Set(name, message.Text);
    return {{"version", _version}, {"messages", std::move(messages)}};
  }

 private:
  struct Message {
    fs::file_time_type Time;
    std::string Text;
  };

  void Update() {
    std::map<std::string, Message> found;
    bool hasChanged = false;
    std::error_code error, gone;
    for (fs::directory_iterator file(_folder, error), end; !error && file != end; file.increment(error)) {
      const std::string name = file->path().filename();
      const auto time = file->last_write_time(gone);
      if (const auto known = _messages.find(name); known != _messages.end() && known->second.Time == time) {
        found.insert(*known);
      } else if (const auto text = TextResources::ReadFile(file->path());
                 text && text->size() <= MaxMessageLength) {
        found[name] = {time, *text};
        hasChanged = true;
      }
    }
    if (hasChanged || found.size() != _messages.size()) _version = MakeGuid();
    _messages = std::move(found);
  }

  const fs::path _folder;
  std::mutex _lock;
  std::map<std::string, Message> _messages;
  std::string _version = MakeGuid();
  SteadyClock::time_point _nextListing;
};

}  // namespace

void ContentRequests::Add(OnlineRequests& requests, const std::string& folder) {
  const fs::path downloads = fs::path(folder) / DownloadsFolder, liveOps = fs::path(folder) / "live-ops";
  requests.OnAnybody("GetDlcMetaData", [downloads](OnlineDatabase&, const std::string&, const DataMap&) {
    return DataMap{{"manifest", ReadManifest(downloads)}};
  });
  requests.OnAnybody("GetDownloadable",
                     [downloads](OnlineDatabase&, const std::string&, const DataMap& said) {
                       return FindBundle(downloads, TextIn(said, "shortCode"));
                     });
  requests.OnAnybody("LiveOpsVariables", [liveOps](OnlineDatabase&, const std::string&, const DataMap&) {
    return ReadVariables(liveOps / "variables.json");
  });
  // Operators copy files there.
  std::error_code error;
  fs::create_directories(liveOps / "messages", error);
  const auto messages = std::make_shared<MessageFolder>(liveOps / "messages");
  requests.OnAnybody("LiveOpsMessages", [messages](OnlineDatabase&, const std::string&, const DataMap& said) {
    return messages->Read(TextIn(said, "known"));
  });
}
