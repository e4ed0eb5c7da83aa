/*
 * Gathers the strings that the game's analytics use: one struct holds the event keys, a second the
 * keys of their parameters, and the smaller ones fixed values such as reasons, places and modes. A
 * sender combines them in one call, as VersionChecker does with AppUpdated, OldVersionNumber and
 * NewVersionNumber. There is no state here, so what matters is the exact text: a changed string is
 * a different key for whoever receives it. The single constants are plain C strings, so compare
 * them by content, since == on two pointers compares addresses.
 */
#pragma once

/// Keys of the game's analytics events. The routing profile maps them to the names that providers receive.
struct KQAnalyticsEventOptions {
  // Application
  static constexpr const char* AppFreshInstall = "app-fresh-install";
  static constexpr const char* AppLaunched = "app-launched";
  static constexpr const char* AppLoaded = "app-loaded";
  static constexpr const char* AppUpdated = "app-updated";
  static constexpr const char* AppPaused = "app-paused";
  static constexpr const char* AppResumed = "app-resumed";
  static constexpr const char* AppClosed = "app-closed";
  // The one key in this group without the app- prefix, so a filter on that prefix misses it.
  static constexpr const char* SceneLoaded = "scene-loaded";
  // Collected rewards
  static constexpr const char* CollectCoins = "collect-coins";
  // The key says only box, so a search for "mystery" finds the constant but not this text.
  static constexpr const char* CollectMysteryBox = "collect-box";
  static constexpr const char* CollectLives = "collect-lives";
  static constexpr const char* CollectBooster = "collect-booster";
  // Stands outside the collect- prefix of its group, so totals built on that prefix leave it out.
  static constexpr const char* RewardViaGift = "reward-any";
  // Coin purchases
  static constexpr const char* PurchaseCoinsClickItem = "purchase_coins-click";
  static constexpr const char* PurchaseCoinsOpenStore = "purchase_coins-open";
  // The keys of this group share the prefix purchase_coins-, even where the constants begin with
  // Purchased. The two provider steps add provider- after it.
  static constexpr const char* PurchasedProviderReceived = "purchase_coins-provider-received";
  static constexpr const char* PurchasedProviderCompleted = "purchase_coins-provider-completed";
  static constexpr const char* PurchasedDelivered = "purchase_coins-delivered";
  static constexpr const char* PurchasedConfirmed = "purchase_coins-confirm";
  static constexpr const char* PurchasedCancelled = "purchase_coins-cancel";
  // A failure has its own key apart from the cancellation above, so the two outcomes can be
  // counted separately.
  static constexpr const char* PurchaseCoinsFailed = "purchase_coins-fail";
  // Coin spending
  static constexpr const char* SpendAll = "spend_all";
  // The part after spend_ names what the coins went to. SpendAll above names no item, so a sum
  // over all spend_ keys would count a purchase twice if it is sent under both.
  static constexpr const char* SpendExtraMoves = "spend_extra-moves";
  static constexpr const char* SpendExtraMovesBooster = "spend_extra-moves-booster";
  static constexpr const char* SpendLives = "spend_lives";
  static constexpr const char* SpendBossSkip = "spend_boss-skip";
  // The five power-up keys repeat the endings of the balance parameters: spend_power-up_row-blast
  // goes with balance_power-up_row-blast. Keep the endings alike when adding a power-up, so that
  // the two can be matched.
  static constexpr const char* SpendPowerUpColumnBlast = "spend_power-up_column-blast";
  static constexpr const char* SpendPowerUpFacePop = "spend_power-up_face-pop";
  static constexpr const char* SpendPowerUpRainbowSno = "spend_power-up_rainbow-sno";
  static constexpr const char* SpendPowerUpRowBlast = "spend_power-up_row-blast";
  static constexpr const char* SpendPowerUpSingleBlast = "spend_power-up_single-blast";
  static constexpr const char* SpendMissionSkip = "spend_mission-skip";
  static constexpr const char* SpendSoftBundle = "spend_soft-bundle";
  // Level
  static constexpr const char* LevelScoreBeforeFireworks = "level_score-pre-fireworks";
  static constexpr const char* LevelOutOfMoves = "level_out-of-moves";
  static constexpr const char* LevelStart = "level_start";
  static constexpr const char* LevelComplete = "level_complete";
  static constexpr const char* LevelFail = "level_fail";
  // A key of its own beside complete, fail and quit, so a sum over all four may count one round
  // more than once.
  static constexpr const char* LevelEnded = "level_ended";
  // Underscores are no dependable separator in these keys: level_boss_gate splits into three
  // parts, but level_out-of-moves into two.
  static constexpr const char* LevelBossGate = "level_boss_gate";
  static constexpr const char* LevelBossSkip = "level_boss_skip";
  static constexpr const char* LevelPause = "level_pause";
  static constexpr const char* LevelQuit = "level_quit";
  static constexpr const char* LevelError = "level_error";
  static constexpr const char* LevelLifeUsed = "level_life_used";
  static constexpr const char* LevelLivesRunOut = "level_lives_run-out";
  // The six keys from here to LevelMovesBoss end in the values of LevelModeOptions, so the mode
  // boss goes with level_moves-boss. The mode none has no such key. A new mode needs a value there
  // and a key here to keep the match.
  static constexpr const char* LevelMovesFulfill = "level_moves-fulfill";
  static constexpr const char* LevelMovesCollect = "level_moves-collect";
  static constexpr const char* LevelMovesUnpacking = "level_moves-unpacking";
  static constexpr const char* LevelMovesGather = "level_moves-gather";
  static constexpr const char* LevelMovesHarvest = "level_moves-harvest";
  static constexpr const char* LevelMovesBoss = "level_moves-boss";
  static constexpr const char* LevelUseBooster = "level_use-booster";
  // Drawer windows
  static constexpr const char* SettingsOpenedFromDrawer = "open_drawer_settings";
  static constexpr const char* DeliveriesOpened = "open_drawer_deliveries";
  static constexpr const char* WorldNavigatorOpened = "open_drawer_world-navigator";
  static constexpr const char* InboxOpened = "open_drawer_inbox";
  static constexpr const char* InventoryOpened = "open_drawer_inventory";
  // Lacks the open_drawer_ prefix that the other keys of this group have.
  static constexpr const char* DebugOpened = "debug_opened";
  // Settings
  static constexpr const char* SettingsOpened = "settings_opened";
  // Opening the settings is covered by two different keys, settings_opened in this group and
  // open_drawer_settings in the one above; a count of one does not include the other.
  static constexpr const char* SettingsHelp = "settings_help";
  static constexpr const char* SettingsMusic = "settings_music";
  static constexpr const char* SettingsSFX = "settings_sfx";
  static constexpr const char* SettingsPrivacyPolicy = "settings_privacy-policy";
  static constexpr const char* SettingsData = "settings_data";
  // Social
  static constexpr const char* FacebookShare = "facebook_share";
  static constexpr const char* FacebookConnectClick = "facebook_connect-click";
  static constexpr const char* FacebookLogout = "facebook_logout";
  // The outcome of connecting is told by the key itself: success and failure each have one, next
  // to the key for the click.
  static constexpr const char* FacebookConnectSuccess = "facebook_connect-success";
  static constexpr const char* FacebookConnectFail = "facebook_connect-fail";
  static constexpr const char* FacebookAskLivesPromptViewed = "facebook_lives_ask-prompt-viewed";
  static constexpr const char* FacebookLivesAccepted = "facebook_lives_accepted";
  static constexpr const char* FacebookLivesReceivedInInbox = "facebook_lives_received-in-inbox";
  // This key is about asking for lives, while sent-to-friends below is about giving them. The
  // constants look more alike than the keys, so check which one a call needs.
  static constexpr const char* FacebookLivesRequestSent = "facebook_lives_request-sent";
  static constexpr const char* FacebookLivesSend = "facebook_lives_sent-to-friends";
  // Rewarded video
  static constexpr const char* V4VCClicked = "v4vc_clicked";
  static constexpr const char* V4VCRewarded = "v4vc_rewarded";
  static constexpr const char* V4VCSkip = "v4vc_skip";
  // From here the constants begin with Ad, but the keys keep the v4vc_ prefix of the lines above.
  // AdErrorOptions lists the reasons that go with a failure.
  static constexpr const char* AdCompleted = "v4vc_completed";
  static constexpr const char* AdFailed = "v4vc_failed";
  static constexpr const char* AdStarted = "v4vc_started";
  // Rating
  static constexpr const char* RateScreenViewed = "rate-view";
  // High and low have a key each, while AppRatingOptions holds the same two grades as values,
  // together with none, for which there is no event.
  static constexpr const char* RatedHigh = "rate-rated_high";
  static constexpr const char* RatedLow = "rate-rated_low";
  // Tutorials, lives and retention
  static constexpr const char* CompletedTutorial = "tutorial_completed";
  static constexpr const char* SuspiciousLives = "lives_suspicious";
  static constexpr const char* FirstDay = "day_first";
  static constexpr const char* SeventhDay = "day_seventh";
  static constexpr const char* FourteenthDay = "day_fourteenth";
  // The earlier keys use ordinals, such as day_fourteenth, but this one is day_thirty. Use the
  // constants rather than building a key from the number of days.
  static constexpr const char* ThirtyDay = "day_thirty";
  // Device samples
  static constexpr const char* SampleBatteryCharge = "sample_battery-charge";
  // The keys from here to the end of the group also end in -sampled, which the battery key does
  // not. Select the group by its sample_ prefix.
  static constexpr const char* SampleDiskIOSampled = "sample_disk-io-sampled";
  static constexpr const char* SampleDiskSpaceSampled = "sample_disk-space-sampled";
  static constexpr const char* SampleFrameRateSampled = "sample_frame-rate-sampled";
  static constexpr const char* SampleMemorySpaceSampled = "sample_memory-space-sampled";
  static constexpr const char* SampleNetworkIOSampled = "sample_network-io-sampled";
  // Live-ops messages
  static constexpr const char* MessageReceived = "message_received";
  // The key for receiving a message begins with message_, the others in this group with messages_.
  // A filter on the plural form therefore misses the receipt.
  static constexpr const char* MessagesView = "messages_view";
  static constexpr const char* MessagesClose = "messages_close";
  static constexpr const char* MessagesClick = "messages_click";
  // The text after action- tells the kinds of action apart. Some have a matching entry point in
  // LiveOpsMessageEntryPointOptions, so messages_action-purchase corresponds to IAM_purchase;
  // external and rate have none there.
  static constexpr const char* MessagesActionExternal = "messages_action-external";
  static constexpr const char* MessagesActionPurchase = "messages_action-purchase";
  static constexpr const char* MessagesActionRateApp = "messages_action-rate";
  static constexpr const char* MessagesActionReward = "messages_action-reward";
  static constexpr const char* MessagesActionV4VC = "messages_action-v4vc";
  static constexpr const char* MessagesActionInterstitial = "messages_action-interstitial";
  // Intro and errors
  static constexpr const char* IntroStart = "intro_start";
  static constexpr const char* IntroSkip = "intro_skip";
  // Ends in complete, whereas the key for tutorials ends in completed.
  static constexpr const char* IntroCompleted = "intro_complete";
  static constexpr const char* Error = "error";
};

