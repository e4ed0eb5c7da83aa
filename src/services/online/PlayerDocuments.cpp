/*
 * Moves player documents between the account and the back end. Loading parses the answer through
 * InBackground and hands the result over by the TaskQueue, so that the account is changed in
 * PlaceLoadedPlayer and not while parsing. Saving sends the whole document, patching only the
 * difference to a text loaded earlier, and both first compare the document's gameSparksId with the
 * logged-in user. Friends take the same way as a loaded player, but don't touch the account.
 */
#include "services/online/PlayerDocuments.h"

#include "context/Debugging.h"
#include "context/StepTimes.h"
#include "framework/core/Json.h"
#include "framework/core/JsonPatch.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/TaskQueue.h"
#include "meta/account/AccountManager.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/player/PlayerData.h"
#include "sdk/backend/BackEnd.h"
#include "services/online/Answers.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksService.h"
#include "services/online/ISocialSession.h"
#include "services/online/LogEventRequests.h"

namespace {

const Logger logger("PlayerDocuments");

using Debugging = KQConstants::Debugging;
using DataMap = AnyValue::Map;

// With "externalIds": {"FB": "42"} the result is "42". An account without "externalIds" gives
// empty text.
std::string SocialIdOf(const DataMap& account) {
  const DataMap* ids = FindIn<DataMap>(account, "externalIds");
  return ids ? TextIn(*ids, "FB") : "";
}

/// Parses the player's document and adds the account's data. Returns null if the text is invalid.
std::shared_ptr<PlayerData> ReadPlayer(const std::string& raw, const DataMap& account,
                                       const std::string& id) {
  auto player = JsonHelper::DeserializeObject<PlayerData>(raw);
  if (!player) return nullptr;
  // DisplayName stays null if the account has no name, because an empty text would count as a change.
  if (const std::string name = TextIn(account, "displayName"); !name.empty()) player->DisplayName = name;
  // The account's id replaces whatever id the text contained, and the later checks for mismatches
  // rely on it.
  player->gameSparksId = id;
  return player;
}

const char* ForceText(bool force) {
  return force ? "True" : "False";
}

/// Calls back later, never during the request.
void Refuse(const ErrorAction& action, const char* error) {
  // The lambda keeps only the pointer to the error text, so pass literals.
  ThreadUtil::ExecuteOnMainThread([action, error] { SafeInvoke(action, OnlineError{error}); });
}

/// Frees the parsed document, because making the patch needs much memory, too.
std::string PlayerIdIn(const std::string& raw) {
  const AnyValue document = ParseJson(raw);
  const DataMap* members = document.As<DataMap>();
  return members ? TextIn(*members, "gameSparksId") : "";
}

/// Returns the patch from the text to the player's document, or nothing if the text belongs to another
/// player.
std::optional<std::string> GetPatch(const PlayerData& player, const std::string& remoteRaw) {
  const std::string id = PlayerIdIn(remoteRaw);
  // Text that isn't a JSON object gives an empty id. That differs from an unset gameSparksId as
  // well, so no patch is made in that case either.
  if (id != player.gameSparksId) {
    logger.Error("mismatching player ids playerData.gameSparksId={0} remotePlayerJson.gameSparksId={1} ",
                 player.gameSparksId.value_or(""), id);
    return std::nullopt;
  }
  return JsonPatch::Make(remoteRaw, JsonHelper::SerializeObject(player));
}

// The name of the action is kept as a pointer until the answer arrives, so it must be a literal,
// as in PassOnSaveError.
GSTypedRequestExt::Callback PassOnSaved(const char* action, std::function<void()> callback) {
  return PassOn([action, callback = std::move(callback)] {
    logger.Debug("player {0}", action);
    SafeInvoke(callback);
  });
}

GSTypedRequestExt::Callback PassOnSaveError(const char* action, ErrorAction callback) {
  return PassOnError([action, callback = std::move(callback)](const OnlineError& error) {
    logger.Debug("player {0} error: {1}", action, error.Text);
    SafeInvoke(callback, error);
  });
}

// Leaves out accounts without script data or with an unreadable document, so one bad entry doesn't
// cost the others. With 5 listed friends of whom 2 are left out, the log shows 3 loaded and 2
// skipped.
std::vector<std::shared_ptr<PlayerData>> ReadFriends(const BackEndResponse& response) {
  std::vector<std::shared_ptr<PlayerData>> friends;
  const AnyValue* listed = response.Find("friends");
  const auto* list = listed ? listed->As<AnyValue::List>() : nullptr;
  if (!list) return friends;
  for (const AnyValue& one : *list) {
    const DataMap* account = one.As<DataMap>();
    const DataMap* script = account ? FindIn<DataMap>(*account, "scriptData") : nullptr;
    if (!script) continue;
    StepTimes::Report("Loading Friend: " + TextIn(*account, "id"));
    auto player =
        ReadPlayer(TextIn(*script, PlayerDocuments::PlayerDataKey), *account, TextIn(*account, "id"));
    if (!player) continue;
    // Here the account's id always replaces the one in the document, while LoadPlayer only fills
    // in a missing or empty one.
    player->facebookId = SocialIdOf(*account);
    player->FacebookShortName = TextIn(*account, "shortName");
    friends.push_back(std::move(player));
  }
  logger.Debug("Loaded {0} FB friends from GameSparks. Skipped {1} because of missing playerData",
               friends.size(), list->size() - friends.size());
  return friends;
}

}  // namespace

