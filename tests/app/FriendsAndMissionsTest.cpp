/*
 * Runs the game up to its map and checks what a player sees of friends, messages, invitations and
 * missions. The fixture loads the map in its constructor; a test then opens popups and lets frames
 * pass with Run or RunUntil, because the game moves on only while frames run. Connect has to come
 * before the steps that need a social account. Tests that need an online server of their own
 * derive from FirstOnServerTest, or start a NewServer themselves. Log gathers lines through the
 * whole test, and the fixture's destructor expects it to be empty.
 */
#include <gmock/gmock.h>

#include "FriendDocument.h"
#include "GamePlayer.h"
#include "LogLines.h"
#include "TestFolder.h"
#include "TestServer.h"
#include "app/AppComponents.h"
#include "app/scenes/SplashSceneController.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "engine/StandardParts.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/platform/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/TextField.h"
#include "framework/core/MapValue.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/network/HttpClient.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/missions/MissionsLevelProgressSummary.h"
#include "guidance/missions/Objectives.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/social/PlayerFriendsManager.h"
#include "meta/social/SocialService.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/popups/MapPopups.h"
#include "sdk/online/ServiceConnection.h"
#include "sdk/social/SocialNetwork.h"
#include "services/online/GameSparksService.h"
#include "services/online/OnlineServices.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/InboxNavigatorWindow.h"
#include "ui/popups/general/ProblemOkPopup.h"
#include "ui/popups/level/LoseMissionsProgressConfirmationPopup.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/social/DeviceLoginPopup.h"
#include "ui/popups/social/FacebookFriendsPopup.h"
#include "ui/popups/social/ServerLoginPopup.h"
#include "ui/popups/social/SocialWheelPopupComponentView.h"

namespace {

/// Mission service that offers the missions of a test.
struct Missions : IMissionService {
  std::vector<MissionProgressPtr> Active;
  // Two missions may share a text as long as their ids differ. Each gets its own objective and its
  // own progress, so they stay separate until something groups them by text.
  void Add(const std::string& id, const char* text) {
    auto mission = std::make_shared<Mission>();
    mission->UniqueID = id;
    mission->DisplayText = {text, false};
    mission->Objective = std::make_shared<BreakElementsObjective>();
    Active.push_back(std::make_shared<MissionProgress>());
    Active.back()->AttachMission(mission);
  }
  void Initialize() override {}
  std::vector<MissionProgressPtr> GetAllActiveMissions() override { return Active; }
  std::string GetProviderCategoryKey() const override { return "Story"; }
};

/// The map of the shipped game. Fails if an error is logged.
class FriendsAndMissionsTest : public testing::Test, protected GamePlayer {
 protected:
  // The base has already built the engine here. The log target is added before the map loads, so
  // problems during loading count too. The options are a parameter so that a derived fixture can
  // name a server.
  explicit FriendsAndMissionsTest(EngineOptions options = MakeOptions()) : GamePlayer(std::move(options)) {
    LogControl::AddTarget(Log);
    Game->GetScenes().Load(KQConstants::MapSceneName);
    EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
  }
  // Game belongs to the base class and is destroyed after this body, so lines logged while the
  // engine shuts down are no longer gathered.
  ~FriendsAndMissionsTest() override {
    LogControl::RemoveTarget(Log);
    EXPECT_THAT(Log->Lines, testing::IsEmpty());
  }
  EnterLevelPopup& OpenEntry() {
    const auto node =
        Services::Need<UniverseAccessor>().GetManager().GetLoader().GetNodeByIndex(NodeLocation("main_1_1"));
    // The popup shows the first level connected to the node. The second of frames after it gives
    // the popup time to open before a test presses its buttons.
    Popup* popup = PopupOpenings::Show(MapPopups::GetLevelEnterPopup(
        std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().front()), node, nullptr));
    Run(1);
    // Casting to a reference throws if another kind of popup opened, so the test fails here and
    // not later on a null pointer.
    return dynamic_cast<EnterLevelPopup&>(*popup);
  }
  /// Connects the player to the social network.
  void Connect() {
    // Answers the login request at once with a fixed person, so no login popup waits for input.
    // The replacement stays in place after Connect; a test that wants the real popup has to put
    // the earlier handler back.
    Services::Need<SocialNetwork>().RequestSocialLogin = [](const SocialNetwork::LoginCallback& answer) {
      answer(SocialLogin{"Me", "bear", {1, 1, {~0u}}, "password", true});
    };
    // Empty means no answer yet. A refusal therefore ends the wait below at once and fails the
    // last check, instead of using up the whole time limit.
    std::optional<bool> isConnected;
    // A failed ASSERT leaves only Connect, not the test that called it.
    ASSERT_TRUE(RunUntil([] { return Services::Need<GameSparksService>().IsLoggedIn(); }));
    Services::Need<ISocialService>().ConnectToFacebook("Debug", [&](bool isDone) { isConnected = isDone; });
    EXPECT_TRUE(RunUntil([&] { return isConnected.has_value(); }));
    EXPECT_TRUE(isConnected.value_or(false));
  }
  // Does what a player does with a line they were sent: fills the field and presses the button. No
  // frame runs here, so the caller has to wait for any answer from the server.
  static void FollowLine(InviteFriendsPopup& popup, const std::string& line) {
    popup.LineField->SetText(line);
    popup.JoinButton->Invoke();
  }
  // The 30 matches the fixed frame time in MakeOptions, so this is game time, not real time:
  // Run(0.5f) is 15 frames. Unlike RunUntil, it neither declines offers nor marks tutorials as
  // seen.
  void Run(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 30); ++i) Game->RunFrame();
  }
  /// With PICTURES set to a folder, saves a screenshot there.
  void TakePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (folder) Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", folder, name));
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

