/*
 * Runs an activity in which the player fights an old campaign point again under extra rules of his
 * choice. StageActivityMediator collects the point and the ticked rules and hands them to
 * StageActivitySystem. The system asks the server for a fight, plays it, reports the end through
 * ServerFight and opens the popup for a win or a loss. Closing that popup runs the function that
 * leaves the fight. The choices are kept in the local notes under keys that begin with the
 * activity's id, so the screen opens as the player left it.
 */
#include <algorithm>
#include <tuple>

#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/ViewRegistry.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/view/LeaveQuestion.h"
#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/activity/ActivityBox.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/StageActivity.h"
#include "qel/gameplay/activity/service/ActivityService.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/common/ScrollArrows.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {
namespace {

constexpr float kBossScale = 0.72f;
constexpr View<OpenActivity> kStageActivityView{"stageActivityView"};
struct StageActivityWin {
  // The server's answer: {rewards, mvpHero, winExtra, addScoreNum}.
  Value data;
  // Called when the popup has closed, to return to the activity's screen.
  std::function<void()> closed = {};
};
constexpr Popup<StageActivityWin> kStageActivityWinView{"StageActivityWinView"};

// The text behind the key in "desc" has a place for the rule's value. The screen and the win popup
// share this function, so a rule reads the same in both.
std::string ruleText(const Actor& who, const Value& extra) {
  return who.text(extra["desc"].text(), Value::map({{"value", extra["value"]}}));
}

/// Rewards in the order in which they are shown: pieces of heroes first, then items by quality, gold last.
std::vector<Value> inOrder(World& world, const Value& rewards) {
  // Builds a key that sorts by group, then by falling quality, then by rising Sort. Quality is
  // negated for this: 5 becomes -5 and comes before -3. In groups 0 and 2 the other two parts are
  // 0, so their rewards compare as equal.
  const auto place = [&world](const Value& reward) {
    const auto item = world.config().row<"Item">(reward["code"].view());
    const std::string_view type = item["SubType"].view();
    const int group = type == ItemType::kHeroPiece ? 0 : type == ItemType::kGold ? 2 : 1;
    return std::tuple(group, group == 1 ? -item["Quality"].integer() : 0, group == 1 ? item["Sort"].integer() : 0);
  };
  std::vector<Value> sorted(rewards.items().begin(), rewards.items().end());
  // The stable sort keeps equal rewards, such as several hero pieces, in the order in which the
  // server sent them.
  std::ranges::stable_sort(sorted, [&](const Value& one, const Value& other) { return place(one) < place(other); });
  return sorted;
}

/// Runs the fights of StageActivity: requests a fight, plays it, reports it to the server and shows its result.
class StageActivitySystem : public Actor {
 public:
  explicit StageActivitySystem(Client& client) : Actor(client) {}

  void enter(const std::string& activityId, const std::string& pointId, const Value& choose);

 private:
  void play(const std::string& activityId, const std::string& pointId, const Value& battle);
  void showResult(const Value& data, std::function<void()> leave);

