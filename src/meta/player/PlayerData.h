#pragma once

#include <array>
#include <optional>

#include "framework/profiles/ProfileConverter.h"
#include "guidance/missions/model/MissionSaveData.h"
#include "meta/player/FacebookExtendedData.h"
#include "meta/player/FacebookGiftData.h"
#include "meta/player/GDPRData.h"
#include "meta/player/GoodsRecords.h"
#include "meta/player/HistoryData.h"
#include "meta/player/LiveOpsTrackingData.h"
#include "meta/player/LivesDelta.h"
#include "meta/player/StoryMissionSaveData.h"
#include "meta/player/TutorialProgressPlayerData.h"
#include "meta/player/VideoAdsRelatedPlayerData.h"
#include "meta/progress/UniverseProgressProfile.h"
#include "meta/rewards/DiamondFragmentInventory.h"
#include "meta/rewards/MysteryBoxRewardResult.h"
#include "meta/rewards/TimedRewardInventory.h"

/// The player's document, stored on the device and on the server. Owned by the account manager.
class PlayerData : public PlayerRecord<PlayerData> {
 public:
  /// Version of the format that this code writes.
  static constexpr int32_t CodeVersion = 7;

  int32_t SchemaVersion = CodeVersion;
  /// Incremented each time the document is sent.
  int32_t Revision = 0;
  /// Id of the last transaction sent by each device, by device id.
  OrderedMap<std::string, std::string> LastTransactions;
  std::optional<std::string> LastTransaction;
  /// Goods that the player won and spent in each run of the game, apart from payments.
  GoodsRecords RunShares;
  std::optional<std::string> DisplayName;
  std::optional<std::string> FacebookShortName;
  /// Id on the server.
  std::optional<std::string> gameSparksId;
  /// None or empty if not connected.
  std::optional<std::string> facebookId;
  /// The player's own id, identical on all devices.
  std::optional<std::string> QuillbayId;
  int32_t CoinBalance = 0;
  OrderedMap<std::string, int32_t> BoosterInventory;
  ::TimedRewardInventory TimedRewardInventory;
  ::DiamondFragmentInventory DiamondFragmentInventory;
  /// Opened boxes and timed rewards of events that the player hasn't received yet. Contains no null entries.
  std::vector<MysteryBoxRewardResultPtr> UnclaimedBoxes;
  /// Contents of claimed boxes, by the box's id.
  PaymentRecords ClaimedBoxes;
  int64_t CreationTime = 0;
  int32_t Lives = 0;
  /// Game time in milliseconds; 0 while no life is being restored.
  int64_t TimeRegenerationStarted = 0;
  /// Latest changes of the number of lives, oldest first.
  std::vector<LivesDelta> LivesHistory;
  /// Lives that friends gave, by the gift's id.
  PaymentRecords AcceptedGifts;
  int64_t TimeLastOfferedSendLives = 0;
  VideoAdsRelatedPlayerData VideoAdsData;
  /// By universe id.
  OrderedMap<std::string, std::shared_ptr<UniverseProgressProfile>> UniverseProgresses;
  /// Tutorials that are shown only once; true if completed.
  OrderedMap<std::string, bool> TutorialProgress;
  TutorialProgressPlayerData OtherTutorialProgressData;
  std::vector<FacebookGiftData> Inbox;
  /// By the friend's social id, in device time.
  OrderedMap<std::string, int64_t> SentLifeDateByFriendID;
  OrderedMap<std::string, int64_t> AskLifeDateByFriendID;
  bool HasPlayerReceivedFacebookConnectionBonus = false;
  FacebookExtendedData FacebookExtended;
  HistoryData History;
  GDPRData GDPR;
  MissionSaveData MissionSave;
  StoryMissionSaveData StoryMissionSave;
  LiveOpsTrackingData LiveOpsData;

  std::shared_ptr<PlayerData> Copy() const override;
  /// The player's goods are the sum of all these records.
  std::array<GoodsRecords*, 6> AllGoodsRecords() {
    return {&RunShares,     &ClaimedBoxes,        &StoryMissionSave.Payments, &History.Purchase.Deliveries,
            &AcceptedGifts, &LiveOpsData.Payments};
  }
  std::array<const GoodsRecords*, 6> AllGoodsRecords() const {
    return {&RunShares,     &ClaimedBoxes,        &StoryMissionSave.Payments, &History.Purchase.Deliveries,
            &AcceptedGifts, &LiveOpsData.Payments};
  }
  /// Uses the other document's maps of records where they are equal, to save memory. Records obtained from
  /// this document earlier must not be changed afterwards.
  void ShareRecords(const PlayerData& likely);
  /// Whether both documents are equal for saving and sending; some members are ignored.
  bool HasSameValues(const PlayerData& other) const;
  /// Converters that select the class of polymorphic records.
  static ConverterList MakeConverters();
  void Describe(Fields& fields) override;
};
