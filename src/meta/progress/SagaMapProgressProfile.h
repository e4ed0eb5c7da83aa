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

/// The player's progress along a map: how far the way is open, and what was reached at each node. Nodes are
/// found by their exported location. Main thread only, as the catalogue.
class SagaMapProgressProfile : public CopiedByValue<SagaMapProgressProfile, UniverseProgressProfile> {
 public:
  static constexpr const char* CLASS_ID = "progress_universe_saga";
  using Nodes = RecordMap<NodeProgressProfile>;
  using NodePtr = std::shared_ptr<NodeProfile>;

  /// The last node of the main path that may be played; there is one from `Initialize` on.
  std::optional<NodeLocation> HighestNodeUnlocked;
  /// Where a player came with a newer version's map, which this one doesn't have; none for most.
  std::optional<NodeLocation> HighestNodeElsewhere;
  /// Levels and gates.
  Nodes LinearProgress;
  Nodes ShopProgress;

  SagaMapProgressProfile() : CopiedByValue(CLASS_ID) {}
  void Initialize(const std::string& universeKey) override {
    UniverseProgressProfile::Initialize(universeKey);
    if (!HighestNodeUnlocked) HighestNodeUnlocked = NodeLocation(universeKey, 1, "", 1);
  }
  bool HasSameValues(const SagaMapProgressProfile& other) const {
    return HighestNodeUnlocked == other.HighestNodeUnlocked &&
           LinearProgress.HasSameValues(other.LinearProgress) &&
           ShopProgress.HasSameValues(other.ShopProgress);
  }
  void Describe(Fields& fields) override {
    UniverseProgressProfile::Describe(fields);
    fields("HighestNodeUnlocked", HighestNodeUnlocked);
    fields("HighestNodeElsewhere", HighestNodeElsewhere, FieldRule::OmitNone);
    fields("NodeProgressProfiles", LinearProgress);
    fields("ShopProgress", ShopProgress);
  }

  // What was reached. Null when there is nothing, and for a null node.
  std::shared_ptr<NodeProgressProfile> GetNodeProgress(const NodeProfile* node, bool allowCreationOfData);
  std::shared_ptr<LevelProgressProfile> GetLevelProgress(const NodeProfile* node, const std::string& uniqueID,
                                                         bool allowCreationOfData);
  std::shared_ptr<GateProgressProfile> GetGateProgress(const GateNodeProfile* node, bool allowCreationOfData);
  std::shared_ptr<ShopProgressProfile> GetShopProgress(const ShopNodeProfile* node, bool allowCreationOfData);

  /// A won level, with all that follows from it: the way opens, and shops open.
  RecordProgressResult RecordProgress(const NodeProfile* node, const std::string& uniqueID, int newStars,
                                      float newScore);
  /// Steps back to the last node that the catalogue has, and on again once it has more.
  void StayInCatalogue();
  /// Opens the way where its last node was completed by anything else, such as a skipped gate.
  void OpenWayAfterCompletedNode();
  /// The path makes no difference.
  bool IsLinearNodeUnlocked(const NodeLocation& index) const;
  /// The last node of the catalogue was completed.
  bool HasPlayedAllAvailableNodes() const;

  // Stars and shops.
  MainPathStarsInfoForWorld GetCompletedStarsFractionInfo(std::shared_ptr<const WorldProfile> world);
  int64_t GetTotalCompletedStars() const;
  int GetGatesCompleted() const;
  bool IsShopUnlocked(const ShopNodeProfile& shop);
  bool IsShopCompleted(const ShopNodeProfile& shop);

  // The way through the catalogue; null at its ends.
  static NodePtr GetPreviousNode(const NodeLocation& index);
  static NodePtr GetNextMainPathNode(const NodeProfile* current);
  /// Passes over gates.
  static NodePtr GetPreviousLevelNode(const NodeLocation& index);
  /// The node itself when it is a level.
  static NodePtr GetFirstLevelNode(const NodeLocation& index);

  // How far the player came. Numbers are those that the player reads; 0 when there is none.
  NodePtr GetHighestUnlockedLevelNode() const;
  NodePtr GetHighestAchievedLevelNode() const;
  int GetHighestUnlockedLevelNumber() const;
  int GetHighestAchievedLevelNumber() const;
  /// Empty at the start of the way.
  NodeLocation GetNodeLocationBeforeHighestUnlocked() const;
  bool IsNodeLastBeforeHighestUnlocked(const NodeProfile& node) const;
  /// The last node where at least one level was won.
  NodePtr GetHighestAchievedAnythingOnNode();
  std::string GetAnalyticsNumberForHighestAchievedNode();
  /// Counts a level that was lost, too.
  std::string GetAnalyticsNumberForHighestPlayedNode(GameHistoryData& history);
  /// The mean stars of the last ten levels.
  float CalculateMMR();

  // For developers.
  void ForceUnlockToLevel(const NodeLocation& newHighest);
  void ForceRevertToLevel(const NodeLocation& newHighest);

 private:
  bool UpdateNextUnlockedNode(const NodeLocation& completed);
  std::vector<std::shared_ptr<ShopNodeProfile>> GetAllLockedShopsInWorld(const NodeLocation& location);
};
