/*
 * Command-line program that opens the database in the folder given as the first argument and has
 * ReplayRequests send the last play. Whatever fails on the way is thrown as an exception and ends
 * in main, which prints its text and returns a failure code.
 */
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "service/EmbeddedService.h"
#include "service/SqliteConnection.h"
#include "service/requests/ReplayRequests.h"

namespace {

std::string FindDatabase(const std::string& folder) {
  const std::string file = folder + "/" + EmbeddedService::FileName;
  // Checked before opening, so that a mistyped folder is reported by name. By default SQLite would
  // create a missing file instead.
  if (!std::filesystem::exists(file)) throw OnlineFailure(folder + " isn't the folder of an online service");
  return file;
}

}  // namespace

/// Program used by tools/send-replay.
int main(int count, char** texts) {
  // The count includes the program's own name, so 2 to 4 means one to three arguments.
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
  try {
    SqliteConnection data(FindDatabase(texts[1]));
    ReplayRequests::SendLast(data, count > 2 ? texts[2] : "", count > 3 ? texts[3] : "");
    return EXIT_SUCCESS;
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return EXIT_FAILURE;
  }
}
