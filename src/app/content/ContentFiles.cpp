/*
 * Knows how each kind of content file is read, and finds the downloaded files that can't be used.
 * The table Kinds connects the start of a path with a reader, and ContentFiles::Read fetches the
 * text from a Source and passes it on. FindUnusable checks a download in two stages: each file by
 * itself, then the catalogue of universe, worlds and levels as a whole. As soon as a file is
 * rejected, lookups fall back to its shipped version, so the remaining checks see the mixture that
 * the game would use.
 */
#include "app/content/ContentFiles.h"

#include <filesystem>

#include "app/start/KQLiveOpsVariableParser.h"
#include "context/KQConstants.h"
#include "framework/analytics/AnalyticsEventServiceProfile.h"
#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/core/Log.h"
#include "framework/profiles/ReadingFile.h"
#include "framework/resources/TextResources.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "meta/catalogue/UniverseProfile.h"
#include "presentation/skeletons/SpineInformation.h"
#include "ui/map/RoadPlaces.h"

namespace {

const Logger logger("Content");
using Reading = ContentFiles::Reading;
using Source = ContentFiles::Source;

constexpr const char* Events = "LiveOps/Actions/";
constexpr const char* Levels = "Universes/Levels/";

std::string FileName(const std::string& path) {
  // "LiveOps/Defaults/Shop.json" gives "Shop".
  return std::filesystem::path(path).stem();
}

template <class T>
Reading ReadObject(const std::string&, const std::string& text, const Source&) {
  const auto object = ProfileParser::ImportProfile<T>(text);
  return {object != nullptr, object};
}

Reading ReadTexts(const std::string&, const std::string& text, const Source&) {
  // Only checks the texts. The content is null even if they are good, so callers must ask IsGood
  // and not the pointer.
  return {ProfileParser::ImportProfile<OrderedMap<std::string, std::string>>(text) != nullptr, nullptr};
}

Reading ReadDefaults(const std::string& path, const std::string& text, const Source&) {
  static const KQLiveOpsVariableParser parser;
  for (const std::string& key : parser.ContentKeys()) {
    // The file name is made from the key, so the key is found by trying each one until its file
    // name fits.
    if (LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(key) != FileName(path)) continue;
    const auto profile = parser.ImportContentForKey(key, text);
    if (profile && !profile->IsValid()) logger.Error("{}: a value is missing or makes no sense", path);
    // An invalid profile is still returned as content, with IsGood false.
    return {profile && profile->IsValid(), profile};
  }
  logger.Error("{}: there is no content key of that name", path);
  return {};
}

Reading ReadLevel(const std::string& path, const std::string& text, const Source& files) {
  // A level can't be read without the setup in its entry: "Level_7.json" needs "MiniLevel_7.json"
  // in the same folder. Both come from the same Source, so a downloaded entry is used where there
  // is one.
  const std::string entryPath = std::string(Levels) + "Mini" + FileName(path) + ".json";
  const auto entryText = files(entryPath);
  const auto entry = entryText ? ProfileParser::ImportProfile<MiniLevelProfile>(*entryText) : nullptr;
  if (!entry || !entry->Setup) {
    logger.Error("{}: its {} is missing or can't be read", path, entryPath);
    return {};
  }
  const auto level = KQLevelProfileParser::Instance().ImportLevel(entry->Setup, text);
  return {level != nullptr, level};
}

Reading ReadPresets(const std::string&, const std::string& text, const Source&) {
  const auto presets = KQGlobalProfileParser().Import(text);
  return {presets != nullptr, presets};
}

struct FileKind {
  /// Start of the path.
  std::string_view Start;
  Reading (*Read)(const std::string& path, const std::string& text, const Source& files);
};

// The first matching start wins. No start here is the beginning of another, so the order doesn't
// matter; a new one that overlaps would have to stand before the shorter one.
constexpr FileKind Kinds[] = {
    {"Localizations/", ReadTexts},
    {"LiveOps/AnalyticsEventService", ReadObject<AnalyticsEventServiceProfile>},
    {"LiveOps/Defaults/", ReadDefaults},
    {Events, ReadObject<LiveOpsEventProfile>},
    {"Universes/UniverseKey", ReadObject<UniverseKey>},
    {"Universes/Universe_", ReadObject<UniverseProfile>},
    {"Universes/World_", ReadObject<WorldProfile>},
    {"Universes/Levels/MiniLevel_", ReadObject<MiniLevelProfile>},
    {"Universes/Levels/Level_", ReadLevel},
    {"Presets/", ReadPresets},
    {"animations/", ReadObject<GroupedSpineInformation>},
};

const FileKind* FindKind(const std::string& path) {
  if (!path.ends_with(".json")) return nullptr;
  const auto* kind =
      std::ranges::find_if(Kinds, [&](const FileKind& one) { return path.starts_with(one.Start); });
  return kind == std::end(Kinds) ? nullptr : kind;
}

std::optional<std::string> LoadShipped(const std::string& path) {
  // Resources are named without their extension: "Presets/A.json" is loaded as "Data/Presets/A".
  return TextResources::Load("Data/" + path.substr(0, path.rfind('.')));
}

/// Rejects downloaded files until the rest is consistent with the shipped ones.
class DownloadCheck {
 public:
  DownloadCheck(const std::vector<std::string>& paths, const Source& downloaded)
      : _left(paths.begin(), paths.end()), _downloaded(downloaded) {}

