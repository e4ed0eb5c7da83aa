/*
 * Runs the game without a window on a temporary player folder and turns what it logs, together
 * with the results of separate checkers, into errors and warnings. The constructor installs the
 * bundle, attaches the log collector and runs frames until the game is ready. CheckContent then
 * reads the shipped and bundled files through `_files`, which prefers the bundle, and passes each
 * one to the checks for its type. The steps share one collector, and taking its messages empties
 * it. A message therefore belongs to whatever ran since the previous Take, so the order of
 * reading, taking and checking matters.
 */
#include "validation/ContentValidator.h"

#include <unistd.h>

#include <spdlog/fmt/ranges.h>
#include <mutex>
#include <thread>

#include "app/AppComponents.h"
#include "app/content/ContentFiles.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "engine/StandardParts.h"
#include "engine/art/Image.h"
#include "engine/art/PngFault.h"
#include "engine/core/Scenes.h"
#include "engine/platform/DeviceInformation.h"
#include "framework/core/Json.h"
#include "framework/core/LogControl.h"
#include "framework/core/RepeatedKeys.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "level/rules/session/KQSessionProfile.h"
#include "liveops/events/ContentReferences.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/MissionLiveOps.h"
#include "meta/catalogue/WorldProfile.h"
#include "services/content/BundleArchive.h"
#include "services/content/BundleFiles.h"
#include "services/content/ContentFolder.h"
#include "validation/LevelCheck.h"
#include "validation/MessageCheck.h"
#include "validation/RarePieces.h"
#include "validation/SettingsCheck.h"
#include "validation/ShippedFiles.h"
#include "validation/StoreCheck.h"
#include "validation/UsualAmounts.h"
#include "validation/WorldCheck.h"

namespace fs = std::filesystem;

namespace {

// Limits the wait in StartGame in real time, not in game time.
constexpr auto StartTimeout = std::chrono::minutes(2);

EngineOptions OptionsFor(const std::string& dataFolder) {
  EngineOptions options;
  options.DataFolder = dataFolder;
  return options;
}

// Keeps the messages in the order in which they were found, which a set wouldn't.
void AddOnce(std::vector<std::string>& lines, const std::string& line) {
  if (std::ranges::find(lines, line) == lines.end()) lines.push_back(line);
}

// Repeated findings are expected here: CheckFile checks the references of a file once per
// language, and most problems don't depend on the language.
void Add(const std::string& path, const std::vector<ContentReferences::Finding>& findings,
         ContentProblems& problems) {
  for (const auto& finding : findings)
    AddOnce(finding.IsAdvice ? problems.Warnings : problems.Errors, path + ": " + finding.Text);
}

// A missing file counts as one without texts. CheckTexts relies on this for languages that only
// the bundle has.
OrderedMap<std::string, std::string> ReadTexts(const fs::path& file) {
  OrderedMap<std::string, std::string> texts;
  const AnyValue value = ParseJson(TextResources::ReadFile(file).value_or("{}"));
  JsonReader(value).Visit(texts);
  return texts;
}

/// Returns the number of arguments that fill all placeholders of the text, or nothing if one is invalid.
std::optional<size_t> CountArguments(const std::string& text) {
  // Fills the text with 0, 1, 2 and up to 10 arguments until no brace is left. With two different
  // placeholders, one argument still leaves a brace and two clear the text, so the result is 2. A
  // stray brace survives all attempts and gives nothing.
  constexpr size_t limit = 10;
  const Language language("", {{"text", text}});
  for (size_t count = 0; count <= limit; ++count) {
    const auto filled = language.GetTranslation("text", TextArguments(count, AnyValue(1)));
    if (filled->find_first_of("{}") == std::string::npos) return count;
  }
  return std::nullopt;
}

/// english: the shipped texts, which show how many arguments the game passes.
void CheckPlaceholders(const std::string& path, const OrderedMap<std::string, std::string>& texts,
                       const OrderedMap<std::string, std::string>& english, ContentProblems& problems) {
  for (const auto& [key, text] : texts) {
    const auto needed = CountArguments(text);
    const std::string* shipped = english.Find(key);
    // If the English text needs one argument, a translation that needs two is an error, since the
    // game passes one. A translation that needs none is fine. For a key that the English texts
    // lack, only the validity of the placeholders is checked.
    if (!needed) {
      problems.Errors.push_back(
          fmt::format("{}: a placeholder of the text \"{}\" is invalid: \"{}\"", path, key, text));
    } else if (shipped && needed > CountArguments(*shipped)) {
      problems.Errors.push_back(
          fmt::format("{}: the text \"{}\" has a placeholder that the game's English text lacks: \"{}\" "
                      "instead of \"{}\"",
                      path, key, text, *shipped));
    }
  }
}

/// Checks for "EVENT-<event id>-<eight letters or digits>".
bool IsMissionIdOf(const std::string& eventId, const std::string& id) {
  const std::string start = "EVENT-" + eventId + "-";
  // For the event "spring" the start has 13 characters, so the id must have 21, such as
  // EVENT-spring-a1B2c3D4. The size is compared first, so that stepping back 8 characters stays
  // inside the string. The characters are taken as unsigned because isalnum isn't defined for
  // negative values.
  return id.size() == start.size() + 8 && id.starts_with(start) &&
         std::all_of(id.end() - 8, id.end(), [](unsigned char c) { return std::isalnum(c); });
}

}  // namespace

