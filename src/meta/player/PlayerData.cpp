/*
 * Copies, compares, reads and writes the player's whole document. `Describe` connects the members
 * with their stored keys, and the converters from `MakeConverters` choose the classes of
 * universes, nodes and node histories. `HasSameValues` decides whether two documents count as
 * different, using cheap checks before the comparison of whole records. `ShareRecords` lets two
 * documents use the same maps where these are equal, which ties their records together from then
 * on.
 */
#include "meta/player/PlayerData.h"

#include "framework/profiles/DtoJsonConverter.h"
#include "framework/profiles/WithoutNulls.h"
#include "meta/player/PlayerDataExtensions.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"

namespace {

/// Reads progress of an unknown class, written by a newer version, as the class `Known`, so that the player
/// keeps the path and its stars.
template <class T, class Known>
class ProgressConverter : public ClassIdJsonConverter<T> {
 public:
  std::shared_ptr<T> Create(const DeclaredClass& declared, const AnyValue::Map& data) const override {
    // A null result from the base converter is replaced with an empty `Known`. Otherwise
    // `DescribeRecords` would remove a universe of an unknown class after reading.
    const auto progress = ClassIdJsonConverter<T>::Create(declared, data);
    return progress ? progress : std::make_shared<Known>();
  }
};

}  // namespace

std::shared_ptr<PlayerData> PlayerData::Copy() const {
  auto copy = PlayerRecord<PlayerData>::Copy();
  // Missions aren't carried over into copies. `PlayerDataMerge` starts with a copy of the server's
  // document and doesn't merge this member, so a merged document has an empty map and 0 missions.
  copy->MissionSave = {};
  return copy;
}

void PlayerData::ShareRecords(const PlayerData& likely) {
  for (const auto& [id, universe] : UniverseProgresses) {
    const auto progress = std::dynamic_pointer_cast<SagaMapProgressProfile>(universe);
    const auto others = std::dynamic_pointer_cast<SagaMapProgressProfile>(likely.UniverseProgresses.Get(id));
    // Universes that the other document lacks, or that aren't sagas on both sides, keep their own
    // maps.
    if (progress && others) progress->LinearProgress.ShareAll(others->LinearProgress);
  }
  const auto goods = AllGoodsRecords();
  // Records are paired by position, so both overloads of `AllGoodsRecords` must list the same
  // records in the same order. Otherwise `RunShares` could be compared with `ClaimedBoxes`, for
  // example.
  for (size_t i = 0; i < goods.size(); ++i) goods[i]->ShareAll(*likely.AllGoodsRecords()[i]);
  History.Game.LinearHistory.ShareAll(likely.History.Game.LinearHistory);
  History.Game.NonLinearHistory.ShareAll(likely.History.Game.NonLinearHistory);
}

