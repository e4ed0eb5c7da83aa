#pragma once

#include "framework/profiles/Dto.h"

/// What the social network tells about the player.
class FacebookExtendedData : public PlayerRecord<FacebookExtendedData> {
 public:
  OrderedMap<std::string, std::string> Data;

  void Describe(Fields& fields) override { fields("Data", Data); }
};
