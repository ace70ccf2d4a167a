#include "common/Log.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace qel {
namespace {

TEST(Log, WhoeverCausesALineWithoutEndDoesntFillTheDisk) {
  testing::internal::CaptureStderr();
  for (int i = 0; i < 10'000; ++i) Log("test").warn("{} knocks", i);
  Log("test").warn("{} comes in", "Ann");
  const std::string said = testing::internal::GetCapturedStderr();
  EXPECT_NE(said.find("0 knocks"), std::string::npos);
  EXPECT_NE(said.find("Ann comes in"), std::string::npos) << "the others are heard all the same";
  EXPECT_LT(std::ranges::count(said, '\n'), 60);
}

}  // namespace
}  // namespace qel
