#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "meta/catalogue/WorldProfile.h"

/// List of all available universes.
class UniverseKey : public Describable {
 public:
  std::vector<std::string> Ids;
  /// Not used by the game itself.
  int NextPackNumber = 0;

  void Describe(Fields& fields) override {
    fields("Ids", Ids);
    fields("NextPackNumber", NextPackNumber);
  }
};

/// A complete map with its worlds in order. Its file contains the names of the worlds, which have separate
/// files.
class UniverseProfile : public ExtendableProfile {
 public:
  using WorldPtr = std::shared_ptr<WorldProfile>;

  /// Shipped with the game. File versions are only recorded for levels of shipped universes.
  bool InBuild = false;
  std::string Id;
  std::string Description;
  std::string LongDescription;
  std::vector<std::string> WorldUniqueIds;
  // Not part of the file.
  std::vector<WorldPtr> Worlds;
  /// A world is missing or invalid, so the map ends before it.
  bool IsCutShort = false;

  UniverseProfile() { AppendId("universe"); }
  void Describe(Fields& fields) override;

  virtual void AddWorld(WorldPtr world);
  void RemoveWorld(const WorldProfile* world);
  int GetNewlyCreatedWorldNumber() const { return static_cast<int>(Worlds.size()) + 1; }
  const std::vector<WorldPtr>& GetWorlds() const { return Worlds; }
  /// Returns null if there is none.
  WorldPtr GetWorldByNumber(int number) const;
  WorldPtr GetNextWorldAfter(const WorldProfile& world) const { return GetWorldByNumber(world.NumberId + 1); }
  WorldPtr GetTheLastWorldProfile() const { return Worlds.empty() ? nullptr : Worlds.back(); }
  /// Assigns numbers to the worlds, nodes and levels.
  virtual void Reorder();
  void ChangeId(const std::string& id);
  void DoOnAllWorlds(const std::function<void(int index, WorldProfile& world)>& action, bool reverse) const;
  std::string DisplayTitle() const { return "Universe " + Id; }
  static std::string GenRandomId();

  // For editors.
  WorldPtr MakeDefaultWorldProfile(const LevelCreatorAction& create,
                                   const std::function<std::string()>& makeId,
                                   const MiniLevelList& levels) const;

  virtual std::shared_ptr<UniverseProfile> Make() const { return std::make_shared<UniverseProfile>(); }
  std::shared_ptr<UniverseProfile> Copy() const;

 protected:
  virtual WorldPtr MakeWorld() const { return std::make_shared<WorldProfile>(); }
  virtual std::shared_ptr<UniverseProfile> CopyShallow() const {
    return std::make_shared<UniverseProfile>(*this);
  }
};

class KQUniverseProfile : public UniverseProfile {
 public:
  /// Also numbers the levels of shops.
  void Reorder() override;
  /// Returns null if no world has a shop.
  std::shared_ptr<ShopNodeProfile> GetFirstShopNode() const;
  std::shared_ptr<UniverseProfile> Make() const override { return std::make_shared<KQUniverseProfile>(); }

 protected:
  WorldPtr MakeWorld() const override { return std::make_shared<KQWorldProfile>(); }
  std::shared_ptr<UniverseProfile> CopyShallow() const override {
    return std::make_shared<KQUniverseProfile>(*this);
  }
};
