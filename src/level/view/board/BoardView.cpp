/*
 * Keeps the visible board in step with the engine's board: it lays the cells out in world space,
 * holds the elements' containers in ElementViews by unique id, and gives them views from a pool.
 * DoAwakeSetup makes the pool, Initialize builds the empty layout that element creation and the
 * position conversions depend on, and CreateBoard then sets the offsets, the cells and the first
 * elements. Later changes go through FormElement, TransformAttributes and DeleteItem, and may
 * arrive out of order. LateDeleteUniqueIds and _changedBeforeCreation remember what came before an
 * element's creation, and CreateElementContainer consults both.
 */
#include "level/view/board/BoardView.h"

#include <algorithm>
#include <limits>

#include "engine/utilities/EngineObjectPool.h"
#include "framework/core/Log.h"
#include "level/engine/board/BoardFactory.h"

namespace {

const Logger logger("BoardView");

}  // namespace

BoardView::BoardView() = default;
BoardView::~BoardView() = default;

void BoardView::Describe(Fields& fields) {
  ModuleView::Describe(fields);
  fields("BoardContainer", BoardContainer, FieldRule::Required);
  fields("PrefabElementView", PrefabElementView, FieldRule::Required);
  fields("ElementContainer", ElementContainer, FieldRule::Required);
  fields("BoardOffsetY", BoardOffsetY);
  fields("DebugDisableOrderBugSolution", DebugDisableOrderBugSolution);
}

void BoardView::DoAwakeSetup() {
  Animator = AddExtension<ElementAnimatorViewExtension>();
  // Without a prefab there is no pool. MakeBasicElementView then returns null, so elements still
  // get containers but no views.
  if (!PrefabElementView) return;
  ElementViewPool = std::make_shared<EngineObjectPool>(PrefabElementView, 0, ElementContainer.Get());
  ElementViewPool->OptionalClean = [this](EngineObject& object) { CleanPooledView(object); };
}

// Runs as the pool's cleaning step. The animator lets go of the view before it is cleaned, and a
// view that was moved under another parent goes back under ElementContainer.
void BoardView::CleanPooledView(EngineObject& object) {
  if (auto* view = object.GetComponent<CellElementView>()) {
    Animator->Detach(*view);
    view->Clean();
  }
  if (object.Parent() != ElementContainer.Get()) object.SetParent(ElementContainer.Get());
}

void BoardView::Initialize(std::shared_ptr<BoardFactory> factory, Point size) {
  Factory = std::move(factory);
  EmptyGridLayout = Factory->MakeBaseBoardLayout(size);
  EmptyGridLayout->AddFactories(*Factory);
  EmptyGridLayout->BuildBoard(*Factory->MakeDefaultBoardProfile(size, BoardFactory::DefaultType::Grid));
  // Extensions come last because they may use the factory and the empty layout. Those that aren't
  // made for boards have no such step and are skipped.
  for (ModuleViewExtension* extension : GetExtensions()) {
    if (auto* ofBoard = dynamic_cast<BoardViewExtension*>(extension)) ofBoard->Initialize();
  }
}

void BoardView::AddExtension(std::shared_ptr<ModuleViewExtension> extension) {
  // The accessor has to be in place before the base class takes the extension, and the pointer is
  // read here because the next call moves it away.
  if (auto* ofBoard = dynamic_cast<BoardViewExtension*>(extension.get())) ofBoard->Accessor = this;
  ModuleView::AddExtension(std::move(extension));
}

void BoardView::Clean() {
  if (BoardContainer) BoardContainer->SetLocalPosition({});
  for (const ElementContainerPtr& container : ElementViews.Values()) {
    // The container gives up its view first, so it isn't left pointing to a destroyed object.
    if (CellElementView* view = container->RemoveView()) view->Object().Destroy();
  }
  CellViews.Clear();
  ElementViews.Clear();
  _positionMap.Clear();
}

// The board

