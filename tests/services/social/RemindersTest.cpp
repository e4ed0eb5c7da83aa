/*
 * Checks which reminders are scheduled as desktop timers when the game is paused, and that they
 * are gone when it resumes. Leave and Return send the pause and resume signals that the service
 * listens to. Leave then reads the timers of the test desktop back from their names, as minutes
 * from now.
 */
#include <gmock/gmock.h>

#include <cstdio>

#include "TestContent.h"
#include "TestDesktop.h"
#include "TestFolder.h"
#include "engine/core/Engine.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "meta/PlayerWithMap.h"
#include "sdk/notifications/DesktopNotifications.h"
#include "services/social/LocalNotifications.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

/// The shipped reminders, for a player with 3 of 5 lives and a delivery that ends in 5 hours.
class RemindersTest : public PlayerWithMap {
 protected:
  RemindersTest() {
    Desktop.HasTimers = true;
    Content.Add<LocalNotificationsProfile>();
    Player().PlayerData().Lives = 3;
    Player().PlayerData().TimeRegenerationStarted = Now;
    Reminders.emplace(Notices, Player());
    // The lambda reads the member at every call, so a test can move the end of the delivery after
    // the service was initialized.
    Reminders->GetDeliveryEnd = [this] { return DeliveryEnd; };
    Reminders->InitializeService();
  }

  /// Returns the minutes until each reminder, by its key.
  std::map<int, int64_t> Leave() {
    ApplicationLifecycle::ApplicationPauseListeners(true);
    std::map<int, int64_t> waiting;
    for (const std::string& timer : Desktop.Timers()) {
      long due = 0;
      int key = 0;
      // A timer name carries the due time in milliseconds and the key. Timers with other names are
      // skipped.
      if (std::sscanf(timer.c_str(), "scoop-trail-%ld-%d", &due, &key) == 2)
        waiting[key] = (due - Now) / 60'000;
    }
    return waiting;
  }
  static EngineOptions Options(const std::string& folder) {
    EngineOptions options;
    options.PersistentFolder = folder;
    options.IsHeadless = true;
    return options;
  }
  static void Return() { ApplicationLifecycle::ApplicationPauseListeners(false); }

  const std::filesystem::path Folder = MakeTestFolder();
  TestDesktop Desktop;
  Engine Game{Options(Folder)};
  LocalizationManager Texts{"English", std::make_shared<SingleFileJsonLanguageLoader>("Localizations/")};
  TestContent Content;
  DesktopNotifications Notices{Folder / "notices.json"};
  int64_t DeliveryEnd = Now + 5 * 60 * TimeUtils::MILLISECONDS_IN_A_MIN;
  // Filled in the constructor body, after the profile and the player's lives are set.
  std::optional<LocalNotifications> Reminders;
};

}  // namespace

TEST_F(RemindersTest, ComeWhileThePlayerIsAway) {
  constexpr int64_t hour = 60, day = 24 * hour;
  // The reminder with key 4 comes after 3 hours, 2 hours before the delivery ends.
  EXPECT_THAT(Leave(), ElementsAre(Pair(0, hour), Pair(1, day), Pair(2, 3 * day), Pair(3, 7 * day),
                                   Pair(4, 3 * hour)));
  Return();
  EXPECT_THAT(Desktop.Timers(), IsEmpty());

  Player().PlayerData().Lives = 5;
  // With full lives and a delivery that ended a millisecond ago, keys 0 and 4 have no reason left.
  DeliveryEnd = Now - 1;
  EXPECT_THAT(Leave(), ElementsAre(Pair(1, day), Pair(2, 3 * day), Pair(3, 7 * day)));
  Return();
  Context.IsConsentRevoked = true;
  EXPECT_THAT(Leave(), IsEmpty()) << "the player's data was deleted";
}
