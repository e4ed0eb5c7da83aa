#pragma once

#include "engine/core/Component.h"
#include "engine/core/Handle.h"

class BaseStorePopup;
class BoardInteractionTutorialExtension;
class BoosterInteractionTutorialExtension;
class Button;
class Engine;
class Label;
class MapSceneController;
class OutOfLivesPopup;
class Popup;
class SagaMapProgressProfile;
class TutorialStep;

/// Has the computer play, from wherever it stands. Only there while the tools are on.
class LazyAiButton : public Component {
 public:
  static constexpr const char* ClassName = "LazyAiButton";

 protected:
  void OnFirstFrame() override;
};

/// Plays the whole game by itself, the player's way: through the title, over the map, through every popup. In
/// the levels the computer player makes the moves. A mark in the corner says so; three quick taps on it end
/// it.
class LazyAiPlayer : public Component {
 public:
  static constexpr const char* ClassName = "LazyAiPlayer";
  static constexpr int ExtraMovesAllowed = 3;

  Handle<Button> Mark;
  Handle<Label> MarkText;
  /// Shown in the mark.
  int Id = 0;

  void Describe(Fields& fields) override;

  /// Null while people play.
  static LazyAiPlayer* Instance() { return _instance.Get(); }
  /// Once; it stays across scenes.
  static void Generate(Engine& engine);
  static void Stop();
  /// For the level that is chosen and all that are chosen later.
  static void EnableLevelAi();

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  static void SetLevelAi(bool isEnabled);
  void Click();
  void ReactToSplash() const;
  void ReactToMap() const;
  /// An open one of the world that is shown. False when there is none.
  static bool EnterShop(const MapSceneController& scene, SagaMapProgressProfile& progress);
  void ReactToPopup(Popup& popup);
  void InteractWithTutorialStep(const TutorialStep& step);
  void ChooseBooster(const std::shared_ptr<BoosterInteractionTutorialExtension>& booster);
  void TouchBoard(BoardInteractionTutorialExtension& board);
  /// Logs what it does in a tutorial's step, unless that was the last thing logged.
  void LogStep(const std::string& text);
  static void GetMoreLives(OutOfLivesPopup& popup);
  /// The first thing on offer, once a visit.
  void BuyInStore(BaseStorePopup& store);
  /// False when the player couldn't press it either.
  static bool Press(const Handle<Button>& button);
  template <class T>
  T* FindInScene() const;

  static inline Handle<LazyAiPlayer> _instance;
  /// Seconds since the attributes were sent; they are due at once.
  double _attributesSent = -1;
  /// Something was bought there.
  Handle<BaseStorePopup> _visitedStore;
  /// The computer player has yet to press the booster's button.
  bool _hasSetTutorialBoosterAction = false;
  std::string _lastStepText;
  // Taps on the mark, and when the first of them came.
  int _numOfClicks = 0;
  double _startTimer = 0;
};
