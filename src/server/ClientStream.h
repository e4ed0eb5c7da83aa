#pragma once

#include <openssl/ssl.h>

#include <boost/asio/compose.hpp>
#include <boost/asio/error.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <memory>

#include "service/ThreadTime.h"

/// A connection to a client, for Boost.Beast. Encrypted connections need a third of the memory of Boost's
/// own, whose buffers remain allocated while a game waits for messages. A single class also for plain
/// connections, since Boost.Beast compiles slowly for each type of stream.
class ClientStream {
 public:
  using executor_type = boost::asio::ip::tcp::socket::executor_type;
  using Error = boost::system::error_code;

  /// context: null for a plain connection.
  ClientStream(boost::asio::ip::tcp::socket socket, SSL_CTX* context)
      : _socket(std::make_shared<boost::asio::ip::tcp::socket>(std::move(socket))),
        _timer(_socket->get_executor()),
        _tls(context ? SSL_new(context) : nullptr, &SSL_free) {
    Error error;
    _socket->non_blocking(true, error);
    if (!_tls) return;
    SSL_set_fd(_tls.get(), _socket->native_handle());
    SSL_set_mode(_tls.get(), SSL_MODE_RELEASE_BUFFERS | SSL_MODE_ENABLE_PARTIAL_WRITE |
                                 SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    SSL_set_accept_state(_tls.get());
    BIO_set_callback_arg(SSL_get_rbio(_tls.get()), reinterpret_cast<char*>(&_readsLeft));
    BIO_set_callback_ex(SSL_get_rbio(_tls.get()), &PauseReads);
  }
  ClientStream(const ClientStream&) = delete;
  ClientStream& operator=(const ClientStream&) = delete;

  executor_type get_executor() { return _socket->get_executor(); }
  boost::asio::ip::tcp::socket& socket() { return *_socket; }

  /// The connection is closed after this time, unless another time is set before.
  void expires_after(std::chrono::seconds time) {
    _timer.expires_after(time);
    _timer.async_wait([open = std::weak_ptr(_socket)](const Error& error) {
      Error ignored;
      const auto socket = open.lock();
      if (!error && socket) socket->close(ignored);
    });
  }
  void expires_never() { _timer.cancel(); }
  /// The processor time of the handshake.
  std::chrono::nanoseconds HandshakeTime() const { return _handshakeTime; }

  template <class Token>
  auto async_handshake(Token&& token) {
    return Start({Step::Handshake}, std::forward<Token>(token));
  }
  template <class Buffers, class Token>
  auto async_read_some(const Buffers& buffers, Token&& token) {
    const auto buffer = FirstOf<boost::asio::mutable_buffer>(buffers);
    return Start({Step::Read, buffer.data(), buffer.size()}, std::forward<Token>(token));
  }
  template <class Buffers, class Token>
  auto async_write_some(const Buffers& buffers, Token&& token) {
    const auto buffer = FirstOf<boost::asio::const_buffer>(buffers);
    return Start({Step::Write, const_cast<void*>(buffer.data()), buffer.size()}, std::forward<Token>(token));
  }

 private:
  struct Step {
    enum Kinds { Handshake, Read, Write } Kind;
    void* Data = nullptr;
    size_t Size = 0;
  };
  /// Repeats the step whenever the socket is ready, until it is done.
  struct Operation {
    ClientStream& Stream;
    Step Next;
    bool IsStarted = false, IsDone = false;
    Error Result = {};
    size_t Count = 0;

    template <class Self>
    void operator()(Self& self, Error error = {}) {
      if (IsDone) return self.complete(Result, Count);
      const auto wait = Stream.Try(Next, error, Count);
      if (wait) {
        IsStarted = true;
        return Stream._socket->async_wait(*wait, std::move(self));
      }
      Result = error;
      IsDone = true;
      if (IsStarted) return self.complete(Result, Count);
      // Handlers must not run before the function that starts the operation has returned.
      boost::asio::post(Stream.get_executor(), std::move(self));
    }
  };

  template <class Token>
  auto Start(const Step& step, Token&& token) {
    return boost::asio::async_compose<Token, void(Error, size_t)>(Operation{*this, step}, token, *_socket);
  }
  /// Returns the event that the step needs to continue, or nothing if it is done or has failed.
  std::optional<boost::asio::socket_base::wait_type> Try(const Step& step, Error& error, size_t& done) {
    if (error) return std::nullopt;
    if (!_socket->is_open()) {
      error = boost::asio::error::timed_out;
      return std::nullopt;
    }
    return _tls ? TryEncrypted(step, error, done) : TryPlain(step, error, done);
  }
  std::optional<boost::asio::socket_base::wait_type> TryPlain(const Step& step, Error& error, size_t& done) {
    const bool isRead = step.Kind == Step::Read;
    done = isRead ? _socket->read_some(boost::asio::buffer(step.Data, step.Size), error)
                  : _socket->write_some(boost::asio::const_buffer(step.Data, step.Size), error);
    if (error != boost::asio::error::would_block) return std::nullopt;
    error = {};
    return isRead ? boost::asio::socket_base::wait_read : boost::asio::socket_base::wait_write;
  }
  std::optional<boost::asio::socket_base::wait_type> TryEncrypted(const Step& step, Error& error,
                                                                  size_t& done) {
    ERR_clear_error();
    _readsLeft = ReadsPerTry;
    const auto start = ThreadTime();
    const int result = step.Kind == Step::Handshake ? SSL_do_handshake(_tls.get())
                       : step.Kind == Step::Read    ? SSL_read_ex(_tls.get(), step.Data, step.Size, &done)
                                                    : SSL_write_ex(_tls.get(), step.Data, step.Size, &done);
    if (step.Kind == Step::Handshake) _handshakeTime += ThreadTime() - start;
    if (result == 1) return std::nullopt;
    switch (SSL_get_error(_tls.get(), result)) {
      case SSL_ERROR_WANT_READ:
        return boost::asio::socket_base::wait_read;
      case SSL_ERROR_WANT_WRITE:
        return boost::asio::socket_base::wait_write;
      case SSL_ERROR_ZERO_RETURN:
        error = boost::asio::error::eof;
        return std::nullopt;
      default:
        error = boost::asio::error::connection_reset;
        return std::nullopt;
    }
  }
  /// OpenSSL calls it before and after each use of the socket. After some reads, it is the turn of the other
  /// connections. Otherwise a client could occupy the thread with tiny parts of a handshake, or with new keys
  /// without end.
  static long PauseReads(BIO* socket, int event, const char*, size_t, int, long, int result, size_t*) {
    int& left = *reinterpret_cast<int*>(BIO_get_callback_arg(socket));
    if (event != BIO_CB_READ || left-- > 0) return result;
    BIO_set_retry_read(socket);
    return -1;
  }
  /// Returns the first buffer that isn't empty.
  template <class Buffer, class Buffers>
  static Buffer FirstOf(const Buffers& buffers) {
    for (auto at = boost::asio::buffer_sequence_begin(buffers);
         at != boost::asio::buffer_sequence_end(buffers); ++at) {
      if (Buffer(*at).size() > 0) return *at;
    }
    return {};
  }

  /// Usual messages need two.
  static constexpr int ReadsPerTry = 8;
  int _readsLeft = 0;
  std::chrono::nanoseconds _handshakeTime = {};
  /// Shared, since the timer may end after the stream.
  const std::shared_ptr<boost::asio::ip::tcp::socket> _socket;
  boost::asio::steady_timer _timer;
  /// Null for a plain connection.
  const std::unique_ptr<SSL, void (*)(SSL*)> _tls;
};
