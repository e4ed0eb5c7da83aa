#pragma once

#include "ui/popups/road/BoosterAddPopupButton.h"

class KQMiniLevelProfile;
class NodeProfile;
class Popup;
struct LevelSelection;

/// The row of boosters that a popup offers before a level. What is chosen there is kept in the player's
/// inventory until it is consumed.
class BoosterWheelPopupComponentView : public Component {
 public:
  static constexpr const char* ClassName = "BoosterWheelPopupComponentView";
  Handle<BoosterAddPopupButton> ExampleBoosterView;
  std::vector<Handle<BoosterAddPopupButton>> AvailableBoosters;
  /// Optional: what is hidden as long as all boosters are locked, and the window that is then as much
  /// smaller.
  Handle<RectTransform> Panel, Window;

  void Describe(Fields& fields) override;
  /// The boosters must outlive the row.
  void Initialize(const std::vector<BoosterDisplayConfiguration>& boosters, BoosterInventoryModule& inventory,
                  TimedRewardInventoryModule& timedRewards);
  /// What the player may take along into this level.
  void OfferForLevel(const NodeProfile* node, const KQMiniLevelProfile* level);
  /// Takes what was chosen out of the inventory and puts it among the level's additions.
  void TakeAlong(const LevelSelection* selection);
  /// Takes what was chosen out of the inventory and says what goes into the level.
  std::vector<std::string> AttemptConsumptionOfSelectedBoosters();
  void AttemptSelectionOfBooster(const std::string& id, bool shouldSelect);
  void RefreshInventories();
  /// Nothing can be chosen any more, and nothing stays chosen.
  void Close();
  void Clean();
  /// Null when the row has none for that id.
  BoosterAddPopupButton* GetBoosterButton(const std::string& id) const;

  /// The tutorial gives this booster; choosing it costs nothing.
  void AllowBoosterSelectionForPreGameTutorial(const std::string& id);
  /// Only the tutorial may choose.
  void PrepareForTutorials();
  void CleanUpFromTutorials();

 private:
  void OfferToBuy(const std::string& id);
  void ShowPanel(bool isShown);

  BoosterInventoryModule* _boosters = nullptr;
  TimedRewardInventoryModule* _timedRewards = nullptr;
  bool _isOpen = false;
  Handle<Popup> _offer;
  bool _tutorialIsActive = false;
  std::string _tutorialSelectedBoosterID;
};