void BoardView::CreateBoard(const BoardCreationUpdatePackage& package) {
  constexpr double most = std::numeric_limits<double>::max();
  // The bounds start reversed so that the first point replaces all four. With no points, each pair
  // adds up to 0 and the offsets are simply the size.
  double minX = most, maxX = -most, minY = most, maxY = -most;
  for (const auto& [key, point] : package.PositionMap) {
    minX = std::min(minX, point.X);
    maxX = std::max(maxX, point.X);
    minY = std::min(minY, point.Y);
    maxY = std::max(maxY, point.Y);
  }
  // Shifts the points so that the middle of their bounds lands on Size. With X from 0 to 4 and a
  // width of 5, the offset is 5 - 2 = 3, and the middle point 2 becomes 5. PositionAllCells relies
  // on this to centre the board.
  _centerOffsetX = package.Size.X - (maxX + minX) * 0.5;
  _centerOffsetY = package.Size.Y - (maxY + minY) * 0.5;
  _multiplier = GetCellSizeMultiplier();
  _positionMap.Clear();
  for (const auto& [key, point] : package.PositionMap) {
    const auto position = CellPosition::FromString(key);
    // A key that can't be read as a position is left out of the map, so
    // DoesPositionMapContainPosition is false for it.
    if (!position) continue;
    _positionMap.Set(*position, {static_cast<float>((point.X + _centerOffsetX) * _multiplier),
                                 static_cast<float>((point.Y + _centerOffsetY) * _multiplier)});
  }
  _gridSize = {static_cast<float>(package.Size.X * _multiplier),
               static_cast<float>(package.Size.Y * _multiplier)};

  // The order matters: the cells must exist before they are positioned, and have their CellOffset
  // before elements are put on them.
  const CellProfiles cells = BuildCells(package);
  PositionAllCells();
  for (const auto& [cell, container] : cells) MakeElements(*cell, container);
  PopulateCellViewBackground(package);
  // The pool starts with 0 views, so it is enlarged only now, by an amount based on its count
  // after the first elements were made. With the default multiplier, a count of 30 asks for 60.
  if (ElementViewPool)
    ElementViewPool->ExpandPool(ElementViewPool->Count() * EngineObjectPoolStartMultiplier());
  IsReadyForStart = true;
}

BoardView::CellProfiles BoardView::BuildCells(const BoardCreationUpdatePackage& package) {
  CellProfiles cells;
  for (const auto& cell : package.Cells) {
    // A cell without a position can't be a key in CellViews, so neither it nor its elements are
    // shown.
    if (!cell->Position) continue;
    auto container = std::make_shared<CellContainer>(*cell->Position);
    PopulateCellView(container, *cell);
    CellViews.Set(*cell->Position, container);
    cells.emplace_back(cell, std::move(container));
  }
  return cells;
}

void BoardView::PositionAllCells() {
  // Moving the container left by the scaled width puts the middle of the board at world X 0. With
  // a width of 5 and a multiplier of 0.5, the middle lies 2.5 from the container, which is placed
  // at -2.5. The height set in the scene is kept.
  BoardContainer->SetPosition({-_gridSize.X, BoardContainer->Position().Y, 0});
  const Vec3 origin = BoardContainer->Position();
  for (const auto& [position, cell] : CellViews) {
    const Vec2 place = _positionMap.Get(position);
    cell->CellOffset = origin + Vec3{place.X, place.Y + BoardOffsetY, 1};
  }
}

void BoardView::MakeElements(const CellProfile& cell, const CellContainerPtr& container) {
  for (const auto& element : cell.ElementExports) {
    CreateElementViewInContainer(CreateElementContainer(*element, container));
  }
}

// Places

CellContainerPtr BoardView::GetCellView(std::optional<CellPosition> position) const {
  return position ? CellViews.Get(*position) : nullptr;
}

CellPosition BoardView::ProfileToCellPosition(PositionProfile position) const {
  return EmptyGridLayout->MakePosition(position.A, position.B);
}

// Asks the layout for the neighbours of the first cell in all directions, and looks for the second
// cell's position among them. Null cells have no neighbours.
bool BoardView::AreTheyNeighbors(const CellContainerPtr& one, const CellContainerPtr& two) const {
  if (!one || !two) return false;
  const auto neighbors = EmptyGridLayout->GetAllNeighboringPositionsFromDirectionSet(
      one->GetBoardPosition(), EmptyGridLayout->GetAllDirections());
  return std::ranges::find(neighbors, two->GetBoardPosition()) != neighbors.end();
}

// Measures the step between two adjacent profile positions instead of storing a size, so the
// result follows the layout and the current multiplier.
float BoardView::GetLengthOfCell() const {
  return GetDistanceBetweenCells({0, 0}, {0, 1});
}

float BoardView::GetDistanceBetweenCells(CellPosition first, CellPosition second) const {
  return (ConvertImaginaryCellPositionToWorldPosition(ProfileToCellPosition(second)) -
          ConvertImaginaryCellPositionToWorldPosition(ProfileToCellPosition(first)))
      .Length();
}

