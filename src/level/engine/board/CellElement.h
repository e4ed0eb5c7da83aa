#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "level/engine/board/BoardLayer.h"
#include "level/engine/board/CellElementExtension.h"
#include "level/engine/board/CellPosition.h"
#include "level/engine/board/ElementTag.h"
#include "level/engine/session/RuleObject.h"

class BoardEvent;
class Cell;
class CellElementProfile;
class ICellRelationships;
class LevelCommunicationAccessor;
class LevelSequence;

/// What lies on one layer of one cell: a piece, an obstacle, a generator, a marker. A kind of element is put
/// together in its `LoadAllData` from tags and extensions; every element on a board is a copy of the kind's
/// registered example.
///
/// Cells own the elements they hold. Lookups give plain pointers; who keeps an element across steps keeps
/// `shared_from_this()` (or `Share(tag)` for one of its tags).
class CellElement : public RuleObject, public std::enable_shared_from_this<CellElement> {
 public:
  KIND(CellElement, RuleObject)
  CellElement() = default;
  CellElement(const CellElement&) = delete;

  virtual std::shared_ptr<CellElement> Make() const = 0;
  /// Everything but the parent cell.
  virtual std::shared_ptr<CellElement> Copy() const;
  virtual void RebuildVariantIds();
  virtual std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const;
  virtual VariantMap ExportVariants() const;
  virtual std::vector<std::shared_ptr<CellElementExtensionProfile>> ExportExtensions() const;
  virtual std::shared_ptr<CellElementProfile> MakeProfile() const;
  virtual std::shared_ptr<CellElementProfile> ExportProfile() const;
  virtual std::vector<std::shared_ptr<CellElementExtensionProfile>> RequiredExtensionProfiles() const;
  virtual void ImportProfile(const CellElementProfile& profile, IElementCreator& creator);
  virtual void LoadVariants(const VariantMap& variants);
  /// Adds the kind's tags and extensions.
  virtual void LoadAllData() = 0;
  virtual void LoadConfig(const ElementConfiguration& config);
  virtual void Link();
  virtual void Unlink();
  virtual bool WillMoveToSameCellAsElements(const ICellRelationships& relations, const Cell& cell,
                                            const std::vector<CellElement*>& elements) const {
    return true;
  }
  virtual bool AllowsElementOnSameCell(const CellElement& element) const { return true; }
  /// Called when the board is filled; may answer another element that takes this one's place.
  virtual std::shared_ptr<CellElement> DoSpawn(BoardCommunicator& board);
  virtual void MoveToCell(Cell* newCell);
  virtual std::vector<CellElement*> GetContainedElements() const;
  virtual bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                                       LevelSequence* seq) {
    return false;
  }
  virtual void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                    LevelCommunicationAccessor& comm, LevelSequence* seq) {}

  void AppendId(std::string_view id) { ElementId.append("_").append(id); }
  template <class Layer>
  void SetLayer() {
    AllowedLayer = &Layer::ClassKind;
  }
  bool IsOnLayerKind(const Kind& layer) const { return AllowedLayer == &layer; }

  /// None when the tag may not stand on the element's layer.
  template <class T>
  T* AddAbilityTag() {
    auto tag = std::make_unique<T>();
    if (!tag->CanBeAddedToLayer(*AllowedLayer)) return nullptr;
    T* added = tag.get();
    Bind(std::move(tag), AbilityTags);
    return added;
  }
  template <class T>
  T* AddBlockingTag() {
    auto tag = std::make_unique<T>();
    T* added = tag.get();
    Bind(std::move(tag), BlockingTags);
    return added;
  }
  template <class T>
  T* AddExtension() {
    auto extension = std::make_unique<T>();
    T* added = extension.get();
    AddExtension(std::move(extension));
    return added;
  }
  /// The extension of exactly this class, or none.
  template <class T>
  T* GetExtension() const {
    return static_cast<T*>(FindExtension(T::ClassKind));
  }
  /// The first ability tag that is a T or derives from it, active or not.
  template <class T>
  T* GetTag() const {
    return static_cast<T*>(FindTag(T::ClassKind));
  }
  template <class T>
  bool HasTag() const {
    return GetTag<T>() != nullptr;
  }
  void ClearBlockingTags();
  /// To be called after a tag itself was changed while the element is on a board.
  void TagsChanged();
  void LoadTags();
  bool IsEqualivantElementVariant(const CellElement& other) const {
    return ElementId == other.ElementId && VariantIds == other.VariantIds;
  }

  int UniqueId = 0;
  /// Whether it may react to what is offered to the whole board. The plain pieces and generators, of which a
  /// board is full, only ever answer hits. Fixed from the start.
  bool HearsBoardEvents = true;
  /// The class of the layer that this element occupies.
  const Kind* AllowedLayer = &MainLayer::ClassKind;
  BoardLayer* ActiveLayerOnBoard = nullptr;
  BoardLayout* BoardLinker = nullptr;
  std::vector<std::unique_ptr<ElementTag>> AbilityTags;
  std::vector<std::unique_ptr<ElementTag>> BlockingTags;
  std::vector<std::unique_ptr<CellElementExtension>> Extensions;
  bool AreTagsLoaded = false;
  std::string ElementId = "element_cell";
  std::set<std::string> VariantIds;
  Cell* ParentCell = nullptr;
  std::optional<CellPosition> LastPosition;

 private:
  void Bind(std::unique_ptr<ElementTag> tag, std::vector<std::unique_ptr<ElementTag>>& list);
  void AddExtension(std::unique_ptr<CellElementExtension> extension);
  CellElementExtension* FindExtension(const Kind& kind) const;
  ElementTag* FindTag(const Kind& kind) const;
};

using CellElementPtr = std::shared_ptr<CellElement>;

/// A tag held together with the element that owns it.
template <class T>
std::shared_ptr<T> Share(T* tag) {
  return tag ? std::shared_ptr<T>(tag->Element->shared_from_this(), tag) : nullptr;
}

/// In the public part of a concrete element: its class and how to make a fresh one.
#define CELL_ELEMENT(Class, BaseClass)                 \
  KIND(Class, BaseClass)                               \
  std::shared_ptr<CellElement> Make() const override { \
    return std::make_shared<Class>();                  \
  }
