/*
 * Plays the same short film twice, the second time after an explicit Prepare, and compares the
 * brightness of its first four pictures to show that both runs begin at the same one.
 */
#include "engine/video/VideoPlayer.h"

#include <numeric>

#include "ShippedData.h"
#include "engine/StandardParts.h"
#include "engine/graphics/Texture.h"
#include "engine/resources/Resources.h"

TEST(VideoPlayer, APreparedVideoStartsAtItsBeginning) {
  Engine engine(WithShippedData(1 / 24.0f));
  AddStandardParts(engine);
  const auto film = engine.GetResources().Load<VideoClip>("intro");
  ASSERT_TRUE(film);
  // Returns the brightness of the first pictures. The video begins with a fade from white.
  const auto play = [&] {
    EngineObject& object = engine.Create("Film");
    object.MakeRect();
    // The object stays inactive until the film is set, so the player already has its film when it
    // becomes active.
    object.SetActive(false);
    auto& player = object.AddComponent<VideoPlayer>();
    player.Film = film;
    object.SetActive(true);
    std::vector<uint64_t> pictures;
    for (int frame = 0; frame < 4; ++frame) {
      // Read before the frame runs, so the first entry is the picture shown right after
      // activation.
      const Texture& page = *player.Sprite->Page;
      const uint32_t* pixels = page.Pixels();
      pictures.push_back(std::accumulate(pixels, pixels + page.Width() * page.Height(), uint64_t{0},
                                         [](uint64_t sum, uint32_t pixel) { return sum + (pixel & 255); }));
      engine.RunFrame();
    }
    object.Destroy();
    return pictures;
  };
  const auto pictures = play();
  EXPECT_GT(pictures[0], pictures[3]);
  film->Prepare();
  EXPECT_EQ(play(), pictures);
}
