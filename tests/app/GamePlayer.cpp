/*
 * Steers a running game for tests, the way a player would. The constructor builds the engine and
 * its parts; after that time passes only through RunFrame, and RunUntil is the loop that the
 * longer steps wait with. To play, a test starts the first level, or selects a level and then
 * starts it, and both return once MayPlayerMove holds. MakeMove reads the colours on the board,
 * picks a swap that makes a line and performs it as touches through the input system.
 */
#include "GamePlayer.h"

#include <thread>

#include "TestFolder.h"
#include "app/AppComponents.h"
#include "app/level/LevelSceneController.h"
#include "app/scenes/SplashSceneController.h"
#include "app/start/LockstepFrames.h"
#include "context/KQConstants.h"
#include "engine/StandardParts.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Camera.h"
#include "engine/platform/Input.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/match3/elements/MatchableTag.h"
#include "level/rules/session/KQLevelSession.h"
#include "level/view/board/BoardView.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/map/MapSceneController.h"
#include "ui/popups/level/OutOfMovesPopup.h"
#include "ui/video/VideoController.h"

// Folder is copied before the body moves the options away, so it stays valid.
GamePlayer::GamePlayer(EngineOptions options, bool waitsForThreads) : Folder(options.PersistentFolder) {
  Game = std::make_unique<Engine>(std::move(options));
  AddStandardParts(*Game);
  if (waitsForThreads) Game->AddService<LockstepFrames>(*Game);
  AddAppComponents(Game->GetClasses());
}

EngineOptions GamePlayer::MakeOptions() {
  EngineOptions options;
  options.PersistentFolder = MakeTestFolder();
  // A fixed step makes game time depend on the number of frames alone, not on the speed of the
  // machine.
  options.FixedFrameTime = 1 / 30.0f;
  options.IsHeadless = true;
  // Tests share the cache of rasterised drawings.
  if (const char* cache = std::getenv("XDG_CACHE_HOME")) options.CacheFolder = cache;
  Vec2& size = options.ScreenSize;
  // SIZE is written like 800x600. Numbers that can't be read leave the default in place.
  if (const char* wanted = std::getenv("SIZE")) std::sscanf(wanted, "%fx%f", &size.X, &size.Y);
  return options;
}

void GamePlayer::ChooseLanguage() {
  const char* language = std::getenv("LANGUAGE");
  // Without LANGUAGE the current language stays. An unknown one throws, so that a run doesn't
  // quietly go on in the wrong language.
  if (language && !LocalizationManager::Instance->SwitchToLanguageIfAvailable(language))
    throw std::invalid_argument(fmt::format("LANGUAGE={} isn't there: English or German", language));
}

void GamePlayer::Tap(const Component& target, Vec2 share) {
  // The transform's position may be at the rectangle's edge.
  const RectTransform* rect = target.Object().GetRect();
  // Without a rectangle the area is empty, and any share then gives the transform's own position.
  // With X = -50, a width of 100 and a share of 0.5, the point is at 0, the middle.
  const Rect area = rect ? rect->LocalRect() : Rect{};
  const Vec3 point{area.X + area.Width * share.X, area.Y + area.Height * share.Y, 0};
  const Vec2 place = Camera::Main()->WorldToScreen(target.GetTransform().TransformPoint(point)).XY();
  // Press and release get a frame each, so the game sees them one after the other.
  for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
    Game->GetInput().PushTouch(0, phase, place);
    Game->RunFrame();
  }
}

