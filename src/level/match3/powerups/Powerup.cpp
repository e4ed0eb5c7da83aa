/*
 * Lets powerups react to hits and swaps by using up a launch and queuing their effect.
 * CanReactToMechanicEvent decides whether an event sets a powerup off; ReactToMechanicEvent then
 * leads to Launch for a single powerup or to ComboLaunch for a pair. The launch counter and the
 * block flag, which both paths update, decide whether it may react again. The effect itself runs
 * later, when the queued LaunchEvent is handled.
 */
#include "level/match3/powerups/Powerup.h"

#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/powerups/PowerupCommunicator.h"

Powerup::Powerup() {
  AppendId("powerup");
  NumberOfLaunchesLeft = 1;
}

void Powerup::Reset() {
  NumberOfLaunchesLeft = 1;
  IsBlockedForSecondaryLaunch = false;
  LaunchOnFormation = false;
  ToBeFormedOnClear = nullptr;
}

void Powerup::LoadPowerupMatchEffects(const std::string& matchId) {
  if (auto* tag = ShouldBeMatchable() ? GetTag<MatchableTag>() : nullptr)
    tag->ChangeMatchIdentifierTo(matchId);
}

// The tags come first, because the colour is written to an existing MatchableTag. The variant ids
// are rebuilt last, once colour and direction are set.
void Powerup::LoadTags(const std::string& matchId, int directionToUse) {
  LoadTags();
  LoadPowerupMatchEffects(matchId);
  LoadPowerupDirectionalEffects(directionToUse);
  RebuildVariantIds();
}

CellElementPtr Powerup::Copy() const {
  CellElementPtr copy = MatchThreeElement::Copy();
  auto& powerup = static_cast<Powerup&>(*copy);
  powerup.LaunchOnFormation = LaunchOnFormation;
  powerup.IsBlockedForSecondaryLaunch = IsBlockedForSecondaryLaunch;
  powerup.NumberOfLaunchesLeft = NumberOfLaunchesLeft;
  return copy;
}

// Makes one copy per valid colour, each loaded with direction 0; three colours give three
// variants. Powerups without a colour leave this to the base class.
std::vector<CellElementPtr> Powerup::BuildAllPossibleVariants() const {
  const auto* tag = GetTag<MatchableTag>();
  if (!tag || !ShouldBeMatchable()) return MatchThreeElement::BuildAllPossibleVariants();
  std::vector<CellElementPtr> variants;
  for (const std::string& color : tag->ValidMatchIdentifiers()) {
    variants.push_back(Copy());
    static_cast<Powerup&>(*variants.back()).LoadTags(color, 0);
  }
  return variants;
}

void Powerup::LoadAllData() {
  if (ShouldBeMatchable()) AddAbilityTag<MatchableTag>();
  AddAbilityTag<CascadableTag>();
  AddAbilityTag<TouchableTag>();
  AddAbilityTag<ClearableTag>();
}

bool Powerup::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                                      LevelSequence*) {
  // A hit counts only if its type is Through. Any other event must be a combo or power swap.
  const auto* hit = As<HitEvent>(&boardEvent);
  const bool isLaunching = hit ? hit->HitType == HitType::Through
                               : As<ComboSwapEvent>(&boardEvent) || As<PowerSwapEvent>(&boardEvent);
  if (!isLaunching || !ParentCell || ParentCell->IsBlockingTagForElement<ClearableTag>(*this)) return false;
  return !IsBlockedForSecondaryLaunch && NumberOfLaunchesLeft > 0;
}

void Powerup::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                   LevelCommunicationAccessor& comm, LevelSequence* seq) {
  // A combo swap is an AreaEvent as well, so it must be tested first, or the powerup would launch
  // alone.
  if (As<ComboSwapEvent>(boardEvent.get())) {
    ComboLaunch(comm, seq, std::static_pointer_cast<ComboSwapEvent>(boardEvent));
  } else if (As<AreaEvent>(boardEvent.get())) {
    Launch(comm, seq, std::static_pointer_cast<AreaEvent>(boardEvent));
  }
}

