/*
 * Derives towns of computer players from a seed and the days since the town began, and answers
 * questions about them and about people by role id. find() turns an id into a town and an index,
 * and town() builds that town on first use. The age gives a level, the level gives heroes, and
 * their combat is worked out in a World made for it. As that is slow, combats and teams are
 * cached, and followDay() has to run before a town's daily caches are read. For people the same
 * questions are answered from the server's records.
 */
#include "server/neighbours/Neighbours.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <set>
#include <unordered_map>
#include <utility>

#include "common/Number.h"
#include "common/Tree.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/stage.h"
#include "qel/gameplay/chat/model/ChatOccasionRow.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/equip/EquipStepRow.h"
#include "qel/gameplay/develop/model/hero/HeroAttributes.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillSlots.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/setting/model/PlayerHeadRow.h"
#include "qel/gameplay/stage/model/StagePointRow.h"
#include "server/core/Lived.h"
#include "server/core/Server.h"
#include "server/core/Timing.h"
#include "server/neighbours/People.h"

namespace qel {
namespace {

/// The strength of a hero at a level.
using HeroCombats = std::map<std::pair<std::string, int>, double, std::less<>>;

// A person's secret: when he was last online, in server milliseconds.
constexpr const char* kSeen = "neighbours.seen";
/// The server's secret with the days on which it ran, the latest last.
constexpr const char* kAwake = "neighbours.awake";
constexpr std::size_t kAwakeKept = 60;
// Whole days, cut off at the same moment for everybody. Two times on the same day give the same
// number, which is how days are compared below.
std::int64_t dayNumberOf(std::int64_t millis) { return millis / 1000 / TimeUtil::kDaySeconds; }
constexpr double kDayMillis = 1000.0 * TimeUtil::kDaySeconds;
// Milliseconds.
constexpr std::int64_t kHalfHour = 30 * 60'000;
constexpr int kClubSize = 25;
constexpr int kSlogans = 80;

/// From which level on heroes of a rarity join.
int firstLevel(std::int64_t rarity) { return rarity >= 14 ? 30 : rarity == 13 ? 8 : 1; }

/// How many heroes a neighbour has in a team, and how many in all.
int teamSize(int level) { return level < 12 ? 4 : level < 22 ? 5 : 6; }
// At level 40 that is 6 + 8 = 14 heroes. From level 55 on the limit of 17 holds.
int ownedHeroes(int level) { return std::min(teamSize(level) + level / 5, 17); }

// A neighbour grows in so many steps from one level to the next, one hero of the team in each.
constexpr int kSteps = 6;

/// The combat of neighbours' teams, so that only those that have grown since yesterday are worked out anew.
class TeamCombats {
 public:
  explicit TeamCombats(Server&) {}
  struct Entry {
    // The neighbour's own pace of growth. It tells whose combat this is, because another neighbour may come to lie at
    // the same address.
    double pace = 0;
    // Matches no real step: levels begin at 1, so steps begin at 6.
    int step = -1;
    double combat = 0;
  };
  /// The neighbour's entry for a step of growth. Each has one for even and one for odd steps, because rankings need the
  /// combat of yesterday beside that of today.
  Entry& of(const Neighbour& neighbour, int step) { return _known[&neighbour][static_cast<std::size_t>(step % 2)]; }

