#pragma once

#include <future>
#include <memory>
#include <optional>
#include <string>

#include "engine/resources/Resource.h"

/// A sound from "sounds/<name>.ogg" or ".wav". Shared by all sources that play it. Long sounds, such as
/// music, are decoded on a separate thread when they are played, and released afterwards.
class AudioClip : public Resource {
 public:
  /// The decoded samples, or null if the file can't be read.
  using Sound = std::shared_future<std::shared_ptr<void>>;

  /// Seconds.
  float Length() const;

 private:
  friend class AudioOutput;
  /// Null if the mixer wasn't open when the clip was loaded.
  std::shared_ptr<const Sound> GetSound() const;

  /// Empty if the mixer wasn't open when the clip was loaded.
  std::string _file;
  /// Keeps the samples of a short clip. Null for long ones.
  std::shared_ptr<const Sound> _short;
  mutable std::weak_ptr<const Sound> _sound;
  mutable std::optional<float> _length;
};
