/*
 * Runs the main screen of the club boss, where the height of his figure shows his health. The
 * state lives in the club boss system: taps send requests there, news of changed data comes back
 * as an event, and refresh redraws the screen from what is stored. The figure is built again when
 * another boss has come, and is otherwise moved. Hits set a flag that a timer turns into at most
 * one request per interval, which brings the names of those who hit.
 */
#include "qel/gameplay/club/view/ClubBossMediator.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/PaperString.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/AlertView.h"
#include "qel/base/ScreenLayers.h"
#include "qel/gameplay/club/view/ClubBossParts.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/common/WayBack.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/team/api.h"

namespace qel {

void ClubBossMediator::enterWithData(const ShowClubBoss& data) {
  showTopInfo(*this, text("Club_Boss_Title"));
  // The handlers look up the current boss when tapped. An id stored here would be wrong once the
  // next boss has come.
  onTap("btn_fight", [this] { _system.requestBeginFight(boss().currPoint.id); });
  onTap("btn_quick", &ClubBossMediator::askQuickFight);
  onTap("btn_team", &ClubBossMediator::openTeam);
  onTap("btn_rewards", [this] { popup(kClubBossGetRewardView); });
  onTap("btn_rank", [this] { popup(kClubBossRankView, {.pointId = boss().currPoint.id}); });
  onTap("btn_members", [this] { openPoint(boss().currPoint.id); });
  onTap("race", [this] { popup(kClubBossRankView, {.pointId = boss().currPoint.id, .clubs = true}); });
  for (int index = 1; index <= 3; ++index)
    onTap("chart.box" + std::to_string(index), [this, index] { openBox(index); });
  redPoint("btn_rewards", [this] { return _system.getRedPointSta(); });
  redPoint("btn_team", [this] { return _system.isCanEmbattle(); });
  // A change of health marks a new hit. The flag is combined with its old value, so that other
  // news arriving before the next request does not clear it.
  mapEvent(EVT_CLUBBOSS_GETDATA_SUCC, [this](const ClubBossNews& news) {
    refresh();
    _hasNewHit = _hasNewHit || news.typeStr == "hp";
  });
  // This push concerns the boxes and the red points, so the boss is not moved and the lists of
  // players are not rebuilt.
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, [this](const None&) {
    showBoxes();
    refreshRedPoints();
  });
  mapEvent(EVT_CLUBBOSS_OPEN_BATTLETEAM_SUCC, [this](const None&) { openTeam(); });
  // Draws the stored data at once, so that the screen is not empty while the request below is
  // under way.
  refresh();
  // The server sends nothing when the boss's hours begin or end, nor for each small hit by a neighbour.
  every(60, [this] {
    // Besides redrawing, this sets the flag as if there had been a hit, so the next turn of the
    // timer below asks the server.
    refresh();
    _hasNewHit = true;
  });
  // After a hit, asks the server who it was, but not for each hit, because every player who has this screen open asks.
  askEvery(5, [this] {
    // Reads and clears the flag in one step. Three hits within an interval thus lead to one
    // request, and a hit that arrives while it is under way sets the flag again for the next.
    if (std::exchange(_hasNewHit, false)) _system.requestEnter({}, Service::Waiting::Hidden);
  });
  // A link may open the screen with old data.
  _system.requestEnter(bind([this, fought = data.pointId] {
                         // The details open by themselves if the caller named a boss and the
                         // player still has fights left. This waits for the answer, because the
                         // stored number of fights may be old.
                         if (!fought.empty() && _system.getChallengeTimes() > 0) openPoint(fought);
                       }),
                       Service::Waiting::Hidden);
}

void ClubBossMediator::resumeWithData(const Payload&) { _system.requestEnter({}, Service::Waiting::Hidden); }

void ClubBossMediator::onBack() { goBack(*this, Route::to(kClubView)); }

