/*
 * Declares a ranking row and the data that fills it. The list's owner prepares one
 * SocialPlayerRankViewData per person and passes it to Populate when the list asks for that row.
 */
#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/UiImage.h"
#include "meta/social/PlayerFriendsManager.h"

class FacebookProfileImage;

struct SocialPlayerRankViewData {
  // The number to print, which can differ from Player.PlayerRank.
  int DisplayRank = 0;
  SocialPlayerRankingData Player;
};

/// A row of a level's ranking: the player or a friend.
class SocialPlayerRankView : public ListCell {
 public:
  static constexpr const char* ClassName = "SocialPlayerRankView";
  std::shared_ptr<Sprite> CurrentPlayerBackgroundIcon, OtherPlayerBackgroundIcon;
  Handle<UiImage> BackgroundIcon;
  Handle<FacebookProfileImage> PlayerIcon;
  Handle<Label> RankLbl, PlayerLbl, ScoreLbl;

  void Describe(Fields& fields) override;
  void Populate(const SocialPlayerRankViewData& data);
};
