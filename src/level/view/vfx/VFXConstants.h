/*
 * Gives code fixed names for the string keys of effects. A key passed to VFXContent::PlayVfx has
 * to equal the Id of an entry in VFXPrefabs, and the same string is then used as the audio id.
 * Changing a value here therefore means changing the template and the audio id with it; otherwise
 * PlayVfx finds no entry, returns null and plays no sound either.
 */
#pragma once

#include <string>

#include "framework/core/OrderedMap.h"

/// Keys of effects. `VFXContent` also plays the sound with the same id, if there is one.
class VFXConstants {
 public:
  static constexpr const char* VFX_CannonClear = "vfx_cannon-activate";
  static constexpr const char* VFX_Energizer = "vfx_energizer-activate";
  static constexpr const char* VFX_RootBeer = "vfx_root-beer-activate";
  static constexpr const char* VFX_DispenserActivate = "vfx_dispenser-activate";
  static constexpr const char* VFX_DispenserTravel = "vfx_dispenser-travel";
  static constexpr const char* VFX_ExplodeSmall = "vfx_explode-small";
  // Despite its name, GetAllConstants lists this as a complete key like the others.
  static constexpr const char* VFX_PushPopPrefix = "vfx_push";
  static constexpr const char* VFX_RowClear = "vfx_row-clr";
  // The mixed case and separators are part of the key, so tidying them up would break the lookup.
  static constexpr const char* VFX_TileClearSpecial = "vfx_tile_Clear-Special";
  // This value and the next don't resemble their constants' names, so search for the string as
  // well when tracing an effect.
  static constexpr const char* VFX_SnowConePowerupHitEffect = "vfx_thunder";
  static constexpr const char* VFX_FacePopPowerupHitEffect = "vfx_paint-white";
  static constexpr const char* VFX_BombHitEffect = "vfx_bomb_hit-effect";
  static constexpr const char* VFX_SnowConeComboHitEffect = "vfx_snow-cone-combo_hit-effect";
  static constexpr const char* VFX_FacePopComboHitEffect = "vfx_face-pop-combo_hit-effect";
  static constexpr const char* VFX_FaceSnowComboHitEffect = "vfx_face-snow-combo_hit-effect";
  static constexpr const char* VFX_EnergizerHitEffect = "vfx_energizer_hit-effect";
  static constexpr const char* VFX_Combo_Form = "vfx_combo-form";
  // Begins with the value of VFX_RowClear but is a separate key with its own entry.
  static constexpr const char* VFX_BombRowClear = "vfx_row-clr_bomb";
  static constexpr const char* VFX_ExplodeBig = "vfx_explode-big";
  static constexpr const char* VFX_FacePopCombo = "vfx_face_combo";
  static constexpr const char* VFX_FaceSnowCombo = "vfx_face-snow-combo";
  static constexpr const char* VFX_SnowCombo = "vfx_snow_combo";
  static constexpr const char* VFX_SwirlPop = "vfx_swirl-pop";
  static constexpr const char* VFX_RocketPop = "vfx_rocket-pop";
  static constexpr const char* VFX_Scoop = "vfx_scoop";
  static constexpr const char* VFX_Boss_GunTrail = "vfx_boss_gun-trail";
  static constexpr const char* VFX_Boss_Hit = "vfx_boss_hit";
  static constexpr const char* VFX_MatchPop = "vfx_match-pop";
  static constexpr const char* VFX_Flash = "vfx_flash";
  static constexpr const char* VFX_Sparkles = "vfx_sparkles";
  static constexpr const char* VFX_Wind = "vfx_wind";

  /// The constants above, with descriptions.
  static const OrderedMap<std::string, std::string>& GetAllConstants();
};
