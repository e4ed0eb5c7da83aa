/*
 * Checks the drawing code down to single pixels, without a window. Shapes and letters go into a
 * DrawList between Begin and Finish; Finish has to come before the batches or indices are read or
 * the list is painted. PaintImage turns a finished list into an image, which also serves as the
 * yardstick for the ImagePainter that repaints only changed areas. The FramePace tests use a clock
 * of their own, and the text tests read the placed letters directly, so they depend on the fonts
 * installed under /usr/share/fonts.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/graphics/DrawList.h"
#include "engine/graphics/FramePace.h"
#include "engine/graphics/ImagePainter.h"
#include "engine/graphics/TextLayout.h"

namespace {

namespace fs = std::filesystem;

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

/// The picture's pixels as letters; "." is black.
std::string Seen(DrawList& list) {
  // Finishes the list itself, so callers pass one that is still open and may read its batches
  // afterwards.
  list.Finish();
  const Image image = PaintImage(list);
  std::string text;
  for (int y = 0; y < image.Height; ++y) {
    for (int x = 0; x < image.Width; ++x) {
      // Red sits in the lowest byte and alpha in the highest, so 0xff0000ff is opaque red and
      // 0xffff0000 opaque blue.
      switch (image.Pixels[static_cast<size_t>(y) * image.Width + x]) {
        case 0xff000000:
          text += '.';
          break;
        case 0xff0000ff:
          text += 'R';
          break;
        case 0xff00ff00:
          text += 'G';
          break;
        case 0xffff0000:
          text += 'B';
          break;
        case 0xffffffff:
          text += 'W';
          break;
        // Blended or otherwise unexpected colours show up as a question mark in the failed
        // comparison.
        default:
          text += '?';
      }
    }
    text += '\n';
  }
  return text;
}

// The 64 pixels are white with either setting, so the vertex colours come through unchanged and
// the two kinds of page differ only in how they batch.
std::shared_ptr<Texture> WhitePage(bool hasWhiteCorner) {
  auto page = Texture::Make(8, 8, hasWhiteCorner);
  const std::vector<uint32_t> white(64, 0xffffffffu);
  page->Write(0, 0, 8, 8, white.data(), 8);
  return page;
}

// Adds a square of two by two pixels at the top edge, starting at x. A null page means plain
// colour.
void AddSquare(DrawList& list, DrawPlace place, Texture* page, float x, const Color& color) {
  list.AddQuad(place, page,
               {{x, 0, 0, 0, color}, {x + 2, 0, 1, 0, color}, {x + 2, 2, 1, 1, color}, {x, 2, 0, 1, color}});
}

}  // namespace

// A place is a layer followed by an order. On the left, red in layer 1 covers green in layer 0
// despite its lower order. In the middle, green at -1 covers red at -2, which was added later. On
// the right both have the same place, so blue wins by being added last.
TEST(DrawList, LaterLayersAndOrdersCoverAndNeighboursShareABatch) {
  const auto page = WhitePage(true), other = WhitePage(false);
  DrawList list;
  list.Begin(6, 2);
  AddSquare(list, {1, -5}, page.get(), 0, Red);
  AddSquare(list, {0, 9}, page.get(), 0, Green);
  AddSquare(list, {0, -1}, page.get(), 2, Green);
  AddSquare(list, {0, -2}, nullptr, 2, Red);
  AddSquare(list, {0, 3}, page.get(), 4, Green);
  AddSquare(list, {0, 3}, nullptr, 4, Blue);
  EXPECT_EQ(Seen(list), "RRGGBB\nRRGGBB\n");
  EXPECT_EQ(list.Batches().size(), 1u);

  // Plain colours share a batch only with a texture page that has a white corner.
  list.Begin(6, 2);
  // Red stands alone on the page without a corner, while plain green joins the blue square after
  // it, which makes two batches.
  AddSquare(list, {}, other.get(), 0, Red);
  AddSquare(list, {}, nullptr, 2, Green);
  AddSquare(list, {}, page.get(), 4, Blue);
  EXPECT_EQ(Seen(list), "RRGGBB\nRRGGBB\n");
  EXPECT_EQ(list.Batches().size(), 2u);
}

TEST(DrawList, ClipsNestInTheCurrentSpaceAndHolesStayOpen) {
  DrawList list;
  list.Begin(6, 4);
  list.SetSpace({1, 0, 0, -1, 0, 4});  // y upwards
  // Rectangles are x, y, width and height. With y upwards, the first clip spans x 1 to 5 and y 1
  // to 4, and the second narrows it to x 1 to 3 and y 1 to 3. That leaves red in the second and
  // third rows from the top.
  list.PushClip({1, 1, 4, 3});
  list.PushClip({0, 0, 3, 3});
  list.AddRect({}, {-9, -9, 30, 30}, Red);
  list.PopClip();
  // After one pop only the outer clip holds, so green reaches x 5. Its lower order keeps it under
  // the red already drawn.
  list.AddRect({0, -1}, {0, 0, 6, 2}, Green);
  list.PopClip();
  list.AddRect({}, {5, 0, 1, 1}, Blue);
  EXPECT_EQ(Seen(list),
            "......\n"
            ".RR...\n"
            ".RRGG.\n"
            ".....B\n");

  // Begin also puts the space back to y downwards. Otherwise the second hole would widen the
  // second row instead of the third. The holes may overlap, and the last one lies wholly outside
  // the plane.
  list.Begin(6, 4);
  const Rect holes[] = {{1, 1, 2, 2}, {2, 2, 3, 1}, {9, 9, 1, 1}};
  list.AddPlaneWithHoles({}, {0, 0, 6, 4}, holes, Red);
  EXPECT_EQ(Seen(list),
            "RRRRRR\n"
            "R..RRR\n"
            "R....R\n"
            "RRRRRR\n");
}

// Each rectangle takes six indices, so the two squares and the plane make 18. The plane lies
// between the squares: where it hides the whole screen, the lower square is dropped and 12 remain.
// A plane that is too narrow, translucent or clipped to three of the four columns must drop
// nothing.
TEST(DrawList, OnlyAPlaneThatHidesEverythingSavesWhatLiesBelow) {
  const auto page = WhitePage(false);
  const auto countIndices = [&](const Rect& plane, const Color& color, const Rect& clip) {
    DrawList list;
    list.Begin(4, 2);
    AddSquare(list, {1, 0}, page.get(), 0, Red);
    AddSquare(list, {0, 0}, page.get(), 0, Red);
    list.PushClip(clip);
    list.AddRect({0, 1}, plane, color);
    list.PopClip();
    list.Finish();
    return list.Indices().size();
  };
  const Rect all{-1, -1, 6, 4};
  EXPECT_EQ(countIndices(all, Blue, all), 12u);
  EXPECT_EQ(countIndices({0, 0, 3, 2}, Blue, all), 18u);
  EXPECT_EQ(countIndices(all, Blue.WithAlpha(0.9f), all), 18u);
  // Clipping may cut a shape into more triangles, hence a lower bound instead of an exact count.
  EXPECT_GE(countIndices(all, Blue, {0, 0, 3, 2}), 18u);
}

TEST(ImagePainter, SharedEdgesAreCoveredOnceAndLightAddsUp) {
  DrawList list;
  list.Begin(5, 5);
  // Half-transparent white shows mistakes at the seams: a pixel painted twice would be lighter and
  // a missed one black. In a square of five pixels the diagonals run exactly through pixel
  // centres, the hardest case. One single colour must result.
  const Color half{1, 1, 1, 0.5f};
  // A fan of four triangles around an inner point.
  const DrawVertex fan[] = {{0, 0, 0, 0, half},
                            {5, 0, 0, 0, half},
                            {5, 5, 0, 0, half},
                            {0, 5, 0, 0, half},
                            {2.5f, 2.5f, 0, 0, half}};
  const uint16_t indices[] = {0, 1, 4, 1, 2, 4, 4, 2, 3, 3, 0, 4};
  list.Add({}, nullptr, fan, indices);
  list.Finish();
  const Image image = PaintImage(list);
  EXPECT_EQ(std::set<uint32_t>(image.Pixels.begin(), image.Pixels.end()).size(), 1u);

  list.Begin(2, 2);
  // Magenta plus yellow gives red 2, green 1 and blue 1. Red is capped at 1, so the sum is white;
  // ordinary blending would leave yellow.
  AddSquare(list, {}, nullptr, 0, {1, 0, 1, 1});
  list.AddQuad({}, nullptr,
               {{0, 0, 0, 0, {1, 1, 0, 1}},
                {2, 0, 0, 0, {1, 1, 0, 1}},
                {2, 2, 0, 0, {1, 1, 0, 1}},
                {0, 2, 0, 0, {1, 1, 0, 1}}},
               DrawBlend::Additive);
  EXPECT_EQ(Seen(list), "WW\nWW\n");
}

TEST(ImagePainter, PaintsOnlyWhatChangedAndTheSamePicture) {
  const auto page = Texture::Make(4, 4);
  const auto fill = [&](uint32_t pixel) {
    const std::vector<uint32_t> pixels(16, pixel);
    page->Write(0, 0, 4, 4, pixels.data(), 4);
  };
  fill(0xff0000ff);
  DrawList list;
  const auto draw = [&](float x, int width = 200, int height = 100) {
    list.Begin(width, height);
    list.AddQuad({}, nullptr,
                 {{0, 0, 0, 0, Green}, {200, 0, 0, 0, Blue}, {200, 100, 0, 0, Red}, {0, 100, 0, 0, Green}});
    list.AddQuad({}, page.get(),
                 {{x, 7, 0, 0, {1, 1, 1, 0.7f}},
                  {x + 21, 9, 1, 0, {1, 1, 1, 0.7f}},
                  {x + 20, 31, 1, 1, {1, 1, 1, 0.7f}},
                  {x, 28, 0, 1, {1, 1, 1, 0.7f}}});
    list.Finish();
  };
  ImagePainter painter(true);
  const auto paintedPixels = [&] {
    int pixels = 0;
    // The right and bottom edges are exclusive, so the product is the number of pixels in the
    // area.
    for (const auto& area : painter.Paint(list))
      pixels += (area.Right - area.Left) * (area.Bottom - area.Top);
    // Compares the picture kept from frame to frame with one painted from scratch, so an area that
    // was wrongly skipped is found.
    EXPECT_EQ(painter.Picture().Pixels, PaintImage(list).Pixels);
    return pixels;
  };
  draw(5);
  EXPECT_EQ(paintedPixels(), 200 * 100);
  // The list is the same as before, so nothing may be painted.
  EXPECT_EQ(paintedPixels(), 0);
  draw(100.5f);
  // Both the old place of the picture, from x 5, and the new one, from 100.5, have to be
  // repainted, but not the background between them.
  const int moved = paintedPixels();
  EXPECT_TRUE(moved > 0 && moved < 200 * 100 / 2) << moved;
  // A texture whose content changes, like the next frame of a video.
  fill(0xff00ff00);
  // The list has not been drawn again; the painter has to notice the new content of the page by
  // itself.
  EXPECT_GT(paintedPixels(), 0);
  // The window's size changes.
  for (const auto& [width, height] : {std::pair(200, 300), {400, 300}, {100, 100}}) {
    draw(100.5f, width, height);
    EXPECT_EQ(paintedPixels(), width * height);
  }
}

TEST(FramePace, FollowsTheFastestMovementAndThePlayer) {
  FramePace pace;
  double now = 100;
  float place = 0;
  // Frame rate after one second in which an object moves at this speed, in pixels per second.
  const auto rateAt = [&](float speed) {
    double interval = FramePace::Fastest;
    for (const double end = now + 1; now < end; now += interval) {
      DrawList list;
      list.Begin(1000, 100);
      list.AddRect({}, {place, 0, 10, 10}, Red);
      list.Finish();
      interval = pace.Choose(list, now);
      place += speed * static_cast<float>(interval);
    }
    return std::lround(1 / interval);
  };
  EXPECT_EQ(rateAt(0), 15);
  EXPECT_EQ(rateAt(200), 60);
  EXPECT_EQ(rateAt(25), 30);
  EXPECT_EQ(rateAt(0), 15);
  // A touch calls for the fastest pace even though the list is empty and nothing moves.
  pace.Touch(now);
  DrawList list;
  list.Begin(1000, 100);
  list.Finish();
  EXPECT_EQ(pace.Choose(list, now), FramePace::Fastest);
}

TEST(FramePace, AFrameLastsWholeRefreshes) {
  // The result is at least 1, even for a rate of 0. A rate of 90 is kept as it is, while 100 is
  // halved to 50 frames per second and 165 divided by three to 55.
  for (const auto& [rate, refreshes] : {std::pair(0, 1),
                                        {30, 1},
                                        {60, 1},
                                        {75, 1},
                                        {90, 1},
                                        {100, 2},
                                        {120, 2},
                                        {144, 2},
                                        {165, 3},
                                        {240, 4}})
    EXPECT_EQ(FramePace::RefreshesPerFrame(rate), refreshes) << rate;
}

TEST(FramePace, CalmScenesLookAlikeOnAllScreens) {
  for (const int rate : {30, 60, 90, 120, 144, 240}) {
    // At 144 a frame lasts two refreshes, or 1/72 second. Five such frames give 72 / 5 = 14.4 per
    // second, which is within 1 of 15; four would give 18.
    const double frame = FramePace::RefreshesPerFrame(rate) / static_cast<double>(rate);
    EXPECT_EQ(FramePace::CountFrames(FramePace::Fastest, frame), 1) << rate;
    EXPECT_NEAR(1 / (FramePace::CountFrames(FramePace::Slowest, frame) * frame), 15, 1) << rate;
  }
}

TEST(TextLayout, BreaksLinesReadsMarkupShrinksAndCuts) {
  TexturePages pages;
  TextStyle style;
  // The first path does not exist, so the font has to go on to the next one.
  style.Font = std::make_shared<Font>(
      std::vector<std::string>{"/no/such/font.ttf", "/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"},
      pages);
  ASSERT_TRUE(style.Font->IsUsable());
  style.Size = 20;
  TextLayout text;
  text.Set("one two <color=#ff0000>three</color> four", style, {0, 0, 110, 200}, 1);
  EXPECT_EQ(text.LineCount(), 2);
  for (const auto& letter : text.Letters()) {
    EXPECT_LE(letter.Corners[2].X, 111);
    EXPECT_GE(letter.Corners[0].X, -1);
  }
  // "one two " has eight characters, so index 9 lies within the coloured word even if the space at
  // a line break is left out.
  EXPECT_EQ(text.Letters()[9].Color, Red);
  EXPECT_EQ(text.Letters().back().Color, Color{});

  // Only tags that make sense disappear. The single "<", the closing tag without an opening one
  // and the size that is no number stay as text, and "&lt;" becomes "<" without starting a tag.
  text.Set("<b>1 < 2</b> &lt;b> </i><size=bad>", style, {0, 0, 900, 200}, 1);
  std::string shown;
  for (const auto& letter : text.Letters()) shown += static_cast<char>(letter.Code);
  EXPECT_EQ(shown, "1 < 2 <b> </i><size=bad>");
  // Names may hold tags, entities and letters beyond ASCII; escaping and reading them back must
  // change nothing.
  const std::string name = "<color=red>&lt;Ünal & Søn";
  EXPECT_EQ(TextLayout::Plain(TextLayout::Escape(name)), name);

  const Vec2 plain = TextLayout::Measure("Fox", style, 0, 1);
  EXPECT_EQ(TextLayout::Measure("Fox\U0001F98A", style, 0, 1), plain) << "missing letters take no space";

  style.WrapsLines = false;
  // With room to shrink, the title gets just small enough: the lower bound of 90 catches shrinking
  // too far. With 18 as the smallest size it can't fit, so it is cut instead.
  style.SmallestSize = 5;
  text.Set("A title that is far too long", style, {0, 0, 120, 30}, 1);
  EXPECT_LE(text.Size().X, 121);
  EXPECT_GT(text.Size().X, 90);
  style.SmallestSize = 18;
  text.Set("A title that is far too long", style, {0, 0, 120, 30}, 1);
  EXPECT_LE(text.Size().X, 121);
  EXPECT_GT(text.Size().X, 90);
  EXPECT_EQ(text.Letters().back().Code, 0x2026u) << "what is left ends with an ellipsis";
}

TEST(TextLayout, ReadsHebrewAndArabicFromRightToLeft) {
  TexturePages pages;
  TextStyle style;
  style.Font = std::make_shared<Font>(
      std::vector<std::string>{"/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"}, pages);
  // Rules out shrinking, so long text has to break or be cut.
  style.SmallestSize = style.Size;
  style.Across = TextAcross::Left;  // Fills the first line before the second.
  const auto lay = [&](const std::string& text, float width) {
    TextLayout layout;
    layout.Set(text, style, {0, 0, width, 200}, 1);
    return layout.Letters();
  };
  // Capitals stand for Hebrew letters, "/" for a new line.
  const auto show = [&](const std::string& text, float width) {
    std::string hebrew, shown;
    for (const char letter : text) {
      // The Hebrew letters from U+05D0 on have the lead byte 0xd7 in UTF-8, followed by 0x90 for
      // A, 0x91 for B and so on.
      hebrew += letter >= 'A' && letter <= 'Z'
                    ? "\xd7" + std::string(1, static_cast<char>(letter - 'A' + 0x90))
                    : std::string(1, letter);
    }
    float baseline = 0;
    for (const auto& letter : lay(hebrew, width)) {
      // Baselines fall from line to line, since y points upwards. A drop marks a new line, and the
      // start value of 0 avoids a slash before the first.
      if (std::exchange(baseline, letter.Baseline) > letter.Baseline) shown += '/';
      shown += letter.Code == 0x2026
                   ? '~'
                   : static_cast<char>(letter.Code < 0x5d0 ? letter.Code : letter.Code - 0x5d0 + 'A');
    }
    return shown;
  };
  // Expected strings read as seen from left to right. Here the Hebrew run turns around as a whole,
  // comma included, within an English line. Two lines further on, Hebrew sets the direction: "12"
  // keeps its digits in order and the brackets are mirrored so that they still enclose CD.
  EXPECT_EQ(show("from AB, CD and EF", 900), "from DC ,BA and FE");
  EXPECT_EQ(show("AB sent 5 (five) <b>lives</b>!", 900), "BA sent 5 (five) lives!");
  EXPECT_EQ(show("AB 12 (CD)!", 900), "!(DC) 12 BA");
  EXPECT_EQ(show("AB<br>5 / 7", 900), "BA/5 / 7");
  EXPECT_EQ(show("ABCD EFGH IJKL", 200), "HGFE DCBA/LKJI");
  style.WrapsLines = false;
  // The ellipsis stands at the left, where a line read from the right ends.
  EXPECT_EQ(show("ABCDEFGHIJKL", 110), "~DCBA");

  std::u32string arabic;
  for (const auto& letter : lay("\u0633\u0644\u0627\u0645", 900))
    arabic += static_cast<char32_t>(letter.Code);
  // From the left: meem on its own, lam and alef joined in one sign, and seen in its initial form,
  // so four letters become three.
  EXPECT_EQ(arabic, U"\ufee1\ufefc\ufeb3") << "joined, two of them as one";
}

// A larger window replaces all pages. Texts that aren't laid out again must neither change nor keep an old
// page in memory.
TEST(TextLayout, LettersMoveToNewPages) {
  TexturePages pages;
  TextStyle style;
  style.Font = std::make_shared<Font>(
      std::vector<std::string>{"/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"}, pages);
  style.Outline = 2;
  TextLayout text;
  {
    // This layout is destroyed before the pages are cleared, so clearing has to cope with a text
    // that no longer exists.
    TextLayout closed;
    closed.Set("gone", style, {0, 0, 60, 40}, 1);
  }
  text.Set("Hi i", style, {0, 0, 60, 40}, 1);
  const auto draw = [&] {
    DrawList list;
    list.Begin(60, 40);
    text.Draw(list, {});
    list.Finish();
    return PaintImage(list).Pixels;
  };
  const auto before = draw();
  // Makes sure that something is visible; two empty pictures would be equal as well.
  EXPECT_THAT(before, testing::Contains(0xffffffffu));
  // A weak pointer, so that the test itself doesn't keep the page alive.
  const std::weak_ptr<Texture> old = text.Letters().front().Face->Picture.Page;
  pages.Clear();
  EXPECT_TRUE(old.expired());
  EXPECT_EQ(draw(), before);
}
