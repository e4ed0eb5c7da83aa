/*
 * Runs sequences of steps on devices and their online service, and checks whose rewards end up
 * where. AccountWorld performs each step on a real OnlineDevice and on model records, with one
 * such device open at a time, so each step first opens its device or closes the running one. When
 * the steps are over, it delivers what devices still owe, compares games with the model and reads
 * the stored documents. The tests further down use no model: they move devices between a service
 * in a folder and server processes, and mostly compare coin totals.
 */
#include <gtest/gtest.h>

#include <map>

#include "ServerProcess.h"
#include "TestFolder.h"
#include "sdk/attribution/AttributionClient.h"
#include "sdk/recorder/Recorder.h"
#include "service/TestDatabase.h"
#include "service/requests/SocialRequests.h"
#include "services/adapters/KochavaService.h"
#include "services/consent/GDPRManager.h"
#include "services/online/OnlineDevice.h"
#include "services/online/RandomHistories.h"

// People share devices, log in and out, and delete their data, in random order. A simple model says whose
// each reward is; see docs/accounts.md. Afterwards each person must find exactly their own rewards on a new
// device. With GAME_TEST_DATABASE (see tools/with-postgres) they use a server with PostgreSQL.

namespace {

/// The rewards won in one game: those that must be there, and those that a restored backup may have lost.
struct ModelGame {
  // Rewards are identified by the text that Earn returns. Compare reports a missing reward from
  // Won, but accepts one from Uncertain whether it is there or not.
  std::set<std::string> Won, Uncertain;
};
using ModelGamePtr = std::shared_ptr<ModelGame>;

// Games are shared by pointer, and the identity of the pointer matters: Meet and Restore compare
// pointers to learn whether a game is still the same one, because a name can be taken again after
// a deletion.
struct ModelDevice {
  /// Empty: nobody; the device plays its own game.
  std::string Person;
  // Must stay in front of Current, whose initialiser copies this pointer.
  ModelGamePtr Own = std::make_shared<ModelGame>();
  /// The person's game, or the own one. After a deletion elsewhere, nobody else has it.
  ModelGamePtr Current = Own;
  /// Goods of the device's current game, and those that it hasn't sent yet.
  std::set<std::string> Known, Unsent;
  /// The service has logged the person out, which the device doesn't know yet.
  bool IsShutOut = false;
  /// Rewards of people that this device will send when they return.
  std::map<std::string, std::set<std::string>> Owes;
};

// Some kinds ignore some fields: ResetPassword and LogOutAll act on Person alone, Backup and
// Restore on neither a person nor a device, and Play, LogOut and Delete on whoever is logged in on
// the device.
struct AccountStep {
  enum class Kinds { Play, PlayOffline, Connect, LogOut, Delete, ResetPassword, LogOutAll, Backup, Restore };
  Kinds Kind;
  int Device;
  std::string Person = {};
  /// The first answer to a log-in or log-out is lost, so the player tries again.
  bool LosesAnswer = false;
  /// The previous person hasn't logged out, for example because the service had ended the session.
  bool SkipsLogOut = false;

  std::string Text() const {
    const std::string device = "device " + std::to_string(Device);
    switch (Kind) {
      case Kinds::Play:
        return device + " wins";
      case Kinds::PlayOffline:
        return device + " wins offline";
      case Kinds::Connect:
        return Person + " connects on " + device + (SkipsLogOut ? " without a log-out" : "") +
               (LosesAnswer ? " (answer lost)" : "");
      case Kinds::LogOut:
        return device + " logs out" + (LosesAnswer ? " (answer lost)" : "");
      case Kinds::Delete:
        return device + " deletes its data";
      case Kinds::ResetPassword:
        return Person + "'s password is reset";
      case Kinds::LogOutAll:
        return Person + " is logged out everywhere";
      case Kinds::Backup:
        return "backup";
      case Kinds::Restore:
        return "restore";
    }
    return "";
  }
};
using AccountSteps = std::vector<AccountStep>;

/// The devices and the online service, and what each person should have.
class AccountWorld {
 public:
  AccountWorld() {
    // Without PostgreSQL there is no server process, and Make gives the devices the service's
    // folder instead of an address.
    if (!_database.IsPostgres()) return;
    _server.emplace(GAME_SERVER, std::vector<std::string>{"--folder", _folder + "/online", "--limits",
                                                          "100000", "--database", _database.Address()});
    // Creates the tables, which backups need.
    _server->Start();
  }
  // The device closes while its server still runs, and both are gone before their folder is
  // removed.
  ~AccountWorld() {
    Close();
    _server.reset();
    // Long runs create thousands of these folders.
    std::filesystem::remove_all(_folder);
  }

  /// Returns the first thing that is wrong after these steps, or an empty text.
  static std::string FindFault(const AccountSteps& steps) {
    // A step that throws, for example because a device doesn't finish synchronising, counts as a
    // fault, so a history that gets stuck is reported like one with wrong rewards.
    try {
      AccountWorld world;
      for (const AccountStep& step : steps) world.Do(step);
      return world.FindFault();
    } catch (const std::exception& error) {
      return error.what();
    }
  }

