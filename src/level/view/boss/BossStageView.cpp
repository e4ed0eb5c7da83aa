/*
 * Turns a boss level's update packages into animations of the boss and its HUD. The constructor
 * binds a handler to each boss package type, and DoUpdateOnView offers a package to these before
 * the base class. AddedToController creates the delivery helper that hit packages go through, so
 * it has to run before the first hit; ApplyCanvasExtensions supplies the HUD. A hit flies a piece
 * to the boss and then plays the reaction. Two flags carry state between packages: one keeps the
 * win from playing twice, the other holds a stun back until the health bar is done.
 */
#include "level/view/boss/BossStageView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "level/rules/boss/BossMechanics.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/boss/BossAttackAnimatedEffect.h"
#include "level/view/boss/BossHudStageWindowExtension.h"
#include "level/view/stage/KQDeliverItemToStageExtension.h"
#include "level/view/vfx/VFXConstants.h"
#include "level/view/vfx/VFXContent.h"

namespace {

const Logger logger("BossStageView");
// Time a piece takes to reach the boss. The hit reaction and the win animation are delayed by the
// same amount, so changing it moves all three together.
constexpr float Flight = 0.5f;

}  // namespace

BossStageView::BossStageView() {
  using Mark = PackageHandlers::Mark;
  Packages.On<BossCreationUpdatePackage>([this](const auto& package, const WatcherPtr&, const Mark&) {
    HandleStageCreationUpdate(package.ActiveBoss.get());
  });
  Packages.On<BossHitUpdatePackage>([this](const auto&, const WatcherPtr& watcher, const Mark& mark) {
    _delivery->HandleDeliveryUpdate(
        std::static_pointer_cast<const ItemDeliveryUpdatePackage>(watcher->Package), false);
    Delay(mark, 0.25f);
  });
  Packages.On<BossHealthUpdatePackage>(
      [this](const auto& package, const WatcherPtr&, const Mark&) { HandleHealth(package.Health); });
  Packages.On<BossRoundHealthDropUpdatePackage>([this](const auto& package, const WatcherPtr&, const Mark&) {
    if (BossHud)
      BossHud->HealthView->UpdateRoundHealth(package.NewHealth, [this] { AnimateBossStunIfNeeded(); });
  });
  Packages.On<BossStunUpdatePackage>(
      [this](const auto& package, const WatcherPtr&, const Mark&) { HandleStun(package); });
  Packages.On<BossAttackUpdatePackage>([this](const auto& package, const WatcherPtr& watcher, const Mark&) {
    auto* board = GetActiveModule<KQBoardView>();
    // These checks come before RequireMarks, so that the watcher isn't told to expect marks for an
    // attack that is never shown.
    if (!board || !BossView) return;
    // Both the effect and this handler give a mark.
    watcher->RequireMarks(1);
    BossAttackAnimatedEffect::Make(package.BossAttackType, *BossView, *board, BossHud.Get())
        ->Attack(package, watcher);
  });
  Packages.On<BossTellUpdatePackage>(
      [this](const auto& package, const WatcherPtr&, const Mark&) { HandleTell(package); });
  Packages.On<BossTauntUpdatePackage>([this](const auto&, const WatcherPtr&, const Mark&) {
    if (BossView && !BossView->DoesCurrentStateContainBossWeaponsState())
      BossView->QueueAnimation(Animation::Taunt);
  });
}

void BossStageView::Describe(Fields& fields) {
  KQStageView::Describe(fields);
  fields("BossView", BossView, FieldRule::Required);
}

void BossStageView::AddedToController(LevelViewController& controller) {
  KQStageView::AddedToController(controller);
  _delivery = std::make_unique<KQDeliverItemToStageExtension>(*Accessor);
  _delivery->ElementDeliveryLayerOrderOverride = KQCellElementView::AboveBoardNormalAnimationOrder;
  _delivery->GetCustomer = [this](const Customer&) { return BossView.Get(); };
  _delivery->DoCustomerUpdateOrder = [](CustomerView&, const Order&) {};
  _delivery->DoCustomerDelivery = [this](const auto& element, CellElementView* piece, const auto&) {
    DoDeliveryAnimation(element, piece);
  };
  if (auto* board = GetActiveModule<KQBoardView>()) board->IsAStageCollecting = true;
}

