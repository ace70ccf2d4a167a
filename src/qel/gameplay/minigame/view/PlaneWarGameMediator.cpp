/*
 * Draws the kite fight and passes the player's drags to it. The rules live in `_flight`; the host
 * gets callbacks that make a play, show a frame, pause and end. Each frame, `show` moves the nodes
 * to match the play, with `_enemies` and `_bullets` linking the play's numbers to their nodes. A
 * node that has begun its leaving animation is taken out of its map at once and removes itself
 * later, so the next frame can't move it again. `makePlay` resets all of this for another round.
 */
#include "qel/gameplay/minigame/view/PlaneWarGameMediator.h"

#include <algorithm>
#include <cmath>

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/PaperString.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/minigame/controller/PlaneWarSystem.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/minigame/view/FieldThings.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/gameplay/minigame/view/PlaneWarBgFactory.h"
#include "qel/gameplay/minigame/view/PlaneWarClubGameResultMediator.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Sizes of the flyer's and the enemies' bullets, in pixels.
constexpr float kBulletSize = 26, kEnemyBulletSize = 20;
// Above this height in pixels the flyer turns her kite down, by up to kKiteDown degrees.
constexpr float kKiteRoom = 430, kKiteDown = 100;
// Pixels to the left of the field that only wide windows show. Enemies that have flown past the flyer leave through
// them.
constexpr float kBehindFlyer = 400;
// Seconds that the boss takes to burst.
constexpr float kBursts = 1.1f;

/// The size of an enemy's picture in pixels. The rules use the size in PlaneEnemyKind instead.
float pictureSize(const BasicsPlaneEnemy& enemy) {
  // Types that aren't listed are drawn at 52 pixels.
  switch (enemy.kind().type) {
    case PlaneEnemyType::kPlane1:
      return 88;
    case PlaneEnemyType::kPlane2:
      return 118;
    case PlaneEnemyType::kPlane3:
      return 290;
    case PlaneEnemyType::kPlane4:
      return 150;
    case PlaneEnemyType::kPlane5:
      return 92;
    case PlaneEnemyType::kBomb:
      return 74;
    default:
      return 52;
  }
}

Vec2 at(PlanePlace place) { return {static_cast<float>(place.x), static_cast<float>(place.y)}; }

}  // namespace

void PlaneWarGameMediator::enterWithData(const OpenMiniGame& data) {
  _background = &bindWidget<PlaneWarBgFactory>("backgroundBG.sky");
  // With neither a point nor an activity given, this is the club's own game, and its id comes from
  // the club's data.
  const bool stays = data.pointId.empty() && data.activityId.empty();
  _host = &bindWidget<MiniGameHost>(
      view(), {.game = stays ? get<PlaneWarSystem>().getClubGamePlaneData()->getId() : data.activityId,
               .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
               .show = [this](float seconds) { show(seconds); },
               .photo = {.place = "kiteTown", .hero = "H035"},
               .finale = [this](std::function<void()> then) { finale(std::move(then)); },
               .pause =
                   [this] {
                     // The limit is judged by the state from the start of the play and takes
                     // precedence over what has been caught.
                     const Amounts all = caughtRewards();
                     const bool done = _stateAtStart && _stateAtStart->limitReached;
                     return MiniGamePause{.caption = done          ? whyNoPrize(world())
                                                     : all.empty() ? "MiniPlaneText36"
                                                                   : "MiniPlaneText8",
                                          .reward = all};
                   },
               .card = data.activityId.empty() ? &kPlaneWarClubGameResultView : &kMiniGameResultView,
               .pointId = data.pointId});
  // The point and the host must both be set before `makePlay`, which reads them. This first play
  // gives `show(0)` something to draw before the host is entered.
  _point = get<PlaneWarSystem>().getPoint(data);
  makePlay(1);
  show(0);
  Node& field = child("Panel_touch");
  // The flyer moves by the difference between two touches, so the finger may rest anywhere on the
  // panel and never covers her by force. The first drag during play also takes the hint away.
  field.keep(field.touched().connect(bind([this](Node&, const Touch& touch) {
    if (touch.phase != Touch::Phase::Moved || !_host->isPlaying()) return;
    _flight->drag(touch.at.x - touch.previous.x, touch.at.y - touch.previous.y);
    child("hint").setVisible(false);
  })));
  _host->enter(data.begin);
  // The club's screen shows the same red point.
  dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
}