 private:
  using Kinds = AccountStep::Kinds;

  void Do(const AccountStep& step) {
    // Creates the model when a number is first mentioned, even by a step that concerns no device.
    // FindFault opens and checks such devices too.
    ModelDevice& model = _models[step.Device];
    switch (step.Kind) {
      case Kinds::Play:
        // Opening comes first because it calls Meet, which may change the current game. In Connect
        // Ann, PlayOffline, ResetPassword, Play, it turns the offline reward into a debt to Ann
        // and returns to the device's own game, so the new reward goes there and not to Ann.
        Open(step.Device);
        // The growing amount makes each reward different, which the search for duplicates in
        // FindFault relies on. Compare also reads the amount back from the reward's text.
        model.Current->Won.insert(_device->Earn(++_amount));
        Settle();
        return Meet(model);
      case Kinds::PlayOffline:
        Close();
        // Uses Make rather than Open, which would let the device meet the service. The fault is
        // added before the start, so that the device is offline from its first request. As _open
        // stays empty, the next Open starts the device anew.
        Make(DeviceName(step.Device));
        _device->Store.AddFault({.Kind = OnlineFault::Kinds::Away});
        _device->Store.WaitUntilIdle(std::chrono::seconds(10));
        _device->Start();
        model.Unsent.insert(_device->Earn(++_amount));
        // The person or device owns the reward from now on, although the service lacks it.
        // FindSent subtracts Unsent again where only the service's share counts.
        model.Current->Won.insert(model.Unsent.begin(), model.Unsent.end());
        return Close();
      case Kinds::Connect:
        return Connect(step.Device, step.Person, step.LosesAnswer, step.SkipsLogOut);
      case Kinds::LogOut:
        return LogOut(step.Device, step.LosesAnswer);
      case Kinds::Delete:
        return Delete(step.Device);
      case Kinds::ResetPassword:
      case Kinds::LogOutAll:
        return ShutOut(step);
      case Kinds::Backup:
        // Without its key, a restored service wouldn't know any device.
        if (!_server && std::filesystem::is_empty(_folder + "/online")) return;
        Close();
        Copy(true);
        _backup.emplace();
        // A backup holds only what has reached the service, so rewards that are still unsent or
        // owed are left out here.
        for (const auto& [person, game] : _people) _backup->People[person] = FindSent(*game);
        for (const auto& [number, device] : _models) {
          // The pointer is kept along with the rewards so that Restore can tell whether the
          // device's own game has since been replaced or taken by a person.
          _backup->Devices[number] = {device.Own, FindSent(*device.Own)};
        }
        return;
      case Kinds::Restore:
        return Restore();
    }
  }

  // The model

  /// The rewards that the service has.
  std::set<std::string> FindSent(const ModelGame& game) const {
    // Starts with all rewards of the game and removes those that still wait on some device. If a
    // game has won a, b and c, while b is unsent on one device and c is owed by another, the
    // result is a. Removing rewards of other games changes nothing.
    std::set<std::string> sent = game.Won;
    const auto leaveOut = [&sent](const std::set<std::string>& rewards) {
      for (const std::string& reward : rewards) sent.erase(reward);
    };
    for (const auto& [number, model] : _models) {
      leaveOut(model.Unsent);
      for (const auto& [person, rewards] : model.Owes) leaveOut(rewards);
    }
    return sent;
  }
  /// The device has met the service.
  void Meet(ModelDevice& model) {
    // Clears the mark, so the device goes back to its own game just once.
    if (std::exchange(model.IsShutOut, false)) {
      const auto person = _people.find(model.Person);
      // Finding the name isn't enough: after a deletion somebody may have joined under the same
      // name with another game. Unsent rewards then belonged to the deleted game and must not be
      // stored. Otherwise they become a debt, paid when the person connects on this device again.
      const bool isDeleted = person == _people.end() || person->second != model.Current;
      if (isDeleted) _deleted.insert(model.Unsent.begin(), model.Unsent.end());
      if (!isDeleted && !model.Unsent.empty())
        model.Owes[model.Person].insert(model.Unsent.begin(), model.Unsent.end());
      model.Person.clear();
      model.Current = model.Own;
    }
    // By now each unsent reward has been sent, noted as a debt or counted as deleted.
    model.Unsent.clear();
    model.Known = model.Current->Won;
  }

  // Steps

  static std::string DeviceName(int device) { return "device " + std::to_string(device); }

