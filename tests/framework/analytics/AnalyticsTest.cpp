/*
 * Checks how an analytics event gets from the static Send through a routing profile to the
 * providers, what the shipped profile routes, and when the day retention service sends its event.
 * Providers made for the tests write what reaches them into a list of strings, which is then
 * compared. Provided puts a service in place for the static calls, so it is created before the
 * first Send. The tests of the shipped profile read the data and source folders instead and send
 * nothing.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <regex>
#include <set>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/core/Json.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "framework/values/TimeUtils.h"

using testing::ElementsAre;

namespace {

/// Records each received event as "provider event {parameters} value".
class NotingProvider : public IAnalyticsEventProvider {
 public:
  NotingProvider(std::string id, std::vector<std::string>& seen) : _id(std::move(id)), _seen(seen) {}
  std::string GetId() const override { return _id; }
  void Send(const std::string& eventName, const AnalyticsParameters& parameters, double value,
            const AnalyticsInput&) override {
    _seen.push_back(_id + " " + eventName + " " + WriteJson(AnyValue(parameters)) + " " +
                    fmt::to_string(value));
  }

 private:
  std::string _id;
  // Belongs to the test and must outlive the provider.
  std::vector<std::string>& _seen;
};

class ServiceWithLevel : public AnalyticsEventService {
 public:
  using AnalyticsEventService::AnalyticsEventService;
  // Makes level 7 a standard parameter, which shows that such a parameter is sent without being
  // listed in a rule and that a level given by the caller wins.
  AnalyticsParameters EnsureStandardParametersAreIncluded() override { return {{"level", 7}}; }
};

// Has gaps that the tests rely on: no provider is called nobody, the event nameless has a rule but
// no name, and so has the parameter {0}.
AnalyticsEventServiceProfile Routing() {
  AnalyticsEventServiceProfile profile;
  profile.EventKeys = {{"start", "level_{0}_start"}, {"buy", "bought"}, {"day_first", "day one"}};
  profile.ParameterKeys = {{"level", "Level"}, {"{value}", "Price"}, {"item", "Item"}};
  profile.EventRules["start"].EnabledProviders = {"a", "nobody", "b"};
  profile.EventRules["start"].EnabledParametersWithProviders = {{"{0}", {"a"}}, {"item", {"b"}}};
  profile.EventRules["buy"].EnabledProviders = {"a"};
  profile.EventRules["buy"].EnabledParametersWithProviders = {{"{value}", {"a"}}};
  profile.EventRules["day_first"].EnabledProviders = {"a"};
  profile.EventRules["nameless"].EnabledProviders = {"a"};
  return profile;
}

TEST(AnalyticsEventService, RoutesNamesAndParametersAsTheProfileSays) {
  std::vector<std::string> seen;
  Provided<ServiceWithLevel, AnalyticsEventService> service(
      Routing(),
      std::vector<std::shared_ptr<IAnalyticsEventProvider>>{std::make_shared<NotingProvider>("a", seen),
                                                            std::make_shared<NotingProvider>("b", seen)});
  // {0} fills the placeholder in the event name, so both providers get level_12_start although the
  // rule for {0} lists a alone. It isn't sent as a parameter because it has no name. The item goes
  // to b alone, as its rule says.
  AnalyticsParameters mine{{"{0}", 12}, {"item", "hat"}};
  AnalyticsEventService::Send("start", mine);
  // {value} is sent as Price and also becomes the event's number: the text 2.5 arrives as the
  // value 2.5. The caller's level 8 replaces the standard 7.
  AnalyticsEventService::Send("buy", {{"{value}", "2.5"}, {"level", 8}});
  // Neither this event nor the next reaches a provider: nameless has no name, and unknown has no
  // rule.
  AnalyticsEventService::Send("nameless");
  AnalyticsEventService::Send("unknown");
  EXPECT_THAT(
      seen, ElementsAre(R"(a level_12_start {"Level":7} 0)", R"(b level_12_start {"Level":7,"Item":"hat"} 0)",
                        R"(a bought {"Level":8,"Price":"2.5"} 2.5)"));
  // Send adds the standard parameters to the caller's own map.
  EXPECT_TRUE(mine.Contains("level"));
}

TEST(AnalyticsEventService, DeliversOnTheMainThread) {
  std::vector<std::string> seen;
  // With a runner in place, an event sent from another thread waits until Update is called on this
  // one.
  BaseTaskQueueRunner runner;
  Provided<AnalyticsEventService> service(Routing(), std::vector<std::shared_ptr<IAnalyticsEventProvider>>{
                                                         std::make_shared<NotingProvider>("a", seen)});
  // Joining makes sure that Send has returned before the list is checked, so an empty list means
  // that the event was queued and not merely late.
  std::thread([] { AnalyticsEventService::Send("buy"); }).join();
  EXPECT_TRUE(seen.empty());
  runner.Update(0);
  EXPECT_THAT(seen, ElementsAre("a bought {} 0"));
}

/// Events and parameters whose key has no name are not sent.
TEST(AnalyticsEventService, TheShippedRoutingNamesAllItRoutes) {
  const auto text = TextResources::ReadFile(GAME_SOURCE_FOLDER "/data/LiveOps/AnalyticsEventService.json");
  const auto profile = ProfileParser::ImportProfile<AnalyticsEventServiceProfile>(text.value());
  ASSERT_TRUE(profile);
  EXPECT_FALSE(profile->EventRules.empty());
  for (const auto& [event, rules] : profile->EventRules) {
    EXPECT_NE(profile->GetNameOfEvent(event), "") << event;
    for (const auto& [parameter, providers] : rules.EnabledParametersWithProviders) {
      EXPECT_NE(profile->GetNameOfParameter(parameter), "") << parameter;
    }
  }
}

/// The analytics client accepts ten parameters per event. In a release, up to seven of them are standard
/// parameters during a level, and four on the map.
TEST(AnalyticsEventService, TheShippedRoutingLeavesRoomForTheParametersOfLevelsAndDeliveries) {
  const auto text = TextResources::ReadFile(GAME_SOURCE_FOLDER "/data/LiveOps/AnalyticsEventService.json");
  const auto profile = ProfileParser::ImportProfile<AnalyticsEventServiceProfile>(text.value());
  for (const auto& [event, rules] : profile->EventRules) {
    const bool isInLevel =
        event.starts_with("level_") || event.ends_with("_progress-update") || event == "mission_completed";
    if (!isInLevel && !event.starts_with("delivery_")) continue;
    std::vector<std::string> sent;
    for (const auto& [parameter, providers] : rules.EnabledParametersWithProviders) {
      // Parameters that go to other providers alone don't count towards the limit.
      if (std::ranges::count(providers, "flurry") > 0) sent.push_back(parameter);
    }
    // Ten less seven standard parameters leaves 3 in a level, and ten less four leaves 6 on the
    // map.
    EXPECT_LE(sent.size(), isInLevel ? 3u : 6u) << event << " sends " << testing::PrintToString(sent);
  }
}

/// An event without a route reaches no provider.
TEST(AnalyticsEventService, TheShippedRoutingKnowsAllThatTheGameSends) {
  const auto text = TextResources::ReadFile(GAME_SOURCE_FOLDER "/data/LiveOps/AnalyticsEventService.json");
  const auto profile = ProfileParser::ImportProfile<AnalyticsEventServiceProfile>(text.value());
  // Event names are gathered from the source text. This pattern takes the bodies of the two
  // structs up to the first closing brace; the next one takes the quoted values after an equals
  // sign in such a body, and the last one the literal names passed straight to Send. A name that
  // is put together at run time isn't found.
  const std::regex lists(R"(struct (?:Events|KQAnalyticsEventOptions) \{([^}]*)\})");
  const std::regex named(R"re( = "([^"]+)")re");
  const std::regex unnamed(R"re(AnalyticsEventService::Send\("([^"]+)")re");
  std::set<std::string> sent;
  const auto collect = [&](const std::string& code, const std::regex& pattern, const auto& action) {
    for (std::sregex_iterator found(code.begin(), code.end(), pattern), end; found != end; ++found)
      action((*found)[1].str());
  };
  const auto addName = [&](const std::string& name) { sent.insert(name); };
  for (const auto& file : std::filesystem::recursive_directory_iterator(GAME_SOURCE_FOLDER "/src")) {
    if (file.path().extension() != ".h" && file.path().extension() != ".cpp") continue;
    const std::string code = *TextResources::ReadFile(file.path());
    collect(code, lists, [&](const std::string& list) { collect(list, named, addName); });
    collect(code, unnamed, addName);
  }
  // If the patterns no longer matched the source, the loop below would have nothing to check and
  // would pass.
  EXPECT_GT(sent.size(), 100u);
  for (const std::string& event : sent) {
    EXPECT_TRUE(profile->GetRulesOfEvent(event) && !profile->GetNameOfEvent(event).empty()) << event;
  }
}

TEST(DayRetention, SendsEachDayOnceWithinItsWindow) {
  class Store : public IDayRetentionEventsAnalyticsDataStore {
   public:
    // Outlives the services that openGame creates, so each call of openGame acts like a restart
    // with saved data.
    std::shared_ptr<DayRetentionData> Data;
    void SaveDayRetentionData(const std::shared_ptr<DayRetentionData>& data) override { Data = data; }
    void LoadDayRetentionData(std::function<void(std::shared_ptr<DayRetentionData>)> callback) override {
      // Answers before it returns, so openGame can count the events right after AsyncInitialize.
      callback(Data);
    }
  };
  static int64_t now = 1'000'000;
  // The unary plus turns the lambda into a plain function pointer. Such a lambda can't capture,
  // which is why now is static. The clock is shared by the whole program, so the real one is put
  // back at the end.
  const auto realTime = TimeUtils::Source.exchange(+[] { return now; });
  std::vector<std::string> seen;
  Provided<AnalyticsEventService> analytics(Routing(), std::vector<std::shared_ptr<IAnalyticsEventProvider>>{
                                                           std::make_shared<NotingProvider>("a", seen)});
  const auto store = std::make_shared<Store>();
  const auto openGame = [&](int64_t time) {
    now = time;
    seen.clear();
    Provided<DayRetentionEventsAnalyticsService> service(store);
    service.AsyncInitialize(nullptr);
    return seen.size();
  };
  constexpr int64_t day = TimeUtils::MILLISECONDS_IN_A_DAY;
  const int64_t first = now;
  // The first start sets the day to count from and sends nothing. One millisecond less than a full
  // day later is too early, a full day is in time, and at two days the event has already been
  // sent.
  EXPECT_EQ(openGame(first), 0u);
  EXPECT_EQ(openGame(first + day - 1), 0u);
  EXPECT_EQ(openGame(first + day), 1u);
  EXPECT_EQ(openGame(first + 2 * day), 0u);

  // With the record of sent events gone, the window is the remaining limit: two days and one
  // millisecond is too late, while exactly two days is still in time.
  store->Data->HasBeenSentByEventKey.Clear();
  EXPECT_EQ(openGame(first + 2 * day + 1), 0u);
  EXPECT_EQ(openGame(first + 2 * day), 1u);
  TimeUtils::Source = realTime;
}

}  // namespace
