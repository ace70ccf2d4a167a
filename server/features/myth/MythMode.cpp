/*
 * Plays a run: makes floors, fills their elements, settles fights and goods, and ends the run. The
 * constructor reads the run from the player's secret data, the methods change `run` in memory, and
 * addChanges() tells the client what is different and stores it. A fight takes several steps:
 * prepareFight() checks the team and writes the setup, battle() reads it back, reward() computes
 * the goods, and applyFight() carries out the result. Questions of strength and perks go to
 * MythFighters, which is asked again after a change, because its caches belong to one state of the
 * run.
 */
#include "server/features/myth/MythMode.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "common/OneOf.h"
#include "common/Shuffle.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/myth.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/grid/model/FloorMaker.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "qel/gameplay/myth/model/MythStageRow.h"
#include "server/core/Goods.h"
#include "server/features/myth/MothWeek.h"
#include "server/features/myth/MythAchievements.h"

namespace qel {
namespace {

namespace codes = protocol::develop;
using protocol::myth::mythPath;

constexpr const char* kGame = "myth.game";
constexpr const char* kKey = "MI_Key";
constexpr int kItem = static_cast<int>(RewardType::kItem);
// Rage that a fighter has when he joins, and the most that joining or changeAnger() can give him.
constexpr double kStartRage = 400, kMostRage = 1000;
constexpr int kLettersOfMap = 5;

double whole(double amount) { return floorFixed(amount); }

Value entry(int type, std::string_view code, double amount) {
  return Value::map({{"type", type}, {"code", code}, {"amount", amount}});
}

// Parties count from 1. An empty text means that there is no such party: prepareFight() refuses
// it, and robotInfo() ends its loop there.
std::string stageAt(const GridElement& enemy, int index) {
  const Value& effect = enemy.getStateEffect();
  return enemy.getType() == ElementType::kElementEnemySel
             ? effect["stages"].at(static_cast<std::size_t>(index) - 1).text()
             : (index == 1 ? effect["stage"].text() : "");
}

/// The party of enemies with this number, or the only one.
const Value& partyOf(const GridElement& enemy, int index) {
  // The keys are "1", "2" and so on, as decideContent() writes them.
  return enemy.getType() == ElementType::kElementEnemySel ? enemy.record()["robotPlayers"][std::to_string(index)]
                                                          : enemy.record()["robotPlayer"];
}

}  // namespace

// Keeps the run as it was read, in written form, so that addChanges() can compare.
MythMode::MythMode(PlayerData& player)
    : run(readFields<MythRun>(std::as_const(player).secret(kGame))), _player(player), _before(writeFields(run)) {}

// A run that isn't open is stored as an empty value, so nothing of it is left for the next one.
void MythMode::store() { _player.secret(kGame) = run.open() ? writeFields(run) : Value(); }

GridTables MythMode::tables() const { return {&_player.world().config(), "MythStage"}; }

// --- floors

GridFloor MythMode::makeFloor() {
  World& world = _player.world();
  ConfigReader& config = world.config();
  GeneralRandom& random = world.random();
  const MythFighters fighters = this->fighters();
  const std::string map = fighters.map().id, seen = mythPath("floors." + map);
  // Has to be read before the present floor is noted two lines below, because that would make the
  // list of floors not empty.
  const bool veryFirst = _player.at(mythPath("floors")).empty();
  // True when the player is deeper on this map than in any run before. If 7 is noted, floor 8
  // counts and floor 7 doesn't. The floor is noted even where no goods are given and the prism is
  // dropped.
  bool prism = run.floor > _player.at(seen).integer();
  if (prism) _player.set(seen, run.floor);
  const bool goods = fighters.bringsGoods();
  prism = prism && goods;
  std::vector<const Value*> kits{&fighters.map().kit, &config.constant("Myth_Kit")};
  if (!goods) kits.insert(kits.begin(), &config.constant("Myth_DustKit"));

  // Chooses the element for a letter of the drawing. An empty value means that nothing stands
  // there.
  const auto kit = [&](char letter) -> Value {
    if (letter == 'B') return Value::map({{"id", fighters.point()["Boss"]}});
    const auto letters = _player.at(mythPath("letters." + map)).asInt();
    // The exchange comes last in the condition, so run.letter is set only when a letter is really
    // placed, and a run has one at most. With two letters picked up, this is number 3. The count
    // rises in pick(), so a letter that was left lying appears again in another run.
    if (letter == 's' && letters < kLettersOfMap && !std::exchange(run.letter, true))
      return Value::map({{"id", "ME_Letter"}, {"text", "Myth_Letter_" + map + "_" + std::to_string(letters + 1)}});
    // The exchange uses the prism up, so only the first 'r' of the floor becomes one.
    if (letter == 'r' && std::exchange(prism, false)) return Value::map({{"id", "ME_Prism_5"}});
    std::string id = randomElementId(kits, letter, random);
    // The test of the size is needed because all_of is true for an empty list: without it each
    // element that offers no heroes would be replaced.
    if (const Value& troupe = config.row<"MythMapElement">(id)["StateEffect"]["heroes"];
        troupe.size() > 0 &&
        std::ranges::all_of(troupe.items(), [&](const Value& hero) { return fighters.includes(hero.view()); }))
      // All heroes whom the element offers are in the run already, so another element takes its place.
      id = "ME_Own";
    return id.empty() ? Value() : Value::map({{"id", id}});
  };
  const FloorMaker maker(tables(), kit, random);
  // The player's very first floor is always the same, because the tutorial takes place there.
  if (veryFirst) {
    // Noted like any other drawing, so that the choice for the next floor knows about it.
    run.drawings.push_back("Hem");
    GridFloor floor = maker.make("Hem", false);
    floor.put({2, 1}, Value::map({{"id", "ME_Strangers"}}));
    // As much dust as the first perk costs.
    floor.put({1, 2}, Value::map({{"id", "ME_Dust_10"}}));
    return floor;
  }
  // chooseRecipe() gets the earlier drawings of the run together with the kinds that the floor
  // allows. The choice is noted first and then drawn from the end of the list.
  run.drawings.push_back(maker.chooseRecipe(fighters.floorRow(run.floor)["Kinds"], writeFields(run.drawings)));
  return maker.make(run.drawings.back());
}

int MythMode::floorUp(GridPlay& play) {
  ConfigReader& config = _player.world().config();
  const MythFighters fighters = this->fighters();
  const auto& grids = play.floor().getGrids();
  // Grids without an element are no obstacle; a single enemy left is.
  const bool clean =
      std::ranges::none_of(grids, [](const auto& grid) { return grid->getElement() && grid->getElement()->isEnemy(); });
  if (clean) {
    const double dust = config.constant("Myth_Perks")["clean"].number();
    const Value given = give(mapGoods("0", dust));
    // Shows what give() returned and not `dust`, since a perk may have raised the amount.
    play.show(MythEffectType::kFloorClear, Value::map({{"perksAdd", given.at(0)["amount"]}}));
    did("Condi_mythFloorClean");
  }
  // The exchange also clears the mark, so that the next floor starts without a loss.
  if (!std::exchange(run.hasLostHero, false)) did("Condi_mythFloorWhole");
  // Keys don't go along to the next floor.
  run.items.erase(kKey);

  const std::string point = run.pointId, best = mythPath("points." + point);
  // The best floor is kept for each point, so this is true once for each floor of a point. The
  // first reward below depends on it.
  const bool first = _player.at(best).integer() < run.floor;
  if (first) _player.set(best, run.floor);
  if (fighters.bringsGoods()) {
    give(config.constant("Myth_FloorPay"));
    if (fighters.floorRow(run.floor)["Kinds"].at(0).view() == "boss") give(config.constant("Myth_BossPay"));
  }

  // Lifts whoever has less up to this share, and unlike changeHp() it also brings back the beaten.
  // With 0.2, a fighter at 0 gets 0.2 and one at 0.5 stays.
  if (const double mend = fighters.perk("mend"); mend > 0)
    for (auto& [id, fighter] : run.fighters) fighter.hp = std::max(fighter.hp, mend);
  // The last floor of a point that isn't endless is the victory. The run stays open after this,
  // because endRun() still needs its score and rewards.
  if (!fighters.endless() && run.floor >= fighters.lastFloor()) {
    if (first) play.show(MythEffectType::kReward, Value::map({{"reward", give(fighters.point()["FirstReward"])}}));
    run.won = true;
    did("Condi_mythWinGame", 1, {point});
    play.leave();
    return 0;
  }
  // Raised before makeFloor(), which reads the number to choose drawing, goods and enemies.
  ++run.floor;
  did("Condi_mythReachSpecFloorDp", 1, {std::to_string(run.floor)});
  play.enter(makeFloor());
  return 0;
}

// --- what the client knows

Value MythMode::gameInfo() const {
  const MythFighters fighters = this->fighters();
  return Value::map({{"mapId", fighters.map().id},
                     {"pointId", run.pointId},
                     {"floorLevel", run.floor},
                     {"score", whole(run.score)},
                     {"die", run.areAllBeaten()},
                     {"win", run.won},
                     {"infinite", fighters.endless()}});
}

Value MythMode::state(GridPlay& play) {
  if (!run.open()) return Value::map();
  Value state = play.state();
  state.set("gameInfo", gameInfo());
  state.set("player", fighters().record());
  return state;
}

// Compares the written fields with those from the constructor, so a change that was taken back
// isn't sent. For a closed run it returns before store(), which endRun() has called itself.
void MythMode::addChanges(Value& changes) {
  if (!run.open()) return;
  if (!(writeFields(run) == _before)) {
    changes.set("player", fighters().record());
    changes.set("gameInfo", gameInfo());
  }
  if (_newAchievements.size() > 0) changes.set("finds", _newAchievements);
  store();
}

protocol::myth::RunResult MythMode::endRun(GridPlay& play) {
  // Taken before the run is cleared below, because the map is found through the run's point.
  const std::string map = fighters().map().id, best = mythPath("best." + map);
  // The first run is stored even without any points, because it tells that the player knows the map.
  if (_player.at(best).isNull() || run.score > _player.at(best)["score"].number())
    _player.set(best, Value::map({{"score", whole(run.score)}, {"floor", run.floor}}));
  Value rewards = Value::list();
  // The sums that giveExactly() has kept during the run. These goods have been given already, so
  // this is just a list for the client.
  for (const auto& [code, amount] : run.rewards) rewards.push(entry(kItem, code, amount));
  const protocol::myth::RunResult result{run.won, run.floor, static_cast<std::int64_t>(whole(run.score)), rewards, map};
  _player.did({MothWeek::kRunEnded, whole(run.score)});
  play.leave();
  // Has to follow the result and the deed, which both read the run. The cleared run then makes
  // store() write an empty value.
  run = {};
  store();
  return result;
}

// Needs an open run, because achievements belong to the run's map. The deed counts twice: for the
// achievements of the map and for the rest of the player's tasks.
void MythMode::did(std::string_view kind, double times, const std::vector<std::string_view>& with) {
  const Deed deed{kind, times, with};
  for (const Value& done : MythAchievements(_player).count(fighters().map().id, deed)) _newAchievements.push(done);
  _player.did(deed);
}

// --- goods

bool MythMode::pay(const Value& costs) {
  // First everything is checked, then everything is taken, so a price that can't be paid in full
  // costs nothing.
  Amounts amounts;
  for (const Value& cost : costs.items()) {
    const std::string code = cost["code"].text();
    const auto amount = cost["amount"].integer();
    // Goods of the account are collected for a single spend(). Among map goods, "0" is Moth Dust,
    // which belongs to the account too; the others are items of the run and are only checked here.
    // Looking them up leaves an entry of 0 for an item that the player doesn't have, so an entry
    // alone is no proof of possession.
    if (cost["type"].integer() != kMapGoods)
      amounts.push_back({code, amount});
    else if (code == "0")
      amounts.push_back({std::string(CurrencyIdKind::kMythGrow), amount});
    else if (run.items[code] < amount)
      return false;
  }
  // spend() answers with a code if it refuses. The items of the run must not be touched before
  // that.
  if (spend(_player, amounts)) return false;
  // An item of which nothing is left loses its entry, so the client doesn't get it with the amount
  // 0.
  for (const Value& cost : costs.items())
    if (const std::string code = cost["code"].text(); cost["type"].integer() == kMapGoods && code != "0")
      if ((run.items[code] -= cost["amount"].asInt()) <= 0) run.items.erase(code);
  return true;
}

Value MythMode::give(const Value& reward) {
  // A text is the id of a reward whose content is looked up; anything else is taken as the list of
  // goods itself.
  const Value& entries = reward.isText() ? rewardContent(_player.world(), reward.view()) : reward;
  Value given = Value::list();
  for (const Value& one : entries.items()) {
    const std::string code = one["code"].text();
    // Items of the run stay in the run: perks don't raise them, and they don't count among the
    // rewards at its end.
    if (one["type"].integer() == kMapGoods && code != "0") {
      run.items[code] += one["amount"].asInt();
      given.push(one);
      continue;
    }
    // One entry at a time, so the fraction that one leaves over is there for the next with the
    // same code.
    append(given, giveExactly(Value::list({withPerks(one, run.fractions)})));
  }
  return given;
}

Value MythMode::giveExactly(const Value& goods) {
  Value arrived = qel::give(_player, goods);
  // Counts what has arrived and not what was asked for.
  for (const Value& item : arrived.items()) run.rewards[item["code"].text()] += item["amount"].number();
  return arrived;
}

// Raises Moth Dust and Moths by their perks and carries fractions over. With a perk of 0.25, 10
// become 12.5: 12 are given and 0.5 is kept, so the next 10 become 13. The caller chooses where
// fractions are kept, so that reward() can compute without using them up.
Value MythMode::withPerks(Value found, std::map<std::string, double>& fractions) const {
  const std::string code = found["code"].text();
  const double more = code == "0" ? fighters().perk("dust") : code == "IR_Myth" ? fighters().perk("moths") : 0;
  if (more <= 0) return found;
  const double due = found["amount"].number(1) * (1 + more) + fractions[code];
  found.set("amount", whole(due));
  fractions[code] = std::max(due - whole(due), 0.0);
  return found;
}

int MythMode::keys() const {
  const auto found = run.items.find(kKey);
  return found == run.items.end() ? 0 : found->second;
}

// --- the company

double MythMode::changeHp(double share, bool onlyWeakest) {
  // The perk softens losses and not gains: a loss of 0.2 with a perk of 0.25 becomes 0.15. From a
  // perk of 1 on nothing is lost; max() keeps a loss from turning into healing.
  if (share < 0) share *= std::max(0.0, 1 - fighters().perk("climb"));
  const auto heal = [&](MythRun::Fighter& fighter) {
    // Outside of fights nobody loses his last health.
    constexpr double kLeast = 0.01;
    // Beaten fighters stay beaten. The lower limit is the present health if that is below 0.01
    // already, because otherwise a loss would heal such a fighter.
    if (fighter.hp > 0) fighter.hp = std::clamp(fighter.hp + share, std::min(kLeast, fighter.hp), 1.0);
  };
  if (!onlyWeakest) {
    for (auto& [id, fighter] : run.fighters) heal(fighter);
    return share;
  }
  MythRun::Fighter* weakest = nullptr;
  // Looks for the weakest among those who stand, since heal() would do nothing for a beaten one.
  for (auto& [id, fighter] : run.fighters)
    if (fighter.hp > 0 && (!weakest || fighter.hp < weakest->hp)) weakest = &fighter;
  if (weakest) heal(*weakest);
  // The share after the perk, also when the limits have changed less for some fighter.
  return share;
}

void MythMode::changeAnger(double amount) {
  // A beaten fighter gets no rage. The others stay between 0 and 1000.
  for (auto& [id, fighter] : run.fighters)
    if (fighter.hp > 0) fighter.rp = std::clamp(fighter.rp + amount, 0.0, kMostRage);
}

void MythMode::addBuff(GridPlay& play) {
  ConfigReader& config = _player.world().config();
  const std::string map = fighters().map().id;
  // Bonuses of this map that the run doesn't have yet, so that none comes twice.
  std::vector<std::string> free;
  for (const std::string& id : config.getKeysOfTable("MythBuff")) {
    const auto& maps = config.row<"MythBuff">(id)["Maps"].items();
    const bool here = std::ranges::any_of(maps, [&](const Value& one) { return one.view() == map; });
    if (here && std::ranges::find(run.buffs, id) == run.buffs.end()) free.push_back(id);
  }
  // The player has all bonuses of this map. He gets Moth Dust instead, because this element may have had a price.
  if (free.empty()) {
    const Value dust = give(mapGoods("0", config.constant("Myth_Perks")["pin"].number()));
    return play.show(MythEffectType::kReward, Value::map({{"reward", dust}}));
  }
  run.buffs.push_back(oneOf(_player.world().random(), free));
  // Asked after the new bonus is in the run, so a bonus that raises this very perk counts at once.
  if (const double heals = fighters().perk("pin"); heals > 0) changeHp(heals, false);
  play.show(MythEffectType::kAddBuff, Value::map({{"buff", run.buffs.back()}}));
}

bool MythMode::needsHealing(GridPlay& play) {
  // The beaten don't count, because changeHp() can't heal them. If nobody would gain anything, the
  // player gets a hint instead and the caller stops.
  if (std::ranges::any_of(run.fighters, [](const auto& one) { return one.second.hp > 0 && one.second.hp < 1; }))
    return true;
  play.show(MythEffectType::kTip, Value::map({{"text", "Myth_TeaWaits"}}));
  return false;
}

bool MythMode::recover(GridPlay& play, const GridElement& element) {
  if (!needsHealing(play)) return false;
  // The bonus is added here, because changeHp() itself applies a perk only to losses.
  const double share = withHealingBonus(element.getStateEffect()["hp"].at(0).number());
  changeHp(share, false);
  play.show(MythEffectType::kChangeHp, Value::map({{"a", share}}));
  return true;
}

void MythMode::add(const std::string& fighter, double extraRage) {
  // Starts the fighter's state anew, with rage as the only field set here. An extra of 700 gives
  // 1000 and not 1100.
  run.fighters[fighter] = {.rp = std::min(kStartRage + extraRage, kMostRage)};
  const int places = fighters().places();
  // try_emplace() doesn't touch a place that is taken, so he gets the first free one. If the team
  // is full, he is in the run without a place.
  for (int position = 1; position <= places; ++position)
    if (run.team.try_emplace(std::to_string(position), fighter).second) return;
}

int MythMode::join(GridPlay& play, GridElement& element, int index) {
  std::vector<std::string> joining;
  // A group joins as a whole, whatever the index says. Elsewhere the player chooses one of the
  // fighters that decideContent() has offered, counted from 1.
  if (element.getType() == ElementType::KElementNpcGroupSel) {
    for (const Value& hero : element.getStateEffect()["heroes"].items()) joining.push_back(hero.text());
  } else {
    const Value& offered = element.record()["npcs"];
    if (index < 1 || index > static_cast<int>(offered.size())) return codes::kBadRequest;
    joining.push_back(offered.at(static_cast<std::size_t>(index) - 1).text());
    // Refused only for a single choice. In a group, heroes who are in the run already are just
    // passed over below.
    if (fighters().includes(joining.front())) return codes::kAlreadyDone;
  }
  const double welcome = fighters().perk("welcome");
  for (const std::string& id : joining) {
    if (fighters().includes(id)) continue;
    add(id, welcome);
    play.show(MythEffectType::kAddHero, Value::map({{"id", id}}));
    did("Condi_mythJoin");
  }
  return 0;
}

int MythMode::pick(GridPlay& play, GridElement& element) {
  if (element.getType() != ElementType::KElementLetter) return codes::kBadRequest;
  const std::string text = element.record()["text"].text();
  // This count decides which letter makeFloor() places next, and from five on it places none.
  _player.add(mythPath("letters." + fighters().map().id), 1);
  play.show(MythEffectType::kPopUp,
            Value::map({{"panel", Value::map({{"type", "LETTER"},
                                              {"desc", text},
                                              {"img", Value::map({{"type", "IMG"}, {"value", "letter"}})}})}}));
  return 0;
}

// Fixes in the element what it holds, so that later steps read the same parties, goods and
// fighters from its record instead of drawing them again.
void MythMode::decideContent(GridElement& element) {
  const MythFighters fighters = this->fighters();
  const Value& effect = element.getStateEffect();
  if (element.getType() == ElementType::kElementEnemy)
    element.set("robotPlayer", fighters.party(effect["stage"].view()));
  // Each party gets its number as key and as difficulty, counted from 1. Its enemies' health is
  // there twice, as enemyStatus and statusMap, so applyFight() has to change both.
  if (element.getType() == ElementType::kElementEnemySel) {
    Value parties = Value::map();
    for (std::size_t i = 0; i < effect["stages"].size(); ++i) {
      Value party = fighters.party(effect["stages"].at(i).view());
      party.set("difficulty", static_cast<int>(i) + 1);
      party.set("statusMap", party["enemyStatus"]);
      parties.set(std::to_string(i + 1), std::move(party));
    }
    element.set("robotPlayers", std::move(parties));
  }
  if (element.getType() == ElementType::kElementReward)
    element.set("rewards", rewardContent(_player.world(), effect["reward"].view()));
  const bool own = element.getType() == ElementType::KElementNpcCownedSel;
  if (!own && element.getType() != ElementType::kElementNpcSel) return;
  std::vector<std::string> others = fighters.candidates(own);
  // Remembered before the list may be replaced by the others, because only the player's own heroes
  // are offered in full and in order of combat.
  const bool ownAreLeft = own && !others.empty();
  // If there is none of these heroes left, the others are offered: lent ones in place of the player's own, or the
  // reverse.
  if (others.empty()) others = fighters.candidates(!own);
  if (!ownAreLeft) {
    shuffle(others, _player.world().random());
    // Without an entry three are offered, and the perk adds to that: 3 and a perk of 1 give 4. The
    // shuffle has to come before the cut, or the first rows of the table would be offered each
    // time.
    const auto offered = static_cast<std::size_t>(effect["offer"].integer(3) + fighters.perk("offer"));
    others.resize(std::min(others.size(), offered));
  }
  element.set("npcs", writeFields(others));
  // In the same order as "npcs", so both lists belong together by index. Uses member() and not
  // combatOf(), which needs a fighter who is in the run.
  Value combats = Value::list();
  for (const std::string& id : others) combats.push(std::ceil(fighters.member(id).combat));
  element.set("combats", std::move(combats));
}

// --- fights

Value MythMode::robotInfo(const GridElement& enemy) {
  const MythFighters fighters = this->fighters();
  Value infos = Value::list();
  // There is no count of parties to go by, so the loop ends at the first number without a stage. A
  // plain enemy has one entry.
  for (int index = 1;; ++index) {
    const auto* stage = _player.world().config().find<MythStageRow>(stageAt(enemy, index));
    if (!stage) return infos;
    infos.push(Value::map({{"combat", partyOf(enemy, index)["combat"]},
                           {"score", whole(stage->score * run.floor)},
                           {"perks", stage->perks},
                           {"coin", fighters.coinsOf(*stage)}}));
  }
}

std::map<std::string, std::string> MythMode::readTeam(const Value& team) {
  std::map<std::string, std::string> places;
  const Value& waves = team["waves"];
  // Takes a list of waves, of which the first counts, or a single wave.
  const Value& wave = waves.isList() ? waves.at(0) : waves;
  // More places than any team has. What a client sends beyond them is ignored, because the team is refused anyway.
  constexpr std::size_t kEnough = 100;
  for (const auto& [position, id] : wave.members())
    if (places.size() < kEnough) places[std::string(position)] = id.text();
  return places;
}

Value MythMode::writeTeam(const std::map<std::string, std::string>& places) {
  Value wave = Value::map();
  for (const auto& [position, id] : places) wave.set(position, id);
  return Value::map({{"waves", Value::list({wave})}, {"sub", Value::map()}});
}

// Beaten fighters are allowed here, and the chief must be named even if he is beaten. Whether
// anyone can fight is tested by prepareFight().
int MythMode::checkTeam(const std::map<std::string, std::string>& team) const {
  const int places = fighters().places();
  std::vector<std::string> seen;
  bool lead = false;
  for (const auto& [position, id] : team) {
    const auto fighter = run.fighters.find(id);
    const double number = Value(position).number();
    // The comparison with the text refuses other spellings of a number: "01" and "1.5" both become
    // "1" and don't match. The range is tested before, so the cast gets a number that fits.
    if (fighter == run.fighters.end() || number < 1 || number > places ||
        position != std::to_string(static_cast<int>(number)))
      return codes::kBadRequest;
    if (std::ranges::find(seen, id) != seen.end()) return codes::kBadRequest;
    seen.push_back(id);
    lead = lead || fighter->second.chief;
  }
  return lead ? 0 : static_cast<int>(codes::kConditionMissing);
}

// Keeps the player's choice as long as one of its fighters stands, and otherwise proposes the best
// team.
Value MythMode::team() const {
  const bool stands =
      std::ranges::any_of(run.team, [this](const auto& place) { return run.fighters.at(place.second).hp > 0; });
  return writeTeam(stands ? run.team : fighters().bestTeam());
}

Answer MythMode::prepareFight(const GridElement& enemy, int index, const Value& team) {
  const std::string stage = stageAt(enemy, index);
  const std::map<std::string, std::string> places = readTeam(team);
  if (stage.empty()) return Answer::refuse(codes::kBadRequest);
  if (const auto chosen = enemy.record()["selectedDifficult"].integer(); chosen > 0 && chosen != index)
    // After a fight with one party the others can't be chosen any more.
    return Answer::refuse(codes::kLocked);
  // Has to come before the health is tested below, where at() would throw for a fighter who isn't
  // in the run.
  if (const int code = checkTeam(places)) return Answer::refuse(code);
  const bool stands =
      std::ranges::any_of(places, [&](const auto& place) { return run.fighters.at(place.second).hp > 0; });
  if (!stands) return Answer::refuse(codes::kConditionMissing);
  Value ids = Value::map();
  // The health comes from the element's record, so a second try meets the enemies as the last
  // fight has left them.
  const BattleSetup setup = fighters().battle(stage, partyOf(enemy, index)["enemyStatus"], places, ids);
  return Value::map({{"setup", writeFields(setup)}, {"ids", ids}, {"stageId", stage}});
}

// Reads the setup that prepareFight() has written, so the battle doesn't depend on what has
// happened to the run since.
BattleSetup MythMode::battle(const Value& prepared) { return readFields<BattleSetup>(prepared["setup"]); }

Value MythMode::reward(const GridElement& enemy, int index, const GridFight& fight) {
  Value reward = Value::list();
  // A copy, because this only tells what the fight will bring. applyFight() goes through the same
  // goods again with the run's own fractions, so these must not change in between.
  auto fractions = run.fractions;
  const Value found = rewardsByTable(enemy, index, fight);
  for (const Value& one : found.items()) reward.push(withPerks(one, fractions));
  return reward;
}

Value MythMode::rewardsByTable(const GridElement& enemy, int index, const GridFight& fight) const {
  if (!fight.win) return Value::list();
  const MythStageRow& stage = _player.world().config().row<MythStageRow>(stageAt(enemy, index));
  // Dust for the party and for an unharmed team are one entry, so perks raise the sum and leave a
  // single fraction.
  Value rewardsByTable = mapGoods("0", stage.perks + extraDust(fight));
  if (const double coins = fighters().coinsOf(stage); coins > 0) rewardsByTable.push(entry(kItem, "IR_Myth", coins));
  return rewardsByTable;
}

/// The additional Moth Dust for a fight in which no fighter was beaten.
double MythMode::extraDust(const GridFight& fight) const {
  // Wounds don't matter as long as everyone still stands.
  const bool whole =
      std::ranges::none_of(fight.playerUnitStatus, [](const auto& unit) { return unit.dead || unit.hp <= 0; });
  return whole ? _player.world().config().constant("Myth_Perks")["whole"].number() : 0;
}

void MythMode::applyFight(GridPlay& play, GridElement& enemy, int index, const GridFight& fight, const Value& reward) {
  ConfigReader& config = _player.world().config();
  const double rest = fight.win ? fighters().perk("rest") : 0;
  for (const auto& unit : fight.playerUnitStatus)
    for (auto& [id, fighter] : run.fighters) {
      // The battle names heroes, not rows of "MythEnemy", so fighters are found by inheritFlags.
      if (config.row<MythEnemyRow>(id).inheritFlags != unit.heroId) continue;
      // The run keeps health as a share from 0 to 1. A unit without maximum health counts as
      // beaten, which also avoids a division by zero.
      fighter.hp = unit.dead || unit.hpMax <= 0 ? 0 : std::clamp(unit.hp / unit.hpMax, 0.0, 1.0);
      fighter.rp = unit.rp;
      // Once set, the mark stays until floorUp() clears it, even if the fighter is brought back
      // before.
      run.hasLostHero = run.hasLostHero || fighter.hp <= 0;
    }
  if (fight.win) {
    // Follows the loop above, which would overwrite the healing. Whoever fell in the fight stays
    // beaten.
    changeHp(rest, false);
    // The reward has its perks from reward() already; give() would add them a second time.
    giveExactly(reward);
    // Keeps the fractions that perks have added for the next goods.
    const Value found = rewardsByTable(enemy, index, fight);
    for (const Value& one : found.items()) withPerks(one, run.fractions);
    if (const double dust = extraDust(fight); dust > 0)
      play.show(MythEffectType::kPerfectKill, Value::map({{"perksAdd", dust}}));
    const MythStageRow& stage = config.row<MythStageRow>(stageAt(enemy, index));
    // A stage worth 10 on floor 4 with a perk of 0.1 adds 10 * 4 * 1.1 = 44. Fractions stay in the
    // run and are dropped only for the client and the record.
    run.score += stage.score * run.floor * (1 + fighters().perk("score"));
    did("Condi_mythFight");
    if (enemy.getIsBoss()) did("Condi_mythBoss");
    return;
  }
  // After a defeat the enemies keep the health that they have left, so the player can try again with other fighters.
  const bool choice = enemy.getType() == ElementType::kElementEnemySel;
  // A copy of the record, into which `party` points. It takes effect when it is set back at the
  // end.
  Value parties = choice ? enemy.record()["robotPlayers"] : enemy.record()["robotPlayer"];
  Value& party = choice ? parties.edit(std::to_string(index)) : parties;
  Value status = party["enemyStatus"];
  // Entry 0 belongs to the unit "b1", as party() has listed them. An enemy who is missing in the
  // result gets 0, so those beaten in an earlier try stay beaten.
  for (std::size_t i = 0; i < status.size(); ++i) {
    const std::string id = "b" + std::to_string(i + 1);
    const auto unit = std::ranges::find_if(fight.enemyUnitStatus, [&](const auto& one) { return one.id == id; });
    const bool there = unit != fight.enemyUnitStatus.end() && !unit->dead;
    status.editAt(i).set("hp", there ? unit->hp : 0);
  }
  party.set("enemyStatus", status);
  const MythStageRow& stage = config.row<MythStageRow>(stageAt(enemy, index));
  // partyCombat() is meant for full health, so it is lowered by what the enemies have left.
  party.set("combat", std::ceil(fighters().partyCombat(stage) * healthOf(status)));
  if (choice) {
    party.set("statusMap", status);
    // From now on prepareFight() refuses the other parties of this element.
    enemy.set("selectedDifficult", index);
  }
  enemy.set(choice ? "robotPlayers" : "robotPlayer", std::move(parties));
}

void MythMode::countAction(std::string_view action, ElementType with) {
  if (action == ActionType::kOpenType) did("Condi_mythOpen");
  if (action == ActionType::kOptionSelectType && with == ElementType::kElementInteractive) did("Condi_mythTalk");
  // What follows counts for picking up alone. A chest counts twice, as something picked up and as
  // a chest.
  if (action != ActionType::kPickType) return;
  did("Condi_mythPick");
  if (with == ElementType::kElementOneBox) did("Condi_mythChest");
}

}  // namespace qel
