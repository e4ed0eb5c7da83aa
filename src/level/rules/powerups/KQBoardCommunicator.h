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

/// This game's board. Also records the pieces that merge into powerups or effects, and the matches and
/// powerups that have sent a flying piece to the stage. `CreateDelivery` lets only one piece of each match
/// fly.
class KQBoardCommunicator : public MatchThreeBoardCommunicator {
 public:
  KIND(KQBoardCommunicator, MatchThreeBoardCommunicator)
  std::shared_ptr<LevelCommunicator> Make() const override { return std::make_shared<KQBoardCommunicator>(); }
  void Clean() override;

  /// Returns the match that contained the cleared element, or null.
  std::shared_ptr<MatchEvent> GetMatchEventFromClear(const ElementClear& clear) const;
  /// Returns whether a formation will show the piece's removal, and records the piece for it.
  bool UseElementInMatchFormation(const ElementClear& clear);
  /// T: ItemDeliveryUpdatePackage or a subclass.
  template <class T = ItemDeliveryUpdatePackage>
  std::shared_ptr<T> CreateDelivery(const ElementClear& clear) {
    auto delivery = std::make_shared<T>();
    FillDelivery(*delivery, clear);
    return delivery;
  }

  bool UsesMatchFormations = false;
  /// Returns whether a match of this shape creates a powerup or an effect.
  std::function<bool(const std::string& patternId)> DoesMatchIdentifierResultInFormation;
  std::vector<int> ElementsUsedInMatchFormations;
  std::vector<std::shared_ptr<const BoardEvent>> MatchesDelivered;
  std::vector<std::shared_ptr<const CellElement>> PowerupsDelivered;
  /// A launch for all full dispensers is queued.
  bool DidQueueDispense = false;

 private:
  void FillDelivery(ItemDeliveryUpdatePackage& delivery, const ElementClear& clear);
};
