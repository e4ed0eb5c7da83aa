/*
 * Turns the game's animation and state numbers into named requests for one rig and passes them to
 * a controller that picks what plays. A request gets its rig name from the translator or the
 * view's own function, is grouped into a bundle, receives the view's rules and then goes to the
 * controller as a queued or a persistent bundle. Active states are part of the names, so a change
 * of state has to rebuild the idle bundle. The controller exists from initialization until Clean,
 * but it starts only once OnStart has run too; the two can come in either order.
 */
#include "presentation/skeletons/SpineDisplayAdapter.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/widgets/UiSkeleton.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("SpineDisplayAdapter");
}

void SpineDisplayAdapter::Describe(Fields& fields) {
  fields("Renderer", Renderer);
  fields("Graphic", Graphic);
}

Component* SpineDisplayAdapter::SpineAsset() const {
  return Renderer ? static_cast<Component*>(Renderer.Get()) : Graphic.Get();
}

SkeletonPlayer* SpineDisplayAdapter::Player() const {
  return Graphic ? static_cast<SkeletonPlayer*>(Graphic.Get()) : Renderer.Get();
}

::Skeleton* SpineDisplayAdapter::Skel() const {
  const SkeletonPlayer* player = Player();
  return player ? player->GetSkeleton() : nullptr;
}

// Reads the rig from the player instead of Asset, because InitializeWithoutAsset leaves Asset as
// it was.
std::shared_ptr<SkeletonData> SpineDisplayAdapter::DataAsset() const {
  const SkeletonPlayer* player = Player();
  return player ? player->Rig : nullptr;
}

// Does nothing while the adapter is initialized; Clean has to run before another rig or skin can
// be set.
void SpineDisplayAdapter::Initialize(const std::shared_ptr<SkeletonData>& asset, const std::string& uniqueId,
                                     const std::string& skinId, bool overwrite) {
  SkeletonPlayer* player = Player();
  if (IsInitialized || !player) return;
  // Rigs are compared by pointer. Clean keeps Asset, so a reused adapter that gets the same rig
  // skips the rebuild and only changes the skin and the pose. A null asset on a new adapter also
  // counts as unchanged.
  if (asset != Asset) {
    Asset = asset;
    player->Rig = asset;
    player->InitialSkin = skinId;
    player->IsLooping = false;
    player->Initialize(overwrite);
  } else if (::Skeleton* skeleton = player->GetSkeleton()) {
    // A missing skin is logged, and the setup continues without it.
    if (!skeleton->SetSkin(skinId)) logger.Warn("{0} has no skin \"{1}\"", uniqueId, skinId);
    skeleton->SetToSetupPose();
  }
  // Reverts the false that Clean leaves behind.
  player->IsValid = true;
  StartController(uniqueId);
}

void SpineDisplayAdapter::InitializeWithoutAsset(const std::string& uniqueId) {
  if (!IsInitialized && Player()) StartController(uniqueId);
}

// Needs a player, which both callers check. The player's rig and state are read here, so the rig
// has to be in place before the call.
void SpineDisplayAdapter::StartController(const std::string& uniqueId) {
  const SkeletonPlayer& player = *Player();
  Animation = std::make_shared<SpineAnimationController>(uniqueId, player.Rig, player.ShareState());
  IsInitialized = true;
  // OnStart may have come before the rig was known; in that case the controller is started here.
  if (_hasStarted) Animation->Initialize();
}

void SpineDisplayAdapter::OnStart() {
  // Clean doesn't reset this flag, so an adapter that is reused after its first start begins
  // playing as soon as it is initialized.
  _hasStarted = true;
  if (IsInitialized) Animation->Initialize();
}

// The transform is reset even if the adapter isn't initialized. The remaining steps need a
// controller and are skipped on a second call. Asset, Translator and the view's rules stay for the
// next use.
void SpineDisplayAdapter::Clean(bool shouldCleanTransform) {
  if (Transform* transform = GetTransform(); transform && shouldCleanTransform) {
    transform->SetLocalScale(DeviceInfo::GetAspectRatioMultiplier());
    transform->SetLocalPosition({});
    transform->SetLocalRotation(0);
  }
  if (!std::exchange(IsInitialized, false)) return;
  ActiveStates.clear();
  // The local pointer keeps the controller alive until its bundles are removed. Animation is
  // already null by then, so a request made while the tracks are cleared can't reach it;
  // AddAnimationBundle runs its completion at once instead.
  const auto controller = std::exchange(Animation, nullptr);
  // Prevents the end of an animation from starting the next one.
  controller->IsInitialized = false;
  if (SkeletonPlayer* player = Player()) {
    player->IsLooping = false;
    player->IsValid = false;
    if (player->GetState()) player->GetState()->ClearTracks();
  }
  controller->CleanBundles();
}

