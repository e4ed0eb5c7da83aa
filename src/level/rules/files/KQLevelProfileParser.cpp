/*
 * Reads level text into the profile class that fits its mode, and chooses profile classes for cell
 * and board elements by looking for words in their class ids. The constructor prepares one board
 * factory for each supported pair of mode and push setting, stored under the hash string of its
 * setup. While a level is read, the two element converters consult the session setup, because the
 * same class id can need another profile in another mode. Two smaller parsers handle the shared
 * presets and the player's input events.
 */
#include "level/rules/files/KQLevelProfileParser.h"

#include "framework/core/Log.h"
#include "framework/resources/DebugLoggingUtil.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/cascade/CascadePushExtension.h"
#include "level/match3/cascade/CascadeStep.h"
#include "level/match3/cascade/DropLimiterController.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/match3/hits/PlacementRulesBoardElement.h"
#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/match3/lifecycle/QuitGameInputMechanic.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/elements/GatherGeneratorController.h"
#include "level/rules/files/KQUpdatePackageConvertor.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "level/rules/modes/CollectionSessionProfile.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/modes/GatherModeSessionProfile.h"
#include "level/rules/modes/HarvestModeSessionProfile.h"
#include "level/rules/modes/UnpackingSessionProfile.h"
#include "level/rules/obstacles/ColorEnergizer.h"
#include "level/rules/obstacles/ConveyorBeltController.h"
#include "level/rules/obstacles/FlipperObstacle.h"
#include "level/rules/obstacles/FrostController.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"

namespace {

const Logger logger("KQLevelProfileParser");

// Gives null both for a missing setup and for one of another class, so callers must test the
// result. The pointer does not own the setup.
const KQSessionSetup* AsKQSetup(const std::shared_ptr<const SessionSetup>& setup) {
  return dynamic_cast<const KQSessionSetup*>(setup.get());
}

// Picks the profile class from the class id alone, apart from generators, which also depend on the
// setup.
class KQCellElementConverter : public CellElementConverter {
 public:
  using CellElementConverter::CellElementConverter;
  const char* Name() const override { return "KQCellElementConverter"; }
  std::shared_ptr<CellElementProfile> Create(const DeclaredClass&, const AnyValue::Map& data) const override {
    const std::string classId = TextIn(data, "ClassId");
    const KQSessionSetup* setup = AsKQSetup(SessionSetup);
    // A missing setup counts as push enabled. With push disabled, a generator falls through to the
    // tests below and, if no other word matches, becomes a plain CellElementProfile.
    if (classId.find("cascade-generator") != std::string::npos && (!setup || setup->IsPushEnabled)) {
      return std::make_shared<PushElementProfile>();
    }
    // Matches any part of the id, so the order of the tests decides: an id with both "flipper" and
    // "cannon" becomes a flipper.
    const auto is = [&](const char* part) { return classId.find(part) != std::string::npos; };
    if (is("flipper")) return std::make_shared<FlipperElementProfile>();
    if (is("cannon")) return std::make_shared<LineClearCannonProfile>();
    if (is("energizer")) return std::make_shared<ColorEnergizerProfile>();
    return std::make_shared<CellElementProfile>();
  }
};

// Works like the cell converter: the first word found in the class id decides, and an unmatched id
// gets the plain BoardElementProfile.
class KQBoardElementConverter : public BoardElementConverter {
 public:
  using BoardElementConverter::BoardElementConverter;
  const char* Name() const override { return "KQBoardElementConverter"; }
  std::shared_ptr<BoardElementProfile> Create(const DeclaredClass&,
                                              const AnyValue::Map& data) const override {
    const std::string classId = TextIn(data, "ClassId");
    const auto is = [&](const char* part) { return classId.find(part) != std::string::npos; };
    const KQSessionSetup* setup = AsKQSetup(SessionSetup);
    // The gather mode needs its own controller profile. Without a known setup the ordinary one is
    // used.
    if (is("generator-controller")) {
      if (setup && setup->Id == GatherModeSessionProfile::SessionId)
        return std::make_shared<GatherGeneratorControllerProfile>();
      return std::make_shared<GeneratorControllerProfile>();
    }
    // This does not catch "drop-limiter-controller", because that id does not contain
    // "drop-controller" as one piece.
    if (is("drop-controller")) return std::make_shared<GatherQueueControllerProfile>();
    if (is("placement-rules")) return std::make_shared<PlacementRulesBoardElementProfile>();
    if (is("frost-controller")) return std::make_shared<FrostControllerProfile>();
    if (is("drop-limiter-controller")) return std::make_shared<DropLimiterControllerProfile>();
    if (is("conveyor-belt-controller")) return std::make_shared<ConveyorBeltControllerProfile>();
    return std::make_shared<BoardElementProfile>();
  }
};

/// Converters required by the members of these level profiles.
template <class... Profiles>
ConverterList RequiredConvertersOf() {
  // Makes a temporary default profile of each type just to ask for its list, so the profiles must
  // be default constructible. Lists are joined in the order of the template arguments and
  // duplicates stay: lists of 1 and 2 converters give 3.
  ConverterList all;
  for (const ConverterList& required : {Profiles().RequiredConverters()...})
    all.insert(all.end(), required.begin(), required.end());
  return all;
}

}  // namespace

