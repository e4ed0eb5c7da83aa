/*
 * Shows one board element as an animated skeleton, or as a still sprite when no rig can be loaded,
 * and plays its animations, effects and movements. Initialize gives the spine adapter its rules
 * and callbacks, and LoadAsset then picks the adapter that Reorder and DestroyAnimation work on.
 * An animation that starts comes back through OnAnimationStart, which plays its sound and effects
 * and keeps attached effects in a map until another animation starts or the view is cleaned. Views
 * are reused, so Clean must reset what one element leaves behind. Swap movements are routines that
 * run over several frames towards ParentPosition.
 */
#include "level/view/board/KQCellElementView.h"

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/resources/ObjectLink.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "framework/core/Log.h"
#include "level/engine/board/SquareLayout.h"
#include "level/match3/board/GeneratorLayer.h"
#include "level/match3/elements/RoutingElement.h"
#include "level/match3/elements/Tile.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/view/board/LayeredViewExtension.h"
#include "level/view/content/CellElementContent.h"
#include "level/view/content/SpineAnimationCellElementContent.h"
#include "level/view/vfx/VFXConstants.h"
#include "level/view/vfx/VFXContent.h"
#include "level/view/vfx/VFXView.h"

namespace {

using Animation = ElementAnimationOptions;
using State = ElementStateOptions;

constexpr const char* ContentsLayer = "Level_Board_Contents";
constexpr const char* AnimationLayer = "Level_Board_Animation";

const Logger logger("KQCellElementView");

/// Warns once for each kind of element that has no picture.
void WarnAboutMissingPicture(const CellElement& element) {
  // Lives as long as the program, so a kind that was reported on one board is not reported again
  // on the next.
  static std::set<std::string> told;
  // Routing elements are invisible: they reserve cells for an element that covers several.
  if (As<RoutingElement>(&element)) return;
  const std::string key = ElementOption(element).GetKey();
  if (told.insert(key).second)
    logger.Warn("Nobody sees \"{0}\": animations/Elements.json has no link to it.", key);
}

/// Interpolates a position or scale over time. Calls the setter every frame.
Routine Change(Vec3 from, Vec3 to, float duration, void (Transform::*set)(Vec3),
               Handle<Transform> transform) {
  // The arguments are taken by value because the routine outlives the caller's temporaries. A
  // duration of 0 or less gives part = 1 at once, so the target is set without waiting for a
  // frame. The loop also ends when the transform is gone, because the handle is tested again after
  // each wait.
  const double start = Engine::Current().Time().Now;
  while (transform) {
    const float elapsed = static_cast<float>(Engine::Current().Time().Now - start);
    const float part = duration > 0 ? elapsed / duration : 1;
    (transform.Get()->*set)(part >= 1 ? to : Lerp(from, to, part));
    if (part >= 1) co_return;
    co_await NextFrame();
  }
}

}  // namespace

void KQCellElementView::Describe(Fields& fields) {
  fields("SpineAdapter", *SpineAdapter);
  fields("Sprite", SpriteAdapter->Renderer);
  fields("BoneFollower", BoneFollower);
  fields("SwapAnimationCurve", SwapAnimationCurve);
  fields("SwapAnimationDuration", SwapAnimationDuration);
}

// Falls back to the view's own position for a sprite, a missing player or skeleton, or a rig
// without the bone "thing". Otherwise the result follows the bone, so it includes jumps and
// squashes of the running animation. Z stays that of the view.
Vec3 KQCellElementView::MiddleOfPicture() const {
  const Vec3 place = GetTransform().Position();
  const SkeletonPlayer* player = IsUsingASkeletonAsset() ? SpineAdapter->Player() : nullptr;
  const Skeleton* skeleton = player ? player->GetSkeleton() : nullptr;
  const int bone = skeleton ? skeleton->Data().FindBone("thing") : -1;
  if (bone < 0) return place;
  // The picture's centre is at the rig's origin. In the bone's coordinates, that is the negated setup
  // position.
  const BonePose& rest = skeleton->Data().Bones[static_cast<size_t>(bone)].Setup;
  // For example, a bone set up at (0, 40) without rotation is asked for its point (0, -40). At
  // rest that is the rig's origin; when the animation lifts the bone by 10, the result rises by 10
  // rig units too.
  const Vec2 middle = player->BoneToWorld(bone).Apply({-rest.X, -rest.Y});
  return {middle.X, middle.Y, place.Z};
}

