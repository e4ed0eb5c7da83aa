#include "server/PostgresConnection.h"

#include <gtest/gtest.h>
#include <unistd.h>

TEST(PostgresConnectionTest, ReconnectsBeforeATransaction) {
  const char* const postgres = getenv("GAME_TEST_DATABASE");
  if (!postgres) GTEST_SKIP() << "tools/with-postgres runs this test";
  PostgresConnection lost(postgres), other(postgres);
  other.Run("SELECT pg_terminate_backend(?)", lost.Run("SELECT pg_backend_pid() AS Id")[0].Number("Id"));
  usleep(100'000);
  lost.Begin();
  EXPECT_EQ(lost.Run("SELECT 1 AS Number")[0].Number("Number"), 1);
}
