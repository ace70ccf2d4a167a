// The requests of Top Billing.
#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/ruxfight.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/ruxfight/model/RuxBattle.h"
#include "server/core/Goods.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/ruxfight/RuxFightHost.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::ruxfight;
namespace codes = protocol::develop;

namespace {

// The player's secret with the highlights that were watched: {evening, watched: [index]}
constexpr const char* kWatched = "billing.watched";

// Ids that the world doesn't know are left out without an error, so the team can be shorter than
// `ids`. `heroes` and `combats` grow together, and the same index means the same hero in both.
RuxTeam teamOf(World& world, const std::vector<std::string>& ids) {
  RuxTeam team;
  for (const std::string& id : ids)
    if (const Hero* hero = world.get<HeroList>().getHeroById(id)) {
      team.heroes.push_back({id, hero->getLevel(), hero->getStar(), hero->getQuality()});
      team.combats.push_back(hero->getCombat(GameEnvType::kRux));
    }
  return team;
}

/// How often each hero plays in the first rounds, or in the final ones.
std::map<std::string, int> timesFought(const RuxForms& forms, bool final) {
  // The names of the teams are round numbers in decimal, so std::stoi is enough here; it would
  // throw for other text, which teamUp() refuses to store. The substitutes are kept under
  // kSubstitutes and don't count as a round.
  std::map<std::string, int> rounds;
  for (const auto& [name, team] : forms)
    if (const int round = std::stoi(name); round < kSubstitutes && (round > kFirstRounds) == final)
      for (const std::string& id : team) ++rounds[id];
  return rounds;
}

/// A team as it was in a fight.
RuxTeam teamOf(const Value& side) {
  // The levels and combats come from the recorded side and not from the hero list, so a hero that
  // has grown since still appears as it fought.
  RuxTeam team;
  const Value heroes = teamCard(side);
  for (const Value& hero : heroes.items()) {
    team.heroes.push_back(readFields<RuxHero>(hero));
    team.combats.push_back(hero["combat"].number());
  }
  return team;
}

}  // namespace

Answer RuxFightHost::enter(PlayerData& player) {
  // The call comes first because it also does what is due on the list, so the state below is up to
  // date.
  const std::string key = evening(player);
  if (key.empty()) return Answer::refuse(kNoContestYet);
  if (!player.at(kPart + ".seen").present()) player.set(kPart + ".seen", 1);
  return writeFields(stateFor(player, key));
}

