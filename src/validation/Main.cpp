/*
 * Command line tool that checks content and offers it to an online service as a bundle. main
 * passes the data folder and the remaining arguments to Run, which chooses by the first of them
 * whether to check, withdraw or publish. Publishing goes through Check first: errors stop it,
 * warnings don't. Problems are printed on stderr and results on stdout. Folders and files that
 * don't exist are thrown as exceptions, which main prints before it returns EXIT_FAILURE.
 */
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>

#include "service/EmbeddedService.h"
#include "services/content/BundlePublisher.h"
#include "validation/ContentValidator.h"

namespace {

constexpr const char* Usage =
    R"(make-bundle --check [FOLDER]               checks the files of a folder that is laid out as data/ is;
                                           without a folder, the game's own data
make-bundle --check MESSAGE [FOLDER]       checks a file with a message that starts an event, shipped or
                                           in the folder
make-bundle ONLINE NAME FOLDER [PRIORITY]  checks them, and offers them to all games of the online service
                                           with that folder
make-bundle --withdraw ONLINE NAME         withdraws the bundle
)";

/// Hides the game's log on the terminal, since its messages are printed with the problems.
class HiddenLog {
 public:
  // The duplicate keeps the terminal reachable while stderr points elsewhere. The destructor needs
  // it to restore stderr.
  HiddenLog() : _terminal(dup(STDERR_FILENO)) {
    const int nowhere = open("/dev/null", O_WRONLY);
    // Redirects the descriptor itself, so output is hidden no matter which library writes it. The
    // descriptor from open can be closed afterwards, since stderr now keeps the file open.
    dup2(nowhere, STDERR_FILENO);
    close(nowhere);
  }
  ~HiddenLog() {
    // Text that is still buffered has to go out before stderr is restored, or it would show up on
    // the terminal after all.
    std::fflush(stderr);
    dup2(_terminal, STDERR_FILENO);
    close(_terminal);
  }

 private:
  const int _terminal;
};

/// message: file with a message, or empty to check the content.
std::vector<ContentProblems> FindProblems(const std::string& dataFolder, const std::string& bundle,
                                          const std::string& message) {
  // Hides stderr until the method returns. That is why the problems are returned and not printed
  // here.
  const HiddenLog hidden;
  ContentValidator validator(dataFolder, bundle);
  if (!message.empty()) return {validator.CheckMessage(message)};
  std::vector<ContentProblems> found = {validator.CheckContent()};
  // The shipped files are only checked when the game's own data is, which an empty bundle stands
  // for.
  if (bundle.empty()) found.push_back(validator.CheckShippedFiles(dataFolder));
  return found;
}

/// Prints the problems. Returns false if there are errors.
bool Check(const std::string& dataFolder, const std::string& bundle, const std::string& message = "") {
  if (!bundle.empty() && !std::filesystem::is_directory(bundle))
    throw std::invalid_argument("there is no folder " + bundle);
  bool isGood = true;
  // FindProblems has returned before the first problem is printed, so its HiddenLog is gone and
  // stderr reaches the terminal again.
  for (const ContentProblems& problems : FindProblems(dataFolder, bundle, message)) {
    for (const std::string& warning : problems.Warnings)
      std::fprintf(stderr, "warning: %s\n", warning.c_str());
    for (const std::string& error : problems.Errors) std::fprintf(stderr, "error: %s\n", error.c_str());
    // The loop doesn't stop at errors, so one run prints the problems of each check.
    isGood = isGood && problems.Errors.empty();
  }
  return isGood;
}

/// online: folder of an online service.
BundlePublisher FindPublisher(const std::string& online) {
  // A server with PostgreSQL has no database file.
  const bool isServiceFolder =
      std::ranges::any_of(std::array{EmbeddedService::FileName, EmbeddedService::ServerMark},
                          [&](const char* name) { return std::filesystem::exists(online + "/" + name); });
  if (!isServiceFolder) throw std::invalid_argument(online + " isn't the folder of an online service");
  return BundlePublisher(online);
}

int Run(const std::string& dataFolder, const std::vector<std::string>& arguments) {
  const std::string command = arguments.empty() ? "" : arguments[0];
  if (command == "--check" && arguments.size() <= 3) {
    const std::string first = arguments.size() > 1 ? arguments[1] : "";
    // With three arguments, the second must be a file with a message and the third is the folder.
    // With two, the kind of the path decides: a regular file is a message, and anything else is
    // taken as a folder, which Check then looks for.
    const bool isMessage = std::filesystem::is_regular_file(first);
    if (arguments.size() == 3 && !isMessage) throw std::invalid_argument("there is no file " + first);
    const std::string folder = arguments.size() == 3 ? arguments[2] : isMessage ? "" : first;
    if (!Check(dataFolder, folder, isMessage ? first : "")) return EXIT_FAILURE;
    std::puts("no errors");
    return EXIT_SUCCESS;
  }
  if (command == "--withdraw" && arguments.size() == 3) {
    FindPublisher(arguments[1]).Withdraw(arguments[2]);
    std::printf("%s is withdrawn\n", arguments[2].c_str());
    return EXIT_SUCCESS;
  }
  // A first argument with "--" is never taken as the folder of a service. So --check and
  // --withdraw with a wrong number of arguments end here too.
  if (arguments.size() < 3 || arguments.size() > 4 || command.starts_with("--")) {
    std::fputs(Usage, stderr);
    return EXIT_FAILURE;
  }
  // Throws for a wrong folder before the content is checked.
  const BundlePublisher publisher = FindPublisher(command);
  const std::string& name = arguments[1];
  if (!Check(dataFolder, arguments[2])) {
    std::fprintf(stderr, "%s isn't offered, since it has errors\n", name.c_str());
    return EXIT_FAILURE;
  }
  for (const auto& [path, other] : publisher.FindSharedFiles(name, arguments[2])) {
    std::fprintf(stderr, "warning: %s: is also in the bundle %s, and games use only one of them\n",
                 path.c_str(), other.c_str());
  }
  // The bundle gets the priority 0 if none is given.
  publisher.Publish(name, arguments[2], arguments.size() == 4 ? std::atoi(arguments[3].c_str()) : 0);
  std::printf("%s is offered\n", name.c_str());
  return EXIT_SUCCESS;
}

}  // namespace

/// Called by tools/make-bundle, which passes the game's data folder as the first argument.
int main(int count, char** texts) {
  try {
    if (count < 2) throw std::invalid_argument("start tools/make-bundle instead");
    // texts[0] is the program and texts[1] the data folder, so the arguments of Run start at
    // texts[2]. If count is 2, the range is empty, and Run prints the usage.
    return Run(texts[1], std::vector<std::string>(texts + 2, texts + count));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
}
