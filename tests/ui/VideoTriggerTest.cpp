/*
 * Checks that a VideoTrigger holds back the next screen until its film ends, and then swaps the
 * two.
 */
#include "engine/EngineFixture.h"
#include "engine/audio/AudioSource.h"
#include "engine/video/VideoPlayer.h"
#include "ui/video/VideoTrigger.h"

class VideoTriggerTest : public EngineTest {};

TEST_F(VideoTriggerTest, TheScreenAppearsAfterTheFilm) {
  EngineObject &object = Game->Create("Trigger"), &film = Game->Create("Film"),
               &sound = Game->Create("Sound"), &screen = Game->Create("Screen");
  film.MakeRect();
  VideoTrigger& trigger = object.AddComponent<VideoTrigger>();
  VideoPlayer& player = film.AddComponent<VideoPlayer>();
  trigger.Player = &player;
  trigger.Audio = &sound.AddComponent<AudioSource>();
  trigger.CanvasParent = &screen;
  // Disabled, because a player without a video would report its end immediately.
  player.SetEnabled(false);
  // One frame for the trigger to set up its objects before they are checked.
  Game->RunFrame();
  EXPECT_FALSE(screen.IsActive());
  EXPECT_FALSE(sound.IsActive()) << "nobody is there who wants music";
  // Reports the end by hand, as no real film is played.
  player.Finished();
  EXPECT_TRUE(screen.IsActive());
  EXPECT_FALSE(film.IsActive());
}
