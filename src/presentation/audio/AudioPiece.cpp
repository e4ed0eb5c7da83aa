/*
 * Plays the sounds of an audio id, with one subclass for each way of choosing from `Series`.
 * Single sounds go through `PlayOnce`, which uses the source's buffer to suppress repetitions;
 * loops and groups ignore the buffer. Delays and cross-fades are left to the audio manager. The
 * methods need at least one entry in `Series`, and a clip in each entry, which
 * `BaseAudioContentPack` ensures when it builds the pieces.
 */
#include "presentation/audio/AudioPiece.h"

#include <algorithm>

#include "framework/values/GlobalRandomManager.h"
#include "presentation/audio/BaseAudioManager.h"

void AudioPiece::PlayClip(AudioSource& source, const std::shared_ptr<AudioClip>& clip, float delay) const {
  if (BaseAudioManager* manager = BaseAudioManager::Instance()) {
    manager->StartDelayPlayOfClip(source, SourceType, clip, delay);
  }
}

void AudioPiece::PlayOnce(AudioSource& source, Buffer& buffer, const AudioAsset& asset) const {
  if (std::find(buffer.begin(), buffer.end(), AudioID) != buffer.end()) return;
  // Nothing here removes the id, so it stays blocked on this source until the buffer's owner
  // clears it.
  buffer.push_back(AudioID);
  PlayClip(source, asset.Asset, GetDelayForAsset(asset));
}

void AudioPieceSinglePlay::Play(AudioSource& source, Buffer& buffer, std::optional<int>) {
  PlayOnce(source, buffer, Series.front());
}

void AudioPieceChooseRandom::Play(AudioSource& source, Buffer& buffer, std::optional<int>) {
  const int index = GlobalRandomManager::RandNumber(0, static_cast<int>(Series.size()));
  PlayOnce(source, buffer, Series[index]);
}

void AudioPieceChooseFromSeries::Play(AudioSource& source, Buffer& buffer, std::optional<int> options) {
  if (!options) return;
  // Numbers out of range select the nearest end: with three sounds, 7 plays the last and -1 the
  // first.
  PlayOnce(source, buffer, Series[std::clamp(*options, 0, static_cast<int>(Series.size()) - 1)]);
}

void AudioPieceCrossFadedLoop::Play(AudioSource& source, Buffer&, std::optional<int>) {
  source.IsLooping = true;
  if (DoesCrossFade) {
    if (BaseAudioManager* manager = BaseAudioManager::Instance()) {
      manager->StartMusicCrossFade(Series.front().Asset, SourceType);
    }
    return;
  }
  source.Clip = Series.front().Asset;
  source.Play();
}

void AudioPieceGroupSeries::Play(AudioSource& source, Buffer&, std::optional<int>) {
  float offset = 0;
  for (const AudioAsset& asset : Series) {
    // In sequence, `Delay` counts before each sound. With a `Delay` of 1 and a first clip of 2
    // seconds, the sounds start at 1 and 1 + 2 + 1 = 4.
    const float delay = offset + GetDelayForAsset(asset);
    PlayClip(source, asset.Asset, delay);
    offset = delay + (IsSimultaneous ? 0 : asset.Asset->Length());
  }
}

namespace {

/// Copies the series, because its pack may be unloaded during playback.
Routine PlayInCircles(AudioPieceRandomLoopedGroupSeries piece, Handle<AudioSource> source) {
  std::shared_ptr<AudioClip> previous;
  int last = -1;
  // Ends as soon as the source holds a clip that wasn't started here. The first round skips this
  // test, because nothing has been started yet.
  for (bool isFirst = true; source && (isFirst || source->Clip == previous); isFirst = false) {
    last = piece.GetNumber(last, static_cast<int>(piece.Series.size()));
    const AudioAsset& next = piece.Series[last];
    BaseAudioManager* manager = BaseAudioManager::Instance();
    manager->StartMusicCrossFade(next.Asset, piece.SourceType);
    previous = next.Asset;
    if (!isFirst) co_await Seconds(next.DelayBeforePlay + piece.Delay);
    co_await Seconds(next.Asset->Length());
    // The change of music may have replaced the source.
    source = &manager->GetPlayer(piece.SourceType);
    source->IsMuted = BaseAudioManager::GetMuteSettingForType(piece.SourceType);
  }
}

}  // namespace

// A single sound has to be allowed to repeat, or the loop would never end. The initial `last` of
// -1 excludes nothing.
int AudioPieceRandomLoopedGroupSeries::GetNumber(int last, int count) const {
  int number = GlobalRandomManager::RandNumber(0, count);
  while (count > 1 && number == last) number = GlobalRandomManager::RandNumber(0, count);
  return number;
}

void AudioPieceRandomLoopedGroupSeries::Play(AudioSource& source, Buffer&, std::optional<int>) {
  source.IsLooping = false;
  if (BaseAudioManager* manager = BaseAudioManager::Instance())
    manager->StartRoutine(PlayInCircles(*this, &source));
}
