#include "services/online/GameSparksService.h"

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/core/Json.h"
#include "framework/core/JsonPatch.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/TaskQueue.h"
#include "framework/threading/ThreadUtil.h"
#include "meta/account/AccountManager.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/player/PlayerData.h"
#include "sdk/backend/BackEnd.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GSTypedRequestExt.h"
#include "services/online/GameSparksLogger.h"
#include "services/online/ISocialSession.h"
#include "services/online/KQDeviceAuthenticationRequest.h"
#include "services/online/LogEventRequests.h"
#include "services/online/PlayerInitializer.h"

namespace {

const Logger logger("GameSparksService");

using Debugging = KQConstants::Debugging;
using Said = AnyValue::Map;

constexpr int SecondsBetweenLogInChecks = 5;
constexpr int SecondsBetweenReports = 2;

const Said* AsMap(const AnyValue* value) {
  return value ? value->As<Said>() : nullptr;
}

std::string TextOf(const Said& said, const std::string& key) {
  const AnyValue* value = said.Find(key);
  const auto* text = value ? value->As<std::string>() : nullptr;
  return text ? *text : "";
}

std::string SocialIdOf(const Said& account) {
  const Said* ids = AsMap(account.Find("externalIds"));
  return ids ? TextOf(*ids, "FB") : "";
}

/// Fills in what the account knows better than its document. Null when the text can't be read.
std::shared_ptr<PlayerData> ReadPlayer(const std::string& raw, const Said& account, const std::string& id) {
  auto player = JsonHelper::DeserializeObject<PlayerData>(raw);
  if (!player) return nullptr;
  player->DisplayName = TextOf(account, "displayName");
  player->gameSparksId = id;
  return player;
}

const char* ForceText(bool force) {
  return force ? "True" : "False";
}

std::string LogInError(const BackEndResponse& response) {
  for (const char* key : {"error", "accessToken", "DETAILS"}) {
    const std::string text = TextOf(response.Errors, key);
    if (!text.empty()) return text;
  }
  return response.ErrorText();
}

GSTypedRequestExt::Callback Report(GameSparksService::ErrorAction action) {
  return [action = std::move(action)](const BackEndResponse& response) {
    SafeInvoke(action, OnlineError{response.ErrorText(), response.MayHaveArrived});
  };
}

/// Never within the call that asked.
void Refuse(const GameSparksService::ErrorAction& action, const char* error) {
  ThreadUtil::ExecuteOnMainThread([action, error] { SafeInvoke(action, OnlineError{error}); });
}

/// What turns the text into the player's document; none when that is another player's.
std::optional<std::string> GetPatch(const PlayerData& player, const std::string& remoteRaw) {
  const AnyValue remote = ParseJson(remoteRaw);
  const Said* members = AsMap(&remote);
  const std::string id = members ? TextOf(*members, "gameSparksId") : "";
  if (id != player.gameSparksId) {
    logger.Error("mismatching player ids playerData.gameSparksId={0} remotePlayerJson.gameSparksId={1} ",
                 player.gameSparksId.value_or(""), id);
    return std::nullopt;
  }
  return JsonPatch::Make(remoteRaw, JsonHelper::SerializeObject(player));
}

std::vector<std::shared_ptr<PlayerData>> ReadFriends(const BackEndResponse& response) {
  std::vector<std::shared_ptr<PlayerData>> friends;
  const AnyValue* listed = response.Find("friends");
  const auto* list = listed ? listed->As<AnyValue::List>() : nullptr;
  if (!list) return friends;
  for (const AnyValue& one : *list) {
    const Said* account = AsMap(&one);
    const Said* script = account ? AsMap(account->Find("scriptData")) : nullptr;
    if (!script) continue;
    auto player =
        ReadPlayer(TextOf(*script, GameSparksService::PlayerDataKey), *account, TextOf(*account, "id"));
    if (!player) continue;
    player->facebookId = SocialIdOf(*account);
    friends.push_back(std::move(player));
  }
  logger.Debug("Loaded {0} FB friends from GameSparks. Skipped {1} because of missing playerData",
               friends.size(), list->size() - friends.size());
  return friends;
}

template <class T>
void Enqueue(GameSparksEventQueue<T>& queue, T event) {
  if (!queue.Enqueue(std::move(event))) logger.Warn("gamesparks queue is full (limit=100)");
}

}  // namespace

