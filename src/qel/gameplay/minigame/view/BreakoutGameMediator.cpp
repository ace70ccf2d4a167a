/*
 * Draws a running game on three roads and passes the player's touches to it. `enterWithData` binds
 * the figures, cards and host, and the host gets callbacks to make a play, show a frame, count the
 * stars and show the end. `makePlay` puts in a new `_game` and resets the picture; `show` then
 * reads that game's state on each call and brings foes, role, cards, stars and boss in line with
 * it. `_bump`, `_playsAttack` and `_act` hold what was shown last, so that animations and speech
 * start only on a change.
 */
#include "qel/gameplay/minigame/view/BreakoutGameMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Digits.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/minigame/view/BreakoutSkillCard.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/gameplay/stage/model/StagePointRow.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// The widths of the two rolls between which the background is wound: at the beginning the left one is thin, at the end
// the right one.
constexpr float kRollFull = 86, kRollThin = 46;
constexpr float kRoleScale = 0.86f, kFoeScale = 0.74f;
// Pixels above the road at which a beaten enemy has left the picture.
constexpr float kOutOfSight = 900;
// Where a speech bubble stands, seen from the feet of the speaker.
constexpr Vec2 kBesideHead{70, 190};
// Seconds that Tarvik's health is shown after a bump.
constexpr float kLifeShown = 3;
// Pixels that Tarvik steps back from the place where the boss will land.
constexpr float kFallsBack = 350;
// Colours the boss red while he is hit.
constexpr ColorTransform kStruck{{1, 1, 1, 1}, {0.55f, 0.16f, 0, 0}};

float roadY(int road) { return static_cast<float>(kRoadLine + kRoadPosY[static_cast<std::size_t>(road)]) - 8; }

/// Throws an enemy out of the picture, high over the roofs.
Action flingAway(Vec2 from) {
  // The curve is in absolute positions, so `from` must be where the node stands, or it would jump.
  return sequence({together({bezierTo(0.5f, from, from + Vec2{120, 330}, from + Vec2{260, kOutOfSight}),
                             rotateBy(0.5f, 1080), scaleTo(0.5f, 0.6f)}),
                   removeSelf()});
}

}  // namespace

void BreakoutGameMediator::enterWithData(const OpenMiniGame& data) {
  const Value& settings = data.pointId.empty() ? miniGameSettings(world(), data.activityId)
                                               : world().config().row<StagePointRow>(data.pointId).pointGameConfig;
  _pointId = settings["MiniGameConfig"]["point"].text();
  _conditions = settings["starCondition"];
  // Not mirrored, because then two moons could be in sight at once.
  _backdrop.emplace(child("cloth"), false);
  _foes = std::make_unique<FieldThings>(child("game"));
  const BreakoutPoint point(world().config(), _pointId);
  for (const BreakoutPoint::Card& card : point.cards)
    _cards.push_back(&bindWidget<BreakoutSkillCard>("card_" + std::to_string(_cards.size() + 1), {card.skillId}));
  _role = &child("role").make<Figure>(point.role, kRoleScale);
  _boss = &child("boss").make<Figure>(modelOf(point.boss), kRoleScale);
  _host = &bindWidget<MiniGameHost>(view(), {.game = data.activityId,
                                             .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
                                             .show = [this](float seconds) { show(seconds); },
                                             .photo = {.place = "town", .hero = point.role},
                                             .finale = [this](const std::function<void()>& then) { showEnd(then); },
                                             .stars =
                                                 [this] {
                                                   // They stand in the place of the hint, which is still there when
                                                   // the player has left the play.
                                                   child("hint").setVisible(false);
                                                   return stars();
                                                 },
                                             .pointId = data.pointId});
  // The steps above have to come first, since `makePlay` resets the figures, cards and foes.
  // `show` reads `_game`, so this play with seed 1 gives it something to draw before the host is
  // entered.
  makePlay(1);
  show(0);
  onPressed(child("touch"), *_host, bind([this](Vec2 at) { onTouchRoad(at); }));
  for (std::size_t i = 0; i < _cards.size(); ++i)
    onPressed(_cards[i]->view(), *_host, bind([this, i](Vec2) { useCard(i); }));
  _host->enter(data.begin);
}

MiniGamePlay& BreakoutGameMediator::makePlay(int seed) {
  _game = std::make_unique<BreakoutGame>(world().config(), _pointId, seed);
  _foes->clear();
  _role->play("run", true);
  _boss->stopActions();
  // `throwBoss` may have left him turned, coloured and away from his place. The scale of -1 keeps
  // him mirrored.
  _boss->setPosition(0, 0).setRotation(0).setScale(Vec2{-1, 1}).setColorTransform({});
  _bump = NewBreakoutRoleObject::Bump::kNone;
  _playsAttack = false;
  _act = 0;
  for (BreakoutSkillCard* card : _cards) card->comeBack();
  // Hiding the boss also lets `showBoss` bring him on again, because it returns at once while he
  // is visible.
  for (const char* later : {"boss", "bubble", "life"}) child(later).setVisible(false);
  child("role").stopActions();
  child("hint").setVisible(true);
  setText("hint.text", text("Breakout_Help1"));
  return *_game;
}

