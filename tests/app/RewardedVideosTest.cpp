#include <fstream>

#include "PopupStage.h"
#include "SavedRewards.h"
#include "SentEvents.h"
#include "context/DeviceInfo.h"
#include "engine/platform/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/popups/PopupOpenings.h"
#include "sdk/ads/AdFilm.h"
#include "sdk/ads/VantorBridge.h"
#include "services/ads/AdsManager.h"
#include "services/ads/RewardedRewardedVideoAdDisplayer.h"
#include "ui/popups/road/OutOfLivesPopup.h"

using testing::ElementsAre;

namespace {

/// Plays rewarded videos. The tests send the ad library's reward event themselves.
class RewardedVideosTest : public PopupStage {
 protected:
  RewardedVideosTest() : PopupStage(1 / 60.0f) {
    // Set for each test, because one of them clears it to play without a connection.
    DeviceInfo::IsBackEndAvailable = [] { return true; };
    Behave(R"("Reward": "Never")");
    // The ad library may start after the game is ready to play.
    EXPECT_TRUE(RunUntil([] {
      const AdsManager* ads = Services::Get<AdsManager>();
      // The service may not exist yet in the first frames, hence the check for null.
      return ads && ads->IsVideoAdAvailable();
    }));
  }
  void Behave(const std::string& how) {
    std::filesystem::create_directories(Folder / "online");
    // Replaces the whole file, so settings from an earlier call no longer apply. The stream is
    // closed at the end of the statement, which completes the file before the game continues.
    std::ofstream(Folder / "online/ads.json") << "{\"Length\": 0.2, " << how << "}";
  }
  void AskForVideo() {
    RewardedRewardedVideoAdDisplayer::ViewVideo(
        "gate_skip", {}, [this] { Results.push_back("failed"); }, [this] { Results.push_back("rewarded"); });
  }
  void Watch() {
    AskForVideo();
    ASSERT_TRUE(RunUntil([this] { return Game->FindComponent<AdFilm>() != nullptr; }));
    // Longer than the film's 0.2 seconds, so the player has seen all of it when it closes.
    Run(0.3f);
    Game->FindComponent<AdFilm>()->Close();
  }
  void Raise(const char* event) {
    VantorBridge::Raise(event);
    // The library reports on the timers' thread. Waiting here makes sure that the event has been
    // passed on before the test runs its next frames.
    WaitForVideoCallbacks();
  }
  std::string Error() const {
    // Reads the latest event only, so at least one must have been recorded. The result is empty if
    // that event has no such parameter.
    const AnyValue* error = Events.All().back().Parameters.Find("v4vc_error");
    return error ? *error->As<std::string>() : "";
  }

  std::vector<std::string> Results;
  SentEvents Events{{"v4vc_clicked", "v4vc_started", "v4vc_rewarded", "v4vc_completed", "v4vc_failed"}};
};

}  // namespace

TEST_F(RewardedVideosTest, ARewardSoonAfterTheVideoCountsOnce) {
  // Read again each time, because a synchronisation replaces the player's document.
  const auto left = [] { return Player().PlayerData().VideoAdsData.QuantityOfVideoAdsAllowed; };
  const int before = left();
  Watch();
  WaitForVideoCallbacks();
  Run(1);
  // Comes 60 frames after the film has closed and still counts. ARewardThatComesTooLateIsNone
  // waits 120 frames, and there the reward is refused.
  Raise("adRewarded");
  Run(1);
  // A second reward for the same video must change neither the results nor the number of videos
  // left.
  Raise("adRewarded");
  Run(1);
  EXPECT_THAT(Results, ElementsAre("rewarded"));
  EXPECT_THAT(Events.Keys(), ElementsAre("v4vc_clicked", "v4vc_started", "v4vc_rewarded", "v4vc_completed"));
  EXPECT_EQ(Error(), "none");
  EXPECT_EQ(left(), before - 1);
  EXPECT_EQ(Shown()->Identifier, "VideoSuccessPopup");
}