/// Keys of these events' parameters, in addition to `BaseAnalytics::Parameters`.
struct KQAnalyticsParameterOptions {
  // Added to all events
  static constexpr const char* BalanceCoins = "balance_coins";
  static constexpr const char* BalanceLives = "balance_lives";
  static constexpr const char* LevelMaxCompleted = "level_max-completed";
  static constexpr const char* LevelMaxPlayed = "level_max-played";
  static constexpr const char* LevelNumberCurrentlyAttempting = "level_current";
  static constexpr const char* ShopNumberCurrentlyAttempting = "shoplevel_current";
  static constexpr const char* LevelVersionCurrentlyAttempting = "level_version";
  // The key is round_id and shares no word with the constant, so search for both when tracing this
  // value.
  static constexpr const char* PlaythroughCurrentlyAttempting = "round_id";
  static constexpr const char* UsesDebug = "debug";
  // Level
  static constexpr const char* MovesUsed = "moves_used";
  // LevelModeOptions lists the modes. It includes none, so the lack of a mode can be sent as a
  // value instead of leaving the parameter out.
  static constexpr const char* LevelMode = "level_mode";
  static constexpr const char* LevelNumLeftoverMoves = "level_leftover-moves";
  static constexpr const char* LevelAttemptsToFirstWin = "level_attempts-to-first-win";
  // The event key level_score-pre-fireworks begins with the same text. Match whole keys, not
  // prefixes, to keep the parameter and the event apart.
  static constexpr const char* LevelScore = "level_score";
  static constexpr const char* LevelStars = "level_stars";
  // This key and the next extend level_stars, so a search for that text finds three different
  // parameters.
  static constexpr const char* LevelPreviousStars = "level_stars_previous";
  static constexpr const char* LevelStarsJustEarned = "level_stars_earned";
  static constexpr const char* LevelReplayed = "level_replayed";
  static constexpr const char* LevelBoosterUsed = "level_boosters_used";
  static constexpr const char* LevelTotalExtraMovesAdded = "level_total-extra-moves-added";
  static constexpr const char* LevelGateSkipType = "level_gate-skip-type";
  static constexpr const char* LevelShuffles = "level_shuffles";
  static constexpr const char* LevelIsHard = "level_hard";
  static constexpr const char* LevelOOMNumber = "level_oom-number";
  // Store and spending
  static constexpr const char* ItemGroup = "item-group";
  static constexpr const char* TrackingUid = "tracking-uid";
  static constexpr const char* QuantityCumulative = "quantity_cumulative";
  // The three purchase_ keys from here on are parameters. The events for buying coins begin with
  // the longer purchase_coins-, which separates the two sets.
  static constexpr const char* Sandbox = "purchase_sandbox";
  static constexpr const char* PurchasePrice = "purchase_price";
  static constexpr const char* PurchaseProductID = "purchase_product-id";
  static constexpr const char* BundleName = "bundle_name";
  static constexpr const char* SpendCoinsAmount = "spend_coins-spent";
  // SpendCoinEntryPointOptions holds the places where coins are spent, such as pre_level.
  static constexpr const char* SpendPoint = "spend_point-of-spend";
  // Inventory and rewards
  static constexpr const char* RewardType = "reward";
  // The constant is spelled MysterBox, the key mystery-box with a hyphen, and the related value in
  // CollectionSourceOptions mystery_box with an underscore. None of the three can be derived from
  // another.
  static constexpr const char* MysterBoxLocation = "mystery-box_location";
  static constexpr const char* BalancePowerUpColumnBlast = "balance_power-up_column-blast";
  static constexpr const char* BalancePowerUpFacePop = "balance_power-up_face-pop";
  static constexpr const char* BalancePowerUpRainbowSno = "balance_power-up_rainbow-sno";
  static constexpr const char* BalancePowerUpRowBlast = "balance_power-up_row-blast";
  static constexpr const char* BalancePowerUpSingleBlast = "balance_power-up_single-blast";
  // The key has no power-up_ part although the constant says PowerUp. Its ending matches
  // spend_extra-moves-booster, not the power-up events.
  static constexpr const char* BalancePowerUpExtraMovesBooster = "balance_extra-moves-booster";
  // Inbox and friends
  static constexpr const char* InboxLivesBalance = "inbox_lives_balance-before";
  // The key of the balance above ends in -before, which its constant does not say: it is meant for
  // the lives held earlier, while this one and the next are for those collected and those left.
  static constexpr const char* InboxLivesCollected = "inbox_lives_collected";
  static constexpr const char* InboxLivesLeft = "inbox_lives_left";
  static constexpr const char* InboxNewLivesReceived = "inbox_lives_newly-received";
  static constexpr const char* NumberOfFriends = "number-of-friends";
  // Live-ops messages
  static constexpr const char* MessageId = "message-id";
  static constexpr const char* ActionId = "action-id";
  // Other
  static constexpr const char* OldVersionNumber = "app_version_old";
  static constexpr const char* NewVersionNumber = "app_version_new";
  static constexpr const char* Success = "success";
  static constexpr const char* AdError = "v4vc_error";
  // The two generic keys say nothing about their content, so a receiver has to know the event to
  // read them.
  static constexpr const char* GenericOne = "generic-1";
  static constexpr const char* GenericTwo = "generic-2";
};

