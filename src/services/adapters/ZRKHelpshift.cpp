/*
 * Connects the game to the support client: it installs the client on first use, keeps the count of
 * unread replies current, and describes the player when a support screen opens. Requests for the
 * count start at installation, on a timer and when the game resumes; the answer arrives later
 * through the client's signal, which updates the stored count and informs the listeners. Both
 * screens install the client themselves, so they can be opened without an earlier call of
 * Initialize. The debugging option can prevent installation, and then requests and screens do
 * nothing.
 */
#include "services/adapters/ZRKHelpshift.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/values/TimeUtils.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/player/WalletModule.h"
#include "meta/social/SocialService.h"
#include "sdk/support/SupportClient.h"
#include "services/adapters/ServiceKeys.h"

namespace {

const Logger logger("ZRKHelpshift");
using Debugging = KQConstants::Debugging;
constexpr const char* None = "__NONE__";

// Amounts are multiples of 4 cents here, since the caller counts 4 cents per coin. 25,000 coins
// give 100,000 cents and still "high spender", 25,001 coins give 100,004 and "vip". In the same
// way 2,500 coins are "low spender" and 2,501 "high spender".
std::string SpendTag(int64_t cents) {
  if (cents >= 100'002) return "vip";
  if (cents >= 10'002) return "high spender";
  return cents < 1 ? "non-spender" : "low spender";
}

// Formats the day as month-day-year with leading zeros, such as 03-07-2024. The time of day is cut
// off by rounding down to whole days.
std::string DayText(int64_t time) {
  const std::chrono::year_month_day date(
      std::chrono::floor<std::chrono::days>(TimeUtils::UnixTimeToDate(time)));
  return fmt::format("{:02}-{:02}-{:04}", static_cast<unsigned>(date.month()),
                     static_cast<unsigned>(date.day()), static_cast<int>(date.year()));
}

}  // namespace

ZRKHelpshift::ZRKHelpshift(std::shared_ptr<SupportClient> client) : _client(std::move(client)) {
  _onCount = _client->UnreadMessagesCounted.Listen([this](const std::string& count) {
    // The count is stored before the listeners run, so they can read it with getNotificationCount.
    // Text that isn't a number counts as 0.
    _lastReceivedCount = std::atoi(count.c_str());
    NotificationListeners();
  });
  _onPause = ApplicationLifecycle::ApplicationPauseListeners.Listen([this](bool isPaused) {
    // Replies may have arrived while the game was paused, so the count is requested on return
    // without waiting for the timer. Before installation this has no effect.
    if (!isPaused) RequestNotificationUpdate();
  });
}

void ZRKHelpshift::Initialize() {
  if (_isInstalled || Debugging::IsUsingPersistantOption(Debugging::DisableHelpshift)) return;
  // Set before the first request below, because RequestNotificationUpdate returns at once while it
  // is false. If the debugging option stops the installation, it stays false, and a later call
  // checks the option again.
  _isInstalled = true;
  _client->Install({{"apiKey", ServiceKeys::SupportKey},
                    {"domain", ServiceKeys::SupportDomain},
                    {"appId", ServiceKeys::SupportAppId},
                    {"enableContactUs", "always"},
                    {"gotoConversationAfterContactUs", true},
                    {"requireEmail", false}});
  RequestNotificationUpdate();
  _pollTimer.emplace(SecondsBetweenPolls, [this] { RequestNotificationUpdate(); });
}

void ZRKHelpshift::RequestNotificationUpdate() {
  // Without a network no request is made, and the last known count stays in place.
  if (!_isInstalled || Engine::Current().GetDevice().Network() == NetworkState::None) return;
  _client->RequestUnreadMessagesCount(DeviceInfo::HasInternet());
}

bool ZRKHelpshift::OpenHelp() {
  Initialize();
  if (!_isInstalled) {
    logger.Warn("ZRKHelpshift is not initialized!");
    return false;
  }
  logger.Debug("Helpshift Message Receiver instantiated correctly!");
  _client->ShowFaqs(MetaDataWithTags({}));
  return true;
}

void ZRKHelpshift::OpenFeedbackConversation() {
  Initialize();
  // Unlike OpenHelp, this doesn't tell the caller when the service is disabled.
  if (_isInstalled) _client->ShowConversation(MetaDataWithTags({"feedback", "complaints"}));
}

// Collects the data anew on each call, so support sees the state at the moment the screen opens.
// The player, social, analytics and playthrough services must already be registered.
AnyValue::Map ZRKHelpshift::MetaDataWithTags(const std::vector<std::string>& tags) const {
  const PlayerManager& manager = Services::Need<PlayerManager>();
  const PlayerData& player = manager.PlayerData();
  const BoosterInventoryModule& boosters = manager.BoosterInventoryModule;
  const PurchaseHistoryData& purchases = player.History.Purchase;
  // The total is estimated from purchased coins, not from prices paid: 1,001 coins give 4,004
  // cents, shown below as "$40.04". The count is widened before the multiplication, so large
  // counts don't overflow a 32-bit integer.
  const int64_t cents = int64_t{purchases.NumberOfCoinsPurchased} * 4;
  const int64_t installed = Services::Need<DayRetentionEventsAnalyticsService>().StartTime();
  const ISocialService& social = Services::Need<ISocialService>();
  const auto isTrue = [](bool value) { return value ? "True" : "False"; };
  // The two questions about ads are optional, so a function that isn't installed must not be
  // called.
  const auto ask = [](const std::function<std::string()>& question) { return question ? question() : ""; };

  AnyValue::Map data{{"QB ID", player.QuillbayId.value_or(None)},
                     {"GS ID", player.gameSparksId.value_or(None)},
                     {"Coins", manager.WalletModule.GetCoins()},
                     {"Lives", manager.LivesModule.GetLives()},
                     {"Level Progress", player.History.Game.LastLevelPlayed}};
  // Pairs the label that support sees with the booster's inventory id. The ids must match the
  // inventory's, while the labels can differ from them.
  for (const auto& [name, id] : std::initializer_list<std::pair<const char*, const char*>>{
           {"Clear Tile", "booster_tile-pop"},
           {"Clear Row", "booster_line-clear_horizontal"},
           {"Clear Column", "booster_line-clear_vertical"},
           {"SnowCone", "booster_color-clear"},
           {"FacePop", "booster_color-change"},
           {"+5 Moves", "booster_plus-moves"}}) {
    data.Set(std::string("Inventory: ") + name, boosters.GetBoosterInventoryAmount(id));
  }
  data.Set("Last IAP Date", purchases.GetLastIapPurchaseDate());
  data.Set("IAP Purchase Count", std::to_string(purchases.NumberOfCoinIAPPackagesPurchased));
  data.Set("IAP Purchase Total", fmt::format("${}", static_cast<float>(cents) / 100));
  data.Set("Install Date", DayText(installed));
  data.Set("Facebook", isTrue(social.IsLoggedIntoFacebook()));
  data.Set("Facebook SDK", isTrue(social.IsLoggedIntoFacebookSdk()));
  PlaythroughManager& playthroughs = Services::Need<PlaythroughManager>();
  const auto level = playthroughs.GetStartedPlaythrough();
  data.Set("Active Playthrough", level ? level->ToString() : "");
  AnyValue::List recent;
  for (const auto& one : playthroughs.GetMostRecentPlaythroughs()) recent.push_back(one.ToString());
  data.Set("Recent Playthroughs", std::move(recent));
  data.Set("Last Ad Networks", ask(LastAdNetworks));
  data.Set("Vantor Version", ask(AdLibraryVersion));

  AnyValue::List words(tags.begin(), tags.end());
  std::string language = Engine::Current().GetDevice().Language();
  // The cast to unsigned char is needed because std::tolower has undefined behavior for negative
  // char values.
  for (char& letter : language) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  words.insert(words.end(), {"quillbay", language, SpendTag(cents)});
  // Both times are in milliseconds. The tag applies during the first seven days and is gone
  // exactly when the seventh day has passed.
  if (TimeUtils::GetTimeNowInMilliseconds() < installed + 7 * TimeUtils::MILLISECONDS_IN_A_DAY) {
    words.push_back("new user");
  }
  data.Set("hs-tags", std::move(words));
  return {{"hs-custom-metadata", std::move(data)}};
}