  // One ServerFight serves all fights of this system. Its finish callback reads activityId from
  // the params that play() gives along, so that entry must stay there. A late verdict gets an
  // empty leave function, because there is no fight screen to leave.
  ServerFight _fight{client(),
                     {.name = "encore",
                      .finish =
                          [this](const Value& params, Service::Answered answered, Service::Failed failed) {
                            // Copied, because params is const and the request needs the kind of
                            // action as well.
                            Value param = params;
                            param.set("doActivityType", StageActivity::kFinish);
                            get<ActivityService>().requestDoActivity(
                                {.activityId = params["activityId"].text(), .param = param}, std::move(answered),
                                std::move(failed));
                          },
                      .late = [this](const ServerFight::Verdict& verdict) { showResult(verdict.data, [] {}); }}};
};

void StageActivitySystem::enter(const std::string& activityId, const std::string& pointId, const Value& choose) {
  // Asked before the request, so that no fight is started on the server when this one may not
  // begin.
  if (!_fight.mayBegin()) return;
  // The fight starts with the server's answer, not with the tap. choose holds a 1 or 0 for each
  // extra rule, as chosenRules() builds it.
  get<ActivitySystem>().requestDoActivity(
      activityId, Value::map({{"doActivityType", StageActivity::kEnter}, {"pointId", pointId}, {"choose", choose}}),
      bind([this, activityId, pointId](const Value& answer) { play(activityId, pointId, answer["data"]); }));
}

void StageActivitySystem::play(const std::string& activityId, const std::string& pointId, const Value& battle) {
  const BaseStagePoint* point = world().get<Stages>().getPointById(pointId);
  // Without the point there is neither a background nor a setup, so the fight is not played.
  if (!point) return;
  BattlePlay screen = _fight.screen("SB_Stage", point->getBackground());
  screen.options.title = text("Activity_STAGEACTIVITY_Title");
  screen.back = Route::to(kStageActivityView, {activityId});
  screen.leaving = askBeforeLeaving(*this, text("StageActivity_Leave"));
  // The teams are set up from the point's config row and the server's playerData. params comes
  // back in the finish callback above, and done receives the server's data together with the
  // function that leaves the screen.
  _fight.play({.screen = std::move(screen),
               .setup = stageBattle(world(), world().config().row<"StagePoint">(pointId), battle["playerData"]),
               .battle = battle,
               .params = Value::map({{"activityId", activityId}}),
               .done = [this](const Value& data, auto leave) { showResult(data, std::move(leave)); }});
}

// Both popups take leave as their closed function, so the way back does not depend on the result.
// Any result other than a win of side A counts as a loss.
void StageActivitySystem::showResult(const Value& data, std::function<void()> leave) {
  if (data["result"].integer() == kBattleSideA) return popup(kStageActivityWinView, {data, std::move(leave)});
  popup(kNewStageLoseView, {.hp = data["hp"].number(),
                            .hpTotal = data["hpTotal"].number(),
                            // The activity makes its team by itself, like the tower, so the player gets no advice to
                            // change it.
                            .teamType = std::string(TeamType::kInfiniteTower),
                            .closed = std::move(leave)});
}

/// The screen of StageActivity. The player chooses one of some old campaign points, ticks extra rules, sees the score
/// of a win and how strong his team is under these rules, and starts the fight.
class StageActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  std::string getBackdrop() const override { return "chambers"; }
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override { setText("time.left", timeLeft()); }
  void choose(const std::string& pointId);
  void showSummary();
  void play();
  Value chosenRules() const;
  // The number starts at 1, since enterWithData() asks for the note after it has added the check
  // box to _rules. Changing the order of the extra rules would thus tie old notes to other rules.
  std::string ruleNote(std::size_t rule) const { return _id + "rule" + std::to_string(rule); }
  std::string pointNote() const { return _id + "scene"; }
  const StageActivity& encore() const { return activityAs<StageActivity>(); }
  // The check boxes of the extra rules.
  std::vector<CheckBox*> _rules;
  // The id of the chosen campaign point.
  std::string _point;
};

// The check boxes are built before a point is chosen, because choose() leads to showSummary(),
// which reads the ticked rules. The rules and scenes are added here once; refresh() rebuilds the
// score boxes alone.
void StageActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin<StageActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kActivity});
  Node& rules = child("rules.list");
  for (const Value& extra : encore().getExtra().items()) {
    Node& node = rules.add(rules.child("rule").clone()).setVisible(true);
    // The cast is unchecked, so the node "rule" in the layout has to be a CheckBox.
    _rules.push_back(static_cast<CheckBox*>(&node));
    _rules.back()->caption().setText(ruleText(*this, extra) + ": +" + std::to_string(encore().getExtraScore()));
    // The rules are ticked as they were last time.
    const std::string note = ruleNote(_rules.size());
    // Set before the handler is connected, so that restoring a tick cannot run showSummary() while
    // the screen is still being built.
    _rules.back()->setOn(notesOf(client()).boolean(note));
    keep(_rules.back()->changed().connect([this, note](bool on) {
      notesOf(client()).set(note, on);
      showSummary();
    }));
  }
  for (const std::string& id : encore().getPoints()) {
    const BaseStagePoint* point = world().get<Stages>().getPointById(id);
    // The name carries the point's id, by which choose() later finds the scene to highlight. The
    // scene is added even if the point is unknown, but then has no picture, boss or title.
    Node& scene = child("main.scenes").add(child("scene").clone()).setVisible(true).setName(id);
    // The newest point comes first. Its number in the campaign tells the player that it is the hardest.
    scene.child<Label>("sign.number")
        .setText(point ? std::to_string(point->getOwner().getIndex()) + "-" + std::to_string(point->getIndex()) : "");
    scene.child<Label>("sign.title").setText(point ? point->getName() : "");
    if (point) {
      scene.child<Sprite>("place").setPicture("place:" + point->getBackground() + "/battle");
      scene.child("boss").make<Figure>(point->getHeadId(), kBossScale).setTouchable(false);
    }
    // The note is written on a tap. The choice that is made on entry calls choose() directly and
    // leaves the note as it is.
    onTap(scene, [this, id] {
      notesOf(client()).set(pointNote(), id);
      choose(id);
    });
  }
  child("none").setVisible(encore().getPoints().empty());
  child("offer").setVisible(!encore().getPoints().empty());
  onTap("offer.btn_play", &StageActivityMediator::play);
  refresh();
  // Score and boxes are shown even without points, so refresh() comes first. After this line
  // front() is sure to have an element.
  if (encore().getPoints().empty()) return;
  // The campaign point of the last fight is chosen again.
  const std::string last = notesOf(client()).text(pointNote());
  // The noted point may no longer belong to the activity; then the first one is taken.
  choose(encore().hasPoint(last) ? last : encore().getPoints().front());
}

