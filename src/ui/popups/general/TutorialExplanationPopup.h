#pragma once

#include "engine/widgets/Label.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/TutorialContentPack.h"
#include "presentation/popups/Popup.h"

/// Base of popups that explain something with a title, a short text and pictures. The tutorial continues when
/// the popup is closed.
class TutorialExplanationPopup : public Popup {
 public:
  Handle<Button> OkayButton;
  Handle<Label> TitleLbl, DescriptionLbl;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void Close() override;

 protected:
  void Explain(const std::string& tutorialId, Action completion);
  /// Returns the tutorial's panels from this kind of content, or an empty list.
  template <class Content>
  static TutorialExplanationContent::PanelList GetPanels(const std::string& tutorialId) {
    const ContentAccessor* accessor = ContentAccessor::Instance();
    auto* content = accessor ? accessor->GetContent<Content>() : nullptr;
    if (!content) return {};
    content->LoadTutorialContentForIds({tutorialId});
    return content->GetObjectSet(tutorialId);
  }

 private:
  Action _completion;
};
