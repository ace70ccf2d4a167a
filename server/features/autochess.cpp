// Cork Chess: the server chooses the corks in the shop, decides fights, and composes cards. It stores the whole run
// after each request, so a player who comes back finds the same shop.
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

/// A random index into `odds`. Each one is as likely as its share there.
std::size_t randomIndex(GeneralRandom& random, const Value& odds) {
  double sum = 0;
  for (const Value& share : odds.items()) sum += share.number();
  double left = random.rand() * sum;
  std::size_t place = 0;
  while (place + 1 < odds.size() && left >= odds.at(place).number()) left -= odds.at(place++).number();
  return place;
}

/// A card with a random number of stars. `odds` are the shares of one star, two stars and so on.
std::string randomCard(World& world, const Value& odds) {
  const auto stars = static_cast<std::int64_t>(randomIndex(world.random(), odds)) + 1;
  std::vector<std::string> alike;
  for (const std::string& id : world.config().getKeysOfTable("AutoChessLib"))
    if (world.config().row<"AutoChessLib">(id)["Star"].integer() == stars) alike.push_back(id);
  return oneOf(world.random(), alike);
}

/// The run that a request changes. `run` has the changes, while `rules` still tells how the run was before.
struct ChessGame {
  PlayerData& player;
  const AutoChessFight& rules;
  AutoChessRun run;

  World& world() const { return player.world(); }
  const Value& constant(std::string_view name) const { return world().config().constant(name); }

  /// Adds coins, up to the most that a player can hold.
  void earn(int coins) { run.coins = std::min(run.coins + coins, constant("AutoChess_Table")["purse"].asInt()); }
  /// Fills the shop's places from `from` on with new corks.
  void fillShop(std::size_t from = 0) {
    const auto shelf = world().config().row<"AutoChessShop">(std::to_string(run.level));
    run.shop.resize(static_cast<std::size_t>(shelf["Size"].integer()));
    for (std::size_t place = from; place < run.shop.size(); ++place)
      run.shop[place] = randomCard(world(), shelf["Odds"]);
  }
  /// Begins a new run, but keeps what still belongs to the last one.
  void prepareNextRun() {
    run = {.challengeTimes = run.challengeTimes, .count = run.count, .beaten = run.beaten};
    run.pieces.resize(static_cast<std::size_t>(rules.getSeats() + rules.getTray()));
    earn(rules.getStage(1)["Coins"].asInt());
    fillShop();
  }
  void store() const { player.set(kRun, writeFields(run)); }
};

/// Gives the player a random reward card. It can be better when more bosses were beaten.
ChessCard giveCard(ChessGame& game) {
  const int lastBeaten = std::max(game.run.beaten, 1);
  const Value& qualities = game.rules.getStage(lastBeaten)["CardQuality"];
  const ChessCard card{randomCard(game.world(), game.constant("AutoChess_StarOdds")),
                       static_cast<int>(randomIndex(game.world().random(), qualities)) + 1};
  game.player.add(kCards + "." + card.id + "." + std::to_string(card.quality), 1);
  return card;
}

/// 0 when there is no reason against the request, else the code to refuse it with.
int refusalFor(const ChessGame& game, const AutoChessFight::WhyNot& reason) {
  return reason ? game.player.because(reason.poor ? kNotEnough : kConditionMissing, reason.text, reason.textParams) : 0;
}

