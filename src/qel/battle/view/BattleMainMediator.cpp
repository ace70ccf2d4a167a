#include "qel/battle/view/BattleMainMediator.h"

#include <algorithm>
#include <cmath>

#include "common/Json.h"
#include "common/Log.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/view/BattleEndView.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/Rehearsal.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

constexpr const char* kLastBattle = "battle.last";
constexpr double kFastest = 3;
constexpr double kPatience = 700;  // milliseconds in which a tap that came too soon still counts
constexpr float kEndTime = 2.4f;   // seconds of bows
constexpr double kUrgent = 10000;

const Log kLog("battle");

std::string clockText(double milliseconds) {
  const int seconds = static_cast<int>(std::ceil(milliseconds / 1000));
  const std::string rest = std::to_string(seconds % 60);
  return std::to_string(seconds / 60) + ":" + (rest.size() < 2 ? "0" : "") + rest;
}

}  // namespace

// --- getting ready

void BattleMainMediator::enterWithData(const BattlePlay& play) {
  _play = play;
  if (!prepare()) {
    kLog.warn("There is no battle to show");
    after(0, [this] { leaveBattle(client()); });
    return;
  }
  build();
}

/// A link brings a name in place of a battle.
bool BattleMainMediator::prepare() {
  if (!_play.session && !_play.records) {
    if (!_play.replay.empty()) {
      auto records = std::make_shared<BattleRecorder>();
      if (records->restoreRecords(parseJson(client().storage().text(kLastBattle)).value)) _play.records = records;
    } else {
      _play.session = rehearse(world(), _play.point, _play.options);
    }
  }
  if (!_play.session && !_play.records) return false;
  _director = _play.session ? std::make_unique<BattleDirector>(_play.session->simulator())
                            : std::make_unique<BattleDirector>(*_play.records);
  _interpreter = std::make_unique<BattleInterpreter>(_director->records());
  _clock = std::make_unique<BattleClock>(*_director);
  _clock->setSpeed(std::clamp(_play.options.speed, 1.0, kFastest));
  _interpreter->goTo(0);  // the players and the size of the field
  if (_interpreter->model().players.empty()) return false;
  if (!_interpreter->model().player(_play.player)) _play.player = _interpreter->model().players.front().id;
  return true;
}

void BattleMainMediator::build() {
  const GroundMapper mapper(model().fieldCapacity, own().side ? own().side : kBattleSideA);
  _ground = &view().add(std::make_unique<BattleGroundLayer>(_play.options.place, mapper, _clock->tempo()), -20);
  _ground->setName("ground").setAnchor({0, 0});
  _op = &view().add(std::make_unique<BattleOpLayer>(listener()), -10);
  _op->setName("op").setAnchor({0, 0});
  _op->setPassive(passive());
  _screen = &view().add(std::make_unique<BattleScreenEffectLayer>(_clock->tempo()), 20);
  _screen->setAnchor({0, 0});
  _show = std::make_unique<BattleShow>(stageOfShow());
  keep(_ground->roleTapped().connect([this](const std::string& role) { tapRole(role); }));

  const BattleOptions& options = _play.options;
  child("buttons.btn_pause").setVisible(options.pauseButton.shown);
  child("buttons.btn_speed").setVisible(options.speedButton.shown);
  child("buttons.btn_auto").setVisible(options.autoButton.shown && !passive());
  child("buttons.btn_skip").setVisible(options.skipButton.shown || passive());
  child("rival").setVisible(options.rivalEnergy);
  child("combo").setVisible(false);
  onTap("buttons.btn_pause", [this] { onPause(); });
  onTap("buttons.btn_speed", [this] { onSpeed(); });
  onTap("buttons.btn_auto", [this] { onAuto(); });
  onTap("buttons.btn_skip", [this] { onSkip(); });
  setText("buttons.btn_speed", "×" + numberText(_clock->speed()));
  if (options.autoPlay && !passive()) setAuto(true);
  _interpreter->goTo(_director->frame(),
                     [this](const Timeline& line, const RecordedEvent& event, bool) { _show->show(line, event); });
  refresh();
}