bool KQCellElementView::Initialize() {
  if (!CellElementView::Initialize()) return false;
  ActiveDisplayAdapter = SpineAdapter;
  SpineDisplayAdapter& adapter = *SpineAdapter;
  // The adapter handles plain integers and knows nothing of this game's enums. The casts here and
  // in the request functions below must therefore use the same two enum types.
  adapter.IdleAnimation = static_cast<int>(Animation::Idle);
  adapter.StateType = AnimationEnum::Of<State>();
  adapter.AnimationType = AnimationEnum::Of<Animation>();
  using Rules = ElementAnimationRules;
  adapter.DoesBlock = [](int animation) { return Rules::DoesBlock(static_cast<Animation>(animation)); };
  adapter.DoesInterrupt = [](int animation) {
    return Rules::DoesInterrupt(static_cast<Animation>(animation));
  };
  adapter.DoesQueue = [](int animation) { return Rules::DoesQueue(static_cast<Animation>(animation)); };
  adapter.GetPriority = [](int animation) { return Rules::GetPriority(static_cast<Animation>(animation)); };
  // Both callbacks must be in place before LoadSkeleton runs, because it hands them to the loaded
  // animation as default actions.
  adapter.OnAnimationStart = [this](const SpineAnimationIdPtr& id) { OnAnimationStart(id); };
  adapter.OnAnimationEnd = [this](const SpineAnimationIdPtr&) {
    // Effects are told about the end but stay in the map, so that a repeat of the same animation
    // can find them. ClearVFX takes them out.
    for (const auto& [key, effect] : _activeVFXViews) {
      if (effect) effect->SpineAnimationEnded();
    }
  };
  return true;
}

// The order matters: LoadSkeleton may already have activated the spine adapter when it fails, and
// LoadImage then switches both adapters over to the sprite.
void KQCellElementView::LoadAsset(const CellElementPtr& element) {
  if (!LoadSkeleton(*element)) LoadImage(*element);
}

bool KQCellElementView::LoadSkeleton(const CellElement& element) {
  const ContentAccessor* accessor = ContentAccessor::Instance();
  auto* content = accessor ? accessor->GetContent<SpineAnimationCellElementContent>() : nullptr;
  const SpineInformationPtr information = content ? content->GetInfoForElement(element) : nullptr;
  const auto rig = information ? content->GetRigById(information->Identifier.AssetIdentifier) : nullptr;
  // Without content, information or a rig, nothing has been changed yet and the sprite takes over.
  if (!rig) return false;

  ActiveDisplayAdapter = SpineAdapter;
  SpriteAdapter->SetActive(false);
  SpineAdapter->SetActive(true);
  // OnAnimationStart looks up sounds and effects through the translator, so it is set before an
  // animation can start.
  SpineAdapter->Translator = std::make_shared<SpineInformationTranslator>(information);
  SpineAdapter->SetLayerName(ContentsLayer);
  SpineAdapter->SetLayerOrder(0);
  const SpineRigIdentifier& id = information->Identifier;
  SpineAdapter->Initialize(rig, id.AssetIdentifier, id.SkinIdentifier, false);
  if (!SpineAdapter->IsInitialized) return false;
  SpineAdapter->Animation->DefaultStartAction = SpineAdapter->OnAnimationStart;
  SpineAdapter->Animation->DefaultEndAction = SpineAdapter->OnAnimationEnd;
  SpineAdapter->Animation->AddTransitions(SpineAdapter->Translator->MakeTransitions(SpineAdapter->StateType));
  // Gives the skeleton something to repeat while nothing else is requested.
  AddPersistantAnimation(Animation::Idle, false);
  return true;
}

