/*
 * Starts the server, or runs one maintenance command on its data and ends. Arguments are read in
 * pairs into one set of options, which also holds the chosen command as a function. With a
 * command, missing tables are created first, then the function runs in a transaction and its text
 * is printed. Without one, the address and the TLS files are settled, the folder is marked as a
 * server's, and only then is the service built and served. An exception on either path is printed
 * and gives exit code 1.
 */
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <charconv>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "framework/network/ServerAddress.h"
#include "framework/storage/HomeFolder.h"
#include "server/HttpServer.h"
#include "server/PostgresConnection.h"
#include "server/ServerKey.h"
#include "service/EmbeddedService.h"
#include "service/Service.h"
#include "service/SqliteConnection.h"
#include "service/requests/AllRequests.h"
#include "service/requests/ReplayRequests.h"
#include "service/requests/SocialRequests.h"

namespace {

// This text is only printed. A new option needs a line here and a branch in `Read` or
// `ReadCommand`.
constexpr const char* Help = R"(./serve [options]
  --folder FOLDER       where the server keeps its data; ~/.local/share/scoop-trail-server by default
  --port NUMBER         8443 by default
  --address ADDRESS     serves only this address of the machine, instead of all
  --name NAME           the name or address under which players reach this machine
  --certificate FILE    a certificate with its chain (PEM), instead of the server's own; needs --key
  --key FILE            its private key
  --database ADDRESS    postgresql://USER@HOST/NAME; by default a file in the folder
  --connections NUMBER  connections to PostgreSQL; 8 by default
  --limits FACTOR       multiplies the limits of connections, requests, new accounts and wrong
                        passwords
  --http PORT           serves plain HTTP on this port of the machine itself, for a proxy
  --developers yes      lets the developers' menu of every game replace the player's stored data

Commands, which can run beside the server:
  --reset-password NAME prints a new password for this person, and logs out all devices
  --log-out NAME        logs out all devices of this person, for example after a theft
  --remove-friend NAME  removes this person from their circle, whose invitations become invalid
  --send-replay PLAYER  shows the last play of this player in their running game. PLAYER is a GS
                        ID, or "anybody".
  --watcher PLAYER      with --send-replay: shows it in the game of this developer instead
)";

struct ServerOptions {
  HttpServerOptions Http{.Address = "0.0.0.0"};
  std::string Name, Database, Watcher;
  int Connections = 8;
  std::optional<uint16_t> PlainPort;
  bool IsForDevelopers = false;
  /// Runs in a transaction instead of the server, and returns the text to print.
  std::function<std::string(OnlineDatabase&)> Command;

  /// Players reach the proxy under this name, at the usual port.
  bool IsBehindProxy() const { return PlainPort && !Name.empty(); }

