// Measures how many players one server can serve on one processor core. Every second player is at level 30. Each player
// does something every 5 to 15 seconds: fights, heroes, arena, chat, rankings, friends, and the club, where each
// donation is sent to twenty members.
//
//   bench-crowd [PEOPLE [SECONDS]]     5000 people, 40 seconds
#include <sched.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/net/GameLink.h"
#include "engine/net/SocketNetwork.h"
#include "engine/net/SocketServer.h"
#include "protocol/Frame.h"
#include "protocol/arena.h"
#include "protocol/chat.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "protocol/friends.h"
#include "protocol/rank.h"
#include "protocol/stage.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "server/core/Goods.h"
#include "server/core/LocalServer.h"

using namespace qel;
using namespace protocol;

namespace {

/// What a player needs to log in: the role id, and the text of the ticket.
struct Ticket {
  // The role id names the player in requests, and the text proves the login when the link opens.
  std::string role, text;
};

/// Lets this process run only on the cores from `first` to `last`.
void runOnCores(int first, int last) {
  // CPU_SET adds to the set, so it has to be emptied first. Processes forked later inherit the
  // choice of cores.
  cpu_set_t cores;
  CPU_ZERO(&cores);
  for (int core = first; core <= last; ++core) CPU_SET(core, &cores);
  sched_setaffinity(0, sizeof cores, &cores);
}

/// Gives a player the level, heroes and items that people have after a few days.
Answer advancePlayer(Request request) {
  // The handler writes straight into the player's data instead of playing through the game, which
  // makes thousands of advanced players cheap to create.
  PlayerData& player = request.player;
  player.set("player.level", 30);
  for (const char* hero : {"H002", "H014", "H009", "H011", "H015", "H026"})
    player.set(develop::heroPath(hero), Value::map({{"level", 28}, {"star", 2}, {"quality", 30}}));
  // Marks the points as passed, from M01P01 to M03P08: three maps with eight points each.
  for (const char* map : {"M01", "M02", "M03"})
    for (int i = 1; i <= 8; ++i)
      player.set(stage::pointPath(map, map + std::string("P0") + std::to_string(i), "isPass"), true);
  give(player, Amounts{{"IM_CocoaExp", 500}, {"IR_Power", 200}, {"IM_GoldDraw", 20}});
  return {};
}

/// Each twenty of these players share a club: the first one founds it, the others join. `club` is the id of the latest
/// club.
void enterClub(GameServer& server, const std::string& role, int number, std::string& club) {
  // Numbers 0 to 19 form the first club, 20 to 39 the second. Joiners use the id that the latest
  // founder left in `club`, so the calls must come in rising order of `number`.
  if (number % 20 > 0) return void(server.request(role, club::kApplyEnterClub, Value::map({{"clubId", club}})));
  const Value founding = Value::map({{"name", "Row " + std::to_string(number / 20)}, {"icon", "clubIcon1"}});
  club = server.request(role, club::kCreateClubFree, founding)["data"]["club"]["clubId"].text();
}

std::vector<Ticket> createPlayers(ConfigReader& config, const Strings& strings, const std::string& file, int people) {
  // An opcode of this program's own. Only the server in createPlayers() gets a handler for it, not
  // the one in serve().
  constexpr int kAdvancePlayer = 59999;
  SystemClock clock;
  // This server lives only until the function returns. The players stay in `file`, which serve()
  // opens in another process afterwards.
  LocalServer server(clock, config, strings, {.dataFile = file, .passwordCost = 4});
  server.game().handle(kAdvancePlayer, advancePlayer);
  std::vector<Ticket> tickets;
  std::string club;
  for (int i = 0; i < people; ++i) {
    const auto login = *server.accounts().login("guest" + std::to_string(i), "owl");
    // The role id is the account's id with "_1" behind it: account 17 plays as "17_1".
    tickets.push_back({std::to_string(login.id) + "_1", login.ticket});
    server.game().request(tickets.back().role, kRequestPlayerInfo);
    // People with an even index are advanced and join clubs. Halving the index numbers them
    // without gaps, so indexes 0, 40 and 80 found clubs.
    if (i % 2 == 0) {
      server.game().request(tickets.back().role, kAdvancePlayer);
      // Has to follow kAdvancePlayer, so that the six added heroes are there when the team is set
      // up.
      server.game().request(tickets.back().role, arena::kAutoEmbattleTeam);
      enterClub(server.game(), tickets.back().role, i / 2, club);
    }
    // No server loop runs here, so the server gets its turn by hand after every hundredth player,
    // beginning with the first.
    if (i % 100 == 0) server.poll();
  }
  return tickets;
}

/// Runs the server. It writes its port to the pipe `told`.
[[noreturn]] void serve(ConfigReader& config, const Strings& strings, const std::string& file, int told) {
  SystemClock clock;
  LocalServer server(clock, config, strings, {.dataFile = file});
  // Port 0 lets the system pick a free port, so the real number is known only after this line.
  SocketServer sockets(server, "127.0.0.1", 0);
  const int port = sockets.port();
  // The port goes out as the raw bytes of an int, which main() reads with the same size. The
  // socket exists by then, so no player connects too early.
  if (write(told, &port, sizeof port) != sizeof port) std::abort();
  while (true) {
    server.poll();
    sockets.serve(std::chrono::milliseconds(5));
  }
}

/// Processor seconds of a process so far, and the memory that it holds in MB.
std::pair<double, double> usageOf(pid_t process) {
  std::ifstream stat("/proc/" + std::to_string(process) + "/stat");
  std::string text;
  std::getline(stat, text);
  // The program's name stands in parentheses and may itself contain spaces or a ')'. Reading
  // therefore starts two characters after the last ')', which is where field 3 begins.
  std::istringstream rest(text.substr(text.rfind(')') + 2));
  double ticks = 0, pages = 0;
  for (int field = 3; rest >> text; ++field) {
    // Fields 14 and 15 are the ticks spent in the program and in the kernel on its behalf;
    // together they are its processor time.
    if (field == 14 || field == 15) ticks += std::stod(text);
    // Field 24 counts the pages that are in memory now, not all that were reserved.
    if (field == 24) pages = std::stod(text);
  }
  // Takes a page as 4096 bytes: 25,000 pages are 102.4 MB. At 100 ticks a second, 1234 ticks are
  // 12.34 seconds.
  return {ticks / static_cast<double>(sysconf(_SC_CLK_TCK)), pages * 4096 / 1e6};
}

// One simulated player with a connection of its own. Callbacks keep references to it while an
// answer is awaited, so it must not move in memory.
struct Person {
  Person(SocketNetwork& network, const Clock& clock, const Ticket& ticket)
      : link(network, clock), role(ticket.role), ticket(ticket.text) {}
  GameLink link;
  std::string role, ticket;
  std::vector<std::string> heroes;
  // The rivals from the latest arena answer; empty until the first visit.
  Value rivals;
  // The point of map M01 to fight at next. It stays between 1 and 8.
  int nextPoint = 1;
  // `busy` is true from a request until its answer, so act() never starts something while another
  // request is under way.
  bool isLoggedIn = false, busy = false;
  // When the player does something next, in seconds of the clock.
  double actsAt = 0;
};

/// Memory that all processes of this program share. One process is the server, and each of the others plays for some of
/// the players.
struct Shared {
  // Counts over all processes; main() waits until it reaches the number of people.
  std::atomic<int> loggedIn = 0;
  // Also hands out the places in `delays`. main() sets it back to 0 when the measurement begins.
  std::atomic<std::size_t> answers = 0;
  // Milliseconds that each answer took.
  double delays[1 << 20];

