/*
 * Tests a save file through its layers: a JSON store on top of a backup, encryption, and files on
 * a disk that can be made to fail. SaveFolder builds new layers on each call, so a value that is
 * read back comes from the file and not from a store's memory. The asynchronous tests put
 * AsyncAccess between store and layers and call WritePendingData to write at a known moment. The
 * last two work as a pair: a child process saves without end, and its parent kills it and examines
 * what is left.
 */
#include <openssl/evp.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "KilledProgram.h"
#include "TestFolder.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/storage/AsyncAccess.h"
#include "framework/storage/AsyncJsonDataStore.h"
#include "framework/storage/BackupAccess.h"
#include "framework/storage/EncryptedAccess.h"
#include "framework/storage/FileAccess.h"
#include "framework/storage/FolderLock.h"
#include "framework/storage/Utf16.h"
#include "framework/threading/ApplicationLifecycle.h"

namespace {

/// Disk that can run full, or lose written data without reporting an error.
class SmallDisk : public Disk {
 public:
  // Bytes that can still be written; deleting a file gives nothing back. Atomic because the save
  // thread may write while a test changes it.
  std::atomic<int64_t> Room = INT64_MAX;
  bool DropsWrites = false;

 protected:
  // Behaves like the system's write: it may take fewer bytes than asked, or returns -1 and sets
  // errno. With a Room of 100, a write of 112 bytes takes 100 and the next one fails.
  int64_t WriteSome(int file, const uint8_t* bytes, size_t count) override {
    if (Room <= 0) {
      errno = ENOSPC;
      return -1;
    }
    // Claims success without writing, so only reading the file back can reveal the loss.
    if (DropsWrites) return static_cast<int64_t>(count);
    const int64_t written = Disk::WriteSome(file, bytes, std::min<size_t>(count, Room));
    Room -= written;
    return written;
  }
};

// Echo follows from Count, so a state mixed from two saves shows up as a pair that doesn't match.
class SavedProgress : public Describable {
 public:
  int32_t Count = 0;
  std::string Echo;

  explicit SavedProgress(int count = 0) : Count(count), Echo(EchoOf(count)) {}
  void Describe(Fields& fields) override {
    fields("Count", Count);
    fields("Echo", Echo);
  }
  static std::string EchoOf(int count) {
    // Lengths run from 1000 to 19000, so successive files differ in size. A count of 8 gives 1000
    // + 1 * 3000 = 4000 times the letter 'i'.
    return std::string(1000 + count % 7 * 3000, static_cast<char>('a' + count % 26));
  }
};

/// Storage layers of the game's save file, by default in a temporary folder.
class SaveFolder {
 public:
  // Has to stay above the two paths, which are built from it in the order of declaration.
  const std::string Folder;
  const std::string Permanent = Folder + "/save";
  const std::string Backup = Folder + "/tmp_save";
  // Shared by all layers, so a full disk affects the save file and its backup alike.
  std::shared_ptr<SmallDisk> Files = std::make_shared<SmallDisk>();

  explicit SaveFolder(std::string folder = MakeTestFolder()) : Folder(std::move(folder)) {}
  std::shared_ptr<IDataStoreAccess> Encrypted(const std::string& path) const {
    return std::make_shared<EncryptedAccess>(std::make_shared<FileAccess>(path, Files));
  }
  std::shared_ptr<IDataStoreAccess> Layers() const {
    return std::make_shared<BackupAccess>(Encrypted(Permanent), Encrypted(Backup), Files);
  }
  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(Folder))
      names.push_back(entry.path().filename());
    // A directory is listed in no particular order, so the names are sorted for comparison.
    std::sort(names.begin(), names.end());
    return names;
  }
};

// Decrypts without EncryptedAccess, so that a change of the layout can't go unnoticed. Bytes 0 to
// 15 are the start vector, 16 to 47 the AES-256 key, and the encrypted blocks begin at 48. The
// file has to be longer than that.
Bytes Decrypt(const Bytes& file) {
  Bytes plain(file.size());
  int count = 0, last = 0;
  EVP_CIPHER_CTX* cipher = EVP_CIPHER_CTX_new();
  EVP_DecryptInit_ex(cipher, EVP_aes_256_cbc(), nullptr, &file[16], &file[0]);
  EVP_DecryptUpdate(cipher, plain.data(), &count, &file[48], static_cast<int>(file.size()) - 48);
  EXPECT_EQ(EVP_DecryptFinal_ex(cipher, plain.data() + count, &last), 1);
  EVP_CIPHER_CTX_free(cipher);
  // The padding was counted in the buffer's size but not in count + last, so this cuts it off.
  plain.resize(count + last);
  return plain;
}

}  // namespace

