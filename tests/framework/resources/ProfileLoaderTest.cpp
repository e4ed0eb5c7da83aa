/*
 * Tests loaders that find text files by name below a data folder shared by the whole process,
 * which each test replaces with a temporary one. Files are saved and then read back singly, as an
 * ordered set or as a whole directory, either at once or through callbacks. The last tests put
 * several places on top of one another, such as downloads, extra folders and a copy for tools, and
 * check which of them wins.
 */
#include "framework/resources/KQProfileLoader.h"

#include <gmock/gmock.h>

#include <future>

#include "TestFolder.h"
#include "framework/profiles/ExtendableProfile.h"
#include "framework/resources/FileLoader.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/BaseTaskQueueRunner.h"

namespace {

/// Sets a data folder for the test and restores the previous one afterwards.
class DataFolder {
 public:
  DataFolder() { TextResources::SetFolder(_folder); }
  const std::string& Path() const { return _folder; }
  ~DataFolder() { TextResources::SetFolder(_before); }

 private:
  // Initialised before the constructor's body sets the new folder, so the destructor can put the
  // old one back.
  const std::string _before = TextResources::Folder(), _folder = MakeTestFolder();
};

}  // namespace

TEST(ProfileLoader, WritesFilesAndFindsThemAgain) {
  DataFolder folder;
  ProfileLoader files("", "Data/", {}, false);
  files.CreateDirectory("Universes");
  files.Save("one", "Universes/", "1");
  files.Save("two", "Universes/", "2");
  // Writes with a different extension into the same folder; this file must not appear in the
  // listing below.
  ProfileLoader("", "Data/", ".JSON", false).Save("other", "Universes/", "3");
  // A name that itself ends in .json stays separate from "two" and isn't shortened to it.
  files.Save("two.json", "Universes/", "4");
  EXPECT_EQ(files.LoadAllInDirectory("Universes/").Keys(),
            (std::vector<std::string>{"one", "two", "two.json"}));

  ProfileLoader resources("", "Data/");
  EXPECT_EQ(resources.Load("one", "Universes/"), "1");
  files.Delete("one", "Universes/");
  // A missing file gives an empty result, while a missing directory throws, as the next check
  // shows.
  EXPECT_EQ(resources.Load("one", "Universes/"), std::nullopt);
  EXPECT_THROW(files.LoadAllInDirectory("Nowhere/"), std::filesystem::filesystem_error);
}

TEST(FileLoader, ReadsSavedFilesAndReportsFailures) {
  DataFolder folder;
  std::promise<std::string> result;
  // Serves for success and failure alike, so a wrong outcome shows up as an unexpected text
  // instead of a test that hangs.
  const auto end = [&](const std::string& text) { result.set_value(text); };
  // Waits for one callback and then installs a new promise for the next. Each operation has to be
  // followed by next() before another starts, since a promise accepts only one value.
  const auto next = [&] {
    const std::string text = result.get_future().get();
    result = {};
    return text;
  };
  SaveVersion version;
  version.FileNumber = 7;
  // The folder "new" doesn't exist yet, so saving has to create it.
  FileSaver::SaveObject(
      version, folder.Path() + "/new/version", [&] { end("saved"); }, end);
  EXPECT_EQ(next(), "saved");
  const auto tell = [&](const std::shared_ptr<SaveVersion>& read) { end(read->ToString()); };
  FileLoader::LoadObject<SaveVersion>(folder.Path() + "/new/version", tell, end);
  EXPECT_EQ(next(), version.ToString());
  // Replaces the file with text that isn't JSON, so reading it as an object has to take the error
  // callback.
  FileSaver::SaveText(
      "Glacé", folder.Path() + "/new/version", [&] { end("saved"); }, end);
  EXPECT_EQ(next(), "saved");
  FileLoader::LoadObject<SaveVersion>(folder.Path() + "/new/version", tell, end);
  EXPECT_THAT(next(), testing::HasSubstr("can't be understood"));
  // The callback for the outcome that isn't expected may be null, here and in the opposite case
  // below.
  FileLoader::LoadText(folder.Path() + "/new/version", end, nullptr);
  EXPECT_EQ(next(), "Glacé");
  FileLoader::LoadText(folder.Path() + "/missing", nullptr, end);
  EXPECT_NE(next(), "");
}