  // The mapping is shared only with processes forked after this call, so main() makes it before it
  // forks the players. The array is not filled here.
  static Shared& make() {
    void* memory = mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::runtime_error("No memory to share");
    return *new (memory) Shared;
  }
  void add(double delay) {
    // Each answer takes a number of its own, so two processes never write to the same place. After
    // 1,048,576 answers the count goes on, but further delays are dropped.
    if (const std::size_t place = answers++; place < std::size(delays)) delays[place] = delay;
  }
};

// Plays for one process's share of the people on a single thread. What a player does is a request,
// and its effects on the Person come later in a callback.
class Crowd {
 public:
  Crowd(World& world, const std::vector<Ticket>& tickets, int port, Shared& shared)
      : _world(world), _port(port), _shared(shared) {
    for (const Ticket& ticket : tickets) _people.push_back(std::make_unique<Person>(_network, _clock, ticket));
  }
  /// Lets the players log in a few at a time, as after a restart; then they play for ever.
  [[noreturn]] void play() {
    std::size_t opened = 0, loggedIn = 0;
    while (loggedIn < _people.size()) {
      // Keeps at most two logins under way: with 10 people logged in, links are opened up to the
      // twelfth.
      for (; opened < _people.size() && opened < loggedIn + 2; ++opened) enter(*_people[opened]);
      poll();
      loggedIn =
          static_cast<std::size_t>(std::ranges::count_if(_people, [](const auto& one) { return one->isLoggedIn; }));
    }
    // Spreads the first actions over ten seconds; otherwise everybody would act in the same
    // moment.
    for (const auto& one : _people) one->actsAt = _clock.seconds() + 10 * chance();
    while (true) {
      for (const auto& one : _people)
        if (!one->busy && one->actsAt <= _clock.seconds()) act(*one);
      poll();
    }
  }

