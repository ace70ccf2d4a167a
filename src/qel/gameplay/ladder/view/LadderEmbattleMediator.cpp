/*
 * Lets the player place his heroes on six cells and sends the result. _formation says who stands
 * where; taps and drags change it, then showTeam() redraws the cells and, through showBench(), the
 * bench of those left over. A drag runs from onTouchHero() through carry() to drop() or putDown(),
 * and until the drop only the picture changes. The button or the end of the countdown leads to
 * enterBattle(), which sends the cells once and sets _ready, and from then on the team is fixed.
 */
#include "qel/gameplay/ladder/view/LadderEmbattleMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Cutout.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/HeroTouch.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"
#include "qel/gameplay/ladder/model/LentHeroes.h"
#include "qel/gameplay/ladder/view/LadderViews.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

// The scale of the figures, and the size of the area around each that takes touches.
constexpr float kFigure = 0.76f;
constexpr Size kBody{100, 140};
// A dropped hero takes the nearest cell whose middle is at most this far away.
constexpr float kReach = 90;
// From so many seconds before the end on, the clock shakes.
constexpr int kHurry = 5;

}  // namespace

void LadderEmbattleMediator::enterWithData() {
  begin();
  // The loops over cells 1 to 6 in showTeam(), carry() and cellAt() rely on this number of cells.
  _formation = Formation({}, {.cells = 6, .members = 6});
  view().child<Backdrop>("backgroundBG").replaceBy(_system.getMapInfo().path);
  const auto& icons = get<IconFactory>();
  const Player& own = world().get<Player>();
  setText("main.lteam.name", own.getNickName());
  icons.showPlayer(child("main.lteam.head"), own.getHeadId(), own.getHeadFrame());
  setText("main.rteam.name", rival().nickname);
  icons.showPlayer(child("main.rteam.head"), rival().headImg, rival().headFrame);
  onTap("edges.btn_leave", [this] { onBack(); });
  onTap("edges.bottom.button_embattle", [this] { onClickEmbattle(); });
  onTap("edges.bottom.button_battle", [this] { onClickBattle(); });
  mapEvent(EVT_LADDER_EMBATTLE_READY, [this](const LadderReady& ready) {
    // The event may name only this player, so the rival is looked for.
    if (std::ranges::find(ready.ready, rival().rid) == ready.ready.end()) return;
    setText("main.Image_embattle.state", text("FriendPvp_UI11"));
    child("main.shadows").setBrightness(40);
  });
  showShadows();
  showTeam();
  mapEvent(EVT_RTPVP_CONN_ERROR, [this](const auto&) { showConnectErrorAlert(); });
  mapEvent(EVT_BECOME_ACTIVE, [this](const auto&) { askTime(); });
  countDown(world().config().constant("RTPK_TeamUpTime").asInt(), [this](int left) { tick(left); });
  askTime();
}

/// Asks the server for the time, because the client may have been in the background.
void LadderEmbattleMediator::askTime() {
  // The rest is held at 0 or more, because tick() waits for exactly -14 and a start below that
  // would pass it by. With 40 seconds allowed and 60 passed, the clock goes to 0 and not to -20.
  const int seconds = world().config().constant("RTPK_TeamUpTime").asInt();
  if (!ownPicks().empty())
    _controller.requestEmbattleTime(
        bind([this, seconds](int passed) { setSecondsLeft(std::max(0, seconds - passed)); }));
}

/// Whether the connection to the game server is open. If not, the player is told elsewhere, and the match may go on.
bool LadderEmbattleMediator::isConnected() const {
  return client().gameServer().link().state() == GameLink::State::Open;
}

/// Tells the player that the connection to the match is lost, and leaves the match.
void LadderEmbattleMediator::showConnectErrorAlert() {
  if (isOver() || !isConnected()) return;
  popup(kAlertView,
        {.title = text("Tower_Text48"), .content = text("RTPK_UI_101"), .sureBtn = true, .notMaskClose = true},
        [this](const AlertAnswer&) {
          // The alert has one button only, so the answer isn't looked at.
          get<RTPVPController>().leave();
          leaveBattle(client());
        });
}