Vec3 BoardView::GetDirectionalFromPtToPt(Vec3 from, Vec3 to) {
  const Vec3 way = to - from;
  const float length = way.Length();
  // Points that coincide give a zero vector instead of a division by zero. GetMovementToCell then
  // returns its starting point.
  return length > 0 ? way * (1 / length) : Vec3{};
}

Vec3 BoardView::GetMovementToCell(const CellContainer& from, const CellContainer& to, float distance,
                                  bool shouldInverse) const {
  const Vec3 direction = GetDirectionalFromPtToPt(from.CellOffset, to.CellOffset);
  // The distance is in cells: with a cell length of 2, a distance of 0.5 moves 1 world unit.
  return from.CellOffset + direction * (GetLengthOfCell() * (shouldInverse ? -distance : distance));
}

Vec2 BoardView::ConvertImaginaryCellPositionToWorldPosition(CellPosition position) const {
  return ConvertLayoutPositionToWorldPosition(EmptyGridLayout->GetPointOfPosition(position));
}

// Applies the same formula as CellOffset, but reads the container's position on each call, so the
// result follows a container that has moved since the board was created.
Vec2 BoardView::ConvertLayoutPositionToWorldPosition(Point point) const {
  const Vec3 origin = BoardContainer->Position();
  return {origin.X + static_cast<float>(_multiplier * (point.X + _centerOffsetX)),
          origin.Y + BoardOffsetY + static_cast<float>(_multiplier * (point.Y + _centerOffsetY))};
}

// Exact inverse of ConvertLayoutPositionToWorldPosition, so both must change together. With origin
// -2.5, multiplier 0.5 and offset 3, layout X 2 becomes world 0, and 0 gives (0 + 2.5) / 0.5 - 3 =
// 2 again. The multiplier must not be 0.
Point BoardView::ConvertWorldPositionToLayoutPosition(Vec2 world) const {
  const Vec3 origin = BoardContainer->Position();
  return {(world.X - origin.X) / _multiplier - _centerOffsetX,
          (world.Y - origin.Y - BoardOffsetY) / _multiplier - _centerOffsetY};
}

// Elements

ElementContainerPtr BoardView::GetElementView(const CellElement* element) const {
  return element ? GetElementView(element->UniqueId) : nullptr;
}

ElementContainerPtr BoardView::FindElementOnCellOnLayer(const CellContainerPtr& cell,
                                                        const Kind& layer) const {
  // Null would match elements that were taken off their cell.
  if (!cell) return nullptr;
  // Searches all elements, and returns the first match in the map's order if several share the
  // layer.
  for (const auto& [id, element] : ElementViews) {
    if (element->GetCell() == cell && element->Layer && element->Layer->GetKind().Is(layer)) return element;
  }
  return nullptr;
}

std::vector<CellPosition> BoardView::GetPositionsForElementSets(const std::vector<ElementSet>& sets) const {
  std::vector<CellPosition> positions;
  for (const auto& [id, element] : ElementViews) {
    // Elements that were taken off their cell have no position to report.
    if (!element->GetCell()) continue;
    const ElementOption option(*element->LastElement);
    for (const ElementSet& set : sets) {
      if (set.ContainsOption(option)) positions.push_back(element->GetCell()->GetBoardPosition());
    }
  }
  return positions;
}

CellElementPtr BoardView::MakeElement(const CellElementProfile& profile) {
  CellElementPtr element = Factory->ElementFactory->Make(profile);
  if (!element) {
    logger.Error("no element is called {}", profile.ClassId);
    return nullptr;
  }
  element->UniqueId = profile.UniqueId();
  // Filled on first use, so Initialize must have made the layout by then. Keys and values are
  // plain pointers to layers that the layout provides, so they depend on it.
  if (Layers.empty()) {
    for (const auto& layer : EmptyGridLayout->GetAllLayers()) Layers.Set(&layer->GetKind(), layer.get());
  }
  element->ActiveLayerOnBoard = Layers.Get(element->AllowedLayer);
  // A missing layer is only logged. The element is still returned, with a null ActiveLayerOnBoard.
  if (!element->ActiveLayerOnBoard) {
    logger.Error("the board has no layer {} for {}", element->AllowedLayer->Name(), element->ElementId);
  }
  return element;
}

