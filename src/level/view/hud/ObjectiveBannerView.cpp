/*
 * Fills the banner that presents the level's objective and configures its slide animations. The
 * opening, waiting and closing are left to `AnimatedBehavior`, which gets its state names and
 * delay from here. `Populate` sets the text and the picture independently, so one can appear
 * without the other.
 */
#include "level/view/hud/ObjectiveBannerView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/GenericImageContent.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "presentation/views/ThemePicture.h"

void ObjectiveBannerView::Describe(Fields& fields) {
  AnimatedBehavior::Describe(fields);
  fields("TimeToPersistAfterOpenAndBeforeClose", TimeToPersistAfterOpenAndBeforeClose);
  fields("StylizedText", StylizedText);
  fields("ModeArt", ModeArt);
}

// The states are set before the base method runs, so that it finds them in place.
void ObjectiveBannerView::InitializeAnimator() {
  HasCloseAnimation = true;
  StateOpen = Animator::Hash("Banner_SlideIn");
  StateClose = Animator::Hash("Banner_SlideOut");
  AnimatedBehavior::InitializeAnimator();
}

// Whatever can't be resolved stays as it was: the text without a mode id or localization, the
// picture without content or without art for this mode.
void ObjectiveBannerView::Populate(const std::string& modeId) {
  if (StylizedText && !modeId.empty() && LocalizationManager::Instance) {
    StylizedText->Text = LocalizationManager::Instance->Localize(modeId);
  }
  const ContentAccessor* accessor = ContentAccessor::Instance();
  const auto* content = accessor ? accessor->GetContent<LevelObjectiveBannerContent>() : nullptr;
  if (!ModeArt || !content) return;
  KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  const auto selection = catalogue.GetSelector().GetActiveLevelSelection();
  // The picture depends on the theme of the active level's node, so the level should be selected
  // before this call.
  const std::string theme = selection ? catalogue.GetThemeOf(selection->Node.get()) : "";
  if (const auto art = content->GetModeArtForModeIdentifier(modeId))
    ModeArt->Sprite = ThemePicture::Find(art, theme);
}
