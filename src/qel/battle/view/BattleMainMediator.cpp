#include "qel/battle/view/BattleMainMediator.h"

#include <algorithm>

#include "common/Log.h"
#include "engine/Design.h"
#include "engine/Stage.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/core/ScriptRecords.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/view/BattleEndView.h"
#include "qel/battle/view/BattleTrainingLayer.h"
#include "qel/battle/view/GuideEffects.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/battle/view/Rehearsal.h"
#include "qel/gameplay/guide/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

// Milliseconds in which the teams run in.
constexpr double kEnterTime = 1000;
// Seconds in which the winners cheer, before the result shows.
constexpr float kEndTime = 2.4f;
// How much faster time goes by in which nobody does anything.
constexpr float kHaste = 6;

}  // namespace

// --- getting ready

void BattleMainMediator::enterWithData(const BattlePlay& play) {
  _play = play;
  _reminder = BattleOperationReminder(play.options.reminder);
  if (prepare()) return build();
  Log("battle").warn("There is no battle to show");
  after(0, [this] { leaveBattle(client(), _play.back); });
}

/// Finds or makes the battle if a link has only named it, and makes what plays it. False if there is none.
bool BattleMainMediator::prepare() {
  if (!_play.session && !_play.records && !_play.replay.empty()) {
    _play.records = get<LastBattle>().records;
  } else if (!_play.session && !_play.records) {
    _play.session = rehearse(world(), _play.point, _play.options);
  }
  if (!_play.session && !_play.records) return false;
  _director = !_play.session   ? std::make_unique<BattleDirector>(*_play.records)
              : _play.director ? _play.director(*_play.session)
                               : std::make_unique<BattleDirector>(_play.session->simulator());
  _interpreter = std::make_unique<BattleInterpreter>(_director->records());
  _clock = std::make_unique<BattleClock>(*_director);
  // Frame 0 tells the players and the size of the field.
  _interpreter->goTo(0);
  if (model().players.empty()) _interpreter->addPlayers();
  watch();
  if (model().players.empty()) return false;
  if (!model().player(_play.player)) _play.player = client().roleId();
  if (!model().player(_play.player)) _play.player = model().players.front().id;
  return true;
}

void BattleMainMediator::build() {
  buildStage();
  buildHand();
  buildSigns();
  // Records begin with the teams on the stage already.
  _ground->restore(model());
  for (const auto& role : _ground->roles()) role->enter(kEnterTime);
  // The first frame was read before the screen was built, so its events for the screen are carried out now.
  if (const Timeline* guides = _director->records().find(kBRGuideLine))
    for (const RecordedEvent& event : guides->events)
      if (event.frame() == 0 && !_lesson.apply(event, 0)) guide(event);
  refresh();
}

void BattleMainMediator::buildStage() {
  const GroundMapper mapper(model().fieldCapacity, own().side ? own().side : kBattleSideA);
  _ground = &view().make<BattleGroundLayer>(_play.options.place, mapper, _clock->tempo(), world().config());
  _ground->setName("ground").setAnchor({0, 0}).setZ(-20);
  _screen = &view().make<BattleScreenEffectLayer>(_clock->tempo());
  _screen->setName("effects").setAnchor({0, 0}).setZ(20);
  _bubbles = std::make_unique<BattleBubbles>(*_ground, [this](std::string_view key) { return text(key); });
  _show = std::make_unique<BattleShow>(client(), contextOfShow());
}

BattleShow::Context BattleMainMediator::contextOfShow() {
  return {.model = model(),
          .ground = *_ground,
          .screen = *_screen,
          .clock = *_clock,
          .bubbles = *_bubbles,
          .ownPlayer = _play.player,
          .energyPosition = [this](std::string_view player) -> std::optional<Vec2> {
            const Node& energy = player == _play.player ? _hand->op().energy() : child("rival");
            if (player.empty() || _lesson.isScript() || !energy.visible()) return {};
            return energy.worldBounds().center();
          },
          .noteRecipe =
              [this](int recipe, bool own, bool left) {
                if (isFirstSteps()) return;
                // The player's very first recipe is explained.
                if (own && byHand()) _prompter->sayOnce("Battle_Recipe_First", "BattleRecipesTold");
                _hud->noteRecipe(recipe, left, own && !passive());
                _hud->keepClear(_ground->numbers(), *_bubbles);
              }};
}

