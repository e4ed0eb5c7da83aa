/*
 * Collects what a series of saves contained and compares a player's data with it. Add merges each
 * loaded save into sets that only grow, and AddPaid notes the orders that were paid. FindFaults
 * then looks for lost or doubled entries and recomputes the balances from the collected notes, the
 * payment records of the given player and the products of the paid orders. Its result is a list of
 * readable messages, empty if no difference was found.
 */
#pragma once

#include <map>
#include <set>

#include "app/BusyGame.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/TextResources.h"
#include "liveops/store/StoreIapProcessor.h"
#include "liveops/store/StoreProfiles.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/progress/LevelProgressProfile.h"

/// Everything that games have ever saved for a player. Read from the save files while the games don't run, so
/// that it is independent of their syncs.
class SavedRewards {
 public:
  using Goods = std::map<std::string, int64_t>;

  // Opens a store of its own on the folder for each call, so the result shows what the files hold
  // at that moment.
  static std::shared_ptr<PlayerData> Load(const std::string& folder) {
    KQDataStore store(folder);
    return PlayerDataStore(store).LoadPlayer();
  }

  // Nothing is ever removed here, so an entry that was in one save and is missing from a later one
  // is noticed. Notes count by their presence, whatever their value is.
  void Add(const PlayerData& player) {
    for (const auto& [note, isDone] : player.TutorialProgress) _notes.insert(note);
    for (const auto& [gift, lives] : player.AcceptedGifts) _gifts.insert(gift);
    // Waiting and claimed boxes share one set, because a box moves from one to the other when it
    // is claimed.
    for (const auto& box : player.UnclaimedBoxes) _boxes.insert(box->Id);
    for (const auto& [id, goods] : player.ClaimedBoxes) _boxes.insert(id);
    for (const auto& [id, goods] : player.LiveOpsData.Payments) _eventRewards.insert(id);
    // Keeps the best result of each level: 3 stars followed by a save with 2 remain 3. A level
    // seen for the first time starts from 0.
    for (const auto& [level, stars] : StarsOf(player)) _stars[level] = std::max(_stars[level], stars);
  }

  /// An order that the player has paid for.
  void AddPaid(const std::string& order, const std::string& product) { _paid[order] = product; }

  /// Returns all differences between the player's data and the saved rewards.
  std::vector<std::string> FindFaults(const PlayerData& player) const {
    std::vector<std::string> faults;
    for (const std::string& note : _notes) {
      if (!player.TutorialProgress.Contains(note)) faults.push_back("lost: " + note);
    }
    for (const std::string& box : _boxes) {
      const auto waiting =
          std::ranges::count(player.UnclaimedBoxes, box, [](const auto& one) { return one->Id; });
      // A box has to be in exactly one place. Waiting twice gives 2, waiting and claimed gives 1 +
      // 1 = 2, and being in neither list gives 0, all of which are faults.
      if (waiting + (player.ClaimedBoxes.Contains(box) ? 1 : 0) != 1)
        faults.push_back(fmt::format("the box {} waits {} times", box, waiting));
    }
    // Payments and deliveries are compared in both directions: this loop finds paid orders without
    // goods, the next one finds goods without a paid order.
    for (const auto& [order, product] : _paid) {
      if (!player.History.Purchase.Deliveries.Contains(order)) faults.push_back("paid in vain: " + order);
    }
    for (const auto& [order, goods] : player.History.Purchase.Deliveries) {
      if (!_paid.contains(order)) faults.push_back("never paid: " + order);
    }
    for (const std::string& reward : _eventRewards) {
      if (!player.LiveOpsData.Payments.Contains(reward)) faults.push_back("lost: " + reward);
    }
    const auto stars = StarsOf(player);
    for (const auto& [level, count] : _stars) {
      const auto now = stars.find(level);
      // Only a missing level or fewer stars count as a loss. More stars than in the earlier saves
      // are fine.
      if (now == stars.end() || now->second < count)
        faults.push_back(fmt::format("lost: {} stars of {}", count, level));
    }

    const Goods expected = Expected(player);
    // Goods without any record are expected to be 0, so 2 boosters that no note or payment
    // explains are reported as "2 ... in place of 0".
    const auto compare = [&](const std::string& goods, int64_t found) {
      const auto right = expected.find(goods);
      const int64_t wanted = right == expected.end() ? 0 : right->second;
      if (found != wanted) faults.push_back(fmt::format("{} {} in place of {}", found, goods, wanted));
    };
    compare(RewardIds::Coin, player.CoinBalance);
    for (const auto& [booster, count] : player.BoosterInventory) compare(booster, count);
    // Lives count from GenerationMax. A player with exactly that many lives and no recorded change
    // compares 0 with 0.
    compare(BusyGame::Life, player.Lives - LivesModule::GenerationMax);
    for (const std::string& gift : _gifts) {
      if (!player.AcceptedGifts.Contains(gift)) faults.push_back("forgotten: " + gift);
    }
    return faults;
  }
  /// Notes of changed goods. Their ids are different for each player.
  std::vector<std::string> Changes() const {
    std::vector<std::string> changes;
    std::ranges::copy_if(_notes, std::back_inserter(changes),
                         [](const std::string& note) { return note.starts_with(BusyGame::Change); });
    return changes;
  }
  bool HasTakenGift(const std::string& id) const { return _gifts.contains(id); }
  /// Shows how much happened.
  std::string Count() const {
    return fmt::format("{} levels, {} boxes, {} packs, {} gifts, {} rewards of events, {} other rewards",
                       _stars.size(), _boxes.size(), _paid.size(), _gifts.size(), _eventRewards.size(),
                       _notes.size());
  }

