/*
 * Checks where a content variable gets its value: from an event that a provider names, from the
 * stored result of an earlier run, from a default file or, failing these, from the profile's
 * constructor. GameRun joins the service with files, providers and an event database in memory and
 * acts as one start of the game; two runs on one store show what outlasts a restart. A test sets
 * the providers' keys, triggers an update and reads the title that the listener or a Content got.
 * Where a test has a BaseTaskQueueRunner, loading and waiting updates go on in its Update, which
 * the test must call.
 */
#include <gmock/gmock.h>

#include <future>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/content/Content.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Services.h"
#include "framework/resources/ProfileLoader.h"
#include "framework/storage/MemoryDataStore.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/BaseTaskQueueRunner.h"

using testing::ElementsAre;

namespace {

class FrontProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "FrontProfile";
  std::string Title = "built in";
  FrontProfile(std::string title = "built in") : LiveOpsVariableProfile(CLASS_ID), Title(std::move(title)) {}
  void Describe(Fields& fields) override {
    // Without this call, the fields of the base class would be left out.
    LiveOpsVariableProfile::Describe(fields);
    fields("Title", Title);
  }
};

/// Serves default files from memory.
class MemoryLoader : public ProfileLoader {
 public:
  OrderedMap<std::string, std::string> Files;
  std::optional<std::string> Load(const std::string& fileName, const std::string& filePath) override {
    // The key is the path directly followed by the name, as in
    // LiveOps/Defaults/Defaults_Store-Front for the content Store.Front.
    const std::string* text = Files.Find(filePath + fileName);
    return text ? std::optional(*text) : std::nullopt;
  }
  void LoadAsync(const std::string& fileName, const std::string& filePath,
                 std::function<void(std::optional<std::string>)> callback) override {
    // Calls back on the calling thread before returning.
    callback(Load(fileName, filePath));
  }
};

class Provider : public ILiveOpsVariableProvider {
 public:
  explicit Provider(int priority) : _priority(priority) {}
  OrderedMap<std::string, std::string> Keys;
  // A test sets this to false to hold back an update.
  bool Ready = true;
  bool IsReady() const override { return Ready; }
  int GetPriority() const override { return _priority; }
  OrderedMap<std::string, std::string> GetVariableKeys() override { return Keys; }

 private:
  int _priority;
};

/// Knows only the event "summer", with a valid variant B and a broken variant.
class Events : public ILiveOpsVariableDatabase {
 public:
  // Has three outcomes. nullopt means that the event is unknown, and a null profile that the event
  // is known but has nothing for this variant, as for Default_summer. Otherwise a profile is
  // returned, which for the variant Broken is of the base class and so can't be used as a
  // FrontProfile.
  std::optional<std::shared_ptr<LiveOpsVariableProfile>> GetVariableProfileForKey(
      const LiveOpsEventIdentifier& id) override {
    if (id.EventId != "summer" || id.ContentId != "Store.Front") return std::nullopt;
    if (id.VariantId == "Broken") return std::make_shared<LiveOpsVariableProfile>("of another class");
    return id.VariantId == "B" ? std::make_shared<FrontProfile>("summer B") : nullptr;
  }
};

class FailureCounter : public IAnalyticsEventProvider {
 public:
  int Count = 0;
  std::string GetId() const override { return "counter"; }
  void Send(const std::string&, const AnalyticsParameters&, double, const AnalyticsInput&) override {
    ++Count;
  }
};

/// The content variables of one run of the game.
class GameRun : public ILiveOpsVariableListener {
 public:
  GameRun(IDataStore& store, std::shared_ptr<ProfileLoader> loader)
      : Service(store, std::make_shared<LiveOpsVariableDefaultsManager>(Parser(), std::move(loader))) {
    // The members have their initial values before this body runs, so a callback that comes at
    // once isn't undone by the initial false of IsLoaded.
    Service.AsyncInitialize([this] { IsLoaded = true; });
    LiveOpsVariableService::AddListener(this);
    LiveOpsVariableService::AddProvider(&EventManager);
    LiveOpsVariableService::AddProvider(&Sdk);
    Service.VariableDatabase = &Database;
  }
  static std::shared_ptr<LiveOpsVariableParser> Parser() {
    auto parser = std::make_shared<LiveOpsVariableParser>();
    parser->AddContent<FrontProfile>("Store.Front");
    parser->AddContent<FrontProfile>("Store.Visuals");
    return parser;
  }
  /// The title that is used before the first update.
  std::string Fallback() {
    return LiveOpsVariableProfile::LoadProfileData<FrontProfile>(
               Service.Defaults().GetFallbackProfile("Store.Front"))
        ->Title;
  }
  std::string Update() {
    // Clearing the last title first makes an empty result mean that the listener wasn't called.
    Received.clear();
    Service.TriggerUpdate(LiveOpsVariableService::TriggerPointTransition);
    return Received;
  }
  bool IsValidTriggerPoint(int triggerPoint) const override { return triggerPoint < 6; }
  void OnVariablesChanged(const LiveOpsVariableMap& data) override {
    // The listener gets both contents known to the parser, though the providers name Store.Front
    // alone.
    EXPECT_EQ(data.size(), 2u);
    Received = LiveOpsVariableProfile::LoadProfileData<FrontProfile>(data.Get("Store.Front"))->Title;
  }