// Makes and registers a container without a view; callers pass the result to
// CreateElementViewInContainer. Returns null if the element was already deleted, can't be made or
// isn't to be displayed.
ElementContainerPtr BoardView::CreateElementContainer(const CellElementProfile& profile,
                                                      const CellContainerPtr& parent) {
  if (ShouldIgnoreElementThatWasAlreadyMarkedForDeletion(profile.UniqueId())) return nullptr;
  CellElementPtr element = MakeElement(profile);
  if (!element || std::ranges::any_of(IgnoreElementsForDisplay,
                                      [&](const Kind* kind) { return element->GetKind().Is(*kind); })) {
    return nullptr;
  }
  auto container = std::make_shared<::ElementContainer>(*this);
  // A change may have arrived before this creation, so the newer of the two versions is shown.
  container->ApplyAttributes(FindLatestVersion(std::move(element)));
  AddElementToCell(container, parent, false);
  return container;
}

CellElementView* BoardView::MakeBasicElementView(bool shouldStartActive) {
  EngineObject* object = ElementViewPool ? ElementViewPool->GetObjectFromPool(shouldStartActive) : nullptr;
  auto* view = object ? object->GetComponent<CellElementView>() : nullptr;
  if (!view) return nullptr;
  // A pooled object may still have the transform of its last use.
  ClearTransform(object->GetTransform());
  // The view can outlive the pool or its object, so the action holds neither of them alive and
  // does nothing once either is gone.
  view->OnDestroyAction = [pool = std::weak_ptr(ElementViewPool), object = Handle<EngineObject>(object)] {
    if (const auto living = pool.lock(); living && object) living->ReturnPooledItem(*object);
  };
  return view;
}

CellElementView* BoardView::MakeElementView(const CellElement& element, bool shouldStartActive) {
  CellElementView* view = MakeBasicElementView(shouldStartActive);
  if (!view) return nullptr;
  view->ViewAccessor = this;
  view->Grid = EmptyGridLayout.get();
  view->Object().Name = "Element (" + element.ElementId + ")";
  for (const auto& example : AvailableElementExtensions) {
    // The listed extension serves only as an example. Each view gets an instance of its own.
    if (example->Supports(element)) view->AddExtension(example->Make());
  }
  return view;
}

CellElementView* BoardView::CreateElementViewInContainer(const ElementContainerPtr& container) {
  if (!container) return nullptr;
  CellElementView* view = MakeElementView(*container->LastElement, true);
  // The view is null here if there is no pool, or if the prefab has no CellElementView.
  container->AttachView(view);
  return view;
}

void BoardView::AddElementToCell(const ElementContainerPtr& element, const CellContainerPtr& cell,
                                 bool silently) {
  if (!element) return;
  // Registering the same id again replaces the entry, which lets SwitchElementTo call this twice
  // for one element.
  ElementViews.Set(element->UniqueId, element);
  element->MoveToCell(cell, silently);
}

void BoardView::RemoveElement(const ElementContainerPtr& element) {
  if (!element) return;
  // The caller must hold its own pointer to the container. A reference into ElementViews would be
  // gone before the next line uses it.
  ElementViews.Remove(element->UniqueId);
  element->RemoveFromCell();
}

void BoardView::MarkElementAsShouldIgnoreCreationInTheFuture(int id) {
  if (!DebugDisableOrderBugSolution) LateDeleteUniqueIds.insert(id);
}

bool BoardView::ShouldIgnoreElementThatWasAlreadyMarkedForDeletion(int id) const {
  return !DebugDisableOrderBugSolution && LateDeleteUniqueIds.contains(id);
}

void BoardView::DeleteItem(int elementId, bool silently) {
  if (const ElementContainerPtr container = GetElementView(elementId)) {
    DestroyItem(container, silently);
  } else {
    // The deletion overtook the creation. Remembering the id makes CreateElementContainer refuse
    // the element when it arrives.
    MarkElementAsShouldIgnoreCreationInTheFuture(elementId);
  }
}

// Unregisters the container before its view goes, so lookups no longer find the element while the
// view's destroy animation plays.
CellElementView* BoardView::DestroyItem(const ElementContainerPtr& container, bool silently) {
  if (!container) {
    logger.Warn("Missing Element Container to destroy");
    return nullptr;
  }
  RemoveElement(container);
  CellElementView* view = container->RemoveView();
  if (!view) {
    logger.Warn("Missing Element View to destroy");
  } else if (silently) {
    view->Destroy();
  } else {
    view->DestroyAnimation(container->LastElement, 0.1f);
  }
  return view;
}