/// Reasons why a video ad failed; `None` if it was completed.
struct AdErrorOptions {
  static constexpr const char* None = "none";
  // Begins with the text of None, so test for success with the whole value: none_available is a
  // failure.
  static constexpr const char* NoVideoAvailable = "none_available";
  static constexpr const char* NoConnectivity = "no_connectivity";
  // The value is less specific than the constant, so a receiver sees only a general failure.
  static constexpr const char* VantorFailure = "general_failure";
  // If this is sent for other failures too, as the constant allows, the receiver still sees
  // user_cancelled. Such a count then covers more than cancellations.
  static constexpr const char* UserCancelOrOtherFailure = "user_cancelled";
  static constexpr const char* AdInterstitialFailure = "interstitial_failure";
};

/// Ways in which the game was started.
struct AppLaunchSourceOptions {
  static constexpr const char* Notification = "Notification";
  static constexpr const char* Normal = "Normal";
};

/// Ratings by the player. LookupArray is indexed by AppRating.RatingGiven of the player's history.
struct AppRatingOptions {
  static constexpr const char* None = "none";
  static constexpr const char* Low = "low";
  static constexpr const char* High = "high";
  // Index 0 gives none, 1 gives low and 2 gives high, so a rating of 2 is reported as high. The
  // access is not checked, so the index must lie between 0 and 2. Keep the order, since the
  // player's history holds the index, and keep the array below the constants it is built from.
  static constexpr const char* LookupArray[] = {None, Low, High};
};

