#include "qel/gameplay/minigame/view/ProposalGameMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Hold.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// A tap catches a thing that is nearer than this, in pixels.
constexpr float kReach = 66;
constexpr float kBubble = 84;
constexpr float kRoleScale = 1.95f;
// From the joint of the star's head to her first eye.
constexpr Vec2 kFirstEye{0, 73};
constexpr float kEyesApart = 38;
// The vase's bottom in the panel of prizes, and how much higher each flower lies than the last one.
constexpr float kVaseFoot = 43, kVaseStep = 12;
// How many flowers the vase holds, and how many boxes with rewards there are.
constexpr int kFlowers = 36, kBoxes = 5;
// A finger that rests on a box for so many seconds opens the preview. Moved by so many pixels, it closes the preview.
constexpr float kPreviewDelay = 0.3f, kPreviewReach = 40;
constexpr float kTipTime = 2.5f;
// The partner's places: in the wings, and beside the star when the vase is full.
constexpr Vec2 kWings{352, 96}, kBesideStar{560, 90};
// The height of the preview for the first box.
constexpr float kPreviewFoot = 190;
// With so few seconds left, the clock is coloured as a warning.
constexpr int kProposalHurry = 3;
// Milliseconds between two visits of the game. Each visit has another pair on the stage.
constexpr std::int64_t kVisit = 21ll * 24 * 3600 * 1000;
// Caught things fly to this place.
constexpr Vec2 kPrizes{50, 130};

/// The place of a thing in pixels, from the lower left corner of the stage. There are four cells beside each other and
/// three above each other.
Vec2 placeOf(const ProposalGame::Bubble& bubble) {
  const int column = bubble.place % ProposalGame::kColumns, row = bubble.place / ProposalGame::kColumns;
  return {430 + 190.0f * static_cast<float>(column) + static_cast<float>(bubble.shiftX),
          245 + 118.0f * static_cast<float>(row) + static_cast<float>(bubble.shiftY)};
}

}  // namespace

void ProposalGameMediator::enterWithData(const OpenMiniGame& data) {
  _activityId = data.activityId;
  addFigures();
  _bubbles = std::make_unique<FieldThings>(child("spawn"));
  _host = &bindWidget<MiniGameHost>(view(), {.game = _activityId,
                                             .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
                                             .show = [this](float seconds) { show(seconds); },
                                             .photo = {.place = "fronthouse", .hero = _pair[0]},
                                             .finale =
                                                 [this](const std::function<void()>& then) {
                                                   _role->play("win");
                                                   after(0.9f, then);
                                                 },
                                             .pause = [] { return MiniGamePause{.caption = "MiniPropose_Quit"}; },
                                             .idle = [this] { resetGame(); },
                                             .pointId = data.pointId});
  onPressed(child("spawn"), *_host, bind([this](Vec2 at) { onTouchField(at); }));
  onTap("back_btn", [this] { dismiss(); });
  onTap("btn_start", [this] { _host->begin(); });
  onTap("btn_tip", &ProposalGameMediator::onClickRole);
  onTap("btn_rule", [this] {
    popup(kMiniGameRuleView, {_activityId}, [this](const MiniGameRulesRead& read) {
      if (read.begins) _host->begin();
    });
  });
  onTap("btn_rank", [this] { get<MiniGameSystem>().tryEnterActivityRank(_activityId); });
  for (std::size_t box = 0; box < kBoxes; ++box) bindBox(box);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &ProposalGameMediator::refreshBoxPanel);
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& event) {
    if (event.activityId != _activityId) return;
    // During a play the screen stays open until the result card is closed.
    _ended = true;
    if (_host->isFree()) dismiss();
  });
  makePlay(1);
  resetGame();
  _host->enter(data.begin);
}

