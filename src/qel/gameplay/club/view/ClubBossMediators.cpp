/*
 * Draws the screens around the club boss: the boss himself, the details of one boss, the result of
 * a fight, the rankings and the rewards that wait. They take names, pictures and reward steps from
 * the rules of the club boss system. The main screen redraws stored state when news comes, while
 * the detail and ranking popups also keep data from the server for themselves. Rewards are matched
 * by key throughout: the boss's id with the number of a step, or the id alone for beating him.
 */
#include "qel/gameplay/club/view/ClubBossMediators.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Place.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/PaperString.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/gameplay/club/view/LoosePlace.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/common/WayBack.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/team/api.h"

namespace qel {

using namespace protocol::club;

namespace {

/// Ten-thousandths as players read them: 6,210 is 62%, and what is left is never nothing.
std::string percent(int hpPct) { return std::to_string(hpPct > 0 ? std::max(hpPct / 100, 1) : 0); }

// Shows up to two tickets for the fights left. With 1 the first is visible, with 2 or more both
// are, and with none the button turns grey.
void showTickets(Node& button, int times) {
  button.child("ticket1").setVisible(times > 0);
  button.child("ticket2").setVisible(times > 1);
  button.setGray(times < 1);
}

}  // namespace

// --- at the trap

void ClubBossMediator::enterWithData(const ShowClubBoss& data) {
  showTopInfo(*this, text("Club_Boss_Title"));
  // The id is read at the tap, because another boss may have come since the screen was opened.
  onTap("btn_fight", [this] { _system.requestBeginFight(boss().currPoint.id); });
  onTap("btn_quick", [this] { _system.requestOneKeyClubBossFight(boss().currPoint.id); });
  onTap("btn_team", &ClubBossMediator::openTeam);
  onTap("btn_rewards", [this] { popup(kClubBossGetRewardView); });
  onTap("btn_rank", [this] { popup(kClubBossRankView, {.pointId = boss().currPoint.id}); });
  onTap("btn_members", [this] { openPoint(boss().currPoint.id); });
  onTap("race", [this] { popup(kClubBossRankView, {.pointId = boss().currPoint.id, .clubs = true}); });
  // The number is copied into each handler. A reference would outlive the loop variable.
  for (int index = 1; index <= 3; ++index)
    onTap("chart.box" + std::to_string(index), [this, index] { openBox(index); });
  redPoint("btn_rewards", [this] { return _system.getRedPointSta(); });
  redPoint("btn_team", [this] { return _system.isCanEmbattle(); });
  // The news is passed on to refresh, which moves the boss gently when it is about his health. The
  // other callers pass empty news, and he is placed without a movement.
  mapEvent(EVT_CLUBBOSS_GETDATA_SUCC, &ClubBossMediator::refresh);
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, [this](const None&) {
    showBoxes();
    refreshRedPoints();
  });
  mapEvent(EVT_CLUBBOSS_OPEN_BATTLETEAM_SUCC, [this](const None&) { openTeam(); });
  // Shows what is stored while the request below is still under way.
  refresh({});
  every(60, [this] { refresh({}); });  // he falls asleep, and wakes
  // Whoever comes by a link sees him as he is.
  _system.requestEnter(bind([this, fought = data.pointId] {
                         // The details open after the answer, when the number of fights is up to
                         // date, and only if the caller named a boss.
                         if (!fought.empty() && _system.getChallengeTimes() > 0) openPoint(fought);
                       }),
                       false);
}

void ClubBossMediator::resumeWithData(const Payload&) { _system.requestEnter({}, false); }

void ClubBossMediator::onBack() { goBack(*this, Route::to(kClubView)); }

void ClubBossMediator::openPoint(const std::string& id) {
  // The popup gets the answer together with the id that was asked for, as the current boss may be
  // another by then.
  _system.requestPointInfo(id, bind([this, id](const Value& data) { popup(kClubBossPointDetailView, {data, id}); }));
}

