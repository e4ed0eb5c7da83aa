#pragma once

#include <optional>

#include "framework/profiles/Dto.h"

/// Data about the player from the social network.
class FacebookExtendedData : public PlayerRecord<FacebookExtendedData> {
 public:
  static constexpr const char* Id = "id";
  static constexpr const char* Name = "name";
  static constexpr const char* ShortName = "short_name";
  static constexpr const char* Email = "email";
  static constexpr const char* Birthday = "birthday";
  static constexpr const char* First = "first_name";
  static constexpr const char* Gender = "gender";
  static constexpr const char* Last = "last_name";
  static constexpr const char* Locale = "locale";
  static constexpr const char* Timezone = "timezone";
  /// Created from the id, not requested.
  static constexpr const char* Url = "url";
  /// Base URL of the public profiles.
  static constexpr const char* ProfileHost = "https://social.example.com/";

  OrderedMap<std::string, std::string> Data;

  /// Fields to request.
  static std::vector<std::string> GetAllRequestFields();
  static std::string GetRequestFieldString();
  /// Returns an empty text if the network didn't send it.
  std::string GetField(const std::string& field) const { return Data.Get(field); }
  bool DoesNeedToSyncData() const { return Data.empty() || !Data.Contains(Birthday); }
  /// Stores the network's response. The short name is stored separately in the player's document.
  void SyncData(const AnyValue::Map& answer, std::optional<std::string>& facebookShortName);

  void Merge(const FacebookExtendedData& local, const FacebookExtendedData& cache,
             const FacebookExtendedData& remote) override;
  bool HasSameValues(const FacebookExtendedData& other) const;
  void Describe(Fields& fields) override;
};
