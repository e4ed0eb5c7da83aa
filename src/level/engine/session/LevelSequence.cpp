/*
 * Implements the tree of sequences that runs a level's mechanics and delivers their packages.
 * Containers start, end and switch their children, keeping the running one in `ActiveSequence`;
 * mechanic sequences are the leaves that call `Act`. A package goes from the mechanic to its
 * sequence, which sends it at once, queues it below `TopLevelPackage` until `End`, or passes it to
 * the parent. Success also travels upwards, as a flag in the enclosing containers that
 * `ResetForLoop` clears. `SetSession` must come before `Start` and `End`, because both use the
 * session's exporter.
 */
#include "level/engine/session/LevelSequence.h"

#include <charconv>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "level/engine/session/LevelSession.h"

const Logger logger("LevelSequence");

namespace {

std::string TextOfPackage(const BaseUpdatePackage& package) {
  const std::string text = package.ToString();
  try {
    return WriteJson(ParseJson(text), {.IsIndented = true});
  } catch (const JsonError&) {
    // Text that isn't valid JSON is logged unchanged.
    return text;
  }
}

template <class T>
void InsertAt(std::vector<std::shared_ptr<T>>& list, std::shared_ptr<T> item, int index) {
  // With three items, index 1 inserts before the second, while -1 and 3 both append.
  const bool isInside = index >= 0 && index < static_cast<int>(list.size());
  list.insert(isInside ? list.begin() + index : list.end(), std::move(item));
}

}  // namespace

LevelSequence::LevelSequence() {
  RenewTopLevelPackage();
}

void LevelSequence::SetSession(LevelSession* session, ISequenceExiter* sequenceExiter) {
  _session = session;
  _exiter = sequenceExiter;
}

void LevelSequence::SetId(const std::string& id) {
  _id = id;
  // The current package still carries the old id; later ones take `_id` when they are created.
  TopLevelPackage->TopLevelId = id;
}

void LevelSequence::Start() {
  if (DebuggingShouldTimeSequence) {
    logger.Info("{}, Start", _id.empty() ? "UNNAMED Seq" : _id);
    _debuggingWatch = std::chrono::steady_clock::now();
  }
  _session->GetExporter().SendSequenceStart(*this);
}

void LevelSequence::End(bool willLoop) {
  // Tests the watch and not the debug flag, which may have been switched on after `Start`.
  if (_debuggingWatch) {
    const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - *_debuggingWatch;
    logger.Info("{}, Elasped Time: {:.3f}s", _id.empty() ? "UNNAMED Seq" : _id, elapsed.count());
    _debuggingWatch.reset();
  }
  // With `OnCompletionOfAllLoops`, an `End` before another loop leaves the packages queued, so
  // that several passes are sent together.
  const bool isFlushed =
      PackageExportMode == SequencePackageExportMode::AfterSingleIteration ||
      (PackageExportMode == SequencePackageExportMode::OnCompletionOfAllLoops && !willLoop);
  if (isFlushed && !TopLevelPackage->Tasks.empty()) {
    SendToExporter(TopLevelPackage);
    // Replaces the sent package instead of emptying it, because the exporter was given a pointer
    // to the same object.
    RenewTopLevelPackage();
  }
  _session->GetExporter().SendSequenceEnd(*this);
}

std::string LevelSequence::SendPackage(std::shared_ptr<BaseUpdatePackage> package,
                                       const std::string& underReferenceId) {
  switch (PackageExportMode) {
    case SequencePackageExportMode::Immediate:
      SendToExporter(package);
      return "";
    case SequencePackageExportMode::AfterSingleIteration:
    case SequencePackageExportMode::OnCompletionOfAllLoops: {
      // If the id finds no queued package, the new one goes directly under the top level.
      BaseUpdatePackage* container = FindQueuedPackage(underReferenceId);
      (container ? *container : *TopLevelPackage).AddToGroup(package);
      // The number is the index that the package is about to get, so the id must be built before
      // the push. With the prefix "drop" and two packages queued, it is "drop_2".
      std::string id = package->ReferencePrefixId;
      id += '_';
      id += std::to_string(_queuedPackages.size());
      _queuedPackages.push_back(std::move(package));
      return id;
    }
    case SequencePackageExportMode::DelegateToParentSequence:
      if (!Parent)
        throw std::logic_error("The top-level sequence \"" + _id +
                               "\" has no parent to send packages through");
      // The parent applies its own mode, so delegation can climb several levels. The returned id
      // belongs to the queue that finally holds the package.
      return Parent->SendPackage(std::move(package), underReferenceId);
  }
  return "";
}

