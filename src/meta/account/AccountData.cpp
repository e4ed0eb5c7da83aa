#include "meta/account/AccountData.h"

#include "meta/player/PlayerData.h"

void GameSparksCredentials::Describe(Fields& fields) {
  fields("Username", Username);
  fields("Password", Password);
}

void PlayerDelta::Describe(Fields& fields) {
  fields("Id", Id);
  fields("Cached", Cached);
  fields("Local", Local);
}

void LiveOpsInputData::Describe(Fields& fields) {
  fields("MessageKey", MessageKey);
  fields("EventEndTimerOverride", EventEndTimerOverride);
}

void LiveOpsQueueData::Describe(Fields& fields) {
  fields("QueuedInputMessages", QueuedInputMessages);
  fields("DelayedInputMessages", DelayedInputMessages);
}

void AccountData::Describe(Fields& fields) {
  PlaythroughData::Describe(fields);
  fields("LiveOpsQueue", LiveOpsQueue);
  fields("GameSparksCredentials", GameSparksCredentials);
  fields("DeviceCredentials", DeviceCredentials);
  fields("DeviceId", DeviceId);
  fields("PendingTransaction", PendingTransaction);
  fields("InstantReplayQueue", InstantReplayQueue);
  fields("ClientLogQueue", ClientLogQueue);
}
