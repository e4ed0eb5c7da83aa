/*
 * Keeps one running game usable for many popup tests by putting it back into the same state before
 * each. The constructor prepares the player and stores a copy of the data, and Reset ends whatever
 * is still running, removes the popups and restores that copy. Afterwards a test opens a popup,
 * and its effects gather in Calls, in the session's inputs and in the player's data. DescribeState
 * turns them into one text without values that differ from run to run, so that results can be
 * compared.
 */
#include "RestoredStage.h"

#include <fstream>
#include <regex>

#include "SentEvents.h"
#include "engine/core/Scenes.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/values/GlobalRandomManager.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/missions/MissionsLevelProgressSummary.h"
#include "level/view/hud/ContinueGameInput.h"
#include "level/view/input/InputManager.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "sdk/ads/AdFilm.h"
#include "sdk/billing/BillingWindow.h"
#include "sdk/social/SocialNetwork.h"
#include "services/ads/AdsManager.h"
#include "ui/popups/level/OutOfMovesPopup.h"
#include "ui/popups/rating/SendToCSPopup.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/rewards/RewardIcon.h"

// It matters only whether PICTURES is set, not its value: even "0" gives 30 frames a second.
RestoredStage::RestoredStage()
    : PopupStage(std::getenv("PICTURES") ? 1 / 30.0f : 1 / 10.0f), _events(std::make_unique<SentEvents>()) {
  LoadWorld(2);
  EXPECT_TRUE(RunUntil([] { return StoreManager::IsConnectedToIAPProvider(); }));
  ChooseLanguage();
  // Large numbers, as after years of play, to check that the labels have enough space.
  Player().WalletModule.SetCoins(1234567);
  Player().PlayerData().GDPR.ActiveClaimCode = "6B321624FF3C4DFB5965";
  SendToCSPopup::OpenFeedbackConversation = Count("talk with customer support");
  // Copied after the coins and the claim code have been set, so that each Reset brings them back
  // too.
  _newSave = Player().PlayerData().Copy();
  // Adds an event with window types that no shipped event uses.
  std::ifstream file(GAME_SOURCE_FOLDER "/data-debug/LiveOps/Tests/window-kinds.json");
  // The empty braces make the end iterator, so the whole file is read.
  const std::string kinds(std::istreambuf_iterator<char>(file), {});
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("window-kinds"),
                                         ProfileParser::ImportProfile<LiveOpsEventProfile>(kinds));
}

RestoredStage::~RestoredStage() {
  // The static callback holds a pointer to this stage and must not outlive it.
  SendToCSPopup::OpenFeedbackConversation = nullptr;
}

void RestoredStage::Reset() {
  // A running payment or video would delay the next popup.
  const auto payments = Game->FindComponents<BillingWindow>();
  const auto films = Game->FindComponents<AdFilm>();
  for (BillingWindow* payment : payments) payment->CancelButton->HandleClick();
  for (AdFilm* film : films) film->Close();
  // Gives the cancelled payments time to finish. At 10 frames a second this makes 25 frames.
  if (!payments.empty()) Run(2.5f);
  if (!films.empty()) {
    WaitForVideoCallbacks();
    // The reward may arrive shortly after the video has ended.
    for (int i = 0; i <= AdsManager::FramesToWaitForReward; ++i) Game->RunFrame();
  }
  // Destroys the popups, because closing them may open others.
  for (const auto& popup : KQPopupAccessor::Instance()->GetAllActiveAndBackloggedAndQueuedPopups()) {
    popup->Object().Destroy();
  }
  Game->GetScenes().Load("Popups");
  Game->RunFrame();
  // Assigns a copy of the save, so that the changes a test makes don't reach _newSave.
  Player().PlayerData() = *std::static_pointer_cast<PlayerData>(_newSave->Copy());
  // Starts and ends a level session, which discards the boosters selected for a level.
  for (const bool isPlaying : {true, false}) Player().SavePlayerInSession(isPlaying);
  // The same seed each time makes random choices independent of the tests that ran before.
  GlobalRandomManager::GetRandom() = Random(7);
  // These two values belong to the session and not to the player's data, so the restored save
  // doesn't reset them.
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 0;
  Services::Need<ClientSessionData>().NeedToAnimateGateTruckMovingToNextLevel = false;
  Run(0.1f);
  // Comes after the frames above, so that anything they queued is dropped as well.
  Services::Need<AccountManager>().AccountData.LiveOpsQueue = {};
  Session.Inputs.clear();
  Session.Active = {ContinueGameInputExtension::RequiredSequence};
  InputManager::Instance()->AddExtension<ContinueGameInputExtension>()->AttachCallbacks(&Session);
  InputManager::Instance()->AddExtension<QuitGameInputExtension>()->AttachCallbacks(&Session);
  // Comes last, because ending payments, videos and popups may itself call counted callbacks.
  Calls.clear();
}

std::function<void()> RestoredStage::Count(std::string what) {
  // The first call creates the entry with 0 and raises it to 1. The callback refers to this stage,
  // so it must not be called after the stage is gone.
  return [this, what = std::move(what)] { ++Calls[what]; };
}

std::string RestoredStage::DescribeState() {
  std::string outcome = fmt::format("shows {}\n", Shown() ? Shown()->Identifier : "nothing");
  if (const size_t payments = Game->FindComponents<BillingWindow>().size())
    outcome += fmt::format("payments {}\n", payments);
  // The map is sorted by name, so the order of the calls doesn't affect the text.
  for (const auto& [what, times] : Calls) outcome += fmt::format("{} {}\n", what, times);
  for (const std::string& input : Session.Inputs) outcome += "level " + input + "\n";
  // Ignores the fields that record synchronisations.
  const auto player = std::static_pointer_cast<PlayerData>(Player().PlayerData().Copy());
  player->Revision = 0;
  player->LastTransactions.Clear();
  player->LastTransaction.reset();
  // Matches numbers of 12 or more digits, identifiers of 8 hexadecimal digits followed by a hyphen
  // and further groups, and quoted 8-digit hexadecimal names, with or without an ending. So
  // 1700000000000 becomes "some", while a balance of 1234567 stays visible.
  const std::regex chance(
      R"([0-9]{12,}|[0-9a-f]{8}-[-0-9a-f]{4,27}|"[0-9a-f]{8}(\.[0-9]+\.[0-9a-f]{8}| reward)?")");
  return outcome + std::regex_replace(ProfileParser::ExportProfile(*player, false), chance, "some");
}

ContinueGameInput RestoredStage::MakeOffer(int attempt, bool needsShopWarning) {
  ContinueGameInput input;
  for (const auto& [reward, amount] : {std::pair("booster_color-clear", 4), std::pair("coin", 12)}) {
    input.Leftover.emplace_back(GetRewardIcon(reward), amount);
  }
  input.NeedsShopWarning = needsShopWarning;
  input.NumberOfOutOfMovesAttempts = attempt;
  // The attempt also selects the product, so the offer and the number of attempts shown with it
  // agree.
  input.Plus5MovesProduct = Services::Need<StoreManager>().GetExtraMoves(attempt, {});
  return input;
}

void RestoredStage::OfferMoves(int attempt, bool needsShopWarning) {
  LevelPopups::OpenOutOfMovesPopup(MakeOffer(attempt, needsShopWarning));
}

void RestoredStage::Receive(const char* message) {
  Services::Need<LiveOpsManager>().Queue({message, ""});
  Services::Need<LiveOpsManager>().Flush("");
}
