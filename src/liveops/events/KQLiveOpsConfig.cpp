/*
 * Registers the concrete classes that may appear in event files and in the player's records, in
 * one converter for each base class. Reading such a file looks up the class that each part names.
 * If a class has no line here, LiveOpsManager takes an event that uses it for one that needs a
 * newer version of the game, and doesn't start it.
 */
#include "liveops/events/KQLiveOpsConfig.h"

#include "liveops/events/EventExtensions.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/PromptActions.h"
#include "liveops/events/StoreLiveOps.h"

KQLiveOpsConfig::KQLiveOpsConfig() {
  // The base class needs a line too, because LiveOpsManager::GenerateEvent creates a plain record
  // if no extension supplies one.
  DataConverter->AddClassIdConverter<LiveOpsEventData>();
  DataConverter->AddClassIdConverter<MissionLiveOpsData>();

  ActionConverter->AddClassIdConverter<EmptyLiveOpsPromptAction>();
  ActionConverter->AddClassIdConverter<ExternalLinkLiveOpsPromptAction>();
  ActionConverter->AddClassIdConverter<FacebookConnectLiveOpsPromptAction>();
  ActionConverter->AddClassIdConverter<InterstitialAdLiveOpsPromptAction>();
  ActionConverter->AddClassIdConverter<OpenStoreLiveOpsPromptAction>();
  ActionConverter->AddClassIdConverter<PurchaseLiveOpsPromptAction>();
  ActionConverter->AddClassIdConverter<RateTheAppLiveOpsPromptAction>();
  ActionConverter->AddClassIdConverter<RewardLiveOpsPromptAction>();
  ActionConverter->AddClassIdConverter<V4VCLiveOpsPromptAction>();

  // LiveOpsManager::ShowPrompt treats two of these classes differently: RewardLiveOpsPrompt gives
  // its rewards before its popup opens, and EmptyLiveOpsPrompt runs its action without a popup.
  FormatConverter->AddClassIdConverter<ArtworkLiveOpsPrompt>();
  FormatConverter->AddClassIdConverter<EmbeddedImageLiveOpsPrompt>();
  FormatConverter->AddClassIdConverter<EmptyLiveOpsPrompt>();
  FormatConverter->AddClassIdConverter<MissionProgressLiveOpsPrompt>();
  FormatConverter->AddClassIdConverter<NonCloseableLiveOpsPrompt>();
  FormatConverter->AddClassIdConverter<PromoLiveOpsPrompt>();
  FormatConverter->AddClassIdConverter<RewardLiveOpsPrompt>();
  FormatConverter->AddClassIdConverter<SimpleLiveOpsPrompt>();

  // TimedLiveOpsExtension also decides whether an event stores a record at all, see
  // LiveOpsEventProfile::IsPremiumEvent.
  ExtensionConverter->AddClassIdConverter<BadgeLiveOpsExtension>();
  ExtensionConverter->AddClassIdConverter<MissionLiveOpsExtension>();
  ExtensionConverter->AddClassIdConverter<ProductLiveOpsExtension>();
  ExtensionConverter->AddClassIdConverter<RewardLiveOpsExtension>();
  ExtensionConverter->AddClassIdConverter<TimedLiveOpsExtension>();
  ExtensionConverter->AddClassIdConverter<UnlimitedTimeframeLiveOpsExtension>();
}