TEST(ProfileLoader, SetsKeepTheOrderOfTheirNames) {
  DataFolder folder;
  BaseTaskQueueRunner mainThread;
  ProfileLoader loader("", "Data/");
  loader.Save("a", "", "A");
  loader.Save("c", "", "C");
  ProfileLoader::TextSet texts;
  ProfileLoader::TextMap all;
  // "b" was never saved. The set keeps the requested order and leaves a gap: "C", nothing, "A".
  loader.LoadSetAsync({"c", "b", "a"}, "", [&](ProfileLoader::TextSet loaded) { texts = std::move(loaded); });
  loader.LoadAllInDirectoryAsync("", [&](ProfileLoader::TextMap loaded) { all = std::move(loaded); });
  // Results arrive only while the main thread's queue is updated, not during the calls.
  EXPECT_TRUE(texts.empty());
  // There is no waiting between the frames, so both loads have to finish within these five
  // updates.
  for (int frame = 0; frame < 5; ++frame) mainThread.Update(0.02f);
  EXPECT_EQ(texts, (ProfileLoader::TextSet{"C", std::nullopt, "A"}));
  EXPECT_EQ(all.Keys(), (std::vector<std::string>{"a", "c"}));
}

TEST(ProfileLoader, PrefersDownloadsThenExtraFoldersThenShippedFiles) {
  // Knows a single path and gives nothing for others, which sends the loader on to the next place.
  struct Downloads : IDownloadedContent {
    std::optional<std::string> LoadContent(const std::string& path) override {
      return path == "Data/Texts/a.json" ? std::optional<std::string>("downloaded") : std::nullopt;
    }
  } downloads;
  const DataFolder folder;
  KQProfileLoader loader;
  // Each file contains the name of its place, so the loaded text tells where it came from.
  for (const char* place : {"", "extra/"}) {
    loader.CreateDirectory(place + std::string("Texts"));
    for (const char* name : {"a", "b"}) loader.Save(name, place + std::string("Texts/"), place);
  }
  loader.Save("c", "Texts/", "shipped");
  TextResources::SetFolder(folder.Path(), {folder.Path() + "/extra"});
  KQProfileLoader::Downloads = &downloads;
  // "a" exists in all three places and comes from the download, "b" comes from the extra folder,
  // and "c" exists only among the shipped files.
  EXPECT_EQ(loader.LoadSet({"a", "b", "c"}, "Texts/"),
            (ProfileLoader::TextSet{"downloaded", "extra/", "shipped"}));
  // The pointer is static and leads to a local object, so it has to be reset before the test ends.
  KQProfileLoader::Downloads = nullptr;
  EXPECT_EQ(loader.Load("a", "Texts/"), "extra/");
}

TEST(ProfileLoader, ToolsWorkOnTheCopyThatBecomesADownload) {
  const DataFolder folder;
  KQProfileLoader loader;
  loader.IsEditorToolsMode = true;
  loader.CreateDirectory("Texts");
  loader.Save("a", "Texts/", "shipped");
  // There is no copy yet, so the tools fall back on the shipped file.
  EXPECT_EQ(loader.LoadUsingEditorMode("a", "Texts/"), "shipped");
  loader.CreateLocalDlcFile("a", "Texts/", "copy");
  EXPECT_EQ(loader.LoadUsingEditorMode("a", "Texts/"), "copy");
  EXPECT_EQ(loader.Load("a", "Texts/"), "shipped") << "the game itself";

  KQProfileLoader::IsDLCMode = [](const std::string&) { return true; };
  // In this mode saving changes only the copy, so the shipped file keeps its old text.
  loader.Save("a", "Texts/", "new");
  EXPECT_EQ(loader.GetLocalDlcFile("a", "Texts/"), "new");
  EXPECT_EQ(loader.GetInBuildFile("a", "Texts/"), "shipped");
  KQProfileLoader::IsDLCMode = nullptr;
  // With the mode off, saving updates the shipped file and the existing copy together; otherwise
  // the tools would go on seeing "new".
  loader.Save("a", "Texts/", "newer");
  EXPECT_EQ(loader.GetLocalDlcFile("a", "Texts/"), "newer");
  EXPECT_EQ(loader.GetInBuildFile("a", "Texts/"), "newer");

  // Removes both files, which is why no copy is left for the last call to delete.
  loader.Delete("a", "Texts/");
  EXPECT_EQ(loader.LoadUsingEditorMode("a", "Texts/"), std::nullopt);
  EXPECT_FALSE(loader.DeleteLocalDlcFile("a", "Texts/"));
}
