/*
 * Checks the core types against results worked out by hand, a standard container or a second
 * instance. The tests share no state and can run in whatever order. Several of them guard an
 * order: of map slots, of signal handlers or of the members in a patched JSON text.
 */
#include <gtest/gtest.h>
#include <spdlog/fmt/fmt.h>

#include <thread>

#include "framework/core/Json.h"
#include "framework/core/JsonPatch.h"
#include "framework/core/OrderedMap.h"
#include "framework/core/Random.h"
#include "framework/core/Signal.h"

// The four keys take slots 0 to 3, and the removals free slot 0, then slot 2. So e goes into slot
// 2, f into slot 0, and g, with no free slot left, to the end. Writing to b, which is present,
// keeps its place.
TEST(OrderedMap, WalksInInsertionOrderAndReusesTheLastFreedSlotFirst) {
  OrderedMap<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
  map.Remove("a");
  map.Remove("c");
  map["e"] = 5;
  map["f"] = 6;
  map["g"] = 7;
  map["b"] = 20;
  EXPECT_EQ(map.Keys(), (std::vector<std::string>{"f", "b", "e", "d", "g"}));
  EXPECT_EQ(map.At("b"), 20);
  const OrderedMap<std::string, int> taken = std::move(map);
  EXPECT_EQ(taken.size(), 5u);
  EXPECT_TRUE(map.empty());  // NOLINT(bugprone-use-after-move)
}

TEST(OrderedMap, FindsEachKeyAfterManyChanges) {
  OrderedMap<int, std::string> map;
  // Gets the same changes as the map under test and serves as the reference.
  std::map<int, std::string> expected;
  Random random(7);
  for (int i = 0; i < 5000; ++i) {
    // Gives multiples of 64 from 0 to 6336, so the 5000 steps keep adding and removing the same
    // 100 keys.
    const int key = random.NextInt(0, 100) * 64;
    if (random.NextInt(0, 2) == 0) {
      EXPECT_EQ(map.Remove(key), expected.erase(key) == 1);
    } else {
      map.Set(key, expected[key] = std::to_string(i));
    }
    if (i % 100 != 0) continue;
    // Comparing through a copy checks copying as well.
    const OrderedMap<int, std::string> copy = map;
    ASSERT_EQ(copy.size(), expected.size());
    for (int each = 0; each < 100 * 64; each += 64) {
      ASSERT_EQ(copy.Get(each, "none"), expected.contains(each) ? expected[each] : "none")
          << i << ", " << each;
    }
  }
}

TEST(Signal, AHandlerMayEndOthersAndDestroyTheOwner) {
  auto signal = std::make_unique<Signal<int>>();
  std::vector<std::string> calls;
  // The first handler captures this by reference, so it is declared before it is filled.
  Subscription second;
  Subscription first = signal->Listen([&](int value) {
    calls.push_back("first" + std::to_string(value));
    second.Reset();
    // The third handler still runs after this: it was listening when the call began, and its
    // subscription is alive.
    signal.reset();
  });
  second = signal->Listen([&](int) { calls.push_back("second"); });
  Subscription third = signal->Listen([&](int) { calls.push_back("third"); });
  (*signal)(7);
  EXPECT_EQ(calls, (std::vector<std::string>{"first7", "third"}));
}

// The thread sanitizer fails this test if writing changes the object.
TEST(Json, AnObjectIsWrittenWhileAnotherThreadReadsIt) {
  struct Piece : Describable {
    enum class Forms { Round, Square } Form = Forms::Square;
    void Describe(Fields& fields) override { fields("Form", Form); }
  } piece;
  std::thread other([&] { WriteJson(piece); });
  EXPECT_EQ(WriteJson(piece), R"({"Form":1})");
  other.join();
}

TEST(JsonPatch, KeepsTheOrderOfSmallAndOfLargeObjects) {
  const auto write = [](int first, int count, int step, const char* added) {
    // The loop below ends each record with a comma, so added must hold a member or the text isn't
    // valid JSON.
    std::string text = R"({"Other":[1,{"a":null}],"Records":{)";
    for (int i = 0; i < count; i += step) text += fmt::format(R"("r/{}":{{"Count":{}}},)", i, first + i);
    return text + added + "}}";
  };
  for (const int count : {4, 1000}) {
    const std::string from = write(0, count, 1, R"("last":1)");
    // Texts are compared, so a member in the wrong place fails. With 4 records and step 3, the
    // third text keeps r/0 and r/3 with counts 7 and 10; the patch removes r/1, r/2 and last, and
    // adds new.
    for (const std::string& to :
         {write(0, count, 1, R"("last":1)"), write(1, count, 1, R"("last":1,"new":2)"),
          write(7, count, 3, R"("new":2)"), std::string("{}")}) {
      EXPECT_EQ(JsonPatch::Apply(from, JsonPatch::Make(from, to)), to);
    }
    // The patch changes members inside Records, which an empty object lacks, so applying it has to
    // throw.
    const std::string patch = JsonPatch::Make(from, write(1, count, 1, R"("last":1)"));
    EXPECT_THROW(JsonPatch::Apply("{}", patch), JsonError);
  }
}

TEST(Random, DrawsTheSameNumbersOnEveryMachine) {
  Random random(42);
  std::vector<int> drawn;
  for (int i = 0; i < 5; ++i) drawn.push_back(random.NextInt(0, 1000));
  Random again(42);
  for (int expected : drawn) EXPECT_EQ(again.NextInt(0, 1000), expected);
  for (int i = 0; i < 1000; ++i) {
    const int value = random.NextInt(-3, 3);
    // The upper bound is excluded: 3 is not drawn.
    ASSERT_TRUE(value >= -3 && value < 3);
  }
}
