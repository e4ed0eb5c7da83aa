/*
 * Adds the component classes of the level screen to the given registry in one fixed list. The list
 * has no conditions and reports nothing, so each call registers the same classes, and it has to
 * run before a template that uses one of them is built. The blocks follow the areas of the screen,
 * and each block is in alphabetical order.
 */
#include "level/view/LevelViewComponents.h"

#include "engine/core/ComponentClasses.h"
#include "level/view/board/CellContainer.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/boss/BossHudStageWindowExtension.h"
#include "level/view/boss/BossStageView.h"
#include "level/view/content/BoosterContent.h"
#include "level/view/content/CellElementContent.h"
#include "level/view/content/CharacterContent.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/GenericImageContent.h"
#include "level/view/content/SkeletonCellElementContent.h"
#include "level/view/content/SpineAnimationCellElementContent.h"
#include "level/view/content/TutorialContentPack.h"
#include "level/view/hud/HudView.h"
#include "level/view/input/InputManager.h"
#include "level/view/playback/KQViewController.h"
#include "level/view/stage/CelebratoryCharacterDanceView.h"
#include "level/view/stage/CollectionStageView.h"
#include "level/view/stage/FulfillOrdersHudStageWindowExtensionView.h"
#include "level/view/stage/FulfillOrdersStageView.h"
#include "level/view/stage/GatherStageView.h"
#include "level/view/stage/UnpackingStageView.h"
#include "level/view/tutorials/TutorialLevelHudView.h"
#include "level/view/vfx/VFXBasicAnimation.h"
#include "level/view/vfx/VFXBossGunTrail.h"
#include "level/view/vfx/VFXContent.h"
#include "level/view/vfx/VFXRowClearView.h"
#include "level/view/vfx/VFXSimpleColorView.h"
#include "level/view/vfx/VFXSnowConeCombo.h"
#include "level/view/vfx/VFXWind.h"

// Each Add names exactly one class and can't know the classes derived from it, so a new component
// needs a line of its own even if its base class is listed. Many classes here have no include with
// their own name and come in through another header, so an include that seems unrelated may still
// be needed.
void AddLevelViewComponents(ComponentClasses& classes) {
  // Board, input and playback. Both CellCollider and KQCellCollider are listed, so a template can
  // name either of them.
  classes.Add<CellCollider>();
  classes.Add<GridContainerView>();
  classes.Add<InputManager>();
  classes.Add<KQBoardView>();
  classes.Add<KQCellCollider>();
  classes.Add<KQCellElementView>();
  classes.Add<KQViewController>();

  // The HUD and its overlays. BoosterContent is listed here although its header is in the content
  // folder.
  classes.Add<BoardCenterBigWordsHudView>();
  classes.Add<BoardCenterBigWordsView>();
  classes.Add<BoosterContent>();
  classes.Add<ConfettiView>();
  classes.Add<DigitHudView>();
  classes.Add<GeneralHudOverlayExtensionView>();
  classes.Add<HudView>();
  classes.Add<MidGameBoosterView>();
  classes.Add<MidGameBoostersHudView>();
  classes.Add<MovesHudView>();
  classes.Add<ObjectiveBannerView>();
  classes.Add<ScoreHudView>();
  classes.Add<StarsHudView>();
  classes.Add<TutorialLevelHudView>();
  classes.Add<YouWinBigWordsView>();

  // The stages beside the board. Collection, Gather and Unpacking each have a stage view and a
  // character view, while Collection and FulfillOrders also have a window extension for the HUD.
  classes.Add<CelebratoryCharacterDanceView>();
  classes.Add<CollectionCharacterView>();
  classes.Add<CollectionHudStageWindowExtension>();
  classes.Add<CollectionStageView>();
  classes.Add<FulfillOrdersHudStageWindowExtensionView>();
  classes.Add<FulfillOrdersStageView>();
  classes.Add<GatherStageCharacterView>();
  classes.Add<GatherStageView>();
  classes.Add<KQCustomerView>();
  classes.Add<OrderBubbleView>();
  classes.Add<QueueBellView>();
  classes.Add<UnpackingCharacterView>();
  classes.Add<UnpackingStageView>();

  // The boss stage follows the same pattern, with a stage view, a character view and a window
  // extension, and adds views for health and weaknesses.
  classes.Add<BossCharacterView>();
  classes.Add<BossHealthView>();
  classes.Add<BossHudStageWindowExtension>();
  classes.Add<BossStageView>();
  classes.Add<BossWeaknessItem>();
  classes.Add<BossWeaknessItemLayoutView>();
  classes.Add<BossWeaknessView>();

  // Classes that hold or look up content for the views, including the images and animations of
  // tutorials.
  classes.Add<CharacterContent>();
  classes.Add<ContentAccessor>();
  classes.Add<DisplayCellElementContent>();
  classes.Add<ElementPresetIconContent>();
  classes.Add<LevelBackgroundContent>();
  classes.Add<LevelObjectiveBannerContent>();
  classes.Add<SkeletonCellElementContent>();
  classes.Add<SpineAnimationCellElementContent>();
  classes.Add<SpriteCharacterContent>();
  classes.Add<SpriteGroupContent>();
  classes.Add<TutorialAnimatedContent>();
  classes.Add<TutorialContentPack>();
  classes.Add<TutorialImageContent>();

  // Visual effects. The general VFXContent and VFXView are registered beside the specific effects,
  // so a template can also use them directly.
  classes.Add<VFXBakedAlaskaFire>();
  classes.Add<VFXBasicAnimation>();
  classes.Add<VFXBossGunTrail>();
  classes.Add<VFXColumnBoosterView>();
  classes.Add<VFXContent>();
  classes.Add<VFXFacePopView>();
  classes.Add<VFXFacepopCombo>();
  classes.Add<VFXFacepopSnowCombo>();
  classes.Add<VFXHitTheBoss>();
  classes.Add<VFXLargeExplodeView>();
  classes.Add<VFXLineBombClearView>();
  classes.Add<VFXPopTrayColorView>();
  classes.Add<VFXPowerupHitEffectView>();
  classes.Add<VFXPushUpView>();
  classes.Add<VFXRowBoosterView>();
  classes.Add<VFXRowClearView>();
  classes.Add<VFXScoopBoosterView>();
  classes.Add<VFXScreenFlash>();
  classes.Add<VFXSimpleColorView>();
  classes.Add<VFXSmallExplodeView>();
  classes.Add<VFXSnowClearView>();
  classes.Add<VFXSnowConeCombo>();
  classes.Add<VFXSnowConeView>();
  classes.Add<VFXTimedColorView>();
  classes.Add<VFXView>();
  classes.Add<VFXWind>();
}
