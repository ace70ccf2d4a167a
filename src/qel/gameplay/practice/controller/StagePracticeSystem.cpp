/*
 * Leads a practice fight from the request to the way back. requestEnter asks the server, begin
 * builds the battle screen from the lesson's row and starts it through _fight with the server's
 * answer, and the callbacks set on the screen lead on to the guidance, a restart or the result.
 * _findLessonScreen links these steps: it is set when a screen opens and cleared when the next
 * fight begins or the player has seen the end. Since lessonScreen() can be null at any step, every
 * pause and resume checks it first.
 */
#include "qel/gameplay/practice/controller/StagePracticeSystem.h"

#include "config/ConfigReader.h"
#include "protocol/practice.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/Service.h"
#include "qel/battle/extensions/PracticeBattle.h"
#include "qel/battle/view/BattleEndView.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/practice/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::practice;

StagePracticeSystem::StagePracticeSystem(Client& client)
    : Actor(client),
      _fight(client, {.name = "PracticeResult",
                      .finish = ServerFight::by<Service>(client, kFinishPractice),
                      .kind = SettingBattleTypes::kPractice}) {
  mapEvent(EVT_PLAYER_LEVELUP, [this](const auto&) { checkHasNewOpen(); });
}

void StagePracticeSystem::checkHasNewOpen() {
  // Returns from both loops at the first locked point that may open. The request names no point,
  // so one is enough however many are due.
  for (const StagePractices::Map& map : practices().maps())
    for (const auto& point : map.points)
      if (point->isLock() && practices().mayOpen(*point)) return get<Service>().ask(kOpenPractice);
}

void StagePracticeSystem::requestEnter(const std::string& pointId, std::function<void()> refused) {
  // Calling an empty std::function would throw, so a missing `refused` is tested for.
  if (!_fight.mayBegin()) return refused ? refused() : void();
  // The player may begin again from within a lesson. The running lesson is only paused until the server has agreed, and
  // goes on if there is no connection.
  if (lessonScreen() && client().gameServer().link().state() != GameLink::State::Open)
    return showTip(text("Net_Repairing"));
  // Runs if the request fails. It looks for the screen again, because the player may have left the
  // lesson in the meantime.
  const std::function<void()> resume = bind([this, refused] {
    if (lessonScreen()) lessonScreen()->resume();
    if (refused) refused();
  });
  if (lessonScreen()) lessonScreen()->pause();
  // The lambdas copy pointId, as the reference may no longer be valid when the answer arrives. On
  // success the paused lesson isn't resumed, because begin starts a new fight.
  get<Service>().ask(kEnterPractice, {pointId}, bind([=, this](const Value& data) { begin(pointId, data); }), resume);
}

BattleScreen* StagePracticeSystem::lessonScreen() const {
  BattleScreen* found = nullptr;
  if (_findLessonScreen) _findLessonScreen(found);
  return found;
}

void StagePracticeSystem::begin(const std::string& pointId, const Value& battle) {
  // Cuts the link to the former screen, so lessonScreen() gives null until the new one has opened.
  _findLessonScreen = {};
  const StagePracticePoint& point = *practices().getPointById(pointId);
  const auto row = point.getConfig();
  const bool isLesson = point.isTeach();
  BattlePlay screen = _fight.screen(row["StageBattleConfig"].view(), row["Background"].view());
  // Lessons and challenges begin without auto play, whatever the player's settings are, because players learn nothing
  // from watching.
  screen.options.autoPlay = false;
  screen.autoChanged = {};
  // A challenge still offers the button, so the player may turn auto play on. A lesson hides it.
  screen.options.autoButton = {.shown = !isLesson};
  screen.options.title = point.getName();
  screen.loading = row["LoadingBorad"];
  if (!isLesson)
    for (const StagePracticePoint::StarCond& star : point.getStarCondDescs()) screen.options.stars.push_back(star.desc);
  // Has to follow the loop, so that it copies the finished list.
  screen.options.conditions = screen.options.stars;
  // beginsWithGuidance runs here, before the screen opens, and already notes explanations that
  // appear only once as seen.
  screen.opened = bind([=, this, reads = beginsWithGuidance(point)](BattleScreen& opened) {
    // Binding to the opened screen ties the captured reference to that screen's life, so it can't
    // be used after the screen is gone.
    _findLessonScreen = dynamic_cast<Owner&>(opened).bind([&opened](BattleScreen*& found) { found = &opened; });
    if (reads) showGuidance(pointId);
  });
  screen.help = bind([=, this] { showGuidance(pointId); });
  // A restart goes through requestEnter, so it fetches a new battle from the server. Lessons get
  // no restart here.
  if (!isLesson) screen.restart = bind([=, this] { requestEnter(pointId); });
  screen.seen = bind([=, this](const BattleEnd& end) {
    _findLessonScreen = {};
    // A lesson, or a challenge that the player broke off, goes straight back without a result.
    if (isLesson || end.reason == "PLAYER_LEFT") return leaveBattle(client(), Route::to(kStagePracticeView, {pointId}));
    showResult(pointId, end);
  });
  // Moves the screen away, so all its options and callbacks must be set above.
  _fight.play({.screen = std::move(screen),
               .setup = practiceBattle(world(), row, client().roleId()),
               .battle = battle,
               .guide = lessonOf(row),
               .params = Value::map({{"pointId", pointId}})});
}

