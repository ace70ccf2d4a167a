/*
 * Joins a start view and a dart game in one layout, and showPlay switches between them. The host
 * gets callbacks for making a play, drawing it, pausing, ending it and returning to the start
 * view. On each show the moments reported by the play come first, since they rebuild or break the
 * wheel, and then the wheel, the flying dart, the clock and the score are drawn from the play's
 * state. `_darts` and `_prizes` record what the wheel already carries, and showLevel resets both.
 */
#include "qel/gameplay/minigame/view/DartsMediator.h"

#include <cmath>
#include <numbers>

#include "config/Strings.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/Note.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/TapSound.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// The wheel's diameter, and how far from its middle the next dart waits, in pixels.
constexpr float kWheel = 344, kReady = 386;
// The dart's length and thickness. The play gets the same measures in makePlay, so its reckoning
// and the picture share one scale.
constexpr Size kDart{96, 29};
// How many darts the layout has room for.
constexpr int kSlots = 12;
// How many different texts the ninja says when a level begins.
constexpr int kSayings = 6;
// Effects are drawn behind the wheel, so that they don't hide where the next dart goes.
constexpr int kBehind = -1;
// Paths in the layout: the wheel with its darts, and the picture on it.
constexpr const char* kWheelPath = "main_play.stage.Image_target_bottom";
constexpr const char* kFacePath = "main_play.stage.Image_target";

/// The point on the wheel's edge at `place`, in degrees anticlockwise from the right.
Vec2 rimPoint(double place) {
  // The result is in the wheel's own coordinates, counted from its lower left corner: a place of 0
  // gives (344, 172) and 90 gives (172, 344).
  const auto angle = static_cast<float>(place * std::numbers::pi / 180);
  return {kWheel / 2 * (1 + std::cos(angle)), kWheel / 2 * (1 + std::sin(angle))};
}

}  // namespace

void DartsMediator::enterWithData(const OpenMiniGame& data) {
  _activityId = data.activityId;
  // The activity has ended meanwhile.
  if (!_dartsSystem.getActivity()) {
    showTip(text("MiniGame_Closed"));
    // Put off with after(0), so that the view is not dismissed while it is still being entered.
    return after(0, [this] { dismiss(); });
  }
  _dartsSystem.syncData();
  setupStart();
  _host = &bindWidget<MiniGameHost>(view(), {.game = _activityId,
                                             .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
                                             .show = [this](float seconds) { show(seconds); },
                                             .photo = {.place = "fairNight", .hero = "H011"},
                                             .finale = [this](std::function<void()> then) { finale(std::move(then)); },
                                             .pause =
                                                 [this] {
                                                   // The gains of the running play so far, cut to what
                                                   // the limits still allow, so the pause view promises
                                                   // no more than that.
                                                   const Amounts won =
                                                       sumOf(_dartsSystem.getDartsData().getRules(), _play->picked());
                                                   return MiniGamePause{.title = "MiniGame_Pass_Title",
                                                                        .caption = "Jump_UI12",
                                                                        .reward = _dartsSystem.withinLimits(won)};
                                                 },
                                             .idle = [this] { refreshStartView(); },
                                             .pauseButton = "batback_btn"});
  Node& field = child("main_play.Panel_playtouch");
  field.keep(field.touched().connect(bind([this](Node&, const Touch& touch) {
    // Only the beginning of a touch counts, so one touch throws at most one dart, however long it
    // is held or moved.
    if (touch.phase != Touch::Phase::Began || !_host->isPlaying()) return;
    // While the round is still announced, nobody can throw.
    if (_play->state() != DartsPlay::State::kRunning) return;
    // The hint's actions must be stopped too: showLevel queued a delayed appearance and an endless
    // blink, which would bring it back.
    child("main_play.bottommidnode").setVisible(false).stopActions();
    _play->throwDart();
  })));
  _bgSoundEffectId = get<Audio>().playLoop("Se_Amb_Field");
  refreshStartView();
  _host->enter(data.begin);
}

// The field sound is a loop without an end of its own, so it is stopped by the id that playLoop
// returned.
void DartsMediator::onRemove() { get<Audio>().stop(_bgSoundEffectId); }