// The value isn't stored in the adapter: if there is no UI skeleton and the renderer has no
// skeleton yet, the call has no effect and must be repeated later.
void SpineDisplayAdapter::SetAlpha(float alpha) {
  if (Graphic) {
    Graphic->Color.A = alpha;
  } else if (::Skeleton* skeleton = Skel()) {
    skeleton->Color.A = alpha;
  }
}

// Like the two layer setters, this affects only a renderer and does nothing for a UI skeleton.
void SpineDisplayAdapter::SetValid(bool isValid) {
  if (Renderer) Renderer->IsValid = isValid;
}

void SpineDisplayAdapter::SetActive(bool isActive) {
  if (Component* asset = SpineAsset()) asset->Object().SetActive(isActive);
}

void SpineDisplayAdapter::SetLayerName(const std::string& name) {
  if (Renderer) Renderer->SetLayerName(name);
}

void SpineDisplayAdapter::SetLayerOrder(int order) {
  if (Renderer) Renderer->SetLayerOrder(order);
}

Transform* SpineDisplayAdapter::GetTransform() const {
  const Component* asset = SpineAsset();
  return asset ? &asset->GetTransform() : nullptr;
}

// Multiplies the current scale, so calls add up: two calls with 0.5 leave a quarter of the size.
void SpineDisplayAdapter::ApplyDefaultScale(float modifier) {
  if (Transform* transform = GetTransform()) transform->SetLocalScale(transform->LocalScale() * modifier);
}

// Without a translator any state is accepted. Before initialization the state is stored, but no
// idle bundle is made for it.
bool SpineDisplayAdapter::AddState(int state, bool immediate) {
  if (Translator && !Translator->HasState(StateType.NameOf(state))) {
    logger.Trace("This state '{0}' is not supported on rigName: {1}", state,
                 Animation ? Animation->GetRigNameForDebug() : "");
    return false;
  }
  if (!ActiveStates.insert(state).second) return false;
  // Must follow the insertion, since the name of the new idle bundle is built from ActiveStates.
  AddPersistantAnimation(IdleAnimation, immediate);
  return true;
}

// Without addPersistantIdle the current idle bundle keeps the name that includes the removed
// state, until something else replaces it. This suits a caller that is about to change more
// states.
bool SpineDisplayAdapter::RemoveState(int state, bool addPersistantIdle) {
  if (ActiveStates.erase(state) == 0) return false;
  if (addPersistantIdle) AddPersistantAnimation(IdleAnimation, false);
  return true;
}

void SpineDisplayAdapter::AddPersistantAnimation(int animation, bool immediate) {
  const int priority = GetPriority ? GetPriority(animation) : -1;
  if (!IsInitialized || priority < 0) return;
  // If the animation has no name in the rig, the bundle that already has this priority stays in
  // place.
  if (const auto bundle = MakeBundleWithAnimations({animation}, {})) {
    Animation->AddPersistantBundleAtPriority(bundle, priority, immediate);
  }
}

void SpineDisplayAdapter::RemovePersistantAnimation(int animation, bool immediate) {
  const int priority = GetPriority ? GetPriority(animation) : -1;
  if (IsInitialized && priority >= 0) Animation->RemovePersistantBundleAtPriority(priority, immediate);
}

void SpineDisplayAdapter::RemoveAllPersistantAnimations() {
  if (IsInitialized) Animation->RemoveAllPersistantAnimations();
}

void SpineDisplayAdapter::QueueAnimation(int animation, Action completion) {
  QueueAnimations({animation}, std::move(completion));
}

void SpineDisplayAdapter::QueueAnimations(const std::vector<int>& animations, Action completion) {
  // The completion is copied into the bundle and also passed on, but AddAnimationBundle calls the
  // second copy only if there is no bundle to play.
  AddAnimationBundle(IsInitialized ? MakeBundleWithAnimations(animations, completion) : nullptr, completion);
}

void SpineDisplayAdapter::QueueAnimationWithOverrides(int animation, SpineAnimationOverrides overrides,
                                                      Action completion) {
  SpineAnimationBundlePtr bundle;
  if (const auto id =
          IsInitialized ? MakeSpineAnimationIdWithOverride(animation, std::move(overrides)) : nullptr) {
    bundle = MakeBundleWithAnimationsIdList(animation, animation, {id}, completion);
  }
  AddAnimationBundle(bundle, completion);
}

void SpineDisplayAdapter::AddAnimationBundle(const SpineAnimationBundlePtr& bundle,
                                             const Action& completion) {
  if (bundle && Animation) {
    Animation->AddBundle(bundle);
  } else if (completion) {
    completion();
  }
}

// The rules are those of the first animation. Nothing happens if it has no name in the rig or the
// adapter isn't initialized.
void SpineDisplayAdapter::DoFirstWithPauseUntilSecondSpineAnimation(int first, int untilSecond) {
  const auto id = IsInitialized ? MakeSpineAnimationIdWithOverride(first, {}) : nullptr;
  if (!id) return;
  auto bundle = std::make_shared<HoldPoseAnimationBundle>(std::vector{id});
  ApplyRules(*bundle, first);
  // The name is fixed with the states that are active now; a later change of state doesn't update
  // it.
  bundle->OptionalEndHoldPoseAnimationId = AnimationToString(untilSecond);
  Animation->AddBundle(bundle);
}

