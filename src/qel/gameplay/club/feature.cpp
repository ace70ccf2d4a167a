/*
 * Connects the club with the rest of the client: starts the systems that have to listen from the
 * outset, registers screens and popups with their layouts and start values, and adds the entries
 * that lead players to them. club() is the way in and hands the boss screens to addClubBoss and
 * the arena to addClubArena. The lambdas given away here run later and fetch their system from the
 * client at that moment, so they show its present state. They hold the client by reference, so it
 * has to live as long as they can be called.
 */
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubAnnouncementMediator.h"
#include "qel/gameplay/club/view/ClubArenaMediator.h"
#include "qel/gameplay/club/view/ClubArenaRivalsMediator.h"
#include "qel/gameplay/club/view/ClubArenaRuleMediator.h"
#include "qel/gameplay/club/view/ClubArenaSelfRuleMediator.h"
#include "qel/gameplay/club/view/ClubArenaTeamMediator.h"
#include "qel/gameplay/club/view/ClubAuditLimitTipMediator.h"
#include "qel/gameplay/club/view/ClubAuditMediator.h"
#include "qel/gameplay/club/view/ClubBonusActivityMediator.h"
#include "qel/gameplay/club/view/ClubBossGetRewardMediator.h"
#include "qel/gameplay/club/view/ClubBossMediator.h"
#include "qel/gameplay/club/view/ClubBossPointDetailMediator.h"
#include "qel/gameplay/club/view/ClubBossRankMediator.h"
#include "qel/gameplay/club/view/ClubBossResultMediator.h"
#include "qel/gameplay/club/view/ClubCampRuleMediator.h"
#include "qel/gameplay/club/view/ClubDonationMediator.h"
#include "qel/gameplay/club/view/ClubFoundMediator.h"
#include "qel/gameplay/club/view/ClubIconSelectTipMediator.h"
#include "qel/gameplay/club/view/ClubInvitationMediator.h"
#include "qel/gameplay/club/view/ClubListMediator.h"
#include "qel/gameplay/club/view/ClubLogMediator.h"
#include "qel/gameplay/club/view/ClubMailTipMediator.h"
#include "qel/gameplay/club/view/ClubMediator.h"
#include "qel/gameplay/club/view/ClubMemberInfoTipMediator.h"
#include "qel/gameplay/club/view/ClubMembersMediator.h"
#include "qel/gameplay/club/view/ClubModifiAnnouncementMediator.h"
#include "qel/gameplay/club/view/ClubNameMediator.h"
#include "qel/gameplay/club/view/ClubPracticeMediator.h"
#include "qel/gameplay/club/view/ClubPracticeSureOpenSlotMediator.h"
#include "qel/gameplay/club/view/ClubRedPoints.h"
#include "qel/gameplay/club/view/ClubTechMediator.h"
#include "qel/gameplay/club/view/ClubTolvekMainMediator.h"
#include "qel/gameplay/club/view/ClubTolvekRankMediator.h"
#include "qel/gameplay/club/view/ClubTolvekRecordMediator.h"
#include "qel/gameplay/club/view/ClubTolvekRuleMediator.h"
#include "qel/gameplay/club/view/ClubWelcomeMediator.h"
#include "qel/gameplay/home/api.h"
#include "story/StoryDirector.h"

