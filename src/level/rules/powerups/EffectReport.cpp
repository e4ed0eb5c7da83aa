/*
 * Turns one running effect into update packages for the level sequence and hit events for the
 * board. The constructor exports the causing elements once, and the launch and cell packages share
 * those profiles. SendLaunch has to come before SendCell, because it stores the id under which the
 * cell packages are filed. The id that SendCell returns then goes to Send, Hit or HitBeside, which
 * gives the chain launch, cell, consequence.
 */
#include "level/rules/powerups/EffectReport.h"

#include <algorithm>

#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/MatchableTag.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/PowerupCommunicator.h"

// A null element and an element without a MatchableTag both give the empty string, which callers
// read as "no colour".
std::string GetColor(const CellElement* element) {
  const auto* tag = element ? element->GetTag<MatchableTag>() : nullptr;
  return tag ? tag->MatchIdentifier : "";
}

// The element must have a MatchableTag, because the result of GetTag is used without a check.
void Repaint(CellElement& element, const std::string& color) {
  element.GetTag<MatchableTag>()->ChangeMatchIdentifierTo(color);
}

// The launch info, sequence and communicators are held by reference, so the report must not
// outlive the launch call that created it.
EffectReport::EffectReport(const LaunchableItemInformation& info, LevelSequence& sequence,
                           LevelCommunicationAccessor& comm, const CellElement* primary,
                           const CellElement* secondary)
    : Board(*comm.GetCommunicator<MatchThreeBoardCommunicator>()),
      _info(info),
      _sequence(sequence),
      _events(*comm.GetCommunicator<EventCommunicator>()),
      _primary(primary ? primary->ExportProfile() : nullptr),
      _secondary(secondary ? secondary->ExportProfile() : nullptr) {}

void EffectReport::SendLaunch(std::shared_ptr<PowerLaunchPackage> package,
                              const std::vector<Cell*>* affected) {
  package->Launchable = _primary;
  if (_secondary) package->Secondary = _secondary;
  package->LaunchLocation = LaunchCell().GetPosition();
  // A null list leaves CellsAffectedByLaunch unset, while an empty list sets it to an empty one.
  if (affected) {
    package->CellsAffectedByLaunch.emplace();
    for (const Cell* cell : *affected) package->CellsAffectedByLaunch->push_back(cell->GetPosition());
  }
  // Before this assignment the launch id is empty, and cell packages would have no launch as their
  // parent.
  _launchId = Send(std::move(package), ParentId());
}

std::string EffectReport::SendCell(const Cell& cell, const std::string& color) {
  auto package = std::make_shared<CellHitByEffectUpdate>();
  package->HitPosition = cell.GetPosition();
  package->EffectPosition = LaunchCell().GetPosition();
  package->Primary = _primary;
  package->Secondary = _secondary;
  package->OptionalRelatedMatchIdentifier = color;
  return Send(std::move(package), _launchId);
}

std::string EffectReport::Send(std::shared_ptr<BaseUpdatePackage> package, const std::string& parentId) {
  return _sequence.SendPackage(std::move(package), parentId);
}

void EffectReport::AnnounceFormation(const CellElementPtr& powerup) const {
  const auto event = std::make_shared<PowerupCommunicator::FormationEvent>();
  event->Element = powerup;
  PowerupCommunicator::SendTempPowerupEvent(event, _sequence);
}

void EffectReport::Hit(Cell& cell, const std::shared_ptr<RuleObject>& hitBy, const std::string& parentId) {
  HitEvent::SendThroughHitEvent(_events, &cell, hitBy, Origin, parentId);
}

void EffectReport::HitBeside(const std::vector<Cell*>& cells, const std::shared_ptr<RuleObject>& hitBy,
                             const std::string& parentId, std::vector<Cell*>& alreadyHit) {
  for (Cell* cell : MatchEvent::GetUniqueAdjacentNeighborsFromCells(cells, Board)) {
    // The list grows with each hit, so a caller that passes the same list again hits a shared
    // neighbour once. If A and B both touch C, the call for A hits C and the call for B skips it.
    if (std::ranges::find(alreadyHit, cell) != alreadyHit.end()) continue;
    alreadyHit.push_back(cell);
    HitEvent::SendAdjacentHitEvent(_events, cell, hitBy, Origin, parentId);
  }
}
