/*
 * Names the fields of pings for serialization, with the base fields first for input pings.
 */
#include "level/engine/session/Ping.h"

void Ping::Describe(Fields& fields) {
  fields("SentDuringAllSequencesString", SentDuringAllSequencesString);
  fields("OptionalCommand", OptionalCommand);
}

void InputPing::Describe(Fields& fields) {
  Ping::Describe(fields);
  fields("InputObject", InputObject);
}
