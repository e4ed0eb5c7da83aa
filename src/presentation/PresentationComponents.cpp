/*
 * Adds the component classes of the presentation code to the given `ComponentClasses`, one call
 * after the other, without conditions or state of its own. The classes are template arguments, so
 * their declarations must be visible here, which is why the include list is long. Several
 * registered classes have no header of their own name in that list and arrive through one of the
 * others, so an include that looks unused may still be needed.
 */
#include "presentation/PresentationComponents.h"

#include "engine/core/ComponentClasses.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/audio/BaseAudioContentPack.h"
#include "presentation/controls/BaseAnimatedBehavior.h"
#include "presentation/controls/ClickyButton.h"
#include "presentation/controls/LocalImage.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/PrefabContentPack.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "presentation/scenes/SpecialLeaveTransitionView.h"
#include "presentation/skeletons/SpineAnimationContent.h"
#include "presentation/skeletons/StaticSpineCharacter.h"
#include "presentation/views/DynamicHierarchyViewSwitcher.h"
#include "presentation/views/FacebookProfileImage.h"
#include "presentation/views/KQWarpedText.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "presentation/views/MainCameraAttacher.h"
#include "presentation/views/RewardablesContent.h"
#include "presentation/views/SafeArea.h"
#include "presentation/views/SideScenery.h"
#include "presentation/views/StateViewSwitcher.h"
#include "presentation/views/ThemePicture.h"
#include "presentation/views/ToolTip.h"

// A new component class needs an `Add` line here and a header that declares it. The call passes
// nothing but the type.
void AddPresentationComponents(ComponentClasses& classes) {
  classes.Add<FadingTransitionView>();
  classes.Add<SceneTransitionController>();
  classes.Add<SimpleSpineView>();
  classes.Add<SpecialLeaveTransitionView>();
  classes.Add<SpineAnimationCharacterContent>();
  classes.Add<StaticSpineCharacter>();
  classes.Add<StatusWheelIndicator>();
  classes.Add<TransitionView>();

  classes.Add<AnimatedBehavior>();
  classes.Add<ClickyButton>();
  classes.Add<ClickyToggle>();
  classes.Add<LocalImage>();
  classes.Add<LocalizedRichUiText>();

  classes.Add<DynamicHierarchyViewSwitcher>();
  classes.Add<FacebookProfileImage>();
  classes.Add<KQWarpedText>();
  classes.Add<MainCameraAttacher>();
  classes.Add<RewardablesContent>();
  classes.Add<SafeAreaAdjuster>();
  classes.Add<SafeAreaBoxer>();
  classes.Add<SideScenery>();
  classes.Add<ThemePicture>();
  classes.Add<StateViewSwitcher>();
  classes.Add<StoreContent>();
  classes.Add<ToolTip>();

  // Only the concrete `AudioManager` is added, not its base `BaseAudioManager`.
  classes.Add<AudioManager>();
  classes.Add<AudioContentPack>();

  // `AnimatedDimmer`, `Popup` and `PopupController` are declared by headers with other names.
  classes.Add<AnimatedDimmer>();
  classes.Add<KQPopupAccessor>();
  classes.Add<Popup>();
  classes.Add<PopupController>();
  classes.Add<PrefabContentPack>();
}
