#pragma once

#include <fstream>

#include "DeviceProcess.h"
#include "GamePlayer.h"
#include "app/level/LevelSceneController.h"
#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "framework/core/JsonPatch.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/values/Guid.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/story/KQStoryMissionService.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"
#include "meta/social/PlayerFriendsManager.h"
#include "meta/social/SocialService.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/SocialPopups.h"
#include "sdk/billing/BillingPlugin.h"
#include "sdk/social/SocialNetwork.h"
#include "services/online/GameSparksService.h"
#include "services/online/OnlineDevice.h"
#include "services/social/InboxService.h"
#include "ui/map/MapSceneController.h"
#include "ui/popups/gates/EnterGatePopup.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"
#include "ui/popups/liveops/LiveOpsButton.h"
#include "ui/popups/liveops/LiveOpsRewardPopup.h"
#include "ui/popups/rewards/MysteryBoxView.h"
#include "ui/popups/road/EnterLevelPopup.h"

/// The game, played at random: levels, purchases, boxes, and lives for friends. Runs in its own process,
/// which can be killed at any time.
///
/// Each change of coins, boosters and lives is also noted in the player's document, except for payments,
/// which have records of their own. A lost or repeated change therefore makes the sums differ: see
/// `SavedRewards`.
class BusyGame : public GamePlayer {
 public:
  /// The first word of each note in `PlayerData::TutorialProgress`.
  static constexpr const char* Change = "change";
  /// Goods in the notes of changed lives.
  static constexpr const char* Life = "life";

  /// folder: contains the player's data.
  /// server: its address. Empty: the service runs in the game's own process.
  /// people: comma-separated names of people who take turns. An empty name means the device's own game.
  BusyGame(const std::string& folder, const std::string& server, const std::string& people)
      : GamePlayer(OptionsFor(folder, server), false), _people(Split(people, ',')) {
    ChoosePerson();
    Game->GetScenes().Load(KQConstants::MapSceneName);
  }

  /// Plays until the process ends. "settle" finishes all that was begun, synchronises and saves the game of
  /// each person, and answers "settled". The game then rests until the command "play". "leave" sends the game
  /// to the background, where it must save at once, answers the player's `Summary` and waits for its end.
  void Obey() {
    DeviceProcess::Answer("started");
    while (true) {
      if (const std::string word = DeviceProcess::ReadWord(0); word == "settle") {
        DeviceProcess::Answer(SettleAll());
      } else if (word == "play") {
        _isResting = false;
        DeviceProcess::Answer("playing");
      } else if (word == "leave") {
        if (_notes) Grant(RewardIds::Coin, 1);
        Game->SetPaused(true);
        const auto* account = Services::Get<AccountManager>();
        DeviceProcess::Answer(account && account->IsInitialized() ? Summary(*account->PlayerData) : "");
        while (true) pause();
      }
      Frame();
    }
  }

  /// Folder of the documents that players had when another player replaced them.
  static std::string LeftPlayers(const std::string& folder) { return folder + "/left"; }
  /// Contains the description of a fault that the game has noticed itself.
  static std::string FaultFile(const std::string& folder) { return folder + "/fault"; }

  static std::string Summary(const PlayerData& player) {
    return fmt::format("{} coins, {} lives, {} boxes, {} notes", player.CoinBalance, player.Lives,
                       player.UnclaimedBoxes.size(), player.TutorialProgress.size());
  }

 private:
  /// Notes rewards in the document to which they are added.
  class Notes : public RewardablesModule {
   public:
    std::vector<std::string> GetAllPossibleRewardables() const override { return {}; }
    bool DoesSupportRewardable(const std::string&) const override { return true; }
    bool Reward(const RewardGrant& reward, const std::string& source, std::function<void()> onDone) override {
      using Sources = CollectionSourceOptions;
      const bool isPayment = source == Sources::MysteryBox || source == Sources::StorePurchase ||
                             source == Sources::DeliveryTask ||
                             source == LiveOpsMessageEntryPointOptions::MessageReward;
      // Granted once, whichever game has connected.
      const bool isBonus = source == Sources::FacebookConnectAward;
      const std::string player = Player().PlayerData().QuillbayId.value_or("");
      if (!isPayment) Note(reward.Id, reward.Amount, isBonus ? source + player : MakeGuid().substr(0, 13));
      SafeInvoke(onDone);
      return false;
    }
  };

