/*
 * Fills the debug part of a level popup and offers two shortcuts through the level. The node given
 * to PopulateWithLevel stays in `_node` until Clean, and the win button hands it to DebugManager.
 * Autoplay ignores that node: it runs as a routine on the level that is selected in the catalogue,
 * and reports its state in the description label.
 */
#include "debug/DebugLevelPopupComponentView.h"

#include <chrono>

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "debug/DebugManager.h"
#include "debug/KQAutoPlayRunner.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlaythroughManager.h"
#include "presentation/popups/KQPopupAccessor.h"

void DebugLevelPopupComponentView::Describe(Fields& fields) {
  fields("TitleText", TitleText, FieldRule::Required);
  fields("DescriptionText", DescriptionText, FieldRule::Required);
  fields("WorldTitleText", WorldTitleText, FieldRule::Required);
  fields("BeatThisLevelButton", BeatThisLevelButton, FieldRule::Required);
}

void DebugLevelPopupComponentView::OnCreate() {
  BeatThisLevelButton->Clicked.ListenForever([this] { CheatWinLevel(); });
}

void DebugLevelPopupComponentView::PopulateWithLevel(std::shared_ptr<NodeProfile> node,
                                                     const WorldProfile* world) {
  _node = std::move(node);
  Object().SetActive(DeviceInfo::ShowDebug());
  TitleText->Text = TextLayout::Escape(_node->GetDescription());
  DescriptionText->Text = TextLayout::Escape(_node->GetLongDescription());
  WorldTitleText->Text = world ? TextLayout::Escape(world->Description) : "";
  // Shop nodes don't offer the cheat.
  BeatThisLevelButton->Object().SetActive(!dynamic_cast<ShopNodeProfile*>(_node.get()));
}

void DebugLevelPopupComponentView::Clean() {
  _node = nullptr;
  for (const auto& text : {TitleText, DescriptionText, WorldTitleText}) text->Text.clear();
}

void DebugLevelPopupComponentView::CheatWinLevel() {
  // Take the node before closing the popup: closing may lead to Clean, which resets `_node`.
  const auto node = _node;
  KQPopupAccessor::CloseActivePopup();
  Services::Need<DebugManager>().BeatCurrentLevelFromCheatUIButton(node, 3);
}

bool DebugLevelPopupComponentView::RunAutoPlay() {
  using Debugging = KQConstants::Debugging;
  // False tells the caller that no autoplay has started. True means only that the routine is under
  // way, not that the level has been played.
  if (!DeviceInfo::ShowDebug() || Debugging::Debug_PlayOption != Debugging::Debug_PlayOptions::AutoQuick)
    return false;
  StartRoutine(Play(this));
  return true;
}

// Static with a handle as parameter, so the routine doesn't depend on an implicit `this`. Loads
// the level, then its data, then plays once and stores the recording; each co_await resumes when
// the callback delivers its result.
Routine DebugLevelPopupComponentView::Play(Handle<DebugLevelPopupComponentView> view) {
  const auto start = std::chrono::steady_clock::now();
  view->DescriptionText->Text = "Running...";
  const KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  const auto level = co_await Result<std::shared_ptr<LevelProfile>>(
      [&](auto done) { catalogue.GetActiveLevelProfile(done); });
  const auto data = co_await Result<std::shared_ptr<RequiredLevelDataProfile>>(
      [&](auto done) { catalogue.MakeGlobalProfileAsync(done); });
  // Both loads are checked together, after the second one has finished.
  if (!level || !data) {
    view->DescriptionText->Text = "The level can't be read";
    co_return;
  }
  const auto runner = std::make_shared<KQAutoPlayRunner>();
  runner->QueueCompletionOnMainThread = true;
  QueuedAutoPlayRun run;
  run.Times = 1;
  run.Additions = catalogue.GetSelector().GetLevelAdditions();
  const auto plays = co_await Result<std::shared_ptr<AutoPlayGroupRecording>>([&](auto done) {
    runner->RunAutoPlayOnLevelForTime("in-game", 1, {nullptr, "", level}, data, run, done);
  });
  const auto recordings = plays->GetRecordings();
  // Only the first recording is kept; with one run requested, no more are needed. Without a
  // recording, nothing is stored but the time is still shown.
  if (!recordings.empty())
    Services::Need<PlaythroughManager>().RecordPlaythrough({}, recordings.front()->ReplayRecording);
  // Includes loading the level and its data, not just the play.
  const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
  view->DescriptionText->Text = fmt::format("Done: Elapsed Time: {:.3f}s", elapsed.count());
}
