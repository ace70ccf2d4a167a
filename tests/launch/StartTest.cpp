/*
 * Tests the steps around a start: wording the reason for a failed one, choosing texts, bringing
 * server addresses into one form, clearing away files fetched earlier and refusing data of the
 * wrong edition. The data folder is shared by the whole process, so a test that points
 * setDataFolder() elsewhere keeps dataPath("") first and sets it back afterwards, without the
 * separator at its end. Tests that need files build them under testing::TempDir(), each in a
 * folder with its own name.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "app/Options.h"
#include "app/StartProblem.h"
#include "common/Edition.h"
#include "common/File.h"
#include "config/Strings.h"
#include "engine/Window.h"
#include "qel/gameupdate/EarlierDownloads.h"
#include "server/core/Database.h"

namespace qel {
namespace {

TEST(Start, TellsThePlayerWhyTheGameCannotStart) {
  const Strings strings;
  // Each reason goes with a fragment that its text must contain. Fragments with /games prove that
  // the folder passed to startProblem() gets into the text.
  const std::pair<DatabaseError::Reason, const char*> cases[] = {
      {DatabaseError::kInUse, "open already"},   {DatabaseError::kNoAccess, "may not write into /games"},
      {DatabaseError::kFull, "disk is full"},    {DatabaseError::kDamaged, "server.db in /games"},
      {DatabaseError::kNewer, "newer Lampside"}, {DatabaseError::kOther, "server.db in /games"}};
  for (const auto& [reason, says] : cases) {
    const std::string problem = startProblem(strings, DatabaseError(reason, ""), "/games");
    EXPECT_NE(problem.find(says), std::string::npos) << says;
    // Comparing two truth values checks both directions: the damaged file must mention it, and the
    // other five reasons must not.
    EXPECT_EQ(problem.find("act one") != std::string::npos, reason == DatabaseError::kDamaged)
        << "only for a damaged file the player reads that putting it away begins a new game";
  }
  const std::pair<WindowError::Reason, const char*> lacks[] = {{WindowError::kNoScreen, "no screen"},
                                                               {WindowError::kNoDriver, "libgl1-mesa-dri"}};
  for (const auto& [reason, says] : lacks)
    EXPECT_NE(startProblem(strings, WindowError(reason, ""), "/games").find(says), std::string::npos) << says;
  // A plain runtime_error is neither of the two error types above, and /nowhere offers no texts,
  // so this takes the general wording without any file.
  const std::string other = startProblem(Strings("/nowhere"), std::runtime_error("No node \"lock\""), "/games");
  EXPECT_NE(other.find("Install Lampside anew"), std::string::npos) << "also without any texts";
  EXPECT_NE(other.find("No node \"lock\""), std::string::npos) << "the message of the exception is shown, too";
}

/// The data of another server may be older than the program, or lack on purpose what only some things have.
TEST(Start, MissingTextsComeFromTheProgramUnlessTheyAreOptional) {
  const std::string folder = testing::TempDir() + "qel-foreign-texts", shipped = dataPath("");
  std::filesystem::create_directories(folder + "/text/en");
  writeFile(folder + "/text/en/launch.json", R"({"Login_Again": "Knock again"})");
  setDataFolder(folder);
  // The texts must be constructed while the foreign folder is set. The lookups come after the
  // folder is set back and still have to find "Knock again".
  const Strings strings;
  setDataFolder(shipped.substr(0, shipped.size() - 1));
  EXPECT_EQ(strings.get("Login_Again"), "Knock again");
  EXPECT_EQ(strings.get("Login_NewNo"), "Check the name");
  // The foreign file lacks this key: get() fills the gap, while find() reports it as missing,
  // which is how optional texts can be told apart.
  EXPECT_FALSE(strings.find("Login_NewNo"));
}

TEST(Start, AServerHasOneAddressHoweverItIsWritten) {
  // Lower case for the host, no default port 443 and no slashes at the end make these three one
  // address.
  for (const char* address : {"https://play.example", "https://Play.Example/", "https://play.example:443//"})
    EXPECT_EQ(Options::read({"--server", address}).server, "https://play.example");
  // A port other than the default stays, and the path keeps its capital letter; only the last
  // slash goes.
  EXPECT_EQ(Options::read({"--server", "http://[::1]:7010/Lampside/"}).server, "http://[::1]:7010/Lampside");
  for (const char* odd : {"play.example", "http://", "http://play.example:port", "http://local"})
    EXPECT_THROW(Options::read({"--server", odd}), std::invalid_argument) << odd;
}

TEST(Start, RemovesOnlyWhatEarlierProgramsHaveFetched) {
  const std::string folder = testing::TempDir() + "qel-earlier-downloads";
  const std::vector<std::string> fetched = {
      "assets/shipped",         "assets/wanted",          "assets/7/version",
      "assets/7/sums",          "assets/7/art/grain.png", "assets/8/text/en/mail.json",
      "stories/version",        "stories/side/june.json", "assets/shipped.new",
      "stories/v1.2/june.json", "stories/june.json.new",  "stories/version.new"};
  const std::vector<std::string> pictures = {"posters/june.png", "loginLogo/logo.png"};
  // These lie close to fetched files but must survive: a folder in assets that is not a number, a
  // story with a space in its name, a picture among the stories, or a numbered folder below
  // servers/0 instead of directly in assets.
  const std::vector<std::string> own = {"server.db",
                                        "settings.db",
                                        "pictures/lampside.png",
                                        "assets/me.png",
                                        "assets/holidays/1.json",
                                        "stories/My story.json",
                                        "stories/me.png",
                                        "stories/diary",
                                        "servers/0/assets/7/version",
                                        "elsewhere/me.json"};
  // The removal works in steps, and removeSome() returns true as long as it has to be called
  // again.
  const auto clean = [&folder](bool isChosen) {
    EarlierDownloads downloads(folder + "/", isChosen);
    while (downloads.removeSome()) continue;
  };
  for (const bool isChosen : {false, true}) {
    // The second round needs every file again, and creating the links would throw if those of the
    // first round were still there.
    std::filesystem::remove_all(folder);
    for (const auto* files : {&fetched, &pictures, &own})
      for (const std::string& file : *files) {
        std::filesystem::create_directories(std::filesystem::path(folder + "/" + file).parent_path());
        writeFile(folder + "/" + file, "");
      }
    // Both links lead to elsewhere/me.json, which is in the list of own files. Removal may take
    // the link but must not follow it, even inside a numbered folder that is cleared.
    std::filesystem::create_directory_symlink(folder + "/elsewhere", folder + "/assets/7/text");
    std::filesystem::create_directory_symlink(folder + "/elsewhere", folder + "/stories/link");
    clean(isChosen);
    for (const std::string& file : fetched) EXPECT_FALSE(std::filesystem::exists(folder + "/" + file)) << file;
    // Pictures are kept when isChosen is true and removed when it is false.
    for (const std::string& file : pictures)
      EXPECT_EQ(std::filesystem::exists(folder + "/" + file), isChosen) << file << " may be the player's own";
    for (const std::string& file : own) EXPECT_TRUE(std::filesystem::exists(folder + "/" + file)) << file;
  }
  // Somebody has moved the whole folder to another disk.
  std::filesystem::remove_all(folder + "/assets");
  // Now assets itself is a link, and through it servers/0/assets/7/version looks just like a
  // fetched file. It has to stay, because removal must not pass through a linked assets folder
  // either.
  std::filesystem::create_directory_symlink(folder + "/servers/0/assets", folder + "/assets");
  writeFile(folder + "/assets/shipped", "7");
  clean(false);
  EXPECT_TRUE(std::filesystem::exists(folder + "/assets/7/version"));
}

TEST(Start, RefusesDataOfAnotherEditionOrCopiedOnlyInPart) {
  EXPECT_TRUE(dataFiles("").back().ends_with("/whole/edition"))
      << "the file that tells whether a copy is whole must be copied last";
  const std::string folder = testing::TempDir() + "qel-copied-data", shipped = dataPath("");
  // One table with an empty object and the two edition numbers are enough for requireData() to
  // accept the folder in the first case.
  for (const char* part : {"/config/bag", "/whole"}) std::filesystem::create_directories(folder + part);
  writeFile(folder + "/config/bag/Item.json", "{}");
  // The number in edition is first, the one in whole/edition is last. A copy broken off before its
  // last file leaves them different, as in the fourth case.
  const struct {
    int first, last;
    const char* says;
  } copies[] = {{kEdition, kEdition, ""},
                {kEdition - 1, kEdition - 1, "an earlier edition"},
                {kEdition + 1, kEdition + 1, "a newer edition"},
                {kEdition, kEdition - 1, "only in part"}};
  for (const auto& [first, last, says] : copies) {
    writeFile(folder + "/edition", std::to_string(first));
    writeFile(folder + "/whole/edition", std::to_string(last));
    std::string said;
    setDataFolder(folder);
    try {
      requireData();
    } catch (const std::exception& error) {
      said = error.what();
    }
    // Set back after the catch block, so that it happens whether requireData() throws or not, and
    // before the checks.
    setDataFolder(shipped.substr(0, shipped.size() - 1));
    // An empty text in the table means that no exception is expected. The search below then finds
    // it at position 0 and passes.
    EXPECT_EQ(said.empty(), *says == 0) << said;
    EXPECT_NE(said.find(says), std::string::npos) << said;
  }
}

}  // namespace
}  // namespace qel
