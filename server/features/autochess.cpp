// Cork Chess: the server draws the corks, says who won, and upgrades cards. With every answer the whole table is
// stored, also what was drawn, so a player who leaves and comes back finds the same shop.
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
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/core/Unlocked.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

using namespace protocol::autochess;
using namespace protocol::develop;

constexpr const char* kFunction = "AutoChess";

/// An index into `odds`, as likely as its share.
std::size_t draw(GeneralRandom& random, const Value& odds) {
  double sum = 0;
  for (const Value& share : odds.items()) sum += share.number();
  double left = random.rand() * sum;
  std::size_t place = 0;
  while (place + 1 < odds.size() && left >= odds.at(place).number()) left -= odds.at(place++).number();
  return place;
}

/// A card with a random number of stars. `odds` are the shares of one star, two stars and so on.
std::string drawCard(World& world, const Value& odds) {
  const auto stars = static_cast<std::int64_t>(draw(world.random(), odds)) + 1;
  std::vector<std::string> alike;
  for (const std::string& id : world.config().getKeysOfTable("AutoChessLib"))
    if (world.config().row<"AutoChessLib">(id)["Star"].integer() == stars) alike.push_back(id);
  return oneOf(world.random(), alike);
}

/// The changes that a request makes are in `run`; `rules` still tells what was there before.
struct Table {
  PlayerData& player;
  const AutoChessFight& rules;
  AutoChessRun run;

  World& world() const { return player.world(); }
  const Value& constant(std::string_view name) const { return world().config().constant(name); }

