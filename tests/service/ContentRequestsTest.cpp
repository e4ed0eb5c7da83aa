#include "RequestsTest.h"
#include "framework/resources/TextResources.h"
#include "framework/values/TimeUtils.h"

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
  Write("secret", "");
  const auto find = [this](const char* code) { return Ask("", "GetDownloadable", {{"shortCode", code}}); };
  EXPECT_EQ(TextIn(find("far"), "url"), "https://example.com/far");
  EXPECT_EQ(TextIn(find("near.zip"), "path"), "downloads/near.zip");
  for (const char* code : {"missing", "", ".", "../secret", "/etc/passwd"}) {
    EXPECT_NE(TextIn(find(code), "error"), "") << code;
  }
}

TEST_F(ContentRequestsTest, SupportTalksWithEachPlayerAlone) {
  // Several devices may write in the same millisecond.
  const auto clock = TimeUtils::Source.exchange(+[] { return int64_t{1'700'000'000'000}; });
  const std::string ann = AddAccount("ann"), bob = AddAccount("bob");
  const auto send = [&](const std::string& text) { return ErrorOf(ann, "SupportSend", {{"text", text}}); };
  EXPECT_EQ(send("Help!"), "");
  EXPECT_EQ(send("Help!"), "") << "repeated because the answer was lost";
  EXPECT_EQ(send("Hello?"), "");
  EXPECT_NE(send(""), "");
  EXPECT_NE(send(std::string(1'000'000, 'x')), "");
  EXPECT_NE(ErrorOf("", "SupportSend", {{"text", "x"}}), "");
  Write("support/ann/999999999999999-team.txt", "How?");

  const DataMap own = Ask(ann, "SupportLetters"), others = Ask(bob, "SupportLetters");
  const auto& letters = *FindIn<AnyValue::List>(own, "letters");
  ASSERT_EQ(letters.size(), 3u);
  EXPECT_TRUE(*FindIn<bool>(*letters[2].As<DataMap>(), "isFromTeam"));
  EXPECT_TRUE(FindIn<AnyValue::List>(others, "letters")->empty());
  const DataMap count = Ask(ann, "SupportAnswerCount");
  EXPECT_EQ(*FindIn<int64_t>(count, "count"), 1);
  TimeUtils::Source = clock;
}
