/*
 * Runs the arena's screens: the main one with clubs and themes, the rivals and the team of one
 * theme, and two lists of rules. They share the state in _system and pass a theme on by its id.
 * The main screen and the rivals draw again on EVT_CLUBARENA_REFRESH, while the team is edited in
 * a copy and handed over through requestSaveTeam. The rule lists are built from cloned rows, and
 * their reward rows are added in batches.
 */
#include "qel/gameplay/club/view/ClubArenaMediators.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/base/widgets/ScrollNavigate.h"
#include "qel/gameplay/club/view/LoosePlace.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

// --- sports day

void ClubArenaMediator::enterWithData() {
  showTopInfo(*this, text("ClubArenaTheme_UI38"));
  onTap("btn_rule", [this] { popup(kClubArenaRuleView); });
  onTap("btn_report", [this] { popup(kArenaReportView, {.type = ArenaSystemType::kClubArena}); });
  onTap("btn_team", [this] { popup(kClubArenaTeamView, {_chosen}); });
  onTap("btn_fight", [this] { popup(kClubArenaRivalsView, {_chosen}); });
  // One button with two uses: it claims when either reward is waiting, and otherwise explains the
  // points.
  onTap("reward_btn", [this] {
    const ClubArena& arena = _system.getClubArena();
    if (arena.canTakeReward || arena.canTakeExtraReward) return _system.requestTakeBox();
    popup(kClubArenaSelfRuleView);
  });
  // The same test as in the tap, so the dot shows exactly when a tap would claim something.
  redPoint("reward_btn", [this] {
    return _system.getClubArena().canTakeReward || _system.getClubArena().canTakeExtraReward;
  });
  redPoint("btn_report", [this] { return _system.getClubArena().hasNewBattleReport; });
  mapEvent(EVT_CLUBARENA_REFRESH, &ClubArenaMediator::refresh);
  setClickEnv("clubarena.guidetouchpanel", "guidetouchpanel");
  setClickEnv("clubarena.reward_btn", "reward_btn");
  // Draws from the state at hand first, so the screen doesn't have to wait for the request.
  refresh();
  _system.requestGetMainInfo(bind([this] { notifyWaiting("enter_clubArena_view"); }));
  every(60, [this] { showTime(); });
}

void ClubArenaMediator::onBack() { get<ContestDoors>().leave(*this); }

void ClubArenaMediator::refresh() {
  const ClubArena& arena = _system.getClubArena();
  // Fills the empty choice on first entry and replaces one whose theme is gone. With no best theme
  // it becomes empty, which hides the fight and team buttons below.
  if (!arena.getThemeById(_chosen)) _chosen = arena.best() ? arena.best()->id : "";
  showClubs();
  // addTheme appends, so the boards of the last refresh must go first.
  child("themes").removeChildren();
  for (const ClubArenaThemeRecord& theme : arena.themes) addTheme(theme);
  showTime();
  child("alone").setVisible(!arena.takesPart);
  setText("alone.text", _system.getWhyNot());
  setText("reward_btn.points", text("ClubArena_Points", Value::map({{"num", arena.totalScore}})));
  const Value& steps = _system.getSeasonConfig()["StageNeedScore"];
  // Ends as the lowest step above the score, provided that the steps ascend. With steps 200 and
  // 500 and a score of 250, it is 500 and the bar stands at 50. It starts at 1, so that there is a
  // divisor even without such a step.
  double next = 1;
  for (std::size_t i = steps.size(); i > 0; --i)
    if (steps.at(i - 1).integer() > arena.totalScore) next = steps.at(i - 1).number();
  view().child<Bar>("reward_btn.steps").setPercent(
      arena.rewardFull ? 100 : static_cast<float>(100 * static_cast<double>(arena.totalScore) / next));
  // Fighting needs a chosen theme and an arena that isn't resting; the team can be opened during a
  // rest too.
  const bool fights = !_system.isResting() && !_chosen.empty();
  child("btn_fight").setVisible(fights);
  child("btn_team").setVisible(!_chosen.empty());
  setText("btn_fight.what", text("ClubArena_Fight") + ": " + text(_system.getThemeConfig(_chosen)["Name"].view()));
  // Shows one ticket for each challenge left, up to three.
  for (int ticket = 1; ticket <= 3; ++ticket)
    child("btn_fight.ticket" + std::to_string(ticket)).setVisible(ticket <= arena.challengeTimes);
  refreshRedPoints();
}

