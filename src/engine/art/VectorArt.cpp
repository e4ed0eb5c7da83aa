/*
 * Rasterises a folder of SVG drawings at one scale and keeps the pixels compressed, either in
 * memory or in a cache file that stays open. The constructor reads the cache, compares every
 * drawing with its cached checksum, rasterises the changed ones on several threads and writes a
 * new cache if there were any. Afterwards Find returns sizes and borders without pixels, while
 * Read unpacks the pixels on demand. Problems with a drawing are stored in its entry, so a faulty
 * drawing doesn't stop the others.
 */
#include "engine/art/VectorArt.h"

#include <librsvg/rsvg.h>
#include <lz4.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstring>
#include <fstream>
#include <map>
#include <sstream>
#include <thread>

#include "framework/core/Log.h"
#include "framework/resources/TextResources.h"

namespace fs = std::filesystem;

namespace {

const Logger logger("Art");

/// Increase it when the rasterisation or the file format changes, to invalidate older caches.
constexpr uint64_t CacheVersion = 4;
constexpr const char* CacheExtension = ".lz4";
// Keeps the size in bytes within an int, as LZ4 needs it: 8192 x 8192 pixels take 268,435,456
// bytes.
constexpr int MaxSide = 8192;

/// Detects damage and changes. Processes eight bytes at a time, since the whole cache and all drawings are
/// checked at each start. sum: the checksum of the preceding bytes, whose number must be a multiple of eight.
uint64_t Checksum(std::string_view bytes, uint64_t sum = 0) {
  while (!bytes.empty()) {
    uint64_t word = 0;
    const size_t count = std::min(bytes.size(), sizeof word);
    std::memcpy(&word, bytes.data(), count);
    // The last word is padded with zeros. Adding the count distinguishes a text from the same one
    // with zero bytes at its end.
    sum = (sum ^ word) * 0x9e3779b97f4a7c15u + count;
    sum ^= sum >> 32;
    bytes.remove_prefix(count);
  }
  return sum;
}

std::shared_ptr<std::FILE> Open(const fs::path& file) {
  // A shared_ptr calls its deleter even for a null pointer that it was given, so a file that
  // couldn't be opened must be handled here.
  const auto close = [](std::FILE* opened) {
    if (opened) std::fclose(opened);
  };
  return {std::fopen(file.c_str(), "rbe"), close};
}

/// Returns the number of bytes read, which is less than `size` at the end of the file. Any thread.
size_t ReadAt(std::FILE& file, uint64_t position, void* memory, size_t size) {
  size_t done = 0;
  while (done < size) {
    // pread doesn't use or move the file's position, so several threads can read from the same
    // open file.
    const ssize_t read = pread(fileno(&file), static_cast<char*>(memory) + done, size - done,
                               static_cast<off_t>(position + done));
    // Stops at the end of the file and on errors alike. Callers see both as too few bytes.
    if (read <= 0) break;
    done += static_cast<size_t>(read);
  }
  return done;
}

/// Returns the checksum of a part of the file, by default of the whole file. Reads small blocks, since large
/// ones would cause many page faults.
uint64_t Checksum(std::FILE& file, uint64_t position = 0, uint64_t size = UINT64_MAX) {
  char block[65536];
  uint64_t sum = 0;
  // Starts with 1 just to enter the loop. It ends when nothing more is read, either because `size`
  // has reached 0 or because the file is over.
  for (size_t read = 1; read > 0; position += read, size -= read) {
    // The block size is a multiple of eight, so the chained sum equals that of the whole text in
    // one piece. The constructor relies on this when it compares a file with the stored sum of its
    // text.
    read = ReadAt(file, position, block, std::min(size, sizeof block));
    sum = Checksum({block, read}, sum);
  }
  return sum;
}

/// Returns the numbers in an attribute of the root element.
std::vector<float> RootNumbers(std::string_view text, std::string_view attribute) {
  const size_t root = text.find("<svg");
  const size_t end = root == text.npos ? root : text.find('>', root);
  if (end == text.npos) return {};
  const std::string_view tag = text.substr(root, end - root);
  size_t start = tag.find(attribute);
  if (start == tag.npos) return {};
  start = tag.find_first_of("\"'", start);
  if (start == tag.npos) return {};
  std::istringstream list(std::string(tag.substr(start + 1, tag.find(tag[start], start + 1) - start - 1)));
  // The classic locale reads "0.5" with a point, whatever the language settings are.
  list.imbue(std::locale::classic());
  std::vector<float> numbers;
  // Stops at the first thing that isn't a number. The values must be separated by spaces: "10,20"
  // gives only 10, and the caller then ignores the attribute because of the wrong count.
  for (float number; list >> number;) numbers.push_back(number);
  return numbers;
}

/// Shortens messages of librsvg such as "XML parse error: Error domain 1 code 77 on line 3 column 7 of data:
/// Premature end ...".
std::string ShortProblem(const std::string& message) {
  const size_t line = message.find("on line "), said = message.find(" of data: ");
  std::string text = message;
  if (line != message.npos && said != message.npos) {
    text = "line " + message.substr(line + 8, said - line - 8) + ": " + message.substr(said + 10);
  }
  std::replace(text.begin(), text.end(), '\n', ' ');
  while (!text.empty() && text.back() == ' ') text.pop_back();
  return text;
}

// Writes the bytes as they are in memory, so it suits only plain types, and the cache is meant for
// the machine that wrote it.
template <class T>
void Put(std::ostream& out, const T& value) {
  out.write(reinterpret_cast<const char*>(&value), sizeof value);
}
template <class T>
T Take(std::istream& in) {
  // Zeroed, so that a stream that is too short gives zeros instead of undefined values.
  T value{};
  in.read(reinterpret_cast<char*>(&value), sizeof value);
  return value;
}

struct CacheHeader {
  // `Settings` combines CacheVersion and the scale. The other two are the length in bytes and the
  // checksum of the list of entries that follows the header.
  uint64_t Settings, ListSize, ListSum;
};

/// Cache entry of a drawing, without its name and pixels.
struct CachedForm {
  // `Content` is the checksum of the SVG text, and `PackedAt` a position from the start of the
  // cache file. `Columns` and `Rows` are pixels, while `Width` and `Height` are the size before
  // scaling. WriteCacheTo fills the members by position, so their order matters there.
  uint64_t Content, PackedAt, PackedSum;
  uint32_t PackedSize;
  int32_t Columns, Rows;
  float Width, Height, PivotX, PivotY, Left, Top, Right, Bottom;
};

std::vector<char> Pack(const std::vector<uint32_t>& pixels) {
  const auto size = static_cast<int>(pixels.size() * sizeof(uint32_t));
  std::vector<char> packed(static_cast<size_t>(LZ4_compressBound(size)));
  // The buffer has the largest size that LZ4 can need, so compressing can't run out of space.
  packed.resize(static_cast<size_t>(LZ4_compress_default(
      reinterpret_cast<const char*>(pixels.data()), packed.data(), size, static_cast<int>(packed.size()))));
  packed.shrink_to_fit();
  return packed;
}

/// Keeps only the most recently used caches. Also removes unfinished files that a killed process has left
/// behind.
void PruneCache(const fs::path& folder) {
  constexpr size_t sizesKept = 4;
  std::error_code error;
  // Sorted by the time of the last change. The constructor renews it at each start, so the first
  // entries are those unused for longest.
  std::multimap<fs::file_time_type, fs::path> caches;
  for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
    const fs::path file = at->path();
    if (!file.filename().string().starts_with("art-")) continue;
    std::error_code gone;
    const auto used = fs::last_write_time(file, gone);
    // Unfinished files are called for example "art-1500.lz4.1234", so the stem still ends in
    // ".lz4". Those younger than an hour may belong to a running game and are kept.
    const bool isBeingWritten = file.stem().extension() == CacheExtension &&
                                used > fs::file_time_type::clock::now() - std::chrono::hours(1);
    if (file.extension() == CacheExtension) {
      caches.emplace(used, file);
    } else if (!isBeingWritten) {
      fs::remove(file, gone);
    }
  }
  while (caches.size() > sizesKept) fs::remove(caches.extract(caches.begin()).mapped(), error);
}

}  // namespace

