#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/powerups/LaunchEvent.h"
#include "level/rules/powerups/LineClearEffectPackage.h"

class MatchThreeBoardCommunicator;

/// The colour of the element, or empty.
std::string GetColor(const CellElement* element);
void Repaint(CellElement& element, const std::string& color);

/// One effect under way. It reports in three levels, which the presentation plays in their order: the launch,
/// the cells that it reaches, and what happens to each of them.
class EffectReport {
 public:
  /// The elements that the packages name as the cause; either may be none.
  EffectReport(const LaunchableItemInformation& info, LevelSequence& sequence,
               LevelCommunicationAccessor& comm, const CellElement* primary,
               const CellElement* secondary = nullptr);

  /// Fills in the cause, the place and the cells, and sends the package as the top of this report.
  void SendLaunch(std::shared_ptr<PowerLaunchPackage> package, const std::vector<Cell*>* affected = nullptr);
  /// Answers the package's id, for what happens to the cell.
  std::string SendCell(const Cell& cell, const std::string& color = "");
  std::string Send(std::shared_ptr<BaseUpdatePackage> package, const std::string& parentId);

  /// Tells the responders of an element that became a powerup without being formed.
  void AnnounceFormation(const CellElementPtr& powerup) const;

  void Hit(Cell& cell, const std::shared_ptr<RuleObject>& hitBy, const std::string& parentId);
  /// Hits the neighbours of the cells, except for those in the list, which they join.
  void HitBeside(const std::vector<Cell*>& cells, const std::shared_ptr<RuleObject>& hitBy,
                 const std::string& parentId, std::vector<Cell*>& alreadyHit);

  Cell& LaunchCell() const { return *_info.LaunchedLocation; }
  const std::string& ParentId() const { return _info.ParentContainerUniqueId; }
  const std::string& LaunchId() const { return _launchId; }

  MatchThreeBoardCommunicator& Board;
  /// Shared by the hits of this effect.
  std::shared_ptr<BoardEvent> Origin = std::make_shared<BoardEvent>();

 private:
  const LaunchableItemInformation& _info;
  LevelSequence& _sequence;
  EventCommunicator& _events;
  std::shared_ptr<CellElementProfile> _primary;
  std::shared_ptr<CellElementProfile> _secondary;
  std::string _launchId;
};
