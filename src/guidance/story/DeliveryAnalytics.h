/*
 * Holds the names of the analytics events and parameters of deliveries as compile-time strings.
 */
#pragma once

/// Analytics events of deliveries.
struct DeliveryAnalytics {
  // The strings don't follow mechanically from the constant names: DeliveryTaskCompleted is
  // "delivery_task_complete", and hyphens and underscores both occur as separators.
  struct Events {
    static constexpr const char* DeliveryStart = "delivery_start";
    static constexpr const char* DeliveryTaskStart = "delivery_task_start";
    static constexpr const char* DeliveryProgressUpdate = "delivery_progress-update";
    static constexpr const char* DeliveryTaskCompleted = "delivery_task_complete";
    static constexpr const char* DeliveryCollectReward = "delivery_collect-reward";
    static constexpr const char* DeliveryFail = "delivery_fail";
    static constexpr const char* DeliverySuccess = "delivery_success";
    static constexpr const char* DeliveryTimerExtended = "delivery_timer-extended";
    /// Sent by the store.
    static constexpr const char* SpendDeliveryTimeExtension = "spend_delivery-time-extension";
  };
  // The two durations need different conversions before they are sent or compared: one minute is
  // 60,000,000 as DeliveryExtendedTime but 60 as DeliveryOriginalTime.
  struct Parameters {
    static constexpr const char* DeliveryID = "delivery_id";
    static constexpr const char* DeliveryName = "delivery_name";
    static constexpr const char* DeliveryAttemptId = "delivery_attempt-id";
    static constexpr const char* DeliveryTaskNumber = "delivery_task_number";
    /// Microseconds.
    static constexpr const char* DeliveryExtendedTime = "delivery_added-duration";
    /// Seconds.
    static constexpr const char* DeliveryOriginalTime = "delivery_original-duration";
  };
};
