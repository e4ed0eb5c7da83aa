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

/// The targets that are still to come from above.
class GatherQueueController : public BoardElement {
 public:
  BOARD_ELEMENT(GatherQueueController, BoardElement)
  GatherQueueController() { AppendId("drop-controller"); }
  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override;
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;

  /// The unique id of the queue that the generators use.
  static const std::string& GetDefaultKey();
  bool AreThePresetRequirementsAlreadyMet(const ICellRelationships& board) const;
  /// What the generator is to copy; none when it isn't time for a target.
  std::shared_ptr<GatherTarget> DropItem(const ICellRelationships& board);

  std::shared_ptr<GatherTarget> Element;
  int Amount = 0;
  int NumberOfTurnsBetweenDrops = 1;
  /// While the board holds fewer targets than this, the next one drops. 0: always.
  int NumberOfItemsRequired = 1;
};

class GatherGeneratorControllerProfile : public GeneratorControllerProfile {
 public:
  KIND(GatherGeneratorControllerProfile, GeneratorControllerProfile)
  void Describe(Fields& fields) override;

  bool HasDropQueue = false;
};

/// Lets the queue's targets come before other pieces.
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
