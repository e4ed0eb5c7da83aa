#include "server/HttpServer.h"

#include <malloc.h>

// Boost 1.74 doesn't include it.
#include <utility>

#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/network_v6.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <unordered_map>

#include "framework/core/Log.h"
#include "framework/network/AddressText.h"
#include "framework/storage/OutsideName.h"
#include "framework/values/TimeUtils.h"
#include "server/ClientStream.h"
#include "service/Service.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace ssl = asio::ssl;
using asio::ip::tcp;
using namespace std::chrono_literals;

const Logger logger("HttpServer");

/// Enough for 100 games behind one router: each uses two connections, and sometimes two more for downloads.
constexpr int ConnectionsPerAddress = 200;
/// Total size of an address's requests and of the answers that it hasn't read yet.
constexpr int64_t MaxBytesPerAddress = 64 << 20;
/// For the handshake, and for each request until it has arrived completely.
constexpr auto ConnectionTimeout = 60s;
/// After this many handshakes, their memory is returned to the system, which takes some milliseconds. The C
/// library would keep it, for example after a restart of the server, when all games connect at once.
constexpr int HandshakesPerTrim = 100;
constexpr size_t FileBlockBytes = 1 << 16;
/// Limits the headers of chunks and the fields after the last one. Reading 64 KB of short fields takes 3 ms.
constexpr size_t ReadBufferBytes = 1 << 14;

/// An answer that a thread of the service gives.
struct PendingAnswer {
  explicit PendingAnswer(asio::io_context& context) : Given(context, asio::steady_timer::time_point::max()) {}
  /// Cancelled when the answer is there.
  asio::steady_timer Given;
  Service::Reply Reply;
};

using Request = http::request<http::string_body>;

/// The size of a request, and later of its answer. Counts towards the sum for its network address.
class CountedBytes {
 public:
  using Sums = std::unordered_map<std::string, int64_t>;

  /// sums: shared, since connections may end after the server.
  CountedBytes(std::shared_ptr<Sums> sums, std::string address)
      : Address(std::move(address)), _sums(std::move(sums)) {}
  ~CountedBytes() {
    if (SetSize(0) == 0) _sums->erase(Address);
  }
  CountedBytes(const CountedBytes&) = delete;
  CountedBytes& operator=(const CountedBytes&) = delete;

  /// Returns the address's new sum.
  int64_t SetSize(size_t size) {
    const auto counted = static_cast<int64_t>(size);
    return (*_sums)[Address] += counted - std::exchange(_size, counted);
  }

  const std::string Address;

 private:
  const std::shared_ptr<Sums> _sums;
  int64_t _size = 0;
};

struct ReceivedRequest {
  /// Without `Done`.
  Service::Call Call;
  std::unique_ptr<CountedBytes> Bytes = nullptr;
  bool IsForFile = false;
  /// Whether the connection stays open.
  bool IsKept = false;
};

std::string FindHeader(const Request& request, const char* name) {
  const auto value = request[name];
  return std::string(value.data(), value.size());
}

/// Reads everything except the body.
ReceivedRequest ReadHeader(const Request& request) {
  constexpr std::string_view bearer = "Bearer ";
  // Messages keep the id of the run.
  constexpr size_t longestRun = 40;
  ReceivedRequest received{{}, nullptr, request.method() == http::verb::get, request.keep_alive()};
  Service::Call& call = received.Call;
  call.Name = std::string(request.target());
  if (call.Name.starts_with('/')) call.Name.erase(0, 1);
  const std::string credentials = FindHeader(request, "Authorization");
  if (credentials.starts_with(bearer)) call.Session = credentials.substr(bearer.size());
  call.Run = FindHeader(request, "Run").substr(0, longestRun);
  return received;
}

