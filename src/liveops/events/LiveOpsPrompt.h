#pragma once

#include <optional>
#include <vector>

#include "framework/localization/LocalizedText.h"
#include "framework/values/PlacementOffset.h"
#include "liveops/events/LiveOpsPromptAction.h"

class LiveOpsPromptButton : public Describable {
 public:
  LocalizedText Title;
  /// Null closes the prompt.
  std::shared_ptr<LiveOpsPromptAction> Action = std::make_shared<EmptyLiveOpsPromptAction>();
  std::optional<PlacementOffset> OptionalPlacement;
  void Describe(Fields& fields) override;
};

class LiveOpsPromptText : public Describable {
 public:
  LocalizedText Text;
  std::optional<PlacementOffset> OptionalPlacement;

  std::string GetText() const { return Text.GetText(); }
  void Describe(Fields& fields) override;
};

/// A shipped or downloaded picture.
class LiveOpsPromptImage : public Describable {
 public:
  bool IsDownloadedImage = false;
  std::string ImageName;

  bool HasImage() const { return !ImageName.empty(); }
  void Describe(Fields& fields) override;
};

/// A message of an event. Concrete classes declare `static constexpr const char* CLASS_ID`, pass it to this
/// constructor and need a line in `KQLiveOpsConfig`.
class LiveOpsPrompt : public ExtendableProfile {
 public:
  explicit LiveOpsPrompt(const char* classId) { ClassId = classId; }
  /// Prepares the actions. Returns false if the prompt can't be shown.
  virtual bool StartPrompt(LiveOpsEventTracker& tracker) = 0;
  /// Returns true if the player has already received its rewards. It is then not shown again.
  virtual bool IsSpent(const LiveOpsEventTracker& tracker) const { return false; }
  /// Checked when the event is read. If false, the whole event is rejected.
  virtual bool IsMessageValid() const = 0;
};

/// Has no window: runs its action immediately.
class EmptyLiveOpsPrompt : public LiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "EmptyLiveOpsPrompt";
  std::shared_ptr<LiveOpsPromptAction> Action;

  EmptyLiveOpsPrompt() : LiveOpsPrompt(CLASS_ID) {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override { return Action && Action->StartPrompt(tracker); }
  bool IsSpent(const LiveOpsEventTracker& tracker) const override {
    return Action && Action->IsSpent(tracker);
  }
  bool IsMessageValid() const override { return !Action || Action->IsActionValid(); }
  void Describe(Fields& fields) override;
};

/// A standard window with text and buttons.
class SimpleLiveOpsPrompt : public LiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "SimpleLiveOpsPrompt";
  /// Empty: no close button. Without other buttons, `StartPrompt` replaces it with a default one.
  std::optional<LiveOpsPromptButton> XButton{std::in_place};
  LiveOpsPromptText Title, Description;
  std::vector<LiveOpsPromptButton> Buttons;

  SimpleLiveOpsPrompt() : SimpleLiveOpsPrompt(CLASS_ID) {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  bool IsSpent(const LiveOpsEventTracker& tracker) const override;
  bool IsMessageValid() const override;
  void Describe(Fields& fields) override;

 protected:
  using LiveOpsPrompt::LiveOpsPrompt;
};

/// A message without a close button.
class NonCloseableLiveOpsPrompt : public SimpleLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "NonCloseableLiveOpsPrompt";
  NonCloseableLiveOpsPrompt() : SimpleLiveOpsPrompt(CLASS_ID) { XButton = std::nullopt; }
  /// Prepares the actions, but ignores their results: they can't prevent the prompt.
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  bool IsMessageValid() const override;
};

/// A message with a picture instead of the standard window.
class ArtworkLiveOpsPrompt : public SimpleLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "ArtworkLiveOpsPrompt";
  LiveOpsPromptImage Image;
  std::optional<PlacementOffset> OptionalPlacement;

  ArtworkLiveOpsPrompt() : ArtworkLiveOpsPrompt(CLASS_ID) {}
  void Describe(Fields& fields) override;

 protected:
  using SimpleLiveOpsPrompt::SimpleLiveOpsPrompt;
};

/// A standard window with a picture.
class EmbeddedImageLiveOpsPrompt : public ArtworkLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "EmbeddedImageLiveOpsPrompt";
  EmbeddedImageLiveOpsPrompt() : ArtworkLiveOpsPrompt(CLASS_ID) {}
};