void KQCellElementView::LoadImage(const CellElement& element) {
  ActiveDisplayAdapter = SpriteAdapter;
  const ContentAccessor* accessor = ContentAccessor::Instance();
  auto* content = accessor ? accessor->GetContent<DisplayCellElementContent>() : nullptr;
  if (content && SpriteAdapter->Renderer) {
    SpriteAdapter->Renderer->Sprite = content->GetSpriteForElement(element, true);
    // The warning needs loaded content. If the content or the renderer is missing, the sprite is
    // left as it was and nothing is logged.
    if (!SpriteAdapter->Renderer->Sprite) WarnAboutMissingPicture(element);
  }
  SpineAdapter->SetActive(false);
  SpriteAdapter->SetActive(true);
}

void KQCellElementView::Clean() {
  IsMarkedForSpecialDestruction = false;
  // Must come before the adapter is cleaned. If that drops a pending clear animation, SettleOnce
  // runs EndLeaving, which would destroy the view again if the flag were still set.
  _isLeaving = false;
  SpineAdapter->SetAlpha(1);
  SpineAdapter->Clean(true);
  if (BoneFollower) {
    // The follower must let go of the old skeleton before the next element brings another one.
    BoneFollower->Skeleton = nullptr;
    BoneFollower->Bone.clear();
  }
  if (Transform* sprite = SpriteAdapter->GetTransform()) {
    // Undoes what movements and squashes did to the sprite. The resting scale is the aspect ratio
    // multiplier, not 1.
    sprite->SetLocalScale(DeviceInfo::GetAspectRatioMultiplier());
    sprite->SetLocalPosition({});
    sprite->SetLocalRotation(0);
  }
  SpriteAdapter->SetActive(false);
  SpineAdapter->SetActive(false);
  ClearVFX();
  CellElementView::Clean();
}

void KQCellElementView::SetAlpha(float alpha) {
  // Affects the skeleton alone; a sprite keeps its opacity.
  if (IsInitialized && SpineAdapter->IsInitialized) SpineAdapter->SetAlpha(alpha);
}

void KQCellElementView::Reorder(const CellContainerPtr& cell, const ElementContainer* container,
                                int overrideNumber) {
  if (!ActiveDisplayAdapter) return;
  // Lower rows are drawn in front of higher ones.
  const int layers = KQBoardFactory::GetNumberOfLayers();
  const int rows = static_cast<int>(KQBoardFactory::GetDefaultSize().Y);
  // Each row gets a block of numbers as large as the number of layers, so layers within a cell can
  // be sorted without reaching into the next row. With 10 layers and 9 rows, row 0 starts at 90
  // and row 8 at 10. Without a cell the base is 0.
  int order = cell ? layers * (rows - cell->GetBoardPosition().A) : 0;
  if (container) {
    const Kind* layer = container->Layer ? &container->Layer->GetKind() : nullptr;
    const bool isBelowPieces =
        layer && (*layer == LayoutEditLayer::ClassKind || *layer == DynamicHintsLayer::ClassKind ||
                  *layer == UnderlayLayer::ClassKind);
    // Layers below the pieces drop the row part, so that a low row's underlay does not cover the
    // pieces of a higher row.
    order = (isBelowPieces ? 0 : order) + container->GetLayerOrder();
  }
  if (overrideNumber == OnBoardAnimationOrder || overrideNumber == AboveBoardSpecialAnimationOrder) {
    // Lifts the view by a whole board. With 10 layers and 9 rows, a piece in row 8 goes from 10 to
    // 100 and so passes the 90 of row 0.
    order += layers * rows;
  }
  // Numbers outside -1 to 2 change the order within the current layer but leave the layer's name
  // alone. Of those inside, 1 and 2 select the animation layer, while -1 and 0 return the view to
  // the contents layer.
  if (overrideNumber >= -1 && overrideNumber <= AboveBoardSpecialAnimationOrder) {
    const bool isAbove = overrideNumber >= AboveBoardNormalAnimationOrder;
    ActiveDisplayAdapter->SetLayerName(isAbove ? AnimationLayer : ContentsLayer);
  }
  ActiveDisplayAdapter->SetLayerOrder(order);
}

