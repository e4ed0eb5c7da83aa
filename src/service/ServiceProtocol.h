#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// Errors and messages of the service that games react to.
class ServiceProtocol {
 public:
  /// Another device has already changed the document.
  static constexpr const char* OutdatedError = "outdated";
  /// The user must log in again.
  static constexpr const char* SessionEndedError = "the session has ended";
  static constexpr const char* NoAccountError = "there is no such account";
  static constexpr const char* UnknownCredentialsError = "UNRECOGNISED";
  /// The credentials were valid until the person's devices were logged out.
  static constexpr const char* LoggedOutError = "LOGGED OUT";
  /// The name belongs to another person.
  static constexpr const char* NameTakenError = "the name is taken";
  /// No person has this name and password.
  static constexpr const char* WrongPasswordError = "wrong name or password";
  /// There is no circle of friends with this code.
  static constexpr const char* UnknownCircleError = "unknown circle";
  /// This version of the game is too old for the service's data.
  static constexpr const char* UpdateRequiredError = "client update required";
  /// The account or the player was deleted on request. Followed by the claim code of that request.
  static constexpr const char* ForgottenError = "forgotten ";
  /// Returns whether the error means that the session can't be used any more. An ended session of the social
  /// network has the same error; the game then logs in once more than necessary.
  static bool MustLogIn(const std::string& error);
  /// Returns the claim code from an error text with `ForgottenError`; none for other errors.
  static std::optional<std::string> ReadForgottenError(const std::string& error);

  static constexpr size_t MinPasswordLength = 6;

  /// Version of the database's format and of the players' documents. Increase it when previous versions of
  /// the game would damage the new data. They then ask for an update instead of syncing.
  static constexpr int DataVersion = 1;

  // Sent to the running games of a player, which then request the changes: `OnlineStore::Listen`.
  static constexpr const char* PlayerUpdatedMessage = "PlayerUpdatedMessage";
  static constexpr const char* InboxUpdatedMessage = "InboxUpdatedMessage";
  /// A friend has joined the circle or left it. With the id of the friend's account.
  static constexpr const char* FriendUpdatedMessage = "FriendUpdatedMessage";
};
