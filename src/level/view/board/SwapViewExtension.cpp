/*
 * Shows a swap of two cells in answer to a SwapUpdatePackage. A valid swap exchanges the pieces on
 * the board and then animates both views; an invalid one leaves the board as it is and only shows
 * the failure. The handler delays its mark by 0.1 seconds in both cases.
 */
#include "level/view/board/SwapViewExtension.h"

#include "level/match3/input/SwapInputWorker.h"
#include "level/view/board/HintViewExtension.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/vfx/VFXWind.h"
#include "presentation/audio/BaseAudioManager.h"

SwapViewExtension::SwapViewExtension() {
  Packages.On<SwapUpdatePackage>(
      [this](const auto& package, const WatcherPtr&, const PackageHandlers::Mark& mark) {
        DoSwapCells(package);
        Accessor->Delay(mark, 0.1f);
      });
}

void SwapViewExtension::DoSwapCells(const SwapUpdatePackage& package) {
  const CellContainerPtr firstCell = Accessor->GetCellView(package.FirstCell);
  const CellContainerPtr secondCell = Accessor->GetCellView(package.SecondCell);
  const ElementContainerPtr first = Accessor->GetElementOnCellOnLayer<MainLayer>(firstCell);
  const ElementContainerPtr second = Accessor->GetElementOnCellOnLayer<MainLayer>(secondCell);
  KQCellElementView* firstView = KQCellElementView::Of(first);
  KQCellElementView* secondView = KQCellElementView::Of(second);
  if (!package.IsSuccessfulSwap) {
    // Returns before the sound, so a disabled failure is silent too.
    if (DisableSwapFailAnimations) return;
    BaseAudioManager::PlayAudio("sfx_swap_fail");
    if (firstView && secondView) {
      firstView->StartMovement(firstView->SwapFailMovementAnimation(secondView, _swapFailAnimationDuration));
    }
    // The second piece is squished even if there is no first piece to bounce off it.
    if (secondView) secondView->StartRoutine(secondView->SwapFailSquishAnimation(_swapFailAnimationDuration));
    return;
  }
  if (HintExtension) HintExtension->HidePlayerHint();
  // Both pieces leave their cells before either is added, so that neither cell has to hold two
  // main pieces at a time. If one cell is empty, the other piece simply moves there.
  if (first) Accessor->RemoveElement(first);
  if (second) Accessor->RemoveElement(second);
  if (first && secondCell) Accessor->AddElementToCell(first, secondCell, true);
  if (second && firstCell) Accessor->AddElementToCell(second, firstCell, true);
  BaseAudioManager::PlayAudio("sfx_swap_success");
  if (firstView) firstView->AnimateSwapSuccess(nullptr);
  if (secondView) secondView->AnimateSwapSuccess(nullptr);
  if (firstCell && secondCell) VFXWind::AttemptWind(*Accessor, firstCell->CellOffset, secondCell->CellOffset);
}
