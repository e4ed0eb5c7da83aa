#include "server/HttpServer.h"

// Boost 1.74 doesn't include it.
#include <utility>

#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

#include "service/Service.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using namespace std::chrono_literals;

constexpr uint64_t MaxBodyBytes = 8 << 20;
/// Also ends connections that send a request very slowly.
constexpr auto ConnectionTimeout = 60s;

/// An answer that a thread of the service gives.
struct PendingAnswer {
  explicit PendingAnswer(asio::io_context& context) : Given(context, asio::steady_timer::time_point::max()) {}
  /// Cancelled when the answer is there.
  asio::steady_timer Given;
  int Status = 0;
  std::string Body;
};

std::string FindHeader(const http::request<http::string_body>& request, const char* name) {
  const auto value = request[name];
  return std::string(value.data(), value.size());
}

Service::Call ReadCall(http::request<http::string_body> request) {
  constexpr std::string_view bearer = "Bearer ";
  Service::Call call;
  call.Name = std::string(request.target());
  if (call.Name.starts_with('/')) call.Name.erase(0, 1);
  const std::string credentials = FindHeader(request, "Authorization");
  if (credentials.starts_with(bearer)) call.Session = credentials.substr(bearer.size());
  call.Run = FindHeader(request, "Run");
  call.Body = std::move(request.body());
  return call;
}

asio::awaitable<void> ServeConnection(asio::io_context& context, tcp::socket socket, Service& service) {
  beast::tcp_stream stream(std::move(socket));
  beast::error_code error;
  stream.socket().set_option(tcp::no_delay(true), error);
  const std::string address = stream.socket().remote_endpoint(error).address().to_string();
  beast::flat_buffer buffer;
  while (true) {
    http::request_parser<http::string_body> parser;
    parser.body_limit(MaxBodyBytes);
    stream.expires_after(ConnectionTimeout);
    co_await http::async_read(stream, buffer, parser, asio::redirect_error(asio::use_awaitable, error));
    if (error) co_return;
    const bool isKept = parser.get().keep_alive();
    const unsigned version = parser.get().version();
    const auto pending = std::make_shared<PendingAnswer>(context);
    Service::Call call = ReadCall(parser.release());
    call.Address = address;
    call.Done = [pending, &context](int status, std::string body) {
      asio::post(context, [pending, status, body = std::move(body)]() mutable {
        pending->Status = status;
        pending->Body = std::move(body);
        pending->Given.cancel();
      });
    };
    service.Handle(std::move(call));
    co_await pending->Given.async_wait(asio::redirect_error(asio::use_awaitable, error));
    http::response<http::string_body> response(static_cast<http::status>(pending->Status), version);
    response.set(http::field::content_type, "application/json");
    response.keep_alive(isKept);
    response.body() = std::move(pending->Body);
    response.prepare_payload();
    stream.expires_after(ConnectionTimeout);
    co_await http::async_write(stream, response, asio::redirect_error(asio::use_awaitable, error));
    if (error || !isKept) co_return;
  }
}

asio::awaitable<void> AcceptConnections(asio::io_context& context, tcp::acceptor& acceptor,
                                        Service& service) {
  while (true) {
    beast::error_code error;
    tcp::socket socket = co_await acceptor.async_accept(asio::redirect_error(asio::use_awaitable, error));
    if (!error) asio::co_spawn(context, ServeConnection(context, std::move(socket), service), asio::detached);
  }
}

}  // namespace

void ServeHttp(Service& service, const std::string& address, uint16_t port,
               const std::function<void()>& onStarted) {
  // One thread, because it only moves bytes; the service's threads do the work.
  asio::io_context context(1);
  asio::signal_set signals(context, SIGINT, SIGTERM);
  signals.async_wait([&](auto, int) { context.stop(); });
  tcp::acceptor acceptor(context, {asio::ip::make_address(address), port});
  asio::co_spawn(context, AcceptConnections(context, acceptor, service), asio::detached);
  onStarted();
  context.run();
}