// A base class rather than a member, because bases are built in the order they are listed.
// FirstOnServerTest lists it first, so the server exists before the game that needs its address
// and outlives that game.
struct NewServer {
  TestServer Server{MakeTestFolder(), GAME_SERVER};
};

/// The only player of a new server.
class FirstOnServerTest : private NewServer, public FriendsAndMissionsTest {
 protected:
  // Start runs while the arguments for the second base are worked out, so the address is known
  // before the engine is created.
  FirstOnServerTest() : FriendsAndMissionsTest(OptionsFor(Server.Start())) {}
  // Static, because it is called before the fixture's own base has been constructed.
  static EngineOptions OptionsFor(const std::string& address) {
    EngineOptions options = MakeOptions();
    options.OnlineService = address;
    return options;
  }
};

}  // namespace

TEST_F(FriendsAndMissionsTest, FriendsAreSeenOnceThePlayerIsConnected) {
  // The wheel belongs to the entry popup, which stays open while the test connects, so the same
  // pointer serves before and after.
  SocialWheelPopupComponentView* wheel = OpenEntry().SocialWheel.Get();
  EXPECT_TRUE(wheel->ConnectOrInviteButton->Button->CanPress());
  TakePicture("friends-connect");
  // Without a login to the game's server, no social account can be connected.
  Services::Need<GameSparksService>().ResetUser();
  wheel->ConnectOrInviteButton->Button->Invoke();
  Run(0.5f);
  auto* problem = Game->FindComponent<ProblemOkPopup>();
  ASSERT_TRUE(problem);
  problem->Close();
  Connect();
  // All friends have higher scores, so the player is last.
  std::vector<std::shared_ptr<PlayerData>> friends;
  // Scores fall from 90000 to 71000 in steps of 1000, so the friends have 20 different ranks.
  for (int i = 0; i < 20; ++i) {
    friends.push_back(MakeFriendDocument(Services::Need<PlayerManager>(), "Friend <b>" + std::to_string(i),
                                         "main_1_2", 90000 - i * 1000));
  }
  // The friends are handed over directly instead of coming from a server, so the wheel has to be
  // told to refresh.
  Services::Need<PlayerFriendsManager>().ProcessFriendsData(friends);
  wheel->RefreshAfterConnectToFacebook();
  EXPECT_FALSE(wheel->ConnectOrInviteButton->Button->CanPress());
  Run(0.5f);
  TakePicture("friends");
  std::vector<int> ranks;
  for (const auto& row : wheel->PlayerViewData) ranks.push_back(row.DisplayRank);
  // Ten rows are shown: the nine best friends, then the player. With 20 friends ahead the player's
  // rank is 21, so the ranks jump from 9 to 21.
  EXPECT_THAT(ranks, testing::ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 21));
  const Vec2 list = Camera::Main()->WorldToScreen(wheel->Scroller->GetTransform().Position()).XY();
  // Both ways of scrolling must reach the end. Index 9 is the last of the ten rows, and comparing
  // the edges makes sure that it is wholly inside the list and not just partly scrolled into view.
  const auto expectLastRow = [&](const char* after) {
    Run(1);
    const ListCell& last = *wheel->Scroller->ActiveCells().back();
    EXPECT_EQ(last.DataIndex, 9) << after;
    EXPECT_GE(last.GetRect()->WorldRect().Y, wheel->Scroller->GetRect()->WorldRect().Y) << after;
  };
  Game->GetInput().PushWheel(list, {0, -9});
  expectLastRow("the wheel");
  wheel->Scroller->ReloadData();
  // Eight drags of 50 each, all starting from the same point. Every phase gets a frame of its own,
  // and the touch ends where it last moved to, so letting go adds no distance.
  for (int i = 0; i < 8; ++i) {
    for (const auto& [phase, way] :
         {std::pair(TouchPhase::Began, 0.0f), {TouchPhase::Moved, 50.0f}, {TouchPhase::Ended, 50.0f}}) {
      Game->GetInput().PushTouch(0, phase, list + Vec2{0, way});
      Game->RunFrame();
    }
  }
  expectLastRow("dragging");

  // The clock was ahead when sending lives was last offered.
  Services::Need<PlayerManager>().PlayerData().TimeLastOfferedSendLives =
      TimeUtils::GetTimeNowInMilliseconds() + TimeUtils::MILLISECONDS_IN_A_DAY;
  // The last offer now lies a day in the future, so the time since then is negative. The popup
  // must come all the same, or a player who corrected their clock would wait until it caught up.
  FriendsPopups::TryPeriodicSendLivesPopup();
  Run(1);
  EXPECT_EQ(KQPopupAccessor::Instance()->GetActivePopup()->Identifier, "AskOrSendLivesPopup");
}

