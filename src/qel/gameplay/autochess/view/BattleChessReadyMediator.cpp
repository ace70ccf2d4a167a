/*
 * Draws the screen from the state in _game and turns taps and drags into requests to _system. The
 * handlers don't change the run's data themselves: when a player synchronisation contains
 * fightCardPlayData, refresh() rebuilds team, shop, tray and note. The selection survives such a
 * rebuild as a place plus the id seen there, which lets showNote() notice a different cork.
 * buyOrSeat() also leaves the cork's screen position in _jumpsFrom, and the next refresh() uses it
 * up to animate the arrival.
 */
#include "qel/gameplay/autochess/view/BattleChessReadyMediator.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/autochess/view/ChessPieces.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// One star or less gives green, 2 and 3 blue, 4 violet, and 5 or more gold.
const char* bottleFor(std::int64_t stars) {
  return stars <= 1   ? "corkBottleGreen"
         : stars <= 3 ? "corkBottleBlue"
         : stars == 4 ? "corkBottleViolet"
                      : "corkBottleGold";
}

}  // namespace

void BattleChessReadyMediator::enterWithData() {
  onTap("btn_back", [this] { onBack(); });
  // The price is read inside the handler, at the moment of the tap, so a price that has changed
  // since the screen opened is still checked correctly.
  onTap("bar.left.btn_refresh",
        [this] { requestIfAllowed(_game.whyNotPay(_game.getRefreshPrice()), [this] { _system.refreshShop(); }); });
  // Passes the current lock state, not the wanted one. The success event below works the same way:
  // it reports what the state was, so 1 means that the shop is open now.
  onTap("bar.left.btn_lock", [this] { _system.lockShop(_game.run().isLock); });
  onTap("bar.right.btn_level",
        [this] { requestIfAllowed(_game.whyNotPay(_game.getLevelPrice()), [this] { _system.levelupShop(); }); });
  onTap("bar.right.btn_fight", &BattleChessReadyMediator::onClickFight);
  onTap("bar.note.btn_act", &BattleChessReadyMediator::buyOrSeat);
  onTap("bar.note.btn_sell", &BattleChessReadyMediator::sell);
  // Other changes, such as growing energy, must not rebuild the screen while the player drags a cork.
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    if (changes["player"].contains("fightCardPlayData")) refresh();
  });
  mapEvent(EVT_AUTOCHESS_READYLOCK_SUCC,
           [this](int was) { showTip(text(was == 1 ? "AutoChess_Open" : "AutoChess_Locked")); });
  refresh();
}

void BattleChessReadyMediator::resumeWithData(const Payload&) {
  if (_game.getChallengeTimes() <= 0) dismiss();
}

// The order matters at the end: animateNewCorks() finds its nodes by name, so showTeam() and
// showTray() must have rebuilt them before.
void BattleChessReadyMediator::refresh() {
  const AutoChessRun& run = _game.run();
  const auto stage = _game.getStage(run.stageId);
  setText("title.subtitle",
          text("AutoChess_Round", Value::map({{"cur", run.stageId}, {"all", _game.getStageCount()}})));
  setText("purse.num", std::to_string(run.coins));
  showCork(child("table.boss.piece"), _system.getAutoChess(), {stage["BossID"].text()}, true);
  setText("table.boss.power.num", stage["TargetCombat"].text());
  const int power = _game.getPower();
  // With a target of 120 and a power of 90, 30 are missing. At 0 or below the target is reached
  // and the label is hidden.
  const auto missing = stage["TargetCombat"].integer() - power;
  setText("table.sum.num", std::to_string(power));
  setText("table.missing", text("AutoChess_Missing", Value::map({{"num", missing}})));
  child("table.missing").setVisible(missing > 0);
  setText("bar.left.btn_refresh.price", std::to_string(_game.getRefreshPrice()));
  setText("bar.right.btn_level.price", std::to_string(_game.getLevelPrice()));
  child("bar.right.btn_level").setVisible(_game.getLevelPrice() > 0);
  child("bar.chain").setVisible(run.isLock == 1);
  showTeam();
  showShop();
  showTray();
  showNote();
  animateNewCorks();
}