/// Sources of rewards.
struct CollectionSourceOptions {
  static constexpr const char* Inbox = "inbox";
  static constexpr const char* MysteryBox = "mystery_box";
  static constexpr const char* V4VC = "v4vc";
  static constexpr const char* StorePurchase = "store_purchase";
  static constexpr const char* MissionReward = "mission_reward";
  static constexpr const char* FacebookConnectAward = "facebook_connect";
  // The values from here on are capitalised, apart from tutorial, while those above are in lower
  // case. String comparison minds the case, so keep each one as it is written.
  static constexpr const char* Gate = "Gate";
  static constexpr const char* Level = "Level";
  static constexpr const char* BossLevel = "BossLevel";
  static constexpr const char* Shop = "Shop";
  static constexpr const char* DiamondFragments = "DiamondFragments";
  static constexpr const char* Tutorial = "tutorial";
  static constexpr const char* DeliveryTask = "Delivery";
  static constexpr const char* Debug = "Debug";
};

/// Places where the player can connect to the social network.
struct FacebookConnectEntryPointOptions {
  static constexpr const char* Splash = "splash_screen";
  static constexpr const char* Settings = "settings";
  // The same text as CollectionSourceOptions::Inbox. Values repeat across these structs, so a
  // receiver needs the parameter as well as the value to tell a place to connect from a source of
  // rewards.
  static constexpr const char* Inbox = "inbox";
  static constexpr const char* OutOfLivesPopupAskFriends = "out_of_lives_popup";
  static constexpr const char* EnterLevelPopupConnect = "enter_level_popup_connect";
  static constexpr const char* YouWinPopupConnect = "you_win_popup_connect";
  // The same popup has one value for connecting and another for sharing, so its use cannot be
  // counted by a single value.
  static constexpr const char* YouWinPopupShare = "you_win_popup_share";
  static constexpr const char* Debug = "Debug";
};

