#include <gtest/gtest.h>

#include "app/StartProblem.h"
#include "config/Strings.h"
#include "server/core/Database.h"

namespace qel {
namespace {

TEST(Start, SaysWhyItCannotBeInWordsForThePlayer) {
  const Strings strings;
  const std::pair<DatabaseError::Reason, const char*> cases[] = {
      {DatabaseError::kInUse, "open already"},
      {DatabaseError::kNoAccess, "may not write into /games"},
      {DatabaseError::kFull, "disk is full"},
      {DatabaseError::kDamaged, "server.db in /games"},
      {DatabaseError::kOther, "server.db in /games"}};
  for (const auto& [reason, says] : cases) {
    const std::string problem = startProblem(strings, DatabaseError(reason, ""), "/games");
    EXPECT_NE(problem.find(says), std::string::npos) << says;
    EXPECT_EQ(problem.find("act one") != std::string::npos, reason == DatabaseError::kDamaged)
        << "only a damaged file may be put away";
  }
  const std::string other = startProblem(strings, std::runtime_error("No node \"lock\""), "/games");
  EXPECT_NE(other.find("No node \"lock\""), std::string::npos) << "somebody may know what that means";
}

}  // namespace
}  // namespace qel
