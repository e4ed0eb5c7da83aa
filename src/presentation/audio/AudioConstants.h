/*
 * Gathers audio ids as named strings, so that callers such as `AudioManager` and `AmbientPlayer`
 * don't repeat the text. `BaseAudioContentPack` stores its pieces under the id in each row, so a
 * string here has to equal the one in the pack's data. The last few constants are only beginnings
 * of ids and become complete when a theme's name is appended. `AudioConstantsList` is a separate
 * table, so a new constant has to be entered there as well before `GetAllConstants` reports it.
 */
#pragma once

#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"

/// Audio ids of this game, except those of controls (`BaseAudioConstants`) and of the level's animations and
/// effects.
struct AudioConstants {
  // The start of an id doesn't set the source type of its piece. That comes from `AudioSourceName`
  // in the pack's row.
  static constexpr const char* SFX_CASCADE_SETTLE = "sfx_cascade_settle";
  static constexpr const char* SFX_SWAP_SUCCESS = "sfx_swap_success";
  static constexpr const char* SFX_SWAP_FAIL = "sfx_swap_fail";
  static constexpr const char* SFX_MATCH = "sfx_match";
  // The strings mix hyphens and underscores where the names have only underscores. Data must use
  // the string's spelling, here `bell-ring`.
  static constexpr const char* SFX_BELL_RING = "sfx_game_bell-ring";
  static constexpr const char* SFX_GAME_SHUFFLE = "sfx_game_shuffle";
  static constexpr const char* SFX_GAME_LOSE_STINGER = "sfx_game_lose-stinger";
  static constexpr const char* SFX_STORE_SUCCESS = "sfx_store_success";
  static constexpr const char* SFX_STORE_FAILURE = "sfx_store_failure";
  static constexpr const char* SFX_FACEBOOK_SUCCESS = "sfx_facebook_success";
  static constexpr const char* SFX_FACEBOOK_FAILURE = "sfx_facebook_failure";
  // The strings say `saga` where the names say `MAP`, so a search for one doesn't find the other.
  static constexpr const char* SFX_MAP_NODE_STARS = "sfx_saga_node-stars";
  static constexpr const char* SFX_MAP_NODE_UNLOCK = "sfx_saga_node-unlock";
  static constexpr const char* SFX_GAME_WIN_POPUP_STARS = "sfx_game_win-popup-stars";
  // `AudioManager::StartYouWinPopupMusic` asks for this one with a delay of 1, after it has
  // stopped `MUSIC_LEVEL_WIN_LOOP`.
  static constexpr const char* SFX_GAME_WIN_POPUP_PELL = "sfx_game_win-popup-pell";
  static constexpr const char* SFX_GAME_WIN_QUILLBAY_VO = "sfx_game_win-quillbay-vo";
  static constexpr const char* SFX_MYSTERYBOX_OPEN = "sfx_mysterybox_open";
  static constexpr const char* SFX_MYSTERYBOX_MOVE = "sfx_mysterybox_move";
  static constexpr const char* SFX_COMBO_STINGER = "sfx_game_combo-stinger";
  static constexpr const char* SFX_PUSH_WIND = "sfx_game_push-wind";
  static constexpr const char* SFX_HEART_LOSE = "sfx_game_heart-lose";
  static constexpr const char* SFX_BOSSGATE_COIN_FLIP = "sfx_bossgate_coinflip";
  static constexpr const char* SFX_BOSSGATE_COIN_FLIP_SPARKLE = "sfx_bossgate_coinflip-sparkle";
  // The digit is part of the id, so these are five separate entries. They differ from a single id
  // of type `PickOneByNumber`, where the caller passes the number.
  static constexpr const char* SFX_ADD_MOVES_1 = "sfx_game_addmoves1";
  static constexpr const char* SFX_ADD_MOVES_2 = "sfx_game_addmoves2";
  static constexpr const char* SFX_ADD_MOVES_3 = "sfx_game_addmoves3";
  static constexpr const char* SFX_ADD_MOVES_4 = "sfx_game_addmoves4";
  static constexpr const char* SFX_ADD_MOVES_5 = "sfx_game_addmoves5";
  static constexpr const char* SFX_ICECREAMSHOP_LOCKOPEN = "sfx_icecreamshop_lock-open";
  static constexpr const char* SFX_ICECREAMSHOP_PIPKIN = "sfx_icecreamshop_pipkin-pop";
  static constexpr const char* SFX_ICECREAMSHOP_PELL = "sfx_icecreamshop_pell-pop";
  static constexpr const char* SFX_DIAMONDBOX_PUZZLEPIECESNAP = "sfx_diamondbox_puzzlepiece-snap";
  static constexpr const char* SFX_DIAMONDBOX_KEYBURST = "sfx_diamondbox_key-burst";
  static constexpr const char* SFX_ICECREAMSHOP_NODE_OPEN = "sfx_icecreamshop_node_open";
  static constexpr const char* SFX_PROGRESSBAR_UP = "sfx_progressbar_up";
  static constexpr const char* SFX_PROGRESSBAR_DOWN = "sfx_progressbar_down";
  // A different id from `sfx_progressbar_up`, so a pack can give the two different sounds.
  static constexpr const char* SFX_LIVEOPS_PROGRESSBAR_UP = "sfx_liveops_progressbar_up";
  static constexpr const char* SFX_LIVEOPS_REWARD_PULSE = "sfx_liveops_reward-pulse";
  // Some music ids contain capitals, which have to be kept, because strings that differ in case
  // are different ids.
  static constexpr const char* MUSIC_SPLASH = "mus_SplashScreen_Loop";
  // Chosen by `AudioManager::PlayLevelMusic` if the setup id is `profile_level_boss`.
  static constexpr const char* MUSIC_BOSS_LEVEL = "mus_game_boss";
  static constexpr const char* MUSIC_BOSS_POPUP = "mus_popup_boss";
  static constexpr const char* MUSIC_ICECREAMSHOP_POPUP = "mus_popup_icecreamshop";
  static constexpr const char* MUSIC_COLLECT_LEVEL = "mus_game_collect";
  // Played for every other setup id, including an empty one.
  static constexpr const char* MUS_LEVEL_LOOP = "mus_game_loop";
  static constexpr const char* MUSIC_LEVEL_WIN_LOOP = "mus_WinFare_Loop";
  static constexpr const char* UI_GAME_BOOSTER_ON = "ui_in-game_booster_on";
  static constexpr const char* UI_GAME_BOOSTER_OFF = "ui_in-game_booster_off";
  static constexpr const char* UI_PRE_BOOSTER_ON = "ui_pre-game_booster_on";
  static constexpr const char* UI_PRE_BOOSTER_OFF = "ui_pre-game_booster_off";
  // The ids of drawers and popups have no `ui_` or `sfx_` at the start.
  static constexpr const char* DRAWER_TAB_CLICK = "drawer_tab_click";
  static constexpr const char* DRAWER_CLOSE = "drawer_close";
  static constexpr const char* DRAWER_OPEN = "drawer_open";
  static constexpr const char* POPUP_CLOSE = "popup_close";
  static constexpr const char* POPUP_OPEN = "popup_open";
  static constexpr const char* LEAVES_OPEN = "ui_leaves_open";
  static constexpr const char* LEAVES_CLOSE = "ui_leaves_close";
  static constexpr const char* TUTORIAL_OPEN = "tutorial_open";
  static constexpr const char* UI_Coin_Increment = "ui_coin-increment";
  static constexpr const char* UI_BoosterPanel_Increment = "ui_booster_panel-increment";
  static constexpr const char* UI_BoosterInGame_Increment = "ui_booster_in-game-increment";
  static constexpr const char* GAME_BIG_MATCH = "game_big_match";
  static constexpr const char* ANIM_CONVEYOR_MOVE = "anim_conveyor_move";
  static constexpr const char* ANIM_PUSHUP_ACTIVATE = "anim_pushup_activate";
  static constexpr const char* ANIM_BOOST_VERTICAL_ACTIVATE = "anim_boost_vertical_activate";
  static constexpr const char* ANIM_BOOST_HORIZONTAL_ACTIVATE = "anim_boost_horizontal_activate";
  static constexpr const char* ANIM_BOOST_SINGLE_ACTIVATE = "anim_boost_single_activate";

  // Prefixes. The name of the world's theme is appended.
  static constexpr const char* MUS_MAP_LOOP_PER = "mus_saga_loop_";
  // The underscore at the end is the separator: a theme called `beach` gives
  // `mus_truck_loop_beach`.
  static constexpr const char* MUS_TRUCK_ONE_PER = "mus_truck_loop_";
  // `AmbientPlayer` requests this loop until it has started, then not again until the theme is
  // switched.
  static constexpr const char* AMB_MAP_LOOP_PER = "amb_saga_loop_";
  // Requested by `AmbientPlayer` with a chance of 1 in 600 per call of `Play`.
  static constexpr const char* AMB_MAP_ONE_PER = "amb_saga_rand_";

  /// Descriptions of the ids above, except for the prefixes.
  static const OrderedMap<std::string, std::string>& AudioConstantsList();
  // Holds the keys of the list, so the prefixes are not among them.
  static std::vector<std::string> GetAllConstants() { return AudioConstantsList().Keys(); }
};
