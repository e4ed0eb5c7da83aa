/*
 * Counts cleared elements that belong to a required set and launches a line clear when the amount
 * is reached. On a MatchLoopingEvent, CanReactToMechanicEvent gathers the new clears in
 * _toEvaluate and Consume then counts them, so the check must run before the reaction. A hit by a
 * TilePopBooster fills the counter at once. PrepareToFire only sends the launch event, while the
 * line clear itself starts in DoLaunchEffect. After that, _didFire stops the counting until an
 * EndTurnEvent resets it.
 */
#include "level/rules/obstacles/LineClearCannon.h"

#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/boosters/LineClearBooster.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/matching/MatchLoopingEvent.h"
#include "level/rules/powerups/LineClearEffect.h"

void LineClearCannonProperties::Describe(Fields& fields) {
  fields("RequiredSetKey", RequiredSetKey);
  fields("RequiredAmount", RequiredAmount);
}

// Stores the settings only. The current count is not saved here but sent with
// LineClearCannonDisplayUpdate.
void LineClearCannonProfile::Describe(Fields& fields) {
  CellElementProfile::Describe(fields);
  fields("Components", Components);
}

void LineClearCannonDisplayUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("UniqueId", UniqueId);
  fields("Components", Components);
  fields("AmountDelivered", AmountDelivered);
  fields("Matchable", Matchable);
}

CellElementPtr LineClearCannon::Copy() const {
  CellElementPtr copy = MatchThreeElement::Copy();
  static_cast<LineClearCannon&>(*copy).Components = Components;
  return copy;
}

std::vector<CellElementPtr> LineClearCannon::BuildAllPossibleVariants() const {
  return GetExtension<DirectionalExtension>()->BuildAllPossibleVariants();
}

std::shared_ptr<CellElementProfile> LineClearCannon::MakeProfile() const {
  return std::make_shared<LineClearCannonProfile>();
}

std::shared_ptr<CellElementProfile> LineClearCannon::ExportProfile() const {
  auto profile = MatchThreeElement::ExportProfile();
  static_cast<LineClearCannonProfile&>(*profile).Components = Components;
  return profile;
}

void LineClearCannon::ImportProfile(const CellElementProfile& profile, IElementCreator& creator) {
  MatchThreeElement::ImportProfile(profile, creator);
  if (const auto* cannon = As<LineClearCannonProfile>(&profile)) Components = cannon->Components;
}

void LineClearCannon::LoadAllData() {
  AddExtension<DirectionalExtension>();
}

// Searches once and caches the result, even if no option has an identifier. RequiredSetKey must
// therefore be set before the first call.
const std::string& LineClearCannon::GetMatchable(IElementCreator& creator) {
  if (_matchable) return *_matchable;
  _matchable.emplace();
  const ElementSet required = ElementSet::MakeFromKey(Components.RequiredSetKey);
  for (const ElementOption& option : required.Options()) {
    // The element is made only to read its tag and is then dropped. Options that give no element
    // or no MatchableTag are skipped.
    const CellElementPtr element = creator.MakeFromSet(ElementSet({option}));
    const auto* tag = element ? element->GetTag<MatchableTag>() : nullptr;
    if (!tag) continue;
    *_matchable = tag->MatchIdentifier;
    break;
  }
  return *_matchable;
}

// Returns the clears added since the last call. If three were seen and the list now has five with
// the same first clear, the last two are returned; with a different first clear, all five are.
std::vector<std::shared_ptr<ElementClear>> LineClearCannon::TakeNewClears(
    const MatchThreeBoardCommunicator& board) {
  const auto& clears = board.AllClears;
  if (clears.empty()) return {};
  // The list is cleared during a turn and filled again.
  if (clears.front() != _firstClear.lock() || clears.size() < _clearsSeen) _clearsSeen = 0;
  const std::vector<std::shared_ptr<ElementClear>> fresh(
      clears.begin() + static_cast<std::ptrdiff_t>(_clearsSeen), clears.end());
  // Held weakly, so the cannon doesn't keep old clears alive. Once expired, it no longer equals
  // the front of the list and the count starts again.
  _firstClear = clears.front();
  _clearsSeen = clears.size();
  return fresh;
}