void BattleMainMediator::buildHand() {
  _hand = std::make_unique<BattleHand>(
      client(), view(),
      BattleHand::Context{_interpreter->model(), _play.session.get(), _play.player, *_ground, *_screen,
                          [this](BattleInput input) { return send(std::move(input)); }, [this] { return _auto; },
                          [this](std::string_view key) {
                            _prompter->noteStrayTap();
                            say(passive() ? whyPassive() : key);
                          },
                          [this](std::string_view what) { _prompter->markKnown(what); }});
  BattleOpLayer& op = _hand->op();
  op.markRecipes(!isFirstSteps());
  op.showBar(_play.options.bar);
  op.energy().addInitAnim();
  if (!passive() && !isLive())
    _pacing = std::make_unique<BattlePacing>(
        BattlePacing::Context{model(), _play.player, _play.session->simulator(), _lesson});
  keep(_ground->roleTapped().connect([this](const std::string& role) {
    if (passive()) return say(whyPassive());
    _hand->tapRole(role);
  }));
  keep(_ground->roleHeld().connect([this](const std::string& role) { _hand->explain(role); }));
}

void BattleMainMediator::buildSigns() {
  _prompter = std::make_unique<Prompter>(Prompter::Context{.battle = model(),
                                                           .player = _play.player,
                                                           .strings = world().strings(),
                                                           .isNewcomer = isFirstSteps(),
                                                           .explainsBar = !wantsGuide(client(), kBarPoint),
                                                           .isLive = isLive()},
                                         notesOf(client()));
  _training = &view().make<BattleTrainingLayer>(
      BattleTrainingLayer::Context{[this](std::string_view key) { return text(key); },
                                   [this](const LessonCue& cue) { return find(cue.fighter, cue.control); }});
  _training->setName("lesson").setAnchor({0, 0}).setZ(10);
  _hud = &bindWidget<BattleHud>(
      view(), {_play, *_clock, [this](std::string_view key, const Value& params) { say(key, params); }});
  onTap("buttons.btn_pause", &BattleMainMediator::onPause);
  onTap("buttons.btn_auto", &BattleMainMediator::onAuto);
  onTap("buttons.btn_skip", &BattleMainMediator::onSkip);
  onTap("turn.btn_done", &BattleMainMediator::onDone);
  // The fight pauses while the player uses another app.
  mapEvent(EVT_RESIGN_ACTIVE, [this](const auto&) {
    if (child("buttons.btn_pause").visible() && _pauses == 0 && !_auto && !passive()) onPause();
  });
  setClickEnv("battle.light", _hand->op().energy());
  setClickEnv("battle.rival_light", "rival");
  if (_play.options.autoPlay && !passive()) setAuto(true);
}

void BattleMainMediator::adjustLayout(const ViewFrame& frame) {
  QelAreaViewMediator::adjustLayout(frame);
  // The stage fills the whole screen, also behind a phone's camera. The controls keep clear of that.
  for (Node* layer : {static_cast<Node*>(_ground), static_cast<Node*>(_screen), static_cast<Node*>(_training)})
    if (layer) layer->setSize(frame.size()).setPosition(-frame.left, 0);
  // A higher screen shows more wall above the stage, and the controls stay at the lower edge.
  const float wall = std::max(0.0f, frame.height - kDesign.height);
  if (_ground) _ground->setSize({frame.size().width, frame.height + wall}).setPosition(-frame.left, -wall);
  if (_hand) _hand->setSize({frame.safe().width, frame.height});
}

