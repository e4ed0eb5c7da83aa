/*
 * Listens on a Unix socket in a temporary folder and answers the calls that a program makes to its
 * session bus. A thread accepts one connection after another, and sd-bus passes each message to
 * `Answer`, which changes the notifications and timers that a test reads through locked getters.
 * The environment variable leads programs to the socket, so the object must exist before they
 * connect.
 */
#pragma once

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <systemd/sd-bus.h>
#include <systemd/sd-id128.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "TestFolder.h"

/// Simulates a desktop's notification service and the message bus to it.
class TestDesktop {
 public:
  TestDesktop() {
    sockaddr_un address{AF_UNIX, {}};
    // The path was filled with zeros, and the last byte is left out of the copy, so the text stays
    // terminated.
    _path.copy(address.sun_path, sizeof(address.sun_path) - 1);
    _socket = socket(AF_UNIX, SOCK_STREAM, 0);
    EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&address), sizeof(address)), 0);
    EXPECT_EQ(listen(_socket, 8), 0);
    // Set only once the socket listens. Connections that arrive before the thread accepts them
    // wait in the queue.
    setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:path=" + _path).c_str(), 1);
    _thread = std::thread([this] {
      // Serves one caller at a time. The loop ends when `accept` fails, which the destructor
      // brings about.
      for (int caller; (caller = accept(_socket, nullptr, nullptr)) >= 0;) Serve(caller);
    });
  }
  ~TestDesktop() {
    // Wakes the thread from `accept`. Closing the socket must wait for the join, since the thread
    // still uses its number until then.
    shutdown(_socket, SHUT_RDWR);
    _thread.join();
    close(_socket);
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
  }

  /// Whether the desktop supports timers, which continue after the game has ended.
  bool HasTimers = false;
  std::set<std::string> Timers() {
    std::lock_guard lock(_lock);
    return _timers;
  }
  /// The visible notifications.
  std::vector<std::string> Shown() {
    std::lock_guard lock(_lock);
    std::vector<std::string> texts;
    for (const auto& [number, text] : _shown) texts.push_back(text);
    return texts;
  }

 private:
  void Serve(int caller) {
    sd_bus* bus = nullptr;
    sd_id128_t id;
    sd_id128_randomize(&id);
    sd_bus_new(&bus);
    sd_bus_set_fd(bus, caller, caller);
    // Makes this end the server of the connection, so the caller can authenticate without a real
    // message bus.
    sd_bus_set_server(bus, 1, id);
    sd_bus_add_filter(bus, nullptr, &TestDesktop::Answer, this);
    sd_bus_start(bus);
    // The wait is limited to 1000000 microseconds, so a caller that is silent for a second is
    // dropped and the thread can take the next one or end.
    while (sd_bus_process(bus, nullptr) >= 0 && sd_bus_wait(bus, 1000000) > 0) {
    }
    sd_bus_close_unref(bus);
  }
  // sd-bus takes a plain function, so the object travels as the `this` that was given to the
  // filter.
  static int Answer(sd_bus_message* message, void* desktop, sd_bus_error*) {
    return static_cast<TestDesktop*>(desktop)->Answer(message);
  }
  int Answer(sd_bus_message* message) {
    std::lock_guard lock(_lock);
    if (sd_bus_message_is_method_call(message, nullptr, "Hello")) {
      return sd_bus_reply_method_return(message, "s", ":1.1");
    }
    if (sd_bus_message_is_method_call(message, nullptr, "GetServerInformation")) {
      return sd_bus_reply_method_return(message, "ssss", "Test", "", "1", "1.2");
    }
    if (sd_bus_message_is_method_call(message, nullptr, "Notify")) {
      const char *application, *icon, *title, *text;
      uint32_t replaced;
      sd_bus_message_read(message, "susss", &application, &replaced, &icon, &title, &text);
      // Numbers start at 1 and aren't reused. The caller gets the number and closes the
      // notification with it.
      _shown[++_last] = std::string(title) + ": " + text;
      return sd_bus_reply_method_return(message, "u", _last);
    }
    if (sd_bus_message_is_method_call(message, nullptr, "CloseNotification")) {
      uint32_t number = 0;
      sd_bus_message_read(message, "u", &number);
      _shown.erase(number);
      return sd_bus_reply_method_return(message, "");
    }
    const char* unit = nullptr;
    if (HasTimers && sd_bus_message_is_method_call(message, nullptr, "StartTransientUnit")) {
      sd_bus_message_read(message, "s", &unit);
      // The set copies the name, because `unit` points into the message.
      _timers.insert(unit);
      return sd_bus_reply_method_return(message, "o", "/job");
    }
    if (sd_bus_message_is_method_call(message, nullptr, "StopUnit")) {
      sd_bus_message_read(message, "s", &unit);
      _timers.erase(unit);
      return sd_bus_reply_method_return(message, "o", "/job");
    }
    // Zero leaves the message to sd-bus. Without `HasTimers`, a request to start a timer ends here
    // too, as on a desktop that doesn't know the call.
    return 0;
  }

  const std::string _path = MakeTestFolder() + "/bus";
  int _socket = -1;
  // Guards the notifications, timers and counter, which the thread changes while a test reads
  // them.
  std::mutex _lock;
  std::map<uint32_t, std::string> _shown;
  std::set<std::string> _timers;
  uint32_t _last = 0;
  std::thread _thread;
};
