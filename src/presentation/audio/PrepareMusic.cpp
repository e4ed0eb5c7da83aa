/*
 * Finds the piece of the audio id through the manager and passes the clips of its series to the
 * audio output.
 */
#include "presentation/audio/PrepareMusic.h"

#include "engine/audio/AudioOutput.h"
#include "engine/core/Engine.h"
#include "presentation/audio/BaseAudioManager.h"

void PrepareMusic(const std::string& audioID) {
  const BaseAudioManager* manager = BaseAudioManager::Instance();
  const AudioPiece* piece = manager ? manager->GetAudioPiece(audioID) : nullptr;
  // Muted music is skipped to save the decoding.
  if (!piece || BaseAudioManager::GetMuteSettingForType(piece->SourceType)) return;
  auto* output = manager->GetEngine().GetService<AudioOutput>();
  if (!output) return;
  for (const AudioAsset& asset : piece->Series) {
    if (asset.Asset) output->Prepare(*asset.Asset);
  }
}