/// Merges three plain corks of the same kind into a gold one. It gets the first of their places, which is a seat if one
/// of them had a seat, and the most wins among them.
void merge(std::vector<CorkPiece>& pieces, const std::string& id) {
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

/// Whether `place` is valid where there are so many places.
bool isOneOf(std::size_t places, int place) { return place >= 0 && place < static_cast<int>(places); }

AnswerTo<Bought> buy(ChessGame& game, const CardPlace& asked) {
  const int bottle = asked.cardIndex;
  if (!isOneOf(game.run.shop.size(), bottle) || game.run.shop[static_cast<std::size_t>(bottle)].empty())
    return kBadRequest;
  if (const int code = refusalFor(game, game.rules.whyNotBuy(bottle))) return code;
  const std::string id = std::exchange(game.run.shop[static_cast<std::size_t>(bottle)], "");
  game.run.coins -= game.rules.getPrice(id);
  const bool compound = game.rules.wouldMerge(id);
  if (compound)
    merge(game.run.pieces, id);
  else
    game.run.pieces[static_cast<std::size_t>(game.rules.getFreePlace(game.rules.getSeats(), game.rules.getTray()))] = {
        id};
  return Bought{compound ? 1 : 0};
}

int sell(ChessGame& game, const SoldCard& asked) {
  const int place = Value(asked.cardIndex).asInt(-1);
  const CorkPiece* piece = isOneOf(game.run.pieces.size(), place) ? game.rules.getPiece(place) : nullptr;
  if (!piece) return kBadRequest;
  game.earn(game.rules.getSellPrice(*piece));
  game.run.pieces[static_cast<std::size_t>(place)] = {};
  return 0;
}

int takeSeat(ChessGame& game, const CardPlace& asked) {
  const int place = asked.cardIndex;
  if (!isOneOf(static_cast<std::size_t>(game.rules.getTray()), place) ||
      !game.rules.getPiece(game.rules.getSeats() + place))
    return kBadRequest;
  if (const int code = refusalFor(game, game.rules.whyNotJoin(place))) return code;
  std::swap(game.run.pieces[static_cast<std::size_t>(game.rules.getFreePlace(0, game.rules.getSeats()))],
            game.run.pieces[static_cast<std::size_t>(game.rules.getSeats() + place)]);
  return 0;
}

int levelUp(ChessGame& game, const Nothing&) {
  const int price = game.rules.getLevelPrice();
  if (price == 0) return kLevelLimit;
  if (const int code = refusalFor(game, game.rules.whyNotPay(price))) return code;
  game.run.coins -= price;
  ++game.run.level;
  game.fillShop(game.run.shop.size());
  return 0;
}

int refresh(ChessGame& game, const Nothing&) {
  if (const int code = refusalFor(game, game.rules.whyNotPay(game.rules.getRefreshPrice()))) return code;
  game.run.coins -= game.rules.getRefreshPrice();
  game.fillShop();
  return 0;
}

int lock(ChessGame& game, const ShopLock& asked) {
  game.run.isLock = static_cast<int>(asked.isLock);
  return 0;
}

/// Goes on to the next boss after a win. The shop is filled anew unless it was locked.
void goToNextBoss(ChessGame& game, const std::vector<CorkPiece>& row) {
  for (int seat = 0; seat < game.rules.getSeats(); ++seat)
    if (game.rules.getPiece(seat)) ++game.run.pieces[static_cast<std::size_t>(seat)].wins;
  ++game.run.stageId;
  game.earn(coinsForWin(game.world(), row) + game.rules.getStage(game.run.stageId)["Coins"].asInt());
  if (!std::exchange(game.run.isLock, 0)) game.fillShop();
}

FightDecided fight(ChessGame& game, const Nothing&) {
  const int stageId = game.run.stageId;
  const bool win = game.rules.getPower() >= game.rules.getStage(stageId)["TargetCombat"].integer();
  Value rewards = Value::list(), cards = Value::list();
  if (win) rewards = give(game.player, game.rules.getStage(stageId)["Reward"].view());
  if (win && stageId < game.rules.getStageCount()) {
    goToNextBoss(game, game.rules.getRow());
  } else {
    game.run.beaten = win ? stageId : stageId - 1;
    --game.run.challengeTimes;
    for (game.run.count = 0; game.run.count < AutoChessFight::kFreeTurns; ++game.run.count)
      cards.push(writeFields(giveCard(game)));
    game.prepareNextRun();
  }
  return {win ? 1 : 0, rewards, cards};
}

AnswerTo<CardTurned> turnCard(ChessGame& game, const Nothing&) {
  const int price = game.rules.getTurnPrice(game.run.count);
  if (price == 0) return kConditionMissing;
  if (const int code = spend(game.player, {{std::string(CurrencyIdKind::kDiamond), price}})) return code;
  ++game.run.count;
  return CardTurned{game.run.count, writeFields(giveCard(game))};
}

int compose(PlayerData& player, const CardToCompose& asked) {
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
/// Handles a request that changes the run, which is stored on success. Without runs left today the request is refused,
/// unless `needs` is Run::Over.
template <class Params, class Reply, class Work>
void handleInRun(Server& server, const Ask<Params, Reply>& ask, Work work, Run needs = Run::Open) {
  handleUnlocked(server, kFunction, ask, [work, needs](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    const auto& rules = player.world().get<AutoChessFight>();
    ChessGame game{player, rules, rules.run()};
    if (needs == Run::Open) {
      if (game.run.challengeTimes <= 0) return kNoTimesLeft;
      game.run.count = 0;
    }
    const AnswerTo<Reply> answer = work(game, asked);
    if (answer.resCode == GS_SUCCESS) game.store();
    return answer;
  });
}

void addChessDebugOperations(Server& server) {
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
      give(player, randomCard(world, world.config().constant("AutoChess_StarOdds")), values["quality"]);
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
  handleInRun(server, kBuyFightCard, buy);
  handleInRun(server, kSellFightCard, sell);
  handleInRun(server, kJoinFightCard, takeSeat);
  handleInRun(server, kLevelupShop, levelUp);
  handleInRun(server, kRefreshShop, refresh);
  handleInRun(server, kLockShop, lock);
  handleInRun(server, kFinishAccounts, fight);
  handleInRun(server, kFlopCard, turnCard, Run::Over);
  handleUnlocked(server, kFunction, kComposeCard, compose);
  handleUnlocked(server, kFunction, kRefreshAllData, [](PlayerData& player, const Nothing&) {
    const Value whole = player.at(kRun);
    // Removed and set again, because an answer only has data that was changed, and this request asks for the whole run.
    player.remove(kRun);
    player.set(kRun, whole);
    return 0;
  });

  server.onLogin([](PlayerData& player) {
    if (!player.at(kRun).isNull()) return;
    ChessGame game{player, player.world().get<AutoChessFight>(), {.challengeTimes = 1}};
    game.prepareNextRun();
    game.store();
  });
  resetBy(server, "AutoChess_Times", kRun + ".challengeTimes");
  addChessDebugOperations(server);
}

}  // namespace features
}  // namespace qel
