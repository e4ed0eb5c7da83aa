#pragma once

#include "ui/drawer/WorldNavigatorCell.h"

class SagaMapProgressProfile;
class WorldProfile;

/// Drawer window with a list of all worlds. A tap on a world that the player has reached shows its map.
class WorldNavigatorWindow : public Component, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "WorldNavigatorWindow";
  Handle<RecyclingList> Scroller;
  /// The second template is for locked worlds.
  std::shared_ptr<ObjectTemplate> WorldNavigatorCell, WorldNavigatorDisabledCell;
  /// In the order of the worlds.
  std::vector<std::shared_ptr<Sprite>> WorldImages;
  /// Additional height of a world's row if friends are there.
  float FriendsHeight = 0;

  void Describe(Fields& fields) override;
  void Refresh();
  void MoveToNextWorld(int worldNumber);

  int GetNumberOfCells(RecyclingList& list) override { return static_cast<int>(_worlds.size()); }
  float GetCellViewSize(RecyclingList& list, int dataIndex) override;
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

  /// Range of the world's level numbers, for example "16 - 30".
  static std::string MakeLevelsRange(const WorldProfile& world);

 protected:
  void OnCreate() override { Scroller->SetSource(this); }
  void OnEnable() override { Refresh(); }

 private:
  WorldNavigatorCellData MakeData(const std::shared_ptr<WorldProfile>& world,
                                  SagaMapProgressProfile& progress);
  const std::shared_ptr<ObjectTemplate>& TemplateOf(int dataIndex) const;

  std::vector<WorldNavigatorCellData> _worlds;
};