void BattleMainMediator::didFinishLaunching() {
  if (!_ground) return;
  adjustLayout(client().scene().getFullScreenFrame());
  prelude(bind([this] { begin(); }));
}

void BattleMainMediator::begin() {
  // Waits until the curtains are open, because they would hide the first texts.
  if (client().stage().isCovered() && !isLive()) return after(0, [this] { begin(); });
  _step = Step::Fight;
  keep(client().stage().scheduler().every(0, [this](float seconds) { frame(seconds); }));
  const std::string title = _play.options.title.empty() ? rivalTitle() : _play.options.title;
  if (!title.empty()) _screen->announce(title);
  if (_play.opened) _play.opened(*this);
}

/// The name of a computer player may be the key of a text, such as "#H002_Name". Names of people are shown as they are.
std::string BattleMainMediator::nameOf(const BattlePlayerModel& player) const {
  const std::string name = player.prof["name"].text();
  return player.id == RobotData().id && name.starts_with('#') ? text(name.substr(1)) : name;
}

std::string BattleMainMediator::rivalTitle() const {
  for (const BattlePlayerModel& player : model().players)
    if (const std::string name = nameOf(player); player.id != _play.player && !name.empty())
      return text("Battle_Against", Value::map({{"name", name}}));
  return {};
}

// --- every frame

/// Reads each frame as soon as it was played, even if several are due, so that whoever pauses at an event finds the
/// battle as it was then.
void BattleMainMediator::watch() {
  _watching = _director->framePlayed.connect([this](int frame) {
    read(frame);
    // Something tapped is played in the first frame that allows it, even if several frames are due at once. Otherwise
    // the rival could be quicker.
    if (_pacing && _hand->waits()) {
      _hand->advance();
      read(frame);
    }
    if (waits()) _director->setPaused(true);
  });
}

void BattleMainMediator::read(int frame) {
  _interpreter->goTo(
      frame, [this](const Timeline& line, const RecordedEvent& event, bool known) { show(line, event, known); });
}

void BattleMainMediator::frame(float seconds) {
  passTime(seconds);
  _hand->tapQueue().askToInterrupt(_lesson.asksFor("BreakCombo"));
  _hand->advance();
  if (_lesson.wantsUniqueSkill() && _hand->tapQueue().hasDelayedUnique()) _hand->tapQueue().playDelayedUniques();
  if (_pacing) _pacing->advance(_pauses > 0);
  // Auto is introduced once all talk before the fight is over.
  const bool isReady = _pauses == 0 && model().phase >= BattleModel::Phase::Ready;
  if (isReady && _play.options.autoButton.isNew && !passive()) introduceAuto();
  if (_hand->reads()) _reminder.forget();
  _reminder.advance(seconds, !_auto && _pauses == 0 && !_hand->isBlocked() && !_hand->playable().empty());
  refresh(seconds);
  _hud->advance(seconds);
  afterEachFrame();
  // A record may break off before its end.
  if (model().phase == BattleModel::Phase::Over || _director->isOver()) endFight(kEndTime);
}

/// Plays the frames that are due. While the battle waits or is fast-forwarded, the figures move at normal speed.
void BattleMainMediator::passTime(float seconds) {
  // Reads what was recorded while the battle waited.
  read(_director->frame());
  const bool rests = waits(), isIdle = !rests && !_clock->isSlow() && _pacing && _pacing->isTimeUnused();
  _director->setPaused(_clock->paused() || rests);
  const double passed = _clock->advance(isIdle ? kHaste * seconds : seconds);
  const double shown = (rests || isIdle) && !_clock->paused() ? _clock->moveFiguresOnly(seconds) : passed;
  _ground->advance(shown, seconds);
  _show->advance();
  _bubbles->advance(shown);
  _interpreter->model().ahead = ahead();
}

