/*
 * Serialises and copies the results of automatic plays, for a single play and for the group of
 * plays of one level.
 */
#include "level/engine/extensions/AutoPlayLevelRecording.h"

#include <algorithm>

void AutoPlayLevelRecording::Describe(Fields& fields) {
  fields("ReplayRecording", ReplayRecording);
  fields("ExceptionMessage", ExceptionMessage);
  fields("ExceptionStack", ExceptionStack);
}

std::shared_ptr<AutoPlayLevelRecording> AutoPlayLevelRecording::Copy() const {
  // `Make` is virtual, so the copy has the subclass's type, but a subclass must copy its own
  // fields.
  auto copy = Make();
  copy->ReplayRecording = ReplayRecording;
  copy->ExceptionMessage = ExceptionMessage;
  copy->ExceptionStack = ExceptionStack;
  return copy;
}

void AutoPlayGroupRecording::Describe(Fields& fields) {
  fields("Index", Index);
  fields("UniqueId", UniqueId);
  fields("Setup", Setup);
}

std::shared_ptr<AutoPlayGroupRecording> AutoPlayGroupRecording::Copy() const {
  auto copy = Make();
  copy->Index = Index;
  copy->UniqueId = UniqueId;
  // The copy shares the setup, which is const.
  copy->Setup = Setup;
  return copy;
}

bool AutoPlayGroupRecording::HasError() const {
  // A group without recordings has no error, and a failure counts only if its message was stored.
  return std::ranges::any_of(GetRecordings(),
                             [](const auto& recording) { return !recording->ExceptionMessage.empty(); });
}