  Provided<LiveOpsVariableService> Service;
  // The higher priority lets the key of EventManager win over the one that Sdk gives for the same
  // content.
  Provider Sdk{0}, EventManager{1};
  Events Database;
  bool IsLoaded = false;
  std::string Received;
};

TEST(ContentVariables, EventsWinAndLastUntilTheyAreTakenBack) {
  MemoryDataStore store;
  auto loader = std::make_shared<MemoryLoader>();
  loader->Files.Set("LiveOps/Defaults/Defaults_Store-Front",
                    R"({"ClassId":"FrontProfile","Title":"shipped"})");
  {
    GameRun run(store, loader);
    EXPECT_TRUE(run.IsLoaded);
    EXPECT_EQ(run.Update(), "shipped");
    // An empty key names no event for the content. The key B_summer below is the variant B of the
    // event summer.
    run.Sdk.Keys = {{"Store.Front", ""}};
    run.EventManager.Keys = {{"Store.Front", "B_summer"}};
    EXPECT_EQ(run.Update(), "summer B");
    run.Service.TriggerUpdate(LiveOpsVariableService::TriggerPointImmediate);
  }
  {
    GameRun run(store, loader);
    // The first run stored the content of its event, so it is in use here before the providers
    // have been asked.
    EXPECT_EQ(run.Fallback(), "summer B");
    run.Sdk.Keys = {{"Store.Front", ""}};
    // One provider that isn't ready holds back the whole update, even though the other one is.
    run.EventManager.Ready = false;
    EXPECT_EQ(run.Update(), "");
    run.EventManager.Ready = true;
    // No event is named in this run, so the default file counts again. The stored content is
    // removed as well, or it would come back at the next start.
    EXPECT_EQ(run.Update(), "shipped");
    EXPECT_FALSE(store.Contains("Store.Front"));
  }
}

TEST(ContentVariables, AContentFollowsWhatIsInEffectWhenItMay) {
  // Created before the service exists, so it starts with the constructor's title and takes up the
  // one from the file when the run has loaded.
  const Content<FrontProfile> early("Store.Front");
  EXPECT_EQ(early->Title, "built in");
  MemoryDataStore store;
  auto loader = std::make_shared<MemoryLoader>();
  loader->Files.Set("LiveOps/Defaults/Defaults_Store-Front", R"({"Title":"shipped"})");
  GameRun run(store, loader);
  EXPECT_EQ(early->Title, "shipped");

  // Changes during the trigger, and its handler already sees the new title. The other content has
  // the default mode and keeps its title until ApplyPostponedChanges.
  Content<FrontProfile> atOnce("Store.Front", ContentChange::AtOnce);
  std::string seen;
  const auto listening = atOnce.Changed.Listen([&] { seen = atOnce->Title; });
  run.EventManager.Keys = {{"Store.Front", "B_summer"}};
  run.Service.TriggerUpdate(LiveOpsVariableService::TriggerPointImmediate);
  EXPECT_EQ(seen, "summer B");
  EXPECT_EQ(early->Title, "shipped");
  run.Service.ApplyPostponedChanges();
  EXPECT_EQ(early->Title, "summer B");
  // The database answers this key with a profile of the wrong class, which is refused, so the
  // title in effect stays.
  run.EventManager.Keys = {{"Store.Front", "Broken_summer"}};
  run.Update();
  EXPECT_EQ(early->Title, "summer B");
}

TEST(ContentVariables, AnEventThatEndsWhileTheServiceLoadsLosesItsContent) {
  BaseTaskQueueRunner mainThread;
  MemoryDataStore store;
  GameRun run(store, std::make_shared<MemoryLoader>());
  while (!run.IsLoaded) mainThread.Update(0);
  const Content<FrontProfile> front("Store.Front", ContentChange::AtOnce);
  run.Sdk.Keys = {{"Store.Front", ""}};
  run.EventManager.Keys = {{"Store.Front", "B_summer"}};
  run.Update();
  // The update can't be completed while Sdk isn't ready. It stays pending and is tried again by
  // mainThread.Update, so the event's title goes with the first Update after Sdk is ready. There
  // is no default file here, which leaves the constructor's title.
  run.Sdk.Ready = false;
  run.EventManager.Keys = {};
  run.Service.TriggerUpdate(LiveOpsVariableService::TriggerPointImmediate);
  mainThread.Update(0);
  EXPECT_EQ(front->Title, "summer B");
  run.Sdk.Ready = true;
  mainThread.Update(0);
  EXPECT_EQ(front->Title, "built in");
}

