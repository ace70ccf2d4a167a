/*
 * Builds the table of rewards for ranks as a flat list of rows and hands it to a TableView.
 * Depending on rewardShowType the list holds the week's part, the honour part, or both, each
 * beginning with a heading. The kind of a row follows from which of its fields are filled, and
 * both the row's height and its drawing go by that. All rows must be in _rows before the list is
 * shown.
 */
#include "qel/gameplay/campwar/view/CampWarRankRewardMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlaceMedal.h"
#include "qel/gameplay/reward/model/RewardRow.h"

namespace qel {

// The last rank of a table's last row, which is shown as "101+".
constexpr int kNobodyBehind = 99999;

void CampWarRankRewardMediator::enterWithData(const CampWarRankReward& data) {
  const CampWarSeason& season = get<CampWarSystem>().getCurrentCampWarGame().getCampSeason();
  const auto phase = world().config().row<"GBCPhase">(season.phaseId);
  // The week is unknown until the hall's data has come.
  const bool known = !phase["Name"].view().empty();
  // While the week is unknown, total is false even if "total" was asked for. Then only the honour
  // part appears, under the heading it has when it stands alone.
  const bool total = known && data.rewardShowType == "total", isRestDay = phase["Type"].view() == "PEACE";
  if (total || (known && data.rewardShowType == "score")) {
    _rows.push_back({.heading = text("CampWar_rule32", Value::map({{"phaseName", text(phase["Name"].view())}}))});
    if (isRestDay) _rows.push_back({.words = text("CampWar_Info_Ui_Text37")});
    addRanks(phase["GroupPhaseScore"]);
  }
  if (data.rewardShowType != "score") {
    // Next to the week's part the honour part needs a heading of its own, and its explanation
    // moves to the words below. Alone, the explanation serves as the heading.
    _rows.push_back({.heading = total ? text("CampWar_rule33") : text("CampWar_rule34"),
                     .words = total ? text("CampWar_rule34") : std::string()});
    const std::string id = season.id.empty() ? "GBSeasonDefault" : season.id;
    addRanks(world().config().row<"GBCSeason">(id)["PlayerHonourRank"]);
  }
  auto& list = view().child<TableView>("list");
  constexpr float kHeading = 42, kExplained = 66, kPlace = 76;
  list.setRowLength([this](int number) {
    const Row& row = _rows[static_cast<std::size_t>(number - 1)];
    // A row without a heading gets 76, a heading alone 42, and a heading with words 66.
    return row.heading.empty() ? kPlace : row.words.empty() ? kHeading : kExplained;
  });
  list.show(_rows.size(), [this](Node& cell, int row) { fill(cell, _rows[static_cast<std::size_t>(row - 1)]); });
}

void CampWarRankRewardMediator::addRanks(const Value& ids) {
  for (const Value& id : ids.items()) {
    const auto row = world().config().row<"RankReward">(id.view());
    // The first id without a Rank ends this table; the rows before it stay.
    if (!row.has("Rank")) return;
    _rows.push_back(
        {.from = row["Rank"].at(0).asInt(), .to = row["Rank"].at(1).asInt(), .reward = row["Reward"].text()});
  }
}

void CampWarRankRewardMediator::fill(Node& cell, const Row& row) {
  cell.child("heading").setVisible(!row.heading.empty());
  cell.child("place").setVisible(row.heading.empty());
  cell.child<Label>("heading.title").setText(row.heading);
  // The words are written to both places. Only one of them is seen, because its parent was shown
  // or hidden above.
  for (const char* words : {"heading.words", "place.words"}) {
    cell.child(words).setVisible(!row.words.empty());
    cell.child<Label>(words).setText(row.words);
  }
  // Rows without ranks have 0 in both fields and count as one too. The test for from > 0 then
  // hides the medal, so a row of words shows neither medal nor band.
  const bool one = row.from == row.to;
  cell.child("place.rank").setVisible(row.from > 0 && one);
  cell.child("place.ranks").setVisible(!one);
  if (one)
    showPlace(cell.child("place.rank"), row.from);
  else
    cell.child<Label>("place.ranks")
        .setText(std::to_string(row.from) + (row.to < kNobodyBehind ? "–" + std::to_string(row.to) : "+"));
  Node& rewards = cell.child("place.rewards");
  // The cell may still hold the icons of another row.
  rewards.removeChildren();
  if (!row.reward.empty())
    get<IconFactory>().fill(rewards, world().config().row<RewardRow>(row.reward).content.read(), {.size = 62});
}

}  // namespace qel
