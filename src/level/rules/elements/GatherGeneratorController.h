#pragma once

#include "level/match3/cascade/GeneratorController.h"

class GatherTarget;

class GatherQueueControllerProfile : public BoardElementProfile {
 public:
  KIND(GatherQueueControllerProfile, BoardElementProfile)
  void Describe(Fields& fields) override;

  std::shared_ptr<CellElementProfile> Element;
  int Amount = 0;
  int NumberOfTurnsBetweenDrops = 1;
  int NumberOfItemsRequired = 1;
};

/// Targets that haven't been dropped yet.
class GatherQueueController : public BoardElement {
 public:
  BOARD_ELEMENT(GatherQueueController, BoardElement)
  GatherQueueController() { AppendId("drop-controller"); }
  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override;
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;

  /// Unique id of the queue that generators use.
  static const std::string& GetDefaultKey();
  bool AreThePresetRequirementsAlreadyMet(const ICellRelationships& board) const;
  /// Returns the element to copy, or null if no target is due.
  std::shared_ptr<GatherTarget> DropItem(const ICellRelationships& board);

  std::shared_ptr<GatherTarget> Element;
  int Amount = 0;
  int NumberOfTurnsBetweenDrops = 1;
  /// Drops the next target while the board has fewer targets than this. 0: always.
  int NumberOfItemsRequired = 1;
};

class GatherGeneratorControllerProfile : public GeneratorControllerProfile {
 public:
  KIND(GatherGeneratorControllerProfile, GeneratorControllerProfile)
  void Describe(Fields& fields) override;

  bool HasDropQueue = false;
};

/// Generates the targets due in `GatherQueue` first, then other pieces.
class GatherGeneratorController : public GeneratorController {
 public:
  BOARD_ELEMENT(GatherGeneratorController, GeneratorController)
  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override;
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;
  void LinkBoardElements(const BoardElementMap& elements) override;
  MatchThreeElementPtr Generate(const GenerationInformation& info, const GenerationDeltas* deltas) override;
  MatchThreeElementPtr Generate(const GenerationInformation& info, const ::Weights& percentages) override;

  bool HasDropQueue = false;
  std::shared_ptr<GatherQueueController> GatherQueue;

 private:
  MatchThreeElementPtr Drop(const GenerationInformation& info);
};