struct GameSparksService::LoadedPlayer {
  std::optional<std::string> Raw;
  std::shared_ptr<PlayerData> Player;
  std::optional<OrderedMap<std::string, int32_t>> Goods;
};

GameSparksService::GameSparksService(AccountManager& account, BackEnd& backEnd,
                                     std::shared_ptr<BackgroundThreadRunner> asyncThread)
    : _account(account), _backEnd(backEnd), _asyncThread(std::move(asyncThread)) {
  _account.GetServerUserId = [this] { return UserId(); };
}

GameSparksService::~GameSparksService() {
  _account.GetServerUserId = nullptr;
}

void GameSparksService::Setup() {
  if (Debugging::IsUsingPersistantOption(Debugging::DisableGamesparks)) return;
  logger.Warn("using GameSparks environment={0}", DeviceInfo::GetServerEnvironmentName());
  _isSetUp = true;
}

void GameSparksService::AsyncInitialize(Action callback) {
  if (IsInitialized || Debugging::IsUsingPersistantOption(Debugging::DisableGamesparks)) {
    return SafeInvoke(callback);
  }
  IsInitialized = true;
  _updates = _backEnd.Store().Listen(BackEnd::PlayerUpdatedMessage, [this](const std::string&) {
    logger.Debug("the player was updated by another device");
    LoadPlayer(
        [this](std::shared_ptr<PlayerData> player, const auto&) { PlayerUpdatedEvent(std::move(player)); },
        nullptr);
  });
  if (!Debugging::IsUsingPersistantOption(Debugging::DisableInstantReplays)) {
    _replayTimer.emplace(SecondsBetweenReports, [this] { ProcessNextReplay(); });
  }
  if (!Debugging::IsUsingPersistantOption(Debugging::DisableClientLogsToGS)) {
    _logTimer.emplace(SecondsBetweenReports, [this] { ProcessNextLog(); });
  }
  _authenticationTimer.emplace(SecondsBetweenLogInChecks, [this] { EnsureAuthenticated(); });
  if (_backEnd.Store().HasTried()) return SafeInvoke(callback);
  _availability = _backEnd.Store().AvailabilityChanged.Listen([this, callback](bool) {
    _availability.Reset();
    SafeInvoke(callback);
  });
}

bool GameSparksService::Available() const {
  return _isSetUp && _backEnd.IsAvailable();
}

bool GameSparksService::IsLoggedIn() const {
  return _backEnd.IsAuthenticated() && !UserId().empty();
}

std::string GameSparksService::UserId() const {
  std::lock_guard lock(_userLock);
  return _userId;
}

void GameSparksService::SetUser(const std::string& user) {
  std::lock_guard lock(_userLock);
  _userId = user;
}

const KQConstants::GameSparksConstants::Env& GameSparksService::GetEnv() {
  return KQConstants::GameSparksConstants::Envs()[static_cast<size_t>(DeviceInfo::GetServerEnvironment())];
}

std::string GameSparksService::GetVersionString() {
  std::string version = DeviceInfo::GetVersion();
  if (version == DeviceInfo::LocalDevelopmentVersion) version = KQConstants::DefaultVersion;
  return Engine::Exists() ? Engine::Current().GetPreferences().GetText(OverrideVersionKey, version) : version;
}

// Logging in.

void GameSparksService::LoginWithDevice(Action callback, ErrorAction errorCallback) {
  logger.Info("Logging in using device");
  KQDeviceAuthenticationRequest request;
  LogIn(request, true, std::move(callback), std::move(errorCallback));
}

void GameSparksService::LoginWithCredentials(Action callback, ErrorAction errorCallback) {
  logger.Info("Logging in using Credentials");
  const GameSparksCredentials& credentials = _account.AccountData.GameSparksCredentials;
  AuthenticationRequest request("AuthenticationRequest");
  request.Data.Set("userName", credentials.Username.value_or(""));
  request.Data.Set("password", credentials.Password.value_or(""));
  LogIn(request, false, std::move(callback), std::move(errorCallback));
}

void GameSparksService::ConnectAccountToFacebook(const std::string& accessToken, Action callback,
                                                 ErrorAction errorCallback) {
  logger.Info("Logging in using Facebook");
  AuthenticationRequest request("SocialConnectRequest");
  request.Data.Set("accessToken", accessToken);
  request.Data.Set("switchIfPossible", true);
  LogIn(request, false, std::move(callback), std::move(errorCallback));
}

