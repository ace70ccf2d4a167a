/*
 * Runs live fights on the server and connects them with the players' clients. Messages from a
 * player go to the fight in which find() sees him, and poll() turns the time that has passed into
 * frames. begin() builds a fight from its plan, advance() steps it and sends what is new, and
 * end() sends the last frames and the result. A fight that is over stays in _running until the
 * next poll() takes it out. keepLive() and recordsOfLive() store a fight as its match and inputs
 * and play it again from them.
 */
#include "server/features/ladder/LiveFights.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "protocol/ladder.h"
#include "protocol/live.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/RTPVPBattleSession.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::live;

namespace {

const Log kLog("live");

// Frames that a fight may run in one poll. Other players wait meanwhile.
constexpr double kMostFrames = 8;
// Frames that go by before the fight begins, in which clients build their screens. Negative, because they count up to
// 0.
constexpr double kStartDelay = -60;
// How many frames are sent to clients together.
constexpr int kFramesTold = 2;

/// Gives a side the strategy by which the computer plays for it when that is needed. It is switched off.
void addStrategy(World& world, const Value& strategy, PlayerSetup& player) {
  player.ai = BattleBuilder(world).strategy(AIKind::ComboHuman, strategy["AiRules"], player, strategy);
  // LiveFight steps a strategy of its own when the computer has to play, so this one must stay
  // off.
  player.ai.enabled = false;
}

/// True once in `pause` milliseconds, also when the clock goes back meanwhile.
bool mayAgain(std::int64_t& last, std::int64_t now, std::int64_t pause) {
  // Without abs(), a clock set back by an hour would block the sender for that hour. A refused
  // call leaves `last` as it is, so trying again doesn't lengthen the pause.
  if (std::abs(now - last) < pause) return false;
  last = now;
  return true;
}

}  // namespace

LiveFights::LiveFights(Server& server) : _server(server) {
  server.onPoll([this] { poll(); });
  server.hear(kTap, [this](PlayerData& player, const Value& said) {
    if (Running* running = find(player.roleId()))
      running->fight->tap(player.roleId(), said["at"].asInt(), said["id"].asInt(),
                          readFields<BattleInput>(said["input"]));
  });
  server.hear(kSignOfLife, [this](PlayerData& player, const Value& said) {
    Running* running = find(player.roleId());
    const int frame = said["frame"].asInt();
    // The call also records that the player is still there, which keeps the computer from taking
    // over. It returns false only for a battle that differs.
    if (!running || running->fight->noteSignOfLife(player.roleId(), frame, said["check"].number())) return;
    // Milliseconds until a client whose battle differs again gets the right one once more.
    constexpr std::int64_t kPause = 5000;
    // Signs of life from the wrong battle may go on arriving until the client has the right one,
    // and each would otherwise send the whole match again.
    if (!mayAgain(running->lastCorrection[player.roleId()], _server.world().serverMillis(), kPause)) return;
    kLog.warn("{} fights another battle from frame {} on", player.roleId(), frame);
    // Frame 0 makes catchUp() add the match itself, which the client needs to build the battle
    // anew.
    _server.tell({&player}, protocol::live::kMatch, writePresent(catchUp(*running, player.roleId(), 0)));
  });
  server.hear(kEmoji, [this](PlayerData& player, const Value& said) { sendEmoji(player, said["id"].text()); });
  server.handle(kCatchUp, [this](PlayerData& player, const From& asked) -> AnswerTo<CaughtUp> {
    const Running* running = find(player.roleId());
    if (!running) return protocol::ladder::kMatchOver;
    return catchUp(*running, player.roleId(), asked.from);
  });
}

CaughtUp LiveFights::catchUp(const Running& running, std::string_view rid, int frame) {
  CaughtUp all{writeFields(running.fight->since(frame))};
  // A client that missed some frames keeps its battle and needs just those. From frame 0 on it
  // starts afresh, so it also gets the match, and Auto goes off to agree with its new screen.
  if (frame > 0) return all;
  running.fight->switchAutoOff(rid);
  all.match = running.match;
  return all;
}

LiveFights::Running* LiveFights::find(std::string_view rid) const {
  // `people` holds real players alone, so a neighbour's id finds no fight.
  for (const auto& running : _running)
    if (std::ranges::find(running->people, rid) != running->people.end()) return running.get();
  return nullptr;
}