Answer RuxFightHost::apply(PlayerData& player) {
  std::string key = evening(player);
  if (key.empty()) return Answer::refuse(kNoContestYet);
  const RuxEvening& first = *_evenings.find(key);
  // The first second of signing up counts as open, and the second `applyEnds` is already too late.
  const std::int64_t second = secondOf(first);
  // Once there are pairs the list stays closed, even if the clock goes back.
  if (first.round > 0 || second < _plan.applyBegins || second >= _plan.applyEnds) return Answer::refuse(kListClosed);
  // The lambda holds `key` by reference. It is also called at the end, when `key` may have become
  // that of another list, and must then describe the new one.
  const auto listed = [&] {
    Value answer = writeFields(stateFor(player, key));
    answer.set("playerInfo", ownTeams(key, player));
    return answer;
  };
  // The player is on the list already.
  if (first.find(player.roleId())) return listed();
  ConfigReader& config = _server.world().config();
  const std::vector<std::string> best = bestHeroes(player.world());
  if (static_cast<std::int64_t>(best.size()) < config.constant("RUX_ApplyLimit").integer())
    return Answer::refuse(codes::kBadRequest);

  const std::int64_t day = today();
  // Some places of a list are kept from people, for the entrants marked `listed`, whom the search
  // below passes over. If 8 of 64 were kept, a list would take people until people() reaches 56.
  const auto room = config.constant("RUX_Places").integer() - config.constant("RUX_GambleOdds")["listed"].integer();
  // Stops at the first list that has room or doesn't exist yet. With list 1 full and no list 2,
  // the result is 2, and begin() then has to make that list before it can be edited.
  int list = 1;
  while (_evenings.find(keyOf(day, list)) && _evenings.find(keyOf(day, list))->people() >= room) ++list;
  key = keyOf(day, list);
  if (!_evenings.find(key) && !begin(day, list)) return Answer::refuse(kListClosed);

  RuxEvening& evening = _evenings.edit(key);
  // The search runs from the back, so the last neighbour who isn't `listed` makes room. People are
  // passed over, and so can't lose a place to somebody who signs up later.
  const auto weakest = std::find_if(evening.entrants.rbegin(), evening.entrants.rend(),
                                    [](const Entrant& one) { return Neighbours::isNeighbour(one.rid) && !one.listed; });
  // A reverse iterator's base() is one element further on, and std::next makes up for that. If the
  // last of 64 entrants goes, `weakest` is rbegin(), its base() is end(), and the base() of the
  // next one points to index 63.
  if (weakest != evening.entrants.rend()) evening.entrants.erase(std::next(weakest).base());
  // Strength and teams are taken as they are at this moment. The newcomer stands at the front,
  // which also puts the name among the first ones that stateFor() shows during signing up.
  evening.entrants.insert(evening.entrants.begin(), {.rid = player.roleId(),
                                                     .strength = strengthOf(player.roleId()),
                                                     .forms = formsOf(player.world(), player.roleId(), day)});
  // The chances reckoned so far are for a field without this player, and the mark tells the
  // betting code so.
  _odds[key].changed = true;
  // Day and list are the two parts of an evening's key: 20400 and 2 stand for "20400.2".
  player.set(kPart + ".day", day);
  player.set(kPart + ".house", list);
  return listed();
}

Answer RuxFightHost::teamUp(PlayerData& player, const RuxForms& form) {
  const std::string key = evening(player);
  const RuxEvening* evening = key.empty() ? nullptr : _evenings.find(key);
  const Entrant* known = evening ? evening->find(player.roleId()) : nullptr;
  if (!known) return Answer::refuse(kNotListed);
  // Changes go into a copy, which is stored after the last check. A refusal on the way therefore
  // leaves the old teams whole, even if some of the new ones were fine.
  RuxForms forms = known->forms;
  for (const auto& [name, team] : form) {
    // Clamping keeps the conversion to int within range for huge numbers. Text that is no number
    // becomes 0, and what is too large becomes kSubstitutes + 1; the check of the round below
    // refuses both.
    const auto round = static_cast<int>(std::clamp(parseNumber(name).value_or(0), 0.0, kSubstitutes + 1.0));
    for (const std::string& id : team)
      if (!player.world().get<HeroList>().hasHero(id) || std::ranges::count(team, id) > 1)
        return Answer::refuse(codes::kBadRequest);
    // One hero fights in a first round, while final rounds and the substitutes have room for
    // kFinalTeam. An empty team is allowed.
    const std::size_t most = round <= kFirstRounds ? 1 : RuxFightPlan::kFinalTeam;
    // Comparing the number with its name refuses other spellings: "07" gives 7 and "1.5" gives 1,
    // and neither turns back into the same text. Otherwise one round could have two entries.
    if (round < 1 || round > kSubstitutes || team.size() > most || std::to_string(round) != name)
      return Answer::refuse(codes::kBadRequest);
    // This has to come before the check for locked rounds, so that a client can send all its teams
    // back, with those of past rounds among them, as long as they are unchanged.
    if (forms[name] == team) continue;
    if (round < firstOpen(*evening)) return Answer::refuse(kTeamsLocked);
    forms[name] = team;
  }
  // The more heroes the player has, the less often each may fight. But teams that were allowed before a new hero came
  // may stay.
  const std::size_t owned = player.world().get<HeroList>().getHeros().size();
  // Counts first and final rounds apart, as each kind has its own limit. If the limit is 2 and a
  // hero had 3 rounds before, 3 are still fine, but 4 are refused.
  const auto tired = [&](bool final) {
    const int most = RuxFightPlan::mostRounds(final, owned);
    const auto before = timesFought(known->forms, final), after = timesFought(forms, final);
    return std::ranges::any_of(after, [&](const auto& one) {
      const auto was = before.find(one.first);
      return one.second > std::max(most, was == before.end() ? 0 : was->second);
    });
  };
  if (tired(false) || tired(true)) return Answer::refuse(kHeroTired);
  _evenings.edit(key).find(player.roleId())->forms = std::move(forms);
  return Value::map({{"playerInfo", ownTeams(key, player)}});
}

