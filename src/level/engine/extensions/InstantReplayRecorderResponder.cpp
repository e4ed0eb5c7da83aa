/*
 * Captures what is needed to repeat a play and feeds it back to a session. The recorder takes the
 * seed, id, setup and additions before the start, then appends accepted player inputs. The player
 * walks that list with an index that only moves forward, so one responder plays its recording
 * once.
 */
#include "level/engine/extensions/InstantReplayRecorderResponder.h"

#include "framework/profiles/Helper.h"
#include "framework/profiles/ProfileParser.h"
#include "level/engine/extensions/AiResponder.h"
#include "level/engine/session/SessionActionExporter.h"

void RecordedSessionProfile::Describe(Fields& fields) {
  fields("Seed", Seed);
  fields("UniqueId", UniqueId);
  fields("Setup", Setup);
  fields("Additions", Additions);
  fields("Recording", Recording);
}

void InstantReplayRecorderResponder::PrepareForStart() {
  RecordingProfile.Seed = SessionCallbacks->GetSeed();
  RecordingProfile.UniqueId = SessionCallbacks->GetUniqueLevelId();
  RecordingProfile.Setup = SessionCallbacks->GetSessionSetup();
  RecordingProfile.Additions = SessionCallbacks->GetAdditions();
  _isAi = SessionCallbacks->GetExporter().GetResponder<AiResponder>() != nullptr;
}

void InstantReplayRecorderResponder::RespondToPing(const std::shared_ptr<::Ping>& ping,
                                                   bool wasPingSuccessful) {
  // The kind is checked here because the static cast below doesn't check it.
  if (_isAi || !wasPingSuccessful || !As<InputPing>(ping.get())) return;
  RecordingProfile.Recording.emplace_back().Ping = std::static_pointer_cast<InputPing>(ping);
}

std::string InstantReplayRecorderResponder::ExportRecording() const {
  return Helper::RemoveWhitespace(ProfileParser::ExportProfile(RecordingProfile, false));
}

void InstantReplayPlayerResponder::Act() {
  if (!Recording) return;
  // Damaged recordings may contain entries without an input.
  while (_next < Recording->Recording.size() && !Recording->Recording[_next].Ping) ++_next;
  if (_next == Recording->Recording.size()) return;
  ILevelSessionCallbacks& session = SessionCallbacks->GetCallbacks();
  const InputPing& ping = *Recording->Recording[_next].Ping;
  // While a ping is pending, or the active sequences differ from those noted with the input, the
  // entry stays next and a later call tries again.
  if (session.HasPing() || session.GetAllActiveSequenceIdsAsAString() != ping.SentDuringAllSequencesString)
    return;
  // Moves on whatever Ping does with the input, so no entry is sent twice.
  ++_next;
  // A copy, because sending changes the ping, and several sessions may play the same recording.
  session.Ping(std::make_shared<InputPing>(ping.InputObject));
}