 private:
  std::unordered_map<const Neighbour*, std::array<Entry, 2>> _known;
};

std::vector<std::string> words(ConfigReader& config, const char* table) {
  std::vector<std::string> words;
  for (const std::string& id : config.getKeysOfTable(table))
    words.push_back(config.getDataByNameIdAndKey(table, id, table).text());
  return words;
}

// The fraction has to be below 1, as randomFor() gives it: 0.99 of 80 words is index 79, while 1
// would lie behind the end. The list must not be empty.
const std::string& drawn(const std::vector<std::string>& from, double fraction) {
  return from[static_cast<std::size_t>(fraction * static_cast<double>(from.size()))];
}

// Makes a World with the same clock, tables and server time, but without a player's data. Heroes
// can be applied to it without touching the server's own World.
std::unique_ptr<World> worldLike(World& world) {
  auto made = std::make_unique<World>(world.clock(), world.random(), world.config(), world.strings());
  made->setServerOffset(world.serverMillis() - world.clock().wallMillis());
  return made;
}

}  // namespace

Neighbours::Neighbours(Server& server)
    : _server(server),
      _titles(words(server.world().config(), "NameTitle")),
      _firsts(words(server.world().config(), "NameFirst")),
      _lasts(words(server.world().config(), "NameLast")) {
  // {seed, renamed: [name]}, and when the town began, as updateBeginning() keeps it.
  if (std::as_const(server).secret("neighbours").isNull())
    server.secret("neighbours") =
        Value::map({{"seed", server.world().random().random(1, 1 << 30)}, {"began", server.world().serverMillis()}});
  // Read back after a possible first write, so that a new town and an old one go the same way from
  // here.
  const Value& stored = std::as_const(server).secret("neighbours");
  _seed = static_cast<std::uint64_t>(stored["seed"].integer());
  _began = stored["began"].integer();
  // The service is made now, so that it hears of every change.
  server.get<People>();
  // A contest that has lost its order can begin anew, because people enter it again with their next visit.
  server.canBeginAnew([](std::string_view secret) { return secret.find("contest.") != std::string_view::npos; });
  server.onLogin([this](PlayerData& person) {
    constexpr int kSomeDays = 3;
    const std::int64_t now = _server.world().serverMillis();
    // Has to be read before it is overwritten below. Somebody who was away for 80 hours counts as
    // back, somebody after 70 hours doesn't, and neither does a person without an entry, whose
    // time is 0.
    const std::int64_t seen = std::as_const(person).secret(kSeen).integer();
    if (seen > 0 && static_cast<double>(now - seen) >= kSomeDays * kDayMillis) {
      _back.insert_or_assign(person.roleId(), now);
      addNews({.roleId = "", .occasion = "Back"});
    }
    person.secret(kSeen) = now;
    // Otherwise staysAway() would go on treating the person as away today whenever he isn't
    // online.
    _away.erase(person.roleId());
    noteDay();
    // A person's name takes precedence: a neighbour who bears it gets another one.
    freeName(person.at("player.nickname").view());
  });
  server.onLeaving([this](PlayerData& person) {
    person.secret(kSeen) = _server.world().serverMillis();
    noteDay();
  });
  // Whoever stays for days doesn't log in again, but is here all the same.
  every(server, "neighbours.seen", 6 * 3600, 0, [this](std::int64_t) {
    // Also notes a day on which nobody logs in or leaves, as daysMissed() counts the days on which
    // the server ran.
    noteDay();
    _server.forEverybody([this](PlayerData& person) { person.secret(kSeen) = _server.world().serverMillis(); });
  });
  server.onPoll([this] { computeSomeCombats(); });
}

// --- who they are

std::string Neighbours::roleId(int number, int town) const {
  // Town 0 stands for the server's own: number 12 on server 1 is "n12_1".
  return "n" + std::to_string(number) + "_" + std::to_string(town ? town : _server.id());
}

// Builds a town when it is first asked for. Its seed is the stored one plus its distance from the
// server's own town, so the same neighbours come out after each restart. The id has to be set
// before nameAll(), which reads it.
Neighbours::Town& Neighbours::town(int id) const {
  Town& town = _towns[id];
  if (!town.neighbours.empty()) return town;
  town.id = id;
  for (int number = 1; number <= kPerTown; ++number)
    town.neighbours.emplace_back(_seed + static_cast<std::uint64_t>(id - _server.id()), number);
  nameAll(town);
  // Neighbours who go on playing longest share a club, so that some clubs stay lively for good.
  std::vector<const Neighbour*> faithful;
  // The pointers are taken once all neighbours are in place, because adding more could move them.
  for (const Neighbour& neighbour : town.neighbours) faithful.push_back(&neighbour);
  std::ranges::stable_sort(faithful, [](auto* a, auto* b) { return a->daysOfZeal() > b->daysOfZeal(); });
  town.clubs.resize(faithful.size());
  // The 25 with the longest zeal get club 0, the next 25 club 1. The result is stored by the
  // neighbour's number less one, not by rank, and clubOf() adds 1 for the outside.
  for (std::size_t i = 0; i < faithful.size(); ++i)
    town.clubs[static_cast<std::size_t>(faithful[i]->number() - 1)] = static_cast<int>(i) / kClubSize;
  return town;
}

// Takes an id such as "n12_3" apart into town 3 and index 11. Anything that isn't exactly the id
// of a neighbour gives a null town, and callers test for that to tell neighbours from people.
std::pair<Neighbours::Town*, int> Neighbours::find(std::string_view roleId) const {
  int number = 0, id = 0;
  const char* end = roleId.data() + roleId.size();
  if (!isNeighbour(roleId)) return {};
  const auto first = std::from_chars(roleId.data() + 1, end, number);
  // The end is checked before the character is read. Without digits, or with too many, from_chars
  // leaves the number at 0, which the range turns down.
  if (first.ptr == end || *first.ptr != '_' || number < 1 || number > kPerTown) return {};
  const auto second = std::from_chars(first.ptr + 1, end, id);
  constexpr int kTowns = 8;
  // On server 1 the towns 1 to 8 pass. The limit comes before town(), which would build a whole
  // town for any id that it gets.
  if (second.ptr != end || id < _server.id() || id >= _server.id() + kTowns) return {};
  // "n007_1" is nobody's id, but a client may send it.
  if (roleId != this->roleId(number, id)) return {};
  return {&town(id), number - 1};
}

// Null for people and for malformed ids. The neighbour belongs to the town, so the caller doesn't
// own the pointer.
const Neighbour* Neighbours::neighbour(std::string_view roleId) const {
  const auto [town, place] = find(roleId);
  return town ? &town->neighbours[static_cast<std::size_t>(place)] : nullptr;
}

// The attempt takes the place of the time in randomFor(), so that each attempt gives a different
// but repeatable draw. One name in five begins with a title instead of a first name.
std::string Neighbours::nameOf(const Neighbour& neighbour, int attempt) const {
  const bool titled = neighbour.randomFor("titled", attempt) < 0.2;
  return drawn(titled ? _titles : _firsts, neighbour.randomFor("first", attempt)) +
         drawn(_lasts, neighbour.randomFor("last", attempt));
}

// Gives names to the whole town from scratch. As the draws are fixed and the renamings are
// replayed in their stored order, the same names come out after a restart.
void Neighbours::nameAll(Town& town) const {
  const auto longest = static_cast<std::size_t>(_server.world().config().constant("Player_NameLength").at(1).integer());
  std::set<std::string, std::less<>> taken;
  // Tries one attempt after another until a name is short enough and not taken. A name that is too
  // long isn't entered in `taken`. The tables have to offer enough short combinations for the
  // town, because the search ends only with a free one.
  const auto name = [&](const Neighbour& neighbour, int attempt) {
    std::string name = nameOf(neighbour, attempt);
    while (utf8Length(name) > longest || !taken.insert(name).second) name = nameOf(neighbour, ++attempt);
    return name;
  };
  // Cached teams were built with the old names, so they go, too.
  town.names.clear();
  town.teams.clear();
  // The order of the numbers decides who keeps a name that two would draw: the lower number gets
  // it, and the other tries again.
  for (const Neighbour& neighbour : town.neighbours) town.names.push_back(name(neighbour, 0));
  if (town.id != _server.id()) return;
  // The name given away is still in `taken`, so nobody draws it again in this pass. Attempts from
  // 1000 on keep these draws apart from the usual ones.
  for (const Value& given : std::as_const(_server).secret("neighbours")["renamed"].items())
    for (std::size_t i = 0; i < town.names.size(); ++i)
      if (town.names[i] == given.view()) town.names[i] = name(town.neighbours[i], 1000);
}

// Called with the nickname of whoever logs in. Nothing is stored unless a neighbour bears that
// name; if one does, the name joins the stored list first, because nameAll() reads the renamings
// from there.
void Neighbours::freeName(std::string_view name) {
  Town& town = this->town(_server.id());
  if (std::ranges::find(town.names, name) == town.names.end()) return;
  _server.secret("neighbours").edit("renamed").push(name);
  nameAll(town);
}

// --- how they grow

int Neighbours::clubOf(const Neighbour& neighbour) const {
  return 1 + town(_server.id()).clubs[static_cast<std::size_t>(neighbour.number() - 1)];
}

int Neighbours::clubs() const { return kPerTown / kClubSize; }

std::vector<std::string> Neighbours::clubMembers(int club) const {
  std::vector<const Neighbour*> members;
  for (const Neighbour& one : town(_server.id()).neighbours)
    if (clubOf(one) == club) members.push_back(&one);
  std::ranges::stable_sort(members, [](auto* a, auto* b) { return a->daysOfZeal() > b->daysOfZeal(); });
  std::vector<std::string> ids;
  for (const Neighbour* one : members) ids.push_back(roleId(one->number()));
  return ids;
}

double Neighbours::age() const {
  // On a wrong date before its first day, the town is as it was then.
  return std::max(static_cast<double>(_server.world().serverMillis() - _began) / kDayMillis, 0.0);
}

// Gives seconds, while the stored value is in milliseconds. The beginning is worked out on a copy
// here, and noteDay() is what stores a change.
std::int64_t Neighbours::began() const {
  Value town = std::as_const(_server).secret("neighbours");
  return updateBeginning(town, _server.world().serverMillis()) / 1000;
}

std::vector<std::string> Neighbours::possibleHeroes(const Neighbour& neighbour, int level) const {
  ConfigReader& config = _server.world().config();
  std::vector<std::pair<double, std::string>> guards, others;
  for (const HeroBaseRow& hero : config.rows<HeroBaseRow>()) {
    if (level < firstLevel(hero.rarity)) continue;
    auto& kind = hero.type == HeroType::kTank ? guards : others;
    // The number drawn for a hero's id doesn't depend on the level. So favourites keep their order
    // as a neighbour grows, and rarities that open later only slip in between.
    kind.emplace_back(neighbour.randomFor(hero.id), hero.id);
  }
  std::ranges::sort(guards);
  std::ranges::sort(others);
  // Two guards first, then all others, then the other guards; the favourites of each kind first.
  std::vector<std::string> heroes;
  // With fewer than two guards in reach, all of them come first and the last loop adds none.
  const std::size_t firstGuards = std::min<std::size_t>(2, guards.size());
  for (std::size_t i = 0; i < firstGuards; ++i) heroes.push_back(guards[i].second);
  for (const auto& [fraction, id] : others) heroes.push_back(id);
  for (std::size_t i = firstGuards; i < guards.size(); ++i) heroes.push_back(guards[i].second);
  return heroes;
}

// Each further place lags a sixth of a level behind the one before. At level 20.5 the first four
// heroes have level 20, since the fourth is at exactly 20.0, and the fifth has 19. So one hero of
// a team of six rises with each step, and combat() can rely on steps.
std::vector<std::pair<std::string, int>> Neighbours::heroes(const Neighbour& neighbour, double level, int count) const {
  std::vector<std::pair<std::string, int>> heroes;
  for (const std::string& id : possibleHeroes(neighbour, static_cast<int>(level)))
    if (const auto place = static_cast<int>(heroes.size()); place < count)
      heroes.emplace_back(id, std::max(static_cast<int>(level - place / static_cast<double>(kSteps)), 1));
  return heroes;
}

// Compares the heroes owned on the last two whole days and returns the first new one, or "" when
// there is none. Whole days keep the answer the same until the next one begins.
std::string Neighbours::joinedToday(const Neighbour& neighbour) const {
  const double today = floorFixed(age());
  const auto owned = [&](double day) {
    const int level = static_cast<int>(neighbour.level(day));
    std::vector<std::string> heroes = possibleHeroes(neighbour, level);
    // Without the minimum, resize() would fill the list with empty ids when fewer heroes are
    // possible than a neighbour could own.
    heroes.resize(std::min<std::size_t>(heroes.size(), static_cast<std::size_t>(ownedHeroes(level))));
    return heroes;
  };
  if (today < 1) return {};
  const std::vector<std::string> before = owned(today - 1);
  for (const std::string& id : owned(today))
    if (std::ranges::find(before, id) == before.end()) return id;
  return {};
}

void Neighbours::addNews(News news) {
  constexpr std::size_t kMost = 100;
  World& world = _server.world();
  news.time = world.serverMillis();
  // News of this kind is dated one to three minutes ahead, the rest carries the present time.
  if (world.config().row<ChatOccasionRow>(news.occasion).from == "person")
    news.time += world.random().random(60'000, 180'000);
  // At a hundred entries the one added first makes room.
  if (_news.size() >= kMost) _news.erase(_news.begin());
  _news.push_back(std::move(news));
}

void Neighbours::noteSpeaking(std::string_view roleId) {
  _spoke.insert_or_assign(std::string(roleId), _server.world().serverMillis());
}

// True for half an hour after a login that followed days of absence. The entry stays in `_back`
// afterwards and is simply too old.
bool Neighbours::isBack(const PlayerData& person) const {
  const auto back = _back.find(person.roleId());
  return back != _back.end() && _server.world().serverMillis() - back->second < kHalfHour;
}

// Searches all heroes that the neighbour owns at this level, not just the team. For a hero whom he
// doesn't have, an empty GrownHero comes back.
Neighbours::GrownHero Neighbours::hero(const Neighbour& neighbour, double level, std::string_view heroId) const {
  for (const auto& [id, grown] : heroes(neighbour, level, ownedHeroes(static_cast<int>(level))))
    if (id == heroId) {
      const Value data = heroData(id, grown);
      return {id, grown, data["star"].asInt(), data["quality"].asInt(), heroCombat(id, grown)};
    }
  return {};
}

// Looks only at the team's heroes and leaves star and quality at 0, which saves building the
// hero's data. hero() fills them in. Of two equally strong heroes the earlier place wins.
Neighbours::GrownHero Neighbours::bestHero(const Neighbour& neighbour, double level) const {
  GrownHero best;
  for (const auto& [id, grown] : heroes(neighbour, level, teamSize(static_cast<int>(level))))
    if (const double combat = heroCombat(id, grown); combat > best.combat) best = {id, grown, 0, 0, combat};
  return best;
}

// Invents a hero's whole state from his id and level. Nothing else may flow in, because
// heroCombat() keeps its results by these two alone.
Value Neighbours::heroData(std::string_view heroId, int level) const {
  World& world = _server.world();
  ConfigReader& config = world.config();
  const HeroPrototype& prototype = world.get<PrototypeFactory>().getHeroPrototype(heroId);
  const HeroGrowth growth(world);
  Value hero = growth.newHero(heroId);
  // One star at level 17, ten at level 100, and never fewer than a new hero has.
  const int star = static_cast<int>(std::clamp<double>(std::round(1 + (level - 17) * 0.107), hero["star"].number(),
                                                       config.constant("Hero_Maxstar").number()));
  int quality = hero["quality"].asInt();
  // The level is checked for the quality that is left behind, not for the next one. The climb ends
  // at the first that asks for more, or at the last quality.
  while (growth.nextQuality(quality) > 0 && growth.levelForQuality(quality) <= level)
    quality = growth.nextQuality(quality);
  hero.set("level", level);
  hero.set("star", star);
  hero.set("quality", quality);

  const SkillSlots slots(config);
  Value skills = Value::map();
  // A slot is included once the hero has the stars for it; one without a star requirement counts
  // as 0 and is open from the beginning. Skills have the hero's own level.
  for (const std::string_view kind : {SkillSlotType::kUnique, SkillSlotType::kSkill, SkillSlotType::kPassive})
    for (const std::string& slot : slots.ofKind(kind))
      if (prototype.getStarByslotSkillId(slot).value_or(0) <= star)
        skills.set(slot, Value::map({{"level", level}, {"lock", static_cast<int>(SkillLockState::kUnLock)}}));
  hero.set("skills", skills);

  Value pieces = Value::map();
  for (const char* piece : {"_E1", "_E2", "_E3", "_E4"}) {
    const std::string id = std::string(heroId) + piece;
    std::string step = config.row<"HeroEquipBase">(id)["EquiplQualityId"].text();
    // Climbs one step of quality at a time. It needs the level of the present step and the player
    // level of the next, and the empty check comes first because the next row is read only after
    // it.
    for (;;) {
      const auto& row = config.row<EquipStepRow>(step);
      const std::string& next = row.nextQuality;
      if (next.empty() || level < row.level || level < config.row<EquipStepRow>(next).playerLevelLimit) break;
      step = next;
    }
    pieces.set(
        id, Value::map({{"level", level}, {"qualityId", step}, {"quality", config.row<EquipStepRow>(step).quality}}));
  }
  hero.set("equips", pieces);
  return hero;
}

double Neighbours::heroCombat(const std::string& heroId, int level) const {
  // The results are kept with the tables, because each takes a World to work out, and all towns can use them.
  auto& combats = _server.world().config().derived<HeroCombats>();
  // The key has no neighbour in it: two neighbours with the same hero at the same level share one
  // result.
  const auto known = combats.find(std::pair(heroId, level));
  if (known != combats.end()) return known->second;
  const auto world = worldLike(_server.world());
  world->get<HeroAttributes>();
  world->get<PlayerSync>().apply(Value::map(
      {{"player",
        Value::map({{"level", level},
                    {"develop", Value::map({{"heroes", Value::map({{heroId, heroData(heroId, level)}})}})}})}}));
  const Hero* hero = world->get<HeroList>().getHeroById(heroId);
  return combats[{heroId, level}] = hero->getCombat();
}

double Neighbours::combat(const Neighbour& neighbour, double level) const {
  const auto step = static_cast<int>(floorFixed(level * kSteps));
  TeamCombats::Entry& known = _server.get<TeamCombats>().of(neighbour, step);
  // Both must match: the step because even and odd ones share two entries, the pace because of
  // reused addresses.
  if (known.step == step && known.pace == neighbour.pace()) return known.combat;
  double sum = 0;
  for (const auto& [id, grown] : heroes(neighbour, level, teamSize(static_cast<int>(level))))
    sum += heroCombat(id, grown);
  known = {neighbour.pace(), step, sum};
  return sum;
}

// Empties what was worked out for a day as soon as another one begins, also when the date goes
// backwards. The combats become -1, which means unknown, and computeSomeCombats() starts again
// from the first neighbour.
void Neighbours::followDay(Town& town) const {
  const auto day = static_cast<std::int64_t>(floorFixed(age()));
  if (std::exchange(town.day, day) == day) return;
  town.combats.assign(town.neighbours.size(), -1);
  town.teams.clear();
  town.computed = 0;
}

double Neighbours::combat(Town& town, int place) const {
  followDay(town);
  double& sum = town.combats[static_cast<std::size_t>(place)];
  const Neighbour& neighbour = town.neighbours[static_cast<std::size_t>(place)];
  // Uses the town's day instead of the exact age, so that a ranking stays the same all day. The
  // reference into `combats` remains valid, because the other combat() doesn't touch the town.
  if (sum < 0) sum = combat(neighbour, neighbour.level(static_cast<double>(town.day)));
  return sum;
}

/// Works out the combat of a few neighbours at each poll, so that the first look at a list needn't wait for a thousand.
void Neighbours::computeSomeCombats() {
  constexpr int kAtOnce = 4;
  Town& own = town(_server.id());
  followDay(own);
  // The counter also passes neighbours whom somebody has already asked about, at almost no cost.
  // Once it reaches the end, polls do nothing here until followDay() sets it back.
  for (int i = 0; i < kAtOnce && own.computed < kPerTown; ++i) combat(own, own.computed++);
}

int Neighbours::level(std::string_view roleId, double daysLater) const {
  // The sum is rounded down, not its parts: at an age of 10.7 days and half a day later, the level
  // is that of day 11. For people `daysLater` has no effect.
  if (const Neighbour* one = neighbour(roleId)) return static_cast<int>(one->level(floorFixed(age() + daysLater)));
  return _server.read(roleId, "player.level").asInt();
}

double Neighbours::combat(std::string_view roleId) const {
  if (const auto [town, place] = find(roleId); town) return combat(*town, place);
  return _server.read(roleId, "player.topHeroesCombat").number();
}

// Builds a World in which the neighbour is the player, so that the ordinary team and battle code
// can work with him. Null for people, who have a World of their own.
std::unique_ptr<World> Neighbours::worldOf(std::string_view roleId, int places) const {
  const Neighbour* one = neighbour(roleId);
  if (!one) return nullptr;
  // For modes with more places than usual, a neighbour also sends heroes who are in no other team.
  constexpr int kOrdinary = 6;
  // With six places a neighbour at level 15 sends five heroes, his usual team. With nine places he
  // sends nine.
  const int count =
      places > kOrdinary ? places : std::min(places, teamSize(static_cast<int>(one->level(floorFixed(age())))));
  Value heroes = Value::map();
  for (const auto& [id, level] : this->heroes(*one, one->level(floorFixed(age())), count))
    heroes.set(id, heroData(id, level));
  const Resident card = resident(roleId);
  auto world = worldLike(_server.world());
  world->get<HeroAttributes>();
  world->get<PlayerSync>().apply(Value::map({{"player", Value::map({{"rid", card.roleId},
                                                                    {"nickname", card.name},
                                                                    {"headImg", card.head},
                                                                    {"level", card.level},
                                                                    {"develop", Value::map({{"heroes", heroes}})}})}}));
  return world;
}

// Gives a team as battles take it. For a person it comes from his live World, and `matrix` plays
// no part; for a neighbour it is his strongest line-up, and `defends` plays no part. An id that
// belongs to neither ends in a null Value.
Value Neighbours::team(std::string_view roleId, std::string_view teamType, std::string_view matrix,
                       bool defends) const {
  const std::string_view environment = teamType == TeamType::kMain ? GameEnvType::kNormal : teamType;
  if (PlayerData* person = isNeighbour(roleId) ? nullptr : _server.player(roleId)) {
    World& world = person->world();
    const TeamRules rules(world);
    return battlePlayerData(world, defends ? rules.forDefence(teamType) : rules.forFight(teamType), environment);
  }
  World& tables = _server.world();
  const BattleMatrixRow& layout =
      matrix.empty() ? TeamRules(tables).layout(teamType) : tables.config().row<BattleMatrixRow>(matrix);
  Town* town = find(roleId).first;
  if (!town) return {};
  // Has to come before the lookup: the key holds no day, so yesterday's teams must be gone by
  // then.
  followDay(*town);
  const std::string key = std::string(roleId) + ' ' + std::string(environment) + ' ' + layout.id;
  if (const auto known = town->teams.find(key); known != town->teams.end()) return known->second;
  const auto world = worldOf(roleId, layout.places() + layout.substitution);
  // Each team takes 20 KB.
  constexpr std::size_t kMostTeams = kPerTown;
  // The cache is emptied as a whole when full, not entry by entry. That costs only time, because a
  // team can be built again at any moment.
  if (town->teams.size() >= kMostTeams) town->teams.clear();
  return town->teams[key] =
             battlePlayerData(*world, TeamRules(*world).strongest(layout, layout.substitution), environment);
}

// --- what others see

Resident Neighbours::resident(std::string_view roleId) const {
  // Level and combat come from functions that know both kinds. The rest is derived for neighbours
  // and read from the records for people.
  Resident resident;
  resident.roleId = roleId;
  resident.level = level(roleId);
  resident.combat = combat(roleId);
  if (const auto [town, place] = find(roleId); town) {
    const Neighbour& one = town->neighbours[static_cast<std::size_t>(place)];
    const Strings& strings = _server.world().strings();
    const auto numbered = [&](const char* key, int number) { return strings.get(key + std::to_string(number)); };
    resident.isNeighbour = true;
    resident.name = town->names[static_cast<std::size_t>(place)];
    // The head of a favourite hero, the first who is no guard.
    const auto& heads = _server.world().config().rows<PlayerHeadRow>();
    // Index 2 is the first hero after the two guards that possibleHeroes() puts in front, so the
    // tables need at least two guards and another hero. Level 100 lets all rarities in, which
    // keeps the head the same while the neighbour grows.
    const auto head = std::ranges::find(heads, possibleHeroes(one, 100)[2], &PlayerHeadRow::heroBelong);
    if (head != heads.end()) resident.head = head->id;
    resident.camp = campOf(one.number());
    // A draw of 0.5 gives 0.5 * 80 = 40 and so slogan 41; the numbers run from 1 to 80.
    resident.slogan = numbered("Player_Slogan_", 1 + static_cast<int>(one.randomFor("slogan") * kSlogans));
    resident.club = numbered("Club_NameIdea_", 1 + town->clubs[static_cast<std::size_t>(place)]);
  } else {
    resident.name = _server.read(roleId, "player.nickname").text();
    resident.head = _server.read(roleId, "player.headImg").text();
    resident.headFrame = _server.read(roleId, "player.headFrame").text();
    resident.camp = _server.read(roleId, "player.groupId").text();
    resident.slogan = _server.read(roleId, "player.slogan").text();
  }
  // Once set, this function decides for people and neighbours alike and replaces the club found
  // above. Without it people have no club here.
  if (_clubName) resident.club = _clubName(roleId);
  // Comes after both branches, because it needs the head that they have set.
  resident.model = _server.world().config().row<PlayerHeadRow>(resident.head).model;
  return resident;
}

bool Neighbours::online(std::string_view roleId) const {
  const Neighbour* one = neighbour(roleId);
  if (!one) return _server.isHere(roleId);
  const auto spoke = _spoke.find(roleId);
  // Whoever has just written in the chat must not look absent, whatever the timetable below says.
  if (spoke != _spoke.end() && _server.world().serverMillis() - spoke->second < kHalfHour) return true;
  // Neighbours are online for half an hour at noon or in the evening, those with a high pace() at both times.
  const TimeUtil time(_server.world());
  const DateTime now = time.remoteDate(time.now());
  const auto day = static_cast<std::int64_t>(floorFixed(age()));
  // With full zeal a neighbour comes every day, with half of it on six days of ten, and with none
  // left still on one day of five.
  if (one->randomFor("comes", day) > 0.2 + 0.8 * one->zeal(age())) return false;
  const double minute = now.hour * 60 + now.min;
  const auto within = [&](double from, double to, const char* purpose) {
    // The start is drawn by day and purpose, so it is the same whenever somebody asks that day. At
    // noon a draw of 0.5 gives 12:15, and the neighbour stays until just before 12:45.
    const double start = from + one->randomFor(purpose, day) * (to - from);
    return minute >= start && minute < start + 30;
  };
  const bool noon = within(11 * 60, 13.5 * 60, "noon"), evening = within(18 * 60, 21.5 * 60, "evening");
  // Those with less pace come once a day, at noon on about four days of ten and otherwise in the
  // evening.
  return one->pace() > 1 ? noon || evening : one->randomFor("when", day) < 0.4 ? noon : evening;
}

// `part` has to be in small letters already, because only the names are converted. An empty one
// matches every name. Searches the server's own town, not people.
std::vector<std::string> Neighbours::findByName(std::string_view part) const {
  const Town& own = town(_server.id());
  std::vector<std::string> found;
  for (std::size_t i = 0; i < own.names.size(); ++i)
    if (inSmallLetters(own.names[i]).find(part) != std::string::npos) found.push_back(roleId(static_cast<int>(i) + 1));
  return found;
}

std::int64_t Neighbours::lastSeen(std::string_view roleId) const {
  return isNeighbour(roleId) ? 0 : _server.readSecret(roleId, kSeen).integer();
}

int Neighbours::daysAway(std::string_view roleId) const {
  const auto away = static_cast<double>(_server.world().serverMillis() - lastSeen(roleId));
  // Counts full days since the last visit, not dates: 36 hours are one day, and 20 hours are none
  // even with a midnight between.
  const int days = static_cast<int>(away / kDayMillis);
  // The person may be back without a login, or with one that is under way.
  return days > 0 && online(roleId) ? 0 : days;
}

bool Neighbours::staysAway(std::string_view roleId) const {
  constexpr int kWeek = 7;
  if (isNeighbour(roleId)) return false;
  // findOthers() may come across thousands of people who stay away, so each is looked up only once a day.
  const std::int64_t today = dayNumberOf(_server.world().serverMillis());
  // The remembered ids hold for one day and are dropped on the first call of another.
  if (std::exchange(_awayOn, today) != today) _away.clear();
  if (_away.contains(roleId)) return !online(roleId);
  if (daysMissed(roleId) < kWeek) return false;
  // Only a yes is remembered. Somebody who isn't away is worked out again at each call, and a
  // login takes the id out.
  _away.emplace(roleId);
  return true;
}

void Neighbours::noteDay() {
  const std::int64_t now = _server.world().serverMillis();
  Value town = std::as_const(_server).secret("neighbours");
  _began = updateBeginning(town, now);
  // Written only when updateBeginning() has altered the copy.
  if (town != std::as_const(_server).secret("neighbours")) _server.secret("neighbours") = std::move(town);
  Value& awake = _server.secret(kAwake);
  // Only the last entry is compared, so a day is noted once however often this runs. When the date
  // jumps back, the same number can appear twice: 100, 101, 100.
  if (awake.empty() || awake.at(awake.size() - 1).integer() != dayNumberOf(now)) awake.push(dayNumberOf(now));
  tree::keepLast(awake, kAwakeKept);
}

// Counts the days on which the server ran since the person's last visit, so that a pause of the
// server drives nobody away. With noted days 100, 101 and 105, somebody last seen on day 101 has
// missed one day, not four.
int Neighbours::daysMissed(std::string_view roleId) const {
  const int away = daysAway(roleId);
  const std::int64_t seen = dayNumberOf(lastSeen(roleId));
  const Value& awake = std::as_const(_server).secret(kAwake);
  const int kept = static_cast<int>(awake.size());
  // The days are in the order in which they were lived. After a wrong date that is not the order of their numbers.
  for (int since = 0; since < kept; ++since)
    if (awake.at(static_cast<std::size_t>(kept - 1 - since)).integer() == seen) return since;
  // The last visit is no longer, or not yet, among the noted days. Then the calendar decides, but
  // no more days can be missed than are noted.
  return std::min(away, kept);
}

// The chance depends on the ratio of the two combats alone. Equals get 0.5; with a sharpness of
// 6.5 somebody ten percent stronger wins about 65 times in 100, and against a rival of double
// strength about once in 90.
double Neighbours::chance(double combat, double rival, double sharpness) {
  // Also keeps the division below from having a zero under it.
  if (combat <= 0) return 0;
  return 1 / (1 + std::pow(rival / combat, sharpness));
}

// --- whom one meets

int Neighbours::unlockLevel(std::string_view function) const {
  ConfigReader& config = _server.world().config();
  const Value& condition = config.row<UnlockSystemRow>(function).condition;
  // A stage as the condition is translated into the level at which it opens, so that neighbours,
  // who play no stages, can be measured by it. It goes before a level condition.
  if (condition.has("STAGE")) return config.row<StagePointRow>(condition["STAGE"].text()).openLevel;
  return condition["LEVEL"].asInt(1);
}

// Looks at the level alone, for people as well. Whether a person has really finished the stage
// isn't asked here.
bool Neighbours::canUse(std::string_view roleId, std::string_view function, double daysLater) const {
  return level(roleId, daysLater) >= unlockLevel(function);
}

// Finds up to `count` role ids close to the person in strength. People come first, even when a
// neighbour would be nearer, and neighbours of the own town fill what is left. The list can be
// shorter when too few fit.
std::vector<std::string> Neighbours::findOthers(PlayerData& person, std::string_view function, int count, Among among,
                                                const Fits& fits) const {
  const double own = combat(person.roleId());
  // Appends until `to` holds `count` ids in all, so whatever is already in it uses up places.
  const auto nearest = [&](std::vector<std::pair<double, std::string>> found, std::vector<std::string>& to) {
    std::ranges::sort(found);
    for (const auto& [distance, id] : found)
      if (static_cast<int>(to.size()) < count) to.push_back(id);
  };
  // Measures ratios, not differences: with a combat of 999, rivals of 499 and 1999 are equally far
  // away, about 0.69. The added 1 keeps the logarithm defined for a combat of 0.
  const auto distance = [&](double combat) { return std::abs(std::log((combat + 1) / (own + 1))); };
  std::vector<std::string> others;
  std::vector<std::pair<double, std::string>> people, neighbours;
  const int level = unlockLevel(function);
  if (among == Among::Everybody)
    others = _server.get<People>().nearest(own, count, [&](const std::string& id, int reached) {
      // staysAway() stands last because it may have to read records of people who aren't here; the
      // cheaper tests spare it most of that.
      return id != person.roleId() && reached >= level && (!fits || fits(id)) && !staysAway(id);
    });
  if (among == Among::WhoIsHere)
    for (const PlayerData* one : _server.online())
      if (one != &person && one->at("player.level").integer() >= level && (!fits || fits(one->roleId())))
        people.emplace_back(distance(one->at("player.topHeroesCombat").number()), one->roleId());
  nearest(std::move(people), others);
  // Spares going through the whole town, which may have combats still to be worked out.
  if (static_cast<int>(others.size()) >= count) return others;
  Town& ownTown = town(_server.id());
  for (const Neighbour& neighbour : ownTown.neighbours)
    if (const std::string id = roleId(neighbour.number()); canUse(id, function) && (!fits || fits(id)))
      neighbours.emplace_back(distance(combat(ownTown, neighbour.number() - 1)), id);
  nearest(std::move(neighbours), others);
  return others;
}

// Reduces a battle team to the few values by which others see it. The heroes of all waves come
// first, in order, then the substitutes. The card doesn't say to which wave a hero belongs.
Value teamCard(const Value& team) {
  Value card = Value::list();
  const auto add = [&card](const Value& formation) {
    for (const Value& entry : formation.items()) {
      const Value& hero = entry["fighter"];
      card.push(Value::map({{"pos", entry["pos"]},
                            {"id", hero["id"]},
                            {"level", hero["level"]},
                            {"star", hero["star"]},
                            {"quality", hero["quality"]},
                            {"combat", hero["combat"]}}));
    }
  };
  for (const Value& wave : team["waves"].items()) add(wave["formation"]);
  add(team["substitutes"]);
  return card;
}

}  // namespace qel
