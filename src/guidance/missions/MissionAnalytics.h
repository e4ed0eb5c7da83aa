/*
 * Holds the names of the mission events and of the parameters that MissionLifecycle sends with
 * them.
 */
#pragma once

/// Analytics events of missions.
struct MissionAnalytics {
  struct Events {
    static constexpr const char* MissionStart = "mission_start";
    static constexpr const char* MissionSkip = "mission_skip";
    static constexpr const char* MissionProgressUpdate = "mission_progress-update";
    static constexpr const char* MissionCompleted = "mission_completed";
    static constexpr const char* MissionCollectReward = "mission_collect-reward";
    static constexpr const char* MissionTimerStart = "mission_timer-start";
    static constexpr const char* MissionTimerEnd = "mission_timer-end";
  };
  struct Parameters {
    // Carries the mission's DesignNotes; its UniqueID is sent as the general ItemName parameter.
    static constexpr const char* MissionName = "mission_name";
    // Carries the Category of a CategorizedMission and is left out for other missions.
    static constexpr const char* MissionTier = "mission_tier";
    // Carries the ClassId of the objective, or "NULL" if the mission has none.
    static constexpr const char* MissionType = "mission_type";
    static constexpr const char* MissionAttemptId = "mission_attempt-id";
  };
};
