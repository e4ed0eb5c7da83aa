#pragma once

#include <chrono>
#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

/// A database value: null, integer, floating-point number or text.
class OnlineValue {
 public:
  OnlineValue() = default;
  OnlineValue(std::nullptr_t) {}
  OnlineValue(std::string text) : Value(std::move(text)) {}
  OnlineValue(const char* text) : Value(std::string(text)) {}
  OnlineValue(std::integral auto number) : Value(static_cast<int64_t>(number)) {}
  OnlineValue(std::floating_point auto number) : Value(static_cast<double>(number)) {}

  std::variant<std::monostate, int64_t, double, std::string> Value;
};

/// A row of a result. Unknown column names throw.
class OnlineRow {
 public:
  OnlineRow(std::shared_ptr<const std::vector<std::string>> names, std::vector<OnlineValue> values)
      : _names(std::move(names)), _values(std::move(values)) {}

  bool IsNone(const std::string& column) const;
  /// Returns an empty text for null.
  std::string Text(const std::string& column) const;
  /// Returns 0 for null.
  int64_t Number(const std::string& column) const;
  double Fraction(const std::string& column) const;

 private:
  const OnlineValue& At(const std::string& column) const;

  std::shared_ptr<const std::vector<std::string>> _names;
  std::vector<OnlineValue> _values;
};

/// Thrown by a request to undo its changes and return this error text.
class OnlineRefusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// The folder can't be used. The request then counts as unanswered.
class OnlineFailure : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// The file isn't a valid database.
class OnlineDamage : public OnlineFailure {
 public:
  using OnlineFailure::OnlineFailure;
};

/// Access to the shared tables within the transaction of a request. Store thread only.
class OnlineDatabase {
 public:
  /// Maximum time for waiting for another game's lock, and for the transaction itself.
  static constexpr std::chrono::seconds LockTimeout{10};

  OnlineDatabase(sqlite3& connection, std::string sender);
  ~OnlineDatabase();
  OnlineDatabase(const OnlineDatabase&) = delete;
  OnlineDatabase& operator=(const OnlineDatabase&) = delete;

  /// Runs a statement, replaces each ? by the next value, and returns the rows:
  /// `data.Run("SELECT Score FROM Scores WHERE Player = ?", player)`.
  std::vector<OnlineRow> Run(const std::string& statement,
                             const std::convertible_to<OnlineValue> auto&... values) {
    return RunWith(statement, {OnlineValue(values)...});
  }
  /// Number of rows changed by the last INSERT, UPDATE or DELETE.
  int ChangedRows() const;
  /// Notifies the player's other running games after the request has succeeded. See `OnlineStore::Listen`.
  void Notify(const std::string& player, const std::string& message, const std::string& text = "");

 private:
  friend class OnlineStore;
  std::vector<OnlineRow> RunWith(const std::string& statement, const std::vector<OnlineValue>& values);
  /// Returns SQLite's result code.
  int TryWith(const std::string& statement, const std::vector<OnlineValue>& values,
              std::vector<OnlineRow>& rows);
  /// Runs several statements without values.
  void RunScript(const std::string& script);
  void Check(int result) const;
  void StartTimer();
  bool IsTooLate() const;

  sqlite3& _connection;
  std::string _sender;
  /// Time at which statements are interrupted. Other users could change the tables so that a statement never
  /// ends.
  std::chrono::steady_clock::time_point _latest;
  /// Replaces the time limit during work on the whole database, whose duration depends on the database's
  /// size.
  std::function<bool()> _isCancelled;
};
