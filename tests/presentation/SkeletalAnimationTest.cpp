/*
 * Plays animation bundles through a SpineAnimationController on a tiny rig and compares the order
 * of started animations and completed bundles with what the flags, priorities, holds and
 * transitions demand. Time stands still unless Run advances the AnimationState, so whatever is
 * recorded before a Run happened inside the call that added or removed a bundle. The callbacks
 * that Make installs write into Played and Completed, which the assertions read. The last test
 * needs no player: it parses a profile and checks how names are built from a parent and its child.
 */
#include <gmock/gmock.h>

#include "framework/profiles/ProfileParser.h"
#include "presentation/skeletons/SpineAnimationController.h"
#include "presentation/skeletons/SpineInformationTranslator.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Each animation lasts one second, so Run(n) gives time for n of them in a row. There is no "x",
// which a test uses as an unknown animation.
const std::string Rig = R"({
  "Bones": [{"Name": "root"}], "Slots": [], "Skins": {"default": {}},
  "Animations": {"a": {"Length": 1}, "b": {"Length": 1}, "c": {"Length": 1}, "idle": {"Length": 1},
                 "a>b": {"Length": 1}}})";

/// Advances animation bundles manually and records the started animations and completed bundles.
struct Play {
  // Members are initialized in the order of their declaration: the skeleton needs the data, the
  // state needs the skeleton, and the controller needs the data and the state.
  std::shared_ptr<SkeletonData> Data = SkeletonData::Parse(Rig, "rig");
  Skeleton Body{Data};
  std::shared_ptr<AnimationState> State = std::make_shared<AnimationState>(Body);
  std::shared_ptr<SpineAnimationController> Controller =
      std::make_shared<SpineAnimationController>("rig", Data, State);
  std::vector<std::string> Played, Completed;

  Play() { Controller->Initialize(); }
  // Turns each character into one animation of the bundle: "ab" plays a and then b, and 'i' stands
  // for "idle".
  template <class Bundle = SpineAnimationBundle>
  std::shared_ptr<Bundle> Make(const std::string& names) {
    std::vector<SpineAnimationIdPtr> ids;
    for (const char name : names) {
      auto id = std::make_shared<SpineAnimationId>();
      id->SpineId = id->EnumId = name == 'i' ? "idle" : std::string(1, name);
      ids.push_back(id);
    }
    auto bundle = std::make_shared<Bundle>(ids);
    // The callbacks keep a pointer to this Play, so it must stay in place while its bundles can
    // still call them.
    bundle->OnAnimationStartAction = [this](const SpineAnimationIdPtr& id) { Played.push_back(id->SpineId); };
    bundle->OnGroupCompletion = [this, names] { Completed.push_back(names); };
    return bundle;
  }
  void Add(const std::string& names, bool interrupts, bool queues, bool blocks = false) {
    const auto bundle = Make(names);
    bundle->WillInterruptAnimations = interrupts;
    bundle->IsAbleToBeQueued = queues;
    bundle->BlocksOthersFromInterrupting = blocks;
    Controller->AddBundle(bundle);
  }
  void Run(int seconds) {
    // Four steps of a quarter second make a second, so Run(3) updates twelve times. 0.25 is exact
    // in binary, so no rounding error shifts the end of an animation.
    for (int i = 0; i < seconds * 4; ++i) State->Update(0.25f);
  }
};

TEST(SpineAnimationController, InterruptsQueuesOrDropsByTheFlagsOfBoth) {
  Play play;
  play.Add("ab", true, true);
  play.Add("b", false, true);   // waits
  play.Add("c", false, false);  // dropped
  play.Add("a", true, true);    // starts before the waiting bundle
  // The interrupted bundle counts as completed at once, before any time has passed, although its
  // second animation never started.
  EXPECT_THAT(play.Completed, ElementsAre("ab"));
  play.Run(3);
  EXPECT_THAT(play.Played, ElementsAre("a", "a", "b"));
  EXPECT_THAT(play.Completed, ElementsAre("ab", "a", "b"));

  play.Played.clear();
  // The last flag makes this bundle block the others. The next two would interrupt it, but they
  // have to wait, and so they start in the order in which they were added.
  play.Add("a", true, true, true);
  play.Add("b", true, true);
  play.Add("x", true, true);  // not in the rig: ends immediately
  play.Run(3);
  EXPECT_THAT(play.Played, ElementsAre("a", "b", "x"));
  // Completed still holds the entries of the first half, so only its last one is compared.
  EXPECT_EQ(play.Completed.back(), "x");
}

TEST(SpineAnimationController, RepeatsTheHighestPersistentBundleWhileNothingElsePlays) {
  Play play;
  play.Controller->AddPersistantBundleAtPriority(play.Make("i"), 0, false);
  // Priority 2 beats the idle bundle, and the flag starts it at once. The bundle with priority 1
  // comes later but is lower, so it doesn't start.
  play.Controller->AddPersistantBundleAtPriority(play.Make("c"), 2, true);
  play.Controller->AddPersistantBundleAtPriority(play.Make("b"), 1, true);
  // In two seconds c starts three times: at once, after one second and after two. The third one is
  // what a then interrupts.
  play.Run(2);
  play.Add("a", true, true);
  play.Run(1);
  // The flag ends c immediately, so b starts here. The next call passes false, so b plays to its
  // end before idle returns.
  play.Controller->RemovePersistantBundleAtPriority(2, true);
  play.Controller->RemovePersistantBundleAtPriority(1, false);  // the current loop continues
  play.Run(1);
  EXPECT_THAT(play.Played, ElementsAre("idle", "c", "c", "c", "a", "c", "b", "idle"));
}

