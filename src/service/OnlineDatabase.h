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

/// A database value: null, number or text.
class OnlineValue {
 public:
  OnlineValue() = default;
  OnlineValue(std::nullptr_t) {}
  OnlineValue(std::string text) : Value(std::move(text)) {}
  OnlineValue(const char* text) : Value(std::string(text)) {}
  OnlineValue(std::integral auto number) : Value(static_cast<int64_t>(number)) {}

  std::variant<std::monostate, int64_t, std::string> Value;
};

/// A row of a result. Unknown column names throw.
class OnlineRow {
 public:
  OnlineRow(std::shared_ptr<const std::vector<std::string>> names, std::vector<OnlineValue> values)
      : _names(std::move(names)), _values(std::move(values)) {}

  /// PostgreSQL returns the names in lower case.
  const std::vector<std::string>& Columns() const { return *_names; }
  bool IsNone(const std::string& column) const;
  /// Returns an empty text for null.
  std::string Text(const std::string& column) const;
  /// Returns 0 for null.
  int64_t Number(const std::string& column) const;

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

/// Access to the shared tables within the transaction of a request. Statements use only what SQLite and
/// PostgreSQL have in common.
class OnlineDatabase {
 public:
  virtual ~OnlineDatabase() = default;

  /// Runs a statement, replaces each ? by the next value, and returns the rows:
  /// `data.Run("SELECT Score FROM Scores WHERE Player = ?", player)`.
  std::vector<OnlineRow> Run(const std::string& statement,
                             const std::convertible_to<OnlineValue> auto&... values) {
    return RunWith(statement, {OnlineValue(values)...});
  }
  /// Number of rows changed by the last INSERT, UPDATE or DELETE.
  virtual int ChangedRows() const = 0;
  /// Notifies the player's other running games after the request has succeeded. See `OnlineStore::Listen`.
  virtual void Notify(const std::string& player, const std::string& message,
                      const std::string& text = "") = 0;
  /// Network address of the caller. Empty within the game's own process.
  virtual std::string CallerAddress() const { return ""; }
  /// Throws OnlineRefusal if this was called more than `most` times with the same key within the period. Also
  /// counts requests that are refused later. Only servers have limits.
  /// tries: counts as so many calls.
  virtual void CountTry(const std::string& key, int most, std::chrono::seconds period, int64_t tries = 1) {}

 protected:
  virtual std::vector<OnlineRow> RunWith(const std::string& statement,
                                         const std::vector<OnlineValue>& values) = 0;
};