void ClubBossMediator::openTeam() {
  push(kTeamEmbattleMainView,
       {.teamType = std::string(TeamType::kClubBoss), .environment = std::string(GameEnvType::kClubBoss)});
}

// Redraws the screen from the stored state. The news matters for one thing: whether a boss already
// on the screen sinks visibly or jumps to his height.
void ClubBossMediator::refresh(const ClubBossNews& news) {
  const bool there = _system.hasChallengePoint();
  for (const char* part : {"stage", "chart", "race", "btn_fight", "btn_quick"}) child(part).setVisible(there);
  // Without a boss the rest of the method has nothing to read, so it ends with a text in place of
  // his name.
  if (!there) return setText("round.text", text("ClubBoss_Asleep"));
  // The figures are built again for a new id alone. For the same boss, moving him is enough.
  if (_shown != boss().currPoint.id)
    showGiant();
  else
    sink(news.typeStr == "hp");
  const std::vector<std::string> points = _system.rules().getClubBossPoint();
  // Distance from the start of the list plus 1, so that the first boss is number 1.
  const auto place = std::find(points.begin(), points.end(), boss().currPoint.id) - points.begin() + 1;
  const std::string name = text(_system.rules().getPoint(boss().currPoint.id)["EnemyName"].view());
  setText("round.text",
          name + ", " + text("ClubBoss_Round", Value::map({{"num", place}, {"max", points.size()}})));
  const bool asleep = !_system.getChallengeOpenState();
  // While the boss sleeps the fights count as 0, which greys the button and hides the quick fight.
  const int times = asleep ? 0 : _system.getChallengeTimes();
  showTickets(child("btn_fight"), times);
  // Sleep is tested before the fights, since both cases have 0 here and would otherwise read as
  // done for today.
  setText("btn_fight.what", text(asleep ? "ClubBoss_Asleep" : times > 0 ? "ClubBoss_Fight" : "Club_DoneToday"));
  child("btn_quick").setVisible(times > 0);
  const ClubBossPkClubInfo& own = boss().pkInfo.selfPkInfo;
  setText("btn_members.came",
          text("ClubBoss_CameShort", Value::map({{"num", own.attendMemberCount}, {"max", own.allMemberCount}})));
  showBoxes();
  showRace();
  showHits();
  refreshRedPoints();
}

// Replaces the backdrop and both figures for the current boss. It records the id in _shown, so
// that refresh does not build them again for the same boss.
void ClubBossMediator::showGiant() {
  _shown = boss().currPoint.id;
  const Value& point = _system.rules().getPoint(_shown);
  const Value& background = world().config().getRecordById("Background", point["Background"].view());
  Node& backdrop = child("backdrop");
  backdrop.removeChildren();
  Node& place = backdrop.add(std::make_unique<Place>(background["BackgroundPic"].view(), Place::View::Battle));
  // The picture fills the backdrop from its lower left corner.
  place.setSize(backdrop.size()).setAnchor({0, 0}).setPosition(0, 0);
  Node& stand = child("stage.hole.boss");
  stand.removeChildren();
  // sink expects this figure as the first child of the node, so nothing may be added before it.
  stand.add(std::make_unique<Figure>(point["PointHead"].view(), 2.75f));
  // His friend is the other one of his army.
  Node& friendly = child("stage.friend");
  friendly.removeChildren();
  const Value& army = world().config().getRecordById("StageArmy", point["StageArmy"].at(0).view())["enemies"];
  // The entry at index 1 is the second of the army. If it has no record, the place beside the boss
  // stays empty.
  const Value& other = world().config().getRecordById("StageEnemy", army.at(1)["id"].view());
  // The negative scale mirrors the friend from left to right.
  if (!other.isNull()) friendly.add(std::make_unique<Figure>(other["BattleModel"].view(), 0.9f)).setScale({-1, 1});
  // The new figure is placed without a movement, as it has no height to come from.
  sink(false);
}