RasterisedArt RasteriseSvg(const std::string& text, float scale) {
  RasterisedArt art;
  GError* error = nullptr;
  // The message is already copied into `why` when the error that it came from is freed.
  const auto fail = [&](std::string why) {
    art.Problem = std::move(why);
    g_clear_error(&error);
    return art;
  };
  RsvgHandle* handle =
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error);
  if (!handle) return fail(ShortProblem(error ? error->message : "can't be read"));
  const std::unique_ptr<RsvgHandle, void (*)(RsvgHandle*)> owner(handle,
                                                                 [](RsvgHandle* h) { g_object_unref(h); });

  gdouble width = 0, height = 0;
  // Fails if the size isn't given in absolute units. The viewBox is used instead, and without one
  // the size stays 0 and is rejected below.
  if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height)) {
    gboolean hasWidth, hasHeight, hasBox;
    RsvgLength unusedWidth, unusedHeight;
    RsvgRectangle box{};
    rsvg_handle_get_intrinsic_dimensions(handle, &hasWidth, &unusedWidth, &hasHeight, &unusedHeight, &hasBox,
                                         &box);
    width = box.width;
    height = box.height;
  }
  // Subtracting 0.01 keeps rounding errors from adding an empty column: 100.005 gives 100 columns,
  // 100.5 gives 101.
  const int columns = static_cast<int>(std::ceil(width * scale - 0.01));
  const int rows = static_cast<int>(std::ceil(height * scale - 0.01));
  if (columns < 1 || rows < 1) return fail("line 1: the drawing has no width and height");
  if (columns > MaxSide || rows > MaxSide) return fail("line 1: the drawing is too large");

  art.Picture = {columns, rows, std::vector<uint32_t>(static_cast<size_t>(columns) * rows)};
  // Cairo draws directly into the picture's memory, which starts out transparent. The vector must
  // not be resized until the surface is finished.
  cairo_surface_t* surface =
      cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(art.Picture.Pixels.data()),
                                          CAIRO_FORMAT_ARGB32, columns, rows, columns * 4);
  cairo_t* cairo = cairo_create(surface);
  const RsvgRectangle viewport{0, 0, static_cast<double>(columns), static_cast<double>(rows)};
  const bool isDrawn = rsvg_handle_render_document(handle, cairo, &viewport, &error);
  cairo_destroy(cairo);
  cairo_surface_finish(surface);
  cairo_surface_destroy(surface);
  if (!isDrawn) {
    art.Picture = {};
    return fail(ShortProblem(error ? error->message : "can't be drawn"));
  }
  // Cairo stores BGRA, textures RGBA.
  for (uint32_t& pixel : art.Picture.Pixels) {
    // Swaps red and blue and keeps alpha and green: 0xff102030 becomes 0xff302010. Cairo's pixels
    // are already premultiplied, as Image expects.
    pixel = (pixel & 0xff00ff00u) | (pixel >> 16 & 255) | (pixel & 255) << 16;
  }
  art.Width = static_cast<float>(width);
  art.Height = static_cast<float>(height);
  if (const auto pivot = RootNumbers(text, "data-pivot"); pivot.size() == 2) {
    art.PivotX = pivot[0];
    art.PivotY = pivot[1];
  }
  if (const auto border = RootNumbers(text, "data-border"); border.size() == 4) {
    art.BorderLeft = border[0];
    art.BorderTop = border[1];
    art.BorderRight = border[2];
    art.BorderBottom = border[3];
  }
  return art;
}

