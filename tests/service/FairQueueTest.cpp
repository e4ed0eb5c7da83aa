/*
 * Checks that the queue shares time between clients instead of serving items in order of arrival:
 * six items of a and three of b come out as ababab.
 */
#include "service/FairQueue.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(FairQueue, GivesEachClientTheSameTime) {
  FairQueue<std::string> queue(1);
  const auto add = [&](const char* client, int count) {
    for (int i = 0; i < count; ++i) queue.Add(client, client);
  };
  /// Runs the waiting items one after the other and returns their clients.
  const auto run = [&](int count, std::chrono::milliseconds time) {
    std::string order;
    for (int i = 0; i < count; ++i) {
      const std::string client = queue.Take().value_or("?");
      order += client;
      queue.Finish(client, time);
    }
    return order;
  };
  add("a", 6), add("b", 3);
  EXPECT_EQ(run(6, 5ms), "ababab");
  add("c", 3);
  EXPECT_EQ(run(6, 5ms), "cacaca") << "c can't catch up on the time before it came";
  add("a", 2), add("b", 1);
  EXPECT_NE(queue.Take(), queue.Take());
  // One item of a still waits, but neither client has finished the item taken before.
  EXPECT_FALSE(queue.Take()) << "an item of each client at a time";
}