// Places run through the seats first and then through the tray: with 5 seats, place 6 is the
// second one in the tray. The node's name carries this number, and buyOrSeat() and
// animateNewCorks() find the node by it.
Node& BattleChessReadyMediator::addPiece(Node& row, const char* pattern, int place) {
  Node& node = row.add(child(pattern).clone());
  node.setName("place" + std::to_string(place));
  const CorkPiece* piece = _game.getPiece(place);
  node.child("piece").setVisible(piece != nullptr);
  if (!piece) {
    // A tap on an empty seat buys the selected cork or gives it a seat.
    if (place < _game.getSeats()) onTap(node, [this] { buyOrSeat(); });
    return node;
  }
  showCork(node.child("piece"), _system.getAutoChess(), *piece);
  onTap(node, [this, place] { choose({false, place}); });
  // Only waiting corks can be dragged. A seated one can just be selected, to read its note or sell
  // it.
  if (place >= _game.getSeats()) makeDraggable(node, {false, place});
  return node;
}

void BattleChessReadyMediator::showTeam() {
  Node& row = child("table.team");
  row.removeChildren();
  const std::vector<int> powers = _game.getPowers();
  // The powers are read as a list without gaps, so this index advances only at a filled seat. If
  // the second of three seats is empty, the third one reads powers[1], not powers[2].
  std::size_t next = 0;
  for (int place = 0; place < _game.getSeats(); ++place) {
    Node& node = addPiece(row, "place", place);
    const CorkPiece* piece = _game.getPiece(place);
    node.child("power").setVisible(piece != nullptr);
    if (!piece) continue;
    if (piece->gold) node.child<Sprite>("coaster").setPicture(Pictures::icon("corkCoasterOn", 104));
    const auto card = _system.getAutoChess().getConfig(piece->id);
    node.child<Sprite>("power.type").setPicture(Pictures::icon(card["Type"].view(), 18));
    node.child<Label>("power.num").setText(std::to_string(powers[next++]));
  }
}

void BattleChessReadyMediator::showShop() {
  Node& row = child("bar.shop");
  row.removeChildren();
  const std::vector<std::string>& shop = _game.run().shop;
  for (std::size_t i = 0; i < shop.size(); ++i) {
    Node& bottle = row.add(child("bottle").clone());
    // The names count from 1 while the places count from 0; buyOrSeat() adds the 1 when it looks
    // for the bottle.
    bottle.setName("bottle" + std::to_string(i + 1));
    const auto card = _system.getAutoChess().getConfig(shop[i]);
    // A place with an empty id keeps its bottle, so the others stay where they are. It is dimmed
    // and gets neither a tap nor a drag handler.
    for (const char* part : {"head", "price", "type"}) bottle.child(part).setVisible(!shop[i].empty());
    bottle.setOpacity(shop[i].empty() ? 110 : 255);
    if (shop[i].empty()) continue;
    bottle.child<Sprite>("glass").setPicture(Pictures::icon(bottleFor(card["Star"].integer()), 148));
    bottle.child<Sprite>("head").setPicture("head_Model_" + card["HeroId"].text());
    bottle.child<Sprite>("type").setPicture(Pictures::icon(card["Type"].view(), 22));
    bottle.child<Label>("price.num").setText(std::to_string(_game.getPrice(shop[i])));
    onTap(bottle, [this, i] { choose({true, static_cast<int>(i)}); });
    makeDraggable(bottle, {true, static_cast<int>(i)});
  }
}

void BattleChessReadyMediator::showTray() {
  Node& tray = child("bar.hand");
  tray.removeChildren();
  for (int place = _game.getSeats(); place < _game.getSeats() + _game.getTray(); ++place)
    addPiece(tray, "waiting", place);
}