void StageActivityMediator::choose(const std::string& pointId) {
  _point = pointId;
  for (const auto& scene : child("main.scenes").children())
    scene->child<Panel>("frame").setLook(scene->name() == _point ? "lit" : "plum");
  showSummary();
}

// The order is that of getExtra(), because _rules was filled from it. With the first and third of
// three rules ticked, the result is [1, 0, 1].
Value StageActivityMediator::chosenRules() const {
  Value rules = Value::list();
  for (const CheckBox* rule : _rules) rules.push(rule->on() ? 1 : 0);
  return rules;
}

/// Shows how strong the team for the chosen rules is, what the point asks for, and the score of a win.
void StageActivityMediator::showSummary() {
  const BaseStagePoint* point = world().get<Stages>().getPointById(_point);
  if (!point) return;
  // The rules go into the team as well as into the needed power, so both numbers have to be worked
  // out again after each tick.
  const double own = CombatSystem(world()).combatOf(encore().teamFor(chosenRules()), StageType::kMain);
  const double needed = encore().powerFor(chosenRules(), point->getRecommendCombat());
  setText("offer.own", GameStyle::amountText(static_cast<std::int64_t>(own)));
  // Compares the exact values, not the shown ones: 1000.2 against 1000.7 is too weak, although
  // both are cut to 1000 for the text.
  GameStyle::setCostText(label("offer.own"), own >= needed);
  setText("offer.needed",
          text("Encore_Needs", Value::map({{"num", GameStyle::amountText(static_cast<std::int64_t>(needed))}})));
  setText("offer.win", "+" + std::to_string(encore().scoreFor(chosenRules())));
}

void StageActivityMediator::refresh() {
  const int tries = encore().getTimes();
  setText("offer.btn_play.tries", tries > 0 ? text("Encore_Tries", Value::map({{"num", tries}})) : text("Encore_Done"));
  // Gray is just the look of the button; play() checks the tries again and answers with a tip when
  // there are none.
  view().child<Button>("offer.btn_play").setGray(encore().getTimes() <= 0);
  showSummary();
  setText("score.num", std::to_string(encore().getScore()));
  Node& boxes = child("score.boxes");
  // refresh() runs more than once, so the old boxes have to go before new ones are added.
  boxes.removeChildren();
  for (const StageActivity::Box& box : encore().getBoxes()) {
    Node& node = boxes.add(child("box").clone()).setVisible(true);
    const bool ready = box.status == ActivityTaskStatus::kFinishNotGet;
    node.child<Label>("goal").setText(std::to_string(box.score));
    node.child("ready").setVisible(ready);
    node.child("tick").setVisible(box.status == ActivityTaskStatus::kGet);
    const Rewards inside = world().get<RewardSystem>().getContent(box.reward);
    // A box without content shows no icon. The icon is not touchable, since taps are handled by
    // the box node around it.
    if (!inside.empty())
      node.child("reward")
          .add(get<IconFactory>().createRewardIcon(inside[0], {.tips = false, .size = 64}))
          .setTouchable(false)
          .setPosition(32, 32);
    // box and ready are captured as copies, so the handler does not depend on the activity's list
    // staying in place. They show the state at this refresh, and the next one builds new nodes
    // with new handlers.
    onTap(node, [this, box, ready] {
      // The server is told the score of the box, which serves as its key here.
      if (ready) return actForReward(StageActivity::kTakeBox, Value::map({{"score", box.score}}));
      popup(kRewardBoxView, scoreBox(world(), box.score, box.reward, box.status));
    });
  }
}

