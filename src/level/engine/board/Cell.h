#pragma once

#include <array>
#include <cassert>
#include <memory>
#include <vector>

#include "level/engine/board/CellElement.h"

class CellProfile;

/// One cell of the board, with at most one element on each layer. Owned by the layout until the board is
/// built anew; the rules pass cells as plain pointers.
class Cell {
 public:
  /// What all cells of a board share.
  struct Layers : std::vector<std::shared_ptr<BoardLayer>> {
    /// Counts how often a cell has begun or ceased to hear board events.
    mutable int ListenerChanges = 0;
  };

  Cell(CellPosition position, std::shared_ptr<const Layers> layers);
  ~Cell();
  Cell(const Cell&) = delete;

  std::shared_ptr<Cell> Copy() const;
  CellPosition GetPosition() const { return _position; }
  void SetPosition(CellPosition position) { _position = position; }

  /// In the order of insertion; an element added after a removal takes the place that was freed last.
  std::vector<CellElement*> GetElements() const;
  /// The same without a list, for a callback that leaves the cell as it is.
  template <class Callback>
  void ForEachElement(Callback callback) const {
    for (const CellElementPtr& element : _slots) {
      if (element) callback(*element);
    }
  }
  /// Some element here may react to what is offered to the whole board.
  bool HearsBoardEvents() const { return _numberOfListeners > 0; }
  /// Bottom layer first.
  std::vector<CellElement*> GetElementsOrderByLayers() const;
  CellElement* GetElementOnLayer(const Kind& layer) const {
    for (const CellElementPtr& element : _slots) {
      if (element && element->IsOnLayerKind(layer)) return element.get();
    }
    return nullptr;
  }
  template <class Layer>
  CellElement* GetElementOnLayer() const {
    return GetElementOnLayer(Layer::ClassKind);
  }
  template <class Layer>
  bool HasElementOnLayer() const {
    return GetElementOnLayer(Layer::ClassKind) != nullptr;
  }
  /// The first element, in `GetElements` order, that is a T.
  template <class T>
  T* GetElement() const {
    return static_cast<T*>(FindElement(T::ClassKind));
  }
  template <class T>
  CellElementPtr RemoveElement() {
    return RemoveElement(FindElement(T::ClassKind));
  }

  /// Ignores none; an occupied layer is an error.
  void AddElement(CellElementPtr element);
  /// Adds the element that carries the tag; ignores none.
  void AddElementWithTag(const ElementTag* tag);
  /// Answers the removed element, so that it can be put elsewhere; none when it isn't in this cell.
  CellElementPtr RemoveElement(CellElement* element);
  /// The element that carries such a tag, from the top layer down, active or not.
  template <class T>
  CellElement* GetElementWithTag() const {
    return FindElementWithTag(T::ClassKind);
  }
  template <class T>
  T* GetElementTag() const {
    CellElement* element = GetElementWithTag<T>();
    return element ? element->template GetTag<T>() : nullptr;
  }
  /// The element of this cell that carries this very tag.
  CellElement* GetElementWithTag(const ElementTag* tag) const;
  CellElementPtr RemoveElementWithTag(const ElementTag* tag) { return RemoveElement(GetElementWithTag(tag)); }
  template <class T>
  CellElementPtr RemoveElementWithTag() {
    return RemoveElement(GetElementWithTag<T>());
  }

  bool IsElementAllowedOnCell(const ICellRelationships& relations, const CellElement& candidate,
                              bool ignoreSameLayer) const;

  /// The tag of exactly this class that takes the ability away on that layer, or none.
  ElementTag* GetBlockingTagOnLayer(const Kind& tag, const Kind& layer) const {
    // Hardly any cell holds something that blocks: no need to find the layer.
    for (const Held& held : _byLayer) {
      if (!held.Element->BlockingTags.empty()) return FindBlockingTag(tag, OrderOf(layer));
    }
    return nullptr;
  }
  template <class T>
  bool IsBlockingTagOnLayer(const Kind& layer) const {
    return GetBlockingTagOnLayer(T::ClassKind, layer) != nullptr;
  }
  template <class T>
  bool IsBlockingTagForElement(const CellElement& element) const {
    return IsBlockingTagOnLayer<T>(*element.AllowedLayer);
  }
  std::vector<ElementTag*> GetActiveTagsOnElement(const CellElement* element) const;
  /// From the top layer down, the first tag that is a T and that nothing blocks.
  template <class T>
  T* GetActiveTag() const {
    return static_cast<T*>(FindActiveTag(T::ClassKind));
  }
  template <class T>
  bool HasActiveTag() const {
    return GetActiveTag<T>() != nullptr;
  }

  /// To be called when the tags of an element in this cell are no longer the same.
  void ForgetActiveTags() { _activeTags = {}; }

  std::shared_ptr<CellProfile> ExportProfile() const;
  void ImportProfile(const CellProfile& profile, IElementCreator& creator);

 private:
  CellElement* FindElement(const Kind& kind) const;
  CellElement* FindElementWithTag(const Kind& tag) const;
  /// The rules hardly ask a cell for anything else, and each search asks all cells again.
  ElementTag* FindActiveTag(const Kind& tag) const {
    for (const ActiveTag& known : _activeTags) {
      if (known.Class != &tag) continue;
      assert(known.Tag == LookForActiveTag(tag));
      return known.Tag;
    }
    return RememberActiveTag(tag);
  }
  ElementTag* LookForActiveTag(const Kind& tag) const;
  ElementTag* RememberActiveTag(const Kind& tag) const;
  ElementTag* FindBlockingTag(const Kind& tag, size_t order) const;
  /// The index of the layer, or the number of layers when the cell has no such layer.
  size_t FindOrder(const Kind& layer) const;
  size_t OrderOf(const Kind& layer) const;
  bool HasLayer(const BoardLayer* layer) const {
    return layer && static_cast<size_t>(layer->Order) < _layers->size() &&
           (*_layers)[static_cast<size_t>(layer->Order)].get() == layer;
  }

  CellPosition _position;
  std::shared_ptr<const Layers> _layers;
  /// Slots in the order of insertion; an empty one waits for the next element.
  std::vector<CellElementPtr> _slots;
  std::vector<size_t> _freeSlots;
  struct Held {
    size_t Order;
    CellElement* Element;
  };
  /// The same elements by the order of their layers, bottom first. One on a layer that the cell lacks isn't
  /// here.
  std::vector<Held> _byLayer;
  int _numberOfListeners = 0;
  /// Answers to earlier questions for tags, none included. Whoever changes the elements forgets them.
  struct ActiveTag {
    const Kind* Class = nullptr;
    ElementTag* Tag = nullptr;
  };
  mutable std::array<ActiveTag, 4> _activeTags;
};
