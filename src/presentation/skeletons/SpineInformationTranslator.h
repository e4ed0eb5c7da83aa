#pragma once

#include "presentation/skeletons/AnimationEnum.h"
#include "presentation/skeletons/SpineAnimationId.h"
#include "presentation/skeletons/SpineInformation.h"

/// Translates between the game's animation names and the rig's.
class SpineInformationTranslator {
 public:
  using Names = std::vector<std::string>;

  explicit SpineInformationTranslator(SpineInformationPtr information)
      : Information(std::move(information)) {}

  /// The rig's animation name for these states; empty if there is none.
  std::string GetSpineAnimationNameFromEligibleData(const std::string& animationId, const Names& stateInput,
                                                    bool isTransition) const;
  /// The animation id plus the states that have their own variant.
  std::string GetEnumAnimationFromEligibleData(const std::string& animationId, Names stateInput) const;
  /// Builds one side of a transition key: the id and the sorted states. Without states, the id is followed by
  /// a separator.
  static std::string BuildEnumAnimationFromIdAndStates(const std::string& animationId, Names stateInput);
  /// Throws if the enum lacks a state.
  std::vector<SpineTransition> MakeTransitions(const AnimationEnum& states) const;
  Names GetAvailableStateEnumNames() const;
  bool HasState(const std::string& state) const;
  /// Key into AnimationData (sound, effects) for this animation.
  std::string GetDataKey(const SpineAnimationId& id) const;
  /// Returns an empty id if no animation has this name.
  std::string GetAnimationIdForSpineAnimationName(const std::string& name) const;

  SpineInformationPtr Information;

 private:
  /// Name of the state in the rig's animation name. Null if the state doesn't change the animation.
  const std::string* WrittenState(const SpineAnimationData* data, const std::string& state,
                                  bool isTransition) const;
};