void KQCellElementView::DestroyAnimation(const CellElementPtr& element, float) {
  if (IsUsingASkeletonAsset()) {
    _isLeaving = true;
    // SettleOnce also runs the action if a blocking animation drops the request. Otherwise the view of the
    // removed element would stay.
    QueueAnimation(Animation::Clear, SettleOnce([self = Handle<KQCellElementView>(this)] {
                     if (self) self->EndLeaving();
                   }));
    return;
  }
  for (const auto& extension : Extensions) {
    // The first extension that returns true takes over the removal, and the view is not destroyed
    // here. If none does, a sprite disappears at once.
    if (extension->HandleDestroyAnimation(element)) return;
  }
  Destroy();
}

void KQCellElementView::EndLeaving() {
  // The flag is cleared before Destroy, so a second call, for example from the completion of the
  // clear animation after an early end, does nothing.
  if (std::exchange(_isLeaving, false)) Destroy();
}

void KQCellElementView::QueueAnimation(Animation animation, Action completion) {
  SpineAdapter->QueueAnimation(static_cast<int>(animation), std::move(completion));
}

void KQCellElementView::QueueAnimation(Animation animation, SpineAnimationOverrides overrides,
                                       Action completion) {
  SpineAdapter->QueueAnimationWithOverrides(static_cast<int>(animation), std::move(overrides),
                                            std::move(completion));
}

void KQCellElementView::QueueAnimations(const std::vector<Animation>& animations, Action completion) {
  std::vector<int> values;
  for (const Animation animation : animations) values.push_back(static_cast<int>(animation));
  SpineAdapter->QueueAnimations(values, std::move(completion));
}

void KQCellElementView::AddPersistantAnimation(Animation animation, bool immediate) {
  SpineAdapter->AddPersistantAnimation(static_cast<int>(animation), immediate);
}

void KQCellElementView::RemovePersistantAnimation(Animation animation, bool immediate) {
  SpineAdapter->RemovePersistantAnimation(static_cast<int>(animation), immediate);
}

void KQCellElementView::DoFirstWithPauseUntilSecondSpineAnimation(Animation first, Animation second) {
  SpineAdapter->DoFirstWithPauseUntilSecondSpineAnimation(static_cast<int>(first), static_cast<int>(second));
}

KQCellElementView::Action KQCellElementView::SettleOnce(Action action) {
  struct Pending {
    Action Run;
    void Settle() {
      // Run is emptied before the action is called, so an action that leads back here does not run
      // twice. All copies of the callback share one Pending, whose destructor covers the case that
      // none of them was called.
      if (const Action run = std::exchange(Run, nullptr)) run();
    }
    ~Pending() { Settle(); }
  };
  auto pending = std::make_shared<Pending>();
  pending->Run = std::move(action);
  return [pending] { pending->Settle(); };
}

const std::vector<State>& KQCellElementView::LayeredStates() {
  static const std::vector<State> states = {State::Layer0, State::Layer1, State::Layer2,
                                            State::Layer3, State::Layer4, State::Layer5,
                                            State::Layer6, State::Layer7, State::Layer8};
  return states;
}

const std::vector<State>& KQCellElementView::DirectionalStates() {
  static const std::vector<State> states = {State::Up, State::Down, State::Left, State::Right};
  return states;
}

