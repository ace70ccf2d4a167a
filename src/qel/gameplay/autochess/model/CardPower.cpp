#include "qel/gameplay/autochess/model/CardPower.h"

#include <algorithm>
#include <map>
#include <set>
#include <string_view>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/autochess/model/AutoChess.h"

namespace qel {
namespace {

// The most coins that count for tricks which depend on the player's coins.
constexpr int kMostCoinsCounted = 5;
// Corks with at least so many stars count for tricks that depend on strong corks.
constexpr int kManyStars = 4;

/// A cork in one of the fighting seats.
struct FightingCork {
  const CorkPiece& piece;
  // The cork's row of "AutoChessLib".
  const Value& card;
  // The column "Parameter" of the cork's row in "SkillSpecialEffect".
  const Value& trick;
  // The power before tricks, and what the trick adds each time. Both are already higher for a gold cork.
  double base = 0, value = 0;
};

/// What the tricks depend on: all corks that fight, how many seats are free, the number of the boss, and the player's
/// coins.
struct Situation {
  std::vector<FightingCork> seats;
  int free = 0, boss = 0, coins = 0;

  template <class Test>
  double countOthers(const FightingCork& self, Test test) const {
    return static_cast<double>(
        std::ranges::count_if(seats, [&](const FightingCork& seat) { return &seat != &self && test(seat); }));
  }
};

/// Whether the cork is of the type `whose`; every cork is for "ALL".
bool isOf(const FightingCork& seat, const Value& whose) {
  return whose.view() == "ALL" || seat.card["Type"].view() == whose.view();
}

/// For each kind of trick, how many times the cork adds `value` to its own power. Tricks that help other corks or bring
/// coins aren't listed.
const std::map<std::string_view, double (*)(const Situation&, const FightingCork&)> kTimes = {
    {"round", [](const Situation& situation, const FightingCork&) -> double { return situation.boss; }},
    {"wins", [](const Situation&, const FightingCork& self) -> double { return self.piece.wins; }},
    {"free", [](const Situation& situation, const FightingCork&) -> double { return situation.free; }},
    {"saved",
     [](const Situation& situation, const FightingCork&) -> double {
       return std::min(situation.coins, kMostCoinsCounted);
     }},
    {"table", [](const Situation& situation,
                 const FightingCork& self) { return situation.countOthers(self, [](auto&) { return true; }); }},
    {"role",
     [](const Situation& situation, const FightingCork& self) {
       return situation.countOthers(self, [&](const FightingCork& seat) { return isOf(seat, self.trick["whose"]); });
     }},
    {"strong",
     [](const Situation& situation, const FightingCork& self) {
       return situation.countOthers(self,
                                    [](const FightingCork& seat) { return seat.card["Star"].integer() >= kManyStars; });
     }},
    {"gold",
     [](const Situation& situation, const FightingCork& self) {
       return self.piece.gold +
              situation.countOthers(self, [](const FightingCork& seat) { return seat.piece.gold > 0; });
     }},
    {"schools",
     [](const Situation& situation, const FightingCork&) {
       std::set<std::string_view> schools;
       for (const FightingCork& seat : situation.seats) schools.insert(seat.card["SectType"].view());
       return static_cast<double>(schools.size());
     }},
    {"copy",
     [](const Situation& situation, const FightingCork& self) {
       double highest = 0;
       for (const FightingCork& seat : situation.seats)
         if (&seat != &self) highest = std::max(highest, seat.base);
       return highest;
     }},
};

Situation situationOf(World& world, const std::vector<CorkPiece>& row, int boss, int coins) {
  const AutoChess& cards = world.get<AutoChess>();
  const auto seats = world.config().constant("AutoChess_Table")["row"].asInt();
  Situation situation{{}, seats - static_cast<int>(row.size()), boss, coins};
  for (const CorkPiece& piece : row) {
    const auto card = cards.getConfig(piece.id);
    const auto effect = world.config().row<"SkillSpecialEffect">(card["ExtraAttr"].at(0).view());
    situation.seats.push_back({piece, card, effect["Parameter"], cards.getBase(piece),
                               cards.getGoldFactor(piece) * effect["Value"].at(0).number()});
  }
  return situation;
}

}  // namespace

std::vector<int> cardPower(World& world, const std::vector<CorkPiece>& row, int boss, int coins) {
  const Situation situation = situationOf(world, row, boss, coins);
  std::vector<int> powers;
  for (const FightingCork& seat : situation.seats) {
    double power = seat.base;
    if (const auto own = kTimes.find(seat.trick["kind"].view()); own != kTimes.end())
      power += seat.value * own->second(situation, seat);
    for (const FightingCork& other : situation.seats)
      if (&other != &seat && other.trick["kind"].view() == "give" && isOf(seat, other.trick["whose"]))
        power += other.value;
    powers.push_back(static_cast<int>(floorFixed(power)));
  }
  return powers;
}

int coinsForWin(World& world, const std::vector<CorkPiece>& row) {
  double coins = 0;
  for (const FightingCork& seat : situationOf(world, row, 0, 0).seats)
    if (seat.trick["kind"].view() == "coins") coins += seat.value;
  return static_cast<int>(coins);
}

}  // namespace qel
