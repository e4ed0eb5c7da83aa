/*
 * Turns the rows of an audio pack into playable pieces when the pack is loaded, and finds them by
 * audio id. The type in a row selects the subclass of `AudioPiece`, and the other columns fill the
 * fields that all pieces share. Rows without an id, a clip or a valid type give no piece.
 */
#include "presentation/audio/BaseAudioContentPack.h"

#include "framework/core/Log.h"

namespace {

const Logger logger("BaseAudioContentPack");

std::shared_ptr<AudioPiece> MakePiece(AudioType type) {
  switch (type) {
    case AudioType::SingleLooping:
      return std::make_shared<AudioPieceCrossFadedLoop>(true);
    case AudioType::SingleLoopingNoFade:
      return std::make_shared<AudioPieceCrossFadedLoop>(false);
    case AudioType::SinglePlay:
      return std::make_shared<AudioPieceSinglePlay>();
    case AudioType::PickOneRandom:
      return std::make_shared<AudioPieceChooseRandom>();
    case AudioType::PickOneByNumber:
      return std::make_shared<AudioPieceChooseFromSeries>();
    case AudioType::SeriesSequential:
      return std::make_shared<AudioPieceGroupSeries>(false);
    case AudioType::SeriesSimultaneous:
      return std::make_shared<AudioPieceGroupSeries>(true);
    case AudioType::SeriesLooping:
      return std::make_shared<AudioPieceRandomLoopedGroupSeries>();
    // Covers `Invalid0`, `Invalid1` and numbers outside the enum. The caller skips such rows.
    default:
      return nullptr;
  }
}

}  // namespace

void BaseAudioContentPack::AudioInfoForEditor::Describe(Fields& fields) {
  fields("AssetList", AssetList);
  fields("AudioIDString", AudioIDString);
  fields("AudioType", AudioType);
  fields("DoesOverrideVolume", DoesOverrideVolume);
  fields("OverrideVolumeValue", OverrideVolumeValue);
  fields("DelayBeforePlay", DelayBeforePlay);
  fields("MusicDuckSeconds", MusicDuckSeconds);
  fields("AudioSourceName", AudioSourceName);
}

void BaseAudioContentPack::OnLoad(DynamicPrefabLoader::Content&, const DynamicPrefabLoader::StateTest&,
                                  const DynamicPrefabLoader::CleanAction&) {
  ProcessAudioInfoIntoAudioPieces();
  // Set last, so that the pieces exist once the pack counts as loaded.
  IsLoaded = true;
}

void BaseAudioContentPack::ProcessAudioInfoIntoAudioPieces() {
  for (const AudioInfoForEditor& row : AudioConfig) {
    // The first usable row of an id wins. This also keeps existing pieces if the rows are
    // processed again.
    if (row.AudioIDString.empty() || _audioPiecesById.Contains(row.AudioIDString)) continue;
    std::vector<AudioAsset> assets = row.AssetList;
    // Playback uses the clips without a test. Removing an entry shifts the later ones: if the
    // second of three is empty, the third gets index 1 for `PickOneByNumber`.
    std::erase_if(assets, [](const AudioAsset& asset) { return !asset.Asset; });
    if (assets.empty()) continue;
    const std::shared_ptr<AudioPiece> piece = MakePiece(row.AudioType);
    if (!piece) {
      logger.Warn("Missing Audio: {}", row.AudioIDString);
      continue;
    }
    piece->AudioID = row.AudioIDString;
    piece->Series = std::move(assets);
    piece->SourceType = row.AudioSourceName;
    // Otherwise the volume stays at -1, the normal one.
    if (row.DoesOverrideVolume) piece->OverrideVolume = row.OverrideVolumeValue;
    piece->Delay = row.DelayBeforePlay;
    piece->MusicDuckSeconds = row.MusicDuckSeconds;
    _audioPiecesById.Set(row.AudioIDString, piece);
  }
}

AudioPiece* BaseAudioContentPack::GetAudioPiece(const std::string& audioID) const {
  // The map keeps ownership, so the pointer must not outlive its entry.
  return _audioPiecesById.Get(audioID).get();
}
