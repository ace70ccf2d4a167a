#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

#include "config/ConfigReader.h"
#include "engine/Scheduler.h"
#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/teambattle/api.h"
#include "qel/gameplay/teambattle/service/TeamBattleService.h"

namespace qel {

using namespace protocol::teambattle;

TeamBattleSystem::TeamBattleSystem(Client& client)
    : Actor(client),
      _team(client.world()),
      _fight(client, {.name = "TeamBattleResult",
                      .finish = ServerFight::by<TeamBattleService>(client, kFinishTeamBattle),
                      .late =
                          [this](const auto& outcome) {
                            const auto end = readFields<FinishedTeamBattle>(outcome.data);
                            if (end.result == kBattleSideA) showVictory(end, [] {});
                          },
                      .kind = SettingBattleTypes::kTeamBattle}) {
  get<ChatSystem>().setRoom(ChatTabType::kTeam, [this] { return _team.getTeamId(); });
  get<TeamBattleService>().listenInvitations(bind([this](const Value& invitation) { onInvited(invitation); }));
  keep(client.stage().scheduler().every(1, [this](float) {
    dropOldInvitations();
    if (!_invitations.empty() && mayShowInvitation()) showInvitation();
  }));
}

void TeamBattleSystem::requestTeam(const Ask<ChosenRival>& ask, const std::string& rivalId) {
  if (_team.isOpenToPlayer(rivalId))
    return this->ask(ask, {rivalId}, [this, joins = ask.opcode == kQuickJoin.opcode](const Nothing&) {
      // If no team waits for players, the server founds a new one.
      if (joins && _team.isAlone()) showTip(text("TeamBattle_NobodyWaits"));
    });
  const HeroBaseRow& hero = world().config().row<HeroBaseRow>(_team.getHeroIdByRivalId(rivalId));
  showTip(text("TeamBattle_Tip1", Value::map({{"hero", text(hero.name)}})));
}

void TeamBattleSystem::requestJoin(const std::string& teamId) {
  if (teamId.empty() || teamId == _team.getTeamId()) return;
  if (_team.isHasJoinTeam()) return showTip(text("TeamBattle_HasTeam"));
  ask(kJoinTeam, {teamId});
}

void TeamBattleSystem::requestLeaveTeam() {
  popup(kAlertView,
        {.content = text(_team.isAlone() ? "TeamBattle_UI8" : "TeamBattle_UI53"), .sureBtn = true, .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) ask(kLeaveTeam);
        });
}

void TeamBattleSystem::onInvited(const Value& invitation) {
  forgetInvitation(invitation["teamId"].view());
  _invitations.push_back(invitation);
  dropOldInvitations();
  if (!_invitations.empty()) mayShowInvitation() ? showInvitation() : showTip(invitationText());
}

void TeamBattleSystem::forgetInvitation(std::string_view team) {
  std::erase_if(_invitations, [team](const Value& one) { return one["teamId"].view() == team; });
}

/// Forgets invitations that have waited until the player has found a team, or until the next day, when their teams are
/// gone.
void TeamBattleSystem::dropOldInvitations() {
  const std::int64_t now = world().serverMillis();
  std::erase_if(_invitations, [&](const Value& one) {
    return _team.isHasJoinTeam() || !world().get<TimeUtil>().isSameDay(one["at"].integer(now) / 1000, now / 1000);
  });
}

/// Whether the player may be asked now: the last invitation is off the screen, and he isn't busy.
bool TeamBattleSystem::mayShowInvitation() const { return _question.expired() && mayInterrupt(client()); }

std::string TeamBattleSystem::invitationText() const {
  const Value& latest = _invitations.back();
  return text("TeamBattle_Invited",
              Value::map({{"name", latest["nickname"]}, {"rival", _team.getClubBossName(latest["rivalId"].view())}}));
}