// --- the start view

void DartsMediator::setupStart() {
  showTopInfo(*this, text("Ninja_Title1"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  for (const char* opens : {"main.bottomnode.rulebtn", "main.bottomnode.rankbtn", "main.bottomnode.rewardbtn",
                            "start_panel.card.times_panel.addbtn"})
    Note<TapSound>::on(child(opens)).value = {"Se_Click_Open_2"};
  onTap("start_panel.card.beginbtn", [this] { _host->begin(); });
  onTap("start_panel.card.times_panel.addbtn", [this] { get<MiniGameSystem>().tryBuyTimes(_activityId); });
  onTap("main.bottomnode.rulebtn", [this] {
    popup(kDartsRuleView, {_activityId}, [this](const MiniGameRulesRead& answer) {
      // The rules popup can answer with a wish to begin, which has the same effect as the begin
      // button.
      if (answer.begins) _host->begin();
    });
  });
  onTap("main.bottomnode.rankbtn", [this] { get<MiniGameSystem>().tryEnterActivityRank(_activityId); });
  onTap("main.bottomnode.rewardbtn", &DartsMediator::onClickReward);
  redPoint("start_panel.card.beginbtn",
           [this] { return get<MiniGameSystem>().isTodayNotPlayed(MiniGameType::kDarts); });
  // The number of plays left can change while the start view is open, for example after buying
  // one.
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refreshTimesView(); });
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& closed) {
    // If the host is busy, the view stays. refreshStartView then finds the activity gone and
    // dismisses it when the play is over.
    if (closed.activityId == _activityId && _host->isFree()) dismiss();
  });
  // The remaining time is divided by 1000 to get seconds, so 90000 counts as 90. The pattern is
  // looked up once and kept in the callback.
  _timer.start(
      client().stage().scheduler(),
      [this] { return static_cast<double>(get<ActivitySystem>().getActivityRemainTime(_activityId)) / 1000; },
      [this, pattern = world().strings().find("GrowthFund_Text1").value_or("")](double left) {
        setText("start_panel.Text_activity_last", TimeUtil::formatTime(pattern, left));
      });
}

/// Shows the game or the start view. One layout holds both.
void DartsMediator::showPlay(bool shown) {
  for (const char* start : {"start_panel", "main", "topinfo"}) child(start).setVisible(!shown);
  for (const char* game : {"main_play", "batback_btn"}) child(game).setVisible(shown);
}

void DartsMediator::refreshStartView() {
  // The activity has ended during the play.
  if (!_dartsSystem.getActivity()) return dismiss();
  showPlay(false);
  refreshTimesView();
}

void DartsMediator::refreshTimesView() {
  const auto state = presentMiniGame(world(), _activityId);
  if (!state) return;
  _dartsSystem.syncData();
  setText("start_panel.card.best.num", GameStyle::amountText(state->best));
  setText("start_panel.card.times_panel.today_times", std::to_string(state->left));
  GameStyle::setCostText(view().child<Label>("start_panel.card.times_panel.today_times"), state->canPlay());
  setText("start_panel.card.times_panel.all_times", "/ " + std::to_string(state->allowed));
  // The button for more plays appears only when none can be started, and it is gray when no more
  // may be bought.
  child("start_panel.card.times_panel.addbtn").setVisible(!state->canPlay());
  child("start_panel.card.times_panel.addbtn").setGray(state->mayBuy <= 0);
  child("start_panel.card.limitRewardLable").setVisible(state->limitReached);
  setText("start_panel.card.limitRewardLable", text(whyNoPrize(world())));
  child("start_panel.card.beginbtn").setGray(!state->canPlay());
  // If the best score reaches two steps, rosettes 1 and 2 are lit and the third is off.
  for (int place = 1; place <= 3; ++place)
    view()
        .child<Sprite>("start_panel.card.rosettes." + std::to_string(place))
        .setPicture(Pictures::icon(
            place <= state->reachedSteps(state->best) ? "rosette" + std::to_string(place) : std::string("rosetteOff"),
            58));
}

void DartsMediator::onClickReward() {
  popup(kMiniGameRewardTipView, {_dartsSystem.getGetCounts(), _dartsSystem.getLimits()});
}

