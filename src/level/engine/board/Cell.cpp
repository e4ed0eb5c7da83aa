/*
 * Keeps the elements of one board cell and answers which of them may share it and which of their
 * tags are in effect. Ownership lies in `_slots`, while `_byLayer` holds plain pointers to the
 * same elements sorted by layer, for the tag and layer rules. `AddElement` and `RemoveElement`
 * update both lists, the listener count and the tag cache together. Tag lookups go from the top
 * layer down and compare each tag with the blocking tags in the cell.
 */
#include "level/engine/board/Cell.h"

#include "framework/core/Log.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/IElementCreator.h"

namespace {
const Logger logger("Cell");
}

Cell::Cell(CellPosition position, std::shared_ptr<const Layers> layers)
    : _position(position), _layers(std::move(layers)) {
  // Keeps `_layers` non-null, so the other methods use it unchecked. With this empty list no
  // element enters `_byLayer`.
  if (!_layers) _layers = std::make_shared<const Layers>();
}

Cell::~Cell() {
  // Elements may outlive their cell, because events share their ownership.
  for (const CellElementPtr& element : _slots) {
    // `MoveToCell` reads the position of the parent cell, so a surviving element must not keep a
    // pointer to this one.
    if (element && element->ParentCell == this) element->ParentCell = nullptr;
  }
}

// The copied elements fill the slots without gaps but in the same order. The layer list is shared,
// so adding a listening element to the copy also raises the board's `ListenerChanges`.
std::shared_ptr<Cell> Cell::Copy() const {
  auto copy = std::make_shared<Cell>(_position, _layers);
  for (const CellElementPtr& element : _slots) {
    if (element) copy->AddElement(element->Copy());
  }
  return copy;
}

std::vector<CellElement*> Cell::GetElements() const {
  std::vector<CellElement*> elements;
  elements.reserve(_slots.size());
  for (const CellElementPtr& element : _slots) {
    if (element) elements.push_back(element.get());
  }
  return elements;
}

std::vector<CellElement*> Cell::GetElementsOrderByLayers() const {
  std::vector<CellElement*> elements;
  elements.reserve(_byLayer.size());
  for (const Held& held : _byLayer) elements.push_back(held.Element);
  return elements;
}

void Cell::AddElement(CellElementPtr element) {
  if (!element) return;
  // Checked before anything is changed, so the cell is untouched if this throws.
  if (GetElementOnLayer(*element->AllowedLayer)) {
    throw std::invalid_argument("the layer of the cell is occupied: " +
                                std::string(element->AllowedLayer->Name()));
  }
  element->MoveToCell(this);
  ForgetActiveTags();
  // Only the step from zero to one listener counts as a change. A second listening element raises
  // `_numberOfListeners` to 2 and leaves `ListenerChanges` alone.
  if (element->ListensToBoardEvents && _numberOfListeners++ == 0) ++_layers->ListenerChanges;
  // Elements that come from another cell of the board already know their layer.
  const BoardLayer* known = element->ActiveLayerOnBoard;
  // `HasLayer` compares the layer object itself, so a layer remembered from another board isn't
  // trusted and is searched for by class instead.
  const size_t order =
      HasLayer(known) ? static_cast<size_t>(known->Order) : FindOrder(*element->AllowedLayer);
  // If the order equals the number of layers, the board lacks this layer. The element still gets a
  // slot, but tag lookups and layer rules don't see it.
  if (order < _layers->size()) {
    element->ActiveLayerOnBoard = (*_layers)[order].get();
    auto above = _byLayer.begin();
    while (above != _byLayer.end() && above->Order < order) ++above;
    // Keeps `_byLayer` ascending. With orders 0 and 2 present, an element of order 1 goes in front
    // of the 2.
    _byLayer.insert(above, {order, element.get()});
  }
  if (_freeSlots.empty()) {
    _slots.push_back(std::move(element));
  } else {
    _slots[_freeSlots.back()] = std::move(element);
    _freeSlots.pop_back();
  }
}

void Cell::AddElementWithTag(const ElementTag* tag) {
  if (tag && tag->Element) AddElement(tag->Element->shared_from_this());
}

// Slots are never erased, only emptied, so the indexes in `_freeSlots` stay valid and the other
// elements keep their place in `GetElements`.
CellElementPtr Cell::RemoveElement(CellElement* element) {
  if (!element) return nullptr;
  for (size_t slot = 0; slot < _slots.size(); ++slot) {
    if (_slots[slot].get() != element) continue;
    element->MoveToCell(nullptr);
    ForgetActiveTags();
    if (element->ListensToBoardEvents && --_numberOfListeners == 0) ++_layers->ListenerChanges;
    std::erase_if(_byLayer, [&](const Held& held) { return held.Element == element; });
    _freeSlots.push_back(slot);
    // Moving the pointer out hands the ownership to the caller and leaves null in the slot, which
    // marks it as free.
    return std::move(_slots[slot]);
  }
  return nullptr;
}

CellElement* Cell::GetElementWithTag(const ElementTag* tag) const {
  // Relies on the owner's `ParentCell` instead of searching the slots.
  if (!tag || !tag->Element || tag->Element->ParentCell != this) return nullptr;
  return tag->Element;
}

