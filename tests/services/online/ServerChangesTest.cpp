#include <algorithm>
#include <map>
#include <set>

#include "ServerProcess.h"
#include "TestFolder.h"
#include "service/TestDatabase.h"
#include "services/online/OnlineDevice.h"
#include "services/online/RandomHistories.h"

// Devices play on a server, under another address of it and without a server, in random order. Meanwhile
// people log in and out, games are killed, and answers are lost. Each player must keep exactly the rewards
// that were won with it, each person their player, and the device its own. With GAME_TEST_DATABASE (see
// tools/with-postgres) the server uses PostgreSQL.

namespace {

struct ServerChangeStep {
  enum class Kinds { Play, Connect, LogOut, Move };
  enum class Places { Alone, Server, OtherAddress };
  Kinds Kind;
  int Device;
  std::string Person = {};
  Places Place = Places::Alone;
  /// The game is killed after this number of frames. Negative: it isn't.
  int KilledAfter = -1;
  /// The first answer to this request is lost. Null: none.
  const char* LostAnswer = nullptr;
  /// The game ends before it has synchronised.
  bool EndsSoon = false;
  /// The service has ended the session of the person before.
  bool SkipsLogOut = false;

  bool IsDisturbed() const { return KilledAfter >= 0 || LostAnswer; }
  std::string Text() const {
    constexpr const char* places[] = {"plays alone", "joins the server", "uses the other address"};
    std::string text = "device " + std::to_string(Device) + " ";
    if (Kind == Kinds::Play) text += "wins";
    if (Kind == Kinds::LogOut) text += "logs out";
    if (Kind == Kinds::Connect) text += "connects " + Person + (SkipsLogOut ? " without a log-out" : "");
    if (Kind == Kinds::Move) text += places[static_cast<size_t>(Place)];
    if (EndsSoon && (Kind == Kinds::Play || Kind == Kinds::Move)) text += " and ends";
    if (Kind == Kinds::Play) return text;
    if (KilledAfter >= 0) text += fmt::format(" (killed after {} frames)", KilledAfter);
    if (LostAnswer && Kind != Kinds::Move) text += fmt::format(" ({} without an answer)", LostAnswer);
    return text;
  }
};

class ServerChangeWorld {
 public:
  ~ServerChangeWorld() {
    _device.reset();
    _server.Kill();
    std::filesystem::remove_all(_folder);
  }
  /// Returns the first thing that is wrong after these steps, or an empty text.
  static std::string FindFault(const std::vector<ServerChangeStep>& steps) {
    try {
      ServerChangeWorld world;
      for (const ServerChangeStep& step : steps) world.Do(step);
      world.CheckThatNothingIsLost();
      return "";
    } catch (const std::exception& error) {
      return error.what();
    }
  }

 private:
  using Kinds = ServerChangeStep::Kinds;
  using Places = ServerChangeStep::Places;

  struct DeviceState {
    Places Place = Places::Server;
    /// Empty: nobody.
    std::string Person = {};
    /// `QuillbayId` of the device's own player. Empty if a person has taken it along.
    std::string Own = {};
    /// The device has joined another service with a person's player. The own one may have to wait then.
    bool HasBroughtPerson = false;
  };

  void Do(const ServerChangeStep& step) {
    DeviceState& state = _states[step.Device];
    switch (step.Kind) {
      case Kinds::Play: {
        Open(step.Device);
        const std::string reward = _device->Earn(++_amount);
        _won[Player()].insert(reward);
        if (step.EndsSoon) return Close();
        Settle();
        // The store does this a little after each log-in.
        if (state.Place != Places::Alone)
          EmbeddedService::DeleteEarlierGame(_device->Store.Folder(), Player());
        return;
      }
      case Kinds::Move:
        Close();
        state.HasBroughtPerson |= !state.Person.empty();
        state.Place = step.Place;
        return Open(step.Device, step.KilledAfter, step.EndsSoon);
      case Kinds::Connect:
        return Connect(step);
      case Kinds::LogOut:
        return LogOut(step);
    }
  }

