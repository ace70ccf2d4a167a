/*
 * Renames the club for diamonds. The field starts with the present name, and a comparison with
 * that name decides both whether the price guard asks and whether a request is sent.
 */
#include "qel/gameplay/club/view/ClubNameMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/EditBox.h"
#include "protocol/club.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/ClubName.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

using namespace protocol::club;

void ClubNameMediator::enterWithData() {
  auto& field = view().child<EditBox>("main.name");
  field.setText(get<ClubSystem>().getName());
  // The second entry of this constant is the greatest length.
  field.setMaxLength(world().config().constant("Club_NameLength").at(1).asInt());
  tellInputLimits(*this, field);
  treatAsSuggestion(*this, field);
  bindWidget<CostWidget>("main.btn_ok.cost", {.id = std::string(CurrencyIdKind::kDiamond),
                                              .amount = world().config().constant("Club_RenameCost").integer()});
  const auto isNew = [this, &field] { return field.text() != get<ClubSystem>().getName(); };
  // The guard asks about the price only for a name that differs and passes isClubName.
  PriceGuard::cover(client(), view().child<Button>("main.btn_ok")).askOnlyIf([this, &field, isNew] {
    return isNew() && isClubName(world(), field.text());
  });
  onTap("main.btn_ok", [this, &field, isNew] {
    field.markDone();
    // An unchanged name ends here, before the request.
    if (!isNew()) return showTip(text("setting_tips2"));
    // The popup stays open until the reply.
    get<ClubSystem>().ask(kChangeName, {.name = field.text()}, bind([this](const ClubNow&) {
                            showTip(text("Club_Renamed"));
                            close();
                          }));
  });
}

}  // namespace qel