MiniGamePlay& PlaneWarGameMediator::makePlay(int seed) {
  _flight = std::make_unique<PlaneWarController>(readMiniPlanePoint(world().config(), _point), seed);
  // Keeps what was already paid before this play, against which `caughtRewards` measures the rest.
  // It has to be set before `refreshRewardPanel` below.
  _stateAtStart = presentMiniGame(world(), _host->game());
  child("game.foes").removeChildren();
  child("game.shots").removeChildren();
  // The maps point to the nodes that were just removed, so they must be emptied with them.
  _enemies.clear();
  _bullets.clear();
  _boss = nullptr;
  // No play starts with this score, so the first `refreshScorePanel` writes the text even for 0.
  _score = -1;
  // The last finale may have left the flyer turned or still moving. Her place is set again by
  // `showFlyer`.
  child("game.flyer").stopActions();
  child("game.flyer").setRotation(0);
  child("hint").setVisible(true);
  child("news").setVisible(false);
  refreshRewardPanel();
  // The music of a victory may have replaced the screen's own.
  get<Audio>().playMusic(client().scene().getCurrentMusicId());
  return *_flight;
}

// Only makes the nodes follow the play and doesn't advance it, so 0 seconds draws the present
// state.
void PlaneWarGameMediator::show(float seconds) {
  _background->move(seconds, view().size().width);
  showFlyer(seconds);
  // Before showEnemies, because beaten enemies leave with an animation of their own.
  showMoments();
  showEnemies();
  showBullets();
  refreshScorePanel();
}

void PlaneWarGameMediator::showFlyer(float seconds) {
  Node& flyer = child("game.flyer");
  const Vec2 place = at(_flight->player());
  // The flyer leans in the direction in which she moves.
  const float speed = seconds > 0 ? (place.y - flyer.position().y) / seconds : 0;
  // Rising at 280 pixels a second aims at -7 degrees, and 14 is the most either way. Each frame
  // covers a fifth of what is missing, from 0 to -1.4 and then to -2.52, which smooths sudden
  // drags.
  flyer.setRotation(flyer.rotation() + (std::clamp(-speed / 40, -14.0f, 14.0f) - flyer.rotation()) * 0.2f);
  // Set only after the speed above was measured from the old position.
  flyer.setPosition(place);
  // While she is safe, the flyer is dim for the first half of every 0.24 seconds of play time.
  const bool blinks = _flight->isSafe() && std::fmod(_flight->getPlayTime(), 0.24) < 0.12;
  flyer.setOpacity(blinks ? 90 : 255);
  view().child<PaperString>("game.line").setPoints({{place.x - 16, place.y - 10}, {place.x - 700, place.y - 420}});
  // High up the flyer turns her kite down before her, because it would leave the picture.
  const float high = std::clamp((place.y - kKiteRoom) / (640 - kKiteRoom), 0.0f, 1.0f);
  // At a height of 535, halfway between 430 and 640, the kite is turned by 50 degrees.
  flyer.child("sail").setRotation(kKiteDown * high);
  for (int life = 1; life <= 3; ++life) {
    Node& heart = child("score.life_" + std::to_string(life));
    // With two lives left, only the third heart is grey.
    heart.setGray(life > _flight->lives());
    heart.setOpacity(life > _flight->lives() ? 110 : 255);
  }
}