/// Asks about the latest invitation, whose team is the likeliest to have room. It is kept until the player has
/// answered, because the popup may go with its screen.
void TeamBattleSystem::showInvitation() {
  const auto team = std::make_shared<std::string>(_invitations.back()["teamId"].text());
  _question = team;
  popup(kAlertView,
        {.content = invitationText(),
         .sureBtn = true,
         .cancelBtn = true,
         .closeTime = world().config().constant("TeamBattle_InviteSeconds").asInt()},
        [this, team, screen = client().scene().topView()](const AlertAnswer& answer) {
          // Its time has run out under another screen, where the player couldn't answer. So it comes again.
          if (client().scene().topView() != screen) return;
          forgetInvitation(*team);
          if (answer.response == AlertResponse::kOK)
            ask(kJoinTeam, {*team}, [this](const Nothing&) {
              // If the screen is open already, it changes to the team's page by itself.
              if (client().scene().getTopViewName() != kTeamBattleView.name) push(kTeamBattleView);
            });
        });
}

// --- the fights

void TeamBattleSystem::requestBattle() {
  if (!_fight.mayBegin()) return;
  if (_team.getTeamShortNums() == 0) return push(kTeamBattleEmbattleView);
  const auto question = [this] { return text("TeamBattle_UI9", Value::map({{"num", _team.getTeamShortNums()}})); };
  // Players may join while the question is open. When the team is complete, the question closes.
  const auto stayTrue = [this, question](QelPopupViewMediator& alert, Node&) {
    alert.mapEvent(EVT_PLAYER_SYNCHRONIZED, [this, question, &alert](const Value&) {
      if (_team.getTeamShortNums() == 0) return alert.close();
      alert.setText("main.content_text", question());
    });
  };
  popup(kAlertView, {.content = question(), .sureBtn = true, .cancelBtn = true, .extraCreateUI = stayTrue},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) push(kTeamBattleEmbattleView);
        });
}

void TeamBattleSystem::requestEnter(const TeamBattle::Places& places) {
  std::map<std::string, int> cells;
  for (const auto& [slot, cell] : places) cells[std::to_string(slot)] = cell;
  ask(kEnterTeamBattle, {cells}, [this](const Value& battle) { begin(battle); });
}

void TeamBattleSystem::begin(const Value& battle) {
  const Value numbers = Value::map({{"num1", battle["stage"]["level"]}, {"num2", _team.getChallengeTimes()}});
  BattlePlay screen = _fight.screen(world().config().constant("TeamBattle_StageBattle").view(), "BG_TeamBattle");
  screen.options.title = _team.getClubBossName(_team.getRivalId()) + " \u00B7 " + text("TeamBattle_Fight", numbers);
  screen.back = Route::to(kTeamBattleView);
  _fight.play({.screen = std::move(screen),
               .setup = teamBattle(world(), battle["stage"], battle["playerData"]),
               .battle = battle,
               .done = [this](const Value& data, auto leave) {
                 showResult(readFields<FinishedTeamBattle>(data), std::move(leave));
               }});
}

void TeamBattleSystem::showResult(const FinishedTeamBattle& end, std::function<void()> leave) {
  if (end.result == kBattleSideA) return showVictory(end, std::move(leave));
  popup(kNewStageLoseView, {.hp = end.hp, .hpTotal = end.hpTotal, .growthHelps = false, .closed = leave});
}

void TeamBattleSystem::showVictory(const FinishedTeamBattle& end, std::function<void()> leave) {
  const int all = _team.getChallengeTimes();
  // After the day of the fight the team doesn't exist any more, and its box comes by mail.
  const char* content = end.passStages < all ? (end.parted ? "TeamBattle_WonYesterday" : "TeamBattle_WonOne")
                                             : (end.parted ? "TeamBattle_WonAllYesterday" : "TeamBattle_WonAll");
  popup(kAlertView,
        {.title = text("TeamBattle_Won"),
         .content = text(content, Value::map({{"num1", end.passStages}, {"num2", all}})),
         .sureBtn = true},
        [leave](const AlertAnswer&) { leave(); });
}

}  // namespace qel
