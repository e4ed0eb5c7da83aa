/*
 * Stages the boss's attacks on the board. A factory picks the effect for an attack type; its
 * attack plays the boss's animation, then schedules the shared visuals and the hits as delayed
 * callbacks on the board, timed from the start of the attack. The watcher ties this to the
 * playback of updates: each hit registers a mark up front and calls it when its visuals are over.
 * As the effect may be gone by then, the callbacks capture the board, pieces and handles they need
 * instead of the effect itself.
 */
#include "level/view/boss/BossAttackAnimatedEffect.h"

#include "level/view/animation/BoardExpansiveAnimationsController.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/boss/BossCharacterView.h"
#include "level/view/boss/BossHudStageWindowExtension.h"
#include "level/view/hud/HudView.h"
#include "level/view/vfx/HopEffect.h"
#include "level/view/vfx/VFXConstants.h"
#include "level/view/vfx/VFXContent.h"
#include "presentation/popups/AnimatedDimmer.h"

namespace {

using CharacterAnimation = CharacterAnimationOptions;
using CharacterState = CharacterStateOptions;

// Times from the start of the attack, and durations, in seconds. Must match the boss's animations.
constexpr float SlapLands = 1;
constexpr float HandLands = 0.7f, HandSweeps = 1.5f;
constexpr float GunFires = 0.5f;
constexpr float SweepDuration = 0.25f, ShotDuration = 0.5f;

}  // namespace

std::unique_ptr<BossAttackAnimatedEffect> BossAttackAnimatedEffect::Make(const std::string& attackType,
                                                                         BossCharacterView& view,
                                                                         KQBoardView& board,
                                                                         BossHudStageWindowExtension* hud) {
  if (attackType == BossBoardSlapAttack::ClassKind.Name())
    return std::make_unique<BossSlapAnimatedEffect>(view, board, hud, CharacterState::BossSlap);
  if (attackType == BossSwipeAttack::ClassKind.Name())
    return std::make_unique<BossSwipeAnimatedEffect>(view, board, hud, CharacterState::BossSwipe);
  // Every type other than slap and swipe gets the throw effect, so a new attack type needs its own
  // case above.
  return std::make_unique<BossThrowAnimatedEffect>(view, board, hud, CharacterState::BossGun);
}

void BossAttackAnimatedEffect::Attack(const BossAttackUpdatePackage& package, const WatcherPtr& watcher) {
  // The attack state is added before the animation is queued and removed after it, so the three
  // calls must stay in this order.
  View.AddState(AttackState, false);
  View.QueueAnimation(CharacterAnimation::BossActivate);
  View.RemoveState(AttackState, true);
  ProcessAttack();
  ProcessHits(package, watcher);
  // Comes last, because the overrides of ProcessHits must have registered their marks before the
  // watcher is told that no more will follow.
  watcher->MarkCompleted();
}

void BossAttackAnimatedEffect::ShakeBoard(KQBoardView& board) {
  VFXInput input;
  input.ViewAccessor = &board;
  input.Layout = board.GetGrid();
  HopEffect::BoardShakeHop(input, "");
}

// ---- Slap

void BossSlapAnimatedEffect::ProcessAttack() {
  Board.Delay(
      [board = &Board] {
        VFXContent::PlayVfx(VFXConstants::VFX_Flash, nullptr);
        ShakeBoard(*board);
      },
      SlapLands);
}

void BossSlapAnimatedEffect::ProcessHits(const BossAttackUpdatePackage& package, const WatcherPtr& watcher) {
  const auto* slap = As<BossSlapAttackUpdatePackage>(&package);
  // Without new positions no mark is required, so a slap that doesn't shuffle leaves only the
  // flash and the shake.
  if (!slap || slap->NewPositionsAfterTheShuffle.empty()) return;
  watcher->RequireMarks(1);
  // The shuffle starts at 1 s, together with the flash, and the mark follows 0.5 s later, at 1.5
  // s. The mark is made now, not in the callback, so that the watcher already counts it when
  // Attack completes it.
  Board.Delay(
      [board = &Board, watcher, positions = slap->NewPositionsAfterTheShuffle, mark = watcher->MakeMark()] {
        board->GetBoardExpansiveAnimationsController()->StartForcedShuffleAnimation(positions, watcher);
        board->Delay(mark, 0.5f);
      },
      SlapLands);
}

// ---- Swipe

void BossSwipeAnimatedEffect::ProcessAttack() {
  AnimatedDimmer* dimmer = Board.GetBoardDimmer();
  if (dimmer) {
    // The cutout is prepared before the vignette fades in. Without a HUD extension there is no
    // spotlight to cut out, and the vignette covers the board without a gap.
    if (Hud) dimmer->PrepareVignetteCutout(*Hud->Spotlight);
    dimmer->AnimateVignetteIn();
  }
  Board.Delay([board = &Board] { ShakeBoard(*board); }, HandLands);
}