// Builds the node for an enemy from the template; the caller enters it in `_enemies`. Only the
// kinds 2, 3 and 4 get a tail and a thread.
Node& PlaneWarGameMediator::addEnemy(const BasicsPlaneEnemy& enemy) {
  const float size = pictureSize(enemy);
  Node& node = child("game.foes").add(child("foe").clone());
  node.setVisible(true).setSize({size, size});
  auto& picture = node.child<Sprite>("kite");
  picture.setPicture(Pictures::icon(enemy.config().picture, size));
  picture.setSize({size, size}).setPosition(size / 2, size / 2);
  const PlaneEnemyType type = enemy.kind().type;
  const bool kite =
      type == PlaneEnemyType::kPlane2 || type == PlaneEnemyType::kPlane3 || type == PlaneEnemyType::kPlane4;
  Node& tail = node.child("tail");
  tail.setVisible(kite);
  // The tail is drawn for a picture of 118 pixels, so it keeps its proportion on the others.
  tail.setScale(size / 118).setPosition(size * 0.94f, 0);
  auto& thread = node.child<PaperString>("thread");
  thread.setVisible(kite);
  thread.setPoints({{size / 2, size / 2}, {size / 2 + 66, -800}});
  node.child("health").setPosition(size / 2, size + 10);
  // Remembered so that `dropEnemy` can tell the boss from the rest and let it burst instead of
  // fall.
  if (enemy.isGameOverEnemy()) _boss = &node;
  return node;
}

void PlaneWarGameMediator::showEnemies() {
  // Starts with every known enemy and strikes out those still in the play; what remains has left
  // it.
  std::map<int, Node*> gone = _enemies;
  const auto swings = [&](int number) {
    // The number shifts the phase, so the enemies don't all swing in step. The swing is 8 degrees
    // at most.
    return static_cast<float>(std::sin(_flight->getPlayTime() * 2.2 + number)) * 8;
  };
  child("boss").setVisible(false);
  for (const auto& enemy : _flight->enemies()) {
    // A new number gets an empty entry here, and the reference lets the next line store the node
    // straight into the map.
    Node*& node = _enemies[enemy->number()];
    if (!node) node = &addEnemy(*enemy);
    gone.erase(enemy->number());
    node->setPosition(at(enemy->place()));
    node->setRotation(swings(enemy->number()));
    const int most = enemy->config().hp;
    const float left = 100.0f * static_cast<float>(enemy->hp()) / static_cast<float>(most);
    auto& bar = node->child<Bar>("health");
    // Small enemies with up to 3 points and unhurt ones show no bar, and the boss has its own at
    // the screen's `boss` node. An enemy with 6 of 10 points left shows 60 percent.
    bar.setVisible(most > 3 && enemy->hp() < most && !enemy->isGameOverEnemy());
    bar.setPercent(left);
    if (!enemy->isGameOverEnemy()) continue;
    view().child<Bar>("boss").setPercent(left);
    child("boss").setVisible(true);
  }
  // What is left in `gone` has flown past the flyer. Beaten enemies are no longer in `_enemies`.
  for (const auto& [number, node] : gone) {
    node->setLayoutRules(nullptr);
    node->run(sequence({moveBy(1, {-kBehindFlyer, 0}), removeSelf()}));
    // The loop runs over the copy, so erasing from the map itself doesn't disturb it.
    _enemies.erase(number);
  }
}

// Keeps count in the same way as `showEnemies`, but bullets that are gone vanish at once, without
// an animation.
void PlaneWarGameMediator::showBullets() {
  std::map<int, Node*> gone = _bullets;
  Node& field = child("game.shots");
  for (const auto& bullet : _flight->bullets()) {
    Node*& node = _bullets[bullet.number];
    if (!node)
      node = &field.make<Sprite>(bullet.ours ? Pictures::icon("kiteShot", kBulletSize)
                                             : Pictures::icon("kiteNeedle", kEnemyBulletSize));
    gone.erase(bullet.number);
    node->setPosition(at(bullet.place));
    // Turning by play time rather than by frames gives 400 degrees a second at any frame rate.
    node->setRotation(static_cast<float>(_flight->getPlayTime()) * 400);
  }
  for (const auto& [number, node] : gone) {
    node->remove();
    _bullets.erase(number);
  }
}

