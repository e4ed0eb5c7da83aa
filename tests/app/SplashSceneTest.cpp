/*
 * Takes a new player from the splash scene through the intro film into the first level, then
 * checks the event records and file permissions that this leaves in the player's folder. A second
 * test asks CinematicVideoActivator directly, with a table of earlier versions and install states.
 */
#include <gtest/gtest.h>

#include "GamePlayer.h"
#include "app/scenes/SplashSceneController.h"
#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "framework/resources/TextResources.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "ui/video/VideoController.h"

TEST(SplashScene, ANewPlayerSkipsTheFilmWithTwoTapsAndPlaysTheFirstLevel) {
  GamePlayer player;
  player.Game->GetScenes().Load(KQConstants::SplashSceneName);
  const Handle<SplashSceneController> title = player.Game->FindComponent<SplashSceneController>();
  // Searches anew on each call, because the film appears after the scene has loaded and is gone
  // again once it is skipped.
  const auto film = [&] { return player.Game->FindComponent<VideoController>(); };
  ASSERT_TRUE(player.RunUntil([&] { return film() && film()->SkipEnableBtn->IsRunning(); }));
  EXPECT_FALSE(title->PlayBtn->IsRunning());
  // The first tap must not end the film yet. It is still there for the second tap, on the button
  // that skips it.
  player.Tap(*film()->SkipEnableBtn);
  ASSERT_TRUE(film());
  player.Tap(*film()->SkipDirectBtn);
  ASSERT_TRUE(player.RunUntil([&] { return title->PlayBtn->IsRunning(); }));
  EXPECT_FALSE(film());
  player.Tap(*title->PlayBtn);
  ASSERT_TRUE(player.RunUntil([&] { return player.MayPlayerMove(); }));
  const auto level = Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
  EXPECT_EQ(level->Index.Export(), "main_1_1");

  for (const char* file : {"live-ops.jsonl", "analytics.jsonl"}) {
    // A missing file reads as empty text, so it fails the checks below with its name instead of
    // stopping the test.
    const std::string told = TextResources::ReadFile(player.Folder / "records" / file).value_or("");
    for (const char* name : {"intro_start", "intro_skip", "app_loaded"}) {
      const std::string event = std::string("\"event\":\"") + name + '"';
      const size_t first = told.find(event);
      EXPECT_NE(first, told.npos) << file << ' ' << name;
      // Each event must occur exactly once. If it was not found at all, first + 1 wraps around to
      // 0, the search finds nothing again and only the check above fails.
      EXPECT_EQ(told.find(event, first + 1), told.npos) << file << ' ' << name;
    }
  }
  for (const char* own : {"records", "device-id"}) {
    const auto others = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
    const auto may = std::filesystem::status(player.Folder / own).permissions();
    // Group and others may have no rights at all: 0600 passes, while 0640 leaves 0040 and fails.
    EXPECT_EQ(may & others, std::filesystem::perms::none) << own;
  }
}

TEST(SplashScene, TheFilmComesWithAFreshInstallAndALargerUpdate) {
  GamePlayer player;
  ApplicationContext context;
  const std::string version = DeviceInfo::GetVersion(), major = DeviceInfo::GetMajorOfVersion(version),
                    minor = DeviceInfo::GetMinorOfVersion(version);
  // The cases are built from the running version, so they stay right when it changes. For a
  // version 1.2.3, coming from 1.2.9999 shows no film, while 1.99.0 and 99.2.0 do, because the
  // minor or major number differs. A fresh install shows it even with an equal version.
  const struct {
    std::string Previous;
    bool IsFreshInstall, IsShown;
  } cases[] = {{"", true, true},
               {version, false, false},
               {major + "." + minor + ".9999", false, false},
               {major + ".99.0", false, true},
               {"99." + minor + ".0", false, true},
               {version, true, true}};
  for (const auto& one : cases) {
    context.PreviousVersion = one.Previous;
    context.IsFreshInstall = one.IsFreshInstall;
    EXPECT_EQ(CinematicVideoActivator::ShouldShowAtStartup(), one.IsShown) << one.Previous;
  }
}