bool KQCellElementView::AddState(State state) {
  // Layers and directions are separate groups: adding Layer3 removes the other layers but leaves
  // Left in place. A state in neither group removes nothing. The old state is removed first, so it
  // is gone even if the rig turns out to lack the new one.
  const auto replaceOneOf = [&](const std::vector<State>& states, bool addPersistantIdle) {
    if (std::ranges::find(states, state) == states.end()) return;
    for (const State other : states) RemoveState(other, addPersistantIdle);
  };
  replaceOneOf(LayeredStates(), false);
  replaceOneOf(DirectionalStates(), true);
  return SpineAdapter->AddState(static_cast<int>(state), false);
}

bool KQCellElementView::RemoveState(State state, bool addPersistantIdle) {
  return SpineAdapter->RemoveState(static_cast<int>(state), addPersistantIdle);
}

State KQCellElementView::GetElementStateForSquareDirection(int direction) {
  // Diagonals count as vertical, since there are four directional states for eight directions:
  // TopLeft gives Up and BottomRight gives Down. Other values give None.
  switch (direction) {
    case SquareDirection::TopLeft:
    case SquareDirection::Top:
    case SquareDirection::TopRight:
      return State::Up;
    case SquareDirection::BottomLeft:
    case SquareDirection::Bottom:
    case SquareDirection::BottomRight:
      return State::Down;
    case SquareDirection::Left:
      return State::Left;
    case SquareDirection::Right:
      return State::Right;
    default:
      return State::None;
  }
}

void KQCellElementView::Move(bool isStart, int direction) {
  auto* mover = GetExtension<MoverViewExtension>();
  // Views without a mover extension ignore falls.
  if (!mover) return;
  if (isStart) {
    mover->BeginMove(direction);
  } else {
    mover->EndMove();
  }
}

void KQCellElementView::OnAnimationStart(const SpineAnimationIdPtr& id) {
  const std::string spineId = id ? id->SpineId : "", enumId = id ? id->EnumId : "";
  // Both identifiers must match. A repeated idle animation thus keeps its attached effects, while
  // a different request that uses the same spine animation clears them. A null id counts as empty
  // and clears them too, unless the last one was empty as well.
  const bool isSameAsLast = spineId == _lastAnimId && enumId == _lastEnumId;
  if (!isSameAsLast) ClearVFX();
  _lastAnimId = spineId;
  _lastEnumId = enumId;
  if (spineId.empty() || !SpineAdapter->Translator) return;
  const SpineInformationTranslator& translator = *SpineAdapter->Translator;
  const std::string key = translator.GetDataKey(*id);
  const SpineAnimationData* data = translator.Information->AnimationSet.GetData(key);
  if (!data) return;
  // The overrides are functions asked at the moment the animation starts, not when it was
  // requested. Sound and effects can be suppressed separately.
  if (!id->Overrides.WillIgnoreAudio || !id->Overrides.WillIgnoreAudio()) {
    SpineAnimationContent::PlayAnimationAudio(*data, key, isSameAsLast);
  }
  if (!id->Overrides.WillIgnoreVFX || !id->Overrides.WillIgnoreVFX()) PlayAnimationVfx(*data, key);
}

void KQCellElementView::PlayAnimationVfx(const SpineAnimationData& data, const std::string& animationKey) {
  if (!data.VfxData || !data.VfxData->IsEnabled) return;
  std::string key = SpineAnimationContent::GetVfxKey(data.VfxData->GetRelevantIdentifier(), animationKey);
  // Replaces the effect of a tile's clear animation when the tile goes for another reason than a
  // match. This happens before the lookup below, so that the map holds the key that was really
  // played.
  if (IsMarkedForSpecialDestruction && key.find("Clear") != std::string::npos &&
      As<Tile>(LastElement.get())) {
    key = VFXConstants::VFX_TileClearSpecial;
  }
  const bool isAttached = data.VfxData->AttachedToSpine;
  // A repeating animation starts again and again; without this check, each round would add another
  // copy of its attached effect.
  if (isAttached && _activeVFXViews.Get(key)) return;
  auto input = std::make_shared<VFXInput>();
  input->StartingPoint = GetTransform().Position();
  input->ViewAccessor = ViewAccessor;
  input->OptionalElement = LastElement;
  input->Layout = Grid;
  VFXView* effect = VFXContent::PlayVfx(key, input);
  // Effects that are not attached are left to run out on their own: they are not stored, so
  // ClearVFX does not cut them short.
  if (!effect || !isAttached) return;
  effect->Object().SetParent(&Object(), true);
  _activeVFXViews.Set(key, effect);
}