void ClubArenaMediator::showTime() {
  const std::int64_t left = _system.getClubArena().stateChangeTime - world().get<TimeUtil>().now();
  setText("time.text", _system.isResting() ? text("ClubArena_Rest")
                                           : text("ClubArena_Ends", Value::map({{"time", _system.getRankTimeStr(
                                                                                             std::max<std::int64_t>(left, 0))}})));
}

// Draws the clubs in the order of arena.clubs, as far as kPlaces has positions. The own club is
// cloned from a different template and gets a larger emblem and another height.
void ClubArenaMediator::showClubs() {
  constexpr std::array kPlaces = {198.0f, 304.0f, 428.0f, 550.0f, 650.0f, 750.0f, 850.0f, 950.0f};
  constexpr std::array kFlags = {"pennantTeal", "pennantRed", "pennantViolet", "pennantBlue"};
  const ClubArena& arena = _system.getClubArena();
  Node& clubs = looseIn(child("line.clubs"));
  clubs.removeChildren();
  for (std::size_t i = 0; i < std::min(arena.clubs.size(), kPlaces.size()); ++i) {
    const ClubArena::Club& club = arena.clubs[i];
    const bool own = club.rank == arena.clubRank;
    Node& flag = clubs.add(child(own ? "own" : "club").clone());
    flag.setVisible(true).setAnchor({0.5f, 0.5f}).setPosition(kPlaces[i], own ? 80 : 100);
    flag.child<Sprite>("emblem").setPicture(Pictures::icon(club.icon, own ? 56 : 40));
    flag.child<Label>("place").setText(std::to_string(club.rank));
    // The colour follows the position in the row, with the own club counted: i = 4 gets the first
    // colour again.
    if (!own) flag.child<Cutout>("flag").setCutout(kFlags[i % kFlags.size()]);
  }
}

void ClubArenaMediator::addTheme(const ClubArenaThemeRecord& theme) {
  Node& board = child("themes").add(child("theme").clone());
  board.setVisible(true).setName("theme" + theme.id);
  const bool lit = theme.id == _chosen;
  board.child("lamp").setVisible(lit);
  board.child("board").setVisible(!lit);
  board.child("boardLit").setVisible(lit);
  board.child<Label>("name").setText(text(_system.getThemeConfig(theme.id)["Name"].view()));
  // Five portraits take 5 * 46 = 230 and six take 6 * 36 = 216, so the smaller size keeps six
  // within the width of five.
  const float size = theme.heroes.size() > 5 ? 36.0f : 46.0f;
  for (std::size_t i = 0; i < std::min<std::size_t>(theme.heroes.size(), 6); ++i)
    board.child("heroes").add(makePortrait(theme.heroes[i], size));
  board.child<Label>("place").setText(
      theme.rank > 0 ? text("Club_Arena_Take_Match_Rank", Value::map({{"rank", theme.rank}})) : text("ClubArena_NoPlace"));
  board.child<Label>("gain").setText("+" + std::to_string(theme.gain));
  // Tapping the chosen theme goes on to its rivals unless the arena rests; tapping another one
  // only moves the choice. The id is copied because theme belongs to data that can be replaced.
  onTap(board, [this, id = theme.id] {
    if (_chosen == id && !_system.isResting()) return popup(kClubArenaRivalsView, {id});
    _chosen = id;
    refresh();
  });
}

// --- rivals

void ClubArenaRivalsMediator::enterWithData(const OfClubArenaTheme& data) {
  _theme = data.themeId;
  const Value& theme = _system.getThemeConfig(_theme);
  setText("main.title", text(theme["Name"].view()));
  setText("main.rule", text(theme["LongDesc"].view()));
  onTap("main.btn_team", [this] { popup(kClubArenaTeamView, {_theme}); });
  onTap("main.btn_others", [this] { _system.requestRivals(_theme); });
  auto& rivals = view().child<TableView>("main.rivals");
  // Rows count from 1, the vector from 0.
  rivals.onTap("btn_fight",
               [this](int row) { _system.requestFight(_theme, _rivals[static_cast<std::size_t>(row) - 1]); });
  mapEvent(EVT_CLUBARENA_REFRESH, &ClubArenaRivalsMediator::refresh);
  refresh();
}

