/*
 * Answers from the model, without changing it, whether a player may use a card, a unique skill or
 * a hero now, and if not, which one reason to show. Small checks each yield a WhyNot, and
 * firstOf() picks the first that objects, so the order of its arguments ranks the reasons. TooSoon
 * counts as playable, so for cards and unique skills the check that can yield it stands last.
 * Costs are in points but energy is in thousandths of a point, hence the factors of 1000. The
 * other functions judge whose turn it is, put refusals into the same reasons, and choose recipes
 * and grades for the combo bar.
 */
#include "qel/battle/view/BattleControls.h"

#include <algorithm>
#include <array>

#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/ComboRecipes.h"

namespace qel {

namespace {

/// A fighter without health falls only a moment later, but can't play or be hit any more.
bool isUp(const BattleRoleModel& role) { return role.standing() && role.hp > 0; }

// The gravest state wins: a fallen fighter is never reported as frozen or dazed.
WhyNot whyNotAct(const BattleRoleModel& role) {
  if (!isUp(role)) return WhyNot::Fallen;
  // Some buffs daze a fighter but look like ice. The player reads what can be seen.
  if (role.has(Status::Frozen) || (role.has(Status::Dazed) && role.shows("Freeze"))) return WhyNot::Frozen;
  return role.has(Status::Dazed) ? WhyNot::Dazed : WhyNot::Nothing;
}

// The caller has computed all the reasons before this loop starts, so each check must cope with
// states that an earlier one already refuses.
WhyNot firstOf(std::initializer_list<WhyNot> reasons) {
  for (const WhyNot why : reasons)
    if (why != WhyNot::Nothing) return why;
  return WhyNot::Nothing;
}

/// A rival's combo can be interrupted while its latest skill runs, unless that is a unique skill.
bool canBeInterrupted(const BattleModel& battle, const BattlePlayerModel::Combo& combo) {
  // The actor may be gone from the model; then there is nothing to interrupt.
  const BattleRoleModel* actor = battle.role(combo.actor);
  return battle.hasInterruptions && combo.level == 1 && actor && actor->runningSkills > 0;
}

bool hasRunningSkill(const BattleModel& battle, const BattlePlayerModel& player) {
  return std::ranges::any_of(
      battle.roles(), [&](const BattleRoleModel& role) { return role.owner == player.id && role.runningSkills > 0; });
}

// The bar ends only after the network grace. Where the bar waits, a running skill of any own
// fighter keeps it open even longer.
bool isBarOver(const BattleModel& battle, const BattlePlayerModel& player) {
  if (!player.combo.running || battle.tapTime() <= player.combo.barEnd + rules::kNetworkGrace) return false;
  return !battle.barWaits || !hasRunningSkill(battle, player);
}

bool hasFoes(const BattleModel& battle, const BattlePlayerModel& player) {
  return std::ranges::any_of(battle.roles(),
                             [&](const BattleRoleModel& role) { return role.owner != player.id && isUp(role); });
}

/// Whether the fighter's running skill ends in time to continue the combo. The battle takes the next skill a frame
/// later.
bool isBackInTime(const BattleModel& battle, const BattleRoleModel& role, const BattlePlayerModel::Combo& combo) {
  // Without a running combo, or with a waiting bar, there is no deadline to miss. Otherwise a
  // `freeAt` of 0 counts as not in time, and the two frames leave the battle room to take the next
  // skill before the bar closes.
  return !combo.running || battle.barWaits ||
         (role.freeAt > 0 && role.freeAt + 2 * rules::kFrame < combo.barEnd + rules::kNetworkGrace);
}

/// What keeps the fighter busy, so that it can't play that card, or with an empty id its unique skill.
WhyNot whyNotFree(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role,
                  std::string_view card) {
  const BattlePlayerModel::Combo& combo = player.combo;
  // A waiting tap for the same card doesn't block it, so a card already tapped isn't reported as
  // busy because of itself. The unique skill's empty id is compared in the same way.
  const Tap* waiting = battle.waitingTapOf(role.id);
  // Where the bar waits, several taps for one fighter are carried out one after another.
  if (waiting && waiting->input.id != card) return battle.barWaits ? WhyNot::TooSoon : WhyNot::Busy;
  if (role.runningSkills > 0) return isBackInTime(battle, role, combo) ? WhyNot::TooSoon : WhyNot::Busy;
  // The fighter is free, but the combo takes its next skill only from `next` on; an earlier tap
  // has to wait.
  return combo.running && battle.tapTime() < combo.next ? WhyNot::TooSoon : WhyNot::Nothing;
}

}  // namespace

bool isPlayable(WhyNot why) { return why == WhyNot::Nothing || why == WhyNot::TooSoon; }

bool isOverInOwnTurn(WhyNot why) {
  return why == WhyNot::NotYet || why == WhyNot::RivalsCombo || why == WhyNot::RivalFirst;
}

WhyNot whyNotNow(const BattleModel& battle) {
  // Over is asked first, because a finished battle would otherwise look like one that hasn't begun
  // and promise a turn that never comes.
  if (battle.phase == BattleModel::Phase::Over) return WhyNot::Over;
  return battle.phase == BattleModel::Phase::Fighting && !battle.reinforcing ? WhyNot::Nothing : WhyNot::NotYet;
}

// These checks concern the whole player, not one fighter. In turn-based battles `turn` decides and
// the rival's moment after a combo is never asked about; elsewhere `turn` is empty.
WhyNot whyNotOpen(const BattleModel& battle, const BattlePlayerModel& player) {
  if (!hasFoes(battle, player)) return WhyNot::NoFoes;
  if (const BattlePlayerModel* acting = battle.comboPlayer(); acting && acting != &player) return WhyNot::RivalsCombo;
  if (isBarOver(battle, player)) return WhyNot::BarOver;
  if (!battle.turn.empty()) {
    // When the time of the own turn is up, a combo that still runs may go on; without one the
    // answer is the same as in the rival's turn.
    const bool over = !player.combo.running && battle.time >= battle.turnEnds;
    return battle.turn != player.id || over ? WhyNot::RivalsCombo : WhyNot::Nothing;
  }
  // One and a half frames more, because the combo ended within a frame, and rounding may cost the battle another one.
  const double since = battle.time - player.combo.ended - 1.5 * rules::kFrame;
  // Taking the frames off `since` makes the wait longer, not shorter: it ends one and a half
  // frames after kRivalOnly has passed.
  if (!player.combo.running && player.combo.count > 0 && battle.lastCombo == player.id && since < rules::kRivalOnly)
    return WhyNot::RivalFirst;
  return WhyNot::Nothing;
}

bool hasTurn(const BattleModel& battle, const BattlePlayerModel& player) {
  if (!battle.turn.empty()) return battle.turn == player.id;
  if (const BattlePlayerModel* acting = battle.comboPlayer()) return acting == &player;
  // Here no combo runs. If the last one was the player's own, the turn stays while a skill runs or
  // something is left to play. RivalFirst needs its own test, because during that moment no card
  // is playable and whyNoMore() would answer Played.
  return battle.lastCombo != player.id || hasRunningSkill(battle, player) ||
         whyNotOpen(battle, player) == WhyNot::RivalFirst || whyNoMore(battle, player) != WhyNot::Played;
}

// One idle fighter with something to play settles the answer at once. A busy one only raises it
// from Played to TooSoon, and the search goes on for an idle one.
WhyNot whyNoMore(const BattleModel& battle, const BattlePlayerModel& player) {
  WhyNot more = WhyNot::Played;
  for (const BattleRoleModel& role : battle.roles()) {
    if (role.owner != player.id || !role.standing()) continue;
    const auto& cards = role.cards();
    const bool plays = isPlayable(whyNotUnique(battle, player, role)) ||
                       std::ranges::any_of(cards, [&](const BattleRoleModel::Card& card) {
                         return isPlayable(whyNotCard(battle, player, role, card));
                       });
    if (plays && role.runningSkills == 0) return WhyNot::Nothing;
    if (plays) more = WhyNot::TooSoon;
  }
  return more;
}

// Unlike whyNoMore(), this leaves unique skills out.
bool hasCardToPlay(const BattleModel& battle, const BattlePlayerModel& player) {
  return std::ranges::any_of(battle.roles(), [&](const BattleRoleModel& role) {
    return role.owner == player.id && std::ranges::any_of(role.cards(), [&](const BattleRoleModel::Card& card) {
             return isPlayable(whyNotCard(battle, player, role, card));
           });
  });
}

// Looks at each unplayed card of the fighters who are up. Energy replaces Dazed, but Dazed never
// replaces Energy: if one card is sealed and another too expensive, the answer is Energy in either
// order.
WhyNot whyNoCardFollowed(const BattleModel& battle, const BattlePlayerModel& player) {
  WhyNot why = WhyNot::Played;
  for (const BattleRoleModel& role : battle.roles()) {
    if (role.owner != player.id || !isUp(role)) continue;
    for (const BattleRoleModel::Card& card : role.cards()) {
      if (card.status != CardStatus::Normal) continue;
      if (card.seals > 0 || whyNotAct(role) != WhyNot::Nothing) {
        if (why == WhyNot::Played) why = WhyNot::Dazed;
        continue;
      }
      // Doesn't ask whether the combo runs, as whyNotCard() does, because this is about a combo
      // that has ended.
      if (player.combo.minimalLevel > 1) return WhyNot::OnlyUniques;
      // The card could have been played.
      if (energyLeft(battle, player) >= costNow(role, card) * 1000) return WhyNot::Nothing;
      why = WhyNot::Energy;
    }
  }
  return why;
}

int costNow(const BattleRoleModel& role, const BattleRoleModel::Card& card) {
  // kNumbedCost is in thousandths like the energy, so it is divided to fit the card's cost in
  // points.
  return card.cost + (role.has(Status::Numbed) ? static_cast<int>(rules::kNumbedCost / 1000) : 0);
}

// Taps that wait have not been paid yet, so their cost is taken off here. With 5000 energy and a
// waiting card of cost 2, 3000 is left, and another card of cost 4 is too expensive. Taps of other
// players, or whose fighter or card is gone, take nothing off.
double energyLeft(const BattleModel& battle, const BattlePlayerModel& player) {
  double energy = player.energy(battle.time);
  for (const Tap& tap : battle.taps) {
    const BattleRoleModel* role = tap.isWaiting() ? battle.role(tap.input.actor) : nullptr;
    const BattleRoleModel::Card* card = role && role->owner == player.id ? role->card(tap.input.id) : nullptr;
    if (card) energy -= costNow(*role, *card) * 1000;
  }
  return energy;
}

WhyNot whyNotCard(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role,
                  const BattleRoleModel::Card& card) {
  // energyLeft() has already taken off the cost of a waiting card. With 5000 energy and a waiting
  // card of cost 4, 1000 is left; asking for 4000 again would turn a tap that is paid for into
  // Energy.
  const double cost = battle.isWaiting(role.id, card.id) ? 0 : costNow(role, card) * 1000;
  const WhyNot tooExpensive = energyLeft(battle, player) < cost ? WhyNot::Energy : WhyNot::Nothing;
  const bool onlyUniques = player.combo.running && player.combo.minimalLevel > 1;
  // whyNotFree() has to stay last: its TooSoon counts as playable and would hide Energy or
  // OnlyUniques if it came earlier.
  return firstOf({whyNotNow(battle), whyNotAct(role), card.seals > 0 ? WhyNot::Sealed : WhyNot::Nothing,
                  card.status != CardStatus::Normal ? WhyNot::Played : WhyNot::Nothing,
                  // A card that was too expensive before the last enemy fell still says so.
                  hasFoes(battle, player) ? WhyNot::Nothing : tooExpensive, whyNotOpen(battle, player),
                  onlyUniques ? WhyNot::OnlyUniques : WhyNot::Nothing, tooExpensive,
                  whyNotFree(battle, player, role, card.id)});
}

// During a rival's combo the unique skill is an interruption, with conditions of its own:
// whyNotOpen() would always refuse it there, and the fighter's own running skill or waiting tap
// doesn't hold it back.
WhyNot whyNotUnique(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role) {
  const BattlePlayerModel* acting = battle.comboPlayer();
  const bool interrupts = acting && acting != &player;
  const auto moment = [&] {
    if (!interrupts || !hasFoes(battle, player)) return whyNotOpen(battle, player);
    if (!canBeInterrupted(battle, acting->combo)) return WhyNot::RivalsCombo;
    // `interruptCost` is compared with the energy directly, so it is in thousandths too, unlike a
    // card's cost.
    return player.energy(battle.time) < role.interruptCost ? WhyNot::Energy : WhyNot::Nothing;
  };
  return firstOf({whyNotNow(battle), whyNotAct(role), role.has(Status::Silent) ? WhyNot::Silenced : WhyNot::Nothing,
                  role.hasUnique ? WhyNot::Nothing : WhyNot::NoUnique,
                  role.uniqueReady() ? WhyNot::Nothing : WhyNot::Rage, moment(),
                  interrupts ? WhyNot::Nothing : whyNotFree(battle, player, role, {})});
}

// A fighter that the model doesn't know gives no reason against the tap, while an unknown card
// counts as played.
WhyNot whyNotPlay(const BattleModel& battle, const BattlePlayerModel& player, const BattleInput& input) {
  const BattleRoleModel* actor = battle.role(input.actor);
  if (!actor) return WhyNot::Nothing;
  if (input.id.empty()) return whyNotUnique(battle, player, *actor);
  const BattleRoleModel::Card* card = actor->card(input.id);
  return card ? whyNotCard(battle, player, *actor, *card) : WhyNot::Played;
}

// Both waits are named before the lack of room, so NoRoom appears only when a hero could otherwise
// come at once.
WhyNot whyNotHero(const BattleModel& battle, const BattlePlayerModel& player) {
  return firstOf({whyNotNow(battle), whyNotOpen(battle, player),
                  player.combo.running ? WhyNot::TooSoon : WhyNot::Nothing,
                  battle.time < player.heroCooldownEnds ? WhyNot::TooSoon : WhyNot::Nothing,
                  hasRoom(battle, player) ? WhyNot::Nothing : WhyNot::NoRoom});
}

// Counts by side, not by owner, and includes the reviving, who keep their place. With a capacity
// of 9 the limit is 6, so a sixth fighter may come but no seventh; with a capacity of 4 the fourth
// is the last.
bool hasRoom(const BattleModel& battle, const BattlePlayerModel& player) {
  const auto& roles = battle.roles();
  return std::ranges::count_if(roles, [&](const BattleRoleModel& role) {
           return role.home.side == player.side && (role.standing() || role.life == BattleRoleModel::Life::Reviving);
         }) < std::min(battle.fieldCapacity, kMostPanels);
}

WhyNot whyRefused(std::string_view reason) {
  struct Known {
    BattleRefusal refusal;
    WhyNot why;
  };
  // "OpDisabled" without a reason in the record is over in a moment, for example when a called hero has entered.
  static constexpr Known kKnown[] = {{"ActorIsBusy", WhyNot::Busy},        {"ActorIsDazed", WhyNot::Dazed},
                                     {"ActorIsDying", WhyNot::Fallen},     {"ActorIsFrozen", WhyNot::Frozen},
                                     {"ActorIsSilent", WhyNot::Silenced},  {"AlreadyBroken", WhyNot::RivalsCombo},
                                     {"AlreadyFinished", WhyNot::Over},    {"CanNotBeInterrupted", WhyNot::RivalsCombo},
                                     {"CardNotAvailable", WhyNot::Played}, {"CardSealed", WhyNot::Sealed},
                                     {"CellNotAvailable", WhyNot::NoRoom}, {"CoolingDown", WhyNot::TooSoon},
                                     {"EnergyNotEnough", WhyNot::Energy},  {"LevelTooLow", WhyNot::OnlyUniques},
                                     {"Limited", WhyNot::NoRoom},          {"NoMatchedActor", WhyNot::Fallen},
                                     {"NoMatchedCard", WhyNot::Played},    {"NoPrimaryTarget", WhyNot::NoFoes},
                                     {"NotYourTurn", WhyNot::RivalsCombo}, {"OpDisabled", WhyNot::TooSoon},
                                     {"RageNotEnough", WhyNot::Rage},      {"RivalFirst", WhyNot::RivalFirst},
                                     {"TooEarly", WhyNot::TooSoon},        {"TooLate", WhyNot::BarOver}};
  for (const Known& known : kKnown)
    if (known.refusal.reason == reason) return known.why;
  // An unknown reason becomes NotYet, which isn't playable and passes for something that ends with
  // the player's next turn.
  return WhyNot::NotYet;
}

std::string textOf(WhyNot why, std::string_view about) {
  // Found by the enum's number, so the order must match WhyNot, although some words differ: Dazed
  // is 4 and gives "Battle_Why_Dizzy".
  static constexpr std::array kNames{"Nothing",     "NotYet",      "Over",       "Folded",      "Dizzy",
                                     "Frozen",      "Hushed",      "Sealed",     "Played",      "Energy",
                                     "Flair",       "NoShowpiece", "TheirScene", "TheirAnswer", "BarOver",
                                     "OnlyUniques", "Busy",        "TooSoon",    "NoRoom",      "NoFoes"};
  // Checks only the count, not the order, and relies on NoFoes being the last enumerator.
  static_assert(kNames.size() == static_cast<std::size_t>(WhyNot::NoFoes) + 1);
  return std::string(about) + kNames[static_cast<std::size_t>(why)];
}

// The first card of a combo completes nothing. Later the card is added to a copy of the costs so
// far: after 1 and 2, a card of cost 3 is tried as 1, 2, 3.
int recipeWith(const BattlePlayerModel::Combo& combo, int cost) {
  if (!combo.running) return 0;
  std::vector<int> costs = combo.costs;
  costs.push_back(cost);
  return completedRecipe(costs, combo.recipes);
}

// Collects one entry for each card playable right now, with 0 for those that complete nothing, so
// that the number of entries can be compared later. Cards that are TooSoon don't count.
std::vector<int> recipesToMark(const BattleModel& battle, const BattlePlayerModel& player) {
  std::vector<int> recipes;
  for (const BattleRoleModel& role : battle.roles())
    for (const BattleRoleModel::Card& card : role.cards())
      if (role.owner == player.id && whyNotCard(battle, player, role, card) == WhyNot::Nothing)
        recipes.push_back(recipeWith(player.combo, costNow(role, card)));
  const auto length = [](int recipe) { return costsOf(recipe).size(); };
  // The largest element of an empty list must not be asked for, hence the test.
  const std::size_t all = recipes.size(), longest = recipes.empty() ? 0 : length(std::ranges::max(recipes, {}, length));
  std::erase_if(recipes, [&](int recipe) { return recipe == 0 || length(recipe) < longest; });
  // Nothing was removed, so every playable card would get a star. From 0, a recipe of two costs
  // and two of three costs, the last two stay; if there were only those two, the list is emptied.
  if (recipes.size() == all) recipes.clear();
  return recipes;
}

// Turns battle time into time since the bar began, which the function of the same name with two
// parameters expects.
double placeOnBar(const BattleModel& battle, const BattlePlayerModel& player, double time) {
  return placeOnBar(time - player.combo.barStart, battle.barWaits);
}

ComboGrade gradeAt(const BattleModel& battle, const BattlePlayerModel& player, double time) {
  return gradeOfTap(placeOnBar(battle, player, time));
}

}  // namespace qel
