#include "meta/player/PlayerData.h"

#include "framework/profiles/DtoJsonConverter.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"

ConverterList PlayerData::MakeConverters() {
  auto universes = std::make_shared<ClassIdJsonConverter<UniverseProgressProfile>>();
  universes->AddClassIdConverter<SagaMapProgressProfile>();
  auto nodes = std::make_shared<ClassIdJsonConverter<NodeProgressProfile>>();
  nodes->AddClassIdConverter<GateProgressProfile>();
  nodes->AddClassIdConverter<ShopProgressProfile>();
  nodes->AddClassIdConverter<LevelProgressProfile>();
  return {universes, nodes, GameHistoryData::NodeHistoryConvertors()};
}

void PlayerData::Describe(Fields& fields) {
  fields("SchemaVersion", SchemaVersion);
  fields("Revision", Revision);
  fields("LastTransactions", LastTransactions);
  fields("LastTransaction", LastTransaction);
  fields("DisplayName", DisplayName);
  fields("FacebookShortName", FacebookShortName);
  fields("gameSparksId", gameSparksId);
  fields("facebookId", facebookId);
  fields("QuillbayId", QuillbayId);
  fields("CoinBalance", CoinBalance);
  fields("BoosterInventory", BoosterInventory);
  fields("TimedRewardInventory", TimedRewardInventory);
  fields("DiamondFragmentInventory", DiamondFragmentInventory);
  fields("CreationTime", CreationTime);
  fields("Lives", Lives);
  fields("TimeRegenerationStarted", TimeRegenerationStarted);
  fields("LivesHistory", LivesHistory);
  fields("TimeLastOfferedSendLives", TimeLastOfferedSendLives);
  fields("VideoAdsData", VideoAdsData);
  fields("UniverseProgresses", UniverseProgresses);
  fields("TutorialProgress", TutorialProgress);
  fields("OtherTutorialProgressData", OtherTutorialProgressData);
  fields("Inbox", Inbox);
  fields("SentLifeDateByFriendID", SentLifeDateByFriendID);
  fields("AskLifeDateByFriendID", AskLifeDateByFriendID);
  fields("HasPlayerReceivedFacebookConnectionBonus", HasPlayerReceivedFacebookConnectionBonus);
  fields("FacebookExtended", FacebookExtended);
  fields("History", History);
  fields("GDPR", GDPR);
  fields("MissionSave", MissionSave);
  fields("StoryMissionSave", StoryMissionSave);
  fields("LiveOpsData", LiveOpsData);
}