  static EngineOptions OptionsFor(const std::string& folder, const std::string& server) {
    EngineOptions options = MakeOptions();
    options.PersistentFolder = folder;
    options.OnlineService = server;
    return options;
  }
  static PlayerManager& Player() { return Services::Need<PlayerManager>(); }
  static void Note(const std::string& goods, int amount, const std::string& id = MakeGuid().substr(0, 13)) {
    Player().PlayerData().TutorialProgress.Set(fmt::format("{} {} {} {}", Change, id, goods, amount), true);
  }

  void Frame() {
    Game->RunFrame();
    NoteLives();
    usleep(500);
    constexpr int framesBetweenActions = 10;
    if (++_frames % framesBetweenActions == 0 && ApplicationContext::IsGameReady()) Act();
  }
  /// The player's document keeps only the latest changes of lives, so they are noted before they are removed.
  /// After a kill this continues with the saved changes.
  static void NoteLives() {
    if (!Services::Get<PlayerManager>()) return;
    for (const LivesDelta& change : Player().PlayerData().LivesHistory) {
      const size_t id = change.Gift ? std::hash<std::string>()(*change.Gift) : change.Timestamp;
      Note(Life, change.DeltaValue, std::to_string(id));
    }
  }
  void Act() {
    if (!_notes) {
      Services::Need<RewardablesManager>().AddModule(_notes = std::make_shared<Notes>());
      CheckLogIn();
    }
    LearnTutorials();
    const KQPopupAccessor* popups = KQPopupAccessor::Instance();
    Popup* popup = popups ? popups->GetActivePopup() : nullptr;
    if (_isConnecting) return;
    const auto* chat = DeliveryNarrativeViewManager::Instance();
    if (chat && chat->IsActive() && Press(chat->NextButton)) return;
    if (popup) return React(*popup);
    if (Scene()) return PlayOn();
    if (!IsOnMap() || popups->IsActive() || popups->IsBlockedFromDisplaying()) return;
    if (_mustLogOut) return LogOut();
    if (!_person.empty() && !IsConnected()) return Connect();
    TakeGifts();
    if (_isResting) return;
    // Syncs more often than usual, so that kills interrupt them.
    Services::Need<OnlineOfflineManager>().Sync();
    LoseAnswer();
    DoSomething();
  }
  /// Sometimes, the next answer to a request gets lost.
  static void LoseAnswer() {
    const char* const requests[] = {"PatchPlayerEvent",
                                    "AccountDetailsRequest",
                                    "SocialRequest",
                                    "SocialGet",
                                    "SocialDelete",
                                    "BillingPurchase",
                                    "BillingConsume",
                                    "BillingInventory",
                                    "GooglePlayBuyGoodsRequest",
                                    "ConsumeVirtualGoodRequest",
                                    "SocialConnectRequest",
                                    "DeviceAuthenticationRequest"};
    if (rand() % 10 != 0) return;
    const char* const request = requests[static_cast<size_t>(rand()) % std::size(requests)];
    Services::Need<OnlineStore>().AddFault(
        {.Kind = OnlineFault::Kinds::AnswerLost, .Request = request, .Count = 1});
  }
  void React(Popup& popup) {
    if (popup.IsOpening || popup.IsClosing) return;
    if (const auto* box = popup.Object().GetComponentInChildren<MysteryBoxView>()) {
      if (!Press(box->CloseBtn)) Press(box->TouchMysteryBoxBtn);
      return;
    }
    if (const auto* gift = dynamic_cast<LiveOpsRewardPopup*>(&popup)) {
      Press(gift->Claim->Btn);
      return;
    }
    if (const auto* thanks = dynamic_cast<DeliveryTaskRewardPopup*>(&popup)) {
      Press(thanks->ClaimButton);
      return;
    }
    const auto* level = dynamic_cast<EnterLevelPopup*>(&popup);
    const auto* gate = dynamic_cast<EnterGatePopup*>(&popup);
    if (!_isResting && ((level && Press(level->EnterLevelButton)) || (gate && Press(gate->EnterLevelButton))))
      return;
    popup.GoBack();
  }
  static bool Press(const Handle<Button>& button) {
    if (!button || !button->CanPress()) return false;
    button->Invoke();
    return true;
  }
  /// Wins or loses after some moves.
  void PlayOn() {
    if (!MayPlayerMove()) return;
    const int choice = _isResting ? 0 : rand() % 6;
    if (choice > 2 && MakeMove()) return;
    InputManager::Find<LevelCheatInputExtension>()->SendCheatInput(choice == 2 ? LevelCheatType::Lose
                                                                               : LevelCheatType::Win);
  }