  // May be called when no device runs. Clearing the name makes the next Open start a device even
  // if it is the same one.
  void Close() {
    if (_device) _device->Account.SaveNow();
    _device.reset();
    _open.clear();
  }
  // Only creates the device; the caller starts it. The name selects the folder, so a device finds
  // its files again in a later run. Asking the server for its address also brings it back after
  // Copy has killed it.
  void Make(const std::string& name) {
    _device = std::make_unique<OnlineDevice>(_folder + "/" + name,
                                             _server ? _server->Start() : _folder + "/online");
    _device->Provide(_device->File), _device->Provide(_attribution);
    // The flag ends the wait in Settle and makes Open start the device once more.
    _device->Authentication.OnPlayerDeleted = [this](const std::string&) {
      GDPRManager::RevokeLocal();
      _isDeleted = true;
    };
  }
  /// Starts the device, unless it already runs.
  void Open(const std::string& name) {
    if (_open == name) return;
    // After a deletion the player starts the game again.
    do {
      // Close clears _open, and the name is set only after the loop. If something throws in
      // between, the device isn't mistaken for an open one.
      Close();
      _isDeleted = false;
      Make(name);
      _device->Start();
      // This flag is static and would outlast the device, so it is cleared on each start.
      Recorder::IsSilenced = false;
      if (!_isDeleted) Settle();
    } while (_isDeleted);
    _open = name;
  }
  // ShutOut and Delete close the running device before they mark any model, so a device that is
  // still open has no log-out left to discover, and meeting the service again does no harm.
  void Open(int device) {
    Open(DeviceName(device));
    Meet(_models[device]);
  }
  void Settle() {
    const bool isSettled =
        OnlineDevice::SettleWith(_device->Account, _device->BackEndService, _device->Sync,
                                 [this](const std::function<bool()>& isDone) {
                                   // A deletion ends the wait too, because the synchronisation may
                                   // never finish then and Open has to start the device again.
                                   return _device->RunUntil([&] { return _isDeleted || isDone(); }, 3000);
                                 });
    if (!isSettled) throw std::runtime_error("a device doesn't finish synchronising");
  }
  void LoseAnswer(const char* request) {
    _device->Store.AddFault({OnlineFault::Kinds::AnswerLost, request, "", 0, 1});
  }
  // Changes only the real device and expects it to be open. Callers keep the model up to date, or
  // use a device that has none.
  void ConnectOpen(const std::string& person) {
    _device->Person = person;
    if (!_device->ConnectAs("")) throw std::runtime_error(person + " can't connect");
    Settle();
  }
  void Connect(int device, const std::string& person, bool losesAnswer = false, bool skipsLogOut = false) {
    Open(device);
    ModelDevice& model = _models[device];
    // Checked after Open, which may just have found out that the person was logged out.
    if (model.Person == person) return;
    if (!skipsLogOut) LogOut(device);
    if (losesAnswer) {
      // The service may already have connected the person when the answer is lost. The second
      // attempt below must succeed all the same and must not create a second game.
      LoseAnswer("SocialConnectRequest");
      _device->Person = person;
      if (_device->ConnectAs("")) throw std::runtime_error("the answer wasn't lost");
      Settle();
    }
    ConnectOpen(person);
    if (!_people.contains(person)) {
      auto game = std::make_shared<ModelGame>();
      // A new person takes over the game of a device that nobody uses: if device 1 has won a, Ann
      // gets a and the device starts an empty game. If somebody is still logged in, the game is
      // theirs, and the new person starts with nothing.
      if (model.Person.empty()) {
        game.swap(model.Own);
        // The device may still return to its account from a restored backup.
        model.Own->Uncertain = game->Uncertain;
      }
      _people[person] = game;
    }
    model.Person = person;
    model.Current = _people[person];
    // The rewards have been in the person's Won all along. Removing the debt only makes FindSent
    // count them as sent.
    model.Owes.erase(person);
    Meet(model);
  }
  void LogOut(int device, bool losesAnswer = false) {
    Open(device);
    // Without a person there is nothing to do, which lets Connect and FindFault call this for any
    // device.
    if (_models[device].Person.empty()) return;
    if (losesAnswer) {
      LoseAnswer("DeviceAuthenticationRequest");
      _device->Disconnect();
      Settle();
    }
    _device->Disconnect();
    Settle();
    _models[device].Person.clear();
    _models[device].Current = _models[device].Own;
    Meet(_models[device]);
  }
  void Delete(int device) {
    Open(device);
    bool isDone = false;
    // Both callbacks end the wait, but only success sets isDone, so a refusal is reported at once
    // instead of running into a time limit.
    _device->Await([&](auto done) {
      GDPRManager::RightToBeForgotten([&, done](const std::string&) { isDone = true, done(); },
                                      [done](const std::string&) { done(); });
    });
    if (!isDone) throw std::runtime_error("the data can't be deleted");
    GDPRManager::RevokeLocal();
    Close();
    Recorder::IsSilenced = false;
    _backup.reset();
    ModelDevice& model = _models[device];
    // Includes rewards that other devices haven't sent yet. They must not appear in the database
    // later either.
    _deleted.insert(model.Current->Won.begin(), model.Current->Won.end());
    // Nobody is logged in, so the device's own game is deleted. Own and Current must point to the
    // same new game, while debts to people remain.
    if (model.Person.empty()) {
      model.Current = model.Own = std::make_shared<ModelGame>();
      return;
    }
    const std::string person = model.Person;
    _people.erase(person);
    // Cleared before the loop, so this device isn't marked as shut out: it already knows. The name
    // was copied above because the loop still needs it.
    model.Person.clear();
    model.Current = model.Own;
    // Other devices keep pointing to the deleted game until they meet the service. Debts to the
    // person lapse, as nobody can receive them any more.
    for (auto& [number, other] : _models) {
      other.Owes.erase(person);
      if (other.Person == person) other.IsShutOut = true;
    }
  }
  void ShutOut(const AccountStep& step) {
    if (!_people.contains(step.Person)) return;
    Close();
    _backup.reset();
    const auto data = _database.Open();
    data->Begin();
    if (step.Kind == Kinds::ResetPassword) {
      const std::string known =
          data->Run("SELECT Password FROM SocialPeople WHERE Name = ?", step.Person)[0].Text("Password");
      SocialRequests::ResetPassword(*data, step.Person);
      // The devices enter the same password again.
      data->Run("UPDATE SocialPeople SET Password = ? WHERE Name = ?", known, step.Person);
    } else {
      SocialRequests::LogOutDevices(*data, step.Person);
    }
    data->Commit();
    // The person stays in _people with the same game, so Meet turns the unsent rewards of these
    // devices into debts and doesn't treat them as deleted.
    for (auto& [number, model] : _models) {
      if (model.Person == step.Person) model.IsShutOut = true;
    }
  }
  /// Copies the service's data to the backup, or back.
  void Copy(bool toBackup) {
    // The server is stopped so that it can't write while its tables are copied. The next Make
    // starts it again.
    if (_server) {
      _server->Kill();
      return CopyTables(toBackup);
    }
    const std::string online = _folder + "/online", backup = _folder + "/backup";
    // The target must go first: the copy would fail on files that exist already, and others would
    // remain from the earlier state.
    std::filesystem::remove_all(toBackup ? backup : online);
    std::filesystem::copy(toBackup ? online : backup, toBackup ? backup : online,
                          std::filesystem::copy_options::recursive);
  }
  void CopyTables(bool toBackup) {
    const auto data = _database.Open();
    for (const OnlineRow& row : data->Run("SELECT table_name AS Name FROM information_schema.tables"
                                          " WHERE table_schema = current_schema()")) {
      const std::string table = row.Text("Name"), copy = "backup_" + table;
      // Copies from an earlier backup are in the same schema. Without this line they would be
      // copied in turn, as backup_backup_ and so on.
      if (table.starts_with("backup_")) continue;
      // A copy made with CREATE TABLE AS has no keys or constraints, which is enough for a backup.
      // On the way back the original table is therefore emptied and refilled rather than replaced.
      data->RunScript(
          toBackup ? fmt::format("DROP TABLE IF EXISTS {1}; CREATE TABLE {1} AS TABLE {0}", table, copy)
                   : fmt::format("TRUNCATE {0}; INSERT INTO {0} TABLE {1}", table, copy));
    }
  }
  void Restore() {
    if (!_backup) return;
    Close();
    Copy(false);
    // Replaces Won by what is certainly still known and makes all earlier rewards uncertain. With
    // a and b won and only a known, Won becomes a, and Uncertain gets both; that does no harm,
    // since Compare looks in Won first.
    const auto keep = [](ModelGame& game, const std::set<std::string>& known) {
      game.Uncertain.merge(std::exchange(game.Won, known));
    };
    for (auto& [number, model] : _models) {
      // The device may return to its account from the backup, in which a new person has played since.
      const ModelGamePtr own = _backup->Devices[number].first;
      // The pointer is null for a device that the backup doesn't contain, because the lookup above
      // has just added an empty entry.
      if (own && own != model.Own) model.Own->Uncertain.insert(own->Won.begin(), own->Won.end());
    }
    // Devices send again what the service has lost.
    for (auto& [number, model] : _models) {
      const auto& [own, ofDevice] = _backup->Devices[number];
      const auto ofPerson = _backup->People.find(model.Person);
      std::set<std::string> known;
      if (ofPerson != _backup->People.end()) known = ofPerson->second;
      // The own game takes precedence over the person. If device 1 had won a before the backup,
      // and Ann then took that game and won b, the restored service knows it as the device's game
      // with a, so b has to be sent again.
      if (own == model.Current) known = ofDevice;
      std::ranges::set_difference(model.Known, known, std::inserter(model.Unsent, model.Unsent.end()));
    }
    // A copy, because the loop erases people from the original.
    const auto people = _people;
    for (const auto& [person, game] : people) {
      const bool isKnown = _backup->People.contains(person);
      std::set<std::string> known = isKnown ? _backup->People[person] : std::set<std::string>();
      int user = 0;
      // What a logged-in device still has isn't lost, as it sends it again. Devices have numbers
      // from 1 when people use them, so 0 means that the person is logged in nowhere.
      for (const auto& [number, model] : _models) {
        if (model.Person != person) continue;
        user = number;
        known.insert(model.Known.begin(), model.Known.end());
        known.insert(model.Unsent.begin(), model.Unsent.end());
      }
      keep(*game, known);
      if (isKnown) continue;
      // People who joined later choose a name again where they play.
      if (user == 0) {
        _people.erase(person);
      } else {
        // Connect would return at once, since the model already has the person on this device. The
        // restored service doesn't know the name, however, so the real device has to connect
        // again.
        Open(user);
        ConnectOpen(person);
      }
    }
  }

