/*
 * Plays a gust of wind along the way of a piece and limits how often that happens. AttemptWind
 * checks the level and the interval, then passes both positions to VFXContent in a VFXWindInput,
 * from which Setup turns the effect.
 */
#include "level/view/vfx/VFXWind.h"

#include <cmath>

#include "engine/core/Engine.h"
#include "level/rules/session/KQSessionSetup.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/hud/HudView.h"
#include "level/view/vfx/VFXConstants.h"
#include "level/view/vfx/VFXContent.h"
#include "presentation/audio/BaseAudioManager.h"

void VFXWind::AttemptWind(IBoardViewAccessor& board, Vec3 from, Vec3 to) {
  const auto* view = dynamic_cast<KQBoardView*>(&board);
  const HudView* hud = view ? view->GetActiveHud() : nullptr;
  const auto* setup = hud ? dynamic_cast<const KQSessionSetup*>(hud->Setup.get()) : nullptr;
  if (!setup || !setup->IsPushEnabled) return;
  static std::optional<double> lastTime;
  const double now = Engine::Current().Time().Now;
  // The time may be lower than lastTime, because the clock restarts with the engine.
  if (lastTime && now >= *lastTime && now - *lastTime < RestrictionBetweenConsecutiveWinds) return;

  auto input = std::make_shared<VFXWindInput>();
  input->StartingPoint = input->From = from;
  input->To = to;
  if (!VFXContent::PlayVfx(VFXConstants::VFX_Wind, input)) return;
  // Set after the effect was played, so a failed attempt doesn't block the next one.
  lastTime = now;
  BaseAudioManager::PlayAudio("sfx_game_push-wind");
}

void VFXWind::Clean() {
  VFXBasicAnimation::Clean();
  GetTransform().SetPosition({});
  GetTransform().SetLocalRotation(0);
}

void VFXWind::Setup(const VFXInputPtr& input) {
  VFXBasicAnimation::Setup(input);
  const auto* wind = dynamic_cast<const VFXWindInput*>(input.get());
  if (!wind) return;
  const Vec3 way = wind->To - wind->From;
  constexpr float degrees = 57.29578f;
  // A way of (0, 1) turns the effect by 90 degrees, (-1, 0) by 180. The angle is added to the
  // current rotation, which Clean resets to 0.
  GetTransform().SetLocalRotation(GetTransform().LocalRotation() + std::atan2(way.Y, way.X) * degrees);
}
