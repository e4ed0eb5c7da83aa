#pragma once

#include "service/OnlineRequests.h"

struct ServiceSession;

/// Accounts, their player documents, and reports about them. Documents are sent as JSON text. Each change
/// names the document's next revision. If another device has already changed the document, the request is
/// refused with `OutdatedError`, unless it is a forced update.
class AccountRequests {
 public:
  /// acceptsForce: accepts forced updates, which replace a document regardless of its revision.
  static void Add(OnlineRequests& requests, bool acceptsForce);

  /// The service's own key, from which it derives sessions and the passwords of devices.
  static std::string GetKey(OnlineDatabase& data);
  /// Password with which the player's devices log in to the account again.
  static std::string GetPassword(OnlineDatabase& data, const std::string& account);
  /// Ends all sessions of the account, and makes the password that devices have invalid. They then need a
  /// session of the person to whom the account belongs.
  static void ChangePassword(OnlineDatabase& data, const std::string& account);
  /// Sets the player of an account whose document hasn't been sent yet. Otherwise the payments that were made
  /// there couldn't follow the player to another account. Does nothing if the player is known.
  /// firstRun: the oldest of the document's `RunShares`.
  static void NamePlayer(OnlineDatabase& data, const std::string& account, const std::string& player,
                         const std::string& firstRun);
  /// Returns the devices' accounts with the same player as this account, for example because the player's
  /// devices came from another server.
  static std::vector<std::string> ListCopies(OnlineDatabase& data, const std::string& account);
  /// Returns whether both accounts have the same player, and at most one of them belongs to a person.
  static bool HaveSamePlayer(OnlineDatabase& data, const std::string& one, const std::string& other);
  /// Returns why the session is invalid, or an empty text.
  static std::string CheckSession(OnlineDatabase& data, const ServiceSession& session);
  /// Prevents other devices from uploading a deleted player again. Call this in the transaction that deletes
  /// the account, before it is gone. Stores only hashes of ids.
  static void Forget(OnlineDatabase& data, const std::string& account, const std::string& claimCode);
  /// The longest document that is accepted. With 15 levels, 8 tasks, 4 starts and 5 gifts a day, players
  /// reach it after 22 years; with four times as much, after 5.
  static constexpr size_t MaxDocumentLength = 4 << 20;
};
