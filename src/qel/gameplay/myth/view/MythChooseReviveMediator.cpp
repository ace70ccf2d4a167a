/*
 * Offers the choice between giving up and two ways of reviving, and rebuilds the list whenever the
 * player's data is synchronized. Prices depend on how many revivals were already used. Giving up
 * asks for confirmation and quits the game, while a paid option opens the popup in which heroes
 * are picked. This popup closes when quitting has succeeded or the game no longer counts as lost.
 */
#include "qel/gameplay/myth/view/MythChooseReviveMediator.h"

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

void MythChooseReviveMediator::enterWithData() {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MythChooseReviveMediator::refresh);
  // `giveUp` doesn't close the popup itself, so it stays open until the game has really been quit.
  mapEvent(EVT_MYTH_QUIT_GAME_SUCC, [this](const auto&) { close(); });
  setText("main.title", text("MYTH_REVIVE_HERO_NEW_TITLE"));
  refresh();
  showAfterOpening("main.list");
}

void MythChooseReviveMediator::refresh() {
  const std::int64_t held = world().get<Bag>().count(CurrencyIdKind::kDiamond);
  setText("main.desc", text("MYTH_REVIVE_HERO_NEW_DESC", Value::map({{"num", GameStyle::amountText(held)}})));
  const Value& options = world().config().constant("Myth_ReviveConfig");
  const int used = _system.getMythGame().getMythPlayer().getReviveTimes();
  Node& list = child("main.list");
  // `refresh` runs repeatedly, and without this each run would add three more cells.
  list.removeChildren();
  for (int type = 0; type <= 2; ++type) {
    // Giving up has no entry in the config, so the entries are shifted by one: type 1 reads entry
    // 0 and type 2 reads entry 1.
    const Value& option = type == 0 ? Value() : options.at(static_cast<std::size_t>(type) - 1);
    const std::int64_t price = stepAt(option["price"], used).integer();
    Node& cell = list.add(child("cell").clone());
    cell.child<Sprite>("picture").setPicture(Pictures::icon(type == 0 ? "img_myth_door_guan" : "ico_myth_iron", 84));
    cell.child<Label>("text").setText(
        text(type == 0 ? "MYTH_REVIVE_CELL_TEXT1" : "MYTH_REVIVE_CELL_TEXT2", Value::map({{"num", option["hero"]}})));
    const double dust = option["growPoint"].number();
    cell.child("perks_text").setVisible(dust > 0);
    cell.child<Label>("perks_text").setText(text("MYTH_REVIVE_ADD_PERKS_TEXT", Value::map({{"num", dust}})));
    cell.child("diamond_node").setVisible(price > 0);
    cell.child<Label>("diamond_node.need_cost").setText(std::to_string(price));
    GameStyle::setCostText(cell.child<Label>("diamond_node.need_cost"), held >= price);
    Button& button = cell.child<Button>("btn");
    button.setText(text("MYTH_NEW_REVIVE_BTN_TEXT" + std::to_string(type + 1)));
    // The price decides, not the type: 0 leads to `giveUp`, so a revival needs a price above 0 to
    // reach `choose`. Option and price are copied, because the handler outlives this pass of the
    // loop.
    onTap(button, [this, type, option, price] { price == 0 ? giveUp() : choose(type, option, price); });
  }
}

void MythChooseReviveMediator::giveUp() {
  popup(kMythCommonNoticeView, {.title = text("MYTH_NEW_TIP1"),
                                .showStr = text("MYTH_NOTICE_FAIL_REVIVE"),
                                .surBtnName = text("MYTH_GAME_SURE"),
                                .cancelBtnName = text("MYTH_GAME_CANCEL"),
                                .sureBtnCallback = bind([this] { _system.quitGame(); })});
}

void MythChooseReviveMediator::choose(int type, const Value& option, std::int64_t price) {
  // The diamonds are counted again at the tap instead of relying on the amount from the last
  // refresh.
  if (world().get<Bag>().count(CurrencyIdKind::kDiamond) < price) return askForDiamonds();
  popup(kMythReviveView, {.reviveNum = option["hero"].asInt(), .type = type, .price = price}, [this](const None&) {
    // If nobody was revived, the player still has to choose.
    if (!_system.getMythGame().getDie()) close();
  });
}

}  // namespace qel
