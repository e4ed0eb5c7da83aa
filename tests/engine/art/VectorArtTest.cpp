#include "engine/art/VectorArt.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include "LogLines.h"

namespace fs = std::filesystem;

TEST(VectorArt, KeepsPixelsBetweenStartsAndReportsBrokenDrawings) {
  const fs::path folder = fs::temp_directory_path() / ("art-" + std::to_string(::getpid()));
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
  EXPECT_EQ(frame->Picture.Width, 8);
  EXPECT_EQ(frame->Width, 4);
  EXPECT_EQ(frame->BorderRight, 1);
  EXPECT_EQ(frame->PivotY, 0);
  EXPECT_EQ(frame->Picture.Pixels.back(), 0xff0000ffu);
  EXPECT_EQ(other->Picture.Pixels.back(), 0xffff0000u);

  // A cache that was cut short is made again.
  fs::resize_file(folder / "cache" / "art-2000.pixels", 100);
  EXPECT_EQ(open().Read("ui/frame")->Picture.Pixels.back(), 0xff0000ffu);
  LogControl::RemoveTarget(log);
  fs::remove_all(folder);
}

/// The libraries that draw are not built for the thread sanitizer, which so can't see their locks. Unused
/// without it.
extern "C" const char* __tsan_default_suppressions() {
  return "called_from_lib:libglib-2.0.so\n"
         "called_from_lib:libgobject-2.0.so\n"
         "called_from_lib:librsvg-2.so\n"
         "called_from_lib:libcairo.so\n"
         "called_from_lib:libpixman-1.so\n"
         "called_from_lib:libxml2.so\n"
         "mutex:libgio-2.0.so\n";
}
