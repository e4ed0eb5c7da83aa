/*
 * Walks the data folder, reads its JSON files and collects problems as text instead of stopping at
 * the first one. The start of a file's path picks the check: parse it, build it under a hidden
 * object, or look up the sprites it names. A second pass then compares the keys used by code and
 * animations with the sounds and effects. That pass loads animation templates through the game's
 * resources, so the engine must be running with them available.
 */
#include "validation/ShippedFiles.h"

#include <algorithm>

#include "app/content/ContentFiles.h"
#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Sprite.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "engine/skeleton/SkeletonData.h"
#include "framework/core/Json.h"
#include "framework/resources/TextResources.h"
#include "level/view/vfx/AudioConstantsAccessor.h"
#include "presentation/skeletons/SpineAnimationContent.h"

namespace {

using Errors = std::vector<std::string>;

/// An inactive object. Objects created below it resolve their references, but don't run.
class HiddenObject {
 public:
  explicit HiddenObject(Engine& game) : _object(game.Create("Hidden")) { _object.SetActive(false); }
  ~HiddenObject() { _object.DestroyNow(); }
  EngineObject* Get() { return &_object; }

 private:
  // Must stay valid until the destructor, which destroys it together with everything created below
  // it.
  EngineObject& _object;
};

void CheckTemplate(Engine& game, const std::string& path, const std::string& text, Errors& errors) {
  // Drops the extension: "scenes/a.json" is parsed under the name "scenes/a".
  const auto made = ObjectTemplate::Parse(game, path.substr(0, path.rfind('.')), text);
  if (!made) return errors.push_back(path + ": the template can't be read");
  HiddenObject hidden(game);
  // The result isn't needed. If building throws, CheckFile reports it, and the hidden object is
  // still destroyed on the way out.
  made->Instantiate(hidden.Get());
}

// The engine is unused, but the signature has to match FileKind::Check.
void CheckAnimator(Engine&, const std::string& path, const std::string& text, Errors& errors) {
  if (!AnimatorData::Parse(path, text)) errors.push_back(path + ": the animator can't be read");
}

void CheckRig(Engine& game, const std::string& path, const std::string& text, Errors& errors) {
  const auto rig = SkeletonData::Parse(text, path);
  if (!rig) return errors.push_back(path + ": the rig can't be read");
  for (const auto& [skin, slots] : rig->Skins) {
    for (const auto& slot : slots) {
      for (const auto& [drawing, shown] : slot) {
        // An empty sprite name is accepted. A missing sprite is reported once for each place that
        // shows it.
        if (!shown.Sprite.empty() && !game.GetResources().Find<Sprite>(shown.Sprite))
          errors.push_back(path + ": there is no sprite " + shown.Sprite);
      }
    }
  }
}

struct FileKind {
  /// Start of the path, relative to the data folder.
  std::string_view Start;
  void (*Check)(Engine& game, const std::string& path, const std::string& text, Errors& errors);
};

/// All other files only have to be valid JSON.
constexpr FileKind Kinds[] = {
    {"animators/", CheckAnimator},
    {"rigs/", CheckRig},
    {"scenes/", CheckTemplate},
    {"templates/", CheckTemplate},
};

void CheckFile(Engine& game, const std::string& path, const std::string& text, Errors& errors) {
  // The starts end in a slash, so "rigs-old/a.json" isn't taken for a rig.
  const auto* kind =
      std::ranges::find_if(Kinds, [&](const FileKind& one) { return path.starts_with(one.Start); });
  try {
    // The cast gives both branches the type void. The parsed JSON is dropped, as only an exception
    // matters here.
    kind == std::end(Kinds) ? static_cast<void>(ParseJson(text)) : kind->Check(game, path, text, errors);
  } catch (const std::exception& error) {
    // Caught per file, so that one broken file doesn't end the walk.
    errors.push_back(path + ": " + error.what());
  }
}

/// Adds the keys of all sounds and effects that these animations use.
void AddKeys(Engine& game, const std::string& animations, std::vector<std::string>& keys, Errors& errors) {
  // Has to outlive the use of content, which belongs to an object below it. The keys are copied
  // out before it goes.
  HiddenObject hidden(game);
  const auto made = game.GetResources().Load<ObjectTemplate>(animations);
  auto* content = made ? made->Instantiate(hidden.Get()).GetComponent<SpineAnimationContent>() : nullptr;
  if (!content) return errors.push_back(animations + ": there are no animations");
  for (const auto& more : {content->GetAudioOptions(), content->GetVfxOptions()}) {
    keys.insert(keys.end(), more.begin(), more.end());
  }
}

/// Checks the keys used by the code and by animations: each needs a sound, and keys of effects also need an
/// effect.
void CheckKeys(Engine& game, const std::filesystem::path& folder, const std::string& sounds, Errors& errors) {
  std::vector<std::string> keys = AudioConstantsAccessor().GetAudioOptions();
  // These two effects aren't used.
  std::erase(keys, VFXConstants::VFX_MatchPop);
  std::erase(keys, VFXConstants::VFX_Sparkles);
  // Added after the two removals, so an animation that uses one of those effects still gets it
  // checked.
  AddKeys(game, "level/element-animations", keys, errors);
  AddKeys(game, "level/character-animations", keys, errors);
  // If the file can't be read, the text is empty and each "vfx_" key is reported.
  const std::string effects = TextResources::ReadFile(folder / "templates/level/effects.json").value_or("");
  for (const std::string& key : keys) {
    // Searches the raw text. The quotes make it match whole strings only, so "vfx_A" isn't found
    // inside "vfx_AB".
    if (sounds.find('"' + key + '"') == std::string::npos) errors.push_back(key + " has no sound");
    if (key.starts_with("vfx_") && effects.find('"' + key + '"') == std::string::npos)
      errors.push_back(key + " has no effect");
  }
  // Sounds for a skin, such as "anim_:lock_Clear", are only used by animations, so each must belong to one.
  constexpr std::string_view start = "\"anim_";
  for (size_t at = sounds.find(start); at != sounds.npos; at = sounds.find(start, at + 1)) {
    const std::string key = sounds.substr(at + 1, sounds.find('"', at + 1) - at - 1);
    // Starts right after "anim_", at index 5. In "anim_:lock_Clear" a colon comes first, so the
    // key is checked; in "anim_gem_Clear" it's an underscore, so the key is skipped.
    const size_t skin = key.find_first_of("_:", start.size() - 1);
    if (skin == key.npos || key[skin] != ':') continue;
    if (std::ranges::find(keys, key) == keys.end()) errors.push_back(key + " is a sound of no animation");
  }
}

}  // namespace

// Throws if the folder can't be opened, since the walk itself is outside the try block of
// CheckFile.
ContentProblems ShippedFiles::Check(Engine& game, const std::filesystem::path& folder) {
  ContentProblems problems;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    const std::string path = entry.path().lexically_relative(folder);
    if (entry.path().extension() != ".json" || ContentFiles::CanBeDownloaded(path)) continue;
    CheckFile(game, path, TextResources::ReadFile(entry.path()).value_or(""), problems.Errors);
  }
  // Without this file the key checks are skipped, and no error is added here.
  const auto sounds = TextResources::ReadFile(folder / "templates/audio/game-sounds.json");
  if (sounds) CheckKeys(game, folder, *sounds, problems.Errors);
  return problems;
}