// Carries the result from parsing to PlaceLoadedPlayer. Raw and Player both empty: the server has
// no document. Raw without Player: there is one, but it can't be read. Goods is empty if the
// answer didn't mention any.
struct PlayerDocuments::LoadedPlayer {
  std::optional<std::string> Raw;
  std::shared_ptr<PlayerData> Player;
  std::optional<OrderedMap<std::string, int32_t>> Goods;
};

// Without a thread the work runs at once, before this function returns.
void PlayerDocuments::InBackground(std::function<void()> work) {
  if (_asyncThread) {
    _asyncThread->Enqueue(std::move(work));
  } else {
    work();
  }
}

void PlayerDocuments::LoadPlayer(PlayerAction callback, ErrorAction errorCallback) {
  auto read = [=, this](const BackEndResponse& response) {
    // CachedPlayerData is fetched here, before the work is handed over, so that the worker needn't
    // read the account.
    InBackground([=, this, known = _account.CachedPlayerData] {
      StepTimes::Report("Will Load Player From Gamesparks");
      const auto loaded = std::make_shared<LoadedPlayer>();
      if (const DataMap* goods = FindIn<DataMap>(*response.Data, "virtualGoods")) {
        // Created even if the map has no entries. An empty map thus clears the account's goods,
        // while a missing one leaves them as they are.
        loaded->Goods.emplace();
        for (const auto& [code, count] : *goods) {
          // Entries whose count isn't an integer are left out.
          if (const auto* number = count.As<int64_t>())
            loaded->Goods->Set(code, static_cast<int32_t>(*number));
        }
      }
      const DataMap* script = ScriptDataOf(response);
      // Without the key both Raw and Player stay empty, and the caller gets the success callback
      // with two empty values.
      if (script && script->Contains(PlayerDataKey)) {
        loaded->Raw = TextIn(*script, PlayerDataKey);
        loaded->Player = ReadPlayer(*loaded->Raw, *response.Data, response.Text("userId"));
        if (loaded->Player) {
          const std::string socialId = SocialIdOf(*response.Data);
          // An id in the document has priority. If it has none or an empty one and the account is
          // linked to "42", it becomes "42".
          if (loaded->Player->facebookId.value_or("").empty() && !socialId.empty()) {
            loaded->Player->facebookId = socialId;
          }
          PlayerDataMigration::MigrateToCurrent(*loaded->Player);
          if (known) loaded->Player->ShareRecords(*known);
        }
      }
      StepTimes::Report("Did Load Player From Gamesparks");
      // The shared pointer keeps the result alive until the task has run.
      TaskQueue::AddTask([=, this] { PlaceLoadedPlayer(*loaded, callback, errorCallback); });
    });
  };
  GSTypedRequestExt::SafeSend(BackEndRequest("AccountDetailsRequest"), std::move(read),
                              PassOnError(errorCallback));
}

void PlayerDocuments::PlaceLoadedPlayer(LoadedPlayer& loaded, const PlayerAction& callback,
                                        const ErrorAction& errorCallback) {
  // Happens before the check of the document, so the goods are updated even if the document turns
  // out to be unreadable.
  if (loaded.Goods) _account.VirtualGoods = *loaded.Goods;
  // An unreadable document must not be treated as missing, since it would be replaced.
  if (loaded.Raw && !loaded.Player)
    return SafeInvoke(errorCallback, OnlineError{"the player's document can't be read"});
  if (loaded.Player) {
    std::optional<std::string>& socialId = loaded.Player->facebookId;
    // An empty id means that the account was unlinked, so only a missing id is replaced. During a log-in the
    // account may still be the device's own, which belongs to nobody.
    const std::string user = Services::Need<ISocialSession>().UserId();
    const bool isSwitching = Services::Need<AuthenticationService>().IsSwitchingAccount();
    // With the user "42", a missing id becomes "42", but an empty one stays empty. During a switch
    // of accounts both stay unchanged.
    if (!socialId && !user.empty() && !isSwitching) socialId = user;
    // Raised before the callback, so listeners still find the previous document in the account.
    if (loaded.Player->QuillbayId != _account.PlayerData->QuillbayId) _session.QuillbayIdChangedEvent();
  }
  // Moves both values out, so `loaded` must not be used afterwards.
  SafeInvoke(callback, std::move(loaded.Player), std::move(loaded.Raw));
}