/// Makes the pair of this visit, the hearts before the star's eyes, and the flowers in the vase.
void ProposalGameMediator::addFigures() {
  const Value& play = world().config().constant("MiniPropose_Play");
  const std::int64_t visit = activity() ? activity()->getStartTime() / kVisit : 0;
  for (const Value& hero :
       play["pairs"].at(static_cast<std::size_t>(std::max<std::int64_t>(visit, 0)) % play["pairs"].size()).items())
    _pair.push_back(hero.text());
  _role = &child("role").make<Figure>(_pair[0], kRoleScale);
  child("partner").make<Figure>(_pair[1], 1.0f);
  for (int eye = 0; eye < 2; ++eye) {
    Node& heart = _role->add(std::make_unique<Sprite>("heartEye"), 10);
    heart.setSize({46, 46}).setVisible(false);
    _hearts.push_back(&heart);
  }
  for (int flower = 0; flower < kFlowers; ++flower) {
    Node& node = child("flowers").make<Sprite>(flower % 3 == 1 ? "thrownDaisy" : "thrownRose");
    node.setSize({54, 54}).setRotation(static_cast<float>(flower * 37 % 44 - 22));
    node.setPosition((flower % 2 == 0 ? 46.0f : 73.0f) + static_cast<float>(flower * 5 % 7 - 3),
                     kVaseFoot + kVaseStep * static_cast<float>(flower));
    _flowers.push_back(&node);
  }
}

const MiniGameActivity* ProposalGameMediator::activity() const { return findVisit(world(), _activityId); }

// --- before and after a play

void ProposalGameMediator::resetGame() {
  if (_ended) return dismiss();
  showPlaying(false);
  showLove(false);
  _bubbles->clear();
  refreshTipText();
  refreshBoxPanel();
}

void ProposalGameMediator::showPlaying(bool playing) {
  for (const char* then : {"top", "btn_pause"}) child(then).setVisible(playing);
  for (const char* before : {"idle", "title", "back_btn"}) child(before).setVisible(!playing);
}

void ProposalGameMediator::onClickRole() {
  _role->play("win");
  refreshTipText();
  child("btn_tip").setTouchable(false);
  after(kTipTime, [this] {
    refreshTipText();
    child("btn_tip").setTouchable(true);
  });
}

void ProposalGameMediator::refreshTipText() {
  const Value& tips = world().config().constant("MiniPropose_Play")["tips"];
  setText("tip", text(tips.at(static_cast<std::size_t>(_nextTip++) % tips.size()).view()));
}

void ProposalGameMediator::refreshBoxPanel() {
  const MiniGameActivity* visit = activity();
  child("progress").setVisible(visit != nullptr);
  child("times").setVisible(visit != nullptr);
  child("activityTimeLab").setVisible(visit != nullptr);
  child("idle.more").setVisible(visit != nullptr);
  if (!visit) return;
  const auto [first, last] = visitDays(*visit);
  setText("activityTimeLab.text", text("MiniProposeText_6", Value::map({{"startTime", first}, {"endTime", last}})));
  const std::string left = std::to_string(visit->getCurTimes()) + "/" + std::to_string(visit->getAllTimes());
  setText("times", left);
  const auto state = presentMiniGame(world(), _activityId);
  const bool canPlay = state && state->canPlay();
  GameStyle::setCostText(label("times"), canPlay);
  // The gray button still works: it offers to buy another play.
  child("btn_start").setGray(!canPlay);
  const auto tasks = visit->getTaskList();
  for (std::size_t i = 0; i < kBoxes; ++i) {
    const std::string name = "box_" + std::to_string(i + 1);
    child(name).setVisible(i < tasks.size());
    if (i >= tasks.size()) continue;
    const ActivityTask& task = *tasks[i];
    setText(name + ".target", GameStyle::amountText(task.getTaskValueList().front().targetValue));
    const bool taken = task.getStatus() == ActivityTaskStatus::kGet;
    child(name + ".gift").setGray(taken);
    child(name + ".gift").setOpacity(taken ? 130 : 255);
    child(name + ".new").setVisible(task.getStatus() == ActivityTaskStatus::kFinishNotGet);
  }
  fillVase();
}

