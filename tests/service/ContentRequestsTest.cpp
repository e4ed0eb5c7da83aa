/*
 * Checks the answers that the service makes from files in Folder: download bundles, live messages
 * and letters between players and the support team. Write puts a file where the service looks for
 * it, and a request then shows what became of it. The messages come with a version that the client
 * sends back, so that an unchanged folder gives an empty answer.
 */
#include <thread>

#include "RequestsTest.h"
#include "framework/resources/TextResources.h"
#include "framework/values/TimeUtils.h"
#include "service/requests/SupportRequests.h"

using namespace std::chrono_literals;

class ContentRequestsTest : public RequestsTest {
 protected:
  void Write(const std::string& file, const std::string& text) {
    std::filesystem::create_directories(std::filesystem::path(Folder + "/" + file).parent_path());
    TextResources::WriteFile(Folder + "/" + file, text);
  }
};

TEST_F(ContentRequestsTest, BundlesAreInTheFolderOrElsewhere) {
  EXPECT_EQ(TextIn(Ask("", "GetDlcMetaData"), "manifest"), R"({"serverVersion":0,"bundles":[]})");
  Write("downloads/manifest.json",
        R"({"bundles": [{"ShortCode": "far", "Url": "https://example.com/far"}]})");
  Write("downloads/near.zip", "zip");
  // This file exists, so the refusal of "../secret" below can't come from a missing file.
  Write("secret", "");
  const auto find = [this](const char* code) { return Ask("", "GetDownloadable", {{"shortCode", code}}); };
  EXPECT_EQ(TextIn(find("far"), "url"), "https://example.com/far");
  EXPECT_EQ(TextIn(find("near.zip"), "path"), "downloads/near.zip");
  for (const char* code : {"missing", "", ".", "../secret", "/etc/passwd"}) {
    EXPECT_NE(TextIn(find(code), "error"), "") << code;
  }
}

TEST_F(ContentRequestsTest, ChangedMessagesAreSentAgain) {
  const std::string file = "live-ops/messages/sale";
  Write(file, "Default_sale_promo");
  const DataMap first = Ask("", "LiveOpsMessages");
  const DataMap known{{"known", TextIn(first, "version")}};
  EXPECT_TRUE(Ask("", "LiveOpsMessages", known).empty());
  Write(file, "Default_sale_promo; 12-24-2030 18:00 Z");
  // A time one hour ahead differs from that of the first writing even if the file system keeps
  // coarse times.
  std::filesystem::last_write_time(Folder + "/" + file, std::filesystem::file_time_type::clock::now() + 1h);
  // The service reads the folder at most every half second.
  std::this_thread::sleep_for(600ms);
  const DataMap changed = Ask("", "LiveOpsMessages", known);
  const auto* messages = FindIn<DataMap>(changed, "messages");
  EXPECT_TRUE(messages && TextIn(*messages, "sale").ends_with("18:00 Z"));
}

TEST_F(ContentRequestsTest, SupportTalksWithEachPlayerAlone) {
  // Several devices may write in the same millisecond.
  const auto clock = TimeUtils::Source.exchange(+[] { return int64_t{1'700'000'000'000}; });
  const std::string ann = AddAccount("ann"), bob = AddAccount("bob");
  const auto send = [&](const std::string& text) { return ErrorOf(ann, "SupportSend", {{"text", text}}); };
  EXPECT_EQ(send("Help!"), "");
  // The same text at the same time is stored once, while the different text after it gets a letter
  // of its own.
  EXPECT_EQ(send("Help!"), "") << "repeated because the answer was lost";
  EXPECT_EQ(send("Hello?"), "");
  EXPECT_NE(send(""), "");
  EXPECT_NE(send(std::string(1'000'000, 'x')), "");
  EXPECT_NE(ErrorOf("", "SupportSend", {{"text", "x"}}), "");
  // A file in the player's folder becomes the third letter, marked as coming from the team.
  Write("support/ann/reply-team.txt", "How?");
  // The later clock puts Ann's next letter behind the reply.
  TimeUtils::Source = +[] { return int64_t{3'000'000'000'000}; };
  EXPECT_EQ(ErrorOf(ann, "SupportSend", {{"text", "It melts."}, {"about", DataMap{{"device", "desk"}}}}), "");
  EXPECT_THAT(SupportRequests::ReadTexts(Folder, "ann").back(), testing::HasSubstr(R"("device")"));

  const DataMap own = Ask(ann, "SupportLetters"), others = Ask(bob, "SupportLetters");
  const auto& letters = *FindIn<AnyValue::List>(own, "letters");
  // Two texts of Ann, the reply and her last text make four. The repeated text and the refused
  // ones add nothing.
  ASSERT_EQ(letters.size(), 4u);
  EXPECT_TRUE(*FindIn<bool>(*letters[2].As<DataMap>(), "isFromTeam"));
  EXPECT_EQ(TextIn(*letters[3].As<DataMap>(), "text"), "It melts.");
  EXPECT_TRUE(FindIn<AnyValue::List>(others, "letters")->empty());
  const DataMap count = Ask(ann, "SupportAnswerCount");
  // Only the reply counts, not the three letters that Ann wrote herself.
  EXPECT_EQ(*FindIn<int64_t>(count, "count"), 1);
  TimeUtils::Source = clock;
}