Answer RuxFightHost::autoTeamUp(PlayerData& player) {
  const std::string key = evening(player);
  const RuxEvening* evening = key.empty() ? nullptr : _evenings.find(key);
  const Entrant* known = evening ? evening->find(player.roleId()) : nullptr;
  if (!known) return Answer::refuse(kNotListed);
  // Beyond the last round there is nothing left to arrange, and this is also what firstOpen()
  // leads to once the evening is over.
  const int from = firstOpen(*evening);
  if (from > kLastRound) return Answer::refuse(kTeamsLocked);
  // The known teams and the first open round go along, because teams of earlier rounds are locked
  // for this way of teaming up, too.
  RuxForms forms = arrangeForms(
      bestHeroes(player.world()), [this](const std::string&) { return _server.world().random().rand(); }, known->forms,
      from);
  _evenings.edit(key).find(player.roleId())->forms = std::move(forms);
  return Value::map({{"playerInfo", ownTeams(key, player)}});
}

int RuxFightHost::firstOpen(const RuxEvening& evening) const {
  // Higher than any number that teamUp() accepts, so that every change is refused.
  if (evening.over) return kSubstitutes + 1;
  if (evening.round == 0) return 1;
  // A team may still change in the very second of stopFormTime. In round 3 the result is 3 up to
  // that second, and 4 from the next one on.
  return evening.round + (secondOf(evening) > _plan.timesOf(evening.round).stopFormTime ? 1 : 0);
}

Answer RuxFightHost::playerInfo(PlayerData& asking, const std::string& rid, bool today) {
  std::string key = evening(asking);
  if (key.empty()) return Answer::refuse(kNoContestYet);
  const RuxEvening& now = *_evenings.find(key);
  // When today isn't asked for, yesterday's list is used if the present one hasn't opened or
  // doesn't have this player. It is the list of the one who asks, so somebody who was on another
  // list yesterday isn't found.
  if (!today && (!now.find(rid) || _plan.statusAt(secondOf(now)) == RuxStatus::kNotOpen))
    key = keyOf(asking, now.day - 1);
  const RuxEvening* evening = _evenings.find(key);
  const Entrant* one = evening ? evening->find(rid) : nullptr;
  if (!one) return Answer::refuse(codes::kBadRequest);
  return Value::map({{"playerInfo", writeFields(fullCardOf(key, *one))}});
}

Answer RuxFightHost::reports(PlayerData& player) {
  const std::string key = evening(player);
  Value reports = Value::list();
  const RuxEvening* evening = key.empty() ? nullptr : _evenings.find(key);
  // Shows the round that was fought last, but stays with the last of the first rounds when the
  // final ones are under way. Without a record of the round the answer is an empty list.
  const RuxRound* round = evening ? _rounds.find(roundKey(key, std::min(evening->fought, kFirstRounds))) : nullptr;
  const auto& town = _server.get<Neighbours>();
  if (round)
    for (const RuxBout& bout : round->bouts)
      reports.push(writeFields(RuxFightReport{bout.atkWin, town.resident(bout.fight.attacker).name,
                                              town.resident(bout.fight.defender).name, bout.atkScore, bout.defScore}));
  return Value::map({{"reports", reports}});
}