// Fast comparisons and frequent differences come first.
bool PlayerData::HasSameValues(const PlayerData& other) const {
  // This fold, like those in `sameMaps` and `sameRecords`, goes from left to right and stops at
  // the first difference, so the order of the arguments is the order of the work.
  const auto same = [&](auto... members) { return ((this->*members == other.*members) && ...); };
  const auto sameMaps = [&](auto... maps) {
    return (PlayerDataExtensions::DictionariesAreEqual(this->*maps, other.*maps) && ...);
  };
  const auto sameRecords = [&](auto... records) {
    return ((this->*records).IsEqual(&(other.*records)) && ...);
  };
  // Finds a gift by its id at any position. The sizes of the inboxes must be compared first, since
  // an additional gift in the other inbox wouldn't be noticed here.
  const auto hasGift = [&](const FacebookGiftData& gift) {
    return std::any_of(other.Inbox.begin(), other.Inbox.end(),
                       [&](const auto& one) { return one.id == gift.id; });
  };
  // `LivesHistory` is compared only by size, and `UnclaimedBoxes` by the ids in their order.
  // Members that aren't listed, such as `Revision`, `LastTransactions`, `RunShares`,
  // `ClaimedBoxes` and `MissionSave`, don't make documents differ, so a change to one of them
  // alone counts as no change.
  return same(&PlayerData::facebookId, &PlayerData::gameSparksId, &PlayerData::DisplayName,
              &PlayerData::FacebookShortName, &PlayerData::CoinBalance, &PlayerData::TimeLastOfferedSendLives,
              &PlayerData::TimeRegenerationStarted, &PlayerData::Lives,
              &PlayerData::HasPlayerReceivedFacebookConnectionBonus, &PlayerData::CreationTime) &&
         LivesHistory.size() == other.LivesHistory.size() && sameMaps(&PlayerData::BoosterInventory) &&
         std::equal(UnclaimedBoxes.begin(), UnclaimedBoxes.end(), other.UnclaimedBoxes.begin(),
                    other.UnclaimedBoxes.end(),
                    [](const auto& one, const auto& two) { return one->Id == two->Id; }) &&
         PlayerDataExtensions::RecordsAreEqual(UniverseProgresses, other.UniverseProgresses) &&
         sameMaps(&PlayerData::TutorialProgress) && Inbox.size() == other.Inbox.size() &&
         std::all_of(Inbox.begin(), Inbox.end(), hasGift) &&
         sameMaps(&PlayerData::SentLifeDateByFriendID, &PlayerData::AskLifeDateByFriendID) &&
         sameRecords(&PlayerData::StoryMissionSave, &PlayerData::LiveOpsData, &PlayerData::FacebookExtended,
                     &PlayerData::DiamondFragmentInventory, &PlayerData::TimedRewardInventory,
                     &PlayerData::History, &PlayerData::VideoAdsData, &PlayerData::OtherTutorialProgressData,
                     &PlayerData::GDPR);
}

ConverterList PlayerData::MakeConverters() {
  // The second class is the fallback: an unknown universe is read as a saga and an unknown node as
  // a level. A new class must be registered here to be read as itself.
  auto universes = std::make_shared<ProgressConverter<UniverseProgressProfile, SagaMapProgressProfile>>();
  universes->AddClassIdConverter<SagaMapProgressProfile>();
  auto nodes = std::make_shared<ProgressConverter<NodeProgressProfile, LevelProgressProfile>>();
  nodes->AddClassIdConverter<GateProgressProfile>();
  nodes->AddClassIdConverter<ShopProgressProfile>();
  nodes->AddClassIdConverter<LevelProgressProfile>();
  return {universes, nodes, GameHistoryData::NodeHistoryConvertors()};
}

// The keys are the format of the stored document and serve both reading and writing. After
// renaming one, the value stored under the old key would no longer be found.
void PlayerData::Describe(Fields& fields) {
  fields("SchemaVersion", SchemaVersion);
  fields("Revision", Revision);
  fields("LastTransactions", LastTransactions);
  fields("LastTransaction", LastTransaction);
  fields("RunShares", RunShares);
  fields("DisplayName", DisplayName);
  fields("FacebookShortName", FacebookShortName);
  fields("gameSparksId", gameSparksId);
  fields("facebookId", facebookId);
  fields("QuillbayId", QuillbayId);
  fields("CoinBalance", CoinBalance);
  fields("BoosterInventory", BoosterInventory);
  fields("TimedRewardInventory", TimedRewardInventory);
  fields("DiamondFragmentInventory", DiamondFragmentInventory);
  // Comparing and merging read each box's id without checking for null, so no null entry may
  // remain in the list.
  DescribeWithoutNulls(fields, "UnclaimedBoxes", UnclaimedBoxes);
  fields("ClaimedBoxes", ClaimedBoxes);
  fields("CreationTime", CreationTime);
  fields("Lives", Lives);
  fields("TimeRegenerationStarted", TimeRegenerationStarted);
  fields("LivesHistory", LivesHistory);
  fields("AcceptedGifts", AcceptedGifts);
  fields("TimeLastOfferedSendLives", TimeLastOfferedSendLives);
  fields("VideoAdsData", VideoAdsData);
  PlayerDataExtensions::DescribeRecords(fields, "UniverseProgresses", UniverseProgresses);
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
