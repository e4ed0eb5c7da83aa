#pragma once

#include <memory>
#include <optional>

#include "app/level/LevelReplayBuilder.h"
#include "app/level/LevelSessionBuilder.h"
#include "app/level/LevelViewBuilder.h"
#include "framework/core/Random.h"
#include "ui/scenes/KQSceneController.h"

class GameSummaryUpdate;
class KQRequiredLevelDataProfile;
class KQUniverseManager;
class NodeProfile;
class Popup;
struct LevelSelection;

/// Controller of the level scene: reads the selected level, creates its session and views, starts the play
/// when everything is visible, and records the result.
class LevelSceneController : public KQSceneController {
 public:
  static constexpr const char* ClassName = "LevelSceneController";
  /// If set, new plays take their seeds from it, which makes them reproducible.
  static inline std::optional<Random> Seeds;
  LevelSessionBuilder SessionBuilder;
  LevelViewBuilder ViewBuilder;
  LevelReplayBuilder ReplayBuilder;

  void Describe(Fields& fields) override;
  const char* GetClassName() const override { return ClassName; }

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  using LevelPtr = LevelSessionBuilder::LevelPtr;
  using SelectionPtr = std::shared_ptr<LevelSelection>;

  // Steps until the first frame of the play, in this order.
  Routine Play();
  Routine Start();
  void LoadLevel(const LevelPtr& level, std::shared_ptr<const KQRequiredLevelDataProfile> data,
                 const SelectionPtr& selection);
  Routine ShowWhenReady();
  void LevelIsReadyToShow();

  static void RecordEnd(const LevelSession& session, const LevelSelection* selection,
                        const std::exception_ptr& exception);
  static void HandleRecordError(const std::exception_ptr& exception, const std::string& levelId);
  /// Tells the player that the level ended with an error. The level is left when the popup closes.
  void HandleException(const std::exception_ptr& exception);
  /// Opens the popup for the result, which leads out of the level. Returns null if it can't be opened.
  static Popup* ShowResult(const GameSummaryUpdate& summary, const std::shared_ptr<NodeProfile>& node,
                           const std::string& tutorialIdea);
  static void LeaveLevel();

  KQUniverseManager* _universeManager = nullptr;
  bool _levelViewsHaveFinishedLoading = false;
  bool _levelHasBeenShown = false;
  bool _startedAudio = false;
};
