/*
 * Starts the game from the command line and decides how the process ends. main reads the options,
 * fills in the folders that weren't named and locks the folder for the player's data. It then
 * either plays or, if the folder is in use or has an unreadable file, shows a window that says so.
 * Exceptions on the way are printed and lead to a failure status. At the end a temporary folder is
 * deleted, and if NextServer is set, the process is replaced by a new run.
 */
#include <unistd.h>

#include <array>
#include <atomic>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "app/AppComponents.h"
#include "app/level/LevelSceneController.h"
#include "app/scenes/GDPRConsentSceneController.h"
#include "app/start/LocalizationLoader.h"
#include "app/start/LockstepFrames.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "debug/DeveloperTools.h"
#include "engine/StandardParts.h"
#include "engine/core/Engine.h"
#include "engine/core/EngineObject.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/platform/Input.h"
#include "engine/widgets/Label.h"
#include "framework/core/LogControl.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/network/ServerAddress.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/FolderLock.h"
#include "framework/storage/HomeFolder.h"
#include "framework/values/GlobalRandomManager.h"
#include "presentation/controls/ClickyButton.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "services/online/OnlineServices.h"

namespace {

// Read also uses this text as the list of options that take a value: a name is known if a line
// here begins with two spaces and that name. A new option needs both a line here and a branch in
// Read.
constexpr const char* Help = R"(game [options]
  --scene NAME         the first scene, in place of SplashScene
  --size WIDTHxHEIGHT  the window, on a desktop that isn't enlarged; 540x960 by default, or less where there is no
                       room
  --data FOLDER        what is shipped with the game
  --extra FOLDER       more data, looked through first
  --kept FOLDER        a folder of its own for what the game keeps for this player
  --online ADDRESS     the server on which players meet, as ./serve prints it; remembered for later starts. With the
                       address that a friend has sent, a connected player also joins the friend's circle.
  --headless           no window and no sound, frames as fast as they come; fails when an error was logged
  --log LEVEL          how much is logged: trace, debug, info, warn or error, which is the default
  --seed NUMBER        the same chance in every run, so that a play can be repeated
  --frames N           ends after so many frames
  --touches FILE       plays these touches: "frame began|moved|ended x y", "frame back" or "frame tools", one a
                       line
  --screenshot FILE    saves the last frame as PNG
  --help               prints this
)";

/// Only shown in developer builds.
constexpr const char* DeveloperHelp = R"(for developers, whose menu opens with F1
  --tools              shows their buttons in the game from the start
  --plays-itself       the computer plays, from the title on
)";

// Outside developer builds the developer options are missing from the text, so Read reports them
// as unknown.
std::string FullHelp() {
  return DeviceInfo::IsDeveloperBuild ? std::string(Help) + DeveloperHelp : Help;
}

struct Arguments {
  EngineOptions Options;
  /// Empty: the default first scene.
  std::string Scene;
  std::string Touches, Screenshot;
  // Handed to Engine::Run as it is when --frames isn't given.
  int64_t Frames = -1;
  // Optional, so that the seed 0 differs from no seed.
  std::optional<int> Seed;
  bool PlaysItself = false;
  // Lets Play restore the developer's remembered level only if --log didn't choose one.
  bool HasLogLevel = false;
  bool WantsHelp = false;
};

/// Finds the data next to the program's build or installation. Otherwise returns "data" in the working
/// directory.
std::string FindData() {
  std::error_code error;
  // If the link can't be read, the path is empty and the result is "data" in either case below.
  std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
  // Climbs from the program's folder towards the root. For /opt/game/bin/game it looks for
  // /opt/game/bin/data/settings, then /opt/game/data/settings. Asking for "settings" too avoids
  // taking an unrelated folder named "data". The root has no relative path, which ends the search.
  while (!std::filesystem::exists(folder / "data/settings")) {
    if (!folder.has_relative_path()) return "data";
    folder = folder.parent_path();
  }
  return folder / "data";
}

/// Returns an absolute path, since shared files are also accessed by URL.
std::string Whole(const std::string& folder) {
  // Both steps work on the text of the path, so the folder doesn't have to exist yet.
  return std::filesystem::absolute(folder).lexically_normal();
}

template <class Number>
Number ReadNumber(const std::string& option, const std::string& text) {
  Number number = 0;
  const char* end = text.data() + text.size();
  // from_chars stops at the first character that doesn't belong to the number. For "12x" `rest`
  // points at the x and not at the end, so the text is refused; numbers too large for the type are
  // reported in `problem`.
  const auto [rest, problem] = std::from_chars(text.data(), end, number);
  if (problem != std::errc() || rest != end)
    throw std::invalid_argument(option + " takes a whole number, not " + text);
  return number;
}

