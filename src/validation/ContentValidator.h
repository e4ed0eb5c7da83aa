#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>

#include "engine/core/Engine.h"
#include "framework/core/LogControl.h"
#include "validation/ContentProblems.h"

class LiveOpsEventProfile;

/// Validates what designers write by running the game with it, without a window and as a new player: all
/// files are read by the code that reads them in the game, and every warning that it logs is an error here.
class ContentValidator {
 public:
  /// Adds what another program has, such as the developers' menu.
  using Preparation = std::function<void(Engine& game)>;

  /// Starts the game. A bundle is a folder laid out as the data folder; its files are installed as if they
  /// had been downloaded. Throws when the game doesn't start.
  explicit ContentValidator(const std::string& dataFolder, const std::filesystem::path& bundle = {});
  ContentValidator(EngineOptions options, const std::filesystem::path& bundle, const Preparation& prepare);
  ~ContentValidator();
  ContentValidator(const ContentValidator&) = delete;

  /// Levels, texts, events and settings: those of the bundle, together with the shipped ones that it leaves
  /// as they are.
  ContentProblems CheckContent();
  /// The other files of a data folder: templates, rigs, animators, scenes.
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
  void CheckEvent(const std::string& path, const LiveOpsEventProfile& event, ContentProblems& problems);
  void CheckTexts(ContentProblems& problems) const;
  /// A content file, of the bundle or as shipped.
  std::optional<std::string> Load(const std::string& path) const;
  std::vector<std::string> ListLanguages() const;
  bool IsInBundle(const std::string& path) const { return _bundled.contains(path); }

  const TemporaryFolder _playerFolder;
  EngineOptions _options;
  std::filesystem::path _bundle;
  /// The paths of its files, relative to it.
  std::set<std::string> _bundled;
  /// Progress is counted by the mission's id, so no two events may share one.
  std::map<std::string, std::string> _eventsByMission;
  std::shared_ptr<LogLines> _log;
  const LogLevel _minimumLevel = LogControl::MinimumLevel();
  std::unique_ptr<Engine> _game;
};