ContentValidator::TemporaryFolder::TemporaryFolder()
    : Path(fs::temp_directory_path() / "content-check-XXXXXX") {
  // mkdtemp replaces the six X in place with a unique ending and creates the folder, so Path holds
  // the real name afterwards.
  if (!mkdtemp(Path.data())) throw std::runtime_error("no temporary folder can be made");
}

ContentValidator::TemporaryFolder::~TemporaryFolder() {
  // With an error code, remove_all doesn't throw for a file that can't be deleted. An exception
  // that leaves a destructor would end the program.
  std::error_code ignored;
  fs::remove_all(Path, ignored);
}

/// Collects the messages that the game logs. Any thread.
class ContentValidator::LogLines : public LogTarget {
 public:
  void Write(LogLevel level, const std::string&, std::string_view text) override {
    std::lock_guard lock(_lock);
    if (level < _lowest) return;
    // A second message names the object's ClassId and place.
    if (text.find(" Json Error:") != std::string_view::npos) return;
    // Some messages end with the whole text of the file.
    AddOnce(_lines, std::string(text.substr(0, text.find("/n("))));
  }
  /// Returns and clears the collected messages. From then on, collects messages of at least this level.
  std::vector<std::string> Take(LogLevel lowest) {
    std::lock_guard lock(_lock);
    _lowest = lowest;
    return std::exchange(_lines, {});
  }

 private:
  std::mutex _lock;
  // Holds until the first Take, so only errors are collected while the game starts.
  LogLevel _lowest = LogLevel::Error;
  std::vector<std::string> _lines;
};

ContentValidator::ContentValidator(const std::string& dataFolder, const fs::path& bundle)
    : ContentValidator(OptionsFor(dataFolder), bundle, nullptr) {}

ContentValidator::ContentValidator(EngineOptions options, const fs::path& bundle, const Preparation& prepare)
    : _options(std::move(options)), _bundle(bundle), _log(std::make_shared<LogLines>()) {
  // The temporary folder is declared before the other members, so its path is already set here. As
  // it is new and empty, no progress or content of an earlier run can affect the result.
  _options.PersistentFolder = _playerFolder.Path;
  _options.IsHeadless = true;
  _options.FixedFrameTime = 1 / 60.0f;
  // The game reads its content while starting, so the bundle has to be in the player's folder
  // before StartGame. The log target is also added before, or the messages of the start would be
  // lost.
  if (!_bundle.empty()) InstallBundle();
  LogControl::SetMinimumLevel(LogLevel::Warn);
  LogControl::AddTarget(_log);
  StartGame(prepare);
}

ContentValidator::~ContentValidator() {
  // The level to restore was read by the member's initializer, before the constructor changed it.
  // After this body the members are destroyed in reverse order: the game goes first and the
  // temporary folder last, so the folder still exists while the game shuts down.
  LogControl::RemoveTarget(_log);
  LogControl::SetMinimumLevel(_minimumLevel);
}

