#pragma once

#include <deque>
#include <string>

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Label.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"
#include "presentation/controls/BaseAnimatedBehavior.h"

class BigMatchFeedbackPackage;

enum class BigWordType { Match, Shuffle, Win };
template <>
struct EnumNames<BigWordType> {
  static constexpr const char* Names[] = {"Match", "Shuffle", "Win"};
};

/// A big word that pops up over the board. Its object is inactive while no word is shown.
class BoardCenterBigWordsView : public AnimatedBehavior {
 public:
  static constexpr const char* ClassName = "BoardCenterBigWordsView";

  /// Optional. If null, `Display` ignores its text.
  Handle<Label> Lbl;
  /// Animator state that shows and hides the word.
  std::string AnimationName = "BigMatch_Pop";

  void Describe(Fields& fields) override;
  void InitializeAnimator() override;
  using AnimatedBehavior::Display;
  virtual void Display(const std::string& text, Action completion);
};

/// The word for a won level, with a cheer.
class YouWinBigWordsView : public BoardCenterBigWordsView {
 public:
  static constexpr const char* ClassName = "YouWinBigWordsView";
  void Display(const std::string& text, Action completion) override;
};

/// Shows big words one after the other. A package that requests a word isn't complete until the word appears.
class BoardCenterBigWordsHudView : public Component {
 public:
  static constexpr const char* ClassName = "BoardCenterBigWordsHudView";
  using Action = std::function<void()>;
  struct BigWordsDisplayData {
    BigWordType Type;
    std::string Text;
    Action OnAppearanceAction;
    /// Called when the word appears, or when it is dropped.
    Action Mark;
  };
  static constexpr int NoTier = -1;

  /// Objects with a `BoardCenterBigWordsView`, by the name of their `BigWordType`.
  SerializedEngineObjectDictionary BigWords;
  std::deque<BigWordsDisplayData> Queue;

  /// level: number of consecutive matches.
  static int DetermineTier(int level);
  void ShowBigWordType(BigWordType type, const WatcherPtr& watcher, Action onAppearance = nullptr);
  /// Does nothing below the first tier, or if the package suppresses the animation.
  void ShowBigMatchWords(const BigMatchFeedbackPackage& package, const WatcherPtr& watcher);
  bool IsDisplaying() const { return _isDisplaying; }

  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override { ProcessQueue(); }

 private:
  void Add(BigWordType type, std::string text, const WatcherPtr& watcher, Action onAppearance);
  void ProcessQueue();

  bool _isDisplaying = false;
};