 private:
  // The result must stay below 1, because act() and goToTheArena() multiply it by a list's size to
  // get an index.
  double chance() { return _world.random().rand(); }
  void poll() {
    _network.poll();
    for (const auto& one : _people) one->link.poll();
    // Gives the core away between rounds. An answer may wait this long before it is noticed, which
    // is part of its measured delay.
    std::this_thread::sleep_for(std::chrono::microseconds(300));
  }
  // Sends one request and passes the answer's "data" to `done`. The delay is counted from the
  // making of the callback to its call.
  void ask(Person& one, int opcode, const Value& params, std::function<void(const Value&)> done = {}) {
    one.busy = true;
    one.link.request(opcode, encodeRequest({one.role, "dev", params}),
                     [this, &one, done = std::move(done), asked = _clock.seconds()](auto, std::string_view answer) {
                       // Must come before `done`: in fight() that callback asks again and sets
                       // `busy` anew, which a later reset would undo.
                       one.busy = false;
                       _shared.add((_clock.seconds() - asked) * 1000);
                       // The answer is parsed only if somebody wants it, which spares the players'
                       // cores.
                       if (done) done(parseJson(answer).value["data"]);
                     });
  }
  void enter(Person& one) {
    one.link.open({"127.0.0.1", _port, one.role, one.ticket});
    ask(one, kRequestPlayerInfo, Value::map(), [this, &one](const Value& data) {
      // The heroes are listed once, at login. Those recruited later are not added, so act() picks
      // among these only.
      for (const auto& [hero, state] : data["player"]["develop"]["heroes"].members()) one.heroes.emplace_back(hero);
      one.isLoggedIn = true;
      ++_shared.loggedIn;
    });
  }

  // Takes two requests: one to enter the point, one to hand in the result. Between them the battle
  // is played to its end inside the first callback.
  void fight(Person& one) {
    const std::string point = "M01P0" + std::to_string(one.nextPoint);
    ask(one, stage::kEnterStage, Value::map({{"mapId", "M01"}, {"pointId", point}}),
        [=, this, &one](const Value& data) {
          if (!data["playerData"].isMap()) {
            // The point is still locked for the player's level.
            one.nextPoint = std::max(1, one.nextPoint - 1);
            return;
          }
          // The battle is built from the answer's player data and both of its seeds, so it is the
          // battle that the server has in mind.
          BattleSession session(
              stageBattle(_world, _world.config().getRecordById("StagePoint", point), data["playerData"]),
              {data["logicSeed"].integer(), data["dataSeed"].integer()}, BattleSession::Sends::Inputs);
          // Automatic play has to be switched on before run(), since nobody else gives orders for
          // this side.
          session.simulator().input({.player = one.role, .op = BattleOp::kAuto, .on = true});
          session.simulator().run();
          ask(one, stage::kFinishStage,
              Value::map({{"mapId", "M01"},
                          {"pointId", point},
                          {"battle", data["logicSeed"]},
                          {"resultData", session.resultSummary()}}),
              [&one](const Value& won) {
                // Any star leads on to the next point, and point 8 is repeated for ever. Without a
                // star the same point comes again.
                one.nextPoint = std::min(8, one.nextPoint + (won["stars"].integer() > 0 ? 1 : 0));
              });
        });
  }
  void goToTheArena(Person& one) {
    // Both kinds of arena request end here, so each challenge also renews the rivals for the next
    // visit.
    const auto look = [&one](const Value& data) { one.rivals = data["rivals"]; };
    // The first visit only fetches the rivals; a later one challenges one of them.
    if (one.rivals.empty()) return ask(one, arena::kArenaData, Value::map(), look);
    const Value rival = one.rivals.at(static_cast<std::size_t>(chance() * static_cast<double>(one.rivals.size())));
    ask(one, arena::kChallenge, Value::map({{"rival", rival["rank"]}, {"rid", rival["rid"]}}), look);
  }
  void act(Person& one) {
    // Set before the request goes out, so the pause runs from the action and not from the answer.
    // If the answer takes longer than the pause, the next action follows at once.
    one.actsAt = _clock.seconds() + 5 + 10 * chance();
    // One roll is compared with rising limits, so the shares are the differences: 25% fights, 15%
    // skills, 10% recruiting, 15% arena, 10% chat, 15% rankings, 5% friends and 5% donations.
    const double what = chance();
    // Picked for every action, even one that needs no hero, so the player must own at least one.
    const std::string& hero = one.heroes[static_cast<std::size_t>(chance() * static_cast<double>(one.heroes.size()))];
    if (what < 0.25)
      fight(one);
    else if (what < 0.4)
      ask(one, develop::kHeroSkillQuickLvUp, Value::map({{"heroId", hero}, {"upTimes", 1}}));
    else if (what < 0.5)
      ask(one, develop::kRecruit, Value::map({{"poolId", "HeroGoldOnce"}}));
    else if (what < 0.65)
      goToTheArena(one);
    else if (what < 0.75)
      ask(one, chat::kSay,
          Value::map({{"roomType", chat::ChatRoomType::kWorld},
                      {"roomId", ""},
                      {"content", "Who sits in row " + std::to_string(static_cast<int>(chance() * 1000)) + "?"}}));
    else if (what < 0.9)
      ask(one, rank::kRankData, Value::map({{"type", 11}, {"start", 1}, {"end", 20}}));
    else if (what < 0.95)
      ask(one, chance() < 0.5 ? friends::kFindFriends : friends::kFriendList, Value::map());
    else
      ask(one, club::kDonate,
          Value::map({{"techId", "ClubTech_House"}, {"pointId", "Club_Contribute_1"}, {"donation", "ClubDonation_1"}}));
  }

