#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// A rig and its skin; in profiles one dotted part of each.
struct SpineRigIdentifier {
  static constexpr char GroupingSeparater = '.';
  std::string AssetIdentifier;
  std::string SkinIdentifier;

  void Describe(Fields& fields);
  /// Joins the other's parts to these.
  void Add(const SpineRigIdentifier& other);
};

/// What one animation carries. Each part may be absent; a later one replaces an inherited one.
struct SpineAnimationData {
  struct Addition {
    bool IsEnabled = false;
    /// Of the place in the profile that declared it: sounds and effects are keyed by it.
    SpineRigIdentifier LinkedIdentifier;

    void Describe(Fields& fields);
    const SpineRigIdentifier& GetRelevantIdentifier() const { return LinkedIdentifier; }
  };
  /// The states that change how the animation looks.
  struct States : Addition {
    std::vector<std::string> EnabledStates;
    /// How the rig writes a state in this animation's name, where it differs.
    OrderedMap<std::string, std::string> StateOverrides;
    void Describe(Fields& fields);
  };
  struct Audio : Addition {
    bool TriggersOnceOnLoops = false;
    void Describe(Fields& fields);
  };
  /// Enabled: the last pose is held.
  struct Pose : Addition {};
  struct VFX : Addition {
    /// It follows the skeleton, and there is only one at a time.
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

/// The animations of a rig under the game's names. Maps keep the file's order, since the first entry wins
/// where several fit.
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

  /// The states that the rig has, and how it writes them.
  OrderedMap<std::string, std::string> StateNames;
  std::vector<std::string> StatesThatUseEnumNameForTransitions;
  std::vector<Transition> Transitions;
  OrderedMap<std::string, std::string> AnimationNames;
  OrderedMap<std::string, SpineAnimationData> AnimationData;

  void Describe(Fields& fields);
  void Add(const SpineAnimationSet& other, const SpineRigIdentifier& identifier);
  /// Null when the animation carries nothing.
  const SpineAnimationData* GetData(const std::string& key) const { return AnimationData.Find(key); }
};

/// All that the game knows of how one thing is animated.
struct SpineInformation {
  /// The thing's name; empty for what others only build upon.
  std::string ObjectLink;
  SpineAnimationSet AnimationSet;
  SpineRigIdentifier Identifier;

  void Describe(Fields& fields);
  void Add(const SpineInformation& other);
};
using SpineInformationPtr = std::shared_ptr<const SpineInformation>;
using SpineInformationMap = OrderedMap<std::string, SpineInformationPtr>;

/// The file of a kind of things: a tree in which children build upon their parents.
struct GroupedSpineInformation : Describable {
  OrderedMap<std::string, std::shared_ptr<GroupedSpineInformation>> Children;
  SpineInformation Information;

  void Describe(Fields& fields) override;
  /// One complete entry for every named thing. A name that is there twice is an error.
  SpineInformationMap Flatten() const;
};
