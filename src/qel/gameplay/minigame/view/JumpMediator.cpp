/*
 * Draws a game of jumps over roofs and turns touches into presses and jumps. The host asks
 * `makePlay` for a play, advances it and calls `show`, which reads the state of `_hop` and moves
 * the nodes to match; the drawing never changes the rules. The members that hold what was last
 * shown let `showNumbers` notice a landing, a lost life or a new jump. A second path, begun by
 * events from the result card, asks the server to play up to a roof and shows its answer as a new
 * card.
 */
#include "qel/gameplay/minigame/view/JumpMediator.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/PaperString.h"
#include "engine/widgets/Sprite.h"
#include "protocol/minigame.h"
#include "qel/base/AlertView.h"
#include "qel/base/Service.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/minigame/controller/JumpSystem.h"
#include "qel/gameplay/minigame/model/ClubJumpGame.h"
#include "qel/gameplay/minigame/view/JumpResultMediator.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Pixels from the left edge of the field to the roof on which the frog sits.
constexpr float kFrogAt = 340;
// The height at which roofs are drawn, in pixels. Hop::Roof::rise is added to it.
constexpr float kRoofTop = 236;
// The height of a house in pixels.
constexpr float kWall = 330;
constexpr float kFrogSize = 118, kCatSize = 112, kLampSize = 52;
constexpr float kArcHeight = 150;
// The number of dots on the arc that shows where a jump ends.
constexpr int kJumpDots = 13;

// A parabola that is 0 at both ends and reaches `height` in the middle: with a height of 150, a
// share of 0.25 gives 112.5 and 0.5 gives 150.
float arc(float share, float height) { return 4 * height * share * (1 - share); }

}  // namespace

void JumpMediator::enterWithData(const OpenMiniGame& data) {
  _host = &bindWidget<MiniGameHost>(view(), {.game = game().getId(),
                                             .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
                                             .show = [this](float seconds) { show(seconds); },
                                             .photo = {.place = "louding", .won = "frogLeap", .lost = "frogPressed"},
                                             .finale =
                                                 [this](const std::function<void()>& then) {
                                                   // The host reports the play only once `then` is
                                                   // called, so a lost play has to call it at once. A
                                                   // won one first leaves time to read the tip.
                                                   if (!_hop->isWin()) return then();
                                                   showTip(text("ClubGame_Jump_Bell"));
                                                   after(1.6f, then);
                                                 },
                                             .card = &kJumpResultView});
  // `show` reads `_hop`, so a play has to exist before the first drawing. This one only fills the
  // screen; the host makes another with the seed from the server.
  makePlay(1);
  show(0);
  Node& field = child("Panel_touch");
  field.keep(field.touched().connect(bind([this](Node&, const Touch& touch) {
    using Phase = Touch::Phase;
    // Only the finger that has pressed the frog lets it go.
    if (touch.phase == Phase::Moved || (_finger && _finger != touch.id)) return;
    // Remembers the finger from its press until it is lifted or canceled, so that a second finger
    // in between can neither press nor let go.
    _finger = touch.phase == Phase::Began ? std::optional(touch.id) : std::nullopt;
    // A finger that leaves during a pause ends the press, so that the frog neither stays pressed nor jumps when the
    // play goes on.
    if (touch.phase == Phase::Canceled || !_host->isPlaying()) return _hop->cancelPress();
    touch.phase == Phase::Began ? _hop->press() : _hop->letGo();
  })));
  mapEvent(EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPSTAGE_CONFIRM, &JumpMediator::sweepToFloor);
  mapEvent(EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPHIGHEST_CONFIRM, &JumpMediator::sweepToBest);
  _host->enter(data.begin);
}

const ClubJumpGame& JumpMediator::game() const { return *get<JumpSystem>().getClubGameJumpData(); }

MiniGamePlay& JumpMediator::makePlay(int seed) {
  // The host keeps a pointer to the play, which is valid only until the next call replaces `_hop`
  // here.
  _hop = std::make_unique<Hop>(game().getPoint(), seed);
  child("game.roofs").removeChildren();
  _roofs.clear();
  // `show(0)` doesn't move the camera, so it has to be put in place here. A roof at x = 0 is then
  // drawn at 0 + 340.
  _camera = -kFrogAt;
  // Starts the cat at its real distance, so that it doesn't glide there from where the last play
  // left it.
  _catAt = _hop->catDistance();
  _floor = _lamps = 0;
  _lives = _hop->lives();
  _frog = Hop::Frog::kSits;
  child("hint").setVisible(true);
  child("game.finger").setVisible(true);
  return *_hop;
}

