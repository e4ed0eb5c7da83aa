/*
 * Fills one row of a level's ranking with background, picture, rank, score and name. Populate sets
 * every one of them on each call, so a recycled row keeps nothing of the person it showed before.
 */
#include "ui/popups/social/SocialPlayerRankView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/values/NormalNumberFormatter.h"
#include "presentation/views/FacebookProfileImage.h"

void SocialPlayerRankView::Describe(Fields& fields) {
  fields("CurrentPlayerBackgroundIcon", CurrentPlayerBackgroundIcon);
  fields("OtherPlayerBackgroundIcon", OtherPlayerBackgroundIcon);
  fields("BackgroundIcon", BackgroundIcon, FieldRule::Required);
  fields("PlayerIcon", PlayerIcon, FieldRule::Required);
  fields("RankLbl", RankLbl, FieldRule::Required);
  fields("PlayerLbl", PlayerLbl, FieldRule::Required);
  fields("ScoreLbl", ScoreLbl, FieldRule::Required);
}

void SocialPlayerRankView::Populate(const SocialPlayerRankViewData& data) {
  const bool isPlayer = data.Player.IsCurrentPlayer;
  BackgroundIcon->Sprite = isPlayer ? CurrentPlayerBackgroundIcon : OtherPlayerBackgroundIcon;
  // Set in both cases, since a reused row may still have the other tint.
  BackgroundIcon->Color = isPlayer ? Color{0, 1, 1, 1} : Color{1, 1, 1, 1};
  PlayerIcon->Populate(data.Player.ProfileImageID, "");
  // Uses DisplayRank and not the rank inside Player, because the list decides which number its row
  // shows.
  RankLbl->Text = SpaceNumberFormatter::DisplayInt(data.DisplayRank, "n0");
  ScoreLbl->Text = SpaceNumberFormatter::DisplayInt(data.Player.HighScore, "n0");
  // Escaped, because players choose their own names.
  PlayerLbl->Text = TextLayout::Escape(data.Player.PlayerName);
}