TEST(SaveFile, HasItsFixedLayoutAndFallsBackOnTheBackup) {
  SaveFolder folder;
  JsonDataStore(folder.Layers()).Set("latestVersion", "1.2.3");
  // The backup is gone once the write has succeeded.
  EXPECT_EQ(folder.Names(), std::vector<std::string>{"save"});
  const Bytes file = folder.Files->Read(folder.Permanent);
  // The JSON has 25 characters, so 50 bytes in UTF-16, padded to 64; with the 48 bytes in front
  // that makes 112.
  ASSERT_EQ(file.size(), 112u);
  EXPECT_EQ(TextFromUtf16(Decrypt(file)), R"({"latestVersion":"1.2.3"})");
  JsonDataStore(folder.Layers()).Save();
  const Bytes again = folder.Files->Read(folder.Permanent);
  EXPECT_FALSE(std::equal(file.begin(), file.begin() + 16, again.begin())) << "each write has its own start";
  EXPECT_FALSE(std::equal(file.begin() + 16, file.begin() + 48, again.begin() + 16)) << "and key";
  struct stat status;
  ASSERT_EQ(stat(folder.Permanent.c_str(), &status), 0);
  // Only the owner may read and write the file.
  EXPECT_EQ(status.st_mode & 0777, 0600u);

  const auto expectBackup = [&] {
    const JsonDataStore store(folder.Layers());
    EXPECT_EQ(store.Get("latestVersion", ""), "1.2.3");
    EXPECT_EQ(store.LastSeenError(), "Fallback on backup.");
  };
  // Leaves the backup as the only file. It has to survive all three reads, while the save file is
  // first missing, then one byte shorter than its 48-byte start, and finally cut off inside its
  // JSON.
  std::filesystem::rename(folder.Permanent, folder.Backup);
  expectBackup();
  folder.Files->Write(folder.Permanent, Bytes(47, 1));
  expectBackup();
  // A file that decrypts correctly but whose text is truncated.
  folder.Encrypted(folder.Permanent)->WriteData(Utf16FromText(R"({"a":"c)"));
  expectBackup();
}

TEST(SaveFile, KeepsEveryKindOfText) {
  SaveFolder folder;
  // Contains characters that JSON has to escape and an emoji that takes two UTF-16 units, and is
  // used both as key and as value.
  const std::string text = "\"quoted\" \\ \n tab\t é 漢 😀";
  JsonDataStore(folder.Layers()).Set(text, text);
  EXPECT_EQ(JsonDataStore(folder.Layers()).Get(text, ""), text);
}

TEST(SaveFile, BrokenFilesGiveAnEmptyStoreAndAreKept) {
  const auto text = [](const std::string& json) { return Utf16FromText(json); };
  const std::string deep = "{\"a\":" + std::string(5000, '[') + std::string(5000, ']') + "}";
  const Bytes utf8 = {'{', '"', 'a', '"', ':', '"', 'b', '"', '}'};
  // These are encrypted correctly, so they fail only after decryption. The bytes 00 d8 are the
  // first half of a surrogate pair in little-endian order, without its second half.
  const std::pair<const char*, Bytes> contents[] = {{"wrong kind", text("[1]")},
                                                    {"none", text("null")},
                                                    {"value that is no text", text("{\"a\":1}")},
                                                    {"cut JSON", text("{\"a\":\"b\"")},
                                                    {"deep", text(deep)},
                                                    {"UTF-8", utf8},
                                                    {"half a pair", {0x00, 0xd8, 0, 0}}};
  // These fail before there is any text. 47 bytes are less than the 48 in front of the blocks, and
  // 48 leave no block. 77 leave 29, which isn't a multiple of 16, and 80 leave two whole blocks
  // whose padding is wrong.
  std::vector<std::pair<std::string, Bytes>> files = {{"short", Bytes(47, 1)},
                                                      {"no blocks", Bytes(48, 1)},
                                                      {"odd length", Bytes(77, 1)},
                                                      {"bad padding", Bytes(80, 1)}};
  for (const auto& [name, content] : contents) {
    SaveFolder folder;
    folder.Encrypted(folder.Permanent)->WriteData(content);
    files.emplace_back(name, folder.Files->Read(folder.Permanent));
  }
  for (const auto& [name, content] : files) {
    SaveFolder folder;
    folder.Files->Write(folder.Permanent, content);
    JsonDataStore store(folder.Layers());
    EXPECT_FALSE(store.Contains("a")) << name;
    EXPECT_NE(store.LastSeenError(), "") << name;
    store.Set("new", "1");
    EXPECT_EQ(JsonDataStore(folder.Layers()).Get("new", ""), "1") << name;
    // The store starts empty and can be written again, but the bytes it couldn't read are kept
    // beside it.
    EXPECT_EQ(folder.Files->Read(folder.Permanent + ".unreadable"), content) << name;
  }
  SaveFolder folder;
  EXPECT_EQ(JsonDataStore(folder.Layers()).LastSeenError(), "") << "a missing file is no error";
  // An empty file, unlike a missing one, is reported.
  folder.Files->Write(folder.Permanent, {});
  EXPECT_EQ(JsonDataStore(folder.Layers()).LastSeenError(), "Data Store existed, but was empty.");
}

TEST(SaveFile, AFullDiskKeepsTheOldStateAndSavesOnceThereIsRoom) {
  SaveFolder folder;
  auto saving = std::make_shared<AsyncAccess>(folder.Layers());
  AsyncJsonDataStore store(saving);
  store.SetPending("p", std::make_shared<SavedProgress>(1), false);
  saving->WritePendingData();
  store.SetPending("p", std::make_shared<SavedProgress>(2), false);
  // The second state needs several thousand bytes, so its write breaks off in the middle.
  folder.Files->Room = 100;
  saving->WritePendingData();
  EXPECT_NE(store.LastSeenError(), "");
  EXPECT_TRUE(saving->IsFailing());
  // The save thread may still be writing a temporary file.
  auto names = folder.Names();
  // Waits up to 1000 times 20 ms, about 20 seconds, for the unfinished file to be removed.
  for (int i = 0; i < 1000 && names.size() > 1; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    names = folder.Names();
  }
  EXPECT_EQ(names, std::vector<std::string>{"save"});
  const std::string before = JsonDataStore(folder.Layers()).Get("p", "");
  folder.Files->Room = INT64_MAX;
  // No new SetPending is needed: the change that failed is still pending and is written now.
  saving->WritePendingData();
  EXPECT_FALSE(saving->IsFailing());
  const std::string after = JsonDataStore(folder.Layers()).Get("p", "");
  EXPECT_TRUE(before.starts_with("{\"Count\":1,"));
  EXPECT_TRUE(after.starts_with("{\"Count\":2,"));
}

TEST(SaveFile, IsReplacedWhenThereIsRoomForOneMoreFileOnly) {
  SaveFolder folder;
  JsonDataStore(folder.Layers()).Set("a", "old");
  // The new file takes 80 bytes: 48 in front and 22 bytes of text padded to 32. 150 bytes are
  // enough for one such file but not for two, so the content may be written only once.
  folder.Files->Room = 150;
  JsonDataStore(folder.Layers()).Set("a", "new");
  EXPECT_EQ(JsonDataStore(folder.Layers()).Get("a", ""), "new");
  EXPECT_EQ(folder.Names(), std::vector<std::string>{"save"});
}

TEST(SaveFile, ItsFolderBelongsToOneGameAtATime) {
  SaveFolder folder;
  std::filesystem::create_directories(folder.Folder + "/online");
  // The folder "online" doesn't count as foreign, but the photo added next does.
  EXPECT_FALSE(FolderLock::HasForeignFiles(folder.Folder)) << "a server may have started first";
  { std::ofstream(folder.Folder + "/photo") << "a day at the sea"; }
  EXPECT_TRUE(FolderLock::HasForeignFiles(folder.Folder));
  {
    const FolderLock first(folder.Folder);
    EXPECT_TRUE(first.IsMine());
    // A second lock fails even in the same process, as long as the first one exists.
    EXPECT_FALSE(FolderLock(folder.Folder).IsMine());
  }
  // The first lock ended with its block, so the folder is free again. The photo is still there,
  // but a folder that was locked once no longer counts as foreign.
  EXPECT_TRUE(FolderLock(folder.Folder).IsMine());
  EXPECT_FALSE(FolderLock::HasForeignFiles(folder.Folder)) << "a game has used it";
  EXPECT_TRUE(FolderLock("/proc/nowhere").IsMine()) << "what can't be written can't be lost";
}

TEST(SaveFile, ABackupThatDoesntReadBackReplacesNothing) {
  SaveFolder folder;
  JsonDataStore(folder.Layers()).Set("a", "old");
  folder.Files->DropsWrites = true;
  // The disk reports success, so the write can fail only because the backup is read back before it
  // replaces the save file.
  EXPECT_FALSE(folder.Layers()->WriteData(Utf16FromText(R"({"a":"new"})")));
  EXPECT_EQ(JsonDataStore(folder.Layers()).Get("a", ""), "old");
}

TEST(SaveFile, PendingChangesAreWrittenOnceAndNeverOverNewerOnes) {
  /// Counts the writes without accessing a file.
  class Counter : public FileAccess {
   public:
    // Atomic because writes may also come from the save thread.
    std::atomic<int> Writes = 0;
    Counter() : FileAccess("unused") {}
    std::optional<Bytes> ReadData() override { return std::nullopt; }
    bool WriteData(const Bytes&) override { return ++Writes > 0; }
  };
  auto counter = std::make_shared<Counter>();
  auto saving = std::make_shared<AsyncAccess>(counter);
  // While paused, nothing is saved in the background, so the count depends only on the explicit
  // calls. The state is shared by the process and is reset at the end.
  ApplicationLifecycle::ApplicationPauseListeners(true);
  AsyncJsonDataStore store(saving);
  store.SetPending("a", std::make_shared<SavedProgress>(1), false);
  store.SetPending("a", std::make_shared<SavedProgress>(2), false);
  store.SetPending("b", std::make_shared<SavedProgress>(3), false);
  // Replaces the pending value of "b", which must not come back when the pending changes are
  // written.
  store.Set("b", "newer");
  EXPECT_EQ(counter->Writes, 0) << "nothing is written in the background while paused";
  saving->WritePendingData();
  saving->WritePendingData();
  // Three pending values and a direct one share a single write, and the second call finds nothing
  // left to do.
  EXPECT_EQ(counter->Writes, 1);
  EXPECT_TRUE(store.Get("a", "").starts_with("{\"Count\":2,"));
  EXPECT_EQ(store.Get("b", ""), "newer");
  // A null object is stored as the text "null", which is different from removing the key.
  store.SetPending("b", nullptr, false);
  EXPECT_EQ(store.Get("b", ""), "null");
  saving->WritePendingData();
  counter->Writes = 1;
  store.Remove("a");
  saving->WritePendingData();
  EXPECT_EQ(counter->Writes, 1) << "a removal waits for the next change";
  ApplicationLifecycle::ApplicationPauseListeners(false);
}

// Runs only as the child process of the test below: saves continuously and reports each safely written count.
TEST(SaveFile, DISABLED_SavesUntilKilled) {
  const char* path = getenv("GAME_SAVE_FOLDER");
  ASSERT_TRUE(path);
  SaveFolder folder(path);
  auto saving = std::make_shared<AsyncAccess>(folder.Layers());
  AsyncJsonDataStore store(saving);
  SavedProgress last;
  // Continues from the state that the last killed child left. Without a save, "{}" keeps the Count
  // at 0.
  JsonHelper::DeserializeObject(store.Get("p", "{}"), last);
  for (int count = last.Count + 1;; ++count) {
    store.SetPending("p", std::make_shared<SavedProgress>(count), false);
    // Has to finish before the count is reported, because the parent relies on each reported count
    // being in the file.
    saving->WritePendingData();
    KilledProgram::Tell(count);
  }
}

TEST(SaveFile, SurvivesBeingKilledAtAnyMoment) {
  SaveFolder folder;
  // Set before the child starts, so that it inherits the folder's path.
  setenv("GAME_SAVE_FOLDER", folder.Folder.c_str(), 1);
  // All rounds use the same folder, so each child also has to start from what the kill before it
  // left.
  for (int round = KilledProgram::Rounds(20); round > 0; --round) {
    const auto safe = KilledProgram::Run("SaveFile.DISABLED_SavesUntilKilled", 20000);
    ASSERT_TRUE(safe) << "the child ended by itself";
    JsonDataStore store(folder.Layers());
    SavedProgress loaded;
    JsonHelper::DeserializeObject(store.Get("p", "{}"), loaded);
    // After a report of 41 the file holds 41, or 42 if the child was killed between writing and
    // reporting. Anything lower is a lost save.
    EXPECT_TRUE(loaded.Count == *safe || loaded.Count == *safe + 1) << loaded.Count << " after " << *safe;
    EXPECT_EQ(loaded.Echo, SavedProgress::EchoOf(loaded.Count));
  }
}
