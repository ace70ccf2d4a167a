// Cork Chess: the server deals the corks, says who won, and presses cards. Every answer leaves the whole table stored,
// dice too, so whoever leaves and comes back finds the same bottles.
#include "protocol/autochess.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "common/Fields.h"
#include "common/Number.h"
#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/autochess/model/AutoChess.h"
#include "qel/gameplay/autochess/model/AutoChessFight.h"
#include "qel/gameplay/autochess/model/CardPower.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

using namespace protocol::autochess;
using namespace protocol::develop;

constexpr const char* kFunction = "AutoChess";
constexpr int kFreeCards = 3;

/// A place from 0, as likely as its share of the odds.
std::size_t draw(GeneralRandom& random, const Value& odds) {
  double sum = 0;
  for (const Value& share : odds.items()) sum += share.number();
  double left = random.rand() * sum;
  std::size_t place = 0;
  while (place + 1 < odds.size() && left >= odds.at(place).number()) left -= odds.at(place++).number();
  return place;
}

/// Any card of so many stars, as drawn by the odds.
std::string drawCard(World& world, const Value& odds) {
  const auto stars = static_cast<std::int64_t>(draw(world.random(), odds)) + 1;
  std::vector<std::string> alike;
  for (const std::string& id : world.config().getKeysOfTable("AutoChessLib"))
    if (world.config().getRecordById("AutoChessLib", id)["Star"].integer() == stars) alike.push_back(id);
  return oneOf(world.random(), alike);
}

/// The changes that a request makes at the table; `rules` tells what stood there before.
struct Table {
  PlayerData& player;
  const AutoChessFight& rules;
  AutoChessRun run;

  World& world() const { return player.world(); }
  const Value& constant(std::string_view name) const { return world().config().constant(name); }

  void earn(int coins) {
    run.coins = std::min(run.coins + coins, static_cast<int>(constant("AutoChess_Table")["purse"].integer()));
  }
  /// New bottles from place `from` on: all, or those by which the shelf has grown.
  void fillShelf(std::size_t from = 0) {
    const Value& shelf = world().config().getRecordById("AutoChessShop", std::to_string(run.level));
    run.shop.resize(static_cast<std::size_t>(shelf["Size"].integer()));
    for (std::size_t place = from; place < run.shop.size(); ++place) run.shop[place] = drawCard(world(), shelf["Odds"]);
  }
  void layOut() {
    run = {.challengeTimes = run.challengeTimes, .count = run.count, .beaten = run.beaten};
    run.pieces.resize(static_cast<std::size_t>(rules.getSeats() + rules.getTray()));
    earn(static_cast<int>(rules.getStage(1)["Coins"].integer()));
    fillShelf();
  }
  void store() const { player.set(kRun, writeFields(run)); }
};

ChessCard giveCard(Table& table) {
  const int lastBeaten = std::max(table.run.beaten, 1);
  const Value& qualities = table.rules.getStage(lastBeaten)["CardQuality"];
  const ChessCard card{drawCard(table.world(), table.constant("AutoChess_StarOdds")),
                       static_cast<int>(draw(table.world().random(), qualities)) + 1};
  table.player.add(kCards + "." + card.id + "." + std::to_string(card.quality), 1);
  return card;
}

/// The place that the client has named, or -1 when there is none of `places`.
int placeOf(const Value& params, std::size_t places) {
  const double place = params["cardIndex"].number(-1);
  return place >= 0 && place < static_cast<double>(places) && place == floorFixed(place) ? static_cast<int>(place) : -1;
}

int codeOf(std::string_view reason) {
  return reason.empty() ? 0 : reason == "AutoChess_Poor" ? kNotEnough : kConditionMissing;
}

/// Three alike jump together: into the seat if one of them sat, with the most wins that one of them saw.
void join(std::vector<CorkPiece>& pieces, const std::string& id) {
  CorkPiece golden{id, 1, 0};
  CorkPiece* first = nullptr;
  for (CorkPiece& piece : pieces) {
    if (!piece.isPlain(id)) continue;
    golden.wins = std::max(golden.wins, piece.wins);
    if (!first) first = &piece;
    piece = {};
  }
  *first = golden;
}

