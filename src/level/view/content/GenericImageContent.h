#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/graphics/Sprite.h"
#include "engine/utilities/SerializedDictionary.h"

/// Pictures by name.
class GenericImageContent : public Component {
 public:
  SerializedSpriteDictionary Sprites;

  void Describe(Fields& fields) override { fields("Sprites", Sprites); }
  /// Returns null if there is none.
  std::shared_ptr<Sprite> GetArtForIdentifier(const std::string& key) const { return Sprites.Get(key); }
};

/// Backgrounds by the id of the level's setup.
class LevelBackgroundContent : public GenericImageContent {
 public:
  static constexpr const char* ClassName = "LevelBackgroundContent";
};

/// Pictures for the objective's banner, by the id of the level's setup.
class LevelObjectiveBannerContent : public Component {
 public:
  static constexpr const char* ClassName = "LevelObjectiveBannerContent";
  SerializedSpriteDictionary ModeSprites;

  void Describe(Fields& fields) override { fields("ModeSprites", ModeSprites); }
  std::shared_ptr<Sprite> GetModeArtForModeIdentifier(const std::string& key) const {
    return ModeSprites.Get(key);
  }
};

/// Icons of the stage's characters, by character id.
class SpriteCharacterContent : public Component {
 public:
  static constexpr const char* ClassName = "SpriteCharacterContent";
  SerializedSpriteDictionary Links;

  void Describe(Fields& fields) override { fields("Links", Links); }
  std::shared_ptr<Sprite> GetSpriteForCharacterId(const std::string& id) const { return Links.Get(id); }
  void AddLink(const std::string& id, std::shared_ptr<Sprite> icon) { Links.Set(id, std::move(icon)); }
  void RemoveLink(const std::string& id) { Links.Remove(id); }
};

/// Groups of pictures by name.
class SpriteGroupContent : public Component {
 public:
  static constexpr const char* ClassName = "SpriteGroupContent";
  using SpriteList = std::vector<std::shared_ptr<Sprite>>;
  SerializedDictionary<SpriteList> Links;

  void Describe(Fields& fields) override { fields("Links", Links); }
  SpriteList GetSpritesForId(const std::string& id) const { return Links.Get(id); }
  /// Ignores null pictures.
  void AddLink(const std::string& id, SpriteList icons) {
    std::erase(icons, nullptr);
    Links.Set(id, std::move(icons));
  }
  void RemoveLink(const std::string& id) { Links.Remove(id); }
};