  void earn(int coins) { run.coins = std::min(run.coins + coins, constant("AutoChess_Table")["purse"].asInt()); }
  /// Fills the shop with new corks from place `from` on.
  void fillShelf(std::size_t from = 0) {
    const auto shelf = world().config().row<"AutoChessShop">(std::to_string(run.level));
    run.shop.resize(static_cast<std::size_t>(shelf["Size"].integer()));
    for (std::size_t place = from; place < run.shop.size(); ++place) run.shop[place] = drawCard(world(), shelf["Odds"]);
  }
  void layOut() {
    run = {.challengeTimes = run.challengeTimes, .count = run.count, .beaten = run.beaten};
    run.pieces.resize(static_cast<std::size_t>(rules.getSeats() + rules.getTray()));
    earn(rules.getStage(1)["Coins"].asInt());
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

/// 0 when there is no reason against it, else the code to refuse with.
int refuse(const Table& table, const AutoChessFight::WhyNot& reason) {
  return reason ? table.player.because(reason.poor ? kNotEnough : kConditionMissing, reason.text, reason.words) : 0;
}

/// Makes one golden piece of three equal ones. It gets the first of their places, which is a seat if one of them had
/// one, and the most wins among them.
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

/// Whether `place` is one of so many places.
bool isOneOf(std::size_t places, int place) { return place >= 0 && place < static_cast<int>(places); }

AnswerTo<Bought> buy(Table& table, const CardPlace& asked) {
  const int bottle = asked.cardIndex;
  if (!isOneOf(table.run.shop.size(), bottle) || table.run.shop[static_cast<std::size_t>(bottle)].empty())
    return kBadRequest;
  if (const int code = refuse(table, table.rules.whyNotBuy(bottle))) return code;
  const std::string id = std::exchange(table.run.shop[static_cast<std::size_t>(bottle)], "");
  table.run.coins -= table.rules.getPrice(id);
  const bool compound = table.rules.completes(id);
  if (compound)
    join(table.run.pieces, id);
  else
    table.run
        .pieces[static_cast<std::size_t>(table.rules.getFreePlace(table.rules.getSeats(), table.rules.getTray()))] = {
        id};
  return Bought{compound ? 1 : 0};
}

int sell(Table& table, const SoldCard& asked) {
  const int place = Value(asked.cardIndex).asInt(-1);
  const CorkPiece* piece = isOneOf(table.run.pieces.size(), place) ? table.rules.getPiece(place) : nullptr;
  if (!piece) return kBadRequest;
  table.earn(table.rules.getSellPrice(*piece));
  table.run.pieces[static_cast<std::size_t>(place)] = {};
  return 0;
}

int sitDown(Table& table, const CardPlace& asked) {
  const int place = asked.cardIndex;
  if (!isOneOf(static_cast<std::size_t>(table.rules.getTray()), place) ||
      !table.rules.getPiece(table.rules.getSeats() + place))
    return kBadRequest;
  if (const int code = refuse(table, table.rules.whyNotJoin(place))) return code;
  std::swap(table.run.pieces[static_cast<std::size_t>(table.rules.getFreePlace(0, table.rules.getSeats()))],
            table.run.pieces[static_cast<std::size_t>(table.rules.getSeats() + place)]);
  return 0;
}

int levelUp(Table& table, const Nothing&) {
  const int price = table.rules.getLevelPrice();
  if (price == 0) return kLevelLimit;
  if (const int code = refuse(table, table.rules.whyNotPay(price))) return code;
  table.run.coins -= price;
  ++table.run.level;
  table.fillShelf(table.run.shop.size());
  return 0;
}

int refresh(Table& table, const Nothing&) {
  if (const int code = refuse(table, table.rules.whyNotPay(table.rules.getRefreshPrice()))) return code;
  table.run.coins -= table.rules.getRefreshPrice();
  table.fillShelf();
  return 0;
}

int lock(Table& table, const ShelfLock& asked) {
  table.run.isLock = static_cast<int>(asked.isLock);
  return 0;
}

/// Goes on to the next boss after a win. The shop is filled anew unless it was locked.
void nextBoss(Table& table, const std::vector<CorkPiece>& row) {
  for (int seat = 0; seat < table.rules.getSeats(); ++seat)
    if (table.rules.getPiece(seat)) ++table.run.pieces[static_cast<std::size_t>(seat)].wins;
  ++table.run.stageId;
  table.earn(coinsForWin(table.world(), row) + table.rules.getStage(table.run.stageId)["Coins"].asInt());
  if (!std::exchange(table.run.isLock, 0)) table.fillShelf();
}

FightDecided fight(Table& table, const Nothing&) {
  const int stageId = table.run.stageId;
  const bool win = table.rules.getPower() >= table.rules.getStage(stageId)["TargetCombat"].integer();
  Value rewards = Value::list(), cards = Value::list();
  if (win) rewards = give(table.player, table.rules.getStage(stageId)["Reward"].view());
  if (win && stageId < table.rules.getStageCount()) {
    nextBoss(table, table.rules.getRow());
  } else {
    table.run.beaten = win ? stageId : stageId - 1;
    --table.run.challengeTimes;
    for (table.run.count = 0; table.run.count < AutoChessFight::kFreeTurns; ++table.run.count)
      cards.push(writeFields(giveCard(table)));
    table.layOut();
  }
  return {win ? 1 : 0, rewards, cards};
}

AnswerTo<CardTurned> turnCard(Table& table, const Nothing&) {
  const int price = table.rules.getTurnPrice(table.run.count);
  if (price == 0) return kConditionMissing;
  if (const int code = spend(table.player, {{std::string(CurrencyIdKind::kDiamond), price}})) return code;
  ++table.run.count;
  return CardTurned{table.run.count, writeFields(giveCard(table))};
}

int compose(PlayerData& player, const CardPressed& asked) {
  const AutoChess& cards = player.world().get<AutoChess>();
  const ChessCard card{asked.cardId, asked.quality - 1};
  ComposeMaterials materials;
  for (const auto type : {ComposeMaterialType::kSelectId, ComposeMaterialType::kSameId, ComposeMaterialType::kSameStar})
    if (const auto sent = asked.materials.find(std::to_string(static_cast<int>(type))); sent != asked.materials.end())
      materials[type] = {sent->second.consumeCardId, sent->second.consumeCardQuality};
  if (!cards.canCompose(card, materials)) return kBadRequest;
  const auto change = [&player](const ChessCard& which, int by) {
    player.add(kCards + "." + which.id + "." + std::to_string(which.quality), by);
  };
  for (const auto& [type, material] : materials) change(material, -1);
  change({card.id, card.quality + 1}, 1);
  return 0;
}

enum class Run { Open, Over };
/// Handles a request that changes the table, which is stored on success. Run::Over allows it after the run, too.
template <class Params, class Reply, class Work>
void atTable(Server& server, const Ask<Params, Reply>& ask, Work work, Run needs = Run::Open) {
  handleUnlocked(server, kFunction, ask, [work, needs](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    const auto& rules = player.world().get<AutoChessFight>();
    Table table{player, rules, rules.run()};
    if (needs == Run::Open) {
      if (table.run.challengeTimes <= 0) return kNoTimesLeft;
      table.run.count = 0;
    }
    const AnswerTo<Reply> answer = work(table, asked);
    if (answer.resCode == GS_SUCCESS) table.store();
    return answer;
  });
}

void addAutochessTools(Server& server) {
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
  atTable(server, kBuyFightCard, buy);
  atTable(server, kSellFightCard, sell);
  atTable(server, kJoinFightCard, sitDown);
  atTable(server, kLevelupShop, levelUp);
  atTable(server, kRefreshShop, refresh);
  atTable(server, kLockShop, lock);
  atTable(server, kFinishAccounts, fight);
  atTable(server, kFlopCard, turnCard, Run::Over);
  handleUnlocked(server, kFunction, kComposeCard, compose);
  handleUnlocked(server, kFunction, kRefreshAllData, [](PlayerData& player, const Nothing&) {
    const Value whole = player.at(kRun);
    // Written anew, because an answer tells only what has changed, and this request asks for the whole run.
    player.remove(kRun);
    player.set(kRun, whole);
    return 0;
  });

  server.onLogin([](PlayerData& player) {
    if (!player.at(kRun).isNull()) return;
    Table table{player, player.world().get<AutoChessFight>(), {.challengeTimes = 1}};
    table.layOut();
    table.store();
  });
  resetBy(server, "AutoChess_Times", kRun + ".challengeTimes");
  addAutochessTools(server);
}

}  // namespace features
}  // namespace qel
