/*
 * Shows the rules of promotion as a table with one row for each catalogue of grades. enterWithData
 * groups the grades and hands the groups to the table, whose callback lets fillCell draw one group
 * with a line for each grade. The groups live in that callback, so they stay available after
 * enterWithData has returned.
 */
#include "qel/gameplay/crossarena/view/CrossArenaPromoteRuleMediator.h"

#include <map>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/crossarena/controller/CrossArenaSystem.h"

namespace qel {

void CrossArenaPromoteRuleMediator::enterWithData() {
  const CrossArena& arena = get<CrossArenaSystem>().getCrossArena();
  setText("how", text("CrossArena_PromoteRule", Value::map({{"num", arena.getPromoteWinTimes()}})));
  // Sorted by descending catalogue, with the grades inside each also descending, so front() in
  // fillCell is the highest grade of its group.
  std::map<int, std::vector<int>, std::greater<>> catalogues;
  for (int grade = arena.grades().getTopGradeId(); grade > 0; --grade)
    catalogues[arena.grades().row(grade)["RankCatalog"].asInt()].push_back(grade);
  std::vector<std::vector<int>> rows;
  for (auto& [catalogue, grades] : catalogues) rows.push_back(std::move(grades));
  // Must be read before rows is moved into the lambda below.
  const std::size_t count = rows.size();
  view().child<TableView>("list").show(count, [this, rows = std::move(rows)](Node& cell, int row) {
    fillCell(cell, rows[static_cast<std::size_t>(row - 1)]);
  });
}

void CrossArenaPromoteRuleMediator::fillCell(Node& cell, const std::vector<int>& grades) {
  const CrossArenaGrades& all = get<CrossArenaSystem>().getCrossArena().grades();
  cell.child<Sprite>("gradePic").setPicture(Pictures::icon(all.row(grades.front())["GradePic"].text(), 84));
  Node& lines = cell.child("grades");
  // A cell can be filled more than once, so earlier lines are removed.
  lines.removeChildren();
  for (const int grade : grades) {
    Node& line = lines.add(child("grade").clone());
    line.setVisible(true);
    line.child<Label>("Text_grade").setText(all.getName(grade));
    GameStyle::setCrossArenaGradeText(line.child<Label>("Text_grade"), all.row(grade)["RankCatalog"].asInt());
    // The top grade has no place that leads further up; its line gives its number of places
    // instead.
    const bool top = grade == all.getTopGradeId();
    line.child<Label>("Text_desc")
        .setText(text(top ? "CrossArena_UI1" : "CrossArena_UI2",
                      Value::map({{"num", top ? all.getRankSpace(grade) : all.getPromoteCondition(grade)}})));
  }
}

}  // namespace qel