/// Returns the address for which limits count. With IPv6, a home connection has all addresses that begin with
/// the same 56 bits.
std::string DescribeClient(const asio::ip::address& address) {
  if (address.is_v4()) return address.to_string();
  const asio::ip::address_v6 full = address.to_v6();
  if (full.is_v4_mapped()) return asio::ip::make_address_v4(asio::ip::v4_mapped, full).to_string();
  return asio::ip::make_network_v6(full, 56).network().to_string();
}

/// Returns the client's address, which the proxy adds to those in the request. connected: the address of the
/// connection, for requests without a proxy.
std::string FindClientOfProxy(const Request& request, const std::string& connected) {
  std::string last;
  const auto [begin, end] = request.equal_range("X-Forwarded-For");
  for (auto field = begin; field != end; ++field) last = std::string(field->value());
  last.erase(0, last.rfind(',') + 1);
  last.erase(0, last.find_first_not_of(' '));
  beast::error_code error;
  const auto address = asio::ip::make_address(last, error);
  return error ? connected : DescribeClient(address);
}

/// Returns the start of a response. length: size of the body that follows. fields: more header fields, each
/// with its line end. Written by hand, because the serialiser of Boost.Beast takes very long to compile.
std::string MakeHead(int status, bool isKept, size_t length, std::string_view fields) {
  const auto reason = http::obsolete_reason(static_cast<http::status>(status));
  return fmt::format("HTTP/1.1 {} {}\r\nConnection: {}\r\nContent-Length: {}\r\n{}\r\n", status,
                     std::string_view(reason.data(), reason.size()), isKept ? "keep-alive" : "close", length,
                     fields);
}

/// Returns whether games may download files with this name: pictures, bundles, and copies of a player's data,
/// whose names are secret.
bool IsPublicFile(const std::string& name) {
  // Checking a path with thousands of folders takes milliseconds, while all other connections wait.
  constexpr size_t longest = 500;
  if (name.size() > longest) return false;
  constexpr std::array folders = {"people/", "downloads/", "privacy/check/"};
  return std::ranges::any_of(folders, [&](const char* folder) { return name.starts_with(folder); });
}

/// Refuses a client's first message if it is too long. Games send a few hundred bytes, browsers 2 KB. OpenSSL
/// compares the lists in 64 KB for 40 ms, while all other connections wait.
int CheckFirstMessage(SSL* tls, int*, void*) {
  constexpr uint64_t longest = 8 << 10;
  const bool isTooLong = BIO_number_read(SSL_get_rbio(tls)) > longest;
  return isTooLong ? SSL_CLIENT_HELLO_ERROR : SSL_CLIENT_HELLO_SUCCESS;
}

/// Throws if the files can't be used.
ssl::context ReadCertificate(const HttpServerOptions& options) {
  ssl::context tls(ssl::context::tls_server);
  if (options.KeyFile.empty()) return tls;
  for (const std::string& file : {options.CertificateFile, options.KeyFile}) {
    if (!std::ifstream(file)) throw std::system_error(errno, std::generic_category(), "can't read " + file);
  }
  beast::error_code error;
  tls.use_certificate_chain_file(options.CertificateFile, error);
  if (!error) tls.use_private_key_file(options.KeyFile, ssl::context::pem, error);
  if (error) {
    throw std::runtime_error(fmt::format("{} and {} can't be used as certificate and key: {}",
                                         options.CertificateFile, options.KeyFile, error.message()));
  }
  // Games reconnect rarely, and kept sessions take memory.
  SSL_CTX_set_session_cache_mode(tls.native_handle(), SSL_SESS_CACHE_OFF);
  SSL_CTX_set_num_tickets(tls.native_handle(), 0);
  SSL_CTX_set_client_hello_cb(tls.native_handle(), &CheckFirstMessage, nullptr);
  // The fastest key exchanges. With some others, which OpenSSL also accepts by default, a handshake takes
  // 100 ms, while all other connections wait.
  SSL_CTX_set1_groups_list(tls.native_handle(), "X25519:P-256");
  return tls;
}

