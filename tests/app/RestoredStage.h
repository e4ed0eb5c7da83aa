#pragma once

#include <map>

#include "PopupStage.h"
#include "SilentSession.h"

struct ContinueGameInput;
class PlayerData;
class SentEvents;

/// A popup stage for tests that open many popups. `Reset` restores the player's data before each. Ten frames
/// a second keep the tests short; with PICTURES set there are 30.
class RestoredStage : public PopupStage {
 protected:
  RestoredStage();
  ~RestoredStage() override;

  /// Restores the new save and removes all popups.
  void Reset();
  /// Returns a callback that counts its calls.
  std::function<void()> Count(std::string what);
  /// Describes the open popup, all calls and events since `Reset`, and the player's data.
  std::string DescribeState();
  /// Queues an event's message and handles it immediately.
  static void Receive(const char* message);
  static ContinueGameInput MakeOffer(int attempt, bool needsShopWarning);
  static void OfferMoves(int attempt, bool needsShopWarning);

  SilentSession Session;
  std::map<std::string, int> Calls;

 private:
  std::unique_ptr<SentEvents> _events;
  std::shared_ptr<PlayerData> _newSave;
};