BattleShow::Stage BattleMainMediator::stageOfShow() {
  const auto skill = [this](std::string_view id) -> const Value& {
    return world().config().getRecordById("Skill", id);
  };
  return {.model = model(),
          .ground = *_ground,
          .screen = *_screen,
          .clock = *_clock,
          .ownPlayer = _play.player,
          .play = [this](std::string_view sound) { get<Audio>().play(sound); },
          .text = [this](std::string_view key) { return text(key); },
          .skillName = [this, skill](std::string_view id) { return text(skill(id)["Name"].text()); },
          .skillCost = [skill](std::string_view id) { return static_cast<int>(skill(id)["Cost"].integer()); },
          .speak = [](BattleRoleObject&, const record::Speak&) {},
          .emote = [](BattleRoleObject&, const record::Emote&) {}};
}

void BattleMainMediator::adjustLayout(const ViewFrame& frame) {
  QelAreaViewMediator::adjustLayout(frame);
  for (Node* layer : {static_cast<Node*>(_ground), static_cast<Node*>(_op), static_cast<Node*>(_screen)}) {
    if (!layer) continue;
    layer->setSize(frame.size());
    layer->setPosition(0, 0);
  }
}

void BattleMainMediator::didFinishLaunching() {
  if (!_director) return;
  adjustLayout(client().scene().getFullScreenFrame());
  _running = true;
  keep(client().stage().scheduler().every(0, [this](float seconds) { frame(seconds); }));
  if (!_play.options.title.empty()) _screen->announce(_play.options.title, 1.2f);
}

void BattleMainMediator::resumeWithData(const Payload&) {
  if (_clock) _clock->setPaused(false);
}

const BattlePlayerModel& BattleMainMediator::own() const { return *model().player(_play.player); }

const BattlePlayerModel* BattleMainMediator::rival() const {
  for (const BattlePlayerModel& player : model().players)
    if (player.id != _play.player) return &player;
  return nullptr;
}

// --- every frame

void BattleMainMediator::frame(float seconds) {
  const double passed = _clock->advance(seconds);
  _interpreter->goTo(_director->frame(), [this](const Timeline& line, const RecordedEvent& event, bool known) {
    if (!_show->show(line, event) && !known) kLog.warn("Nobody knows the event {} of a battle", event.name());
  });
  _ground->advance(passed, seconds);
  if (_wish) {
    const Wish wish = *_wish;
    const Outcome outcome = sendMessage(wish.input);
    if (outcome || model().time > wish.until || whyRefused(outcome.reason) != WhyNot::TooSoon) {
      _wish.reset();
      answered(wish.input, outcome);
    }
  }
  refresh();
  if (model().phase == BattleModel::Phase::Over && !std::exchange(_over, true)) over();
}

void BattleMainMediator::refresh() {
  const BattleModel& battle = model();
  _ground->refresh(battle, own().target);
  _op->refresh(battle, own());
  setText("clock.time", clockText(battle.timeLeft()));
  child("clock.time").setColor(Color::hex(battle.timeLeft() < kUrgent ? 0xFF9A7E : 0xFFFFFF));
  if (const BattlePlayerModel* other = rival()) {
    const double points = other->energy(battle.time) / 1000;
    setText("rival.points", numberText(floorFixed(points)));
    if (other->energyCapacity > 0)
      view().child<Bar>("rival.bar").setPercent(static_cast<float>(100 * points * 1000 / other->energyCapacity));
  }
  refreshCombo(battle.comboPlayer());
}

void BattleMainMediator::refreshCombo(const BattlePlayerModel* acting) {
  const int count = acting ? acting->combo.count : 0;
  if (count == _shownCombo) return;
  Node& tag = child("combo");
  tag.setVisible(count > 1);
  if (count > 1 && count > _shownCombo) {
    setText("combo.count", "×" + numberText(count));
    const float side = acting->id == _play.player ? -1.0f : 1.0f;
    tag.setPosition(view().size().width / 2 + side * 268, view().size().height - 90);
    tag.setScale(1.4f);
    tag.stopActions();
    tag.run(scaleTo(0.2f, 1).eased(Ease::outBack));
  }
  _shownCombo = count;
}

// --- what the player does