// The countdown goes on below 0. At 0 the team is sent, at -14 a match that hasn't begun counts as
// a lost connection, and between them the clock keeps showing 0. It shakes from 5 down to 0.
void LadderEmbattleMediator::tick(int left) {
  // Seconds after the countdown within which the fight has to begin.
  constexpr int kLongestStart = 14;
  if (isOver()) return;
  if (left == -kLongestStart && isConnected()) dispatch(EVT_RTPVP_CONN_ERROR);
  // Not only at 0, because a client in the background may miss that second.
  if (left <= 0) enterBattle();
  if (left < 0) return;
  setText("main.time.count", std::to_string(left));
  if (left <= kHurry) child("main.time").run(rock());
}

// Brings the figures in line with _formation and rebuilds only the cells whose hero has changed.
// Cells 1 and 4 get the drawing order 1, cells 2 and 5 get 2, cells 3 and 6 get 3.
void LadderEmbattleMediator::showTeam() {
  const LentHeroes heroes(world());
  for (int cell = 1; cell <= 6; ++cell) {
    Node& floor = child("main.left.floor_" + std::to_string(cell));
    const std::string& hero = _formation.at(cell);
    floor.child<Cutout>("floor").setCutout(hero.empty() ? "cell" : "cellOn");
    Node*& body = _figures[cell];
    // A figure that stays keeps its position and opacity, so putDown() has to undo the preview of
    // a drag before this runs.
    if (body && body->name() == hero) continue;
    if (body) body->remove();
    body = nullptr;
    if (hero.empty()) continue;
    // The nearer lanes stand before the others.
    Node& touch = child("main.left").add(std::make_unique<Node>(), 1 + (cell - 1) % 3);
    touch.setName(hero).setAnchor({0.5f, 0}).setSize(kBody).setPosition(floor.position());
    touch.make<Figure>(heroes.heroOf(hero), kFigure).setPosition(kBody.width / 2, 0);
    keep(touch.touched().connect([this, hero](Node& node, const Touch& at) { onTouchHero(hero, node, at); }));
    body = &touch;
  }
  showBench();
}

void LadderEmbattleMediator::showBench() {
  Node& row = child("edges.bottom.bench");
  // Collected first, because removing a child would disturb the loop over the children. The node
  // "rule" stays for the text below.
  std::vector<Node*> old;
  for (const auto& one : row.children())
    if (one->name() != "rule") old.push_back(one.get());
  for (Node* one : old) one->remove();
  // _bench keeps its order: placed heroes are struck out, and missing ones are added at the end.
  // If A from the bench A, B replaces C in a cell, the bench becomes B, C.
  std::erase_if(_bench, [this](const std::string& id) { return _formation.spotOf(id) != 0; });
  for (const std::string& id : ownPicks())
    if (_formation.spotOf(id) == 0 && std::ranges::find(_bench, id) == _bench.end()) _bench.push_back(id);
  for (const std::string& id : _bench) {
    Node& cell = row.add(child("hero").clone());
    cell.setName(id);
    showHead(cell.child("head"), id);
    keep(cell.touched().connect([this, id](Node& node, const Touch& at) { onTouchHero(id, node, at); }));
  }
  setText("edges.bottom.bench.rule",
          text("RTPK_UI_18", Value::map({{"heroNums", _formation.members()}, {"maxNum", _formation.room().members}})));
}

void LadderEmbattleMediator::showShadows() {
  const LentHeroes heroes(world());
  const std::vector<std::string> picks = rivalPicks();
  Node& screen = child("main.shadows");
  // The shadows stand in two rows.
  constexpr float kLeft = 612, kWidth = 468, kGround = 206, kRow = 146;
  // Rounded up, so 5 heroes stand as 3 and 2: the first three at x 690, 846 and 1002 and y 352,
  // the others at y 206. Without picks this is 0, but then the loop with its division doesn't run.
  const std::size_t row = (picks.size() + 1) / 2;
  for (std::size_t i = 0; i < picks.size(); ++i) {
    auto& figure = screen.make<Figure>(heroes.heroOf(picks[i]), 0.62f);
    figure.setTouchable(false).setScale({-1, 1});
    figure.setPosition(kLeft + kWidth * (static_cast<float>(i % row) + 0.5f) / static_cast<float>(row),
                       kGround + (i < row ? kRow : 0));
    makeShadow(figure);
  }
}

