#pragma once

#include <array>
#include <cassert>
#include <memory>
#include <vector>

#include "level/engine/board/CellElement.h"

class CellProfile;

/// A cell of the board, with at most one element per layer. Owned by the layout. Plain pointers to a cell are
/// valid until it is removed or the board is rebuilt.
class Cell {
 public:
  /// Shared by all cells of a board.
  struct Layers : std::vector<std::shared_ptr<BoardLayer>> {
    /// Incremented when a cell starts or stops listening to board events.
    mutable int ListenerChanges = 0;
  };

  Cell(CellPosition position, std::shared_ptr<const Layers> layers);
  ~Cell();
  Cell(const Cell&) = delete;

  std::shared_ptr<Cell> Copy() const;
  CellPosition GetPosition() const { return _position; }
  void SetPosition(CellPosition position) { _position = position; }

  /// In slot order. A new element takes the slot that was freed last, or else a new slot at the end.
  std::vector<CellElement*> GetElements() const;
  /// Like GetElements, without creating a list. The callback must not change the cell.
  template <class Callback>
  void ForEachElement(Callback callback) const {
    for (const CellElementPtr& element : _slots) {
      if (element) callback(*element);
    }
  }
  /// Returns whether any element in this cell listens to board-wide events.
  bool ListensToBoardEvents() const { return _numberOfListeners > 0; }
  /// From bottom to top.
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
  /// Returns the first element of class T, in `GetElements` order.
  template <class T>
  T* GetElement() const {
    return static_cast<T*>(FindElement(T::ClassKind));
  }
  template <class T>
  CellElementPtr RemoveElement() {
    return RemoveElement(FindElement(T::ClassKind));
  }

  /// Ignores null. Throws if the layer is occupied.
  void AddElement(CellElementPtr element);
  /// Adds the element that owns the tag. Ignores null.
  void AddElementWithTag(const ElementTag* tag);
  /// Returns the removed element, which can be added elsewhere, or null if it isn't in this cell.
  CellElementPtr RemoveElement(CellElement* element);
  /// Returns the topmost element with an ability tag of class T, even if the tag is blocked.
  template <class T>
  CellElement* GetElementWithTag() const {
    return FindElementWithTag(T::ClassKind);
  }
  template <class T>
  T* GetElementTag() const {
    CellElement* element = GetElementWithTag<T>();
    return element ? element->template GetTag<T>() : nullptr;
  }
  /// Returns the element that owns the tag if it is in this cell, or else null.
  CellElement* GetElementWithTag(const ElementTag* tag) const;
  CellElementPtr RemoveElementWithTag(const ElementTag* tag) { return RemoveElement(GetElementWithTag(tag)); }
  template <class T>
  CellElementPtr RemoveElementWithTag() {
    return RemoveElement(GetElementWithTag<T>());
  }

  bool IsElementAllowedOnCell(const ICellRelationships& relations, const CellElement& candidate,
                              bool ignoreSameLayer) const;

  /// Returns a blocking tag of exactly the class `tag` that affects this layer, or null.
  ElementTag* GetBlockingTagOnLayer(const Kind& tag, const Kind& layer) const {
    // Fast path: few cells contain a blocking element.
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
  /// Returns the topmost tag of class T that isn't blocked.
  template <class T>
  T* GetActiveTag() const {
    return static_cast<T*>(FindActiveTag(T::ClassKind));
  }
  template <class T>
  bool HasActiveTag() const {
    return GetActiveTag<T>() != nullptr;
  }

  /// Must be called when the tags of an element in this cell change.
  void ForgetActiveTags() { _activeTags = {}; }

  std::shared_ptr<CellProfile> ExportProfile() const;
  void ImportProfile(const CellProfile& profile, IElementCreator& creator);

 private:
  CellElement* FindElement(const Kind& kind) const;
  CellElement* FindElementWithTag(const Kind& tag) const;
  /// Cached, because searches over the whole board call this for every cell.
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
  /// Index of the layer, or the number of layers if the cell doesn't have it.
  size_t FindOrder(const Kind& layer) const;
  size_t OrderOf(const Kind& layer) const;
  bool HasLayer(const BoardLayer* layer) const {
    return layer && static_cast<size_t>(layer->Order) < _layers->size() &&
           (*_layers)[static_cast<size_t>(layer->Order)].get() == layer;
  }

  CellPosition _position;
  std::shared_ptr<const Layers> _layers;
  /// Null where an element was removed. New elements reuse these slots.
  std::vector<CellElementPtr> _slots;
  std::vector<size_t> _freeSlots;
  struct Held {
    size_t Order;
    CellElement* Element;
  };
  /// The elements from bottom to top, except those on layers that the board doesn't have.
  std::vector<Held> _byLayer;
  int _numberOfListeners = 0;
  /// Cached result of a tag lookup; null results are cached, too. Cleared when the elements or their tags
  /// change.
  struct ActiveTag {
    const Kind* Class = nullptr;
    ElementTag* Tag = nullptr;
  };
  mutable std::array<ActiveTag, 4> _activeTags;
};