Answer buy(Table& table, const Value& params) {
  const int bottle = placeOf(params, table.run.shop.size());
  if (bottle < 0 || table.run.shop[static_cast<std::size_t>(bottle)].empty()) return Answer::refuse(kBadRequest);
  if (const int code = codeOf(table.rules.whyNotBuy(bottle))) return Answer::refuse(code);
  const std::string id = std::exchange(table.run.shop[static_cast<std::size_t>(bottle)], "");
  table.run.coins -= table.rules.getPrice(id);
  const bool compound = table.rules.completes(id);
  if (compound)
    join(table.run.pieces, id);
  else
    table.run
        .pieces[static_cast<std::size_t>(table.rules.getFreePlace(table.rules.getSeats(), table.rules.getTray()))] = {
        id};
  return Value::map({{"compound", compound ? 1 : 0}});
}

Answer sell(Table& table, const Value& params) {
  const int place = placeOf(params, table.run.pieces.size());
  const CorkPiece* piece = place < 0 ? nullptr : table.rules.getPiece(place);
  if (!piece) return Answer::refuse(kBadRequest);
  table.earn(table.rules.getSellPrice(*piece));
  table.run.pieces[static_cast<std::size_t>(place)] = {};
  return {};
}

Answer sitDown(Table& table, const Value& params) {
  const int place = placeOf(params, static_cast<std::size_t>(table.rules.getTray()));
  if (place < 0 || !table.rules.getPiece(table.rules.getSeats() + place)) return Answer::refuse(kBadRequest);
  if (const int code = codeOf(table.rules.whyNotJoin(place))) return Answer::refuse(code);
  std::swap(table.run.pieces[static_cast<std::size_t>(table.rules.getFreePlace(0, table.rules.getSeats()))],
            table.run.pieces[static_cast<std::size_t>(table.rules.getSeats() + place)]);
  return {};
}

Answer levelUp(Table& table, const Value&) {
  const int price = table.rules.getLevelPrice();
  if (price == 0) return Answer::refuse(kLevelLimit);
  if (const int code = codeOf(table.rules.whyNotPay(price))) return Answer::refuse(code);
  table.run.coins -= price;
  ++table.run.level;
  table.fillShelf(table.run.shop.size());
  return {};
}

Answer refresh(Table& table, const Value&) {
  if (const int code = codeOf(table.rules.whyNotPay(table.rules.getRefreshPrice()))) return Answer::refuse(code);
  table.run.coins -= table.rules.getRefreshPrice();
  table.fillShelf();
  return {};
}

Answer lock(Table& table, const Value& params) {
  table.run.isLock = params["isLock"].integer() == 1 ? 1 : 0;
  return {};
}

/// The next boss sits down, and finds the shelf filled anew unless it was locked.
void nextBoss(Table& table, const std::vector<CorkPiece>& row) {
  for (int seat = 0; seat < table.rules.getSeats(); ++seat)
    if (table.rules.getPiece(seat)) ++table.run.pieces[static_cast<std::size_t>(seat)].wins;
  ++table.run.stageId;
  table.earn(coinsForWin(table.world(), row) +
             static_cast<int>(table.rules.getStage(table.run.stageId)["Coins"].integer()));
  if (!std::exchange(table.run.isLock, 0)) table.fillShelf();
}

Answer fight(Table& table, const Value&) {
  const int stageId = table.run.stageId;
  const bool win = table.rules.getPower() >= table.rules.getStage(stageId)["TargetCombat"].integer();
  Value rewards = Value::list(), cards = Value::list();
  if (win) rewards = give(table.player, table.rules.getStage(stageId)["Reward"].view());
  if (win && stageId < table.rules.getStageCount()) {
    nextBoss(table, table.rules.getRow());
  } else {
    table.run.beaten = win ? stageId : stageId - 1;
    --table.run.challengeTimes;
    for (table.run.count = 0; table.run.count < kFreeCards; ++table.run.count) cards.push(writeFields(giveCard(table)));
    table.layOut();
  }
  return Value::map({{"win", win ? 1 : 0}, {"rewards", rewards}, {"getRewards", cards}});
}

Answer turnCard(Table& table, const Value&) {
  const int price = table.rules.getTurnPrice(table.run.count);
  if (price == 0) return Answer::refuse(kConditionMissing);
  if (const int code = spend(table.player, {{std::string(CurrencyIdKind::kDiamond), price}}))
    return Answer::refuse(code);
  ++table.run.count;
  return Value::map({{"count", table.run.count}, {"reward", writeFields(giveCard(table))}});
}