bool LineClearCannon::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                                              LevelSequence*) {
  // This exit comes before TakeNewClears, so clears made while the cannon is blocked stay unread.
  // They count later if they are still in the list.
  if (!ParentCell || ParentCell->IsBlockingTagForElement<ClearableTag>(*this) ||
      comm.GetCommunicator<ScoreCommunicator>()->HaveGoalsBeenCompleted()) {
    return false;
  }
  if (As<PreGameEvent>(&boardEvent) || As<EndTurnEvent>(&boardEvent)) return true;
  const auto& board = *comm.GetCommunicator<MatchThreeBoardCommunicator>();
  if (_didFire) {
    // The result is dropped on purpose: the call moves the read position on, so that clears seen
    // after firing don't count toward the next charge.
    TakeNewClears(board);
    return false;
  }
  if (const auto* hit = As<HitEvent>(&boardEvent)) return As<TilePopBooster>(hit->HitByOther.get());
  if (!As<MatchLoopingEvent>(&boardEvent)) return false;
  for (auto& clear : TakeNewClears(board)) _toEvaluate.push_back(std::move(clear));
  return !_toEvaluate.empty();
}

void LineClearCannon::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                           LevelCommunicationAccessor& comm, LevelSequence* seq) {
  if (As<MatchLoopingEvent>(boardEvent.get())) return Consume(boardEvent, comm, *seq);
  const bool isHit = As<HitEvent>(boardEvent.get());
  if (isHit) AmountDelivered = Components.RequiredAmount;
  // The exchange runs only for an EndTurnEvent, so _didFire survives other events. A cannon that
  // hasn't fired keeps its partial count for the next turn.
  if (As<EndTurnEvent>(boardEvent.get()) && std::exchange(_didFire, false)) AmountDelivered = 0;
  // Sent before the launch, so the full counter is reported first.
  InformUpdate(*boardEvent, comm, *seq);
  if (isHit) PrepareToFire(boardEvent, comm, boardEvent->UniquePackageContainerId);
}

void LineClearCannon::Consume(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                              LevelSequence& seq) {
  const ElementSet required = ElementSet::MakeFromKey(Components.RequiredSetKey);
  std::string filledBy;
  // The exchange empties the list, so clears left over after the break are lost. With 4 of 5
  // delivered and three matching clears, the first fills the cannon and the other two don't count.
  for (const auto& clear : std::exchange(_toEvaluate, {})) {
    if (!clear->PreviousCellElement || !required.ContainsElement(*clear->PreviousCellElement)) continue;
    // The last counted clear becomes the parent of the launch.
    filledBy = clear->UniqueId;
    if (++AmountDelivered >= Components.RequiredAmount) break;
  }
  InformUpdate(*boardEvent, comm, seq);
  if (AmountDelivered >= Components.RequiredAmount) PrepareToFire(boardEvent, comm, filledBy);
}

void LineClearCannon::InformUpdate(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                                   LevelSequence& seq) {
  auto package = std::make_shared<LineClearCannonDisplayUpdate>();
  package->UniqueId = UniqueId;
  package->Components = Components;
  package->AmountDelivered = AmountDelivered;
  package->Matchable = GetMatchable(comm.GetCommunicator<MatchThreeBoardCommunicator>()->Layout());
  seq.SendPackage(std::move(package), boardEvent.UniquePackageContainerId);
}

void LineClearCannon::PrepareToFire(const std::shared_ptr<BoardEvent>& boardEvent,
                                    LevelCommunicationAccessor& comm, const std::string& parentId) {
  // From here on, CanReactToMechanicEvent refuses hits and new clears until the end of the turn.
  _didFire = true;
  LaunchEvent::SendLaunchEvent(
      *comm.GetCommunicator<EventCommunicator>(),
      {ParentCell, boardEvent, std::static_pointer_cast<LineClearCannon>(shared_from_this()), parentId});
}

void LineClearCannon::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                     LevelCommunicationAccessor& comm) {
  EffectReport report(launchInfo, *seq, comm, this);
  // The direction comes from the extension added in LoadAllData. The identifier is already cached,
  // because InformUpdate runs before each launch.
  LineClearEffect::ActivateLineClear(report, *this, {GetExtension<DirectionalExtension>()->DirectionValue}, 1,
                                     GetMatchable(report.Board.Layout()));
}
