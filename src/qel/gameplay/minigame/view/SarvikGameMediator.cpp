/*
 * Draws a running game that SarvikGameController calculates, and passes the player's taps on to
 * it. MiniGameHost gets callbacks from here to make a play, show a stretch of time and play the
 * ending. In show, the scenery moves first, then the things on the street, the queued events,
 * Sarvik himself and the counters. The nodes in _things are matched to the game's things by
 * number, while _state remembers which movement Sarvik was last given. A play must have been made
 * before anything is shown or tapped, because those methods use _game unchecked.
 */
#include "qel/gameplay/minigame/view/SarvikGameMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Pixels from the edge of the field to the figures' feet, on both halves of the street.
constexpr float kFeet = 40;
constexpr float kHeight = kFieldHeight;
// Pixels from Sarvik's feet to his middle, round which he turns.
constexpr float kBody = 62;

/// Puts a node on the street. `overhead` turns it upside down, for the upper half.
void stand(Node& node, double x, double y, bool overhead, float facing = 1) {
  node.setPosition(static_cast<float>(x), static_cast<float>(y));
  node.setScale(Vec2{facing, overhead ? -1.0f : 1.0f});
}

// The size is set outright, so the picture becomes a square whatever its file measures.
std::unique_ptr<Node> makePicture(const char* picture, float size) {
  auto sprite = std::make_unique<Sprite>(picture);
  sprite->setSize({size, size});
  return sprite;
}

// Builds a whole row of coins or diamonds as one node. Each picture sits at the middle of its
// piece, measured from the line's own x and y, so showEnemies only has to move the parent. A piece
// 40 wide that begins 100 to the right of the line's x gets its picture at 120.
std::unique_ptr<Node> makeLine(const SarvikModelBasic& line) {
  auto node = std::make_unique<Node>();
  const char* picture = line.type == SarvikModelType::kRewardCoin ? "gold" : "diamond";
  for (const GameBox& piece : line.pieces())
    node->add(makePicture(picture, 38))
        .setPosition(static_cast<float>(piece.x + piece.width / 2 - line.x),
                     static_cast<float>(piece.y + piece.height / 2 - line.y));
  return node;
}

// Chooses the look by type. Coins and diamonds have no case of their own and reach makeLine
// through the default.
std::unique_ptr<Node> makeThing(const SarvikModelBasic& thing) {
  const auto figure = [](const char* id, float scale, const char* movement) {
    auto made = std::make_unique<Figure>(id, scale);
    made->play(movement, true);
    return made;
  };
  switch (thing.type) {
    case SarvikModelType::kEnemyNinja:
      return figure("M003", 0.62f, "run");
    case SarvikModelType::kWolf:
      return figure("M004", 0.66f, "run");
    case SarvikModelType::kEnemyEagle:
      return makePicture("kitePigeon", 104);
    case SarvikModelType::kEnemyEave:
      return makePicture("runSpikes", 80);
    case SarvikModelType::kOwnerProtectionCover:
      return makePicture("runCover", 84);
    case SarvikModelType::kOwnerReward:
      return makePicture("gift", 64);
    default:
      return makeLine(thing);
  }
}

}  // namespace

void SarvikGameMediator::enterWithData(const OpenMiniGame& data) {
  for (const char* strip : {"near", "nearOver", "street", "streetOver"}) _near.emplace_back(child(strip));
  for (const char* strip : {"far", "farOver"}) _far.emplace_back(child(strip));
  _things = std::make_unique<FieldThings>(child("things"));
  _player = &child("player").make<Figure>("H053", 0.8f);
  // The figure hangs below its parent by the height of the body, so turning the parent turns
  // Sarvik round his middle and not round his feet.
  _player->setPosition(0, -kBody);
  _host = &bindWidget<MiniGameHost>(view(), {.game = data.activityId,
                                             .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
                                             .show = [this](float seconds) { show(seconds); },
                                             .photo = {.place = "town", .hero = "H053"},
                                             .finale = [this](const std::function<void()>& then) { showEnd(then); },
                                             .pointId = data.pointId});
  // This play exists so that show(0) has a game to draw before the host enters.
  makePlay(1);
  show(0);
  onPressed(child("touch"), *_host, bind([this](Vec2) {
              _game->tap();
              // Shows the result of the tap at once, without letting any time pass for the
              // picture.
              showPlayer(0);
              child("hint").setVisible(false);
            }));
  _host->enter(data.begin);
}