// Packs the files into an archive and takes it through the steps of a downloaded bundle, staging
// and then promotion, instead of copying them to their final place. `_bundled` is filled here and
// stays empty without a bundle, which later checks use to tell the two cases apart.
void ContentValidator::InstallBundle() {
  using Constants = KQConstants::DlcConstants;
  _bundled = ListBundleFiles(_bundle);
  if (_bundled.empty()) throw std::invalid_argument("there is no file in " + _bundle.string());
  std::vector<BundleArchive::File> packed;
  // The archive keeps the relative paths below "Data/", so LiveOps/a.json is packed as
  // Data/LiveOps/a.json.
  for (const std::string& path : _bundled)
    packed.push_back({"Data/" + path, Disk::Local()->Read(_bundle / path)});
  DLCBundle bundle;
  bundle.Name = "Checked";
  bundle.MinVersion = Constants::MinimumSupportedVersion;
  bundle.MaxVersion = Constants::DlcVersion;
  ContentFolder folder(fs::path(_options.PersistentFolder) / Constants::DeviceDlcFolder);
  folder.DeleteInsecureFiles();
  fs::create_directories(folder.StagingFolder());
  BundleArchive::Write(*folder.ArchivePath(bundle), BundleArchive::BuildPassword(), packed);
  folder.Stage(bundle, BundleArchive::BuildPassword(), [] { return false; });
  // The local manifest is empty because nothing was installed in the new folder before, and the
  // offered one names just this bundle.
  DLCManifest local, offered;
  offered.bundles = {bundle};
  folder.Promote(local, offered, {bundle});
}

