#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// Names of a rig and a skin. Nested profile entries can extend the names of their parents, separated by
/// dots.
struct SpineRigIdentifier {
  static constexpr char GroupingSeparater = '.';
  std::string AssetIdentifier;
  std::string SkinIdentifier;

  void Describe(Fields& fields);
  /// Appends the parts of the other identifier.
  void Add(const SpineRigIdentifier& other);
};

/// Additional data of an animation. Each part is optional and replaces an inherited one.
struct SpineAnimationData {
  struct Addition {
    bool IsEnabled = false;
    /// Identifier of the profile entry that declares this. Part of the keys of sounds and effects.
    SpineRigIdentifier LinkedIdentifier;

    void Describe(Fields& fields);
    const SpineRigIdentifier& GetRelevantIdentifier() const { return LinkedIdentifier; }
  };
  /// States that change the appearance of the animation.
  struct States : Addition {
    std::vector<std::string> EnabledStates;
    /// Overrides of `StateNames` for this animation.
    OrderedMap<std::string, std::string> StateOverrides;
    void Describe(Fields& fields);
  };
  struct Audio : Addition {
    bool TriggersOnceOnLoops = false;
    void Describe(Fields& fields);
  };
  /// If enabled, the last pose is held.
  struct Pose : Addition {};
  struct VFX : Addition {
    /// The effect follows the view, and isn't started again while it exists.
    bool AttachedToSpine = false;
    void Describe(Fields& fields);
  };

  std::optional<States> StatesData;
  std::optional<Audio> AudioData;
  std::optional<Pose> PoseData;
  std::optional<VFX> VfxData;
  SpineRigIdentifier Identifier;

  void Describe(Fields& fields);
  void Add(const SpineAnimationData& other);
  void AddIdentifier(const SpineRigIdentifier& identifier);
};

/// Animations of a rig by their names in the game. Maps keep the order of the file, since the first matching
/// entry is used.
struct SpineAnimationSet {
  static constexpr char StateSeparator = '_';
  static constexpr char MutiStateSeparator = ',';
  static constexpr char TransitionSeparator = '>';

  struct Transition {
    std::string AnimationIntro;
    std::vector<std::string> StateIntros;
    std::string AnimationOutro;
    std::vector<std::string> StateOutros;

    void Describe(Fields& fields);
    std::string GetDisplayString() const;
    static std::string Combine(const std::string& animation, const std::string& state);
  };

  /// Names of the states in the rig, by their names in the game.
  OrderedMap<std::string, std::string> StateNames;
  std::vector<std::string> StatesThatUseEnumNameForTransitions;
  std::vector<Transition> Transitions;
  OrderedMap<std::string, std::string> AnimationNames;
  OrderedMap<std::string, SpineAnimationData> AnimationData;

  void Describe(Fields& fields);
  void Add(const SpineAnimationSet& other, const SpineRigIdentifier& identifier);
  /// Returns null if the animation has no additional data.
  const SpineAnimationData* GetData(const std::string& key) const { return AnimationData.Find(key); }
};

/// Animation data of an object.
struct SpineInformation {
  /// Name of the object. Empty for entries that are only inherited from.
  std::string ObjectLink;
  SpineAnimationSet AnimationSet;
  SpineRigIdentifier Identifier;

  void Describe(Fields& fields);
  void Add(const SpineInformation& other);
};
using SpineInformationPtr = std::shared_ptr<const SpineInformation>;
using SpineInformationMap = OrderedMap<std::string, SpineInformationPtr>;

/// A file with the data for one kind of object: a tree in which children inherit from their parents.
struct GroupedSpineInformation : Describable {
  OrderedMap<std::string, std::shared_ptr<GroupedSpineInformation>> Children;
  SpineInformation Information;

  void Describe(Fields& fields) override;
  /// Returns a complete entry for each named object. Throws if a name is used twice.
  SpineInformationMap Flatten() const;
};
