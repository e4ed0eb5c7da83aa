#include "level/view/hud/ObjectiveBannerView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/GenericImageContent.h"
#include "meta/catalogue/UniverseAccessor.h"

void ObjectiveBannerView::Describe(Fields& fields) {
  AnimatedBehavior::Describe(fields);
  fields("TimeToPersistAfterOpenAndBeforeClose", TimeToPersistAfterOpenAndBeforeClose);
  fields("StylizedText", StylizedText);
  fields("ModeArt", ModeArt);
}

void ObjectiveBannerView::InitializeAnimator() {
  HasCloseAnimation = true;
  StateOpen = Animator::Hash("Banner_SlideIn");
  StateClose = Animator::Hash("Banner_SlideOut");
  AnimatedBehavior::InitializeAnimator();
}

void ObjectiveBannerView::Populate(const std::string& modeId) {
  if (StylizedText && !modeId.empty() && LocalizationManager::Instance) {
    StylizedText->Text = LocalizationManager::Instance->Localize(modeId);
  }
  const ContentAccessor* accessor = ContentAccessor::Instance();
  const auto* content = accessor ? accessor->GetContent<LevelObjectiveBannerContent>() : nullptr;
  if (!ModeArt || !content) return;
  KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  const auto selection = catalogue.GetSelector().GetActiveLevelSelection();
  const std::string theme = selection ? catalogue.GetThemeOf(selection->Node.get()) : "";
  // Some worlds have a picture of their own, as "profile_level_boss_hills".
  auto art = content->GetModeArtForModeIdentifier(modeId + "_" + theme);
  if (!art) art = content->GetModeArtForModeIdentifier(modeId);
  if (art) ModeArt->Sprite = art;
}