TEST_F(FriendsAndMissionsTest, MessagesAreTakenWhileThereIsRoomAndAnswered) {
  Connect();
  PlayerManager& player = Services::Need<PlayerManager>();
  // Leaves room for exactly three lives, which decides how many gifts the first answer can use.
  player.LivesModule.LoseLives(3, "test");
  const auto inbox = [&] { return player.PlayerData().Inbox.size(); };
  // Messages 4, 9 and 14 ask for lives and the other twelve are gifts, all from the same friend.
  for (int i = 0; i < 15; ++i) {
    FacebookGiftData message;
    message.type = i % 5 == 4 ? GiftType::AskForLives : GiftType::Lives;
    message.id = std::to_string(i);
    message.from = "<b>Ann";
    message.fromId = "ann";
    player.PlayerData().Inbox.push_back(message);
  }
  Game->FindComponent<DrawerView>()->ChangeWindowViewState(NavigatorViewOptionKeys::Inbox);
  Run(1);
  TakePicture("messages");
  auto* window = Game->FindComponent<InboxNavigatorWindow>();
  RecyclingList& list = *window->Scroller;
  // Five gifts share a row: twelve gifts make two such rows and two single ones, and the three
  // requests bring the count to seven.
  EXPECT_EQ(window->GetNumberOfCells(list), 7);
  // Looks the row up in the frame of the answer, because each sync reloads the list.
  const auto answer = [&](int row) {
    InboxCell* found = nullptr;
    ASSERT_TRUE(RunUntil([&] {
      list.JumpTo(row);
      for (ListCell* cell : list.ActiveCells()) {
        if (cell->DataIndex == row) found = dynamic_cast<InboxCell*>(cell);
      }
      return found != nullptr;
    })) << row;
    found->AcceptOrSendButton->Invoke();
  };
  answer(0);
  // The first row offers five lives, but there is room for three. Three messages are used up, 15 -
  // 3 = 12 stay, and the nine gifts left now form one row of five and four single ones.
  EXPECT_EQ(player.LivesModule.GetLives(), 5);
  EXPECT_EQ(inbox(), 12u);
  EXPECT_EQ(window->GetNumberOfCells(list), 8) << "five together, four gifts and three wishes";
  EXPECT_EQ(KQPopupAccessor::Instance()->GetActivePopup()->Identifier, "LivesFullPopup");

  // Row 7 is the last of the eight rows, a request for lives. Its message stays until the server
  // has confirmed the sending, hence one check right away and another after waiting.
  answer(7);
  EXPECT_EQ(inbox(), 12u) << "it has not arrived yet";
  EXPECT_TRUE(RunUntil([&] { return inbox() == 11u; }));
  EXPECT_EQ(player.PlayerData().History.Social.LifetimeSentLives, 1);
}

