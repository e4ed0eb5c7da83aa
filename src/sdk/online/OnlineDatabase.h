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

/// A value of the store: nothing, a whole number, a number or a text.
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

/// One row of an answer. Columns are asked for by their names; a name that isn't there throws.
class OnlineRow {
 public:
  OnlineRow(std::shared_ptr<const std::vector<std::string>> names, std::vector<OnlineValue> values)
      : _names(std::move(names)), _values(std::move(values)) {}

  bool IsNone(const std::string& column) const;
  /// Empty for none.
  std::string Text(const std::string& column) const;
  /// 0 for none.
  int64_t Number(const std::string& column) const;
  double Fraction(const std::string& column) const;

 private:
  const OnlineValue& At(const std::string& column) const;

  std::shared_ptr<const std::vector<std::string>> _names;
  std::vector<OnlineValue> _values;
};

/// Thrown by a request to undo all that it did and to answer with this text.
class OnlineRefusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// The folder couldn't be used, so nobody was there to do a request or refuse it.
class OnlineFailure : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// What lies in the folder is no whole database.
class OnlineDamage : public OnlineFailure {
 public:
  using OnlineFailure::OnlineFailure;
};

/// What a request works with: the shared tables, within the request's transaction. Only on the store's
/// thread.
class OnlineDatabase {
 public:
  /// How long a statement waits for another game's lock, and how long a transaction may then work.
  static constexpr std::chrono::seconds LongestWait{10};

  OnlineDatabase(sqlite3& connection, std::string sender);
  ~OnlineDatabase();
  OnlineDatabase(const OnlineDatabase&) = delete;
  OnlineDatabase& operator=(const OnlineDatabase&) = delete;

  /// Runs one statement, each ? in it being the next value, and gives its rows:
  /// `data.Run("SELECT Score FROM Scores WHERE Player = ?", player)`.
  std::vector<OnlineRow> Run(const std::string& statement,
                             const std::convertible_to<OnlineValue> auto&... values) {
    return RunWith(statement, {OnlineValue(values)...});
  }
  /// How many rows the last statement changed.
  int ChangedRows() const;
  /// Tells the other running games of that player, once the request has succeeded. See `OnlineStore::Listen`.
  void Notify(const std::string& player, const std::string& message, const std::string& text = "");

 private:
  friend class OnlineStore;
  std::vector<OnlineRow> RunWith(const std::string& statement, const std::vector<OnlineValue>& values);
  /// Gives the database's result.
  int TryWith(const std::string& statement, const std::vector<OnlineValue>& values,
              std::vector<OnlineRow>& rows);
  /// Several statements without values.
  void RunScript(const std::string& script);
  void Check(int result) const;
  void StartTimer();
  bool IsTooLate() const;

  sqlite3& _connection;
  std::string _sender;
  /// Other users can change the tables so that a statement never ends: it is interrupted then.
  std::chrono::steady_clock::time_point _latest;
  /// Replaces the time limit for work on the whole database, which takes as long as that is large.
  std::function<bool()> _isCancelled;
};
