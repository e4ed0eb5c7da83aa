/*
 * Publishes bundles of files into an online folder and checks what a DLCManager downloads,
 * promotes and loads from them. A test usually calls Publish, then Update, which syncs the
 * archives and promotes them into player/dlc, and then Load, which reads what the game would see.
 * Start replaces the manager to act as a restart on the same files. The waiting helpers drive the
 * task queue frame by frame, since answers arrive asynchronously. Many tests damage archives,
 * manifests or folders between these steps, and expect the old content and the player's save to
 * stay as they were.
 */
#include <gmock/gmock.h>
#include <spdlog/fmt/fmt.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <future>

#include "TestFolder.h"
#include "framework/core/Json.h"
#include "framework/network/HttpClient.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "framework/threading/TaskQueue.h"
#include "sdk/downloads/DownloadsClient.h"
#include "services/content/BundleArchive.h"
#include "services/content/BundlePublisher.h"
#include "services/content/DLCManager.h"
#include "services/content/OTAConfigurationProfile.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Texts = std::vector<std::pair<std::string, std::string>>;

// Owns a complete chain from the online folder to the manager. The service refers to the store,
// and the manager refers to the service and the network, so the order in which they are created
// and destroyed matters.
class DownloadsTest : public testing::Test {
 protected:
  DownloadsTest() {
    fs::create_directories(Folder / "player");
    Store = std::make_unique<OnlineStore>(Folder / "online");
    Service = std::make_unique<DownloadsClient>(*Store);
    Network = std::make_unique<HttpClient>(Folder / "online");
    Start();
  }
  ~DownloadsTest() override {
    // The manager goes first because it holds references to the others. The queue is cleared last,
    // so that tasks they left behind don't run in the next test.
    Manager.reset();
    Network.reset();
    Store.reset();
    TaskQueue::Clear();
  }