// A new mode must be added to this list and to MakeProfileWithSessionId, or it has no prepared
// factory or cannot be read.
KQLevelProfileParser::KQLevelProfileParser() {
  for (const char* id : {KQSessionProfile::SessionId, FulfillOrdersSessionProfile::SessionId,
                         CollectionSessionProfile::SessionId, UnpackingSessionProfile::SessionId,
                         GatherModeSessionProfile::SessionId, HarvestModeSessionProfile::SessionId,
                         BossModeSessionProfile::SessionId}) {
    // Seven modes with push off and on would make 14 setups. Gather without push is skipped, which
    // leaves 13. The string_view there makes the comparison one of text, not of pointers.
    for (const bool isPushEnabled : {false, true}) {
      // The gather mode always has push gravity.
      if (!isPushEnabled && std::string_view(id) == GatherModeSessionProfile::SessionId) continue;
      const auto setup = std::make_shared<const KQSessionSetup>(id, isPushEnabled);
      AllSetups.push_back(setup);
      // The setup and its factory share one object. It is const, so the hash used as the key
      // cannot drift from it through this pointer.
      Factories.Set(setup->MakeHashString(), std::make_shared<KQBoardFactory>(setup));
    }
  }
  // Built without a setup, unlike the factories above.
  DefaultFactory = std::make_shared<KQBoardFactory>();
}

// A local static is constructed once, on the first call, even when several threads call at the
// same time.
const KQLevelProfileParser& KQLevelProfileParser::Instance() {
  static const KQLevelProfileParser parser;
  return parser;
}

// Being static, it can be used without constructing the parser and its factories. Each call makes
// a new object, so a caller may change its copy.
std::shared_ptr<KQSessionSetup> KQLevelProfileParser::GetDefaultSessionSetupWithoutInstance() {
  return std::make_shared<KQSessionSetup>(FulfillOrdersSessionProfile::SessionId);
}

