#pragma once

#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/widgets/Label.h"

class InventoryBoosterArea;
class ObjectTemplate;

/// Drawer window with the player's boosters and the fragments of the next diamond box.
class InventoryWindow : public Component {
 public:
  static constexpr const char* ClassName = "InventoryWindow";
  /// Target for tutorials.
  Handle<EngineObject> DiamondAreaContainer;
  Handle<Label> AmountToDiamondBoxLabel;
  /// Pictures of the collected fragments: TutorialPuzzlePieces for the first box, which needs fewer
  /// fragments, StandardPuzzlePieces for all others.
  std::vector<Handle<EngineObject>> TutorialPuzzlePieces, StandardPuzzlePieces;
  Handle<EngineObject> PuzzleLinesForTutorial, PuzzleLinesForNormal;
  Handle<EngineObject> PreGameBoostersContainer, InGameBoostersContainer;
  std::shared_ptr<ObjectTemplate> ExampleBoosterArea;
  Handle<EngineObject> FeatureComingSoonContainer;
  Handle<Label> ComingSoonLabel;

  void Describe(Fields& fields) override;
  void Refresh();

 protected:
  void OnFirstFrame() override { AttemptStart(); }
  void OnEnable() override { AttemptStart(); }

 private:
  void AttemptStart();
  void MakeAreas(const std::vector<std::string>& boosters, EngineObject& container);
  void RefreshDiamondFragments();
  bool HasUnlockedFirstShop();

  std::vector<Handle<InventoryBoosterArea>> _areas;
  bool _started = false;
  bool _hasUnlockedDiamondFragments = false;
};
