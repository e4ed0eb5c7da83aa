#pragma once

#include <memory>

class PlayerData;
class PlaythroughData;

/// Holds the current player's document. Implemented by the account manager. The document may be replaced at
/// any time, so don't keep references to it.
class IPlayerAccount {
 public:
  virtual ~IPlayerAccount() = default;
  /// Never null after the player manager was created.
  virtual const std::shared_ptr<PlayerData>& GetPlayerData() const = 0;
  virtual void SetPlayerData(std::shared_ptr<PlayerData> player) = 0;
  /// Returns whether the document is a placeholder because none could be loaded.
  virtual bool IsTempPlayer() const = 0;
  /// Creates a new player and switches to their document.
  virtual void NewPlayer() = 0;
  /// Data about plays on this device, stored with the account.
  virtual PlaythroughData& GetPlaythroughData() = 0;
};
