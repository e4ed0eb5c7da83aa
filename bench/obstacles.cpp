// Plays random boards on which two obstacles and a powerup are neighbours. The board's number selects the
// three elements. In a build with sanitizers (the debug preset), memory errors are found, too.
//
// Usage: obstacles [BOARDS [MOVES [FIRST_BOARD]]]
#include "level/rules/obstacles/ObstacleMix.h"

#include <sys/time.h>

#include <csignal>
#include <cstdio>

int main(int argc, char** argv) {
  const auto number = [&](int index, int otherwise) {
    return argc > index ? std::atoi(argv[index]) : otherwise;
  };
  const int boards = number(1, 10000), moves = number(2, 50), first = number(3, 0);
  static int playing = 0;
  std::signal(SIGVTALRM, [](int) {
    std::fprintf(stderr, "board %d doesn't come to rest\n", playing);
    std::abort();
  });
  int played = 0, refused = 0;
  for (playing = first; playing < first + boards; ++playing) {
    // Limits the CPU time, so that a busy machine doesn't cause a failure.
    const itimerval most{{0, 0}, {60, 0}};
    setitimer(ITIMER_VIRTUAL, &most, nullptr);
    ObstacleMix mix(playing);
    try {
      mix.Play(moves);
      ++played;
    } catch (const std::runtime_error& error) {
      // Some of the random boards can't be played.
      if (!std::string(error.what()).starts_with("Unable to create a")) {
        std::fprintf(stderr, "board %d, %s: %s\n", playing, mix.Name().c_str(), error.what());
        return 1;
      }
      ++refused;
    }
  }
  std::printf("boards_played %d boards\nboards_refused %d boards\n", played, refused);
}