void StageActivityMediator::play() {
  if (encore().getTimes() <= 0) return showTip(text("Encore_Done"));
  // The fight belongs to the system and not to this screen, which gets opened again through the
  // route set in StageActivitySystem::play().
  get<StageActivitySystem>().enter(_id, _point, chosenRules());
}

/// The popup after a won fight: its best hero, the rewards, and which extra rules the player has kept.
class StageActivityWinMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const StageActivityWin& data);
  // The button closes the popup at any time, whereas a tap beside it has to wait for the end of
  // the animation.
  void onTouchMaskLayer() override {
    if (_canClose) close();
  }
  // Runs after the popup has gone, whichever way it was closed, so the fight screen is left at
  // that point and not under an open popup. An empty function is skipped, because calling it would
  // throw.
  void didFinishExitTransition() override {
    if (_onClosed) _onClosed();
  }

 private:
  void showRewards(const Value& rewards);
  void addRow(const std::string& words, const std::string& state, bool met, int place);
  std::function<void()> _onClosed;
  // Whether a tap beside the popup closes it: not before the animation is over.
  bool _canClose = false;
};

void StageActivityWinMediator::enterWithData(const StageActivityWin& win) {
  constexpr float kAnimationSeconds = 1.6f;
  onTap("btn_ok", [this] { close(); });
  _onClosed = win.closed;
  get<Audio>().play("Mus_Battle_Win");
  get<Audio>().play("Se_Alert_Victory");
  // Falls back to a fixed hero when the server names none, so that the figure and the profile row
  // below have an id to work with.
  const std::string hero = win.data["mvpHero"].view().empty() ? "H002" : win.data["mvpHero"].text();
  auto figure = std::make_unique<Figure>(hero, 1.7f);
  figure->play("win", true);
  child("main.role").add(std::move(figure)).setTouchable(false);
  const Value& words = world().config().row<"HeroProfile">("Model_" + hero)["SpecialWord"];
  // A hero may have no words. Then the bubble is hidden and nothing is drawn at random from the
  // empty list.
  child("main.bubble").setVisible(words.size() > 0);
  if (words.size() > 0) setText("main.bubble.words", text(oneOf(world().random(), words).text()));
  showRewards(win.data["rewards"]);
  int place = 0;
  for (const Value& extra : win.data["winExtra"].items()) {
    const bool chosen = extra["choose"].integer() == 1;
    // A chosen rule of the type "time" is met if the server says it is complete. The other types
    // count as met as soon as they are chosen, and a rule that was not chosen is never met.
    const bool met = chosen && (extra["type"].view() != "time" || extra["isComplete"].boolean());
    addRow(text("StageAct_Win_UI2") + ruleText(*this, extra),
           text(met      ? "StageAct_Win_UI3"
                : chosen ? "StageAct_Win_UI4"
                         : "StageAct_Win_UI5"),
           met, ++place);
  }
  // The score is the last row and is marked as met. place goes on counting, so the row fades in
  // after those of the rules.
  addRow(text("StageAct_Win_UI1"), win.data["addScoreNum"].text(), true, ++place);
  after(kAnimationSeconds, [this] {
    _canClose = true;
    notifyWaiting("stage_win_anim_end");
  });
}

