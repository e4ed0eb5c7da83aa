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

/// An element on a layer of a cell: a piece, an obstacle, a generator, a marker. Each kind adds its tags and
/// extensions in `LoadAllData`; all elements on a board are copies of the registered prototypes.
///
/// Cells own their elements. Lookups return plain pointers. To keep an element that may leave its cell, store
/// `shared_from_this()` (or `Share(tag)` for one of its tags).
class CellElement : public RuleObject, public std::enable_shared_from_this<CellElement> {
 public:
  KIND(CellElement, RuleObject)
  CellElement() = default;
  CellElement(const CellElement&) = delete;

  virtual std::shared_ptr<CellElement> Make() const = 0;
  /// Copies everything except the parent cell. Copies stay linked to the original's board.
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
  /// Called when the board is built or a generator creates the element. Returns this element or its
  /// replacement.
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

  /// Returns null if the tag isn't allowed on the element's layer.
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
  /// Returns the extension of exactly this class, or null.
  template <class T>
  T* GetExtension() const {
    return static_cast<T*>(FindExtension(T::ClassKind));
  }
  /// Returns the first ability tag of class T or a subclass, active or not.
  template <class T>
  T* GetTag() const {
    return static_cast<T*>(FindTag(T::ClassKind));
  }
  template <class T>
  bool HasTag() const {
    return GetTag<T>() != nullptr;
  }
  void ClearBlockingTags();
  /// Clears the cell's cached tag lookups. Call it after changing `AbilityTags` or `BlockingTags` directly.
  void TagsChanged();
  void LoadTags();
  bool IsEqualivantElementVariant(const CellElement& other) const {
    return ElementId == other.ElementId && VariantIds == other.VariantIds;
  }

  int UniqueId = 0;
  /// Increases whenever the variants change. Allows views to ignore outdated updates.
  int Revision = 0;
  /// If false, the element is never offered board-wide events. Constant after construction.
  bool ListensToBoardEvents = true;
  /// Class of the layer that this element occupies.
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

/// Returns a shared pointer to the tag. The pointer keeps the tag's element alive.
template <class T>
std::shared_ptr<T> Share(T* tag) {
  return tag ? std::shared_ptr<T>(tag->Element->shared_from_this(), tag) : nullptr;
}

/// Put this into the public part of a concrete element.
#define CELL_ELEMENT(Class, BaseClass)                 \
  KIND(Class, BaseClass)                               \
  std::shared_ptr<CellElement> Make() const override { \
    return std::make_shared<Class>();                  \
  }