Answer compose(PlayerData& player, const Value& params) {
  const AutoChess& cards = player.world().get<AutoChess>();
  const ChessCard card{params["cardId"].text(), static_cast<int>(params["quality"].integer()) - 1};
  ComposeMaterials materials;
  for (const auto type : {ComposeMaterialType::kSelectId, ComposeMaterialType::kSameId, ComposeMaterialType::kSameStar})
    if (const Value& sent = params["materials"][std::to_string(static_cast<int>(type))]; sent.isMap())
      materials[type] = {sent["consumeCardId"].text(), static_cast<int>(sent["consumeCardQuality"].integer())};
  if (!cards.canCompose(card, materials)) return Answer::refuse(kBadRequest);
  const auto change = [&player](const ChessCard& which, int by) {
    player.add(kCards + "." + which.id + "." + std::to_string(which.quality), by);
  };
  for (const auto& [type, material] : materials) change(material, -1);
  change({card.id, card.quality + 1}, 1);
  return {};
}

void addDebugOperations(Server& server) {
  auto& debug = server.get<DebugOperations>();
  const auto give = [](PlayerData& player, const std::string& card, const Value& quality) {
    player.add(kCards + "." + card + "." + std::to_string(std::clamp<std::int64_t>(quality.integer(1), 1, 5)), 1);
  };
  debug.add(701, [give](PlayerData& player, const Value& values) -> std::string {
    const std::string card = values["cardId"].text();
    if (player.world().get<AutoChess>().getConfig(card).isNull()) return "There is no such card.";
    give(player, card, values["quality"]);
    return {};
  });
  debug.add(702, [](PlayerData& player, const Value&) {
    return std::to_string(player.world().get<AutoChessFight>().getPower());
  });
  debug.add(703, [give](PlayerData& player, const Value& values) -> std::string {
    World& world = player.world();
    for (std::int64_t i = std::min<std::int64_t>(values["cardAmount"].integer(), 1000); i > 0; --i)
      give(player, drawCard(world, world.config().constant("AutoChess_StarOdds")), values["quality"]);
    return {};
  });
  debug.add(704, [](PlayerData& player, const Value&) -> std::string {
    player.remove(kCards);
    return {};
  });
}

}  // namespace

namespace features {

void autochess(Server& server) {
  const auto handle = [&server](int opcode, std::function<Answer(PlayerData&, const Value&)> work) {
    server.handle(opcode, [work = std::move(work)](Request request) {
      return SystemKeeper(request.player.world()).isUnlock(kFunction) ? work(request.player, request.params)
                                                                      : Answer::refuse(kLocked);
    });
  };
  const auto atTable = [](Answer (*work)(Table&, const Value&)) {
    return [work](PlayerData& player, const Value& params) {
      const auto& rules = player.world().get<AutoChessFight>();
      Table table{player, rules, rules.run()};
      if (work != turnCard) {
        if (table.run.challengeTimes <= 0) return Answer::refuse(kNoTimesLeft);
        table.run.count = 0;
      }
      const Answer answer = work(table, params);
      if (answer.resCode == GS_SUCCESS) table.store();
      return answer;
    };
  };
  handle(kBuyFightCard, atTable(buy));
  handle(kSellFightCard, atTable(sell));
  handle(kJoinFightCard, atTable(sitDown));
  handle(kLevelupShop, atTable(levelUp));
  handle(kRefreshShop, atTable(refresh));
  handle(kLockShop, atTable(lock));
  handle(kFinishAccounts, atTable(fight));
  handle(kFlopCard, atTable(turnCard));
  handle(kComposeCard, compose);
  handle(kRefreshAllData, [](PlayerData& player, const Value&) -> Answer {
    const Value whole = player.at(kRun);
    player.remove(kRun);  // or the answer would have nothing to tell
    player.set(kRun, whole);
    return {};
  });

  server.onLogin([](PlayerData& player) {
    if (!player.at(kRun).isNull()) return;
    Table table{player, player.world().get<AutoChessFight>(), {.challengeTimes = 1}};
    table.layOut();
    table.store();
  });
  resetBy(server, "AutoChess_Times", kRun + ".challengeTimes");
  addDebugOperations(server);
}

}  // namespace features
}  // namespace qel