TEST(ContentVariables, DownloadedContentIsAppliedOnceTheServiceAnswers) {
  BaseTaskQueueRunner mainThread;
  MemoryDataStore store;
  auto loader = std::make_shared<MemoryLoader>();
  GameRun run(store, loader);
  while (!run.IsLoaded) mainThread.Update(0);
  const Content<FrontProfile> atOnce("Store.Front", ContentChange::AtOnce), later("Store.Front");
  EXPECT_EQ(atOnce->Title + ", " + later->Title, "built in, built in");
  // Set after loading has ended, so this title can come from nothing but a second reading of the
  // files.
  loader->Files.Set("LiveOps/Defaults/Defaults_Store-Front", R"({"Title":"downloaded"})");
  run.Sdk.Ready = false;
  run.Service.ApplyDownloadedContent(true);
  mainThread.Update(0);
  run.Sdk.Ready = true;
  mainThread.Update(0);
  // A level may have started since.
  EXPECT_EQ(atOnce->Title + ", " + later->Title, "downloaded, built in");
  run.Service.ApplyPostponedChanges();
  EXPECT_EQ(later->Title, "downloaded");
}

TEST(ContentVariables, AnUnknownEventIsReportedOnceAndTheDefaultHolds) {
  AnalyticsEventServiceProfile routing;
  routing.EventKeys = {{"messages_failed", "failed"}};
  // The counter is given this one event, so its count is the number of reported failures.
  routing.EventRules["messages_failed"].EnabledProviders = {"counter"};
  auto failures = std::make_shared<FailureCounter>();
  Provided<AnalyticsEventService> analytics(routing,
                                            std::vector<std::shared_ptr<IAnalyticsEventProvider>>{failures});

  MemoryDataStore store;
  GameRun run(store, std::make_shared<MemoryLoader>());
  run.EventManager.Keys = {{"Store.Front", "B_summer"}};
  EXPECT_EQ(run.Update(), "summer B");
  // A lone word is an event with the variant Default, and the database doesn't know winter. The
  // second update meets the same key and adds no report.
  run.EventManager.Keys = {{"Store.Front", "winter"}};
  EXPECT_EQ(run.Update(), "built in");
  EXPECT_EQ(run.Update(), "built in");
  EXPECT_EQ(failures->Count, 1);
}

/// Start-up waits for all keys, including those with a damaged or missing file.
TEST(ContentVariables, LoadingInTheBackgroundAlwaysEnds) {
  BaseTaskQueueRunner mainThread;
  auto loader = std::make_shared<MemoryLoader>();
  // The array isn't closed, so parsing fails. The other key has stored text that is no profile,
  // and no file. The loop below would not end if either of them kept the callback from coming.
  loader->Files.Set("LiveOps/Defaults/Defaults_Store-Front", R"({"Title": [)");
  MemoryDataStore store;
  store.Set("Store.Visuals", "no profile");
  auto workers = std::make_shared<ParallelBackgroundThreadRunner>("Parallel", 2);
  LiveOpsVariableDefaultsManager defaults(GameRun::Parser(), loader, workers);
  bool isLoaded = false;
  defaults.Load(
      &store, [&] { isLoaded = true; }, true);
  while (!isLoaded) mainThread.Update(0);
  EXPECT_EQ(defaults.GetFallbackProfile("Store.Front"), nullptr);
  // A key without a usable profile still has its entry.
  EXPECT_EQ(defaults.Profiles().size(), 2u);
}

// A single part is the event and gets the variant Default, two parts are variant and event, and a
// third is the content. Further parts are dropped from Key too: B_summer_Store.Front_x loses its
// x.
TEST(ContentVariables, ReadsEventIdentifiers) {
  const struct {
    const char *Text, *Key, *Variant, *Event, *Content;
  } cases[] = {{"summer", "Default_summer", "Default", "summer", ""},
               {"B_summer", "B_summer", "B", "summer", ""},
               {"B_summer_Store.Front_x", "B_summer_Store.Front", "B", "summer", "Store.Front"},
               {"", "Default_", "Default", "", ""}};
  for (const auto& expected : cases) {
    const LiveOpsEventIdentifier id(expected.Text);
    EXPECT_THAT((std::vector{id.Key, id.VariantId, id.EventId, id.ContentId}),
                ElementsAre(expected.Key, expected.Variant, expected.Event, expected.Content));
  }
}

}  // namespace
