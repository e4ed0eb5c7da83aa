#pragma once

#include "ui/popups/level/ContinueGameBasePopup.h"

/// What a goal of the level still lacks.
class LeftoverView : public Component {
 public:
  static constexpr const char* ClassName = "LeftoverView";
  Handle<UiImage> Icon;
  Handle<Label> Amount;

  void Describe(Fields& fields) override;
};

/// Offers more moves, and says what was missing. The level is lost without them.
class OutOfMovesPopup : public ContinueGameBasePopup {
 public:
  static constexpr const char* ClassName = "OutOfMovesPopup";
  // Optional: a row for what is missing, and an inactive item of it.
  Handle<EngineObject> LeftoverContainer;
  Handle<LeftoverView> ExampleLeftover;

  void Describe(Fields& fields) override;
  void Populate(Input input) override;
  void OptOut() override { Close(); }
  void ContinueGame() override;
  /// However it is closed: without more moves the level ends, unless a warning comes in between.
  void Close() override;
  bool ShouldPlayScaleOpenAnimation() const override;
  void DidHideAnimation(bool wasBacklogged) override;
  void WillDestroy() override;

 protected:
  /// Goes when the level has got its answer from somebody else.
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
