#include "liveops/events/KQLiveOpsConfig.h"

#include "liveops/events/EventExtensions.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/PromptActions.h"
#include "liveops/events/StoreLiveOps.h"

KQLiveOpsConfig::KQLiveOpsConfig() {
  Records->AddClassIdConverter<LiveOpsEventData>();
  Records->AddClassIdConverter<MissionLiveOpsData>();

  Actions->AddClassIdConverter<EmptyLiveOpsPromptAction>();
  Actions->AddClassIdConverter<ExternalLinkLiveOpsPromptAction>();
  Actions->AddClassIdConverter<FacebookConnectLiveOpsPromptAction>();
  Actions->AddClassIdConverter<InterstitialAdLiveOpsPromptAction>();
  Actions->AddClassIdConverter<OpenStoreLiveOpsPromptAction>();
  Actions->AddClassIdConverter<PurchaseLiveOpsPromptAction>();
  Actions->AddClassIdConverter<RateTheAppLiveOpsPromptAction>();
  Actions->AddClassIdConverter<RewardLiveOpsPromptAction>();
  Actions->AddClassIdConverter<V4VCLiveOpsPromptAction>();

  Prompts->AddClassIdConverter<ArtworkLiveOpsPrompt>();
  Prompts->AddClassIdConverter<EmbeddedImageLiveOpsPrompt>();
  Prompts->AddClassIdConverter<EmptyLiveOpsPrompt>();
  Prompts->AddClassIdConverter<MissionProgressLiveOpsPrompt>();
  Prompts->AddClassIdConverter<NonCloseableLiveOpsPrompt>();
  Prompts->AddClassIdConverter<PromoLiveOpsPrompt>();
  Prompts->AddClassIdConverter<RewardLiveOpsPrompt>();
  Prompts->AddClassIdConverter<SimpleLiveOpsPrompt>();

  Extensions->AddClassIdConverter<BadgeLiveOpsExtension>();
  Extensions->AddClassIdConverter<MissionLiveOpsExtension>();
  Extensions->AddClassIdConverter<ProductLiveOpsExtension>();
  Extensions->AddClassIdConverter<RewardLiveOpsExtension>();
  Extensions->AddClassIdConverter<TimedLiveOpsExtension>();
  Extensions->AddClassIdConverter<UnlimitedTimeframeLiveOpsExtension>();
}
