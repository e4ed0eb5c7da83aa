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

/// One big word that pops up over the board. Its object is hidden while there is nothing to say.
class BoardCenterBigWordsView : public AnimatedBehavior {
 public:
  static constexpr const char* ClassName = "BoardCenterBigWordsView";

  /// None: the word is always the same.
  Handle<Label> Lbl;
  /// The state that shows the word and takes it away again.
  std::string AnimationName = "BigMatch_Pop";

  void Describe(Fields& fields) override;
  void InitializeAnimator() override;
  using AnimatedBehavior::Display;
  virtual void Display(const std::string& text, Action completion);
};

/// The word of the win, with a cheer.
class YouWinBigWordsView : public BoardCenterBigWordsView {
 public:
  static constexpr const char* ClassName = "YouWinBigWordsView";
  void Display(const std::string& text, Action completion) override;
};

/// Shows big words one after the other. The package that asked for a word is held until the word starts to
/// show.
class BoardCenterBigWordsHudView : public Component {
 public:
  static constexpr const char* ClassName = "BoardCenterBigWordsHudView";
  using Action = std::function<void()>;
  struct BigWordsDisplayData {
    BigWordType Type;
    std::string Text;
    Action OnAppearanceAction;
    /// Given as the word starts to show, or when it never will.
    Action Mark;
  };
  static constexpr int NoTier = -1;

  /// By the names of the types: objects with a `BoardCenterBigWordsView`.
  SerializedEngineObjectDictionary BigWords;
  std::deque<BigWordsDisplayData> Queue;

  /// By the number of matches in a row.
  static int DetermineTier(int level);
  void ShowBigWordType(BigWordType type, const WatcherPtr& watcher, Action onAppearance = nullptr);
  /// Small matches say nothing and don't touch the watcher.
  void ShowBigMatchWords(const BigMatchFeedbackPackage& package, const WatcherPtr& watcher);

  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override { ProcessQueue(); }

 private:
  void Add(BigWordType type, std::string text, const WatcherPtr& watcher, Action onAppearance);
  void ProcessQueue();

  bool _isDisplaying = false;
};