// --- boxes

std::map<int, int> RuxFightHost::boxStates(const std::string& key, const Entrant& one) const {
  constexpr int kOpened = -1, kLost = 1, kWon = 2;
  // The key must belong to an evening that exists, as there is no check for null here.
  const RuxEvening& evening = *_evenings.find(key);
  std::map<int, int> states;
  std::vector<int> unreadable;
  // These begin as the totals of the evening, and each round that can be read takes its result
  // away. With 4 wins and 2 defeats, where the readable rounds show 4 wins and 1 defeat, one
  // defeat is left for the missing round.
  int wins = one.wins, loses = one.loses;
  for (int round = 1; round <= evening.round && isKnown(evening, round); ++round) {
    const RuxRound* fought = _rounds.find(roundKey(key, round));
    if (!fought) unreadable.push_back(round);
    const RuxBout* bout = fought ? fought->of(one.rid) : nullptr;
    // An undecided fight has a negative `atkWin`. It has no box yet, and mustn't change the
    // counts.
    if (!bout || bout->atkWin < 0) continue;
    const bool won = bout->winner() == one.rid;
    // This comes before the check for a hero, because a defeat without one is part of the totals,
    // too. If it weren't taken away here, it would be left over and give a missing round a box.
    --(won ? wins : loses);
    // Without a hero in this round the player gets nothing for it.
    if (won || bout->fight.attackers.present()) states[round] = won ? kWon : kLost;
  }
  // What a bad disk has lost were the victories and defeats that are left.
  for (const int round : unreadable) {
    // Which of several missing rounds was won can't be told, so the earliest ones get the
    // victories. With 1 win and 1 defeat left for rounds 2 and 5, round 2 counts as won and round
    // 5 as lost.
    const bool won = wins > 0;
    if (won || loses > 0) states[round] = won ? kWon : kLost;
    --(won ? wins : loses);
  }
  // Comes last, so that it replaces a victory or a defeat. A round without a state stays without
  // one, even if it is noted as opened.
  for (const int round : one.opened)
    if (const auto box = states.find(round); box != states.end()) box->second = kOpened;
  return states;
}

std::map<int, Rewards> RuxFightHost::boxesOf(PlayerData& player, const std::string& key, const Entrant& one) const {
  ConfigReader& config = player.world().config();
  const Value& rows = config.constant("RUX_Rewards");
  const ConsumeSystem effects(player.world());
  std::map<int, Rewards> boxes;
  for (const auto& [round, state] : boxStates(key, one)) {
    // Opened boxes have a negative state and drop out here, which keeps openBoxes() from paying
    // them twice.
    if (state <= 0) continue;
    const bool final = round > kFirstRounds;
    // State 2 is a victory, as boxStates() has it. A first round that was won leads to the row
    // "win", and a final round that was lost to "finalLose".
    const char* row = state == 2 ? (final ? "finalWin" : "win") : (final ? "finalLose" : "lose");
    boxes[round] = readFields<Rewards>(rewardContent(_server.world(), rows[row].view()));
    // The table has the plain amounts. The player's own effects are added when the boxes are
    // looked at, so a box that waits is worth what the effects give then.
    for (Reward& reward : boxes[round])
      reward.amount = effects.getProduce(ConsumeEffectType::kRuxBattleReward, reward.code).apply(reward.amount);
  }
  return boxes;
}

