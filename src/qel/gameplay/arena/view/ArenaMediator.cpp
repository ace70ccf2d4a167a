#include "qel/gameplay/arena/view/ArenaMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Backdrop.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/arena/model/GroupRow.h"
#include "qel/gameplay/arena/view/ArenaAwardMediator.h"
#include "qel/gameplay/arena/view/ArenaPodium.h"
#include "qel/gameplay/arena/view/ArenaSteps.h"
#include "qel/gameplay/arena/view/ArenaTries.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/rank/api.h"
#include "qel/gameplay/team/api.h"
#include "story/widgets/WeakGuideWidget.h"

namespace qel {
namespace {

// The number of the Arena's tab among all rankings, as in RankConfig::tabNumber.
constexpr int kRankTab = 9;

// Keys of notes that the client keeps in the player's first week: whether the hint at the rewards was shown, and
// whether he has looked at the rewards today.
constexpr const char* kHintGiven = "hasDimondBubbleTip";
constexpr const char* kPrizesSeen = "rankDimondReardTip";

}  // namespace

void ArenaMediator::enterWithData(const ShowArena& data) {
  _data = data;
  const bool camp = data.type == ArenaSystemType::kGroupArena;
  if (camp) view().child<Backdrop>("backgroundBG").replaceBy("tianqiao");
  showTopInfo(*this, text(camp ? "GroupArena_Title" : "Arena_Title"),
              {CurrencyIdKind::kArena, CurrencyIdKind::kDiamond});
  onTap("edges.btn_rank", [this, camp] {
    if (camp) return push(kArenaGroupRankView, {world().get<Player>().getGroupId()});
    get<RankSystem>().tryEnter({.tabType = kRankTab});
  });
  onTap("edges.btn_reward", [this] {
    silenceToday(client(), kPrizesSeen);
    push(kArenaAwardView, {.type = _data.type});
  });
  onTap("edges.btn_report", [this] { popup(kArenaReportView, {.type = _data.type}); });
  onTap("edges.bottom.own", &ArenaMediator::onClickTeam);
  _steps = &bindWidget<ArenaSteps>("main", {.choose = [this](const auto& rival) { showRival(rival); },
                                            .tapOwn = [this] { popup(kArenaChangeImageView, {.type = _data.type}); }});
  onTap("edges.bottom.rival", [this] {
    if (const ArenaReport::Side* rival = _steps->chosen())
      dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rival->rid, .showType = arena().infoType(), .extraData = {}});
  });
  onTap("edges.bottom.btn_change", [this] { arena().requestRefreshPlayer(); });
  _podium = &bindWidget<ArenaPodium>(
      "main.rest.best", {.tap = [this](const auto& member) { arena().requestArenaWorship(member, {}); },
                         .note =
                             [this](const auto& member) {
                               const bool mayBow =
                                   member.rid != client().roleId() && !arena().checkHeroIsWorshiped(member.rid);
                               return mayBow ? text("Arena_Bow") : std::string();
                             }});
  bindWidget<ArenaTries>("edges.bottom.fight.tries", {_data.type});
  onTap("edges.bottom.fight.btn_fight", &ArenaMediator::onClickFight);
  onTap("edges.bottom.fight.btn_wipe", &ArenaMediator::onClickWipe);
  redPoint("edges.btn_reward", [this] {
    const Arena& rules = arena().getArena();
    return rules.hasRedPointByType(ArenaRewardType::kScore) || rules.hasRedPointByType(ArenaRewardType::kRank);
  });
  redPoint("edges.bottom.own",
           [this] { return get<DevelopSystem>().isCanEmbattle(std::string(arena().getArena().kind().team)); });
  redPoint("edges.btn_report", [this] { return arena().getArena().data().has("beaten"); });
  setClickEnv("arena.challenge_btn", "edges.bottom.fight.btn_fight");
  setClickEnv("arena.reward_btn", "edges.btn_reward");

  mapEvent(EVT_ARENA_REFRESHENERY, [this](const ArenaSystemType& type) {
    if (type != _data.type) return;
    refresh();
    noticeSeasonChange();
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) {
    showTries();
    // The player may have bowed, here or in the reports.
    if (arena().getData().resting) showRest();
  });
  mapEvent(EVT_RESET_DONE, [this](const auto&) { arena().requestArenaData(); });
  every(1, [this] { showTime(); });
  // The player may have become stronger since the arena was loaded.
  arena().requestArenaData();
  refresh();
}

void ArenaMediator::didFinishLaunching() {
  noticeSeasonChange();
  notifyWaiting("enter_arena_view");
  notifyWaiting("list_anim_end");
  if (_data.pushReportView) return popup(kArenaReportView, {.type = _data.type});
  hintAtPrizes();
}

