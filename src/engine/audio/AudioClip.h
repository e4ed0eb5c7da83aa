#pragma once

#include <memory>

#include "engine/resources/Resource.h"

/// A sound, decoded and ready to play: "sounds/<name>.ogg" or ".wav". Shared by all sources that play it.
class AudioClip : public Resource {
 public:
  float Length() const { return _length; }

 private:
  friend class AudioOutput;
  std::shared_ptr<void> _samples;
  float _length = 0;
};