// --- moving heroes about

void LadderEmbattleMediator::onTouchHero(const std::string& hero, Node& node, const Touch& touch) {
  // The cells have been sent, so nothing may move any more.
  if (_ready) return;
  // The bench shows all heroes and never scrolls, so every drag carries a hero.
  constexpr bool kFromBench = false;
  switch (heroTouch(node, touch, _carrier, kFromBench)) {
    case HeroTouch::None:
      break;
    case HeroTouch::Tap:
      return toggle(hero);
    case HeroTouch::Carry:
      // Remembers the finger for the next call of heroTouch(). Once a hero is carried, he stays
      // the carried one, whichever node reports the touch.
      _carrier = touch.id;
      return carry(_carried.empty() ? hero : std::string(_carried), touch.at);
    case HeroTouch::Drop:
      return drop(touch.at);
    case HeroTouch::Cancel:
      return putDown();
  }
}

void LadderEmbattleMediator::carry(const std::string& hero, Vec2 at) {
  // Runs at each move of the finger, but picks the hero up only the first time. His figure in the
  // cell stays there, faded, while a larger one follows the finger.
  if (_carried.empty()) {
    _carried = hero;
    get<Audio>().play("Se_Click_Pickup");
    if (const int from = _formation.spotOf(hero); from > 0 && _figures[from]) _figures[from]->setOpacity(70);
    _carriedFigure = &view().add(std::make_unique<Figure>(LentHeroes(world()).heroOf(hero), kFigure * 1.1f), 500);
    _carriedFigure->setTouchable(false);
  }
  _carriedFigure->setPosition(view().fromWorld(at) - Vec2{0, 60});
  const int over = cellAt(at);
  previewSwap(over);
  for (int cell = 1; cell <= 6; ++cell)
    view()
        .child<Cutout>("main.left.floor_" + std::to_string(cell) + ".floor")
        .setCutout(cell == over || !_formation.at(cell).empty() ? "cellOn" : "cell");
}

/// Shows where the hero in the cell `over` would go: to the cell of the dragged hero, or to the bench.
void LadderEmbattleMediator::previewSwap(int over) {
  // Does nothing until the finger reaches another cell. With a hero dragged from cell 2 over cell
  // 5, the figure of 5 is shown in 2. With one from the bench, whose spot is 0, the figure of 5
  // fades instead, because it would go to the bench.
  if (std::exchange(_over, over) == over) return;
  const int from = _formation.spotOf(_carried);
  for (const auto& [cell, body] : _figures) {
    if (!body || cell == from) continue;
    const int to = cell == over && from > 0 ? from : cell;
    body->setPosition(child("main.left.floor_" + std::to_string(to)).position());
    body->setOpacity(cell == over && from == 0 ? 70 : 255);
  }
}

// Returns 0 if no cell is within reach. Of several, the nearest wins: with cells 60 and 40 away,
// the second one is taken.
int LadderEmbattleMediator::cellAt(Vec2 at) const {
  int nearest = 0;
  float distance = kReach;
  for (int cell = 1; cell <= 6; ++cell) {
    // The finger holds a hero by its middle.
    const Vec2 place = child("main.left.floor_" + std::to_string(cell)).worldBounds().center() + Vec2{0, 50};
    if ((at - place).length() < distance) {
      distance = (at - place).length();
      nearest = cell;
    }
  }
  return nearest;
}

