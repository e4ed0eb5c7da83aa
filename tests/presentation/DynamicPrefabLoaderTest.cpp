/*
 * Checks when a prefab loader creates, keeps and removes the objects of its packs as scenes
 * change, and how a scene's callbacks wait for it. The fixture collects packs in a list which the
 * loaders read through a callback, and a scene counts as entered once GoTo has loaded it and added
 * a scene controller. One test loads at once, the other over several frames.
 */
#include "engine/EngineFixture.h"
#include "engine/core/Scenes.h"
#include "presentation/scenes/BaseSceneContentLoader.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

namespace {

class TestScene : public BaseSceneContentLoader {
 public:
  const char* GetClassName() const override { return "TestScene"; }
};

class DynamicPrefabLoaderTest : public EngineTest {
 protected:
  using Loader = DynamicPrefabLoader;

  DynamicPrefabLoaderTest() {
    Write("templates/packs/a.json", R"({"Name": "A"})");
    Write("templates/packs/b.json", R"({"Name": "B"})");
    for (const char* name : {"Map", "Level"}) Write(std::string("scenes/") + name + ".json", "{}");
    Parent = &Game->Create("Packs");
    // The parent outlives the scenes, so an object below it disappears only if the loader removes
    // it.
    Parent->KeepAcrossScenes();
  }
  // The path is appended to the prefix: "a" becomes "packs/a", which is templates/packs/a.json.
  // The returned pack is shared with the list, so a test can still change it before the loader
  // starts.
  std::shared_ptr<Loader::Pack> Add(const std::string& path, std::vector<std::string> scenes) {
    auto content = std::make_shared<Loader::Content>();
    content->Path = path;
    content->Parent = Parent;
    content->WillInstantiatePrefabOnLoad = true;
    auto pack = std::make_shared<Loader::Pack>();
    pack->PathPrefix = "packs/";
    pack->EnabledScenes = std::move(scenes);
    pack->Contents = {content};
    Packs.push_back(pack);
    return pack;
  }
  void GoTo(const char* scene) {
    Game->GetScenes().Load(scene);
    Game->Create("Controller").AddComponent<TestScene>();
  }

  EngineObject* Parent;
  Loader::PackList Packs;
};

}  // namespace

TEST_F(DynamicPrefabLoaderTest, FollowsTheScenes) {
  Add("a", {"Map"});
  auto all = Add("b", {"_global_"});
  Packs[0]->Contents[0]->WillHoldOntoPrefabs = true;
  // The parent gets only two children, so position 7 ends up as the last index, 1.
  all->Contents[0]->OverridePositionInContainer = 7;
  // Renaming the object shows that the hook ran. Lookups by key still use the path "b", not the
  // object's name.
  all->CleanAsset = [](EngineObject& made) { made.Name = "clean"; };
  GoTo("Map");
  Loader loader([this] { return Packs; }, nullptr, "Test", true);
  loader.WillUnloadAssets = [] { return true; };
  EXPECT_FALSE(Parent->Find("A"));
  loader.Start();
  EXPECT_TRUE(loader.IsLoaded() && Parent->Find("A"));
  EngineObject* global = all->GetAssetByKey("b");
  ASSERT_TRUE(global);
  EXPECT_EQ(Parent->Find("clean"), global);
  EXPECT_EQ(global->SiblingIndex(), 1);
  EXPECT_EQ(all->GetAssetByKey("a"), nullptr);

  GoTo("Level");
  EXPECT_FALSE(Parent->Find("A"));
  // Holding onto prefabs keeps the loaded template when the scene is left, although the object
  // made from it is gone.
  EXPECT_TRUE(Packs[0]->Contents[0]->Prefab);
  // The pack for all scenes keeps the very same object through the change instead of making a new
  // one.
  EXPECT_EQ(all->GetAssetByKey("b"), global);
  GoTo("Map");
  EXPECT_TRUE(Parent->Find("A"));
}

TEST_F(DynamicPrefabLoaderTest, TheSceneWaitsForWhatLoadsOverFrames) {
  Add("a", {"Map"});
  // No template exists for this path. The wait must end all the same.
  Add("missing", {"Map"});
  GoTo("Map");
  // A loader that was registered but never started must not block the scene.
  Loader idle([this] { return Packs; }, nullptr, "Idle", true);
  bool isTransitioning = false;
  Loader loader([this] { return Packs; }, nullptr, "Test", true);
  loader.WillLoadAsync = [&] { return !isTransitioning; };
  loader.Start();

  int waited = 0, onLoad = 0;
  BaseSceneContentLoader::WaitOnDynamicPrefabs([&] { ++waited; });
  EXPECT_EQ(waited, 0);
  EXPECT_FALSE(Parent->Find("A"));
  // A transition that begins during the loading must not stop it forever.
  isTransitioning = true;
  for (int i = 0; i < 5; ++i) Game->RunFrame();
  EXPECT_EQ(waited, 1);
  EXPECT_TRUE(Parent->Find("A"));

  // With nothing left to load, the callback runs within the call.
  BaseSceneContentLoader::WaitOnDynamicPrefabs([&] { ++waited; });
  EXPECT_EQ(waited, 2);
  // Unlike the wait above, this callback runs in the next frame even when everything is loaded.
  BaseSceneContentLoader::DoOnLoadOfScene([&] { ++onLoad; });
  EXPECT_EQ(onLoad, 0);
  Game->RunFrame();
  EXPECT_EQ(onLoad, 1);
}