const LiveFight* LiveFights::fightOf(std::string_view rid) const {
  const Running* running = find(rid);
  return running ? running->fight.get() : nullptr;
}

bool LiveFights::leave(std::string_view rid) {
  Running* running = find(rid);
  // This only decides the fight. The result is sent by end(), after the next poll().
  if (running) running->fight->leave(rid, "surrender");
  return running != nullptr;
}

/// Sends an emoji to the other player, and not too often.
void LiveFights::sendEmoji(PlayerData& player, const std::string& emoji) {
  // Clients allow an emoji every 3 s. Less is demanded here, because a message may arrive sooner than the one before
  // it.
  constexpr std::int64_t kPause = 2900;
  Running* running = find(player.roleId());
  // An unknown emoji is dropped before mayAgain(), so it doesn't use up the pause.
  if (!running || _server.world().config().row<"Emoji">(emoji).isNull()) return;
  if (!mayAgain(running->lastEmoji[player.roleId()], _server.world().serverMillis(), kPause)) return;
  std::vector<PlayerData*> others = peopleHere(*running);
  std::erase(others, &player);
  // Nobody is left to tell when the rival is a neighbour or offline.
  if (!others.empty()) _server.tell(others, kEmoji, Value::map({{"id", emoji}, {"rid", player.roleId()}}));
}

std::vector<PlayerData*> LiveFights::peopleHere(const Running& running) const {
  std::vector<PlayerData*> people;
  for (const std::string& rid : running.people)
    if (PlayerData* player = _server.player(rid); player && player->online()) people.push_back(player);
  return people;
}

void LiveFights::begin(LivePlan plan) {
  World& world = _server.world();
  // `seed` drives the battle and goes to the clients, which build the same battle from it. `hands`
  // is for the computer's play and stays here, since clients receive that play as inputs.
  const int seed = world.random().random(65535), hands = world.random().random(65535);
  BattleSetup setup = rtpvpBattle(world, plan.seasonRule, plan.playerA, plan.playerB);
  addStrategy(world, plan.strategyA, setup.playerA);
  addStrategy(world, plan.strategyB, setup.playerB);

  auto running = std::make_unique<Running>();
  std::vector<std::string> neighbours;
  for (const Value* side : {&plan.playerA, &plan.playerB}) {
    const std::string rid = (*side)["rid"].text();
    (Neighbours::isNeighbour(rid) ? neighbours : running->people).push_back(rid);
  }
  const Value& lead = world.config().constant("RTPK_Lead");
  const auto seconds = [&](const char* constant) {
    // The constants are in seconds and the rules in frames: 3 s become 90 frames.
    return world.config().constant(constant).asInt() * rules::kFramesPerSecond;
  };
  running->fight = std::make_unique<LiveFight>(std::move(setup), BattleSeeds{.logic = seed, .ai = hands}, neighbours,
                                               LiveFight::Rules{.leadFrom = lead.at(0).asInt(),
                                                                .leadTo = lead.at(1).asInt(),
                                                                .framesUntilAuto = seconds("RTPK_StandInTime"),
                                                                .framesUntilLost = seconds("RTPK_GoneTime"),
                                                                .ownTeams = plan.ownTeams});
  // This is what clients get to build the battle, and what keepLive() stores. recordsOfLive()
  // reads the teams, the season rule and the seed from it by these keys.
  running->match = Value::map({{"ticket", plan.ticket},
                               {"playerA", plan.playerA},
                               {"playerB", plan.playerB},
                               {"logicSeed", seed},
                               {"battleType", plan.battleType},
                               {"seasonRule", plan.seasonRule}});
  running->due = kStartDelay;
  // Moved only now, because the setup, the rules and the match above are read from the plan.
  running->plan = std::move(plan);
  for (const std::string& rid : running->people)
    pushNews(_server.player(rid), protocol::live::kMatch, Value::map({{"match", running->match}}));
  _running.push_back(std::move(running));
}

