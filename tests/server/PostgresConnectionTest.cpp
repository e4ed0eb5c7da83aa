#include "server/PostgresConnection.h"

#include <gtest/gtest.h>

TEST(PostgresConnectionTest, ReconnectsBeforeATransaction) {
  const char* const postgres = getenv("GAME_TEST_DATABASE");
  if (!postgres) GTEST_SKIP() << "tools/with-postgres runs this test";
  PostgresConnection lost(postgres), other(postgres);
  // Waits up to five seconds for the end of the connection.
  other.Run("SELECT pg_terminate_backend(?, 5000)",
            lost.Run("SELECT pg_backend_pid() AS Id")[0].Number("Id"));
  lost.Begin();
  EXPECT_EQ(lost.Run("SELECT 1 AS Number")[0].Number("Number"), 1);
}
