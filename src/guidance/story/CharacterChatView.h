#pragma once

#include "engine/animation/Animator.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/Label.h"
#include "guidance/narrative/ChatPageNarrativeExtension.h"
#include "presentation/popups/Popup.h"

/// A speech bubble with its character.
class CharacterChatView : public Component {
 public:
  static constexpr const char* ClassName = "CharacterChatView";
  Handle<Animator> Animate;
  std::string ChatViewCloseAnimationName = "Popup_Tut_FadeOut";
  Handle<Label> Text;
  /// Mirrored to show the character on the right. The text is mirrored back.
  Handle<EngineObject> ViewToFlip;
  Handle<StaticSpineCharacter> Character;

  void Describe(Fields& fields) override;
  void Populate(const ChatViewData& chat);
  void AnimateClosing();
  void Clean();

 private:
  void SetMirrored(bool isMirrored);
};

/// A page with one to three speech bubbles, which appear one after the other and disappear together.
class DeliveryCharacterChatPageView : public Popup {
 public:
  static constexpr const char* ClassName = "DeliveryCharacterChatPageView";
  std::shared_ptr<ObjectTemplate> CharacterChatExample;
  /// In order of appearance.
  std::vector<Handle<RectTransform>> ChatViewLocations;
  // Seconds.
  float TimeBetweenChatDisplay = 0;
  float TimeBetweenLastChatAndButtonDisplays = 0;
  float TimeCharacterChatAnimationFadeOut = 0.15f;

  void Describe(Fields& fields) override;
  /// showCloseButton runs when all speech bubbles are visible, pageDoneAction when the page has closed.
  void DisplayChats(Action showCloseButton, std::vector<ChatViewData> chats, Action pageDoneAction);
  void Close() override;
  void DidClose() override;

 private:
  void SetUpInitialViews();
  Routine AnimateInChats(Action showCloseButton);
  Routine AnimateOutChats();

  std::vector<Handle<CharacterChatView>> _chatViews;
  Action _pageDoneAction;
  bool _isLeaving = false;
};