// Gives up only when 20000 frames and 60 seconds have both passed: a slow machine still gets its
// frames, and a fast one leaves servers and threads their time. The condition is checked before
// each frame, so one that already holds costs none.
bool GamePlayer::RunUntil(const std::function<bool()>& isDone) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  for (int i = 0; i < 20000 || std::chrono::steady_clock::now() < end; ++i) {
    if (isDone()) return true;
    if (DeclinesMoreMoves) Decline();
    if (KnowsTutorials) LearnTutorials();
    Game->RunFrame();
    // A short sleep on every fourth frame lets other threads get on with their work.
    if (i % 4 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return false;
}

// Marks every selected tutorial as seen, so that none holds up a test. It is called before each
// frame of RunUntil, also while the game is still starting, so the player manager may not exist
// yet; nothing happens then.
void GamePlayer::LearnTutorials() {
  const auto* tutorials = Services::Get<PlayerManager>() ? TutorialManagerService::Instance() : nullptr;
  if (!tutorials) return;
  for (const std::string& idea : tutorials->GetAllSelectedSequences().Keys())
    TutorialViewManager::MarkSeeOnlyOnceTutorialAsComplete(idea);
}

bool GamePlayer::StartFirstLevel() {
  Game->GetScenes().Load(KQConstants::SplashSceneName);
  const Handle<SplashSceneController> title = Game->FindComponent<SplashSceneController>();
  // The film is looked up at each check, because it may begin or end while waiting. It has to be
  // skipped before the play button shows.
  const auto isReady = [&] {
    if (auto* film = Game->FindComponent<VideoController>()) film->Skip();
    return title->PlayBtn->IsRunning();
  };
  if (!RunUntil(isReady)) return false;
  title->PlayBtn->Invoke();
  return RunUntil([&] { return MayPlayerMove(); });
}

void GamePlayer::Decline() {
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  // Works without any popup too: the cast of a null pointer is null, and so is the cast of another
  // kind of popup.
  if (auto* offer = dynamic_cast<OutOfMovesPopup*>(popups ? popups->GetActivePopup() : nullptr))
    offer->GoBack();
}

LevelSceneController* GamePlayer::Scene() const {
  return Game->FindComponent<LevelSceneController>();
}
// True only if the level is built, its view isn't blocked and the session is in the sequence that
// waits for the player. Callers can use it at any time, since a missing scene just gives false.
bool GamePlayer::MayPlayerMove() const {
  const LevelSceneController* scene = Scene();
  const KQViewController* views = scene ? scene->ViewBuilder.Controller.Get() : nullptr;
  if (!views || views->IsBlocked()) return false;
  const auto active = scene->SessionBuilder.GetCallbacks()->GetAllActiveSequenceIDs();
  return std::ranges::find(active, KQLevelSession::SequencePlayerInput) != active.end();
}

// The map component exists before the map can be used, so the world view must be there and no
// transition may be running or blocking the screen.
bool GamePlayer::IsOnMap() const {
  const auto* map = Game->FindComponent<MapSceneController>();
  return map && map->SagaMap->GetWorldView() && !BaseSceneTransitionController::IsTransitioning() &&
         !BaseSceneTransitionController::IsUiBlocked();
}

// Empty if the cell has no piece on the main layer or the piece has no colour to match. Matches
// relies on this to leave such cells out.
std::string GamePlayer::ColorAt(const BoardView& board, CellPosition position) {
  const auto element = board.FindElementOnCellOnLayer(board.GetCellView(position), MainLayer::ClassKind);
  const auto* color =
      element && element->LastElement ? element->LastElement->GetTag<MatchableTag>() : nullptr;
  return color ? color->MatchIdentifier : "";
}

// Tells whether the piece at from would complete a line of three at to. It counts outwards from to
// in both directions of a row and then a column, and stops at from, since that piece has moved
// away. With two pieces of the colour on one side the count is 1 + 2 = 3. The piece that moves the
// other way isn't considered; MakeMove covers it by trying each pair from both ends.
bool GamePlayer::Matches(const BoardView& board, CellPosition from, CellPosition to) {
  const std::string color = ColorAt(board, from);
  if (color.empty() || ColorAt(board, to).empty()) return false;
  for (const auto& [a, b] : {std::pair(1, 0), std::pair(0, 1)}) {
    int line = 1;
    for (const int way : {-1, 1}) {
      for (CellPosition at{to.A + a * way, to.B + b * way}; at != from && ColorAt(board, at) == color;
           at = {at.A + a * way, at.B + b * way}) {
        ++line;
      }
    }
    if (line >= 3) return true;
  }
  return false;
}

// Selects the first level of the highest node the player has unlocked.
void GamePlayer::SelectNextLevel() {
  KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  const auto node = manager.GetLoader().GetNodeByIndex(*progress->HighestNodeUnlocked);
  const std::string id = node->GetUniqueIds().front();
  manager.SelectLevel(node, id, manager.BuildMini(id)->Setup);
}

void GamePlayer::SelectLevel(const std::string& id) {
  KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  // A level needs a node to be played at. The current selection's node is kept whatever the id, so
  // a selection has to exist first.
  if (!manager.GetSelector().GetActiveLevelSelection()) SelectNextLevel();
  const auto node = manager.GetSelector().GetActiveLevelSelection()->Node;
  manager.SelectLevel(node, id, manager.BuildMini(id)->Setup);
  Services::Need<ClientSessionData>().ClearReplayLevelSessionProfile();
}

bool GamePlayer::StartLevel() {
  // The handle turns empty once the old level scene is gone. Without that wait, MayPlayerMove
  // could still answer for the old level. If no level was open, the wait ends at once.
  const Handle<LevelSceneController> last = Scene();
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  return RunUntil([&] { return !last; }) && RunUntil([&] { return MayPlayerMove(); });
}

bool GamePlayer::MakeMove() {
  const auto* board = Game->FindComponent<BoardView>();
  const auto cells = board->GetAllCellViews();
  // Starts at a different cell each time, because some pieces that would match can't be moved.
  for (size_t i = 0, start = 7 * _moves++; i < cells.size(); ++i) {
    const CellContainerPtr& cell = cells[(start + i) % cells.size()];
    const CellPosition from = cell->GetBoardPosition();
    for (const CellPosition to : {CellPosition{from.A + 1, from.B}, CellPosition{from.A, from.B + 1},
                                  CellPosition{from.A - 1, from.B}, CellPosition{from.A, from.B - 1}}) {
      const CellContainerPtr other = board->GetCellView(to);
      if (!other || !Matches(*board, from, to)) continue;
      Swipe(*cell, *other);
      // Returns right after the swipe, so the board may still be moving. The caller waits with
      // MayPlayerMove before the next move; false means that no swap makes a line.
      return true;
    }
  }
  return false;
}

// The touch goes straight to the neighbouring cell and is released there, which makes it a swap of
// the two.
void GamePlayer::Swipe(const CellContainer& from, const CellContainer& to) {
  Touch(TouchPhase::Began, from);
  Touch(TouchPhase::Moved, to);
  Touch(TouchPhase::Ended, to);
}

void GamePlayer::Touch(TouchPhase phase, const CellContainer& cell) {
  // Uses the collider's position, as that is the part of a cell that touches have to hit.
  const Vec3 place = cell.CellCollider->GetTransform().Position();
  Game->GetInput().PushTouch(0, phase, Camera::Main()->WorldToScreen(place).XY());
  // A touch lasts several frames, so that the level can answer each of its phases.
  for (int i = 0; i < 3; ++i) {
    Game->RunFrame();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}