// Doesn't check its index. Callers that look one roof ahead have to limit it to the last roof
// first.
float JumpMediator::topOf(int roof) const {
  return kRoofTop + static_cast<float>(_hop->roofs()[static_cast<std::size_t>(roof)].rise);
}

void JumpMediator::show(float seconds) {
  // The camera follows the frog smoothly, but stands still long before the next press.
  const float wanted = static_cast<float>(_hop->roofX(_hop->floor())) - kFrogAt;
  // Covers a share of the way that grows with the time: about 0.12 for a frame of 1/60 second, 0.7
  // for 0.1 second. The limit of 1 keeps a long frame from carrying the camera past its goal.
  _camera += (wanted - _camera) * std::min(1.0f, seconds * 7);
  // The camera has to be moved before this, because `screenX` subtracts it. `showNumbers` has to
  // come last, because it overwrites `_frog`, which `showFrog` compares with the new state.
  showRoofs();
  showFrog();
  showArc();
  showCat();
  showNumbers();
}

// Has to be called in the order of the rules' list, because `_roofs[i]` stands for roof i of
// `_hop`.
void JumpMediator::addRoof(std::size_t place) {
  const Hop::Roof& roof = _hop->roofs()[place];
  const auto width = static_cast<float>(roof.width);
  Node& node = child("game.roofs").make<Node>();
  // Anchored at the middle of its upper edge, so that `setPosition` with `topOf` puts the top of
  // the house at that height, whatever the width.
  node.setAnchor({0.5f, 1}).setSize({width, kWall});
  // A width of exactly 130 still gets "hopRoof", and one of exactly 90 "hopThin".
  auto& house = node.make<Cutout>(width > 130 ? "hopWide" : width > 90 ? "hopRoof" : "hopThin");
  house.setSize({width, kWall}).setPosition(width / 2, kWall / 2);
  auto& lamp = node.make<Sprite>(Pictures::icon("hopMarkDark", kLampSize));
  // The lamp's middle is at 330 + 26 - 4 = 352, so that it overlaps the house by 4 pixels.
  lamp.setPosition(width / 2, kWall + kLampSize / 2 - 4);
  lamp.setVisible(place > 0);
  _roofs.push_back({&node, &lamp});
}

void JumpMediator::showRoofs() {
  while (_roofs.size() < _hop->roofs().size()) addRoof(_roofs.size());
  for (std::size_t i = 0; i < _roofs.size(); ++i) {
    Roof& roof = _roofs[i];
    const auto place = static_cast<int>(i);
    roof.node->setPosition(screenX(_hop->roofX(place)), topOf(place));
    // Shows roofs between x = -332 and 1468. The others are only hidden, since their nodes have to
    // keep their places in the list.
    roof.node->setVisible(std::abs(roof.node->position().x - 568) < 900);
    // `roof.lit` is what has been drawn, the other one what the rules say. Comparing them lets the
    // change of picture and the bounce run once for a roof, not with each drawing.
    if (!_hop->roofs()[i].lit || roof.lit) continue;
    roof.lit = true;
    roof.lamp->setPicture(Pictures::icon("hopMark", kLampSize));
    roof.lamp->setScale(1.6f);
    roof.lamp->run(scaleTo(0.3f, 1).eased(Ease::outBack));
  }
}

