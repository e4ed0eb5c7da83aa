#pragma once

#include <algorithm>
#include <chrono>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>

/// Waiting items of several clients, which get equal shares of the time: the next item is that of the client
/// whose items have taken the least.
template <class T>
class FairQueue {
 public:
  using Duration = std::chrono::steady_clock::duration;

  /// mostAtOnce: the number of a client's items that may be in progress at the same time.
  explicit FairQueue(double mostAtOnce) : _mostAtOnce(std::max(1.0, mostAtOnce)) {}

  void Add(const std::string& client, T item) {
    Change(client, [&](Client& queue) {
      // Unused time can't be saved up.
      queue.Used = std::max(queue.Used, _turn);
      queue.Waiting.push_back(std::move(item));
    });
  }
  /// Call `Finish` once the item is done.
  /// longestLead: returns nothing if the client has already got so much more time than the others.
  std::optional<T> Take(Duration longestLead = Duration::max()) {
    if (_ready.empty() || _ready.begin()->first - _turn > longestLead) return std::nullopt;
    const auto [used, client] = *_ready.begin();
    _turn = std::max(_turn, used);
    std::optional<T> item;
    Change(client, [&](Client& queue) {
      ++queue.Running;
      item = std::move(queue.Waiting.front());
      queue.Waiting.pop_front();
    });
    while (!_idle.empty() && _idle.begin()->first <= _turn) {
      _clients.erase(_idle.begin()->second);
      _idle.erase(_idle.begin());
    }
    return item;
  }
  void Finish(const std::string& client, Duration time) {
    Change(client, [&](Client& queue) {
      --queue.Running;
      queue.Used += time;
    });
  }

 private:
  struct Client {
    std::deque<T> Waiting = {};
    int Running = 0;
    /// Time that the items have taken, at least `_turn` when one is added.
    Duration Used = {};
  };
  /// Names of clients, those with the least time first.
  using Order = std::set<std::pair<Duration, std::string>>;

  template <class Action>
  void Change(const std::string& name, const Action& action) {
    Client& client = _clients[name];
    for (Order* order : {&_ready, &_idle}) order->erase({client.Used, name});
    action(client);
    if (!client.Waiting.empty() && client.Running < _mostAtOnce) _ready.emplace(client.Used, name);
    if (client.Waiting.empty() && client.Running == 0) _idle.emplace(client.Used, name);
  }

  const double _mostAtOnce;
  std::map<std::string, Client> _clients;
  /// `_idle`: clients without items, which are forgotten once the others have got as much time.
  Order _ready, _idle;
  /// `Used` of the client whose item was taken last.
  Duration _turn = {};
};