/// Modes of levels.
struct LevelModeOptions {
  static constexpr const char* Fulfill = "fulfill";
  static constexpr const char* Collect = "collect";
  static constexpr const char* Unpacking = "unpacking";
  static constexpr const char* Harvest = "harvest";
  static constexpr const char* Gather = "gather";
  static constexpr const char* Boss = "boss";
  static constexpr const char* None = "none";
};

/// Entry points for actions started by live-ops messages, by kind of action.
struct LiveOpsMessageEntryPointOptions {
  // The other values append an underscore and the kind of action to this one, as in IAM_reward. A
  // test for the prefix IAM therefore finds all of them, while equality with IAM finds only this
  // general case.
  static constexpr const char* Message = "IAM";
  static constexpr const char* MessagePurchase = "IAM_purchase";
  static constexpr const char* MessageReward = "IAM_reward";
  static constexpr const char* MessageV4VC = "IAM_v4vc";
  static constexpr const char* MessageInterstitial = "IAM_interstitial";
  static constexpr const char* MessageFBConnect = "IAM_facebookConnect";
};

/// Places from which the coin store was opened.
struct OpenCoinStoreEntryPointOptions {
  static constexpr const char* BalanceView = "balance_view";
  static constexpr const char* OutOfMovesPlayOn = "out_of_moves_buy_more";
  static constexpr const char* NotEnoughCoinsToSpend = "not_enough_coins_to_spend";
  // Follows the IAM_ pattern of LiveOpsMessageEntryPointOptions but is defined here, so that
  // struct is not the full list of such values.
  static constexpr const char* IAMOpenStore = "IAM_openStore";
};

/// Places where the player spends coins.
struct SpendCoinEntryPointOptions {
  static constexpr const char* PreLevel = "pre_level";
  static constexpr const char* InventoryDrawer = "inventory";
  static constexpr const char* PostLevel = "post_level";
  static constexpr const char* InLevel = "in_level";
  // Spending on the map is reported as HUD, so a search for "map" in the received data does not
  // find it.
  static constexpr const char* Map = "HUD";
  // The value is just skip, while the constants of the same name in the two video structs below
  // are gate_skip. Take care to use the struct that belongs to the event.
  static constexpr const char* GateSkip = "skip";
  static constexpr const char* DeliveryTimeExtend = "delivery_timer_extension";
};

/// Places from which a rewarded video was started.
struct V4VCEntryPointOptions {
  // V4VCRewardOptions has the same text for the reward. Only the parameter shows whether the place
  // or the reward is meant.
  static constexpr const char* GateSkip = "gate_skip";
  static constexpr const char* OutOfLivesPopup = "out_of_lives_popup";
};

/// Rewards for videos.
struct V4VCRewardOptions {
  static constexpr const char* GateSkip = "gate_skip";
  // Names the reward itself; the place that offers a video when lives run out is
  // out_of_lives_popup above.
  static constexpr const char* Lives = "lives";
};