  // Checks at the end

  static std::string Compare(const PlayerData& player, const ModelGame& game) {
    std::string fault;
    int sum = 0;
    size_t found = 0;
    for (const auto& [note, isWon] : player.TutorialProgress) {
      // The amount follows the last space of the text: one that ends in " 12" adds 12. Uncertain
      // rewards count as well, because the coins must match whatever is there.
      sum += std::stoi(note.substr(note.rfind(' ')));
      if (game.Won.contains(note)) {
        ++found;
      } else if (!game.Uncertain.contains(note)) {
        fault = " has rewards of somebody else";
      }
    }
    if (found < game.Won.size())
      fault += fmt::format(" lacks {} of {} rewards", game.Won.size() - found, game.Won.size());
    if (player.CoinBalance != sum)
      fault += fmt::format(" has {} coins instead of {}", player.CoinBalance, sum);
    return fault;
  }

  std::string FindFault() {
    std::string faults;
    const auto check = [&](const std::string& who, const ModelGame& game) {
      if (const std::string fault = Compare(*_device->Account.PlayerData, game); !fault.empty())
        faults += (faults.empty() ? "" : "; ") + who + fault;
    };
    // Opening the devices sends what is unsent and reveals further debts. Each Connect removes the
    // debt it pays, which ends the inner loop. This must come before the people are checked, or
    // their games would still be incomplete.
    for (auto& [number, model] : _models) {
      Open(number);
      while (!model.Owes.empty()) Connect(number, model.Owes.begin()->first);
    }
    for (const auto& [person, game] : _people) {
      // No step uses this name, so the device starts with an empty folder, and everything it shows
      // comes from the service.
      Open("new device of " + person);
      ConnectOpen(person);
      check(person, *game);
    }
    // After the log-out each device must show its own game again, without anything from the people
    // who used it.
    for (auto& [number, model] : _models) {
      LogOut(number);
      check(DeviceName(number), *model.Own);
    }
    Close();
    // Each step adds a model, and the loops above have started all those devices. Without any, the
    // service may not have created its tables yet.
    if (_models.empty()) return faults;
    // Reads the documents directly, which also covers accounts that no device shows any more.
    std::set<std::string> stored;
    for (const OnlineRow& row : _database.Open()->Run("SELECT Document FROM Accounts WHERE Document <> ''")) {
      const auto player = JsonHelper::DeserializeObject<PlayerData>(row.Text("Document"));
      for (const auto& [note, isWon] : player->TutorialProgress) {
        if (!stored.insert(note).second) return faults + "; a reward is in two accounts";
        if (_deleted.contains(note)) return faults + "; a deleted reward is still stored";
      }
    }
    return faults;
  }

