/*
 * Plays a fight in timed steps, from the entrance of the corks through their hits on the boss to
 * the result, and then lets the player turn reward cards. The steps start one another: runEntrance
 * calls runAttack, the last cork calls endAttack, and that shows the outcome after two seconds.
 * The falling power of the boss is only for show, as won() reads the server's answer. Both free
 * and paid turns end in turnCard, which reads _turned, so the count must be updated before it is
 * called.
 */
#include "qel/gameplay/autochess/view/BattleChessFightMediator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Layout.h"
#include "qel/gameplay/autochess/view/ChessPieces.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr int kPlaces = 7;

/// Rotates a node back and forth by `degrees`. Their sign tells which way it goes first.
Action sway(float seconds, float degrees) {
  return sequence({rotateTo(seconds, degrees).eased(Ease::inSine), rotateTo(seconds, -degrees).eased(Ease::inSine),
                   rotateTo(seconds, 0).eased(Ease::inSine)});
}

Action shakeScreen(Vec2 home, float distance, float seconds) {
  std::vector<Action> steps;
  for (const Vec2 way : {Vec2{-1, 1}, Vec2{1, 1}, Vec2{-1, -1}, Vec2{1, -1}, Vec2{0, 0}})
    steps.push_back(moveTo(seconds / 5, home + way * distance));
  return sequence(std::move(steps));
}

void playOnce(Node& on, const char* movie, float scale, Vec2 at) {
  Clip& clip = on.make<Clip>(movie);
  clip.setScale(scale).setPosition(at);
  clip.atEnd([&clip] { clip.remove(); });
  clip.playOnce();
}

}  // namespace

void BattleChessFightMediator::enterWithData(const BattleChessFight& data) {
  _data = data;
  onTap("btn_back", [this] { onBack(); });
  for (const char* outcome : {"win", "lose"}) onTap(outcome, [this] { closeOutcome(); });
  onTap("lose.card.btn_on", [this] { closeOutcome(); });
  onTap("reward", [this] {
    // A tap on the reward panel leaves only once the free turns are used, so a stray tap here
    // doesn't drop them.
    if (_turned < AutoChessFight::kFreeTurns) return;
    leave();
  });
  mapEvent(EVT_AUTOCHESS_FLOPCARD_SUCC, [this](const CardFlopped& flopped) {
    // Takes over the event's count first, because turnCard uses it for the hint and the next
    // price.
    _turned = flopped.count;
    turnCard(flopped.posIndex, flopped.reward);
  });
  showCorks();
  runEntrance();
}

bool BattleChessFightMediator::isFinalStage() const { return _data.stageId == _game.getStageCount(); }

void BattleChessFightMediator::onBack() { leave(); }

void BattleChessFightMediator::leave() {
  get<Audio>().play("Se_Click_Close_1");
  dismiss();
}

void BattleChessFightMediator::showCorks() {
  const auto stage = _game.getStage(_data.stageId);
  const std::string boss = stage["BossID"].text();
  _bossPower = _bossFullPower = stage["TargetCombat"].number();
  showCork(child("main.boss.piece"), _cards, {boss}, true);
  setText("main.name.text", text("AutoChessUI42", Value::map({{"boss", _cards.getName(boss)}})));
  setText("main.my_power.num", std::to_string(_data.power));
  setText("main.boss_full", "/ " + numberText(_bossFullPower));
  showPower();
  for (int i = 1; i <= kPlaces; ++i) {
    Node& place = child("main.place" + std::to_string(i));
    const auto index = static_cast<std::size_t>(i - 1);
    // With four cards, places 1 to 4 are shown and join _places, while 5 to 7 stay hidden and take
    // no part in the animations.
    place.setVisible(index < _data.fightCards.size());
    if (!place.visible()) continue;
    showCork(place.child("piece"), _cards, _data.fightCards[index]);
    _places.push_back(&place);
  }
}

/// Closes the panel with the result. When the run is over, the reward cards follow; otherwise the player goes back to
/// the shop.
void BattleChessFightMediator::closeOutcome() {
  get<Audio>().play("Se_Click_Close_1");
  child(won() ? "win" : "lose").setVisible(false);
  won() && !isFinalStage() ? dismiss() : showRewardCards();
}