// Replaces the game and clears what the screen still holds of the last one. The reference it
// returns is good only until the next call, since _game owns the play.
MiniGamePlay& SarvikGameMediator::makePlay(int seed) {
  _game = std::make_unique<SarvikGameController>(world().config(), seed);
  // Drops the events that the new game may have queued while it was set up, so they are neither
  // heard nor shown.
  _game->takeEvents();
  _things->clear();
  // No movement counts as shown yet, so showPlayer starts the right one even if the last play
  // ended in the same state.
  _state = SarvikModelState::kNone;
  // The tumble from showEnd would otherwise go on moving the body against showPlayer.
  child("player").stopActions();
  child("hint").setVisible(true);
  return *_game;
}

void SarvikGameMediator::show(float seconds) {
  // The way depends on the seconds that have passed and on the game's present rate, not on the
  // number of calls. When the near strips move 10 pixels, the far ones move 4, which gives the
  // street depth.
  const float way = static_cast<float>(SarvikConfig::bgSpeed * kFramesPerSecond * _game->rate()) * seconds;
  for (RunningStrip& strip : _near) strip.run(way);
  for (RunningStrip& strip : _far) strip.run(way * 0.4f);
  showEnemies();
  for (const SarvikGameController::Event& event : _game->takeEvents()) showEvent(event);
  showPlayer(seconds);
  updataScore(_game->getScore());
  updataEnergy(_game->data().getEnergy());
}

/// Celebrates that Sarvik has reached the end, or lets him tumble off the street.
void SarvikGameMediator::showEnd(const std::function<void()>& then) {
  Node& body = child("player");
  if (_game->hasReachedEnd()) {
    showAnnouncement(text("NinjaJump_Top"));
    get<Audio>().play("Se_Alert_Victory");
    _player->play("win", true);
  } else {
    const float middle = kHeight / 2;
    // The body turns one and a half times (540 degrees) while it leaves the field on the right.
    // This takes 0.7 seconds, so the wait of 0.8 below lets it finish before `then` runs.
    body.run(together({bezierTo(0.7f, body.position(), {kFieldWidth * 5 / 6, middle}, {kFieldWidth + 160, middle}),
                       rotateBy(0.7f, 540)}));
  }
  after(_game->hasReachedEnd() ? 1.6f : 0.8f, then);
}

void SarvikGameMediator::showAnnouncement(std::string_view words) {
  Label& word = label("storey");
  word.setText(words);
  // An earlier announcement may still be fading. Its actions have to stop first, or they would
  // hide the new words too early.
  word.stopActions();
  word.setOpacity(255).setVisible(true);
  word.run(sequence({delay(1.2f), fadeOut(0.3f), hide()}));
}

void SarvikGameMediator::showPlayer(float seconds) {
  const SarvikPlayer& he = _game->getPlayer();
  // exchange returns the state of the last call, so `changed` is true only once for each new
  // state. Movements and sounds start on it, because starting them in every frame would hold them
  // at their beginning.
  const bool changed = std::exchange(_state, he.getState()) != he.getState();
  Node& body = child("player");
  // Sarvik's place between the lower half of the street (`share` 0) and the upper one (1). He turns over on the way.
  const float low = kFeet + kBody, high = kHeight - low;
  // The game's y of the middle goes from half of viewHeight to kHeight minus that half, which
  // gives 0 to 1. On screen this becomes 102 to kHeight - 102, and a share of 0.5 is the middle of
  // the field.
  const float share = std::clamp(
      static_cast<float>((he.y() - SarvikConfig::viewHeight / 2) / (kHeight - SarvikConfig::viewHeight)), 0.0f, 1.0f);
  body.setPosition(static_cast<float>(he.x()), low + (high - low) * share);
  const float side = he.isLeft() ? 1 : -1;
  switch (he.getState()) {
    case SarvikModelState::kRun:
      if (changed) _player->play("run", true);
      _player->setScale(Vec2{-1, 1});
      body.setScale(Vec2{1, side}).setRotation(0);
      _rotation = 0;
      break;
    case SarvikModelState::kJump:
      if (changed) {
        _player->setPose("strike");
        get<Audio>().play("Se_Alert_Jump");
        get<Audio>().play("Voice_Sarvik_6");
      }
      _player->setScale(Vec2{1, 1});
      // Both formulas agree at the ends: share 0 gives 0 or 360 degrees, upright, and share 1
      // gives 180, upside down. In between they turn through opposite sides, 90 or 270 degrees at
      // the half.
      body.setScale(1).setRotation(180 * (he.isLeft() ? 2 - share : share));
      break;
    case SarvikModelState::kUnigue:
      if (changed) _player->play("unique", true);
      // At 900 degrees a second he turns two and a half times in each second. The sum is kept
      // between calls and goes back to 0 when he runs again.
      _rotation += seconds * 900;
      body.setScale(1).setRotation(_rotation);
      break;
    default:
      if (changed) _player->play("down");
      break;
  }
  child("glow").setPosition(body.position());
  child("glow").setScale(he.getState() == SarvikModelState::kUnigue ? 1.8f : 1);
  Node& cover = child("cover");
  cover.setVisible(he.isProtect()).setPosition(body.position());
  body.setOpacity(he.invincible() ? 150 : 255);
}

