#pragma once

#include "service/OnlineDatabase.h"
#include "service/RateLimits.h"

/// Thrown if a transaction collided with another one and must run again.
class TransactionCollision : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// See `OnlineDatabase::Notify`.
struct ServiceMessage {
  std::string Player, Message, Text;
  /// The run of the game that sent it.
  std::string Sender;
};

/// A connection of the service to its database: SQLite (`SqliteConnection`) or PostgreSQL
/// (`server/PostgresConnection`). One thread.
class ServiceDatabase : public OnlineDatabase {
 public:
  /// Opens a connection. Any thread; throws OnlineFailure.
  using Factory = std::function<std::unique_ptr<ServiceDatabase>()>;

  virtual void RunScript(const std::string& script) = 0;
  virtual void Begin() = 0;
  /// Throws TransactionCollision, like all other functions between `Begin` and `Commit`.
  virtual void Commit() = 0;
  virtual void Rollback() noexcept = 0;

  /// Whether several servers can use this database at once, each with several connections.
  virtual bool IsShared() const { return false; }
  /// Waits until no other server creates or changes tables, then creates those of the connection itself. Call
  /// it in a transaction.
  virtual void PrepareTables() {}
  /// Returns the messages that all servers have stored since the last call.
  virtual std::vector<ServiceMessage> ReadMessages() { return {}; }

  void Notify(const std::string& player, const std::string& message, const std::string& text = "") override {
    Messages.push_back({player, message, text, Sender});
  }
  std::string CallerAddress() const override { return Address; }
  void CountTry(const std::string& key, int most, std::chrono::seconds period, int64_t tries) override {
    if (!Address.empty() && !Limits->Count(key, most, period, tries))
      throw OnlineRefusal("too many attempts");
  }

  /// Messages of the current transaction.
  std::vector<ServiceMessage> Messages;
  // The caller that the current transaction serves: the run of the game, and the network address.
  std::string Sender, Address;
  RateLimits* Limits = nullptr;
};
