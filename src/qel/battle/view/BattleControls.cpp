#include "qel/battle/view/BattleControls.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/ComboRecipes.h"

namespace qel {

namespace {

WhyNot whyNotAct(const BattleRoleModel& role) {
  if (!role.standing()) return WhyNot::Folded;
  // Ice holds like a daze and looks like ice: what is said of it is what is seen.
  if (role.has(Status::Frozen) || (role.has(Status::Dazed) && role.shows("Freeze"))) return WhyNot::Frozen;
  return role.has(Status::Dazed) ? WhyNot::Dizzy : WhyNot::Nothing;
}

WhyNot firstOf(std::initializer_list<WhyNot> reasons) {
  for (const WhyNot why : reasons)
    if (why != WhyNot::Nothing) return why;
  return WhyNot::Nothing;
}

/// A rival's combo can be broken while its latest skill runs, unless that is a unique.
bool canBeBroken(const BattleModel& battle, const BattlePlayerModel::Combo& combo) {
  const BattleRoleModel* actor = battle.role(combo.actor);
  return battle.breaking && combo.level == 1 && actor && actor->works > 0;
}

bool isBarOver(const BattleModel& battle, const BattlePlayerModel::Combo& combo) {
  return combo.running && battle.tapTime() > combo.barEnd + rules::kNetworkGrace;
}

}  // namespace

bool comes(WhyNot why) { return why == WhyNot::Nothing || why == WhyNot::Busy || why == WhyNot::TooSoon; }

WhyNot whyNotNow(const BattleModel& battle) {
  if (battle.phase == BattleModel::Phase::Over) return WhyNot::Over;
  return battle.phase == BattleModel::Phase::Fighting && !battle.reinforcing ? WhyNot::Nothing : WhyNot::NotYet;
}

WhyNot whyNotOpen(const BattleModel& battle, const BattlePlayerModel& player) {
  if (const BattlePlayerModel* acting = battle.comboPlayer(); acting && acting != &player) return WhyNot::TheirScene;
  if (isBarOver(battle, player.combo)) return WhyNot::BarOver;
  if (!battle.turn.empty()) {
    const bool over = !player.combo.running && battle.time >= battle.turnEnds;
    return battle.turn != player.id || over ? WhyNot::TheirScene : WhyNot::Nothing;
  }
  // It ended in the course of a frame, and adding up frames may take the battle another one.
  const double since = battle.time - player.combo.ended - 1.5 * rules::kFrame;
  if (!player.combo.running && player.combo.count > 0 && battle.lastCombo == player.id && since < rules::kRivalOnly)
    return WhyNot::TheirAnswer;
  return WhyNot::Nothing;
}

WhyNot whyNoMore(const BattleModel& battle, const BattlePlayerModel& player) {
  std::set<WhyNot> reasons;
  for (const BattleRoleModel& role : battle.roles()) {
    if (role.owner != player.id || !role.standing()) continue;
    const auto consider = [&](WhyNot why) {
      reasons.insert(why == WhyNot::Busy && !isBackInTime(role, player.combo) ? WhyNot::Played : why);
    };
    consider(whyNotUnique(battle, player, role));
    for (const BattleRoleModel::Card& card : role.cards()) consider(whyNotCard(battle, player, role, card));
  }
  if (reasons.contains(WhyNot::Nothing) || reasons.contains(WhyNot::TooSoon)) return WhyNot::Nothing;
  return reasons.contains(WhyNot::Busy) ? WhyNot::Busy : WhyNot::Played;
}

bool isBackInTime(const BattleRoleModel& role, const BattlePlayerModel::Combo& combo) {
  // A frame after the skill lets go, the battle takes the next one.
  return role.freeAt + 2 * rules::kFrame < combo.barEnd + rules::kNetworkGrace;
}

bool comesNext(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role) {
  return player.combo.running && role.works > 0 && isBackInTime(role, player.combo) &&
         whyNoMore(battle, player) == WhyNot::Busy;
}

int costNow(const BattleRoleModel& role, const BattleRoleModel::Card& card) {
  return card.cost + (role.has(Status::Numbed) ? static_cast<int>(rules::kNumbedCost / 1000) : 0);
}

WhyNot whyNotCard(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role,
                  const BattleRoleModel::Card& card) {
  const BattlePlayerModel::Combo& combo = player.combo;
  return firstOf({whyNotNow(battle), whyNotAct(role), card.seals > 0 ? WhyNot::Sealed : WhyNot::Nothing,
                  card.status != CardStatus::Normal ? WhyNot::Played : WhyNot::Nothing, whyNotOpen(battle, player),
                  combo.running && combo.minimalLevel > 1 ? WhyNot::OnlyUniques : WhyNot::Nothing,
                  player.energy(battle.time) < costNow(role, card) * 1000 ? WhyNot::Energy : WhyNot::Nothing,
                  role.works > 0 ? WhyNot::Busy : WhyNot::Nothing,
                  combo.running && battle.tapTime() < combo.next ? WhyNot::TooSoon : WhyNot::Nothing});
}

WhyNot whyNotUnique(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role) {
  const BattlePlayerModel* acting = battle.comboPlayer();
  const bool breaking = acting && acting != &player;
  WhyNot moment = WhyNot::Nothing;
  if (breaking) {
    moment = !canBeBroken(battle, acting->combo)              ? WhyNot::TheirScene
             : player.energy(battle.time) < rules::kBreakCost ? WhyNot::Energy
                                                              : WhyNot::Nothing;
  } else {
    moment = whyNotOpen(battle, player);
  }
  return firstOf({whyNotNow(battle), whyNotAct(role), role.has(Status::Silent) ? WhyNot::Hushed : WhyNot::Nothing,
                  role.uniqueReady() ? WhyNot::Nothing : WhyNot::Flair, moment,
                  player.combo.running && role.works > 0 ? WhyNot::Busy : WhyNot::Nothing,
                  player.combo.running && battle.tapTime() < player.combo.next ? WhyNot::TooSoon : WhyNot::Nothing});
}

WhyNot whyNotHero(const BattleModel& battle, const BattlePlayerModel& player) {
  return firstOf({whyNotNow(battle), whyNotOpen(battle, player),
                  player.combo.running ? WhyNot::TooSoon : WhyNot::Nothing,
                  battle.time < player.heroCooldownEnds ? WhyNot::TooSoon : WhyNot::Nothing,
                  hasRoom(battle, player) ? WhyNot::Nothing : WhyNot::NoRoom});
}

bool hasRoom(const BattleModel& battle, const BattlePlayerModel& player) {
  const auto& roles = battle.roles();
  return std::ranges::count_if(roles, [&](const BattleRoleModel& role) {
           return role.home.side == player.side && (role.standing() || role.life == BattleRoleModel::Life::Reviving);
         }) < battle.fieldCapacity;
}

WhyNot whyRefused(std::string_view reason) {
  static const std::map<std::string_view, WhyNot> kReasons{
      {"EnergyNotEnough", WhyNot::Energy},   {"TooEarly", WhyNot::TooSoon},
      {"ActorIsBusy", WhyNot::Busy},         {"TooLate", WhyNot::BarOver},
      {"CoolingDown", WhyNot::TooSoon},      {"RivalFirst", WhyNot::TheirAnswer},
      {"LevelTooLow", WhyNot::OnlyUniques},  {"OpDisabled", WhyNot::NotYet},
      {"NotStarted", WhyNot::NotYet},        {"AlreadyFinished", WhyNot::Over},
      {"CardSealed", WhyNot::Sealed},        {"CardNotAvailable", WhyNot::Played},
      {"AlreadyBroken", WhyNot::TheirScene}, {"CanNotBeInterrupted", WhyNot::TheirScene}};
  const auto found = kReasons.find(reason);
  return found == kReasons.end() ? WhyNot::NotYet : found->second;
}

std::string textOf(WhyNot why) {
  static constexpr std::array<const char*, 18> kNames{
      "Nothing", "NotYet", "Over",       "Folded",      "Dizzy",   "Frozen",      "Hushed", "Sealed",  "Played",
      "Energy",  "Flair",  "TheirScene", "TheirAnswer", "BarOver", "OnlyUniques", "Busy",   "TooSoon", "NoRoom"};
  return std::string("Battle_Why_") + kNames[static_cast<std::size_t>(why)];
}

int recipeWith(const BattlePlayerModel::Combo& combo, int cost) {
  if (!combo.running) return 0;
  std::vector<int> costs = combo.costs;
  costs.push_back(cost);
  return completedRecipe(costs, combo.recipes);
}

ComboGrade gradeAt(const BattlePlayerModel::Combo& combo, double time) { return gradeOfTap(time - combo.barStart); }

}  // namespace qel
