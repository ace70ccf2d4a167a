/*
 * Draws a side-scrolling run and passes the player's taps to it. The role keeps a fixed x on the
 * screen, and each obstacle is placed by its distance from him along the way. The host gets
 * callbacks from enterWithData: makePlay replaces the game and clears what was drawn for the last
 * one, show draws the current moment, and showEnd closes the run. The field holders and the figure
 * have to exist before the first makePlay and show, which use them.
 */
#include "qel/gameplay/minigame/view/CircusGameMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/minigame/service/CircusService.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Tandru's place on the screen, which never changes.
constexpr float kRoleX = 330;
// From the joint of Tandru's head to his hat.
constexpr Vec2 kHat{12, 40};
// Obstacles farther right than this on the screen are not drawn yet.
constexpr float kSeen = kFieldWidth + 260;
constexpr float kRingY = 387, kSmallRingY = 405, kFloor = 142;

std::unique_ptr<Cutout> makeCutout(const char* name) { return std::make_unique<Cutout>(name); }

}  // namespace

void CircusGameMediator::enterWithData(const OpenMiniGame& data) {
  _activityId = data.activityId;
  _behind = std::make_unique<FieldThings>(child("behind"));
  _front = std::make_unique<FieldThings>(child("front"));
  const Value& scale = world().config().constant("ActorScale");
  _role = &child("wolf").make<Figure>("M004", static_cast<float>(scale.number(0.45)));
  _host = &bindWidget<MiniGameHost>(
      view(), {.game = data.activityId,
               .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
               .show = [this](float seconds) { show(seconds); },
               .photo = {.place = "fairNight", .hero = "M004"},
               .finale = [this](const std::function<void()>& then) { showEnd(then); },
               .send = [this](Value report, auto answered) { requestResult(report, std::move(answered)); }});
  // This first play with the fixed seed 1 gives show(0) a game to draw before the host is entered.
  makePlay(1);
  show(0);
  onPressed(child("touch"), *_host, bind([this](Vec2) {
              _game->tap();
              child("hint").setVisible(false);
              // Draws the role straight after the tap instead of waiting for the next show.
              showRole();
            }));
  _host->enter(data.begin);
  askBest();
}

/// Shows the score to beat: the best one in the activity's ranking.
void CircusGameMediator::askBest() {
  get<CircusService>().requestGetRank({_activityId, 1, 1}, bind([this](const Value& answer) {
                                        const Value& rows = answer["data"]["rows"];
                                        // With no rows there is no score to beat, so the box is
                                        // hidden.
                                        child("best").setVisible(!rows.empty());
                                        setText("best.score", GameStyle::amountText(rows.at(0)["value"].integer()));
                                      }));
}

void CircusGameMediator::requestResult(const Value& report, std::function<void(const Value&)> answered) {
  // Both this callback and the failure callback below hold a copy of `answered`, since either may
  // be the one that runs.
  const auto told = bind([this, answered](const Value& answer) {
    // The player may have set a new best score.
    askBest();
    answered(answer);
  });
  get<CircusService>().requestGetResult({_activityId, report["score"].asInt(), report["ended"].boolean()}, told,
                                        [answered] {
                                          // A failed request is turned into an answer with an
                                          // error code, so that the caller learns of both outcomes
                                          // through the same function.
                                          answered(Value::map({{"resCode", GS_BAD_REQUEST}}));
                                        });
}

MiniGamePlay& CircusGameMediator::makePlay(int seed) {
  const MiniGameActivity* visit = findVisit(world(), _activityId);
  // Without a visit the game is built for step 1.
  _game = std::make_unique<CircusGame>(world().config(), visit ? visit->getStep() : 1, seed);
  // Pictures are looked up by obstacle number, so those of the last play must go before a new game
  // brings its own numbers.
  _behind->clear();
  _front->clear();
  // Forgets the drawn state, so that the next showRole sets pose and speed even if the new role
  // begins in the state where the old one stopped.
  _state.clear();
  child("hint").setVisible(true);
  return *_game;
}

void CircusGameMediator::show(float) {
  showObstacles();
  // Events come before showRole moves the player, so a score pops up at the place where he was
  // last drawn.
  for (const CircusGame::Event& event : _game->takeEvents()) showEvent(event);
  showRole();
  setText("scoreLab", GameStyle::amountText(_game->getScore()));
  for (int life = 1; life <= 3; ++life) {
    auto& biscuit = view().child<Sprite>("life_" + std::to_string(life));
    // With two lives left, biscuits 1 and 2 are whole and biscuit 3 is eaten.
    biscuit.setPicture(life <= _game->lives() ? "lifeBiscuit" : "lifeEaten");
  }
}

void CircusGameMediator::showEnd(const std::function<void()>& then) {
  // A run that stopped before its end gets no celebration, just the shorter wait before `then`.
  if (_game->isEnded()) {
    get<Audio>().play("Se_Alert_Victory");
    _role->play("win", true);
    const Value& run = world().config().constant("MiniCircus_Run");
    popScore(child("marks"), {568, 400}, "+" + run["endScore"].text());
    const MiniGameActivity* visit = findVisit(world(), _activityId);
    // The tip promises another show, so the last step leaves it out: with three shows it appears
    // at steps 1 and 2, but not at 3.
    if (visit && static_cast<std::size_t>(visit->getStep()) < run["shows"].size()) showTip(text("MiniCircus_Next"));
  }
  after(_game->isEnded() ? 1.6f : 0.9f, then);
}