/// A tap on a box claims its reward. A finger that rests on a box without a reward to claim shows what is in it.
void ProposalGameMediator::bindBox(std::size_t place) {
  Node& box = child("box_" + std::to_string(place + 1));
  onTap(box, [this, place] { onClickBox(place); });
  keep(onHold(
      box, [this, place] { showPreview(place); }, kPreviewDelay));
  keep(box.touched().connect([this](Node&, const Touch& touch) {
    const bool rests = touch.phase == Touch::Phase::Began || touch.phase == Touch::Phase::Moved;
    if (!rests || (touch.at - touch.start).length() > kPreviewReach) child("preview").setVisible(false);
  }));
}

void ProposalGameMediator::showPreview(std::size_t place) {
  const ActivityTask* task = taskOf(place);
  if (!task || task->getStatus() == ActivityTaskStatus::kFinishNotGet) return;
  Node& preview = child("preview");
  setText("preview.desc", task->getDesc());
  Node& row = preview.child("rewards");
  row.removeChildren();
  get<IconFactory>().fill(row, world().get<RewardSystem>().getContent(task->getReward()), {.size = 64});
  adjustLayoutAround(row);
  const float step = child("box_2").position().y - child("box_1").position().y;
  preview.setPosition(preview.position().x, kPreviewFoot + step * static_cast<float>(place));
  preview.setVisible(true);
}

/// The task whose reward is in a box. Null while a play runs, because boxes can't be used then.
const ActivityTask* ProposalGameMediator::taskOf(std::size_t place) const {
  if (_host->state() != MiniGameHost::State::kIdle || !activity()) return nullptr;
  const auto tasks = activity()->getTaskList();
  return place < tasks.size() ? tasks[place] : nullptr;
}

void ProposalGameMediator::onClickBox(std::size_t place) {
  const ActivityTask* task = taskOf(place);
  if (!task) return;
  if (task->getStatus() != ActivityTaskStatus::kFinishNotGet) {
    const bool taken = task->getStatus() == ActivityTaskStatus::kGet;
    return popup(kRewardBoxView, {.title = task->getName(),
                                  .desc = task->getDesc(),
                                  .rewards = world().get<RewardSystem>().getContent(task->getReward()),
                                  .state = taken ? RewardBox::State::kReceived : RewardBox::State::kClosed});
  }
  get<MiniGameSystem>().requestActivityGameGetReward(
      _activityId, task->getId(), bind([this](const Value& answer) {
        popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["reward"])});
      }));
}

/// Shows as many flowers as the sum of all plays has earned. Each box stands for a fifth of the vase.
void ProposalGameMediator::fillVase() {
  const MiniGameActivity* visit = activity();
  if (!visit) return;
  // The visit's sum includes the score of a play only after its report.
  const auto state = _host->state();
  const bool counted = state == MiniGameHost::State::kIdle || state == MiniGameHost::State::kReporting;
  const double all = visit->getTotalScore() + (counted ? 0 : _game->getCharm());
  double share = 0, below = 0;
  for (const ActivityTask* task : visit->getTaskList()) {
    const auto target = static_cast<double>(task->getTaskValueList().front().targetValue);
    share += std::clamp((all - below) / std::max(target - below, 1.0), 0.0, 1.0) / kBoxes;
    below = target;
  }
  setText("total", GameStyle::amountText(static_cast<std::int64_t>(all)));
  child("partner").setPosition(share > 0.999 ? kBesideStar : kWings);
  for (std::size_t i = 0; i < _flowers.size(); ++i)
    _flowers[i]->setVisible(share * static_cast<double>(_flowers.size()) > static_cast<double>(i) + 0.001);
}

// --- a play

MiniGamePlay& ProposalGameMediator::makePlay(int seed) {
  _game = std::make_unique<ProposalGame>(world().config(), seed);
  _bubbles->clear();
  showPlaying(true);
  return *_game;
}

void ProposalGameMediator::onTouchField(Vec2 at) {
  const Vec2 touched = child("spawn").fromWorld(at);
  const ProposalGame::Bubble* nearest = nullptr;
  const auto away = [&](const ProposalGame::Bubble& bubble) { return (placeOf(bubble) - touched).length(); };
  for (const ProposalGame::Bubble& bubble : _game->bubbles())
    if (away(bubble) < kReach && (!nearest || away(bubble) < away(*nearest))) nearest = &bubble;
  if (!nearest) return;
  const Vec2 from = placeOf(*nearest);
  if (const auto caught = _game->tap(nearest->number)) fly(from, *caught);
  show(0);
}