void Powerup::Launch(LevelCommunicationAccessor& comm, LevelSequence* seq,
                     const std::shared_ptr<AreaEvent>& areaEvent) {
  auto& events = *comm.GetCommunicator<EventCommunicator>();
  const auto self = std::static_pointer_cast<Powerup>(shared_from_this());
  // Noted before Clear, which may take the powerup off its cell.
  Cell* launchCell = ParentCell;

  const auto* swap = As<SwapEvent>(areaEvent.get());
  if (swap && launchCell && !As<ComboSwapEvent>(swap)) {
    // The element with which the powerup was swapped is hit, too.
    for (const auto& tag : {swap->TouchedElement, swap->SecondaryElement}) {
      Cell* cell = tag ? tag->Element->ParentCell : nullptr;
      // Skips the powerup's own cell. If TouchedElement is this powerup, the hit goes to the cell
      // of SecondaryElement.
      if (!cell || cell == launchCell) continue;
      HitEvent::SendThroughHitEvent(events, cell, self, areaEvent, areaEvent->UniquePackageContainerId);
      break;
    }
  }

  // With 1 launch left, the counter drops to 0 and the powerup is cleared. With 2, it drops to 1
  // and the powerup isn't cleared here, but the flag below still blocks it until something resets
  // the flag.
  if (--NumberOfLaunchesLeft <= 0) Clear(comm, seq, areaEvent);
  IsBlockedForSecondaryLaunch = true;
  LaunchEvent::SendLaunchEvent(events, PowerupCommunicator::CreateLaunchInfo(self, launchCell, areaEvent));
}

// Uses up all launches at once, since the pair gets one joint effect. Both partners are treated
// alike here, so the last two arguments are ignored.
void Powerup::HandleComboLaunchWithOtherPowerup(LevelCommunicationAccessor& comm, LevelSequence* seq,
                                                const std::shared_ptr<ComboSwapEvent>& combo, Powerup&,
                                                bool) {
  NumberOfLaunchesLeft = 0;
  Clear(comm, seq, combo);
  IsBlockedForSecondaryLaunch = true;
}

// Takes both powerups from the event, not from this object, and uses them up before it queues
// their joint effect.
void Powerup::ComboLaunch(LevelCommunicationAccessor& comm, LevelSequence* seq,
                          const std::shared_ptr<ComboSwapEvent>& combo) {
  Powerup& controlling = *combo->ControllingPowerup;
  Powerup& secondary = *combo->SecondaryPowerup;
  // Read first, because the calls below clear the controlling powerup.
  Cell* launchCell = controlling.ParentCell;
  controlling.HandleComboLaunchWithOtherPowerup(comm, seq, combo, secondary, true);
  secondary.HandleComboLaunchWithOtherPowerup(comm, seq, combo, controlling, false);
  // Without a result for this pair no effect is queued, though both powerups are already used up.
  if (auto info = comm.GetCommunicator<PowerupCommunicator>()->MakeLaunchableCombo(launchCell, combo)) {
    LaunchEvent::SendLaunchEvent(*comm.GetCommunicator<EventCommunicator>(), std::move(*info));
  }
}

// The powerup that is asked becomes the controlling one. Null means that the other element is no
// powerup, so there is no combo.
std::shared_ptr<SwapEvent> Powerup::DoesControlSwapEffectWithElement(Cell*, CellElement* element) {
  if (!As<Powerup>(element)) return nullptr;
  auto combo = std::make_shared<ComboSwapEvent>();
  combo->ControllingPowerup = std::static_pointer_cast<Powerup>(shared_from_this());
  combo->SecondaryPowerup = std::static_pointer_cast<Powerup>(element->shared_from_this());
  return combo;
}

void ComboSwapEvent::HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) {
  // The cells are noted before the reaction, which may detach the powerups from them.
  const std::pair<std::shared_ptr<Powerup>, Cell*> places[] = {
      {ControllingPowerup, ControllingPowerup->ParentCell}, {SecondaryPowerup, SecondaryPowerup->ParentCell}};
  // Only the controlling powerup is asked, as its reaction handles both. The hits below are sent
  // even if it can't react.
  if (ControllingPowerup->CanReactToMechanicEvent(*this, accessor, sequence)) {
    ControllingPowerup->ReactToMechanicEvent(shared_from_this(), accessor, sequence);
  }
  // Both cells are hit, too, for example to collect elements under the powerups.
  for (const auto& [powerup, cell] : places) {
    // After a combo launch as in HandleComboLaunchWithOtherPowerup above, both powerups are
    // blocked with 0 launches left, so these hits don't set them off again.
    HitEvent::SendThroughHitEvent(*accessor.GetCommunicator<EventCommunicator>(), cell, powerup,
                                  shared_from_this(), UniquePackageContainerId);
  }
}