// Copies the rivals, so a tap on a row finds the rival that the row shows, even if the arena's
// data has changed since. An unknown theme gives an empty table.
void ClubArenaRivalsMediator::refresh() {
  const ClubArenaThemeRecord* theme = _system.getClubArena().getThemeById(_theme);
  _rivals = theme ? theme->matchRivals : std::vector<ClubArenaThemeRecord::Rival>();
  view().child<TableView>("main.rivals").show(_rivals.size(), [this](Node& row, int place) {
    const ClubArenaThemeRecord::Rival& rival = _rivals[static_cast<std::size_t>(place) - 1];
    row.child<Label>("place").setText(std::to_string(rival.place));
    get<IconFactory>().showPlayer(row.child("head"), rival.headImg);
    row.child<Label>("name").setText(rival.nickname);
    // A rival without a club gets a fixed text in place of the club's name.
    row.child<Label>("club").setText(rival.clubName.empty() ? text("Club_Task_UI3") : rival.clubName);
    row.child<Label>("combat").setText(GameStyle::amountText(static_cast<std::int64_t>(rival.combat)));
  });
}

// --- the team of a theme

void ClubArenaTeamMediator::enterWithData(const OfClubArenaTheme& data) {
  _theme = data.themeId;
  const Value& theme = _system.getThemeConfig(_theme);
  setText("main.title", text(theme["Name"].view()));
  setText("main.rule", text(theme["Desc"].view()));
  const Value& layout = world().config().getRecordById("BattleMatrix", theme["BattleMatrix"].view());
  // With 5 as the first number in Martrix and 1 in Substitution, up to 6 heroes can be chosen.
  _room = static_cast<std::size_t>(layout["Martrix"].at(0).integer() + layout["Substitution"].integer());
  // Starts from the team already known. It is a copy, so leaving without saving doesn't change
  // that team.
  if (const ClubArenaThemeRecord* known = _system.getClubArena().getThemeById(_theme)) _chosen = known->heroes;
  // Combat is negated so that an ascending sort puts the strongest first: 900 and 700 become -900
  // and -700. Heroes with equal combat are ordered by id.
  std::vector<std::pair<double, std::string>> order;
  for (const auto& [id, hero] : world().get<HeroList>().getHeros())
    if (isAllowedIn(world(), theme, id)) order.emplace_back(-hero->getCombat(), id);
  std::sort(order.begin(), order.end());
  for (auto& [combat, id] : order) _heroes.push_back(std::move(id));
  view().child<TableView>("main.heroes").onTap("", [this](int row) { toggle(row); });
  onTap("main.btn_ok", [this] {
    // An empty team isn't sent. The player gets the theme's rule as a tip and the screen stays
    // open.
    if (_chosen.empty())
      return showTip(text("ClubArena_TeamWrong", Value::map({{"rule", text(_system.getThemeConfig(_theme)["Desc"].view())}})));
    // Closing is left to the callback, not done here at once.
    _system.requestSaveTeam(_theme, _chosen, bind([this] { close(); }));
  });
  refresh();
}

// A tap takes a chosen hero out or adds another at the end. With the team full, tapping another
// hero changes nothing until one has been taken out.
void ClubArenaTeamMediator::toggle(int row) {
  const std::string& hero = _heroes[static_cast<std::size_t>(row) - 1];
  if (const auto found = std::find(_chosen.begin(), _chosen.end(), hero); found != _chosen.end())
    _chosen.erase(found);
  else if (_chosen.size() < _room)
    _chosen.push_back(hero);
  refresh();
}