void JumpMediator::showFrog() {
  auto& frog = view().child<Sprite>("game.frog");
  const Hop::Frog now = _hop->frog();
  const float share = static_cast<float>(_hop->progress());
  // The frog's place on its present roof. The states below add their movement to it, and the glow
  // follows the result.
  float x = screenX(_hop->x()), y = topOf(_hop->floor()), turn = 0;
  const char* picture = "frogSit";
  switch (now) {
    case Hop::Frog::kSits:
      break;
    case Hop::Frog::kPressed:
      picture = "frogPressed";
      break;
    case Hop::Frog::kFlies: {
      // There may be no roof after this one, so the index stops at the last.
      const int next = std::min(_hop->floor() + 1, static_cast<int>(_hop->roofs().size()) - 1);
      picture = "frogLeap";
      x += static_cast<float>(_hop->reach()) * share;
      // The straight line between both roofs plus the arc, so that the frog ends exactly at the
      // height of the next roof. From 236 to 276, the middle of the jump is at 236 + 20 + 150 =
      // 406.
      y += (topOf(next) - y) * share + arc(share, kArcHeight);
      turn = -28 + 56 * share;
      break;
    }
    case Hop::Frog::kFalls:
      picture = "frogLeap";
      // The fall begins where the jump ended, at the full reach, and sways by up to 26 pixels. The
      // square below makes it faster: 155 pixels down at half time, 620 at the end.
      x += static_cast<float>(_hop->reach()) + 26 * std::sin(share * 9);
      y -= 620 * share * share;
      turn = 200 * share;
      break;
    case Hop::Frog::kFlees:
      picture = "frogLeap";
      x += 120 * share;
      // Up first, then down past the roof: 300 - 105 = 195 pixels above it at half time, 420 below
      // it at the end.
      y += arc(share, 300) - 420 * share * share;
      turn = 360 * share;
      break;
  }
  if (now != _frog) frog.setPicture(Pictures::icon(picture, kFrogSize));
  frog.setPosition(x, y + kFrogSize * 0.36f);
  frog.setRotation(turn);
  child("game.glow").setPosition(x, y + 40);
}

// Uses the same line and `kArcHeight` as the flight in `showFrog`. Change both together, or the
// frog leaves the way that the dots promise.
void JumpMediator::showArc() {
  auto& way = view().child<PaperString>("game.arc");
  const bool grows = _hop->frog() == Hop::Frog::kPressed;
  way.setVisible(grows);
  if (!grows) return;
  const float from = screenX(_hop->x()), reach = static_cast<float>(_hop->reach());
  const int next = std::min(_hop->floor() + 1, static_cast<int>(_hop->roofs().size()) - 1);
  const float up = topOf(_hop->floor()) + 34, down = topOf(next) + 34;
  std::vector<Vec2> points;
  for (int i = 0; i < kJumpDots; ++i) {
    // Divides by 12, not 13, so that the first dot is at the start and the last one exactly at the
    // reach.
    const float share = static_cast<float>(i) / (kJumpDots - 1);
    points.push_back({from + reach * share, up + (down - up) * share + arc(share, kArcHeight)});
  }
  way.setPoints(std::move(points));
}

void JumpMediator::showCat() {
  // The cat's place counts in roofs: between two whole numbers it is on its way from one roof to the next.
  _catAt += (_hop->catDistance() - _catAt) * 0.12;
  // With the frog on floor 5 and the cat drawn 1.5 roofs behind, this is 3.5. Below 0 the cat
  // hasn't come to the first roof yet.
  const double at = static_cast<double>(_hop->floor()) - _catAt;
  auto& cat = view().child<Sprite>("game.cat");
  const bool seen = at > -0.9;
  cat.setVisible(seen);
  if (!seen) return;
  const int before = std::max(static_cast<int>(floorFixed(at)), 0);
  // On the last roof `after` equals `before`, so the cat stays there.
  const int after = std::min(before + 1, static_cast<int>(_hop->roofs().size()) - 1);
  const auto share = static_cast<float>(std::clamp(at - before, -1.0, 1.0));
  const float from = screenX(_hop->roofX(before)), to = screenX(_hop->roofX(after));
  // Between two roofs the cat first sits on the one behind, then it jumps.
  const float step = share > 0 ? std::clamp((share - 0.6f) / 0.4f, 0.0f, 1.0f) : share;
  // A share up to 0.6 gives step 0, so the cat sits; 0.8 gives 0.5, the top of its leap of 70
  // pixels. Before the first roof the step is negative: it moves the cat sideways, but height and
  // arc treat it as 0.
  cat.setPosition(from + (to - from) * step, topOf(before) + (topOf(after) - topOf(before)) * std::max(step, 0.0f) +
                                                 arc(std::clamp(step, 0.0f, 1.0f), 70) + kCatSize * 0.38f);
}