Answer RuxFightHost::openBoxes(PlayerData& player, int only) {
  const std::string key = evening(player);
  const RuxEvening* evening = key.empty() ? nullptr : _evenings.find(key);
  const Entrant* one = evening ? evening->find(player.roleId()) : nullptr;
  if (!one) return Answer::refuse(kNotListed);
  Value given = Value::map();
  std::vector<int> opened = one->opened;
  for (const auto& [round, rewards] : boxesOf(player, key, *one)) {
    // With 0 no round is left out.
    if (only && round != only) continue;
    given.set(std::to_string(round), give(player, writeFields(rewards)));
    opened.push_back(round);
  }
  // Nothing was given: the round isn't known yet, has no reward for this player, or was opened
  // before.
  if (given.size() == 0) return Answer::refuse(codes::kBadRequest);
  // The rounds are noted after their rewards were given, and from then on boxStates() reports them
  // as opened.
  _evenings.edit(key).find(player.roleId())->opened = std::move(opened);
  // A single box comes under "rewards", while all boxes come as a map from round to rewards.
  return only ? Answer(Value::map({{"rewards", given[std::to_string(only)]}})) : Answer(given);
}

// --- watching

const RuxBout* RuxFightHost::boutOf(std::string_view reportId) const {
  // The last dot parts the round from the position of the fight: "20400.1.7.12" is the fight at
  // index 12 of the round "20400.1.7".
  const std::size_t dot = reportId.rfind('.');
  if (dot == std::string_view::npos) return nullptr;
  const RuxRound* round = _rounds.find(reportId.substr(0, dot));
  const auto at = parseNumber(reportId.substr(dot + 1));
  // The bounds are checked on the number as it was parsed, since converting a negative or a huge
  // double to an unsigned index has no defined result.
  if (!round || !at || *at < 0 || *at >= static_cast<double>(round->bouts.size())) return nullptr;
  const RuxBout& bout = round->bouts[static_cast<std::size_t>(*at)];
  // A fight without attackers was decided because a side was missing, so there is nothing to
  // watch.
  return bout.over && bout.fight.attackers.present() ? &bout : nullptr;
}

Answer RuxFightHost::watch(const std::string& reportId) {
  const RuxBout* bout = boutOf(reportId);
  // The records are made anew from the stored fight with the punishment of this contest. Without a
  // bout the value stays null and leads to the same refusal as a replay without records.
  const Value records = bout ? replayFight(_server.world(), bout->fight, kRuxPunish)["records"] : Value();
  if (records.isNull()) return Answer::refuse(codes::kBadRequest);
  ArenaReport report = arenaReport(_server, bout->fight, "tourData");
  report.reportId = reportId;
  return Value::map({{"fight", writeFields(ArenaFight{std::move(report), records})}});
}

Value RuxFightHost::show(const PlayerData& player, std::string_view reportId) const {
  const RuxBout* bout = boutOf(reportId);
  // Players can show their own fights and no others; for the rest the value is empty.
  if (!bout || !bout->isOf(player.roleId())) return {};
  const auto& town = _server.get<Neighbours>();
  return Value::map(
      {{"names", Value::list({town.resident(bout->fight.attacker).name, town.resident(bout->fight.defender).name})},
       {"won", bout->fight.won},
       {"fight", writeFields(bout->fight)}});
}

/// The key of the latest evening that is over; "" for none.
std::string RuxFightHost::lastEvening(const PlayerData& player) const {
  // Today's evening goes first, and yesterday's stands in until today's is over. Older ones aren't
  // looked for.
  for (const std::int64_t day : {today(), today() - 1}) {
    const std::string key = keyOf(player, day);
    if (const RuxEvening* evening = _evenings.find(key); evening && evening->over) return key;
  }
  return {};
}

std::vector<RuxHighlight> RuxFightHost::highlightsOf(const std::string& key) const {
  const auto& town = _server.get<Neighbours>();
  std::vector<RuxHighlight> highlights;
  // Goes from the last round back to the first final one, and numbers the fights from 1 across
  // rounds. Players' watched fights are stored by this index, so another order would mark the
  // wrong ones. The report id has the position within the round instead, which also counts fights
  // that are skipped here.
  for (int round = kLastRound; round > kFirstRounds; --round)
    if (const RuxRound* fought = _rounds.find(roundKey(key, round)))
      for (std::size_t i = 0; i < fought->bouts.size(); ++i)
        if (const RuxBout& bout = fought->bouts[i]; bout.fight.attackers.present())
          highlights.push_back({.index = static_cast<int>(highlights.size()) + 1,
                                .round = round,
                                .reportId = roundKey(key, round) + "." + std::to_string(i),
                                .winner = town.resident(bout.winner()).name,
                                .loser = town.resident(bout.loser()).name});
  return highlights;
}

