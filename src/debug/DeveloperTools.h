#pragma once

class Engine;
struct EngineOptions;

/// What developers' builds add to the game: their menu, and small things in its scenes and popups. Their
/// files lie beside the game's data and stand before them. A release has neither.
struct DeveloperTools {
  static constexpr const char* DataEnding = "-debug";
  /// Device preference: the log level that was chosen in the menu.
  static constexpr const char* LogLevelKey = "LogLevel";

  /// Before the engine is made.
  static void AddData(EngineOptions& options);
  /// Before the first scene.
  static void Add(Engine& engine);
  /// Sets the log level that was chosen in the menu in an earlier run.
  static void RestoreLogLevel(Engine& engine);
  /// The computer plays, from the title on.
  static void PlayByItself(Engine& engine);
};
