/*
 * Puts a PlumberBoard on the screen and turns taps into moves on it. The board holds the state of
 * the play; show() reads it and brings pictures, clock, score and preview into line, so a tap on a
 * square changes the board first and calls show() afterwards. _cells remembers what each square
 * displays, so that only changed squares are drawn again. makePlay() swaps in a new board and must
 * have run before anything is shown. At the end requestResult() lets the water finish, and only
 * then sends the report.
 */
#include "qel/gameplay/minigame/view/PlumberGameMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/AlertView.h"
#include "qel/base/Service.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Pipes are 2 pixels larger than their squares, so neighbours overlap a little and leave no gap.
constexpr float kCellSize = 68, kPipeSize = 70;
// A touch that has moved by more pixels lays no pipe.
constexpr float kDrag = 30;
// With so few seconds left, the clock is coloured as a warning.
constexpr int kHurry = 15;
// Seconds after which the water has certainly run through all pipes.
constexpr double kWholeFlow = 2 * PlumberBoard::kColumns * PlumberBoard::kRows * PlumberBoard::kFlow;

// The centre of a square in pixels. Columns and rows count from 1, so column 3, row 1 gives (2.5 *
// 68, 0.5 * 68) = (170, 34).
Vec2 getPositionByZorder(PlumberBoard::Square square) {
  return {(static_cast<float>(square.column) - 0.5f) * kCellSize, (static_cast<float>(square.row) - 0.5f) * kCellSize};
}

/// The name of a pipe's picture: "miner_lu" for example, or "miner_fd2_perfect" for a golden cross with water.
std::string pictureOf(const std::string& code, bool perfect) { return "miner_" + code + (perfect ? "_perfect" : ""); }

/// The pipe's code, without the number that says how water has run through a cross.
std::string dry(const std::string& code) { return code.substr(0, 2); }
// Pictures with water need a number: "lu" becomes "lu1", while "fd2" keeps its own.
std::string wet(const std::string& code) { return code.size() > 2 ? code : code + "1"; }

// The parent owns the picture. The reference is good only until the picture is removed.
Sprite& addPicture(Node& parent, std::string_view name, float size, Vec2 at, int z) {
  Sprite& picture = parent.add(std::make_unique<Sprite>(name), z);
  picture.setSize({size, size}).setPosition(at);
  return picture;
}

}  // namespace

void PlumberGameMediator::enterWithData(const OpenMiniGame& data) {
  _activityId = data.activityId;
  _nibbet = &view().child<Figure>("nibbet");
  _host = &bindWidget<MiniGameHost>(
      view(), {.game = _activityId,
               .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
               .show = [this](float seconds) { show(seconds); },
               .photo = {.place = "qel3", .hero = "H021"},
               .send = [this](const Value&, auto answered) { requestResult(std::move(answered)); },
               .pause = [] { return MiniGamePause{.caption = "Plumber_UI7"}; },
               .pauseButton = nullptr});
  // This board is there so that show() and the handlers below have one to read. Each later call of
  // makePlay() by the host replaces it.
  makePlay(1);
  show(0);
  Node& board = child("gamelayer");
  // The handler hangs on the layer itself, not on its children, so it outlives the clearing in
  // initMap(). It reads _game at each touch and thus meets the current board.
  board.keep(board.touched().connect(bind([this, &board](Node&, const Touch& touch) {
    if (touch.phase != Touch::Phase::Ended || !_host->isPlaying() || (touch.at - touch.start).length() > kDrag) return;
    // The square is where the finger came down, not where it left. An x of 150 gives 150 / 68 = 2,
    // plus 1 is column 3.
    const Vec2 at = board.fromWorld(touch.start);
    onClickMapLayer({static_cast<int>(at.x / kCellSize) + 1, static_cast<int>(at.y / kCellSize) + 1});
  })));
  onTap("resetBtn", &PlumberGameMediator::onClickResetBtn);
  onTap("endBtn", &PlumberGameMediator::onClickEndBtn);
  onTap("back_btn", &PlumberGameMediator::onClickEndBtn);
  onTap("btn_rule", &PlumberGameMediator::onClickRule);
  every(1 / 30.0f, [this] {
    if (_host->state() != MiniGameHost::State::kPaused) return;
    // While a popup is open the clock stands still, but the water runs on.
    _game->pauseTimer(true);
    // The step equals the timer's period, so the water keeps its normal pace.
    _game->advance(1 / 30.0);
    _game->pauseTimer(false);
    show(0);
  });
  _host->enter(data.begin);
}

