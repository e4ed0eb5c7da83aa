/*
 * Defines the attacks of a boss and the packages that report their results. The boss picks the
 * attack class from the type of the profile, and callers then work with the BossAttack interface.
 * BossAttackOf ties each attack to its own settings. DoAttack gets the boss as const, so an attack
 * changes the board but not the boss's health or stage.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/rules/boss/BossProfile.h"

class Boss;
class LevelCommunicationAccessor;
class LevelSequence;

/// A change of the board caused by an attack.
struct BossElementReplacement {
  void Describe(Fields& fields);

  // Null if the cell's layer was empty before a throw.
  std::shared_ptr<CellElementProfile> OldElement;
  // Null for a swipe, which removes pieces without a substitute.
  std::shared_ptr<CellElementProfile> NewElement;
  // Set by a throw; a swipe leaves it empty.
  std::optional<PositionProfile> TransformationCell;
};

class BossAttackUpdatePackage : public UpdatePackage {
 public:
  KIND(BossAttackUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  /// Class name of the attack.
  std::string BossAttackType;
  std::vector<BossElementReplacement> Replacements;
};

class BossSlapAttackUpdatePackage : public BossAttackUpdatePackage {
 public:
  KIND(BossSlapAttackUpdatePackage, BossAttackUpdatePackage)
  void Describe(Fields& fields) override;

  // Pairs a tile's unique id with its cell after the shuffle. Tiles that ended up in their old
  // place are listed too.
  std::vector<ElementShufflePackage> NewPositionsAfterTheShuffle;
};

/// An attack that changes the board. Owned by the boss.
class BossAttack {
 public:
  KIND_ROOT(BossAttack)
  virtual ~BossAttack() = default;
  /// Changes the board and sends the packages to the sequence.
  virtual void DoAttack(const Boss& boss, LevelCommunicationAccessor& access, LevelSequence& sequence) = 0;
  virtual const BossAttackProfile& GetProfile() const = 0;
  int GetNumberOfTurnsBetweenAttacks() const { return GetProfile().NumberOfTurnsBetweenAttacks; }
  // Taken from the KIND of the concrete class, so renaming a class also changes the type sent in
  // packages.
  std::string GetType() const { return std::string(GetKind().Name()); }
};

/// An attack with its own settings class.
template <class Profile>
class BossAttackOf : public BossAttack {
 public:
  // The profile must not be null, because GetProfile dereferences it unchecked. Boss creates
  // attacks after a successful cast, which ensures this.
  explicit BossAttackOf(std::shared_ptr<const Profile> profile) : _profile(std::move(profile)) {}
  // Narrows the return type of the base method, so attacks reach their own settings without a
  // cast. Profile therefore has to derive from BossAttackProfile.
  const Profile& GetProfile() const override { return *_profile; }

 private:
  std::shared_ptr<const Profile> _profile;
};

class BossBoardSlapAttack : public BossAttackOf<BossBoardSlapAttackProfile> {
 public:
  KIND(BossBoardSlapAttack, BossAttack)
  using BossAttackOf::BossAttackOf;
  void DoAttack(const Boss& boss, LevelCommunicationAccessor& access, LevelSequence& sequence) override;
};

class BossSwipeAttack : public BossAttackOf<BossSwipeAttackProfile> {
 public:
  KIND(BossSwipeAttack, BossAttack)
  using BossAttackOf::BossAttackOf;
  void DoAttack(const Boss& boss, LevelCommunicationAccessor& access, LevelSequence& sequence) override;

 private:
  // Just selects; the pieces stay on the board until DoAttack removes them.
  std::vector<CellElementPtr> ChoosePieces(const Boss& boss, const ICellRelationships& board) const;
};

class BossThrowAttack : public BossAttackOf<BossThrowAttackProfile> {
 public:
  KIND(BossThrowAttack, BossAttack)
  using BossAttackOf::BossAttackOf;
  // Rates a cell for a thrown element. LastResort cells are used once no Valid one is left.
  enum class LegalThrowSpotValidation { Invalid = 0, LastResort = 1, Valid = 2 };
  /// Unique id of the placement rules for thrown elements.
  static const std::string& BoardElementLink();
  static LegalThrowSpotValidation IsValidCellForAttack(const Cell& cell, const CellElement& item);
  void DoAttack(const Boss& boss, LevelCommunicationAccessor& access, LevelSequence& sequence) override;
};
