/*
 * Shows a customer as an animated skeleton or, failing that, as a still picture, and supplies the
 * rules that decide which animation requests get through. LoadSkeleton first calls Initialize,
 * which gives the SpineDisplayAdapter the enums and the rules as callbacks, and then looks up the
 * rig. Changes of location and finished walks lead to RefreshPlacementIdle, which picks facing,
 * state and idle animation for the place. Animations started by the adapter are reported to
 * OnAnimationStart, which plays their sound under a tag built from the customer's id.
 */
#include "level/view/stage/KQCustomerView.h"

#include "context/DeviceInfo.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/resources/ObjectLink.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "framework/core/Log.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/GenericImageContent.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/skeletons/SpineAnimationContent.h"

namespace {

using CharacterAnimation = CharacterAnimationOptions;
using CharacterState = CharacterStateOptions;

const Logger logger("KQCustomerView");
constexpr CharacterState PositionalStates[] = {CharacterState::None, CharacterState::Off,
                                               CharacterState::Turned};
// BossStun and BossArmsOff are in neither group, so AddState adds them without clearing other
// states.
constexpr CharacterState BossWeaponStates[] = {CharacterState::BossGun, CharacterState::BossSlap,
                                               CharacterState::BossSwipe};

bool IsOneOf(CharacterState state, std::span<const CharacterState> group) {
  return std::ranges::find(group, state) != group.end();
}

// The rules for one animation. Four virtual methods of the view each return one of these values,
// so a subclass can override a single rule and keep the rest.
struct Policy {
  int Priority;
  bool Interrupts, Blocks, Queues;
};

// Priorities rise from Idle (0) through Worry (2), NoMoves (3) and the two cycles (4) to Walk (5).
// The animations with -1 are one-time requests, not idles.
constexpr Policy PolicyOf(CharacterAnimation animation) {
  switch (animation) {
    case CharacterAnimation::CelebrateCycle:
    case CharacterAnimation::LoseCycle:
      return {4, false, true, true};
    case CharacterAnimation::Eat:
    case CharacterAnimation::Taunt:
      return {-1, true, false, false};
    case CharacterAnimation::React:
      // The one case with all three flags off: a reaction neither interrupts, nor blocks, nor
      // waits in the queue.
      return {-1, false, false, false};
    case CharacterAnimation::UpAndSit:
    case CharacterAnimation::Complete:
      return {-1, true, true, true};
    case CharacterAnimation::Idle:
      return {0, true, false, true};
    case CharacterAnimation::Worry:
      return {2, true, false, true};
    case CharacterAnimation::NoMoves:
      return {3, true, false, true};
    case CharacterAnimation::Walk:
      return {5, true, false, true};
    // Also covers UpAndGo and the boss animations. A new enum value ends up here unless it gets
    // its own case.
    default:
      return {-1, true, false, true};
  }
}

}  // namespace

int KQCustomerView::GetPriorityOfPersistantAnimation(CharacterAnimation animation) const {
  return PolicyOf(animation).Priority;
}
bool KQCustomerView::InterruptsOthers(CharacterAnimation animation) const {
  return PolicyOf(animation).Interrupts;
}
bool KQCustomerView::BlocksInterrupts(CharacterAnimation animation) const {
  return PolicyOf(animation).Blocks;
}
bool KQCustomerView::AllowQueue(CharacterAnimation animation) const {
  return PolicyOf(animation).Queues;
}

void KQCustomerView::Describe(Fields& fields) {
  fields("SpineAdapter", *SpineAdapter);
  fields("Sprite", SpriteAdapter->Renderer);
  fields("DeliveryTargetBoneFollower", DeliveryTargetBoneFollower);
}

void KQCustomerView::OnCreate() {
  SpineAdapter->ApplyDefaultScale(DeviceInfo::GetDefaultScale());
}

void KQCustomerView::OnDestroy() {
  // The same tag is used in OnAnimationStart, so this ends the sounds that belong to this
  // customer.
  BaseAudioManager::ClosePlayerWithUniqueTag(GetUniqueAudioSourceTag());
}

