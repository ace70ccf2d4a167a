#include "server/features/minigame/MiniGames.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/develop.h"
#include "protocol/minigame.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"

namespace qel {

using namespace protocol::minigame;
namespace codes = protocol::develop;

namespace {

// A part of the player's data that clients don't see:
//   open {game, seed, began (ms)}: the play that is not reported yet
//   cut {game: seed}: plays that were cut off and can be begun again
//   prizes, bought: how many prizes were won and plays bought today
//   again {game: 1}: games whose free play of today was used
//   paid {game: {code: amount}}: what each game has paid today
constexpr const char* kSecret = "minigame";
/// Seconds after the end of a day or of a visit in which a play that began before still counts.
constexpr std::int64_t kGrace = 600;
/// The key of the player's data that tells the client whether a play that is cut off can be begun again for free. If
/// the client didn't know, it would offer to sell another play after the last one of the day was cut off.
constexpr const char* kNextFree = "nextFree";

std::string pathOf(const MiniGameState& state) {
  return (state.isActivity ? protocol::activity::kActivityMap : kClubGames) + state.id + ".";
}

Value& secretOf(PlayerData& player) {
  Value& secret = player.secret(kSecret);
  if (!secret.isMap()) secret = Value::map();
  return secret;
}

std::vector<WonReward> wonRewards(const Amounts& amounts) {
  std::vector<WonReward> list;
  for (const Amount& one : merged(amounts)) list.push_back({one.id, one.amount});
  return list;
}

void addToSums(PlayerData& player, const std::string& path, int score) {
  for (const char* sum : {"dailyTotalScore", "weeklyTotalScore"}) player.add(path + sum, score);
}

/// Lowers the plays used today and the rewards won today to what is allowed. They can be more when the player has left
/// a club that had raised the limits. Otherwise a play that he buys would neither be available nor pay a prize.
void limitToAllowed(PlayerData& player, const MiniGameState& state) {
  const std::string used = pathOf(state) + "used";
  const int most = state.allowed + state.bought;
  if (player.at(used).asInt() > most) player.set(used, most);
  const Value paid = std::as_const(player).secret(kSecret)["paid"][state.id];
  for (const auto& [code, amount] : paid.members())
    if (const std::int64_t limit = state.maxReward[code].integer(); amount.integer() > limit)
      secretOf(player).edit("paid").edit(state.id).set(code, limit);
}

/// Whether anybody can reach the score in that time. Some games count in larger steps.
bool isPossible(const Value& settings, int score, double seconds) {
  const Value& most = settings["MaxScore"];
  return score >= 0 && score % most["step"].asInt(1) == 0 && score <= most["most"].number() &&
         score <= most["start"].number() + most["second"].number() * seconds;
}

}  // namespace

struct MiniGames::OpenPlay {
  std::string game;
  int seed = 0;
  // Server ms
  std::int64_t began = 0;
  FIELDS(game, seed, began)
};

MiniGames::MiniGames(Server& server) {
  resetBy(server, "MiniGame_Times", [this](PlayerData& player) { beginDay(player); });
}

void MiniGames::beginDay(PlayerData& player) {
  Value& secret = secretOf(player);
  for (const char* today : {"prizes", "bought", "again", "paid"}) secret.erase(today);
  player.set(kPrizesLeft, kPrizesADay);
  for (const auto& [id, game] : player.world().get<ClubMiniGameList>().getList())
    for (const char* today : {"used", "extraTimes", "dailyReward", "dailyHighScore", "dailyTotalScore"})
      player.remove(kClubGames + id + "." + today);
}

const MiniGames::Game& MiniGames::gameOf(const std::string& type) const {
  static const Game kPlain;
  const auto found = _games.find(type);
  return found == _games.end() ? kPlain : found->second;
}

std::optional<MiniGames::OpenPlay> MiniGames::openPlay(PlayerData& player) const {
  const Value& play = std::as_const(player).secret(kSecret)["open"];
  if (!play.isMap()) return std::nullopt;
  const OpenPlay found = readFields<OpenPlay>(play);
  const auto refused = _refused.find(player.roleId());
  if (refused != _refused.end() && refused->second == found.began) return std::nullopt;
  return found;
}

AnswerTo<BegunGame> MiniGames::start(PlayerData& player, const std::string& id) {
  const auto state = presentMiniGame(player.world(), id);
  if (!state) return kGameGone;
  Value& secret = secretOf(player);
  if (const std::optional<OpenPlay> before = openPlay(player)) secret.edit("cut").set(before->game, before->seed);
  OpenPlay play{id, player.world().random().random(1, 1 << 30), player.world().serverMillis()};
  const bool free = state->nextFree && secret["cut"].has(id);
  if (free) {
    play.seed = secret["cut"][id].asInt();
    secret.edit("again").set(id, 1);
  } else {
    if (state->left <= 0) return kNoPlaysLeft;
    usePlay(player, *state);
  }
  secret.edit("cut").erase(id);
  player.set(pathOf(*state) + kNextFree, !secret["again"].has(id));
  secret.set("open", writeFields(play));
  return BegunGame{play.seed, free};
}

void MiniGames::usePlay(PlayerData& player, const MiniGameState& state) {
  if (state.isActivity)
    player.set(pathOf(state) + "curTimes", state.left - 1);
  else
    player.add(pathOf(state) + "used", 1);
}

std::optional<int> MiniGames::scoreOf(const std::string& type, const MiniGameReport& play) const {
  const Game& game = gameOf(type);
  const std::optional<int> score = game.score ? game.score(play) : play.params["score"].asInt(-1);
  return score && isPossible(play.settings, *score, play.seconds) ? score : std::nullopt;
}

AnswerTo<PlayedGame> MiniGames::finish(PlayerData& player, const std::string& id, const Value& params) {
  const std::optional<OpenPlay> play = openPlay(player);
  if (!play || play->game != id) return kNoOpenPlay;
  // A visit that ended during the play still pays, but its ranking is closed.
  const auto here = presentMiniGame(player.world(), id);
  const MiniGameState state = here ? *here : miniGameFromTables(player.world(), id);
  const std::int64_t now = player.world().serverMillis();
  const auto& time = player.world().get<TimeUtil>();
  const auto sameDay = [&](std::int64_t seconds) { return time.isSameDay(play->began / 1000, seconds); };
  if (!sameDay(now / 1000) && !sameDay(now / 1000 - kGrace)) return kNoOpenPlay;

  const Value& settings = miniGameSettings(player.world(), id);
  const MiniGameReport report{player, params, static_cast<double>(now - play->began) / 1000, settings, pathOf(state)};
  const Game& game = gameOf(state.type);
  std::optional<int> score = scoreOf(state.type, report);
  if (!score) {
    // In memory alone, because a refusal takes back all that is written into the player's data.
    _refused[player.roleId()] = play->began;
    return kImpossibleScore;
  }

  const int own = *score;
  score = static_cast<int>(floorFixed(own * (1 + state.scoreBuff)));
  if (here) {
    count(player, state, *score, report.seconds);
    player.set(report.path + kNextFree, false);
  }
  if (here && game.counted) game.counted(report, *score);
  Amounts rewards = pay(player, state, game.picks ? game.picks(report) : Amounts{}, *score);
  // Whether the bonus was paid before is known only while the visit lasts.
  if (const std::string bonus = here && game.bonus ? game.bonus(report) : ""; !bonus.empty()) {
    const Amounts more = contentOf(player.world(), Value::map({{bonus, 1}}));
    give(player, more);
    rewards.insert(rewards.end(), more.begin(), more.end());
  }
  player.did({DeedKind::kMiniGame, static_cast<double>(*score), {state.type}});
  secretOf(player).erase("open");
  return PlayedGame{*score, wonRewards(rewards), std::max(state.best, *score), here && *score > state.best,
                    *score - own};
}

void MiniGames::count(PlayerData& player, const MiniGameState& state, int score, double seconds) {
  const std::string path = pathOf(state);
  const auto raise = [&](const char* best) {
    if (player.at(path + best).number() < score) player.set(path + best, score);
  };
  const auto raiseForRanking = [&](const std::string& best) {
    const double before = player.at(path + best).number();
    if (score < before || (score == before && player.at(path + best + "Seconds").number() <= seconds)) return;
    player.set(path + best, score);
    player.set(path + best + "Seconds", seconds);
  };
  if (state.isActivity) {
    raiseForRanking("highestScore");
    player.add(path + "totalScore", score);
    return;
  }
  raiseForRanking("weeklyHighScore");
  player.set(path + "week", rankingMonday(player.world()));
  for (const char* best : {"dailyHighScore", "historyHighScore"}) raise(best);
  addToSums(player, path, score);
}

Amounts contentOf(World& world, const Value& rewards) {
  Amounts all;
  for (const auto& [id, times] : rewards.members())
    for (const Value& entry : rewardContent(world, id).items())
      all.push_back({entry["code"].text(), entry["amount"].integer() * times.integer()});
  return all;
}

double rankingValue(double score, double seconds) {
  constexpr double kLong = 3600, kAlmostOne = 0.999;
  return score > 0 ? score + kAlmostOne * (1 - std::min(seconds / kLong, 1.0)) : 0;
}

std::int64_t rankingMonday(World& world) {
  const auto& time = world.get<TimeUtil>();
  return time.today() - time.getWeek(time.now()) + 1;
}

int MiniGames::prizesLeft(PlayerData& player) const {
  const Value& secret = std::as_const(player).secret(kSecret);
  const std::int64_t bought = std::min<std::int64_t>(secret["bought"].integer(), kPrizesADay);
  return static_cast<int>(std::max<std::int64_t>(kPrizesADay + bought - secret["prizes"].integer(), 0));
}

Amounts MiniGames::pay(PlayerData& player, const MiniGameState& state, const Amounts& picks, int score) {
  const Game& game = gameOf(state.type);
  const int taken = std::min(prizesLeft(player), game.prizes);
  const int reached = state.reachedSteps(score);
  // A play without a prize uses up none of the day's. Where scores bring no reward, what is picked up is the prize.
  const bool hasPrize =
      reached > 0 || std::ranges::all_of(state.steps, [](const auto& step) { return step.reward.empty(); });
  Amounts won;
  if (taken > 0) {
    if (hasPrize || !game.picksNeedPrize) won = picks;
    if (reached > 0)
      for (const Reward& one : prizeOf(player.world(), state.steps[static_cast<std::size_t>(reached) - 1], taken))
        won.push_back({one.code, one.amount});
  }
  Value& secret = secretOf(player);
  Amounts paid;
  for (Amount one : merged(won)) {
    const std::int64_t before = secret["paid"][state.id][one.id].integer();
    one.amount = std::min(one.amount, state.maxReward[one.id].integer() - before);
    if (one.amount <= 0) continue;
    secret.edit("paid").edit(state.id).set(one.id, before + one.amount);
    paid.push_back(one);
  }
  if (hasPrize && !paid.empty()) secret.set("prizes", secret["prizes"].integer() + taken);
  give(player, paid);
  showLimits(player);
  return paid;
}

/// Tells clients when the day's prizes are used up. Visiting games have a field for that; permanent ones then look as
/// if they had paid all they can.
void MiniGames::showLimits(PlayerData& player) {
  const int left = prizesLeft(player);
  const bool done = left == 0;
  player.set(kPrizesLeft, left);
  for (const std::string& id : miniGameIds(player.world())) {
    const auto state = presentMiniGame(player.world(), id);
    if (!state) continue;
    const Value paid = std::as_const(player).secret(kSecret)["paid"][id];
    Value shown = Value::map();
    bool limit = true;
    for (const auto& [code, most] : state->maxReward.members()) {
      const std::int64_t amount = paid[code].integer();
      shown.set(code, done && !state->isActivity ? most.integer() : amount);
      limit = limit && amount >= most.integer();
    }
    player.set(pathOf(*state) + "dailyReward", shown);
    if (state->isActivity) player.set(pathOf(*state) + "isLimitReward", done || limit);
  }
}

Answer MiniGames::buy(PlayerData& player, const std::string& id) {
  const auto state = presentMiniGame(player.world(), id);
  if (!state) return Answer::refuse(kGameGone);
  if (state->mayBuy <= 0) return Answer::refuse(codes::kNoTimesLeft);
  if (const int code = spend(player, {state->price})) return Answer::refuse(code);
  limitToAllowed(player, *state);
  const std::string path = pathOf(*state);
  player.add(path + (state->isActivity ? "buyTimes" : "extraTimes"), 1);
  if (state->isActivity) player.add(path + "curTimes", 1);
  Value& secret = secretOf(player);
  secret.set("bought", secret["bought"].integer() + 1);
  showLimits(player);
  return {};
}

Answer MiniGames::sweep(PlayerData& player, const std::string& id, int score) {
  const auto state = presentMiniGame(player.world(), id);
  if (!state) return Answer::refuse(kGameGone);
  if (state->left <= 0) return Answer::refuse(kNoPlaysLeft);
  usePlay(player, *state);
  if (!state->isActivity) addToSums(player, pathOf(*state), score);
  return Value::map({{"score", score}, {"reward", writeFields(wonRewards(pay(player, *state, {}, score)))}});
}

}  // namespace qel
