#pragma once

#include <vector>

#include "engine/core/Handle.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/ScrollView.h"

class RecyclingList;

/// Base of the row views of a recycling list.
class ListCell : public Component {
 public:
  static constexpr const char* ClassName = "ListCell";
  /// The data it shows now; -1 while it waits for its next use.
  int DataIndex = -1;
  /// The list wants the row to show its data anew.
  virtual void RefreshCellView() {}

 private:
  friend class RecyclingList;
  const void* _template = nullptr;
};

/// What a recycling list shows. Implemented by the popup or window around it.
class RecyclingListSource {
 public:
  virtual ~RecyclingListSource() = default;
  virtual int GetNumberOfCells(RecyclingList& list) = 0;
  virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
  /// A cell from `TakeCell`, filled with the data; null leaves the place empty.
  virtual ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

/// A long vertical list that keeps only the rows in sight. Stands on the object of a scroll view whose
/// content it fills and sizes.
class RecyclingList : public Component {
 public:
  static constexpr const char* ClassName = "RecyclingList";
  float Spacing = 0;
  float Top = 0, Bottom = 0;

  /// The source must live as long as the list or be taken away again.
  void SetSource(RecyclingListSource* source) { _source = source; }
  /// Asks for everything anew. Position: 0 at the first row, 1 at the last.
  void ReloadData(float position = 0);
  /// Brings a row into the view: 0 at its upper edge, 0.5 in its middle.
  void JumpTo(int dataIndex, float place = 0);

  /// For the source: a free row of this template, or a new one. The original may be an inactive object of the
  /// scene or a template with a `ListCell` at its top; null and a logged error without one.
  ListCell* TakeCell(EngineObject& original);
  ListCell* TakeCell(const std::shared_ptr<ObjectTemplate>& original);
  template <class T, class Original>
  T* TakeCell(Original&& original) {
    return dynamic_cast<T*>(TakeCell(std::forward<Original>(original)));
  }
  /// The height of the rows of this template.
  float HeightOf(const std::shared_ptr<ObjectTemplate>& original);
  static float HeightOf(const EngineObject& original);

  /// The rows in sight, from the top.
  std::vector<ListCell*> ActiveCells() const;

  void Describe(Fields& fields) override;

 protected:
  void OnEnable() override;
  void OnDisable() override { _moved.Reset(); }

 private:
  struct Row {
    int DataIndex;
    Handle<ListCell> Cell;
  };
  ScrollView* View() const { return GetComponent<ScrollView>(); }
  ListCell* Adopt(EngineObject& made, const void* original);
  ListCell* FindFree(const void* original);
  void Free(const Row& row);
  void ShowRowsInSight();

  RecyclingListSource* _source = nullptr;
  /// The upper edge of each row, from the top, and the end of the last one.
  std::vector<float> _edges;
  std::vector<Row> _rows;
  std::vector<Handle<ListCell>> _free;
  std::vector<std::pair<std::shared_ptr<ObjectTemplate>, float>> _heights;
  Subscription _moved;
  bool _isShowing = false;
};
