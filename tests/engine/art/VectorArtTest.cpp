/*
 * Draws small SVG files into a cache, damages or ages the files between starts, and checks which
 * pixels, messages and cache files remain. Each construction of VectorArt plays one start of the
 * program over the same folders. The first test follows the contents of one cache file, the second
 * the set of cache files for several scales.
 */
#include "engine/art/VectorArt.h"

#include <gmock/gmock.h>

#include <fstream>

#include "LogLines.h"
#include "TestFolder.h"
#include "framework/resources/TextResources.h"

namespace fs = std::filesystem;

TEST(VectorArt, KeepsPixelsBetweenStartsAndReportsBrokenDrawings) {
  const fs::path folder = MakeTestFolder();
  const auto write = [&](const std::string& file, const std::string& text) {
    fs::create_directories((folder / file).parent_path());
    std::ofstream(folder / file) << text;
  };
  const auto square = [](const std::string& color) {
    return "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='2' data-border='1 0 1 0' "
           "data-pivot='0.5 0'>"
           "<rect width='4' height='2' fill='" +
           color + "'/></svg>";
  };
  write("art/ui/frame.svg", square("#ff0000"));
  write("art/ui/other.svg", square("#00ff00"));
  write("art/broken.svg", "<svg xmlns='http://www.w3.org/2000/svg'>\n<path>\n</svg>");
  const auto log = std::make_shared<LogLines>();
  LogControl::AddTarget(log);
  const auto open = [&] { return VectorArt(folder / "art", folder / "cache", 2); };
  open();
  EXPECT_THAT(log->Lines, testing::ElementsAre(testing::HasSubstr("art/broken.svg: line 3")));

  write("art/ui/other.svg", square("#0000ff"));
  VectorArt art = open();
  const auto frame = art.Read("ui/frame"), other = art.Read("ui/other");
  ASSERT_TRUE(frame && other);
  // At scale 2 the picture has 8 pixels across, while Width, the border and the pivot stay in the
  // units of the drawing.
  EXPECT_EQ(frame->Picture.Width, 8);
  EXPECT_EQ(frame->Width, 4);
  EXPECT_EQ(frame->BorderRight, 1);
  EXPECT_EQ(frame->PivotY, 0);
  // Alpha is the top byte and red the lowest, so opaque red is 0xff0000ff and opaque blue
  // 0xffff0000.
  EXPECT_EQ(frame->Picture.Pixels.back(), 0xff0000ffu);
  EXPECT_EQ(other->Picture.Pixels.back(), 0xffff0000u);

  const fs::path cache = folder / "cache" / "art-2000.lz4";
  // The link keeps the present file under a second name. If a start replaced the cache by a new
  // file, the two names would no longer be equivalent.
  fs::create_hard_link(cache, folder / "written");
  open();
  EXPECT_TRUE(fs::equivalent(cache, folder / "written")) << "a broken drawing doesn't change the cache";

  // Damages the list of drawings first, then the pixels of the last drawing.
  const auto read = [&] { return TextResources::ReadFile(cache).value_or(""); };
  const std::string intact = read();
  for (const size_t position : {size_t{26}, intact.size() - 4}) {
    std::string damaged = intact;
    damaged.replace(position, 4, 4, '\0');
    TextResources::WriteFile(cache, damaged);
    EXPECT_EQ(open().Read("ui/other")->Picture.Pixels.back(), 0xffff0000u);
    EXPECT_EQ(read(), intact) << "the cache is repaired";
  }
  LogControl::RemoveTarget(log);
}

TEST(VectorArt, KeepsTheCachesOfTheLastWindowSizes) {
  const fs::path folder = MakeTestFolder();
  const fs::path cache = folder / "cache";
  const auto open = [&](float scale) { VectorArt(folder / "art", cache, scale); };
  const auto now = fs::file_time_type::clock::now();
  fs::create_directories(folder / "art");
  std::ofstream(folder / "art" / "one.svg")
      << "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='2'/>";
  for (const int scale : {1, 2, 3, 4}) {
    open(static_cast<float>(scale));
    // Scale 1 becomes the oldest with 8 hours and scale 4 the newest with 5.
    fs::last_write_time(cache / fmt::format("art-{}000.lz4", scale), now - std::chrono::hours(9 - scale));
  }
  for (const char* left : {"art-1000.pixels", "art-1000.lz4.77", "art-2000.lz4.78", "other"}) {
    std::ofstream(cache / left) << "half";
  }
  // The half-written file .77 is now old enough to be removed, while the new .78 must stay.
  fs::last_write_time(cache / "art-1000.lz4.77", now - std::chrono::hours(2));
  // Using a cache has to renew its age: then scale 2 is the oldest and makes way for scale 0.5,
  // and four remain. The second start at 0.5 must not remove another.
  open(1);
  open(0.5f);
  open(0.5f);
  std::vector<std::string> names;
  for (const auto& file : fs::directory_iterator(cache)) names.push_back(file.path().filename());
  EXPECT_THAT(names, testing::UnorderedElementsAre("art-500.lz4", "art-1000.lz4", "art-3000.lz4",
                                                   "art-4000.lz4", "art-2000.lz4.78", "other"));
}

/// The drawing libraries are not built with the thread sanitizer, so it can't see their locks. Unused in
/// other builds.
extern "C" const char* __tsan_default_suppressions() {
  // The sanitizer's runtime calls the function by this exact name and reads one rule per line.
  return "called_from_lib:libglib-2.0.so\n"
         "called_from_lib:libgobject-2.0.so\n"
         "called_from_lib:librsvg-2.so\n"
         "called_from_lib:libcairo.so\n"
         "called_from_lib:libpixman-1.so\n"
         "called_from_lib:libxml2.so\n"
         "mutex:libgio-2.0.so\n";
}