// Takes a beaten enemy out of `_enemies` before it falls, so `showEnemies` neither moves it nor
// takes it for one that flew past. An unknown number does nothing.
void PlaneWarGameMediator::dropEnemy(int number, int score) {
  const auto found = _enemies.find(number);
  if (found == _enemies.end()) return;
  Node& node = *found->second;
  _enemies.erase(found);
  // With its rules, the layout would put the falling node back when the next enemy flies in.
  node.setLayoutRules(nullptr);
  popScore(child("game.shots"), node.position(), "+" + std::to_string(score));
  node.child("health").setVisible(false);
  node.child("thread").setVisible(false);
  if (&node == _boss) return breakBoss();
  node.run(sequence({together({moveBy(0.7f, {60, -420}).eased(Ease::inQuad), rotateBy(0.7f, 220), scaleTo(0.7f, 0.5f)}),
                     removeSelf()}));
}

/// Lets the boss burst in several places before it disappears.
void PlaneWarGameMediator::breakBoss() {
  constexpr Vec2 kPlaces[] = {{0, 0}, {-70, 70}, {70, 70}, {-70, -70}, {70, -70}};
  float wait = 0;
  // The five bursts come about 0.18 seconds apart, the last at 0.92, before the 1.1 seconds of
  // `kBursts` are over. Each place is worked out now, because `_boss` is cleared below and its
  // node removes itself.
  for (const Vec2 place : kPlaces)
    after(wait += kBursts / 6, [this, at = _boss->position() + place] { popScore(child("game.shots"), at, ""); });
  _boss->run(sequence({rock(12, 8), delay(kBursts / 3), together({fadeOut(0.1f), scaleTo(0.1f, 0.6f)}), removeSelf()}));
  _boss = nullptr;
}

void PlaneWarGameMediator::showMoments() {
  using What = PlaneWarController::Moment::What;
  auto& audio = get<Audio>();
  for (const auto& moment : _flight->takeMoments()) {
    switch (moment.what) {
      case What::kDied:
        audio.play("Se_Alert_Bird_Die");
        dropEnemy(moment.enemy, moment.score);
        break;
      case What::kHurt:
        // An enemy that still flashes from the last hit doesn't flash again.
        if (const auto found = _enemies.find(moment.enemy);
            found != _enemies.end() && found->second->brightness() <= 0) {
          // The flash fades within 0.3 seconds. Hits that land meanwhile add neither another
          // animation nor another sound.
          Node& node = *found->second;
          node.setBrightness(140);
          node.run(brightnessTo(0.3f, 0));
          audio.play("Se_Alert_Bird_Hurt");
        }
        break;
      case What::kTouched:
        audio.play(moment.score > 0 ? "Se_Alert_Coin" : "Se_Click_Pickup");
        // A caught thing leaves the map like a beaten enemy, but shrinks quickly instead of
        // falling.
        if (const auto found = _enemies.find(moment.enemy); found != _enemies.end()) {
          Node& node = *found->second;
          _enemies.erase(found);
          node.setLayoutRules(nullptr);
          node.run(sequence({together({moveBy(0.25f, {-20, 60}), scaleTo(0.25f, 0.1f)}), removeSelf()}));
        }
        // Stands outside the check, so the panel is brought up to date even when no node was
        // found.
        refreshRewardPanel();
        break;
      case What::kBetterGun:
        audio.play("Se_Alert_Add_Energy");
        break;
      case What::kFlyerHit:
        audio.play("se_ty_qingda_1");
        child("game.flyer").run(rock(8, 10));
        break;
      case What::kBoom:
        audio.play("se_ty_baozha_1");
        break;
      case What::kBossComes:
        showNews("ClubGame_Plane_Boss");
        break;
    }
  }
}

