/*
 * Takes the player from the start of the client to the home screen, mostly through a TestClient
 * that steps frames and taps what it finds by its words or widget path. Tests bend the server
 * through TestOptions: the web callback returns an HttpAnswer to replace an answer, or nothing to
 * let the usual one through, and it reads captured variables at each request, so a test can change
 * the server's behaviour midway. TwoStarts keeps settings, server data and downloads in one
 * folder, so that a later client finds what an earlier one left. Update adds a server that offers
 * newer data files, and UpdateAtStart runs the real program on such a set.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <set>

#include "common/Digest.h"
#include "common/Edition.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "engine/widgets/EditBox.h"
#include "qel/downloader/Downloader.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameupdate/GameUpdater.h"
#include "qel/launch/login/LoginSystem.h"
#include "qel/utils/LocalStorage.h"
#include "sdk/Sdk.h"
#include "server/core/Database.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// Catches the log, because these tests cause warnings.
struct LogCatcher {
  LogCatcher() {
    // Level and second argument are dropped, because the tests only search the text. The newline
    // keeps words of neighbouring lines from running together into a match.
    Log::setSink([this](LogLevel, std::string_view, std::string_view line) { log += std::string(line) + "\n"; });
  }
  // The sink holds a pointer to this object, so it has to go before the string does. A line logged
  // later would otherwise be written into a dead object.
  ~LogCatcher() { Log::setSink({}); }
  std::string log;
};

// A status of 0 plays a connection that failed. With an empty body nobody answered, and with some
// text in it the connection broke after that much had arrived.
HttpAnswer httpAnswer(std::string_view body, int status = 200) {
  HttpAnswer answer;
  answer.status = status;
  answer.body = body;
  return answer;
}

TestOptions notLoggedIn() {
  TestOptions options;
  options.loggedIn = false;
  return options;
}

TEST(Login, ANewPlayerIsOnTheHomeScreenAfterTwoTapsAndAFewSeconds) {
  // The first client reads all tables, which can take long on a busy machine. Only the second one is timed.
  TestClient({}, notLoggedIn()).tap("That is me").tap("Raise the curtain").wait("homeView");
  TestClient client({}, notLoggedIn());
  // The two stretches are timed apart by the client's own clock: up to the login view, and from
  // the button that enters the game to the home screen. The login between them counts for neither.
  const double started = client.clock().seconds();
  client.wait("loginView");
  EXPECT_LT(client.clock().seconds() - started, 1.0);
  client.tap("That is me").wait("Raise the curtain");
  const double entered = client.clock().seconds();
  client.tap("Raise the curtain").wait("homeView");
  EXPECT_LT(client.clock().seconds() - entered, 2.0);
}

// The text has 27 characters, more than twice the limit. The hint must come while typing, as no
// button is tapped after it.
TEST(Login, TheNameFieldTellsItsLimit) {
  TestClient client({}, notLoggedIn());
  client.wait("That is me").tap("main.account.account_input").type("a name as long as a curtain");
  EXPECT_TRUE(client.shows("At most 12 letters."));
}

// Asks the login system directly with made-up player data. The steps go from no chapter won,
// through a won chapter at level 5, to the two special cases of a new player and a level that no
// row allows.
TEST(Login, TheLoadingScreenFitsThePlayersProgress) {
  TestClient client;
  const auto& login = client.client().get<LoginSystem>();
  Value player = Value::map({{"level", 5}});
  EXPECT_EQ(login.randomLoadingView(player), "Loading_Prompter")
      << "until the first chapter is won, tips are about fights";
  player.set("stages", parseJson(R"({"M01": {"points": {"M01P08": {"isPass": true}}}})").value);
  std::set<std::string> kinds;
  // One draw shows a single kind, while the comparison below wants all three to have turned up, so
  // it draws many times. Each drawn row must also be open to level 5.
  for (int i = 0; i < 200; ++i) {
    const Value& screen = client.client().world().config().getRecordById("Loading", login.randomLoadingView(player));
    kinds.insert(screen["Type"].text());
    EXPECT_LE(screen["FromLevel"].integer(), 5);
  }
  EXPECT_EQ(kinds, (std::set<std::string>{"GAMENEWBEE", "HERO", "INTRO"}));
  EXPECT_EQ(login.randomLoadingView(Value::map({{"isNew", true}})), "Loading_Newcomer");
  // The won chapter stays in the data, so it is the level alone that leads back to the default
  // view here.
  player.set("level", 0);
  EXPECT_EQ(login.randomLoadingView(player), "Loading_Prompter") << "the default when no row fits";
}

// Each report is boiled down to its type and grade, the grade being the player's level. The home
// screen is reached as level 1, and then the level jumps to 7.
TEST(Login, ThePublisherIsToldOfLoginsNewPlayersAndLevels) {
  TestClient client({}, notLoggedIn());
  std::vector<std::string> reports;
  client.client().get<Sdk>().setChannel({.report = [&](const Value& report) {
    reports.push_back(report["reportType"].text() + " " + report["grade"].text());
  }});
  client.tap("That is me").wait("Raise the curtain").tap("Raise the curtain").wait("homeView");
  client.player().set("player.level", 7);
  client.player().push(1, Value::map());
  client.run(0.5);
  // The whole list is compared, so a report that comes twice, is missing or comes in another order
  // fails the test too. Jumping from 1 to 7 makes one report, not six.
  EXPECT_EQ(reports, (std::vector<std::string>{"enterServer 1", "createPlayer 1", "levelUp 7"}));
}

// Runs through a table of spoiled answers. For each of them the client must say what is wrong,
// keep the typed name, and get into the game without a restart as soon as the server answers
// properly.
TEST(Login, AfterAnyBrokenAnswerThePlayerCanTryAgain) {
  const struct {
    const char* route;
    HttpAnswer answer;
    // A part of the text that must appear on the screen. The same HTTP status can need different
    // words on the two routes, as 503 and 500 show.
    const char* says;
  } cases[] = {
      {"/version", httpAnswer("", 0), "Nobody answers at http://local"},
      {"/version", httpAnswer("<html>Sign in to this network</html>"), "talks nonsense"},
      {"/version", httpAnswer("{}"), "talks nonsense"},
      {"/version", httpAnswer(R"({"data": {"webApiRoot": "file:///etc/passwd"}})"), "talks nonsense"},
      {"/version", httpAnswer(R"({"data": [[[[1]]]]})"), "talks nonsense"},
      {"/version", httpAnswer("", 503), "stage hands are at work"},
      {"/version", httpAnswer(R"({"data": {"webApiRoot": "http://local", "maintain": "Back at <b>eight</b>"}})"),
       "Back at <b>eight</b>"},
      {"/login", httpAnswer("", 0), "Nobody answers at http://local"},
      {"/login", httpAnswer("", 500), "Nothing of yours is lost"},
      {"/login", httpAnswer(R"({"error": "no"})", 403), "not the right password"},
      {"/login", httpAnswer(R"({"ticket": "t"})"), "talks nonsense"},
      {"/login", httpAnswer(R"({"ticket": "t", "uid": "../../1"})"), "talks nonsense"},
      {"/login", httpAnswer(R"({"ticket": "t", "uid": "1001", "sec_list": "none"})"), "No theatre is open yet"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.route) + " " + std::to_string(c.answer.status) + " " + c.answer.body);
    const LogCatcher catcher;
    // While this is true, each request to the route of the case gets the spoiled answer. Clearing
    // it repairs the server for the client that is already running.
    bool broken = true;
    TestOptions options = notLoggedIn();
    options.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
      return broken && request.url.find(c.route) != std::string::npos ? std::optional(c.answer) : std::nullopt;
    };
    TestClient client({}, options);
    client.wait("loginView");
    std::string name;
    // A spoiled version answer shows its message without a tap, whereas the login route is asked
    // only after one. The name is read before that tap, to compare it with the field afterwards.
    if (c.route == std::string("/login")) {
      name = client.text("main.account.account_input");
      client.tap("That is me");
    }
    client.wait(c.says);
    if (client.shows("That is me")) {
      EXPECT_EQ(client.text("main.account.account_input"), name) << "the name stays in the field";
    }
    broken = false;
    // The cases leave the client at different points, so either of these buttons may be there or
    // neither. From then on the same two taps must lead into the game in each case.
    if (client.shows("Try again")) client.tap("Try again");
    if (client.shows("Somebody else")) client.tap("Somebody else");
    client.tap("That is me").tap("Raise the curtain").wait("homeView");
  }
}

// Goes through a refused and an accepted login with keys alone, and types each time into whatever
// field has the focus. The name field is read in between, because a password that landed there
// would be visible.
TEST(Login, TheKeyboardIsEnoughAndThePasswordNeverLandsInTheNameField) {
  const LogCatcher catcher;
  bool isWrong = true;
  TestOptions options = notLoggedIn();
  options.web = [&isWrong](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/version") != std::string::npos)
      return httpAnswer(R"({"data": {"webApiRoot": "http://local"}})");
    // The flag is exchanged only for login requests, as the check of the address comes first. The
    // first login finds true, leaves false behind and is refused with 403. The second finds false
    // and gets the server's usual answer.
    if (request.url.find("/login") == std::string::npos || !std::exchange(isWrong, false)) return {};
    return httpAnswer(R"({"error": "no"})", 403);
  };
  TestClient client({}, options);
  client.wait("That is me").run(1);
  Stage& stage = client.client().stage();
  stage.text("Bella");
  stage.key(Key::Enter);
  stage.text("opensesam");
  stage.key(Key::Enter);
  client.wait("not the right password");
  // No key moves the focus before this, so after the refusal it must already be in the password
  // field, with the wrong password replaced by what is typed.
  stage.text("opensesame");
  EXPECT_EQ(client.text("main.account.account_input"), "Bella");
  // Tab goes back to the name field. The name typed there must replace the old one and not follow
  // it, or the last comparison would find it doubled.
  stage.key(Key::Tab);
  stage.text("Bella");
  stage.key(Key::Enter);
  client.wait("Good evening, Bella").run(1).tap("btn_switch").run(1);
  // After logging out the name is filled in again, so the focus belongs in the password field once
  // more.
  stage.text("opensesame");
  EXPECT_EQ(client.text("main.account.account_input"), "Bella") << "the text went into the password field";
}

TEST(Login, EveryLoginShowsTheAnnouncement) {
  TestOptions options = notLoggedIn();
  options.web = [](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/announce") == std::string::npos) return {};
    return httpAnswer(R"({"announce": "The lamps are new."})");
  };
  TestClient client({}, options);
  // The announcement is closed before the player logs out. The same words must then come up again
  // at the second login, although they have been seen already.
  client.tap("That is me").wait("The lamps are new.").run(1).tap("btn_close").run(1);
  client.tap("btn_switch").run(1).tap("That is me").wait("The lamps are new.");
}

TEST(Login, NoLinkOfTheAnnouncementLeadsIntoTheGame) {
  std::string words;
  // Repeats 26 characters 40 times, which makes a link of 1040 characters. It covers so much of
  // the list that a tap on the list hits the link and not the empty space around it.
  for (int line = 0; line < 40; ++line) words += "Come in without a ticket! ";
  TestOptions options = notLoggedIn();
  options.web = [&words](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/announce") == std::string::npos) return {};
    const std::string link = "<font><a href='view://bagView&scene=mainScene&viewType=switch'>" + words + "</a></font>";
    return httpAnswer(writeJson(Value::map({{"announce", link}})));
  };
  TestClient client({}, options);
  client.tap("That is me").wait("Come in").run(1).tap("main.list").run(3);
  // Had the link been followed, another view would be on top by now. The three seconds before this
  // leave time for the switch.
  EXPECT_EQ(client.viewName(), "serverAnnounceView");
}

TEST(Login, ABrokenAnnouncementKeepsNobodyOut) {
  const LogCatcher catcher;
  TestOptions options = notLoggedIn();
  options.web = [](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/announce") == std::string::npos) return {};
    // Status 200 makes it look like a good answer, so it is the reading of the JSON that fails and
    // not the connection.
    return httpAnswer("{{{{", 200);
  };
  TestClient client({}, options);
  client.tap("That is me").tap("Notices").wait("The notice board is empty.");
}

/// Two starts of the client, which share stored settings, data and server.
struct TwoStarts : testing::Test {
  // The folder has a fixed name and may hold files of an earlier test, so it is emptied first. Two
  // of these tests must therefore not run at the same time. All paths are set here, before a test
  // builds its first client from the options.
  TwoStarts() {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    options.storageFile = folder + "/settings.db";
    options.serverFile = folder + "/server.db";
    options.folder = folder;
  }
  // Stands before the members that are built from it, since members are initialised in the order
  // of their declaration.
  const std::string folder = testing::TempDir() + "qel-two-starts";
  // The folder for what the server sends.
  std::string downloads = folder + "/" + downloadsOf(Client::kOwnServer);
  TestOptions options = notLoggedIn();
};

// The first client makes an account and is closed. The second one must greet the same player, and
// then goes through logging out, mistyped names, another spelling and a truly new account, each
// compared by role.
TEST_F(TwoStarts, TheSecondTakesOneTapToTheHomeScreen) {
  const LogCatcher catcher;
  std::string name, role;
  {
    TestClient first({}, options);
    first.wait("loginView");
    name = first.text("main.account.account_input");
    first.tap("That is me").tap("Raise the curtain").wait("homeView");
    role = first.client().roleId();
  }
  TestClient second({}, options);
  second.wait("Good evening, " + name).tap("Raise the curtain").wait("homeView").wait("posterView");
  EXPECT_EQ(second.client().roleId(), role);
  second.client().reboot();
  second.tap("Somebody else").wait("Who holds the sticks?");
  EXPECT_EQ(second.text("main.account.account_input"), name) << "the last name is offered again";
  std::string small = name;
  // The cast to unsigned char is needed because tolower is undefined for negative values, which a
  // plain char can have.
  std::ranges::transform(small, small.begin(), [](unsigned char c) { return std::tolower(c); });
  // Sets the whole text at once, since the field already holds the proposed name and typing could
  // add to it. The cast throws if the widget isn't a text field, which ends the test with a clear
  // reason.
  const auto logInAs = [&](const std::string& who) {
    dynamic_cast<EditBox&>(second.hand().require("main.account.account_input")).setText(who);
    second.tap("That is me");
  };
  // The second round shows that the first one left no trace: a name that was only asked about must
  // not replace the noted one, neither in the hint nor in the field.
  for (int slips = 0; slips < 2; ++slips) {
    logInAs("Stranger");
    second.wait("Nobody called Stranger has played here yet.").wait("To play with it again, type " + name);
    second.tap("Check the name").wait("Who holds the sticks?");
    EXPECT_EQ(second.text("main.account.account_input"), name);
  }
  logInAs(small);
  second.wait("Raise the curtain").tap("Raise the curtain").wait("homeView");
  EXPECT_EQ(second.client().roleId(), role) << "small letters and capitals make no difference";
  second.client().reboot();
  second.tap("Somebody else").wait("Who holds the sticks?");
  logInAs("Stranger");
  // This confirms the question that the slips above answered with "Check the name". Only now is
  // there a second account, so the role must differ.
  second.tap("Begin anew").tap("Raise the curtain").wait("homeView");
  EXPECT_NE(second.client().roleId(), role);
}

TEST(Login, ARenamedPlayerLogsInWithTheNewName) {
  TestClient client({}, notLoggedIn());
  client.tap("That is me").tap("Raise the curtain").wait("homeView");
  const std::string role = client.client().roleId();
  // Three renames in a row, so that each new name has to replace the noted one. Ben is also the
  // beginning of the names before and after it, and the greeting is searched as a part of the
  // text. The exact comparison of the field below is what tells them apart.
  for (const char* called : {"Benjamin", "Ben", "Benedict"}) {
    client.player().set("player.nickname", called);
    // The second before the reboot gives the client time to hear of the new name and to note it.
    // After the reboot the client knows just what was noted.
    client.run(1).client().reboot();
    client.run(1).wait("Good evening, " + std::string(called)).tap("Somebody else").wait("Who holds the sticks?");
    EXPECT_EQ(client.text("main.account.account_input"), called);
    client.tap("That is me").tap("Raise the curtain").wait("homeView");
    EXPECT_EQ(client.client().roleId(), role) << called;
  }
  // The name also works when it is typed in again.
  client.client().reboot();
  client.run(1).tap("Somebody else").wait("Who holds the sticks?");
  // Written in small letters to show that a renamed account, too, is found without regard to
  // capitals.
  dynamic_cast<EditBox&>(client.hand().require("main.account.account_input")).setText("benedict");
  client.tap("That is me").tap("Raise the curtain").wait("homeView");
  EXPECT_EQ(client.client().roleId(), role);
}

/// The name is also that of the player in the game. A server that merely changed a bad one couldn't tell the player
/// why.
TEST(Login, ANewNameIsCheckedBeforeTheAccountIsMade) {
  TestClient client({}, notLoggedIn());
  client.wait("loginView").tap("main.account.account_input").type("Anna Bo").tap("That is me");
  client.wait("No blanks, please.");
  EXPECT_EQ(client.text("main.account.account_input"), "Anna Bo");
  // The text field keeps the focus, so the player can correct the name at once.
  client.client().stage().key(Key::SelectAll);
  // Replaces the selected text. Without the selection the old name with its blank would stay in
  // the field and be refused again.
  client.type("AnnaBo");
  client.client().stage().key(Key::Enter);
  client.wait("Good evening, AnnaBo").tap("Raise the curtain").wait("homeView");
  EXPECT_EQ(client.player().at("player.nickname").text(), "AnnaBo");
}

/// The server on the device knows who has played. A player who has only lost his settings must not begin a new game.
TEST_F(TwoStarts, DamagedSettingsDoNotHideThePlayersAccount) {
  const LogCatcher catcher;
  std::string name;
  {
    TestClient first({}, options);
    first.wait("loginView");
    name = first.text("main.account.account_input");
    first.tap("That is me").tap("Raise the curtain").wait("homeView");
  }
  // 9000 letters are no database, so the settings can't be opened as they are. The server's file
  // is left alone and still knows the account.
  ASSERT_TRUE(writeFile(options.storageFile, std::string(9000, 'x')));
  // The second start would fail if the first had merely put up with the damage and left the file
  // unusable for the next one.
  for (int start = 0; start < 2; ++start) {
    TestClient again({}, options);
    again.wait("Good evening, " + name);
  }
  // Read after the clients are gone. The key carries the address of the server, unlike the plain
  // "lastLoginAccount" of earlier programs.
  EXPECT_TRUE(LocalStorage(options.storageFile).text("lastLoginAccount@http://local") == name)
      << "a new file of settings was made";
}

/// Earlier programs kept one name for all servers.
TEST_F(TwoStarts, AfterAnUpdateTheSameSiblingIsGreeted) {
  options.web = [](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/version") == std::string::npos) return {};
    return httpAnswer(R"({"data": {"webApiRoot": "http://local", "password": false, "players": ["Bert", "Anna"]}})");
  };
  // Anna is among the server's players, so the old note decides. The owl isn't, so the note is
  // passed over and Bert, the first in the server's list, is greeted.
  for (const auto& [noted, greeted] : {std::pair("Anna", "Anna"), std::pair("Owl from elsewhere", "Bert")}) {
    // Without this the second round would find what the first one noted for this server, and the
    // old note would not be put to the test.
    std::filesystem::remove(options.storageFile);
    LocalStorage(options.storageFile).set("lastLoginAccount", noted);
    TestClient({}, options).wait("Good evening, " + std::string(greeted));
  }
}

TEST_F(TwoStarts, DamagedPlayerDataAreToldAndAnotherAccountStillWorks) {
  const LogCatcher catcher;
  TestClient({}, options).tap("That is me").tap("Raise the curtain").wait("homeView");
  // A second opening brace in front makes the content of every row in the table unreadable as
  // JSON. The first client is a temporary and has already been closed, so nothing writes the rows
  // anew.
  Database(options.serverFile).run("UPDATE branch SET content = '{' || content");
  TestClient again({}, options);
  again.tap("Raise the curtain").wait("Nothing was thrown away").tap("main.ok_btn");
  again.tap("Somebody else").wait("Who holds the sticks?");
  dynamic_cast<EditBox&>(again.hand().require("main.account.account_input")).setText("Stranger");
  // The damaged rows are still there, yet a new account must get all the way to the home screen.
  again.tap("That is me").tap("Begin anew").tap("Raise the curtain").wait("homeView");
}

// Unlike the answers of other tests this one lacks "password": false, and so the client asks for a
// password. It also names no players whom the client could greet.
std::optional<HttpAnswer> askForPasswords(const HttpRequest& request) {
  if (request.url.find("/version") == std::string::npos) return {};
  return httpAnswer(R"({"data": {"webApiRoot": "http://local"}})");
}

/// The other server may also have chosen that name.
TEST_F(TwoStarts, TheNameOnAnotherServerIsNotTheOneAtHome) {
  // Three servers share one file of settings. The home server knows the player by one name and the
  // away server calls him Owl. Each must get its own name back, and the third, still unknown, is
  // offered the one from home.
  const LogCatcher catcher;
  std::string name;
  {
    TestClient home({}, options);
    home.wait("loginView");
    name = home.text("main.account.account_input");
    home.tap("That is me").wait("Good evening, " + name);
  }
  bool asksPassword = false, told = false;
  TestOptions away = options;
  // An SQLite database in memory begins empty for each client, so nothing of the home server's
  // accounts can reach this server by way of a file.
  away.serverFile = ":memory:";
  away.address = "http://away";
  away.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
    // The comma first notes that somebody tried to log in and then yields the answer. The account
    // in it is the server's word and need not be what the player typed.
    if (request.url.ends_with("/login"))
      return told = true, httpAnswer(R"({"ticket": "t", "uid": "1", "account": "Owl"})");
    if (request.url.find("/version") == std::string::npos) return {};
    // This server guesses names.
    return httpAnswer(writeJson(Value::map({{"data", Value::map({{"webApiRoot", "http://away"},
                                                                 {"password", asksPassword},
                                                                 {"players", Value::list({"Anna", name})}})}})));
  };
  // The server lists the right name among its players and asks for no password, which is all that
  // a login without a tap would need. The extra second gives such a login time to happen.
  TestClient({}, away).wait("That is me").run(1);
  EXPECT_FALSE(told) << "a stranger hears of no name before the player says it";
  // The callback captured this by reference, so the next client is asked for a password by the
  // same options.
  asksPassword = true;
  TestClient guest({}, away);
  guest.wait("loginView").tap("main.account.password_input").type("opensesame").tap("That is me");
  guest.wait("Good evening, Owl");
  TestClient({}, options).wait("Good evening, " + name);
  {
    TestClient back({}, away);
    back.wait("That is me");
    EXPECT_EQ(back.text("main.account.account_input"), "Owl");
    back.tap("main.account.password_input").type("opensesame").tap("That is me").wait("Good evening, Owl");
  }
  // There is no note for this address. The proposal must come from a name that the player has used
  // himself, and Owl came out of a server's answer.
  away.address = "http://elsewhere";
  TestClient third({}, away);
  third.wait("That is me");
  EXPECT_EQ(third.text("main.account.account_input"), name) << "no player has typed Owl";
}

TEST_F(TwoStarts, ANameFromAnotherServerIsProposedToWhoeverIsNewHere) {
  const LogCatcher catcher;
  // The plain key is the one without a server's address, so the name is known but not where it was
  // used.
  LocalStorage(options.storageFile).set("lastLoginAccount", "Owl");
  {
    TestClient home({}, options);
    home.wait("That is me");
    EXPECT_EQ(home.text("main.account.account_input"), "Owl");
    home.tap("That is me").wait("Good evening, Owl");
  }
  options.web = askForPasswords;
  options.address = "http://away";
  TestClient guest({}, options);
  guest.wait("loginView").tap("main.account.password_input").type("opensesame");
  dynamic_cast<EditBox&>(guest.hand().require("main.account.account_input")).setText("Mouse");
  guest.tap("That is me").wait("Nobody called Mouse has played here yet.");
  EXPECT_FALSE(guest.shows("To play with it again")) << "Owl hasn't played here, either";
  // With no known name to go back to, the typed one stays. In the test of the second start the
  // field returned to the name that had played there.
  guest.tap("Check the name").run(1);
  EXPECT_EQ(guest.text("main.account.account_input"), "Mouse");
}

/// Every server counts its players from the same number.
TEST_F(TwoStarts, NotesAboutAPlayerBelongToTheServer) {
  const LogCatcher catcher;
  std::string role;
  // Starts a client, brings it to the home screen and hands over the notes while it is still
  // running. The client is gone when this returns, so the next call reads what was really stored.
  // The role is kept for the old form of the key further down.
  const auto enter = [&role](const TestOptions& where, const std::function<void(LocalStorage)>& look) {
    TestClient client({}, where);
    // Runs for a fixed time instead of waiting for a view, because the first visit to a server
    // shows the login and a later one may greet the player at once.
    client.run(2);
    if (client.shows("That is me")) client.tap("That is me");
    client.tap("Raise the curtain").wait("homeView");
    role = client.client().roleId();
    look(notesOf(client.client()));
  };
  TestOptions away = options;
  // A database of its own, so that this server counts from the start as well and gives its first
  // player the same role as the one at home.
  away.serverFile = folder + "/away.db";
  away.address = "http://away";
  enter(options, [](LocalStorage notes) { notes.set("Hint", true); });
  enter(away, [](LocalStorage notes) {
    EXPECT_FALSE(notes.boolean("Hint"));
    notes.set("HintThere", true);
  });
  enter(options, [](const LocalStorage& notes) {
    EXPECT_TRUE(notes.boolean("Hint"));
    EXPECT_FALSE(notes.boolean("HintThere"));
  });
  enter(away, [](const LocalStorage& notes) { EXPECT_TRUE(notes.boolean("HintThere")); });

  // Earlier programs kept all notes like those at home.
  std::filesystem::remove(options.storageFile);
  // The old form puts the role straight in front of the note's name, with nothing about the
  // server.
  LocalStorage(options.storageFile).set(role + "Hint", true);
  for (const char* address : {"http://away", "http://moved"}) {
    away.address = address;
    enter(away, [&](LocalStorage notes) {
      EXPECT_TRUE(notes.boolean("Hint"));
      EXPECT_EQ(notes.boolean("HintThere"), away.address == "http://moved");
      notes.set("HintThere", true);
    });
  }
  // The old note counts at home too, but what was noted at the other server since then must not
  // show up here.
  enter(options, [](const LocalStorage& notes) {
    EXPECT_TRUE(notes.boolean("Hint"));
    EXPECT_FALSE(notes.boolean("HintThere"));
  });
}

/// The server goes on with an older backup that doesn't have this player.
TEST_F(TwoStarts, APlayerWhomTheServerHasLostIsAskedBeforeTheAccountIsMadeAnew) {
  const LogCatcher catcher;
  options.web = askForPasswords;
  const auto logIn = [](TestClient& client) {
    client.wait("loginView").tap("main.account.password_input").type("opensesame").tap("That is me");
  };
  {
    TestClient client({}, options);
    logIn(client);
    client.tap("Raise the curtain").wait("homeView");
  }
  // Takes everything whose name begins like the database, because SQLite may keep companions such
  // as server.db-wal beside it. The settings stay, so the client remembers a player whom the
  // server no longer knows. The first client had to be closed before.
  for (const std::string& file : listFolder(folder))
    if (file.starts_with("server.db")) std::filesystem::remove(folder + "/" + file);
  TestClient again({}, options);
  logIn(again);
  again.wait("has played here yet.").tap("Begin anew").wait("Raise the curtain");
}

TEST_F(TwoStarts, SecretsAreNeitherLoggedNorStored) {
  // Stands before the client and outlives it, so what is logged while the client closes is
  // searched too.
  LogCatcher catcher;
  options.web = askForPasswords;
  std::string ticket;
  {
    TestClient client({}, options);
    // The first tap sends no password, so the client has to ask for it. That message is logged and
    // shown like others and must not carry a secret either.
    client.wait("loginView").tap("That is me").wait("Tell us your password");
    client.tap("main.account.password_input").type("opensesame").tap("That is me").wait("Raise the curtain");
    // Fetched inside the block because the login system goes away with the client. The searches
    // come after the block, when the files have got all that the client writes while closing.
    ticket = client.client().get<LoginSystem>().getTicket();
  }
  EXPECT_EQ(catcher.log.find("opensesame"), std::string::npos);
  // An empty ticket would be found at position 0, so this fails rather than passes when there was
  // no ticket to look for.
  EXPECT_EQ(catcher.log.find(ticket), std::string::npos);
  for (const std::string& file : listFolder(folder)) {
    const std::string content = readFile(folder + "/" + file).value_or("");
    EXPECT_EQ(content.find("opensesame"), std::string::npos) << file;
    EXPECT_EQ(content.find(ticket), std::string::npos) << file;
  }
}

// The answer to the login joins a valid ticket of one account with the number of another. The
// server must go by the ticket, and so refuse a role that belongs to the other account.
TEST(Login, NobodyCanEnterWithTheRoleOfSomebodyElse) {
  const LogCatcher catcher;
  std::string uid;
  TestOptions options = notLoggedIn();
  // Stays null until the owner's account exists. Till then the callback lets all requests through,
  // and it couldn't reach the accounts without a client anyway.
  TestClient* playing = nullptr;
  // The answer to the login names another account.
  options.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (!playing || request.url.find("/login") == std::string::npos) return {};
    const auto own = playing->accounts().loginOnDevice("thief");
    return httpAnswer(writeJson(Value::map(
        {{"ticket", own->ticket}, {"uid", uid}, {"sec_list", parseJson(R"([{"sec": 1, "ip": "local"}])").value}})));
  };
  TestClient client({}, options);
  uid = std::to_string(client.accounts().loginOnDevice("owner")->id);
  playing = &client;
  client.wait("Good evening, owner").tap("Raise the curtain").wait("does not answer");
  // A role is the account's number and the server's, joined by an underscore. Nothing may have
  // been made for the owner, not even an empty player.
  EXPECT_EQ(client.server().player(uid + "_1"), nullptr);
}

// The first login names an opening three seconds away. The player waits 3.2 seconds, so the
// opening has passed when he logs out, and the repetition that it calls for must be dropped.
TEST(Login, AfterALogoutTheLoginIsNotRepeatedWhenAServerOpens) {
  TestClient* waiting = nullptr;
  std::vector<std::string> asked;
  TestOptions options = notLoggedIn();
  options.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (!waiting || request.url.find("/login") == std::string::npos) return {};
    asked.push_back(request.body);
    // The opening is told in seconds, while the clock gives milliseconds.
    const std::int64_t opening = waiting->clock().wallMillis() / 1000 + 3;
    return httpAnswer(writeJson(Value::map({{"ticket", "t"}, {"uid", "1"}, {"nextOpenServerTs", opening}})));
  };
  TestClient client({}, options);
  waiting = &client;
  client.tap("That is me").wait("Somebody else").run(3.2).tap("Somebody else").wait("Who holds the sticks?").run(15);
  // Covers both sides: nothing was asked again before the logout, and nothing in the 15 seconds
  // after it.
  EXPECT_EQ(asked.size(), 1u);
}

TEST(Login, TheLoginIsNotRepeatedWhileThePlayerEntersAServer) {
  TestClient* waiting = nullptr;
  int asked = 0;
  TestOptions options = notLoggedIn();
  options.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (!waiting || request.url.find("/login") == std::string::npos) return {};
    // The first login names an opening four seconds ahead. Any further one names none, so a
    // repetition would show up in the count without causing more of them.
    const std::int64_t opening = ++asked == 1 ? waiting->clock().wallMillis() / 1000 + 4 : 0;
    const auto own = waiting->accounts().loginOnDevice("owner");
    return httpAnswer(writeJson(Value::map({{"ticket", own->ticket},
                                            {"uid", std::to_string(own->id)},
                                            {"nextOpenServerTs", opening},
                                            {"sec_list", parseJson(R"([{"sec": 1, "ip": "local"}])").value}})));
  };
  TestClient client({}, options);
  waiting = &client;
  client.tap("That is me").wait("Raise the curtain").run(1);
  // The server's answer takes longer than the client usually waits before it asks again.
  client.setDelay(150);
  client.hand().tap(client.hand().require("Raise the curtain").worldBounds().center());
  // The opening falls into this time, while the entry is still waiting for its answer. A login now
  // would replace the ticket with which the player is entering.
  client.run(15);
  EXPECT_EQ(asked, 1);
  EXPECT_FALSE(client.shows("Raise the curtain"));
  // The entry must still be alive after the long silence: without a further tap it leads to the
  // home screen.
  client.setDelay(0);
  client.wait("homeView");
}

TEST(Login, ADeviceClockThatIsAheadDoesNotHideANewServer) {
  TestClient* waiting = nullptr;
  int asked = 0;
  TestOptions options = notLoggedIn();
  // The first two logins are answered with an opening but no server. The third goes through to the
  // real one, which has a server. Requests other than logins aren't counted, as the counter stands
  // last in the condition.
  options.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (!waiting || request.url.find("/login") == std::string::npos || ++asked > 2) return {};
    // The opening time, computed from this device's clock.
    const std::int64_t opening = waiting->clock().wallMillis() / 1000 - 10;
    return httpAnswer(writeJson(Value::map({{"ticket", "t"}, {"uid", "1"}, {"nextOpenServerTs", opening}})));
  };
  TestClient client({}, options);
  waiting = &client;
  client.tap("That is me").wait("Opens").run(65);
  EXPECT_EQ(asked, 3);
  client.tap("Raise the curtain").wait("homeView");
}

/// The login that is repeated when the next server should open fails. The servers that are known can still be entered.
TEST(Login, AFailedRepetitionOfTheLoginLogsNobodyOut) {
  // With a theatre in the first answer the player can enter despite the failure. Without one he
  // has to wait for a third login that brings the list.
  for (const bool hasTheatre : {true, false}) {
    TestClient* waiting = nullptr;
    int asked = 0;
    TestOptions options = notLoggedIn();
    options.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
      // The first login is answered below with an opening in three seconds, the second fails with
      // 503, and from the third on the server's usual answer comes.
      if (!waiting || request.url.find("/login") == std::string::npos || ++asked > 2) return {};
      if (asked == 2) return httpAnswer("", 503);
      const auto own = waiting->accounts().loginOnDevice("owner");
      Value answer = Value::map({{"ticket", own->ticket},
                                 {"uid", std::to_string(own->id)},
                                 {"nextOpenServerTs", waiting->clock().wallMillis() / 1000 + 3}});
      if (hasTheatre) answer.set("sec_list", parseJson(R"([{"sec": 1, "ip": "local"}])").value);
      return httpAnswer(writeJson(answer));
    };
    TestClient client({}, options);
    waiting = &client;
    client.tap("That is me").wait("Somebody else").run(20);
    // The repetition has been tried and has failed, and the next try is still to come. The screen
    // must not have gone back to the login meanwhile.
    EXPECT_EQ(asked, 2);
    EXPECT_TRUE(client.shows("Raise the curtain"));
    // Gives the third login time to come by itself. It is the first to list a server here.
    if (!hasTheatre) client.run(30);
    client.tap("Raise the curtain").wait("homeView");
  }
}

/// The player has a role only on the second server, so he must not land on the first one.
TEST(Login, RemembersTheChosenServer) {
  TestOptions options = notLoggedIn();
  options.web = [](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/login") == std::string::npos) return {};
    return httpAnswer(R"({"ticket": "t", "uid": "1", "sec_list": [{"sec": 1, "ip": "local", "name": "The Old House"},
                                                                 {"sec": 2, "ip": "local", "name": "The New House"}]})");
  };
  TestClient client({}, options);
  // The player chooses the second house but doesn't enter it, so the choice alone has to be
  // stored. The first house is what the client shows without a choice.
  client.tap("That is me").wait("The Old House").tap("main.server.server_btn").tap("The New House").run(1);
  client.client().reboot();
  client.run(1).wait("Raise the curtain");
  EXPECT_TRUE(client.shows("The New House"));
}

TEST(Login, AfterSeveralFailuresNobodyCanEnterForSomeSeconds) {
  const LogCatcher catcher;
  TestClient client({}, notLoggedIn());
  client.tap("That is me").wait("Raise the curtain");
  client.setReachable(false);
  // Each try ends with the message, and four seconds lie between it and the next tap. Four
  // failures in a row are enough to start the pause.
  for (int i = 0; i < 4; ++i) client.tap("Raise the curtain").wait("does not answer").run(4);
  client.setReachable(true);
  // The server can be reached again, and still the client holds the fifth try back. The text fits
  // any remaining time below ten seconds.
  client.tap("Raise the curtain").wait("Try again in 0:0").run(8);
  client.tap("Raise the curtain").wait("homeView");
}

TEST(Login, ChangesOfThePlayersDataWhileTheGameLoadsAreKept) {
  TestClient client({}, notLoggedIn());
  // The first visit makes the player, so that the second one loads data which already exist.
  client.tap("That is me").tap("Raise the curtain").wait("homeView").run(2);
  client.client().reboot();
  client.run(2).wait("Raise the curtain").run(1);
  client.hand().tap(client.hand().require("Raise the curtain").worldBounds().center());
  // Steps frame by frame to stop at the very moment when the loading screen appears. A wait for
  // the home screen would miss it. The limit of 300 frames keeps the loop from running on if that
  // view doesn't come.
  for (int frame = 0; frame < 300 && client.viewName() != "loadingView"; ++frame) client.step();
  // One item grows and another disappears after the player's data were asked for but before the
  // game is ready. Adding returns the new amount, with which the bag is compared below.
  const double gold = client.player().add("player.bag.IR_Gold.count", 777);
  client.player().remove("player.bag.IM_Cocoa2");
  client.wait("homeView").run(2);
  const Bag& bag = client.client().world().get<Bag>();
  EXPECT_EQ(static_cast<double>(bag.count("IR_Gold")), gold);
  EXPECT_EQ(bag.count("IM_Cocoa2"), 0);
}

TEST(Login, AnExpiredTicketIsReplaced) {
  TestClient client({}, notLoggedIn());
  client.tap("That is me").wait("Raise the curtain").run(1);
  // 31 days in one step, between the login that brought the ticket and the entry that uses it.
  client.clock().advance(31.0 * 86400);
  client.tap("Raise the curtain").run(20);
  // It is enough if the player gets in with one more tap. The client may go on by itself once the
  // ticket is replaced, or show the button again.
  if (client.viewName() != "homeView") client.tap("Raise the curtain").wait("homeView");
}

TEST_F(TwoStarts, AnotherVersionOfTheDataIsOfferedUntilItWasTried) {
  options.assetVersion = 7;
  options.web = [](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/login") == std::string::npos) return {};
    // The server entry wants version 8 while the client has 7. The answer to the version request
    // offers no update, so there is nothing that could really be fetched.
    return httpAnswer(R"({"ticket": "t", "uid": "1", "sec_list": [{"sec": 1, "ip": "local", "version": 8}]})");
  };
  {
    TestClient client({}, options);
    client.tap("That is me").wait("Raise the curtain");
    for (int times = 0; times < 2; ++times)
      client.tap("Raise the curtain").wait("Shall we fetch it").tap("main.close_btn").run(1);
    // Closing the question twice didn't count as a try, so it is asked again. Agreeing does count,
    // and the next tap tells that the version wasn't found instead of asking once more.
    client.tap("Raise the curtain").wait("Shall we fetch it").tap("main.ok_btn").run(1);
    client.tap("Raise the curtain").wait("nobody could find");
  }
  // The failed try was noted for the first server. Another address with the same settings must
  // make the offer anew.
  options.address = "http://away";
  TestClient(NewPlayer(), options).tap("That is me").tap("Raise the curtain").wait("Shall we fetch it");
}

TEST(Login, AChannelCanHideTheLogoAndAddItsApproval) {
  TestOptions options = notLoggedIn();
  options.web = [](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/login") == std::string::npos) return {};
    return httpAnswer(R"({"ticket": "t", "uid": "1", "channel": {"logo": {"show": false},
                        "approval": {"show": true, "content": {"1": "Licence 7", "4": "Play in moderation."}}}})");
  };
  TestClient client({}, options);
  // The logo is on the screen until the login is answered, because the channel's wishes come with
  // that answer.
  client.wait("Lampside").tap("That is me").wait("Play in moderation.");
  EXPECT_FALSE(client.shows("Lampside"));
}

TEST_F(TwoStarts, AChannelsLogoIsFetchedOnceAndStaysInItsFolder) {
  const LogCatcher catcher;
  std::string address = "http://channel/img/logo.png?ver=3";
  int asked = 0;
  options.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
    // Counts the requests for the logo and answers with something that is no picture, so that the
    // client also has to cope with a file it can't show.
    if (request.url.find("channel") != std::string::npos) return ++asked, httpAnswer("no picture at all");
    if (request.url.find("/login") == std::string::npos) return {};
    return httpAnswer(writeJson(
        Value::map({{"ticket", "t"},
                    {"uid", "1"},
                    {"channel", Value::map({{"logo", Value::map({{"show", false}, {"content", address}})}})}})));
  };
  TestClient(NewPlayer(), options).tap("That is me").wait("No theatre").run(1);
  EXPECT_EQ(asked, 1);
  // The part from the question mark on belongs to the request and not to the name.
  EXPECT_EQ(fileNameOf(address), "logo.png");
  // These addresses end in a step up, in nothing, or in a name with an encoded slash. An empty
  // result means that there is no name to store under, so no file can end up in another folder.
  for (const char* odd : {"http://channel/..", "http://channel/", "http://channel/a%2Fb", ""})
    EXPECT_EQ(fileNameOf(odd), "") << odd;
}

/// No player was asked for the room that stories and pictures take.
TEST_F(TwoStarts, NoServerFillsTheDiskUnasked) {
  const LogCatcher catcher;
  // 4 MiB, so the 16 files that are stored below come to 64 MiB.
  const std::string large(4u << 20, 'x');
  options.web = [&](const HttpRequest& request) -> std::optional<HttpAnswer> {
    return request.url == "http://web/large" ? std::optional(httpAnswer(large)) : std::nullopt;
  };
  TestClient client({}, options);
  int stored = 0, refused = 0;
  // Sends no size along. The two counters are raised from the callbacks, which run later while the
  // client steps, so they must be read after a run.
  const auto fetch = [&](const std::string& name, const std::string& hash = {}) {
    client.client().get<Downloader>().add({.url = "http://web/large",
                                           .name = name,
                                           .sha256 = hash,
                                           .done = [&](const std::string&) { ++stored; },
                                           .failed = [&](const std::string&) { ++refused; }});
  };
  // The hash is right, and the file is refused nevertheless: it is announced with a hash but
  // without a size, and what arrives is larger than that.
  fetch("announced-as-empty", sha256(large));
  for (const char* game : {"first", "second"}) {
    for (int file = 0; file < 30; ++file) fetch("stories/" + std::string(game) + std::to_string(file));
    client.run(2);
    // The first game stores 16 of 30 files. The second stores none, because what lies in the
    // folder from before the reboot counts as well.
    EXPECT_EQ(stored, 16) << game;
    client.client().reboot();
    client.run(1);
  }
  // One file announced as empty, 30 - 16 = 14 of the first game, and all 30 of the second.
  EXPECT_EQ(refused, 1 + 14 + 30);
  // This name is taken already, so the new file replaces the old one and the total stays at 64
  // MiB.
  fetch("stories/first0");
  client.run(1);
  EXPECT_EQ(stored, 17) << "a new version of a file takes no more room";
  // The other tests leave their small files behind for the next one to clear. These are too large
  // for that.
  std::filesystem::remove_all(folder);
}

TEST_F(TwoStarts, PicturesOfEarlierPostersMakeRoomForNewOnes) {
  TestClient(NewPlayer(), options).tap("That is me").tap("Raise the curtain").wait("homeView");
  std::filesystem::create_directories(downloads + "/posters");
  for (const char* picture : {"june.png", "july.png"})
    std::filesystem::copy_file(dataPath("art/grain.png"), downloads + "/posters/" + picture);
  // Made before the client, which thus reads the changed table. The address ends in july.png once
  // its query is cut off, and this is one of the two files that were just put there.
  const ChangedFields july("Poster", "Poster_Opening", "Url", "http://web/july.png?week=1");
  TestClient client({}, options);
  client.tap("Raise the curtain").wait("posterView");
  EXPECT_TRUE(client.hand().require("main.picture").shown());
  // The picture in use stays and June's is removed. No answer is prepared for the address, so the
  // picture that is shown must be the one on the disk.
  EXPECT_EQ(listFolder(downloads + "/posters"), std::vector<std::string>{"july.png"});
}

/// The server offers newer data: one file that has changed, and one that has not.
struct Update : TwoStarts {
  Update() {
    options.assetVersion = 7;
    // Reads the members at each request, so a test may change the version, the name or the
    // contents while a client is running. The list of files goes by what is announced, the fetched
    // files by what is served, and a difference between the two plays a damaged download.
    options.web = [this](const HttpRequest& request) -> std::optional<HttpAnswer> {
      const std::string same = readFile(dataPath("config/base/WordFilter.json")).value();
      // Size and hash are worked out from the content, so an entry fits its file unless a test
      // changes what is served.
      const auto entry = [](const std::string& name, const std::string& content) {
        return Value::map({{"name", name}, {"size", static_cast<int>(content.size())}, {"sha256", sha256(content)}});
      };
      Value files = Value::list({entry("edition", *readFile(dataPath("edition"))),
                                 entry("config/base/WordFilter.json", same), entry(name, wanted)});
      // They share the content of the changed file, since one answer is served for all addresses
      // below /new/.
      for (int more = 0; more < smallFiles; ++more) files.push(entry("art/" + std::to_string(more) + ".json", wanted));
      if (request.url.find("/version") != std::string::npos)
        return httpAnswer(
            writeJson(Value::map({{"data", Value::map({{"webApiRoot", "http://local"},
                                                       {"password", false},
                                                       {"update", Value::map({{"version", version},
                                                                              {"edition", kEdition},
                                                                              {"force", force},
                                                                              {"address", "http://local/new"},
                                                                              {"files", files}})}})}})));
      if (request.url.find("/new/") == std::string::npos) return {};
      // Notes the files alone. Requests for the version or the login don't get this far.
      asked.push_back(request.url);
      return httpAnswer(served);
    };
  }
  /// Puts a set of data on the device, as if it had been fetched before.
  void put(int version, int edition = kEdition) const {
    const std::string set = downloads + "/assets/" + std::to_string(version);
    std::filesystem::create_directories(set);
    // These two small files are enough for a set to be chosen. There is no file of sums, so such a
    // set would not pass requireIntact. The parameter hides the member of the same name.
    writeFile(set + "/version", std::to_string(version));
    writeFile(set + "/edition", std::to_string(edition));
  }
  // The changed file, the content that the server announces for it, and the content that it then sends.
  std::string name = "text/en/news.json", wanted = "new", served = wanted;
  // The version of the newer data, and how many small files it has besides.
  int version = 8, smallFiles = 0;
  // Whether nobody can play without the newer data.
  bool force = false;
  // The addresses of the files that were fetched.
  std::vector<std::string> asked;
};

// Three files are listed, but just the changed one may be requested. The other two equal the
// shipped ones, and the new set must contain them nevertheless.
TEST_F(Update, FetchesOnlyChangedFilesAndCountsOnceItIsWhole) {
  TestClient client({}, options);
  client.wait("New scenery").tap("Fetch it").run(1);
  EXPECT_EQ(asked, std::vector<std::string>{"http://local/new/text/en/news.json"});
  // Looks for a set newer than version 7. Asked for one newer than 8, the same call finds nothing
  // at the end of the test.
  const std::string set = newestAssets(downloads, 7);
  ASSERT_EQ(set, downloads + "/assets/8");
  EXPECT_EQ(readFile(set + "/text/en/news.json"), "new");
  EXPECT_EQ(readFile(set + "/config/base/WordFilter.json"), readFile(dataPath("config/base/WordFilter.json")));
  EXPECT_EQ(newestAssets(downloads, 8), "");
}

TEST_F(Update, IsWholeAlsoWithNotesThatItsHostsGameHasMadeThere) {
  // The program keeps notes under these two names within a set. Here the server offers files with
  // the same names, and the note that is written afterwards must not be taken for damage.
  for (const char* note : {"sums", "starts"}) {
    name = note;
    TestClient(NewPlayer(), options).wait("New scenery").tap("Fetch it").run(1);
    const std::string set = newestAssets(downloads, 7);
    noteUnfinishedStarts(set, 1);
    EXPECT_NO_THROW(requireIntact(set)) << note;
    // The next round needs a version that isn't on the device yet, or nothing would be offered.
    ++version;
  }
}

TEST_F(Update, IsNotOfferedWhenOneNameStandsThereTwice) {
  // The list begins with an entry of this name already, and the second one announces other
  // content. The whole offer is dropped, and the player goes on to the login as if there were
  // none.
  name = "edition";
  TestClient(NewPlayer(), options).wait("loginView");
}

TEST_F(Update, FindsAndRepairsDamagedFiles) {
  TestClient(NewPlayer(), options).wait("New scenery").tap("Fetch it").run(1);
  const std::string set = newestAssets(downloads, 7), text = set + "/text/en/news.json",
                    table = "/config/base/WordFilter.json";
  EXPECT_NO_THROW(requireIntact(set));
  // A file that is too short, one that is missing, and the loss of the sums by which files are
  // checked.
  const std::function<void()> faults[] = {[&] { writeFile(text, "ne"); }, [&] { std::filesystem::remove(set + table); },
                                          [&] { std::filesystem::remove(set + "/sums"); }};
  for (const auto& damage : faults) {
    damage();
    EXPECT_THROW(requireIntact(set), std::runtime_error);
    // Giving up a damaged set must not bar its version, for the damage is the device's and not the
    // server's. So the same version is offered again and fetched whole. An intact set that fails
    // is treated otherwise, as the next test shows.
    EXPECT_TRUE(giveUpAssets(downloads, set));
    TestClient(NewPlayer(), options).wait("New scenery").tap("Fetch it").run(1);
    EXPECT_NO_THROW(requireIntact(set));
  }
}

TEST_F(Update, DoesNotOfferASetAgainWithWhichThisProgramHasFailed) {
  // An older set that could be played, to see that nothing falls back on it later.
  put(6);
  force = true;
  TestClient(NewPlayer(), options).wait("New scenery").tap("Fetch it").run(1);
  ASSERT_EQ(assetsToPlay(downloads, 0), downloads + "/assets/8");
  // Two programs may have been started with the same set and fail together. The second finds it
  // given up already and must get the same result.
  for (const char* program : {"one", "another that was started with it"})
    EXPECT_TRUE(giveUpAssets(downloads, downloads + "/assets/8")) << program;
  EXPECT_EQ(assetsToPlay(downloads, 0), "") << "an older set isn't played in place of the program's own files";
  // Version 8 is still offered and even forced, but it is passed over, and the player gets to the
  // login with the shipped files. A higher version is a new chance and is offered below.
  TestClient(NewPlayer(), options).wait("loginView");
  version = 9;
  TestClient(NewPlayer(), options).wait("New scenery");
  version = 8;
  TestClient client(NewPlayer(), options);
  // Takes back the mark of the failure, so the same version 8 is offered again after the next
  // start.
  client.wait("loginView").client().get<GameUpdater>().forgetUnfit();
  client.client().reboot();
  client.wait("New scenery");
}

/// Tests with the real program in a process of its own.
struct UpdateAtStart : Update {
  // The real program is started with another server's address than the test client, and each
  // address has its own folder for downloads.
  UpdateAtStart() { downloads = folder + "/" + downloadsOf("http://127.0.0.1:9"); }
  void linkShippedParts(std::initializer_list<const char*> parts) const {
    put(3);
    // Lists the sum of one file alone, so the set counts as intact whatever parts are linked into
    // it. What is missing is then noticed only when the program plays with the set.
    writeFile(set + "/sums", writeJson(Value::map({{"edition", sha256(*readFile(set + "/edition"))}})));
    for (const char* part : parts) std::filesystem::create_directory_symlink(dataPath(part), set + "/" + part);
  }
  // Names the address again instead of using downloads, which gets its new value in the
  // constructor's body, after this member was initialised.
  const std::string set = folder + "/" + downloadsOf("http://127.0.0.1:9") + "/assets/3";
  // The graphics driver may leak memory, which is no fault of ours.
  const std::string home =
      "export ASAN_OPTIONS=detect_leaks=0; '" QEL_PROGRAM "' --offscreen --folder '" + folder + "'";
  const std::string line = home + " --server http://127.0.0.1:9";
  // The program stops by itself after three frames. A result of zero means that it ended well.
  int start() const { return std::system((line + " --frames 3").c_str()); }
  /// Kills the program as soon as it has begun to play with the set.
  void crash() const {
    // The program raises this number in the set's notes when it starts. The first crash waits
    // until the file says 1, and a second one in a row until it says 2.
    const std::string counted = std::to_string(unfinishedStarts(set) + 1);
    const std::string until = "while kill -0 $! && [ \"$(cat '" + set + "/starts' 2>/dev/null)\" != " + counted;
    // The loop ends when the number is there or when the program has gone. Then the program is
    // killed, and wait passes on its result, which isn't zero after a kill. If the program had
    // already ended well, the result would be zero and the check would fail.
    EXPECT_NE(std::system((line + " & " + until + " ]; do sleep 0.1; done; kill -KILL $!; wait $!").c_str()), 0);
  }
};

TEST_F(UpdateAtStart, WithoutLayoutsIsGivenUpForTheProgramsOwnFiles) {
  // The folders "asset" and "stories" are left out, so the set passes the check of its sums and
  // fails when the program needs its layouts.
  linkShippedParts({"config", "text", "art"});
  EXPECT_EQ(std::system((home + " --frames 3").c_str()), 0);
  EXPECT_TRUE(std::filesystem::exists(set + "/version")) << "the player's own game uses no files of another server";
  // The start itself must succeed: the program notices the failure, gives the set up and goes on
  // with its own files within the same call.
  EXPECT_EQ(start(), 0);
  EXPECT_EQ(readFile(downloads + "/assets/unfit"), "3");
}

TEST_F(UpdateAtStart, IsGivenUpAfterTwoCrashesInARow) {
  // All five parts are linked, so nothing is wrong with the set itself and just the crashes can
  // count against it.
  linkShippedParts({"config", "text", "art", "asset", "stories"});
  crash();
  // This start sets the count back to nothing. Otherwise the next crash would already be the
  // second.
  EXPECT_EQ(start(), 0) << "one crash, and then a start that ends well";
  crash();
  crash();
  EXPECT_TRUE(std::filesystem::exists(set + "/version")) << "two crashes are counted at the next start";
  EXPECT_EQ(start(), 0);
  EXPECT_EQ(readFile(downloads + "/assets/unfit"), "3");
}

TEST_F(Update, GoesBackToAnEarlierVersionAndRemovesOldSets) {
  for (const int version : {3, 5, 9}) put(version);
  // Without a wish of the server the highest version is played.
  EXPECT_EQ(assetsToPlay(downloads, 1), downloads + "/assets/9");
  options.assetVersion = 9;
  // The server accepts only version 8.
  force = true;
  TestClient client({}, options);
  // By now the client has cleared up. It keeps version 9, which it is playing, and 5 as the newest
  // of the others, and removes 3.
  client.wait("New scenery");
  EXPECT_FALSE(std::filesystem::exists(downloads + "/assets/3")) << "only the newest other set stays";
  EXPECT_TRUE(std::filesystem::exists(downloads + "/assets/5"));
  client.tap("Fetch it").run(1);
  EXPECT_EQ(assetsToPlay(downloads, 1), downloads + "/assets/8")
      << "the server wants version 8, though there is a newer set";
  EXPECT_EQ(assetsToPlay(downloads, 8), "") << "the program's own files have that version already";
}

TEST_F(Update, IsNotUsedWhenTheProgramHasNewerFiles) {
  // The second argument of assetsToPlay is the version of the shipped files. A set has to be newer
  // than those to be played by itself, as 12 is here beside 10.
  put(12);
  EXPECT_EQ(assetsToPlay(downloads, 10), downloads + "/assets/12");
  options.assetVersion = 12;
  TestClient client({}, options);
  auto& updater = client.client().get<GameUpdater>();
  EXPECT_TRUE(updater.hasVersion(10)) << "that version came with the program";
  EXPECT_FALSE(updater.hasVersion(11));
  updater.switchTo(12);
  EXPECT_EQ(assetsToPlay(downloads, 10), downloads + "/assets/12");
  // The shipped files are now newer than the set, and the earlier switch to 12 must not hold any
  // longer. The second call shows that it doesn't come back at the next start.
  for (int starts = 0; starts < 2; ++starts) EXPECT_EQ(assetsToPlay(downloads, 15), "");
  // The server still uses version 12.
  updater.switchTo(12);
  // This switch was made after the program got its newer files, so it counts, and the older set is
  // played because the server wants it.
  EXPECT_EQ(assetsToPlay(downloads, 15), downloads + "/assets/12");
}

TEST_F(Update, PlaysNoSetOfAnotherEdition) {
  put(3);
  put(8, kEdition - 1);
  put(9, kEdition + 1);
  // The sets 8 and 9 have higher numbers, but one is an edition too old and the other an edition
  // too new. So the choice falls on 3, and with shipped files of version 4 on none.
  EXPECT_EQ(assetsToPlay(downloads, 0), downloads + "/assets/3");
  EXPECT_EQ(assetsToPlay(downloads, 4), "");
}

TEST_F(Update, RefusesAFileWithTheWrongHash) {
  const LogCatcher catcher;
  // As long as the announced content, so the size fits and the hash alone gives the file away.
  served = "bad";
  force = true;
  TestClient client({}, options);
  client.wait("New scenery");
  // A forced update can't be put off, so there is no button for that.
  EXPECT_FALSE(client.shows("Later"));
  client.tap("Fetch it").wait("got stuck");
  EXPECT_EQ(newestAssets(downloads, 7), "");
  served = "new";
  // The file was announced properly all along, so trying again is enough once the server sends the
  // right content.
  client.tap("Try again").run(1);
  EXPECT_NE(newestAssets(downloads, 7), "");
}

TEST_F(Update, FetchesSeveralFilesAtATimeAndOneByOneAfterARefusal) {
  const LogCatcher catcher;
  smallFiles = 60;
  int refusals = 0;
  // The old callback is copied into the new one before it is replaced. A reference would lead the
  // callback to itself without end.
  options.web = [&, whole = options.web](const HttpRequest& request) {
    // Of the sixty names six end like this: 0, 10, 20, 30, 40 and 50. The first three requests for
    // them are refused while the counter lasts.
    const bool refuses = refusals > 0 && request.url.ends_with("0.json");
    return refuses ? --refusals, httpAnswer("", 503) : whole(request);
  };
  for (const int crowd : {0, 3}) {
    // Removes the set of the first round, so that version 8 is offered again. The round with
    // refusals gets more time, as files then come one by one and after pauses.
    std::filesystem::remove_all(downloads + "/assets");
    refusals = crowd;
    TestClient client({}, options);
    client.wait("New scenery").tap("Fetch it").run(crowd ? 8 : 1);
    EXPECT_EQ(newestAssets(downloads, 7), downloads + "/assets/8") << crowd;
  }
}

TEST_F(Update, TriesAFailedFileAgainByItself) {
  const LogCatcher catcher;
  served = "bad";
  TestClient client({}, options);
  // Long enough for at least one bad try, and short enough that the client hasn't given up yet.
  // Nothing is tapped afterwards, so the file must be asked for again without the player.
  client.wait("New scenery").tap("Fetch it").run(1.5);
  served = "new";
  client.run(3);
  EXPECT_NE(newestAssets(downloads, 7), "");
}

TEST_F(Update, ContinuesABrokenDownloadAndStartsOverWhenTheHashIsWrong) {
  const LogCatcher catcher;
  // Each body is all that there is of the file by then, beginning with what the client already
  // had. The first two bring the same letter, the third one more, the fourth is a refusal whose
  // text doesn't belong to the file, and the fifth ends well but with the wrong letter.
  const std::vector<HttpAnswer> came = {httpAnswer("n", 0), httpAnswer("n", 0), httpAnswer("ne", 0),
                                        httpAnswer("Come back later", 503), httpAnswer("net")};
  std::vector<std::string> known;
  options.web = [&, whole = options.web](const HttpRequest& request) {
    if (request.url.find("/new/") == std::string::npos) return whole(request);
    known.push_back(request.part);
    return known.size() <= came.size() ? came[known.size() - 1] : whole(request);
  };
  TestClient client({}, options);
  client.wait("New scenery").tap("Fetch it").run(8);
  // What the client said it had at each request. The refusal leaves "ne" as it was. "net" has the
  // right length but the wrong hash, so it is thrown away and the sixth request begins with
  // nothing.
  EXPECT_EQ(known, (std::vector<std::string>{"", "n", "n", "ne", "ne", ""}));
  EXPECT_NE(newestAssets(downloads, 7), "");
}

TEST_F(Update, GoesOnAsLongAsEachTryBringsSomething) {
  const LogCatcher catcher;
  // Both are changed together, so the announced hash fits the 40 letters that are sent.
  wanted = served = std::string(40, 'b');
  int tries = 0;
  options.web = [&, whole = options.web](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("/new/") == std::string::npos) return whole(request);
    // Each fourth try brings nothing and the others one letter more. That is 39 letters after 52
    // tries, and the last comes with the 53rd. A limit on all tries together would end the
    // download long before that, so failures may count only until something arrives.
    if (++tries % 4 == 0) return httpAnswer("", 0);
    const std::string there = served.substr(0, request.part.size() + 1);
    // The callback may be empty, so it is tested first. It gets the bytes that are there,
    // including the earlier part, and the size of the whole file.
    if (request.progress) request.progress(there.size(), served.size());
    return there == served ? httpAnswer(there) : httpAnswer(there, 0);
  };
  TestClient client({}, options);
  client.wait("New scenery").tap("Fetch it").run(30);
  EXPECT_FALSE(client.shows("got stuck"));
  EXPECT_NE(newestAssets(downloads, 7), "");
}

TEST_F(Update, SaysWhenItCannotBeStored) {
  const LogCatcher catcher;
  TestClient client({}, options);
  client.wait("New scenery").run(1);
  // Put a file where the update needs a folder.
  std::filesystem::create_directories(downloads + "/assets/8");
  // The client may have made this folder already, and a file can't be written in the place of a
  // folder.
  std::filesystem::remove_all(downloads + "/assets/8/text");
  writeFile(downloads + "/assets/8/text", "");
  client.tap("Fetch it").wait("There is no room backstage");
}

TEST_F(Update, NeverWritesOutsideItsFolder) {
  const LogCatcher catcher;
  // From assets/8 three steps up lead out of the downloads folder. Content and hash fit, so the
  // name is the one reason to refuse the file.
  name = "../../../outside.json";
  TestClient client({}, options);
  // The update isn't forced, so the player can put it off after the failure and still gets to the
  // login.
  client.tap("Fetch it").wait("got stuck").tap("Later").wait("loginView");
  EXPECT_FALSE(std::filesystem::exists(std::filesystem::path(downloads) / "assets/8" / name));
}

}  // namespace
}  // namespace qel
