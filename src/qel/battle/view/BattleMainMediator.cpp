#include "qel/battle/view/BattleMainMediator.h"

#include <algorithm>
#include <cmath>

#include "common/Log.h"
#include "common/Number.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/TapMemory.h"
#include "engine/widgets/Button.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/battle/core/ScriptRecords.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/view/BattleEndView.h"
#include "qel/battle/view/BattleRoleInfoWidget.h"
#include "qel/battle/view/BattleSkillInfoWidget.h"
#include "qel/battle/view/BattleTrainingLayer.h"
#include "qel/battle/view/GuideEffects.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/battle/view/Rehearsal.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

constexpr double kEnterTime = 1000;
// Seconds of bows
constexpr float kEndTime = 2.4f;
// What six heroes' cards need.
constexpr float kHandsWidth = 1136;
// Of the stage with its front.
constexpr float kStageHeight = 640;
// How much faster time goes by in which nobody does anything.
constexpr float kHaste = 6;
// Seconds after which whoever looks at the cards may wonder who waits for whom.
constexpr double kWonders = 2.5;
// With the role's id before them, the notes on this device of what has been told once.
constexpr const char *kPatienceTold = "BattlePatienceTold", *kRecipesTold = "BattleRecipesTold";

// Why a turn is over, the own one and the rival's. Only the rival leaves cards that could be played.
struct TurnOver {
  WhyNot why;
  const char *own, *theirs;
};
constexpr TurnOver kOver[] = {{WhyNot::Energy, "Battle_Over_Energy", "Battle_TheirsOver_Energy"},
                              {WhyNot::OnlyUniques, "Battle_Over_OnlyUniques", "Battle_TheirsOver_OnlyUniques"},
                              {WhyNot::Dizzy, "Battle_Over_Dizzy", "Battle_TheirsOver_Dizzy"},
                              {WhyNot::Played, "Battle_Over_Played", "Battle_TheirsOver_Played"},
                              {WhyNot::Nothing, nullptr, "Battle_TheirsOver_Light"}};
const TurnOver& overBecause(WhyNot why) { return *std::ranges::find(kOver, why, &TurnOver::why); }

const Log kLog("battle");

}  // namespace

// --- getting ready

void BattleMainMediator::enterWithData(const BattlePlay& play) {
  _play = play;
  _reminder = BattleOperationReminder(play.options.reminder);
  if (prepare()) return build();
  kLog.warn("There is no battle to show");
  after(0, [this] { leaveBattle(client(), _play.back); });
}

/// A link brings a name in place of a battle.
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
  const std::vector<double>& speeds = _play.options.speeds;
  const bool isAllowed = std::ranges::find(speeds, _play.options.speed) != speeds.end();
  _clock->setSpeed(isAllowed ? _play.options.speed : speeds.front());
  if (speeds.size() == 1) _play.options.speedButton.locked = text("Battle_OneSpeed");
  // The players and the size of the field.
  _interpreter->goTo(0);
  if (model().players.empty()) _interpreter->meetPlayers();
  watch();
  if (model().players.empty()) return false;
  if (!model().player(_play.player)) _play.player = client().roleId();
  if (!model().player(_play.player)) _play.player = model().players.front().id;
  return true;
}

