#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "level/match3/board/ElementClear.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/stages/CustomerUpdatePackage.h"

class MatchEvent;
class Powerup;

/// This game's board. Remembers which pieces of the turn fly into the powerup that their match forms, and
/// which matches and powerups have delivered a piece already: each delivers one.
class KQBoardCommunicator : public MatchThreeBoardCommunicator {
 public:
  KIND(KQBoardCommunicator, MatchThreeBoardCommunicator)
  std::shared_ptr<LevelCommunicator> Make() const override { return std::make_shared<KQBoardCommunicator>(); }
  void Clean() override;

  /// The match that cleared the element; none when an effect did.
  std::shared_ptr<MatchEvent> GetMatchEventFromClear(const ElementClear& clear) const;
  /// Says whether a formation will show the piece leaving, and notes the piece for it.
  bool UseElementInMatchFormation(const ElementClear& clear);
  /// T is the delivery package, or a kind of it.
  template <class T = ItemDeliveryUpdatePackage>
  std::shared_ptr<T> CreateDelivery(const ElementClear& clear) {
    auto delivery = std::make_shared<T>();
    FillDelivery(*delivery, clear);
    return delivery;
  }

  bool UsesMatchFormations = false;
  /// Asked with the id of the match's shape.
  std::function<bool(const std::string& patternId)> DoesMatchIdentifierResultInFormation;
  std::vector<int> ElementsUsedInMatchFormations;
  std::vector<std::shared_ptr<const BoardEvent>> MatchesDelivered;
  std::vector<std::shared_ptr<const CellElement>> PowerupsDelivered;
  /// A launch that serves all full dispensers waits for its turn.
  bool DidQueueDispense = false;

 private:
  void FillDelivery(ItemDeliveryUpdatePackage& delivery, const ElementClear& clear);
};
