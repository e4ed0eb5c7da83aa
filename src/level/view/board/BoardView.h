#pragma once

#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/view/board/CellElementView.h"
#include "level/view/board/ElementAnimatorViewExtension.h"
#include "level/view/board/IBoardViewAccessor.h"
#include "level/view/playback/ModuleView.h"

class BoardFactory;
class EngineObjectPool;

/// Base of the extensions of a board view.
class BoardViewExtension : public ModuleViewExtension {
 public:
  BoardLayout* EmptyGridLayout() const { return Accessor ? Accessor->GetEmptyLayout() : nullptr; }
  /// Called once, after the board view has its factory and its empty layout.
  virtual void Initialize() {}

  /// Set before `AddedToModule`.
  IBoardViewAccessor* Accessor = nullptr;
};

/// Shows the session's board: positions the cells and shows the elements in pooled views. The game's subclass
/// registers the package handlers.
class BoardView : public ModuleView, public IBoardViewAccessor, public ICanvasUser {
 public:
  BoardView();
  ~BoardView() override;
  void Describe(Fields& fields) override;

  virtual int EngineObjectPoolStartMultiplier() const { return 2; }
  virtual void Initialize(std::shared_ptr<BoardFactory> factory, Point size);
  void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>&) override {}
  void AddExtension(std::shared_ptr<ModuleViewExtension> extension) override;
  using ModuleView::AddExtension;
  void Clean() override;
  void DoAwakeSetup() override;

  virtual void MarkElementAsShouldIgnoreCreationInTheFuture(int id);
  virtual bool ShouldIgnoreElementThatWasAlreadyMarkedForDeletion(int id) const;
  virtual void CreateBoard(const BoardCreationUpdatePackage& package);
  virtual void PopulateCellViewBackground(const BoardCreationUpdatePackage& package) {}
  /// World units per layout unit.
  virtual float GetCellSizeMultiplier() const = 0;
  virtual void PopulateCellView(const CellContainerPtr& container, const CellProfile& cell) {}
  virtual void MakeElements(const CellProfile& cell, const CellContainerPtr& container);
  virtual CellElementView* MakeBasicElementView(bool shouldStartActive);
  /// Returns the removed view, or null if there was none.
  virtual CellElementView* DestroyItem(const ElementContainerPtr& container, bool silently);
  /// If isSameItem is set, the existing view is kept and refreshed.
  virtual void TransformAttributes(int orgId, bool isSameItem, const CellElementProfile& nextProfile,
                                   std::optional<CellPosition> location);
  virtual void FormElement(const CellElementProfile* profile, std::optional<CellPosition> position);
  void SwitchElementTo(const ElementContainerPtr& container, CellElementPtr element);
  void DestroyItemImmediate(CellElementView& view) { view.Destroy(); }

  // IBoardViewAccessor
  std::vector<CellContainerPtr> GetAllCellViews() const override { return CellViews.Values(); }
  CellContainerPtr GetCellView(std::optional<CellPosition> position) const override;
  ElementContainerPtr GetElementView(int uniqueId) const override { return ElementViews.Get(uniqueId); }
  ElementContainerPtr GetElementView(const CellElement* element) const override;
  float GetLengthOfCell() const override;
  ElementAnimatorViewExtension* GetAnimator() const override { return Animator; }
  BoardLayout* GetEmptyLayout() const override { return EmptyGridLayout.get(); }
  void AddElementToCell(const ElementContainerPtr& element, const CellContainerPtr& cell,
                        bool silently) override;
  void RemoveElement(const ElementContainerPtr& element) override;
  ElementContainerPtr CreateElementContainer(const CellElementProfile& profile,
                                             const CellContainerPtr& parent) override;
  void MoveAndDestroyItem(Transform& item, Vec3 toPosition, float duration,
                          float delayBeforeCompletion) override;
  void MoveItem(Transform& item, Vec3 toPosition, float duration, IBoardViewAccessor::Action onCompletion,
                float delayBeforeCompletion) override;
  void DeleteItem(int elementId, bool silently) override;
  void Delay(IBoardViewAccessor::Action action, float time) override {
    ModuleView::Delay(std::move(action), time);
  }
  RunningRoutine DoCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
  CellPosition ProfileToCellPosition(PositionProfile position) const override;
  bool AreTheyNeighbors(const CellContainerPtr& one, const CellContainerPtr& two) const override;
  CellContainerPtr GetCellContainerAtLocation(std::optional<CellPosition> location) const override {
    return GetCellView(location);
  }
  void AddAnimations(const AnimationGroups& groups, const ElementContainerPtr& container) override;
  CellElementView* CreateElementViewInContainer(const ElementContainerPtr& container) override;
  CellElementView* MakeElementView(const CellElement& element, bool shouldStartActive) override;
  Vec2 ConvertImaginaryCellPositionToWorldPosition(CellPosition position) const override;
  Vec2 ConvertLayoutPositionToWorldPosition(Point point) const override;
  Point ConvertWorldPositionToLayoutPosition(Vec2 world) const override;
  const ElementViewMap& GetElementViewAssociativity() const override { return ElementViews; }
  ElementContainerPtr FindElementOnCellOnLayer(const CellContainerPtr& cell,
                                               const Kind& layer) const override;
  CellElementPtr MakeElement(const CellElementProfile& profile) override;
  float ActiveSpeedMultiplier() const override { return SpeedMultiplier(); }

  /// Positions of the elements that match any of the sets. An element that matches several sets is listed
  /// several times.
  std::vector<CellPosition> GetPositionsForElementSets(const std::vector<ElementSet>& sets) const;
  std::vector<CellPosition> GetValidPositions() const { return _positionMap.Keys(); }
  bool DoesPositionMapContainPosition(CellPosition position) const { return _positionMap.Contains(position); }
  ICellRelationships* GetGrid() const { return EmptyGridLayout.get(); }
  IControllerAccessor* GetController() const { return Accessor; }
  float GetDistanceBetweenCells(CellPosition first, CellPosition second) const;
  static Vec3 GetDirectionalFromPtToPt(Vec3 from, Vec3 to);
  /// Returns the point `distance` cells away from `from`, towards `to` or, if inverted, in the opposite
  /// direction.
  Vec3 GetMovementToCell(const CellContainer& from, const CellContainer& to, float distance,
                         bool shouldInverse) const;

  /// Adds an extension of this class to the view of every element that it supports.
  template <class T>
  void AddElementExtension() {
    AvailableElementExtensions.push_back(std::make_unique<T>());
  }
  /// Elements of this class aren't shown.
  template <class T>
  void AddIgnoreDisplayedElement() {
    IgnoreElementsForDisplay.push_back(&T::ClassKind);
  }

  // Set by the template.
  Handle<Transform> BoardContainer;
  std::shared_ptr<ObjectTemplate> PrefabElementView;
  /// Parent of the pooled element views.
  Handle<EngineObject> ElementContainer;
  /// Vertical offset of all cells, in world units.
  float BoardOffsetY = 0;
  /// If set, elements whose deletion arrived before their creation are shown, too.
  bool DebugDisableOrderBugSolution = false;

  OrderedMap<const Kind*, BoardLayer*> Layers;
  std::shared_ptr<BoardFactory> Factory;
  std::vector<std::unique_ptr<CellElementViewExtension>> AvailableElementExtensions;
  std::vector<const Kind*> IgnoreElementsForDisplay;
  OrderedMap<CellPosition, CellContainerPtr> CellViews;
  ElementViewMap ElementViews;
  std::shared_ptr<BoardLayout> EmptyGridLayout;
  ElementAnimatorViewExtension* Animator = nullptr;
  std::shared_ptr<EngineObjectPool> ElementViewPool;
  /// Elements that were deleted or replaced before they were created. Their late creation is ignored.
  std::unordered_set<int> LateDeleteUniqueIds;

 private:
  using CellProfiles = std::vector<std::pair<std::shared_ptr<CellProfile>, CellContainerPtr>>;
  CellProfiles BuildCells(const BoardCreationUpdatePackage& package);
  void PositionAllCells();
  void KeepForCreation(CellElementPtr element);
  /// Returns the version that has arrived before the element's creation, if it is newer.
  CellElementPtr FindLatestVersion(CellElementPtr element) const;
  void CleanPooledView(EngineObject& object);

  /// Position of each cell relative to BoardContainer, without BoardOffsetY.
  OrderedMap<CellPosition, Vec2> _positionMap;
  /// Latest versions of changed elements that weren't on the board, by unique id.
  std::unordered_map<int, CellElementPtr> _changedBeforeCreation;
  Vec2 _gridSize;
  float _multiplier = 1;
  double _centerOffsetX = 0, _centerOffsetY = 0;
};
