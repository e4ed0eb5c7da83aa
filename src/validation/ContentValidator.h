#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>

#include "app/content/ContentFiles.h"
#include "engine/core/Engine.h"
#include "framework/core/LogControl.h"
#include "framework/resources/TextResources.h"
#include "validation/ContentProblems.h"

class KQSessionProfile;
class LevelCheck;
class LiveOpsEventProfile;
class SettingsCheck;
class StoreCheck;

/// Validates content by running the game with it, without a window and as a new player. The game's own code
/// reads all files, and the problems that it logs are reported as errors.
class ContentValidator {
 public:
  /// Adds optional parts to the engine before the first scene, such as the developers' menu.
  using Preparation = std::function<void(Engine& game)>;

  /// Starts the game. bundle: folder with the same layout as the data folder; its files are installed like
  /// downloaded ones. Throws if the game doesn't start.
  explicit ContentValidator(const std::string& dataFolder, const std::filesystem::path& bundle = {});
  ContentValidator(EngineOptions options, const std::filesystem::path& bundle, const Preparation& prepare);
  ~ContentValidator();
  ContentValidator(const ContentValidator&) = delete;

  /// Checks levels, texts, events and settings: the files of the bundle, and the shipped files that it
  /// doesn't replace.
  ContentProblems CheckContent();
  /// Checks a file with a message that starts an event, shipped or in the bundle.
  ContentProblems CheckMessage(const std::filesystem::path& file) const;
  /// Checks the other files of a data folder: templates, rigs, animators and scenes.
  ContentProblems CheckShippedFiles(const std::filesystem::path& folder);

 private:
  class LogLines;
  struct TemporaryFolder {
    TemporaryFolder();
    ~TemporaryFolder();
    std::string Path;
  };

  void InstallBundle();
  void StartGame(const Preparation& prepare);
  void CheckFile(const std::string& path, const std::vector<std::string>& languages,
                 ContentProblems& problems);
  void CheckNames(ContentProblems& problems) const;
  void CheckPicture(const std::string& path, ContentProblems& problems) const;
  void CheckPath(const std::string& path, ContentProblems& problems) const;
  void CheckEvent(const std::string& path, const LiveOpsEventProfile& event, ContentProblems& problems);
  void CheckLevel(const std::string& path, const std::shared_ptr<const KQSessionProfile>& level,
                  ContentProblems& problems) const;
  void CheckTexts(ContentProblems& problems) const;
  void CheckAmounts(ContentProblems& problems) const;
  std::vector<std::string> ListLanguages() const;
  bool IsInBundle(const std::string& path) const { return _bundled.contains(path); }

  const TemporaryFolder _playerFolder;
  EngineOptions _options;
  std::filesystem::path _bundle;
  /// Paths of the bundle's files, relative to its folder.
  std::set<std::string> _bundled;
  const ContentFiles::Source _shipped = [this](const std::string& path) {
    return TextResources::ReadFile(std::filesystem::path(_options.DataFolder) / path);
  };
  /// The bundle's files, and the shipped ones that it doesn't replace.
  const ContentFiles::Source _files = [this](const std::string& path) {
    return IsInBundle(path) ? TextResources::ReadFile(_bundle / path) : _shipped(path);
  };
  /// Event files by the id of their mission. Progress is counted by this id, so two events must not share
  /// one.
  std::map<std::string, std::string> _eventsByMission;
  std::unique_ptr<LevelCheck> _levels;
  std::unique_ptr<SettingsCheck> _settings;
  std::unique_ptr<StoreCheck> _store;
  std::shared_ptr<LogLines> _log;
  const LogLevel _minimumLevel = LogControl::MinimumLevel();
  std::unique_ptr<Engine> _game;
};
