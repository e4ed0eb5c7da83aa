/*
 * Collects the kinds of input events that can be read and hands them to a converter, starting with
 * touches on cells.
 */
#pragma once

#include <memory>

#include "framework/profiles/ProfileConverter.h"
#include "level/engine/session/CellPositionInputEvent.h"

/// Reads recorded input events. Games add their own kinds.
class InputEventProfileParser {
 public:
  InputEventProfileParser() { AddOption<CellPositionInputEvent>(); }
  template <class T>
  void AddOption() {
    _options.push_back(ProfileOption<InputEvent>::Of<T>());
  }
  std::shared_ptr<const ExtendableProfileConverter<InputEvent>> MakeConverter() const {
    auto converter = std::make_shared<ExtendableProfileConverter<InputEvent>>();
    // The converter gets its own copy of the list, so add all kinds before making it.
    converter->Options = _options;
    return converter;
  }

 private:
  std::vector<ProfileOption<InputEvent>> _options;
};