/// Tells newcomers once that a better place brings rewards, because the steps don't show that.
void ArenaMediator::hintAtPrizes() {
  if (!arena().isFirstWeek() || arena().getData().resting) return;
  WeakGuideWidget::showOnce(client(), kHintGiven, view(), child("edges.btn_reward"),
                            {.text = text("Arena_ClimbPays"), .guideAnimOffset = {5, 0}, .textOffset = {190, 62}});
}

void ArenaMediator::resumeWithData(const Payload&) {
  // The player may have changed his team.
  arena().requestArenaData();
}

/// When a season ends or begins while the screen is open, the player gets his reward and reads the new rule at once.
void ArenaMediator::noticeSeasonChange() {
  const int now = seasonPhase();
  if (now == 0 || now == _noticedPhase || client().scene().topView() != this) return;
  _noticedPhase = now;
  if (arena().getArena().hasSeasonReward()) arena().requestGetSeasonReward({});
  tellSeasonRule();
}

/// Tells the player once when the season needs another kind of team.
void ArenaMediator::tellSeasonRule() {
  if (!arena().hasArenaTips()) return;
  popup(kAlertView,
        {.title = text("Arena_NewSeason"),
         .content = arena().seasonRule(),
         .okText = text("Arena_LineUp"),
         .cancelText = text("Arena_LineUpSelf"),
         .sureBtn = true,
         .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          arena().requestOffTip();
          notifyWaiting("exit_arena_tips_view");
          if (answer.response == AlertResponse::kOK)
            arena().requestAutoEmbattleTeam(bind([this] { arena().requestArenaData(); }));
          else if (answer.response == AlertResponse::kCancel)
            onClickTeam();
        });
}

// --- who stands where

void ArenaMediator::refresh() {
  const ArenaNow& data = arena().getData();
  const bool fights = !data.resting && data.season.number != 0;
  child("main.steps").setVisible(fights);
  child("main.beam").setVisible(fights);
  child("main.rest").setVisible(data.resting);
  for (const char* node : {"rival", "btn_change", "fight"})
    child(std::string("edges.bottom.") + node).setVisible(fights && !data.rivals.empty());
  showOwnTeam();
  if (data.resting)
    showRest();
  else
    showSteps();
  showTime();
  showTries();
}

void ArenaMediator::showOwnTeam() {
  // Six portraits are drawn smaller, to leave room for the button that leads to more heroes.
  constexpr float kSmall = 36;
  const ArenaReport::Side& own = arena().getData().own;
  const bool lacks = !own.heroes.empty() && arena().lacksHeroes();
  setText("edges.bottom.own.card.name", text("Arena_You"));
  setText("edges.bottom.own.card.power", GameStyle::amountText(static_cast<std::int64_t>(own.combat)));
  Node& heads = child("edges.bottom.own.card.heads");
  if (lacks && own.heroes.size() >= 6)
    showHeads(heads, own.heroes, kSmall);
  else
    showHeads(heads, own.heroes);
  if (!lacks) return;
  auto& more = static_cast<Button&>(heads.make<Button>("", Button::Style::Quiet));
  more.setSign("plus");
  more.setName("btn_cast").setSize({46, 44});
  onTap(more, [this] { arena().arenaToRecruit(); });
}

void ArenaMediator::showSteps() {
  const ArenaNow& data = arena().getData();
  std::vector<ArenaSteps::Stander> all;
  for (const ArenaReport::Side& rival : data.rivals) all.push_back({rival, numberText(rival.rank)});
  if (!data.own.rid.empty()) all.push_back({data.own, numberText(data.own.rank), true});
  std::ranges::sort(all, [](const auto& a, const auto& b) { return a.side.rank > b.side.rank; });
  child("edges.words").setVisible(false);
  const ArenaReport::Side* first = ArenaSystem::firstRival(data);
  _steps->show(std::move(all), first ? first->rid : std::string());
}

void ArenaMediator::showRival(const ArenaReport::Side& rival) {
  setText("edges.bottom.rival.card.name", rival.nickname);
  setText("edges.bottom.rival.card.power", GameStyle::amountText(static_cast<std::int64_t>(rival.combat)));
  label("edges.bottom.rival.card.power")
      .setStyle(Skin::text(AnyArena::isHopeless(arena().getData().own.combat, rival) ? "number bad" : "number",
                           Surface::Lit));
  showHeads(child("edges.bottom.rival.card.heads"), rival.heroes);
  child("edges.words").setVisible(true);
  setText("edges.words.name", rival.nickname);
  setText("edges.words.text", arena().mottoOf(rival));
  child("edges.bottom.fight.btn_wipe").setVisible(arena().canWipe(rival));
}

void ArenaMediator::showRest() {
  child("edges.words").setVisible(false);
  _podium->show(arena().getData().members);
}