/// Exceptions contain a message for the player.
Arguments Read(int count, char** texts) {
  // A repeated option overwrites its earlier value, which StartAgain relies on. Only --extra
  // collects its values, in the given order.
  Arguments read;
  for (int i = 1; i < count; ++i) {
    const std::string name = texts[i];
    if (name == "--headless") {
      read.Options.IsHeadless = true;
      continue;
    }
    if (DeviceInfo::IsDeveloperBuild && name == "--plays-itself") {
      read.PlaysItself = true;
      continue;
    }
    if (DeviceInfo::IsDeveloperBuild && name == "--tools") {
      DeviceInfo::AreDeveloperToolsOn = true;
      continue;
    }
    if (name == "--help") {
      // Returns at once, so mistakes after --help aren't reported, while those before it are.
      read.WantsHelp = true;
      return read;
    }
    // The line break and spaces around the name make the match exact: "--sc" isn't accepted as the
    // beginning of "--scene".
    const bool isKnown = FullHelp().find("\n  " + name + " ") != std::string::npos;
    if (!name.starts_with("--") || !isKnown)
      throw std::invalid_argument("there is no option " + name + "; see --help");
    if (i + 1 == count) throw std::invalid_argument(name + " lacks its value; see --help");
    // Takes the next word whatever it is, even if it begins with "--", and moves the loop past it.
    const std::string value = texts[++i];
    if (name == "--scene") {
      read.Scene = value;
    } else if (name == "--size") {
      Vec2& size = read.Options.ScreenSize;
      if (std::sscanf(value.c_str(), "%fx%f", &size.X, &size.Y) != 2 || size.X < 1 || size.Y < 1) {
        throw std::invalid_argument("a size is written as 540x960");
      }
    } else if (name == "--data") {
      read.Options.DataFolder = value;
    } else if (name == "--extra") {
      read.Options.ExtraDataFolders.push_back(value);
    } else if (name == "--kept") {
      read.Options.PersistentFolder = Whole(value);
    } else if (name == "--online") {
      if (!ServerAddress::IsAllowed(value))
        throw std::invalid_argument("--online takes an address as ./serve prints it: https://...");
      // An address without a key is accepted. A key of another length suggests that only part of
      // the line was copied.
      if (const auto key = ServerAddress::Parse(value).Key;
          !key.empty() && key.size() != ServerAddress::KeyLength)
        throw std::invalid_argument("--online: the address is incomplete. Copy the whole line of ./serve");
      read.Options.OnlineService = value;
    } else if (name == "--log") {
      // The order must match LogLevel, as the position is cast to it: "info" becomes the level
      // with the value 2.
      constexpr std::array levels = {"trace", "debug", "info", "warn", "error"};
      const auto level = std::ranges::find(levels, value, [](const char* one) { return std::string(one); });
      if (level == levels.end())
        throw std::invalid_argument("--log takes trace, debug, info, warn or error, not " + value);
      LogControl::SetMinimumLevel(static_cast<LogLevel>(level - levels.begin()));
      read.HasLogLevel = true;
    } else if (name == "--frames") {
      read.Frames = ReadNumber<int64_t>(name, value);
    } else if (name == "--seed") {
      read.Seed = ReadNumber<int>(name, value);
    } else if (name == "--touches") {
      read.Touches = value;
    } else if (name == "--screenshot") {
      read.Screenshot = value;
    }
  }
  return read;
}

class ErrorCounter : public LogTarget {
 public:
  // Atomic, so that errors logged on other threads are counted correctly too.
  std::atomic<int> Count = 0;
  void Write(LogLevel level, const std::string&, std::string_view) override {
    if (level >= LogLevel::Error) ++Count;
  }
};

// A signal can interrupt the program anywhere, so the handlers do no more than set this flag,
// which a handler may safely write. EndSignal reads it in ReadEvents and quits the engine from
// there. It is global because a handler can't capture anything.
volatile std::sig_atomic_t wasAskedToEnd = 0;