void KQCustomerView::Initialize() {
  // exchange returns the old value, so the setup runs on the first call and later LoadSkeleton
  // calls skip it.
  if (std::exchange(_isInitialized, true)) return;
  ActiveDisplayAdapter = SpineAdapter;
  SpineDisplayAdapter& adapter = *SpineAdapter;
  adapter.IdleAnimation = static_cast<int>(CharacterAnimation::Idle);
  adapter.StateType = AnimationEnum::Of<CharacterState>();
  adapter.AnimationType = AnimationEnum::Of<CharacterAnimation>();
  // The rule callbacks call the virtual methods, so overrides take effect. They hold a plain
  // `this`, so the adapter must not consult them after the view is gone.
  adapter.DoesBlock = [this](int animation) {
    return BlocksInterrupts(static_cast<CharacterAnimation>(animation));
  };
  adapter.DoesInterrupt = [this](int animation) {
    return InterruptsOthers(static_cast<CharacterAnimation>(animation));
  };
  adapter.DoesQueue = [this](int animation) {
    return AllowQueue(static_cast<CharacterAnimation>(animation));
  };
  adapter.GetPriority = [this](int animation) {
    return GetPriorityOfPersistantAnimation(static_cast<CharacterAnimation>(animation));
  };
  // Holds a handle because a start may be reported when the view no longer exists.
  adapter.OnAnimationStart = [self = Handle(this)](const SpineAnimationIdPtr& id) {
    if (self) self->OnAnimationStart(id);
  };
  LoadTargetBone();
}

void KQCustomerView::LoadTargetBone() {
  if (!DeliveryTargetBoneFollower) return;
  BoneFollower& follower = *DeliveryTargetBoneFollower;
  // Just fills gaps: a skeleton or bone name that is already set is kept.
  if (!follower.Skeleton) follower.Skeleton = SpineAdapter->Player();
  if (follower.Bone.empty()) follower.Bone = "TARGET";
}

void KQCustomerView::LoadSkeleton(const CustomerPresetsProfile& presets, const std::string& name) {
  Initialize();
  CustomerData = presets.GetCustomerByName(name);
  if (!CustomerData) throw std::runtime_error("there is no preset for the customer \"" + name + "\"");
  const std::string& character = CustomerData->CharacterName;

  auto* content = SpineAnimationCharacterContent::Instance();
  const SpineInformationPtr information = content ? content->GetInfoForCharacterName(character) : nullptr;
  // The rig stays null if the character is unknown, which leads to the picture below.
  const auto rig =
      information ? content->GetRigById(information->Identifier.AssetIdentifier, false) : nullptr;
  // Also taken if there is a rig but no player to show it. The skeleton isn't initialized on this
  // path, so on a first load RefreshPlacementIdle and FlipCharacter keep returning early.
  if (!rig || !SpineAdapter->Player()) {
    ActiveDisplayAdapter = SpriteAdapter;
    SpineAdapter->SetActive(false);
    SpriteAdapter->SetActive(true);
    const ContentAccessor* accessor = ContentAccessor::Instance();
    const auto* pictures = accessor ? accessor->GetContent<SpriteCharacterContent>() : nullptr;
    const auto picture = pictures ? pictures->GetSpriteForCharacterId(character) : nullptr;
    if (picture && SpriteAdapter->Renderer) SpriteAdapter->Renderer->Sprite = picture;
    // A missing picture alone is no error if a rig was found.
    if (!picture && !rig)
      logger.Error("\"{0}\" isn't seen: animations/Characters.json has no such character", character);
    return;
  }
  SpriteAdapter->SetActive(false);
  SpineAdapter->SetLayerName("Level_Stage_Characters");
  SetStageLocation(Location);
  // information can't be null here, since the rig was looked up through it. The translator is set
  // before Initialize because OnAnimationStart plays no sound without one.
  SpineAdapter->Translator = std::make_shared<SpineInformationTranslator>(information);
  const SpineRigIdentifier& id = information->Identifier;
  SpineAdapter->Initialize(rig, id.AssetIdentifier, id.SkinIdentifier, false);
  SpineAdapter->Animation->DefaultStartAction = SpineAdapter->OnAnimationStart;
  SpineAdapter->Animation->AddTransitions(SpineAdapter->Translator->MakeTransitions(SpineAdapter->StateType));
  // Earlier calls of SetLocation had no effect on the skeleton while it wasn't initialized, so the
  // placement is applied now.
  RefreshPlacementIdle();
}

void KQCustomerView::SetLocation(int location) {
  // Has to come first, because RefreshPlacementIdle reads the location.
  CustomerView::SetLocation(location);
  RefreshPlacementIdle();
}