  static bool IsConnected() {
    const ISocialService& social = Services::Need<ISocialService>();
    return social.IsLoggedIntoFacebook() && social.IsLoggedIntoFacebookSdk() &&
           Services::Need<GameSparksService>().IsLoggedIn();
  }
  void Connect() {
    if (!DeviceInfo::HasInternet() || !Services::Need<GameSparksService>().IsLoggedIn()) return;
    SocialNetwork& network = Services::Need<SocialNetwork>();
    network.RequestSocialLogin = [this, &network](const SocialNetwork::LoginCallback& answer) {
      // The first game creates the person, and the others use the password.
      const bool isKnown = network.RefusedLogin() != nullptr;
      answer(SocialLogin{_person, "cat", {1, 1, {0}}, "password of " + _person, !isKnown});
    };
    Switch([](const std::function<void()>& onEnd) {
      SocialPopups::DoConnectToFacebookPopupFlow(FacebookConnectEntryPointOptions::Settings, onEnd);
    });
  }
  void LogOut() {
    _mustLogOut = Services::Need<ISocialService>().IsLoggedIntoFacebook();
    if (!_mustLogOut || !DeviceInfo::HasInternet() || !Services::Need<GameSparksService>().IsLoggedIn())
      return;
    Switch(SocialPopups::DoFacebookDisconnect);
  }
  /// Reports an interrupted log-out, after which the next user would play the person's game.
  void CheckLogIn() const {
    const ISocialService& social = Services::Need<ISocialService>();
    if (social.IsLoggedIntoFacebook() && !social.IsLoggedIntoFacebookSdk())
      std::ofstream(FaultFile(Folder)) << "a person's game is open without a log-in";
  }
  /// Logs in or out. If this replaces the player, stores the previous player's document in `LeftPlayers`. The
  /// service must have everything that it contains.
  void Switch(const std::function<void(std::function<void()>)>& flow) {
    _isConnecting = true;
    const std::string folder = LeftPlayers(Folder), id = Player().PlayerData().QuillbayId.value_or("");
    flow([this, folder, id, document = JsonHelper::SerializeObject(Player().PlayerData())] {
      _isConnecting = false;
      if (Player().PlayerData().QuillbayId == id) return;
      std::filesystem::create_directories(folder);
      const std::string file = folder + "/" + MakeGuid();
      std::ofstream(file + ".part") << document;
      std::filesystem::rename(file + ".part", file);
    });
  }
  void ChoosePerson() { _person = _people[static_cast<size_t>(rand()) % _people.size()]; }

