/*
 * Fills two popups of the World Stage from the arena model. The rule popup gathers the grades by
 * their catalogue, shows one table row for each catalogue and lets fillCell write a line for each
 * grade in it. The cheering popup shows a player, the cheers he has and the price, and sends the
 * request on a tap if the diamonds suffice. Both read the state when they open and don't listen
 * for later changes.
 */
#include <map>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/crossarena/view/CrossArenaViews.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

void CrossArenaPromoteRuleMediator::enterWithData() {
  const CrossArena& arena = get<CrossArenaSystem>().getCrossArena();
  setText("how", text("CrossArena_PromoteRule", Value::map({{"num", arena.getPromoteWinTimes()}})));
  // The map sorts catalogues from high to low, and the loop adds grades from the top down. If
  // grades 6 and 5 share catalogue 3 and grades 4 and 3 share catalogue 2, the rows become {6, 5}
  // and {4, 3}.
  std::map<int, std::vector<int>, std::greater<>> catalogues;
  for (int grade = arena.grades().getTopGradeId(); grade > 0; --grade)
    catalogues[static_cast<int>(arena.grades().row(grade)["RankCatalog"].integer())].push_back(grade);
  std::vector<std::vector<int>> rows;
  for (auto& [catalogue, grades] : catalogues) rows.push_back(std::move(grades));
  // The count is taken first because the next call moves rows into the lambda, and the order in
  // which arguments are evaluated is not fixed.
  const std::size_t count = rows.size();
  view().child<TableView>("list").show(count, [this, rows = std::move(rows)](Node& cell, int row) {
    // The table counts its rows from 1, the vector from 0.
    fillCell(cell, rows[static_cast<std::size_t>(row - 1)]);
  });
}

void CrossArenaPromoteRuleMediator::fillCell(Node& cell, const std::vector<int>& grades) {
  const CrossArenaGrades& all = get<CrossArenaSystem>().getCrossArena().grades();
  // The picture of the highest grade stands for the whole row. front() has an element here, as a
  // catalogue only exists once a grade was added to it.
  cell.child<Sprite>("gradePic").setPicture(Pictures::icon(all.row(grades.front())["GradePic"].text(), 84));
  Node& lines = cell.child("grades");
  lines.removeChildren();
  for (const int grade : grades) {
    Node& line = lines.add(child("grade").clone());
    line.setVisible(true);
    line.child<Label>("Text_grade").setText(all.getName(grade));
    const bool top = grade == all.getTopGradeId();
    // Nothing lies above the top grade and its promote condition is 0, so its line tells how many
    // places it has.
    line.child<Label>("Text_desc")
        .setText(text(top ? "CrossArena_UI1" : "CrossArena_UI2",
                      Value::map({{"num", top ? all.getRankSpace(grade) : all.getPromoteCondition(grade)}})));
  }
}

void CrossArenaBoostMediator::enterWithData(const CrossArenaBoost& data) {
  auto& stage = get<CrossArenaSystem>();
  const CrossArena& arena = stage.getCrossArena();
  get<IconFactory>().showPlayer(child("head"), data.headImg, data.headFrame);
  const auto& popularity = stage.getData().popularity;
  // A player without an entry has no cheers yet, which is shown as 0.
  const auto cheers = popularity.find(data.rid);
  const bool left = arena.getBoostTimes() > 0;
  const CrossArena::Boost boost = left ? arena.getBoost() : CrossArena::Boost{};
  setText("words",
          text("CrossArena_UI_Text_104",
               Value::map({{"name", data.nickName}, {"num", cheers == popularity.end() ? 0 : cheers->second}})));
  setText("back", left ? text("CrossArena_UI_Text_105",
                              Value::map({{"num1", world().config().constant("CrossArena_BoostCount")},
                                          {"num2", GameStyle::amountText(boost.gold)}}))
                       : text("CrossArena_NoBoosts"));
  // Without cheers left the price is only a placeholder 0, so the button that carries it is
  // hidden.
  child("btn_ok").setVisible(left);
  setText("btn_ok.cost", std::to_string(boost.cost));
  onTap("btn_ok", [this, &stage, rid = data.rid, cost = boost.cost] {
    if (!get<BagSystem>().checkCostEnough(std::string(CurrencyIdKind::kDiamond), cost, Shortage::Source)) return;
    stage.requestBoost(rid, bind([this] { close(); }));
  });
}

}  // namespace qel