BattleOpLayer::Listener BattleMainMediator::listener() {
  return {.panel = {.playCard = [this](const std::string& role, const std::string& card,
                                       std::optional<Vec2> dropped) { playCard(role, card, dropped); },
                    .playUnique = [this](const std::string& role) { playUnique(role); },
                    .pictureOf = [this](const std::string& skill) { return Pictures::icon(skill, 64); }},
          .hero = {.dragged = [this](HeroCardWidget&, Vec2 at) { _ground->inviteAt(at); },
                   .dropped =
                       [this](HeroCardWidget& hero, Vec2 at) {
                         const int cell = _ground->inviteAt(at);
                         _ground->endInvitation();
                         callHero(hero, cell);
                       },
                   .tapped = [this](HeroCardWidget& hero) { callHero(hero, _ground->firstFreeCell(true)); },
                   .canceled = [this] { _ground->endInvitation(); }}};
}

Outcome BattleMainMediator::sendMessage(BattleInput input) {
  if (!_play.session) return refused("NotStarted");
  input.player = _play.player;
  return _play.session->simulator().input(input);
}

void BattleMainMediator::ask(BattleInput input) {
  const Outcome outcome = sendMessage(input);
  if (!outcome && whyRefused(outcome.reason) == WhyNot::TooSoon) {
    _wish = Wish{std::move(input), model().time + kPatience};
    return;
  }
  answered(input, outcome);
}

void BattleMainMediator::playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped) {
  const BattleRoleModel* actor = model().role(role);
  if (passive() || !actor) return;
  const auto held =
      std::find_if(actor->cards().begin(), actor->cards().end(), [&](const auto& c) { return c.id == card; });
  if (held == actor->cards().end()) return;
  if (dropped)
    if (const BattleRoleObject* at = _ground->roleAt(*dropped); at && !at->isLeft()) tapRole(at->id());
  BattleInput input;
  input.op = "ExertSkill";
  input.actor = role, input.id = card, input.idx = held->place;
  input.grade = comboGradeName(gradeAt(own().combo, model().time));
  ask(std::move(input));
}

void BattleMainMediator::playUnique(const std::string& role) {
  if (passive()) return;
  BattleInput input;
  input.op = "ExertUniqueSkill";
  input.actor = role;
  input.grade = comboGradeName(gradeAt(own().combo, model().time));
  ask(std::move(input));
}

void BattleMainMediator::callHero(HeroCardWidget& hero, int cell) {
  hero.goHome();
  if (passive() || cell == 0) return;
  BattleInput input;
  input.op = "SpawnUnit";
  input.id = hero.card().id, input.idx = hero.place(), input.cell = cell;
  ask(std::move(input));
}

/// The battle has spoken: a card flies to its hero, or tells why it stays.
void BattleMainMediator::answered(const BattleInput& input, const Outcome& outcome) {
  RolePlusWidget* panel = _op->panel(input.actor);
  if (outcome) {
    if (input.op != "ExertSkill" || !panel) return;
    get<Audio>().play("play_card");
    const BattleRoleObject* role = _ground->role(input.actor);
    std::unique_ptr<Node> card = panel->copyOf(input.id);
    if (!card || !role) return;
    Node& flying = _screen->add(std::move(card));
    flying.setVisible(true).setPosition(_screen->fromWorld(panel->cardPlace(input.id)));
    const Vec2 to = _screen->fromWorld(_ground->effects().toWorld(role->middle()));
    flying.run(moveTo(0.24f, to).eased(Ease::inCubic));
    flying.run(sequence({scaleTo(0.24f, {0.05f, 0.7f}).eased(Ease::inCubic), removeSelf()}));
    return;
  }
  const BattleRoleModel* actor = model().role(input.actor);
  WhyNot why = whyRefused(outcome.reason);
  if (actor && input.op == "ExertUniqueSkill") {
    if (const WhyNot known = whyNotUnique(model(), own(), *actor); known != WhyNot::Nothing) why = known;
  } else if (actor) {
    for (const BattleRoleModel::Card& card : actor->cards())
      if (card.id == input.id)
        if (const WhyNot known = whyNotCard(model(), own(), *actor, card); known != WhyNot::Nothing) why = known;
  }
  if (panel) panel->refuse(input.id);
  if (why == WhyNot::Energy) _op->energy().refuse();
  const Vec2 at = panel ? panel->cardPlace(input.id) : Vec2{view().size().width / 2, 200};
  BattleNumbers::showWord(*_screen, _screen->fromWorld(at) + Vec2{0, 62}, text(textOf(why)), Color::hex(0xFFDDB0), 20);
  get<Audio>().play("Se_Ty_Error");
}

