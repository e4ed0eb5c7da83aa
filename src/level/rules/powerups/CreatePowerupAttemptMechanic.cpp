/*
 * Turns matches into powerups or effects and adapts what is shown for the pieces involved.
 * CreatePowerupAttemptMechanic takes unprocessed matches from the event list, asks for a result
 * and builds a formation, which claims piece ids from KQBoardCommunicator. Formations of powerups
 * are handed to that board, while others are sent at once. The crush and delivery mechanics
 * consult the same communicator before they send their own packages.
 */
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"

#include <algorithm>

#include "level/engine/session/EventCommunicator.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/rules/powerups/KQBoardCommunicator.h"
#include "level/rules/powerups/RandomCreatedLineClearPopEffect.h"

void MatchFormElementUpdatePackage::Describe(Fields& fields) {
  FormElementUpdatePackage::Describe(fields);
  fields("FormationElementIds", FormationElementIds);
}

MatchElementFormation::MatchElementFormation(const MatchEvent& match, KQBoardCommunicator& board) {
  std::vector<int>& used = board.ElementsUsedInMatchFormations;
  for (const auto& tag : match.Elements) {
    const auto id = std::ranges::find(used, tag->Element->UniqueId);
    if (id == used.end()) continue;
    // Ids are moved, not copied, so that a later formation can't claim the same entry. With pieces
    // 1, 2, 3 and a used list of 2, 3, 7, the formation gets 2 and 3, and 7 stays. The id is read
    // before the erase, which invalidates the iterator.
    FormationElementIds.push_back(*id);
    used.erase(id);
  }
  LocationToForm = match.CriticalCell;
  ParentContainerUniqueId = match.UniquePackageContainerId;
}

std::shared_ptr<FormElementUpdatePackage> MatchElementFormation::MakeUpdate() const {
  auto package = std::make_shared<MatchFormElementUpdatePackage>();
  package->FormationElementIds = FormationElementIds;
  return package;
}

KQCrushMechanic::KQCrushMechanic() {
  AddRequiredCommunicator<KQBoardCommunicator>();
}

void KQCrushMechanic::SendClear(const std::shared_ptr<ElementClear>& nextClear) {
  if (GetCommunicator<KQBoardCommunicator>()->UseElementInMatchFormation(*nextClear)) return;
  CrushMechanic::SendClear(nextClear);
}

KQOrderDeliveryMechanic::KQOrderDeliveryMechanic() {
  AddRequiredCommunicator<KQBoardCommunicator>();
}

void KQOrderDeliveryMechanic::SendClear(const std::shared_ptr<ElementClear>& nextClear) {
  const auto delivery = GetCommunicator<KQBoardCommunicator>()->CreateDelivery(*nextClear);
  // A copy keeps the package independent of later changes to NextCustomer.
  delivery->Customer = NextCustomer->Copy();
  SendPackage(delivery, nextClear->UniqueId);
}

CreatePowerupAttemptMechanic::CreatePowerupAttemptMechanic() {
  AddRequiredCommunicator<EventCommunicator>();
  AddRequiredCommunicator<PowerupCommunicator>();
  AddRequiredCommunicator<KQBoardCommunicator>();
}

std::shared_ptr<MatchEvent> CreatePowerupAttemptMechanic::GetNextMatch() const {
  for (const auto& event : GetCommunicator<EventCommunicator>()->AllEvents) {
    if (!As<MatchEvent>(event.get())) continue;
    auto match = std::static_pointer_cast<MatchEvent>(event);
    // Compares pointers, so two matches with equal contents are still handled separately.
    if (std::ranges::find(PreviouslyEvaluatedMatchEvents, match) == PreviouslyEvaluatedMatchEvents.end()) {
      return match;
    }
  }
  return nullptr;
}

bool CreatePowerupAttemptMechanic::Act() {
  auto& board = *GetCommunicator<KQBoardCommunicator>();
  // Runs until one match gives a result. If only the second of three new matches does, the first
  // call handles two and returns true, and the next handles the third and returns false.
  while (const auto match = GetNextMatch()) {
    // Recorded before the result is known; otherwise a match without a result would be returned
    // forever.
    PreviouslyEvaluatedMatchEvents.push_back(match);
    const auto result = GetCommunicator<PowerupCommunicator>()->CreatePatternEffectResultFromMatch(*match);
    if (!result) continue;
    // Built only once there is a result, because the constructor takes ids off the board's list.
    auto formation = std::make_shared<MatchElementFormation>(*match, board);
    if (As<Powerup>(result.get())) {
      const auto powerup = std::static_pointer_cast<Powerup>(result);
      formation->IsHitOnFormation = powerup->LaunchOnFormation;
      formation->Element = powerup;
      board.AddFormation(std::move(formation));
    } else {
      // The id of the sent formation becomes the parent of the effect's packages. A result of
      // another kind gets just the formation.
      const std::string formationId = formation->SendForm(*AssociatedSequence);
      if (const auto* effect = As<RandomCreatedLineClearPopEffect>(result.get())) {
        LaunchableItemInformation info;
        info.LaunchedLocation = match->CriticalCell;
        info.OriginEvent = match;
        info.ParentContainerUniqueId = formationId;
        effect->StartLaunchEffect(info, *AssociatedSequence, GetCommunication());
      }
    }
    return true;
  }
  return false;
}
