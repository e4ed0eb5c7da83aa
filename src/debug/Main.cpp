#include <chrono>
#include <cstdio>
#include <cstdlib>

#include "debug/ReplayDesk.h"

/// Program used by tools/send-replay.
int main(int count, char** texts) {
  if (count < 2 || count > 4) {
    std::fputs(
        "send-replay ONLINE [PLAYER [WATCHER]]  shows the last play of that player, or of anybody, in the "
        "running\n"
        "                                       game of WATCHER, a developer's; else in that of who played "
        "it.\n"
        "                                       Players are named by their GS Id.\n",
        stderr);
    return EXIT_FAILURE;
  }
  OnlineStore store(texts[1]);
  ReplayDesk desk(store);
  OnlineAnswer<std::monostate> answer;
  desk.SendLast(count > 2 ? texts[2] : "", count > 3 ? texts[3] : "",
                [&](const auto& came) { answer = came; });
  store.WaitUntilIdle(std::chrono::seconds(10));
  if (!answer) std::fprintf(stderr, "%s\n", answer.Error.empty() ? "no answer" : answer.Error.c_str());
  return answer ? EXIT_SUCCESS : EXIT_FAILURE;
}