void PlayerDocuments::SavePlayer(const std::shared_ptr<PlayerData>& player, Action callback,
                                 ErrorAction errorCallback, bool force) {
  const std::string user = _session.UserId();
  // A document made offline is adopted by the logged-in user, and with `force` any document is.
  // Otherwise a document of player "7" is refused if "8" is logged in, before its revision
  // changes.
  if (force || player->gameSparksId == AccountManager::OfflinePlayerId) player->gameSparksId = user;
  if (player->gameSparksId != user) {
    logger.Error("mismatching player ids playerData.gameSparksId={0} GameSparksService.UserId={1}",
                 player->gameSparksId.value_or(""), user);
    return Refuse(errorCallback, "error:mismatch");
  }
  // Must come before the serialization, so that the text carries the new number: revision 4 is
  // sent as 5.
  ++player->Revision;
  std::string text = JsonHelper::SerializeObject(*player);
  logger.Debug("updating player id={0} revision={1} lives={2} coins={3} size={4}", user, player->Revision,
               player->Lives, player->CoinBalance, text.size());
  GSTypedRequestExt::SafeSend(LogEventRequest_UpdatePlayerEvent()
                                  .Set_playerData(DataMap{{"object", std::move(text)}})
                                  .Set_force(ForceText(force)),
                              PassOnSaved("updated", std::move(callback)),
                              PassOnSaveError("update", std::move(errorCallback)));
}

void PlayerDocuments::PatchPlayer(const std::shared_ptr<PlayerData>& player, const std::string& remoteRaw,
                                  Action callback, ErrorAction errorCallback, bool force) {
  const std::string user = _session.UserId();
  // Unlike SavePlayer, this never adopts a document, not even with `force`, which is only passed
  // on to the server.
  if (player->gameSparksId != user) {
    logger.Error("mismatching player ids playerData.gameSparksId={0} GameSparksService.UserId={1} ",
                 player->gameSparksId.value_or(""), user);
    return Refuse(errorCallback, "error:mismatch");
  }
  // Raised before the patch is made, so the patch contains the change and agrees with the revision
  // sent beside it.
  ++player->Revision;
  const std::optional<std::string> patch = GetPatch(*player, remoteRaw);
  // Nothing is sent if remoteRaw belongs to another player, since the patch would be based on the
  // wrong text.
  if (!patch) return Refuse(errorCallback, "error:patch empty");
  logger.Debug("patching player json={0}", *patch);
  GSTypedRequestExt::SafeSend(LogEventRequest_PatchPlayerEvent()
                                  .Set_patch(DataMap{{"object", *patch}})
                                  .Set_revision(player->Revision)
                                  .Set_force(ForceText(force)),
                              PassOnSaved("patched", std::move(callback)),
                              PassOnSaveError("patch", std::move(errorCallback)));
}

void PlayerDocuments::GetFriends(std::function<void(std::optional<Players>)> callback,
                                 const std::string& only) {
  // The option gives an empty list and not nothing, so callers see a success without friends. The
  // call is still made later, as with a real request.
  if (Debugging::IsUsingPersistantOption(Debugging::DisableFriends)) {
    return ThreadUtil::ExecuteOnMainThread([callback] { SafeInvoke(callback, Players()); });
  }
  BackEndRequest request("ListGameFriendsRequest");
  request.Data.Set("only", only);
  GSTypedRequestExt::SafeSend(
      request,
      [this, callback](const BackEndResponse& response) {
        // Copies the response, because the reference may not outlive this callback while the work
        // is still queued.
        InBackground([response, callback] {
          StepTimes::Report("Will Load Friends Data From Gamesparks");
          Players friends = ReadFriends(response);
          StepTimes::Report("Did Load Friends Data From Gamesparks");
          TaskQueue::AddTask([friends = std::move(friends), callback] { SafeInvoke(callback, friends); });
        });
      },
      [callback](const BackEndResponse& response) {
        // Nothing instead of an empty list lets the caller tell a failed request from a player
        // without friends.
        logger.Error("{}", response.ErrorText());
        SafeInvoke(callback, std::nullopt);
      });
}