/// Another number for each season and for each rest after it; 0 until the season is known.
int ArenaMediator::seasonPhase() const {
  const ArenaNow& data = arena().getData();
  return data.resting ? -data.season.number : data.season.number;
}

void ArenaMediator::showTime() {
  const ArenaNow& data = arena().getData();
  child("edges.season").setVisible(data.season.number != 0 && !data.resting);
  if (data.season.number == 0) return;
  const std::int64_t left = (data.resting ? data.season.ends : data.season.rests) - world().get<TimeUtil>().now();
  // The season or its rest has ended while the screen is open.
  if (left < 0) {
    if (const int now = seasonPhase(); _askedPhase != now) {
      _askedPhase = now;
      arena().requestArenaData();
    }
    return;
  }
  const std::string shown = arena().getRankTimeStr(left);
  setText("main.rest.clock.time", shown);
  const GroupRow& camp = world().config().row<GroupRow>(world().get<Player>().getGroupId());
  const bool inCamp = _data.type == ArenaSystemType::kGroupArena;
  const std::string colours = inCamp ? text(camp.name) + ": " : std::string();
  setText("edges.season.text",
          colours + text("Arena_SeasonLeft", Value::map({{"season", data.season.number}, {"time", shown}})));
}

void ArenaMediator::showTries() {
  const Arena& rules = arena().getArena();
  const bool done = rules.getChallengeTime() == 0 && rules.data().has("season");
  const int price = arena().getBuyChallengeCost(arena().getBuyChallengeTimes());
  setText("edges.bottom.fight.btn_fight", !done ? text("Arena_Fight")
                                          : arena().getTicketCount() > 0
                                              ? text("Arena_OneMore")
                                              : text("Arena_OneMoreFor", Value::map({{"num", price}})));
  const std::string news = encouragement();
  child("edges.next").setVisible(!news.empty());
  setText("edges.next.text", news);
}

/// A reason to go on: a reward that is near, or else how the player is doing.
std::string ArenaMediator::encouragement() const {
  const Arena& rules = arena().getArena();
  const ArenaNow& data = arena().getData();
  const int before = rules.data()["yesterday"].asInt();
  // Between two seasons a bow counts for quests like the day's fights, but only in the Arena, not in the Camp Arena.
  if (data.resting)
    return arena().type() == ArenaSystemType::kArena && rules.data()["worships"].empty() ? text("Arena_RestApplause")
                                                                                         : std::string();
  if (const std::optional<int> missing = rules.getShowNextBubbleLevel(data.rank)) {
    // The diamonds for the present place come with any fight, so they are no reason to climb.
    const std::int64_t diamonds =
        rules.getCanGetDiamondRewardCounts(data.rank - *missing) - rules.getCanGetDiamondRewardCounts(data.rank);
    return text(diamonds ? "Arena_NextDiamonds" : "Arena_NextPrize",
                Value::map({{"num", *missing}, {"count", diamonds}}));
  }
  if (arena().isFirstWeek() && !isSilentToday(client(), kPrizesSeen))
    if (const std::int64_t all = rules.getCanGetDiamondRewardCounts(1))
      return text("Arena_AllDiamonds", Value::map({{"count", all}}));
  if (before > data.rank && data.rank > 0) return text("Arena_Climbed", Value::map({{"num", before - data.rank}}));
  return data.members.empty() ? std::string()
                              : text("Arena_Leads", Value::map({{"name", data.members.front().nickname}}));
}

// --- the buttons

void ArenaMediator::onClickFight() {
  const ArenaReport::Side* rival = _steps->chosen();
  if (!rival) return;
  // The tutorial goes on after the fight, won or lost, so it doesn't ask first.
  if (isHeldByGuide(client())) return arena().requestChallenge(*rival);
  arena().askBeforeFight(arena().ownCombat(), *rival, bind([this, one = *rival] { arena().requestChallenge(one); }));
}

/// Wins without a battle: against the chosen rival, or against as many rivals above as there are tries.
void ArenaMediator::onClickWipe() {
  const ArenaReport::Side* rival = _steps->chosen();
  if (!rival) return;
  const int left = arena().getChallengeTime();
  if (left < 2 || !arena().canWipeUpwards()) return arena().requestArenaWipe(*rival);
  popup(kAlertView,
        {.title = text("Arena_Wipe"),
         .content = text("Arena_WipeHow", Value::map({{"name", rival->nickname}, {"num", left}})),
         .okText = text("Arena_WipeAll"),
         .cancelText = text("Arena_WipeOne"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, one = *rival](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) arena().requestGetAllOnekeyStronger();
          if (answer.response == AlertResponse::kCancel) arena().requestArenaWipe(one);
        });
}

void ArenaMediator::onClickTeam() {
  const std::string team(arena().getArena().kind().team);
  push(kTeamEmbattleMainView, {.teamType = team, .environment = team});
}

}  // namespace qel