tcp::acceptor OpenPort(asio::io_context& context, const HttpServerOptions& options) {
  try {
    return {context, {asio::ip::make_address(options.Address), options.Port}};
  } catch (const boost::system::system_error& error) {
    throw std::runtime_error(
        fmt::format("port {} of {} can't be used: {}. If the server already runs, stop it first. --port uses "
                    "another port",
                    options.Port, options.Address, error.code().message()));
  }
}

class HttpServer {
 public:
  HttpServer(Service& service, const HttpServerOptions& options)
      : _service(service),
        _options(options),
        _tls(ReadCertificate(options)),
        _acceptor(OpenPort(_context, options)) {}

  uint16_t Port() const { return _acceptor.local_endpoint().port(); }
  void Run() {
    asio::signal_set signals(_context, SIGINT, SIGTERM);
    signals.async_wait([&](auto, int) { _context.stop(); });
    asio::co_spawn(_context, AcceptConnections(), asio::detached);
    _context.run();
  }

 private:
  asio::awaitable<void> AcceptConnections() {
    while (true) {
      beast::error_code error;
      tcp::socket socket = co_await _acceptor.async_accept(asio::redirect_error(asio::use_awaitable, error));
      if (error) {
        // For example too many open files.
        asio::steady_timer pause(_context, 100ms);
        co_await pause.async_wait(asio::redirect_error(asio::use_awaitable, error));
        continue;
      }
      socket.set_option(tcp::no_delay(true), error);
      const std::string client = DescribeClient(socket.remote_endpoint(error).address());
      // Behind a proxy, all connections come from the same address.
      if (IsEncrypted()) {
        // Checked first: refused games try again each second, and would use up the work of the others.
        const auto open = _connections.find(client);
        if (open != _connections.end() && open->second >= ConnectionsPerAddress * _options.LimitFactor) {
          _refused.Count("connections of " + client, 0, 1h);
          continue;
        }
        // The handshake takes time, too.
        if (_service.CheckLimits({.Address = client}, 0)) continue;
        UpdateCertificate();
      }
      ++_connections[client];
      asio::co_spawn(_context, Serve(std::move(socket), client),
                     [this, client](const std::exception_ptr& problem) { EndConnection(client, problem); });
    }
  }

  /// Reads the certificate again if its files have changed. Authorities renew it every few weeks.
  void UpdateCertificate() {
    std::error_code error;
    const std::pair times = {std::filesystem::last_write_time(_options.CertificateFile, error),
                             std::filesystem::last_write_time(_options.KeyFile, error)};
    if (times == std::exchange(_certificateTimes, times)) return;
    try {
      _tls = ReadCertificate(_options);
    } catch (const std::exception& problem) {
      // The files may be incomplete at the moment.
      logger.Error("{}", problem.what());
    }
  }

  void EndConnection(const std::string& client, const std::exception_ptr& problem) {
    if (--_connections[client] == 0) _connections.erase(client);
    try {
      if (problem) std::rethrow_exception(problem);
    } catch (const std::exception& error) {
      logger.Error("{}", error.what());
    }
  }

  bool IsEncrypted() const { return !_options.KeyFile.empty(); }

  asio::awaitable<void> Serve(tcp::socket socket, std::string client) {
    ClientStream connection(std::move(socket), IsEncrypted() ? _tls.native_handle() : nullptr);
    if (IsEncrypted()) {
      const bool isReady = co_await ShakeHands(connection);
      // With a long RSA key, the signature takes 5 ms.
      _service.CountWork(client, connection.HandshakeTime());
      if (!isReady) co_return;
    }
    co_await ServeRequests(connection, client);
  }

  asio::awaitable<bool> ShakeHands(ClientStream& connection) {
    connection.expires_after(ConnectionTimeout);
    beast::error_code error;
    // Start the handshake when the client sends something: it takes 40 KB, also for silent connections.
    co_await connection.socket().async_wait(tcp::socket::wait_read,
                                            asio::redirect_error(asio::use_awaitable, error));
    if (!error) co_await connection.async_handshake(asio::redirect_error(asio::use_awaitable, error));
    if (!error && ++_handshakes % HandshakesPerTrim == 0) malloc_trim(0);
    co_return !error;
  }

