/*
 * Clears the cells around the launch cell ring by ring, as far as DepthOfClear reaches. When two
 * of these powerups are combined, the controlling one keeps a copy of its partner, and
 * DoubleBurstEffect raises the depth to 2 and launches it. The launch uses up the copy and names
 * it in its package.
 */
#include "level/rules/powerups/DoubleBurstPowerup.h"

#include <algorithm>

#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/rules/powerups/EffectReport.h"

DoubleBurstPowerup::DoubleBurstPowerup() {
  AppendId("double-burst-clear");
  NumberOfLaunchesLeft = 2;
}

CellElementPtr DoubleBurstPowerup::Copy() const {
  CellElementPtr copy = Powerup::Copy();
  static_cast<DoubleBurstPowerup&>(*copy).DepthOfClear = DepthOfClear;
  return copy;
}

void DoubleBurstPowerup::Reset() {
  Powerup::Reset();
  // Undoes the larger depth of a combo. These values are set after the base reset, so they take
  // precedence.
  DepthOfClear = 1;
  NumberOfLaunchesLeft = 2;
  TemporaryComboElement = nullptr;
}

void DoubleBurstPowerup::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                        LevelCommunicationAccessor& comm) {
  // Takes the partner out, so that a second launch doesn't report it again.
  const CellElementPtr partner = std::exchange(TemporaryComboElement, nullptr);
  auto package = std::make_shared<DoubleBurstEffectPackage>();
  package->DepthOfClear = DepthOfClear;
  package->LaunchesLeft = NumberOfLaunchesLeft;
  if (partner) package->Secondary = partner->ExportProfile();
  EffectReport launch(launchInfo, *seq, comm, this);
  launch.SendLaunch(std::move(package));
  const CellElementPtr self = shared_from_this();
  launch.Hit(launch.LaunchCell(), self, launch.LaunchId());

  const std::string color = GetColor(this);
  const BoardLayout& board = launch.Board.Layout();
  std::vector<CellPosition> reached = {launch.LaunchCell().GetPosition()};
  for (int ring = 1; ring <= DepthOfClear; ++ring) {
    // Fixes the end of the previous rings, because the loop appends to the same list. With four
    // directions, for example, ring 1 grows it from 1 to 5 positions and ring 2 from 5 to 13.
    const size_t inner = reached.size();
    for (size_t i = 0; i < inner; ++i) {
      for (const int direction : board.GetAllDirections()) {
        const CellPosition position = board.Neighbor(reached[i], direction);
        if (std::ranges::find(reached, position) != reached.end()) continue;
        // Positions without a cell are recorded too, so the burst continues across gaps in the
        // board.
        reached.push_back(position);
        Cell* cell = board.GetCellForPosition(position);
        if (cell) launch.Hit(*cell, self, launch.SendCell(*cell, color));
      }
    }
  }
}

void DoubleBurstPowerup::HandleComboLaunchWithOtherPowerup(LevelCommunicationAccessor& comm,
                                                           LevelSequence* seq,
                                                           const std::shared_ptr<ComboSwapEvent>& combo,
                                                           Powerup& powerup, bool isControlling) {
  // Only the controlling half of a pair of double bursts is handled here; other combinations keep
  // the base behaviour.
  if (!isControlling || !As<DoubleBurstPowerup>(&powerup)) {
    return Powerup::HandleComboLaunchWithOtherPowerup(comm, seq, combo, powerup, isControlling);
  }
  NumberOfLaunchesLeft = 2;
  IsBlockedForSecondaryLaunch = true;
  // A copy still describes the partner as it was, whatever happens to that piece before the
  // launch.
  TemporaryComboElement = powerup.Copy();
}

void DoubleBurstEffect::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                       LevelCommunicationAccessor& comm) {
  const auto* combo = As<ComboSwapEvent>(launchInfo.OriginEvent.get());
  auto* burst = combo ? As<DoubleBurstPowerup>(combo->ControllingPowerup.get()) : nullptr;
  if (!burst) return;
  // Has to be set before Launch, since DoLaunchEffect reads the depth for both its package and its
  // rings.
  burst->DepthOfClear = 2;
  burst->NumberOfLaunchesLeft = 2;
  burst->Launch(comm, seq, std::static_pointer_cast<AreaEvent>(launchInfo.OriginEvent));
}