// --- the game

MiniGamePlay& DartsMediator::makePlay(int seed) {
  // Syncs first, so that the play starts from the current rules. The shape gives it the wheel's
  // diameter, the dart's size and the waiting distance in the pixels used for drawing.
  _play = std::make_unique<DartsPlay>(_dartsSystem.syncData().getRules(), seed,
                                      DartsPlay::Shape{kWheel, kDart.width, kDart.height, kReady});
  refreshPlayView();
  return *_play;
}

void DartsMediator::refreshPlayView() {
  showPlay(true);
  view().child<Figure>("main_play.stage.thrower").setPose("ready");
  // show never counts below 0, so -1 differs from any second and makes it write the clock anew.
  _second = -1;
}

void DartsMediator::show(float) {
  // Must come before showWheel: a new round empties the wheel and resets `_darts`, and showWheel
  // then adds the darts of that round.
  showMoments();
  showWheel();
  showFlyingDart();
  // Cuts off fractions and negative rests: 59.8 shows as 59, and -0.1 as 0.
  const int second = std::max(static_cast<int>(_play->timeLeft()), 0);
  // The text is formatted only when the whole second changes, not on each call.
  if (std::exchange(_second, second) != second)
    setText("main_play.topmidnode_time.card.Text_last_time", TimeUtil::formatTime("${MM}:${SS}", second));
  setText("main_play.topnode_reward.score.Text_curscore", GameStyle::amountText(_play->getScore()));
}

/// Shows a new wheel with the darts and prizes of the new round.
void DartsMediator::showLevel() {
  Node& wheel = child(kWheelPath);
  // Removes the darts and prizes of the last round, which are children of the wheel. The pointers
  // in `_prizes` would dangle afterwards, so they are cleared below, and `_darts` goes back to 0.
  wheel.removeChildren();
  wheel.setVisible(true);
  // breakWheel hides the wheel and leaves the face at a scale of 0.92, so both are restored here.
  child(kFacePath).setVisible(true).setScale(1);
  _prizes.clear();
  _darts = 0;
  for (const auto& prize : _play->prizes()) addPrize(prize);
  const Value round = Value::map({{"day", GameStyle::intNumToWord(_play->level())}});
  setText("main_play.topmidnode_time.card.Text_curlevel", text("Ninja_Times", round));
  get<Audio>().play("Se_Alert_Pass");
  Node& banner = child("main_play.stage.Text_Pass_Level");
  setText("main_play.stage.Text_Pass_Level", text("Ninja_Round", round));
  // A banner still fading from the round before would otherwise hide this one too early.
  banner.stopActions();
  banner.setVisible(true).setScale(2).setOpacity(255);
  banner.run(sequence({together({scaleTo(1, 0.5f), fadeOut(1)}), hide()}));
  Node& hint = child("main_play.bottommidnode").setVisible(false);
  hint.stopActions();
  // The hint waits until the banner's time is over and then blinks until the first throw. The
  // action needs its full name, because a plain `show` would find this class's own method.
  hint.run(sequence({delay(DartsPlay::kBannerTime), ::qel::show(), repeatForever(blink(3, 3))}));
  // The sayings start at level 2 and repeat after six: level 2 gives 1, level 7 gives 6 and level
  // 8 gives 1 again.
  if (_play->level() > 1) say("Ninja_Say_" + std::to_string((_play->level() - 2) % kSayings + 1));
  showRewards();
}

void DartsMediator::addDart(double place) {
  Node& dart = child(kWheelPath).make<Cutout>("spinDart");
  // The anchor at a quarter of the length puts 24 of the dart's 96 pixels inside the rim. As a
  // child of the wheel, the dart turns with it.
  dart.setSize(kDart).setAnchor({0.25f, 0.5f}).setPosition(rimPoint(place));
  // Places count anticlockwise and rotations clockwise, hence the minus sign.
  dart.setRotation(static_cast<float>(-place));
}