std::string BreakoutGameMediator::modelOf(std::string_view enemyId) const {
  return world().config().row<"MiniBreakEnemy">(enemyId)["ModelId"].text();
}

void BreakoutGameMediator::onTouchRoad(Vec2 at) {
  const float y = child("main").fromWorld(at).y;
  // Each road is measured from 44 pixels above the line where the feet stand. The distance must be
  // smaller to win, so with a tie the road that was looked at earlier stays.
  int nearest = kUpper;
  for (const int road : {kCenter, kLower})
    if (std::abs(y - roadY(road) - 44) < std::abs(y - roadY(nearest) - 44)) nearest = road;
  if (nearest != _game->role().getRoad()) get<Audio>().play("Se_Click_Common_3");
  _game->changeRoad(nearest);
  setText("hint.text", text("Breakout_HintCards"));
  showRole();
}

void BreakoutGameMediator::useCard(std::size_t card) {
  // Asked before `useCard`, because using the card can change the answer.
  const bool ready = _game->canUse(card);
  const int beaten = _game->useCard(card);
  // An open speech bubble is not replaced.
  if (ready && beaten < 0 && !child("bubble").visible()) say(child("role"), "Breakout_Nobody");
  // A negative result leaves the card as it is. 0 still counts as a use, with its own sound, but
  // the hint stays until a card has beaten somebody.
  if (beaten < 0) return;
  _cards[card]->willBeUsed();
  if (beaten > 0) child("hint").setVisible(false);
  get<Audio>().play(beaten > 0 ? "Se_Effect_Card_Hurt" : "Se_Effect_Card_1");
  Node& reach = child("reach");
  reach.stopActions();
  reach.setOpacity(255).run(fadeTo(0.4f, 150));
  if (beaten > 1) popScore(child("main"), _role->parent()->position() + Vec2{90, 150}, "×" + std::to_string(beaten));
}

void BreakoutGameMediator::show(float seconds) {
  // The cloth stands still while Tarvik is out of the picture and once the play is over; the rest
  // below is still brought up to date.
  const bool waits = !_game->role().isInPicture() || _game->isOver();
  if (!waits) _backdrop->run(-static_cast<float>(breakoutSpeed(_game->getPointData().background)) * seconds);
  if (_game->act() != _act) {
    _act = _game->act();
    say(child("role"), _game->isBossTime() ? "Breakout_Boss" : "Breakout_Faster");
  }
  showFoes();
  showRole();
  showCards();
  showStars();
  showBoss();
  if (_speaker) child("bubble").setPosition(_speaker->position() + kBesideHead);
  if (_speaker == &child("role") && !_game->role().isInPicture()) child("bubble").setVisible(false);
}

void BreakoutGameMediator::showRole() {
  using Bump = NewBreakoutRoleObject::Bump;
  const NewBreakoutRoleObject& role = _game->role();
  Node& node = child("role");
  node.setPosition(static_cast<float>(role.x()), roadY(role.getRoad()));
  // Foes get three times their road number, Tarvik one more. On road 1 he has 4 and the foes 3,
  // while foes on road 2 have 6, so he is sorted between the two.
  node.setZ(role.getRoad() * 3 + 1);
  // `std::exchange` stores the new value and returns the old one. Without this comparison the
  // animation would be started again on every call.
  if (std::exchange(_bump, role.bump()) != role.bump()) {
    if (role.bump() == Bump::kDown) _role->play("down");
    if (role.bump() == Bump::kReturns) showLife();
    if (role.bump() == Bump::kReturns || role.bump() == Bump::kNone) _role->play("run", true);
  }
  const bool strikes = role.getStatus() == NewBreakoutRoleObject::kRoleStatus::kAttack;
  // A stroke plays once and running loops, hence the negated flag. It stands after the bump, so it
  // has the last word when both change together.
  if (std::exchange(_playsAttack, strikes) != strikes) _role->play(strikes ? "skill1" : "run", !strikes);
  _role->setRotation(role.bump() == Bump::kFlies ? -70.0f : 0.0f);
  // The whole tenths of a second decide: at 2.45 seconds 24 is even and he is dim, at 2.55 seconds
  // 25 is odd and he is solid.
  const bool blinks = role.isInImmortalTime() && static_cast<int>(_game->seconds() * 10) % 2 == 0;
  _role->setOpacity(blinks ? 110 : 255);
  Node& reach = child("reach");
  reach.setVisible(role.isInPicture() && !_game->isBossTime());
  // The reach may go farther to one side than to the other, which puts its middle off Tarvik's
  // feet. With 200 before and 40 behind it would lie 80 ahead.
  const auto middle = static_cast<float>((BreakoutGame::kBefore - BreakoutGame::kBehind) / 2);
  reach.setPosition(node.position() + Vec2{middle, 2});
}