void ContentValidator::StartGame(const Preparation& prepare) {
  _game = std::make_unique<Engine>(_options);
  AddStandardParts(*_game);
  AddAppComponents(_game->GetClasses());
  if (prepare) prepare(*_game);
  if (!_game->GetScenes().Load(KQConstants::SplashSceneName))
    throw std::runtime_error("the game doesn't start");
  const auto end = std::chrono::steady_clock::now() + StartTimeout;
  // The start is spread over many frames, so they are run here until the game reports that it is
  // ready. The short sleep keeps the loop from using a whole processor core while it waits.
  while (!ApplicationContext::IsGameReady()) {
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("the game doesn't get ready");
    _game->RunFrame();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

ContentProblems ContentValidator::CheckContent() {
  // Sets the errors of the start aside for the end of this method. From here on warnings are
  // collected too, and the checks below treat them as problems.
  const std::vector<std::string> fromStart = _log->Take(LogLevel::Warn);
  ContentProblems problems;
  std::set<std::string> paths;
  // The set merges both lists, so a shipped file that the bundle replaces is checked once, and
  // `_files` then reads the bundle's version.
  for (const std::string& path : ListBundleFiles(_options.DataFolder)) {
    if (path.ends_with(".json") && ContentFiles::CanBeDownloaded(path)) paths.insert(path);
  }
  for (const std::string& path : _bundled) {
    // Files with other names are reported by CheckNames.
    if (!ContentFiles::CanBeDownloaded(path)) continue;
    if (path.ends_with(".json")) {
      paths.insert(path);
      CheckPath(path, problems);
    } else {
      CheckPicture(path, problems);
    }
  }
  CheckNames(problems);
  // Logs inconsistencies between the worlds and their levels.
  ContentFiles::FindUnusable({paths.begin(), paths.end()}, _files);
  // These checkers must exist before the loop over the files, since CheckFile, CheckEvent and
  // CheckLevel use them.
  _levels = std::make_unique<LevelCheck>(_files);
  _settings = std::make_unique<SettingsCheck>(_files);
  _store = std::make_unique<StoreCheck>(_files, _shipped);
  Add(LevelCheck::Presets, _levels->ComparePresets(_shipped), problems);
  // Has to happen before the loop. Otherwise the first CheckFile would take these messages for its
  // own, and wouldn't report its file as unreadable if the game logged nothing about it.
  for (const std::string& line : _log->Take(LogLevel::Warn)) AddOnce(problems.Errors, line);
  // Without this, a second call would find the mission ids of the first one and compare each event
  // with itself.
  _eventsByMission.clear();
  const std::vector<std::string> languages = ListLanguages();
  for (const std::string& path : paths) CheckFile(path, languages, problems);
  CheckTexts(problems);
  WorldCheck::Check(_files, _shipped, _bundled, problems);
  _store->Check(problems);
  CheckAmounts(problems);
  // The start reads the same files, so its messages are only reported if the checks have found nothing.
  if (problems.Errors.empty()) problems.Errors = fromStart;
  return problems;
}

ContentProblems ContentValidator::CheckMessage(const fs::path& file) const {
  std::set<std::string> paths = ListBundleFiles(_options.DataFolder);
  paths.insert(_bundled.begin(), _bundled.end());
  // The ids of the known events are the names of their files without the extension. MessageCheck
  // gets them to compare with the message.
  std::vector<std::string> events;
  for (const fs::path path : paths) {
    if (path.string().starts_with(KQLiveOpsManager::DownloadDirectory) && path.extension() == ".json")
      events.push_back(path.stem());
  }
  ContentProblems problems = MessageCheck::Check(TextResources::ReadFile(file).value_or(""), events, _files);
  // MessageCheck only gets the text, so the name of the file is added here.
  for (auto* messages : {&problems.Errors, &problems.Warnings}) {
    for (std::string& message : *messages) message = file.string() + ": " + message;
  }
  return problems;
}

void ContentValidator::CheckFile(const std::string& path, const std::vector<std::string>& languages,
                                 ContentProblems& problems) {
  const ContentFiles::Reading reading = ContentFiles::Read(path, _files);
  // Taken right after reading, so that the messages are about this file.
  const std::vector<std::string> logged = _log->Take(LogLevel::Warn);
  for (const std::string& line : logged) AddOnce(problems.Errors, line);
  for (const std::string& place : FindRepeatedKeys(_files(path).value_or("")))
    problems.Errors.push_back(path + ": the key is there twice at " + place);
  // The general message is only needed if the game itself logged no reason.
  if (!reading.IsGood && logged.empty()) problems.Errors.push_back(path + ": the game can't read it");
  // A reading with faults can still have content, which is then checked further. Without content
  // there is nothing to check.
  if (!reading.Content) return;
  if (const auto* event = dynamic_cast<const LiveOpsEventProfile*>(reading.Content.get()))
    CheckEvent(path, *event, problems);
  if (const auto level = std::dynamic_pointer_cast<const KQSessionProfile>(reading.Content))
    CheckLevel(path, level, problems);
  if (const auto* entry = dynamic_cast<const KQMiniLevelProfile*>(reading.Content.get()))
    Add(path, _levels->CheckReferences(*entry), problems);
  if (const auto* world = dynamic_cast<const KQWorldProfile*>(reading.Content.get()))
    Add(path, _levels->CheckReferences(*world), problems);
  Add(path, _settings->Check(*reading.Content), problems);
  // Texts are looked up in the current language, so a reference can be good in one language and
  // broken in another. The last language of the list stays active afterwards.
  for (const std::string& language : languages) {
    LocalizationManager::Instance->SwitchToLanguageIfAvailable(language);
    Add(path, ContentReferences::Check(*reading.Content), problems);
  }
}

/// Reports files that games don't download, once for each folder.
void ContentValidator::CheckNames(ContentProblems& problems) const {
  // Three unknown files in one folder give one message: the first by name "and 2 more in its
  // folder".
  std::map<std::string, std::vector<std::string>> unknown;
  for (const std::string& path : _bundled) {
    if (!ContentFiles::CanBeDownloaded(path)) unknown[fs::path(path).parent_path()].push_back(path);
  }
  for (const auto& [folder, files] : unknown) {
    const std::string others =
        files.size() == 1 ? "" : fmt::format(" and {} more in its folder", files.size() - 1);
    problems.Errors.push_back(fmt::format("{}{}: games don't download files of this name (valid: {})",
                                          files[0], others,
                                          fmt::join(ContentFiles::ListDownloadableNames(), ", ")));
  }
}

void ContentValidator::CheckPicture(const std::string& path, ContentProblems& problems) const {
  const std::string bytes = TextResources::ReadFile(_bundle / path).value_or("");
  std::string fault = FindPngFault(bytes);
  // Decoding is only tried if the first test finds nothing, so a more exact reason isn't replaced
  // by this general one.
  if (fault.empty() && !Image::Decode(bytes)) fault = "it is damaged";
  if (!fault.empty()) problems.Errors.push_back(path + ": the picture can't be shown: " + fault);
}

void ContentValidator::CheckAmounts(ContentProblems& problems) const {
  // Learns from the shipped files through `_shipped`, not `_files`. Otherwise a wrong amount in
  // the bundle would itself count as usual. Without a bundle the second loop has nothing to
  // compare.
  UsualAmounts usual;
  for (const std::string& path : ListBundleFiles(_options.DataFolder)) {
    if (!path.starts_with("LiveOps/")) continue;
    if (const auto content = ContentFiles::Read(path, _shipped).Content) usual.Learn(*content);
  }
  for (const std::string& path : _bundled) {
    const auto content = ContentFiles::Read(path, _files).Content;
    if (content) Add(path, usual.FindSlips(*content), problems);
  }
}

/// The game looks for events and texts by the exact path.
void ContentValidator::CheckPath(const std::string& path, ContentProblems& problems) const {
  const std::string name = fs::path(path).stem();
  // An event in a subfolder, such as old/spring.json below the download directory, is an error
  // because the game looks for spring.json directly in it.
  const std::string event = KQLiveOpsManager::DownloadDirectory + name + ".json";
  if (path.starts_with(KQLiveOpsManager::DownloadDirectory) && path != event)
    problems.Errors.push_back(path + ": the game only looks for " + event);
  if (!path.starts_with("Localizations/")) return;
  // Folder and file must both have the language's name: Localizations/English/Main.json fails, as
  // Main isn't a language.
  if (!DeviceInformation::IsLanguage(name) || path != "Localizations/" + name + "/" + name + ".json") {
    problems.Errors.push_back(
        fmt::format("{}: the game only looks for Localizations/<language>/<language>.json "
                    "(valid: {})",
                    path, fmt::join(ListLanguages(), ", ")));
  }
}

void ContentValidator::CheckEvent(const std::string& path, const LiveOpsEventProfile& event,
                                  ContentProblems& problems) {
  const std::string eventId = fs::path(path).stem();
  // Underscores separate the parts of a `LiveOpsEventIdentifier`, so an event id with an underscore is never
  // found.
  if (eventId.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-") != std::string::npos)
    problems.Errors.push_back(path +
                              ": the file's name is the event's id, which may only have small "
                              "letters, digits and hyphens");
  const std::string invalid = event.FindInvalidPart();
  if (!invalid.empty())
    problems.Errors.push_back(path + ": the event can't start, since a needed value is missing at /" +
                              invalid);
  if (IsInBundle(path) && fs::exists(fs::path(_options.DataFolder) / path))
    problems.Warnings.push_back(path + ": replaces the shipped event of this name, also where it is running");
  // Shipped events that have ended aren't reported, and neither is an EndTime of 0.
  const auto timer = event.GetExtension<TimedLiveOpsExtension>(LiveOpsEventIdentifier(""));
  if (IsInBundle(path) && timer && timer->IsPremiumTimer && timer->Type == TimerType::SpecificDate &&
      timer->EndTime != 0 && !timer->IsActive(0))
    problems.Warnings.push_back(path +
                                ": the EndTime is in the past, so the event only starts if its message "
                                "has a later end");
  Add(path, RarePieces::Find(event, _files), problems);
  _store->CheckDuring(event, path, problems);
  const auto mission = event.GetExtension<MissionLiveOpsExtension>(LiveOpsEventIdentifier(""));
  // The remaining checks are about the mission's id, which other kinds of events don't have.
  if (!mission || !mission->EventMission) return;
  const std::string& id = mission->EventMission->UniqueID;
  if (!IsMissionIdOf(eventId, id))
    problems.Errors.push_back(
        fmt::format("{}: the mission's UniqueID \"{}\" needs the form EVENT-{}-<eight "
                    "letters or digits>",
                    path, id, eventId));
  // try_emplace keeps the first file with this id. The files come in sorted order, so the error is
  // reported for the later one and names the earlier one.
  const auto [other, isNew] = _eventsByMission.try_emplace(id, path);
  if (!isNew)
    problems.Errors.push_back(path + ": the mission's UniqueID \"" + id + "\" is also in " + other->second);
}

void ContentValidator::CheckLevel(const std::string& path,
                                  const std::shared_ptr<const KQSessionProfile>& level,
                                  ContentProblems& problems) const {
  LevelCheck::Findings findings = _levels->CheckReferences(*level);
  const auto isError = [](const auto& finding) { return !finding.IsAdvice; };
  // For a level 7.json this is Mini7.json in the same folder.
  const std::string entry = fs::path(path).replace_filename("Mini" + fs::path(path).filename().string());
  // Without a bundle each level is played. With one, only those whose own file, Mini file or
  // presets come from the bundle, since these can differ from the shipped game.
  const bool isChanged =
      _bundled.empty() || IsInBundle(path) || IsInBundle(entry) || IsInBundle(LevelCheck::Presets);
  // A level with a broken reference isn't played, while mere advice doesn't prevent it.
  if (isChanged && std::ranges::none_of(findings, isError)) findings = _levels->Play(level);
  Add(path, findings, problems);
  // What the game logs while a level is played is a warning, unlike messages from reading a file.
  // Taking the messages here also keeps them from being reported for the next file.
  for (const std::string& line : _log->Take(LogLevel::Warn)) AddOnce(problems.Warnings, path + ": " + line);
}

void ContentValidator::CheckTexts(ContentProblems& problems) const {
  const auto english = ReadTexts(fs::path(_options.DataFolder) / "Localizations/English/English.json");
  std::set<std::string> paths;
  for (const std::string& language : ListLanguages())
    paths.insert("Localizations/" + language + "/" + language + ".json");
  // The bundle may add languages.
  std::ranges::copy_if(_bundled, std::inserter(paths, paths.end()),
                       [](const std::string& path) { return path.starts_with("Localizations/"); });
  for (const std::string& path : paths) {
    try {
      const auto texts = ReadTexts((IsInBundle(path) ? _bundle : fs::path(_options.DataFolder)) / path);
      CheckPlaceholders(path, texts, english, problems);
      if (!IsInBundle(path)) continue;
      std::vector<std::string> lost;
      // The bundle's file replaces the shipped one as a whole, so a text that it leaves out is
      // missing in the game. For a language that only the bundle has, the shipped table is empty
      // and nothing can be lost.
      for (const std::string& key : ReadTexts(fs::path(_options.DataFolder) / path).Keys()) {
        if (texts.Get(key).empty()) lost.push_back(key);
      }
      if (lost.empty()) continue;
      problems.Errors.push_back(
          fmt::format("{}: {} of the game's texts are missing or empty, such as \"{}\". Copy the whole file "
                      "from the data folder, then change it",
                      path, lost.size(), lost.front()));
    } catch (const JsonError&) {
      // Already reported by `CheckFile`.
    }
  }
}

std::vector<std::string> ContentValidator::ListLanguages() const {
  std::vector<std::string> languages;
  for (const auto& entry : fs::directory_iterator(fs::path(_options.DataFolder) / "Localizations")) {
    languages.push_back(entry.path().filename());
  }
  // The order of a directory_iterator is unspecified. Sorting gives the same order of checks and
  // messages on each system.
  std::ranges::sort(languages);
  return languages;
}

ContentProblems ContentValidator::CheckShippedFiles(const fs::path& folder) {
  // Discards older messages and ignores warnings from here on, so the second Take returns just the
  // errors of this check. CheckContent has to run before this if the messages of the start matter.
  _log->Take(LogLevel::Error);
  ContentProblems problems = ShippedFiles::Check(*_game, folder);
  const std::vector<std::string> logged = _log->Take(LogLevel::Error);
  problems.Errors.insert(problems.Errors.end(), logged.begin(), logged.end());
  return problems;
}
