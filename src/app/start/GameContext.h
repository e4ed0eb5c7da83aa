#pragma once

#include "context/ApplicationContext.h"
#include "context/StartSteps.h"
#include "engine/core/Component.h"

class GameInitializer;
class LiveOpsVariableParser;

/// Has each room make its services, in an order on which their constructors rely. Made once, by its loader,
/// and lives as long as the engine.
class GameContext : public ApplicationContext {
 public:
  GameContext();
  ~GameContext() override;

  void Initialize() override;
  void Run() override;

 private:
  void SetUpLogging();
  void ConfigureDataStore();
  void ConfigureServices();
  /// What one room does when another one asks.
  void ConnectRooms();
  void ConfigureOnlineServices();

  std::shared_ptr<LiveOpsVariableParser> _variableParser;
  StartSteps _steps;
  GameInitializer* _initializer = nullptr;
};

/// The entry of the game: every scene that can be the first one carries it. The first loader makes the
/// context and keeps its object, with all that lives below it, across scenes; later ones end themselves.
class ApplicationContextLoader : public Component {
 public:
  static constexpr const char* ClassName = "ApplicationContextLoader";

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  static inline Handle<ApplicationContextLoader> _initializedLoader;
  bool _didStartInitializeContext = false;
  /// Ends with the memory of this object, so that whatever ends before it still has all services.
  std::unique_ptr<ApplicationContext> _context;
};
