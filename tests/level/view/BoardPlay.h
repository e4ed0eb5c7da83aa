/*
 * Lets a test play a real level from the data folder with both the rules and the visible board,
 * without a second thread. Load reads the profiles, Place may then alter them, and Start builds
 * the session and connects it to the screen. From there PlayUntilInput alternates between session
 * cycles and frames until a move is expected, and Swap or Touch sends input straight to the
 * session. Session is null before Start, so the methods that use it have to come later.
 */
#pragma once

#include <fstream>

#include "level/engine/session/LevelSessionRoutine.h"
#include "level/engine/session/Ping.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/MakeLevelSession.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/rules/session/KQSessionProfile.h"
#include "level/rules/session/KQSwapLevelValidationWorker.h"
#include "level/view/BoardScreen.h"

// A file that can't be opened gives an empty string here; the failure shows when the text is
// parsed.
inline std::string ReadData(const std::string& name) {
  std::ifstream file(std::string(GAME_SOURCE_FOLDER "/data/") + name);
  return {std::istreambuf_iterator<char>(file), {}};
}

/// The rules and the visible board, both on the test's thread.
class BoardPlay : public BoardScreen {
 protected:
  // The converters must be registered before the first import. The mini level is read ahead of the
  // level itself because it holds the setup that ImportLevel needs.
  void Load(const std::string& level) {
    ProfileParser::AddConverters(KQLevelProfileParser::Instance().MakeConverters());
    Data = std::dynamic_pointer_cast<KQRequiredLevelDataProfile>(
        KQGlobalProfileParser().Import(ReadData("Presets/RequiredGlobalPresets.json")));
    const auto mini = ProfileParser::ImportProfile<MiniLevelProfile>(
        ReadData("Universes/Levels/MiniLevel_" + level + ".json"));
    Profile = std::dynamic_pointer_cast<KQSessionProfile>(KQLevelProfileParser::Instance().ImportLevel(
        mini->Setup, ReadData("Universes/Levels/Level_" + level + ".json")));
  }
  /// Replaces the cell's first element in the loaded level. `key` names the element with its variants.
  void Place(CellPosition position, const std::string& key) {
    // A key such as "element_cell_tile!match_R" yields the element's id and the variant "match_R".
    // The variant is split at its first underscore into the name "match" and the value "R".
    const ElementOption option = ElementOption::MakeFromKey(key);
    auto element = std::make_shared<CellElementProfile>();
    element->ClassId = option.ElementPrefixId();
    for (const std::string& variant : option.OptionalVariantIds()) {
      const size_t split = variant.find('_');
      element->VariantObjects.Set(variant.substr(0, split), variant.substr(split + 1));
    }
    // Changes the profile and not a running board, so it has an effect between Load and Start. The
    // cell must already have an element, and a position that doesn't exist changes nothing.
    for (const auto& cell : Profile->Board->Cells) {
      if (cell->Position == position) cell->ElementExports[0] = element;
    }
  }
  void Start(const std::string& level) {
    Load(level);
    Start();
  }
  void Start() {
    Session = MakeLevelSession(*Profile, std::make_shared<KQLevelAdditions>(), 5);
    Routine->Attach(*Session);
    // The screen listens before the session loads its information, so it receives the packages of
    // the opening too.
    Session->GetExporter().AddResponder(Updater);
    // Rules that draw random numbers run inside such a scope, which Swap and RunSession open as
    // well.
    const LevelSessionRandomManager::Scope random(Session->GetRandom());
    Session->LoadSessionInformation();
    Session->PopulateWithLevelProfile(nullptr, Profile, Data);
    Session->BuildSession(*Profile, *Data);
    Session->PrepareForStart();
    Session->Start();
  }
  /// Runs until all animations have ended and the session waits for a move or is complete.
  void PlayUntilInput() {
    // The limit turns a level that never rests into a failure instead of an endless test.
    for (int frames = 0; frames < 5000; ++frames) {
      RunSession();
      Game->RunFrame();
      if (Controller->IsPackagePresentationRunning()) continue;
      // Nothing is being shown any more, so the innermost active sequence is the one that holds up
      // the play. Unless it waits for the player or is the end, it is left on behalf of the
      // presentation.
      const auto active = Routine->GetAllActiveSequenceIDs();
      const std::string waiting = active.empty() ? "" : active.back();
      if (waiting == KQLevelSession::SequencePlayerInput || waiting == KQLevelSession::SequenceComplete)
        return;
      Routine->ExitSequence(waiting);
    }
    // Ends this method but not the test that called it.
    FAIL() << "the level does not come to rest";
  }
  // Goes past the screen and its touch handling. The session acts on it when its cycles run again,
  // so a test follows up with PlayUntilInput or RunSession.
  void Touch(CellPosition cell, TouchState state) {
    Routine->Ping(std::make_shared<InputPing>(CellPositionInputEvent::Make(cell, state, {})));
  }
  /// Makes a valid move.
  void Swap() {
    const LevelSessionRandomManager::Scope random(Session->GetRandom());
    const std::vector<Cell*> move = Session->GetWorker<KQSwapLevelValidationWorker>()->AssertOneValidMove();
    ASSERT_EQ(move.size(), 2u);
    Swap(move[0]->GetPosition(), move[1]->GetPosition());
  }
  // The same three steps as a drag: down on the first cell, across to the second and up there.
  void Swap(CellPosition from, CellPosition to) {
    Touch(from, TouchState::Began);
    Touch(to, TouchState::Mid);
    Touch(to, TouchState::End);
  }
  void RunSession() {
    const LevelSessionRandomManager::Scope random(Session->GetRandom());
    // Works through everything that can be done now and stops at the first cycle that asks for a
    // pause.
    while (Routine->RunSessionCycle(*Session, true) == LevelSessionRoutine::Response::Continue) {
    }
  }

  std::shared_ptr<KQRequiredLevelDataProfile> Data;
  std::shared_ptr<KQSessionProfile> Profile;
  std::shared_ptr<KQGeneralLevelSession> Session;
  std::shared_ptr<LevelSessionRoutine> Routine = std::make_shared<LevelSessionRoutine>();
};
