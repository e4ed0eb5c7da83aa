#pragma once

#include "ui/popups/road/BoosterAddPopupButton.h"

class KQMiniLevelProfile;
class NodeProfile;
class Popup;
struct LevelSelection;

/// A row of boosters offered before a level. `BoosterInventoryModule` stores the selection until it is
/// consumed or the popup closes.
class BoosterWheelPopupComponentView : public Component {
 public:
  static constexpr const char* ClassName = "BoosterWheelPopupComponentView";
  Handle<BoosterAddPopupButton> ExampleBoosterView;
  std::vector<Handle<BoosterAddPopupButton>> AvailableBoosters;
  /// Optional. While every booster is locked, Panel is hidden and Window shrinks by the height of Panel.
  Handle<RectTransform> Panel, Window;

  void Describe(Fields& fields) override;
  /// The modules must outlive the row.
  void Initialize(const std::vector<BoosterDisplayConfiguration>& boosters, BoosterInventoryModule& inventory,
                  TimedRewardInventoryModule& timedRewards);
  /// Shows the boosters for this level, including locked ones.
  void OfferForLevel(const NodeProfile* node, const KQMiniLevelProfile* level);
  /// Adds the result of `AttemptConsumptionOfSelectedBoosters` to the level's additions.
  void TakeAlong(const LevelSelection* selection);
  /// Consumes the selected boosters. Returns all boosters for the level, including free ones, which aren't
  /// consumed.
  std::vector<std::string> AttemptConsumptionOfSelectedBoosters();
  void AttemptSelectionOfBooster(const std::string& id, bool shouldSelect);
  void RefreshInventories();
  /// Clears and disables the selection.
  void Close();
  void Clean();
  /// Returns null if there is none with this id.
  BoosterAddPopupButton* GetBoosterButton(const std::string& id) const;

  /// For tutorials: this booster can be selected for free.
  void AllowBoosterSelectionForPreGameTutorial(const std::string& id);
  /// For tutorials: disables selection by the player.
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