  // The subfolder must exist from the start: the backup step asks whether it is empty, which
  // throws for a missing folder.
  static std::string MakeFolder() {
    const std::string folder = MakeTestFolder();
    std::filesystem::create_directory(folder + "/online");
    return folder;
  }

  // Declared first because the initialisers of _database and _attribution use it.
  const std::string _folder = MakeFolder();
  const TestDatabase _database{_folder + "/online"};
  std::optional<ServerProcess> _server;
  /// Name of the running device.
  std::string _open;
  std::unique_ptr<OnlineDevice> _device;
  KochavaService _attribution{std::make_shared<AttributionClient>(_folder)};
  bool _isDeleted = false;
  int _amount = 0;
  std::map<int, ModelDevice> _models;
  std::map<std::string, ModelGamePtr> _people;
  // People holds the rewards that the service had for each name. Devices holds each device's own
  // game at that time, with the rewards that the service had of it.
  struct Backup {
    std::map<std::string, std::set<std::string>> People;
    std::map<int, std::pair<ModelGamePtr, std::set<std::string>>> Devices;
  };
  /// Only valid until somebody is deleted or logged out: see docs/server.md.
  std::optional<Backup> _backup;
  std::set<std::string> _deleted;
};

AccountStep MakeAccountStep(std::mt19937& random) {
  using Kinds = AccountStep::Kinds;
  constexpr Kinds kinds[] = {Kinds::Play,      Kinds::Play,   Kinds::PlayOffline, Kinds::Connect,
                             Kinds::Connect,   Kinds::LogOut, Kinds::LogOut,      Kinds::ResetPassword,
                             Kinds::LogOutAll, Kinds::Delete, Kinds::Backup,      Kinds::Restore};
  const char* const people[] = {"Ann", "Ben", "Cem"};
  // Play, Connect and LogOut are listed twice and so come up twice as often as the others. Device
  // numbers run from 1 to 3, because Restore uses 0 for nobody. The braces guarantee evaluation
  // from left to right, so the same random numbers give the same step.
  return {kinds[random() % std::size(kinds)], static_cast<int>(random() % 3 + 1), people[random() % 3],
          random() % 5 == 0, random() % 3 == 0};
}

using AccountHistories = RandomHistories<AccountWorld, AccountStep>;

}  // namespace

