#pragma once

#include "level/engine/board/BoardProfile.h"
#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/powerups/LaunchEvent.h"

class ColorEnergizerProfile : public CellElementProfile {
 public:
  KIND(ColorEnergizerProfile, CellElementProfile)
  void Describe(Fields& fields) override;

  int StartingFill = 0;
  /// Between boards only. A file asks for hits by the variant "layer".
  int NumberOfHitsRequired = 0;
};

/// Covers two by two cells and fills with hits. Full, it clears its colour from the board and is empty again.
class ColorEnergizer : public MatchThreeElement, public ILaunchable {
 public:
  CELL_ELEMENT(ColorEnergizer, MatchThreeElement)
  ColorEnergizer() { AppendId("color-energizer"); }
  std::shared_ptr<CellElement> Copy() const override;
  /// One for each colour and number of hits.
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
  /// Empties it and has it ask for that many hits.
  void SetRequiredHits(int hits);

  int NumberOfHitsRequired = 0;
  /// Counted already when the level starts.
  int StartingFill = 0;
  /// Deaf to hits for the rest of the turn.
  bool DidFire = false;

 private:
  /// The hits still needed.
  int& HitsLeft() const;
  void SendUpdate(const std::string& updateType, const std::string& parentId, LevelSequence& seq) const;
  void ResetLayers(const std::string& parentId, LevelSequence& seq);

  /// What has been counted since it last was empty: one match or effect counts once, however many of its hits
  /// arrive.
  std::vector<std::shared_ptr<BoardEvent>> _seenEvents;
  std::vector<int> _selectionConfiguration;
};