TEST_F(RewardedVideosTest, AVideoForLivesBringsALifeAndTheMusicBack) {
  Player().PlayerData().Lives = 0;
  auto* popup = dynamic_cast<OutOfLivesPopup*>(LivesPopups::OpenBuyMoreLivesPopup("HUD"));
  ASSERT_TRUE(popup);
  Run(1);
  popup->VideoButton->Invoke();
  ASSERT_TRUE(RunUntil([this] { return Game->FindComponent<AdFilm>() != nullptr; }));
  const auto isMuted = [] {
    return BaseAudioManager::GetMuteSettingForType(BaseAudioManager::MusicPlayerName);
  };
  EXPECT_TRUE(isMuted());
  Run(0.3f);
  Game->FindComponent<AdFilm>()->Close();
  WaitForVideoCallbacks();
  Raise("adRewarded");
  ASSERT_TRUE(RunUntil([] { return Player().LivesModule.GetLives() == 1; })) << "the reward for the video";
  // Reads the reward back from the folder, because a life that exists only in memory would be lost
  // if the game ended now.
  const auto saved = SavedRewards::Load(Folder);
  EXPECT_TRUE(saved && saved->Lives == 1) << "the game may end now";
  // The music may return some frames after the reward, so this waits instead of checking once.
  EXPECT_TRUE(RunUntil([&] { return !isMuted(); })) << "the music after the video";
}

TEST_F(RewardedVideosTest, AVideoBringsTheLivesOfAnEventThatEndsMeanwhile) {
  LiveOpsManager& events = Services::Need<LiveOpsManager>();
  events.Cache(LiveOpsEventIdentifier("two-lives"), ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
    "Variables": {"Rewards.VideoAds": {"DefaultVariable": {"ClassId": "VideoAdRewardsProfile",
      "SuccessfulWatchRewards": [{"Id": "lives_regeneratable", "Amount": 2}]}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}}]})"));
  events.Queue({"Default_two-lives", ""});
  events.Flush("");
  Player().PlayerData().Lives = 0;
  auto* popup = dynamic_cast<OutOfLivesPopup*>(LivesPopups::OpenBuyMoreLivesPopup("HUD"));
  ASSERT_TRUE(popup);
  Run(1);
  EXPECT_EQ(popup->VideoButton->Object().GetComponentInChildren<Label>(false)->Text, "Watch");
  popup->VideoButton->Invoke();
  ASSERT_TRUE(RunUntil([this] { return Game->FindComponent<AdFilm>() != nullptr; }));
  // Ends the event while the film is running. The two lives must therefore come from what was
  // promised at the start, not from the rewards in force at the end.
  events.EndRun(Player().PlayerData().LiveOpsData.ActiveEvents.Get("two-lives")->UniqueId);
  Run(0.3f);
  Game->FindComponent<AdFilm>()->Close();
  WaitForVideoCallbacks();
  Raise("adRewarded");
  // Waits for any life and compares afterwards, so that a wrong number appears in the failure
  // message.
  ASSERT_TRUE(RunUntil([] { return Player().LivesModule.GetLives() > 0; }));
  EXPECT_EQ(Player().LivesModule.GetLives(), 2);
}

TEST_F(RewardedVideosTest, ARewardThatComesTooLateIsNone) {
  Watch();
  WaitForVideoCallbacks();
  // Outlasts the wait for a reward, so the video has already failed when the event arrives.
  Run(2);
  Raise("adRewarded");
  Run(1);
  EXPECT_THAT(Results, ElementsAre("failed"));
  EXPECT_THAT(Events.Keys(), ElementsAre("v4vc_clicked", "v4vc_started", "v4vc_completed"));
  EXPECT_EQ(Error(), "user_cancelled");
  EXPECT_EQ(Shown()->Identifier, "VideoErrorPopup");
}