void BreakoutGameMediator::showFoes() {
  for (const BreakoutGame::Foe& foe : _game->foes()) {
    Figure& node = _foes->at(foe.number, [&] {
      auto figure = std::make_unique<Figure>(modelOf(foe.id), kFoeScale);
      const Value& type = world().config().row<"MiniBreakEnemy">(foe.id)["EnemyType"];
      figure->play(type.view() == "STANDENEMY" ? "stand" : "run", true);
      figure->setScale(Vec2{-1, 1});
      return figure;
    });
    node.setPosition(static_cast<float>(foe.x), roadY(foe.road));
    node.setZ(foe.road * 3);
    if (foe.health == 1 && foe.id == "BE_Porter") node.setFace("wide", "wobble");
  }
  for (const BreakoutGame::Event& event : _game->takeEvents()) {
    Node* node = _foes->find(event.foe.number);
    if (!node) continue;
    if (event.kind == BreakoutGame::Event::kBumped) {
      get<Audio>().play("Se_Alert_Bird_Hurt");
      child("main").run(rock(8, 8));
      showHurt(event.foe.id);
    }
  }
  _foes->sweep([](int, Node& node) {
    // The place tells how an enemy left. Left of 0 it has run out of the picture and goes at once;
    // anywhere else it was beaten, and `flingAway` removes the node when its flight ends.
    if (node.position().x < 0) return node.remove();
    node.run(flingAway(node.position()));
  });
}

/// Shows the damage of a bump.
void BreakoutGameMediator::showHurt(std::string_view enemyId) {
  const std::string damage = world().config().row<"MiniBreakEnemy">(enemyId)["Damage"].text();
  Node& number = child("game").add(std::make_unique<Label>("-" + damage, digitStyle("diaoxue")), 50);
  // On the left, because Tarvik's speech bubble is on the right.
  number.setPosition(child("role").position() + Vec2{-90, 150});
  number.run(sequence({moveBy(0.2f, {0, 40}).eased(Ease::outBack), delay(0.4f), fadeOut(0.2f), removeSelf()}));
  showLife();
}

void BreakoutGameMediator::showLife() {
  auto& life = view().child<Bar>("life");
  life.setPercent(100.0f * static_cast<float>(_game->role().getHp()) / static_cast<float>(_game->getPointData().maxHp));
  // Cancels the hiding that an earlier call has planned. Without it, a bump 2 seconds after
  // another would show the bar for only 1 more second.
  life.stopActions();
  life.setVisible(true).run(sequence({delay(kLifeShown), hide()}));
}

void BreakoutGameMediator::showCards() {
  const double energy = _game->getEnergy();
  for (std::size_t i = 0; i < _cards.size(); ++i) {
    // While Tarvik is out of the picture, no card can be used.
    _cards[i]->doEnergyChanged(_game->role().isInPicture() ? energy : 0);
    // This runs again on each call for a card without a stroke, so `comeBack` must bear being
    // repeated.
    if (_game->strokeLeft(i) <= 0) _cards[i]->comeBack();
  }
  // Only whole units light a lamp: an energy of 2.7 lights lamps 1 and 2 and leaves lamp 3 gray.
  for (int lamp = 1; lamp <= _game->getPointData().mostEnergy; ++lamp) {
    Node& light = child("lamp_" + std::to_string(lamp));
    light.setGray(lamp > energy);
    light.setOpacity(lamp > energy ? 110 : 255);
  }
}

/// Whether a star's condition is met so far. One without "time" or "times" asks for enough rage to beat the boss.
bool BreakoutGameMediator::isKept(const Value& condition) const {
  // The limit is in milliseconds: 60000 is kept up to 60 seconds and lost after that. A row with
  // both keys is judged by time alone.
  if (condition.has("time")) return _game->seconds() * 1000 <= condition["time"].number();
  if (condition.has("times")) return _game->data().getRoleHurtCount() <= condition["times"].integer();
  return _game->data().getCurUniquRage() >= _game->getPointData().neededRage;
}

// A condition met so far counts only if the boss was reached, so a star that `showStars` lights
// during the run can still be missing here.
std::vector<MiniGameStar> BreakoutGameMediator::stars() const {
  std::vector<MiniGameStar> stars;
  for (const Value& condition : _conditions.items())
    stars.push_back({condition["desc"].text(), _game->hasReachedBoss() && isKept(condition)});
  return stars;
}