VectorArt::VectorArt(fs::path folder, fs::path cacheFolder, float scale) : _scale(scale) {
  // The version is in the upper half and the scale in thousandths in the lower half, so a change
  // of either makes old caches unusable.
  const uint64_t settings = CacheVersion << 32 | static_cast<uint32_t>(std::lround(scale * 1000));
  if (!cacheFolder.empty()) {
    // Each scale has its own file, for example "art-1500.lz4" for 1.5.
    _cacheFile = cacheFolder / fmt::format("art-{}{}", std::lround(scale * 1000), CacheExtension);
    ReadCache(_cacheFile, settings);
    std::error_code error;
    // Marks the cache as used for PruneCache. If the file doesn't exist yet, the error is ignored.
    fs::last_write_time(_cacheFile, fs::file_time_type::clock::now(), error);
    PruneCache(cacheFolder);
  }
  OrderedMap<std::string, Entry> cached;
  // The cached entries are only candidates. `_entries` is built anew from the folder, so drawings
  // that were deleted disappear.
  cached.swap(_entries);

  std::error_code error;
  std::vector<fs::path> files;
  for (fs::recursive_directory_iterator walk(folder, error), end; !error && walk != end;
       walk.increment(error)) {
    if (walk->path().extension() == ".svg") files.push_back(walk->path());
  }
  if (error) logger.Error("{0}: {1}", folder.string(), error.message());
  std::sort(files.begin(), files.end());

  // Creates all entries first, since threads will fill them.
  std::vector<Entry*> targets;
  for (const fs::path& file : files) {
    // The name is the path within the folder without its extension, such as "ui/ok" for
    // "ui/ok.svg".
    _entries.Set(file.lexically_relative(folder).replace_extension().generic_string(), {});
  }
  for (auto& [name, entry] : _entries) targets.push_back(&entry);
  // `files`, `targets` and `names` are used with the same index below, so the entries must stay in
  // the order in which they were added.
  const std::vector<std::string> names = _entries.Keys();
  std::atomic<size_t> next = 0, rasterised = 0;
  const auto work = [&] {
    // The atomic counter gives each index to one thread only, so no two threads write to the same
    // entry.
    for (size_t i = next++; i < files.size(); i = next++) {
      Entry* known = cached.Find(names[i]);
      const auto file = Open(files[i]);
      // A file that can't be opened counts as changed. It is then rasterised from an empty text,
      // which fails and gets reported.
      if (known && (!file || Checksum(*file) != known->Content)) known = nullptr;
      if (known && Checksum(*_cache, known->PackedAt, known->PackedSize) != known->PackedSum) {
        logger.Warn("{0} is damaged; {1} is rasterised again", _cacheFile.string(), names[i]);
        known = nullptr;
      }
      if (known) {
        *targets[i] = std::move(*known);
      } else {
        const std::string text = TextResources::ReadFile(files[i]).value_or("");
        Entry& made = *targets[i] = {.Content = Checksum(text), .Art = RasteriseSvg(text, scale)};
        // Takes the pixels out of the entry, so that just the packed form stays in memory.
        made.Packed = Pack(std::exchange(made.Art.Picture.Pixels, {}));
        made.PackedSize = static_cast<uint32_t>(made.Packed.size());
        made.PackedSum = Checksum({made.Packed.data(), made.Packed.size()});
        // Failed drawings don't count. They are tried again at each start, and would otherwise
        // cause the cache to be rewritten each time.
        if (made.Art.Problem.empty()) ++rasterised;
      }
    }
  };
  std::vector<std::thread> helpers;
  // hardware_concurrency can return 0. This thread works too, so the loop starts at 1 and creates
  // one helper fewer.
  const size_t wanted = std::min<size_t>(std::max(1u, std::thread::hardware_concurrency()), files.size());
  for (size_t i = 1; i < wanted; ++i) helpers.emplace_back(work);
  work();
  for (std::thread& helper : helpers) helper.join();

  // Logged after all threads have finished, so the messages come in the order of the files.
  for (size_t i = 0; i < files.size(); ++i) {
    const std::string& problem = targets[i]->Art.Problem;
    if (!problem.empty()) logger.Error("{0}: {1}", files[i].generic_string(), problem);
  }
  if (rasterised == 0) return;
  logger.Info("Rasterised {0} of {1} drawings", rasterised.load(), _entries.size());
  if (!_cacheFile.empty()) WriteCache(settings);
}

