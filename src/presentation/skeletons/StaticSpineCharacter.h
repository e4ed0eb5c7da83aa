/*
 * Describes a character by rig id, pose name and skin, and shows it through one of two pose enums,
 * one for the seller and one for customers. The EnumNames specializations at the end link the
 * enums to the stored pose names: they supply the lists of pose options. Callers can pass display
 * data, or call the initializers with an enum value directly.
 */
#pragma once

#include "presentation/skeletons/SimpleSpineView.h"

/// A character and its pose, as stored in chat pages and deliveries.
struct StaticSpineCharacterDisplayData : Describable {
  // Character name or rig id; EnsureCharacterChoiceIsValid accepts both.
  std::string CharacterRig;
  /// Name of the pose.
  std::string CharacterState;
  // Only matters for ids containing "harvest", and only with a value from AllBearShirtChoices.
  std::string OptionalSkinName;

  void Describe(Fields& fields) override;
  bool IsSameData(const StaticSpineCharacterDisplayData& other) const;
};

/// Character that loops one animation, for example in speech bubbles, toasts and the drawer.
class StaticSpineCharacter : public SimpleSpineView {
 public:
  static constexpr const char* ClassName = "StaticSpineCharacter";
  /// Character id of the seller. Also replaces missing rigs.
  static constexpr const char* PellForChatBubbleSpineUniqueID = "customer.unpacking";
  static constexpr const char* BearHoneyShirtChoice = "1";
  static constexpr const char* BearSundaeShirtChoice = "Sundae";
  // Keep the enumerators in the same order as the names in EnumNames below.
  enum class PellState { TopRight, TopLeft, DownRight, General, Gross, EyesAndHandDownRight };
  enum class CustomerState { General, Happy, Worried };

  void InitializeWithDisplayData(const StaticSpineCharacterDisplayData& data);
  static std::string EnsureCharacterChoiceIsValid(const std::string& rigId);
  void InitializePellCharacterWithState(PellState pose);
  void InitializeCustomerWithState(CustomerState pose, const std::string& rigId,
                                   const std::string& optionalSkin);
  void ChangePellAnimationTo(PellState pose);
  void ChangeCustomerAnimationTo(CustomerState pose);
  static std::string ConvertPellState(int pose);
  static std::string ConvertCustomerState(int pose);
  static std::vector<std::string> GetAllPellPoseOptions();
  static std::vector<std::string> GetAllCustomerPoseOptions();
  static std::vector<std::string> AllBearShirtChoices() {
    return {BearHoneyShirtChoice, BearSundaeShirtChoice};
  }
  bool IsNewData(const StaticSpineCharacterDisplayData& data) const;

 private:
  void InitCharacter(const std::string& uniqueId, AnimationEnum animationType, int startingAnimation,
                     std::function<std::string(int)> convert, const std::string& optionalSkinName);
  // Last data passed to InitializeWithDisplayData; empty before the first call.
  std::optional<StaticSpineCharacterDisplayData> _alreadyInitializedData;
};

// Names are listed by enumerator value: PellState::General is 3, and Names[3] is "General". A new
// pose needs an entry at the matching place.
template <>
struct EnumNames<StaticSpineCharacter::PellState> {
  static constexpr const char* Names[] = {"TopRight", "TopLeft", "DownRight",
                                          "General",  "Gross",   "EyesAndHandDownRight"};
};
template <>
struct EnumNames<StaticSpineCharacter::CustomerState> {
  static constexpr const char* Names[] = {"General", "Happy", "Worried"};
};