TEST(AccountsTest, LoggingOutLosesNothingAndGivesNothingAway) {
  using enum AccountStep::Kinds;
  // In the third history Ann joins on device 2 and gets its empty game. Reward 1 therefore stays
  // with device 1 when she connects there, reward 2 is hers, and reward 3, won after her log-out,
  // is the device's again.
  const AccountSteps histories[] = {
      {{Play, 1}, {Connect, 1, "Ann"}, {LogOut, 1}, {Connect, 2, "Ann"}},
      {{Play, 1}, {Connect, 1, "Ann"}, {LogOut, 1}, {Connect, 1, "Ben"}, {Play, 1}},
      {{Play, 1}, {Connect, 2, "Ann"}, {Connect, 1, "Ann"}, {Play, 1}, {LogOut, 1}, {Play, 1}},
      {{Connect, 1, "Ann"}, {PlayOffline, 1}, {ResetPassword, 0, "Ann"}, {Play, 1}}};
  for (const AccountSteps& steps : histories)
    EXPECT_EQ(AccountWorld::FindFault(steps), "") << AccountHistories::Describe(steps);
}

TEST(AccountsTest, EverybodyKeepsExactlyTheirOwnRewards) {
  AccountHistories::Check(10, 10, MakeAccountStep);
}

/// A device that plays on a server or without one.
class JoiningDeviceTest : public testing::Test {
 protected:
  const std::string Alone = MakeTestFolder() + "/online";
  ServerProcess Server{GAME_SERVER, {"--folder", Alone + "/../server", "--limits", "1000"}};
  std::unique_ptr<OnlineDevice> Device;

  // Starts the same device again with another service. Its folder stays the same, so it brings
  // along what it has stored. The old device must be gone before the new one uses the folder.
  int Open(const std::string& online) {
    if (Device) Device->Account.SaveNow();
    Device.reset();
    Device = std::make_unique<OnlineDevice>(Alone + "/..", online);
    Device->Start();
    EXPECT_TRUE(Device->Settle()) << online;
    return Device->Coins();
  }
  int Connect(const char* person) {
    Device->Person = person;
    // EXPECT rather than ASSERT, which can't be used in a function that returns a value.
    EXPECT_TRUE(Device->ConnectAs("")) << person;
    EXPECT_TRUE(Device->Settle()) << person;
    return Device->Coins();
  }
  // Settles first, so that the person's rewards have arrived before the log-out. The result is the
  // balance of the device's own game.
  int LogOut() {
    EXPECT_TRUE(Device->Settle());
    Device->Disconnect();
    return Device->Coins();
  }
  /// The store does this a little after each log-in.
  void DeleteEarlierGame() {
    EmbeddedService::DeleteEarlierGame(Alone, Device->Account.PlayerData->QuillbayId.value_or(""));
  }
};

TEST_F(JoiningDeviceTest, PeopleBringTheirGamesToAServer) {
  Open(Alone);
  for (const char* person : {"Ben", "Ann"}) {
    Connect(person);
    Device->Earn(person == std::string("Ann") ? 20 : 10);
    EXPECT_EQ(LogOut(), 0);
  }
  // These 3 coins belong to the device itself and must come back after each log-out on the server
  // below.
  Device->Earn(3);
  ASSERT_TRUE(Device->Settle());
  EXPECT_EQ(Connect("Ann"), 20);

  EXPECT_EQ(Open(Server.Start()), 20);
  EXPECT_EQ(Connect("Ann"), 20);
  EXPECT_EQ(LogOut(), 3);
  // Ben wasn't logged in when the device moved to the server, but his game has come along too.
  EXPECT_EQ(Connect("Ben"), 10);
  EXPECT_EQ(LogOut(), 3);
  EXPECT_EQ(Connect("Ann"), 20);

  // Ann returns to the game's own service, and then runs a server in its folder.
  DeleteEarlierGame();
  EXPECT_EQ(Open(Alone), 20);
  ServerProcess own(GAME_SERVER, {"--folder", Alone});
  EXPECT_EQ(Open(own.Start()), 20);
  EXPECT_TRUE(std::filesystem::exists(Alone + "/" + EmbeddedService::ServerMark));
}

