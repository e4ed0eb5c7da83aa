#pragma once

#include "app/start/DataRefreshManager.h"
#include "engine/core/Component.h"
#include "meta/social/PlayerFriendsManager.h"

class GameInitializer;
class LiveOpsVariableParser;

/// Makes every service and store of the game, in an order on which their constructors rely. Made once, by its
/// loader, and lives as long as the engine.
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

  std::shared_ptr<LiveOpsVariableParser> _variableParser;
  std::shared_ptr<::GameInitializer> _initializer;
  PlayerFriendsManager _friends;
  DataRefreshManager _refreshing{*this};
};

/// The entry of the game: every scene that can be the first one carries it. The first loader makes the
/// context and keeps its object, with all that lives below it, across scenes; later ones end themselves.
class ApplicationContextLoader : public Component {
 public:
  static constexpr const char* ClassName = "ApplicationContextLoader";

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override { _context.reset(); }

 private:
  static inline Handle<ApplicationContextLoader> _initializedLoader;
  bool _didStartInitializeContext = false;
  std::unique_ptr<ApplicationContext> _context;
};
