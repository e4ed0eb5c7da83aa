/*
 * Eight threads construct a ServerKey in one new folder at once, and all must get the same
 * fingerprint.
 */
#include "server/ServerKey.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <thread>

#include "TestFolder.h"

TEST(ServerKeyTest, ServersThatStartTogetherShareOneKey) {
  const std::string folder = MakeTestFolder();
  std::vector<std::string> fingerprints(8);
  {
    // Leaving this block joins the threads, so every fingerprint is written before it is read.
    std::vector<std::jthread> servers;
    for (std::string& fingerprint : fingerprints) {
      servers.emplace_back([&] { fingerprint = ServerKey(folder).Fingerprint; });
    }
  }
  fingerprints.push_back(ServerKey(folder).Fingerprint);
  EXPECT_EQ(std::set(fingerprints.begin(), fingerprints.end()).size(), 1U);
  const std::filesystem::directory_iterator files(folder);
  EXPECT_EQ(std::distance(begin(files), end(files)), 2) << "temporary files are left";
}