void LiveFights::poll() {
  const std::int64_t now = _server.world().serverMillis();
  // A clock that went back counts as no time, and a long stall as one second at most.
  const auto passed = static_cast<double>(std::clamp<std::int64_t>(now - std::exchange(_polled, now), 0, 1000));
  const double frames = passed / rules::kFrame;
  // A fight that fails ends as if its first player had left, and all others go on.
  for (const auto& running : _running)
    if (!_server.attempt([&] { advance(*running, frames); }))
      running->fight->leave(running->people.front(), "disconnect");
  // Fights that are over leave _running before end() is called. A plan's `ended` can thus begin
  // another fight without disturbing a loop over the list, and find() no longer returns the old
  // one.
  std::vector<std::unique_ptr<Running>> over;
  for (auto& running : _running)
    if (running->fight->isOver()) over.push_back(std::move(running));
  // Moving the pointers out has left nulls behind, which find() would follow.
  std::erase(_running, nullptr);
  // Each end is attempted by itself, so one that fails doesn't keep the others from their results.
  for (const auto& running : over) _server.attempt([&] { end(*running); });
}

void LiveFights::advance(Running& running, double frames) {
  // What exceeds the limit is dropped, so after a stall the fight goes on later instead of racing
  // to catch up. During the start delay the sum is negative and no frame runs.
  running.due = std::min(running.due + frames, kMostFrames);
  // Adding up thirds of milliseconds may miss a whole frame by a hair.
  constexpr double kWhole = 0.999;
  const int before = running.fight->battle().frame();
  // The rest is kept for the next poll: 2.4 frames due make two steps and leave 0.4.
  for (; running.due >= kWhole && !running.fight->isOver(); running.due -= 1) running.fight->step();
  const int frame = running.fight->battle().frame();
  // Sends when a multiple of kFramesTold has been reached: from frame 5 to 6 the quotient goes
  // from 2 to 3, but from 4 to 5 it stays 2. The frames of a fight that is over are left to end().
  if (running.fight->isOver() || frame / kFramesTold == before / kFramesTold) return;
  const std::vector<PlayerData*> people = peopleHere(running);
  // Called even if nobody is online, so that news() moves on. Whoever comes back asks for the
  // missed frames by kCatchUp.
  const LiveFrames news = running.fight->news();
  if (!people.empty()) _server.tell(people, kFrames, writeFields(news));
}

void LiveFights::end(Running& running) {
  // The last frames go out before the result, so that clients can show how the fight ended.
  _server.tell(peopleHere(running), kFrames, writeFields(running.fight->news()));
  if (running.plan.ended) running.plan.ended(*running.fight, running.match);
  const Value result = resultOfLive(*running.fight, running.match);
  // Unlike the frames, the result is also pushed to a player who isn't online, if the server has
  // him.
  for (const std::string& rid : running.people)
    pushNews(_server.player(rid), kResult, Value::map({{"resultData", result}}));
}

void pushNews(PlayerData* player, int push, Value news) {
  if (!player) return;
  // `news` has to be a map, to which the server's time is added.
  news.set("at", player->world().serverMillis());
  player->push(push, std::move(news));
}

Value resultOfLive(const LiveFight& fight, const Value& match) {
  // The fight must be over, because the result is read without a test.
  const BattleSimulator& battle = fight.battle();
  return Value::map({{"ticket", match["ticket"]},
                     {"winner", battle.winners().front()},
                     {"reason", battle.result()->reason},
                     {"detail", battle.result()->detail}});
}

// --- to be watched later

Value keepLive(const LiveFight& fight, const Value& match) {
  // The inputs include those of the computer, which LiveFight feeds in like taps. So the seed for
  // its play needn't be kept.
  return Value::map({{"match", match}, {"in", writeFields(fight.battle().inputHistory())}});
}

Value recordsOfLive(World& world, const Value& kept) {
  const Value& match = kept["match"];
  const auto inputs = readFields<std::vector<RecordedInput>>(kept["in"]);
  RTPVPBattleSession session(world, match["seasonRule"].view(), match["playerA"], match["playerB"],
                             match["logicSeed"].integer());
  BattleSimulator& battle = session.simulator();
  for (std::size_t next = 0; !battle.result();) {
    // Gives each input before the step of its frame, as the live fight did: one of frame 12 comes
    // in while frame() is 12.
    for (; next < inputs.size() && inputs[next].frame <= battle.frame(); ++next) battle.input(inputs[next].input);
    // An input such as leaving can end the battle by itself, and then no further step may follow.
    if (!battle.result()) battle.step();
  }
  return session.resultSummary()["records"];
}

}  // namespace qel
