/*
 * Schedules notifications against a simulated desktop and checks which ones appear, which are
 * counted as pending and what the next start finds in the file. The first test lets the running
 * game show them; the second gives the desktop timers, which take over when the object is
 * destroyed. The inner blocks therefore stand for one run of the game, and the object after them
 * for the next.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "TestDesktop.h"
#include "TestFolder.h"
#include "sdk/notifications/DesktopNotifications.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

template <class Question>
bool Becomes(Question isTrue) {
  // Asks at most 3000 times with 10 ms between, so it gives up after about 30 seconds but returns
  // as soon as the answer is yes.
  for (int i = 0; i < 3000 && !isTrue(); ++i) std::this_thread::sleep_for(10ms);
  return isTrue();
}

}  // namespace

TEST(DesktopNotifications, ComeWhenTheyAreDueAndGoWhenThePlayerIsBack) {
  const std::string file = MakeTestFolder() + "/notices.json";
  {
    DesktopNotifications nobody(file);
    EXPECT_FALSE(nobody.CheckPermission()) << "a desktop without notices";
  }
  TestDesktop desktop;
  {
    DesktopNotifications notices(file);
    EXPECT_TRUE(notices.CheckPermission());
    notices.Schedule(2000, 0, "Game", "replaced");
    // The same id replaces the earlier notification, so only this text may appear.
    notices.Schedule(50, 0, "Game", "five lives");
    notices.Schedule(2000, 1, "Game", "taken back");
    notices.Cancel(1);
    notices.Schedule(600000, 2, "Game", "much later");
    EXPECT_TRUE(Becomes([&] { return !desktop.Shown().empty(); }));
    // Waits beyond the 2000 ms of the replaced and the cancelled notification, which would be
    // visible by now if they still existed.
    std::this_thread::sleep_for(2s);
    EXPECT_THAT(desktop.Shown(), ElementsAre("Game: five lives"));
    // The one that is left is due in ten minutes; the one already shown no longer counts.
    EXPECT_TRUE(Becomes([&] { return notices.NotificationCount() == 1; }));
  }
  // The next start reads the notification's id from the file and removes the notification.
  DesktopNotifications notices(file);
  EXPECT_EQ(notices.NotificationCount(), 1);
  notices.CancelAll();
  EXPECT_THAT(desktop.Shown(), IsEmpty());
  EXPECT_EQ(notices.NotificationCount(), 0);
}

TEST(DesktopNotifications, AreLeftToTheSessionUntilThePlayerIsBack) {
  const std::string file = MakeTestFolder() + "/notices.json";
  TestDesktop desktop;
  desktop.HasTimers = true;
  {
    DesktopNotifications notices(file);
    for (const int id : {1, 2, 3}) notices.Schedule(3600000, id, "Game", "later");
    notices.Cancel(2);
  }
  // Notification 2 was cancelled, so timers for 1 and 3 remain.
  EXPECT_THAT(desktop.Timers(), SizeIs(2)) << "the game has ended";
  DesktopNotifications notices(file);
  // Simulates that systemd has shown notification 1: its file contains the desktop's answer.
  std::ofstream(file + "-1") << "u 17\n";
  EXPECT_EQ(notices.NotificationCount(), 1);
  // Removes only the timer of 3. The timer of 1 stays in this simulation, because nothing here
  // really lets it ring.
  notices.CancelAll();
  EXPECT_EQ(notices.NotificationCount(), 0);
  EXPECT_THAT(desktop.Timers(), SizeIs(1)) << "that which has rung is gone by itself";
  EXPECT_FALSE(std::filesystem::exists(file + "-1"));
}
