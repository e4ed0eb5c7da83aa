/*
 * Gives each test a new player together with the services that the player's modules look up. The
 * constructor stops the clock, loads the map from the data folder, registers the managers and
 * creates the player last. Tests then change `Now`, win levels through `Win` or replace
 * `Account.Player` to simulate another device or a restart.
 */
#pragma once

#include <gtest/gtest.h>

#include "NoFriends.h"
#include "context/ApplicationContext.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/TextResources.h"
#include "framework/values/TimeUtils.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/progress/AppRatingManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/RewardableItemSettings.h"

/// A new player on the shipped map, with a fixed time.
class PlayerWithMap : public testing::Test {
 protected:
  // Keeps the player in memory. Tests may exchange `Player` at any time, so a reference to the old
  // player's data doesn't follow the exchange.
  class TestAccount : public IPlayerAccount {
   public:
    std::shared_ptr<PlayerData> Player;
    PlaythroughData Plays;

    const std::shared_ptr<PlayerData>& GetPlayerData() const override { return Player; }
    void SetPlayerData(std::shared_ptr<PlayerData> player) override { Player = std::move(player); }
    bool IsTempPlayer() const override { return false; }
    void NewPlayer() override {}
    PlaythroughData& GetPlaythroughData() override { return Plays; }
  };

  PlayerWithMap() {
    Now = 1700000000000;
    // The plus sign turns the lambda into a plain function pointer. This works because it captures
    // nothing: `Now` is static.
    TimeUtils::Source = +[] { return Now; };
    TextResources::SetFolder(GAME_SOURCE_FOLDER "/data");
    // The converters have to be known before `LoadManager` reads the map.
    ProfileParser::AddConverters(KQLevelProfileParser::Instance().MakeConverters());
    ProfileParser::AddConverters(KQUniverseLoader::MakeConverters());
    Catalogue.LoadManager(true, {});
    Context.Set(std::make_shared<ClientSessionData>());
    Context.Set(std::make_shared<PlaythroughManager>(Account));
    auto& player = Context.Set(std::make_shared<PlayerManager>(Account));
    Context.Set(std::make_shared<AppRatingManager>(player));
    // Rewards have no effect unless the test provides its own manager.
    Context.Set(std::make_shared<RewardablesManager>());
    Context.Set(std::make_shared<RewardableItemSettings>());
    Context.Set<ISocialService>(std::make_shared<NoFriends>());
    // `Player()` finds the manager through the services, so it must have been registered above.
    Account.Player = Player().NewPlayer("offline");
  }
  // Otherwise later tests in the same process would run with a stopped clock.
  ~PlayerWithMap() override { TimeUtils::Source = Clock; }

  PlayerManager& Player() { return Services::Need<PlayerManager>(); }
  SagaMapProgressProfile& Progress() {
    return *Player().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  }
  std::shared_ptr<NodeProfile> Node(const std::string& location) {
    return Catalogue.GetManager().GetLoader().GetNodeByIndex(NodeLocation(location));
  }
  /// `level` starts at 1.
  RecordProgressResult Win(const std::string& location, int level = 1, int stars = 1, int score = 100) {
    // Progress is recorded under a level's unique id, so level 1 is the entry at index 0.
    const auto node = Node(location);
    return Progress().RecordProgress(node.get(), node->GetUniqueIds().at(level - 1), stars,
                                     static_cast<float>(score));
  }

  static inline int64_t Now = 0;
  // Initialised before the constructor's body replaces the source, and so holds the clock that was
  // in use until then.
  int64_t (*const Clock)() = TimeUtils::Source;
  ApplicationContext Context;
  TestAccount Account;
  Provided<UniverseAccessor> Catalogue{nullptr};
};
