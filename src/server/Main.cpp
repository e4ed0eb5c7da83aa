#include <charconv>
#include <cstdio>

#include "server/HttpServer.h"
#include "server/PostgresConnection.h"
#include "service/Service.h"
#include "service/SqliteConnection.h"
#include "service/requests/AllRequests.h"

namespace {

constexpr const char* Help = R"(server [options]
  --folder FOLDER      the service's files; "." by default
  --port NUMBER        8443 by default
  --address ADDRESS    the network that it serves; 127.0.0.1 by default, 0.0.0.0 for all
  --database ADDRESS   postgresql://USER@HOST/NAME; by default a file in the folder
  --connections NUMBER connections to PostgreSQL; 8 by default
  --limits FACTOR      multiplies the limits of requests, new accounts and wrong passwords
)";

struct ServerOptions {
  std::string Folder = ".", Address = "127.0.0.1", Database;
  uint16_t Port = 8443;
  int Connections = 8;
  double LimitFactor = 1;

  /// Returns false for unknown or invalid options.
  bool Read(const std::string& name, const std::string& value) {
    const auto read = [&](auto& number) {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
      return error == std::errc() && end == value.data() + value.size() && number > 0;
    };
    if (value.empty()) return false;
    if (name == "--port") return read(Port);
    if (name == "--connections") return read(Connections);
    if (name == "--limits") return read(LimitFactor);
    std::string* text = name == "--folder"     ? &Folder
                        : name == "--address"  ? &Address
                        : name == "--database" ? &Database
                                               : nullptr;
    if (text) *text = value;
    return text != nullptr;
  }
};

}  // namespace

int main(int count, char** texts) {
  ServerOptions options;
  for (int i = 1; i < count; i += 2) {
    if (options.Read(texts[i], i + 1 < count ? texts[i + 1] : "")) continue;
    std::fputs(Help, stderr);
    return 1;
  }
  const auto open = [&]() -> std::unique_ptr<ServiceDatabase> {
    if (!options.Database.empty()) return std::make_unique<PostgresConnection>(options.Database);
    return std::make_unique<SqliteConnection>(options.Folder + "/service.sqlite");
  };
  try {
    Service service(AllRequests(options.Folder, true), open, options.Connections, options.LimitFactor);
    ServeHttp(service, options.Address, options.Port, [&] {
      std::printf("serving on http://%s:%d\n", options.Address.c_str(), options.Port);
      std::fflush(stdout);
    });
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 1;
  }
}
