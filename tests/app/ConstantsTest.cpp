/*
 * Checks how times in milliseconds become countdown texts and how version strings are split,
 * including negative times and a version without a minor part.
 */
#include <gtest/gtest.h>

#include "context/DeviceInfo.h"
#include "context/KQTimeUtils.h"

TEST(KQTimeUtils, WritesCountdowns) {
  struct Case {
    int64_t Time;
    const char *Short, *LongHours, *LongDays;
  };
  // For example, 18'189'000 ms is 5 h, 3 min and 9 s: the short form drops the seconds, the long
  // ones keep them. The flag of GetLongFormat leaves out the days while they are zero.
  for (const Case& one : {Case{-5000, "0:00", "00:00:00", "0d 00:00:00"},
                          {999, "0:00", "00:00:00", "0d 00:00:00"},
                          {65'000, "1:05", "00:01:05", "0d 00:01:05"},
                          {3'600'000, "1h", "01:00:00", "0d 01:00:00"},
                          {5'400'000, "1h 30m", "01:30:00", "0d 01:30:00"},
                          {18'189'000, "5h 3m", "05:03:09", "0d 05:03:09"},
                          {86'400'000, "1d", "1d 00:00:00", "1d 00:00:00"},
                          {90'061'000, "1d 1h", "1d 01:01:01", "1d 01:01:01"}}) {
    EXPECT_EQ(KQTimeUtils::GetShortFormat(one.Time), one.Short);
    EXPECT_EQ(KQTimeUtils::GetLongFormat(true, one.Time), one.LongHours);
    EXPECT_EQ(KQTimeUtils::GetLongFormat(false, one.Time), one.LongDays);
  }
}

TEST(DeviceInfo, TakesVersionsApart) {
  EXPECT_EQ(DeviceInfo::GetMajorOfVersion("1.2.3"), "1");
  EXPECT_EQ(DeviceInfo::GetMinorOfVersion("1.2.3"), "2");
  EXPECT_EQ(DeviceInfo::GetMajorOfVersion("7"), "7");
  EXPECT_EQ(DeviceInfo::GetMinorOfVersion("7"), "");
}