// Position 1 is mirrored and gets None. Position 0 isn't mirrored and position 2 is, and both get
// Turned, or Off while the customer is still at the queued location.
void KQCustomerView::RefreshPlacementIdle() {
  if (!SpineAdapter->IsInitialized) return;
  FlipCharacter(OrderingPosition != 0);
  const CharacterState elsewhere =
      Location == QueuedStageLocation ? CharacterState::Off : CharacterState::Turned;
  AddState(OrderingPosition == 1 ? CharacterState::None : elsewhere, false);
  AddPersistantAnimation(CharacterAnimation::Idle, false);
}

void KQCustomerView::FlipCharacter(bool value) {
  if (!SpineAdapter->IsInitialized) return;
  Vec3 scale = GetTransform().LocalScale();
  // Sets the sign instead of toggling it, so repeated calls are harmless: 0.8 becomes -0.8 and
  // stays -0.8 until the value is false.
  scale.X = value ? -std::abs(scale.X) : std::abs(scale.X);
  GetTransform().SetLocalScale(scale);
}

void KQCustomerView::AddState(CharacterState state, bool immediate) {
  // Without this return, adding an active state again would first clear its group and then restart
  // it.
  if (SpineAdapter->ActiveStates.contains(static_cast<int>(state))) return;
  if (IsOneOf(state, PositionalStates)) {
    ClearAnyPositionalStates();
  } else if (IsOneOf(state, BossWeaponStates)) {
    ClearAnyBossWeaponStates();
  }
  if (SpineAdapter->AddState(static_cast<int>(state), immediate)) {
    // Names is indexed by the enum value, so the enum and its name list must keep the same order.
    logger.Debug("Adding State: {}", EnumNames<CharacterState>::Names[static_cast<int>(state)]);
  }
}

void KQCustomerView::RemoveState(CharacterState state, bool addPersistantIdle) {
  if (SpineAdapter->RemoveState(static_cast<int>(state), addPersistantIdle)) {
    logger.Debug("Remove State: {}", EnumNames<CharacterState>::Names[static_cast<int>(state)]);
  }
}

void KQCustomerView::ClearAnyPositionalStates() {
  for (const CharacterState state : PositionalStates) RemoveState(state, true);
}

void KQCustomerView::ClearAnyBossWeaponStates() {
  for (const CharacterState state : BossWeaponStates) RemoveState(state, false);
}

bool KQCustomerView::DoesCurrentStateContainBossWeaponsState() const {
  return std::ranges::any_of(BossWeaponStates, [this](CharacterState state) {
    return SpineAdapter->ActiveStates.contains(static_cast<int>(state));
  });
}

void KQCustomerView::QueueAnimations(const std::vector<CharacterAnimation>& animations, Action completion) {
  std::vector<int> numbers;
  for (const CharacterAnimation animation : animations) numbers.push_back(static_cast<int>(animation));
  SpineAdapter->QueueAnimations(numbers, std::move(completion));
}

void KQCustomerView::MoveTo(bool isIn, Vec3 toPosition, float duration, float multiplier, Action action) {
  // The placement is refreshed before the caller's action runs, so the action finds the customer
  // already facing the right way. The action may be empty.
  CustomerView::MoveTo(isIn, toPosition, duration, multiplier, [this, action = std::move(action)] {
    RefreshPlacementIdle();
    if (action) action();
  });
}

Routine KQCustomerView::Move() {
  // Walking customers are mirrored whatever their place; MoveTo's completion restores the facing
  // that belongs to it.
  AdjustSkeletonForWalk();
  AddPersistantAnimation(CharacterAnimation::Walk, true);
  return CustomerView::Move();
}

// Remembers the ids even when it returns early. Two starts of the same animation in a row make the
// second a repeat, but a null id between them makes it count as new.
void KQCustomerView::OnAnimationStart(const SpineAnimationIdPtr& id) {
  const std::string spineId = id ? id->SpineId : "", enumId = id ? id->EnumId : "";
  const bool isRepeated = spineId == _lastAnimId && enumId == _lastEnumId;
  _lastAnimId = spineId;
  _lastEnumId = enumId;
  if (spineId.empty() || !SpineAdapter->Translator) return;
  const SpineInformationTranslator& translator = *SpineAdapter->Translator;
  // id isn't null here, because a null id gives an empty spineId and has already returned.
  const std::string key = translator.GetDataKey(*id);
  const SpineAnimationData* data = translator.Information->AnimationSet.GetData(key);
  if (data) SpineAnimationContent::PlayAnimationAudio(*data, key, isRepeated, GetUniqueAudioSourceTag());
}