void ClubArenaTeamMediator::refresh() {
  setText("main.count", std::to_string(_chosen.size()) + "/" + std::to_string(_room));
  view().child<TableView>("main.heroes")
      .show(
          _heroes.size(),
          [this](Node& cell, int row) {
            // _heroes is filled once on entering and keeps its order, so a row number means the
            // same hero here and in toggle.
            const std::string& id = _heroes[static_cast<std::size_t>(row) - 1];
            const Hero& hero = *world().get<HeroList>().getHeroById(id);
            auto& icon = cell.child<Cell>("icon");
            get<IconFactory>().show(icon, HeroIcon{id, hero.getQuality() / 10, hero.getLevel(), hero.getStar()},
                                    {.tips = false, .size = 96});
            // Leaves the tap to the table, where toggle is attached.
            icon.setTouchable(false);
            icon.setChosen(std::find(_chosen.begin(), _chosen.end(), id) != _chosen.end());
            cell.child<Label>("combat").setText(GameStyle::amountText(static_cast<std::int64_t>(hero.getCombat())));
          },
          true);
}

// --- the rules

Node& ClubArenaRuleMediator::rows() { return view().child<ScrollView>("main.ListView").content(); }

// The template title_panel must be a Label for the casts below to hold.
void ClubArenaRuleMediator::addTitle(const char* key) {
  Node& row = rows().add(child("title_panel").clone());
  row.setVisible(true).setName("title");
  static_cast<Label&>(row).setStyle(Skin::text("heading left", Surface::Lit));
  static_cast<Label&>(row).setText(text(key));
}

// The template desc_panel must be a RichText, because the text carries markup.
void ClubArenaRuleMediator::addText(const std::string& markup) {
  Node& row = rows().add(child("desc_panel").clone());
  row.setVisible(true).setName("desc");
  static_cast<RichText&>(row).setStyle(Skin::text("text left", Surface::Lit));
  static_cast<RichText&>(row).setText(markup);
}

Node& ClubArenaRuleMediator::addRewards(const std::string& rank, const Rewards& rewards) {
  Node& row = rows().add(child("reward_panel").clone());
  row.setVisible(true).setName("band");
  row.child<Label>("rank").setStyle(Skin::text("number left", Surface::Lit));
  row.child<Label>("rank").setText(rank);
  get<IconFactory>().fill(row.child("icons"), rewards, {.size = 64});
  return row;
}

// Adds up to seven rows and goes on after a short delay, so that a long list isn't built in one
// go: 17 rows come as 7, 7 and 3. _added carries the progress between batches and isn't reset
// here, so a screen can run one such list. The function is copied into the timer and must not
// refer to values that end with its caller.
void ClubArenaRuleMediator::addSlowly(std::size_t count, std::function<void(std::size_t)> add) {
  constexpr std::size_t kAtOnce = 7;
  const std::size_t until = std::min(_added + kAtOnce, count);
  for (; _added < until; ++_added) add(_added);
  if (_added < count) after(0.04f, [this, count, add] { addSlowly(count, add); });
}

void ClubArenaRuleMediator::enterWithData() {
  bingArrowForScrollView(*this, view().child<ScrollView>("main.ListView"), child("main.bottom"));
  const auto colored = [this](const char* key, const char* color) {
    return text("Club_Arena_Rule_Translate", Value::map({{"color", color}, {"content", text(key)}}));
  };
  addTitle("ClubArenaTheme_UI33");
  addText(colored("ClubArenaTheme_rule", "#b81d25"));
  const Value& days = _system.getSeasonConfig()["OpenDays"];
  std::string open;
  // Visits only the first and the last day: with 3 days the step is 2, giving places 0 and 2. A
  // single day gives a step of 1 and is visited once; with none the loop doesn't run.
  for (std::size_t i = 0; i < days.size(); i += std::max<std::size_t>(days.size() - 1, 1)) {
    const auto day = static_cast<int>(days.at(i).integer());
    const std::string name = day == 7 ? text("Club_Arena_Last_Day_Time")
                                      : GameStyle::intNumToWord(day) + text("Club_Arena_Club_Rule_Rank_Goto");
    open += text("Club_Arena_Open_Season_Time", Value::map({{"day", name}}));
  }
  addText(colored("ClubArenaTheme_rule01", "#63341d") + open);
  addText(colored("ClubArenaTheme_rule02", "#63341d"));
  addText(colored("ClubArenaTheme_rule03", "#63341d"));
  addTitle("ClubArenaTheme_UI34");
  addText(colored("ClubArenaTheme_rule04", "#63341d"));
  const Value& bands = _system.getSeasonConfig()["SeasonRankReward"];
  // Later batches run after this method has returned, so bands has to refer to data that outlives
  // it, such as the season's configuration.
  addSlowly(bands.size(), [this, &bands](std::size_t i) {
    const Value& band = world().config().getRecordById("RankReward", bands.at(i).view());
    const std::string first = band["Rank"].at(0).text(), last = band["Rank"].at(1).text();
    // A band of one place shows a single number: ranks 1 and 1 give 1, while 4 and 10 give 4 – 10.
    addRewards(first == last ? first : first + " – " + last,
               world().get<RewardSystem>().getContent(band["Reward"].text()));
  });
}

