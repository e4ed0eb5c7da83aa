// Measures the loudness of the title, the map and a played level, and how often the limiter reduces the
// volume in the level. Uses ffmpeg.
#include <cstdio>

#include "PlayedGame.h"
#include "engine/audio/AudioOutput.h"

namespace {

constexpr const char* Level = "12";
constexpr double BytesPerSecond = 44100 * 4;

/// Measures the share of time in which the limiter reduces the volume.
class LimiterMeter : public EngineService {
 public:
  explicit LimiterMeter(const AudioOutput& output) : _output(output) {}

  double GetPercent() const { return 100 * _limited / _total; }
  void OnDraw() override {
    const double passed = MillisecondsSince(_last);
    _last = Clock::now();
    _total += passed;
    if (_output.GetLimiterLevel() < 0.99f) _limited += passed;
  }

 private:
  const AudioOutput& _output;
  Clock::time_point _last = Clock::now();
  double _limited = 0, _total = 0;
};

/// The game in an invisible window. SDL writes its sound to a file.
class RecordedGame {
 public:
  explicit RecordedGame(const std::string& dataFolder)
      : Player(dataFolder, ChooseDevices(_own.Path), 0, true) {}

  double SecondsRecorded() const {
    return static_cast<double>(std::filesystem::file_size(_own.Path / "sound")) / BytesPerSecond;
  }
  void Run(double seconds) {
    for (const auto start = Clock::now(); MillisecondsSince(start) < 1000 * seconds;) {
      Player.Game->RunFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  }
  /// Prints the integrated loudness of the recording from a second on.
  void PrintLoudness(const char* name, double start) const {
    const std::string command =
        fmt::format("ffmpeg -nostats -f s16le -ar 44100 -ac 2 -ss {} -i '{}' -af ebur128 -f null - 2>&1",
                    start, (_own.Path / "sound").string());
    FILE* answer = popen(command.c_str(), "r");
    double loudness = 0;
    bool isKnown = false;
    // The summary is the last line of this form.
    for (char line[512]; answer && std::fgets(line, sizeof line, answer);)
      isKnown = std::sscanf(line, " I: %lf LUFS", &loudness) == 1 || isKnown;
    if (!answer || pclose(answer) != 0 || !isKnown) {
      std::fprintf(stderr, "ffmpeg could not measure the loudness\n");
      std::exit(1);
    }
    std::printf("%s_loudness_lufs %.1f LUFS\n", name, loudness);
    std::fflush(stdout);
  }

 private:
  static const std::filesystem::path& ChooseDevices(const std::filesystem::path& folder) {
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", (folder / "sound").c_str(), 1);
    return folder;
  }
  const OwnFolder _own;

 public:
  PlayedGame Player;
};

}  // namespace

int main(int count, char** arguments) {
  RecordedGame game(count > 1 ? arguments[1] : "data");
  game.Player.OpenTitle();
  game.Run(1);  // the music fades in
  double start = game.SecondsRecorded();
  game.Run(15);
  game.PrintLoudness("title", start);

  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  game.Player.WaitFor("the map", [&] { return game.Player.IsOnMap(); });
  game.Run(1);
  start = game.SecondsRecorded();
  game.Run(15);
  game.PrintLoudness("map", start);

  game.Player.SelectLevel(Level);
  game.Player.BeginLevel();
  const auto& meter =
      game.Player.Game->AddService<LimiterMeter>(*game.Player.Game->GetService<AudioOutput>());
  start = game.SecondsRecorded();
  while (game.SecondsRecorded() < start + 60) {
    game.Player.Move();
    game.Run(1);
    game.Player.WaitForMove();
  }
  game.PrintLoudness("level", start);
  std::printf("limiter_active_percent %.1f %%\n", meter.GetPercent());
}