std::vector<std::string> VectorArt::Names() const {
  return _entries.Keys();
}

const RasterisedArt* VectorArt::Find(const std::string& name) const {
  const Entry* entry = _entries.Find(name);
  return entry ? &entry->Art : nullptr;
}

// Reuses the caller's memory if it is large enough, so `Pixels` can be longer than the picture.
// Callers must check `Problem`, since after a failed read `Pixels` still receives the memory,
// without a valid picture.
std::optional<RasterisedArt> VectorArt::Read(const std::string& name, std::vector<uint32_t> memory) {
  const Entry* entry = _entries.Find(name);
  if (!entry) return std::nullopt;
  RasterisedArt art = entry->Art;
  if (!art.Problem.empty()) return art;
  const size_t count = static_cast<size_t>(art.Picture.Width) * art.Picture.Height;
  if (memory.size() < count) memory = std::vector<uint32_t>(count);
  const auto size = static_cast<int>(count * sizeof(uint32_t));
  const char* packed = ReadPacked(*entry);
  // The unpacked size must match exactly. Both errors and too little data lead to the message.
  if (!packed || LZ4_decompress_safe(packed, reinterpret_cast<char*>(memory.data()),
                                     static_cast<int>(entry->PackedSize), size) != size) {
    art.Problem = "the cache of drawings can't be read";
    logger.Error("{0}: {1}", name, art.Problem);
  }
  art.Picture.Pixels = std::move(memory);
  return art;
}

// The result is valid only until the next call, which may overwrite or replace `_packed`. For the
// same reason two threads must not call this at once.
const char* VectorArt::ReadPacked(const Entry& entry) {
  // Position 0 is taken by the header, so 0 can mean that the packed pixels are in memory.
  if (!entry.PackedAt) return entry.Packed.data();
  if (_packed.size() < entry.PackedSize) _packed = std::vector<char>(entry.PackedSize);
  const size_t read = ReadAt(*_cache, entry.PackedAt, _packed.data(), entry.PackedSize);
  return read == entry.PackedSize ? _packed.data() : nullptr;
}