TEST(SpineAnimationController, HoldsAPoseUntilTheRightAnimationComes) {
  Play play;
  const auto held = play.Make<HoldPoseAnimationBundle>("a");
  // The pose of a stays after its second is over. c asks to interrupt but isn't started, and
  // nothing counts as completed; only b releases the pose.
  held->OptionalEndHoldPoseAnimationId = "b";
  play.Controller->AddBundle(held);
  play.Run(3);
  play.Add("c", true, true);
  play.Run(1);
  EXPECT_THAT(play.Played, ElementsAre("a"));
  EXPECT_THAT(play.Completed, IsEmpty());
  play.Add("b", true, true);
  play.Run(1);
  EXPECT_THAT(play.Played, ElementsAre("a", "b"));
}

TEST(SpineAnimationController, PutsATransitionBetweenTwoAnimations) {
  Play play;
  auto between = std::make_shared<SpineAnimationId>();
  between->SpineId = "a>b";
  between->EnumId = "a_>b_";
  play.Controller->AddTransition({{"a", {}}, {"b", {}}, between});
  // No bundle contains the animation between the two, so its start is recorded here and not by the
  // action that Make installs.
  play.Controller->DefaultStartAction = [&](const SpineAnimationIdPtr& id) {
    play.Played.push_back(id->SpineId);
  };
  play.Add("a", true, true);
  // b and c queue instead of interrupting, so a plays to its end first. Only the pair of a and b
  // has a transition; c follows b directly.
  play.Add("b", false, true);
  play.Add("c", false, true);
  play.Run(5);
  EXPECT_THAT(play.Played, ElementsAre("a", "a>b", "b", "c"));
}

/// The completion callback destroys the controller, as a view that returns to its pool does.
TEST(SpineAnimationController, MayEndInACompletion) {
  Play play;
  const auto bundle = play.Make("a");
  // Replaces the callback from Make. The local pointer keeps the bundle, and with it this lambda,
  // alive while it destroys the controller.
  bundle->OnGroupCompletion = [&] {
    play.Controller->IsInitialized = false;
    play.Controller.reset();
  };
  play.Controller->AddBundle(bundle);
  // The animation ends after one second; the state is then updated for another second without a
  // controller.
  play.Run(2);
  EXPECT_EQ(play.Controller, nullptr);
}

TEST(SpineInformation, ChildrenBuildUponTheirParents) {
  const auto tree = ProfileParser::ImportProfile<GroupedSpineInformation>(R"({
    "Information": {"Identifier": {"AssetIdentifier": "customer"}, "AnimationSet": {
      "StateNames": {"Wet": "wet", "Big": "large", "Odd": "odd"}, "AnimationNames": {"Walk": "walk", "Idle": "idle"},
      "Transitions": [{"AnimationIntro": "Idle", "StateIntros": ["Big"], "AnimationOutro": "Walk"}],
      "AnimationData": {"Idle": {"StatesData": {"EnabledStates": ["Wet", "Big"]}}}}},
    "Children": {"one": {"Information": {"ObjectLink": "X", "Identifier": {"AssetIdentifier": "unpacking"},
      "AnimationSet": {"AnimationNames": {"Walk": "stroll"}, "AnimationData": {"Idle": {"AudioData": {"IsEnabled": true}}}}}}}
    })");
  const auto things = tree->Flatten();
  // Only the child has an ObjectLink, so the parent contributes its values but no entry of its
  // own.
  ASSERT_THAT(things.Keys(), ElementsAre("X"));
  const SpineInformationTranslator names(things.Get("X"));
  EXPECT_EQ(names.Information->Identifier.AssetIdentifier, "customer.unpacking");
  EXPECT_EQ(
      names.Information->AnimationSet.GetData("Idle")->AudioData->GetRelevantIdentifier().AssetIdentifier,
      "unpacking");
  // "Odd" is dropped because Idle doesn't enable it. Big comes before Wet, although both the call
  // and the profile list Wet first.
  EXPECT_EQ(names.GetSpineAnimationNameFromEligibleData("Idle", {"Wet", "Odd", "Big"}, false),
            "idle_large,wet");
  EXPECT_EQ(names.GetEnumAnimationFromEligibleData("Idle", {"Wet", "Odd", "Big"}), "Idle_Big,Wet");
  // Walk has no enabled states, so "Wet" is ignored, and the child's "stroll" replaces the
  // parent's "walk".
  EXPECT_EQ(names.GetSpineAnimationNameFromEligibleData("Walk", {"Wet"}, false), "stroll");
  EXPECT_EQ(names.GetSpineAnimationNameFromEligibleData("Swim", {}, false), "");
  EXPECT_EQ(names.GetAnimationIdForSpineAnimationName("idle_large>walk"), "Idle");

  static constexpr const char* states[] = {"None", "Wet", "Big"};
  // The position in the table is the number of a state, so "Big" is 2 in the intro checked below.
  const auto transitions = names.MakeTransitions({states, 3});
  ASSERT_EQ(transitions.size(), 1);
  EXPECT_EQ(transitions[0].TransitionAnimation->SpineId, "idle_large>stroll");
  // The enum name keeps the underscore when there are no states ("Walk_"), whereas the Spine name
  // leaves it out ("stroll").
  EXPECT_EQ(transitions[0].TransitionAnimation->EnumId, "Idle_Big>Walk_");
  EXPECT_THAT(transitions[0].Intro.States, ElementsAre(2));
}

}  // namespace