void GameSparksService::LogIn(BackEndRequest& request, bool isDeviceLogin, Action callback,
                              ErrorAction errorCallback) {
  request.Data.Set(
      "scriptData",
      Said{{"version", GetVersionString()}, {"oldPlayerId", UserId()}, {"supportsCredentials", "true"}});
  GSTypedRequestExt::SafeSend(
      request,
      [this, isDeviceLogin, callback = std::move(callback)](const BackEndResponse& response) {
        LoginSuccessCallback(response, isDeviceLogin);
        SafeInvoke(callback);
      },
      [this, errorCallback = std::move(errorCallback)](const BackEndResponse& response) {
        LastError = LogInError(response);
        SafeInvoke(errorCallback, OnlineError{LastError, response.MayHaveArrived});
      });
}

void GameSparksService::LoginSuccessCallback(const BackEndResponse& response, bool isDeviceLogin) {
  const std::string before = UserId();
  SetUser(response.Text("userId"));
  SaveCredentials(response, isDeviceLogin);
  SetLogging(response);
  _account.Save(false);
  if (UserId() != before) GameSparksIdChangedEvent();
  logger.Warn("UserId: {0}", UserId());
}

void GameSparksService::SaveCredentials(const BackEndResponse& response, bool isDeviceLogin) {
  const Said* script = AsMap(response.Find("scriptData"));
  if (!script) return;
  const auto text = [&](const char* key) {
    return script->Contains(key) ? std::optional(TextOf(*script, key)) : std::nullopt;
  };
  _account.AccountData.GameSparksCredentials = {text("username"), text("password")};
  if (isDeviceLogin) _account.AccountData.DeviceCredentials = _account.AccountData.GameSparksCredentials;
}

void GameSparksService::SetLogging(const BackEndResponse& response) {
  const Said* script = AsMap(response.Find("scriptData"));
  const AnyValue* value = script ? script->Find(LoggingKeywords) : nullptr;
  auto* log = Services::Get<GameSparksLogger>();
  if (!value || !log) return;
  std::vector<std::string> keywords;
  const auto* list = value->As<AnyValue::List>();
  const auto isText = [](const AnyValue& word) { return word.As<std::string>() != nullptr; };
  if (!list || !std::ranges::all_of(*list, isText)) {
    // Not the data itself: the player's credentials stand beside it.
    return logger.Error("invalid loggingKeywords, of kind {0}", value->Value.index());
  }
  for (const AnyValue& word : *list) keywords.push_back(*word.As<std::string>());
  log->Keywords = std::move(keywords);
}

void GameSparksService::EnsureAuthenticated() {
  auto* authentication = Services::Get<AuthenticationService>();
  if (!authentication || !authentication->IsInitialized || !Available() || IsLoggedIn()) return;
  authentication->AsyncInitialize([this] {
    auto* initializer = Services::Get<PlayerInitializer>();
    if (IsLoggedIn() && initializer) initializer->InitFlow(nullptr);
  });
}

// The player's document.

void GameSparksService::InBackground(std::function<void()> work) {
  if (_asyncThread) {
    _asyncThread->Enqueue(std::move(work));
  } else {
    work();
  }
}

void GameSparksService::LoadPlayer(PlayerAction callback, ErrorAction errorCallback) {
  auto read = [=, this](const BackEndResponse& response) {
    InBackground([=, this, known = _account.CachedPlayerData] {
      const auto loaded = std::make_shared<LoadedPlayer>();
      if (const Said* goods = AsMap(response.Find("virtualGoods"))) {
        loaded->Goods.emplace();
        for (const auto& [code, count] : *goods) {
          if (const auto* number = count.As<int64_t>())
            loaded->Goods->Set(code, static_cast<int32_t>(*number));
        }
      }
      const Said* script = AsMap(response.Find("scriptData"));
      if (script && script->Contains(PlayerDataKey)) {
        loaded->Raw = TextOf(*script, PlayerDataKey);
        loaded->Player = ReadPlayer(*loaded->Raw, *response.Data, response.Text("userId"));
        if (loaded->Player) {
          if (loaded->Player->facebookId.value_or("").empty()) {
            loaded->Player->facebookId = SocialIdOf(*response.Data);
          }
          PlayerDataMigration::MigrateToCurrent(*loaded->Player);
          if (known) loaded->Player->ShareRecords(*known);
        }
      }
      TaskQueue::AddTask([=, this] { PlaceLoadedPlayer(*loaded, callback, errorCallback); });
    });
  };
  GSTypedRequestExt::SafeSend(BackEndRequest("AccountDetailsRequest"), std::move(read),
                              Report(errorCallback));
}

