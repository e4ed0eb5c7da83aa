#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Handle.h"
#include "framework/core/Fields.h"

/// Way in which an audio id is played.
enum class AudioType {
  Invalid0,
  SingleLooping,
  SinglePlay,
  PickOneRandom,
  SeriesSequential,
  Invalid1,
  PickOneByNumber,
  SeriesLooping,
  SeriesSimultaneous,
  SingleLoopingNoFade
};
template <>
struct EnumNames<AudioType> {
  static constexpr const char* Names[] = {
      "Invalid0", "SingleLooping",   "SinglePlay",    "PickOneRandom",      "SeriesSequential",
      "Invalid1", "PickOneByNumber", "SeriesLooping", "SeriesSimultaneous", "SingleLoopingNoFade"};
};

/// A sound of a piece, with a delay before it.
struct AudioAsset : Describable {
  std::shared_ptr<AudioClip> Asset;
  float DelayBeforePlay = 0;

  void Describe(Fields& fields) override {
    fields("Asset", Asset);
    fields("DelayBeforePlay", DelayBeforePlay);
  }
};

/// Sounds of an audio id. Owned by its content pack; stateless.
class AudioPiece {
 public:
  /// Ids that were played on a source very recently.
  using Buffer = std::vector<std::string>;

  virtual ~AudioPiece() = default;
  virtual void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) = 0;

  std::string AudioID;
  /// Single sounds use the first entry.
  std::vector<AudioAsset> Series;
  /// Kind of source, such as "music".
  std::string SourceType;
  /// Negative: the normal volume of sources of this kind.
  float OverrideVolume = -1;
  float Delay = 0;
  /// Seconds for which the music becomes quieter.
  float MusicDuckSeconds = 0;

 protected:
  float GetDelayForAsset(const AudioAsset& asset) const { return asset.DelayBeforePlay + Delay; }
  void PlayClip(AudioSource& source, const std::shared_ptr<AudioClip>& clip, float delay) const;
  /// Skipped if the id was played on this source very recently.
  void PlayOnce(AudioSource& source, Buffer& buffer, const AudioAsset& asset) const;
};

class AudioPieceSinglePlay : public AudioPiece {
 public:
  void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) override;
};

class AudioPieceChooseRandom : public AudioPiece {
 public:
  void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) override;
};

/// The caller's number selects the sound. Silent without a number.
class AudioPieceChooseFromSeries : public AudioPiece {
 public:
  void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) override;
};

class AudioPieceCrossFadedLoop : public AudioPiece {
 public:
  explicit AudioPieceCrossFadedLoop(bool doesCrossFade = true) : DoesCrossFade(doesCrossFade) {}
  void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) override;
  bool DoesCrossFade;
};

/// Plays all sounds, in sequence or together.
class AudioPieceGroupSeries : public AudioPiece {
 public:
  explicit AudioPieceGroupSeries(bool isSimultaneous = false) : IsSimultaneous(isSimultaneous) {}
  void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) override;
  bool IsSimultaneous;
};

/// Plays random sounds of the series, one after the other, until the source's clip is replaced or removed.
/// Avoids immediate repetitions.
class AudioPieceRandomLoopedGroupSeries : public AudioPieceGroupSeries {
 public:
  void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) override;
  int GetNumber(int last, int count) const;
};