/// As tall as he is healthy: whoever looks needs to read no bar. Asleep he shows his hat alone, which breathes.
void ClubBossMediator::sink(bool animated) {
  constexpr float kChartLow = 141, kChartHigh = 571, kHoleLow = 142, kHat = 84;
  const bool asleep = !_system.getChallengeOpenState();
  // Health below zero is treated as zero, so the line does not fall below the chart.
  const int hpPct = std::max(boss().currPoint.hpPct, 0);
  // Health is counted in ten-thousandths. 10000 gives the top of the chart at 571, 2500 gives 141
  // + 107.5 = 248.5.
  const float top = kChartLow + (kChartHigh - kChartLow) * static_cast<float>(hpPct) / 10000;
  Node& stand = child("stage.hole.boss");
  const auto& giant = static_cast<Figure&>(*stand.children().front());
  // Works out where the feet go so that the right part of the figure looks out of the hole. For a
  // line at 248.5 that part is 106.5 high, so a figure of 400 stands at -293.5. Asleep it is 84
  // high whatever his health, and the same figure stands at -316.
  const Vec2 feet{stand.position().x, (asleep ? kHat : top - kHoleLow) - giant.height()};
  // Ends the breathing or an unfinished movement, which would otherwise run on beside the new one.
  stand.stopActions();
  // He is put in place before the breathing starts. The two steps of 10 up and 10 down cancel out,
  // so he does not drift however long it repeats.
  if (asleep)
    stand.setPosition(feet).run(repeatForever(
        sequence({moveBy(1.6f, {0, 10}).eased(Ease::sine), moveBy(1.6f, {0, -10}).eased(Ease::sine)})));
  else if (animated)
    stand.run(moveTo(1.2f, feet));
  else
    stand.setPosition(feet);
  view().child<PaperString>("stage.level").setPoints({{512, top}, {800, top - 2}});
  Node& mark = child("chart.mark");
  // Keeps the mark level with the line: 248.5 on the stage is 115.5 here.
  mark.setPosition(mark.position().x, top - 133);
  setText("chart.mark.pct", percent(hpPct) + "%");
}

// Decides for each of the three boxes whether its reward can be taken, by looking for its key
// among the rewards that are open now.
void ClubBossMediator::showBoxes() {
  // The push event can call this while there is no boss.
  if (!_system.hasChallengePoint()) return;
  const std::string id = boss().currPoint.id;
  const auto rewards = _system.rules().getPointReward(boss(), id);
  for (int index = 1; index <= 3; ++index) {
    const std::string key = id + "_" + std::to_string(index), box = "chart.box" + std::to_string(index);
    // The rules may return no list at all, which counts as not ready.
    const bool ready = rewards && std::any_of(rewards->begin(), rewards->end(),
                                              [&](const ClubBossReward& one) { return one.key == key; });
    child(box + ".glow").setVisible(ready);
    child(box + ".ready").setVisible(ready);
    child(box + ".closed").setVisible(!ready);
    // The fading tells a box already emptied from one that is still to come, as both look closed.
    child(box).setOpacity(boss().rewardTaken.contains(key) ? 110 : 255);
  }
}

// Tests again whether the box is ready, since its look may be older than the data. A ready box is
// requested, another one is shown with its contents in a popup.
void ClubBossMediator::openBox(int index) {
  const std::string id = boss().currPoint.id, key = id + "_" + std::to_string(index);
  const Value& point = _system.rules().getPoint(id);
  const auto place = static_cast<std::size_t>(index) - 1;
  const auto rewards = _system.rules().getPointReward(boss(), id);
  const bool ready = rewards && std::any_of(rewards->begin(), rewards->end(),
                                            [&](const ClubBossReward& one) { return one.key == key; });
  if (ready) return _system.requestPointProgressReward(id, index);
  // Turns the share of health lost into the health left: a step of 0.25 is announced as 75.
  const double left = 100 - 100 * point["ProgressPoint"].at(place).number();
  popup(kRewardBoxView, {.title = text("Club_Boss_UI45"),
                         .desc = text("ClubBoss_At", Value::map({{"pct", left}})),
                         .rewards = world().get<RewardSystem>().getContent(point["ProgressReward"].at(place).text()),
                         .state = boss().rewardTaken.contains(key) ? RewardBox::State::kReceived
                                                                   : RewardBox::State::kClosed});
}

