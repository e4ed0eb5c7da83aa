#pragma once

#include <future>
#include <memory>
#include <optional>
#include <string>

#include "engine/resources/Resource.h"

/// A sound: "sounds/<name>.ogg" or ".wav". Shared by all sources that play it. Long ones, such as music, are
/// decoded when they are played, on a thread of their own, and kept in memory no longer than that.
class AudioClip : public Resource {
 public:
  /// The samples, as soon as they are decoded; null when the file can't be read.
  using Sound = std::shared_future<std::shared_ptr<void>>;

  /// In seconds.
  float Length() const;

 private:
  friend class AudioOutput;
  /// Null for a silent clip.
  std::shared_ptr<const Sound> GetSound() const;

  /// Of a long one.
  std::string _file;
  std::shared_ptr<const Sound> _short;
  mutable std::weak_ptr<const Sound> _sound;
  mutable std::optional<float> _length;
};