  /// Simulates a restart of the game.
  void Start() {
    // Destroys the old manager before the new one is built. Assigning alone would build the new
    // one first, and both would work on the same folder for a moment.
    Manager.reset();
    Manager = std::make_unique<DLCManager>(Folder / "player", *Service, *Network);
    Manager->InitializeCritical();
    // Makes the next Sync call InitializeNonCritical again, as each manager needs it once.
    _isStarted = false;
  }
  void Publish(const std::string& name, const Texts& files, int priority = 0,
               int version = KQConstants::DlcConstants::DlcVersion) {
    const fs::path source = Folder / "source";
    // The bundle contains exactly the given files, so a file that is left out of a later
    // publication is withdrawn from it.
    fs::remove_all(source);
    for (const auto& [file, text] : files) Write(source / file, text);
    BundlePublisher(Folder / "online", version).Publish(name, source, priority);
  }
  // Takes the first file whose name begins with the bundle's name, or an empty path if there is
  // none. The order of a directory is unspecified, so the prefix should fit one archive only.
  fs::path FindArchive(const std::string& name) const {
    for (const auto& file : fs::directory_iterator(Folder / "online/downloads")) {
      if (file.path().filename().string().starts_with(name)) return file.path();
    }
    return {};
  }
  static void Write(const fs::path& path, const std::string& text) {
    fs::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << text;
  }
  static std::string Read(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  void RunUntil(const std::function<bool()>& isDone) {
    // Gives up after 12000 rounds of 5 ms, thus at least 60 seconds. The ASSERT then ends this
    // helper but not the test that called it.
    for (int i = 0; i < 12000 && !isDone(); ++i) {
      std::this_thread::sleep_for(5ms);
      Frames.Update(0.005f);
    }
    ASSERT_TRUE(isDone());
  }
  void Sync() {
    bool isDone = false;
    if (!_isStarted) Manager->InitializeNonCritical();
    _isStarted = true;
    RunUntil([&] { return Manager->GetPromotionStatus() != DLCManager::DLCStatusDownloading; });
    // The first download may already have found something. Another sync isn't needed then, and the
    // caller can promote it.
    if (Manager->IsReadyToPromote()) return;
    Manager->Sync([&] { isDone = true; });
    RunUntil([&] { return isDone; });
  }
  /// Returns whether any file has changed.
  bool Promote() {
    // Empty until the manager answers, which keeps "no answer yet" apart from the answer false.
    std::optional<bool> didChange;
    Manager->PromoteDLC([&](bool changed) { didChange = changed; });
    RunUntil([&] { return didChange.has_value(); });
    return didChange.value_or(false);
  }
  bool Update() {
    Sync();
    return Promote();
  }
  // Files are addressed below Data. "none" stands for a file that can't be loaded, so results can
  // be compared and joined as plain text.
  std::string Load(const std::string& file) { return Manager->LoadContent("Data/" + file).value_or("none"); }

  // Has to be declared before the other members, since the constructor builds them from its
  // subfolders and they are destroyed before it.
  const fs::path Folder = MakeTestFolder();
  BaseTaskQueueRunner Frames;
  std::unique_ptr<OnlineStore> Store;
  std::unique_ptr<DownloadsClient> Service;
  std::unique_ptr<HttpClient> Network;
  std::unique_ptr<DLCManager> Manager;

 private:
  bool _isStarted = false;
};

TEST_F(DownloadsTest, NewContentComesWhenItIsPromotedAndGoesWhenItIsWithdrawn) {
  std::vector<std::string> seen;
  Manager->AddResponder([&](bool didChange, const DLCManager::Callback& done) {
    seen.push_back(didChange ? "changed" : "same");
    // Answers in a later task instead of at once, so the promotion has to wait for its responders.
    TaskQueue::AddTask(done);
  });
  EXPECT_EQ(Manager->GetPromotionStatus(), "Waiting To Sync");
  Publish("Level Bundle", {{"Level_1.json", "\"Glacé\""}, {"icon.png", "pixels"}});
  Sync();
  EXPECT_EQ(Manager->GetPromotionStatus(), "Waiting To Promote");
  EXPECT_EQ(Load("Level_1.json"), "none") << "before it is promoted";
  EXPECT_TRUE(Promote());
  EXPECT_EQ(Manager->GetPromotionStatus(), "Synced");
  EXPECT_EQ(Load("Level_1.json"), "\"Glacé\"");
  EXPECT_EQ(Read(Folder / "player/dlc/Data/icon.png"), "pixels");
  // The JSON is readable through Load but not in the stored file, whereas the picture above is
  // stored as it is.
  EXPECT_EQ(Read(Folder / "player/dlc/Data/Level_1.json").find("Glac"), std::string::npos)
      << "stored encrypted";
  EXPECT_FALSE(Update()) << "nothing is new";

  Publish("Level Bundle", {{"Level_2.json", "2"}});
  EXPECT_TRUE(Update());
  EXPECT_EQ(Load("Level_1.json"), "none");
  Start();
  EXPECT_EQ(Load("Level_2.json"), "2") << "after a new start";
  // One entry for each promotion, including the one without news. The manager after the restart
  // has no responder, so it adds nothing.
  EXPECT_THAT(seen, ElementsAre("changed", "same", "changed"));
}

TEST_F(DownloadsTest, AFileMayMoveToAnotherBundle) {
  Publish("First", {{"moving.json", "1"}, {"a.json", "a"}}, 2);
  Publish("Second", {{"b.json", "b"}}, 1);
  EXPECT_TRUE(Update());
  // The file moves from the first bundle to the second.
  Publish("First", {{"a.json", "a2"}}, 2);
  // Now the second bundle has the file and the first doesn't. Cleaning up after the first must not
  // delete the copy that came with the second.
  Publish("Second", {{"b.json", "b"}, {"moving.json", "2"}}, 1);
  EXPECT_TRUE(Update());
  EXPECT_EQ(Load("moving.json"), "2");
  EXPECT_EQ(Load("a.json"), "a2");
  const BundlePublisher publisher(Folder / "online");
  // The source folder still holds the files of "Second", and a bundle doesn't share files with
  // itself. For "Third", both files are taken.
  EXPECT_THAT(publisher.FindSharedFiles("Second", Folder / "source"), IsEmpty());
  const auto shared = publisher.FindSharedFiles("Third", Folder / "source");
  ASSERT_EQ(shared.size(), 2);
  EXPECT_EQ(shared[1].Path + " in " + shared[1].Bundle, "moving.json in Second");

  // A deleted file is downloaded again.
  fs::remove(Folder / "player/dlc/Data/moving.json");
  EXPECT_TRUE(Update());
  EXPECT_EQ(Load("moving.json"), "2");
  publisher.Withdraw("Second");
  // Withdrawing a bundle that isn't offered is an error. Another test relies on this to prove that
  // bundles are offered.
  EXPECT_THROW(publisher.Withdraw("Second"), std::invalid_argument);
  EXPECT_TRUE(Update());
  EXPECT_EQ(Load("moving.json"), "none");
}

// The table is applied from top to bottom to the same folder. The bundle with the highest priority
// provides the price: a new Summer price of 36 stays hidden behind Weekend's 10, and shows only
// when Weekend is withdrawn and Sale no longer contains the file.
TEST_F(DownloadsTest, ASharedFileComesFromTheLastBundleThatHasIt) {
  const BundlePublisher publisher(Folder / "online");
  struct {
    const char* Bundle;
    /// Empty: the bundle is withdrawn.
    Texts Files;
    int Priority;
    const char* Price;
  } const changes[] = {
      {"Summer", {{"prices.json", "35"}}, 1, "35"},
      {"Sale", {{"prices.json", "20"}, {"a.json", "1"}}, 2, "20"},
      {"Weekend", {{"prices.json", "10"}}, 3, "10"},
      {"Summer", {{"prices.json", "36"}}, 1, "10"},
      {"Weekend", {}, 3, "20"},
      {"Sale", {{"a.json", "2"}}, 2, "36"},
      {"Summer", {}, 1, "none"},
  };
  for (const auto& [bundle, files, priority, price] : changes) {
    SCOPED_TRACE(fmt::format("{} changes, and the price is {}", bundle, price));
    files.empty() ? publisher.Withdraw(bundle) : Publish(bundle, files, priority);
    Update();
    EXPECT_EQ(Load("prices.json"), price);
    // A second update must find nothing, or shared files would be downloaded again and again by
    // bundles that overwrite each other.
    EXPECT_FALSE(Update()) << "nothing is left to download";
  }

  // All three have priority 0 now, and the bundle published last provides the price.
  Publish("Summer", {{"prices.json", "35"}});
  Publish("Sale", {{"prices.json", "20"}});
  Publish("Weekend", {{"prices.json", "10"}});
  Update();
  const fs::path archive = FindArchive("Sale");
  const std::string good = Read(archive);
  // Sale's price was covered by Weekend's, so it has to be downloaded again once Weekend is gone.
  // Without the archive this fails, and the old price stays in place instead of leaving the game
  // with none.
  fs::remove(archive);
  publisher.Withdraw("Weekend");
  Update();
  EXPECT_EQ(Load("prices.json"), "10") << "until the sale arrives";
  EXPECT_FALSE(Manager->HasAllUsableBundles());
  Write(archive, good);
  Start();
  Update();
  EXPECT_EQ(Load("prices.json"), "20");
}

TEST_F(DownloadsTest, ANewBundleOverridesAKeptOneThatIsNoLongerOffered) {
  // Writes a manifest by hand that offers a single bundle. The same text serves as archive name,
  // short code, hash and content, so the second offer differs from the first in all of them.
  const auto offer = [&](const char* name, const char* level) {
    const BundleArchive::File file{"Data/Level_1.json", {static_cast<uint8_t>(*level)}};
    BundleArchive::Write(Folder / "online/downloads" / level, BundleArchive::BuildPassword(), {file});
    DLCManifest manifest;
    // Pretends that the manifest comes from a later version of the game.
    manifest.serverVersion = KQConstants::DlcConstants::DlcVersion + 1;
    DLCBundle& bundle = manifest.bundles.emplace_back();
    bundle.Name = name;
    bundle.ShortCode = bundle.FileHash = level;
    bundle.MaxVersion = 9999;
    Write(Folder / "online/downloads/manifest.json", WriteJson(manifest));
    Update();
    return Load("Level_1.json");
  };
  fs::create_directories(Folder / "online/downloads");
  EXPECT_EQ(offer("Level Bundle", "1"), "1");
  EXPECT_EQ(offer("Mended Levels", "2"), "2");
}

TEST_F(DownloadsTest, OtherVersionsOfTheGameOnlyShareEvents) {
  constexpr int version = KQConstants::DlcConstants::DlcVersion;
  const std::string event = "LiveOps/Actions/party.json";
  // Tries the neighbours on both sides. The other version's prices of 35 and 40 must be ignored,
  // while its event replaces "old", hence "20new".
  for (const int other : {version - 1, version + 1}) {
    SCOPED_TRACE(other);
    Publish("Party", {{"prices.json", "20"}, {event, "old"}});
    Update();
    Publish("Party", {{"prices.json", "35"}, {event, "new"}}, 0, other);
    Publish("Texts", {{"prices.json", "40"}}, 0, other);
    Update();
    EXPECT_EQ(Load("prices.json") + Load(event), "20new");
    // HasAllBundles stays false for a later version even though everything usable has arrived,
    // which is what HasAllUsableBundles reports.
    EXPECT_EQ(Manager->HasAllBundles(), other < version) << "later versions may have more events";
    EXPECT_TRUE(Manager->HasAllUsableBundles());
    EXPECT_FALSE(Update());
  }
  BundlePublisher(Folder / "online").Withdraw("Party");
  Update();
  EXPECT_EQ(Load("prices.json") + Load(event), "nonenone");
}

TEST_F(DownloadsTest, BundlesPublishedAtTheSameTimeAreAllOffered) {
  Write(Folder / "source/a.json", "a");
  const BundlePublisher publisher(Folder / "online");
  const std::vector<std::string> names = {"One", "Two", "Three", "Four", "Five", "Six"};
  std::vector<std::future<void>> publications;
  // The tasks refer to the elements of names, which outlives them because each future is waited
  // for below.
  for (const std::string& name : names)
    publications.push_back(
        std::async(std::launch::async, [&] { publisher.Publish(name, Folder / "source"); }));
  // get throws again whatever the publication threw on its thread.
  for (auto& publication : publications) EXPECT_NO_THROW(publication.get());
  // Withdraw throws for a bundle that isn't offered. Six successes show that no publication
  // overwrote the manifest entry of another.
  for (const std::string& name : names) EXPECT_NO_THROW(publisher.Withdraw(name)) << name;
}

TEST_F(DownloadsTest, ABrokenBundleLeavesEverythingAsItWas) {
  // The save lies next to the dlc folder, where paths that lead out of the archive would hit it.
  Write(Folder / "player/save_data2", "the player");
  Publish("Level Bundle", {{"Level_1.json", "old"}});
  EXPECT_TRUE(Update());

  // Returns a function that replaces an archive by one with this password and these files. The
  // password and files are copied into it, because it runs long after pack has returned.
  const auto pack = [](const std::string& password, const Texts& files) {
    return [=](const fs::path& archive) {
      std::vector<BundleArchive::File> packed;
      for (const auto& [name, text] : files) packed.push_back({name, Bytes(text.begin(), text.end())});
      fs::remove(archive);
      BundleArchive::Write(archive, password, packed);
    };
  };
  const Texts good = {{"Data/Level_1.json", "new"}};
  // Each case damages a freshly published archive in another way: broken data, a wrong password,
  // or well-formed archives with file names that lead out of their folder or replace the manifest.
  const std::vector<std::pair<std::string, std::function<void(const fs::path&)>>> damages = {
      {"cut off", [](const fs::path& archive) { fs::resize_file(archive, fs::file_size(archive) / 2); }},
      {"broken inside",
       [](const fs::path& archive) {
         std::fstream file(archive, std::ios::in | std::ios::out | std::ios::binary);
         file.seekp(80).put('#').put('#');
       }},
      {"no archive", [](const fs::path& archive) { Write(archive, "<html>log in to the network</html>"); }},
      {"missing", [](const fs::path& archive) { fs::remove(archive); }},
      {"wrong password", pack("xxxx", good)},
      {"leaves the folder",
       pack(BundleArchive::BuildPassword(), {{"Data/Level_1.json", "new"}, {"../save_data2", "stolen"}})},
      {"leaves the staging folder",
       pack(BundleArchive::BuildPassword(), {{"Data/../../../save_data2", "stolen"}})},
      {"absolute",
       pack(BundleArchive::BuildPassword(), {{(Folder / "player/save_data2").string(), "stolen"}})},
      {"the manifest", pack(BundleArchive::BuildPassword(), {{"manifest.json", "{}"}})},
  };
  for (const auto& [name, damage] : damages) {
    SCOPED_TRACE(name);
    // The text differs for each case, so there is new content to download each time and the damage
    // is really met.
    Publish("Level Bundle", {{"Level_1.json", "new " + name}});
    damage(FindArchive("Level Bundle"));
    EXPECT_FALSE(Update());
    EXPECT_EQ(Load("Level_1.json"), "old");
    EXPECT_EQ(Read(Folder / "player/save_data2"), "the player");
    // The player's folder holds just the save and dlc. A third entry would be something that an
    // archive put outside its place.
    EXPECT_EQ(std::distance(fs::directory_iterator(Folder / "player"), fs::directory_iterator()), 2);
  }
  Publish("Level Bundle", {{"Level_1.json", "mended"}});
  EXPECT_TRUE(Update());
  EXPECT_EQ(Load("Level_1.json"), "mended");
}

TEST_F(DownloadsTest, ABrokenBundleDoesNotBlockOthers) {
  Publish("First", {{"a.json", "1"}}, 1);
  const fs::path archive = FindArchive("First");
  const std::string good = Read(archive);
  Publish("Second", {{"b.json", "2"}}, 2);
  fs::remove(archive);
  EXPECT_TRUE(Update());
  EXPECT_EQ(Load("a.json") + Load("b.json"), "none2");
  // A missing archive may still arrive, so it counts as usable. A broken one doesn't, until its
  // content changes.
  EXPECT_FALSE(Manager->HasAllUsableBundles()) << "a later download may succeed";
  Write(archive, "broken");
  EXPECT_FALSE(Update());
  EXPECT_FALSE(Manager->HasAllBundles());
  EXPECT_TRUE(Manager->HasAllUsableBundles()) << "events must not wait for a broken archive";
  // Restoring the archive is enough: the broken download isn't remembered as final, and no new
  // publication is needed.
  Write(archive, good);
  EXPECT_TRUE(Update());
  EXPECT_TRUE(Manager->HasAllBundles());
  Start();
  EXPECT_EQ(Load("a.json") + Load("b.json"), "12") << "also after a new start";
}

TEST_F(DownloadsTest, AFileThatCannotBeReplacedIsDownloadedAgain) {
  // Files can't be moved from this folder, since it is on another file system.
  const fs::path elsewhere = "/dev/shm/downloads-" + std::to_string(getpid());
  std::error_code failed;
  if (!fs::create_directory(elsewhere, failed)) GTEST_SKIP() << failed.message();
  Publish("Level Bundle", {{"Level_1.json", "old"}});
  EXPECT_TRUE(Update());
  // Replaces the staging folder by a link to the other file system. Creating the link would throw
  // if the folder still existed after the first update.
  fs::create_directory_symlink(elsewhere, Folder / "player/dlc/temp");
  Publish("Level Bundle", {{"Level_1.json", "new"}});
  Update();
  // The failed move must leave the old file readable, and must not record the bundle as installed,
  // or the next update would skip it.
  EXPECT_EQ(Load("Level_1.json"), "old");
  Update();
  EXPECT_EQ(Load("Level_1.json"), "new");
  fs::remove_all(elsewhere);
}

TEST_F(DownloadsTest, TheEndOfTheGameDoesNotWaitForALargeBundle) {
  // Enough files that the unpacking can be caught while it is under way.
  Texts files;
  for (int i = 0; i < 300; ++i) files.emplace_back(fmt::format("Level_{}.json", i), "1");
  Publish("Level Bundle", files);
  // Called directly, because Sync would wait for the end of the download.
  Manager->InitializeNonCritical();
  const fs::path unpacked = Folder / "player/dlc/temp/.unpacked";
  RunUntil([&] { return fs::exists(unpacked) && !fs::is_empty(unpacked); });
  // Destroying the manager has to stop the unpacking and remove what was unpacked so far.
  Manager.reset();
  EXPECT_TRUE(fs::is_empty(unpacked));
  Start();
  EXPECT_TRUE(Update());
  EXPECT_EQ(Load("Level_299.json"), "1");
}

TEST(OTAConfigurationProfile, AFileBelongsToOneBundle) {
  OTAConfigurationProfile plan;
  plan.Bundles.Set("Levels", {});
  plan.Bundles.Set("Events", {});
  const FileSelection summer{"action", "summer_"};
  // Adding a selection to another bundle takes it away from the one before. The unknown bundle
  // "Nobody" changes nothing, so "Events" keeps it.
  plan.AddFileSelection("Levels", summer);
  plan.AddFileSelection("Events", summer);
  plan.AddFileSelection("Nobody", summer);
  EXPECT_EQ(plan.GetBundleOfSelection(summer), "Events");
  EXPECT_THAT(plan.Bundles["Levels"].Selections, IsEmpty());
  plan.RemoveFileSelection("Events", summer);
  EXPECT_EQ(plan.GetBundleOfSelection(summer), "");
}

TEST_F(DownloadsTest, AHostileManifestTouchesNothing) {
  Write(Folder / "player/save_data2", "the player");
  fs::create_directories(Folder / "online/downloads");
  BundleArchive::Write(Folder / "online/downloads/archive", BundleArchive::BuildPassword(),
                       {{"Data/new.json", {'1'}}});
  // The names are tried as folder names: paths that lead upwards, an absolute one, the staging
  // folder itself and one with a separator. Only the plain name may lead to a change.
  for (const char* name : {"../../save_data2", "/tmp/x", "..", ".unpacked", "a/b", "good"}) {
    SCOPED_TRACE(name);
    DLCManifest manifest;
    DLCBundle& bundle = manifest.bundles.emplace_back();
    bundle.Name = name;
    bundle.ShortCode = "archive";
    // Seen from the dlc folder, this is the player's save. It stays listed for the accepted bundle
    // too, so the list must not lead to the save being moved or deleted.
    bundle.Files = {"../save_data2"};
    bundle.MaxVersion = 9999;
    Write(Folder / "online/downloads/manifest.json", WriteJson(manifest));
    EXPECT_EQ(Update(), std::string(name) == "good");
  }
  // The synchronisation ends after a rejection as well as after a missing answer.
  for (const auto kind : {OnlineFault::Kinds::Refused, OnlineFault::Kinds::AnswerLost}) {
    // The fault applies to one request. The status must return to "Synced", or the game would wait
    // for a download that never ends.
    Store->AddFault({kind, "GetDlcMetaData", "no", 0, 1});
    Sync();
    EXPECT_EQ(Manager->GetPromotionStatus(), "Synced");
  }
  EXPECT_EQ(Read(Folder / "player/save_data2"), "the player");
}

TEST_F(DownloadsTest, ADamagedManifestDeletesNothing) {
  Publish("Level Bundle", {{"Level_1.json", "1"}});
  EXPECT_TRUE(Update());
  // Cut-off JSON, a number instead of the list, and a list of texts instead of bundles. None may
  // be taken for an empty offer, which would withdraw the installed bundle.
  for (const char* manifest : {"{", R"({"bundles": 5})", R"({"bundles": ["Level Bundle"]})"}) {
    Write(Folder / "online/downloads/manifest.json", manifest);
    EXPECT_FALSE(Update()) << manifest;
    EXPECT_EQ(Load("Level_1.json"), "1") << manifest;
  }
}

TEST_F(DownloadsTest, AFolderWithoutTheMarkIsEmptied) {
  Publish("Level Bundle", {{"Level_1.json", "1"}});
  Update();
  // Remains of an interrupted download are removed at the next start, while the installed content
  // stays.
  Write(Folder / "player/dlc/temp/left over", "");
  Start();
  EXPECT_FALSE(fs::exists(Folder / "player/dlc/temp"));
  EXPECT_EQ(Load("Level_1.json"), "1");
  // Without this file the folder's content isn't accepted, so the files and the local manifest are
  // dropped together. Keeping the manifest would make the bundle look installed.
  fs::remove(Folder / "player/dlc/secure");
  Start();
  EXPECT_EQ(Load("Level_1.json"), "none");
  EXPECT_THAT(Manager->LocalManifest().bundles, IsEmpty());
}

}  // namespace