  std::set<std::string> FindUnusable() {
    // Goes through a copy, because Reject removes paths from `_left`. A path that was already
    // rejected as a partner is read in its shipped version here.
    for (const std::string& path : std::set(_left)) {
      if (!FindKind(path) || CanBeRead(path)) continue;
      // Invalid events without a shipped version aren't rejected: nothing can replace them, and their reader
      // reports the error.
      if (path.starts_with(Events) && !LoadShipped(path)) continue;
      // The reader has logged the reason.
      Reject(path);
      RejectPartner(path);
    }
    // Each rejection brings back a shipped file and can change the result for others, so the check
    // starts anew. It ends because every successful pass takes one path out of the finite set
    // `_left`.
    while (RejectOneCatalogueFile()) {
    }
    // Moves the result out, so the object is good for one call.
    return std::move(_unusable);
  }

 private:
  bool CanBeRead(const std::string& path) const {
    if (!ContentFiles::Read(path, _files).IsGood) return false;
    const std::string entry = std::string(Levels) + "MiniLevel_";
    if (!path.starts_with(entry)) return true;
    // The shipped level must be readable in the mode defined by the downloaded entry. A downloaded level is
    // checked separately.
    const std::string level = std::string(Levels) + "Level_" + path.substr(entry.size());
    return _left.contains(level) || ContentFiles::Read(level, _files).IsGood;
  }
  bool Exists(const std::string& path) const {
    return _left.contains(path) || std::filesystem::exists(TextResources::PathOf(path));
  }
  /// Returns false if the file wasn't downloaded.
  bool Reject(const std::string& path, const std::string& reason = "") {
    // Callers rely on this result: it ends the loop over the catalogue and lets them try another
    // file to reject.
    if (_left.erase(path) == 0) return false;
    if (!reason.empty()) logger.Error("{}: {}", path, reason);
    logger.Info("{}: the downloaded file isn't used", path);
    _unusable.insert(path);
    return true;
  }
  /// A level and its catalogue entry must have the same version.
  void RejectPartner(const std::string& path) {
    // The minimum keeps substr from throwing for paths shorter than the folder's name.
    const std::string folder = Levels, name = path.substr(std::min(folder.size(), path.size()));
    if (!path.starts_with(folder)) return;
    // "MiniLevel_7.json" leads to "Level_7.json" and the other way round. Nothing happens if the
    // partner wasn't downloaded.
    Reject(folder + (name.starts_with("Mini") ? name.substr(4) : "Mini" + name));
  }
  template <class T>
  std::shared_ptr<const T> ReadAs(const std::string& path) const {
    // Null if the file can't be read or holds another type.
    return std::dynamic_pointer_cast<const T>(ContentFiles::Read(path, _files).Content);
  }