/// Saves and closes the game when the system terminates it.
class EndSignal : public EngineService {
 public:
  explicit EndSignal(Engine& engine) : _engine(engine) {
    std::signal(SIGTERM, [](int) { wasAskedToEnd = 1; });
    std::signal(SIGINT, [](int) { wasAskedToEnd = 1; });
    // Sent when the terminal that started the game is closed.
    std::signal(SIGHUP, [](int) { wasAskedToEnd = 1; });
  }
  void ReadEvents() override {
    if (wasAskedToEnd) _engine.Quit();
  }

 private:
  Engine& _engine;
};

std::string MakeTemporaryFolder() {
  std::string made = std::filesystem::temp_directory_path() / "scoop-trail-XXXXXX";
  // mkdtemp replaces the six X in the string itself. main deletes the folder at the end.
  if (!mkdtemp(made.data())) throw std::runtime_error("no temporary folder can be made");
  return made;
}

/// Returns a file that the game can't read and would replace, for example after a start as root. Empty if
/// there is none.
std::string FindUnreadable(const std::string& folder) {
  // With an error code, a folder that can't be listed ends the loop instead of throwing, and
  // counts as having no unreadable file. Files in subfolders aren't looked at.
  std::error_code error;
  for (std::filesystem::directory_iterator file(folder, error), end; file != end; file.increment(error)) {
    if (file->is_regular_file(error) && access(file->path().c_str(), R_OK) != 0) return file->path();
  }
  return "";
}

/// Tells the player why the game can't use its save folder. The parameters are keys of texts.
void ShowFolderProblem(const EngineOptions& options, const char* title, const char* message) {
  TextResources::SetFolder(options.DataFolder, options.ExtraDataFolders);
  LocalizationManager texts(LocalizationLoader::DefaultLanguage,
                            std::make_shared<SingleFileJsonLanguageLoader>(LocalizationLoader::BaseFolder));
  texts.SwitchToLanguageIfAvailable(DeviceInformation::Language());
  // Printed before the window is made, so that the message also reaches headless runs and those in
  // which the scene can't be loaded.
  std::fprintf(stderr, "%s\n", texts.Localize(message).c_str());
  if (options.IsHeadless) return;
  Engine engine(options);
  engine.AddService<EndSignal>(engine);
  AddStandardParts(engine);
  AddAppComponents(engine.GetClasses());
  if (!engine.GetScenes().Load("FolderProblemScene")) return;
  auto* okay = engine.FindComponent<ClickyButton>();
  okay->Clicked.ListenForever([&engine] { engine.Quit(); });
  EngineObject* window = okay->Object().Parent();
  LocalizedRichUiText::Show(window->Find("Ribbon/Title")->GetComponent<Label>(), title);
  LocalizedRichUiText::Show(window->Find("Body")->GetComponent<Label>(), message);
  engine.Run();
}

void Play(const Arguments& arguments) {
  if (arguments.Seed) {
    // Seeds both the general random numbers and the levels, before the engine and the first scene
    // exist, so that nothing is drawn from an unseeded generator in between.
    GlobalRandomManager::GetRandom() = Random(*arguments.Seed);
    LevelSceneController::Seeds.emplace(*arguments.Seed);
  }
  Engine engine(arguments.Options);
  engine.AddService<EndSignal>(engine);
  if (arguments.Options.IsHeadless) engine.AddService<LockstepFrames>(engine);
  AddStandardParts(engine);
  // The classes have to be registered before the scene is loaded below, because its templates use
  // them.
  AddAppComponents(engine.GetClasses());
  if constexpr (DeviceInfo::IsDeveloperBuild) {
    DeveloperTools::Add(engine);
    if (!arguments.HasLogLevel) DeveloperTools::RestoreLogLevel(engine);
  }
  if (!arguments.Touches.empty()) {
    const auto touches = TextResources::ReadFile(arguments.Touches);
    // Throws, so that a mistyped name doesn't pass as a run without touches.
    if (!touches) throw std::invalid_argument("there is no file " + arguments.Touches);
    engine.GetInput().Play(*touches);
  }
  std::string scene = arguments.Scene;
  if (scene.empty()) {
    // Headless runs can't ask for consent.
    scene =
        arguments.Options.IsHeadless ? KQConstants::SplashSceneName : GDPRConsentSceneController::SceneName;
  }
  if (!engine.GetScenes().Load(scene)) {
    throw std::invalid_argument("the scene " + scene + " can't be loaded");
  }
  if constexpr (DeviceInfo::IsDeveloperBuild) {
    if (arguments.PlaysItself) DeveloperTools::PlayByItself(engine);
  }
  engine.Run(arguments.Frames);
  // Run has returned by now, so the picture shows the last frame.
  if (arguments.Screenshot.empty()) return;
  if (!engine.GetService<Graphics>()->SaveScreenshot(arguments.Screenshot)) {
    throw std::runtime_error(arguments.Screenshot + " can't be written");
  }
}