void JumpMediator::showNumbers() {
  auto& audio = get<Audio>();
  // Stores the new state and keeps the old one, so that the sound of a jump starts only when the
  // flight begins.
  const Hop::Frog before = std::exchange(_frog, _hop->frog());
  if (_frog != before && _frog == Hop::Frog::kFlies) {
    audio.play("Se_Alert_Jump");
    child("hint").setVisible(false);
    child("game.finger").setVisible(false);
  }
  if (_hop->floor() != _floor) {
    audio.play(_hop->lampsInARow() > _lamps ? "Se_Alert_Gem" : "Se_Click_Common_3");
    if (_hop->lampsInARow() > _lamps) {
      // Shows the number of lamps in a row above the frog, where the player looks.
      Label& word = child("game").add(
          std::make_unique<Label>("×" + std::to_string(_hop->lampsInARow()), view().child<Label>("word").style()), 60);
      word.setPosition(screenX(_hop->x()), topOf(_hop->floor()) + 130);
      // The fade ends after 0.4 + 0.3 seconds, together with the rise of 0.7, and only then is the
      // label removed.
      word.run(sequence({together({moveBy(0.7f, {0, 46}), sequence({delay(0.4f), fadeOut(0.3f)})}), removeSelf()}));
    }
  }
  // Needs the new `_frog` but the old `_lives`, so it has to stay between their updates.
  if (_hop->lives() < _lives) audio.play(_frog == Hop::Frog::kFlees ? "Se_Click_Cat" : "Se_Alert_Card_Over");
  _floor = _hop->floor();
  _lamps = _hop->lampsInARow();
  _lives = _hop->lives();
  setText("score.score", GameStyle::amountText(_hop->getScore()));
  setText("floor.floor", text("ClubGame_Jump_Floor", Value::map({{"num", _floor}})));
  for (int life = 1; life <= 3; ++life) {
    Node& heart = child("lives." + std::to_string(life));
    heart.setGray(life > _lives);
    heart.setOpacity(life > _lives ? 110 : 255);
  }
  // Takes the distance from the rules, not the smoothed `_catAt`, so that the warning doesn't lag
  // behind the danger.
  const bool near = _hop->catDistance() < 1.2 && _frog != Hop::Frog::kFalls && _frog != Hop::Frog::kFlees;
  child("warning").setVisible(near);
}

// --- letting the server play up to a roof

void JumpMediator::askSweep(int floor, int price, std::function<void()> sweep) {
  // Without plays left the player is offered more, and at the reward limit only told so. `sweep`
  // runs solely after a yes in the popup.
  if (game().getTimes() <= 0) return get<MiniGameSystem>().tryBuyTimes(game().getId());
  if (game().isGetRewardLimit()) return showTip(text(std::to_string(protocol::minigame::kNoPrizesLeft)));
  const Value words = Value::map(
      {{"num", floor}, {"amount", price}, {"points", GameStyle::amountText(floor * game().getPoint().floorScore)}});
  popup(kAlertView,
        {.content = text(price > 0 ? "ClubGame_Jump_SweepAsk" : "ClubGame_Jump_SweepFree", words),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = price > 0},
        [sweep = std::move(sweep)](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) sweep();
        });
}

void JumpMediator::sweepToFloor() {
  askSweep(game().getSweepFloor(), 0, [this] {
    get<MiniGameSystem>().getClubGameSweep(game().getId(), bind([this](const Value& answer) { showSwept(answer); }));
  });
}

void JumpMediator::sweepToBest() {
  askSweep(game().getHistoryHighStage(), game().getSweepMaxDiamond(), [this] {
    get<MiniGameSystem>().requestClubGameCustom(game().getId(), Value::map({{"op", "sweepBest"}}),
                                                bind([this](const Value& answer) {
                                                  // After a failed answer the card that is open stays,
                                                  // because only `showSwept` closes it.
                                                  if (Service::succeeded(answer)) showSwept(answer);
                                                }));
  });
}

void JumpMediator::showSwept(const Value& answer) {
  // Has to come before `showCard`, as the new card listens to the same event. The old one closes
  // as replaced, which keeps the host from going idle in between.
  dispatch(EVT_CLUB_MINIGAME_CLOSERESULT_CONFIRM);
  _host->showCard(answer["data"], true);
}

}  // namespace qel