/// Shows how much power the boss has left, as a number and as the filling of his glass.
void BattleChessFightMediator::showPower() {
  setText("main.boss_power.num", numberText(std::ceil(_bossPower)));
  // A full power of zero gives an empty glass instead of a division by zero. With 500 of 1000
  // left, the filling is 102.5 high.
  const float share = static_cast<float>(_bossFullPower > 0 ? _bossPower / _bossFullPower : 0);
  Node& drink = child("main.glass.drink");
  drink.setSize({drink.size().width, 205 * share});
}

void BattleChessFightMediator::runEntrance() {
  qel::adjustLayout(view());
  Node& boss = child("main.boss");
  // Reads both ends before the loop moves place1. The corks start evenly spread between them: with
  // ends at 100 and 700, the fourth starts at 400.
  const float first = child("main.place1").position().x, last = child("main.place7").position().x;
  for (std::size_t i = 0; i < _places.size(); ++i) {
    const Vec2 home = _places[i]->position();
    _places[i]->setPosition(first + (last - first) * static_cast<float>(i) / (kPlaces - 1), boss.position().y - 30);
    _places[i]->run(moveTo(0.3f, home).eased(Ease::inSine));
  }
  boss.setScale(Vec2{-1, 1});
  // The corks are home after 0.3 seconds and runAttack follows after 0.8, which matters because it
  // takes their current positions as the places to return to.
  boss.run(sequence({scaleTo(0.3f, Vec2{1, 1}), delay(0.5f), call(bind([this] { runAttack(); }))}));
}

void BattleChessFightMediator::runAttack() {
  // Without corks there is no last one to call endAttack, and the fight would stop here.
  if (_places.empty()) return endAttack();
  const Vec2 boss = child("main.boss").position();
  for (std::size_t i = 0; i < _places.size(); ++i) {
    Node& place = *_places[i];
    const bool last = i + 1 == _places.size();
    // Each cork starts 0.4 seconds after the one before and hits 0.3 seconds into its turn, so the
    // hits fall at 0.3, 0.7, 1.1 and so on. The raised z keeps the attacker above the others until
    // it is back.
    place.run(sequence({delay(0.4f * static_cast<float>(i)), callWithNode([](Node& card) { card.setZ(1); }),
                        scaleTo(0.2f, 1.15f), moveTo(0.1f, boss).eased(Ease::inSine), call(bind([this] { hitBoss(); })),
                        moveTo(0.1f, place.position()).eased(Ease::inSine), scaleTo(0.1f, 1),
                        callWithNode([](Node& card) { card.setZ(0); }), call(bind([this, last] {
                          if (last) endAttack();
                        }))}));
  }
}

void BattleChessFightMediator::hitBoss() {
  get<Audio>().play("Se_Effect_Card_Hurt");
  Node& boss = child("main.boss");
  playOnce(boss, "skill4B_lintexiao", 0.7f, {boss.size().width / 2, boss.size().height / 2});
  // Every cork takes an equal share of the total power: 700 with seven corks is 100 a hit. The
  // floor of 0 keeps surplus power from showing as a negative number.
  _bossPower = std::max(0.0, _bossPower - static_cast<double>(_data.power) / static_cast<double>(_places.size()));
  showPower();
  boss.run(sway(0.05f, world().random().random(2) == 1 ? 3.0f : -3.0f));
}

void BattleChessFightMediator::endAttack() {
  get<Audio>().play("Se_Effect_Card_Dead");
  Node& main = child("main");
  main.run(shakeScreen(main.position(), 10, 0.2f));
  // The loser is chosen by the server's result, not by what is left of _bossPower.
  if (won())
    knockOut(child("main.boss"), true);
  else
    for (Node* place : _places) knockOut(*place, false);
  after(2, [this] { showOutcome(); });
}

void BattleChessFightMediator::knockOut(Node& place, bool boss) {
  const Vec2 middle{place.size().width / 2, place.size().height / 2};
  // The player's corks stay visible below the effect.
  playOnce(place, "buff_zhanshabuff", boss ? 1.3f : 0.65f, middle + (boss ? Vec2{-20, 0} : Vec2{0, middle.y + 20}));
  Node& piece = place.child("piece");
  const float way = world().random().random(2) == 1 ? 1.0f : -1.0f;
  piece.run(sequence({sway(0.1f, 3 * way), together({jumpBy(0.5f, {way * 160, -40}, boss ? 260.0f : 60.0f, 1),
                                                     rotateBy(0.5f, way * 200), fadeOut(0.5f)})}));
}