  /// Returns false for unknown or invalid options.
  bool Read(const std::string& name, const std::string& value) {
    // The whole value must be a number that fits the type: "80x" fails because reading stops
    // before the x, "65536" overflows a port, and "-1" connections are refused by the last
    // condition, as is "nan" for a factor.
    const auto read = [&](auto& number) {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
      return error == std::errc() && end == value.data() + value.size() && number >= 0;
    };
    // `main` passes an empty text if the last option has no value. Refusing it here also means
    // that an empty `Name` or `Database` can only stand for an option that wasn't given.
    if (value.empty()) return false;
    if (name == "--port") return read(Http.Port);
    if (name == "--http") return read(PlainPort.emplace());
    if (name == "--connections") return read(Connections);
    if (name == "--limits") return read(Http.LimitFactor);
    // Anything but "yes" returns false and so counts as invalid: "--developers no" ends the
    // program with an error.
    if (name == "--developers") return IsForDevelopers = value == "yes";
    std::string* text = name == "--folder"        ? &Http.Folder
                        : name == "--address"     ? &Http.Address
                        : name == "--name"        ? &Name
                        : name == "--certificate" ? &Http.CertificateFile
                        : name == "--key"         ? &Http.KeyFile
                        : name == "--database"    ? &Database
                        : name == "--watcher"     ? &Watcher
                                                  : nullptr;
    if (text) *text = value;
    return text || ReadCommand(name, value);
  }
  // There is a single `Command`, so if several are passed, the last one replaces the others.
  bool ReadCommand(const std::string& name, const std::string& value) {
    if (name == "--reset-password") {
      // The value is captured as a copy, because the text that `main` passes is gone when the
      // command runs.
      Command = [value](OnlineDatabase& data) { return SocialRequests::ResetPassword(data, value); };
    } else if (name == "--log-out") {
      Command = [value](OnlineDatabase& data) {
        SocialRequests::LogOutDevices(data, value);
        return value + " is logged out.";
      };
    } else if (name == "--remove-friend") {
      Command = [value](OnlineDatabase& data) {
        SocialRequests::RemoveFriend(data, value);
        return value + " has left the circle. Invite others with a new line.";
      };
    } else if (name == "--send-replay") {
      // `Watcher` is read through `this` when the command runs, so "--watcher" may also follow
      // "--send-replay". The options must therefore stay where they are in memory after reading.
      Command = [this, value](OnlineDatabase& data) {
        ReplayRequests::SendLast(data, value == "anybody" ? "" : value, Watcher);
        return "The replay is sent.";
      };
    } else {
      return false;
    }
    return true;
  }
};

/// Returns this machine's address in the local network, or that of the machine itself.
std::string FindOwnAddress() {
  std::string found = "127.0.0.1";
  ifaddrs* cards = nullptr;
  if (getifaddrs(&cards) != 0) return found;
  for (const ifaddrs* card = cards; card; card = card->ifa_next) {
    // Cards without an address have a null pointer here. Only IPv4 is considered.
    if (!card->ifa_addr || card->ifa_addr->sa_family != AF_INET) continue;
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(card->ifa_addr)->sin_addr, text, sizeof(text));
    if (std::string_view(text).starts_with("127.")) continue;
    found = text;
    // The first address outside 127.* wins. Leaving the loop instead of the function lets the list
    // be freed below.
    break;
  }
  freeifaddrs(cards);
  return found;
}

/// Sets the missing options for TLS, and returns the address for players, without the port.
ServerAddress PrepareAddress(ServerOptions& options) {
  HttpServerOptions& http = options.Http;
  if (http.CertificateFile.empty() != http.KeyFile.empty())
    throw std::runtime_error("--certificate and --key need each other");
  if (options.PlainPort) {
    http.Address = "127.0.0.1";
    http.Port = *options.PlainPort;
    http.CertificateFile = http.KeyFile = "";
    return {options.IsBehindProxy() ? "https://" + options.Name : "http://" + http.Address};
  }
  ServerAddress address;
  // Only the server's own certificate puts a fingerprint into the address. With "--certificate"
  // the key stays unset.
  if (http.CertificateFile.empty()) {
    const ServerKey own(http.Folder);
    http.KeyFile = own.KeyFile;
    http.CertificateFile = own.CertificateFile;
    address.Key = own.Fingerprint;
  }
  // These two mean every address of the machine, which players can't connect to, so one that they
  // can reach is looked up unless there is a name.
  const bool isEverywhere = http.Address == "0.0.0.0" || http.Address == "::";
  std::string host = !options.Name.empty() ? options.Name : isEverywhere ? FindOwnAddress() : http.Address;
  if (host.find(':') != host.npos) host = "[" + host + "]";  // IPv6
  address.Url = "https://" + host;
  return address;
}

