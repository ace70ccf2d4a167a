/*
 * Lets the player name a new club, choose its emblem and found it, for diamonds or for free. The
 * founding price is read once on entry and decides both what the button shows and which request it
 * sends. The chosen emblem is kept as a number in _icon, from which the picture and the request
 * each look up the id.
 */
#include "qel/gameplay/club/view/ClubFoundMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Sprite.h"
#include "protocol/club.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/club/model/ClubName.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

using namespace protocol::club;

void ClubFoundMediator::enterWithData() {
  auto& clubs = get<ClubSystem>();
  const std::int64_t price = clubs.getFoundingPrice();
  child("main.free").setVisible(price == 0);
  child("main.btn_ok.cost").setVisible(price > 0);
  if (price > 0)
    bindWidget<CostWidget>("main.btn_ok.cost", {.id = std::string(CurrencyIdKind::kDiamond), .amount = price});
  auto& field = view().child<EditBox>("main.name");
  field.setMaxLength(world().config().constant("Club_NameLength").at(1).asInt());
  tellInputLimits(*this, field);
  // An invalid name leads to no question about the price, since the founding could not succeed
  // with it.
  PriceGuard::cover(client(), view().child<Button>("main.btn_ok")).askOnlyIf([this, &field] {
    return isClubName(world(), field.text());
  });
  onTap("main.emblem", [this] {
    popup(kClubIconSelectTipView, {}, [this](const ChosenClubIcon& chosen) {
      // An index of 0 or less means that nothing was chosen, so the former emblem stays.
      if (chosen.index > 0) _icon = chosen.index;
      showIcon();
    });
  });
  onTap("main.btn_ok", [this, &clubs, &field, price] {
    field.markDone();
    // _icon counts from 1 and the configured list from 0, so emblem 3 is entry 2. _icon must not
    // fall below 1.
    const Value& icon = world().config().constant("Club_Icon").at(static_cast<std::size_t>(_icon) - 1)["id"];
    clubs.ask(price > 0 ? kCreateClub : kCreateClubFree, {.name = field.text(), .icon = icon.text()},
              bind([this](const ClubNow&) { close(); }));
  });
  showIcon();
}

void ClubFoundMediator::showIcon() {
  const Value& icon = world().config().constant("Club_Icon").at(static_cast<std::size_t>(_icon) - 1)["id"];
  view().child<Sprite>("main.emblem.picture").setPicture(Pictures::icon(icon.view(), 84));
}

}  // namespace qel