void CircusGameMediator::showRole() {
  const Animaltrainer& role = _game->role();
  // Sound, speed and animation are touched only when the state changes; otherwise each call would
  // start them again.
  if (_state != role.getCurRoleState()) {
    if (role.getCurRoleState() == "jump") get<Audio>().play("Se_Alert_Jump");
    _state = role.getCurRoleState();
    const bool runs = _state == "runing";
    _role->setSpeed(runs ? static_cast<float>(world().config().constant("SpirteSpeed").number(1)) : 1);
    if (_state == "jump")
      _role->setPose("strike");
    else
      _role->play(runs ? "run" : _state == "dead" ? "down" : "stand", _state != "dead");
  }
  // Height over the ground, used one to one as pixels above kFloor.
  const auto above = static_cast<float>(role.getPositionY() - Animaltrainer::kGround);
  Node& player = child("player");
  player.setPosition(kRoleX, kFloor + above);
  // Tilts him through the leap: a share of 0 gives -25 degrees, 0.5 gives 0 and 1 gives 25.
  player.setRotation(_state == "jump" ? static_cast<float>(_game->leapShare() - 0.5) * 50 : 0);
  // While he is safe he blinks by distance, not by time: in each 60 units of the way he is faded
  // for the first 30 and solid for the rest.
  player.setOpacity(_game->isSafe() && std::fmod(role.getPositionX(), 60) < 30 ? 120 : 255);
  child("hat").setPosition(_role->joint("head") + kHat);
  child("shadow").setPosition(kRoleX, kFloor - 4);
  // The shadow stays on the floor and shrinks as he rises: at a height of 100 its scale is 0.8.
  child("shadow").setScale(1 - above / 500);
}

/// Draws one half of a hoop behind Tandru and the other before him, because he jumps between them.
void CircusGameMediator::showRing(const FireRingBigEnemy& ring, float x) {
  const bool small = ring.kind == FireRingBigEnemy::Kind::kSmallRing;
  const auto swing = static_cast<float>(ring.swing());
  // The same number serves as the key in both holders, one for each half of the hoop.
  Cutout& far = _behind->at(ring.number, [&] { return makeCutout(small ? "hoopSmallFar" : "hoopFar"); });
  Cutout& near = _front->at(ring.number, [&] { return makeCutout(small ? "hoopSmallNear" : "hoopNear"); });
  // Only the far half of a large hoop changes to the torn picture. Small hoops keep theirs.
  if (ring.state == FireRingBigEnemy::State::kPassed && !small) far.setCutout("hoopTorn");
  for (Node* half : {&far, &near}) {
    // Measured after the possible change of cutout, so that the size belongs to the picture now in
    // use.
    half->setSize(half->naturalSize(0));
    half->setPosition(x + swing, small ? kSmallRingY : kRingY);
    // The hoop leans with its swing: a swing of 10 moves it 10 pixels to the right and turns it by
    // -3 degrees.
    half->setRotation(-swing * 0.3f);
  }
}

void CircusGameMediator::showObstacles() {
  for (const FireRingBigEnemy& thing : _game->obstacles()) {
    // From the way to the screen: a thing at 1000 with the role at 900 is drawn at 100 + 330 =
    // 430.
    const auto x = static_cast<float>(thing.getPositionX() - _game->role().getPositionX()) + kRoleX;
    if (x < -260 || x > kSeen) continue;
    if (thing.isRing()) {
      showRing(thing, x);
      continue;
    }
    if (thing.kind == FireRingBigEnemy::Kind::kArrow) {
      Node& arrow = _front->at(thing.number, [] {
        auto picture = std::make_unique<Sprite>("toyArrow");
        picture->setSize({96, 96});
        return picture;
      });
      arrow.setPosition(x, kFloor + 50);
      continue;
    }
    Cutout& brazier = _behind->at(thing.number, [] { return makeCutout("brazierLow"); });
    // Chosen on each pass, because a brazier can burst while it is already in the field.
    brazier.setCutout(thing.isBurst() ? "brazierHigh" : "brazierLow");
    brazier.setSize(brazier.naturalSize(0));
    brazier.setPosition(x, kFloor + 58);
  }
  // The sweep follows the loop, when each obstacle in view has been asked for through `at`. Those
  // skipped above were not asked for in this pass.
  _behind->sweep();
  _front->sweep();
  const auto end = static_cast<float>(_game->endX() - _game->role().getPositionX()) + kRoleX;
  child("end").setVisible(end < kSeen).setPosition(end + 60, kFloor + 100);
}

void CircusGameMediator::showEvent(const CircusGame::Event& event) {
  auto& audio = get<Audio>();
  Node& marks = child("marks");
  const Vec2 at = child("player").position() + Vec2{130, 150};
  switch (event.kind) {
    case CircusGame::Event::kHurt:
      audio.play("Se_Alert_Fall");
      child("main").run(rock(8, 10));
      break;
    case CircusGame::Event::kClean:
      audio.play("Se_Alert_Gem");
      popScore(marks, at, "+" + std::to_string(event.score), text("MiniCircus_Clean"));
      // A hop that is cut short would leave the heads in the air, and the next one would start
      // from there. So they are stopped and put back at their resting place first.
      child("heads").stopActions();
      child("heads").setPosition(568, 38);
      child("heads").run(jumpBy(0.35f, {0, 0}, 22, 1));
      break;
    case CircusGame::Event::kPassed:
      audio.play("Se_Alert_Coin");
      popScore(marks, at, "+" + std::to_string(event.score));
      break;
  }
}

}  // namespace qel