/// Returns the command's text. Players' requests may collide with it.
std::string RunCommand(ServiceDatabase& data, const std::function<std::string(OnlineDatabase&)>& command) {
  // Makes at most 20 attempts. Each one runs the whole command again in a new transaction, and the
  // twentieth collision is passed on to the caller.
  for (int tries = 20;; --tries) {
    try {
      data.Begin();
      // The text is returned only after the commit, which can collide too. So a new password is
      // not printed unless it has been stored.
      const std::string text = command(data);
      data.Commit();
      return text;
    } catch (const TransactionCollision&) {
      if (tries == 1) throw;
      data.Rollback();
    }
  }
}

/// Each waiting game keeps a connection open. Many systems allow 1,024 open files unless a program asks for
/// more.
void AllowManyConnections() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  // A process may raise its soft limit up to the hard one without special rights.
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

}  // namespace

int main(int count, char** texts) {
  ServerOptions options;
  // Each option takes two arguments, so "--help" is recognised only in the place of a name. After
  // "--folder" it would be taken as the folder.
  for (int i = 1; i < count; i += 2) {
    const std::string name = texts[i];
    if (name == "--help") return std::fputs(Help, stdout) < 0;
    if (options.Read(name, i + 1 < count ? texts[i + 1] : "")) continue;
    std::fprintf(stderr, "%s: unknown option, or its value is missing or invalid; see --help\n",
                 name.c_str());
    return 1;
  }
  // The data of all players is nobody else's business.
  umask(077);
  AllowManyConnections();
  try {
    if (options.Http.Folder.empty())
      options.Http.Folder = HomeFolder("XDG_DATA_HOME", ".local/share", "scoop-trail-server");
    if (options.Http.Folder.empty())
      throw std::runtime_error("There is no home folder to save in; --folder names another one");
    const std::string& folder = options.Http.Folder;
    std::filesystem::create_directories(folder);
    const std::string file = folder + "/service.sqlite";
    // Others may be able to read a restored backup.
    std::error_code isMissing;
    // Passing the error code keeps a missing file, as at the first start, from throwing.
    std::filesystem::permissions(
        file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, isMissing);
    // Makes a new connection at each call. `Service` receives this function, which refers to
    // `options` and `file`, so both must outlive the service.
    const auto open = [&]() -> std::unique_ptr<ServiceDatabase> {
      if (!options.Database.empty()) return std::make_unique<PostgresConnection>(options.Database);
      return std::make_unique<SqliteConnection>(file);
    };
    const auto makeRequests = [&] { return AllRequests(folder, true, options.IsForDevelopers); };
    if (options.Command) {
      // Stops a command that was given the wrong folder before a connection to the file is opened.
      // With "--database" the file plays no role.
      if (options.Database.empty() && !std::filesystem::exists(file))
        throw std::runtime_error("there is no " + file + ". Pass the server's --folder or --database, too");
      // Creates missing tables, because the server may not have run since the last update.
      { const Service prepared(makeRequests(), open); }
      // The opened connection is a temporary object that lives until the end of this statement, so
      // it outlasts the command.
      std::printf("%s\n", RunCommand(*open(), options.Command).c_str());
      return 0;
    }
    // Needs the folder to exist, because the server's own key is stored there. Commands have
    // returned by now and create no key.
    ServerAddress address = PrepareAddress(options);
    // Before the server writes anything that a game with the same folder might delete.
    if (!std::ofstream(folder + "/" + EmbeddedService::ServerMark))
      throw std::runtime_error(folder + " can't be written");
    Service service(makeRequests(), open, options.Connections, options.Http.LimitFactor);
    ServeHttp(service, options.Http, [&](uint16_t port) {
      // The port is added only now, because with "--port 0" it is not known before the server
      // listens. Behind a proxy, players use the usual port, so none is added.
      if (!options.IsBehindProxy()) address.Url += ":" + std::to_string(port);
      std::printf("The server is running. Players join with:\n\n    ./play --online %s\n\n",
                  address.ToText().c_str());
      // `ServeHttp` keeps running after this, and output to a file or pipe would otherwise wait in
      // the buffer.
      std::fflush(stdout);
    });
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 1;
  }
}
