/*
 * Queues big words and shows them over the board one at a time. A request joins the queue together
 * with a mark that holds its package open. Each frame the queue is checked, and if no word is on
 * display, the next one starts and its mark is called. The word's view activates its object, plays
 * the animation and deactivates the object again, which lets the next word start.
 */
#include "level/view/hud/BoardCenterBigWordsHudView.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/localization/LocalizationManager.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {
const Logger logger("BoardCenterBigWordsHudView");
// Key of the sound. With the tier appended, also the key of the text.
const std::string BigMatchKey = "game_big_match";
}  // namespace

void BoardCenterBigWordsView::Describe(Fields& fields) {
  AnimatedBehavior::Describe(fields);
  fields("Lbl", Lbl);
  fields("AnimationName", AnimationName);
}

void BoardCenterBigWordsView::InitializeAnimator() {
  // AnimationName is a described field and may differ from its default, so the hash is taken here
  // and not at construction.
  StateOpen = Animator::Hash(AnimationName);
  AnimatedBehavior::InitializeAnimator();
}

void BoardCenterBigWordsView::Display(const std::string& text, Action completion) {
  // An empty text keeps what the label already shows. The shuffle and win words rely on this, as
  // they are queued without a text.
  if (Lbl && !text.empty()) Lbl->Text = text;
  Object().SetActive(true);
  Display([this, completion = std::move(completion)] {
    Object().SetActive(false);
    SafeInvoke(completion);
  });
}

void YouWinBigWordsView::Display(const std::string& text, Action completion) {
  BaseAudioManager::PlayAudio("sfx_game_win-quillbay-vo");
  BoardCenterBigWordsView::Display(text, std::move(completion));
}

void BoardCenterBigWordsHudView::Describe(Fields& fields) {
  fields("BigWords", BigWords);
}

int BoardCenterBigWordsHudView::DetermineTier(int level) {
  constexpr int firstLevel = 5, levelsPerTier = 2, highestTier = 4;
  if (level >= 1 && KQConstants::Debugging::Debug_BigWordsShowWithOneMatch && DeviceInfo::ShowDebug())
    return 0;
  // Levels 5 and 6 give tier 0, 7 and 8 give tier 1, and 13 or more give tier 4. The lower bound
  // needs its own check, because (4 - 5) / 2 rounds to 0 and would count as tier 0.
  return level < firstLevel ? NoTier : std::min((level - firstLevel) / levelsPerTier, highestTier);
}

void BoardCenterBigWordsHudView::ShowBigWordType(BigWordType type, const WatcherPtr& watcher,
                                                 Action onAppearance) {
  Add(type, "", watcher, std::move(onAppearance));
}

void BoardCenterBigWordsHudView::ShowBigMatchWords(const BigMatchFeedbackPackage& package,
                                                   const WatcherPtr& watcher) {
  logger.Debug("Big Match Word Level is {}", package.Level);
  const int tier = DetermineTier(package.Level);
  if (tier == NoTier || package.ShouldSuppressAnimation) return;
  const std::string key = BigMatchKey + std::to_string(tier);
  LocalizationManager* texts = LocalizationManager::Instance;
  Add(BigWordType::Match, texts ? texts->Localize(key) : "", watcher,
      [tier] { BaseAudioManager::PlayAudio(BigMatchKey, "", tier); });
}

void BoardCenterBigWordsHudView::Add(BigWordType type, std::string text, const WatcherPtr& watcher,
                                     Action onAppearance) {
  watcher->RequireMarks(1);
  Queue.push_back({type, std::move(text), std::move(onAppearance), watcher->MakeMark()});
}

void BoardCenterBigWordsHudView::ProcessQueue() {
  // A word without a view leaves the flag unset, so the loop goes on to the next word in the same
  // frame.
  while (!_isDisplaying && !Queue.empty()) {
    const BigWordsDisplayData word = std::move(Queue.front());
    Queue.pop_front();
    const Handle<EngineObject> object =
        BigWords.Get(EnumNames<BigWordType>::Names[static_cast<int>(word.Type)]);
    if (auto* view = object ? object->GetComponent<BoardCenterBigWordsView>() : nullptr) {
      // Set before Display, so that a completion that runs at once isn't overwritten.
      _isDisplaying = true;
      view->Display(word.Text, [self = Handle(this)] {
        if (self) self->_isDisplaying = false;
      });
      SafeInvoke(word.OnAppearanceAction);
    }
    // Outside the condition, because a package whose word has no view would otherwise wait
    // forever.
    word.Mark();
  }
}