void BreakoutGameMediator::showStars() {
  const Breakout& data = _game->data();
  const BreakoutPoint& point = _game->getPointData();
  for (const Value& condition : _conditions.items()) {
    Node& star = child("star_" + condition["star"].text());
    const bool kept = isKept(condition);
    star.setGray(!kept);
    star.setOpacity(kept ? 255 : 120);
  }
  view().child<Bar>("rage").setPercent(100.0f * static_cast<float>(data.getCurUniquRage()) /
                                       static_cast<float>(point.neededRage));
  setText("time", TimeUtil::formatTime("${M}:${SS}", _game->seconds()));
  setText("hurts", std::to_string(data.getRoleHurtCount()));
  setText("scoreLab", GameStyle::amountText(_game->getScore()));
  // The rollers show how much of the way is done: one gets thicker while the other gets thinner.
  const auto& acts = point.acts;
  // `wayDone` counts in acts. After 1.5 of 3 acts the way is 0.5, and both rolls are 66 of 86
  // pixels wide; the cap keeps their sizes within the two limits once the acts are over.
  const float way = std::min(1.0f, static_cast<float>(_game->wayDone() / static_cast<double>(acts.size())));
  child("rollLeft").setScale(Vec2{(kRollThin + (kRollFull - kRollThin) * way) / kRollFull, 1});
  child("rollRight").setScale(Vec2{(kRollFull - (kRollFull - kRollThin) * way) / kRollFull, 1});
}

void BreakoutGameMediator::showBoss() {
  Node& boss = child("boss");
  // Visibility doubles as the mark that he has already come on, so the entrance runs once a play.
  if (!_game->isBossTime() || boss.visible()) return;
  boss.setVisible(true).setPosition(static_cast<float>(BreakoutGame::kBossX), roadY(kCenter));
  _boss->play("stand", true);
  _boss->setPosition(260, 0);
  _boss->run(moveTo(0.3f, {0, 0}));
}

void BreakoutGameMediator::say(Node& who, std::string_view key) {
  Node& bubble = child("bubble");
  _speaker = &who;
  setText("bubble.text", text(key));
  bubble.setPosition(who.position() + kBesideHead);
  // Stops the closing of an earlier speech, which would hide the new text too soon.
  bubble.stopActions();
  bubble.setVisible(true).setScale(0.4f);
  bubble.run(sequence({scaleTo(0.2f, 1).eased(Ease::outBack), delay(2), hide()}));
}

// Each of the three ways out calls `then` after its own pause, so that the end picture can be
// seen.
void BreakoutGameMediator::showEnd(const std::function<void()>& then) {
  child("hint").setVisible(false);
  // Tarvik has lost all his health before he reached the boss.
  if (!_game->hasReachedBoss()) {
    after(0.7f, then);
    return;
  }
  if (!_game->isBossBeaten()) {
    _role->play("stand", true);
    _boss->play("win");
    say(child("boss"), "Breakout_Boss_Missed");
    after(1.6f, then);
    return;
  }
  throwBoss(then);
}

/// The boss is hit, flies up over the roofs, and falls back on the street.
void BreakoutGameMediator::throwBoss(const std::function<void()>& then) {
  constexpr float kLifted = 150, kFlight = 1.2f;
  _role->play("skill2");
  say(child("boss"), "Breakout_Boss_Caught");
  get<Audio>().play("Se_Alert_Victory");
  _boss->setColorTransform(kStruck);
  _boss->play("hurt");
  // The landing comes after 0.5 + 0.5 + 1.2 = 2.2 seconds. The turn of 1170 degrees starts from
  // -90 and ends at 1080, three full circles, so setting the rotation to 0 causes no visible jump.
  _boss->run(sequence({rotateTo(0.5f, -90), moveBy(0.5f, {0, kLifted}),
                       together({bezierTo(kFlight, {0, kLifted}, {0, kLifted + 400}, {0, 0}), rotateBy(kFlight, 1170)}),
                       callWithNode([this](Node& landed) {
                         landed.setRotation(0).setColorTransform({});
                         _boss->play("down");
                       })}));
  // Tarvik moves from 0.6 to 1.6 seconds and so has made room before the boss lands.
  after(0.6f, [this] {
    _role->play("win", true);
    child("role").run(moveBy(1, {-kFallsBack, 0}));
  });
  // The points appear while the boss is at the top of his flight.
  after(1.8f, [this] {
    popScore(child("main"), child("boss").position() + Vec2{0, 260},
             "+" + world().config().row<"MiniBreakEnemy">(_game->getPointData().boss)["Score"].text());
  });
  after(3, then);
}

}  // namespace qel