Answer RuxFightHost::highlights(PlayerData& player) {
  // Called for its effect alone: it does what is due, which can end today's evening, and
  // lastEvening() must see that.
  evening(player);
  const std::string key = lastEvening(player);
  if (key.empty()) return Value::map({{"wonderful", Value::list()}, {"watched", Value::list()}});
  Value answer = writeFields(stateFor(player, key));
  answer.set("wonderful", writeFields(highlightsOf(key)));
  const Value& watched = std::as_const(player).secret(kWatched);
  // The watched fights belong to one evening. After a newer one is over, the old indexes would
  // mean other fights, so the list appears empty.
  answer.set("watched", watched["evening"].view() == key ? watched["watched"] : Value::list());
  return answer;
}

Answer RuxFightHost::watchHighlight(PlayerData& player, const Highlight& asked) {
  const std::string key = lastEvening(player);
  for (const RuxHighlight& one : highlightsOf(key)) {
    // Index and report must both fit. A client that still shows an older evening has other report
    // ids, and is refused.
    if (one.index != asked.index || one.reportId != asked.reportId) continue;
    // Watching comes before the note, so a fight that can't be replayed isn't marked as watched.
    Answer answer = watch(one.reportId);
    if (answer.resCode != GS_SUCCESS) return answer;
    Value& watched = player.secret(kWatched);
    // Notes of another evening are thrown away at the first fight that is watched from this one.
    if (watched["evening"].view() != key) watched = Value::map({{"evening", key}, {"watched", Value::list()}});
    std::vector<int> all = readFields<std::vector<int>>(watched["watched"]);
    if (std::ranges::find(all, one.index) == all.end()) all.push_back(one.index);
    watched.set("watched", writeFields(all));
    answer.data.set("watched", watched["watched"]);
    return answer;
  }
  return Answer::refuse(codes::kBadRequest);
}

// --- what clients are told

RuxFightPlayer RuxFightHost::cardOf(std::string_view rid) const {
  const auto& town = _server.get<Neighbours>();
  const Resident one = town.resident(rid);
  RuxFightPlayer card;
  card.rid = one.roleId;
  card.nickname = one.name;
  card.avatar = one.head;
  card.avatarFrame = one.headFrame;
  card.clubName = one.club;
  card.level = one.level;
  card.combatSum = one.combat;
  return card;
}

RuxFightPlayer RuxFightHost::fullCardOf(const std::string& key, const Entrant& one) const {
  const RuxEvening& evening = *_evenings.find(key);
  RuxFightPlayer card = cardOf(one.rid);
  card.online = _server.get<Neighbours>().online(one.rid) ? 1 : 0;
  card.wins = one.wins;
  card.loses = one.loses;
  card.score = one.points;
  card.rank = evening.placeOf(one.rid);
  World* world = worldOf(one.rid);
  // Without models there are no teams to show, but the card with name and results is still good.
  if (!world) return card;
  // An entrant without stored teams gets those that formsOf() finds for the day. They are used for
  // this card and not stored.
  for (const auto& [name, heroes] : one.forms.empty() ? formsOf(*world, one.rid, evening.day) : one.forms) {
    RuxTeam& team = card.formInfos[name] = teamOf(*world, heroes);
    const int round = std::stoi(name);
    // The substitutes have a team but no round of their own, so no fight is looked up for them.
    const RuxRound* fought = round < kSubstitutes ? _rounds.find(roundKey(key, round)) : nullptr;
    const RuxBout* bout = fought ? fought->of(one.rid) : nullptr;
    // The teams are there in any case, but `win` is left alone until the time of the round is
    // over, even if the fight has been run already.
    if (!bout || !isKnown(evening, round) || bout->atkWin < 0) continue;
    team.win = bout->winner() == one.rid ? 1 : 0;
  }
  return card;
}