void ClubArenaSelfRuleMediator::enterWithData() {
  setText("main.title", text("ClubArenaTheme_SelfScore_rule"));
  bingArrowForScrollView(*this, view().child<ScrollView>("main.ListView"), child("main.bottom"));
  // The rows need the player's own results, so they are built in the callback and the list is
  // empty until then.
  _system.requestSelfRankInfo(bind([this](const Value& data) { fill(data["details"]); }));
}

void ClubArenaSelfRuleMediator::fill(const Value& details) {
  const Value& season = _system.getSeasonConfig();
  Value params = Value::map({{"Score", _system.getClubArena().totalScore}});
  const Value& weights = season["ScoreWeight"];
  // Turns shares into whole percentages. Rounding matters, because 0.29 * 100 comes out slightly
  // below 29 in floating point.
  const auto hundredths = [](const Value& share) { return std::round(share.number() * 100); };
  // The parameter names count from 1: weights of 0.5 and 0.3 give 50 under number 1 and 30 under
  // number 2.
  for (std::size_t i = 0; i < weights.size(); ++i)
    params.set(text("Club_Arena_Club_Score_Rate_Text") + std::to_string(i + 1), hundredths(weights.at(i)));
  for (const Value& key : world().config().constant("ClubArenaTheme_SelfScore_rule_ConfigValue").items())
    addText(text(key.view(), params));
  // The season sets the number of rows, not the answer. An entry whose theme isn't known gets
  // ClubArena_NoPlace as its name and blanks for rank, score and rate.
  for (std::int64_t place = 0; place < season["ScoreThemeCount"].integer(); ++place) {
    const Value& one = details.at(static_cast<std::size_t>(place));
    Node& row = rows().add(child("cell").clone());
    row.setVisible(true).setName("theme");
    const bool known = _system.getClubArena().getThemeById(one["themeId"].view()) != nullptr;
    row.child<Label>("name").setText(
        known ? text(_system.getThemeConfig(one["themeId"].view())["Name"].view()) : text("ClubArena_NoPlace"));
    row.child<Label>("rank").setText(known ? text("Club_Arena_Take_Match_Rank", Value::map({{"rank", one["rank"]}})) : "");
    row.child<Label>("score").setText(
        known ? text("Club_Arena_Take_Match_Score", Value::map({{"score", one["score"]}})) : "");
    row.child<Label>("rate").setText(
        known ? text("Club_Arena_Match_Score_Rate", Value::map({{"rate", hundredths(one["weight"])}})) : "");
  }
  addText(text("ClubArenaTheme_SelfScore_rule05", params));
  const Value &steps = season["StageNeedScore"], &prize = season["StageTimeReward"].at(0);
  // Step i takes its multiplier from the same index in the prize's amounts, so both lists must be
  // in the same order.
  addSlowly(steps.size(), [this, &steps, &prize](std::size_t i) {
    Rewards rewards = world().get<RewardSystem>().getContent(prize["reward"].text());
    // Scales a list made anew for each step, so the factors don't build up. A reward of 50 with a
    // factor of 3 becomes 150.
    for (Reward& reward : rewards) reward.amount *= prize["amount"].at(i).integer(1);
    addRewards(text("ClubArenaTheme_SelfScore_rule06", Value::map({{"Score", steps.at(i)}})), rewards);
  });
}

}  // namespace qel