void ProposalGameMediator::fly(Vec2 from, const ProposalGame::Catch& caught) {
  auto& audio = get<Audio>();
  if (caught.charm < 0) {
    audio.play("Se_Alert_Bird_Hurt");
    child("main").run(rock(8, 8));
    popScore(child("marks"), from, std::to_string(caught.charm));
    return;
  }
  audio.play(caught.charm >= 40 ? "Se_Alert_Gem" : "Se_Alert_Coin");
  popScore(child("marks"), from,
           caught.time > 0 ? "+" + std::to_string(caught.time) + " s" : "+" + std::to_string(caught.charm));
  const Value& kind = world().config().constant("MiniPropose_Play")["bubbles"][caught.id];
  Node& flower = child("marks").make<Sprite>(kind["picture"].view());
  flower.setSize({kBubble, kBubble}).setPosition(from);
  flower.run(sequence({together({bezierTo(0.4f, from + Vec2{-40, 140}, kPrizes + Vec2{0, 420}, kPrizes),
                                 scaleTo(0.4f, 0.6f), rotateBy(0.4f, -200)}),
                       removeSelf()}));
}

void ProposalGameMediator::show(float) {
  showBubbles();
  showLights();
  const int seconds = _game->getTimeLeft();
  setText("time", std::to_string(seconds) + " s");
  GameStyle::setCostText(label("time"), seconds > kProposalHurry);
  setText("charm", GameStyle::amountText(_game->getCharm()));
  fillVase();
}

void ProposalGameMediator::showBubbles() {
  for (const ProposalGame::Bubble& bubble : _game->bubbles()) {
    const Value& kind = world().config().constant("MiniPropose_Play")["bubbles"][bubble.id];
    Sprite& node = _bubbles->at(bubble.number, [&] {
      auto sprite = std::make_unique<Sprite>();
      sprite->setRotation(static_cast<float>(bubble.number * 29 % 30 - 15));
      // The thing comes flying from the audience: small at first, and with a little bounce at the end.
      sprite->setScale(0.2f).run(scaleTo(0.22f, bubble.id == "Bouquet" ? 1.2f : 1.0f).eased(Ease::outBack));
      return sprite;
    });
    // The thing is new, or a cabbage has become a daisy.
    if (node.name() != bubble.id) {
      node.setPicture(kind["picture"].view());
      node.setSize({kBubble, kBubble}).setName(bubble.id);
    }
    const double left = bubble.stay - bubble.age;
    node.setPosition(placeOf(bubble));
    node.setOpacity(left < 0.3 ? static_cast<float>(80 + 175 * left / 0.3) : 255);
  }
  _bubbles->sweep([](int, Node& node) { node.run(sequence({scaleTo(0.1f, 0.1f), removeSelf()})); });
}

void ProposalGameMediator::showLights() {
  for (int lamp = 1; lamp <= _game->footlights(); ++lamp) {
    auto& foot = view().child<Sprite>("foot_" + std::to_string(lamp));
    foot.setPicture(lamp <= _game->lit() ? "footOn" : "footOff");
  }
  setText("loveTime", std::to_string(_game->getFullLoveTimeLeft()) + " s");
  for (std::size_t eye = 0; eye < _hearts.size(); ++eye)
    _hearts[eye]->setPosition(_role->joint("head") + kFirstEye + Vec2{kEyesApart * static_cast<float>(eye), 0});
  showLove(_game->isFullLove());
}

void ProposalGameMediator::showLove(bool love) {
  if (std::exchange(_isFullLove, love) == love) return;
  child("love").setVisible(love);
  for (Node* heart : _hearts) heart->setVisible(love);
  child("glow").setScale(love ? 1.5f : 1);
  if (love) get<Audio>().play("Se_Alert_Victory");
  _role->play(love ? "win" : "stand", !love);
}

}  // namespace qel
