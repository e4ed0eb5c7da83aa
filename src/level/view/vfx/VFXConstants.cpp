/*
 * Holds the table that pairs each effect key with a text saying when the effect appears.
 * AudioConstantsAccessor adds it to the other audio ids, so the texts serve as descriptions there.
 * Playing an effect doesn't consult this table: VFXContent looks keys up in its own catalogue.
 */
#include "level/view/vfx/VFXConstants.h"

const OrderedMap<std::string, std::string>& VFXConstants::GetAllConstants() {
  // Built on the first call and shared by later ones, so the returned reference stays valid while
  // the program runs. The entries follow the order of the constants in the header, and each
  // constant has one. A new constant needs an entry here too: without it the effect can still
  // play, but AudioConstantsAccessor doesn't get its id from this list.
  static const OrderedMap<std::string, std::string> list = {
      {VFX_CannonClear, "When the Sprinkle Cannon activates"},
      {VFX_Energizer, "When the Color Energizer activates"},
      {VFX_RootBeer, "When the Root Beer Float activates"},
      {VFX_DispenserActivate, "When the Pop Tray activates"},
      {VFX_DispenserTravel, "When a popsicle from Pop Tray travels to its' spot"},
      {VFX_ExplodeSmall, "When a normal Bon-Bomb activates"},
      {VFX_PushPopPrefix, "When a Push-Pop activates"},
      {VFX_RowClear, "When a Missicle activates."},
      {VFX_TileClearSpecial, "When a Tile does its Special Clear (hit by a Special)"},
      {VFX_SnowConePowerupHitEffect, "On each cell that is hit by a Snow Cone VFX"},
      {VFX_FacePopPowerupHitEffect, "On each cell that is hit by a Face Pop VFX"},
      {VFX_BombHitEffect, "On each cell that is hit by a Bon-Bomb VFX"},
      {VFX_SnowConeComboHitEffect, "On each cell that is hit by a Snow Cone + Snow Cone Combo VFX"},
      {VFX_FacePopComboHitEffect, "On each cell that is hit by a Face Pop + Face Pop Combo VFX"},
      {VFX_FaceSnowComboHitEffect, "On each cell that is hit by a Snow Cone + Face Pop Combo VFX"},
      {VFX_EnergizerHitEffect, "On each cell that is hit be a Color Energizer VFX"},
      {VFX_Combo_Form, "When a the elements of a Combo Form together"},
      {VFX_BombRowClear, "When the Bon-Bomb + Missicle combo activates"},
      {VFX_ExplodeBig, "When the Bon-Bomb + Bon-Bomb combo activates"},
      {VFX_FacePopCombo, "When the Facepop + Facepop combo activates"},
      {VFX_FaceSnowCombo, "When the Face Pop + Snow Cone combo activates"},
      {VFX_SnowCombo, "When the Snow Cone + Snow Cone combo activates"},
      {VFX_SwirlPop, "When the Tornado Pop Booster activates"},
      {VFX_RocketPop, "When the Rocket Pop Booster activates"},
      {VFX_Scoop, "When the Scooper Booster activates"},
      {VFX_Boss_GunTrail, "On the trail of Tansel's Gun Attack"},
      {VFX_Boss_Hit, "When Tansel is hit by the weaknesses (delivered) to her "},
      {VFX_MatchPop, "Unused?"},
      {VFX_Flash, "When the whole screen flashes white"},
      {VFX_Sparkles, "Unused?"},
      {VFX_Wind, "When the game shows the wind or push effect on cascades"}};
  return list;
}
