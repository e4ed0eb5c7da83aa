/*
 * Plays short animations on a two-bone rig parsed from a JSON string, then compares the drawn
 * sprites, the place of the hand and the reported events. Play joins rig data, skeleton and
 * animation state and records what its listeners hear; a test sets an animation, advances time
 * with Update and reads the result. The renderer tests drive the same rig through an engine with a
 * fixed frame time. The last test gives the parser faulty rigs.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Engine.h"
#include "engine/skeleton/SkeletonRenderer.h"

using testing::ElementsAre;

namespace {

// At rest the hand is at (10, 5): its sprite sits 5 along an arm that stands at X 10 and is turned
// by 90 degrees. "turn" adds up to 90 degrees within 1 second, which brings the hand to (5, 0).
// "lift" raises the arm by 20 in half a second, which brings it to (10, 25). The expected
// positions below follow from these numbers.
const std::string Rig = R"({
  "Bones": [{"Name": "root"}, {"Name": "arm", "Parent": "root", "X": 10, "Rotation": 90}],
  "Slots": [{"Name": "back", "Bone": "root", "Drawing": "a"}, {"Name": "hand", "Bone": "arm", "Drawing": "b"},
            {"Name": "front", "Bone": "root", "Drawing": "a", "StartsPart": true}],
  "Skins": {
    "default": {"back": {"a": {"Sprite": "back"}}, "hand": {"b": {"Sprite": "hand", "X": 5}},
                "front": {"a": {"Sprite": "front"}}},
    "gold": {"hand": {"b": {"Sprite": "gold-hand", "X": 5}}}},
  "Animations": {
    "turn": {"Bones": {"arm": {"Rotate": [[0, 0], [1, 90]]}}, "Order": [[0, {"back": 1}]],
             "Events": [[0, "go"], [0.5, "half"]]},
    "lift": {"Bones": {"arm": {"Move": [[0, 0, 0], [0.5, 0, 20]]}}},
    "hide": {"Slots": {"hand": {"Drawing": [[0, ""]]}}}
  }})";

// Members are built in the order of their declaration, and Body needs Data as State needs Body, so
// keep this order. The listeners capture this, so a Play has to stay where it was built.
struct Play {
  std::shared_ptr<SkeletonData> Data = SkeletonData::Parse(Rig, "rig");
  Skeleton Body{Data};
  AnimationState State{Body};
  std::vector<std::string> RecordedEvents;

  Play() {
    const auto say = [this](const char* what) {
      return [this, what](const TrackEntryPtr& entry) {
        RecordedEvents.push_back(what + (entry->Animation ? entry->Animation->Name : ""));
      };
    };
    State.Start.ListenForever(say("start "));
    State.Complete.ListenForever(say("complete "));
    State.End.ListenForever(say("end "));
    State.Event.ListenForever([this](const TrackEntryPtr&, const SkeletonAnimation::Event& event) {
      RecordedEvents.push_back(event.Name);
    });
  }
  std::vector<std::string> Drawn(int part = -1) const {
    std::vector<Skeleton::Piece> pieces;
    Body.Pieces(pieces, part);
    std::vector<std::string> names;
    for (const auto& piece : pieces) names.push_back(piece.Shown->Sprite);
    return names;
  }
  // Looks for slot 1, the second in the rig's list, and maps the origin through its place. A
  // hidden hand gives (0, 0).
  Vec2 Hand() const {
    std::vector<Skeleton::Piece> pieces;
    Body.Pieces(pieces);
    for (const auto& piece : pieces) {
      if (piece.Slot == 1) return piece.Place.Apply({});
    }
    return {};
  }
};

TEST(Skeleton, ShowsSkinsPartsAndBonesWithTheirParents) {
  Play play;
  EXPECT_THAT(play.Drawn(), ElementsAre("back", "hand", "front"));
  EXPECT_THAT(play.Drawn(0), ElementsAre("back", "hand"));
  EXPECT_THAT(play.Drawn(1), ElementsAre("front"));
  EXPECT_NEAR(play.Hand().X, 10, 1e-4);
  EXPECT_NEAR(play.Hand().Y, 5, 1e-4);
  EXPECT_TRUE(play.Body.SetSkin("gold"));
  EXPECT_FALSE(play.Body.SetSkin("silver"));
  EXPECT_THAT(play.Drawn(), ElementsAre("back", "gold-hand", "front"));
  play.Body.IsMirrored = true;
  EXPECT_NEAR(play.Hand().X, -10, 1e-4);
}

TEST(AnimationState, TellsWhatHappensAndKeepsTheLastPose) {
  Play play;
  play.State.SetAnimation(0, "turn", false);
  play.State.Update(0.6f);
  play.State.Update(0.6f);
  play.State.Update(0.6f);
  // The updates reach 0.6, 1.2 and 1.8 seconds. The end at 1 second falls into the second one, and
  // the third reports nothing more because the animation doesn't loop.
  EXPECT_THAT(play.RecordedEvents, ElementsAre("start turn", "go", "half", "complete turn"));
  EXPECT_THAT(play.Drawn(), ElementsAre("hand", "back", "front"));
  EXPECT_NEAR(play.Hand().X, 5, 1e-4);
  play.State.ClearTracks();
  play.State.Update(0.1f);
  EXPECT_EQ(play.RecordedEvents.back(), "end turn");
  EXPECT_NEAR(play.Hand().X, 5, 1e-4) << "a cleared track leaves the pose";
  play.State.SetEmptyAnimations(0);
  EXPECT_NEAR(play.Hand().Y, 5, 1e-4);

  play.RecordedEvents.clear();
  play.State.SetAnimation(0, "turn", true);
  for (int i = 0; i < 3; ++i) play.State.Update(0.75f);
  // The bare "end " belongs to the empty animation that was on the track. The updates reach 2.25
  // seconds, so the loop wraps at 1 and at 2, with a new "go" after both.
  EXPECT_THAT(play.RecordedEvents, ElementsAre("end ", "start turn", "go", "half", "complete turn", "go",
                                               "half", "complete turn", "go"));
}

TEST(AnimationState, AListenerSetsTheNextAnimationWithoutLosingTime) {
  Play play;
  play.State.Complete.ListenForever([&](const TrackEntryPtr& entry) {
    if (entry->Animation->Name == "turn") play.State.SetAnimation(0, "lift", false);
  });
  play.State.SetAnimation(0, "turn", false);
  play.State.Update(1.25f);
  EXPECT_THAT(play.RecordedEvents,
              ElementsAre("start turn", "go", "half", "complete turn", "end turn", "start lift"));
  // Of the 1.25 seconds, 0.25 are left for "lift": half of its 20 units, plus 5 for the hand on
  // the arm.
  EXPECT_NEAR(play.Hand().Y, 15, 1e-3);
}

TEST(AnimationState, AListenerMayEndTheSkeleton) {
  auto play = std::make_unique<Play>();
  play->State.SetAnimation(0, "turn", false);
  // Destroys the state from within its own Update, which still has to return.
  play->State.Complete.ListenForever([&](const TrackEntryPtr&) { play.reset(); });
  AnimationState& state = play->State;
  state.Update(2);
  EXPECT_EQ(play, nullptr);
}

TEST(AnimationState, EventsContinueAfterAListenerHasThrown) {
  Play play;
  play.State.Event.ListenForever([](const TrackEntryPtr&, const SkeletonAnimation::Event& event) {
    if (event.Name == "go") throw std::runtime_error("the listener fails");
  });
  play.State.SetAnimation(0, "turn", false);
  EXPECT_THROW(play.State.Update(0.6f), std::runtime_error);
  play.State.Update(0.6f);
  // The recorder was added before the throwing listener, so it has heard "go". The next update
  // neither repeats "go" nor loses "half".
  EXPECT_THAT(play.RecordedEvents, ElementsAre("start turn", "go", "half", "complete turn"));
}

TEST(AnimationState, MixesAndRestoresSlotTints) {
  Play play;
  play.State.SetAnimation(0, "lift", false);
  play.State.Update(1);
  EXPECT_NEAR(play.Hand().Y, 25, 1e-4);
  play.Body.SlotTint("back")->A = 0;
  EXPECT_THAT(play.Drawn(), ElementsAre("hand", "front"));
  play.State.Mix = 1;
  play.State.SetAnimation(0, "hide", false);
  // No update is needed: setting the animation already gives "back" its tint again and hides the
  // hand.
  EXPECT_THAT(play.Drawn(), ElementsAre("back", "front"));
  play.State.Update(0.5f);
  // Half of the mixing time of 1 second is over, so the arm is halfway from 20 back to 0.
  EXPECT_NEAR(play.Body.Bone(1).Y, 10, 1e-4);
}

TEST(SkeletonRenderer, CarriesFollowersAndSplitsIntoParts) {
  DrawList::SetLayers({"Default", "Front"});
  EngineOptions options;
  options.IsHeadless = true;
  options.FixedFrameTime = 0.5f;
  Engine engine(options);
  EngineObject& object = engine.Create("Rig");
  object.GetTransform().SetPosition({1, 2, 0});
  auto& renderer = object.AddComponent<SkeletonRenderer>();
  renderer.Rig = SkeletonData::Parse(Rig, "rig");
  renderer.Initialize();
  auto& follower = engine.Create("Follower").AddComponent<BoneFollower>();
  follower.Skeleton = &renderer;
  follower.Bone = "arm";
  renderer.GetState()->SetAnimation(0, "lift", false);
  // One frame of 0.5 seconds is the whole length of "lift", so the arm ends at (10, 20) in the
  // rig.
  engine.RunFrame();
  // 100 pixels of the rig are one world unit.
  EXPECT_TRUE(follower.GetTransform().Position().IsNear({1.1f, 2.2f, 0}));
  EXPECT_NEAR(follower.GetTransform().Rotation(), 90, 1e-3);

  auto& parts = object.AddComponent<SkeletonParts>();
  // "front" has StartsPart set, which splits the three slots into two parts.
  ASSERT_EQ(parts.Renderers().size(), 2u);
  parts.Renderers()[1]->SetLayerName("Front");
  EXPECT_EQ(parts.Renderers()[1]->Place().Layer, 1);

  object.DestroyNow();
  follower.GetTransform().SetPosition({});
  engine.RunFrame();
  EXPECT_TRUE(follower.GetTransform().Position().IsNear({})) << "released";
}

TEST(SkeletonRenderer, AListenerMayReplaceTheRigAndUseTheOldState) {
  EngineOptions options;
  options.IsHeadless = true;
  options.FixedFrameTime = 0.5f;
  Engine engine(options);
  auto& renderer = engine.Create("Rig").AddComponent<SkeletonRenderer>();
  renderer.Rig = SkeletonData::Parse(Rig, "rig");
  renderer.Initialize();
  AnimationState& old = *renderer.GetState();
  const TrackEntryPtr lift = old.SetAnimation(0, "lift", false);
  old.Complete.ListenForever([&](const TrackEntryPtr& entry) {
    // The listener stays on the old state and also hears other entries, such as the "turn" set
    // below.
    if (entry != lift) return;
    renderer.Initialize(true);
    old.SetAnimation(0, "turn", false);
  });
  engine.Run(2);
  EXPECT_TRUE(lift->IsComplete);
  EXPECT_EQ(renderer.GetState()->Current(0), nullptr);
}

TEST(SkeletonData, ABrokenRigIsNoRig) {
  // In turn: a text that is cut off, an array instead of an object, an unknown parent, an unknown
  // key, key times that run backwards, a move key without values and a color with too few digits.
  for (const char* text :
       {"{", "[]", R"({"Bones": [{"Name": "a", "Parent": "b"}]})",
        R"({"Bones": [{"Name": "a", "Hight": 1}]})",
        R"({"Bones": [{"Name": "a"}], "Animations": {"x": {"Bones": {"a": {"Rotate": [[1, 0], [0, 0]]}}}}})",
        R"({"Bones": [{"Name": "a"}], "Animations": {"x": {"Bones": {"a": {"Move": [[1]]}}}}})",
        R"({"Bones": [{"Name": "a"}], "Slots": [{"Name": "s", "Bone": "a", "Color": "#12"}]})"}) {
    EXPECT_EQ(SkeletonData::Parse(text, "broken"), nullptr) << text;
  }
}

}  // namespace
