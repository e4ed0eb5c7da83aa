#pragma once

#include <future>
#include <memory>

#include "engine/resources/Resource.h"

/// A sound: "sounds/<name>.ogg" or ".wav". Shared by all sources that play it. Long ones are decoded on a
/// thread of their own, so that the game needn't wait for its music.
class AudioClip : public Resource {
 public:
  /// In seconds. Waits for the decoding.
  float Length() const;
  bool IsDecoded() const;

 private:
  friend class AudioOutput;
  using Samples = std::shared_ptr<void>;
  const Samples& GetSamples() const;

  mutable std::future<Samples> _decoding;
  mutable Samples _samples;
};
