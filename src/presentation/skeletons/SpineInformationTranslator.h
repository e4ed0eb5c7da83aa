#pragma once

#include "presentation/skeletons/AnimationEnum.h"
#include "presentation/skeletons/SpineAnimationId.h"
#include "presentation/skeletons/SpineInformation.h"

/// Between the game's names of one thing's animations and those of its rig. Owned by the display adapter.
class SpineInformationTranslator {
 public:
  using Names = std::vector<std::string>;

  explicit SpineInformationTranslator(SpineInformationPtr information)
      : Information(std::move(information)) {}

  /// The rig's name of the animation as it looks in these states; empty when it has none.
  std::string GetSpineAnimationNameFromEligibleData(const std::string& animationId, const Names& stateInput,
                                                    bool isTransition) const;
  /// The animation with those of the states that change it.
  std::string GetEnumAnimationFromEligibleData(const std::string& animationId, Names stateInput) const;
  /// One end of a transition: with all states, and a "_" also without any.
  static std::string BuildEnumAnimationFromIdAndStates(const std::string& animationId, Names stateInput);
  /// A state that the enum lacks is an error.
  std::vector<SpineTransition> MakeTransitions(const AnimationEnum& states) const;
  Names GetAvailableStateEnumNames() const;
  bool HasState(const std::string& state) const;
  /// The key in `AnimationData` of what belongs to the request: its sound, its effect.
  std::string GetDataKey(const SpineAnimationId& id) const;
  /// Empty when no animation has that name.
  std::string GetAnimationIdForSpineAnimationName(const std::string& name) const;

  SpineInformationPtr Information;

 private:
  /// How the rig writes the state in this animation; null when the state doesn't change it.
  const std::string* WrittenState(const SpineAnimationData* data, const std::string& state,
                                  bool isTransition) const;
};