void GameSparksService::PlaceLoadedPlayer(LoadedPlayer& loaded, const PlayerAction& callback,
                                          const ErrorAction& errorCallback) {
  if (loaded.Goods) _account.VirtualGoods = *loaded.Goods;
  // Taken for a missing one, it would be replaced.
  if (loaded.Raw && !loaded.Player)
    return SafeInvoke(errorCallback, OnlineError{"the player's document can't be read"});
  if (loaded.Player) {
    std::optional<std::string>& socialId = loaded.Player->facebookId;
    const auto* social = Services::Get<ISocialSession>();
    if (social && socialId.value_or("").empty()) socialId = social->UserId();
    if (loaded.Player->QuillbayId != _account.PlayerData->QuillbayId) QuillbayIdChangedEvent();
  }
  SafeInvoke(callback, std::move(loaded.Player), std::move(loaded.Raw));
}

void GameSparksService::SavePlayer(const std::shared_ptr<PlayerData>& player, Action callback,
                                   ErrorAction errorCallback, bool force) {
  const std::string user = UserId();
  if (force || player->gameSparksId == AccountManager::OfflinePlayerId) player->gameSparksId = user;
  if (player->gameSparksId != user) {
    logger.Error("mismatching player ids playerData.gameSparksId={0} GameSparksService.UserId={1}",
                 player->gameSparksId.value_or(""), user);
    return Refuse(errorCallback, "error:mismatch");
  }
  ++player->Revision;
  std::string text = JsonHelper::SerializeObject(*player);
  logger.Debug("updating player id={0} revision={1} lives={2} coins={3} size={4}", user, player->Revision,
               player->Lives, player->CoinBalance, text.size());
  GSTypedRequestExt::SafeSend(
      LogEventRequest_UpdatePlayerEvent()
          .Set_playerData(Said{{"object", std::move(text)}})
          .Set_force(ForceText(force)),
      [=](const BackEndResponse&) { SafeInvoke(callback); }, Report(std::move(errorCallback)));
}

void GameSparksService::PatchPlayer(const std::shared_ptr<PlayerData>& player, const std::string& remoteRaw,
                                    Action callback, ErrorAction errorCallback, bool force) {
  const std::string user = UserId();
  if (player->gameSparksId != user) {
    logger.Error("mismatching player ids playerData.gameSparksId={0} GameSparksService.UserId={1} ",
                 player->gameSparksId.value_or(""), user);
    return Refuse(errorCallback, "error:mismatch");
  }
  ++player->Revision;
  const std::optional<std::string> patch = GetPatch(*player, remoteRaw);
  if (!patch) return Refuse(errorCallback, "error:patch empty");
  logger.Debug("patching player json={0}", *patch);
  GSTypedRequestExt::SafeSend(
      LogEventRequest_PatchPlayerEvent()
          .Set_patch(Said{{"object", *patch}})
          .Set_revision(player->Revision)
          .Set_force(ForceText(force)),
      [=](const BackEndResponse&) { SafeInvoke(callback); }, Report(std::move(errorCallback)));
}

void GameSparksService::GetFriends(std::function<void(std::vector<std::shared_ptr<PlayerData>>)> callback) {
  if (Debugging::IsUsingPersistantOption(Debugging::DisableFriends)) {
    return ThreadUtil::ExecuteOnMainThread(
        [callback] { SafeInvoke(callback, std::vector<std::shared_ptr<PlayerData>>()); });
  }
  GSTypedRequestExt::SafeSend(
      BackEndRequest("ListGameFriendsRequest"),
      [this, callback](const BackEndResponse& response) {
        InBackground([response, callback] {
          std::vector<std::shared_ptr<PlayerData>> friends = ReadFriends(response);
          TaskQueue::AddTask([friends = std::move(friends), callback] { SafeInvoke(callback, friends); });
        });
      },
      [callback](const BackEndResponse& response) {
        logger.Error("{}", response.ErrorText());
        SafeInvoke(callback, std::vector<std::shared_ptr<PlayerData>>());
      });
}

