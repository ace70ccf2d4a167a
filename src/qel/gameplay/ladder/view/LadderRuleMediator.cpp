/*
 * Fills the rule popup with the season's number, its first and last day and the text of its rule.
 * LadderSeasonPopup decides when showSeason runs, so nothing is requested here.
 */
#include "qel/gameplay/ladder/view/LadderRuleMediator.h"

#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

void LadderRuleMediator::showSeason(const LadderMatchSystem& system) {
  const LadderSeason& season = system.getLadderSeason();
  const auto day = [](std::int64_t time) { return TimeUtil::localDate(dates::kDate, time); };
  setText("main.season", text("Ladder_SeasonDesc", Value::map({{"SeasonOrder", season.order},
                                                               {"StartDate", day(season.begins)},
                                                               {"EndDate", day(season.ends)}})));
  setText("main.desc", system.getRuleDesc());
  // Tab 1 of the rewards is the list by grade.
  onTap("main.btn_reward", [this] { popup(kLadderRankRewardView, {.tabType = 1}); });
}

}  // namespace qel