TEST_F(FriendsAndMissionsTest, AnEmptyInboxLeadsToFriendsWhoDontPlayYet) {
  Connect();
  Game->FindComponent<DrawerView>()->ChangeWindowViewState(NavigatorViewOptionKeys::Inbox);
  Run(1);
  TakePicture("no-messages");
  // A real touch at the button's place rather than a direct call, so the button also has to be
  // visible and within reach.
  Tap(*Game->FindComponent<InboxNavigatorWindow>()->InviteButton->Button);
  Run(1);
  const Popup* popup = KQPopupAccessor::Instance()->GetActivePopup();
  ASSERT_TRUE(popup);
  EXPECT_EQ(popup->Identifier, "InviteFriendsPopup");
}

TEST_F(FirstOnServerTest, CanCopyTheLineThatInvitesFriends) {
  Connect();
  FriendsPopups::DoInviteMoreFacebookFriends();
  Run(1);
  auto* invite = Game->FindComponent<InviteFriendsPopup>();
  ASSERT_TRUE(invite);
  // The line to copy is fetched while frames run, so its button appears only after a while.
  EXPECT_TRUE(RunUntil([&] { return invite->CopyButton->IsRunning(); }));
  EXPECT_FALSE(invite->AskOrSendButton->IsRunning()) << "nobody can be invited";
  TakePicture("invite-nobody");
  // The text from before any answer. The test compares messages with each other rather than with
  // fixed wording, so a changed translation doesn't break it.
  const std::string own = LocalizationManager::Instance->Localize("JOIN_MESSAGE");
  FollowLine(*invite, "nobodyscode");
  // The button can be pressed again once the answer is there, which makes it the sign to read the
  // message.
  EXPECT_TRUE(RunUntil([&] { return invite->JoinButton->CanPress(); }));
  EXPECT_NE(invite->JoinMessage->Text, own) << "nobody has this code";
  const std::string unknown = invite->JoinMessage->Text;
  // Fails one SocialJoin request. Sending the same code again then shows that an unreachable
  // server and an unknown code are told apart.
  Services::Need<OnlineStore>().AddFault(
      {.Kind = OnlineFault::Kinds::Away, .Request = "SocialJoin", .Count = 1});
  FollowLine(*invite, "nobodyscode");
  EXPECT_TRUE(RunUntil([&] { return invite->JoinButton->CanPress(); }));
  EXPECT_NE(invite->JoinMessage->Text, unknown) << "the server can't say whether there is such a code";
  invite->Close();
  Run(1);

  FriendsPopups::OpenAskForLivesPopup();
  Run(1);
  auto* lives = Game->FindComponent<AskOrSendLivesPopup>();
  ASSERT_TRUE(lives);
  // This tab has to offer the same line to copy when there is nobody to ask.
  lives->ShowTab(false);
  EXPECT_TRUE(RunUntil([&] { return lives->CopyButton->IsRunning(); }));
  EXPECT_FALSE(lives->AskOrSendButton->IsRunning());
  Run(0.5f);
  TakePicture("invite-nobody-tab");
}