void SarvikGameMediator::showEnemies() {
  for (const SarvikModelBasic& thing : _game->getEnemyList()) {
    // A beaten or picked thing can still be in the list. It is no longer placed here, and the
    // callback of sweep below gives it its ending.
    if (thing.state == SarvikModelState::kDie) continue;
    Node& node = _things->at(thing.number, [&] { return makeThing(thing); });
    const float edge = thing.isLeft ? kFeet : kHeight - kFeet, up = thing.isLeft ? 1 : -1;
    switch (thing.type) {
      case SarvikModelType::kEnemyNinja:
        stand(node, thing.x, edge, !thing.isLeft);
        break;
      case SarvikModelType::kWolf:
        // The wolf runs from one half of the street to the other, so it is turned by 90 degrees.
        stand(node, thing.x, thing.y, false, up);
        node.setRotation(-90);
        break;
      case SarvikModelType::kEnemyEagle:
        stand(node, thing.x, thing.y, false);
        break;
      case SarvikModelType::kRewardCoin:
      case SarvikModelType::kRewardDiamond:
        stand(node, thing.x, thing.y, false);
        break;
      default:
        // These pictures are placed by a point 34 pixels further in than the feet: 74 on the lower
        // half, kHeight - 74 on the upper one.
        stand(node, thing.x, edge + 34 * up, !thing.isLeft);
        break;
    }
  }
  _things->sweep([this](int number, Node& node) {
    const auto& all = _game->getEnemyList();
    const auto beaten = std::ranges::find_if(all, [&](const auto& thing) { return thing.number == number; });
    // The thing has left the street.
    if (beaten == all.end()) return node.remove();
    const bool flies = beaten->isEnemy();
    // A beaten enemy gets thin like folded paper and flies off. A pick-up flies to Sarvik.
    const Vec2 to = flies ? node.position() + Vec2{160, 0} : child("player").position();
    // removeSelf has to come last, since the node must stay on the field for the quarter of a
    // second in which it flies.
    node.run(sequence({together({moveTo(0.25f, to), scaleTo(0.25f, Vec2{flies ? 0.05f : 0.2f, flies ? 1.1f : 0.2f}),
                                 rotateBy(0.25f, flies ? 200.0f : 0.0f)}),
                       removeSelf()}));
  });
}

void SarvikGameMediator::showEvent(const SarvikGameController::Event& event) {
  // Keeps the score marks away from the upper and lower edges: an event at y 40 shows its mark at
  // 110.
  const Vec2 at{static_cast<float>(event.x), std::clamp(static_cast<float>(event.y), 110.0f, kHeight - 110)};
  auto& audio = get<Audio>();
  using Event = SarvikGameController::Event;
  switch (event.kind) {
    case Event::kBeaten:
      audio.play(event.thing == SarvikModelType::kEnemyNinja ? "Se_Effect_Card_Dead" : "se_ty_zhua_1");
      popScore(child("marks"), at, "+" + std::to_string(event.addScore));
      break;
    case Event::kPicked:
      audio.play(event.thing == SarvikModelType::kRewardCoin      ? "Se_Alert_Sarvik_Coin"
                 : event.thing == SarvikModelType::kRewardDiamond ? "Se_Alert_Sarvik_Gem"
                                                                  : "Se_Alert_Gem");
      popScore(child("marks"), at, "+" + std::to_string(event.addScore));
      break;
    case Event::kCovered:
      audio.play("Se_Ty_Fuhuo");
      break;
    case Event::kHurt:
      // The game has already counted this hit, so isOver tells whether it was the last one.
      audio.play(_game->isOver() ? "Se_Alert_Sarvik_Die" : "Se_Effect_Card_Hurt");
      child("main").run(rock(8, 10));
      break;
    case Event::kUniqueSkill:
      audio.play("Se_Alert_Jump_Buff");
      audio.play("Voice_Sarvik_7");
      break;
    case Event::kStorey:
      showAnnouncement(text("NinjaJump_Storey", Value::map({{"num", event.number}})));
      break;
  }
}

// Lights the lamps from the first up to the energy. With an energy of 2, lamps 1 and 2 are on and
// the others off; 0 turns all of them off.
void SarvikGameMediator::updataEnergy(int energy) {
  for (int lamp = 1; lamp <= SarvikConfig::skillCondition; ++lamp) {
    auto& picture = view().child<Sprite>("pointImg" + std::to_string(lamp));
    picture.setPicture(lamp <= energy ? "runLampOn" : "runLampOff");
  }
}

void SarvikGameMediator::updataScore(int score) { setText("scoreLab", GameStyle::amountText(score)); }

}  // namespace qel
