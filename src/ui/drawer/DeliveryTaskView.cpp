/*
 * Draws one task of a delivery as locked, in progress or completed. The three Refresh methods
 * choose the state, text, colour and progress, and Show applies them to all views. Each call sets
 * every view anew, so a row can go from any state to any other.
 */
#include "ui/drawer/DeliveryTaskView.h"

#include <spdlog/fmt/fmt.h>

#include "engine/resources/ObjectLink.h"
#include "framework/localization/LocalizationManager.h"

void DeliveryTaskView::Describe(Fields& fields) {
  fields("RewardAnimatedView", RewardAnimatedView, FieldRule::Required);
  fields("ActiveBackground", ActiveBackground, FieldRule::Required);
  fields("ActiveEdge", ActiveEdge, FieldRule::Required);
  fields("CompletedBackground", CompletedBackground, FieldRule::Required);
  fields("ProgressBar", ProgressBar, FieldRule::Required);
  fields("ProgressBarText", ProgressBarText, FieldRule::Required);
  fields("InActiveTextColor", InActiveTextColor);
  fields("ActiveTextColor", ActiveTextColor);
  fields("CompletedTextColor", CompletedTextColor);
}

void DeliveryTaskView::RefreshLockedView(const std::vector<RewardGrant>& rewards) {
  Show(State::Locked, rewards, 0, LocalizationManager::Instance->Localize("DELIVERY_LOCKED"),
       InActiveTextColor);
}

void DeliveryTaskView::RefreshInProgressView(const std::vector<RewardGrant>& rewards, int current,
                                             int required) {
  // Converting to float avoids an integer division, which would give 0 for 3 of 4 instead of 0.75.
  // A task that requires nothing gets an empty bar instead of a division by zero.
  const float progress = required > 0 ? static_cast<float>(current) / static_cast<float>(required) : 0;
  Show(State::Active, rewards, progress, fmt::format("{} / {}", current, required), ActiveTextColor);
}

void DeliveryTaskView::RefreshCompletedView(const std::vector<RewardGrant>& rewards) {
  Show(State::Completed, rewards, 1, LocalizationManager::Instance->Localize("DELIVERY_DONE"),
       CompletedTextColor);
  // Comes after Show, because that fills the rewards again.
  RewardAnimatedView->Rewards->DisableToolTip();
}

void DeliveryTaskView::Show(State state, const std::vector<RewardGrant>& rewards, float progress,
                            const std::string& text, Color color) {
  RewardAnimatedView->Rewards->Populate(rewards, true, true);
  if (state == State::Completed) {
    RewardAnimatedView->SetToRewardIdleAnimation();
  } else {
    RewardAnimatedView->SetToUnRewardedIdle();
  }
  const Vec2 size = ProgressBar->Size();
  // The full width is read once, before the bar is first resized. Reading it each time would
  // shrink the bar further: at a width of 200, two refreshes with 0.5 would give 50 instead of
  // 100.
  if (!_progressSize) _progressSize = size.X;
  // Progress above the requirement, such as 6 of 5, is cut to the full width. The text still shows
  // the real numbers.
  ProgressBar->SetSize({std::min(1.0f, progress) * *_progressSize, size.Y});
  ProgressBarText->Text = text;
  ProgressBarText->Style.Color = color;
  // Stays on for completed tasks too, together with the completed background.
  ActiveBackground->SetActive(state != State::Locked);
  ActiveEdge->SetActive(state == State::Active);
  CompletedBackground->SetActive(state == State::Completed);
}
