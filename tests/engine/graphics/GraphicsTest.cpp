/*
 * Runs a whole engine without a display and checks screenshots, batches and particle counts. The
 * fixture writes its art and settings first, then starts the engine, adds Graphics and creates a
 * camera. Tests add components to objects, run frames and only then read pixels, because a change
 * shows up in the next frame drawn. With the fixed time of 0.1 seconds per frame, the number of
 * frames also sets the time that passes for particles.
 */
#include "engine/graphics/Graphics.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "TestFolder.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Trail.h"
#include "engine/resources/Resources.h"

namespace {

namespace fs = std::filesystem;

/// An engine without a display, with a screen of 54 by 96 points and a small data folder of its own.
class GraphicsTest : public testing::Test {
 protected:
  GraphicsTest() {
    fs::create_directories(Folder / "art");
    fs::create_directories(Folder / "settings");
    Write("settings/graphics.json", R"({"Layers": ["Default", "Front"]})");
    Write("art/red.svg",
          "<svg xmlns='http://www.w3.org/2000/svg' width='100' height='100'>"
          "<rect width='100' height='100' fill='#ff0000'/></svg>");
    Write("art/broken.svg", "<svg");
    EngineOptions options;
    options.DataFolder = Folder.string();
    options.PersistentFolder = Folder.string();
    options.IsHeadless = true;
    options.FixedFrameTime = 0.1f;
    options.ScreenSize = {54, 96};
    Game = std::make_unique<Engine>(options);
    Drawn = &Game->AddService<Graphics>(*Game);
    Eye = &Game->Create("Camera").AddComponent<Camera>();
  }
  void Write(const std::string& file, const std::string& text) const { std::ofstream(Folder / file) << text; }
  // The row length of 54 is that of the starting screen, so this doesn't work after a change of
  // size. Rows count from the top.
  uint32_t PixelAt(int x, int y) const { return Drawn->Screenshot().Pixels[static_cast<size_t>(y) * 54 + x]; }

  std::unique_ptr<Engine> Game;
  Graphics* Drawn = nullptr;
  Camera* Eye = nullptr;
  const fs::path Folder = MakeTestFolder();
};

constexpr uint32_t RedPixel = 0xff0000ff, BlackPixel = 0xff000000;

}  // namespace

TEST_F(GraphicsTest, SpritesStandWhereTheCameraSeesThem) {
  EngineObject& object = Game->Create("Piece");
  auto& sprite = object.AddComponent<SpriteRenderer>();
  sprite.Sprite = Game->GetResources().Load<Sprite>("red");
  object.GetTransform().SetPosition({1, 2});
  Game->RunFrame();
  // A world unit has ten points; the sprite is one unit wide, with its middle at (37, 28) from the top left.
  EXPECT_EQ(PixelAt(37, 28), RedPixel);
  EXPECT_EQ(PixelAt(33, 24), RedPixel);
  EXPECT_EQ(PixelAt(27, 48), BlackPixel);
  // Screen points count from the bottom, unlike pixels: 96 - 28 = 68.
  EXPECT_NEAR(Eye->ScreenToWorld({37, 68}).Y, 2, 1e-4f);
  EXPECT_NEAR(Eye->WorldToScreen({1, 2}).X, 37, 1e-4f);

  object.SetActive(false);
  Game->RunFrame();
  EXPECT_EQ(PixelAt(37, 28), BlackPixel);

  // A damaged drawing is replaced by a visible placeholder, and a missing one causes no failure.
  sprite.Sprite = Game->GetResources().Load<Sprite>("broken");
  ASSERT_TRUE(sprite.Sprite);
  object.SetActive(true);
  Game->Create("Other").AddComponent<SpriteRenderer>().Sprite =
      Game->GetResources().Load<Sprite>("no-such-drawing");
  Game->RunFrame();
  EXPECT_NE(PixelAt(37, 28), BlackPixel);
}

TEST_F(GraphicsTest, LightAddsUpWhenStretched) {
  const auto red = Game->GetResources().Load<Sprite>("red");
  // A copy, so that the border doesn't change the shared sprite. Both the plain and the bordered
  // way of stretching have to add light.
  const auto bordered = std::make_shared<Sprite>(*red);
  bordered->Border = {10, 10, 10, 10};
  Eye->Background = {0, 0, 1, 1};
  auto& light = Game->Create("Light").AddComponent<SpriteRenderer>();
  light.Size = {2, 2};
  light.IsLight = true;
  for (const auto& sprite : {red, bordered}) {
    light.Sprite = sprite;
    Game->RunFrame();
    // Red light on the blue background gives magenta; covering it would give plain red.
    EXPECT_EQ(PixelAt(27, 48), 0xffff00ff);
  }
}