  asio::awaitable<void> ServeRequests(ClientStream& connection, const std::string& client) {
    beast::error_code error;
    beast::flat_buffer buffer(ReadBufferBytes);
    while (!error) {
      std::optional<ReceivedRequest> request = co_await ReadRequest(connection, buffer, client);
      if (!request) co_return;
      // Not a conditional expression: GCC 12 would evaluate both operands.
      if (request->IsForFile) {
        error = co_await SendFile(connection, *request);
      } else {
        error = co_await Answer(connection, *request);
      }
      if (!request->IsKept) co_return;
    }
  }

  /// Returns nothing if the connection has to be closed.
  asio::awaitable<std::optional<ReceivedRequest>> ReadRequest(ClientStream& connection,
                                                              beast::flat_buffer& buffer,
                                                              const std::string& client) {
    http::request_parser<http::string_body> parser;
    parser.body_limit(std::numeric_limits<uint64_t>::max());
    connection.expires_after(ConnectionTimeout);
    beast::error_code error;
    co_await http::async_read_header(connection, buffer, parser,
                                     asio::redirect_error(asio::use_awaitable, error));
    if (error) co_return std::nullopt;
    ReceivedRequest request = ReadHeader(parser.get());
    request.Call.Address = IsEncrypted() ? client : FindClientOfProxy(parser.get(), client);
    request.Bytes = std::make_unique<CountedBytes>(_bytes, request.Call.Address);
    const uint64_t longest = _service.MaxLengthOf(request.Call.Name);
    const uint64_t length = parser.chunked() ? longest : parser.content_length().value_or(0);
    auto refusal = _service.CheckLimits(request.Call, length);
    if (!refusal && !HasRoom(request, length)) refusal = {429, R"({"error":"too many requests"})"};
    if (refusal) {
      request.IsKept = false;
      co_await Refuse(connection, request, std::move(*refusal));
      co_return std::nullopt;
    }
    parser.body_limit(longest);
    // The connection may have been idle for most of its time.
    if (buffer.size() < length) connection.expires_after(ConnectionTimeout);
    co_await http::async_read(connection, buffer, parser, asio::redirect_error(asio::use_awaitable, error));
    if (error) co_return std::nullopt;
    request.Call.Body = std::move(parser.get().body());
    // Frees it while the game waits for the answer.
    buffer.shrink_to_fit();
    co_return request;
  }

  /// Answers a request whose body wasn't read, and waits until the client has closed the connection.
  /// Otherwise a client that is still sending the body could lose the answer.
  asio::awaitable<void> Refuse(ClientStream& connection, const ReceivedRequest& request,
                               Service::Reply refusal) {
    beast::error_code error = co_await SendAnswer(connection, request, std::move(refusal));
    std::array<char, 4096> rest;
    while (!error) {
      co_await connection.async_read_some(asio::buffer(rest),
                                          asio::redirect_error(asio::use_awaitable, error));
    }
  }

  asio::awaitable<beast::error_code> Answer(ClientStream& connection, ReceivedRequest& request) {
    const auto pending = std::make_shared<PendingAnswer>(_context);
    request.Call.Done = [context = _sharedContext, pending](int status, std::string body) {
      asio::post(*context, [pending, status, body = std::move(body)]() mutable {
        pending->Reply = {status, std::move(body)};
        pending->Given.cancel();
      });
    };
    // While the service works, the connection has no timeout.
    connection.expires_never();
    _service.Handle(std::move(request.Call));
    beast::error_code error;
    co_await pending->Given.async_wait(asio::redirect_error(asio::use_awaitable, error));
    co_return co_await SendAnswer(connection, request, std::move(pending->Reply));
  }