// The popup takes the ranking as its data, so it opens when the answer has come.
void ClubBossMediator::openPoint(const std::string& id) {
  _system.requestPointInfo(id, bind([this, id](const protocol::club::BossDamageRanking& hitters) {
                             popup(kClubBossPointDetailView, {hitters, id});
                           }));
}

/// Lets the player's team fight by itself. That uses up all fights that he has left today, so he is asked first.
void ClubBossMediator::askQuickFight() {
  // The number in the question is the one from the moment of the tap. One fight has a wording of
  // its own.
  const int times = _system.getChallengeTimes();
  const std::string question =
      text(times > 1 ? "ClubBoss_AllTickets" : "ClubBoss_LastTicket", Value::map({{"num", times}}));
  popup(kAlertView, {.content = question, .sureBtn = true, .cancelBtn = true}, [this](const AlertAnswer& answer) {
    if (answer.response == AlertResponse::kOK) _system.requestOneKeyClubBossFight(boss().currPoint.id);
  });
}

void ClubBossMediator::openTeam() {
  push(kTeamEmbattleMainView,
       {.teamType = std::string(TeamType::kClubBoss), .environment = std::string(GameEnvType::kClubBoss)});
}

// Redraws the screen from the stored state without asking the server, so it can be called as often
// as needed.
void ClubBossMediator::refresh() {
  const bool there = _system.hasChallengePoint();
  // With no boss to fight, these parts are hidden and the method ends here, since the lines below
  // read the current boss.
  for (const char* part : {"stage", "chart", "race", "btn_fight", "btn_quick"}) child(part).setVisible(there);
  if (!there) return setText("round.text", text("ClubBoss_Asleep"));
  if (_shown != boss().currPoint.id)
    showClubBoss();
  else
    moveBoss(true);
  const std::vector<std::string> points = _system.rules().getClubBossPoint();
  // The position in the list of bosses plus 1, so the third of five is shown as 3 of 5.
  const auto place = std::ranges::find(points, boss().currPoint.id) - points.begin() + 1;
  const std::string name = text(_system.rules().getPoint(boss().currPoint.id)["EnemyName"].view());
  setText("round.text", name + ", " + text("ClubBoss_Round", Value::map({{"num", place}, {"max", points.size()}})));
  const bool asleep = !_system.getChallengeOpenState();
  // Outside the boss's hours the fights count as 0, although the player may have some left. The
  // label tells the two cases apart by testing for sleep first.
  const int times = asleep ? 0 : _system.getChallengeTimes();
  showFightsLeft(*this, child("btn_fight"), times);
  setText("btn_fight.what", text(asleep ? "ClubBoss_Asleep" : times > 0 ? "ClubBoss_Fight" : "Club_DoneToday"));
  // The quick fight is offered for a boss whose id is among those already fought.
  child("btn_quick").setVisible(_system.getChallengeState() && boss().fought.contains(boss().currPoint.id));
  setText("btn_quick.tickets", std::to_string(times));
  const ClubBossPkClubInfo& own = boss().pkInfo.selfPkInfo;
  setText("btn_members.came",
          text("ClubBoss_CameShort", Value::map({{"num", own.attendMemberCount}, {"max", own.allMemberCount}})));
  showBoxes();
  showRace();
  showHits("hits", boss().pkInfo.selfPkInfo);
  showHits("rivals", boss().pkInfo.rivalPkInfo);
  refreshRedPoints();
}

