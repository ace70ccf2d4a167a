/*
 * Carries out what arenas share around a fight: it gets the player a try, warns him of a strong
 * rival, replays the recorded fight and then shows the result or leads him away. It also words
 * places, times and reports for the screens. Rules that differ between arenas, such as prices,
 * battle setup and the way back, come from virtual methods, so the steps here stay the same while
 * a derived arena supplies the values. The steps before a fight don't block: they take a callback,
 * which runs at once or after a popup is answered, and which is dropped if the player declines.
 */
#include "qel/gameplay/arena/controller/AnyArena.h"

#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/GuideTargets.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/setting/api.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

// An arena without a ticket item counts as having no tickets, and the bag is not asked.
int AnyArena::getTicketCount() const {
  const std::string ticket = getTicketId();
  return ticket.empty() ? 0 : static_cast<int>(world().get<Bag>().count(ticket));
}

// The order of the checks matters: rest and permission come before the count of tries, so even a
// player with tries left is stopped by them. A wipe skips only the permission check.
void AnyArena::withChallengeTime(bool isWipe, Done done, bool useTicket) {
  // Nobody pays for a fight that can't happen.
  if (isResting()) return showTip(text("Arean_Text128"));
  if (!isWipe && !mayFight(client())) return;
  if (getChallengeTime() > 0) return done();
  // Without a ticket in the bag the purchase falls back to diamonds. Only then does a price of 0
  // mean sold out; a player with a ticket still gets the popup when no more tries are sold for
  // diamonds.
  useTicket = useTicket && getTicketCount() > 0;
  if (!useTicket && getBuyChallengeCost(getBuyChallengeTimes()) == 0) return showTip(text("Arena_SoldOut"));
  popup(kArenaBuyTimeTipView, {.type = _type, .battle = true, .isWipe = isWipe, .useTicket = useTicket},
        [this, done = std::move(done)](const ArenaTimesChosen& chosen) {
          // With 0 times chosen nothing is bought and the fight is dropped.
          if (chosen.times > 0) requestBuyChallengeTimes(chosen, done);
        });
}

// Computed anew on each call from the team set for this arena's environment, so a caller that
// needs the value twice should keep it.
double AnyArena::ownCombat() const {
  return battlePlayerData(world(), TeamRules(world()).forFight(environment()), environment())["combat"].number();
}

bool AnyArena::isHopeless(double ownCombat, const ArenaReport::Side& rival) {
  constexpr double kHopeless = 0.75;
  // Against a rival of 1000 the limit is 750: a team of 749 is hopeless, one of exactly 750 is
  // not.
  return ownCombat < kHopeless * rival.combat;
}

void AnyArena::askBeforeFight(double ownCombat, const ArenaReport::Side& rival, Done fight) {
  if (!isHopeless(ownCombat, rival)) return fight();
  const auto strength = [](double combat) { return GameStyle::amountText(static_cast<std::int64_t>(combat)); };
  popup(kAlertView,
        {.content = text(
             "Arena_Hopeless",
             Value::map({{"name", nameOf(rival)}, {"rival", strength(rival.combat)}, {"own", strength(ownCombat)}})),
         .okText = text("Arena_Fight"),
         .sureBtn = true,
         .cancelBtn = true},
        [fight = std::move(fight)](const AlertAnswer& answer) {
          // Any other answer ends here, and the caller is not told.
          if (answer.response == AlertResponse::kOK) fight();
        });
}

std::string AnyArena::scenery() const {
  const std::string place =
      world().config().row<"Background">(battleSetup()["Background"].view())["BackgroundPic"].text();
  return place.empty() ? "jingjichang" : place;
}