  // The device

  std::string Kept(int device) const { return fmt::format("{}/device{}", _folder, device); }
  std::string Player() const { return _device->Account.PlayerData->QuillbayId.value_or(""); }
  static ISocialSession& Session() { return Services::Need<ISocialSession>(); }

  void Close() {
    if (_device) _device->Account.SaveNow();
    _device.reset();
    _open = 0;
  }
  void Make(int device) {
    std::string online = Kept(device) + "/online";
    if (const Places place = _states[device].Place; place != Places::Alone) {
      online = _server.Start();
      if (place == Places::OtherAddress) online = "http://localhost" + online.substr(online.rfind(':'));
    }
    _device = std::make_unique<OnlineDevice>(Kept(device), online);
    _open = device;
  }
  /// Starts the device, unless it already runs.
  void Open(int device, int killedAfter = -1, bool endsSoon = false) {
    if (_open == device) return;
    Close();
    Make(device);
    _device->FramesLeft = killedAfter;
    try {
      _device->Start();
      if (endsSoon) return Close();
      Settle();
      _device->FramesLeft = -1;
    } catch (const OnlineDevice::Killed&) {
      Kill();
      return Open(device);
    }
    CheckRewards();
    DeviceState& state = _states[device];
    if (!Session().SdkIsLoggedIn()) state.Person.clear();
    if (IsTaken(state.Own)) state.Own.clear();
    if (state.Person.empty() && _won[state.Own].empty() && !IsTaken(Player())) state.Own = Player();
  }
  /// The game ends without a chance to save anything.
  void Kill() {
    const std::string kept = Kept(std::exchange(_open, 0)), copy = kept + "-copy";
    _device->Store.WaitUntilIdle(std::chrono::seconds(10));
    std::error_code error;
    do {
      // Fails if a file is renamed meanwhile.
      std::filesystem::remove_all(copy);
      std::filesystem::copy(kept, copy, std::filesystem::copy_options::recursive, error);
    } while (error);
    _device.reset();
    std::filesystem::remove_all(kept);
    std::filesystem::rename(copy, kept);
  }
  void Settle() {
    const auto isLoggedIn = [this] {
      if (!_device->BackEndService.IsLoggedIn()) _device->Frame(1);
      return _device->BackEndService.IsLoggedIn();
    };
    const auto runUntil = [this](const auto& isDone) { return _device->RunUntil(isDone, 5000); };
    if (!runUntil(isLoggedIn) ||
        !OnlineDevice::SettleWith(_device->Account, _device->BackEndService, _device->Sync, runUntil))
      throw std::runtime_error("a device doesn't finish synchronising");
    // A game that has joined a server belongs to nobody without it.
    if (_states[_open].Place != Places::Alone)
      std::erase_if(_players[_open], [this](const auto& known) { return known.second == Player(); });
  }
  /// Does something that is interrupted. It may have succeeded nevertheless.
  void Disturb(const ServerChangeStep& step, const std::function<void()>& action) {
    if (step.LostAnswer) _device->Store.AddFault({OnlineFault::Kinds::AnswerLost, step.LostAnswer, "", 0, 1});
    _device->FramesLeft = step.KilledAfter;
    try {
      action();
      Settle();
      _device->FramesLeft = -1;
      _device->Store.ClearFaults();
    } catch (const OnlineDevice::Killed&) {
      Kill();
      Open(step.Device);
    }
  }
  void Connect(const ServerChangeStep& step) {
    Open(step.Device);
    DeviceState& state = _states[step.Device];
    if (state.Person == step.Person) return;
    step.SkipsLogOut ? Session().Logout() : LogOut({Kinds::LogOut, step.Device});
    const auto connect = [&] {
      _device->Person = step.Person;
      return _device->ConnectAs("");
    };
    if (step.IsDisturbed()) Disturb(step, connect);
    if (!Session().SdkIsLoggedIn() && !connect()) throw std::runtime_error(step.Person + " can't connect");
    Settle();
    state.Person = step.Person;
    if (state.Own == Player()) state.Own.clear();
    CheckRewards();
    auto& players = _players[state.Place == Places::Alone ? step.Device : 0];
    for (const auto& [person, player] : players) {
      if ((person == step.Person) != (player == Player()))
        throw std::runtime_error(step.Person + " has a wrong player");
    }
    players[step.Person] = Player();
  }
  void LogOut(const ServerChangeStep& step) {
    Open(step.Device);
    DeviceState& state = _states[step.Device];
    if (state.Person.empty()) return;
    if (step.IsDisturbed()) Disturb(step, [this] { _device->Disconnect(); });
    if (Session().SdkIsLoggedIn()) _device->Disconnect();
    Settle();
    state.Person.clear();
    CheckRewards();
    if (IsTaken(Player())) throw std::runtime_error("a person's player stays after the log-out");
    if (!_won[state.Own].empty() && state.Own != Player() && !state.HasBroughtPerson)
      throw std::runtime_error("the device's own player doesn't come back");
    state.Own = Player();
  }

