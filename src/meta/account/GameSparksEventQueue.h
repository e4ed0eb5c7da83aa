#pragma once

#include <optional>
#include <string>
#include <vector>

#include "level/engine/extensions/ReplayLocationProfile.h"

/// A recorded play to be sent to the server.
class InstantReplay {
 public:
  std::optional<ReplayLocationProfile> Level;
  std::string Replay;

  void Describe(Fields& fields) {
    fields("Level", Level);
    fields("Replay", Replay);
  }
};

/// An error report for the server.
class GamesparksPayload {
 public:
  int64_t ts = 0;
  std::string message, stack, level, version, gamesparksId, quillbayId, serverEnvironment, username;

  void Describe(Fields& fields) {
    fields("ts", ts);
    fields("message", message);
    fields("stack", stack);
    fields("level", level);
    fields("version", version);
    fields("gamesparksId", gamesparksId);
    fields("quillbayId", quillbayId);
    fields("serverEnvironment", serverEnvironment);
    fields("username", username);
  }
};

class ClientLogEvent {
 public:
  GamesparksPayload Payload;
  void Describe(Fields& fields) { fields("Payload", Payload); }
};

/// Reports waiting to be sent, oldest first.
template <class T>
class GameSparksEventQueue {
 public:
  std::vector<T> Queue;

  void Describe(Fields& fields) { fields("Queue", Queue); }
  /// Sets the limit, and removes the oldest reports above it.
  void SetMaxQueue(size_t max) {
    _maxQueueSize = max;
    if (Queue.size() > max) Queue.erase(Queue.begin(), Queue.end() - static_cast<std::ptrdiff_t>(max));
  }
  bool Enqueue(T event) {
    if (Queue.size() >= _maxQueueSize) return false;
    Queue.push_back(std::move(event));
    return true;
  }

 private:
  size_t _maxQueueSize = 100;
};
