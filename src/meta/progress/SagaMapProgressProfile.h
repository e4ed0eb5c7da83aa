#pragma once

#include <optional>
#include <vector>

#include "framework/profiles/RecordMap.h"
#include "meta/progress/NodeProgressProfile.h"
#include "meta/progress/RecordProgressResult.h"
#include "meta/progress/UniverseProgressProfile.h"

class GateNodeProfile;
class GateProgressProfile;
class LevelNodeProfile;
class LevelProgressProfile;
class NodeProfile;
class ShopNodeProfile;
class ShopProgressProfile;
class GameHistoryData;

/// The player's progress on a map: the highest unlocked node, and the results at each node by exported
/// location. Functions that use the catalogue are for the main thread only.
class SagaMapProgressProfile : public CopiedByValue<SagaMapProgressProfile, UniverseProgressProfile> {
 public:
  static constexpr const char* CLASS_ID = "progress_universe_saga";
  using Nodes = RecordMap<NodeProgressProfile>;
  using NodePtr = std::shared_ptr<NodeProfile>;

  /// Last unlocked node of the main path. Always set after `Initialize`.
  std::optional<NodeLocation> HighestNodeUnlocked;
  /// Highest unlocked node, if the current catalogue doesn't contain it. Usually empty.
  std::optional<NodeLocation> HighestNodeElsewhere;
  /// Levels and gates.
  Nodes LinearProgress;
  Nodes ShopProgress;

  SagaMapProgressProfile();
  void Initialize(const std::string& universeKey) override;
  /// Returns the highest unlocked node, even if the current catalogue doesn't contain it.
  const std::optional<NodeLocation>& GetHighestNode() const;
  bool HasSameValues(const SagaMapProgressProfile& other) const;
  void Describe(Fields& fields) override;

  // Results. Return null for a null node, and for a node without results unless allowCreationOfData is set.
  std::shared_ptr<NodeProgressProfile> GetNodeProgress(const NodeProfile* node, bool allowCreationOfData);
  std::shared_ptr<LevelProgressProfile> GetLevelProgress(const NodeProfile* node, const std::string& uniqueID,
                                                         bool allowCreationOfData);
  std::shared_ptr<GateProgressProfile> GetGateProgress(const GateNodeProfile* node, bool allowCreationOfData);
  std::shared_ptr<ShopProgressProfile> GetShopProgress(const ShopNodeProfile* node, bool allowCreationOfData);

  /// Records a win and its consequences: unlocks the next node and shops.
  RecordProgressResult RecordProgress(const NodeProfile* node, const std::string& uniqueID, int newStars,
                                      float newScore);
  /// If the catalogue lacks the highest unlocked node, moves it back to the last existing node before it.
  /// Restores it once the catalogue contains it again.
  void ClampToCatalogue();
  /// Unlocks the next node if the highest one is complete, for example because its last level was skipped.
  void UnlockPathAfterCompletedNode();
  /// Ignores the path of the location.
  bool IsLinearNodeUnlocked(const NodeLocation& index) const;
  /// Returns whether the last node of the catalogue is complete.
  bool HasPlayedAllAvailableNodes() const;

  // Stars and shops
  MainPathStarsInfoForWorld GetCompletedStarsFractionInfo(std::shared_ptr<const WorldProfile> world);
  int64_t GetTotalCompletedStars() const;
  int GetGatesCompleted() const;
  bool IsShopUnlocked(const ShopNodeProfile& shop);
  bool IsShopCompleted(const ShopNodeProfile& shop);

  // Navigation in the catalogue. Return null at its ends.
  static NodePtr GetPreviousNode(const NodeLocation& index);
  static NodePtr GetNextMainPathNode(const NodeProfile* current);
  /// Skips gates.
  static NodePtr GetPreviousLevelNode(const NodeLocation& index);
  /// Returns the node itself if it is a level, otherwise the previous level.
  static NodePtr GetFirstLevelNode(const NodeLocation& index);

  // Highest reached nodes. Numbers are those shown to the player; 0 if there is none.
  NodePtr GetHighestUnlockedLevelNode() const;
  NodePtr GetHighestAchievedLevelNode() const;
  int GetHighestUnlockedLevelNumber() const;
  int GetHighestAchievedLevelNumber() const;
  /// Empty at the start of the map.
  NodeLocation GetNodeLocationBeforeHighestUnlocked() const;
  bool IsNodeLastBeforeHighestUnlocked(const NodeProfile& node) const;
  /// Returns the last node with at least one completed level, or null.
  NodePtr GetHighestAchievedAnythingOnNode();
  std::string GetAnalyticsNumberForHighestAchievedNode();
  /// Includes lost levels.
  std::string GetAnalyticsNumberForHighestPlayedNode(GameHistoryData& history);
  /// Average number of stars in the last ten levels that the player has won, in the order of the map.
  float CalculateMMR();

  // For debugging.
  void ForceUnlockToLevel(const NodeLocation& newHighest);
  void ForceRevertToLevel(const NodeLocation& newHighest);

 private:
  bool UpdateNextUnlockedNode(const NodeLocation& completed);
  std::vector<std::shared_ptr<ShopNodeProfile>> GetAllLockedShopsInWorld(const NodeLocation& location);
};