// Maps the session id to a concrete profile type. The setup is moved in one branch only, because
// at most one of them runs, and must not be used after the chain.
std::shared_ptr<LevelProfile> KQLevelProfileParser::MakeProfileWithSessionId(
    const std::string& sessionId, std::shared_ptr<const SessionSetup> setup, const std::string& text,
    const ConverterList& converters) const {
  DebugLoggingUtil::ReportTime(logger, "Will Import Level");
  std::shared_ptr<LevelProfile> level;
  if (sessionId == KQSessionProfile::SessionId) {
    level = MakeProfile<KQSessionProfile>(std::move(setup), text, converters);
  } else if (sessionId == FulfillOrdersSessionProfile::SessionId) {
    level = MakeProfile<FulfillOrdersSessionProfile>(std::move(setup), text, converters);
  } else if (sessionId == UnpackingSessionProfile::SessionId) {
    level = MakeProfile<UnpackingSessionProfile>(std::move(setup), text, converters);
  } else if (sessionId == CollectionSessionProfile::SessionId) {
    level = MakeProfile<CollectionSessionProfile>(std::move(setup), text, converters);
  } else if (sessionId == BossModeSessionProfile::SessionId) {
    level = MakeProfile<BossModeSessionProfile>(std::move(setup), text, converters);
  } else if (sessionId == GatherModeSessionProfile::SessionId) {
    level = MakeProfile<GatherModeSessionProfile>(std::move(setup), text, converters);
  } else if (sessionId == HarvestModeSessionProfile::SessionId) {
    level = MakeProfile<HarvestModeSessionProfile>(std::move(setup), text, converters);
  } else {
    logger.Error("the level needs the mode \"{}\", which is unknown", sessionId);
  }
  // In older files the weights of generators have a different meaning.
  if (level) level->UpgradeSchemaVersion();
  // Also reached for an unknown mode, so each start message has its matching end. The result is
  // then null.
  DebugLoggingUtil::ReportTime(logger, "Did Import Level");
  return level;
}

// The setup is copied because the raw pointer gives no hold on its lifetime. A null setup or one
// of another class leads to a factory with a null setup.
std::shared_ptr<BoardFactory> KQLevelProfileParser::MakeDefaultBoardFactory(const SessionSetup* setup) const {
  const auto* known = dynamic_cast<const KQSessionSetup*>(setup);
  return std::make_shared<KQBoardFactory>(known ? std::make_shared<KQSessionSetup>(*known) : nullptr);
}

// Gathers what the members of all seven modes need, whichever mode the level turns out to have.
ConverterList KQLevelProfileParser::MakeSessionProfileConverters() const {
  ConverterList converters =
      RequiredConvertersOf<KQSessionProfile, FulfillOrdersSessionProfile, CollectionSessionProfile,
                           UnpackingSessionProfile, GatherModeSessionProfile, HarvestModeSessionProfile,
                           BossModeSessionProfile>();
  // The last two converters pair a base class with this game's subclass. Code such as AsKQSetup
  // relies on getting the subclass, since its cast gives null for a plain SessionSetup.
  converters.insert(converters.end(),
                    {std::make_shared<CascadeStepConverter>(), std::make_shared<KQUpdatePackageConvertor>(),
                     std::make_shared<CustomSubClassConverter<SessionSetup, KQSessionSetup>>(),
                     std::make_shared<CustomSubClassConverter<LevelAdditions, KQLevelAdditions>>()});
  return converters;
}

// The converter receives the setup of the level being read, which its choice for generators
// depends on.
std::shared_ptr<const CellElementConverter> KQLevelProfileParser::MakeCellElementConverter(
    std::shared_ptr<const SessionSetup> setup) const {
  return std::make_shared<KQCellElementConverter>(std::move(setup));
}

std::shared_ptr<const BoardElementConverter> KQLevelProfileParser::MakeBoardElementConverter(
    std::shared_ptr<const SessionSetup> setup) const {
  return std::make_shared<KQBoardElementConverter>(std::move(setup));
}

// Fixes the concrete type to KQRequiredLevelDataProfile. The boss session casts back to it and
// adds no boss when the cast fails.
std::shared_ptr<RequiredLevelDataProfile> KQGlobalProfileParser::Import(const std::string& text) const {
  return ImportProfile<KQRequiredLevelDataProfile>(text);
}

// Adds these four events to whatever the base constructor has already registered. An event class
// not listed there or here is not an option.
KQInputEventProfileParser::KQInputEventProfileParser() {
  AddOption<ContinueGameEvent>();
  AddOption<MidGameBoosterSelectionEvent>();
  AddOption<QuitGameInputEvent>();
  AddOption<LevelCheatInputEvent>();
}
