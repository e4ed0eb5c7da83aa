#pragma once

#include "framework/content/Content.h"
#include "guidance/missions/CategorizedMissionProfiles.h"
#include "guidance/missions/IMissionService.h"
#include "guidance/missions/model/MissionSaveData.h"

/// Offers one mission for each category, drawn by chance. When it was claimed, the next one comes after a
/// while. The game makes none: whoever does names the categories and says what a mission brings. Main thread
/// only.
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

  /// Null for a category without one.
  CategorizedMissionSlot* ProgressSlotForCategory(const std::string& category) const {
    return SaveData.ProgressesByCategory.Get(category).get();
  }
  bool IsCurrentMissionComplete(const std::string& category);
  int CheckHowManyCurrentMissionsAreCompleted();
  int NumberOfClaimedMissions() const;
  /// False when there is nothing to claim.
  bool AttemptToClaimMission(const std::string& category);
  /// The next one comes at once.
  void SkipMission(const std::string& category);
  /// Empty when there is none.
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
