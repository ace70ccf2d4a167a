/*
 * Builds a cell for each rival, fades them in, and reveals the buttons for founding or joining a
 * team when one is tapped. A cell's position under "rivals" is the index that choose and
 * showBubble take, while its name is the rival's id, with which the team data is looked up. Until
 * the first choice, a timer makes random rivals speak. Afterwards only the chosen one does.
 */
#include "qel/gameplay/teambattle/view/TeamBattleDifficultyMediator.h"

#include <algorithm>
#include <numeric>
#include <vector>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"
#include "qel/gameplay/teambattle/view/ComeUp.h"

namespace qel {

using namespace protocol::teambattle;

// The cells must all exist before animateRivals lays them out and before the click area of the
// first one is looked up. The list of rivals must not be empty, because front() is read without a
// check.
void TeamBattleDifficultyMediator::enterWithData() {
  const std::vector<std::string> rivals = get<TeamBattleSystem>().getTeamBattle().getRivals();
  for (const std::string& rival : rivals) addRival(rival);
  animateRivals();
  setClickEnv("teamBattle.difficulty_1", child("rivals." + rivals.front() + ".figure_area"), [this] { choose(0); });
  notifyWaiting("enter_team_battle_dft_view");
  // Seconds for which a bubble shows.
  constexpr float kLine = 3.8f;
  const Value& rule = world().config().constant("TeamBattleBubbleRule");
  // The first bubbles come early, after 3.8 / 4 = 0.95 seconds, and their number has its own
  // constant.
  after(kLine / 4, [this] { letRivalsSpeak(world().config().constant("TeamBattleBubbleInitial").integer()); });
  // A bubble runs for 0.3 + 3 + 0.3 = 3.6 seconds. The 3.8 seconds of kLine are added to the
  // configured pause, so that one round is over before the next begins.
  every(static_cast<float>(rule.at(0).number(3)) + kLine, [this, &rule] { letRivalsSpeak(rule.at(1).integer()); });
}

void TeamBattleDifficultyMediator::addRival(const std::string& rival) {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  const auto config = team.getRivalConfig(rival);
  Node& row = child("rivals");
  // Must be read before the new cell is added: the count of earlier cells is then the index of
  // this one, 0 for the first.
  const std::size_t place = row.children().size();
  Node& cell = row.add(child("rival").clone());
  cell.setVisible(true).setName(rival);
  cell.child("figure").make<Figure>(team.getClubBossModel(rival), 0.95f).setTouchable(false).setScale({-1, 1});
  cell.child<Label>("sheet.name").setText(team.getClubBossName(rival));
  cell.child<Label>("sheet.level.text").setText(team.getDifficultyName(rival));
  GameStyle::setQualityText(cell.child<Label>("sheet.level.text"), 1 + team.getDifficulty(rival));
  const HeroBaseRow& hero = world().config().row<HeroBaseRow>(team.getHeroIdByRivalId(rival));
  // Tells the player that he lacks the rival's hero. choose hides it on the selected cell, where
  // the buttons appear.
  cell.child("nohero").setVisible(!team.isOpenToPlayer(rival));
  cell.child<Label>("nohero.text").setText(text("TeamBattle_NoHero", Value::map({{"hero", text(hero.name)}})));
  Rewards rewards;
  // Each entry names a reward that may hold several items. Its first item stands for it, and empty
  // rewards are left out.
  for (const Value& reward : config["TeamReward"].items())
    if (const Rewards content = world().get<RewardSystem>().getContent(reward.view()); !content.empty())
      rewards.push_back(content.front());
  // The sheet shows at most three icons, so of five rewards the last two are dropped.
  if (rewards.size() > 3) rewards.resize(3);
  get<IconFactory>().fill(cell.child("sheet.rewards"), rewards, {.size = 54});
  // Both buttons differ only in the request that they send, so one loop sets them up.
  for (const auto& [button, ask] : {std::pair{"btn_create", kCreateTeam}, std::pair{"btn_join", kQuickJoin}}) {
    Node& node = cell.child(std::string("buttons.") + button);
    node.setGray(!team.isOpenToPlayer(rival));
    onTap(node, [this, rival, ask = ask] { get<TeamBattleSystem>().requestTeam(ask, rival); });
  }
  cell.child("buttons").setVisible(false);
  // The figure and the sheet do the same, so a tap on either selects the rival.
  for (const char* part : {"figure_area", "sheet"}) onTap(cell.child(part), [this, place] { choose(place); });
}

/// Lets all rivals fade in, and the sheets with their names rise from below.
void TeamBattleDifficultyMediator::animateRivals() {
  constexpr float kSeconds = 0.27f;
  // The layout must be settled first, because comeUp takes the sheet's present position as the
  // goal of its movement.
  qel::adjustLayout(view());
  for (const auto& cell : child("rivals").children()) {
    cell->setOpacity(0);
    cell->run(fadeIn(kSeconds));
    comeUp(cell->child("sheet"), 80, kSeconds);
  }
}

// Selects one rival and resets the others. It can be called again for another rival, so each
// cell's buttons, hint and bubble are set anew, whatever was chosen before.
void TeamBattleDifficultyMediator::choose(std::size_t place) {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  _hasChosen = true;
  child("rule").setVisible(false);
  const auto& cells = child("rivals").children();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->child("buttons").setVisible(i == place);
    cells[i]->child("nohero").setVisible(i != place && !team.isOpenToPlayer(cells[i]->name()));
    cells[i]->child("bubble").stopActions();
    cells[i]->child("bubble").setVisible(false);
  }
  // Must follow the loop, which hides the bubbles of all cells including this one.
  showBubble(place);
}

/// Lets `count` random rivals say something, until the player has selected one.
void TeamBattleDifficultyMediator::letRivalsSpeak(std::int64_t count) {
  // The repeating timer goes on after a choice, so its calls end here.
  if (_hasChosen) return;
  std::vector<std::size_t> quiet(child("rivals").children().size());
  std::iota(quiet.begin(), quiet.end(), std::size_t{0});
  // At least one rival speaks even if the count is 0, and the loop ends when no quiet one is left.
  // A count of 6 with four rivals gives four bubbles.
  for (std::int64_t i = std::max<std::int64_t>(count, 1); i > 0 && !quiet.empty(); --i) {
    // The random number is taken as 1 to the size, so with four quiet rivals it becomes an offset
    // from 0 to 3. Erasing the pick below keeps a rival from speaking twice in a round.
    const auto next = quiet.begin() + world().random().random(static_cast<int>(quiet.size())) - 1;
    showBubble(*next);
    quiet.erase(next);
  }
}

// Shows a random line of the rival at this place, or nothing if he has none.
void TeamBattleDifficultyMediator::showBubble(std::size_t place) {
  Node& cell = *child("rivals").children()[place];
  const Value& lines = get<TeamBattleSystem>().getTeamBattle().getRivalConfig(cell.name())["Bubble"];
  if (lines.empty()) return;
  const int line = world().random().random(static_cast<int>(lines.size())) - 1;
  Node& bubble = cell.child("bubble");
  bubble.child<Label>("text").setText(text(lines.at(static_cast<std::size_t>(line)).view()));
  // An earlier bubble may still be running, and its fade and hide would otherwise cut off the new
  // line.
  bubble.stopActions();
  bubble.setVisible(true).setOpacity(0);
  bubble.run(sequence({fadeIn(0.3f), delay(3), fadeOut(0.3f), hide()}));
}

}  // namespace qel