// Builds the backdrop, the boss and his companion for the current boss and remembers the id, by
// which refresh sees whether this is needed again.
void ClubBossMediator::showClubBoss() {
  _shown = boss().currPoint.id;
  const auto point = _system.rules().getPoint(_shown);
  const auto background = world().config().row<"Background">(point["Background"].view());
  Node& backdrop = child("backdrop");
  backdrop.removeChildren();
  addFilling(backdrop, std::make_unique<Backdrop>(background["BackgroundPic"].view(), Backdrop::View::Battle));
  Node& stand = child("stage.hole.boss");
  stand.removeChildren();
  // The figure has to be the first child of this node, because moveBoss casts the first child to
  // Figure.
  stand.make<Figure>(point["PointHead"].view(), 2.75f);
  // The second enemy of the boss's army stands beside him.
  Node& friendly = child("stage.friend");
  friendly.removeChildren();
  const Value& army = world().config().row<"StageArmy">(point["StageArmy"].at(0).view())["enemies"];
  const auto other = world().config().row<"StageEnemy">(army.at(1)["id"].view());
  if (!other.isNull()) friendly.make<Figure>(other["BattleModel"].view(), 0.9f);
  // A new figure has no earlier height to move from, so it is placed at once.
  moveBoss(false);
}

/// Moves the boss up or down so that his visible height shows his health. Outside his hours only his hat is visible,
/// and moves gently.
void ClubBossMediator::moveBoss(bool animated) {
  constexpr float kChartLow = 141, kChartHigh = 571, kHoleLow = 142, kHat = 84;
  const bool asleep = !_system.getChallengeOpenState();
  const int hpPct = std::max(boss().currPoint.hpPct, 0);
  // Height of the health line on the chart. Full health gives 571, half 141 + 430 / 2 = 356, none
  // 141.
  const float top = kChartLow + (kChartHigh - kChartLow) * static_cast<float>(hpPct) / protocol::club::kFullBossHealth;
  Node& stand = child("stage.hole.boss");
  const auto& figure = static_cast<Figure&>(*stand.children().front());
  // The lower edge is placed so that the wanted part of the figure rises above the hole. At half
  // health 356 - 142 = 214 must be visible, so a figure 500 high goes to -286. The horizontal
  // position can be read even during a movement, since the boss moves up and down only.
  const Vec2 feet{stand.position().x, (asleep ? kHat : top - kHoleLow) - figure.height()};
  // An old movement has to end first, or it would go on together with the new one.
  stand.stopActions();
  if (asleep)
    stand.setPosition(feet).run(
        repeatForever(sequence({moveBy(1.6f, {0, 10}).eased(Ease::sine), moveBy(1.6f, {0, -10}).eased(Ease::sine)})));
  else if (animated)
    stand.run(moveTo(1.2f, feet));
  else
    stand.setPosition(feet);
  view().child<PaperString>("stage.level").setPoints({{512, top}, {772, top - 2}});
  Node& mark = child("chart.mark");
  // The mark follows the health line at a fixed distance: a line at 356 puts it at 223.
  mark.setPosition(mark.position().x, top - 133);
  setText("chart.mark.pct", exactBossPercent(hpPct) + "%");
}

// Sets the three boxes to glowing, closed or faded. A box belongs to a key made of the boss's id
// and the box number, such as "7_2" for the second box of boss "7".
void ClubBossMediator::showBoxes() {
  // The push event calls this method directly, so it needs its own check for a boss.
  if (!_system.hasChallengePoint()) return;
  const std::string id = boss().currPoint.id;
  const auto rewards = _system.rules().getPointReward(boss(), id);
  for (int index = 1; index <= 3; ++index) {
    const std::string key = id + "_" + std::to_string(index), box = "chart.box" + std::to_string(index);
    const bool ready = rewards && std::any_of(rewards->begin(), rewards->end(),
                                              [&](const ClubBossReward& one) { return one.key == key; });
    child(box + ".glow").setVisible(ready);
    child(box + ".ready").setVisible(ready);
    child(box + ".closed").setVisible(!ready);
    // A box whose reward has been taken looks closed, but faded.
    child(box).setOpacity(boss().rewardTaken.contains(key) ? 110 : 255);
  }
}