void BossSwipeAnimatedEffect::ProcessHits(const BossAttackUpdatePackage& package, const WatcherPtr& watcher) {
  for (const BossElementReplacement& replacement : package.Replacements) {
    if (replacement.OldElement) SweepOff(replacement.OldElement->UniqueId(), watcher);
  }
  // This mark is required even if no piece is swept off, so the swipe lasts at least until 1.5 +
  // 0.25 = 1.75 s.
  watcher->RequireMarks(1);
  Board.Delay(
      [dimmer = Handle(Board.GetBoardDimmer()), mark = watcher->MakeMark()] {
        if (dimmer) {
          // The cutouts are removed only when the vignette has faded out, or they would vanish
          // while it is still visible. The dimmer may be gone by then, hence the second check.
          dimmer->AnimateVignetteOut([dimmer] {
            if (dimmer) dimmer->RemoveVignetteCutouts();
          });
        }
        mark();
      },
      HandSweeps + SweepDuration);
}

// Runs one piece through three steps: it is raised above the board at once, hops at 0.7 s when the
// hand lands, and slides to the right from 1.5 s to 1.75 s. The item is deleted at the end of the
// slide, and only then is its mark called.
void BossSwipeAnimatedEffect::SweepOff(int elementId, const WatcherPtr& watcher) {
  const ElementContainerPtr piece = Board.GetElementView(elementId);
  // A piece without a suitable view can't be animated; it is deleted at once and needs no mark.
  if (!KQCellElementView::Of(piece)) return Board.DeleteItem(elementId, true);
  watcher->RequireMarks(1);
  piece->Reorder(KQCellElementView::AboveBoardNormalAnimationOrder);
  Board.Delay(
      [piece] {
        if (auto* view = KQCellElementView::Of(piece)) view->QueueAnimation(ElementAnimationOptions::HopUp);
      },
      HandLands);
  const auto sweep = [board = &Board, piece, elementId, mark = watcher->MakeMark()] {
    auto* view = KQCellElementView::Of(piece);
    if (!view) return board->DeleteItem(elementId, true);
    const HudView* hud = board->GetActiveHud();
    Vec3 target = view->GetTransform().Position();
    // One cell beyond the HUD's right border, so that the piece is out of sight before it is
    // deleted. With the border at 10 and cells of 1, the target is 11. Without a HUD the piece
    // moves just one cell from its own place.
    target.X = (hud ? hud->GetRightBorderPosition().X : target.X) + board->GetLengthOfCell();
    board->MoveItem(
        view->GetTransform(), target, SweepDuration,
        [board, elementId, mark] {
          board->DeleteItem(elementId, true);
          mark();
        },
        0);
  };
  Board.Delay(sweep, HandSweeps);
}

// ---- Throw

void BossThrowAnimatedEffect::ProcessHits(const BossAttackUpdatePackage& package, const WatcherPtr& watcher) {
  for (const BossElementReplacement& replacement : package.Replacements) Hit(replacement, watcher);
}

void BossThrowAnimatedEffect::Hit(const BossElementReplacement& replacement, const WatcherPtr& watcher) {
  const CellContainerPtr cell = Board.GetCellView(replacement.TransformationCell);
  const ElementContainerPtr thrown =
      replacement.NewElement && cell ? Board.CreateElementContainer(*replacement.NewElement, cell) : nullptr;
  CellElementView* hidden = Board.CreateElementViewInContainer(thrown);
  if (!hidden) return;
  // The scale must be read before it is set to 0, because the shot restores it.
  const Vec3 scale = hidden->GetTransform().LocalScale();
  hidden->GetTransform().SetLocalScale(0);
  watcher->RequireMarks(1);
  // -1 stands for a cell without an old piece, in which case nothing is deleted on arrival.
  const int oldId = replacement.OldElement ? replacement.OldElement->UniqueId() : -1;
  const auto arrive = [board = &Board, thrown, oldId, mark = watcher->MakeMark()] {
    if (oldId >= 0) board->DeleteItem(oldId, true);
    // Ends the raised order that the piece was given for its flight.
    thrown->Reorder(-1);
    if (auto* view = KQCellElementView::Of(thrown))
      view->QueueAnimation(ElementAnimationOptions::HopAffected);
    mark();
  };
  const auto fire = [board = &Board, boss = Handle(&View), thrown, scale, arrive] {
    CellElementView* view = thrown->GetView();
    if (!view || !boss) return;
    auto trail = std::make_shared<VFXBossGunTrailInput>();
    trail->TrailDuration = ShotDuration;
    trail->Parent = &view->GetTransform();
    // The muzzle is read when the shot is fired, not when it is scheduled, because the boss's
    // animation moves it in the meantime.
    trail->StartingPoint = boss->GetPositionEndOfBossGun();
    trail->EndingPoint = view->ParentPosition;
    view->GetTransform().SetPosition(trail->StartingPoint);
    view->GetTransform().SetLocalScale(scale);
    thrown->Reorder(KQCellElementView::AboveBoardNormalAnimationOrder);
    VFXContent::PlayVfx(VFXConstants::VFX_Boss_GunTrail, trail);
    // Uses the same duration as the trail, so that both reach the cell together.
    board->MoveItem(view->GetTransform(), view->ParentPosition, ShotDuration, arrive, 0);
  };
  Board.Delay(fire, GunFires);
}
