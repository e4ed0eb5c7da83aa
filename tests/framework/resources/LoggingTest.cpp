/*
 * Checks that an engine log target reports a known error such as "timed out" as a warning, even
 * when it was logged as fatal, and filters it by that lower level.
 */
#include <gtest/gtest.h>

#include "framework/resources/DebugLoggingUtil.h"
#include "framework/resources/KQEngineTarget.h"

TEST(EngineTarget, KnownErrorsAreWarnings) {
  class Lines : public LogTarget {
   public:
    std::string Text;
    void Write(LogLevel level, const std::string& logger, std::string_view text) override {
      Text += fmt::format("{} {}|{};", static_cast<int>(level), logger, text);
    }
  };
  const LogLevel before = DebugLoggingUtil::GetLogLevel();
  auto lines = std::make_shared<Lines>();
  auto target = std::make_shared<KQEngineTarget>(lines);
  LogControl::AddTarget(target);
  const Logger log("Net");
  DebugLoggingUtil::SetLogLevel(LogLevel::Error);
  // Dropped at level Error because it counts as a warning; the same call at level Warn comes out
  // as 3. "broken" keeps its 4.
  log.Fatal("timed out");
  log.Error("broken");
  log.Warn("slow");
  DebugLoggingUtil::SetLogLevel(LogLevel::Warn);
  log.Fatal("timed out");
  log.Info("fine");
  LogControl::RemoveTarget(target);
  DebugLoggingUtil::SetLogLevel(before);
  EXPECT_EQ(lines->Text, "4 Net|broken;3 Net|timed out;");
}