/// One frame after another, however many are due: whoever stops the clock at an event finds the battle as it was then.
void BattleMainMediator::watch() {
  _watching = _director->framePlayed.connect([this](int frame) {
    read(frame);
    // However many frames are due, nobody is quicker than a card that was tapped.
    if (!passive() && !model().breaking && _hand->waits()) {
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

void BattleMainMediator::build() {
  const GroundMapper mapper(model().fieldCapacity, own().side ? own().side : kBattleSideA);
  const auto layer = [this](auto node, const char* name, int z) {
    auto& added = view().add(std::move(node), z);
    added.setName(name).setAnchor({0, 0});
    return &added;
  };
  _ground = layer(std::make_unique<BattleGroundLayer>(_play.options.place, mapper, _clock->tempo(), world().config()),
                  "ground", -20);
  _screen = layer(std::make_unique<BattleScreenEffectLayer>(_clock->tempo()), "effects", 20);
  _hand = std::make_unique<BattleHand>(
      client(),
      BattleHand::Table{model(), _interpreter->promised(), _play.player, *_ground, *_screen,
                        [this](BattleInput input) { return send(std::move(input)); },
                        [this](const std::string& role, const std::string& card) { explain(role, card); },
                        [this](std::string_view words) { say(passive() ? text("Battle_PlaysItself") : words); }});
  _op = layer(std::make_unique<BattleOpLayer>(_hand->listener()), "op", -10);
  _op->setPassive(passive());
  _op->markRecipes(!isFirstSteps());
  _op->showBar(_play.options.bar);
  _hand->setOpLayer(*_op);
  _op->energy().addInitAnim();
  const auto text = [this](std::string_view key) { return this->text(key); };
  const auto find = [this](const LessonCue& cue) { return this->find(cue.fighter, cue.control); };
  _closed = layer(std::make_unique<Node>(), "closed", -9);
  _closed->setVisible(false);
  onTap(*_closed, [this] { say(this->text(textOf(WhyNot::NotYet))); });
  _training = layer(std::make_unique<BattleTrainingLayer>(BattleTrainingLayer::Eyes{text, find}), "lesson", 10);
  _bubbles = std::make_unique<BattleBubbles>(*_ground, text);
  _show = std::make_unique<BattleShow>(stageOfShow());
  _hud = &bindWidget<BattleHud>(view());
  _hud->showConditions(_play.options.conditions);
  child("rival").setVisible(_play.options.rivalEnergy);
  keep(_ground->roleTapped().connect([this](const std::string& role) {
    if (passive()) return say(this->text("Battle_PlaysItself"));
    _hand->tapRole(role);
  }));
  keep(_ground->roleHeld().connect([this](const std::string& role) { showInfo(role); }));
  bindButtons();
  // Records begin with the teams on the stage already.
  _ground->restore(model());
  for (const auto& role : _ground->roles()) role->enter(kEnterTime);
  // Guides speak from the first frame on, which was read before anything stood here.
  if (const Timeline* guides = _director->records().find(kBRGuideLine))
    for (const RecordedEvent& event : guides->events)
      if (event.frame() == 0) guide(event);
  refresh();
}

void BattleMainMediator::bindButtons() {
  const BattleOptions& options = _play.options;
  child("buttons.btn_pause").setVisible(options.pauseButton.shown);
  child("buttons.btn_speed").setVisible(options.speedButton.shown);
  child("buttons.btn_auto").setVisible(options.autoButton.shown && !passive());
  child("buttons.btn_skip").setVisible(options.skipButton.shown || passive());
  child("buttons.btn_restart").setVisible(_play.restart != nullptr);
  child("buttons.btn_help").setVisible(_play.help != nullptr);
  const auto dim = [this](const char* name, const BattleButton& button) {
    if (!button.locked.empty()) child(name).setGray(true).setOpacity(150);
  };
  dim("buttons.btn_pause", options.pauseButton);
  dim("buttons.btn_speed", options.speedButton);
  dim("buttons.btn_auto", options.autoButton);
  dim("buttons.btn_skip", options.skipButton);
  _skipWait = options.skipButton.wait;
  onTap("buttons.btn_pause", [this] { onPause(); });
  onTap("buttons.btn_speed", [this] { onSpeed(); });
  onTap("buttons.btn_auto", [this] { onAuto(); });
  onTap("buttons.btn_skip", [this] { onSkip(); });
  onTap("buttons.btn_restart", [this] { _play.restart(); });
  onTap("buttons.btn_help", [this] { _play.help(); });
  view().child<Button>("turn.btn_done").setAlone(true);
  onTap("turn.btn_done", [this] {
    if (_hand->promises().holdsBack()) return _hand->promises().letGo();
    if (model().turn.empty())
      _done = true;
    else
      sendOp("FinishTurn");
  });
  // Nobody is beaten while looking elsewhere.
  mapEvent(EVT_RESIGN_ACTIVE, [this](const auto&) {
    if (child("buttons.btn_pause").visible() && _pauses == 0 && !_auto && !passive()) onPause();
  });
  setClickEnv("battle.light", _op->energy());
  setClickEnv("battle.rival_light", "rival");
  setText("buttons.btn_speed", "×" + numberText(_clock->speed()));
  if (options.autoPlay && !passive()) setAuto(true);
}

BattleShow::Stage BattleMainMediator::stageOfShow() {
  return {.model = model(),
          .ground = *_ground,
          .screen = *_screen,
          .clock = *_clock,
          .bubbles = *_bubbles,
          .ownPlayer = _play.player,
          .ready = text(passive() ? "Battle_PlaysItself" : "Battle_Ready"),
          .lantern = [this](std::string_view player) -> std::optional<Vec2> {
            const Node& lantern = player == _play.player ? _op->energy() : child("rival");
            if (player.empty() || _scripted || !lantern.visible()) return {};
            return lantern.worldBounds().center();
          },
          .play = [this](std::string_view sound) { get<Audio>().play(sound); },
          .text = [this](std::string_view key) { return text(key); },
          .config = world().config(),
          .noteRecipe =
              [this](int recipe, bool own, bool left) {
                if (isFirstSteps()) return;
                const bool isNew = own && isNewCombo(recipe);
                _hud->noteRecipe(recipe, left, isNew);
                keepSignsClear();
              }};
}

std::string BattleMainMediator::recipeText(int recipe) const {
  return text("Battle_Recipe",
              Value::map({{"costs", costsOf(recipe)}, {"name", text("Battle_Recipe_" + std::to_string(recipe))}}));
}

bool BattleMainMediator::isNewCombo(int recipe) {
  // Whoever sees the very first one learns what it was.
  if (byHand() && tellsFirst(kRecipesTold)) say(text("Battle_Recipe_First"));
  const Value& known = world().get<Player>().getCombo();
  return !passive() && known[comboEffectId(recipe)].integer() != Player::kComboKnown &&
         _newCombos.insert(recipe).second;
}

bool BattleMainMediator::tellsFirst(const char* thing) {
  const std::string note = client().roleId() + thing;
  if (client().storage().boolean(note)) return false;
  client().storage().set(note, true);
  return true;
}

void BattleMainMediator::adjustLayout(const ViewFrame& frame) {
  QelAreaViewMediator::adjustLayout(frame);
  // The stage reaches behind a phone's camera, hands stay clear of it.
  for (Node* layer : {static_cast<Node*>(_ground), static_cast<Node*>(_screen), static_cast<Node*>(_training)})
    if (layer) layer->setSize(frame.size()).setPosition(-frame.left, 0);
  // A higher screen shows more wall above the stage, and the hands stay at the foot.
  const float wall = std::max(0.0f, frame.height - kStageHeight);
  if (_ground) _ground->setSize({frame.size().width, frame.height + wall}).setPosition(-frame.left, -wall);
  if (!_op) return;
  const float width = frame.safe().width, scale = std::min(1.0f, width / kHandsWidth);
  _op->setSize({width / scale, frame.height}).setScale(scale);
  _closed->setSize({width, RolePlusWidget::kHeight});
}

void BattleMainMediator::didFinishLaunching() {
  if (!_director) return;
  adjustLayout(client().scene().getFullScreenFrame());
  prelude(bind([this] {
    _running = true;
    keep(client().stage().scheduler().every(0, [this](float seconds) { frame(seconds); }));
    const std::string title = _play.options.title.empty() ? rivalTitle() : _play.options.title;
    if (!title.empty()) _screen->announce(title, 1.2f);
    if (_play.opened) _play.opened(*this);
  }));
}

/// "#H002_Name": a rival of ours has a text for a name. Of people it is just how they call themselves.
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

void BattleMainMediator::frame(float seconds) {
  // What was played while everybody waited
  read(_director->frame());
  const bool rests = waits(), isIdle = !rests && goesByUnused();
  _director->setPaused(_clock->paused() || rests);
  const double passed = _clock->advance(isIdle ? kHaste * seconds : seconds);
  const double shown = (rests && isQuiet()) || (isIdle && !_clock->paused()) ? _clock->breathe(seconds) : passed;
  _ground->advance(shown, seconds);
  _show->advance();
  _bubbles->advance(shown);
  _interpreter->setAhead(ahead());
  _hand->advance();
  // Whoever else speaks meanwhile may stand before it.
  // Nor does anybody read while a new wave enters.
  if (_pauses == 0 && !model().reinforcing && _noteLeft > 0 && (_noteLeft -= seconds) <= 0) _read.insert(_note);
  _rests = rests && _pauses == 0 && !reads() ? _rests + seconds : 0;
  const bool isFull = own().energy(model().time) >= own().energyCapacity && !own().combo.running && !teaches();
  _full = isFull && _pauses == 0 && whyNotOpen(model(), own()) == WhyNot::Nothing ? _full + seconds : 0;
  if (_pauses == 0 && std::exchange(_autoIsNew, false)) introduceAuto();
  if (reads()) _reminder.forget();
  _reminder.advance(seconds, !_auto && _pauses == 0 && _op->touchable() && !_hand->playable().empty());
  explainSilence();
  explainHands();
  // The rival has the turn that was left to it.
  _done &= !model().comboPlayer() || model().comboPlayer() == &own();
  refresh();
  refreshSkip(seconds);
  advanceOwn(passed);
  // A record may break off before its end.
  if (model().phase == BattleModel::Phase::Over || _director->isOver()) over(kEndTime);
}

bool BattleMainMediator::reads() const { return _op->isCardHeld() || (_info && _info->isVisible()); }

/// While somebody reads. Where scenes can't be interrupted, also in the last moment before a turn would end that can go
/// on, or the rival would begin. People at the other end of a line never wait.
bool BattleMainMediator::waits() const {
  if (passive() || _play.director) return false;
  if (reads()) return true;
  if (_auto || _scripted || _done || model().breaking || !_op->touchable() || _hand->waits()) return false;
  const BattlePlayerModel::Combo& scene = own().combo;
  // A lesson is about the bar, and ends with its scene.
  if ((scene.running && teaches()) || whyNoMore(model(), own()) != WhyNot::Nothing) return false;
  // With a full lantern only the rival would gain by more time.
  if (!scene.running) return _full > kWonders || _play.session->simulator().isAboutToBeTaken();
  return model().time > scene.barStart + rules::kGoodTo && isQuiet();
}

/// The rival has nothing left to play in this turn, or a skill goes on though all it could hit have fallen.
bool BattleMainMediator::goesByUnused() const {
  if (passive() || _play.director || _clock->isSlow()) return false;
  const bool strikesNobody = whyNotNow(model()) == WhyNot::Nothing && whyNotOpen(model(), own()) == WhyNot::NoFoes;
  return strikesNobody || _play.session->simulator().isWordUnused();
}

void BattleMainMediator::say(std::string_view words) {
  constexpr double kGlance = 1, kReading = 0.05;
  _note = words;
  _noteLeft = words.empty() ? 0 : kGlance + kReading * static_cast<double>(utf8Length(words));
}

/// What was true a moment ago and isn't any more.
bool BattleMainMediator::isNotePast() const {
  const bool isAboutCards = _note == text("Battle_CardsFirst") || _note == text("Battle_TimingHint");
  if (isAboutCards) return !hasCardToPlay(model(), own());
  if (_note == text("Battle_ComesNext")) return whyNotOpen(model(), own()) != WhyNot::Nothing;
  const auto isReason = [this](const char* TurnOver::*of) {
    return std::ranges::any_of(kOver, [&](const TurnOver& over) { return over.*of && _note == text(over.*of); });
  };
  if (isReason(&TurnOver::theirs)) return model().comboPlayer() != nullptr;
  // Another turn has begun.
  if (_note == text(textOf(WhyNot::OnlyUniques)))
    return !own().combo.running && whyNotOpen(model(), own()) == WhyNot::Nothing;
  const bool isOfTheirTurn = _note == text(textOf(WhyNot::TheirScene)) || isReason(&TurnOver::own);
  return isOfTheirTurn && whyNotOpen(model(), own()) == WhyNot::Nothing;
}

std::string BattleMainMediator::wordsNow(bool reminds) const {
  if (_noteLeft > 0) return _note;
  if (_scripted && !_asked && model().phase == BattleModel::Phase::Fighting) return text("Battle_WatchFirst");
  const bool rests = _director->isPaused() && !_clock->paused() && !reads();
  if (const std::string kept = byHand() ? _hand->promises().whenKeptComes() : ""; !kept.empty()) return kept;
  if (reminds) return text(rests ? "Battle_ReminderWaits" : "Battle_Reminder");
  if (!byHand()) return {};
  if (const std::string lesson = model().breaking ? "" : lessonNow(); !lesson.empty()) return lesson;
  if (const std::string how = _hand->howToInterrupt(); !how.empty()) return how;
  const auto isStiff = [this](const BattleRoleModel& role) {
    return role.owner == _play.player && role.standing() && role.has(Status::Numbed);
  };
  const bool opens = !own().combo.running && whyNotOpen(model(), own()) == WhyNot::Nothing;
  if (opens && !model().breaking && whyNoCardFollowed(model(), own()) == WhyNot::Dizzy) return text("Battle_NobodyCan");
  if (opens && std::ranges::any_of(model().roles(), isStiff)) return text("Battle_Stiff");
  return _rests > kWonders ? text("Battle_Waits") : "";
}

void BattleMainMediator::show(const Timeline& line, const RecordedEvent& event, bool known) {
  _told(line, event);
  if (showOwn(line, event)) return;
  if (line.id == kBRGuideLine) {
    if (!_lesson.apply(event, model().time) && !guide(event)) _guided(event);
    const auto* end = event.as<record::EndExercise>();
    // A cross says enough, unless the right card came at the wrong moment.
    if (end && end->reason == "timeout") say(text("Battle_OperationTimeout"));
    if (end && end->reason == "gold") say(text("Battle_NotOnGold"));
    return;
  }
  if (!_show->show(line, event) && !known && _unknown.insert(std::string(event.name())).second)
    kLog.warn("Nobody knows the event {} of a battle", event.name());
  if (byHand() && !model().breaking) explainTurn(line, event);
  if (event.name() != record::Ready::kName) return;
  // Once everybody has said what they say before it.
  _autoIsNew = _play.options.autoButton.isNew && !passive();
  if (_play.ready) _play.ready(*this);
}

/// The own one once the rival takes it: until then it may come back.
void BattleMainMediator::explainTurn(const Timeline& line, const RecordedEvent& event) {
  const bool isOwn = line.id == _play.player;
  if (event.name() == record::EndCombo::kName && !isOwn)
    explainTheirs(whyNoCardFollowed(model(), *model().player(line.id)));
  // A new wave says itself that it begins, and whoever taps "Done" knows why.
  if (event.name() == record::EndCombo::kName && isOwn)
    _whyOver =
        _done || whyNotOpen(model(), own()) == WhyNot::NoFoes ? WhyNot::Nothing : whyNoCardFollowed(model(), own());
  if (model().reinforcing) _whyOver = WhyNot::Nothing;
  if (event.name() != record::BeginCombo::kName) return;
  WhyNot why = std::exchange(_whyOver, WhyNot::Nothing);
  if (isOwn) return;
  // They play once more where nobody could.
  if (model().lastCombo == line.id && whyNoCardFollowed(model(), own()) == WhyNot::Dizzy) why = WhyNot::Dizzy;
  if (why != WhyNot::Nothing) say(text(overBecause(why).own));
}

/// Unless nobody can play now, a lesson tells it in its own words, or what their last blow has brought is still to be
/// read.
void BattleMainMediator::explainTheirs(WhyNot why) {
  const bool isReading = _noteLeft > 0 && !isNotePast() && !_read.contains(_note);
  if (isReading || !_op->touchable() || !model().turn.empty() || whyNoMore(model(), own()) != WhyNot::Nothing) return;
  say(text(overBecause(why).theirs));
}

void BattleMainMediator::explainSilence() {
  const bool couldAnswer = std::exchange(_mayAnswer, whyNotOpen(model(), own()) == WhyNot::TheirAnswer);
  if (!couldAnswer || _mayAnswer || !byHand() || _done || model().breaking || model().comboPlayer()) return;
  for (const BattlePlayerModel& player : model().players) {
    if (&player == &own()) continue;
    const WhyNot why = whyNoCardFollowed(model(), player);
    // That was so in their last turn.
    explainTheirs(why == WhyNot::OnlyUniques ? WhyNot::Nothing : why);
  }
}

void BattleMainMediator::explainHands() {
  int cards = 0;
  for (const BattleRoleModel& role : model().roles())
    if (role.owner == _play.player && role.standing()) cards = std::max(cards, role.windows);
  const int before = std::exchange(_cardsEach, std::max(cards, _cardsEach));
  if (byHand() && before > 0 && before < cards) _news = text("Battle_MoreCards", Value::map({{"num", cards}}));
  // Whose turn it is comes first.
  if (_noteLeft <= 0 && !_news.empty()) say(std::exchange(_news, {}));
}

/// The fight waits while its button comes in.
void BattleMainMediator::introduceAuto() {
  client().storage().set(client().roleId() + kAutoIntroduced, true);
  pause();
  say(text("Unlock_Auto_Battle_Desc"));
  child("buttons.btn_auto")
      .setScale(0)
      .run(sequence({scaleTo(0.35f, 1.15f).eased(Ease::outBack), delay(0.7f), scaleTo(0.25f, 1).eased(Ease::sine),
                     call(bind([this] { resume(); }))}));
}

bool BattleMainMediator::guide(const RecordedEvent& event) {
  if (event.name() == "Prologue") return _scripted = true;
  _prompted = event.name() == record::StartGuide::kName;
  return playGuideEffect({.battle = *this,
                          .clock = *_clock,
                          .ground = *_ground,
                          .screen = *_screen,
                          .rival = child("rival"),
                          .audio = get<Audio>()},
                         event);
}

void BattleMainMediator::refresh() {
  _ground->refresh(model(), own().target);
  _op->refresh(model(), own());
  // Later turns can be left to the rival at once, to save light. At the very beginning both lanterns fill anyway.
  const bool hasBegun = own().combo.running || !model().lastCombo.empty();
  const bool holdsBack = _hand->promises().holdsBack() && whyNotOpen(model(), own()) == WhyNot::Nothing;
  const bool mayStop = !reads() && (holdsBack || (hasBegun && waits()));
  _hud->refresh(model(), own(), !passive() && !_auto && !_scripted && _pauses == 0, !_op->touchable(), mayStop);
  const std::vector<Node*> reminders = whatToTouch();
  _training->refresh(_lesson, model(), _play.player, reminders);
  if (isNotePast()) _noteLeft = 0;
  const bool begins = byHand() && _pauses == 0 && _op->touchable() && !model().breaking && model().lastCombo.empty() &&
                      whyNoMore(model(), own()) == WhyNot::Nothing;
  if (begins && isFirstSteps() && tellsFirst(kPatienceTold)) say(text("Battle_NoHurry"));
  std::string words = wordsNow(!reminders.empty());
  // It holds for every fight, so whoever plays on at once still reads it to the end.
  if (words == text("Battle_CardsFirst") && _noteLeft <= 0) say(words);
  // Likewise what gold is for, until it is known.
  if (const std::string hint{_op->comboBar().hint()}; words.empty() && !hint.empty() && !_read.contains(hint)) {
    say(hint);
    words = hint;
  }
  // Nobody reads two things at once.
  _op->say(_pauses > 0 ? "" : words);
  keepSignsClear();
  // A lesson takes the place of the clock and the teams' bars.
  child("teams").setVisible(!teaches());
  if (!teaches()) return;
  child("clock").setVisible(false);
  constexpr float kBelowNotes = 116;
  child("turn").setPosition(view().size().width / 2, view().size().height - kBelowNotes);
}

void BattleMainMediator::keepSignsClear() {
  BattleNumbers& numbers = _ground->numbers();
  float lowest = view().size().height;
  for (const char* name : {"combo", "recipe_own", "recipe_theirs"}) {
    const Node* sign = view().find(name);
    if (!sign || !sign->visible()) continue;
    // In full size, though it may just be unrolling.
    const Size size = sign->size();
    const Vec2 at = sign->position() - Vec2{sign->anchor().x * size.width, sign->anchor().y * size.height};
    const Vec2 foot = numbers.fromWorld(view().toWorld(at));
    lowest = std::min(lowest, at.y);
    const Vec2 top = numbers.fromWorld(view().toWorld(at + Vec2{size.width, size.height}));
    numbers.keepOff({foot.x, foot.y, top.x - foot.x, top.y - foot.y});
  }
  _bubbles->keepBelow(view().toWorld({0, lowest}).y);
}

std::vector<Node*> BattleMainMediator::whatToTouch() {
  if (!_reminder.points()) return {};
  const auto cards = _hand->playable();
  if (cards.empty()) return {};
  const BattleRoleModel* nearest = nullptr;
  for (const BattleRoleModel& role : model().roles())
    if (role.owner != _play.player && role.standing() && (!nearest || role.cell < nearest->cell)) nearest = &role;
  std::vector<Node*> things{find(cards.front().first, cards.front().second)};
  // There is room for words above it.
  if (nearest) things.insert(things.begin(), find(nearest->id, {}));
  std::erase(things, nullptr);
  return things;
}

void BattleMainMediator::showInfo(const std::string& id) {
  const BattleRoleModel* role = model().role(id);
  BattleRoleObject* fighter = _ground->role(id);
  if (!role || !fighter) {
    if (_info) _info->setVisible(false);
    return;
  }
  if (!_info) _info = &addWidget<BattleRoleInfoWidget>(view());
  _info->setVisible(true);
  _info->show(*role, model().time);
  placeTip(_info->view(), _ground->effects().toWorld(fighter->middle()), {fighter->isLeft() ? 1.0f : -1.0f, 0});
}

void BattleMainMediator::explain(const std::string& role, const std::string& id) {
  if (id.empty()) {
    if (_skillInfo) _skillInfo->setVisible(false);
    return showInfo({});
  }
  const BattleRoleModel* actor = model().role(role);
  const BattleRoleModel::Card* card = actor ? actor->card(id) : nullptr;
  // A record doesn't tell what a Showpiece is before it is played.
  const Unit* unit = card || !_play.session ? nullptr : _play.session->simulator().battle().findUnit(role);
  const SkillData* showpiece = unit ? unit->skill(SkillKind::Unique) : nullptr;
  // Whoever can't play is asked why.
  const bool isStopped =
      actor && (actor->has(Status::Dazed) || actor->has(Status::Frozen) || (!card && actor->has(Status::Silent)));
  if (isStopped || (!card && !showpiece)) return showInfo(role);
  if (!_skillInfo) _skillInfo = &addWidget<BattleSkillInfoWidget>(view());
  card ? _skillInfo->show(card->skill, card->level) : _skillInfo->show(showpiece->proto, showpiece->level);
  placeTip(_skillInfo->view(), _op->panel(role)->cardPlace(id), {0, 1});
}

/// Its card goes beside what it speaks of, and stays inside the screen.
void BattleMainMediator::placeTip(Node& tip, Vec2 thing, Vec2 side) {
  constexpr float kAway = 56, kEdge = 12;
  tip.setZ(30).setTouchable(false);
  // A new one has no size yet.
  qel::adjustLayout(view());
  Node& card = tip.child("main");
  const Size half{card.size().width / 2, card.size().height / 2}, screen = view().size();
  const Vec2 at = view().fromWorld(thing) + Vec2{side.x * (kAway + half.width), side.y * (kAway + half.height)};
  card.setPosition(std::clamp(at.x, half.width + kEdge, screen.width - half.width - kEdge),
                   std::clamp(at.y, half.height + kEdge, screen.height - half.height - kEdge));
}

bool BattleMainMediator::isQuiet() const { return std::ranges::none_of(model().roles(), &BattleRoleModel::works); }

/// Newcomers tap the Showpiece first, for it shines, and can't play their cards any more.
std::string BattleMainMediator::lessonNow() const {
  if (!model().promised.empty() || whyNotOpen(model(), own()) != WhyNot::Nothing) return {};
  const auto star = std::ranges::find_if(model().roles(), [&](const BattleRoleModel& role) {
    return role.owner == _play.player && comes(whyNotUnique(model(), own(), role));
  });
  if (star == model().roles().end()) return {};
  if (hasCardToPlay(model(), own())) {
    const std::string order = text("Battle_CardsFirst");
    return _read.contains(order) ? "" : order;
  }
  // Whoever still strikes may bring light or a card.
  const bool works = std::ranges::any_of(
      model().roles(), [&](const BattleRoleModel& role) { return role.owner == _play.player && role.works > 0; });
  if (!own().combo.running || works) return {};
  const char* why = own().combo.minimalLevel > 1 ? "Battle_NextShowpiece" : "Battle_TapShowpiece";
  return text(why, Value::map({{"name", text(star->name)}}));
}

// --- for stories, tutorials and lessons

void BattleMainMediator::pause(const Node* asked) {
  if (++_pauses > 1 || !_clock) return;
  _clock->setPaused(true);
  _ground->setPaused(true);
  _screen->setPaused(true);
  hush(true);
  // Who is asked for something has to do that first.
  if (!_scripted) return;
  _asked = true;
  _noteLeft = 0;
  _op->setAsked(asked);
  child("buttons.btn_skip").setVisible(false);
}

void BattleMainMediator::hush(bool hushed) {
  _ground->numbers().setVisible(!hushed);
  _bubbles->hush(hushed);
}

void BattleMainMediator::resume() {
  if (_pauses == 0 || --_pauses > 0 || !_clock) return;
  _clock->setPaused(false);
  _ground->setPaused(false);
  _screen->setPaused(false);
  hush(false);
  if (!_scripted) return;
  _op->setAsked(nullptr);
  child("buttons.btn_skip").setVisible(true);
  // Hasty hands would tap the next card at once.
  if (std::exchange(_prompted, false)) say(text("Battle_WatchThis"));
}

bool BattleMainMediator::playsItself() const { return _auto; }

void BattleMainMediator::setTouchEnabled(bool enabled) {
  _ground->setTouchable(enabled);
  _op->setTouchable(enabled);
  _closed->setVisible(!enabled && !passive());
  // Nor do cards look as if they could be played.
  _op->setPassive(passive() || !enabled);
}

Node* BattleMainMediator::find(std::string_view fighter, std::string_view control) {
  if (!control.empty()) return _op->control(fighter, control);
  BattleRoleObject* role = _ground->role(fighter);
  return role ? &role->figure() : nullptr;
}

// --- what the player does

Outcome BattleMainMediator::send(BattleInput input) {
  if (passive()) return refused("NotStarted");
  input.player = _play.player;
  const Outcome outcome = _play.session->simulator().input(input);
  // Whoever taps what can't be played has not played yet.
  if (!outcome) return outcome;
  _reminder.forget();
  _done &= input.op == "SwitchTarget";
  return outcome;
}

Outcome BattleMainMediator::sendOp(const char* op) {
  BattleInput input;
  input.op = op;
  return send(std::move(input));
}

void BattleMainMediator::onSpeed() {
  if (!_play.options.speedButton.locked.empty()) return say(_play.options.speedButton.locked);
  const std::vector<double>& speeds = _play.options.speeds;
  const auto faster = std::upper_bound(speeds.begin(), speeds.end(), _clock->speed());
  const double next = faster == speeds.end() ? speeds.front() : *faster;
  _clock->setSpeed(next);
  setText("buttons.btn_speed", "×" + numberText(next));
  const double after = next == speeds.back() ? speeds.front() : *std::ranges::upper_bound(speeds, next);
  say(text("Battle_SpeedNow", Value::map({{"speed", next}, {"next", after}})));
  if (_play.speedChanged) _play.speedChanged(next);
}

void BattleMainMediator::onAuto() {
  if (!_play.options.autoButton.locked.empty()) return say(_play.options.autoButton.locked);
  setAuto(!_auto);
  say(text(_auto ? "Battle_AutomaticTips03" : "Battle_AutomaticTips02"));
  if (_play.autoChanged) _play.autoChanged(_auto);
}

void BattleMainMediator::setAuto(bool on) {
  BattleInput input;
  input.op = "Auto";
  input.on = on;
  if (!send(input)) return;
  _auto = on;
  _hand->forget();
  _hand->teachTiming(!on);
  view().child<Button>("buttons.btn_auto").setRank(on ? Button::Rank::Main : Button::Rank::Quiet);
}

void BattleMainMediator::onPause() {
  if (!_running || _over) return;
  if (!_play.options.pauseButton.locked.empty()) return say(_play.options.pauseButton.locked);
  pause();
  const std::function<void()> goOn = bind([this] { resume(); });
  const std::function<void()> leaving = bind([this] { askToLeave(); });
  if (_play.paused) return _play.paused(goOn, leaving);
  std::vector<std::string> recipes;
  for (const int recipe : _newCombos) recipes.push_back(recipeText(recipe));
  popup(kBattlePauseView, {_play.options.stars, recipes},
        [=](const BattlePauseAnswer& answer) { answer == BattlePauseAnswer::Leave ? leaving() : goOn(); });
}

/// The battle still stands; it goes on when the player stays.
void BattleMainMediator::askToLeave() {
  const std::function<void(bool)> answered = bind([this](bool leaves) {
    resume();
    if (leaves) leave();
  });
  _play.leaving ? _play.leaving(answered) : answered(true);
}

void BattleMainMediator::leave() {
  if (!_running || _over) return;
  if (!passive() && !sendOp("Leave")) return;
  catchUp();
  over(0);
}

void BattleMainMediator::refreshSkip(float seconds) {
  if (_skipWait <= 0) return;
  _skipWait -= seconds;
  const double left = std::ceil(std::max(0.0, _skipWait));
  setText("buttons.btn_skip", text("Battle_Skip") + (left > 0 ? " " + numberText(left) : ""));
}

void BattleMainMediator::onSkip() {
  if (!_running || _over) return;
  const BattleButton& button = _play.options.skipButton;
  if (!button.locked.empty()) return say(button.locked);
  if (_skipWait > 0) return say(text(button.waitTips, Value::map({{"time", std::ceil(_skipWait)}})));
  // Somebody has to play the rest.
  if (!passive()) setAuto(true);
  catchUp();
  // Nobody has won it, and what its last picture means is told before.
  if (_scripted) return over(0);
  _show->bow();
}

// --- the end

void BattleMainMediator::catchUp() {
  _watching.disconnect();
  _director->skip();
  // What a player did last stands in a frame that was shown already.
  const int last = std::max(_director->frame(), _director->records().totalFrames()) + 1;
  _interpreter->goTo(_director->isOver() ? last : _director->frame());
  _show->forget();
  _bubbles->clear();
  _ground->restore(model());
  refresh();
  watch();
}

void BattleMainMediator::over(float lastPicture) {
  if (std::exchange(_over, true)) return;
  _hand->forget();
  if (_play.session) {
    get<LastBattle>().records = {_play.session, &_play.session->records()};
    get<LastBattle>().winners.clear();
    for (const BattleRoleModel& role : model().roles())
      if (end().won && role.owner == own().id && role.hp > 0) get<LastBattle>().winners.push_back(role.figure);
    if (_play.decided) _play.decided(*_play.session);
  }
  after(lastPicture, [this] { postlude(end(), bind([this] { showEnd(); })); });
}

BattleEnd BattleMainMediator::end() const {
  return {model().end.result == own().side, model().end.result, model().end.reason};
}

void BattleMainMediator::showEnd() {
  // Nobody minds a victory that went by at a tap.
  if (_play.session && !end().won) TapMemory::of(client().stage()).playEnds();
  if (_play.seen) return _play.seen(end());
  if (passive() && !_play.back.view.empty()) return leaveBattle(client(), _play.back);
  BattleResultCard card{end().won, end().reason, {}, !passive()};
  // Others fought: nobody here has won or lost.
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
