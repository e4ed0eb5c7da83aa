/*
 * Reads and writes encrypted zip files with libzip. Read goes through the archive twice: it first
 * checks the names of all entries, then decrypts one file after the other and hands each to the
 * callback in full. Write collects the files and creates the archive only when it is closed.
 * Failures of libzip become exceptions, and the owning pointers release the handles on the way
 * out.
 */
#include "services/content/BundleArchive.h"

#include <zip.h>

#include <memory>
#include <stdexcept>

#include "context/KQConstants.h"
#include "framework/storage/OutsideName.h"

namespace {

// Bits of a Unix file mode: the mask for the kind of file, and the value for a symbolic link.
constexpr zip_uint32_t KindOfFile = 0170000, Link = 0120000;

// Discarding closes an archive without writing changes, so an exception in Write leaves an
// existing file at the path untouched.
struct Discard {
  void operator()(zip_t* archive) const { zip_discard(archive); }
};
using OpenArchive = std::unique_ptr<zip_t, Discard>;

OpenArchive Open(const std::filesystem::path& path, int flags) {
  int code = 0;
  OpenArchive archive(zip_open(path.c_str(), flags, &code));
  if (archive) return archive;
  // Without an archive there is no handle to ask, so the text is made from the code. It is copied
  // before zip_error_fini frees it.
  zip_error_t error;
  zip_error_init_with_code(&error, code);
  const std::string text = zip_error_strerror(&error);
  zip_error_fini(&error);
  throw std::runtime_error("the archive can't be opened: " + text);
}

void Check(bool isGood, zip_t* archive) {
  if (!isGood) throw std::runtime_error(std::string("the archive: ") + zip_strerror(archive));
}

std::string EntryName(zip_t* archive, zip_uint64_t index) {
  const char* name = zip_get_name(archive, index, 0);
  Check(name, archive);
  return name;
}

bool IsLink(zip_t* archive, zip_uint64_t index) {
  zip_uint8_t system = 0;
  zip_uint32_t attributes = 0;
  zip_file_get_external_attributes(archive, index, 0, &system, &attributes);
  // The upper 16 bits hold the mode only if the entry was made on Unix. For example, the mode
  // 0120777 masked with 0170000 gives 0120000, a link.
  return system == ZIP_OPSYS_UNIX && (attributes >> 16 & KindOfFile) == Link;
}

}  // namespace

std::string BundleArchive::BuildPassword() {
  const std::string set = KQConstants::DlcConstants::ArchiveCode;
  return set.empty() ? "cone" : set;
}

void BundleArchive::Read(const std::filesystem::path& path, const std::string& password,
                         const std::function<void(File)>& onFile) {
  const OpenArchive archive = Open(path, ZIP_RDONLY);
  const auto count = static_cast<size_t>(zip_get_num_entries(archive.get(), 0));
  if (count > MaxFiles) throw std::runtime_error("the archive has too many files");
  for (size_t i = 0; i < count; ++i) {
    const std::string name = EntryName(archive.get(), i);
    // Links are refused as well, because a later entry could be written through one to a place
    // outside the folder.
    if (!PathInside(path.parent_path(), name) || IsLink(archive.get(), i)) {
      throw std::runtime_error("the archive must not have a file " + name);
    }
  }
  // One budget for the whole archive, 512 << 20 = 536870912 bytes: after a file of 300 MiB, a
  // second one of that size throws partway.
  int64_t left = MaxBytes;
  for (size_t i = 0; i < count; ++i) {
    File file{EntryName(archive.get(), i), {}};
    // Names of folders end with a slash; they have no content to deliver.
    if (file.Name.ends_with('/')) continue;
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> source(
        zip_fopen_index_encrypted(archive.get(), i, 0, password.c_str()), &zip_fclose);
    Check(source != nullptr, archive.get());
    // The sizes given in the archive can't be trusted.
    uint8_t chunk[1 << 16];
    zip_int64_t read = 0;
    while ((read = zip_fread(source.get(), chunk, sizeof(chunk))) > 0) {
      if ((left -= read) < 0) throw std::runtime_error("the archive is too large");
      file.Content.insert(file.Content.end(), chunk, chunk + read);
    }
    // The loop ends with 0 at the end of the file and with a negative number on an error. Files
    // delivered earlier aren't taken back, so a caller must drop them if Read throws.
    if (read < 0) throw std::runtime_error("the archive is broken at " + file.Name);
    onFile(std::move(file));
  }
}

void BundleArchive::Write(const std::filesystem::path& path, const std::string& password,
                          const std::vector<File>& files) {
  OpenArchive archive = Open(path, ZIP_CREATE | ZIP_TRUNCATE);
  for (const File& file : files) {
    // The last argument, 0, means that libzip neither copies nor frees the content. The files must
    // therefore stay unchanged until zip_close, which reads them.
    zip_source_t* const source =
        zip_source_buffer(archive.get(), file.Content.data(), file.Content.size(), 0);
    const zip_int64_t index = zip_file_add(archive.get(), file.Name.c_str(), source, ZIP_FL_ENC_UTF_8);
    // The archive owns the source only after it was added successfully.
    if (index < 0) zip_source_free(source);
    Check(index >= 0 && zip_file_set_encryption(archive.get(), static_cast<zip_uint64_t>(index),
                                                ZIP_EM_AES_256, password.c_str()) == 0,
          archive.get());
  }
  // If closing fails, the archive is still open: its error text can be read, and the pointer
  // discards it.
  Check(zip_close(archive.get()) == 0, archive.get());
  // zip_close has already freed it.
  static_cast<void>(archive.release());
}
