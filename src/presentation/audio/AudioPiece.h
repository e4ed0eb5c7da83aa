#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Handle.h"
#include "framework/core/Fields.h"

/// How an audio id sounds.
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

/// A sound of a piece, with its own wait before it.
struct AudioAsset : Describable {
  std::shared_ptr<AudioClip> Asset;
  float DelayBeforePlay = 0;

  void Describe(Fields& fields) override {
    fields("Asset", Asset);
    fields("DelayBeforePlay", DelayBeforePlay);
  }
};

/// What is played for one audio id. Owned by its content pack; keeps no state of a play.
class AudioPiece {
 public:
  /// The ids that sounded on a source a moment ago.
  using Buffer = std::vector<std::string>;

  virtual ~AudioPiece() = default;
  virtual void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) = 0;

  std::string AudioID;
  /// Single sounds use the first one.
  std::vector<AudioAsset> Series;
  /// The kind of source it is played on, such as "music".
  std::string SourceType;
  /// Below 0: the source's own.
  float OverrideVolume = -1;
  float Delay = 0;
  /// For so many seconds music steps back behind it.
  float MusicDuckSeconds = 0;

 protected:
  float GetDelayForAsset(const AudioAsset& asset) const { return asset.DelayBeforePlay + Delay; }
  void PlayClip(AudioSource& source, const std::shared_ptr<AudioClip>& clip, float delay) const;
  /// Unless the id has sounded there a moment ago.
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

/// The caller's number says which one; without a number it is silent.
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

/// All of them, one after the other or together.
class AudioPieceGroupSeries : public AudioPiece {
 public:
  explicit AudioPieceGroupSeries(bool isSimultaneous = false) : IsSimultaneous(isSimultaneous) {}
  void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) override;
  bool IsSimultaneous;
};

/// One after the other for ever, never the same twice, until something else plays on its source.
class AudioPieceRandomLoopedGroupSeries : public AudioPieceGroupSeries {
 public:
  void Play(AudioSource& source, Buffer& buffer, std::optional<int> options) override;
  int GetNumber(int last, int count) const;
};