namespace qel::features {

namespace {

/// A ranking of five players who have dealt damage to the club boss. The second one is the player himself.
protocol::club::BossDamageRanking sampleDamageRanking() {
  protocol::club::BossDamageRanking hitters;
  // Only the first row names std::tuple; the other rows take their type from it, so each needs a
  // name, a head and a damage in this order. The name also serves as role id. The rows are pushed
  // as they stand, so they are written with the most damage first.
  for (const auto& [name, head, damage] : {std::tuple("Plume", "P007", 212400.0),
                                           {"Hazel", "P001", 168900.0},
                                           {"QuietKettle", "P012", 120300.0},
                                           {"OldPim", "P014", 96700.0},
                                           {"Balloonacy", "P026", 41200.0}})
    hitters.lb.push_back({.rid = name, .nickname = name, .headImg = head, .dps = damage});
  // Copied once the list is full, so the own row equals the one of Hazel with 168900 damage. A row
  // put in above her would make someone else the player.
  hitters.pr = hitters.lb[1];
  return hitters;
}

ClubMemberRecord sampleMember() {
  ClubMemberRecord sample;
  sample.rid = "n7_1";
  sample.nickname = "AuntTeapot";
  sample.headImg = "P014";
  sample.level = 32;
  sample.vip = 3;
  sample.combat = 38420;
  sample.slogan = "Somewhere a kettle is on.";
  sample.groupId = "Group_2";
  // Each hero is a list of an id and three numbers that only their position tells apart.
  sample.heroes = Value::list({Value::list({"H026", 30, 3, 30}), Value::list({"H007", 30, 3, 30})});
  sample.unionName = "The Late Applause";
  sample.hasUnion = sample.hasReport = sample.blacklist = true;
  return sample;
}

// Needs only the view registry, unlike addClubArena, because the boss adds no doors, story steps
// or stored callbacks here.
void addClubBoss(ViewRegistry& views) {
  // add returns the entry just made, so its unlock key can be set on the spot. The popups below
  // get no key of their own here.
  views.add<ClubBossMediator>(kClubBossView, "asset/ui/ClubBossView.csb").unlock = "ClubStage_System";
  // The ranking is built once, while registering, and not each time the popup opens.
  views.add<ClubBossPointDetailMediator>(kClubBossPointDetailView, "asset/ui/ClubBossPointDetailView.csb",
                                         {.hitters = sampleDamageRanking(), .pointId = "CB01"});
  const protocol::club::ClubBossFight blow{.damage = 240000, .damagePct = 620, .hpPct = 4100};
  // Two view keys share one mediator class, one layout and the same values. The list holds
  // pointers, so the loop passes on the keys themselves and not copies.
  for (const auto* view : {&kClubBossBattleWinView, &kClubBossOneKeyFightResultView})
    views.add<ClubBossResultMediator>(*view, "asset/ui/ClubBossResultView.csb",
                                      {.fight = blow, .pointId = "CB01", .closed = {}});
  views.add<ClubBossRankMediator>(kClubBossRankView, "asset/ui/ClubBossRankView.csb", {.pointId = "CB01"});
  views.add<ClubBossGetRewardMediator>(kClubBossGetRewardView, "asset/ui/ClubBossGetRewardView.csb");
}

void addClubArena(Client& client) {
  ViewRegistry& views = client.views();
  views.add<ClubArenaMediator>(kClubArenaView, "asset/ui/ClubArenaView.csb").unlock = "ClubArena";
  // A link may open these popups without the arena's screen, so they ask for the arena's data themselves.
  const auto askFirst = [](Client& client, const Value&, std::function<void()> go) {
    // `go` isn't called here but handed to the request as its callback, so the popup waits until
    // the arena's data has come.
    client.get<ClubArenaSystem>().requestGetMainInfo(std::move(go));
  };
  // The four views are added first, in this order, and only then does the loop set tryEnter
  // through the collected pointers. This relies on the registry leaving earlier entries in place
  // while it adds further ones. Both rule popups use the same layout file.
  for (ViewInfo* info :
       {&views.add<ClubArenaRivalsMediator>(kClubArenaRivalsView, "asset/ui/ClubArenaRivalsView.csb", {"3"}),
        &views.add<ClubArenaTeamMediator>(kClubArenaTeamView, "asset/ui/ClubArenaTeamView.csb", {"3"}),
        &views.add<ClubArenaRuleMediator>(kClubArenaRuleView, "asset/ui/ClubArenaRuleView.csb"),
        &views.add<ClubArenaSelfRuleMediator>(kClubArenaSelfRuleView, "asset/ui/ClubArenaRuleView.csb")})
    info->tryEnter = askFirst;

  // Fetches the system on each call, so registering the arena doesn't need it yet. The return type
  // is spelled out because a lambda would otherwise deduce a copy instead of a reference.
  const auto derby = [&client]() -> ClubArenaSystem& { return client.get<ClubArenaSystem>(); };
  // The lesson points at the reward box, so its present state is asked for.
  client.get<StoryDirector>().setStep("checkClubArenaBoxStatus", [derby](StoryContext&, const Value&, auto done) {
    // The request gets no callback and done() follows at once, so the lesson goes on without
    // waiting for the answer.
    derby().requestGetMainInfo();
    done();
  });
  // Here too the return type matters: it hands out the system itself as an AnyArena, not a copy
  // cut down to the base.
  client.get<Arenas>().add(ArenaSystemType::kClubArena, [derby]() -> AnyArena& { return derby(); });
  // The arena's card among the contests. Its callbacks are asked again whenever the card needs
  // them, so none of them may keep an old text or rank.
  client.get<ContestDoors>().add(
      {.id = "clubArena",
       .order = 2,
       .unlock = "ClubArena",
       .closeSwitch = "closeClubArena",
       .name = "ClubArenaTheme_UI37",
       .icon = "clubDerby",
       .scene = "school",
       .hero = "H026",
       .state =
           [derby, &client] {
             const ClubArena& arena = derby().getClubArena();
             // The order of these checks counts: a player without a club would otherwise read that
             // his club doesn't take part, since takesPart is false by default.
             if (!derby().hasClub()) return derby().text("ClubArena_ForClubs");
             if (!arena.takesPart) return derby().text("Arena_NotYet");
             const int tries = arena.challengeTimes;
             // While fights are on, a player who has fought this week sees his remaining tries
             // against the maximum. One who hasn't gets the text for newcomers, with the same
             // number of tries filled in.
             if (arena.state == ClubArenaSeasonType::kFight)
               return arena.hasFought ? client.get<ContestDoors>().triesText(tries, derby().getMaxChallengeTime())
                                      : derby().text("ClubArena_New", Value::map({{"num", tries}}));
             // Outside the fighting state the card counts down to the next change. With
             // stateChangeTime 1000 and a clock at 400, 600 are left and are appended after the
             // dot. At 0 or below, as with the default time of 0, only the label remains.
             const std::int64_t left = arena.stateChangeTime - derby().world().get<TimeUtil>().now();
             return derby().text("ClubArenaTheme_UI52") +
                    (left > 0 ? " · " + derby().getRankTimeStr(left) : std::string());
           },
       .rank =
           [derby] {
             if (!derby().hasClub()) return std::string();
             // 0 means that no ranked theme has been found yet.
             int best = 0;
             // Finds the smallest rank above 0, because a theme without a place has rank 0 and
             // would otherwise win. Ranks 0, 12 and 5 give first 12, then 5.
             for (const ClubArenaThemeRecord& theme : derby().getClubArena().themes)
               if (theme.rank > 0 && (best == 0 || theme.rank < best)) best = theme.rank;
             return best ? derby().text("ArenaCurRank_Text", Value::map({{"rank", best}})) : std::string();
           },
       .ask =
           [derby](std::function<void()> done) {
             // `done` has to be called on both ways. Without a club there is nothing to ask the
             // server for, so it runs at once; otherwise the caller would wait for an answer that
             // never comes.
             if (derby().hasClub())
               derby().requestGetMainInfo(std::move(done));
             else
               done();
           },
       .ends = [derby] { return derby().getClubArena().stateChangeTime; },
       .reward = [&client] { return client.world().config().constant("CLUBARENA_Reward_Show").text(); },
       .desc = "ClubArena_EnterDesc",
       .hasNew = [derby] { return derby().hasRedPoint(); },
       .open = [derby] { derby().tryEnter(); }});
}

}  // namespace

void club(Client& client) {
  // Created at once, because they listen to what the server sends by itself.
  client.startWith<ClubSystem>();
  client.startWith<ClubBossSystem>();
  ViewRegistry& views = client.views();
  // The same unlock key guards the practice screen, Tolvek's main screen and the entrance on the
  // home screen. Whoever changes it here has to change it there too.
  views.add<ClubMediator>(kClubView, "asset/ui/ClubView.csb").unlock = "Club_System";
  views.add<ClubListMediator>(kClubListView, "asset/ui/ClubListView.csb");
  views.add<ClubFoundMediator>(kClubFoundView, "asset/ui/ClubFoundView.csb");
  views.add<ClubMembersMediator>(kClubMembersView, "asset/ui/ClubMembersView.csb");
  views.add<ClubAuditMediator>(kClubAuditView, "asset/ui/ClubAuditView.csb");
  views.add<ClubInvitationMediator>(kClubInvitationView, "asset/ui/ClubInvitationView.csb");
  views.add<ClubAuditLimitTipMediator>(kClubAuditLimitTipView, "asset/ui/ClubAuditLimitTipView.csb",
                                       {.level = 40, .combat = 52900, .auditType = 2});
  views.add<ClubLogMediator>(kClubLogView, "asset/ui/ClubLogView.csb");
  views.add<ClubNameMediator>(kClubNameView, "asset/ui/ClubNameView.csb");
  views.add<ClubAnnouncementMediator>(kClubAnnouncementView, "asset/ui/ClubAnnouncementView.csb");
  views.add<ClubModifiAnnouncementMediator>(kClubModifiAnnouncementView, "asset/ui/ClubModifiAnnouncementView.csb");
  views.add<ClubWelcomeMediator>(kClubWelcomeView, "asset/ui/ClubWelcomeView.csb");
  views.add<ClubIconSelectTipMediator>(kClubIconSelectTipView, "asset/ui/ClubIconSelectTipView.csb");
  views.add<ClubMailTipMediator>(kClubMailTipView, "asset/ui/ClubMailTipView.csb");
  views.add<ClubCampRuleMediator>(kClubCampRuleView, "asset/ui/ClubCampRuleView.csb");
  views.add<ClubTechMediator>(kClubTechView, "asset/ui/ClubTechView.csb");
  // These two values go by position, unlike the named ones of other popups, so their order
  // matters.
  views.add<ClubDonationMediator>(kClubDonationView, "asset/ui/ClubDonationView.csb",
                                  {"ClubTech_House", "Club_Contribute_1"});
  views.add<ClubPracticeMediator>(kClubPracticeView, "asset/ui/ClubPracticeView.csb").unlock = "Club_System";
  views.add<ClubPracticeSureOpenSlotMediator>(kClubPracticeSureOpenSlotView,
                                              "asset/ui/ClubPracticeSureOpenSlotView.csb", {.costAmount = 50});
  views.add<ClubTolvekMainMediator>(kClubTolvekMainView, "asset/ui/ClubTolvekMainView.csb").unlock = "Club_System";
  views.add<ClubTolvekRecordMediator>(kClubTolvekRecordView, "asset/ui/ClubTolvekRecordView.csb");
  views.add<ClubTolvekRuleMediator>(kClubTolvekRuleView, "asset/ui/ClubTolvekRuleView.csb");
  views.add<ClubTolvekRankMediator>(kClubTolvekRankView, "asset/ui/ClubTolvekRankView.csb");
  // The member record is made once, at registration, and passed on as the popup's start value.
  views.add<ClubMemberInfoTipMediator>(kClubMemberInfoTipView, "asset/ui/ClubMemberInfoTipView.csb", sampleMember());
  views.add<ClubBonusActivityMediator>(kClubBonusActivityView, "asset/ui/ClubBonusActivityView.csb", {"Act_ClubBonus"});
  // Ties the activity type to the view registered just above. The text has to match the one in
  // ClubBonusActivity::kTypes.
  client.get<ActivityPages>().add("ClubBonus", kClubBonusActivityView);
  addClubBoss(views);
  addClubArena(client);
  // Stands on the right of the home screen and opens the main club view. The red point is worked
  // out on each call of hasNew, so it follows the state of the club.
  client.get<HomeEntrances>().add({.id = "club",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 210,
                                   .icon = "club",
                                   .name = "Unlock_Club_System_Name",
                                   .unlock = "Club_System",
                                   .open = [&client] { client.open(Route::to(kClubView)); },
                                   .hasNew = [&client] { return hasClubRedPoint(client); },
                                   .subtitle = {}});
}

}  // namespace qel::features