void ClubBossMediator::showRace() {
  const ClubBossPkInfo& race = boss().pkInfo;
  // The race is hidden on the first boss and when no rival club is named. Its labels are filled
  // all the same.
  child("race").setVisible(!race.firstPoint && !race.rivalPkInfo.clubName.empty());
  setText("race.club", race.rivalPkInfo.clubName);
  setText("race.pct", percent(race.rivalPkInfo.hpPct) + "%");
  setText("race.state", text(race.top ? "ClubBoss_Ahead" : "ClubBoss_Behind"));
  GameStyle::setTrendText(label("race.state"), race.top);
}

// Lists the own club's top players with their damage. A tap on a row likes that player.
void ClubBossMediator::showHits() {
  Node& hits = child("hits");
  hits.removeChildren();
  for (const auto& [rank, one] : boss().pkInfo.selfPkInfo.topPlayers) {
    Node& hit = hits.add(child("hit").clone());
    hit.setVisible(true);
    get<IconFactory>().showPlayer(hit.child("head"), one.headImg);
    hit.child<Label>("name").setText(one.nickname);
    hit.child<Label>("pct").setText(GameStyle::amountText(static_cast<std::int64_t>(one.dps)));
    // The player's own row and those of players he has liked stay without a tap.
    if (one.rid == world().get<Player>().getRid() || boss().likedIds.contains(one.rid)) continue;
    onTap(hit, [this, rid = one.rid] {
      // After a like this list alone is rebuilt, and each row is then checked against the liked
      // ids again.
      _system.requestAddLikeNum(rid, get<ClubSystem>().getClubInfoOj().clubId, bind([this] { showHits(); }));
    });
  }
}

// --- below the stage

void ClubBossPointDetailMediator::enterWithData(const ClubBossPointDetail& data) {
  // The data is kept first, because refresh, showBags and the handlers read it from the member.
  _data = data;
  const Value& point = _system.rules().getPoint(data.pointId);
  setText("main.parcels.name", text(point["EnemyName"].view()));
  onTap("main.shaft.btn_rank", [this] { popup(kClubBossRankView, {.pointId = _data.pointId}); });
  onTap("main.parcels.btn_fight", [this] {
    // The popup goes away before the fight is requested.
    close();
    _system.requestBeginFight(_data.pointId);
  });
  // A push redraws the health and the rewards. The bags stay, as they come from the ranking that
  // was passed in on entering.
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, &ClubBossPointDetailMediator::refresh);
  showBags();
  refresh();
  // This text comes later than the rest of the popup, because the members who came have to be
  // requested.
  _system.requestGetMembersProgress(bind([this](const Value& data) {
    std::vector<std::string> names;
    for (const Value& one : data["lb"].items()) names.push_back(one["nickname"].text());
    const std::string came = text("ClubBoss_Came", Value::map({{"num", data["came"]}, {"max", data["all"]}}));
    // Names follow the count after a full stop. With no names the count stands alone, without the
    // stop.
    setText("main.shaft.came", names.empty() ? came : came + ". " + get<ClubSystem>().getNamesStr(names));
  }));
}

