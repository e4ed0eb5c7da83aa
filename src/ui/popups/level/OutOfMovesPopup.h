#pragma once

#include "ui/popups/level/ContinueGameBasePopup.h"

/// An open goal of the level, with the missing amount.
class LeftoverView : public Component {
 public:
  static constexpr const char* ClassName = "LeftoverView";
  Handle<UiImage> Icon;
  Handle<Label> Amount;

  void Describe(Fields& fields) override;
};

/// Offers more moves, and can show the level's open goals.
class OutOfMovesPopup : public ContinueGameBasePopup {
 public:
  static constexpr const char* ClassName = "OutOfMovesPopup";
  // Optional: the area with the open goals, and the inactive template of a goal.
  Handle<EngineObject> LeftoverContainer;
  Handle<LeftoverView> ExampleLeftover;

  void Describe(Fields& fields) override;
  void Populate(Input input) override;
  void OptOut() override { Close(); }
  void ContinueGame() override;
  /// Declines the offer if it hasn't been answered. This ends the level, or first opens a warning about the
  /// progress that would be lost.
  void Close() override;
  bool ShouldPlayScaleOpenAnimation() const override;
  void DidHideAnimation(bool wasBacklogged) override;
  void WillDestroy() override;

 protected:
  /// Closes the popup if the level no longer waits for an answer.
  void OnFrame() override;

 private:
  void ShowLeftover();
  void StoreDataWasRefreshed();
  void Decline();

  bool _boughtMoves = false;
  bool _isClosing = false;
  bool _isLevelWaiting = false, _isAnsweredElsewhere = false;
  std::vector<Handle<EngineObject>> _leftovers;
  Subscription _storeChanges;
};