TEST_F(FirstOnServerTest, SeesAFriendWhoJoinsOrLeavesWhileTheGameRuns) {
  Connect();
  const SocialNetwork& network = Services::Need<SocialNetwork>();
  // The circle is looked up from a person's token, so it serves for the player, for Ben and for
  // Eve.
  const auto circleOf = [&](ServiceConnection& server, const std::string& token) {
    return TextIn(server.Ask("SocialGet", {{"token", token}, {"path", "me"}}, "", std::chrono::seconds(10)),
                  "circle");
  };
  // Ben is played by plain requests over a connection of his own, so one running game is enough to
  // see a friend come and go.
  ServiceConnection ben(HttpClient::OwnServer, "ben");
  const auto ask = [&](const std::string& name, const AnyValue::Map& said, const std::string& session) {
    return ben.Ask(name, said, session, std::chrono::seconds(10));
  };
  const AnyValue::Map device = ask("DeviceAuthenticationRequest", {{"deviceSecret", MakeGuid()}}, "");
  const std::string session = TextIn(device, "session");
  const auto document = MakeFriendDocument(Services::Need<PlayerManager>(), "Ben", "main_1_2", 500);
  // The document must carry the id that the server gave this device, and it is uploaded before Ben
  // connects, so that his data is there once he counts as a friend.
  document->gameSparksId = TextIn(device, "userId");
  ask("UpdatePlayerEvent",
      {{"playerData", AnyValue::Map{{"object", JsonHelper::SerializeObject(*document)}}}}, session);
  // Naming the player's circle puts the new person into it from the start.
  const AnyValue::Map person = ask("SocialLogIn",
                                   {{"name", "Ben"},
                                    {"password", "password"},
                                    {"isNew", true},
                                    {"circle", circleOf(ben, network.CurrentAccessToken()->Text)}},
                                   "");
  const auto countFriends = [] {
    return Services::Need<PlayerFriendsManager>().GetFriendsInfoForWorldID(1).size();
  };
  // Being in the same circle isn't enough: Ben's social account isn't linked to his game yet. The
  // request after this links the two.
  EXPECT_EQ(countFriends(), 0u);
  ask("SocialConnectRequest", {{"accessToken", TextIn(person, "token")}}, session);
  // Nothing in the game is called here, so it has to notice the change by itself while frames run.
  EXPECT_TRUE(RunUntil([&] { return countFriends() == 1; }));
  // Eve names no circle and so isn't in the player's. When Ben joins hers he leaves the player's
  // circle, and the count drops to zero again.
  const AnyValue::Map other =
      ask("SocialLogIn", {{"name", "Eve"}, {"password", "password"}, {"isNew", true}}, "");
  ask("SocialJoin", {{"token", TextIn(person, "token")}, {"circle", circleOf(ben, TextIn(other, "token"))}},
      "");
  EXPECT_TRUE(RunUntil([&] { return countFriends() == 0; }));
}

TEST_F(FriendsAndMissionsTest, ALineLeadsToAFriendsServer) {
  // The server is only prepared here. It starts later, when its address is needed, and runs until
  // the test ends.
  NewServer friends;
  Connect();
  FriendsPopups::DoInviteMoreFacebookFriends();
  Run(1);
  auto* invite = Game->FindComponent<InviteFriendsPopup>();
  ASSERT_TRUE(invite);
  TakePicture("invite-without-server");
  // A code without an address can't lead anywhere in a game that has no server.
  FollowLine(*invite, "onlyacode");
  EXPECT_TRUE(invite->JoinButton->CanPress()) << "another line can be tried";
  const std::string address = friends.Server.Start() + ".code";
  // The address stands within a longer message, as a friend would send it, and must be picked out
  // of it.
  FollowLine(*invite, "Come and play! ./play --online " + address);
  ASSERT_TRUE(RunUntil([&] { return Game->FindComponent<ProblemOkPopup>(); }));
  Run(1);
  TakePicture("invite-found-server");
  // Finding the server changes nothing yet; only the player's consent does. The game then quits,
  // because the new server takes effect at the next start.
  EXPECT_EQ(NextServer, "");
  Game->FindComponent<ProblemOkPopup>()->OkayButton->Invoke();
  // Reads the address and clears it in one step, so it isn't left set after the check.
  EXPECT_EQ(std::exchange(NextServer, ""), address);
  EXPECT_TRUE(Game->IsQuitting());

  // There the player is asked to log in, at each start until they answer.
  EngineOptions options = Game->Options();
  options.OnlineService = address;
  const auto start = [&] {
    // The old engine must be gone before the next is built. Assigning alone would create the new
    // one first, and two would exist for a moment.
    Game.reset();
    // The options keep the same folder, so each start finds what the last one saved.
    Game = std::make_unique<Engine>(options);
    options.OnlineService.clear();  // The game remembers it.
    AddStandardParts(*Game);
    AddAppComponents(Game->GetClasses());
    Game->GetScenes().Load(KQConstants::SplashSceneName);
    const auto* title = Game->FindComponent<SplashSceneController>();
    EXPECT_TRUE(RunUntil([&] { return title->PlayBtn->IsRunning(); }));
    Run(5);
    // Null if no login popup came up within the five seconds, which is what the checks below rely
    // on.
    return Game->FindComponent<ServerLoginPopup>();
  };
  EXPECT_TRUE(start());
  // The first start ended without an answer, so the second must ask again. Closing the popup
  // counts as an answer, and the third start stays quiet.
  ServerLoginPopup* login = start();
  ASSERT_TRUE(login);
  login->Close();
  Run(1);
  // Reads the file afresh instead of asking the running game, which proves that the answer is
  // already on disk.
  const Preferences kept(options.PersistentFolder + "/preferences.json");
  EXPECT_FALSE(kept.Has("SocialNetworkOffer")) << "the game may be killed now";
  EXPECT_FALSE(start());
  Log->Lines.clear();  // The server doesn't know the player's account.
}

