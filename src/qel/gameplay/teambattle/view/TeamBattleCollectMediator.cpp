/*
 * Sorts the team's collect entries into three tabs by hero type and shows the chosen tab as a
 * table. A tab tap and a player synchronization both lead to refresh, which reads the entries
 * again through entriesOfTab and has fill draw each cell. The status of an entry decides what its
 * cell does when tapped: show the coming reward, claim a finished one, or nothing. A claim goes
 * through TeamBattleSystem, and the popup shows the rewards that the answer brings.
 */
#include "qel/gameplay/teambattle/view/TeamBattleCollectMediator.h"

#include <algorithm>
#include <array>

#include "config/ConfigReader.h"
#include "engine/Arrange.h"
#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/common/TextBoardView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

namespace qel {

namespace {

// The hero types in the order of the tabs.
constexpr std::array kTypes = {HeroType::kTank, HeroType::kDPS, HeroType::kGank};

}  // namespace

void TeamBattleCollectMediator::enterWithData() {
  showTopInfo(*this, text("TeamBattle_Collect12"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  TabBtnWidget::Data tabs{.btnDatas = {}, .onClickTab = [this](int tab) {
                            _tab = tab;
                            refresh();
                          }};
  // Becomes true at the first tab with a reward to take, so that later ones don't replace the
  // selection. With rewards in tabs 2 and 3, tab 2 opens.
  bool waits = false;
  for (int tab = 1; tab <= 3; ++tab) {
    // Serves both the choice of the first tab and the tab's red point. It holds its tab number by
    // value and reads the entries at each call, so the point follows the present state.
    const auto toGet = [this, tab] {
      const auto entries = entriesOfTab(tab);
      return std::ranges::any_of(entries, [](const TeamBattleCollect& entry) {
        return entry.getStatus() == TeamBattleCollect::Status::kFinishNotGet;
      });
    };
    // Tabs count from 1 and kTypes from 0, so tab 3 takes kTypes[2].
    const std::string type(kTypes[static_cast<std::size_t>(tab) - 1]);
    tabs.btnDatas.push_back(
        {.tabText = text("TeamBattle_Role_" + type), .picture = type, .lock = {}, .redPointFunc = toGet});
    if (waits || !toGet()) continue;
    waits = true;
    tabs.selected = tab;
  }
  bindWidget<TabBtnWidget>("tab_panel", std::move(tabs));
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TeamBattleCollectMediator::refresh);
  onTap("btn_rule", [this] {
    popup(kStageElementBoardView, {text("TeamBattle_Collect12"), "TeamBattle_CollectRule"});
  });
}

// Returns copies in the order of getCollects. The tab must be from 1 to 3, since it indexes kTypes
// without a check.
std::vector<TeamBattleCollect> TeamBattleCollectMediator::entriesOfTab(int tab) const {
  std::vector<TeamBattleCollect> entries;
  for (const TeamBattleCollect& entry : get<TeamBattleSystem>().getTeamBattle().getCollects())
    if (world().config().row<HeroBaseRow>(entry.getHeroId()).type == kTypes[static_cast<std::size_t>(tab) - 1])
      entries.push_back(entry);
  return entries;
}

// Rebuilds the table from the current entries of _tab. The column count rounds up, so 5 entries
// give (5 + 1) / 2 = 3 columns, and 4 give 2.
void TeamBattleCollectMediator::refresh() {
  const std::vector<TeamBattleCollect> entries = entriesOfTab(_tab);
  auto& heroes = view().child<TableView>("main.heroes");
  // The heroes stand in two lines.
  heroes.setColumns(static_cast<int>(entries.size() + 1) / 2);
  // The callback owns a copy of the entries, so it can fill cells after this method has returned.
  // Rows count from 1, hence the - 1.
  heroes.show(
      entries.size(), [this, entries](Node& cell, int row) { fill(cell, entries[static_cast<std::size_t>(row - 1)]); },
      true);
  refreshRedPoints();
}

void TeamBattleCollectMediator::fill(Node& cell, const TeamBattleCollect& entry) {
  using Status = TeamBattleCollect::Status;
  const Status status = entry.getStatus();
  const HeroBaseRow& hero = world().config().row<HeroBaseRow>(entry.getHeroId());
  Node& window = cell.child("head");
  // A cell can be filled again, and without this a second portrait would lie on top of the first.
  window.removeChildren();
  Node& head = window.add(makePortrait(entry.getHeroId(), window.size().height));
  center(head, {0, 0, window.size().width, window.size().height});
  GameStyle::setClosed(head, entry.getCount() == 0);
  cell.child<Label>("who").setText(text(hero.name));
  // Fights beyond the target don't count here: 7 of 5 shows as 5 of 5 and a full bar. The divisor
  // below is at least 1, so a target of 0 can't cause a division by zero.
  const int count = std::min(entry.getCount(), entry.getTarget());
  cell.child<Bar>("bar").setPercent(100 * static_cast<float>(count) /
                                    static_cast<float>(std::max(entry.getTarget(), 1)));
  const Value numbers = Value::map({{"num1", count}, {"num2", entry.getTarget()}});
  // The timestamp is in milliseconds and the date function gets seconds. The date appears only
  // when all rewards are taken.
  const std::string date = TimeUtil::localDate(dates::kDate, entry.getCompleteTs() / 1000);
  cell.child<Label>("what").setText(status == Status::kDone ? text("TeamBattle_Collect10", Value::map({{"date", date}}))
                                                            : text("TeamBattle_Collect13", numbers));
  cell.child("reward").setVisible(status != Status::kDone);
  const Rewards rewards = world().get<RewardSystem>().getContent(entry.getProgressReward());
  // The cell has room for one item, so only the first of the reward's contents is shown. Its own
  // tips are off, because the tap on the whole cell handles them.
  if (!rewards.empty())
    get<IconFactory>().show(cell.child<Cell>("reward"), rewards.front(), {.tips = false, .size = 52});
  cell.setTouchable(status != Status::kDone);
  // The reward is copied into the handler, since the local list is gone by the time of the tap.
  if (status == Status::kUnfinish && !rewards.empty())
    onTap(cell, [this, reward = rewards.front()] { popup(kItemTipsView, reward); });
  // From here on the entry has a reward to take, so the cell gets a red point and a tap that
  // claims it.
  if (status != Status::kFinishNotGet) return;
  redPoint(cell, [] { return true; });
  // The id is copied, because the next refresh replaces the entries that the reference points
  // into.
  onTap(cell, [this, id = entry.getId()] {
    get<TeamBattleSystem>().ask(protocol::teambattle::kGetCollectReward, {id},
                                bind([this](const protocol::teambattle::Given& given) {
                                  popup(kGetRewardView, {.rewards = given.rewards.read()});
                                }));
  });
}

}  // namespace qel
