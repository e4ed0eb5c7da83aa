#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/powerups/LaunchEvent.h"
#include "level/rules/powerups/LineClearEffectPackage.h"

class MatchThreeBoardCommunicator;

/// Returns the element's colour, or an empty string.
std::string GetColor(const CellElement* element);
void Repaint(CellElement& element, const std::string& color);

/// Reports a running effect in three levels, which the view shows in order: the launch, the affected cells,
/// and the consequences for each cell.
class EffectReport {
 public:
  /// primary, secondary: elements named as the cause; may be null.
  EffectReport(const LaunchableItemInformation& info, LevelSequence& sequence,
               LevelCommunicationAccessor& comm, const CellElement* primary,
               const CellElement* secondary = nullptr);

  /// Adds the cause, position and cells, and sends the package as the top level of this report.
  void SendLaunch(std::shared_ptr<PowerLaunchPackage> package, const std::vector<Cell*>* affected = nullptr);
  /// Returns the package's id. Use it as the parent of the cell's consequences.
  std::string SendCell(const Cell& cell, const std::string& color = "");
  std::string Send(std::shared_ptr<BaseUpdatePackage> package, const std::string& parentId);

  /// Notifies responders that an element was turned into a powerup.
  void AnnounceFormation(const CellElementPtr& powerup) const;

  void Hit(Cell& cell, const std::shared_ptr<RuleObject>& hitBy, const std::string& parentId);
  /// Hits the neighbours of the cells, except those in alreadyHit, and adds them to that list.
  void HitBeside(const std::vector<Cell*>& cells, const std::shared_ptr<RuleObject>& hitBy,
                 const std::string& parentId, std::vector<Cell*>& alreadyHit);

  Cell& LaunchCell() const { return *_info.LaunchedLocation; }
  const std::string& ParentId() const { return _info.ParentContainerUniqueId; }
  const std::string& LaunchId() const { return _launchId; }

  MatchThreeBoardCommunicator& Board;
  /// Origin event of the hits. Shared by all hits of the effect unless the effect replaces it.
  std::shared_ptr<BoardEvent> Origin = std::make_shared<BoardEvent>();

 private:
  const LaunchableItemInformation& _info;
  LevelSequence& _sequence;
  EventCommunicator& _events;
  std::shared_ptr<CellElementProfile> _primary;
  std::shared_ptr<CellElementProfile> _secondary;
  std::string _launchId;
};