// Only elements on lower layers can refuse the candidate. For a candidate of order 2 above
// elements of order 0, 1 and 3, the 3 is skipped, then 1 and 0 are asked, and `below` reaches the
// candidate in that order, topmost first.
bool Cell::IsElementAllowedOnCell(const ICellRelationships& relations, const CellElement& candidate,
                                  bool ignoreSameLayer) const {
  if (!ignoreSameLayer && GetElementOnLayer(*candidate.AllowedLayer)) return false;
  const BoardLayer* known = candidate.ActiveLayerOnBoard;
  // Unlike `AddElement`, this throws if the board doesn't have the candidate's layer.
  const size_t order = HasLayer(known) ? static_cast<size_t>(known->Order) : OrderOf(*candidate.AllowedLayer);
  std::vector<CellElement*> below;
  for (auto held = _byLayer.rbegin(); held != _byLayer.rend(); ++held) {
    if (held->Order >= order) continue;
    if (!held->Element->AllowsElementOnSameCell(candidate)) return false;
    below.push_back(held->Element);
  }
  return candidate.WillMoveToSameCellAsElements(relations, *this, below);
}

std::vector<ElementTag*> Cell::GetActiveTagsOnElement(const CellElement* element) const {
  std::vector<ElementTag*> active;
  for (const Held& held : _byLayer) {
    // An element that isn't in `_byLayer` is never matched, so the result is empty for it, as it
    // is for null.
    if (held.Element != element) continue;
    for (const auto& tag : element->AbilityTags) {
      if (!FindBlockingTag(tag->GetKind(), held.Order)) active.push_back(tag.get());
    }
  }
  return active;
}

std::shared_ptr<CellProfile> Cell::ExportProfile() const {
  auto profile = std::make_shared<CellProfile>();
  profile->Position = _position;
  // Written in slot order without the gaps, so an import into an empty cell restores the order of
  // `GetElements`.
  for (const CellElementPtr& element : _slots) {
    if (element) profile->ElementExports.push_back(element->ExportProfile());
  }
  return profile;
}

// Adds to what the cell already holds and doesn't apply the stored position. An unknown class id
// is logged and skipped, so the remaining elements still load, but two stored elements on one
// layer make `AddElement` throw.
void Cell::ImportProfile(const CellProfile& profile, IElementCreator& creator) {
  for (const auto& stored : profile.ElementExports) {
    if (!stored) continue;
    CellElementPtr element = creator.Make(stored->ClassId);
    if (!element) {
      logger.Error("There is no {0} in a level of this kind", stored->ClassId);
      continue;
    }
    element->ImportProfile(*stored, creator);
    AddElement(std::move(element));
  }
}

CellElement* Cell::FindElement(const Kind& kind) const {
  for (const CellElementPtr& element : _slots) {
    if (element && element->GetKind().Is(kind)) return element.get();
  }
  return nullptr;
}

CellElement* Cell::FindElementWithTag(const Kind& tag) const {
  for (auto held = _byLayer.rbegin(); held != _byLayer.rend(); ++held) {
    for (const auto& carried : held->Element->AbilityTags) {
      if (carried->GetKind().Is(tag)) return held->Element;
    }
  }
  return nullptr;
}

ElementTag* Cell::LookForActiveTag(const Kind& tag) const {
  for (auto held = _byLayer.rbegin(); held != _byLayer.rend(); ++held) {
    for (const auto& carried : held->Element->AbilityTags) {
      // Uses the tag's own class, because a blocking tag blocks only exactly that class, not its subclasses.
      const Kind& kind = carried->GetKind();
      // A blocked tag doesn't end the search: the next tag of the element is tried, then the
      // elements below.
      if (kind.Is(tag) && !FindBlockingTag(kind, held->Order)) return carried.get();
    }
  }
  return nullptr;
}

// Fills the first empty entry of the cache. Once all four are in use, each further class
// overwrites the last one, so the first three stay until `ForgetActiveTags`. An entry is empty if
// its `Class` is null, as a null `Tag` is a valid result. The address of `tag` is the key, so the
// object must outlive the entry.
ElementTag* Cell::RememberActiveTag(const Kind& tag) const {
  ActiveTag* free = &_activeTags.back();
  for (ActiveTag& known : _activeTags) {
    if (!known.Class) {
      free = &known;
      break;
    }
  }
  *free = {&tag, LookForActiveTag(tag)};
  return free->Tag;
}

ElementTag* Cell::FindBlockingTag(const Kind& tag, size_t order) const {
  for (auto held = _byLayer.rbegin(); held != _byLayer.rend(); ++held) {
    for (const auto& blocking : held->Element->BlockingTags) {
      // A blocking tag normally affects only the layers below its element. On order 2 it blocks
      // the orders 0 and 1, but blocks 2 and higher only if `DoesBlockAllLayers` is set.
      if (blocking->GetKind() == tag && (order < held->Order || blocking->DoesBlockAllLayers))
        return blocking.get();
    }
  }
  return nullptr;
}

size_t Cell::FindOrder(const Kind& layer) const {
  size_t order = 0;
  while (order < _layers->size() && !((*_layers)[order]->GetKind() == layer)) ++order;
  return order;
}

// For callers that need an existing layer; turns the "not found" result of `FindOrder` into an
// exception.
size_t Cell::OrderOf(const Kind& layer) const {
  const size_t order = FindOrder(layer);
  if (order == _layers->size())
    throw std::invalid_argument("the cell has no such layer: " + std::string(layer.Name()));
  return order;
}
