#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/powerups/LaunchEvent.h"

/// Pieces that load a cannon, and the required number.
struct LineClearCannonProperties {
  void Describe(Fields& fields);

  /// Key of an element set.
  std::string RequiredSetKey;
  int RequiredAmount = 0;
};

class LineClearCannonProfile : public CellElementProfile {
 public:
  KIND(LineClearCannonProfile, CellElementProfile)
  void Describe(Fields& fields) override;

  LineClearCannonProperties Components;
};

/// Reports how many pieces the cannon has collected.
class LineClearCannonDisplayUpdate : public UpdatePackage {
 public:
  KIND(LineClearCannonDisplayUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  int UniqueId = 0;
  LineClearCannonProperties Components;
  int AmountDelivered = 0;
  /// Colour of the collected pieces.
  std::string Matchable;
};

/// Collects cleared pieces of one kind from the whole board. When loaded, it clears the line in front of it,
/// and starts again in the next turn.
class LineClearCannon : public MatchThreeElement, public ILaunchable {
 public:
  CELL_ELEMENT(LineClearCannon, MatchThreeElement)
  LineClearCannon() { AppendId("cannon"); }
  std::shared_ptr<CellElement> Copy() const override;
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  std::shared_ptr<CellElementProfile> MakeProfile() const override;
  std::shared_ptr<CellElementProfile> ExportProfile() const override;
  void ImportProfile(const CellElementProfile& profile, IElementCreator& creator) override;
  void LoadAllData() override;
  /// Also collects new clears for ReactToMechanicEvent.
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;

  LineClearCannonProperties Components;
  int AmountDelivered = 0;

 private:
  /// Returns the clears since the last call.
  std::vector<std::shared_ptr<ElementClear>> TakeNewClears(const MatchThreeBoardCommunicator& board);
  void Consume(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
               LevelSequence& seq);
  void InformUpdate(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm, LevelSequence& seq);
  void PrepareToFire(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                     const std::string& parentId);
  const std::string& GetMatchable(IElementCreator& creator);

  /// Set when the shot is queued. Reset at the end of the turn.
  bool _didFire = false;
  /// Number of entries of the board's list of clears that were already taken. If the first entry is no longer
  /// _firstClear, the list was refilled.
  size_t _clearsSeen = 0;
  /// Weak, because clears caused by the cannon refer to it.
  std::weak_ptr<ElementClear> _firstClear;
  std::vector<std::shared_ptr<ElementClear>> _toEvaluate;
  std::optional<std::string> _matchable;
};
