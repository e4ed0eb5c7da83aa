#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/profiles/SessionSetup.h"
#include "level/engine/session/LevelAdditions.h"
#include "level/engine/session/Ping.h"
#include "level/engine/session/SessionResponder.h"

class RecordedInput : public Describable {
 public:
  void Describe(Fields& fields) override { fields("Ping", Ping); }

  std::shared_ptr<InputPing> Ping;
};

/// A recorded play: the seed, the level's id, the settings and the player's inputs.
class RecordedSessionProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  int32_t Seed = 0;
  std::string UniqueId;
  std::shared_ptr<const SessionSetup> Setup;
  std::shared_ptr<const LevelAdditions> Additions;
  std::vector<RecordedInput> Recording;
};

/// Records the accepted inputs of a play. Inputs of a computer player aren't recorded, since the seed
/// reproduces them.
class InstantReplayRecorderResponder : public SessionResponder {
 public:
  KIND(InstantReplayRecorderResponder, SessionResponder)
  void PrepareForStart() override;
  void RespondToPing(const std::shared_ptr<::Ping>& ping, bool wasPingSuccessful) override;
  /// Call it after the play, or on the session's thread.
  std::string ExportRecording() const;

  RecordedSessionProfile RecordingProfile;

 private:
  bool _isAi = false;
};

/// Replays a recording. Sends each input when the session reaches the state in which the player sent it.
class InstantReplayPlayerResponder : public SessionResponder {
 public:
  KIND(InstantReplayPlayerResponder, SessionResponder)
  void Act() override;

  std::shared_ptr<const RecordedSessionProfile> Recording;

 private:
  size_t _next = 0;
};
