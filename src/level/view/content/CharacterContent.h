/*
 * Holds the stage characters' skeletons and skins and finds them by id. Data is the serialized
 * list; ReloadSets indexes it into a map, and the getters build that map on first use if it isn't
 * there yet. Later changes to Data show up only after another ReloadSets.
 */
#pragma once

#include "engine/skeleton/SkeletonData.h"
#include "level/view/content/ContentAccessor.h"

/// A character for the stage.
struct CharacterData {
  std::string Id;
  std::shared_ptr<SkeletonData> Skeleton;
  std::vector<std::string> SkinOptions;

  void Describe(Fields& fields) {
    fields("Id", Id);
    fields("Skeleton", Skeleton);
    fields("SkinOptions", SkinOptions);
  }
};

/// Characters by id.
class CharacterContent : public PrefabContent {
 public:
  static constexpr const char* ClassName = "CharacterContent";
  using CharacterMap = OrderedMap<std::string, CharacterData>;

  std::vector<CharacterData> Data;

  void Describe(Fields& fields) override { fields("Data", Data); }
  // An empty list still counts as available once it has been indexed, as the optional then holds
  // an empty map.
  bool IsDataAvailable() const override { return _content.has_value(); }
  void LoadInstance() override {}
  /// Throws if an id is used twice.
  void ReloadSets() override {
    // Built aside, so that a duplicate id throws before the current map is touched.
    CharacterMap content;
    for (const CharacterData& character : Data) {
      if (!content.Add(character.Id, character))
        throw std::runtime_error("two characters have the id \"" + character.Id + "\"");
    }
    _content = std::move(content);
  }
  const CharacterMap& GetContent() {
    if (!_content) ReloadSets();
    return *_content;
  }
  std::shared_ptr<SkeletonData> GetSkeletonById(const std::string& id) {
    const CharacterData* character = GetContent().Find(id);
    return character ? character->Skeleton : nullptr;
  }
  std::vector<std::string> GetAllCharacterIds() { return GetContent().Keys(); }
  std::vector<std::string> GetAllSkinsById(const std::string& id) {
    const CharacterData* character = GetContent().Find(id);
    return character ? character->SkinOptions : std::vector<std::string>();
  }

 private:
  std::optional<CharacterMap> _content;
};
