#pragma once

#include <memory>
#include <string>

#include "framework/core/Kind.h"
#include "level/engine/session/InputEvent.h"

/// A message to a running session: wakes it, or ends a named sequence. Don't change it after sending.
class Ping : public Describable {
 public:
  KIND_ROOT(Ping)
  Ping() = default;
  explicit Ping(std::string command) : OptionalCommand(std::move(command)) {}
  void Describe(Fields& fields) override;

  /// Active sequences at the time of sending, joined with "_". Used by replays.
  std::string SentDuringAllSequencesString;
  std::optional<std::string> OptionalCommand;
};

/// Contains one input of the player.
class InputPing : public Ping {
 public:
  KIND(InputPing, Ping)
  InputPing() = default;
  explicit InputPing(std::shared_ptr<InputEvent> input) : InputObject(std::move(input)) {}
  void Describe(Fields& fields) override;
  std::string GetEventType() const { return InputObject ? InputObject->ClassId : ""; }

  std::shared_ptr<InputEvent> InputObject;
};