  void DoSomething() {
    // Never spends all, since two games that are offline could spend the same.
    if (Player().WalletModule.GetCoins() < 10'000) return Grant(RewardIds::Coin, 100'000);
    // Two games may do this in the same millisecond. Without different amounts, the changes of lives would
    // then look like one: see `LivesDelta`.
    if (Player().LivesModule.GetLives() < 100)
      return Grant(RewardIds::LivesUnrestricted, 1000 + getpid() % 1000);
    if (Player().BoosterInventoryModule.GetBoosterInventoryAmount(Booster) < 100) return Grant(Booster, 1000);
    // Rare, since levels take long.
    if (rand() % 20 == 0) return EnterLevel();
    if (_people.size() > 1 && rand() % 20 == 0) {
      ChoosePerson();
      _mustLogOut = true;
      return;
    }
    switch (rand() % 8) {
      case 0:
        return BuyPack();
      case 1:
        return BuyBoosters();
      case 2:
        if (Player().BoosterInventoryModule.ConsumeBooster(Booster)) Note(Booster, -1);
        return;
      case 3:
        if (rand() % 2 == 0) return Grant("mystery_gold", 1);
        // Waits until the map is opened the next time.
        Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>()->Open("mystery_gold", "test");
        return;
      case 4:
        return AskForLife();
      case 5:
        return PlayEvent();
      case 6:
        return Deliver();
      default:
        return AnswerWish();
    }
  }
  /// Starts an event with a gift or a mission, advances its mission, or ends it, which grants earned rewards.
  static void PlayEvent() {
    LiveOpsManager& events = Services::Need<LiveOpsManager>();
    const bool isMission = rand() % 2 == 0;
    const auto run =
        Player().PlayerData().LiveOpsData.ActiveEvents.Get(isMission ? "berry-harvest" : "beach-gift");
    if (!run) {
      events.Queue({isMission ? "Default_berry-harvest_harvest" : "Default_beach-gift_gift", ""});
    } else if (isMission && rand() % 4 != 0) {
      Services::Need<MissionLifecycle>().AdvanceObjective("EVENT-berry-harvest-5b1e07c4", 50);
    } else {
      events.EndRun(run->UniqueId);
    }
  }
  /// Completes the current task of the delivery and claims its reward.
  static void Deliver() {
    KQStoryMissionService& deliveries = Services::Need<KQStoryMissionService>();
    Player().PlayerData().StoryMissionSave.SystemIsAlreadyUnlocked = true;
    deliveries.Debug_CheatTaskCompletion(false);
    if (deliveries.WillShowClaimReward()) deliveries.ClaimDeliveryTaskRewards(nullptr);
  }
  static void Grant(const std::string& id, int amount) {
    Services::Need<RewardablesManager>().Reward({id, amount}, "test");
  }
  void EnterLevel() const {
    const auto progress = Player().UniverseProgressModule.GetActiveSagaMapProgressProfile();
    const auto* map = Game->FindComponent<MapSceneController>();
    const NodeLocation& next = *progress->HighestNodeUnlocked;
    const int world = map->GetCurrentWorldNumber();
    map->SagaMap->SelectNode(next.World == world ? next
                                                 : NodeLocation(next.Universe, world, "", 1 + rand() % 10));
  }

  void BuyPack() {
    if (_isBuying || !StoreManager::IsConnectedToIAPProvider()) return;
    _isBuying = true;
    BillingPlugin::AutomaticAnswer =
        rand() % 4 == 0 ? BillingPlugin::Answer::Cancel : BillingPlugin::Answer::Pay;
    const char* const packs[] = {"coins.499", "coins.999", "coins.1999"};
    const StoreManager& store = Services::Need<StoreManager>();
    Services::Need<StoreManager>().PurchaseItem(
        store.GetProduct(packs[rand() % 3]), CollectionSourceOptions::StorePurchase,
        [this](const auto&) { _isBuying = false; }, [this](const std::string&) { _isBuying = false; });
  }
  static void BuyBoosters() {
    StoreManager& store = Services::Need<StoreManager>();
    const auto product = store.GetProduct(Booster);
    Note(RewardIds::Coin, -product->GetCoinCost());
    store.PurchaseItem(product, "test");
  }

