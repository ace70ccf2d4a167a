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
  for (const StagePractices::Map& map : practices().maps())
    for (const auto& point : map.points)
      if (point->isLock() && practices().mayOpen(*point)) return get<Service>().ask(kOpenPractice);
}

void StagePracticeSystem::requestEnter(const std::string& pointId, std::function<void()> refused) {
  if (!_fight.mayBegin()) return refused ? refused() : void();
  // The player may begin anew from within a lesson. The old one is only paused until the server has agreed, and without
  // a connection it goes on.
  if (lesson() && client().gameServer().link().state() != GameLink::State::Open) return showTip(text("Net_Repairing"));
  const std::function<void()> goOn = bind([this, refused] {
    if (lesson()) lesson()->resume();
    if (refused) refused();
  });
  if (lesson()) lesson()->pause();
  get<Service>().ask(kEnterPractice, {pointId}, bind([=, this](const Value& data) { begin(pointId, data); }), goOn);
}

BattleScreen* StagePracticeSystem::lesson() const {
  BattleScreen* found = nullptr;
  if (_lesson) _lesson(found);
  return found;
}

void StagePracticeSystem::begin(const std::string& pointId, const Value& battle) {
  _lesson = {};
  const StagePracticePoint& point = *practices().getPointById(pointId);
  const auto row = point.getConfig();
  const bool teaches = point.isTeach();
  BattlePlay screen = _fight.screen(row["StageBattleConfig"].view(), row["Background"].view());
  // Lessons begin at normal speed and without auto play, whatever the player's settings are, because nobody learns from
  // watching.
  screen.options.speed = 1;
  screen.options.autoPlay = false;
  screen.speedChanged = {};
  screen.autoChanged = {};
  screen.options.autoButton = {.shown = !teaches};
  screen.options.title = point.getName();
  screen.loading = row["LoadingBorad"];
  if (!teaches)
    for (const StagePracticePoint::StarCond& star : point.getStarCondDescs()) screen.options.stars.push_back(star.desc);
  screen.options.conditions = screen.options.stars;
  screen.opened = bind([=, this, reads = beginsWithWords(point)](BattleScreen& opened) {
    _lesson = dynamic_cast<Owner&>(opened).bind([&opened](BattleScreen*& found) { found = &opened; });
    if (reads) explain(pointId);
  });
  screen.help = bind([=, this] { explain(pointId); });
  if (!teaches) screen.restart = bind([=, this] { requestEnter(pointId); });
  screen.seen = bind([=, this](const BattleEnd& end) {
    _lesson = {};
    if (teaches || end.reason == "PLAYER_LEFT") return leaveBattle(client(), Route::to(kStagePracticeView, {pointId}));
    showResult(pointId, end);
  });
  _fight.play({.screen = std::move(screen),
               .setup = practiceBattle(world(), row, client().roleId()),
               .battle = battle,
               .guide = lessonOf(row),
               .params = Value::map({{"pointId", pointId}})});
}

bool StagePracticeSystem::beginsWithWords(const StagePracticePoint& point) {
  if (point.getPopGuidanceState() != StagePracticeGuidanceState::kOnlyPopOnce) return point.needPopGuidance();
  LocalStorage notes = notesOf(client());
  const std::string told = "PracticeWords_" + point.getId();
  if (notes.boolean(told)) return false;
  notes.set(told, true);
  return true;
}

/// Shows which stars a challenge has earned, and after a defeat also hints.
void StagePracticeSystem::showResult(const std::string& pointId, const BattleEnd& end) {
  const StagePracticePoint& point = *practices().getPointById(pointId);
  const int fallen = _fight.session()->simulator().summary(true).players.at(client().roleId()).unitsDeath;
  const std::set<int> met = point.starsOf(end.won, fallen);
  BattleResultCard card{.won = end.won, .reason = end.reason, .leadsHome = false};
  for (const StagePracticePoint::StarCond& star : point.getStarCondDescs())
    card.stars.push_back({star.desc, met.contains(static_cast<int>(card.stars.size()) + 1)});
  if (!end.won)
    for (const Value& prompt : point.getConfig()["LosePrompt"].items())
      card.hint += (card.hint.empty() ? "" : "\n") + text(prompt.view());
  const Route hall = Route::to(kStagePracticeView, {pointId});
  popup(kBattleResultView, card, [=, this](const BattleResultAnswer& answer) {
    const auto leave = [this, hall] { leaveBattle(client(), hall); };
    if (answer == BattleResultAnswer::Again) return requestEnter(pointId, leave);
    if (answer == BattleResultAnswer::Leave) return leave();
    const auto& session = _fight.session();
    playBattle(client(), {.records = {session, &session->records()}, .back = hall});
  });
}

void StagePracticeSystem::explain(const std::string& pointId) {
  if (lesson()) lesson()->pause();
  popup(kStagePracticeHelpTipView, {pointId}, [this](const None&) {
    if (lesson()) lesson()->resume();
  });
}

void StagePracticeSystem::requestReward(const std::string& pointId, bool fullStars,
                                        std::function<void(const Rewards&)> done) {
  get<Service>().ask(kGetPracticeReward, {pointId, fullStars ? "fullStarReward" : "firstPassReward"},
                     bind([done](const protocol::develop::GivenBack& given) { done(given.reward.read()); }));
}

void StagePracticeSystem::requestBest(const std::string& pointId, std::function<void()> done) {
  get<Service>().ask(kGetPracticeBest, {pointId}, bind([=, this](const BestLearner& best) {
                       if (!best.value) return;
                       practices().getPointById(pointId)->getPlayerInfo().sync(best);
                       done();
                     }));
}

}  // namespace qel