/// Replaces this process by a new run of the game, on `NextServer`. Returns only on failure.
void StartAgain(int count, char** texts) {
  std::string option = "--online";  // The last one counts.
  // `words` only points into the strings, so `option` must live until execv. The list ends with a
  // null pointer, as execv demands. A start with "--online A" becomes "--online A --online B",
  // where B wins.
  std::vector<char*> words(texts, texts + count);
  words.insert(words.end(), {option.data(), NextServer.data(), nullptr});
  execv("/proc/self/exe", words.data());
}

}  // namespace

int main(int count, char** texts) {
  // Added before the options are read, so that errors are counted from the beginning.
  const auto errors = std::make_shared<ErrorCounter>();
  LogControl::AddTarget(errors);
  // Stays empty unless this run made a temporary folder. Only this path is deleted at the end,
  // never a folder that the player named.
  std::filesystem::path temporary;
  bool isGood = false;
  try {
    Arguments arguments = Read(count, texts);
    if (arguments.WantsHelp) {
      std::fputs(FullHelp().c_str(), stdout);
      return EXIT_SUCCESS;
    }
    EngineOptions& options = arguments.Options;
    options.TargetFrameRate = KQConstants::TargetFrameRate;
    // Comparing with fresh options tells whether --data was given. Naming the default folder
    // therefore counts as not naming one, and FindData searches.
    if (options.DataFolder == EngineOptions().DataFolder) options.DataFolder = FindData();
    if constexpr (DeviceInfo::IsDeveloperBuild) DeveloperTools::AddData(options);
    options.CacheFolder = HomeFolder("XDG_CACHE_HOME", ".cache", "scoop-trail");
    // Headless frames follow each other as fast as they can, so each advances the game by a fixed
    // sixtieth of a second and not by the time that passed.
    if (options.IsHeadless) options.FixedFrameTime = 1 / 60.0f;
    if (options.PersistentFolder == EngineOptions().PersistentFolder) {
      options.PersistentFolder = HomeFolder("XDG_DATA_HOME", ".local/share", "scoop-trail");
      // Headless runs start as a new player, and don't change the real player's data.
      if (options.IsHeadless) {
        options.PersistentFolder = temporary = MakeTemporaryFolder();
      }
      if (options.PersistentFolder.empty())
        throw std::runtime_error("There is no home folder to save in; --kept names another one");
    } else if (FolderLock::HasForeignFiles(options.PersistentFolder)) {
      // The game would delete the files in a subfolder "dlc" now, and "records" with the player's data.
      throw std::invalid_argument("--kept takes a folder of its own, but " + options.PersistentFolder +
                                  " has other files");
    }
    // Taken before anything in the folder is used, and held until the end of the try block. It is
    // gone before StartAgain runs, so the new process can lock the same folder.
    const FolderLock lock(options.PersistentFolder);
    const std::string unreadable = FindUnreadable(options.PersistentFolder);
    if (lock.IsMine() && unreadable.empty()) {
      Play(arguments);
      // A headless run serves as a test: a logged error makes it fail even if the play reached its
      // end.
      isGood = !options.IsHeadless || errors->Count == 0;
      if (!isGood) std::fprintf(stderr, "%d errors were logged\n", errors->Count.load());
    } else {
      // The window that explains the problem gets a folder of its own and leaves the player's
      // untouched. `isGood` stays false, so the process reports failure.
      options.PersistentFolder = temporary = MakeTemporaryFolder();
      if (unreadable.empty()) {
        ShowFolderProblem(options, "ALREADY_RUNNING_TITLE", "ALREADY_RUNNING_MESSAGE");
      } else {
        std::fprintf(stderr, "%s can't be read.\n", unreadable.c_str());
        ShowFolderProblem(options, "CANT_READ_TITLE", "CANT_READ_MESSAGE");
      }
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  std::error_code error;
  // The error code keeps a failed deletion from throwing here, outside the try block.
  if (!temporary.empty()) std::filesystem::remove_all(temporary, error);
  // Doesn't return on success, so the exit status is then that of the new run. The line below is
  // reached if there is no next server or the start failed.
  if (!NextServer.empty()) StartAgain(count, texts);
  return isGood ? EXIT_SUCCESS : EXIT_FAILURE;
}