std::vector<std::shared_ptr<BaseUpdatePackage>> LevelSequence::GetQueuedPackages() const {
  if (PackageExportMode == SequencePackageExportMode::Immediate) return {};
  if (PackageExportMode == SequencePackageExportMode::DelegateToParentSequence) {
    return Parent ? Parent->GetQueuedPackages() : std::vector<std::shared_ptr<BaseUpdatePackage>>();
  }
  auto packages = SessionResponder::GetAllIndividualPackages(TopLevelPackage);
  // Drops the top-level container itself, which comes first.
  packages.erase(packages.begin());
  return packages;
}

void LevelSequence::SendToExporter(const std::shared_ptr<BaseUpdatePackage>& package) {
  if (DebuggingShouldLogPackages) logger.Info("Package: {}\n{}", _id, TextOfPackage(*package));
  _session->GetExporter().Send(package);
}

void LevelSequence::RenewTopLevelPackage() {
  TopLevelPackage = std::make_shared<UpdatePackage>();
  TopLevelPackage->IsTopLevelContainer = true;
  TopLevelPackage->TopLevelId = _id;
  // Ids are indexes into this list, so it is emptied together with the package that held its
  // entries.
  _queuedPackages.clear();
}

BaseUpdatePackage* LevelSequence::FindQueuedPackage(const std::string& id) const {
  // Searches from the end, since the prefix may contain underscores too: "big_drop_2" splits into
  // "big_drop" and 2.
  const size_t mark = id.rfind('_');
  if (mark == std::string::npos) return nullptr;
  // Starts out of range: if no number can be read, `from_chars` leaves the value unchanged and
  // nothing is found.
  size_t number = _queuedPackages.size();
  std::from_chars(id.data() + mark + 1, id.data() + id.size(), number);
  if (number >= _queuedPackages.size()) return nullptr;
  BaseUpdatePackage* package = _queuedPackages[number].get();
  return id.compare(0, mark, package->ReferencePrefixId) == 0 ? package : nullptr;
}

void LevelMechanicSequence::SetSession(LevelSession* session, ISequenceExiter* sequenceExiter) {
  LevelSequence::SetSession(session, sequenceExiter);
  for (const auto& mechanic : PrioritizedMechanics) {
    // A sequence can be assembled before it has a session; its mechanics then only learn their
    // sequence.
    if (session) mechanic->AddToSession(*session);
    mechanic->AddToSequence(*this);
  }
}

bool LevelMechanicSequence::RunMechanics() {
  bool hasActed = false;
  for (size_t i = 0; i < PrioritizedMechanics.size(); ++i) {
    const bool hasMechanicActed = PrioritizedMechanics[i]->Act();
    if (hasMechanicActed) {
      hasActed = true;
      if (Parent) Parent->SetHadIterationSuccessThisLoop(true);
    }
    // After a success only `BreakOnFirstSuccess` stops the pass, after a failure only
    // `BreakOnFirstFailure`. With the results true, false, true, the latter mode stops at the
    // second mechanic, and the pass still returns true.
    if (IterationMode == (hasMechanicActed ? SequenceIterationMode::BreakOnFirstSuccess
                                           : SequenceIterationMode::BreakOnFirstFailure)) {
      break;
    }
  }
  return hasActed;
}

void LevelMechanicSequence::AddMechanic(std::shared_ptr<LevelMechanic> mechanic, int index) {
  if (Session()) mechanic->AddToSession(*Session());
  mechanic->AddToSequence(*this);
  InsertAt(PrioritizedMechanics, std::move(mechanic), index);
}

void LevelSequenceContainer::SetSession(LevelSession* session, ISequenceExiter* sequenceExiter) {
  LevelSequence::SetSession(session, sequenceExiter);
  for (const auto& sequence : ContainedSequences) sequence->SetSession(session, sequenceExiter);
}

LevelSequence* LevelSequenceContainer::GetActiveSequence() {
  return ActiveSequence ? ActiveSequence->GetActiveSequence() : this;
}

