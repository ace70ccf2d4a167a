/*
 * Runs the entry screen of two visiting games, Sarvik's and the plumber's, and picks texts, music
 * and the next views by the name of the view it was opened with. Entering settles _activityId
 * once; after that activity() looks the activity up anew at each use, so its result must be
 * checked for null. The play counter is refreshed whenever the player's data is synchronized, and
 * the begin button leads either to the game or to buying a play.
 */
#include "qel/gameplay/minigame/view/VisitMediator.h"

#include "engine/Action.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"

namespace qel {

void VisitMediator::enterWithData(const OpenMiniGame& data) {
  auto& games = get<MiniGameSystem>();
  const BaseActivity* visit = games.getActivityByGameType(isSarvik() ? MiniGameType::kSarvik : MiniGameType::kPlumber);
  // An id from the caller wins. Without one, the running activity of this game type is taken, and
  // if there is none either, the id stays empty and the check below ends the visit.
  _activityId = data.activityId.empty() && visit ? visit->getId() : data.activityId;
  // The activity has ended meanwhile, or is closed.
  if (!activity() || !activity()->isOpen()) {
    showTip(text("MiniGame_Closed"));
    return after(0, [this] { dismiss(); });
  }
  mapEvent(EVT_ACTIVITY_CLOSE, &VisitMediator::activityClose);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &VisitMediator::refreshTimesView);
  onTap("beginbtn", &VisitMediator::tryBeginGame);
  onTap("addbtn", &VisitMediator::onClickBuyPlay);
  onTap("rulebtn", &VisitMediator::onClickRule);
  onTap("rankbtn", [this] { get<MiniGameSystem>().tryEnterActivityRank(_activityId); });
  onTap("rewardbtn", &VisitMediator::onClickReward);
  onTap("back_btn", [this] { dismiss(); });
  redPoint("rewardbtn", [this] { return activity() && activity()->hasSarvikRewardRedPoint(); });
  // The red points are asked for later too, when the activity may be gone, so both test for it
  // first.
  redPoint("beginbtn", [this] { return activity() && activity()->hasChallengeRedPoint(); });
  setText("title", text(isSarvik() ? "NinjaJump_Name" : "Plumber_Name"));
  setText("desc", text(isSarvik() ? "NinjaJump_Desc" : "Plumber_Desc"));
  setText("gameTimeDesLab", text(isSarvik() ? "NinjaJumpText_1" : "Plumber_UI1"));
  refreshActiveTime();
  refreshTimesView();
  if (Node* hero = view().find("skelBg")) hero->setScale(0.01f).run(scaleTo(0.1f, 1));
  games.markEntered(_activityId);
  // When this returns false, the rules don't open by themselves. Otherwise they follow 0.6 seconds
  // later.
  if (!MiniGameHost::markRulesSeen(client(), _activityId)) return;
  after(0.6f, [this] {
    // The player may have begun a play already.
    if (view().shown()) onClickRule();
  });
}

std::string VisitMediator::getMusicId() const {
  return isSarvik() ? "Mus_Sarvik_Ready" : QelAreaViewMediator::getMusicId();
}

bool VisitMediator::isSarvik() const { return getViewName() == kSarvikMainView.name; }

const MiniGameActivity* VisitMediator::activity() const { return findVisit(world(), _activityId); }

void VisitMediator::refreshActiveTime() {
  const MiniGameActivity* visit = activity();
  // A negative start time means there are no days to show, so the label is emptied.
  if (!visit || visit->getStartTime() < 0) return setText("activityTimeLab", "");
  const auto [first, last] = visitDays(*visit);
  setText("activityTimeLab", text("NinjaJumpTask_2") + " " + first + " – " + last);
}

// Without an activity the counter reads 0/0, the begin button is gray, and the button for more
// plays is visible but gray.
void VisitMediator::refreshTimesView() {
  const MiniGameActivity* visit = activity();
  const int left = visit ? visit->getCurTimes() : 0, all = visit ? visit->getSarvikAllTimes() : 0;
  setText("gameTimesLab", std::to_string(left) + "/" + std::to_string(all));
  // A free next play counts as well, so the player can begin even at 0 plays left.
  const bool canPlay = left > 0 || (visit && visit->isNextFree());
  GameStyle::setCostText(label("gameTimesLab"), canPlay);
  child("beginbtn").setGray(!canPlay);
  child("addbtn").setVisible(!canPlay);
  child("addbtn").setGray(!visit || !visit->canBuyTimesSarvik());
  child("limitRewardLable").setVisible(visit && visit->isLimitReward());
  if (!isSarvik()) setText("limitRewardLable", text(whyNoPrize(world())));
}

void VisitMediator::tryBeginGame() {
  auto& games = get<MiniGameSystem>();
  if (games.isForbidden()) return;
  const auto state = presentMiniGame(world(), _activityId);
  // Without a state or a play to use, the begin button acts like the one for more plays.
  if (!state || !state->canPlay()) return onClickBuyPlay();
  push(isSarvik() ? kSarvikGameView : kPlumberGameView, {.activityId = _activityId, .begin = true});
}

void VisitMediator::onClickBuyPlay() {
  // Only Sarvik's game checks the buying limit here and shows a tip. The plumber's goes straight
  // on to tryBuyTimes.
  if (isSarvik() && activity() && !activity()->canBuyTimesSarvik()) return showTip(text("NinjaJumpText_3"));
  get<MiniGameSystem>().tryBuyTimes(_activityId);
}

void VisitMediator::activityClose(const ActivityEvent& event) {
  // The event comes for other activities too, and those must not close this screen.
  if (event.activityId == _activityId) dismiss();
}

void VisitMediator::onClickRule() { popup(isSarvik() ? kSarvikRuleView : kPlumberRuleView); }

void VisitMediator::onClickReward() {
  // The activity can end while the screen is open, so the list is opened only if it is still
  // found.
  if (!activity()) return showTip(text("NinjaJumpText_17"));
  popup(kMiniGameRewardListView, {_activityId});
}

}  // namespace qel
