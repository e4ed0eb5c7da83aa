#pragma once

#include <vector>

#include "engine/core/Handle.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/ScrollView.h"

class RecyclingList;

/// Base of row views in a recycling list.
class ListCell : public Component {
 public:
  static constexpr const char* ClassName = "ListCell";
  /// Index of the displayed data; -1 while unused.
  int DataIndex = -1;
  /// Hook for updating the contents of the row. Not called by the list.
  virtual void RefreshCellView() {}

 private:
  friend class RecyclingList;
  const void* _template = nullptr;
};

/// Provides the rows of a recycling list.
class RecyclingListSource {
 public:
  virtual ~RecyclingListSource() = default;
  virtual int GetNumberOfCells(RecyclingList& list) = 0;
  virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
  /// Returns a cell from `TakeCell`, filled with the data. Null leaves the row empty.
  virtual ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

/// A long vertical list that only creates visible rows. Must be on the object of a scroll view, whose content
/// it fills and resizes.
class RecyclingList : public Component {
 public:
  static constexpr const char* ClassName = "RecyclingList";
  float Spacing = 0;
  float Top = 0, Bottom = 0;

  /// The source must outlive the list or be removed first.
  void SetSource(RecyclingListSource* source) { _source = source; }
  /// Reloads all rows. position: scroll position, from 0 (top) to 1 (bottom).
  void ReloadData(float position = 0);
  /// Reloads all rows without scrolling, for a list that changes while the player reads it.
  void ReloadInPlace();
  /// Scrolls to a row. place: 0 puts it at the upper edge, 0.5 in the centre.
  void JumpTo(int dataIndex, float place = 0);

  /// For the source: returns an unused row of this template, or a new one. `original` is an inactive object
  /// of the scene, or a template. If its root has no `ListCell`, logs an error and returns null.
  ListCell* TakeCell(EngineObject& original);
  ListCell* TakeCell(const std::shared_ptr<ObjectTemplate>& original);
  template <class T, class Original>
  T* TakeCell(Original&& original) {
    return dynamic_cast<T*>(TakeCell(std::forward<Original>(original)));
  }
  /// Height of this template's rows.
  float HeightOf(const std::shared_ptr<ObjectTemplate>& original);
  static float HeightOf(const EngineObject& original);

  /// Visible rows from top to bottom.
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
  /// Frees all rows and reads their number and heights again. Returns false without a source or content.
  bool MeasureRows();
  /// Height of the content that exceeds the view.
  float Hidden() const;
  /// Scrolls until this height of the content is above the view, as far as possible.
  void ScrollTo(float top);
  ListCell* Adopt(EngineObject& made, const void* original);
  /// Returns the unused row that was freed last, or null.
  ListCell* FindFree(const void* original);
  void Free(const Row& row);
  void ShowRowsInSight();

  RecyclingListSource* _source = nullptr;
  /// Top edge of each row, and the bottom edge of the last one.
  std::vector<float> _edges;
  std::vector<Row> _rows;
  std::vector<Handle<ListCell>> _free;
  std::vector<std::pair<std::shared_ptr<ObjectTemplate>, float>> _heights;
  Subscription _moved;
  bool _isShowing = false;
};