void DartsMediator::addPrize(const DartsPlay::Prize& prize) {
  const Amount& what = _dartsSystem.getDartsData().getRules().prizes.at(prize.reward);
  const bool piece = what.id == _dartsSystem.getDartsData().getRewardHeroPieceId();
  Node& node = child(kWheelPath).make<Sprite>(get<IconFactory>().createPic(what.id));
  // A hero piece stands with its foot on the rim, while other prizes overlap the rim with the
  // lowest third of their picture.
  node.setSize({56, 56}).setAnchor(piece ? Vec2{0.5f, 0} : Vec2{0.5f, 1 / 3.0f}).setPosition(rimPoint(prize.place));
  // Turns the prize's foot towards the hub: at the top, place 90, it stands upright, and at the
  // right, place 0, it is turned by 90 degrees.
  node.setRotation(static_cast<float>(90 - prize.place));
  // Kept so that flyPrize can find and remove the picture once the prize is won.
  _prizes.push_back(&node);
}

void DartsMediator::showWheel() {
  const auto turned = static_cast<float>(_play->rotation());
  child(kWheelPath).setRotation(turned);
  // The face is a node apart from the wheel with the darts, so both have to get the same angle.
  child(kFacePath).setRotation(turned);
  while (_darts < _play->darts().size()) addDart(_play->darts()[_darts++]);
  // The darts fill the last slots of the row. With 8 darts in all, first is 12 - 8 + 1 = 5, so
  // slots 5 to 12 are shown. With 3 darts left, slots 5 to 7 look unused and the others gone.
  const int first = kSlots - _play->dartsTotal() + 1;
  for (int slot = 1; slot <= kSlots; ++slot) {
    auto& dart = view().child<Sprite>("main_play.bottomnode_dartsnum.Panel_show_kuwu_" + std::to_string(slot));
    dart.setVisible(slot >= first);
    dart.setPicture(Pictures::icon(slot < first + _play->dartsLeft() ? "dartLeft" : "dartGone", 58));
  }
}

void DartsMediator::showFlyingDart() {
  Node& dart = child("main_play.stage.Image_kouhong");
  const Vec2 hub = child(kWheelPath).position();
  // Distance from the hub to the middle of a dart that has just stuck: 172 to the rim, and 24 more
  // because the dart sits on the rim at a quarter of its length.
  const float end = kWheel / 2 + kDart.width / 4;
  const auto share = static_cast<float>(_play->flight());
  dart.setVisible(_play->state() == DartsPlay::State::kRunning);
  // The middle goes from 386 at a share of 0 through 291 at 0.5 to 196 at 1. Half a dart's length
  // is added to get the node's position.
  dart.setPosition(hub.x + kReady + (end - kReady) * share + kDart.width / 2, hub.y);
  // The line of flight is shown only while a dart is ready to be thrown.
  child("main_play.stage.path").setVisible(!_play->isFlying() && _play->state() == DartsPlay::State::kRunning);
}

void DartsMediator::showMoments() {
  using What = DartsPlay::Moment::What;
  auto& audio = get<Audio>();
  auto& durrick = view().child<Figure>("main_play.stage.Image_target.durrick");
  for (const auto& moment : _play->takeMoments()) {
    switch (moment.what) {
      case What::kRound:
        showLevel();
        break;
      case What::kStuck: {
        audio.play("Se_Alert_Darts");
        // Both parts rock together, so that the darts don't slip against the face.
        for (const char* part : {kWheelPath, kFacePath}) child(part).run(rock(8, 4));
        durrick.setFace("wide", "wobble");
        Clip& hit = child("main_play.stage").add(std::make_unique<Clip>("guang_darts_renzheshilian"), kBehind);
        hit.setPosition(child("main_play.stage.Panel_guang_pos").position());
        // The stage holds the clip, so the reference serves until the clip ends and removes
        // itself.
        hit.atEnd([&hit] { hit.remove(); });
        hit.playOnce();
        view().child<Figure>("main_play.stage.thrower").play("skill1");
        break;
      }
      case What::kPrize:
        flyPrize(moment.reward);
        break;
      case What::kMiss:
        audio.play("Se_Alert_Darts_Miss");
        durrick.setFace("shut", "shout");
        say("Ninja_Miss");
        break;
      case What::kRoundOver:
        breakWheel();
        break;
    }
  }
}