void VectorArt::ReadCache(const fs::path& file, uint64_t settings) {
  const auto cache = Open(file);
  if (!cache) return;
  CacheHeader header{};
  // If the file is too short, the rest of the header stays zero.
  ReadAt(*cache, 0, &header, sizeof header);
  if (header.Settings != settings) return;
  std::error_code error;
  const uintmax_t length = fs::file_size(file, error);
  // A damaged size is compared with the file's length first, so that it can't cause a huge
  // allocation.
  std::string list(!error && header.ListSize < length ? header.ListSize : 0, '\0');
  ReadAt(*cache, sizeof header, list.data(), list.size());
  if (list.size() != header.ListSize || Checksum(list) != header.ListSum) {
    logger.Warn("{0} is damaged; all drawings are rasterised again", file.string());
    return;
  }
  // Stays open, because the list holds just the positions of the packed pixels, which are read
  // later.
  _cache = cache;
  std::istringstream entries(list);
  while (entries.peek() != std::istringstream::traits_type::eof()) {
    // The order of name length, name and form must match WriteCacheTo.
    std::string name(Take<uint32_t>(entries), '\0');
    entries.read(name.data(), static_cast<std::streamsize>(name.size()));
    const auto form = Take<CachedForm>(entries);
    // No packed pixels are set here. After WriteCache, this replaces the entries that hold them in
    // memory with ones that refer to the file.
    _entries.Set(name, {.Content = form.Content,
                        .Art = {{form.Columns, form.Rows, {}},
                                form.Width,
                                form.Height,
                                form.PivotX,
                                form.PivotY,
                                form.Left,
                                form.Top,
                                form.Right,
                                form.Bottom,
                                {}},
                        .PackedAt = form.PackedAt,
                        .PackedSum = form.PackedSum,
                        .PackedSize = form.PackedSize});
  }
}

void VectorArt::WriteCache(uint64_t settings) {
  std::error_code error;
  fs::create_directories(_cacheFile.parent_path(), error);
  // Other running copies of the game may write the cache at the same time, so each one writes its own file
  // first.
  const fs::path fresh = fmt::format("{0}.{1}", _cacheFile.string(), getpid());
  if (WriteCacheTo(fresh, settings)) {
    // Opened before renaming: the open file remains valid if another game replaces it.
    ReadCache(fresh, settings);
    // Renaming replaces an existing cache in one step, so other games see either the old file or
    // the complete new one.
    fs::rename(fresh, _cacheFile, error);
    if (!error) return;
  }
  logger.Warn("{0} can't be written; the next start will rasterise again", _cacheFile.string());
  fs::remove(fresh, error);
}

/// Format: header, list of entries, and all packed pixels.
bool VectorArt::WriteCacheTo(const fs::path& file, uint64_t settings) {
  std::ofstream out(file, std::ios::binary);
  uint64_t packedAt = sizeof(CacheHeader);
  // The first pass only adds up the length of the list, since the entries contain positions of
  // pixels that come after it. A single drawing called "ok" has its pixels at 24 + 4 + 2 + 72 =
  // 102.
  for (const auto& [name, entry] : _entries) {
    if (!entry.Art.Problem.empty()) continue;  // Not cached, so that the problem is reported at each start.
    packedAt += sizeof(uint32_t) + name.size() + sizeof(CachedForm);
  }
  std::ostringstream list;
  for (const auto& [name, entry] : _entries) {
    const RasterisedArt& art = entry.Art;
    if (!art.Problem.empty()) continue;
    // Unchanged drawings are copied from the old cache, which must therefore still be open and
    // intact. This is another reason for writing to a separate file.
    const char* packed = ReadPacked(entry);
    if (!packed) return false;
    Put(list, static_cast<uint32_t>(name.size()));
    list << name;
    Put(list, CachedForm{entry.Content, packedAt, entry.PackedSum, entry.PackedSize, art.Picture.Width,
                         art.Picture.Height, art.Width, art.Height, art.PivotX, art.PivotY, art.BorderLeft,
                         art.BorderTop, art.BorderRight, art.BorderBottom});
    // Leaves a gap at the start of the file, which the header and the list fill at the end.
    out.seekp(static_cast<std::streamoff>(packedAt));
    out.write(packed, entry.PackedSize);
    packedAt += entry.PackedSize;
  }
  const std::string text = list.str();
  out.seekp(0);
  Put(out, CacheHeader{settings, text.size(), Checksum(text)});
  // Flushed before the check, so that a full disk makes this return false and the file isn't used.
  out << text << std::flush;
  return out.good();
}