void BoardView::TransformAttributes(int orgId, bool isSameItem, const CellElementProfile& nextProfile,
                                    std::optional<CellPosition> location) {
  const ElementContainerPtr container = GetElementView(orgId);
  // Effects run at the same time, so the changes of an element can arrive in another order than they
  // happened.
  if (isSameItem || nextProfile.UniqueId() == orgId) {
    if (!container) return KeepForCreation(MakeElement(nextProfile));
    // An older revision is dropped, an equal one is applied: with revision 5 on the board, 4 is
    // ignored, while 5 and 6 go through.
    if (container->LastElement->Revision > nextProfile.Revision) return;
  }
  if (isSameItem) {
    if (CellElementPtr element = MakeElement(nextProfile)) container->Refresh(std::move(element));
    return;
  }
  // Reached only if the new id differs from the old one, so this blocks the late creation of the
  // original and not of its replacement.
  if (!container) MarkElementAsShouldIgnoreCreationInTheFuture(orgId);
  if (ShouldIgnoreElementThatWasAlreadyMarkedForDeletion(nextProfile.UniqueId())) {
    // The replacement was deleted before this change arrived, so the original goes and nothing
    // takes its place.
    if (container) DestroyItem(container, false);
  } else if (container) {
    SwitchElementTo(container, FindLatestVersion(MakeElement(nextProfile)));
  } else {
    // The original never appeared, so the replacement is formed directly at the given location.
    FormElement(&nextProfile, location);
  }
}

void BoardView::KeepForCreation(CellElementPtr element) {
  if (!element) return;
  const int id = element->UniqueId;
  // The right side is evaluated first, so the search runs before the index operator adds an empty
  // entry for a new id. The id is copied beforehand because the element is moved from.
  _changedBeforeCreation[id] = FindLatestVersion(std::move(element));
}

CellElementPtr BoardView::FindLatestVersion(CellElementPtr element) const {
  const auto changed =
      element ? _changedBeforeCreation.find(element->UniqueId) : _changedBeforeCreation.end();
  // Only a strictly newer stored version wins: stored 7 replaces an incoming 6, but an incoming 7
  // is kept. A null element is returned as null.
  const bool isOutdated =
      changed != _changedBeforeCreation.end() && changed->second->Revision > element->Revision;
  return isOutdated ? changed->second : element;
}

void BoardView::SwitchElementTo(const ElementContainerPtr& container, CellElementPtr element) {
  // Read before DestroyItem takes the container off its cell. Without a cell or a new element, the
  // old element stays as it is.
  const CellContainerPtr cell = container->GetCell();
  if (!cell || !element) return;
  // Must come before ApplyAttributes, while the container still has the id under which it is
  // registered. The container itself is reused for the new element.
  DestroyItem(container, true);
  container->ApplyAttributes(std::move(element));
  AddElementToCell(container, cell, false);
  CreateElementViewInContainer(container);
  // Placed again, so that overrides of AddElementToCell also run with the new view.
  AddElementToCell(container, cell, false);
}

void BoardView::FormElement(const CellElementProfile* profile, std::optional<CellPosition> position) {
  if (!profile || !position) return;
  const CellContainerPtr cell = GetCellView(position);
  if (!cell) {
    logger.Error("{} was formed at {}, where the board has no cell", profile->ClassId, position->ToString());
    return;
  }
  const ElementContainerPtr container = CreateElementContainer(*profile, cell);
  // The view is null if the element was refused or has no pooled view, and then nothing is
  // animated. Elements made by CreateBoard skip this forming step.
  if (CellElementView* view = CreateElementViewInContainer(container)) view->Form(container->LastElement);
}

// Movements

void BoardView::AddAnimations(const AnimationGroups& groups, const ElementContainerPtr& container) {
  Animator->AddAnimations(groups, container);
}

void BoardView::MoveItem(Transform& item, Vec3 toPosition, float duration,
                         IBoardViewAccessor::Action onCompletion, float delayBeforeCompletion) {
  StartRoutine(
      MoveItemAnimation(&item, toPosition, duration, std::move(onCompletion), delayBeforeCompletion));
}

void BoardView::MoveAndDestroyItem(Transform& item, Vec3 toPosition, float duration,
                                   float delayBeforeCompletion) {
  // The item may be destroyed during the movement. The handle is then empty and the action does
  // nothing.
  auto destroy = [item = Handle<Transform>(&item)] {
    if (item) item->Object().Destroy();
  };
  MoveItem(item, toPosition, duration, std::move(destroy), delayBeforeCompletion);
}