MiniGamePlay& PlumberGameMediator::makePlay(int seed) {
  const Value& points = miniGameSettings(world(), _activityId)["points"];
  const MiniGameActivity* visit = findVisit(world(), _activityId);
  // Steps count from 1, and steps beyond the list use its last point: step 5 with three points
  // takes index 2. Without a visit the first point is used.
  const std::size_t step = visit ? static_cast<std::size_t>(visit->getStep()) : 1;
  const std::string point = points.at(std::min(step, points.size()) - 1).text();
  _game = std::make_unique<PlumberBoard>(world().config(), point, seed);
  initMap();
  showResetBtn();
  // Forgets the last preview, so that the first pipe of the new board is drawn even if its picture
  // and number are the same.
  _next.clear();
  return *_game;
}

void PlumberGameMediator::initMap() {
  Node& board = child("gamelayer");
  board.removeChildren();
  // The cells point to the nodes just removed, so they have to go too. They are refilled row by
  // row, the order on which the index in showCell() relies.
  _cells.clear();
  for (int row = 1; row <= PlumberBoard::kRows; ++row) {
    for (int column = 1; column <= PlumberBoard::kColumns; ++column) {
      const PlumberBoard::Square square{column, row};
      const Vec2 at = getPositionByZorder(square);
      Cell& cell = _cells.emplace_back();
      // Mixes three floor pictures in a fixed pattern, the same in each play: column 1, row 1
      // gives 13 % 3 + 1 = 2.
      cell.tile = &addPicture(board, "miner_mapcell" + std::to_string((column * 7 + row * 5 + column * row) % 3 + 1),
                              kCellSize, at, 0);
      if (!_game->at(square).tap) continue;
      static constexpr std::string_view kDirections = "urld";
      // The picture's number is the place of the letter in "urld", from 1: "u" is 1 and "d" is 4.
      const std::size_t direction = kDirections.find(_game->tapDirection()) + 1;
      cell.tile->setVisible(false);
      addPicture(board, "miner_watertap" + std::to_string(direction) + "_full", kPipeSize, at, 1);
    }
  }
  addPicture(board, "waterHead", 58, {}, 99).setName("head");
}

void PlumberGameMediator::show(float) {
  // Each event becomes a label that rises over its square and removes itself after 0.7 seconds. At
  // 1000 it lies above the pipes and the head, which is at 99.
  for (const PlumberBoard::Event& event : _game->takeEvents()) {
    get<Audio>().play("Se_Effect_Water_Flow");
    Label& points = child("gamelayer")
                        .add(std::make_unique<Label>("+" + std::to_string(event.score), label("points").style()), 1000);
    points.setPosition(getPositionByZorder(event.square) + Vec2{0, 30});
    points.run(sequence({moveBy(0.5f, {0, 30}), fadeOut(0.2f), removeSelf()}));
  }
  showBoard();
  showHead();
  updatePreviewPipe();
  const int seconds = _game->getTimeLeft();
  setText("second", std::to_string(seconds));
  // At 16 seconds the clock still has its usual colour, at 15 it has the warning.
  GameStyle::setCostText(label("second"), seconds > kHurry);
  setText("score", GameStyle::amountText(_game->getScore()));
  // When nothing more can be done, the button that ends the play stands out.
  view().child<Button>("endBtn").setStyle(_game->isStuck() ? Button::Style::Main : Button::Style::Quiet);
}

void PlumberGameMediator::showBoard() {
  for (int row = 1; row <= PlumberBoard::kRows; ++row)
    for (int column = 1; column <= PlumberBoard::kColumns; ++column) showCell({column, row});
}

void PlumberGameMediator::showCell(PlumberBoard::Square square) {
  const PlumberBoard::Content& content = _game->at(square);
  Cell& cell = _cells[static_cast<std::size_t>((square.row - 1) * PlumberBoard::kColumns + square.column - 1)];
  // The tap's picture is made once by initMap(). Leaving unchanged squares alone also keeps their
  // running animations from starting over.
  if (content.tap || (cell.code == content.code && cell.wet == content.wet)) return;
  Node& board = child("gamelayer");
  const Vec2 at = getPositionByZorder(square);
  const std::string before = std::exchange(cell.code, content.code);
  cell.wet = content.wet;
  // Only another pipe gets a new picture. When water turns "fd" into "fd1", the first two letters
  // stay, so the pipe remains and just the water below is replaced.
  if (dry(before) != dry(content.code)) {
    if (cell.pipe) std::exchange(cell.pipe, nullptr)->remove();
    cell.tile->setVisible(content.code.empty());
    if (!content.code.empty()) {
      cell.pipe = &addPicture(board, pictureOf(dry(content.code), content.perfect), kPipeSize, at, 1);
      cell.pipe->setScale(1.2f);
      cell.pipe->run(scaleTo(0.12f, 1).eased(Ease::outQuad));
    }
  }
  if (cell.water) std::exchange(cell.water, nullptr)->remove();
  if (!content.wet) return;
  cell.water = &addPicture(board, pictureOf(wet(content.code), content.perfect), kPipeSize, at, 1);
  // A pipe whose code stays the same, or a cross that already had a number, starts at 120. A cross
  // that gets its first number starts unseen.
  cell.water->setOpacity(before == content.code || before.size() > 2 ? 120 : 0);
  cell.water->run(fadeIn(static_cast<float>(PlumberBoard::kFlow)));
}

