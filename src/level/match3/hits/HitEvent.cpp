/*
 * Creates hits on cells and delivers them to the elements there. The send functions queue one
 * event per usable location with the EventCommunicator; when such an event is handled, it walks
 * the layers of its cell and lets the elements that accept it react. Hits from one call share
 * their origin event and their list of causing elements.
 */
#include "level/match3/hits/HitEvent.h"

#include "framework/core/Log.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/elements/MatchableTag.h"

namespace {

const Logger logger("HitEvent");

}  // namespace

HitEvent::HitEvent(std::shared_ptr<BoardEvent> originEvent) {
  AppendId("hit");
  OriginEvent = std::move(originEvent);
}

void HitEvent::HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) {
  // From bottom to top: an element must be checked before the elements that protect it are removed.
  for (const auto& layer :
       accessor.GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllLayers()) {
    // Looked up afresh for every layer, so an element that an earlier reaction removed is no
    // longer found.
    CellElement* element = Cell->GetElementOnLayer(layer->GetKind());
    if (!element || !element->CanReactToMechanicEvent(*this, accessor, sequence)) continue;
    // Keeps the element alive: its reaction may remove it from the cell.
    const CellElementPtr kept = element->shared_from_this();
    kept->ReactToMechanicEvent(shared_from_this(), accessor, sequence);
  }
}

// Returns the identifier of the first causing element that has a MatchableTag, and an empty string
// if there is none. Later elements are not consulted, even if the first identifier is empty.
std::string HitEvent::GetRelevantMatchIdentifier() const {
  if (!HitByElements) return "";
  for (const CellElementPtr& element : *HitByElements) {
    if (const auto* matchable = element->GetTag<MatchableTag>()) return matchable->MatchIdentifier;
  }
  return "";
}

void HitEvent::SendHitEvents(EventCommunicator& comm, ::HitType type, const std::vector<::Cell*>& locations,
                             const std::shared_ptr<RuleObject>& hitBy,
                             std::shared_ptr<BoardEvent> originEvent, const std::string& parentId) {
  if (locations.empty()) logger.Error("The Location does not exist!");
  // Created before the loop so that all hits of this call refer to the same origin.
  if (!originEvent) originEvent = std::make_shared<BoardEvent>();
  auto hitByElements = std::make_shared<std::vector<CellElementPtr>>();
  // An element goes into the shared list, while another kind of cause goes into HitByOther, so a
  // hit never has its cause in both.
  const bool isHitByElement = As<CellElement>(hitBy.get()) != nullptr;
  if (isHitByElement) hitByElements->push_back(std::static_pointer_cast<CellElement>(hitBy));
  for (::Cell* location : locations) {
    // A null entry is logged and skipped without stopping the rest: three locations with one null
    // queue two hits.
    if (!location) {
      logger.Error("The Location does not exist!");
      continue;
    }
    auto hit = std::make_shared<HitEvent>(originEvent);
    hit->HitType = type;
    hit->CreationReferenceId = parentId;
    hit->Cell = location;
    hit->HitByElements = hitByElements;
    if (!isHitByElement) hit->HitByOther = hitBy;
    comm.AddEvent(std::move(hit));
  }
}

void HitEvent::SendThroughHitEvent(EventCommunicator& comm, ::Cell* location,
                                   const std::shared_ptr<RuleObject>& hitBy,
                                   std::shared_ptr<BoardEvent> originEvent, const std::string& parentId,
                                   int) {
  // A null location still forms a list with one entry, so it ends at the null check in
  // SendHitEvents and queues nothing.
  SendHitEvents(comm, ::HitType::Through, {location}, hitBy, std::move(originEvent), parentId);
}

void HitEvent::SendAdjacentHitEvent(EventCommunicator& comm, ::Cell* location,
                                    const std::shared_ptr<RuleObject>& hitBy,
                                    std::shared_ptr<BoardEvent> originEvent, const std::string& parentId,
                                    int) {
  SendHitEvents(comm, ::HitType::Adjacent, {location}, hitBy, std::move(originEvent), parentId);
}
