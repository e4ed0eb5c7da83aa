#pragma once

#include "level/engine/board/BoardProfile.h"
#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/powerups/LaunchEvent.h"

class ColorEnergizerProfile : public CellElementProfile {
 public:
  KIND(ColorEnergizerProfile, CellElementProfile)
  void Describe(Fields& fields) override;

  int StartingFill = 0;
  /// Not stored in level files, which use the variant "layer" instead.
  int NumberOfHitsRequired = 0;
};

/// Covers two by two cells and counts hits. When full, it hits all matchable pieces of its colour and starts
/// again.
class ColorEnergizer : public MatchThreeElement, public ILaunchable {
 public:
  CELL_ELEMENT(ColorEnergizer, MatchThreeElement)
  ColorEnergizer() { AppendId("color-energizer"); }
  std::shared_ptr<CellElement> Copy() const override;
  /// There is a variant for each colour and number of hits.
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  std::shared_ptr<CellElementProfile> MakeProfile() const override {
    return std::make_shared<ColorEnergizerProfile>();
  }
  std::shared_ptr<CellElementProfile> ExportProfile() const override;
  void ImportProfile(const CellElementProfile& profile, IElementCreator& creator) override;
  void LoadAllData() override;
  void LoadConfig(const ElementConfiguration& config) override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;

  virtual int GetNumberOfHitsForRelease() const { return NumberOfHitsRequired; }
  virtual void Hit(const BoardEvent& hit, LevelSequence& seq);
  virtual void Energize(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                        LevelSequence& seq);
  /// Resets the counter and sets the number of required hits.
  void SetRequiredHits(int hits);

  int NumberOfHitsRequired = 0;
  /// Hits already counted at the start of the level.
  int StartingFill = 0;
  /// Set when the energizer fires. It then ignores hits until the end of the turn.
  bool DidFire = false;

 private:
  /// Stored as the element's number of layers.
  int& HitsLeft() const;
  void SendUpdate(const std::string& updateType, const std::string& parentId, LevelSequence& seq) const;
  void ResetLayers(const std::string& parentId, LevelSequence& seq);

  /// Origin events of earlier hits: several hits with the same origin count once. Cleared when the energizer
  /// fires and at the end of the turn.
  std::vector<std::shared_ptr<BoardEvent>> _seenEvents;
  std::vector<int> _selectionConfiguration;
};
