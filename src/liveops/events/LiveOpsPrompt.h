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

/// A picture that came with the game or with downloaded content.
class LiveOpsPromptImage : public Describable {
 public:
  bool IsDownloadedImage = false;
  std::string ImageName;

  bool HasImage() const { return !ImageName.empty(); }
  void Describe(Fields& fields) override;
};

/// A message that an event shows. A concrete class declares `static constexpr const char* CLASS_ID`, hands it
/// to this constructor and gets a line in `KQLiveOpsConfig`.
class LiveOpsPrompt : public ExtendableProfile {
 public:
  explicit LiveOpsPrompt(const char* classId) { ClassId = classId; }
  /// Asks all actions to get ready. False: the prompt isn't shown.
  virtual bool StartPrompt(LiveOpsEventTracker& tracker) = 0;
  /// The player got what it offers: it isn't shown again.
  virtual bool IsSpent(const LiveOpsEventTracker& tracker) const { return false; }
  /// False while the event is read: the whole event is refused.
  virtual bool IsMessageValid() const = 0;
};

/// No window: its action runs at once.
class EmptyLiveOpsPrompt : public LiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "EmptyLiveOpsPrompt";
  std::shared_ptr<LiveOpsPromptAction> Action;

  EmptyLiveOpsPrompt() : LiveOpsPrompt(CLASS_ID) {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override { return Action && Action->StartPrompt(tracker); }
  bool IsMessageValid() const override { return !Action || Action->IsActionValid(); }
  void Describe(Fields& fields) override;
};

/// Words and buttons in the game's usual window.
class SimpleLiveOpsPrompt : public LiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "SimpleLiveOpsPrompt";
  /// None: there is no button for closing.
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

/// A message without a close button, such as the request to update the game.
class NonCloseableLiveOpsPrompt : public SimpleLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "NonCloseableLiveOpsPrompt";
  NonCloseableLiveOpsPrompt() : SimpleLiveOpsPrompt(CLASS_ID) { XButton = std::nullopt; }
  /// Prepares the actions of its buttons, but is shown whatever they answer.
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  bool IsMessageValid() const override;
};

/// A picture takes the place of the window.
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

/// The usual window with a picture in it.
class EmbeddedImageLiveOpsPrompt : public ArtworkLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "EmbeddedImageLiveOpsPrompt";
  EmbeddedImageLiveOpsPrompt() : ArtworkLiveOpsPrompt(CLASS_ID) {}
};
