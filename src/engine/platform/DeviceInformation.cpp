/*
 * Answers questions about the device and opens addresses in the desktop's browser. The device
 * identifier is read or created on the first call of `DeviceId` and then kept in memory, while
 * locale, language and network state are worked out anew on each call from the environment and
 * from /sys. `OpenAddress` goes through `StartBrowser`, which checks the address, starts a process
 * and leaves a per-frame task in `_browsers` that waits for its end.
 */
#include "engine/platform/DeviceInformation.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <random>

#include "engine/core/Engine.h"
#include "engine/resources/Resources.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/network/AddressText.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/threading/TaskQueue.h"

extern char** environ;

namespace {

const Logger logger("Device");

constexpr std::pair<std::string_view, const char*> Languages[] = {
    {"en", "English"},  {"nl", "Dutch"},      {"de", "German"},    {"fr", "French"},  {"es", "Spanish"},
    {"it", "Italian"},  {"pt", "Portuguese"}, {"ru", "Russian"},   {"tr", "Turkish"}, {"pl", "Polish"},
    {"sv", "Swedish"},  {"da", "Danish"},     {"nb", "Norwegian"}, {"fi", "Finnish"}, {"cs", "Czech"},
    {"ja", "Japanese"}, {"ko", "Korean"},     {"zh", "Chinese"},   {"ar", "Arabic"},  {"id", "Indonesian"},
    {"th", "Thai"},     {"vi", "Vietnamese"}, {"uk", "Ukrainian"}, {"el", "Greek"},   {"hu", "Hungarian"},
};

// Cuts white space from the end only, so that a version file with a final line break still gives
// "1.2.0". `std::isspace` is undefined for negative values, hence the cast.
std::string Trimmed(std::string text) {
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.pop_back();
  return text;
}

std::string LoadDeviceId(const std::string& folder) {
  const std::string file = folder + "/device-id";
  using std::filesystem::perms;
  std::error_code error;
  // Allows only the owner to read and write the file.
  std::filesystem::permissions(file, perms::owner_read | perms::owner_write, error);
  // A missing or blank file counts as no identifier, and a new one is made below.
  if (const auto known = TextResources::ReadFile(file); known && !Trimmed(*known).empty())
    return Trimmed(*known);
  std::random_device chance;
  std::string id;
  // Four 32-bit numbers of eight hex digits each give 32 characters. The zero padding keeps that
  // length fixed.
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", chance());
  try {
    Disk::Local()->Write(file, Bytes(id.begin(), id.end()));
  } catch (const std::exception& problem) {
    // The new identifier is returned even so and lasts for this run, since `DeviceId` keeps it.
    logger.Error("This device will be a new one next time: {}", problem.what());
  }
  return id;
}

}  // namespace

DeviceInformation::DeviceInformation(Engine& engine) : _engine(engine) {
  _version = Trimmed(engine.GetResources().LoadText("version").value_or("0.0.0"));
}

const std::string& DeviceInformation::DeviceId() const {
  if (_deviceId.empty()) _deviceId = LoadDeviceId(_engine.Options().PersistentFolder);
  return _deviceId;
}

std::string DeviceInformation::Locale() {
  // The first variable that is set and not empty decides, in the order of precedence that POSIX
  // gives them.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    const std::string_view text(value);
    // "de_DE.UTF-8@euro" becomes "de_DE", and "C.UTF-8" becomes "C", which the next line replaces.
    const std::string locale(text.substr(0, text.find_first_of(".@")));
    return locale == "C" || locale == "POSIX" ? "en_US" : locale;
  }
  return "en_US";
}

std::string DeviceInformation::Language() {
  const std::string locale = Locale();
  const std::string code = locale.substr(0, locale.find('_'));
  for (const auto& [known, name] : Languages) {
    if (known == code) return name;
  }
  return "English";
}

bool DeviceInformation::IsLanguage(const std::string& name) {
  return std::ranges::any_of(Languages, [&](const auto& language) { return name == language.second; });
}

NetworkState DeviceInformation::Network() const {
  std::error_code error;
  NetworkState best = NetworkState::None;
  for (const auto& card : std::filesystem::directory_iterator("/sys/class/net", error)) {
    const std::string name = card.path().filename();
    if (name == "lo" || Trimmed(TextResources::ReadFile(card.path() / "operstate").value_or("")) != "up")
      continue;
    // Relies on the order None, Mobile, Wifi in `NetworkState`. Cards whose names start with "ww",
    // such as wwan0, are mobile; the others, wired ones too, count as Wifi.
    best = std::max(best, name.starts_with("ww") ? NetworkState::Mobile : NetworkState::Wifi);
  }
  return best;
}

bool DeviceInformation::IsOwnPage(const std::string& address) const {
  const auto path = PathOfFileAddress(address);
  if (!path) return false;
  std::error_code error;
  // Resolves links and ".." here and for the folders below, so that the comparison sees where the
  // paths really lead.
  const std::string file = std::filesystem::weakly_canonical(*path, error).string();
  const EngineOptions& options = _engine.Options();
  return std::ranges::any_of(std::array{options.DataFolder, options.OnlineFolder}, [&](const auto& folder) {
    // The added slash keeps the folder "/data" from matching "/database/page.html".
    return !folder.empty() && !error &&
           file.starts_with(std::filesystem::weakly_canonical(folder, error).string() + "/");
  });
}

void DeviceInformation::CopyText(const std::string& text) {
  SDL_SetClipboardText(text.c_str());
}

bool DeviceInformation::OpenAddress(const std::string& address, const std::function<void()>& onFailure) {
  const bool isOpening = StartBrowser(address, onFailure);
  // `StartBrowser` calls `onFailure` only from its later task, so an immediate failure is reported
  // here and not twice.
  if (!isOpening) SafeInvoke(onFailure);
  return isOpening;
}

bool DeviceInformation::StartBrowser(const std::string& address, const std::function<void()>& onFailure) {
  const bool isAllowed = address.starts_with("https://") || address.starts_with("http://") ||
                         address.starts_with("mailto:") || IsOwnPage(address);
  if (!isAllowed) {
    logger.Warn("'{}' is no address for a browser", address);
    return false;
  }
  if (_engine.Options().IsHeadless) {
    logger.Info("without a display no browser opens {}", address);
    return false;
  }
  // The argument list needs writable strings, hence the copies. No shell is involved, so the
  // address needs no quoting.
  std::string program = "xdg-open", argument = address;
  char* arguments[] = {program.data(), argument.data(), nullptr};
  pid_t browser = 0;
  if (posix_spawnp(&browser, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
    logger.Warn("no browser could be started for {}", address);
    return false;
  }
  // `xdg-open` ends when the address was opened or opening has failed. With some browsers it runs until they
  // are closed.
  _browsers[browser] = TaskQueue::AddEveryFrameTask([this, browser, address, onFailure] {
    int result = 0;
    // Returns 0 while the process still runs. Once it has ended, the call also collects it, so
    // that no zombie process remains.
    if (waitpid(browser, &result, WNOHANG) == 0) return;
    _browsers.erase(browser);
    if (result == 0) return;
    logger.Warn("no browser has opened {}", address);
    SafeInvoke(onFailure);
  });
  return true;
}