Value RuxFightHost::ownTeams(const std::string& key, const PlayerData& player) const {
  const Entrant* one = _evenings.find(key)->find(player.roleId());
  return one ? writeFields(fullCardOf(key, *one)) : Value();
}

std::map<std::string, RuxRival> RuxFightHost::rivalsOf(const std::string& key, const Entrant& one) const {
  const RuxEvening& evening = *_evenings.find(key);
  const std::map<int, int> boxes = boxStates(key, one);
  std::map<std::string, RuxRival> rivals;
  for (int round = 1; round <= evening.round; ++round) {
    const RuxRound* pairs = _rounds.find(roundKey(key, round));
    const RuxBout* bout = pairs ? pairs->of(one.rid) : nullptr;
    const auto box = boxes.find(round);
    // In the final rounds neither a fight nor a box means that the player is out, and later rounds
    // have nothing, either. In the first rounds an entry without a rival is made instead, so that
    // the numbers have no gaps.
    if (!bout && box == boxes.end() && round > kFirstRounds) break;
    RuxRival& rival = rivals[std::to_string(round)];
    if (box != boxes.end()) rival.rewardState = box->second;
    if (!bout) continue;
    const bool attacks = bout->fight.attacker == one.rid;
    rival.rivalRid = attacks ? bout->fight.defender : bout->fight.attacker;
    rival.rival = cardOf(rival.rivalRid);
    const Value& side = attacks ? bout->fight.defenders : bout->fight.attackers;
    // Before the fight the rival's side may not be recorded yet, and the team is then taken as it
    // stands now. After a fight a missing side stays missing, since that rival had no team.
    const RuxTeam team =
        teamOf(side.isNull() && !bout->over ? sideOf(*evening.find(rival.rivalRid), evening.day, round) : side);
    rival.rival.heroes = team.heroes;
    rival.rival.combats = team.combats;
    // The same conditions as in boutOf(), so that a key given here can be watched. The position
    // comes from the distance to the first bout, as `bout` points into that vector.
    if (bout->over && bout->fight.attackers.present())
      rival.reportKey = roundKey(key, round) + "." + std::to_string(bout - pairs->bouts.data());
    if (isKnown(evening, round) && bout->atkWin >= 0) rival.result = bout->winner() == one.rid ? 1 : 0;
  }
  return rivals;
}

std::map<std::string, RuxMatch> RuxFightHost::treeOf(const std::string& key) const {
  const RuxEvening& evening = *_evenings.find(key);
  std::map<std::string, RuxMatch> tree;
  int first = 1;
  // Matches are numbered through the whole tree: 1 to 4 in the first final round, 5 and 6 in the
  // next, and 7 on in the last. `first` must grow before `matches` is halved.
  for (int round = kFirstRounds + 1, matches = 4; round <= evening.round; ++round, first += matches, matches /= 2) {
    const RuxRound* pairs = _rounds.find(roundKey(key, round));
    for (std::size_t i = 0; pairs && i < pairs->bouts.size(); ++i) {
      const RuxBout& bout = pairs->bouts[i];
      RuxMatch& match = tree[std::to_string(first + static_cast<int>(i))];
      match.atkRid = bout.fight.attacker;
      match.defRid = bout.fight.defender;
      // The pairs of the present round may be seen, but the result and the report have to wait
      // until its time is over.
      if (!isKnown(evening, round)) continue;
      match.atkWin = bout.atkWin;
      if (bout.fight.attackers.present()) match.battleReportId = roundKey(key, round) + "." + std::to_string(i);
    }
  }
  return tree;
}

