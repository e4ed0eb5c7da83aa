/*
 * Turns stored display data into a character view. InitializeWithDisplayData settles on a usable
 * rig id, picks the seller's or the customer's path from it and parses the pose name into that
 * path's enum. Both paths end in InitCharacter while the view isn't initialized; afterwards they
 * only switch the pose. Poses are handed on as plain ints, together with a converter that turns
 * them into the rig's animation names.
 */
#include "presentation/skeletons/StaticSpineCharacter.h"

#include "framework/core/Log.h"
#include "presentation/skeletons/SpineAnimationContent.h"

namespace {

const Logger logger("StaticSpineCharacter");

// Names that the enum doesn't know become General, so an enum used here needs that value.
template <class E>
E ReadPose(const std::string& name) {
  return static_cast<E>(AnimationEnum::Of<E>().Parse(name).value_or(static_cast<int>(E::General)));
}

template <class E>
std::vector<std::string> NamesOf() {
  return {std::begin(EnumNames<E>::Names), std::end(EnumNames<E>::Names)};
}

}  // namespace

void StaticSpineCharacterDisplayData::Describe(Fields& fields) {
  fields("CharacterRig", CharacterRig);
  fields("CharacterState", CharacterState);
  fields("OptionalSkinName", OptionalSkinName);
}

bool StaticSpineCharacterDisplayData::IsSameData(const StaticSpineCharacterDisplayData& other) const {
  return CharacterRig == other.CharacterRig && CharacterState == other.CharacterState &&
         OptionalSkinName == other.OptionalSkinName;
}

void StaticSpineCharacter::InitializeWithDisplayData(const StaticSpineCharacterDisplayData& data) {
  const std::string rig = EnsureCharacterChoiceIsValid(data.CharacterRig);
  // Matches every id that contains the seller's id. This path then uses the plain seller id and
  // drops the requested skin.
  if (rig.find(PellForChatBubbleSpineUniqueID) != std::string::npos) {
    InitializePellCharacterWithState(ReadPose<PellState>(data.CharacterState));
  } else {
    InitializeCustomerWithState(ReadPose<CustomerState>(data.CharacterState), rig, data.OptionalSkinName);
  }
  // Stored as requested, before any fallback, so IsNewData compares later data with the request
  // and not with the rig in use.
  _alreadyInitializedData = data;
}

std::string StaticSpineCharacter::EnsureCharacterChoiceIsValid(const std::string& rigId) {
  auto* content = SpineAnimationCharacterContent::Instance();
  // The id may name a character or a rig; either is enough. Without a content instance nothing can
  // be looked up, so the seller is returned without an error message.
  if (content && (content->GetInfoForCharacterName(rigId) || content->GetRigById(rigId, true))) return rigId;
  if (content) logger.Error("Using Fall Back character of Pell");
  return PellForChatBubbleSpineUniqueID;
}

void StaticSpineCharacter::InitializePellCharacterWithState(PellState pose) {
  if (IsInitialized()) {
    ChangePellAnimationTo(pose);
  } else {
    InitCharacter(PellForChatBubbleSpineUniqueID, AnimationEnum::Of<PellState>(), static_cast<int>(pose),
                  &ConvertPellState, "");
  }
}

void StaticSpineCharacter::InitializeCustomerWithState(CustomerState pose, const std::string& rigId,
                                                       const std::string& optionalSkin) {
  // Rig and skin count only for the first initialization; later calls change just the pose.
  if (IsInitialized()) {
    ChangeCustomerAnimationTo(pose);
  } else {
    InitCharacter(rigId, AnimationEnum::Of<CustomerState>(), static_cast<int>(pose), &ConvertCustomerState,
                  optionalSkin);
  }
}

void StaticSpineCharacter::InitCharacter(const std::string& uniqueId, AnimationEnum animationType,
                                         int startingAnimation, std::function<std::string(int)> convert,
                                         const std::string& optionalSkinName) {
  if (IsInitialized()) return;
  std::string skin;
  // Only ids containing "harvest" use the requested skin: "Sundae" is kept, while an empty or
  // unknown name becomes "1". For other ids the request is ignored.
  if (uniqueId.find("harvest") != std::string::npos) {
    const auto choices = AllBearShirtChoices();
    const bool isKnown = std::ranges::find(choices, optionalSkinName) != choices.end();
    skin = isKnown ? optionalSkinName : BearHoneyShirtChoice;
  }
  SimpleSpineViewInitData data;
  data.UniqueId = uniqueId;
  // Several characters share a rig and differ only in their skin.
  const auto* content = SpineAnimationCharacterContent::Instance();
  if (const auto known = content ? content->GetInfoForCharacterName(uniqueId) : nullptr) {
    data.UniqueId = known->Identifier.AssetIdentifier;
    // A shirt chosen above takes precedence; the character's own skin only fills the gap.
    if (skin.empty()) skin = known->Identifier.SkinIdentifier;
  }
  data.AnimationType = animationType;
  data.StartingAnimation = startingAnimation;
  data.ConvertAnimToString = std::move(convert);
  data.Skin = skin;
  // The view starts transparent, and the callback passed to Initialize makes it opaque.
  data.SetAlphaZeroAtInitialize = true;
  data.UseStaticSpineIfAvailable = true;
  data.NeedsAsset = true;
  Initialize(std::move(data), [this] { SetAlphaOne(); });
}

void StaticSpineCharacter::ChangePellAnimationTo(PellState pose) {
  SpineAdapter->AddPersistantAnimation(static_cast<int>(pose), false);
}

void StaticSpineCharacter::ChangeCustomerAnimationTo(CustomerState pose) {
  SpineAdapter->AddPersistantAnimation(static_cast<int>(pose), false);
}

// Takes an int because InitCharacter accepts one converter type for both pose enums. General and
// values outside the enum give the idle animation.
std::string StaticSpineCharacter::ConvertCustomerState(int pose) {
  switch (static_cast<CustomerState>(pose)) {
    case CustomerState::Happy:
      return "Narr_Happy";
    case CustomerState::Worried:
      return "Narr_Worry";
    default:
      return "Narr_Idle";
  }
}

std::string StaticSpineCharacter::ConvertPellState(int pose) {
  switch (static_cast<PellState>(pose)) {
    case PellState::TopRight:
      return "tut_top_right";
    case PellState::TopLeft:
      return "tut_top_left";
    case PellState::DownRight:
      return "tut_down_right";
    case PellState::Gross:
      return "tut_eww";
    case PellState::EyesAndHandDownRight:
      return "tut_down_right_eyes";
    default:
      return "tut_general";
  }
}

std::vector<std::string> StaticSpineCharacter::GetAllPellPoseOptions() {
  return NamesOf<PellState>();
}

std::vector<std::string> StaticSpineCharacter::GetAllCustomerPoseOptions() {
  return NamesOf<CustomerState>();
}

// False until InitializeWithDisplayData has run, even if the view was initialized through another
// method.
bool StaticSpineCharacter::IsNewData(const StaticSpineCharacterDisplayData& data) const {
  return _alreadyInitializedData && !_alreadyInitializedData->IsSameData(data);
}