void BattleChessFightMediator::showOutcome() {
  if (!won()) {
    get<Audio>().play("Se_Alert_Card_Over");
    child("lose").setVisible(true).setOpacity(0);
    return child("lose").run(fadeIn(0.5f));
  }
  get<Audio>().play("Se_Alert_Card_Success");
  child("win").setVisible(true);
  Clip& movie = view().child<Clip>("win.movie");
  Node& panel = movie.slot("panel").add(child("wonPanel").clone());
  panel.child<Label>("line").setText(text(isFinalStage() ? "AutoChess_WonAll" : "AutoChess_WonNext"));
  get<IconFactory>().fill(panel.child("rewards"), _data.serverData.rewards, {.size = 80});
  onTap(panel.child("btn_on"), [this] { closeOutcome(); });
  movie.loop(static_cast<float>(movie.totalFrames()), 25.0f);
  movie.play(1.0f);
}

void BattleChessFightMediator::showRewardCards() {
  get<Audio>().stopAll(AudioType::Music);
  child("reward").setVisible(true);
  child("reward.hint").setVisible(false);
  // After a loss the boss before counts: losing to boss 4 names 3.
  setText("reward.title", text("AutoChess_CardsFor", Value::map({{"num", won() ? _data.stageId : _data.stageId - 1}})));
  Clip& movie = view().child<Clip>("reward.movie");
  for (int position = 1; position <= kPlaces; ++position) {
    // The clones complete the paths from reward.movie.card1.rewardCard to
    // reward.movie.card7.rewardCard that turnCard and showCosts look up later.
    Node& card = movie.slot("card" + std::to_string(position)).add(child("rewardCard").clone());
    onTap(card, [this, position] { onClickCard(position); });
  }
  movie.loop(static_cast<float>(movie.totalFrames()), 30.0f);
  movie.play(1.0f);
}

void BattleChessFightMediator::onClickCard(int position) {
  if (_turnedPositions.contains(position)) return;
  get<Audio>().play("Se_Alert_Card_Turn");
  // A paid card isn't turned here; the popup asks first, and the turn comes with
  // EVT_AUTOCHESS_FLOPCARD_SUCC.
  if (_turned >= AutoChessFight::kFreeTurns) return popup(kBattleChessBuyCardTipView, {nextCardPrice(), position});
  const std::vector<ChessCard>& rewards = _data.serverData.getRewards;
  // Rewards go by the order of the turns, not by position: the first tap, even on position 5,
  // shows rewards[0]. Counting before turnCard lets it show the hint after the last free turn.
  const auto next = static_cast<std::size_t>(_turned++);
  if (next < rewards.size()) turnCard(position, rewards[next]);
}

void BattleChessFightMediator::turnCard(int position, const ChessCard& reward) {
  _turnedPositions.insert(position);
  Node& card = child("reward.movie.card" + std::to_string(position) + ".rewardCard");
  Node& front = card.child("front");
  showChessCard(front.child("card"), _cards, reward);
  card.child("light").setVisible(true);
  // The back narrows to nothing in 0.125 seconds, while the front waits just as long at zero width
  // and then widens, which looks like one card turning over.
  card.child("back").run(sequence({scaleTo(0.125f, Vec2{0, 1}), hide()}));
  front.setScale(Vec2{0, 1});
  front.run(sequence({delay(0.125f), show(), scaleTo(0.125f, Vec2{1, 1})}));
  child("reward.hint").setVisible(_turned >= AutoChessFight::kFreeTurns);
  showCosts();
}

int BattleChessFightMediator::nextCardPrice() const { return _game.getTurnPrice(_turned); }

void BattleChessFightMediator::showCosts() {
  for (int position = 1; position <= kPlaces; ++position) {
    Node& cost = child("reward.movie.card" + std::to_string(position) + ".rewardCard.cost");
    // The next price is the same on all cards still face down; turned cards and a price of 0 show
    // none.
    cost.setVisible(nextCardPrice() > 0 && !_turnedPositions.contains(position));
    cost.child<Label>("num").setText(std::to_string(nextCardPrice()));
  }
}

}  // namespace qel
