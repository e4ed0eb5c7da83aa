#pragma once

#include "framework/content/Content.h"
#include "guidance/missions/CategorizedMissionProfiles.h"
#include "guidance/missions/IMissionService.h"
#include "guidance/missions/model/MissionSaveData.h"

/// Gives the player one random mission per category. After its reward was claimed, the next mission starts
/// when a cooldown has ended. Not used by this game yet. Main thread only.
class CategorizedMissionService : public IMissionService {
 public:
  CategorizedMissionService(MissionSaveData& saveData, std::vector<std::string> categories)
      : Categories(std::move(categories)), SaveData(saveData) {}

  void Initialize() override;
  std::vector<MissionProgressPtr> GetAllActiveMissions() override;
  std::string GetProviderCategoryKey() const override { return "Categorized"; }

  bool SystemIsEnabled() const { return _settings->SystemEnabled; }
  bool SystemIsAlreadyUnlocked() const { return !SaveData.ProgressesByCategory.empty(); }
  bool IsSystemAvailable() const { return SystemIsEnabled() && SystemIsAlreadyUnlocked(); }
  bool AreAllMissionsWaitingToRegenerate() const;
  void TryToUnlockSystem();

  /// Returns null until the system is unlocked, and for unknown categories.
  CategorizedMissionSlot* ProgressSlotForCategory(const std::string& category) const {
    return SaveData.ProgressesByCategory.Get(category).get();
  }
  bool IsCurrentMissionComplete(const std::string& category);
  int CheckHowManyCurrentMissionsAreCompleted();
  int NumberOfClaimedMissions() const;
  /// Returns false if there is nothing to claim.
  bool AttemptToClaimMission(const std::string& category);
  /// Ends the current mission and starts the next one without a cooldown.
  void SkipMission(const std::string& category);
  /// Returns an empty key if there is no current mission or no reward for it.
  std::string RewardKeyForCurrentMission(const std::string& category) const;

  const std::vector<std::string> Categories;

 protected:
  virtual void RewardMission(const std::string& category) {}
  virtual bool HasInternet() const { return true; }

  MissionSaveData& SaveData;

 private:
  void CheckIfCanRegenerateMissions();
  void Regenerate(const std::string& category, CategorizedMissionSlot& slot);
  bool StartNewMission(const std::string& category);
  std::shared_ptr<const Mission> RandomMission(const std::string& category) const;
  void ClearCurrentMission(CategorizedMissionSlot& slot);
  void StartTimerOnSlot(CategorizedMissionSlot& slot, const Mission* ended);
  int64_t GetCooldownMs(const Mission* ended) const;

  Content<MissionDataProfile> _missions;
  Content<AvailableMissionsProfile> _availability;
  Content<MissionSystemSettingsProfile> _settings;
  Subscription _everyFrame;
};