void KQCellElementView::ClearVFX() {
  // The map is emptied before the loop, so ending an effect cannot disturb the iteration.
  for (const auto& [key, effect] : std::exchange(_activeVFXViews, {})) {
    // The effect may have ended and been reused elsewhere.
    if (effect && effect->Object().Parent() == &Object()) effect->ForceDestroy();
  }
}

void KQCellElementView::AnimateSwapSuccess(WatcherPtr watcher) {
  // Fills in defaults for values that were not set. They are stored in the fields and serve later
  // swaps as well.
  if (SwapAnimationCurve.IsEmpty()) SwapAnimationCurve = Curve::EaseInOut(0, 0, 1, 1);
  if (SwapAnimationDuration <= 0) SwapAnimationDuration = 0.06f;
  StartMovement(SlideToCell(std::move(watcher)));
}

Routine KQCellElementView::SlideToCell(WatcherPtr watcher) {
  const std::function<void()> mark = watcher ? watcher->MakeMark() : nullptr;
  const double start = GetEngine().Time().Now;
  // The target is read once, so ParentPosition must already be that of the new cell. Later changes
  // are not followed.
  const Vec3 from = GetTransform().Position(), to = ParentPosition;
  while (true) {
    const float elapsed = static_cast<float>(GetEngine().Time().Now - start);
    if (elapsed >= SwapAnimationDuration) break;
    // Not Lerp, because the curve may exceed 1.
    GetTransform().SetPosition(from +
                               (to - from) * SwapAnimationCurve.Evaluate(elapsed / SwapAnimationDuration));
    co_await NextFrame();
  }
  // The loop ends without evaluating the curve at 1, so the exact position is set here before the
  // watcher is told.
  GetTransform().SetPosition(to);
  if (mark) mark();
}

Routine KQCellElementView::SwapFailMovementAnimation(Handle<CellElementView> other, float duration) {
  // The other view is needed just for its position at the start; it may disappear during the
  // movement.
  if (!other) co_return;
  const Vec3 start = GetTransform().Position(), end = ParentPosition;
  // The pieces meet halfway. The whole routine takes three times the duration: one out, one back
  // and one for the shake, so 0.1 gives 0.3 s.
  const Vec3 middle = start + (other->GetTransform().Position() - start) * 0.5f;
  co_await Change(start, middle, duration, &Transform::SetPosition, &GetTransform());
  co_await Change(middle, end, duration, &Transform::SetPosition, &GetTransform());
  // A shake to both sides.
  const Vec3 side = (middle - end) * 0.12f;
  // For cells 1 unit apart, the middle is 0.5 away and the shake reaches 0.06 to each side. The
  // last step ends exactly on the cell.
  for (const Vec3 place : {end - side, end + side, end}) {
    co_await Change(GetTransform().Position(), place, duration / 3, &Transform::SetPosition, &GetTransform());
  }
}

Routine KQCellElementView::SwapFailSquishAnimation(float duration) {
  const Vec3 start = GetTransform().LocalScale(), middle = start * 0.6666667f;
  co_await Change(start, middle, duration, &Transform::SetLocalScale, &GetTransform());
  // Returns to a scale of 1, not to the starting scale, so a squish that begins during another one
  // still ends at full size. It changes the scale alone and can run beside the movement above.
  co_await Change(middle, {1, 1, 1}, duration, &Transform::SetLocalScale, &GetTransform());
}