void LadderEmbattleMediator::drop(Vec2 at) {
  // A copy, because putDown() clears _carried.
  const std::string hero = _carried;
  putDown();
  const int cell = cellAt(at);
  const bool onBench = child("edges.bottom").worldBounds().contains(at);
  // A cell within reach goes before the bench. A hero who came from the bench gets the tip below
  // instead.
  if (cell == 0 && onBench && _formation.spotOf(hero) != 0) return toggle(hero);
  if (cell == 0)
    showTip(text("Team_TEXT_6"));
  else if (!_formation.put(hero, cell))
    showTip(text("Team_TEXT_2"));
  get<Audio>().play("Se_Click_Putdown");
  showTeam();
}

void LadderEmbattleMediator::putDown() {
  if (_carried.empty()) return;
  // Needs _carried to find the hero's own cell, so it comes before the clearing. It skips that
  // cell, whose opacity is restored separately.
  previewSwap(0);
  if (const int from = _formation.spotOf(_carried); from > 0 && _figures[from]) _figures[from]->setOpacity(255);
  _carried.clear();
  _carrier.reset();
  _carriedFigure->remove();
  _carriedFigure = nullptr;
}

// Moves a hero to the bench or into the team without a chosen cell. The last one in the team can't
// leave, and join() refuses when it finds no place for him.
void LadderEmbattleMediator::toggle(const std::string& hero) {
  if (_formation.spotOf(hero) != 0) {
    if (_formation.members() == 1) return showTip(text("Team_TEXT_5"));
    _formation.leave(hero);
    sortBench();
  } else if (!_formation.join(hero, LentHeroes(world()).row(hero)["Type"].view() == HeroType::kTank)) {
    return showTip(text("Team_TEXT_2"));
  }
  get<Audio>().play("Se_Click_Putdown");
  showTeam();
}

// Puts all picks into _bench, even those who stand in cells. Callers have to run showTeam()
// afterwards, which strikes these out through showBench().
void LadderEmbattleMediator::sortBench() { _bench = LentHeroes(world()).sortedForBench(ownPicks()); }

void LadderEmbattleMediator::onClickEmbattle() {
  if (_ready) return;
  // Another finger may still drag a hero.
  client().stage().cancelTouches();
  // Starts from an empty team with the same limits, then fills the cells from 1 on in the order of
  // sortedForTeam().
  _formation = Formation({}, _formation.room());
  int cell = 0;
  for (const std::string& id : LentHeroes(world()).sortedForTeam(ownPicks()))
    if (++cell <= _formation.room().members) _formation.put(id, cell);
  sortBench();
  showTeam();
}

// --- ready

void LadderEmbattleMediator::onClickBattle() {
  if (_ready) return;
  if (_formation.members() == 0) return showTip(text("Team_TEXT_5"));
  const auto go = [this] {
    enterBattle();
    showTip(text("FriendPvp_UI12"));
  };
  // Asks only if a place is free and somebody could take it: 4 of 6 with an empty bench go at
  // once.
  if (_formation.members() >= _formation.room().members || _bench.empty()) return go();
  popup(kAlertView, {.title = text("Tower_Text48"), .content = text("Team_Lack"), .sureBtn = true, .cancelBtn = true},
        [go](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) go();
        });
}

void LadderEmbattleMediator::enterBattle() {
  if (_ready || ownPicks().empty()) return;
  // Has to come before _ready is set, because onTouchHero() then ignores touches and the carried
  // figure would stay on the screen.
  putDown();
  // The countdown can end before anybody is placed. Then the bench fills the cells from 1 on, in
  // its order.
  if (_formation.members() == 0) {
    int cell = 0;
    for (const std::string& id : _bench)
      if (++cell <= _formation.room().members) _formation.put(id, cell);
    showTeam();
  }
  // Holds only the cells with a hero, by their number as text: heroes in cells 1 and 4 give the
  // keys "1" and "4".
  std::map<std::string, std::string> waves;
  for (int cell = 1; cell <= _formation.room().cells; ++cell)
    if (!_formation.at(cell).empty()) waves[std::to_string(cell)] = _formation.at(cell);
  _controller.ready(waves);
  _ready = true;
  child("edges.bottom.button_battle").setOpacity(130);
}

}  // namespace qel
