#pragma once

#include "context/ApplicationContext.h"
#include "context/StartSteps.h"
#include "engine/core/Component.h"

class GameInitializer;
class LiveOpsVariableParser;

/// Lets each module create its services, in the order required by their constructors. Created once by its
/// loader; exists as long as the engine.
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
  /// Installs hooks between modules.
  void ConnectRooms();
  void ConfigureOnlineServices();

  std::shared_ptr<LiveOpsVariableParser> _variableParser;
  StartSteps _steps;
  GameInitializer* _initializer = nullptr;
};

/// Creates and starts the game's context. The first instance persists across scenes with everything below it;
/// later instances destroy themselves.
class ApplicationContextLoader : public Component {
 public:
  static constexpr const char* ClassName = "ApplicationContextLoader";

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  static inline Handle<ApplicationContextLoader> _initializedLoader;
  bool _didStartInitializeContext = false;
  /// Deleted with this component, after `OnDestroy` was called for all objects. The services exist until
  /// then.
  std::unique_ptr<ApplicationContext> _context;
};
