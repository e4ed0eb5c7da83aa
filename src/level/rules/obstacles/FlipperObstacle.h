/*
 * Declares the flipper, the profile that stores its state and the package that reports a change.
 * The profile carries only IsOpen; the elements taken from the cell are held by the flipper itself
 * and reach the package as exported profiles.
 */
#pragma once

#include "level/engine/board/BoardProfile.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/elements/MatchThreeElement.h"

class FlipperElementProfile : public CellElementProfile {
 public:
  KIND(FlipperElementProfile, CellElementProfile)
  void Describe(Fields& fields) override;

  bool IsOpen = true;
};

class FlipperObstacleUpdatePackage : public UpdatePackage {
 public:
  KIND(FlipperObstacleUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  int FlipperObstacleId = 0;
  /// True if the elements leave the board, false if they return.
  bool FlipperStartsEventAsFull = false;
  // The elements moved by this change. Empty if there was nothing to move.
  std::vector<std::shared_ptr<CellElementProfile>> ItemsOnFlipperObstacle;
  // True for the change made at PreGameEvent, false for toggles during play.
  bool DisableAnimation = false;
};

/// Opens and closes alternately. While closed, it contains the elements above it and blocks the cell.
class FlipperObstacle : public MatchThreeElement {
 public:
  CELL_ELEMENT(FlipperObstacle, MatchThreeElement)
  FlipperObstacle();
  std::shared_ptr<CellElementProfile> MakeProfile() const override {
    return std::make_shared<FlipperElementProfile>();
  }
  std::shared_ptr<CellElementProfile> ExportProfile() const override;
  void ImportProfile(const CellElementProfile& profile, IElementCreator& creator) override;
  void LoadAllData() override { AddAbilityTag<MechanicTag>(); }
  // The pointers don't own the elements and are valid only while ItemsOnFlipperObstacle holds
  // them.
  std::vector<CellElement*> GetContainedElements() const override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  bool IsOpen = true;
  std::vector<CellElementPtr> ItemsOnFlipperObstacle;

 private:
  using Profiles = std::vector<std::shared_ptr<CellElementProfile>>;
  // Neither this method nor its counterpart changes IsOpen; the caller does that.
  Profiles RemoveCellElementsAndBlock();
  Profiles AddCellElementsAndUnBlock();
  // Reads IsOpen, so the flag must already have its new value.
  void SendFlipperUpdate(Profiles items, LevelSequence& seq, bool disableAnimation) const;
};
