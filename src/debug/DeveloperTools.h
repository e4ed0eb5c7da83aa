#pragma once

class Engine;
struct EngineOptions;

/// Adds the developers' menu and small debug elements in scenes and popups. Their files are in a separate
/// data folder, which takes precedence. Release builds contain neither the tools nor this folder.
struct DeveloperTools {
  static constexpr const char* DataEnding = "-debug";
  /// Device preference: the log level that was chosen in the menu.
  static constexpr const char* LogLevelKey = "LogLevel";

  /// Call it before creating the engine.
  static void AddData(EngineOptions& options);
  /// Call it before the first scene.
  static void Add(Engine& engine);
  /// Sets the log level that was chosen in the menu in an earlier run.
  static void RestoreLogLevel(Engine& engine);
  /// Lets the computer play the whole game.
  static void PlayByItself(Engine& engine);
};
