/*
 * Lists the rewards of a season in two tabs, one by grade and one by place. The tab widget calls
 * showTab, which builds the rows with grades or places and hands them to the table. Rows are built
 * anew for each call, so the mark on the player's own row follows the current standing.
 */
#include "qel/gameplay/ladder/view/LadderRankRewardMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void LadderRankRewardMediator::enterWithData(const ShowLadderRewards& data) {
  bindWidget<TabBtnWidget>("tabs", {.btnDatas = {{text("Ladder_Grades")}, {text("RTPKGrade_8")}},
                                    .onClickTab = [this](int tab) { showTab(tab); },
                                    .selected = std::clamp(data.tabType, 1, 2)});
}

void LadderRankRewardMediator::showTab(int tab) {
  const std::vector<Row> rows = tab == 1 ? grades() : places();
  setText("main.hint", text(tab == 1 ? "Ladder_GradesHint" : "Ladder_PlacesHint"));
  // The rows are copied into the callback, because the local vector ends with this method while
  // the table may still ask for cells. Cell numbers count from 1.
  view().child<TableView>("main.list").show(rows.size(), [this, rows](Node& cell, int number) {
    const Row& row = rows[static_cast<std::size_t>(number - 1)];
    cell.child<Sprite>("icon").setPicture(Pictures::icon(row.picture, 46));
    cell.child<Label>("what").setText(row.title);
    cell.child("here").setVisible(row.own);
    get<IconFactory>().fill(cell.child("rewards"), world().get<RewardSystem>().getContent(row.reward), {.size = 70});
  });
}

std::vector<LadderRankRewardMediator::Row> LadderRankRewardMediator::grades() const {
  const LadderStanding standing = get<LadderMatchSystem>().getStanding();
  std::vector<Row> rows;
  // Goes from the highest grade down to 1, so ids must run without gaps. The marked row is the
  // best grade reached, which may differ from the present one.
  for (int id = LadderGrade::highest(world()); id > 0; --id) {
    const LadderGrade grade(world(), id);
    rows.push_back(
        {grade.getName(), grade.getPicture(), grade.getConfig()["SeasonReward"].text(), id == standing.best});
  }
  return rows;
}

std::vector<LadderRankRewardMediator::Row> LadderRankRewardMediator::places() const {
  const int own = get<LadderMatchSystem>().getLadderSeason().rank;
  const std::string topPicture = LadderGrade(world(), LadderGrade::highest(world())).getPicture();
  std::vector<Row> rows;
  // The constant lists ids of "RankReward" rows, and its order is the order on the screen. All
  // these rows share the picture of the highest grade.
  for (const Value& id : world().config().constant("RTPK_PlaceRewards").items()) {
    const auto row = world().config().row<"RankReward">(id.view());
    const auto from = row["Rank"].at(0).integer(), to = row["Rank"].at(1).integer();
    // A range of one place is written as a single number: 1 to 1 gives "1", while 4 to 10 gives
    // "4–10".
    const std::string places = std::to_string(from) + (from == to ? "" : "–" + std::to_string(to));
    rows.push_back({text("Ladder_Place", Value::map({{"rank", places}})), topPicture, row["Reward"].text(),
                    from <= own && own <= to});
  }
  return rows;
}

}  // namespace qel