bool StagePracticeSystem::beginsWithGuidance(const StagePracticePoint& point) {
  if (point.getPopGuidanceState() != StagePracticeGuidanceState::kOnlyPopOnce) return point.needPopGuidance();
  LocalStorage notes = notesOf(client());
  const std::string seen = "PracticeWords_" + point.getId();
  if (notes.boolean(seen)) return false;
  // Asking counts as seeing: the first call for a point returns true, later ones false. Call it
  // just once for each start.
  notes.set(seen, true);
  return true;
}

/// Shows the result of a challenge: which stars the player has earned, and hints after a defeat.
void StagePracticeSystem::showResult(const std::string& pointId, const BattleEnd& end) {
  const StagePracticePoint& point = *practices().getPointById(pointId);
  const int defeated = _fight.session()->simulator().summary(true).players.at(client().roleId()).unitsDeath;
  const std::set<int> met = point.starsOf(end.won, defeated);
  BattleResultCard card{.won = end.won, .reason = end.reason, .leadsHome = false};
  // Stars are numbered from 1. The list is still empty for the first star, so 0 + 1 looks up star
  // 1 in `met`, then 1 + 1 looks up star 2.
  for (const StagePracticePoint::StarCond& star : point.getStarCondDescs())
    card.stars.push_back({star.desc, met.contains(static_cast<int>(card.stars.size()) + 1)});
  if (!end.won)
    for (const Value& prompt : point.getConfig()["LosePrompt"].items())
      card.hint += (card.hint.empty() ? "" : "\n") + text(prompt.view());
  const Route back = Route::to(kStagePracticeView, {pointId});
  popup(kBattleResultView, card, [=, this](const BattleResultAnswer& answer) {
    const auto leave = [this, back] { leaveBattle(client(), back); };
    // If the new fight is refused, `leave` takes the player back to the practice screen instead of
    // leaving them at a finished battle.
    if (answer == BattleResultAnswer::Again) return requestEnter(pointId, leave);
    if (answer == BattleResultAnswer::Leave) return leave();
    // The remaining answer replays the fight from the session's records, and then returns by the
    // same route.
    const auto& session = _fight.session();
    playBattle(client(), {.records = {session, &session->records()}, .back = back});
  });
}

void StagePracticeSystem::showGuidance(const std::string& pointId) {
  if (lessonScreen()) lessonScreen()->pause();
  popup(kStagePracticeHelpTipView, {pointId}, [this](const None&) {
    // Looks for the screen again, since it may have closed while the popup was open.
    if (lessonScreen()) lessonScreen()->resume();
  });
}

void StagePracticeSystem::requestReward(const std::string& pointId, bool fullStars,
                                        std::function<void(const Rewards&)> done) {
  get<Service>().ask(kGetPracticeReward, {pointId, fullStars ? "fullStarReward" : "firstPassReward"},
                     bind([done](const protocol::develop::GivenBack& given) { done(given.reward.read()); }));
}

void StagePracticeSystem::requestBest(const std::string& pointId, std::function<void()> done) {
  get<Service>().ask(kGetPracticeBest, {pointId}, bind([=, this](const QuickestPlayer& best) {
                       if (!best.value) return;
                       // Stores the result in the point first, so that `done` can read it there.
                       practices().getPointById(pointId)->getPlayerInfo().sync(best);
                       done();
                     }));
}

}  // namespace qel
