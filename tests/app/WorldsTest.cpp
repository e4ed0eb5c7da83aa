/*
 * Opens the map of the shipped game and checks, world by world, that the painting, the theme's
 * scenery and sounds, the bosses and their pictures agree with the catalogue. The test at the end
 * drives the fixture's helpers, which make copies of real templates on the game's canvas and
 * measure or search them. The map must be open before the helpers run, because several look up
 * components of the running scene. An ASSERT inside a helper ends only that helper, so a single
 * run can list the gaps of several worlds.
 */
#include "MapPlayer.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "engine/skeleton/SkeletonData.h"
#include "engine/widgets/Canvas.h"
#include "framework/core/Services.h"
#include "framework/resources/TextResources.h"
#include "level/rules/boss/BossProfile.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/view/content/GenericImageContent.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioContentPack.h"
#include "presentation/skeletons/SpineAnimationContent.h"
#include "presentation/views/ThemePicture.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/NavigatorView.h"
#include "ui/drawer/WorldNavigatorWindow.h"
#include "ui/map/BadgesHudView.h"
#include "ui/map/MapViewForTwoD.h"
#include "ui/map/SagaMapWorldView.h"

namespace {

/// Checks the data that each shipped world needs beside its levels. Without this data the game continues, but
/// pictures, sounds or features are missing.
class Worlds : public MapPlayer {
 protected:
  /// Instantiates a template of the shipped game and returns its component of type T.
  template <class T>
  T& Make(const std::string& name) {
    EngineObject& screen = Game->FindComponent<Canvas>()->Object();
    // The copy is a child of the canvas, so its WorldRect can be compared with those of the HUD.
    // Every call makes a new copy, even for a name used before.
    auto* made = Game->GetResources().Load<ObjectTemplate>(name)->Instantiate(&screen).GetComponent<T>();
    // ASSERT macros need a void function, so a missing component is reported by an exception,
    // which ends the whole test.
    if (!made) throw std::runtime_error(name + " has changed");
    return *made;
  }
  void CheckMap(const KQWorldProfile& world) {
    const std::string key = MapViewForTwoD::WORLD + std::to_string(world.NumberId);
    const std::string painting = Game->FindComponent<MapViewForTwoD>()->WorldViewPaths.Get(key);
    ASSERT_NE(painting, "") << "2DMapScene.json doesn't name the painting of " << key;
    size_t nodes = 0, shops = 0;
    // The places are spread over the sections of the painting, so only the sums can match the
    // profile: sections with 10 and 12 places need a world of 22 nodes.
    for (const auto& section : Make<SagaMapWorldView>(painting).SectionViewList) {
      nodes += section->NodePlacementTransforms.size();
      shops += section->ShopNodePlacementTransforms.size();
    }
    EXPECT_EQ(nodes, world.Nodes.size()) << "places beside the road of " << painting;
    EXPECT_EQ(shops, world.Shops.size()) << "places for shops in " << painting;
    CheckColumns(Make<SagaMapWorldView>(painting));
    const auto& pictures = Make<WorldNavigatorWindow>("drawer/worlds").WorldImages;
    // More pictures than worlds are fine, but world 4 needs a list of at least four.
    EXPECT_GE(pictures.size(), static_cast<size_t>(world.NumberId)) << "WorldImages in drawer/worlds.json";
  }
  /// The map scrolls vertically, so buttons of the HUD can't cover places in other columns.
  void CheckColumns(const SagaMapWorldView& map) {
    const auto bounds = [&](const char* button, EngineObject& place) {
      // Puts a real button on the place, because the place alone doesn't tell how wide the button
      // is.
      return Game->GetResources().Load<ObjectTemplate>(button)->Instantiate(&place).GetRect()->WorldRect();
    };
    std::map<std::string, Rect> hud = {
        {"the drawer's tabs", Game->FindComponent<DrawerView>()->Nav->GetRect()->WorldRect()}};
    for (const auto& [name, place] : Game->FindComponent<BadgesHudView>()->BadgeLocations)
      hud["the badge " + name] = bounds("map/badge", *place);
    const auto check = [&](const char* what, const Rect& place) {
      // Two rectangles that merely touch pass: a place that ends at x = 180 may stand beside a
      // button that begins at 180.
      for (const auto& [name, button] : hud)
        EXPECT_TRUE(place.Right() <= button.X || button.Right() <= place.X) << name << " may cover " << what;
    };
    for (const auto& section : map.SectionViewList) {
      for (const auto& mark : section->NodePlacementTransforms)
        check("a level", bounds("map/level-node", mark->Object()));
      for (const auto& mark : section->ShopNodePlacementTransforms)
        check("a shop", bounds("map/shop-node", mark->Object()));
      if (const auto& sign = section->OptionalComingSoonSign)
        check("the sign at the end", sign->GetRect()->WorldRect());
    }
  }
  void CheckTheme(const std::string& theme) {
    EXPECT_TRUE(Game->GetResources().Find<ObjectTemplate>("level/scenery/" + theme))
        << "no scenery behind the levels: level/scenery/" << theme;
    const auto& sounds = Make<AudioContentPack>("audio/game-sounds").AudioConfig;
    // The id of a theme's sound is one of these prefixes followed directly by the theme's name.
    for (const char* kind : {AudioConstants::MUS_MAP_LOOP_PER, AudioConstants::MUS_TRUCK_ONE_PER,
                             AudioConstants::AMB_MAP_LOOP_PER, AudioConstants::AMB_MAP_ONE_PER}) {
      EXPECT_TRUE(
          std::ranges::any_of(sounds, [&](const auto& row) { return row.AudioIDString == kind + theme; }))
          << "game-sounds.json has no " << kind << theme;
    }
  }
  /// The bosses of the world's levels, by the names of their presets.
  static std::set<std::string> FindBosses(const KQWorldProfile& world) {
    const KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
    std::set<std::string> bosses;
    for (const auto& node : world.Nodes) {
      // A node can stand for several levels, and the cast gives null for those that aren't boss
      // levels.
      for (const std::string& id : node->GetUniqueIds()) {
        const auto level = std::dynamic_pointer_cast<const BossModeSessionProfile>(
            catalogue.MakeLevelProfile(id, catalogue.BuildMini(id)->Setup));
        if (level) bosses.insert(level->Boss->CharacterName);
      }
    }
    return bosses;
  }
  void CheckBoss(const std::string& name) {
    // Follows the boss from preset to character, from there to rig and skin, and at last to the
    // portrait. Each ASSERT stands before the first use of the pointer it checks.
    const auto presets = std::dynamic_pointer_cast<const KQRequiredLevelDataProfile>(
        KQGlobalProfileParser().Import(TextResources::Load("Data/Presets/RequiredGlobalPresets").value()));
    const auto preset = presets->CustomerPresets.GetCustomerByName(name);
    ASSERT_TRUE(preset) << "RequiredGlobalPresets.json has no preset for the boss " << name;
    const std::string& character = preset->CharacterName;
    EXPECT_THAT(presets->CharacterOptions, testing::Contains(character));
    auto& rigs = Make<SpineAnimationCharacterContent>("level/character-animations");
    const auto looks = rigs.GetInfoForCharacterName(character);
    ASSERT_TRUE(looks) << "Characters.json has no " << character;
    const auto rig = rigs.GetRigById(looks->Identifier.AssetIdentifier, false);
    ASSERT_TRUE(rig) << character;
    EXPECT_TRUE(rig->HasSkin(looks->Identifier.SkinIdentifier)) << "no skin in the rig for " << character;
    EXPECT_TRUE(Make<SpriteCharacterContent>("level/character-animations").GetSpriteForCharacterId(character))
        << "no portrait in character-animations.json for " << character;
  }
};

}  // namespace

TEST_F(Worlds, LackNothing) {
  ASSERT_TRUE(OpenMap());
  const auto road = Services::Need<UniverseAccessor>().GetManager().GetUniverse();
  // Filled by world 1, which must therefore precede the others in the list; bosses of later worlds
  // are compared with it.
  std::set<std::string> usual;
  for (const auto& one : road->Worlds) {
    const auto& world = dynamic_cast<const KQWorldProfile&>(*one);
    SCOPED_TRACE(world.Description);
    CheckMap(world);
    CheckTheme(world.ThemeName);
    const std::set<std::string> bosses = FindBosses(world);
    for (const std::string& boss : bosses) CheckBoss(boss);
    // Popups and the map show the first world's boss for every theme without its own pictures.
    if (world.NumberId == 1) usual = bosses;
    const auto boss = Game->GetResources().Find<Sprite>("gates/boss");
    // Find returns the given sprite itself if the theme has no picture of its own. So a world with
    // the bosses of world 1 must yield the same sprite, and a world with others must yield a
    // different one.
    EXPECT_EQ(ThemePicture::Find(boss, world.ThemeName) != boss, bosses != usual)
        << "OF_THEMES in tools/art/boss.py says whose pictures the theme " << world.ThemeName << " has";
  }
}