void BossStageView::ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) {
  KQStageView::ApplyCanvasExtensions(extensions);
  for (const auto& rect : extensions) {
    // A rect may be null or lack the extension. If several have it, the last one wins.
    auto* window = rect ? rect->Object().GetComponent<BossHudStageWindowExtension>() : nullptr;
    if (window) BossHud = window;
  }
}

bool BossStageView::DoesViewRespondToPackage(const BaseUpdatePackage& package) const {
  return Packages.Accept(package) || KQStageView::DoesViewRespondToPackage(package);
}

bool BossStageView::DoUpdateOnView(const WatcherPtr& watcher) {
  return Packages.Show(watcher) || KQStageView::DoUpdateOnView(watcher);
}

void BossStageView::HandleStageCreationUpdate(const Boss* boss) {
  // Set even without a boss, so that the level can start.
  IsReadyForStart = true;
  if (!boss || !BossView || !BossHud) return logger.Error("the level has no boss to show");
  BossView->LoadSkeleton(GlobalProfile->CustomerPresets, boss->Name);
  BossHud->InitializeWithBoss(*boss);
  BossView->GetTransform().SetPosition(BossHud->GetCustomerPosition());
  const BossAttack* attack = boss->GetActiveAttack();
  logger.Debug("Check Uses Arms: Attack - {0}", attack ? attack->GetKind().Name() : "none");
  BossView->BeginEntranceAnimations(As<BossBoardSlapAttack>(attack) || As<BossSwipeAttack>(attack));
  BossHud->HealthView->PlayEnterAnimation();
  BossHud->WeaknessView->PlayWeaknessEnterAnimation();
}

// ---- Hits

void BossStageView::DoDeliveryAnimation(const std::shared_ptr<CellElement>& element, CellElementView* piece) {
  auto* view = dynamic_cast<KQCellElementView*>(piece);
  // Without a boss there is nothing to fly to, so the piece is removed at once and no hit is
  // played.
  if (!BossView) {
    if (piece) piece->Destroy();
    return;
  }
  if (view) {
    view->QueueAnimation(ElementAnimationOptions::Delivery);
    // The callback keeps a handle and tests it, because the piece may already be gone when the
    // flight ends.
    RunCoroutine(MoveAndDestroyItemAnimation(&view->GetTransform(), BossView->GetPositionFaceHitBoss(),
                                             Flight, 0, [piece = Handle<CellElementView>(view)] {
                                               if (piece) piece->Destroy();
                                             }));
  }
  // Timed separately from the flight, so the reaction also plays when there is no piece to
  // animate. The lambda shares ownership of the element, which keeps it alive during the wait.
  if (element) Delay([this, element] { AnimateBossGettingHit(element); }, Flight);
}

void BossStageView::AnimateBossGettingHit(const std::shared_ptr<CellElement>& element) {
  // Runs after a delay, so the boss is checked again. The element must not be null, as it is
  // dereferenced below; the caller tests it.
  if (!BossView) return;
  BossView->QueueAnimation(Animation::Eat);
  auto hit = std::make_shared<VFXBossHitInput>();
  hit->Parent = &BossView->GetTransform();
  hit->Element = element;
  hit->StartingPoint = BossView->GetPositionFaceHitBoss();
  VFXContent::PlayVfx(VFXConstants::VFX_Boss_Hit, hit);
  if (BossHud) BossHud->ReactToBossGettingHit(*element);
}