void BattleMainMediator::show(const Timeline& line, const RecordedEvent& event, bool known) {
  _told(line, event);
  if (showOwn(line, event)) return;
  if (line.id == kBRGuideLine) {
    if (!_lesson.apply(event, model().time) && !guide(event)) _guided(event);
    const auto* end = event.as<record::EndExercise>();
    if (end && end->reason == "timeout") say("Battle_OperationTimeout");
    if (end && end->done) _prompter->removeText("Practice_Due_");
    if (const auto* wrong = event.as<record::WrongMove>()) say("Practice_Due_" + wrong->due);
    return;
  }
  _show->show(line, event, known);
  _prompter->follow(moment());
  explainEnd(event);
  // Says why the cards can't or needn't be tapped: this is a record, or Auto is still on from the last fight.
  if (event.name() == record::GoFighting::kName && (passive() || _auto))
    say(passive() ? whyPassive() : "Battle_AutomaticTips03");
  if (event.name() != record::Ready::kName) return;
  if (_play.ready) _play.ready(*this);
}

/// Says why a wave or the fight has ended, if not because all have fallen.
void BattleMainMediator::explainEnd(const RecordedEvent& event) {
  if (event.name() == record::Flee::kName && whyNotOpen(model(), own()) == WhyNot::NoFoes) say("Battle_RanOff");
  if (event.name() == record::Finish::kName && end().reason != "WIPE_OUT")
    say(textOfEnd(world().strings(), end().reason, !passive() && !end().won));
}

/// Pauses the fight while the Auto button comes in.
void BattleMainMediator::introduceAuto() {
  _play.options.autoButton.isNew = false;
  notesOf(client()).set(kAutoIntroduced, true);
  pause();
  child("buttons").setVisible(true);
  say("Unlock_Auto_Battle_Desc");
  _hud->introduceAuto(bind([this] { resume(); }));
}

bool BattleMainMediator::guide(const RecordedEvent& event) {
  return playGuideEffect({*this, *_clock, *_ground, *_screen, child("rival"), get<Audio>()}, event);
}

void BattleMainMediator::refresh(float seconds) {
  BattleOpLayer& op = _hand->op();
  _ground->refresh(model(), own().target);
  op.refresh(model(), own());
  _hud->refresh(model(), own(),
                {.showsTurn = !passive() && !_lesson.isScript() && _pauses == 0,
                 .isBlocked = _hand->isBlocked(),
                 .isDealing = op.isDealing(),
                 .hasDelayedUnique = !_hand->reads() && _hand->tapQueue().hasDelayedUnique(),
                 .waitsForPlayer = !_hand->reads() && waits(),
                 .goesOnIn = holdsOffer() ? _prompter->offerEndsIn() : 0,
                 .hasLesson = _lesson.teaches(),
                 .hasToWait = _lesson.asksToWait()});
  const std::vector<Node*> reminders = _reminder.isPointing() ? _hand->whatToTouch() : std::vector<Node*>();
  _training->refresh(_lesson, model(), _play.player, reminders);
  Prompter::Moment now = moment();
  now.isReminded = !reminders.empty();
  now.firstDelayed = _hand->tapQueue().firstDelayed();
  if (!_auto && own().combo.minimalLevel <= 1) now.hint = op.comboBar().hint();
  op.say(_prompter->now(seconds, now));
  _hud->keepClear(_ground->numbers(), *_bubbles);
  _screen->keepClear(_ground->numbers());
  op.keepClear(_ground->numbers());
}

/// The key of the text for a tap while the player can only watch.
std::string_view BattleMainMediator::whyPassive() const {
  if (!_lesson.isScript()) return "Battle_PlaysItself";
  if (!_hasAsked) return "Battle_WatchFirst";
  return _lesson.asksMore() ? "Battle_WatchThis" : "Battle_WatchLast";
}

