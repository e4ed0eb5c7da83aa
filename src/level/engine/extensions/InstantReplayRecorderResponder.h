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

/// All that it takes to play a level again: where it began and what the player did.
class RecordedSessionProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  int32_t Seed = 0;
  std::string UniqueId;
  std::shared_ptr<const SessionSetup> Setup;
  std::shared_ptr<const LevelAdditions> Additions;
  std::vector<RecordedInput> Recording;
};

/// Records the accepted inputs of a play. With a computer player there is nothing to record: the seed repeats
/// it.
class InstantReplayRecorderResponder : public SessionResponder {
 public:
  KIND(InstantReplayRecorderResponder, SessionResponder)
  void PrepareForStart() override;
  void RespondToPing(const std::shared_ptr<::Ping>& ping, bool wasPingSuccessful) override;
  /// For the time after the play, or on its thread.
  std::string ExportRecording() const;

  RecordedSessionProfile RecordingProfile;

 private:
  bool _isAi = false;
};

/// Plays a recording: sends each input once the session stands where it stood when the player sent it.
class InstantReplayPlayerResponder : public SessionResponder {
 public:
  KIND(InstantReplayPlayerResponder, SessionResponder)
  void Act() override;

  std::shared_ptr<const RecordedSessionProfile> Recording;

 private:
  size_t _next = 0;
};