TEST_F(FriendsAndMissionsTest, MissionsTellWhatALossCostsThem) {
  Missions missions;
  missions.Add("donuts", "Donuts");
  missions.Add("more-donuts", "Donuts");
  missions.Add("stars", "Stars");
  Services::Need<MissionLifecycle>().AddActiveMissionProvider(missions);
  auto summary = std::make_shared<MissionsLevelProgressSummary>();
  // These stars are recorded under another provider than the one that offers the mission, and
  // still have to be listed.
  summary->MissionSnapshotsByProvider["Other"] = {{"stars", "Other", 2}};
  // No active mission has the id "gone", so its nine are left out. The two donut missions share a
  // text and become one line: 3 + 4 = 7.
  summary->MissionSnapshotsByProvider["Story"] = {
      {"gone", "Story", 9}, {"donuts", "Story", 3}, {"more-donuts", "Story", 4}};
  ContinueGameInput input;
  input.Plus5MovesProduct = Services::Need<StoreManager>().GetExtraMoves(1, {});
  input.MissionsSummary = summary;
  auto* popup = dynamic_cast<LoseMissionsProgressConfirmationPopup*>(
      LevelPopups::OpenWarnLoseMissionProgressPopup(input));
  ASSERT_TRUE(popup);
  Run(1);
  TakePicture("missions");
  std::vector<std::string> lines;
  for (const auto& label : popup->MissionProgressLabels) {
    // Labels that aren't running are spares without a line to show.
    if (label->IsRunning()) lines.push_back(label->Text);
  }
  EXPECT_THAT(lines, testing::ElementsAre("7 x Donuts", "2 x Stars"));
  // Two lines call for the layout at index 2, and the one at index 1 has to be hidden.
  EXPECT_TRUE(popup->LayoutsInOrder[2]->IsRunning());
  EXPECT_FALSE(popup->LayoutsInOrder[1]->IsRunning());
}

TEST_F(FriendsAndMissionsTest, PeopleOfTheDeviceReturnToTheirGameWithATap) {
  // Kept because Connect replaces this handler, and the second login needs the real one.
  const auto openLogin = Services::Need<SocialNetwork>().RequestSocialLogin;
  auto& social = Services::Need<ISocialService>();
  const auto player = [] { return Services::Need<PlayerManager>().PlayerData().QuillbayId; };
  Connect();
  const auto known = player();
  social.DisconnectFacebook([] {});
  // Disconnecting leads to a different player, so getting the old id back at the end can only come
  // from the login.
  EXPECT_TRUE(RunUntil([&] { return player() != known; }));

  Services::Need<SocialNetwork>().RequestSocialLogin = openLogin;
  bool isConnected = false;
  social.ConnectToFacebook("Debug", [&](bool isDone) { isConnected = isDone; });
  // Connect's login has left its person on the device, so the login popup can offer them without a
  // password being typed.
  ASSERT_TRUE(RunUntil([this] { return Game->FindComponent<KnownPersonCell>(); }));
  Run(1);
  TakePicture("known-people");
  EXPECT_EQ(Game->FindComponent<KnownPersonCell>()->Name->Text, "Me");
  Game->FindComponent<KnownPersonCell>()->ChooseButton->HandleClick();
  EXPECT_TRUE(RunUntil([&] { return isConnected; }));
  EXPECT_EQ(player(), known);
}