/// Another target; a tap on the one that is aimed at already plays whatever goes.
void BattleMainMediator::tapRole(const std::string& id) {
  const BattleRoleObject* role = _ground->role(id);
  if (passive() || !role || role->isLeft() || !role->isLive()) return;
  if (own().target == id) return playAnyCard();
  BattleInput input;
  input.op = "SwitchTarget";
  input.cell = model().role(id)->cell;
  if (sendMessage(input)) get<Audio>().play("Se_Alert_Change_Target");
}

void BattleMainMediator::playAnyCard() {
  for (const BattleRoleModel& role : model().roles())
    for (const BattleRoleModel::Card& card : role.cards())
      if (role.owner == _play.player && whyNotCard(model(), own(), role, card) == WhyNot::Nothing)
        return playCard(role.id, card.id, std::nullopt);
}

// --- buttons

void BattleMainMediator::onSpeed() {
  if (!_play.options.speedButton.locked.empty()) return showTip(_play.options.speedButton.locked);
  const double next = _clock->speed() >= kFastest ? 1 : _clock->speed() + 1;
  _clock->setSpeed(next);
  setText("buttons.btn_speed", "×" + numberText(next));
  if (_play.speedChanged) _play.speedChanged(next);
}

void BattleMainMediator::onAuto() {
  if (!_play.options.autoButton.locked.empty()) return showTip(_play.options.autoButton.locked);
  setAuto(!_auto);
  if (_play.autoChanged) _play.autoChanged(_auto);
}

void BattleMainMediator::setAuto(bool on) {
  BattleInput input;
  input.op = "Auto";
  input.on = on;
  if (!sendMessage(input)) return;
  _auto = on;
  view().child<Button>("buttons.btn_auto").setRank(on ? Button::Rank::Main : Button::Rank::Quiet);
}

void BattleMainMediator::setPaused(bool paused) {
  _clock->setPaused(paused);
  _ground->setPaused(paused);
  _screen->setPaused(paused);
}

void BattleMainMediator::onPause() {
  if (!_running || _over) return;
  if (!_play.options.pauseButton.locked.empty()) return showTip(_play.options.pauseButton.locked);
  setPaused(true);
  popup(kBattlePauseView, {}, [this](const BattlePauseAnswer& answer) {
    setPaused(false);
    if (answer != BattlePauseAnswer::Leave) return;
    if (passive()) return leaveBattle(client());
    BattleInput input;
    input.op = "Leave";
    sendMessage(input);
  });
}

void BattleMainMediator::onSkip() {
  if (!_running || _over) return;
  if (!_play.options.skipButton.locked.empty()) return showTip(_play.options.skipButton.locked);
  if (!passive()) setAuto(true);
  _director->skip();
  _interpreter->goTo(_director->frame());
  _show->forget();
  _ground->restore(model());
  refresh();
}

// --- the end

void BattleMainMediator::over() {
  _wish.reset();
  keepRecord();
  if (_play.session && _play.decided) _play.decided(*_play.session);
  after(kEndTime, [this] { showEnd(); });
}

void BattleMainMediator::keepRecord() {
  if (_play.session) client().storage().set(kLastBattle, writeJson(_play.session->records().dumpRecords()));
}

void BattleMainMediator::showEnd() {
  const BattleEnd end{model().end.result == own().side, model().end.result, model().end.reason};
  if (_play.seen) return _play.seen(end);
  popup(kBattleResultView, {end.won, end.reason, _play.session != nullptr}, [this](const BattleResultAnswer& answer) {
    if (answer == BattleResultAnswer::Leave) return leaveBattle(client());
    BattlePlay next = _play;
    if (answer == BattleResultAnswer::Watch) {
      if (_play.session) next.records = {_play.session, &_play.session->records()};
      next.session = nullptr;
    } else {
      next.session = again(*_play.session, world());
    }
    switchView(kBattleView, next);
  });
}

}  // namespace qel