// For health 3, 0, 0 the bar is updated three times but the win starts once: 3 fails the first
// test and leaves the flag alone, the first 0 sets it, and the second 0 finds it set.
void BossStageView::HandleHealth(int health) {
  if (BossHud) BossHud->HealthView->UpdateHealth(health);
  // Delays the win animation until the last piece has reached the boss.
  if (health <= 0 && !std::exchange(_hasAnimatedWin, true)) {
    // BlockSessionEnd runs as the lambda is created, not when the delay is over, so the block
    // already covers the wait.
    Delay([this, end = BlockSessionEnd()] { AnimatePlayerWin(end); }, Flight);
  }
}

std::function<void()> BossStageView::BlockSessionEnd() {
  Accessor->IncrementSessionEndBlock();
  return KQCellElementView::SettleOnce([stage = Handle(this)] {
    if (stage && stage->Accessor) stage->Accessor->DecrementSessionEndBlock();
  });
}

void BossStageView::AnimatePlayerWin(const std::function<void()>& end) {
  if (!BossView) return;
  BossView->ClearAnyBossWeaponStates();
  BossView->RemoveAllPersistantAnimations();
  if (BossHud) {
    // Empties the slow bar now. Normally that happens at the end of the round.
    BossHud->HealthView->UpdateRoundHealth(0, nullptr);
    BossHud->HealthView->PlayBossHasLostAnimation();
  }
  BossView->QueueAnimation(Animation::CelebrateCycle, end);
}

// ---- The boss's turn

void BossStageView::HandleStun(const BossStunUpdatePackage& package) {
  // The start of a stun is only noted here; AnimateBossStunIfNeeded shows it later. A package that
  // ends the stun also clears the note, so a stun not shown by then is dropped.
  _shouldAnimateBossStun = package.IsStunned;
  if (package.IsStunned || !BossView) return;
  BossView->ClearAnyBossWeaponStates();
  BossView->RemoveState(State::BossStun, true);
  BossView->SetActiveBossArmsView(package.DoesNextStageUseArms);
  if (package.DoesNextStageUseArms) BossView->QueueAnimation(Animation::BossBringArmsOut);
  if (BossHud) BossHud->HealthView->PlayBossIsStunnedAnimation(false);
}

void BossStageView::AnimateBossStunIfNeeded() {
  // The exchange clears the flag before the other tests, so a stun skipped because of the win or a
  // missing boss isn't shown later.
  if (!std::exchange(_shouldAnimateBossStun, false) || !BossView || _hasAnimatedWin) return;
  BossView->ClearAnyBossWeaponStates();
  BossView->AddState(State::BossStun, true);
  if (BossHud) BossHud->HealthView->PlayBossIsStunnedAnimation(true);
}

void BossStageView::HandleTell(const BossTellUpdatePackage& package) {
  if (!BossView) return;
  const std::string& attack = package.BossAttackType;
  // Any type that is neither a slap nor a swipe is shown as the gun.
  BossView->AddState(attack == BossBoardSlapAttack::ClassKind.Name() ? State::BossSlap
                     : attack == BossSwipeAttack::ClassKind.Name()   ? State::BossSwipe
                                                                     : State::BossGun,
                     false);
  BossView->QueueAnimation(Animation::BossTell);
}

// ---- The end of the moves

void BossStageView::IsUnderOrEqualToLowMoves(int moves) {
  // Only 0 adds the animation; with 3 moves left, for example, the call just goes on to the base
  // class.
  if (moves == 0 && BossView) BossView->AddPersistantAnimation(Animation::NoMoves, false);
  KQStageView::IsUnderOrEqualToLowMoves(moves);
}

void BossStageView::AnimateLimitReached() {
  if (BossView) BossView->AddPersistantAnimation(Animation::NoMoves, true);
}

void BossStageView::AnimateCharacterContinue() {
  if (BossView) BossView->RemovePersistantAnimation(Animation::NoMoves);
}

void BossStageView::AnimateCharactersLoss() {
  if (!BossView) return;
  BossView->RemoveAllPersistantAnimations();
  BossView->QueueAnimation(Animation::LoseCycle);
  // The block starts now and the delay lifts it after 2.5, which leaves the losing animation time
  // to play. Without a boss the method has already returned and blocks nothing.
  Delay(BlockSessionEnd(), 2.5f);
}
