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

/// A button that starts the automated player. Hidden if the debug tools are off when it appears.
class LazyAiButton : public Component {
 public:
  static constexpr const char* ClassName = "LazyAiButton";

 protected:
  void OnFirstFrame() override;
};

/// Plays the whole game automatically: the title, the map and all popups. The moves in levels are made by the
/// computer player. Shows a label while it is active; three taps on the label within a second end it.
class LazyAiPlayer : public Component {
 public:
  static constexpr const char* ClassName = "LazyAiPlayer";
  static constexpr int ExtraMovesAllowed = 3;

  Handle<Button> Mark;
  Handle<Label> MarkText;
  /// Random id, shown in the label.
  int Id = 0;

  void Describe(Fields& fields) override;

  /// Returns null while it isn't active.
  static LazyAiPlayer* Instance() { return _instance.Get(); }
  /// Creates the persistent instance, if there is none.
  static void Generate(Engine& engine);
  static void Stop();
  /// Lets the computer play the selected level and all later ones.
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
  /// Enters an unlocked, uncompleted shop of the visible world. Returns false if there is none or if
  /// unlimited boosters are active.
  static bool EnterShop(const MapSceneController& scene, SagaMapProgressProfile& progress);
  void ReactToPopup(Popup& popup);
  void InteractWithTutorialStep(const TutorialStep& step);
  void ChooseBooster(const std::shared_ptr<BoosterInteractionTutorialExtension>& booster);
  void TouchBoard(BoardInteractionTutorialExtension& board);
  /// Logs an action in a tutorial step, unless it repeats the last logged one.
  void LogStep(const std::string& text);
  static void GetMoreLives(OutOfLivesPopup& popup);
  /// Buys the first offer, once per visit.
  void BuyInStore(BaseStorePopup& store);
  /// Returns false if the button is missing or can't be pressed.
  static bool Press(const Handle<Button>& button);
  template <class T>
  T* FindInScene() const;

  static inline Handle<LazyAiPlayer> _instance;
  /// Time in seconds at which the attributes were last sent. Negative: never.
  double _attributesSent = -1;
  /// Store in which something was already bought.
  Handle<BaseStorePopup> _visitedStore;
  /// The computer player will press the booster's button.
  bool _hasSetTutorialBoosterAction = false;
  std::string _lastStepText;
  // Taps on the label, and the time of the first one.
  int _numOfClicks = 0;
  double _startTimer = 0;
};
