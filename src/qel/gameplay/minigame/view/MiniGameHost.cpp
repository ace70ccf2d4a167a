/*
 * Leads a play through its states: asking the server, "Ready?", playing, finale, reporting and
 * back to idle. Answers and popups move it on through callbacks, while `step` handles what depends
 * on time. A pause returns to playing only through "Ready?". The game's screen owns the play and
 * draws it; the host holds a pointer to it and decides when it advances. When nothing follows,
 * `goIdle` opens the start view or closes the screen.
 */
#include "qel/gameplay/minigame/view/MiniGameHost.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/Service.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {
namespace {

// Seconds of "Ready?" at the beginning of a play and after a pause.
constexpr float kReadyTime = 0.8f, kStillAfterPause = 1;
// Seconds without an answer until the player reads that the result is being sent.
constexpr float kSlowLine = 2;
/// The most seconds that a frame adds to a play. The rest doesn't count, because the player couldn't act during it.
constexpr float kLongestFrame = 0.1f;

}  // namespace

MiniGameHost::MiniGameHost(Client& client, Node& view, Data data)
    : BaseWidget(client, view),
      _data(std::move(data)),
      _word(view.add(std::make_unique<Label>("", TextStyle{.font = Font::Title, .size = 54, .outlineWidth = 6}), 500)) {
  _word.setVisible(false);
  if (_data.pauseButton) {
    onTap(_data.pauseButton, &MiniGameHost::pause);
    view.child<Button>(_data.pauseButton).setKey(Key::Back);
  }
  mapEvent(EVT_RESIGN_ACTIVE, &MiniGameHost::pause);
  keep(client.stage().scheduler().every(0, [this](float seconds) { step(seconds); }));
  keep(get<MiniGameSystem>().follow(*this));
}

bool MiniGameHost::markRulesSeen(Client& client, const std::string& game) {
  // For "ClubGame_Jump" the note is called "ClubGame_Jumprules". Renaming it would show the rules
  // again to everybody.
  const std::string known = game + "rules";
  if (notesOf(client).boolean(known)) return false;
  notesOf(client).set(known, true);
  return true;
}

void MiniGameHost::enter(bool begins) {
  // The popup that began this play, StageMiniGameDetailMediator, has explained the game already.
  if (!_data.pointId.empty()) return begin();
  const auto state = presentMiniGame(world(), _data.game);
  if (!state) {
    // The game has gone meanwhile.
    showTip(text("MiniGame_Closed"));
    // Put off, so that the screen isn't closed while it is still inside its own opening.
    return after(0, [this] { leaveScreen(); });
  }
  get<MiniGameSystem>().markEntered(state->isActivity ? state->id : state->type);
  // On the first visit the rules open even if `begins` is set. On later ones they open only if no
  // play is wanted and there is no start view.
  if (!markRulesSeen(client(), _data.game)) {
    if (begins) return begin();
    if (_data.idle) return _data.idle();
  }
  popup(kMiniGameRuleView, {_data.game},
        [this](const MiniGameRulesRead& answer) { answer.begins ? begin() : goIdle(); });
}

void MiniGameHost::begin() {
  // The state leaves `kIdle` before the request goes out, so a second tap can't ask for another
  // play.
  if (_state != State::kIdle) return;
  // Only a game with a start view is checked here; for others the server's answer decides. An
  // `allowed` of 0 skips the check too.
  const auto state = _data.idle ? presentMiniGame(world(), _data.game) : std::nullopt;
  if (state && state->allowed > 0 && !state->canPlay()) {
    goIdle();
    return get<MiniGameSystem>().tryBuyTimes(_data.game);
  }
  _state = State::kAsking;
  const auto answered =
      bind([this](const Value& answer) { Service::succeeded(answer) ? start(answer["data"]) : goIdle(); });
  const auto failed = bind([this] { goIdle(); });
  auto& games = get<MiniGameSystem>();
  if (!_data.pointId.empty())
    games.requestEnterMiniGame(_data.pointId, answered, failed);
  else if (games.getGameById(_data.game))
    games.requestClubGameStart(_data.game, answered, failed);
  else
    games.requestActivityGameBegin(_data.game, answered, failed);
}

void MiniGameHost::start(const Value& play) {
  // The play has to be made before `show`, which draws from it.
  _play = &_data.makePlay(play["seed"].asInt());
  _data.show(0);
  if (play["free"].boolean()) showTip(text("MiniGame_Free"));
  waitReady(kReadyTime);
}

void MiniGameHost::waitReady(float seconds) {
  _state = State::kReady;
  _waits = seconds;
  showWord("MiniGame_Ready");
  get<Audio>().play("Se_Alert_CountDown");
}

void MiniGameHost::showWord(std::string_view key) {
  // Ends what the last word was still doing. Otherwise the fading and hiding of "Go" could strike
  // the word that follows it.
  _word.stopActions();
  _word.setVisible(!key.empty());
  if (key.empty()) return;
  _word.setText(text(key));
  _word.setPosition(view().size().width / 2, view().size().height / 2);
  _word.setScale(0.5f).setOpacity(255);
  _word.run(scaleTo(0.25f, 1).eased(Ease::outBack));
}

