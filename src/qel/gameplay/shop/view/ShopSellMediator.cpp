/*
 * Lists the spare things with the gold for all of them, and asks the ShopSystem to sell when the
 * player agrees.
 */
#include "qel/gameplay/shop/view/ShopSellMediator.h"

#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

void ShopSellMediator::enterWithData() {
  auto& system = get<ShopSystem>();
  const Amounts spare = system.getCanSellBagEntrys();
  std::int64_t gold = 0;
  Node& things = child("main.list.things");
  for (const Amount& one : spare) {
    things.add(get<IconFactory>().createIcon(one.id, one.amount, {.size = 84}));
    // 3 things at 20 and 2 at 50 add up to 160.
    gold += one.amount * Item(world(), one.id).getSellNumber();
  }
  setText("main.sum.amount", GameStyle::amountText(gold));
  for (const char* part : {"main.why", "main.list", "main.sum", "main.btn_ok"}) child(part).setVisible(!spare.empty());
  child("main.empty").setVisible(spare.empty());
  // The request carries no list, so what is sold doesn't come from the icons shown here.
  onTap("main.btn_ok", [this, &system] {
    system.requestAutoSell();
    close();
  });
}

}  // namespace qel
