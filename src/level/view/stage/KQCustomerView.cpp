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

using Animation = CharacterAnimationOptions;
using State = CharacterStateOptions;

const Logger logger("KQCustomerView");
constexpr State PositionalStates[] = {State::None, State::Off, State::Turned};
constexpr State BossWeaponStates[] = {State::BossGun, State::BossSlap, State::BossSwipe};

bool IsOneOf(State state, std::span<const State> group) {
  return std::ranges::find(group, state) != group.end();
}

struct Policy {
  int Priority;
  bool Interrupts, Blocks, Queues;
};

constexpr Policy PolicyOf(Animation animation) {
  switch (animation) {
    case Animation::CelebrateCycle:
    case Animation::LoseCycle:
      return {4, false, true, true};
    case Animation::Eat:
    case Animation::Taunt:
      return {-1, true, false, false};
    case Animation::React:
      return {-1, false, false, false};
    case Animation::UpAndSit:
    case Animation::Complete:
      return {-1, true, true, true};
    case Animation::Idle:
      return {0, true, false, true};
    case Animation::Worry:
      return {2, true, false, true};
    case Animation::NoMoves:
      return {3, true, false, true};
    case Animation::Walk:
      return {5, true, false, true};
    default:
      return {-1, true, false, true};
  }
}

}  // namespace

int KQCustomerView::GetPriorityOfPersistantAnimation(Animation animation) const {
  return PolicyOf(animation).Priority;
}
bool KQCustomerView::InterruptsOthers(Animation animation) const {
  return PolicyOf(animation).Interrupts;
}
bool KQCustomerView::BlocksInterrupts(Animation animation) const {
  return PolicyOf(animation).Blocks;
}
bool KQCustomerView::AllowQueue(Animation animation) const {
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
  BaseAudioManager::ClosePlayerWithUniqueTag(GetUniqueAudioSourceTag());
}

void KQCustomerView::Initialize() {
  if (std::exchange(_isInitialized, true)) return;
  ActiveDisplayAdapter = SpineAdapter;
  SpineDisplayAdapter& adapter = *SpineAdapter;
  adapter.IdleAnimation = static_cast<int>(Animation::Idle);
  adapter.StateType = AnimationEnum::Of<State>();
  adapter.AnimationType = AnimationEnum::Of<Animation>();
  adapter.DoesBlock = [this](int animation) { return BlocksInterrupts(static_cast<Animation>(animation)); };
  adapter.DoesInterrupt = [this](int animation) {
    return InterruptsOthers(static_cast<Animation>(animation));
  };
  adapter.DoesQueue = [this](int animation) { return AllowQueue(static_cast<Animation>(animation)); };
  adapter.GetPriority = [this](int animation) {
    return GetPriorityOfPersistantAnimation(static_cast<Animation>(animation));
  };
  adapter.OnAnimationStart = [self = Handle(this)](const SpineAnimationIdPtr& id) {
    if (self) self->OnAnimationStart(id);
  };
  LoadTargetBone();
}

void KQCustomerView::LoadTargetBone() {
  if (!DeliveryTargetBoneFollower) return;
  BoneFollower& follower = *DeliveryTargetBoneFollower;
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
  const auto rig =
      information ? content->GetRigById(information->Identifier.AssetIdentifier, false) : nullptr;
  if (!rig || !SpineAdapter->Player()) {
    ActiveDisplayAdapter = SpriteAdapter;
    SpineAdapter->SetActive(false);
    SpriteAdapter->SetActive(true);
    const ContentAccessor* accessor = ContentAccessor::Instance();
    const auto* pictures = accessor ? accessor->GetContent<SpriteCharacterContent>() : nullptr;
    const auto picture = pictures ? pictures->GetSpriteForCharacterId(character) : nullptr;
    if (picture && SpriteAdapter->Renderer) SpriteAdapter->Renderer->Sprite = picture;
    if (!picture && !rig)
      logger.Error("\"{0}\" isn't seen: animations/Characters.json has no such character", character);
    return;
  }
  SpriteAdapter->SetActive(false);
  SpineAdapter->SetLayerName("Level_Stage_Characters");
  SetStageLocation(Location);
  SpineAdapter->Translator = std::make_shared<SpineInformationTranslator>(information);
  const SpineRigIdentifier& id = information->Identifier;
  SpineAdapter->Initialize(rig, id.AssetIdentifier, id.SkinIdentifier, false);
  SpineAdapter->Animation->DefaultStartAction = SpineAdapter->OnAnimationStart;
  SpineAdapter->Animation->AddTransitions(SpineAdapter->Translator->MakeTransitions(SpineAdapter->StateType));
  RefreshPlacementIdle();
}