/// The server has an older copy of the game that Ann has taken along without it.
TEST_F(JoiningDeviceTest, AServerGetsWhatWasWonWithoutIt) {
  Open(Server.Start());
  Device->Earn(1);
  ASSERT_TRUE(Device->Settle());
  Open(Alone);
  Connect("Ann");
  Device->Earn(20);
  EXPECT_EQ(LogOut(), 0);
  // The server knew this game with 1 coin. Ann took it and won 20 without the server, so it must
  // now show 1 + 20 = 21.
  EXPECT_EQ(Open(Server.Start()), 21);
  DeleteEarlierGame();
  EXPECT_EQ(Connect("Ann"), 21);
}

/// The copy in the game's own service stays if the game ends soon after joining a server.
TEST_F(JoiningDeviceTest, AGameThatAPersonHasTakenDoesntComeBack) {
  Open(Alone);
  Device->Earn(1);
  ASSERT_TRUE(Device->Settle());
  Open(Server.Start());
  EXPECT_EQ(Connect("Ann"), 1);
  // The earlier service still has its copy with 1 coin, since DeleteEarlierGame isn't called here.
  // The device must not bring that copy to the server a second time.
  EXPECT_EQ(LogOut(), 0);
  EXPECT_EQ(Connect("Ben"), 0);
  EXPECT_EQ(LogOut(), 0);
}

/// Ben doesn't follow to the server, so the game keeps its own service's data.
TEST_F(JoiningDeviceTest, NothingStaysOfAPersonWhoHasLeftForAServer) {
  Open(Alone);
  for (const char* person : {"Ben", "Ann"}) {
    Connect(person);
    Device->Earn(1);
    LogOut();
  }
  Open(Server.Start());
  Connect("Ann");
  DeleteEarlierGame();
  const auto people =
      SqliteConnection(Alone + "/" + EmbeddedService::FileName).Run("SELECT Id, Name FROM SocialPeople");
  ASSERT_EQ(people.size(), 1u);
  EXPECT_EQ(people[0].Text("Name"), "Ben");
  // Pictures are files outside the database, so they are counted separately: one person, one
  // picture.
  const auto pictures = std::filesystem::directory_iterator(Alone + "/" + SocialRequests::PeopleFolder);
  EXPECT_EQ(std::distance(begin(pictures), end(pictures)), 1);
}

/// Ann has only played without a server. Ben plays on her device when the server has to start anew.
TEST_F(JoiningDeviceTest, AGameThatNobodyHasClaimedComesBackOnANewServer) {
  {
    OnlineDevice other(Alone + "/../other", Server.Start());
    other.Person = "Ben";
    other.Start();
    ASSERT_TRUE(other.ConnectAs(""));
    ASSERT_TRUE(other.Settle());
  }
  Open(Alone);
  Connect("Ann");
  Device->Earn(1);
  EXPECT_EQ(Open(Server.Start()), 1);
  DeleteEarlierGame();
  // Ben has a game of his own on this server, so he doesn't get the coin that Ann hasn't claimed
  // there yet.
  EXPECT_EQ(Connect("Ben"), 0);
  Server.Kill();
  std::filesystem::remove_all(Alone + "/../server");
  Open(Server.Start());
  EXPECT_EQ(Connect("Ben"), 0);
  // The new server has no data, so the unclaimed game has to come from the device. It returns as
  // the device's own game, not as Ben's, and Ann can then claim it.
  EXPECT_EQ(LogOut(), 1);
  EXPECT_EQ(Connect("Ann"), 1);
}

TEST(AccountsTest, ADeviceReturnsToItsOwnGameAfterADeletionOnItsFirstServer) {
  const std::string folder = MakeTestFolder(), kept = folder + "/kept";
  ServerProcess server(GAME_SERVER, {"--folder", folder + "/server", "--limits", "1000"});
  KochavaService attribution(std::make_shared<AttributionClient>(folder));
  {
    OnlineDevice device(kept, kept + "/online");
    device.Start();
    ASSERT_TRUE(device.Connect());
    ASSERT_TRUE(device.Settle());
    // From here the device has two games: its own with 3 coins and the person's with 20. Both have
    // to reach the server, though only the person's is open when the device moves there.
    device.Disconnect();
    device.Earn(3);
    ASSERT_TRUE(device.Settle());
    ASSERT_TRUE(device.Connect());
    device.Earn(20);
    device.Account.SaveNow();
  }
  {
    OnlineDevice device(kept, server.Start());
    device.Start();
    ASSERT_TRUE(device.Settle());
  }
  // The next start has to manage without this local file and still find the person's 20 coins.
  std::filesystem::remove(KQDataStore::GetFilePath(kept));
  {
    OnlineDevice device(kept, server.Start());
    device.Provide(device.File), device.Provide(attribution);
    device.Start();
    ASSERT_TRUE(device.Settle());
    EXPECT_EQ(device.Coins(), 20) << "the person's game comes back without the device's own one";
    ASSERT_TRUE(device.Connect());
    ASSERT_TRUE(device.Settle());
    device.Await(
        [&](auto done) { GDPRManager::RightToBeForgotten([done](const std::string&) { done(); }, nullptr); });
    GDPRManager::RevokeLocal();
  }
  Recorder::IsSilenced = false;
  // The deletion concerned only the person's game, so the device's own 3 coins must come back.
  OnlineDevice device(kept, server.Start());
  device.Start();
  EXPECT_TRUE(device.Settle());
  EXPECT_EQ(device.Coins(), 3);
}

