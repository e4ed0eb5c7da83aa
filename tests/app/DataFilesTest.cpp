#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <regex>
#include <thread>

#include "LogLines.h"
#include "app/AppComponents.h"
#include "app/start/KQLiveOpsVariableParser.h"
#include "context/ApplicationContext.h"
#include "debug/DeveloperTools.h"
#include "engine/StandardParts.h"
#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Sprite.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "engine/skeleton/SkeletonData.h"
#include "framework/analytics/AnalyticsEventServiceProfile.h"
#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/content/LiveOpsVariableProfile.h"
#include "framework/resources/TextResources.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/view/vfx/AudioConstantsAccessor.h"
#include "meta/catalogue/UniverseLoader.h"
#include "meta/catalogue/UniverseProfile.h"
#include "meta/catalogue/WorldProfile.h"
#include "presentation/skeletons/SpineAnimationContent.h"
#include "presentation/skeletons/SpineInformation.h"

namespace {

/// Every key of a file has to come out again when the object read from it is written: what doesn't was
/// misspelt, or belongs to nothing.
void ExpectKept(const AnyValue& file, const AnyValue& written, const std::string& place) {
  if (const auto* list = file.As<AnyValue::List>()) {
    const auto* other = written.As<AnyValue::List>();
    ASSERT_TRUE(other && other->size() == list->size()) << place;
    for (size_t i = 0; i < list->size(); ++i) {
      ExpectKept((*list)[i], (*other)[i], place + "/" + std::to_string(i));
    }
  } else if (const auto* members = file.As<AnyValue::Map>()) {
    const auto* other = written.As<AnyValue::Map>();
    ASSERT_TRUE(other) << place << " was not read";
    for (const auto& [key, value] : *members) {
      const AnyValue* kept = other->Find(key);
      if (kept) {
        ExpectKept(value, *kept, place + "/" + key);
      } else {
        EXPECT_TRUE(value.IsNone()) << place << ": unknown key " << key;
      }
    }
  }
}

template <class T>
void CheckProfile(const std::string& name, const std::string& text, const std::shared_ptr<T>& profile) {
  ASSERT_TRUE(profile) << name;
  ExpectKept(ParseJson(text), ParseJson(ProfileParser::ExportProfile(*profile, true)), name);
}

template <class T>
void CheckProfile(const std::string& name, const std::string& text) {
  CheckProfile(name, text, ProfileParser::ImportProfile<T>(text));
}

std::string ReadLevelFile(const std::string& name) {
  return TextResources::Load("Data/Universes/Levels/" + name).value_or("");
}

void CheckWorld(const std::string& name, const std::string& text) {
  CheckProfile<WorldProfile>(name, text);
  for (const auto& node : ProfileParser::ImportProfile<WorldProfile>(text)->GetAllNodes()) {
    for (const std::string& id : node->GetUniqueIds()) {
      for (const char* prefix : {"MiniLevel_", "Level_"}) {
        EXPECT_NE(ReadLevelFile(prefix + id), "") << name << " needs " << prefix << id;
      }
    }
  }
}

void CheckLevel(const std::string& name, const std::string& text) {
  const std::string file = std::filesystem::path(name).stem();
  const auto mini = ProfileParser::ImportProfile<MiniLevelProfile>(ReadLevelFile("Mini" + file));
  ASSERT_TRUE(mini) << "there is no Mini" << file;
  CheckProfile(name, text, KQLevelProfileParser::Instance().ImportLevel(mini->Setup, text));
}

void CheckPresets(const std::string& name, const std::string& text) {
  CheckProfile(name, text, KQGlobalProfileParser().Import(text));
}

void CheckDefaults(const std::string& name, const std::string& text) {
  CheckProfile<LiveOpsVariableProfile>(name, text);
  const std::string file = std::filesystem::path(name).stem();
  EXPECT_TRUE(std::ranges::any_of(KQLiveOpsVariableParser().ContentKeys(),
                                  [&](const std::string& key) {
                                    return LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(key) ==
                                           file;
                                  }))
      << name << " has the name of no key";
}

/// Made below an inactive object, a template finds all it refers to but does nothing yet.
void CheckTemplate(const std::string& name, const std::string& text) {
  // As the game names them.
  const auto made = ObjectTemplate::Parse(Engine::Current(), name.substr(0, name.rfind('.')), text);
  ASSERT_TRUE(made) << name;
  EngineObject& hidden = Engine::Current().Create("Hidden");
  hidden.SetActive(false);
  made->Instantiate(&hidden);
  hidden.DestroyNow();
}

void CheckAnimator(const std::string& name, const std::string& text) {
  EXPECT_TRUE(AnimatorData::Parse(name, text));
}

void CheckRig(const std::string& name, const std::string& text) {
  const auto rig = SkeletonData::Parse(text, name);
  ASSERT_TRUE(rig) << name;
  for (const auto& [skin, slots] : rig->Skins) {
    for (const auto& slot : slots) {
      for (const auto& [drawing, shown] : slot) {
        EXPECT_TRUE(shown.Sprite.empty() || Engine::Current().GetResources().Find<Sprite>(shown.Sprite))
            << name << ": there is no sprite " << shown.Sprite;
      }
    }
  }
}

struct FileKind {
  /// How the path below the data folder begins.
  std::string_view Start;
  void (*Check)(const std::string& name, const std::string& text);
};

/// Files of no kind listed here only have to be JSON.
constexpr FileKind Kinds[] = {
    {"Localizations/", CheckProfile<OrderedMap<std::string, std::string>>},
    {"LiveOps/AnalyticsEventService", CheckProfile<AnalyticsEventServiceProfile>},
    {"LiveOps/Defaults/", CheckDefaults},
    {"Universes/UniverseKey", CheckProfile<UniverseKey>},
    {"Universes/Universe_", CheckProfile<UniverseProfile>},
    {"Universes/World_", CheckWorld},
    {"Universes/Levels/MiniLevel_", CheckProfile<MiniLevelProfile>},
    {"Universes/Levels/Level_", CheckLevel},
    {"Presets/", CheckPresets},
    {"animations/", CheckProfile<GroupedSpineInformation>},
    {"animators/", CheckAnimator},
    {"rigs/", CheckRig},
    {"scenes/", CheckTemplate},
    {"templates/", CheckTemplate},
};

/// The keys that the animations of a kind of things ask for.
void AddKeys(const std::string& animations, std::vector<std::string>& keys) {
  EngineObject& hidden = Engine::Current().Create("Hidden");
  hidden.SetActive(false);
  const auto made = Engine::Current().GetResources().Load<ObjectTemplate>(animations);
  ASSERT_TRUE(made) << animations;
  auto* content = made->Instantiate(&hidden).GetComponent<SpineAnimationContent>();
  ASSERT_TRUE(content) << animations;
  for (const auto& more : {content->GetAudioOptions(), content->GetVfxOptions()}) {
    keys.insert(keys.end(), more.begin(), more.end());
  }
  hidden.DestroyNow();
}

/// Whatever is asked for by its key, by the code or by an animation, is heard; effects are also seen.
void CheckKeys(const std::filesystem::path& folder) {
  std::vector<std::string> keys = AudioConstantsAccessor().GetAudioOptions();
  // Nothing shows these two.
  std::erase(keys, VFXConstants::VFX_MatchPop);
  std::erase(keys, VFXConstants::VFX_Sparkles);
  AddKeys("level/element-animations", keys);
  AddKeys("level/character-animations", keys);
  const std::string sounds =
      TextResources::ReadFile(folder / "templates/audio/game-sounds.json").value_or("");
  const std::string effects = TextResources::ReadFile(folder / "templates/level/effects.json").value_or("");
  for (const std::string& key : keys) {
    EXPECT_NE(sounds.find('"' + key + '"'), std::string::npos) << key << " has no sound";
    if (!key.starts_with("vfx_")) continue;
    EXPECT_NE(effects.find('"' + key + '"'), std::string::npos) << key << " has no effect";
  }
  // Sounds of one skin are asked for by animations only.
  static const std::regex ofSkin(R"re("(anim_[^"_]*:[^"]*)")re");
  for (std::sregex_iterator row(sounds.begin(), sounds.end(), ofSkin), end; row != end; ++row) {
    EXPECT_TRUE(std::ranges::count(keys, (*row)[1].str())) << (*row)[1] << " is a sound of no animation";
  }
}

void CheckFile(const std::string& name, const std::string& text) {
  const auto* kind =
      std::ranges::find_if(Kinds, [&](const FileKind& kind) { return name.starts_with(kind.Start); });
  try {
    if (kind == std::end(Kinds)) {
      ParseJson(text);
    } else {
      kind->Check(name, text);
    }
  } catch (const std::exception& error) {
    ADD_FAILURE() << name << ": " << error.what();
  }
}

/// Reads every file as what the game takes it for. A missing picture, sound or template, an unknown key and
/// an unknown component are errors.
void CheckFiles(bool isForDevelopers) {
  const auto log = std::make_shared<LogLines>();
  LogControl::AddTarget(log);
  EngineOptions options;
  options.DataFolder = GAME_SOURCE_FOLDER "/data";
  options.PersistentFolder = testing::TempDir();
  options.FixedFrameTime = 1 / 60.0f;
  options.IsHeadless = true;
  if (isForDevelopers) DeveloperTools::AddData(options);
  Engine engine(options);
  AddStandardParts(engine);
  AddAppComponents(engine.GetClasses());
  if (isForDevelopers) DeveloperTools::Add(engine);
  // The game's start registers the profile classes.
  ASSERT_TRUE(engine.GetScenes().Load("SplashScene"));
  for (int i = 0; i < 60000 && !ApplicationContext::IsGameReady(); ++i) {
    engine.RunFrame();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ASSERT_TRUE(ApplicationContext::IsGameReady());
  EXPECT_NE(engine.GetDevice().GetVersion(), "0.0.0") << "the shipped version is not found";

  const std::filesystem::path folder = isForDevelopers ? options.ExtraDataFolders.back() : options.DataFolder;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".json") continue;
    CheckFile(entry.path().lexically_relative(folder), TextResources::ReadFile(entry.path()).value_or(""));
  }
  if (!isForDevelopers) CheckKeys(folder);
  for (const std::string& line : log->Lines) ADD_FAILURE() << line;
  LogControl::RemoveTarget(log);
}

}  // namespace

TEST(DataFiles, AreUnderstoodToTheLastKey) {
  CheckFiles(false);
}

TEST(DataFiles, OfDevelopersAreToo) {
  CheckFiles(true);
}
