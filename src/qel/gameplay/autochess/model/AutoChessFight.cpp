/*
 * Holds a typed copy of the run that PlayerSync keeps under "fightCardPlayData" and answers
 * questions about it. Apart from synchronize(), which replaces the copy, the methods just read
 * `_run` and the config tables, so answers follow the server's data. The whyNot methods combine
 * the place searches with the prices and give the first reason they find.
 */
#include "qel/gameplay/autochess/model/AutoChessFight.h"

#include <algorithm>
#include <numeric>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/autochess/model/CardPower.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

AutoChessFight::AutoChessFight(World& world) : _world(world) {
  auto& player = world.get<PlayerSync>();
  // Both handlers ignore the value they get and read the whole part again, so `_run` is replaced
  // as one piece.
  _connections.push_back(player.onChange("fightCardPlayData", [this](const Value&) { synchronize(); }));
  _connections.push_back(player.onDelete("fightCardPlayData", [this](const Value&) { synchronize(); }));
}

void AutoChessFight::synchronize() {
  _run = readFields<AutoChessRun>(_world.get<PlayerSync>().part("fightCardPlayData"));
}

const Value& AutoChessFight::rules() const { return _world.config().constant("AutoChess_Table"); }
int AutoChessFight::getStageCount() const { return _world.config().constant("AutoChessGame_PointNum").asInt(); }
RowOf<"AutoChessGame"> AutoChessFight::getStage(int stageId) const {
  return _world.config().row<"AutoChessGame">(std::to_string(stageId));
}
int AutoChessFight::getSeats() const { return rules()["row"].asInt(); }
int AutoChessFight::getTray() const { return rules()["tray"].asInt(); }

// The cast turns a negative place into a huge index, so one comparison rejects both ends. The
// pointer leads into `_run` and must not be kept past the next synchronize().
const CorkPiece* AutoChessFight::getPiece(int place) const {
  const auto at = static_cast<std::size_t>(place);
  return at < _run.pieces.size() && !_run.pieces[at].id.empty() ? &_run.pieces[at] : nullptr;
}

// The result is a place in `pieces`, not an offset from `from`: with `from` 5 and `count` 3 it is
// 5, 6, 7 or -1.
int AutoChessFight::getFreePlace(int from, int count) const {
  for (int place = from; place < from + count; ++place)
    if (!getPiece(place)) return place;
  return -1;
}

// Empty seats are skipped, so an index here is not a place: corks on seats 0 and 2 become entries
// 0 and 1.
std::vector<CorkPiece> AutoChessFight::getRow() const {
  std::vector<CorkPiece> row;
  for (int place = 0; place < getSeats(); ++place)
    if (const CorkPiece* piece = getPiece(place)) row.push_back(*piece);
  return row;
}

std::vector<int> AutoChessFight::getPowers() const { return cardPower(_world, getRow(), _run.stageId, _run.coins); }
int AutoChessFight::getPower() const {
  const std::vector<int> powers = getPowers();
  return std::accumulate(powers.begin(), powers.end(), 0);
}

int AutoChessFight::getPrice(std::string_view cardId) const {
  const auto stars = _world.config().row<"AutoChessLib">(cardId)["Star"].integer(1);
  // The price list starts with one star, so a card with three stars takes entry 2.
  return rules()["price"].at(static_cast<std::size_t>(stars - 1)).asInt();
}
int AutoChessFight::getSellPrice(const CorkPiece& piece) const {
  return rules()["sell"].at(piece.gold ? 1 : 0).asInt();
}
int AutoChessFight::getRefreshPrice() const { return rules()["refresh"].asInt(); }
int AutoChessFight::getLevelPrice() const {
  return _world.config().row<"AutoChessShop">(std::to_string(_run.level))["Cost"].asInt();
}
// With three free turns, `turned` 0 to 2 costs nothing, 3 takes the first entry of the price list
// and 5 the third.
int AutoChessFight::getTurnPrice(int turned) const {
  if (turned < kFreeTurns) return 0;
  const auto paid = static_cast<std::size_t>(turned - kFreeTurns);
  return _world.config().constant("AutoChessGame_RewardPayCost").at(paid).asInt();
}

AutoChessFight::WhyNot AutoChessFight::whyNotPay(int coins) const {
  if (coins <= _run.coins) return {};
  return {"AutoChess_Poor", Value::map({{"num", _run.coins}, {"price", coins}}), true};
}

// Seats and tray count together, gold corks don't. If "merge" is 3, exactly two plain copies must
// be there already.
bool AutoChessFight::wouldMerge(std::string_view cardId) const {
  return std::ranges::count_if(_run.pieces, [&](const CorkPiece& piece) { return piece.isPlain(cardId); }) ==
         rules()["merge"].integer() - 1;
}

AutoChessFight::WhyNot AutoChessFight::whyNotBuy(int shopPlace) const {
  const std::string& id = _run.shop[static_cast<std::size_t>(shopPlace)];
  // A full tray doesn't matter when the new cork completes a merge. Room is tested before coins,
  // so a poor player with a full tray reads about the tray.
  if (getFreePlace(getSeats(), getTray()) < 0 && !wouldMerge(id)) return {"AutoChess_TrayFull"};
  return whyNotPay(getPrice(id));
}

// The tray place must hold a cork, because its id is read without a test. Ids alone are compared,
// so a gold cork and a plain one of the same card can't both sit in the row.
AutoChessFight::WhyNot AutoChessFight::whyNotJoin(int trayPlace) const {
  const std::vector<CorkPiece> row = getRow();
  const std::string& id = getPiece(getSeats() + trayPlace)->id;
  if (std::ranges::any_of(row, [&](const CorkPiece& piece) { return piece.id == id; })) return {"AutoChess_Twice"};
  return getFreePlace(0, getSeats()) < 0 ? WhyNot{"AutoChess_RowFull"} : WhyNot{};
}

}  // namespace qel
