/*
 * Shows rows of data in a recycling list. A page first adds its rows, then calls
 * FinishedAddingData, after which the list requests cells through GetCellView. Cells are reused
 * for different rows, so Populate has to set everything that depends on the row. Taps and edits go
 * from the cell to the callbacks of its current data.
 */
#include "debug/menu/DebugScrollablePanel.h"

#include "engine/resources/ObjectLink.h"
#include "engine/widgets/UiImage.h"

void DebugCellView::Describe(Fields& fields) {
  fields("Title", Title);
  fields("SelectionButton", SelectionButton);
  fields("Field", Field);
}

void DebugCellView::OnCreate() {
  if (SelectionButton) SelectionButton->Clicked.ListenForever([this] { SelectionButtonAction(); });
  if (!Field) return;
  Field->Edited.ListenForever([this](const std::string& text) {
    // Removing the row during the input also calls this; the text is then ignored.
    if (!CellData || !Object().IsActive()) return;
    // Keeps the data alive if the callback refills the list.
    const std::shared_ptr<DebugCellData> data = CellData;
    data->Title = text;
    data->OnEdited(text);
  });
}

void DebugCellView::Populate(std::shared_ptr<DebugCellData> data) {
  // Cleared while the field is filled, so that an edit event raised by SetText is ignored and
  // can't write the new row's text into the previous row's data.
  CellData = nullptr;
  if (Field) Field->SetText(data->Title);
  if (Title) Title->Text = TextLayout::Escape(data->Title);
  if (SelectionButton) {
    // Set in both cases, as the cell may have shown a row of the other kind before.
    SelectionButton->IsInteractable = data->EntryAction != nullptr;
    SelectionButton->GetComponent<UiImage>()->Color.A = data->EntryAction ? 1.0f : 0.0f;
  }
  CellData = std::move(data);
}

void DebugCellView::ChangeTitle(const std::string& title) {
  // Stored in the data as well, so the new title is still there when the row scrolls out and gets
  // another cell.
  CellData->Title = title;
  Title->Text = TextLayout::Escape(title);
}

void DebugCellView::SelectionButtonAction() {
  // Keeps the data alive, since the action may refill the list.
  const std::shared_ptr<DebugCellData> data = CellData;
  if (data && data->EntryAction) data->EntryAction(*this);
}

void DebugScrollablePanel::Describe(Fields& fields) {
  fields("DebugDebugCellView", DebugDebugCellView, FieldRule::Required);
  fields("FieldView", FieldView, FieldRule::Required);
  fields("Scroller", Scroller, FieldRule::Required);
}

void DebugScrollablePanel::FinishedAddingData() {
  Scroller->SetSource(this);
  Scroller->ReloadData();
}

ListCell* DebugScrollablePanel::GetCellView(RecyclingList& list, int dataIndex, int) {
  const auto& data = ScrollerEntryList[static_cast<size_t>(dataIndex)];
  // Rows with OnEdited use the text input template, others the plain one. Both are laid out with
  // the plain one's height.
  auto* cell = list.TakeCell<DebugCellView>(data->OnEdited ? FieldView : DebugDebugCellView);
  if (cell) cell->Populate(data);
  return cell;
}