 private:
  static std::map<std::string, int> StarsOf(const PlayerData& player) {
    std::map<std::string, int> stars;
    // The cast gives null if there is no entry for this map or it has another type, and then no
    // level has stars.
    const auto map = std::dynamic_pointer_cast<SagaMapProgressProfile>(player.UniverseProgresses.Get("main"));
    if (!map) return stars;
    for (const auto& [node, record] : map->LinearProgress) {
      // The map also holds records of other kinds. The pointer cast gives null for them, so they
      // are skipped.
      if (const auto* level = dynamic_cast<const LevelProgressProfile*>(&record))
        stars[node] = level->NumberOfStars;
    }
    return stars;
  }

  // Adds up what the player should own. The notes come from all saves added so far, while the
  // records of boxes, missions and events are those of the given player.
  Goods Expected(const PlayerData& player) const {
    Goods sum;
    for (const std::string& note : _notes) {
      char id[64] = "", goods[64] = "";
      int amount = 0;
      // The skipped first word doesn't count for sscanf, so 3 means that id, goods and amount were
      // all read. If "a7 coin -50" follows the first word, 50 coins are subtracted. The limit of
      // 63 characters leaves room for the terminating zero.
      if (note.starts_with(BusyGame::Change) &&
          sscanf(note.c_str(), "%*s %63s %63s %d", id, goods, &amount) == 3)
        sum[goods] += amount;
    }
    const GoodsRecords* payments[] = {&player.ClaimedBoxes, &player.StoryMissionSave.Payments};
    for (const GoodsRecords* records : payments) {
      for (const auto& [id, record] : *records) {
        for (const auto& [goods, amount] : record.Goods) sum[goods] += amount;
      }
    }
    for (const auto& [id, record] : player.LiveOpsData.Payments) {
      // This bonus has a note.
      if (id == CollectionSourceOptions::FacebookConnectAward) continue;
      for (const auto& [goods, amount] : record.Goods) sum[goods] += amount;
    }
    // Uses the goods of the product, not those of the delivery record, so a delivery with wrong
    // contents shows as a wrong balance. Two orders of one product count twice, because the key is
    // the order.
    for (const auto& [order, product] : _paid) {
      for (const RewardGrant& reward : RewardsOf(product)) sum[reward.Id] += reward.Amount;
    }
    return sum;
  }
  static std::vector<RewardGrant> RewardsOf(const std::string& externalId) {
    // The catalogue is read and parsed once, on the first call. If the file can't be read, value()
    // throws.
    static const auto sold = ProfileParser::ImportProfile<StoreProductsProfile>(
        TextResources::ReadFile("data/LiveOps/Defaults/Defaults_Store-IAP-Standard.json").value());
    const std::string sku = StoreIapProcessor::GetInternalProductId(externalId);
    const auto product =
        std::ranges::find(sold->AvailableProducts, sku, [](const auto& one) { return one->Sku; });
    // A product that the catalogue doesn't have adds nothing to the expected goods.
    return product == sold->AvailableProducts.end() ? std::vector<RewardGrant>() : (*product)->Rewards;
  }

  // Sets, because the same entry turns up in one save after another and must count once.
  std::set<std::string> _notes, _boxes, _gifts, _eventRewards;
  /// Products by order.
  std::map<std::string, std::string> _paid;
  // Best number of stars by map node.
  std::map<std::string, int> _stars;
};
