/*
 * Fills a scroll view with cells for the rows in sight and reuses the cells of rows that leave it.
 * `MeasureRows` asks the source for all heights, stores the edges and sizes the content. When the
 * view reports a change, `ShowRowsInSight` compares its position with these edges, frees the rows
 * outside and asks the source for the new ones. The source gets its cells from `TakeCell`, which
 * prefers a free cell of the same template to a new one. New data needs a reload, since edges and
 * rows are otherwise kept.
 */
#include "engine/widgets/RecyclingList.h"

#include "engine/core/Engine.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("RecyclingList");
}

void RecyclingList::OnEnable() {
  if (ScrollView* view = View()) {
    _moved = view->Changed.Listen([this](Vec2) { ShowRowsInSight(); });
  }
}

bool RecyclingList::MeasureRows() {
  ScrollView* view = View();
  if (!_source || !view || !view->Content) return false;
  // The first row is freed last, and thus gets the same cell again. A pressed button stays in its row.
  std::for_each(_rows.rbegin(), _rows.rend(), [this](const Row& row) { Free(row); });
  _rows.clear();

  const int count = _source->GetNumberOfCells(*this);
  // Holds one more entry than there are rows, and each step includes the spacing after the row.
  // With `Top` 10, heights 50 and 30 and a spacing of 5, the edges are 10, 65 and 95. An empty
  // list keeps just the first entry.
  _edges.assign(1, Top);
  for (int i = 0; i < count; ++i) {
    _edges.push_back(_edges.back() + _source->GetCellViewSize(*this, i) + (i + 1 < count ? Spacing : 0));
  }
  view->Content->SetSize({view->Content->Size().X, _edges.back() + Bottom});
  return true;
}

void RecyclingList::ReloadData(float position) {
  if (!MeasureRows()) return;
  View()->SetVerticalPosition(1 - position);
  // Needed even after the scrolling above: the view reports only actual changes, but `MeasureRows`
  // has removed all rows in any case.
  ShowRowsInSight();
}

void RecyclingList::ReloadInPlace() {
  ScrollView* view = View();
  // Read as a distance before the rows are measured again. The same normalized position would mean
  // another place once the content's height changes.
  const float top = view && view->Content ? (1 - view->NormalizedPosition().Y) * Hidden() : 0;
  if (!MeasureRows()) return;
  ScrollTo(top);
  ShowRowsInSight();
}

void RecyclingList::JumpTo(int dataIndex, float place) {
  // The last entry of `_edges` is a bottom edge, not a row. This also covers calls before the
  // first load, when there are no edges.
  if (dataIndex < 0 || dataIndex + 1 >= static_cast<int>(_edges.size())) return;
  const float row = _edges[dataIndex + 1] - _edges[dataIndex];
  // With a view of 400, a row of 100 and a `place` of 0.5, 150 of the view stay above the row.
  ScrollTo(_edges[dataIndex] - (GetRect()->Size().Y - row) * place);
}

float RecyclingList::Hidden() const {
  return std::max(0.0f, View()->Content->Size().Y - GetRect()->Size().Y);
}

void RecyclingList::ScrollTo(float top) {
  ScrollView* view = View();
  // The view counts from the bottom, so 1 is the top. If the content fits, there is nothing to
  // scroll and the division by 0 is avoided.
  if (view && view->Content && Hidden() > 0) view->SetVerticalPosition(1 - Clamp01(top / Hidden()));
}