// A box that is ready is requested from the server. For another box a popup shows what is inside
// and the health at which it opens.
void ClubBossMediator::openBox(int index) {
  const std::string id = boss().currPoint.id, key = id + "_" + std::to_string(index);
  const auto point = _system.rules().getPoint(id);
  const auto place = static_cast<std::size_t>(index) - 1;
  const auto rewards = _system.rules().getPointReward(boss(), id);
  const bool ready = rewards && std::any_of(rewards->begin(), rewards->end(),
                                            [&](const ClubBossReward& one) { return one.key == key; });
  if (ready) return _system.requestPointProgressReward(id, index);
  // The table holds the share of health that must be gone, the text names what is left: 0.3
  // becomes 70.
  const double left = 100 - 100 * point["ProgressPoint"].at(place).number();
  popup(kRewardBoxView,
        {.desc = text("Club_Boss_UI45", Value::map({{"pct", left}})),
         .rewards = world().get<RewardSystem>().getContent(point["ProgressReward"].at(place).text()),
         .state = boss().rewardTaken.contains(key) ? RewardBox::State::kReceived : RewardBox::State::kClosed});
}

void ClubBossMediator::showRace() {
  const ClubBossPkInfo& race = boss().pkInfo;
  // There is no race on the first boss or without a rival club.
  child("race").setVisible(!race.firstPoint && !race.rivalPkInfo.clubName.empty());
  view().child<Sprite>("race.emblem").setPicture(Pictures::icon(race.rivalPkInfo.icon, 46));
  setText("race.club", race.rivalPkInfo.clubName);
  setText("race.pct", bossPercent(race.rivalPkInfo.hpPct) + "%");
  // Compares the percentages in the form shown to the player. Two clubs with the same number on
  // the screen are level, even if their exact health differs.
  const bool level = bossPercent(race.selfPkInfo.hpPct) == bossPercent(race.rivalPkInfo.hpPct);
  // `race.top` may be outdated, because the server pushes hits of the player's club without it. So the health is
  // compared here.
  const bool leads = race.selfPkInfo.hpPct < race.rivalPkInfo.hpPct;
  // Being level is tested first, because a tiny lead would otherwise show as ahead beside equal
  // numbers. Less health left on the own boss means a lead.
  setText("race.state", text(level ? "ClubBoss_Level" : leads ? "ClubBoss_Ahead" : "ClubBoss_Behind"));
  GameStyle::setTrendText(label("race.state"), leads || level);
}

/// Shows the players of a club who have dealt most damage. A tap on one of them likes him, which is possible a few
/// times a day.
void ClubBossMediator::showHits(const char* place, const ClubBossPkClubInfo& club) {
  Node& hits = child(place);
  hits.removeChildren();
  // ClubBoss::likedIds also has those whom the player liked on earlier days. His own data has only those of today.
  const Value& today = world().get<PlayerSync>().part("playerClub")["clubBossInfo"]["likedIds"];
  for (const auto& [rank, one] : club.topPlayers) {
    Node& hit = hits.add(child("hit").clone());
    hit.setVisible(true);
    get<IconFactory>().showPlayer(hit.child("head"), one.headImg);
    hit.child<Label>("name").setText(one.nickname);
    hit.child<Label>("pct").setText(GameStyle::amountText(static_cast<std::int64_t>(one.dps)));
    // Damage below 1 would be cut to 0 by the conversion above, so the number is hidden.
    hit.child("pct").setVisible(one.dps >= 1);
    const bool liked = std::ranges::any_of(today.items(), [&](const Value& rid) { return rid.view() == one.rid; });
    // A like needs three things: likes left today, a player other than oneself, and one not yet
    // liked today. Otherwise the row gets neither the sign nor a tap.
    const bool open = boss().likeTimes > 0 && one.rid != world().get<Player>().getRid() && !liked;
    hit.child("clap").setVisible(open);
    if (!open) continue;
    // The ids are copied into the handler, since the club's data can be replaced while the row is
    // on the screen. After the like a full refresh rebuilds the rows, so that the number of likes
    // left is taken into account everywhere.
    onTap(hit, [this, rid = one.rid, clubId = club.clubId] {
      _system.requestAddLikeNum(rid, clubId, bind([this] { refresh(); }));
    });
  }
}

}  // namespace qel
