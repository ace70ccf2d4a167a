/*
 * Shows a limited recruiting activity with its featured hero, two draw buttons, score boxes and a
 * ranking. enterWithData sets up what stays the same while the screen is open: the figure, the
 * preview goods and the tap handlers. refresh then fills in what changes, such as prices, chance,
 * task count, boxes and places, and it can run again and again because showBoxes and showPlaces
 * empty their rows first. A tap on a box or on the ranking leads to a request or to a popup with
 * rewards.
 */
#include "qel/gameplay/recruit/view/LimitRecruitMediator.h"

#include <algorithm>
#include <cmath>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/activity/ActivityBox.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/controller/RecruitDraws.h"
#include "qel/gameplay/recruit/view/DrawPriceWidget.h"

namespace qel {

void LimitRecruitMediator::enterWithData(const OpenActivity& data) {
  // Without a matching activity nothing is set up, because all later lines read it through
  // limitRecruit().
  if (!begin<LimitRecruitActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {"IM_DiamondDraw", CurrencyIdKind::kDiamond});
  const std::string hero = limitRecruit().getHeroId();
  child("main.divan.hero").make<Figure>(hero, 1.24f).setTouchable(false);
  onTap("main.divan", [this, hero] { popup(kNewHeroView, {.heroId = hero}); });
  const auto recommended = limitRecruit().getRecommendData();
  child("odds.who.head").add(makePortrait(recommended.hero, 54)).setPosition(27, 27);
  setText("odds.who.words.name", text(recommended.name));
  setText("odds.desc", text(recommended.desc));
  for (const Reward& reward : limitRecruit().getPreviewData()) {
    Node& shown = child("odds.goods").add(child("good").clone()).setVisible(true);
    shown.child("shine").setVisible(limitRecruit().isShineItem(reward.code));
    get<IconFactory>().show(shown.child<Cell>("item"), reward, {.showAmount = false});
  }
  // Offer 0 is the single draw and offer 1 the draw of ten, each with its own pool. The pointers
  // in _prices must be bound before refresh() runs below, since it uses them without a check.
  for (int offer = 0; offer < kDrawButtons; ++offer) {
    const std::string button = offer == 0 ? "btn_once" : "btn_ten";
    const std::string pool = limitRecruit().getDrawCardId(static_cast<std::size_t>(offer));
    _prices[offer] = &bindWidget<DrawPriceWidget>(button + ".cost");
    onTap(button, [this, pool] { get<RecruitDraws>().draw(pool); });
  }
  onTap("buttons.btn_preview", [this] { popup(kRecruitPublicityView, {limitRecruit().getDrawCardId(0)}); });
  onTap("lb", &LimitRecruitMediator::showPrize);
  onTap("buttons.btn_task", [this] { popup(kTaskActivityView, {_id}); });
  // The dot can be asked for again when the activity is gone, so activity() is tested first. The
  // qualified name calls the check of TaskActivity itself, even if a derived class overrides it.
  redPoint("buttons.btn_task", [this] { return activity() && limitRecruit().TaskActivity::hasRewardToGet(); });
  refresh();
  // Asks for new data, because other players have drawn, too.
  _system.requestActicityById(_id);
}

void LimitRecruitMediator::refresh() {
  const Recruit recruit(world());
  const bool full = limitRecruit().getCurScore() >= limitRecruit().getMostScore();
  setText("main.bubble.words",
          text(full ? "LimitRecruit_Full" : limitRecruit().getActivityConfig()["bubbleDesc"].text()));
  for (int offer = 0; offer < kDrawButtons; ++offer)
    _prices[offer]->show(recruit.price(limitRecruit().getDrawCardId(static_cast<std::size_t>(offer))).costs);
  // The hero may stand in several entries of the pool, so their chances are added up. Entries of
  // 0.1 and 0.026 give 0.126, which is shown as 13%.
  double chance = 0;
  for (const Recruit::Chance& entry : recruit.chances(limitRecruit().getDrawCardId(0)))
    if (entry.kind == "HERO" && entry.code == limitRecruit().getHeroId()) chance += entry.chance;
  // An activity that draws equipment brings no hero, and promises none.
  for (const char* path : {"odds.who.words.chance", "odds.promise"}) child(path).setVisible(chance > 0);
  setText("odds.who.words.chance", std::to_string(std::lround(chance * 100)) + "%");
  setText("odds.promise", get<RecruitDraws>().promiseText(limitRecruit().getDrawCardId(0)));
  const auto tasks = limitRecruit().getSortActivityList();
  // Counts tasks with a reward still waiting as well as those already paid out. With 2 waiting and
  // 3 paid out of 8, the button shows 5/8.
  const auto done = std::ranges::count_if(
      tasks, [](const ActivityTask* task) { return task->getStatus() != ActivityTaskStatus::kUnfinish; });
  setText("buttons.btn_task.num", std::to_string(done) + "/" + std::to_string(tasks.size()));
  showBoxes();
  showPlaces();
}

void LimitRecruitMediator::showBoxes() {
  Node& row = child("main.boxes");
  row.removeChildren();
  for (const LimitRecruitActivity::Box& box : limitRecruit().getScoreRewardList()) {
    Node& node = row.add(child("box").clone()).setVisible(true);
    const bool ready = box.status == ActivityTaskStatus::kFinishNotGet, taken = box.status == ActivityTaskStatus::kGet;
    // Boxes with an index below 3 are bronze, 3 and 4 are silver, and higher ones gold. The
    // template holds all three pictures, and the loop leaves one of them visible.
    const char* metal = box.index < 3 ? "bronze" : box.index < 5 ? "silver" : "gold";
    for (const char* other : {"bronze", "silver", "gold"})
      node.child(other).setVisible(std::string_view(other) == metal).setOpacity(taken ? 120 : 255);
    node.child("glow").setVisible(ready);
    node.child("ready").setVisible(ready);
    node.child("tick").setVisible(taken);
    node.child<Label>("score").setText(std::to_string(box.score));
    // The box is copied into the handler, because the tap comes long after this loop has ended.
    // The next refresh replaces node and copy together, so the status stays in step with the
    // picture.
    onTap(node, [this, box] { clickBox(box); });
  }
}

/// Lists the first places of the ranking, and the player.
void LimitRecruitMediator::showPlaces() {
  Node& board = child("lb");
  board.removeChildren();
  const auto add = [&](int rank, const std::string& who, int score, bool own) {
    Node& row = board.add(child(own ? "own" : "place").clone()).setVisible(true);
    row.child<Label>("rank").setText(rank > 0 ? std::to_string(rank) : "–");
    row.child<Label>("who").setText(who);
    row.child<Label>("num").setText(std::to_string(score));
  };
  // The notice doesn't replace the player's own line, which is still added at the end.
  if (limitRecruit().getRankList().empty()) board.add(child("nobody").clone()).setVisible(true);
  bool listed = false;
  // Counts the other players shown before the player is found. With a rank amount of 10, nine
  // others are listed; the tenth ends the loop, and the player gets that line instead. If the
  // player comes up earlier, counting stops and the rest of the list follows.
  std::size_t shown = 0;
  for (const LimitRecruitActivity::Place& place : limitRecruit().getRankList()) {
    const bool own = place.rid == client().roleId();
    // The last line is for the player, whatever his place is.
    if (!listed && !own && ++shown == limitRecruit().getRankAmount()) break;
    listed = listed || own;
    add(place.rank, place.nickname, place.value, own);
  }
  // Reached without a listed player, so name and score come from the player's own data. A rank of
  // 0 appears as a dash.
  if (!listed)
    add(limitRecruit().getCurRank(), world().get<Player>().getNickName(), limitRecruit().getCurScore(), true);
}

void LimitRecruitMediator::showPrize() {
  const auto& prizes = limitRecruit().getRewardList();
  // A place without a prize of its own gets only the tip.
  const auto own = prizes.find(std::max(limitRecruit().getCurRank(), 1));
  if (own == prizes.end()) return showTip(text("LimitRecruit_Same"));
  // Widens the range to all places with the same prize. If places 4 to 10 share one and the player
  // is 6th, the title names 4 to 10.
  int first = own->first, last = own->first;
  for (const auto& [place, prize] : prizes)
    if (prize == own->second) {
      first = std::min(first, place);
      last = std::max(last, place);
    }
  popup(kRewardBoxView, {.title = text("Activity_RankPlaces", Value::map({{"from", first}, {"to", last}})),
                         .desc = text("LimitRecruit_Same"),
                         .rewards = world().get<RewardSystem>().getContent(own->second.rewardId)});
}

void LimitRecruitMediator::clickBox(const LimitRecruitActivity::Box& box) {
  // Only a finished box whose reward is still waiting sends a request, and the score tells which
  // box is meant. In any other state the tap just shows what is inside.
  if (box.status == ActivityTaskStatus::kFinishNotGet)
    return actForReward(LimitRecruitActivity::kTakeBox, Value::map({{"score", box.score}}));
  popup(kRewardBoxView, scoreBox(world(), box.score, box.rewardId, box.status));
}

}  // namespace qel
