/*
 * Listens on a free loopback port and sends back what a test's function returns for each request.
 * The constructor binds the socket, publishes the address in Url and then starts the thread that
 * accepts, reads, answers and closes. The function therefore runs on that thread, and while it
 * blocks, later connections and the destructor have to wait.
 */
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <utility>

/// Local server that answers one request after another with exactly the bytes given by the test and then
/// closes the connection.
class LocalServer {
 public:
  /// Receives the whole request, including headers and body.
  using Answer = std::function<std::string(const std::string& request)>;

  explicit LocalServer(Answer answer)
      : _answer(std::move(answer)), _listener(socket(AF_INET, SOCK_STREAM, 0)) {
    // The port stays zero, so the system picks a free one, which getsockname then reports.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    if (bind(_listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(_listener, 8) != 0 ||
        getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
      throw std::runtime_error("the test's server can't listen");
    }
    Url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    _thread = std::thread([this] { Run(); });
  }
  ~LocalServer() {
    // Makes the waiting accept fail, which ends Run. The descriptor is closed only after the join,
    // so the thread can't use a number that has been given away again.
    shutdown(_listener, SHUT_RDWR);
    _thread.join();
    close(_listener);
  }

  std::string Url;

 private:
  void Run() {
    for (int peer; (peer = accept(_listener, nullptr, nullptr)) >= 0; close(peer)) {
      const std::string answer = _answer(Read(peer));
      for (size_t sent = 0; sent < answer.size();) {
        // May take only part of the bytes, hence the loop. MSG_NOSIGNAL turns a client that hung
        // up into an error instead of a signal that ends the process.
        const ssize_t some = send(peer, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
        if (some <= 0) break;
        sent += static_cast<size_t>(some);
      }
    }
  }
  static std::string Read(int peer) {
    std::string request;
    size_t wanted = std::string::npos;
    char chunk[4096];
    while (request.size() < wanted) {
      const ssize_t count = recv(peer, chunk, sizeof(chunk), 0);
      if (count <= 0) break;
      request.append(chunk, static_cast<size_t>(count));
      const size_t body = request.find("\r\n\r\n");
      if (body == std::string::npos || wanted != std::string::npos) continue;
      // Found only in this spelling and only before the blank line; a match in the body is
      // ignored. With the blank line at 50 and a length of 11, reading stops at 50 + 4 + 11 = 65
      // bytes.
      const size_t length = request.find("Content-Length: ");
      wanted = body + 4 + (length < body ? std::stoul(request.substr(length + 16)) : 0);
    }
    return request;
  }

  Answer _answer;
  int _listener;
  std::thread _thread;
};
