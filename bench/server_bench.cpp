/*
 * Starts the server as a process of its own, loads it from here and prints one line for each
 * figure: answer times, memory and patches per second. Each measurement begins with Start(), whose
 * address the simulated players or raw curl requests then use. The players' figures are read after
 * PlayFor has stopped them and found no wrong sums or lost answers. A failed check aborts the
 * program, so that no figure comes from a broken run.
 */
#include <curl/curl.h>
#include <sys/resource.h>

#include <filesystem>
#include <fstream>

#include "BusyPlayers.h"
#include "Figures.h"
#include "ServerAttack.h"
#include "ServerProcess.h"

namespace {

// The counters are read after Stop(), when the run is over. A single wrong sum or lost answer
// aborts the benchmark, since its times would describe a server that doesn't work.
void PlayFor(BusyPlayers& players, int seconds) {
  std::this_thread::sleep_for(std::chrono::seconds(seconds));
  players.Stop();
  if (players.CountWrongSums() > 0 || players.CountLostAnswers() > 0) std::abort();
}

double MeasureChangesPerSecond(const std::string& address) {
  constexpr int seconds = 10;
  BusyPlayers players(address, 100);
  PlayFor(players, seconds);
  // The cast keeps the fraction: 12345 changes in 10 seconds give 1234.5 per second.
  return static_cast<double>(players.CountChanges()) / seconds;
}

// Uses a single player, so that its requests don't wait behind those of other simulated players.
// The result is the 99th percentile of the answer times.
double MeasureSlowAnswers(const std::string& address) {
  BusyPlayers player(address, 1);
  PlayFor(player, 5);
  return At(player.AnswerTimes(), 0.99);
}

/// Returns the physical memory of a process in MB. kind: "VmRSS:", or "VmHWM:" for the most since its start.
double GetMemory(pid_t process, std::string_view kind = "VmRSS:") {
  // If the process has ended, the file can't be opened, the loop doesn't run and the result is 0.
  std::ifstream file("/proc/" + std::to_string(process) + "/status");
  std::string word;
  double kilobytes = 0;
  while (file >> word) {
    // The number follows its label as the next word, in kB: "VmRSS: 20480 kB" gives 20 MB.
    if (word == kind) file >> kilobytes;
  }
  return kilobytes / 1024;
}

/// Returns the server's memory while games wait for messages, each on an encrypted connection.
double MeasureWaitingMemory(ServerProcess& server) {
  constexpr int games = 2000;
  const ServerAddress address = ServerAddress::Parse(server.Start());
  ServiceConnection connection(address, "");
  const auto ask = [&](const std::string& name, const AnyValue::Map& said, const std::string& session) {
    return connection.Ask(name, said, session, std::chrono::seconds(30));
  };
  // All the waiting requests share this one session.
  const std::string session =
      TextIn(ask("DeviceAuthenticationRequest", {{"deviceSecret", MakeGuid()}}, ""), "session");
  const std::string body =
      WriteJson(AnyValue(AnyValue::Map{{"after", ask("Messages", {}, session).Get("place")}}));

  // curl keeps only a pointer to the header list, so the list has to outlive the requests. The
  // body is copied by CURLOPT_COPYPOSTFIELDS instead.
  const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(
      curl_slist_append(nullptr, ("Authorization: Bearer " + session).c_str()), &curl_slist_free_all);
  CURLM* const all = curl_multi_init();
  std::vector<CURL*> requests;
  for (int i = 0; i < games; ++i) {
    CURL* const request = requests.emplace_back(curl_easy_init());
    curl_easy_setopt(request, CURLOPT_URL, (address.Url + "/Messages").c_str());
    address.Verify(request);
    curl_easy_setopt(request, CURLOPT_HTTPHEADER, headers.get());
    curl_easy_setopt(request, CURLOPT_COPYPOSTFIELDS, body.c_str());
    curl_multi_add_handle(all, request);
  }
  // The request size stays 0 until curl has sent something, so this counts the games whose request
  // is on its way.
  const auto countSent = [&] {
    return std::ranges::count_if(requests, [](CURL* request) {
      long length = 0;
      curl_easy_getinfo(request, CURLINFO_REQUEST_SIZE, &length);
      return length > 0;
    });
  };
  // The server answers after 25 seconds.
  int open = games;
  // Ends when all requests are sent, or as soon as one has finished, because `open` then falls
  // below 2000.
  while (open == games && countSent() < games) {
    curl_multi_perform(all, &open);
    curl_multi_poll(all, nullptr, 0, 100, nullptr);
  }
  // Read before the cleanup below, while the connections are still open.
  const double memory = GetMemory(server.Id());
  for (CURL* const request : requests) {
    curl_multi_remove_handle(all, request);
    curl_easy_cleanup(request);
  }
  curl_multi_cleanup(all);
  // A request that was answered or failed early means that fewer than 2000 games were waiting, so
  // the figure would be too low.
  if (open != games) std::abort();
  return memory;
}

/// Measures the answers for other players while somebody attacks the server.
void MeasureAttack(ServerProcess& server, const std::string& database) {
  const std::string address = server.Start();
  ServerAttack attack(address);
  BusyPlayers players(address, 10, std::chrono::milliseconds(50));
  attack.Start();
  PlayFor(players, 10);
  std::printf("server_answer_under_attack%s_ms_p99 %.0f ms\n", database.c_str(),
              At(players.AnswerTimes(), 0.99));
  // The peak is used because the memory may have shrunk again by now. It has to be read before
  // Kill(), after which the process has no status file.
  std::printf("server_memory_under_attack%s_mb %.0f MB\n", database.c_str(),
              GetMemory(server.Id(), "VmHWM:"));
  server.Kill();
}

}  // namespace

/// Measures the program `server` with encrypted connections and SQLite. Within tools/with-postgres, measures
/// only an attack, and uses PostgreSQL.
int main() {
  // Raises the soft limit of open files to the hard one. The 2000 connections need a descriptor
  // each, and a usual soft limit is 1024.
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  std::string folder = std::filesystem::temp_directory_path() / "server-bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  std::vector<std::string> options{"--folder", folder, "--address", "127.0.0.1"};
  if (const char* const postgres = getenv("GAME_TEST_DATABASE")) {
    options.insert(options.end(), {"--database", postgres});
    ServerProcess server(GAME_SERVER, options, "--port");
    MeasureAttack(server, "_postgres");
  } else {
    ServerProcess limited(GAME_SERVER, options, "--port");
    MeasureAttack(limited, "");
    // Added after the attack was measured, so that run has the server's default limits.
    options.insert(options.end(), {"--limits", "10000"});
    ServerProcess server(GAME_SERVER, options, "--port");
    std::printf("server_waiting_memory_mb %.1f MB\n", MeasureWaitingMemory(server));
    std::printf("server_answer_ms_p99 %.2f ms\n", MeasureSlowAnswers(server.Start()));
    std::printf("server_patches_per_s %.0f patches\n", MeasureChangesPerSecond(server.Start()));
  }
  std::filesystem::remove_all(folder);
}