void MiniGameHost::step(float seconds) {
  QelSceneMediator& scene = client().scene();
  // Any popup covers the play, not just the pause popup, and so does another screen.
  const bool covered = scene.popups().top() || !view().shown();
  switch (_state) {
    case State::kReady:
      if (covered) return stopTime();
      _waits -= seconds;
      if (_waits > 0) return;
      _state = State::kPlaying;
      showWord("MiniGame_Go");
      get<Audio>().play("Se_Go_Se1");
      // Runs beside the growth of 0.25 seconds that `showWord` has started, and hides the word
      // after half a second.
      _word.run(sequence({delay(0.35f), fadeOut(0.15f), hide()}));
      return;
    case State::kPlaying:
      if (covered) return stopTime();
      // A frame of 0.5 seconds moves the play on by only 0.1.
      seconds = std::min(seconds, kLongestFrame);
      _play->advance(seconds);
      _data.show(seconds);
      // Checked after the drawing, so that the last moment of the play is on the screen when the
      // finale begins.
      if (_play->isOver()) end();
      return;
    case State::kPaused:
      // Waits for the answer of the pause popup as well, because it may be to leave.
      if (!covered && !_isPauseOpen) waitReady(kStillAfterPause);
      return;
    case State::kReporting:
      // True only in the one frame that crosses the 2 seconds, such as from 1.99 to 2.01, so the
      // word appears once.
      if (_waits < kSlowLine && _waits + seconds >= kSlowLine) showWord("MiniGame_Sending");
      _waits += seconds;
      return;
    default:
      return;
  }
}

void MiniGameHost::stopTime() {
  _state = State::kPaused;
  showWord("");
}

void MiniGameHost::pause() {
  // A play that stands still already, or is over, opens no pause popup, for example when the app
  // loses the focus.
  if (_state != State::kPlaying && _state != State::kReady) return;
  stopTime();
  _isPauseOpen = true;
  popup(kMiniGameQuitConfirmView, _data.pause ? _data.pause() : MiniGamePause{}, [this](const MiniGameLeave& answer) {
    _isPauseOpen = false;
    if (answer.leaves) leave();
  });
}

void MiniGameHost::leave() {
  // `kPaused` has to be allowed, since the pause popup's answer arrives in that state.
  if (_state != State::kPlaying && _state != State::kReady && _state != State::kPaused) return;
  showWord("");
  report();
}

void MiniGameHost::end() {
  // Stops `step` from advancing the play during the finale. It also makes a second call of `then`
  // harmless, because the first has moved on to `kReporting`.
  _state = State::kFinale;
  if (!_data.finale) return report();
  _data.finale(bind([this] {
    if (_state == State::kFinale) report();
  }));
}

void MiniGameHost::report() {
  _state = State::kReporting;
  _waits = 0;
  const auto answered = bind([this](const Value& answer) { reported(answer); });
  // A game's own request comes first. It has no callback for a failure, so `reported` has to deal
  // with that.
  if (_data.send) return _data.send(_play->report(), answered);
  const auto failed = bind([this] { goIdle(); });
  auto& games = get<MiniGameSystem>();
  if (!_data.pointId.empty())
    games.requestFinishMiniGame(_data.pointId, _play->report(), answered, failed);
  else if (games.getGameById(_data.game))
    games.requestClubGameFinish(_data.game, _play->report(), answered, failed);
  else
    games.requestActivityGameResult(_data.game, _play->report(), answered);
}

void MiniGameHost::reported(const Value& answer) {
  showWord("");
  if (!Service::succeeded(answer)) return goIdle();
  _state = State::kIdle;
  client().scene().popups().expectResult();
  // Whether the play was won comes from its own report, not from the server's answer.
  showCard(answer["data"], _play->report()["isWin"].boolean());
}

void MiniGameHost::showCard(const Value& result, bool isWin) {
  const auto state = presentMiniGame(world(), _data.game);
  _isCardOpen = true;
  popup(*_data.card,
        {.game = _data.game,
         .score = result["score"].asInt(),
         .bonus = result["bonus"].asInt(),
         .highscore = result["best"].asInt(state ? state->best : 0),
         .isHightScore = result["record"].boolean(),
         .isWin = isWin,
         .rewards = miniGameRewards(result["reward"]),
         .photo = _data.photo,
         .stars = _data.stars ? _data.stars() : std::vector<MiniGameStar>()},
        [this](const MiniGameAgain& answer) {
          // The flag stays set for the card that takes this one's place, so `isFree` doesn't
          // become true between the two.
          if (answer.replaced) return;
          _isCardOpen = false;
          answer.ignoreRefresh ? begin() : goIdle();
        });
}

void MiniGameHost::goIdle() {
  showWord("");
  _state = State::kIdle;
  _data.idle ? _data.idle() : leaveScreen();
}

/// Closes the game's screen, also below others: somebody may have invited the player while the result was on its way.
void MiniGameHost::leaveScreen() {
  // Returns right after closing, as the list of screens may have changed by then.
  for (std::size_t place = 1; auto* screen = client().scene().getViewAtIndex(place); ++place)
    if (&screen->view() == &view()) return screen->dismiss();
}

}  // namespace qel
