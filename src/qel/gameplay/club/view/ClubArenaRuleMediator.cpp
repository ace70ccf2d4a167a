/*
 * Builds a scrolling page of rules and rewards by cloning template panels into the list's content.
 * The helpers for titles, texts and reward rows append at the end, so the order of calls is the
 * order on the page. The texts are added at once, while the reward rows follow in small groups on
 * a timer, and for that reason they come last.
 */
#include "qel/gameplay/club/view/ClubArenaRuleMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/widgets/ScrollNavigate.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

Node& ClubArenaRuleMediator::rows() { return view().child<ScrollView>("main.ListView").content(); }

void ClubArenaRuleMediator::addTitle(const char* key) {
  Node& row = rows().add(child("title_panel").clone());
  row.setVisible(true).setName("title");
  row.as<Label>().setText(text(key));
}

void ClubArenaRuleMediator::addText(const std::string& markup) {
  Node& row = rows().add(child("desc_panel").clone());
  row.setVisible(true).setName("desc");
  row.as<RichText>().setText(markup);
}

Node& ClubArenaRuleMediator::addRewards(const std::string& rank, const Rewards& rewards) {
  Node& row = rows().add(child("reward_panel").clone());
  row.setVisible(true).setName("band");
  row.child<Label>("rank").setText(rank);
  get<IconFactory>().fill(row.child("icons"), rewards, {.size = 64});
  return row;
}

// Adds up to seven rows, then calls itself again after 0.04 seconds: 17 rows arrive as 7, 7 and 3.
// _addedRows carries the position between calls and is not set back, so a mediator can build one
// such list. Whatever `add` captures must live until the last row is made.
void ClubArenaRuleMediator::addSlowly(std::size_t count, std::function<void(std::size_t)> add) {
  constexpr std::size_t kAtOnce = 7;
  const std::size_t until = std::min(_addedRows + kAtOnce, count);
  for (; _addedRows < until; ++_addedRows) add(_addedRows);
  if (_addedRows < count) after(0.04f, [this, count, add] { addSlowly(count, add); });
}

void ClubArenaRuleMediator::enterWithData() {
  bingArrowForScrollView(*this, view().child<ScrollView>("main.ListView"), child("main.bottom"));
  // Puts the translated text into a template that takes a colour, which gives markup for addText.
  const auto colored = [this](const char* key, const char* color) {
    return text("Club_Arena_Rule_Translate", Value::map({{"color", color}, {"content", text(key)}}));
  };
  addTitle("ClubArenaTheme_UI33");
  addText(colored("ClubArenaTheme_rule", "#b81d25"));
  const Value& days = _system.getSeasonConfig()["OpenDays"];
  // Names the first and last open day, so the days are expected in order and without gaps: 1, 2, 3
  // reads as day 1 – day 3. A single day stands without a dash, and an empty list gives an empty
  // string.
  const auto weekday = [&](std::size_t i) { return text("Weekday_" + days.at(i).text()); };
  std::string open;
  if (!days.empty()) open = weekday(0);
  if (days.size() > 1) open += " – " + weekday(days.size() - 1);
  addText(colored("ClubArenaTheme_rule01", "#63341d") +
          text("Club_Arena_Open_Season_Time", Value::map({{"day", open}})));
  addText(colored("ClubArenaTheme_rule02", "#63341d"));
  addText(colored("ClubArenaTheme_rule03", "#63341d"));
  addTitle("ClubArenaTheme_UI34");
  addText(colored("ClubArenaTheme_rule04", "#63341d"));
  const Value& bands = _system.getSeasonConfig()["SeasonRankReward"];
  const auto bandAt = [this, &bands](std::size_t i) { return world().config().row<"RankReward">(bands.at(i).view()); };
  // A row without ranks ends the list of rewards.
  std::size_t count = 0;
  while (count < bands.size() && !bandAt(count)["Rank"].empty()) ++count;
  addSlowly(count, [this, bandAt](std::size_t i) {
    const auto band = bandAt(i);
    // Rank holds the two ends of a band: 1 and 1 use the text for one place, 4 and 10 the text for
    // a range.
    const std::string first = band["Rank"].at(0).text(), last = band["Rank"].at(1).text();
    addRewards(
        text(first == last ? "Activity_RankPlace" : "Activity_RankPlaces", Value::map({{"from", first}, {"to", last}})),
        world().get<RewardSystem>().getContent(band["Reward"].text()));
  });
}

}  // namespace qel
