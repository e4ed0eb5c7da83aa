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

/// A row of a debug page.
struct DebugCellData {
  std::string Title;
  /// Called when the row is tapped; may change its title. Optional.
  std::function<void(DebugCellView& row)> EntryAction;
  /// Makes the row a text input. Receives the text.
  std::function<void(const std::string& text)> OnEdited;
};

class DebugCellView : public ListCell {
 public:
  static constexpr const char* ClassName = "DebugCellView";
  Handle<Label> Title;
  /// Covers the whole row. Its image is hidden if the row has no action.
  Handle<Button> SelectionButton;
  /// Text input, which replaces the title and the button in rows with `OnEdited`.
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

/// List of rows on a debug page.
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
  /// Shows the rows, starting with the first one.
  void FinishedAddingData();

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(ScrollerEntryList.size()); }
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(DebugDebugCellView); }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;
};