TEST_F(RewardedVideosTest, EachVideoHasItsOwnResult) {
  struct Display : IRewardedVideoAdDisplay {
    // Results are appended and not replaced, so a display that is told twice shows both answers.
    std::string Result;
    void AdNotShown() override { Result += "failed"; }
    void AdWasSuccessful() override { Result += "rewarded"; }
    void AdStarted() override {}
  };
  AdsManager& ads = Services::Need<AdsManager>();
  const auto close = [this] {
    Game->FindComponent<AdFilm>()->Close();
    WaitForVideoCallbacks();
    Run(0.2f);
  };
  const auto first = std::make_shared<Display>(), second = std::make_shared<Display>();
  std::string interstitials;
  const auto showInterstitial = [&] {
    return ads.DisplayNonRewardedInterstitialAd(
        "", "debug", [&](bool wasSuccessful) { interstitials += wasSuccessful ? "seen " : "refused "; });
  };
  ASSERT_TRUE(ads.DisplayRewardedVideoAd("gate_skip", first));
  // While a film is showing, an interstitial is refused twice over: by the return value and by a
  // callback with false, which adds "refused ".
  EXPECT_FALSE(showInterstitial());
  close();
  // Only 12 frames have passed since the film closed, so the first video is still waiting for its
  // reward.
  EXPECT_EQ(first->Result, "");
  ASSERT_TRUE(ads.DisplayRewardedVideoAd("gate_skip", second));
  // Starting the second video ends the first one's wait at once, so that the reward raised later
  // can't go to the wrong display.
  EXPECT_EQ(first->Result, "failed");
  // The second video takes longer than the wait for the first one's reward.
  Run(2);
  EXPECT_EQ(second->Result, "");
  // The reward arrives while the second film is still open and counts before it closes.
  Raise("adRewarded");
  Run(0.1f);
  EXPECT_EQ(second->Result, "rewarded");
  close();
  ASSERT_TRUE(showInterstitial());
  close();
  ASSERT_TRUE(showInterstitial());
  // The second interstitial is still on the screen here, so only the first has reported that it
  // was seen.
  EXPECT_EQ(interstitials, "refused seen ");
  close();
  Run(2);
  EXPECT_EQ(interstitials, "refused seen seen ");
  EXPECT_EQ(first->Result + second->Result, "failedrewarded");
}

TEST_F(RewardedVideosTest, ThePlayerLearnsThatThereIsNoVideo) {
  Behave(R"("HasVideo": false)");
  AskForVideo();
  Run(2);
  EXPECT_EQ(Error(), "none_available");
  // This drops the HasVideo setting, so a video is available again but fails when it should be
  // shown.
  Behave(R"("RefusesToShow": true)");
  AskForVideo();
  Run(2);
  EXPECT_EQ(Error(), "general_failure");
  // RefusesToShow still applies, yet the error below names the connection, which therefore takes
  // precedence.
  DeviceInfo::IsBackEndAvailable = nullptr;
  AskForVideo();
  Run(1);
  EXPECT_EQ(Error(), "no_connectivity");
  EXPECT_EQ(Shown()->Identifier, "DisconnectPopup");
  EXPECT_THAT(Results, ElementsAre("failed", "failed", "failed"));
}

TEST_F(RewardedVideosTest, AVideoStartsOnceIfAnotherPopupCoversItsOwn) {
  AskForVideo();
  // Waits until the video's own popup has finished opening, so that the other one covers it before
  // the film appears.
  ASSERT_TRUE(RunUntil([] { return Shown() && !Shown()->IsOpening; }));
  Popup* other = PopupOpenings::Show(PopupOpenings::Make<Popup>("DisconnectPopup"));
  ASSERT_TRUE(RunUntil([this] { return Game->FindComponent<AdFilm>() != nullptr; }));
  // Uncovers the first popup again, which must not start a second film: the events below contain a
  // single start.
  other->Close();
  Run(2);
  EXPECT_EQ(Shown()->Identifier, "VideoPlayingPopup");
  EXPECT_THAT(Events.Keys(), ElementsAre("v4vc_clicked", "v4vc_started"));
}

TEST_F(RewardedVideosTest, TheFilmWaitsWhileThePlayerThinksAboutLeaving) {
  AskForVideo();
  ASSERT_TRUE(RunUntil([this] { return Game->FindComponent<AdFilm>() != nullptr; }));
  const Handle film = Game->FindComponent<AdFilm>();
  // Replaces the 0.2 seconds from the settings, so that the film is still running when the player
  // first wants to leave.
  film->Length = 1;
  Run(0.1f);
  for (const bool usesBackKey : {true, false}) {
    Game->GetInput().PushBack();
    // Twice the film's length. If it went on behind the question, the close mark would be visible
    // by now.
    Run(2);
    EXPECT_TRUE(film->Film->IsPaused);
    EXPECT_FALSE(film->CloseMark->IsSelfActive());
    // Both ways of staying must resume the film: pressing back again, and the button.
    usesBackKey ? Game->GetInput().PushBack() : Tap(*film->StayButton);
    Run(0.1f);
    EXPECT_FALSE(film->Film->IsPaused);
  }
  // The film has played for about 0.3 seconds so far, 0.1 before the loop and 0.1 in each round.
  // Another second takes it past its length of 1, and the close mark appears.
  Run(1);
  EXPECT_TRUE(film->CloseMark->IsSelfActive());
}
