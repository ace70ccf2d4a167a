/*
 * Explains the player's own score with his actual numbers, then lists the rewards for its steps.
 * Opening requests the scores, and the page is filled when they arrive, using the row helpers of
 * the base class. The base's enterWithData is not called, so the club rules stay out and the
 * scroll arrow is bound here again.
 */
#include "qel/gameplay/club/view/ClubArenaSelfRuleMediator.h"

#include <cmath>
#include <string>

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/widgets/ScrollNavigate.h"

namespace qel {

void ClubArenaSelfRuleMediator::enterWithData() {
  setText("main.title", text("ClubArenaTheme_SelfScore_rule"));
  bingArrowForScrollView(*this, view().child<ScrollView>("main.ListView"), child("main.bottom"));
  _system.requestSelfRankInfo(bind([this](const protocol::club::ClubArenaScores& scores) { fill(scores); }));
}

void ClubArenaSelfRuleMediator::fill(const protocol::club::ClubArenaScores& scores) {
  const auto season = _system.getSeasonConfig();
  const ClubArena& arena = _system.getClubArena();
  // The hint needs all three: no fight yet, points already there, and a season that is not
  // resting.
  if (!arena.hasFought && arena.totalScore > 0 && !_system.isResting()) addText(text("ClubArena_FightFirst"));
  // One set of values serves all the rule texts below, including the one after the theme rows, so
  // it must be complete before the first of them is made.
  Value params = Value::map({{"Score", arena.totalScore}});
  const Value& weights = season["ScoreWeight"];
  // Rounding matters, since 0.29 * 100 comes out slightly below 29 in floating point and would
  // lose a point if cut off.
  const auto hundredths = [](const Value& share) { return std::round(share.number() * 100); };
  // The texts name these values ${Rate1}, ${Rate2} and so on, with their language's word for "Rate".
  for (std::size_t i = 0; i < weights.size(); ++i)
    params.set(text("Club_Arena_Club_Score_Rate_Text") + std::to_string(i + 1), hundredths(weights.at(i)));
  // The points for each band of places. The last band has no end.
  const Value& bands = world().config().constant("ClubArena_RankScore");
  // With three bands, the first two are joined here with a dot between them, and the score of the
  // third goes into Others.
  std::string places;
  for (std::size_t i = 0; i + 1 < bands.size(); ++i)
    places += (i ? " · " : "") + bands.at(i)["rank"].text() + ":\u00A0" + bands.at(i)["score"].text();
  params.set("Places", places);
  params.set("Others", bands.at(bands.size() - 1)["score"]);
  for (const Value& key : world().config().constant("ClubArenaTheme_SelfScore_rule_ConfigValue").items())
    addText(text(key.view(), params));
  // The number of rows comes from the config, not from the reply. With a count of 3 and two
  // scores, the third row gets a default score. A row whose theme the arena doesn't know keeps its
  // labels blank and shows the ClubArena_NoPlace text as its name.
  for (std::int64_t place = 0; place < season["ScoreThemeCount"].integer(); ++place) {
    const auto index = static_cast<std::size_t>(place);
    const auto one = index < scores.details.size() ? scores.details[index] : protocol::club::ClubArenaScores::Score();
    Node& row = rows().add(child("cell").clone());
    row.setVisible(true).setName("theme");
    const bool known = _system.getClubArena().getThemeById(one.themeId) != nullptr;
    const auto say = [&](const char* label, const std::string& words) {
      row.child<Label>(label).setText(known ? words : "");
    };
    say("rank", text("Club_Arena_Take_Match_Rank", Value::map({{"rank", one.rank}})));
    say("score", text("Club_Arena_Take_Match_Score", Value::map({{"score", one.score}})));
    say("rate", text("Club_Arena_Match_Score_Rate", Value::map({{"rate", std::round(one.weight * 100)}})));
    row.child<Label>("name").setText(known ? text(_system.getThemeConfig(one.themeId).name)
                                           : text("ClubArena_NoPlace"));
  }
  addText(text("ClubArenaTheme_SelfScore_rule05", params));
  const Value &steps = season["StageNeedScore"], &prize = season["StageTimeReward"].at(0);
  // Must stay the last addition, because later groups of rows are appended after this method has
  // returned.
  addSlowly(steps.size(), [this, &steps, &prize](std::size_t i) {
    Rewards rewards = world().get<RewardSystem>().getContent(prize["reward"].text());
    // The amounts run parallel to the steps: a base reward of 10 with an amount of 3 shows 30. The
    // rewards are fetched anew for each step, so the factors don't build up.
    for (Reward& reward : rewards) reward.amount *= prize["amount"].at(i).integer(1);
    const std::string score = text("ClubArenaTheme_SelfScore_rule06", Value::map({{"Score", steps.at(i)}}));
    // With stepsTaken at 2, the rows for i = 0 and i = 1 are dimmed.
    const bool taken = static_cast<int>(i) < _system.getClubArena().stepsTaken;
    addRewards(score, rewards).setOpacity(taken ? 110 : 255);
  });
}

}  // namespace qel