void KQCustomerView::SetLocation(int location) {
  CustomerView::SetLocation(location);
  RefreshPlacementIdle();
}

void KQCustomerView::RefreshPlacementIdle() {
  if (!SpineAdapter->IsInitialized) return;
  FlipCharacter(OrderingPosition != 0);
  const State elsewhere = Location == QueuedStageLocation ? State::Off : State::Turned;
  AddState(OrderingPosition == 1 ? State::None : elsewhere, false);
  AddPersistantAnimation(Animation::Idle, false);
}

void KQCustomerView::FlipCharacter(bool value) {
  if (!SpineAdapter->IsInitialized) return;
  Vec3 scale = GetTransform().LocalScale();
  scale.X = value ? -std::abs(scale.X) : std::abs(scale.X);
  GetTransform().SetLocalScale(scale);
}

void KQCustomerView::AddState(State state, bool immediate) {
  if (SpineAdapter->ActiveStates.contains(static_cast<int>(state))) return;
  if (IsOneOf(state, PositionalStates)) {
    ClearAnyPositionalStates();
  } else if (IsOneOf(state, BossWeaponStates)) {
    ClearAnyBossWeaponStates();
  }
  if (SpineAdapter->AddState(static_cast<int>(state), immediate)) {
    logger.Debug("Adding State: {}", EnumNames<State>::Names[static_cast<int>(state)]);
  }
}

void KQCustomerView::RemoveState(State state, bool addPersistantIdle) {
  if (SpineAdapter->RemoveState(static_cast<int>(state), addPersistantIdle)) {
    logger.Debug("Remove State: {}", EnumNames<State>::Names[static_cast<int>(state)]);
  }
}

void KQCustomerView::ClearAnyPositionalStates() {
  for (const State state : PositionalStates) RemoveState(state, true);
}

void KQCustomerView::ClearAnyBossWeaponStates() {
  for (const State state : BossWeaponStates) RemoveState(state, false);
}

bool KQCustomerView::DoesCurrentStateContainBossWeaponsState() const {
  return std::ranges::any_of(BossWeaponStates, [this](State state) {
    return SpineAdapter->ActiveStates.contains(static_cast<int>(state));
  });
}

void KQCustomerView::QueueAnimations(const std::vector<Animation>& animations, Action completion) {
  std::vector<int> numbers;
  for (const Animation animation : animations) numbers.push_back(static_cast<int>(animation));
  SpineAdapter->QueueAnimations(numbers, std::move(completion));
}

void KQCustomerView::MoveTo(bool isIn, Vec3 toPosition, float duration, float multiplier, Action action) {
  CustomerView::MoveTo(isIn, toPosition, duration, multiplier, [this, action = std::move(action)] {
    RefreshPlacementIdle();
    if (action) action();
  });
}

Routine KQCustomerView::Move() {
  AdjustSkeletonForWalk();
  AddPersistantAnimation(Animation::Walk, true);
  return CustomerView::Move();
}

void KQCustomerView::OnAnimationStart(const SpineAnimationIdPtr& id) {
  const std::string spineId = id ? id->SpineId : "", enumId = id ? id->EnumId : "";
  const bool isRepeated = spineId == _lastAnimId && enumId == _lastEnumId;
  _lastAnimId = spineId;
  _lastEnumId = enumId;
  if (spineId.empty() || !SpineAdapter->Translator) return;
  const SpineInformationTranslator& translator = *SpineAdapter->Translator;
  const std::string key = translator.GetDataKey(*id);
  const SpineAnimationData* data = translator.Information->AnimationSet.GetData(key);
  if (data) SpineAnimationContent::PlayAnimationAudio(*data, key, isRepeated, GetUniqueAudioSourceTag());
}