TEST_F(GraphicsTest, ALargePictureIsSmoothWhenDrawnSmall) {
  // Columns of pixels, alternately black and white.
  Image stripes{64, 64, {}};
  // The width is even, so the parity of i is that of the column.
  for (int i = 0; i < 64 * 64; ++i) stripes.Pixels.push_back(i % 2 ? 0xffffffffu : 0xff000000u);
  const fs::path file = Folder / "stripes.png";
  ASSERT_TRUE(stripes.SavePng(file));
  std::ifstream saved(file, std::ios::binary);
  const std::string bytes(std::istreambuf_iterator<char>(saved), {});
  auto& picture = Game->Create("Picture").AddComponent<SpriteRenderer>();
  picture.Sprite = Drawn->DecodeSprite(bytes);
  ASSERT_TRUE(picture.Sprite);
  picture.Size = {1, 1};
  Game->RunFrame();
  // At ten pixels for 64 columns, each pixel covers about six stripes and should come out near the
  // mean of 0 and 255. Picking single columns would give black or white.
  for (int x = 24; x < 30; ++x) EXPECT_NEAR(PixelAt(x, 48) & 255, 128, 2) << x;
}

TEST_F(GraphicsTest, ArtIsDrawnFinerForALargerWindow) {
  const auto sprite = Game->GetResources().Load<Sprite>("red");
  const float before = sprite->U1 - sprite->U0;
  Game->Create("Piece").AddComponent<SpriteRenderer>().Sprite = sprite;
  Game->SetScreenSize({540, 960});
  Game->Run(40);
  // The sprite is updated in place: it now takes twice the width on its page, so the renderer
  // needs no new one.
  EXPECT_FLOAT_EQ(sprite->U1 - sprite->U0, 2 * before);
  EXPECT_EQ(Drawn->Screenshot().Pixels[480 * 540 + 270], RedPixel);
  // A unit now has 100 points, so the sprite spans 220 to 320 and 215 lies just to its left.
  EXPECT_EQ(Drawn->Screenshot().Pixels[480 * 540 + 215], BlackPixel);
}

TEST_F(GraphicsTest, PiecesCombineIntoOneMesh) {
  const auto piece = Mesh::FromSprite(*Game->GetResources().Load<Sprite>("red"));
  auto grid = std::make_shared<Mesh>();
  for (int i = -1; i <= 1; ++i)
    grid->Append(*piece, Affine::Of({static_cast<float>(i) * 1.5f, 0}, 0, {1, 1}));
  Game->Create("Grid").AddComponent<MeshRenderer>().SetMesh(grid);
  Game->RunFrame();
  EXPECT_EQ(Drawn->LastFrame().Batches().size(), 1u);
  EXPECT_EQ(PixelAt(12, 48), RedPixel);
  EXPECT_EQ(PixelAt(19, 48), BlackPixel);
  EXPECT_EQ(PixelAt(27, 48), RedPixel);
  EXPECT_EQ(PixelAt(42, 48), RedPixel);
}

TEST_F(GraphicsTest, ParticlesLiveTheirRound) {
  auto& particles = Game->Create("Sparks").AddComponent<ParticleSystem>();
  particles.Duration = 1;
  particles.Rate = 20;
  particles.Burst = 5;
  particles.Lifetime = {0.45f, 0.45f};
  Game->RunFrame();
  // The burst of 5 plus 20 * 0.1 = 2 from the rate.
  EXPECT_EQ(particles.ParticleCount(), 7u);
  particles.SetEmission(false);
  Game->Run(5);
  // Half a second has passed, longer than the lifetime of 0.45, but only 0.6 of the round's 1
  // second is over.
  EXPECT_EQ(particles.ParticleCount(), 0u);
  EXPECT_TRUE(particles.IsAlive()) << "the round isn't over";
  particles.SetEmission(true);
  Game->Run(1);
  // Only the rate adds particles here, as the burst belongs to the start of the round.
  EXPECT_EQ(particles.ParticleCount(), 2u);
  particles.Pause();
  Game->Run(20);
  EXPECT_EQ(particles.ParticleCount(), 2u);
  particles.Play();
  Game->Run(10);
  // The round ends after three more frames and its last particles die within 0.45 seconds, well
  // before the ten frames are over. Playing again then starts a new round, with its burst.
  EXPECT_FALSE(particles.IsAlive());
  particles.Play();
  Game->Run(1);
  EXPECT_EQ(particles.ParticleCount(), 7u);
}

TEST_F(GraphicsTest, EachCycleOfParticlesHasOneBurst) {
  // A duration of one frame, so that each frame ends a cycle, and a duration of 0, which has no cycles.
  for (const auto& [duration, expected] : {std::pair(0.1f, 5u), std::pair(0.0f, 1u)}) {
    auto& particles = Game->Create("Sparks").AddComponent<ParticleSystem>();
    particles.IsLooping = true;
    particles.Duration = duration;
    particles.Rate = 0;
    particles.Burst = 1;
    particles.Lifetime = {9, 9};
    Game->Run(4);
    EXPECT_EQ(particles.ParticleCount(), expected) << duration;
  }
}
