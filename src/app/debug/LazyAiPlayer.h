#pragma once

#include "engine/core/Component.h"
#include "engine/core/Handle.h"

class Button;
class Engine;
class MapSceneController;
class Popup;

/// Plays the whole game by itself, the player's way: through the title, over the map, through every popup. In
/// the levels the computer player makes the moves.
class LazyAiPlayer : public Component {
 public:
  static constexpr const char* ClassName = "LazyAiPlayer";
  static constexpr int ExtraMovesAllowed = 3;

  /// Null while people play.
  static LazyAiPlayer* Instance() { return _instance.Get(); }
  /// Once; it stays across scenes.
  static void Generate(Engine& engine);
  static void Stop();
  /// For the level that is chosen and all that are chosen later.
  static void EnableLevelAi();

 protected:
  void OnFrame() override;

 private:
  static void SetLevelAi(bool isEnabled);
  void ReactToSplash() const;
  void ReactToMap() const;
  static void ReactToPopup(Popup& popup);
  /// False when the player couldn't press it either.
  static bool Press(const Handle<Button>& button);
  template <class T>
  T* FindInScene() const;

  static inline Handle<LazyAiPlayer> _instance;
};
