#pragma once

#include "framework/core/OrderedMap.h"
#include "presentation/audio/AudioPiece.h"
#include "presentation/scenes/BaseLoadedContent.h"

/// Sounds of a part of the game by audio id, defined in the pack's template.
class BaseAudioContentPack : public BaseLoadedContent {
 public:
  struct AudioInfoForEditor : Describable {
    std::vector<AudioAsset> AssetList;
    std::string AudioIDString;
    ::AudioType AudioType = ::AudioType::SinglePlay;
    bool DoesOverrideVolume = false;
    float OverrideVolumeValue = 0;
    float DelayBeforePlay = 0;
    float MusicDuckSeconds = 0;
    /// Kind of source, such as "sfx".
    std::string AudioSourceName;
    void Describe(Fields& fields) override;
  };

  std::vector<AudioInfoForEditor> AudioConfig;

  void Describe(Fields& fields) override { fields("AudioConfig", AudioConfig); }
  void OnLoad(DynamicPrefabLoader::Content& content, const DynamicPrefabLoader::StateTest& active,
              const DynamicPrefabLoader::CleanAction& cleanAsset) override;
  AudioPiece* GetAudioPiece(const std::string& audioID) const;

 private:
  void ProcessAudioInfoIntoAudioPieces();
  OrderedMap<std::string, std::shared_ptr<AudioPiece>> _audioPiecesById;
};

/// This game's pack.
class AudioContentPack : public BaseAudioContentPack {
 public:
  static constexpr const char* ClassName = "AudioContentPack";
};
