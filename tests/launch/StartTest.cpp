#include <gtest/gtest.h>

#include <filesystem>

#include "app/StartProblem.h"
#include "config/Strings.h"

namespace qel {
namespace {

std::string problemWith(const std::string& folder) {
  try {
    const OwnFolder own(folder);
  } catch (const StartProblem& problem) {
    EXPECT_TRUE(Strings().find(problem.what())) << "it has words for the player";
    return problem.what();
  }
  return "";
}

TEST(Start, AFolderBelongsToOneGameAtATime) {
  const std::string folder = testing::TempDir() + "qel-own/";
  std::filesystem::remove_all(folder);
  {
    const OwnFolder own(folder);
    EXPECT_EQ(problemWith(folder), "Start_Twice");
  }
  EXPECT_EQ(problemWith(folder), "") << "who closes it leaves the place to the next";
  EXPECT_EQ(problemWith("/dev/null/lampside/"), "Start_ReadOnly");
}

}  // namespace
}  // namespace qel
