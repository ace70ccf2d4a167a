/*
 * Checks the logger by what it leaves behind, which is the captured error stream and the file in
 * its folder. Capturing begins before the lines are logged and ends before they are searched. The
 * folder belongs to the whole process, so the second test changes it back when it is done.
 */
#include "common/Log.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "common/File.h"

namespace qel {
namespace {

TEST(Log, NeitherRepeatedNorLongLinesFillTheDisk) {
  testing::internal::CaptureStderr();
  Log("test").warn("A server sends {}", std::string(1'000'000, 'x'));
  for (int i = 0; i < 10'000; ++i) Log("test").warn("{} knocks", i);
  Log("test").warn("{} comes in", "Ann");
  const std::string said = testing::internal::GetCapturedStderr();
  EXPECT_NE(said.find("0 knocks"), std::string::npos);
  EXPECT_NE(said.find("Ann comes in"), std::string::npos) << "other lines are still written";
  // 10,002 warnings go in. Fewer than 60 line breaks means that nearly all knocks are held back,
  // although their numbers make each text a different one.
  EXPECT_LT(std::ranges::count(said, '\n'), 60);
  EXPECT_LT(said.size(), 20'000u);
}

TEST(Log, WritesADailyFileAndOnlyWarningsToTheTerminal) {
  const std::string folder = testing::TempDir() + "log-test/anns/log";
  std::filesystem::remove_all(testing::TempDir() + "log-test");
  Log::setFolder(folder);
  testing::internal::CaptureStderr();
  Log("test").info("Ann has tapped");
  Log("test").error("The lamp is out");
  const std::string said = testing::internal::GetCapturedStderr();
  Log::setFolder("");
  EXPECT_EQ(said.find("Ann has tapped"), std::string::npos);
  EXPECT_NE(said.find("The lamp is out"), std::string::npos);
  const std::filesystem::directory_iterator files(folder);
  // The iterator of an empty folder equals the end iterator and must not be dereferenced, so the
  // test has to stop here.
  ASSERT_NE(files, std::filesystem::directory_iterator());
  const std::string kept = readFile(files->path().string()).value_or("");
  for (const char* line : {"INFO [test] Ann has tapped", "ERROR [test] The lamp is out"})
    EXPECT_NE(kept.find(line), std::string::npos) << line;
}

}  // namespace
}  // namespace qel