std::vector<RuxFightPlayer> RuxFightHost::bestThree(const std::string& key) const {
  const RuxEvening& evening = *_evenings.find(key);
  std::vector<RuxFightPlayer> best;
  for (std::size_t place = 0; place < 3; ++place) {
    // at() throws when there are fewer than three places, so this is for evenings that are over;
    // stateFor() calls it for no others.
    const std::string& rid = evening.places.at(place);
    best.push_back(cardOf(rid));
    best.back().rank = static_cast<int>(place) + 1;
    for (int round = kLastRound; round > kFirstRounds; --round) {
      const RuxRound* fought = _rounds.find(roundKey(key, round));
      const RuxBout* bout = fought ? fought->of(rid) : nullptr;
      // Looks further back when a round was decided without a fight, because it has no heroes to
      // show. Somebody without any fight in the final rounds keeps an empty team.
      if (!bout || bout->fight.attackers.isNull()) continue;
      best.back().heroes = teamOf(bout->fight.attacker == rid ? bout->fight.attackers : bout->fight.defenders).heroes;
      break;
    }
  }
  return best;
}

RuxFight::State RuxFightHost::stateFor(const PlayerData& player, const std::string& key) const {
  const RuxEvening& evening = *_evenings.find(key);
  RuxFight::State state;
  state.places = static_cast<int>(evening.entrants.size());
  state.round = evening.over ? RuxFightPlan::kOver : evening.round;
  state.status = evening.over ? RuxStatus::kShow : _plan.statusAt(secondOf(evening));
  // Before the first round and after the end there is no stage with times of its own, and `times`
  // stays as it is.
  if (state.round >= 1 && !evening.over) {
    const RuxStageTime plan = _plan.timesOf(state.round);
    // The plan counts in seconds of the day, while clients need server seconds. timeOf() goes by
    // the clock of this evening, which can differ from the real one.
    state.times = {timeOf(evening, plan.startTime), timeOf(evening, plan.stopFormTime),
                   timeOf(evening, plan.beginFightTime), timeOf(evening, plan.endTime)};
  }
  state.applyEndTime = timeOf(evening, _plan.applyEnds);
  state.betEndTime = timeOf(evening, _plan.betsEnd);
  state.matchStartTime = timeOf(evening, _plan.matchesBegin);
  for (const Entrant& one : evening.entrants)
    if (constexpr std::size_t kShown = 12; state.status == RuxStatus::kApply && state.names.size() < kShown)
      state.names.push_back(_server.get<Neighbours>().resident(one.rid).name);
  if (const Entrant* own = evening.find(player.roleId())) {
    state.place = evening.placeOf(own->rid);
    state.rivals = rivalsOf(key, *own);
    const RuxFightPlayer teams = fullCardOf(key, *own);
    for (const auto& [round, team] : teams.getFirstTeam()) state.firstTeam[std::to_string(round)] = team;
    for (const auto& [number, team] : teams.getFinalTeam()) state.finalTeam[std::to_string(number)] = team;
    // The rivals end where the player dropped out, so a missing entry for the present round means
    // that the contest is over for this player.
    const bool out = evening.over || !state.rivals.contains(std::to_string(evening.round));
    // Round 0 must be asked for first: it has no rival, and `out` is true there although nobody
    // has lost yet.
    state.myStatus = evening.round == 0 ? RuxMyStatus::kApply : out ? RuxMyStatus::kGameOver : RuxMyStatus::kFighting;
  }
  state.finalMatchTree = treeOf(key);
  for (const std::string& rid : evening.eight) state.topEight.push_back(cardOf(rid));
  if (evening.over) state.top3 = bestThree(key);
  // Until the fights begin, the best three of the evening before are on show.
  if (const std::string last = lastEvening(player); state.status <= RuxStatus::kApply && !last.empty())
    state.top3 = bestThree(last);
  return state;
}

}  // namespace qel