  /// Returns false if no file was rejected.
  bool RejectOneCatalogueFile() {
    const std::string universePath =
        std::string("Universes/Universe_") + KQConstants::MAIN_UNIVERSE_KEY + ".json";
    const auto universe = ReadAs<UniverseProfile>(universePath);
    // After a downloaded universe is rejected, the next pass reads the shipped one. If that can't
    // be read either, false ends the check.
    if (!universe) return Reject(universePath);
    // Shared by all worlds, so that a level that occurs in two of them is found too.
    std::set<std::string> levels;
    int number = 0;
    for (const std::string& id : universe->WorldUniqueIds) {
      const std::string path = "Universes/World_" + id + ".json";
      const auto world = ReadAs<KQWorldProfile>(path);
      // Worlds are counted from 1. The number doesn't advance for a missing world, but then the
      // loop is left anyway.
      const std::string fault = world ? FindFault(*world, ++number, levels) : "the world is missing";
      if (fault.empty()) continue;
      // Shipped worlds can't be rejected; the downloaded list of worlds is rejected instead.
      return Reject(path, fault) || Reject(universePath, path + " doesn't fit there: " + fault);
    }
    return false;
  }
  std::string FindFault(const KQWorldProfile& world, int number, std::set<std::string>& levels) const {
    for (const auto& node : world.GetAllNodes()) {
      for (const std::string& id : node->GetUniqueIds()) {
        // insert reports false in `second` if the id was already in the set.
        if (!levels.insert(id).second) return "the level " + id + " is there twice";
        for (const char* prefix : {"Level_", "MiniLevel_"}) {
          const std::string path = Levels + (prefix + id) + ".json";
          if (!Exists(path)) return "there is no " + path;
        }
      }
    }
    const auto places = RoadPlaces::OfWorld(number);
    // A world without known road places passes. Otherwise both counts must fit: 18 nodes and 2
    // shops fit a road with 20 and 2 places, but 3 shops don't.
    if (!places || (world.Nodes.size() <= places->Nodes && world.Shops.size() <= places->Shops)) return "";
    return fmt::format("it has {} levels and gates and {} shops, but its road has places for {} and {}",
                       world.Nodes.size(), world.Shops.size(), places->Nodes, places->Shops);
  }

  /// Downloaded files that haven't been rejected.
  std::set<std::string> _left;
  std::set<std::string> _unusable;
  // Only a reference, so the caller's Source must outlive the check.
  const Source& _downloaded;
  // Decides at each call, so a rejection takes effect at once. The function captures `this`, so
  // the object must not be copied or moved.
  const Source _files = [this](const std::string& path) {
    return _left.contains(path) ? _downloaded(path) : LoadShipped(path);
  };
};

}  // namespace

bool ContentFiles::CanBeDownloaded(const std::string& path) {
  // Pictures of events have no reader in Kinds, so they are allowed separately. FindUnusable skips
  // them.
  return FindKind(path) || (path.starts_with(Events) && path.ends_with(".png"));
}

std::vector<std::string> ContentFiles::ListDownloadableNames() {
  std::vector<std::string> names;
  for (const FileKind& kind : Kinds) names.push_back(std::string(kind.Start) + "*.json");
  names.push_back(std::string(Events) + "*.png");
  return names;
}

Reading ContentFiles::Read(const std::string& path, const Source& files) {
  const ReadingFile name(path);
  const FileKind* kind = FindKind(path);
  // The source isn't asked for paths of an unknown kind.
  const auto text = kind ? files(path) : std::nullopt;
  return text ? kind->Read(path, *text, files) : Reading();
}

std::set<std::string> ContentFiles::FindUnusable(const std::vector<std::string>& paths,
                                                 const Source& downloaded) {
  return DownloadCheck(paths, downloaded).FindUnusable();
}