  // Checks

  /// Returns whether the player belongs to a person on the open device's service.
  bool IsTaken(const std::string& player) {
    const bool isAlone = _states[_open].Place == Places::Alone;
    const auto data =
        isAlone ? std::make_unique<SqliteConnection>(Kept(_open) + "/online/" + EmbeddedService::FileName)
                : _database.Open();
    return !data->Run("SELECT 1 FROM Accounts WHERE Player = ? AND SocialId IS NOT NULL", player).empty();
  }
  void CheckRewards() {
    const PlayerData& player = *_device->Account.PlayerData;
    int sum = 0;
    for (const auto& [reward, isWon] : player.TutorialProgress) {
      sum += std::stoi(reward.substr(reward.rfind(' ')));
      if (!_won[Player()].contains(reward)) throw std::runtime_error("a player has a reward of another one");
    }
    if (player.CoinBalance != sum) throw std::runtime_error("the coins differ from the rewards");
  }
  void CheckThatNothingIsLost() {
    std::set<std::string> found;
    const auto add = [&found](const PlayerData& player) {
      for (const auto& [reward, isWon] : player.TutorialProgress) found.insert(reward);
    };
    const auto addAll = [&add](ServiceDatabase& data) {
      for (const OnlineRow& row : data.Run("SELECT Document FROM Accounts WHERE Document <> ''"))
        add(*JsonHelper::DeserializeObject<PlayerData>(row.Text("Document")));
    };
    const auto states = _states;
    for (const auto& [device, state] : states) {
      Open(device);
      add(*_device->Account.PlayerData);
      for (const ReplacedPlayer& replaced : _device->Account.ReplacedPlayers.Players) add(*replaced.Local);
      Close();
      const std::string alone = Kept(device) + "/online/" + EmbeddedService::FileName;
      if (std::filesystem::exists(alone)) addAll(*std::make_unique<SqliteConnection>(alone));
    }
    // Creates the tables.
    _server.Start();
    addAll(*_database.Open());
    for (const auto& [player, rewards] : _won) {
      if (!std::ranges::includes(found, rewards)) throw std::runtime_error("a reward is lost");
    }
  }

  static std::string MakeFolder() {
    const std::string folder = MakeTestFolder();
    std::filesystem::create_directory(folder + "/server");
    return folder;
  }
  std::vector<std::string> ServerOptions() const {
    std::vector<std::string> options = {"--folder", _folder + "/server", "--limits", "100000"};
    if (_database.IsPostgres()) options.insert(options.end(), {"--database", _database.Address()});
    return options;
  }