void PlumberGameMediator::showHead() {
  Node& head = child("gamelayer.head");
  const char to = _game->headDirection();
  const float right = to == 'r' ? 1.0f : to == 'l' ? -1.0f : 0.0f, up = to == 'u' ? 1.0f : to == 'd' ? -1.0f : 0.0f;
  head.setVisible(!_game->isCalculating());
  // 55 pixels from the centre is beyond the edge at 34, so the head lies in the next square. From
  // column 1, row 1 towards "r" it is at (89, 34).
  head.setPosition(getPositionByZorder(_game->head()) + Vec2{55 * right, 55 * up});
  head.setRotation(to == 'u' ? -90.0f : to == 'd' ? 90.0f : to == 'l' ? 180.0f : 0.0f);
}

void PlumberGameMediator::updatePreviewPipe() {
  const PlumberBoard::Pipe& next = _game->nextPipe();
  // The pipe's number is part of the key, so two equal pipes in a row still show the second one
  // dropping in. Without the key, each show() would restart the drop.
  const std::string picture = pictureOf(next.code, next.perfect) + "#" + std::to_string(_game->pipeNumber());
  if (std::exchange(_next, picture) == picture) return;
  auto& icon = view().child<Sprite>("next.icon");
  icon.setPicture(pictureOf(next.code, next.perfect));
  icon.stopActions();
  icon.setPosition(73, 120);
  icon.run(moveTo(0.18f, {73, 73}).eased(Ease::outBounce));
}

void PlumberGameMediator::onClickMapLayer(PlumberBoard::Square square) {
  if (!PlumberBoard::isInside(square)) return;
  if (_game->holdsSpanner()) {
    if (_game->removePipe(square)) get<Audio>().play("Se_Click_Pipe_Fix");
    // Whether the spanner is still held may have changed, so the button and the trembling are set
    // anew.
    showResetBtn();
  } else if (_game->layPipe(square)) {
    get<Audio>().play("Se_Click_Pipe_Set");
    // Asked after the laying, so Nibbet cheers for the pipe that comes next.
    if (_game->nextPipe().perfect) _nibbet->play("win");
  }
  show(0);
}

void PlumberGameMediator::onClickResetBtn() {
  if (!_host->isPlaying()) return;
  if (!_game->toggleSpanner()) return showTip(text("Plumber_Zeromodify_Tips"));
  showResetBtn();
}

void PlumberGameMediator::showResetBtn() {
  const bool armed = _game->holdsSpanner();
  child("resetBtn.img").setVisible(!armed);
  setText("resetBtn.count", armed ? text("Plumber_UI4") : "\u00d7 " + std::to_string(_game->getResetTimes()));
  // While the spanner is taken up, all pipes tremble.
  for (Cell& cell : _cells) {
    if (!cell.pipe) continue;
    cell.pipe->stopActions();
    // Stopping the actions can cut a tremble or the pop of a new pipe halfway, so angle and size
    // are put back by hand.
    cell.pipe->setRotation(0).setScale(1);
    if (armed) cell.pipe->run(repeatForever(sequence({rotateTo(0.08f, 2), rotateTo(0.08f, -2)})));
  }
}

void PlumberGameMediator::onClickEndBtn() {
  // The player can also leave before the play has started. In other states the tap does nothing.
  if (!_host->isPlaying() && _host->state() != MiniGameHost::State::kReady) return;
  popup(kAlertView,
        {.title = text("StagePtc_Title1"),
         .content = text("Plumber_UI7"),
         .okText = text("Common_button1"),
         .cancelText = text("Common_button2"),
         .sureBtn = true,
         .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) _host->leave();
        });
}

/// Lets the water run to its end first, however the play has ended. When the server refuses the report, the card still
/// shows the score, but without record and prizes.
void PlumberGameMediator::requestResult(std::function<void(const Value&)> answered) {
  _game->finish();
  _game->advance(kWholeFlow);
  show(0);
  // Taken after the water has run out, so that the score includes what the last pipes earned.
  Value report = _game->report();
  // Has the shape of a successful answer, so the receiver needs no case of its own. It must be
  // built before the report is moved away below.
  const Value uncounted = Value::map({{"resCode", GS_SUCCESS}, {"data", Value::map({{"score", report["score"]}})}});
  get<MiniGameSystem>().requestActivityGameResult(_activityId, std::move(report),
                                                  [uncounted, answered = std::move(answered)](const Value& answer) {
                                                    answered(Service::succeeded(answer) ? answer : uncounted);
                                                  });
}

void PlumberGameMediator::onClickRule() { popup(kPlumberRuleView); }

}  // namespace qel
