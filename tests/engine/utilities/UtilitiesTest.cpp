/*
 * Exercises helpers that work on engine objects: a pool, tasks handed over from another thread, a
 * component of which one instance stays, and the placing of rectangles. The tests with the fixture
 * reach its engine through Game and run frames where work is put off until then. The sorting of
 * screen shapes needs no engine and is checked from a table.
 */
#include "engine/EngineFixture.h"
#include "engine/graphics/Graphics.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "engine/utilities/AdvancePlacement.h"
#include "engine/utilities/DeviceSize.h"
#include "engine/utilities/EngineObjectPool.h"
#include "engine/utilities/HelperEngine.h"
#include "engine/utilities/PersistantBehaviour.h"
#include "engine/utilities/TaskQueueRunner.h"
#include "framework/threading/ThreadUtil.h"

namespace {

class UtilitiesTest : public EngineTest {
 protected:
  std::shared_ptr<ObjectTemplate> Piece() {
    return ObjectTemplate::Parse(*Game, "piece", R"({"Name": "Piece", "Scale": [2, 2, 2]})");
  }
};

TEST_F(UtilitiesTest, AnObjectReturnedTwiceIsHandedOutOnce) {
  EngineObjectPool pool(Piece(), 2);
  pool.MaxSize = 3;
  EngineObject* first = pool.GetObjectFromPool(true);
  first->GetTransform().SetLocalPosition({3, 4});
  pool.ReturnPooledItem(*first);
  // If the second return put the object on the free list again, the loop below would get the same
  // pointer twice.
  pool.ReturnPooledItem(*first);
  EXPECT_FALSE(first->IsSelfActive());

  std::vector<EngineObject*> taken;
  while (EngineObject* object = pool.GetObjectFromPool(true)) taken.push_back(object);
  EXPECT_EQ(taken.size(), 3u);
  EXPECT_EQ(pool.Count(), 3);
  std::ranges::sort(taken);
  // Equal pointers are neighbors after sorting, so finding none shows three different objects. The
  // first one must be among them, with its position reset.
  EXPECT_EQ(std::ranges::adjacent_find(taken), taken.end());
  EXPECT_EQ(first->GetTransform().LocalPosition(), Vec3());
}

TEST_F(UtilitiesTest, APoolReleasesOnlyFreeObjectsAndDropsDestroyedOnes) {
  EngineObject& parent = Game->Create("parent");
  EngineObjectPool pool(Piece(), 10, &parent);
  for (int i = 0; i < 4; ++i) pool.GetObjectFromPool(true);
  pool.ReducePoolToNewSize(12);
  EXPECT_EQ(pool.Count(), 10);
  pool.ReducePoolToNewSize(7);
  EXPECT_EQ(pool.Count(), 7);
  // Four objects are in use and can't be released, so the pool stops at 4. The size of 12 above
  // didn't make it grow either.
  pool.ReducePoolToNewSize(2);
  EXPECT_EQ(pool.Count(), 4);
  EXPECT_EQ(pool.CountInUse(), 4);

  parent.DestroyNow();
  // The pooled objects went down with their parent, and the pool must notice that instead of
  // handing out dead ones.
  EXPECT_EQ(pool.Count(), 0);
  EXPECT_TRUE(pool.GetObjectFromPool(false));
}

TEST_F(UtilitiesTest, RunsActionsOfOtherThreads) {
  Game->AddService<TaskQueueRunner>(*Game);
  int ran = 0;
  // Declared outside the thread's function so that it is still held while the frames below run.
  Subscription delayed;
  std::thread([&] {
    TaskQueue::AddTask([&] { ++ran; });
    ThreadUtil::ExecuteOnMainThread([&] { ++ran; });
    delayed = TaskQueue::AddDelayedAction([&] { ++ran; }, 0.25f);
  }).join();
  Game->RunFrame();
  EXPECT_EQ(ran, 2);
  Game->Run(2);
  // The delay isn't over after two more frames, but it is with the third.
  EXPECT_EQ(ran, 2);
  Game->Run(1);
  EXPECT_EQ(ran, 3);
}

TEST_F(UtilitiesTest, OnlyTheFirstPersistentObjectStays) {
  Game->Create("first").AddComponent<PersistantBehaviour>();
  // A handle becomes empty when its object is destroyed, so it can still be asked after the frame.
  Handle<EngineObject> second = &Game->Create("second");
  second->AddComponent<PersistantBehaviour>();
  Game->RunFrame();
  EXPECT_FALSE(second);
  EXPECT_EQ(PersistantBehaviour::Instance()->Object().Name, "first");
  EXPECT_EQ(PersistantBehaviour::Instance()->Object().GetScene(), nullptr);
}

TEST(DeviceSize, SortsScreensByTheNearestShape) {
  // The values lie on both sides of the limits: 0.6 still counts as Ratio169, 0.62 already as
  // Ratio32. Shapes beyond the ends, such as 0.40 and 0.9, fall to the outermost entries.
  const struct {
    float Aspect;
    DeviceSize::AspectRatio Expected;
  } cases[] = {{0.40f, DeviceSize::Ratio1959},  {0.47f, DeviceSize::Ratio1959}, {0.49f, DeviceSize::Ratio189},
               {0.5625f, DeviceSize::Ratio169}, {0.6f, DeviceSize::Ratio169},   {0.62f, DeviceSize::Ratio32},
               {0.65f, DeviceSize::Ratio32},    {0.72f, DeviceSize::Ratio43},   {0.9f, DeviceSize::Ratio43}};
  for (const auto& screen : cases)
    EXPECT_EQ(DeviceSize::Classify(screen.Aspect), screen.Expected) << screen.Aspect;
}

TEST_F(UtilitiesTest, PlacesARectangleOnANamedPlace) {
  RectTransform& place = Game->Create("place").MakeRect();
  place.SetAnchoredPosition({10, 20});
  RectTransform& moved = Game->Create("moved").MakeRect();
  AdvancePlacement placement;
  placement.OverrideId = "button";
  placement.DefaultOffset.emplace().X = 5;
  placement.MoveRectTransform(moved, {{"button", &place}}, {{"button", Vec2{30, 40}}});
  // X is 10 from the named place plus the offset of 5. The size comes from the second map, under
  // the same name.
  EXPECT_EQ(moved.AnchoredPosition(), (Vec2{15, 20}));
  EXPECT_EQ(moved.SizeDelta(), (Vec2{30, 40}));
  EXPECT_NEAR(HelperEngine::AngleSigned({1, 0}, {0, 1}, {0, 0, 1}), 90, 1e-3);
}

}  // namespace