Prompter::Moment BattleMainMediator::moment() const {
  using enum Prompter::PlayerState;
  using Stage = Prompter::StageState;
  return {.player = _lesson.isScript() && !_lesson.asksMore() ? IsAskedNoMore
                    : _lesson.isScript() && !_hasAsked        ? IsNotAskedYet
                    : !byHand()                               ? Watches
                    : _pacing && _pacing->hasPassed()         ? HasPassed
                    : _hand->isBlocked()                      ? IsBlocked
                                                              : Plays,
          .stage = _pauses > 0             ? Stage::IsPaused
                   : _hand->reads()        ? Stage::IsRead
                   : _director->isPaused() ? Stage::Waits
                                           : Stage::Plays};
}

// --- for stories, tutorials and lessons

void BattleMainMediator::pause(const Node* asked) {
  if (++_pauses > 1 || !_ground) return;
  setStageStopped(true);
  // A script pauses to ask the player for something, and only that looks playable.
  if (!_lesson.isScript()) return;
  _hasAsked = true;
  say("");
  _hand->op().setAsked(asked);
}

void BattleMainMediator::setStageStopped(bool stopped) {
  _clock->setPaused(stopped);
  _ground->setPaused(stopped);
  _screen->setStill(stopped);
  _ground->numbers().setVisible(!stopped);
  _bubbles->setHidden(stopped);
  // The buttons are hidden, because whatever speaks on top takes all taps.
  child("buttons").setVisible(!stopped);
}

void BattleMainMediator::resume() {
  if (_pauses == 0 || --_pauses > 0 || !_ground) return;
  setStageStopped(false);
  if (!_lesson.isScript()) return;
  // The player has done what the script asked for. The text keeps hasty players from tapping the next card at once.
  if (_hand->op().asked()) say("Battle_WatchThis");
  _hand->op().setAsked(nullptr);
}

void BattleMainMediator::setTouchEnabled(bool enabled) { _hand->setBlocked(!enabled); }

Node* BattleMainMediator::find(std::string_view fighter, std::string_view control) {
  if (!control.empty()) return _hand->op().control(fighter, control);
  BattleRoleObject* role = _ground->role(fighter);
  return role ? &role->figure() : nullptr;
}

// --- what the player does

Outcome BattleMainMediator::send(BattleInput input) {
  if (passive()) return refused("NotStarted");
  input.player = _play.player;
  const Outcome outcome = _play.session->simulator().input(input);
  // A tap that was refused is no move, so the reminder still comes.
  if (!outcome) return outcome;
  _reminder.forget();
  if (_pacing && input.op != BattleOp::kSwitchTarget) _pacing->played();
  return outcome;
}

/// The button of the turn's sign. Before it ends the turn, it plays the unique skills that wait for the cards.
void BattleMainMediator::onDone() {
  // The player doesn't interrupt the rival. Taps that wait for the player's turn go on waiting.
  if (_prompter->holdsOffer()) return _prompter->endOffer();
  if (_hand->tapQueue().hasDelayedUnique()) return _hand->tapQueue().playDelayedUniques();
  // In turn-based battles only a turn without a running combo can be finished. A running combo ends the turn by itself.
  if (!model().turn.empty() && !own().combo.running)
    send({.op = BattleOp::kFinishTurn});
  else if (_pacing)
    _pacing->pass();
}

void BattleMainMediator::onAuto() {
  if (!_hud->maySwitchAuto()) return;
  setAuto(!_auto);
  // The button means the opposite now, so it ignores the rest of a burst of taps.
  client().stage().protect(child("buttons.btn_auto"));
  say(_auto ? "Battle_AutomaticTips03" : "Battle_AutomaticTips02");
  if (_play.autoChanged) _play.autoChanged(_auto);
}

void BattleMainMediator::setAuto(bool on) {
  if (!send({.op = BattleOp::kAuto, .on = on})) return;
  _auto = on;
  _hand->forget();
  _hud->showAuto(on);
}