/// Shows the first rewards one after the other. If there are more, the list can be scrolled, with arrows.
void StageActivityWinMediator::showRewards(const Value& rewards) {
  constexpr std::size_t kInSight = 4;
  // A reward takes 86 in width, so one step of the arrows moves the list by three rewards, or 258.
  constexpr float kFirst = 0.5f, kApart = 0.12f, kJump = 0.2f, kStep = 3 * 86;
  auto& strip = view().child<ScrollView>("main.card.rewards.strip");
  child("main.card.rewards").setVisible(rewards.size() > 0);
  const std::vector<Value> sorted = inOrder(world(), rewards);
  for (std::size_t i = 0; i < sorted.size(); ++i) {
    Node& place = strip.content().add(child("reward").clone()).setVisible(true);
    get<IconFactory>().show(place.child<Cell>("icon"), readFields<Reward>(sorted[i]));
    // The mere presence of the field counts; its value is not read. If both are there, the words
    // for the full one win.
    const bool first = sorted[i].has("isFirst"), full = sorted[i].has("isFullStar");
    place.child("mark").setVisible(first || full);
    place.child<Label>("mark.words").setText(text(full ? "StageAct_Win_Full" : "StageAct_Win_First"));
    // Rewards beyond the fourth start outside the visible part, so they stand there at full size
    // without an animation or a sound.
    if (i >= kInSight) continue;
    // The first four start after 0.5, 0.62, 0.74 and 0.86 seconds.
    const float wait = kFirst + kApart * static_cast<float>(i);
    place.setScale(0).run(sequence({delay(wait), call([this] { get<Audio>().play("Se_Effect_Reward"); }),
                                    scaleTo(kJump, 1).eased(Ease::outBack)}));
  }
  const bool more = sorted.size() > kInSight;
  strip.setScrollable(more);
  // Shrinks the strip to its content: two rewards make it 172 wide. The void() after the comma
  // lets the call stand in the return of a void function.
  if (!more) return strip.setSize({86 * static_cast<float>(sorted.size()), strip.size().height}), void();
  // The wait is 0.5 + 0.48 + 0.2 = 1.18 seconds. The fourth reward is at full size after 1.06, so
  // the arrows come when the row is complete.
  after(kFirst + kApart * kInSight + kJump, [this, &strip] {
    bindWidget<ScrollArrows>("main.card.rewards", {&strip, kStep});
  });
}

void StageActivityWinMediator::addRow(const std::string& words, const std::string& state, bool met, int place) {
  Node& row = child("main.card.rules").add(child("row").clone()).setVisible(true);
  row.child<Label>("words").setText(words);
  row.child<Label>("state").setText(state);
  row.child("kept").setVisible(met);
  row.child("missed").setVisible(!met);
  row.setOpacity(0);
  // place starts at 1. With three rules the score is row 4, which begins to appear after 0.8
  // seconds and is there after 1.0, before a tap beside the popup can close it.
  row.run(sequence({delay(0.2f * static_cast<float>(place)), fadeIn(0.2f)}));
}

}  // namespace

namespace kinds {

void encore(Client& client) {
  // Created at once, because the result of an interrupted fight may wait to be shown.
  client.startWith<StageActivitySystem>();
  client.views().add<StageActivityMediator>(kStageActivityView, "asset/ui/StageActivityView.csb", {"Act_Encore"});
  // The value has the shape of a server answer and reaches many branches of the popup. Its six
  // rewards make the list scroll, and the first one carries a mark. Of the rules, the time rule is
  // chosen but missed, the heroes rule is met and the skill rule was not chosen.
  client.views().add<StageActivityWinMediator>(
      kStageActivityWinView, "asset/ui/StageActivityWinView.csb",
      {Value::map(
          {{"addScoreNum", 20},
           {"rewards", Value::list({Value::map({{"type", 2}, {"code", "IM_FH007"}, {"amount", 2}, {"isFirst", true}}),
                                    Value::map({{"type", 2}, {"code", "IR_Gold"}, {"amount", 500}}),
                                    Value::map({{"type", 2}, {"code", "IM_Cocoa1"}, {"amount", 3}}),
                                    Value::map({{"type", 2}, {"code", "IM_Cocoa2"}, {"amount", 3}}),
                                    Value::map({{"type", 2}, {"code", "IM_Cocoa3"}, {"amount", 3}}),
                                    Value::map({{"type", 2}, {"code", "IM_GoldDraw"}, {"amount", 1}})})},
           {"winExtra",
            Value::list(
                {Value::map({{"type", "time"},
                             {"value", 45},
                             {"desc", "Encore_Extra_Time"},
                             {"choose", 1},
                             {"isComplete", false}}),
                 Value::map({{"type", "heroes"}, {"value", 4}, {"desc", "Encore_Extra_Heroes"}, {"choose", 1}}),
                 Value::map({{"type", "skill"}, {"value", 0}, {"desc", "Encore_Extra_Skill"}, {"choose", 0}})})}})});
  client.get<ActivityPages>().add("STAGEACTIVITY", kStageActivityView);
}

}  // namespace kinds
}  // namespace qel