  World& _world;
  int _port;
  Shared& _shared;
  SystemClock _clock;
  SocketNetwork _network;
  // Pointers keep each Person in place while the vector grows. Declared after the clock and the
  // network, the people are also destroyed before what their links refer to.
  std::vector<std::unique_ptr<Person>> _people;
};

}  // namespace

int main(int count, char** arguments) {
  const int people = count > 1 ? std::atoi(arguments[1]) : 5000;
  const double seconds = count > 2 ? std::atof(arguments[2]) : 40;
  // Every connection takes a file descriptor, and thousands exceed the usual soft limit. The
  // raised limit passes on to the forked processes.
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  ConfigReader config;
  // Loaded before the forks, the tables are there in each process without being read again.
  for (const std::string& table : config.tables()) config.getDataTable(table);
  const Strings strings;
  // The process id keeps the files of two runs apart.
  const auto folder = std::filesystem::temp_directory_path() / ("qel-crowd-" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  const std::string file = folder / "server.db";
  const std::vector<Ticket> tickets = createPlayers(config, strings, file, people);

  // With 8 cores, the server gets core 7 alone and seven player processes share cores 0 to 6. At
  // least one player process is started, even if the number of cores is unknown and given as 0.
  const int lastCore = std::max(1, static_cast<int>(std::thread::hardware_concurrency()) - 1);
  int told[2], port = 0;
  if (pipe(told) != 0) return 1;
  const pid_t server = fork();
  if (server == 0) {
    runOnCores(lastCore, lastCore);
    serve(config, strings, file, told[1]);
  }
  runOnCores(0, lastCore - 1);
  // Waits until the server has written its port.
  if (read(told[0], &port, sizeof port) != sizeof port) return 1;

  Shared& shared = Shared::make();
  std::vector<pid_t> all{server};
  for (int part = 0; part < lastCore; ++part) {
    all.push_back(fork());
    // The parent goes on forking. A child runs the rest of the body and never leaves it, because
    // play() does not return.
    if (all.back() != 0) continue;
    std::vector<Ticket> some;
    // Deals the tickets out in turn: of 7 processes, the one with `part` 2 gets tickets 2, 9, 16
    // and so on.
    for (std::size_t i = part; i < tickets.size(); i += lastCore) some.push_back(tickets[i]);
    SystemClock clock;
    // Different seeds keep the processes from making the same choices at the same time.
    GeneralRandom random(7 + part);
    World world(clock, random, config, strings);
    Crowd(world, some, port, shared).play();
  }
  const auto pass = [](double time) { std::this_thread::sleep_for(std::chrono::duration<double>(time)); };
  while (shared.loggedIn < people) pass(0.1);
  // Waits until the load is steady.
  pass(15);
  // Answers from the logins and the waiting time are forgotten, and the delays fill up from the
  // first place again.
  shared.answers = 0;
  const auto before = usageOf(server);
  pass(seconds);
  // The count can exceed the array, so no more than the array's size is copied.
  std::vector<double> delays(shared.delays, shared.delays + std::min(shared.answers.load(), std::size(shared.delays)));
  const auto after = usageOf(server);
  // None of the processes ends by itself. Waiting for each one makes sure that the server is gone
  // before its folder is removed.
  for (const pid_t one : all) kill(one, SIGKILL), waitpid(one, nullptr, 0);
  std::filesystem::remove_all(folder);

  if (delays.empty()) return 1;
  std::ranges::sort(delays);
  // The index is rounded down: of 1001 sorted delays, a share of 0.5 gives index 500.
  const auto within = [&](double share) { return delays[static_cast<std::size_t>(share * double(delays.size() - 1))]; };
  // The share of a core is processor time over real time: 12 seconds used in 40 are 30%. The
  // memory is that at the end.
  std::printf(
      "%d people: %.0f%% of a core, %.0f MB; of %zu answers half within %.1f ms, 99 of 100 within %.1f ms, all "
      "within %.0f ms\n",
      people, 100 * (after.first - before.first) / seconds, after.second, delays.size(), within(0.5), within(0.99),
      delays.back());
}
