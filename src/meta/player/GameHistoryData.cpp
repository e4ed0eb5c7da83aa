#include "meta/player/GameHistoryData.h"

#include "framework/profiles/DtoJsonConverter.h"

std::shared_ptr<const BaseProfileConverter> GameHistoryData::NodeHistoryConvertors() {
  auto converter = std::make_shared<DtoJsonConverter<NodeHistoryData>>();
  converter->AddClassIdConverter<LevelNodeHistoryData>();
  converter->AddClassIdConverter<GateHistoryData>();
  converter->AddClassIdConverter<ShopHistoryData>();
  return converter;
}