  const std::string _folder = MakeFolder();
  const TestDatabase _database{_folder + "/server"};
  ServerProcess _server{GAME_SERVER, ServerOptions()};
  std::unique_ptr<OnlineDevice> _device;
  /// Number of the running device, or 0.
  int _open = 0;
  int _amount = 0;
  std::map<int, DeviceState> _states;
  /// The rewards of each player.
  std::map<std::string, std::set<std::string>> _won;
  /// The players of people: on the server (0), and on each device without a server.
  std::map<int, std::map<std::string, std::string>> _players;
};

ServerChangeStep MakeServerChangeStep(std::mt19937& random) {
  using Kinds = ServerChangeStep::Kinds;
  constexpr Kinds kinds[] = {Kinds::Play,   Kinds::Play, Kinds::Connect, Kinds::Connect,
                             Kinds::LogOut, Kinds::Move, Kinds::Move};
  constexpr const char* requests[] = {"DeviceAuthenticationRequest", "AuthenticationRequest",
                                      "SocialConnectRequest",        "AccountDetailsRequest",
                                      "UpdatePlayerEvent",           "PatchPlayerEvent"};
  ServerChangeStep step{kinds[random() % std::size(kinds)], random() % 4 == 0 ? 2 : 1,
                        random() % 2 == 0 ? "Ann" : "Ben"};
  step.Place = static_cast<ServerChangeStep::Places>(random() % 3);
  if (random() % 8 == 0) step.KilledAfter = static_cast<int>(random() % 60);
  if (random() % 8 == 0) step.LostAnswer = requests[random() % std::size(requests)];
  step.EndsSoon = random() % 4 == 0;
  step.SkipsLogOut = random() % 4 == 0;
  return step;
}

}  // namespace

TEST(ServerChangesTest, PeopleAndDevicesKeepTheirPlayers) {
  RandomHistories<ServerChangeWorld, ServerChangeStep>::Check(5, 10, MakeServerChangeStep);
}

// Rare accidents of a device that joins a server and later reaches it under another address. Ann may already
// have a player there.
TEST(ServerChangesTest, WinsStayWithTheirPlayer) {
  using Kinds = ServerChangeStep::Kinds;
  using Places = ServerChangeStep::Places;
  const ServerChangeStep win = {Kinds::Play, 1}, logOut = {Kinds::LogOut, 1},
                         ann = {Kinds::Connect, 1, "Ann"};
  const auto move = [](Places place) { return ServerChangeStep{Kinds::Move, 1, "", place}; };
  std::vector<std::vector<ServerChangeStep>> stories = {{move(Places::Alone), win, move(Places::Server), win,
                                                         move(Places::Alone), move(Places::OtherAddress), ann,
                                                         logOut}};
  for (const char* lost : {"DeviceAuthenticationRequest", "AccountDetailsRequest"}) {
    ServerChangeStep join = move(Places::Server), interrupted = logOut;
    join.EndsSoon = true;
    interrupted.LostAnswer = lost;
    stories.push_back(
        {move(Places::Alone), win, join, move(Places::Alone), move(Places::OtherAddress), ann, interrupted});
  }
  for (size_t i = 0, count = stories.size(); i < count; ++i) {
    stories.push_back({{Kinds::Connect, 2, "Ann"}, {Kinds::Play, 2}});
    stories.back().insert(stories.back().end(), stories[i].begin(), stories[i].end());
  }
  // The game ends before the store has deleted the outdated copy of Ann's player in the game's own service.
  ServerChangeStep join = move(Places::OtherAddress), shortWin = win, ben = {Kinds::Connect, 1, "Ben"};
  join.EndsSoon = shortWin.EndsSoon = true;
  for (const int frames : {-1, 2, 20}) {
    ben.KilledAfter = frames;
    stories.push_back({move(Places::Alone), win, join, ann, shortWin, ben, logOut});
  }
  for (const auto& story : stories) {
    EXPECT_EQ(ServerChangeWorld::FindFault(story), "")
        << RandomHistories<ServerChangeWorld, ServerChangeStep>::Describe(story);
  }
}
