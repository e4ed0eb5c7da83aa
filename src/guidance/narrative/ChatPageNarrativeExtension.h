#pragma once

#include "framework/localization/LocalizedText.h"
#include "guidance/narrative/NarrativeSequence.h"
#include "presentation/skeletons/StaticSpineCharacter.h"

/// A speech bubble: the character, its pose and the text.
class ChatViewData : public Describable {
 public:
  StaticSpineCharacterDisplayData CharacterDisplayData;
  LocalizedText Text;
  /// Shows the character on the right.
  bool ShouldFlip = false;

  void Describe(Fields& fields) override {
    fields("CharacterDisplayData", CharacterDisplayData);
    fields("Text", Text);
    fields("ShouldFlip", ShouldFlip);
  }
};

/// Interface of views that show chats.
class IDeliveryNarrativeView {
 public:
  virtual ~IDeliveryNarrativeView() = default;
  /// doneAction runs when the page has closed, or if there is no page for this number of chats.
  virtual void DisplayCharacterChatViewPage(const std::vector<ChatViewData>& chats,
                                            std::function<void()> doneAction) = 0;
};

/// A page with one to three speech bubbles.
class ChatPageNarrativeExtension : public CopiedByValue<ChatPageNarrativeExtension, NarrativeExtension> {
 public:
  static constexpr const char* CLASS_ID = "ChatPageNarrativeExtension";
  std::vector<ChatViewData> ChatDataInOrder;

  ChatPageNarrativeExtension() : CopiedByValue(CLASS_ID) {}
  void Start(const StartExtensionData& data) override;
  std::string GetDisplayName() const override { return "Narrative View Page With # Character Chat(s)"; }
  void Describe(Fields& fields) override {
    NarrativeExtension::Describe(fields);
    fields("ChatDataInOrder", ChatDataInOrder);
  }
};