  static ISocialService::Friends Friends() {
    ISocialService::Friends friends;
    const auto* known = PlayerFriendsManager::Instance();
    for (const auto& [node, ids] : known->GetFriendsForSagaMapDisplay()) {
      for (const std::string& id : ids) friends.push_back(*known->GetFriendWhoPlaysByID(id));
    }
    return friends;
  }
  void AskForLife() {
    if (_isSending) return;
    _isSending = true;
    const auto friends = Friends();
    if (friends.empty())
      return PlayerFriendsManager::Instance()->RefreshFriendsData([this] { _isSending = false; });
    Services::Need<ISocialService>().AskForLives(1, friends, [this](bool) { _isSending = false; });
  }
  /// Like the button beside the message.
  void AnswerWish() {
    const auto& inbox = Player().PlayerData().Inbox;
    const auto wish = std::ranges::find(inbox, GiftType::AskForLives, &FacebookGiftData::type);
    if (_isSending || wish == inbox.end()) return;
    _isSending = true;
    const std::string sender = wish->fromId.value_or("");
    const FacebookFriend* known = PlayerFriendsManager::Instance()->GetFriendWhoPlaysByID(sender);
    const FacebookFriend who = known ? *known : FacebookFriend{"", sender, "", ""};
    Services::Need<ISocialService>().SendLives(1, {who}, [this, id = wish->id.value_or("")](bool isSent) {
      if (isSent) Services::Need<InboxService>().DeleteMessages({id});
      _isSending = false;
    });
  }
  /// Like the button beside the messages, but also takes gifts when the lives are full.
  static void TakeGifts() {
    InboxService::Ids taken;
    for (const FacebookGiftData& gift : Player().PlayerData().Inbox) {
      if (gift.type == GiftType::Lives) taken.push_back(gift.id.value_or(""));
    }
    for (const std::string& id : taken)
      Player().LivesModule.AddLives(1, false, CollectionSourceOptions::Inbox, id);
    if (!taken.empty()) Services::Need<InboxService>().DeleteLivesMessageBatch(taken);
  }

  std::string SettleAll() {
    std::string result;
    for (const std::string& person : _people) {
      _person = person;
      _mustLogOut = _people.size() > 1;
      result = Settle();
      if (result != "settled") break;
    }
    return result;
  }
  /// Returns "settled" or the reason for the failure.
  std::string Settle() {
    _isResting = true;
    if (auto* online = Services::Get<OnlineStore>()) online->ClearFaults();
    const auto runUntil = [this](const std::function<bool()>& isDone) {
      const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(100);
      while (!isDone() && std::chrono::steady_clock::now() < end) Frame();
      return isDone();
    };
    const auto hasFinished = [this] {
      return ApplicationContext::IsGameReady() && IsOnMap() && !KQPopupAccessor::Instance()->IsActive() &&
             !_isConnecting && !_mustLogOut && (_person.empty() || IsConnected()) && !_isBuying &&
             !_isSending && StoreManager::IsConnectedToIAPProvider();
    };
    if (!runUntil(hasFinished)) return Describe();
    AccountManager& account = Services::Need<AccountManager>();
    if (!OnlineDevice::SettleWith(account, Services::Need<GameSparksService>(),
                                  Services::Need<OnlineOfflineManager>(), runUntil)) {
      return "not synchronised: " + DescribeUnsent(account);
    }
    account.SaveNow();
    return "settled";
  }
  static std::string DescribeUnsent(const AccountManager& account) {
    if (!account.RemotePlayerData) return "the server doesn't answer";
    const auto textOf = [](const PlayerData& player) { return JsonHelper::SerializeObject(player); };
    const std::string mine = textOf(*account.PlayerData);
    return fmt::format("pending {}, to the server's {}, to the last known {}",
                       account.AccountData.PendingTransaction.has_value(),
                       JsonPatch::Make(mine, textOf(*account.RemotePlayerData)),
                       JsonPatch::Make(mine, textOf(*account.CachedPlayerData)));
  }
  std::string Describe() const {
    const KQPopupAccessor* popups = KQPopupAccessor::Instance();
    const Popup* popup = popups ? popups->GetActivePopup() : nullptr;
    return fmt::format("scene {}, popup {}, person {}, connected {}, switching {}, buying {}, sending {}",
                       Game->GetScenes().Active().Name, popup ? popup->Identifier : "none", _person,
                       ApplicationContext::IsGameReady() && IsConnected(), _isConnecting || _mustLogOut,
                       _isBuying, _isSending);
  }

  static constexpr const char* Booster = "booster_tile-pop";

  const std::vector<std::string> _people;
  /// Logs in when nobody is connected.
  std::string _person;
  std::shared_ptr<Notes> _notes;
  int64_t _frames = 0;
  bool _isResting = false, _isConnecting = false, _mustLogOut = false, _isBuying = false, _isSending = false;
};