TEST(AccountsTest, ChangedAddressesOfTheServerLoseNothing) {
  const std::string folder = MakeTestFolder();
  constexpr int addresses = 3;
  // Expected coins by player. A name that isn't there yet counts as 0, which is right for the
  // tablet's own game in the first round.
  std::map<std::string, int> earned;
  std::unique_ptr<OnlineDevice> device;
  const auto earn = [&](const std::string& player) {
    device->Earn(1);
    ++earned[player];
  };
  const auto connect = [&](const std::string& person) {
    device->Person = person;
    ASSERT_TRUE(device->ConnectAs("")) << person;
    ASSERT_TRUE(device->Settle()) << person;
    EXPECT_EQ(device->Coins(), earned[person]) << person;
  };
  for (int i = 1; i <= addresses; ++i) {
    SCOPED_TRACE(i);
    // With another port.
    ServerProcess server(GAME_SERVER, {"--folder", folder + "/server", "--limits", "1000"});
    const auto open = [&](const std::string& name) {
      // The previous device may use the same folder, so it must be gone before the new one is
      // created.
      device.reset();
      device = std::make_unique<OnlineDevice>(folder + "/" + name, server.Start());
      device->Start();
    };
    open("phone of nobody");
    earn("nobody");
    ASSERT_TRUE(device->Settle());
    EXPECT_EQ(device->Coins(), earned["nobody"]);

    open("tablet of Ann and Ben");
    // Ben's game continues, although he hasn't connected again.
    if (i > 1) earn("Ben");
    connect("Ann");
    earn("Ann");
    device->Disconnect();
    EXPECT_EQ(device->Coins(), earned["the tablet"]) << "after Ann's log-out";
    connect("Ben");
    earn("Ben");
    device->Disconnect();
    EXPECT_EQ(device->Coins(), earned["the tablet"]);
    earn("the tablet");
    // Ben stays connected on purpose: the next round starts with the tablet still playing his game
    // at a new address.
    connect("Ben");
    // After the last round an unused device must find everything: 3 coins for Ann, one from each
    // round, and 5 for Ben, 1 from the first round and 2 from each later one.
    if (i < addresses) continue;
    open("new device");
    connect("Ann");
    device->Disconnect();
    connect("Ben");
  }
}

/// Without any progress, too, the server must recognise the copy that the new address gets.
TEST(AccountsTest, ANewGameBelongsToOnePersonAtAllAddresses) {
  const std::string folder = MakeTestFolder();
  ServerProcess server(GAME_SERVER, {"--folder", folder + "/server", "--limits", "1000"});
  // The port keeps its colon, so it can be appended to either host name below.
  const std::string address = server.Start(), port = address.substr(address.rfind(':'));
  std::set<std::string> players;
  // Both names lead to the same server, but the device sees two different addresses. It keeps its
  // folder, and with it Ann's game, when Ben connects at the second one.
  for (const auto& [person, host] : {std::pair("Ann", "http://127.0.0.1"), {"Ben", "http://localhost"}}) {
    OnlineDevice device(folder + "/kept", host + port);
    device.Person = person;
    device.Start();
    device.Store.AddFault({OnlineFault::Kinds::AnswerLost, "SocialConnectRequest", "", 0, 1});
    EXPECT_FALSE(device.ConnectAs(""));
    EXPECT_TRUE(device.Settle());
    ASSERT_TRUE(device.ConnectAs(""));
    EXPECT_TRUE(device.Settle());
    players.insert(device.Account.PlayerData->QuillbayId.value_or(""));
  }
  // With a single id, Ben would have been given the game that already belongs to Ann.
  EXPECT_EQ(players.size(), 2u);
}

TEST(AccountsTest, ADatabaseWithoutTablesDoesntStopTheStart) {
  const std::string folder = MakeTestFolder();
  ServerProcess server(GAME_SERVER, {"--folder", folder + "/server"});
  // Puts a database without tables where the game's own service keeps its data. The device must
  // still start and synchronise with the server.
  std::filesystem::create_directories(folder + "/kept/online");
  { const SqliteConnection unfinished(folder + "/kept/online/service.sqlite"); }
  OnlineDevice device(folder + "/kept", server.Start());
  device.Start();
  EXPECT_TRUE(device.Settle());
}