// Shows the health left, the fight button and a row for each reward of this boss. The rows are
// built from nothing, so that a reward just taken changes its look.
void ClubBossPointDetailMediator::refresh() {
  const ClubBoss& boss = _system.getClubBoss();
  const Value& point = _system.rules().getPoint(_data.pointId);
  const bool current = boss.currPoint.id == _data.pointId;
  // A boss other than the current one is shown with 0 left, and the fight button is hidden for
  // him.
  setText("main.parcels.left", text("ClubBoss_Left", Value::map({{"pct", percent(current ? boss.currPoint.hpPct : 0)}})));
  child("main.parcels.btn_fight").setVisible(current);
  showTickets(child("main.parcels.btn_fight"), _system.getChallengeTimes());
  const auto open = _system.rules().getPointReward(boss, _data.pointId);
  Node& rewards = child("main.parcels.rewards");
  rewards.removeChildren();
  const Value& steps = point["ProgressPoint"];
  // Runs one step past the end of the table. With three steps, indexes 0 to 2 are the steps with
  // keys such as "7_1", and index 3 is the reward for the whole boss, whose key is "7".
  for (std::size_t i = 0; i <= steps.size(); ++i) {
    const bool last = i == steps.size();  // the whole Giant
    const std::string key = last ? _data.pointId : _data.pointId + "_" + std::to_string(i + 1);
    const bool ready = open && std::any_of(open->begin(), open->end(), [&](const auto& one) { return one.key == key; });
    const bool taken = boss.rewardTaken.contains(key);
    Node& row = rewards.add(child("reward").clone());
    row.setVisible(true).setName("reward" + std::to_string(i + 1));
    row.child<Sprite>("icon").setPicture(Pictures::icon(last ? "chestGold" : ready ? "gift" : "parcel", 48));
    row.child<Label>("need").setStyle(Skin::text("text left", Surface::Lit));
    // The text names the health left, rounded to a whole number: a step of 0.333 gives 67.
    row.child<Label>("need").setText(
        last ? text("ClubBoss_Flat")
             : text("ClubBoss_At", Value::map({{"pct", std::round(100 - 100 * steps.at(i).number())}})));
    row.child("btn_take").setVisible(ready);
    // The lock is for rewards that can be neither taken now nor have been taken already.
    row.child("lock").setVisible(!ready && !taken);
    row.child("taken").setVisible(taken);
    // The reward for the whole boss has a request of its own. The steps share one, which counts
    // them from 1.
    onTap(row.child("btn_take"), [this, last, i] {
      if (last)
        _system.requestTakePassReward(_data.pointId);
      else
        _system.requestPointProgressReward(_data.pointId, static_cast<int>(i) + 1);
    });
  }
}

/// The five heaviest; the player takes the last place if need be.
void ClubBossPointDetailMediator::showBags() {
  // The horizontal places of the bags. The length of this array is also the limit for how many are
  // shown.
  constexpr std::array kPlaces = {84.0f, 192.0f, 300.0f, 408.0f, 516.0f};
  const Value& rows = _data.pointData["lb"];
  const Value& own = _data.pointData["pr"];
  std::vector<Value> shown;
  for (std::size_t i = 0; i < std::min(rows.size(), kPlaces.size()); ++i) shown.push_back(rows.at(i));
  // A player ranked eighth replaces the fifth entry. Up to rank 5 he is in the list anyway, and
  // nothing is replaced.
  if (own["rank"].integer() > static_cast<std::int64_t>(kPlaces.size())) shown.back() = own;
  child("main.shaft.nobody").setVisible(shown.empty());
  // The first entry serves as the measure for the others, so the list must begin with the
  // heaviest. The lower bound of 1 avoids a division by zero.
  const double most = shown.empty() ? 1 : std::max(shown.front()["dps"].number(), 1.0);
  for (std::size_t i = 0; i < shown.size(); ++i) {
    // The square root keeps small amounts visible. The heaviest gets 1, a quarter of his damage
    // gives 0.55 + 0.45 * 0.5 = 0.775, and no damage still gives 0.55.
    const auto weight = static_cast<float>(0.55 + 0.45 * std::sqrt(shown[i]["dps"].number() / most));
    Node& bag = looseIn(child("main.shaft.bags")).add(child("bag").clone());
    // The heavier the bag, the lower it hangs: a weight of 1 puts it at 82, a weight of 0.775 at
    // about 141.
    bag.setVisible(true).setAnchor({0.5f, 0}).setPosition(kPlaces[i], 82 + 290 * (1 - weight) * 0.9f);
    // The upper end of the line, measured from the bag. Taking off the bag's own height keeps it
    // at 358 for all bags, so the lines seem to hang from one beam.
    const float line = 358 - bag.position().y;
    // The lower end follows the size of the sack: 160 for a weight of 1, 146.5 for 0.775.
    bag.child<PaperString>("line").setPoints({{65, line}, {65, 100 + 60 * weight}});
    bag.child("sack").setScale(weight);
    // The player's own bag looks different, also when it stands among the first five by rank.
    const bool self = shown[i]["rid"] == own["rid"];
    bag.child("sack.bag").setVisible(!self);
    bag.child("sack.own").setVisible(self);
    get<IconFactory>().showPlayer(bag.child("sack.head"), shown[i]["headImg"].view());
    bag.child<Label>("name").setText(shown[i]["nickname"].text());
    bag.child<Label>("damage").setText(GameStyle::amountText(shown[i]["dps"].integer()));
  }
}