void RecyclingList::ShowRowsInSight() {
  ScrollView* view = View();
  // Filling a row may move the view, which calls this function again. The inner call is ignored.
  if (!_source || !view || !view->Content || _edges.empty() || _isShowing) return;
  _isShowing = true;
  const float height = GetRect()->Size().Y;
  const float top = (1 - view->NormalizedPosition().Y) * Hidden();
  // Finds the first edge below the view's top; the row before it is the first in sight. With edges
  // 10, 65 and 95 and a top of 70, this is edge 2 and thus row 1. Above the first edge the result
  // would be -1, hence the limit to 0.
  const auto first = std::upper_bound(_edges.begin(), _edges.end(), top);
  const int from = std::max(0, static_cast<int>(first - _edges.begin()) - 1);
  int to = from;
  const int count = static_cast<int>(_edges.size()) - 1;
  while (to < count && _edges[to] < top + height) ++to;

  // Rows are freed before new ones are requested, so their cells can be used again in the same
  // pass.
  std::erase_if(_rows, [&](const Row& row) {
    const bool isGone = row.DataIndex < from || row.DataIndex >= to;
    if (isGone) Free(row);
    return isGone;
  });
  std::vector<Row> rows;
  for (int i = from; i < to; ++i) {
    const auto shown =
        std::find_if(_rows.begin(), _rows.end(), [&](const Row& row) { return row.DataIndex == i; });
    if (shown != _rows.end()) {
      rows.push_back(*shown);
      continue;
    }
    ListCell* cell = nullptr;
    try {
      cell = _source->GetCellView(*this, i, static_cast<int>(rows.size()));
    } catch (const std::exception& error) {
      logger.Error("row {0} of {1} stays empty: {2}", i, Object().Path(), error.what());
    }
    // A row without a cell is recorded too. Otherwise the source would be asked for it again at
    // each movement while it is in sight.
    rows.push_back({i, cell});
    if (!cell) continue;
    cell->DataIndex = i;
    RectTransform& rect = cell->Object().MakeRect();
    // Anchored to the top of the content. The horizontal anchors of the template are kept.
    const Vec2 pivot = rect.Pivot();
    // Read before the anchors change, because the size delta is relative to them. With both
    // vertical anchors at 1, the delta is the height itself.
    const float broad = rect.SizeDelta().X, tall = rect.Size().Y;
    const bool isStretched = rect.AnchorMin().X != rect.AnchorMax().X;
    rect.SetAnchors({rect.AnchorMin().X, 1}, {rect.AnchorMax().X, 1});
    rect.SetSizeDelta({broad, tall});
    rect.SetAnchoredPosition(
        {isStretched ? rect.AnchoredPosition().X : 0, -_edges[i] - tall * (1 - pivot.Y)});
    cell->Object().SetActive(true);
  }
  _rows = std::move(rows);
  _isShowing = false;
}

std::vector<ListCell*> RecyclingList::ActiveCells() const {
  std::vector<ListCell*> cells;
  for (const Row& row : _rows) {
    if (row.Cell) cells.push_back(row.Cell.Get());
  }
  return cells;
}

void RecyclingList::Free(const Row& row) {
  if (!row.Cell) return;
  row.Cell->DataIndex = -1;
  row.Cell->Object().SetActive(false);
  _free.push_back(row.Cell);
}

ListCell* RecyclingList::FindFree(const void* original) {
  // Searches from the end, so the cell freed last is found first, which `MeasureRows` relies on.
  // Handles of destroyed cells are dropped on the way; erasing at `i` doesn't move the entries
  // still to be visited.
  for (size_t i = _free.size(); i-- > 0;) {
    ListCell* cell = _free[i].Get();
    if (cell && cell->_template != original) continue;
    _free.erase(_free.begin() + static_cast<std::ptrdiff_t>(i));
    if (cell) return cell;
  }
  return nullptr;
}

ListCell* RecyclingList::Adopt(EngineObject& made, const void* original) {
  auto* cell = made.GetComponent<ListCell>();
  if (!cell) {
    logger.Error("{0} has no list cell at its top", made.Name);
    made.Destroy();
    return nullptr;
  }
  // Serves only as an identity to compare in `FindFree`; it is never dereferenced.
  cell->_template = original;
  made.SetActive(true);
  return cell;
}

ListCell* RecyclingList::TakeCell(EngineObject& original) {
  if (ListCell* cell = FindFree(&original)) {
    cell->Object().SetActive(true);
    return cell;
  }
  return Adopt(GetEngine().Clone(original, &View()->Content->Object()), &original);
}

ListCell* RecyclingList::TakeCell(const std::shared_ptr<ObjectTemplate>& original) {
  if (!original) return nullptr;
  if (ListCell* cell = FindFree(original.get())) {
    cell->Object().SetActive(true);
    return cell;
  }
  return Adopt(original->Instantiate(&View()->Content->Object()), original.get());
}

float RecyclingList::HeightOf(const EngineObject& original) {
  return original.GetRect() ? original.GetRect()->Size().Y : 0;
}

float RecyclingList::HeightOf(const std::shared_ptr<ObjectTemplate>& original) {
  for (const auto& [known, height] : _heights) {
    if (known == original) return height;
  }
  // The height is known only from an actual instance. It goes to the free cells afterwards, so the
  // next row can use it. A failure returns 0 and isn't remembered, so the next call tries again.
  ListCell* cell = TakeCell(original);
  if (!cell) return 0;
  const float height = HeightOf(cell->Object());
  Free({-1, cell});
  _heights.emplace_back(original, height);
  return height;
}

void RecyclingList::Describe(Fields& fields) {
  fields("Spacing", Spacing);
  fields("Top", Top);
  fields("Bottom", Bottom);
}