SpineAnimationBundlePtr SpineDisplayAdapter::MakeBundlesWithDirectAnimations(
    const std::vector<std::string>& spineNames, Action completion) const {
  std::vector<SpineAnimationIdPtr> ids;
  for (const std::string& name : spineNames) {
    auto id = std::make_shared<SpineAnimationId>();
    id->SpineId = name;
    ids.push_back(std::move(id));
  }
  auto bundle = std::make_shared<SpineAnimationBundle>(std::move(ids));
  // There is no number for these animations, so the view's rule functions receive -1 and have to
  // accept it.
  ApplyRules(*bundle, -1);
  bundle->OnGroupCompletion = std::move(completion);
  return bundle;
}

// Takes a snapshot: the name and the list of states don't follow later changes of ActiveStates, so
// a changed state needs a new request.
SpineAnimationIdPtr SpineDisplayAdapter::MakeSpineAnimationIdWithOverride(
    int animation, SpineAnimationOverrides overrides) const {
  std::string name = AnimationToString(animation);
  if (name.empty()) return nullptr;
  auto id = std::make_shared<SpineAnimationId>();
  id->SpineId = std::move(name);
  id->EnumId = AnimationToEnumName(animation);
  id->States.assign(ActiveStates.begin(), ActiveStates.end());
  id->Overrides = std::move(overrides);
  return id;
}

std::vector<std::string> SpineDisplayAdapter::ActiveStateNames() const {
  std::vector<std::string> names;
  for (const int state : ActiveStates) names.push_back(StateType.NameOf(state));
  return names;
}

// An empty result means that the animation can't be played, and no request is made for it. That is
// also the result if there is neither a translator nor an override function.
std::string SpineDisplayAdapter::AnimationToString(int animation) const {
  if (!Translator) return OverrideAnimationString ? OverrideAnimationString(animation) : "";
  const std::string name = AnimationType.NameOf(animation);
  return name.empty() ? ""
                      : Translator->GetSpineAnimationNameFromEligibleData(name, ActiveStateNames(), false);
}

std::string SpineDisplayAdapter::AnimationToEnumName(int animation) const {
  if (!Translator) return OverrideAnimationString ? OverrideAnimationString(animation) : "";
  const std::string name = AnimationType.NameOf(animation);
  return name.empty() ? "" : Translator->GetEnumAnimationFromEligibleData(name, ActiveStateNames());
}

// Rules that the view leaves unset have defaults: the bundle can be queued, interrupts others and
// doesn't block them. Testing the function first also avoids calling an empty one, which would
// throw.
void SpineDisplayAdapter::ApplyRules(SpineAnimationBundle& bundle, int animation) const {
  bundle.IsAbleToBeQueued = !DoesQueue || DoesQueue(animation);
  bundle.WillInterruptAnimations = !DoesInterrupt || DoesInterrupt(animation);
  bundle.BlocksOthersFromInterrupting = DoesBlock && DoesBlock(animation);
  bundle.OnAnimationStartAction = OnAnimationStart;
  bundle.OnAnimationEndAction = OnAnimationEnd;
}

// The first animation is required, later ones are optional. For {1, 2, 3}, a missing name for 2
// gives a bundle of 1 and 3, while a missing name for 1 gives null.
SpineAnimationBundlePtr SpineDisplayAdapter::MakeBundleWithAnimations(const std::vector<int>& animations,
                                                                      Action completion) const {
  std::vector<SpineAnimationIdPtr> ids;
  for (const int animation : animations) {
    if (auto id = MakeSpineAnimationIdWithOverride(animation, {})) {
      ids.push_back(std::move(id));
    } else if (ids.empty()) {
      return nullptr;
    }
  }
  // Only an empty list of animations gets here without ids; front() and back() below would be
  // undefined for it.
  if (ids.empty()) return nullptr;
  return MakeBundleWithAnimationsIdList(animations.front(), animations.back(), std::move(ids),
                                        std::move(completion));
}

// The first animation decides how the bundle competes with others, the last one whether its final
// pose is held.
SpineAnimationBundlePtr SpineDisplayAdapter::MakeBundleWithAnimationsIdList(
    int first, int last, std::vector<SpineAnimationIdPtr> ids, Action completion) const {
  auto bundle = std::make_shared<SpineAnimationBundle>(std::move(ids));
  ApplyRules(*bundle, first);
  bundle->OnGroupCompletion = std::move(completion);
  if (Translator && Translator->Information) {
    // The lookup uses the plain name without states, so the pose setting is the same in all
    // states.
    const auto* data = Translator->Information->AnimationSet.GetData(AnimationType.NameOf(last));
    if (data && data->PoseData) bundle->DoesHoldPoseUntilInterrupt = data->PoseData->IsEnabled;
  }
  return bundle;
}
