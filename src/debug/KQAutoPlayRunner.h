#pragma once

#include "level/engine/extensions/AutoPlayerRunner.h"

/// Lets the computer play levels repeatedly without a view. Requires a computer player in the additions.
class KQAutoPlayRunner : public AutoPlayerRunner {
 public:
  // Between these calls, `Debug_PlayOption` is `AutoQuick`.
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
  /// Reports a failure if data is null.
  void StartSessionWithLevel(const std::string& name, const AutoPlayLevelSelection& selection,
                             std::shared_ptr<const RequiredLevelDataProfile> data,
                             RespondToRoutineCompletion completion) override;
};