LevelSequence* LevelSequenceContainer::DoesAnySequenceMatchId(const std::string& id) {
  if (Id() == id) return this;
  // Follows only the active branch, so a contained sequence that isn't running is not found.
  return ActiveSequence ? ActiveSequence->DoesAnySequenceMatchId(id) : nullptr;
}

void LevelSequenceContainer::Start() {
  LevelSequence::Start();
  if (CleanSessionInformationOnStart) Session()->Clean();
  if (ContainedSequences.empty()) return;
  ActiveSequence = ContainedSequences.front().get();
  // A nested container starts its own first child in turn, so one call reaches down to the
  // innermost sequence.
  ActiveSequence->Start();
}

void LevelSequenceContainer::End(bool willLoop) {
  LevelSequence::End(willLoop);
  // Comes after the base `End`, so that due packages are sent before the session is cleaned.
  if (CleanSessionInformationOnEnd) Session()->Clean();
}

std::vector<std::shared_ptr<LevelMechanic>> LevelSequenceContainer::GetAllMechanics() const {
  std::vector<std::shared_ptr<LevelMechanic>> mechanics;
  for (const auto& sequence : ContainedSequences) {
    const auto contained = sequence->GetAllMechanics();
    mechanics.insert(mechanics.end(), contained.begin(), contained.end());
  }
  return mechanics;
}

void LevelSequenceContainer::AddSequence(std::shared_ptr<LevelSequence> sequence, int index) {
  if (!sequence) return;
  // The session may still be null here; a later `SetSession` on this container reaches the child
  // as well.
  sequence->SetSession(Session(), SequenceExiter());
  sequence->Parent = this;
  InsertAt(ContainedSequences, std::move(sequence), index);
}

void LevelSequenceContainer::InsertSequenceBeforeSequenceId(std::shared_ptr<LevelSequence> sequence,
                                                            const std::string& id) {
  const auto before =
      std::ranges::find_if(ContainedSequences, [&](const auto& known) { return known->Id() == id; });
  // If no child has the id, the index equals the list's size, which `InsertAt` treats as an
  // append.
  AddSequence(std::move(sequence), static_cast<int>(before - ContainedSequences.begin()));
}

void LevelSequenceContainer::SetHadIterationSuccessThisLoop(bool hadSuccess) {
  _hadIterationSuccessThisLoop = hadSuccess;
  // False stays local, because another child may already have succeeded in the parent's loop.
  if (hadSuccess && Parent) Parent->SetHadIterationSuccessThisLoop(true);
}

bool LevelSequenceContainer::GoToNextSequence() {
  // Advances until a child may start, or returns false at the end of the list. If the second of
  // three children has `WillIgnoreParentLoops`, the first pass starts all three, and a repeated
  // pass goes from the first to the third.
  while (ActiveSequence) {
    ActiveSequence->End(false);
    auto next =
        std::ranges::find(ContainedSequences, ActiveSequence, [](const auto& known) { return known.get(); });
    // If the active child is no longer in the list, the search gives the end, which must not be
    // advanced.
    if (next != ContainedSequences.end()) ++next;
    ActiveSequence = next == ContainedSequences.end() ? nullptr : next->get();
    if (ActiveSequence && !(ActiveSequence->WillIgnoreParentLoops && NumberOfLoopsThatHaveOccurred > 0)) {
      ActiveSequence->Start();
      return true;
    }
  }
  return false;
}

// Prepares another pass. This container's count grows while nested containers return to 0, so
// their children with `WillIgnoreParentLoops` can run again in the new pass.
void LevelSequenceContainer::ResetForLoop() {
  ResetBelow();
  ++NumberOfLoopsThatHaveOccurred;
  if (CleanSessionInformationOnLoop) Session()->Clean();
}

void LevelSequenceContainer::ResetBelow() {
  _hadIterationSuccessThisLoop = false;
  ActiveSequence = nullptr;
  for (const auto& sequence : ContainedSequences) {
    if (auto* container = dynamic_cast<LevelSequenceContainer*>(sequence.get())) {
      container->ResetBelow();
      // Reset here and not inside the recursive call, because `ResetForLoop` must keep the count
      // of its own container.
      container->NumberOfLoopsThatHaveOccurred = 0;
    }
  }
}