// --- after a fight

void ClubBossResultMediator::enterWithData(const ClubBossResult& data) {
  // leave needs the callback from this data when the popup closes, so a copy is kept.
  _data = data;
  const Value& result = data.serverData;
  const Value& point = get<ClubBossSystem>().rules().getPoint(data.pointId);
  setText("main.title", text("ClubBoss_Result", Value::map({{"name", text(point["EnemyName"].view())}})));
  child("main.head").add(makePortrait(point["PointHead"].view(), 110)).setPosition(60, 60);
  // The damage comes in hundredths of a percent. 1234 becomes 12.34, and the rounding below leaves
  // 12.3.
  const double dealt = result["damagePct"].number() / 100;
  setText("main.dealt", text("ClubBoss_Dealt", Value::map({{"pct", std::round(dealt * 10) / 10}})));
  setText("main.total",
          text("ClubBoss_Total", Value::map({{"num", GameStyle::amountText(result["damage"].integer())}})));
  const auto left = static_cast<int>(result["hpPct"].integer());
  // The bar takes the exact percentage, 62.1 for 6210, while the text below it shows 62.
  view().child<Bar>("main.health.bar").setPercent(static_cast<float>(left) / 100);
  setText("main.health.left", text("ClubBoss_Left", Value::map({{"pct", percent(left)}})));
  // What counts is whether the field is there at all, not its value.
  child("main.last").setVisible(result["last"].present());
  get<IconFactory>().fill(child("main.rewards"), readFields<Rewards>(result["rewards"]), {.size = 84});
  onTap("main.btn_ok", &ClubBossResultMediator::leave);
}

void ClubBossResultMediator::leave() {
  // The callback is copied before close(), so that calling it does not depend on the popup's own
  // data afterwards. It may be empty, hence the check.
  const auto closed = _data.closed;
  close();
  if (closed) closed();
}

// --- rankings

void ClubBossRankMediator::enterWithData(const ClubBossRank& data) {
  // One popup serves two rankings. The flag clubs chooses the title, the request, the key of the
  // own entry and the way a row is filled.
  _data = data;
  setText("main.title", text(data.clubs ? "Club_Boss_UI34" : "Club_Boss_UI31"));
  // The own row stays hidden until an answer contains an entry for it.
  child("main.own").setVisible(false);
  // In the ranking of clubs a row does not stand for a player, so it gets no tap.
  if (!data.clubs)
    view().child<TableView>("main.list.rows").onTap("", [this](int row) {
      dispatch(EVT_SHOW_PLAYER_INFO,
               {.rid = _rows[static_cast<std::size_t>(row) - 1]["rid"].text(), .showType = {}, .extraData = {}});
    });
  // The list asks for ten rows at a time and fills them by rank. Rank 1 is the first element of
  // _rows.
  bindWidget<PagedList>("main.list",
                        {.ask = [this](int first, int last, PagedList::Came came) { ask(first, last, std::move(came)); },
                         .fill = [this](Node& row, int rank) { fill(row, _rows[static_cast<std::size_t>(rank) - 1]); },
                         .fillOwn = {},
                         .empty = text("ClubBoss_NotYet"),
                         .perPage = 10});
}

