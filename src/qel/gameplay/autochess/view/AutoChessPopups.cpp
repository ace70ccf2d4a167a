/*
 * Fills three popups on entry: the list of bosses with their rewards and card odds, the choice of
 * material for a slot, and the question whether to pay diamonds for another turn. The list
 * callbacks refer to the game's data and a member vector, while the purchase keeps its own copy of
 * the data it was opened with.
 */
#include "qel/gameplay/autochess/view/AutoChessPopups.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/autochess/view/ChessPieces.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"

namespace qel {

void AutoChessRewardTipsMediator::enterWithData() {
  const AutoChessFight& table = get<AutoChessSystem>().getAutoChessFight();
  view()
      .child<TableView>("main.list")
      .show(static_cast<std::size_t>(table.getStageCount()), [this, &table](Node& cell, int stageId) {
        const Value& stage = table.getStage(stageId);
        cell.child<Label>("name").setText(text("AutoChess_RewardBoss", Value::map({{"num", stageId}})));
        Node& goods = cell.child("rewards");
        goods.removeChildren();
        get<IconFactory>().fill(goods, RewardSystem(world()).getContent(stage["Reward"].view()), {.size = 60});
        const Value& odds = stage["CardQuality"];
        // Takes the three odds in order: 70, 30 and 0 show quality1 with 70% and quality2 with
        // 30%, and hide quality3.
        for (std::size_t i = 0; i < 3; ++i) {
          Node& quality = cell.child("quality" + std::to_string(i + 1));
          quality.setVisible(odds.at(i).number() > 0);
          quality.child<Cell>("paper").setQuality(static_cast<int>(i) + 1);
          quality.child<Label>("share").setText(odds.at(i).text() + "%");
        }
      });
}

void AutoChessComposePopupMediator::enterWithData(const ChooseMaterial& data) {
  const AutoChess& cards = get<AutoChessSystem>().getAutoChess();
  _offered = cards.getMaterials(data.materialType, data.cardData, data.selectCache);
  auto& list = view().child<TableView>("main.list");
  list.show(_offered.size(), [this, &cards](Node& cell, int row) {
    const ChessCard& card = _offered[static_cast<std::size_t>(row - 1)];
    showChessCard(cell, cards, card);
    cell.child<Label>("count").setText("×" + std::to_string(cards.getCount(card)));
  });
  // The answer is looked up by its row, so _offered must keep the order in which the list was
  // shown.
  list.onTap("", [this](int row) { close(_offered[static_cast<std::size_t>(row - 1)]); });
  child("main.none").setVisible(_offered.empty());
}

void BattleChessBuyCardTipMediator::enterWithData(const BattleChessBuyCard& data) {
  setText("main.text", text("AutoChess_Buy", Value::map({{"num", data.costNum}})));
  bindWidget<CostWidget>("main.cost",
                         {.id = std::string(CurrencyIdKind::kDiamond), .amount = data.costNum, .showHeld = true});
  onTap("main.buttons.btn_no", [this] { close(); });
  onTap("main.buttons.btn_yes", [this, data] {
    // Without enough diamonds the popup stays open and no card is turned. Otherwise it closes
    // right after flopCard, and the fight screen turns the card when EVT_AUTOCHESS_FLOPCARD_SUCC
    // arrives.
    if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, data.costNum, Shortage::Source)) return;
    get<AutoChessSystem>().flopCard(data.posIndex);
    close();
  });
}

}  // namespace qel
