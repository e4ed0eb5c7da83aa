#pragma once

#include "level/engine/extensions/AutoPlayerRunner.h"

/// Lets the computer play levels of this game, without a screen and as often as asked. The additions of the
/// run need a computer player.
class KQAutoPlayRunner : public AutoPlayerRunner {
 public:
  // Between them, levels are played this way wherever they are started.
  void PrepareForAutoPlayer() override;
  void CleanupAutoPlayer() override;

 protected:
  std::shared_ptr<LevelSession> CreateSession(std::shared_ptr<const LevelProfile> profile,
                                              std::shared_ptr<const LevelAdditions> additions) override;
  std::shared_ptr<AutoPlayLevelRecording> MakeRecordingObject() override;
  std::shared_ptr<AutoPlayGroupRecording> MakeGroupRecording(const NodeProfile* node,
                                                             const LevelProfile& profile) override;
  std::shared_ptr<AutoPlayLevelRecording> BuildRecording(const std::shared_ptr<LevelSession>& session,
                                                         std::exception_ptr failure) override;
  /// Without the presets that all levels share, the play has failed.
  void StartSessionWithLevel(const std::string& name, const AutoPlayLevelSelection& selection,
                             std::shared_ptr<const RequiredLevelDataProfile> data,
                             RespondToRoutineCompletion completion) override;
};