void PlaneWarGameMediator::showNews(std::string_view key) {
  Node& news = child("news");
  setText("news", text(key));
  // An earlier message would otherwise still run to its `hide` and take the new one with it. Scale
  // and opacity are set again for the same reason: the fade leaves the node transparent.
  news.stopActions();
  news.setVisible(true).setScale(0.5f).setOpacity(255);
  news.run(sequence({scaleTo(0.3f, 1).eased(Ease::outBack), delay(1.4f), fadeOut(0.3f), hide()}));
}

void PlaneWarGameMediator::refreshScorePanel() {
  // Stores the new score and compares the old one with it, so the text is only written when the
  // score changes.
  if (std::exchange(_score, _flight->getScore()) != _flight->getScore())
    setText("score.score", GameStyle::amountText(_score));
}

// Works out what the caught rewards are still worth today. Each reward counts as often as its id
// was caught, and is then cut to what the game may still pay.
Amounts PlaneWarGameMediator::caughtRewards() const {
  Amounts all;
  for (const auto& [id, times] : _flight->getRewardIds())
    for (const Reward& reward : world().get<RewardSystem>().getContent(id))
      all.push_back({reward.code, reward.amount * times});
  // Has to come before the cut, because two entries of one currency would each be allowed the
  // whole rest.
  all = merged(all);
  // With a most of 100 and 70 already paid, 50 caught count as 30; with 100 paid they count as 0
  // and are dropped below. Without a state from the start nothing is cut.
  for (Amount& one : all)
    if (_stateAtStart)
      one.amount =
          std::min(one.amount, _stateAtStart->maxReward[one.id].integer() - _stateAtStart->paid[one.id].integer());
  std::erase_if(all, [](const Amount& one) { return one.amount <= 0; });
  // Diamonds first, gold last.
  const auto place = [](const Amount& one) {
    return one.id == CurrencyIdKind::kDiamond ? 0 : one.id == CurrencyIdKind::kGold ? 2 : 1;
  };
  std::ranges::stable_sort(all, [&](const Amount& one, const Amount& other) { return place(one) < place(other); });
  return all;
}

void PlaneWarGameMediator::refreshRewardPanel() {
  Node& row = child("found");
  row.removeChildren();
  const Amounts all = caughtRewards();
  row.setVisible(!all.empty());
  // The caption was removed along with the old entries, so it is cloned anew each time.
  row.add(child("caught").clone()).setVisible(true);
  for (const Amount& one : all) {
    Node& entry = row.add(view().child<Node>("templates_found").clone());
    entry.setVisible(true);
    entry.child<Sprite>("icon").setPicture(get<IconFactory>().createPic(one.id));
    entry.child<Label>("num").setText(GameStyle::amountText(one.amount));
  }
}

/// Shows how the play ends: a victory is celebrated, otherwise the flyer falls, or flies home when dawn has come.
void PlaneWarGameMediator::finale(std::function<void()> then) {
  if (_flight->isWin()) {
    get<Audio>().play("Mus_Dafeiji_End");
    // Waits until the boss has burst, and calls `then` only when the victory popup has answered.
    return after(kBursts,
                 [this, then = std::move(then)] { popup(kMiniGamePassGameView, {}, [then](const None&) { then(); }); });
  }
  Node& flyer = child("game.flyer");
  // She may have been hit while blinking and would otherwise stay dim.
  flyer.setOpacity(255);
  if (_flight->lives() > 0) {
    showNews("ClubGame_Plane_Dawn");
    flyer.run(moveBy(1.6f, {-600, 120}).eased(Ease::inQuad));
  } else {
    flyer.run(together({moveBy(1.2f, {40, -640}).eased(Ease::inQuad), rotateBy(1.2f, 70)}));
  }
  // At dawn 2 seconds cover both the flight of 1.6 and the whole message of 0.3 + 1.4 + 0.3; a
  // fall takes exactly 1.2.
  after(_flight->lives() > 0 ? 2.0f : 1.2f, std::move(then));
}

}  // namespace qel
