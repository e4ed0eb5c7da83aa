/*
 * Collects the converters for deliveries, progress and chat pages; a further subclass of
 * NarrativeExtension needs its own AddClassIdConverter call here.
 */
#include "guidance/story/StoryConverters.h"

#include "guidance/narrative/ChatPageNarrativeExtension.h"
#include "guidance/story/ChainMissionProgress.h"

ConverterList StoryConverters::All() {
  auto extensions = std::make_shared<ClassIdJsonConverter<NarrativeExtension>>();
  extensions->AddClassIdConverter<ChatPageNarrativeExtension>();
  return {StoryMission::MakeConverter(), ChainMissionProgress::MakeConverter(), extensions};
}