// What was bought.

void GameSparksService::VerifyGoogleReceipt(const std::string& originalJson, const std::string& signature,
                                            ReceiptAction callback) {
  BackEndRequest request("GooglePlayBuyGoodsRequest");
  request.Data.Set("signedData", originalJson);
  request.Data.Set("signature", signature);
  VerifyReceipt(request, callback);
}

void GameSparksService::VerifyAppleReceipt(const std::string& receipt, bool sandbox, ReceiptAction callback) {
  BackEndRequest request("IOSBuyGoodsRequest");
  request.Data.Set("receipt", receipt);
  request.Data.Set("sandbox", sandbox);
  VerifyReceipt(request, callback);
}

void GameSparksService::VerifyReceipt(const BackEndRequest& request, const ReceiptAction& callback) {
  GSTypedRequestExt::SafeSend(
      request, [callback](const BackEndResponse&) { SafeInvoke(callback, std::nullopt); },
      [callback](const BackEndResponse& response) {
        SafeInvoke(callback, OnlineError{response.ErrorText(), response.MayHaveArrived});
      });
}

void GameSparksService::ConsumeVirtualGood(const std::string& shortCode, int quantity, Action callback,
                                           ErrorAction errorCallback) {
  BackEndRequest request("ConsumeVirtualGoodRequest");
  request.Data.Set("shortCode", shortCode);
  request.Data.Set("quantity", quantity);
  GSTypedRequestExt::SafeSend(
      request, [callback](const BackEndResponse&) { SafeInvoke(callback); },
      Report(std::move(errorCallback)));
}

void GameSparksService::ListVirtualGoods(std::function<void(OrderedMap<std::string, std::string>)> callback) {
  const auto answer = [callback](const BackEndResponse& response) {
    if (response.HasErrors()) logger.Error("{}", response.ErrorText());
    OrderedMap<std::string, std::string> goods;
    const AnyValue* listed = response.Find("virtualGoods");
    if (const auto* list = listed ? listed->As<AnyValue::List>() : nullptr) {
      for (const AnyValue& good : *list) {
        const Said* said = AsMap(&good);
        if (said) goods.Set(TextOf(*said, "googlePlayProductId"), TextOf(*said, "shortCode"));
      }
    }
    SafeInvoke(callback, goods);
  };
  GSTypedRequestExt::SafeSend(BackEndRequest("ListVirtualGoodsRequest"), answer, answer);
}

// Reports.

void GameSparksService::SendInstantReplay(const ReplayLocationProfile& level, const std::string& replay) {
  Enqueue(_account.AccountData.InstantReplayQueue, {level, replay});
}

void GameSparksService::SendClientLog(const GamesparksPayload& payload) {
  Enqueue(_account.AccountData.ClientLogQueue, {payload});
}

bool GameSparksService::CanSendReports() const {
  return Available() && IsLoggedIn();
}

void GameSparksService::ProcessNextReplay() {
  std::vector<InstantReplay>& queue = _account.AccountData.InstantReplayQueue.Queue;
  if (queue.empty() || !CanSendReports()) return;
  const InstantReplay next = std::move(queue.front());
  queue.erase(queue.begin());
  logger.Debug("sending instant replay");
  const std::string level = next.Level ? JsonHelper::SerializeObject(*next.Level) : "";
  GSTypedRequestExt::SafeSend(LogEventRequest_AddToCollectionEvent()
                                  .Set_Collection("playerReplayLog")
                                  .Set_Data(next.Replay)
                                  .Set_OptionalKey(Said{{"object", level}}));
}

void GameSparksService::ProcessNextLog() {
  std::vector<ClientLogEvent>& queue = _account.AccountData.ClientLogQueue.Queue;
  if (queue.empty() || !CanSendReports()) return;
  const std::string payload = JsonHelper::SerializeObject(queue.front().Payload);
  queue.erase(queue.begin());
  logger.Debug("sending ClientLogEvent payload={0}", payload);
  // An error about reporting errors would be reported too, for ever.
  GSTypedRequestExt::SafeSend(LogEventRequest_ClientLogEvent().Set_payload(Said{{"object", payload}}),
                              nullptr, [](const BackEndResponse& response) {
                                logger.Warn("an error wasn't reported: {}", response.ErrorText());
                              });
}