void BattleMainMediator::onPause() {
  if (_step != Step::Fight || !_hud->mayPause()) return;
  pause();
  const std::function<void()> goOn = bind([this] { resume(); });
  const std::function<void()> leaving = bind([this] { askToLeave(); });
  if (_play.paused) return _play.paused(goOn, leaving);
  // Leaving costs nothing if the player has won already.
  const std::string price = model().isWonBy(own()) ? "" : _play.options.leavingCosts;
  // A script itself says what to touch.
  const char* help = _lesson.isScript() ? ""
                     : passive()        ? "Battle_PauseWatched"
                     : _auto            ? "Battle_PauseAuto"
                                        : "Battle_PauseHelp";
  popup(kBattlePauseView, {_play.options.stars, _hud->newRecipes(), price, help},
        [=](const BattlePauseAnswer& answer) { answer == BattlePauseAnswer::Leave ? leaving() : goOn(); });
}

/// The battle is still paused here, and goes on if the player stays.
void BattleMainMediator::askToLeave() {
  const std::function<void(bool)> answered = bind([this](bool leaves) {
    resume();
    // After the last hit the player can't leave a won battle any more; only its last moments are missing.
    if (leaves && !model().isWonBy(own())) leave();
  });
  _play.leaving ? _play.leaving(answered) : answered(true);
}

void BattleMainMediator::leave() {
  if (_step != Step::Fight) return;
  if (!passive() && !send({.op = BattleOp::kLeave})) return;
  catchUp();
  endFight(0);
}

void BattleMainMediator::onSkip() {
  if (_step != Step::Fight || !_hud->maySkip()) return;
  // Auto plays the rest of the battle.
  if (!passive()) setAuto(true);
  catchUp();
  // A scripted battle has no winner, so nobody cheers.
  if (_lesson.isScript()) return endFight(0);
  _show->celebrateWinners();
}

// --- the end

void BattleMainMediator::catchUp() {
  _watching.disconnect();
  _director->skip();
  // One frame more than there are, because the player's last operation may be recorded in a frame that was read
  // already.
  const int last = std::max(_director->frame(), _director->records().totalFrames()) + 1;
  _interpreter->goTo(_director->isOver() ? last : _director->frame());
  _show->forget();
  _bubbles->clear();
  _screen->endAnnouncements();
  _ground->restore(model());
  refresh();
  watch();
}

void BattleMainMediator::endFight(float seconds) {
  if (std::exchange(_step, Step::Postlude) == Step::Postlude) return;
  _hand->forget();
  if (_play.session) {
    get<LastBattle>().remember(_play.session, model(), own());
    if (_play.decided) _play.decided(*_play.session);
  }
  after(seconds, [this] { postlude(end(), bind([this] { showEnd(); })); });
}

BattleEnd BattleMainMediator::end() const {
  return {model().end.result == own().side, model().end.result, model().end.reason};
}

void BattleMainMediator::showEnd() {
  if (_play.session) client().scene().popups().expectResult();
  if (_play.seen) return _play.seen(end());
  if (passive() && !_play.back.view.empty() && !_play.tellsWinner) return leaveBattle(client(), _play.back);
  BattleResultCard card{end().won, end().reason, {}, !passive(), _play.back.view.empty()};
  // The player has watched others, so the result names the winner.
  if (passive() && _play.player != client().roleId())
    for (const BattlePlayerModel& player : model().players)
      if (player.side == end().winner) card.winner = nameOf(player);
  if (_play.remark) card.hint = _play.remark();
  popup(kBattleResultView, card, [this](const BattleResultAnswer& answer) {
    if (answer == BattleResultAnswer::Leave) return leaveBattle(client(), _play.back);
    BattlePlay next = _play;
    if (answer == BattleResultAnswer::Again) {
      next.session = again(*_play.session, world());
    } else if (_play.session) {
      next.records = {_play.session, &_play.session->records()};
      next.session = nullptr;
    }
    switchView(kBattleView, next);
  });
}

}  // namespace qel