/// Lets a won prize fly from the wheel to the card with the player's gains.
void DartsMediator::flyPrize(const std::string& reward) {
  const Amount& what = _dartsSystem.getDartsData().getRules().prizes.at(reward);
  get<Audio>().play(what.id == CurrencyIdKind::kDiamond ? "Se_Alert_Gem"
                    : what.id == CurrencyIdKind::kGold  ? "Se_Effect_Gold"
                                                        : "Se_Alert_Add_Point");
  Node& stage = child("main_play.stage");
  Node& flies = stage.make<Sprite>(get<IconFactory>().createPic(what.id));
  flies.setSize({56, 56}).setPosition(child("main_play.stage.Panel_guang_pos").position());
  flies.run(sequence({moveBy(0.35f, {420, 260}).eased(Ease::inQuad), removeSelf()}));
  // Removes the pictures of prizes that are no longer on the wheel.
  for (Node*& node : _prizes) {
    const bool gone = node && std::ranges::none_of(_play->prizes(), [&](const auto& prize) {
                        const Vec2 at = rimPoint(prize.place) - node->position();
                        return std::hypot(at.x, at.y) < 1;
                      });
    if (!gone) continue;
    node->remove();
    // The empty slot stays in the list, and the null check above skips it the next time.
    node = nullptr;
  }
  showRewards();
}

void DartsMediator::showRewards() {
  const Amounts won = _dartsSystem.withinLimits(sumOf(_dartsSystem.getDartsData().getRules(), _play->picked()));
  const char* labels[] = {"Text_get_gold", "Text_get_diamon", "Text_get_reward"};
  // Stops at the shorter of the two lists, so further kinds of gains get no label.
  for (std::size_t i = 0; i < won.size() && i < std::size(labels); ++i)
    setText(std::string("main_play.topnode_reward.won.") + labels[i], GameStyle::amountText(won[i].amount));
}

void DartsMediator::breakWheel() {
  get<Audio>().play("Se_Alert_Target_Broken");
  // Hidden rather than emptied: the darts and prizes stay its children until showLevel clears
  // them.
  child(kWheelPath).setVisible(false);
  child(kFacePath).run(sequence({scaleTo(0.25f, 1.08f), scaleTo(0.3f, 0.92f)}));
  Clip& breaks = child("main_play.stage").add(std::make_unique<Clip>("target_darts_renzheshilian"), kBehind);
  breaks.setPosition(child(kWheelPath).position());
  breaks.atEnd([&breaks] { breaks.remove(); });
  breaks.playOnce();
}

void DartsMediator::say(std::string_view key) {
  Node& line = child("main_play.stage.saying");
  setText("main_play.stage.saying", text(key));
  // Ends the fade of an earlier line, which would otherwise hide the new one before its 3 seconds
  // are over.
  line.stopActions();
  line.setVisible(true).setOpacity(255);
  line.run(sequence({delay(3), fadeOut(0.4f), hide()}));
}

/// Shows how the play ends: after a miss the dart falls down, after the last round the victory is celebrated.
void DartsMediator::finale(std::function<void()> then) {
  // When the time is over there is nothing to show, so `then` runs at once.
  if (_play->state() == DartsPlay::State::kTimeOver) return then();
  if (_play->state() == DartsPlay::State::kPassed) {
    say("Ninja_Pass");
    // The play goes on to its end only when the player has closed the victory popup.
    return popup(kMiniGamePassGameView, {}, [then = std::move(then)](const None&) { then(); });
  }
  Node& stage = child("main_play.stage");
  // A separate dart does the falling, because showFlyingDart hides its own as soon as the play is
  // no longer running.
  Node& dart = stage.make<Cutout>("spinDart");
  // Its middle starts 172 + 96 = 268 pixels right of the hub, clear of the rim.
  dart.setSize(kDart).setPosition(child(kWheelPath).position() + Vec2{kWheel / 2 + kDart.width, 0});
  dart.run(sequence(
      {together({rotateBy(2, 400).eased(Ease::outBack), moveBy(2, {0, -700}).eased(Ease::inQuad)}), removeSelf()}));
  // As long as the fall above, so that `then` follows when the dart is down.
  after(2, std::move(then));
}

}  // namespace qel