void AnyArena::enterBattle(const ArenaFight& fight, ArenaBattleFrom from, Route back) {
  auto& settings = get<SettingSystem>();
  BattlePlay play;
  // The row is applied first, so that the options set below have the last word.
  takeBattleConfig(world().config().row<"BattleConfig">(battleSetup()["StageBattleConfig"].view()), play.options);
  play.options.place = scenery();
  play.options.music = "Mus_Arena_Battle";
  play.options.title = fight.report.title(client().roleId());
  play.options.speed = settings.getBattleSetting(SettingBattleTypes::kArena).speed;
  play.options.autoPlay = true;
  play.options.autoButton.shown = false;
  play.options.pauseButton.shown = false;
  play.speedChanged = [&settings](double speed) { settings.setBattleSetting(SettingBattleTypes::kArena, speed); };
  // The fight, its origin and the route are captured by copy, because this runs when the replay
  // ends, long after the caller's references may be gone.
  play.seen = bind([=, this](const BattleEnd&) {
    client().guideTargets().notifyWaiting("finish_arena_battle");
    if (from == ArenaBattleFrom::kArenaChallenge) return showResult(fight);
    // An empty view in the route means that the caller named no way back, so the player returns to
    // the reports.
    back.view.empty() ? leave(true) : leaveBattle(client(), back);
  });
  watchBattle(client(), fight.records, std::move(play));
}

void AnyArena::showResult(const ArenaFight& fight) {
  popup(fight.report.won ? kArenaWinResultView : kArenaLoseResultView, {.type = _type, .fight = fight});
}

void AnyArena::leave(bool toReports) { leaveBattle(client(), wayBack(toReports)); }

std::string AnyArena::standingText(const ArenaReport::Side& side, bool before) const {
  const int rank = before ? side.before : side.rank;
  // A rank of 0 or less means no place.
  return rank > 0 ? text("ArenaCurRank_Text", Value::map({{"rank", rank}})) : text("Common_None");
}

std::string AnyArena::placeText(const ArenaReport::Side& side) const {
  return side.rank > 0 ? numberText(side.rank) : text("Common_None");
}

std::string AnyArena::getReportTimeStr(std::int64_t timestamp) const { return timeAgo(world(), timestamp); }

std::string AnyArena::reportText(const ArenaReport& report, bool attacked) const {
  std::string when = getReportTimeStr(report.time);
  // The grade shown is the rival's: the defender's if the player attacked, otherwise the
  // attacker's.
  if (const std::string about = gradeText(attacked ? report.defender : report.attacker); !about.empty())
    when += ". " + about;
  return text(attacked ? "Arena_YouAttacked" : "Arena_YouDefended", Value::map({{"time", when}}));
}

// Finds the largest unit that fits and adds the next smaller one if it isn't 0. 273600 seconds
// give 3 days, and the remaining 14400 give 4 hours; 86460 give just 1 day, since the last minute
// is less than an hour. Negative times give an empty text.
std::string AnyArena::getRankTimeStr(std::int64_t seconds) const {
  constexpr std::pair<std::int64_t, const char*> kUnits[] = {
      {86400, "Time_Day"}, {3600, "Arean_Text68"}, {60, "Arean_Text69"}, {1, "Arean_Text70"}};
  if (seconds < 0) return {};
  for (std::size_t i = 0; i < std::size(kUnits); ++i) {
    const auto& [size, name] = kUnits[i];
    // The unit of one second is never skipped, so 0 seconds still gives a text.
    if (seconds < size && size > 1) continue;
    std::string shown = numberText(static_cast<double>(seconds / size)) + text(name);
    // The last unit has no smaller one, and this check also keeps the index i + 1 inside the
    // table.
    if (size > 1)
      if (const std::int64_t rest = seconds % size / kUnits[i + 1].first; rest > 0)
        shown += " " + numberText(static_cast<double>(rest)) + text(kUnits[i + 1].second);
    return shown;
  }
  return {};
}

std::string AnyArena::rankChangeText(const ArenaReport::Side& side) const {
  return side.before == side.rank ? "" : numberText(side.before) + " → " + numberText(side.rank);
}

// A smaller number is a better place: from 187 to 156 is a rise, and an unchanged place is not.
bool AnyArena::hasRisen(const ArenaReport::Side& side) const { return side.rank < side.before; }

std::vector<GrowthTip> AnyArena::growthTips() const { return getGrowthTips(client(), environment()); }

}  // namespace qel
