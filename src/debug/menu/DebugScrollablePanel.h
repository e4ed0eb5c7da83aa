#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/TextField.h"

class DebugCellView;

/// A row of a page for developers.
struct DebugCellData {
  std::string Title;
  /// When it is tapped. It may give the row another title. Without one the row only tells something.
  std::function<void(DebugCellView& row)> EntryAction;
  /// The row is a field to type in, and this gets the text.
  std::function<void(const std::string& text)> OnEdited;
};

class DebugCellView : public ListCell {
 public:
  static constexpr const char* ClassName = "DebugCellView";
  Handle<Label> Title;
  /// Over the whole row; its image is hidden when there is nothing to tap.
  Handle<Button> SelectionButton;
  /// Instead of both, in rows to type in.
  Handle<TextField> Field;
  std::shared_ptr<DebugCellData> CellData;

  void Describe(Fields& fields) override;
  void Populate(std::shared_ptr<DebugCellData> data);
  void ChangeTitle(const std::string& title);

 protected:
  void OnCreate() override;

 private:
  void SelectionButtonAction();
};

/// The list of rows that most pages for developers are.
class DebugScrollablePanel : public Component, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "DebugScrollablePanel";
  std::shared_ptr<ObjectTemplate> DebugDebugCellView, FieldView;
  Handle<RecyclingList> Scroller;
  std::vector<std::shared_ptr<DebugCellData>> ScrollerEntryList;

  void Describe(Fields& fields) override;
  void Clear() { ScrollerEntryList.clear(); }
  void AddCellDataToScrollList(DebugCellData data) {
    ScrollerEntryList.push_back(std::make_shared<DebugCellData>(std::move(data)));
  }
  /// Shows the rows from the first one on.
  void FinishedAddingData();

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(ScrollerEntryList.size()); }
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(DebugDebugCellView); }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;
};