  /// Returns false if the request or answer is too long, together with the others of its address.
  bool HasRoom(const ReceivedRequest& request, size_t length) {
    if (request.Bytes->SetSize(length) <= MaxBytesPerAddress * _options.LimitFactor) return true;
    _refused.Count("unread answers and long requests of " + request.Bytes->Address, 0, 1h);
    return false;
  }

  asio::awaitable<beast::error_code> SendAnswer(ClientStream& connection, const ReceivedRequest& request,
                                                Service::Reply reply) {
    const std::string fields =
        fmt::format("Content-Type: application/json\r\nTime: {}\r\n", TimeUtils::Source.load()());
    if (!HasRoom(request, reply.Body.size())) co_return asio::error::no_buffer_space;
    // Not a new text, since answers may have 60 MB.
    reply.Body.insert(0, MakeHead(reply.Status, request.IsKept, reply.Body.size(), fields));
    co_return co_await Send(connection, std::move(reply.Body));
  }

  asio::awaitable<beast::error_code> SendFile(ClientStream& connection, const ReceivedRequest& request) {
    const std::string& target = request.Call.Name;
    // Decodes the characters of names that addresses can't contain.
    const std::string path = PathOfFileAddress("file:///" + target.substr(0, target.find('?'))).value_or("");
    const std::string name = path.starts_with('/') ? path.substr(1) : "";
    const auto place = IsPublicFile(name) ? PathInside(_options.Folder, name) : std::nullopt;
    std::error_code isNone;
    std::ifstream file;
    if (place && std::filesystem::is_regular_file(*place, isNone))
      file.open(*place, std::ios::binary | std::ios::ate);
    if (!file.is_open()) co_return co_await Send(connection, MakeHead(404, request.IsKept, 0, ""));
    size_t left = static_cast<size_t>(file.tellg());
    file.seekg(0);
    // Pages with a player's data open in the browser.
    const char* fields = name.starts_with("privacy/") ? "Content-Type: text/html\r\n" : "";
    beast::error_code error = co_await Send(connection, MakeHead(200, request.IsKept, left, fields));
    while (left > 0 && !error) {
      std::string block(std::min(left, FileBlockBytes), '\0');
      // If the file has become shorter, the connection ends, which tells the client that bytes are missing.
      if (!file.read(block.data(), static_cast<std::streamsize>(block.size()))) co_return asio::error::eof;
      left -= block.size();
      error = co_await Send(connection, std::move(block));
    }
    co_return error;
  }

  asio::awaitable<beast::error_code> Send(ClientStream& connection, std::string text) {
    connection.expires_after(ConnectionTimeout);
    beast::error_code error;
    co_await asio::async_write(connection, asio::buffer(text),
                               asio::redirect_error(asio::use_awaitable, error));
    co_return error;
  }

  Service& _service;
  const HttpServerOptions _options;
  // Runs on a single thread, because it only moves bytes; the service's threads do the work.
  // Shared with answers that come after the end.
  const std::shared_ptr<asio::io_context> _sharedContext = std::make_shared<asio::io_context>(1);
  asio::io_context& _context = *_sharedContext;
  ssl::context _tls;
  std::pair<std::filesystem::file_time_type, std::filesystem::file_time_type> _certificateTimes;
  tcp::acceptor _acceptor;
  /// Number of open connections by address.
  std::unordered_map<std::string, int> _connections;
  const std::shared_ptr<CountedBytes::Sums> _bytes = std::make_shared<CountedBytes::Sums>();
  /// Writes to the log when an address is refused.
  RateLimits _refused{1};
  int64_t _handshakes = 0;
};

}  // namespace

void ServeHttp(Service& service, const HttpServerOptions& options,
               const std::function<void(uint16_t port)>& onStarted) {
  // OpenSSL writes to closed connections.
  signal(SIGPIPE, SIG_IGN);
  HttpServer server(service, options);
  onStarted(server.Port());
  server.Run();
}