// Requests a range of ranks and reports back through came: the number of rows held so far after a
// success, nothing after a failure.
void ClubBossRankMediator::ask(int first, int last, std::function<void(std::optional<int>)> came) {
  _system.requestRank(_data.clubs ? kPointPassRank : kDamageRank, _data.pointId, first, last,
                      bind([this, came](const Value& data) {
                        // Rows are appended as they arrive, and a row is later found at its rank
                        // minus 1. So the pages have to be asked for in order and without gaps or
                        // repeats.
                        for (const Value& row : data["lb"].items()) _rows.push_back(row);
                        _own = data[_data.clubs ? "selfClub" : "pr"];
                        child("main.own").setVisible(_own.isMap());
                        if (_own.isMap()) fill(child("main.own"), _own);
                        // Reports the total and not the size of this page: after a second page of
                        // ten it is 20.
                        came(static_cast<int>(_rows.size()));
                      }),
                      [came] { came({}); });
}

// Fills a row of the list as well as the own row below it, which have the same parts.
void ClubBossRankMediator::fill(Node& row, const Value& entry) {
  // An entry without a rank reads as -1 and is shown as a dash, as is a rank of 0.
  const std::int64_t rank = entry["rank"].integer(-1);
  row.child<Label>("Text_rank").setText(rank > 0 ? std::to_string(rank) : "-");
  Node& head = row.child("Panel_Icon");
  if (_data.clubs) {
    // The emblem is added as a child, so an earlier one must go first when the row is filled
    // again.
    head.removeChildren();
    head.add(std::make_unique<Sprite>(Pictures::icon(entry["headImg"].view(), 54)))
        .setPosition(head.size().width / 2, head.size().height / 2);
    // The time comes in milliseconds and is cut to seconds. If it is missing or 0, the text says
    // that the boss has not fallen yet.
    const std::int64_t when = entry["ts"].integer() / 1000;
    row.child<Label>("Text_name").setText(entry["clubName"].text());
    row.child<Label>("Text_out").setText(when > 0 ? TimeUtil::localDate("%d.%m. %H:%M", when) : text("ClubBoss_NotFallen"));
  } else {
    get<IconFactory>().showPlayer(head, entry["headImg"].view(), entry["headFrame"].view());
    row.child<Label>("Text_name").setText(entry["nickname"].text());
    row.child<Label>("Text_out").setText(GameStyle::amountText(entry["dps"].integer()));
  }
}

// --- what waits

void ClubBossGetRewardMediator::enterWithData() {
  onTap("main.Button_get", [this] { _system.requestOneKeyTakeReward(bind([this] { refresh(); })); });
  refresh();
}

// Takes a new copy of the rewards and shows either the list with its button or the note that there
// are none.
void ClubBossGetRewardMediator::refresh() {
  _rewards = _system.getAllReward();
  child("main.Node_none").setVisible(_rewards.empty());
  child("main.Button_get").setVisible(!_rewards.empty());
  // The rows read from the member _rewards, so it has to be filled before this call and must not
  // change without a new one.
  view().child<TableView>("main.rows").show(_rewards.size(), [this](Node& row, int place) {
    const ClubBossReward& reward = _rewards[static_cast<std::size_t>(place) - 1];
    row.child<Label>("Text_level").setText(ClubBossSystem::filled(text("Club_Boss_UI46"), reward.level));
    row.child<Label>("Text_name").setText(text(reward.enemyName));
    row.child<Label>("Text_des_1").setText(reward.rewardDesT);
    row.child<Label>("Text_des_2").setText(reward.rewardDesB);
    Node& head = row.child("Panel_role");
    head.removeChildren();
    head.add(makePortrait(reward.pointHead, 70)).setPosition(38, 38);
    Node& goods = row.child("Panel_reward");
    goods.removeChildren();
    get<IconFactory>().fill(goods, world().get<RewardSystem>().getContent(reward.rewardId), {.size = 66});
  });
}

}  // namespace qel
