#pragma once

#include "ui/drawer/WorldNavigatorCell.h"

class SagaMapProgressProfile;
class WorldProfile;

/// The drawer's window that lists all worlds, and leads to those that the player has reached.
class WorldNavigatorWindow : public Component, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "WorldNavigatorWindow";
  Handle<RecyclingList> Scroller;
  /// The second one for worlds that are locked.
  std::shared_ptr<ObjectTemplate> WorldNavigatorCell, WorldNavigatorDisabledCell;
  /// In the order of the worlds.
  std::vector<std::shared_ptr<Sprite>> WorldImages;
  /// What a world with friends in it takes up below its own row.
  float FriendsHeight = 0;

  void Describe(Fields& fields) override;
  void Refresh();
  void MoveToNextWorld(int worldNumber);

  int GetNumberOfCells(RecyclingList& list) override { return static_cast<int>(_worlds.size()); }
  float GetCellViewSize(RecyclingList& list, int dataIndex) override;
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

  /// The numbers of its levels, as "16 - 30".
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