/// Explains the selected cork, and shows the buttons for it.
void BattleChessReadyMediator::showNote() {
  const auto& shop = _game.run().shop;
  const CorkPiece* piece = _chosen && !_chosen->isInShop ? _game.getPiece(_chosen->at) : nullptr;
  // A new run begins with a smaller shop, so the selected place may be gone.
  const bool bottle = _chosen && _chosen->isInShop && _chosen->at < static_cast<int>(shop.size());
  // The id stays empty when nothing is selected, when the place holds no cork and when the shop no
  // longer has the place. All these cases hide the note and end the selection below.
  std::string id = piece ? piece->id : bottle ? shop[static_cast<std::size_t>(_chosen->at)] : "";
  // Another cork has taken the place of the selected one. The selection ends, or the next tap would buy the wrong cork.
  if (!_chosenId.empty() && id != _chosenId) id.clear();
  _chosenId = id;
  child("bar.note").setVisible(!id.empty());
  if (id.empty()) return _chosen.reset();
  const AutoChess& cards = _system.getAutoChess();
  const auto card = cards.getConfig(id);
  view().child<Sprite>("bar.note.type").setPicture(Pictures::icon(card["Type"].view(), 34));
  // A cork in the shop has no CorkPiece yet, so a temporary one with just the id stands in to look
  // up the base value.
  setText("bar.note.name", cards.getName(id) + "  " + numberText(cards.getBase(piece ? *piece : CorkPiece{id})) + "  " +
                               cards.getSectName(id));
  setText("bar.note.trick", cards.getTrick(id) + (piece && piece->gold ? " ×2" : ""));
  // A seated cork can only be sold, a waiting one seated or sold, and one in the shop only bought.
  // The price next to the action is therefore shown for the shop alone.
  const bool seated = piece && _chosen->at < _game.getSeats();
  child("bar.note.btn_act").setVisible(!seated);
  setText("bar.note.btn_act.what", text(piece ? "AutoChess_Seat" : "AutoChess_Pop"));
  for (const char* part : {"bar.note.btn_act.coin", "bar.note.btn_act.price"}) child(part).setVisible(!piece);
  setText("bar.note.btn_act.price", std::to_string(_game.getPrice(id)));
  child("bar.note.btn_sell").setVisible(piece != nullptr);
  if (piece) setText("bar.note.btn_sell.price", std::to_string(_game.getSellPrice(*piece)));
}

void BattleChessReadyMediator::choose(const Chosen& what) {
  if (_chosen == what) return buyOrSeat();
  _chosen = what;
  // Without this, showNote() would compare the new cork with the id of the previous one and end
  // the selection at once.
  _chosenId.clear();
  showNote();
}

// The state of a drag is shared with the handler, because the handler outlives this call. `home`
// is set only while a drag runs, and `finger` has a meaning only then.
void BattleChessReadyMediator::makeDraggable(Node& node, const Chosen& what) {
  constexpr float kDragStart = 14;
  constexpr int kInFront = 50;
  const auto home = std::make_shared<std::optional<Vec2>>();
  const auto finger = std::make_shared<int>();
  node.keep(node.touched().connect(bind([this, home, finger, what](Node& dragged, const Touch& touch) {
    // Another finger on the same cork neither moves nor drops it.
    if (*home && touch.id != *finger) return;
    if (touch.phase == Touch::Phase::Moved) {
      // A finger that has moved by less than kDragStart still counts as a tap, so a slightly
      // unsteady touch can select a cork.
      if (!*home && (touch.at - touch.start).length() < kDragStart) return;
      if (!*home) {
        *home = dragged.position();
        *finger = touch.id;
        // From here on the touch is a drag. Otherwise letting go could also count as a tap and
        // call choose().
        dragged.cancelTap();
        dragged.setZ(kInFront);
      }
      // Both points are converted into the parent's space before they are subtracted, so the cork
      // follows the finger even when the parent is scaled. A home at (100, 20) and a way of (30,
      // -5) give (130, 15).
      dragged.setPosition(**home + dragged.parent()->fromWorld(touch.at) - dragged.parent()->fromWorld(touch.start));
      return;
    }
    if (!*home) return;
    // Puts the cork back and ends the drag in one step, wherever it was dropped. As this comes
    // before buyOrSeat(), the jump starts at the cork's usual place and not under the finger.
    dragged.setPosition(*std::exchange(*home, {})).setZ(0);
    if (touch.phase != Touch::Phase::Ended || !child("table").worldBounds().contains(touch.at)) return;
    // Sets the selection directly, because choose() would only select a cork that wasn't selected
    // before. If showNote() finds the place empty, it clears the selection, and buyOrSeat() then
    // does nothing.
    _chosen = what;
    _chosenId.clear();
    showNote();
    buyOrSeat();
  })));
}

