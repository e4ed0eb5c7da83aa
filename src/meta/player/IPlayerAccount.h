#pragma once

#include <memory>

class PlayerData;
class PlaythroughData;

/// Holds the document of the player who plays on this device; the account manager does. The document may be
/// exchanged at any time, so nobody keeps a reference to it.
class IPlayerAccount {
 public:
  virtual ~IPlayerAccount() = default;
  /// Never null once the player manager was made.
  virtual const std::shared_ptr<PlayerData>& GetPlayerData() const = 0;
  virtual void SetPlayerData(std::shared_ptr<PlayerData> player) = 0;
  /// Whether the document is a placeholder, since none was kept.
  virtual bool IsTempPlayer() const = 0;
  /// Puts a new player's document in place.
  virtual void NewPlayer() = 0;
  /// The plays on this device, kept with the account.
  virtual PlaythroughData& GetPlaythroughData() = 0;
};