// Requests count from 1, places from 0. With 5 seats, piece 7 has tray index 2 and is requested as
// 3; the first bottle is place 0 and is requested as 1. A seated cork gives a negative tray index,
// and nothing happens.
void BattleChessReadyMediator::buyOrSeat() {
  if (!_chosen) return;
  const int at = _chosen->at, tray = at - _game.getSeats();
  const std::string number = std::to_string(_chosen->isInShop ? at + 1 : at);
  if (_chosen->isInShop) {
    // Measured before the request, since the refresh that follows a purchase removes this node.
    _jumpsFrom = child("bar.shop.bottle" + number + ".head").worldBounds().center();
    requestIfAllowed(_game.whyNotBuy(at), [this, at] { _system.buyFightCard(at + 1); });
  } else if (tray >= 0) {
    _jumpsFrom = child("bar.hand.place" + number + ".piece").worldBounds().center();
    requestIfAllowed(_game.whyNotJoin(tray), [this, tray] { _system.joinFightCard(tray + 1); });
  }
}

void BattleChessReadyMediator::sell() {
  if (_chosen && !_chosen->isInShop) _system.sellFightCard(_chosen->at);
}

void BattleChessReadyMediator::requestIfAllowed(const AutoChessFight::WhyNot& reason,
                                                const std::function<void()>& request) {
  if (reason) return showTip(text(reason.text, reason.textParams));
  request();
}

// Both members are exchanged before the early return: _shown must match the screen even when
// nothing jumps, and a start position serves one refresh only. On the first refresh `before` is
// empty, so no place is compared.
void BattleChessReadyMediator::animateNewCorks() {
  const std::vector<CorkPiece> before = std::exchange(_shown, _game.run().pieces);
  const std::optional<Vec2> from = std::exchange(_jumpsFrom, {});
  if (!from) return;
  // The nodes were added a moment ago. They need their final layout before their positions can
  // serve as the end of a jump.
  qel::adjustLayout(view());
  for (std::size_t place = 0; place < std::min(before.size(), _shown.size()); ++place) {
    const CorkPiece &was = before[place], &is = _shown[place];
    // Skips places that are empty now or show the same cork as before. The same id with a
    // different `gold` counts as a change too, and gets the sound for merging.
    if (is.id.empty() || (was.id == is.id && was.gold == is.gold)) continue;
    const bool seated = static_cast<int>(place) < _game.getSeats();
    Node& piece = child((seated ? "table.team.place" : "bar.hand.place") + std::to_string(place) + ".piece");
    const Vec2 home = piece.position();
    piece.setPosition(piece.parent()->fromWorld(*from));
    piece.run(jumpTo(0.35f, home, 70, 1));
    get<Audio>().play(was.id == is.id ? "Se_merge" : "Se_cork");
    // The purchase or the seating is done, so the selection ends and the note closes.
    _chosen.reset();
    showNote();
  }
}

// Takes the first waiting cork that whyNotJoin() doesn't refuse. The result counts from the first
// seat, as in Chosen::at: tray index 1 behind 5 seats gives 6.
std::optional<int> BattleChessReadyMediator::corkToSeat() const {
  for (int tray = 0; tray < _game.getTray(); ++tray)
    if (const int place = _game.getSeats() + tray; _game.getPiece(place) && !_game.whyNotJoin(tray)) return place;
  return {};
}

void BattleChessReadyMediator::onClickFight() {
  // Enough power starts the fight without a question. Only a shortage opens the popup, whose text
  // depends on whether a waiting cork could still get a seat.
  const auto missing = _game.getStage(_game.getStageId())["TargetCombat"].integer() - _game.getPower();
  if (missing <= 0) return _system.goFight();
  const bool waiting = corkToSeat().has_value();
  // The popup's main button never gives up a run that the player could still win.
  popup(kAlertView,
        {.content = text(waiting ? "AutoChess_SeatFirst" : "AutoChess_Sure", Value::map({{"num", missing}})),
         .okText = text(waiting ? "AutoChess_Seat" : "AutoChess_Stay"),
         .cancelText = text("AutoChess_Leave"),
         .sureBtn = true,
         .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          // The cancel button is the one that starts the fight. OK seats a waiting cork, or just
          // closes the popup when there is none.
          if (answer.response == AlertResponse::kCancel) return _system.goFight();
          // By now a new day may have cleared the tray.
          const std::optional<int> place = corkToSeat();
          if (answer.response != AlertResponse::kOK || !place) return;
          _chosen = {false, *place};
          buyOrSeat();
        });
}

}  // namespace qel
