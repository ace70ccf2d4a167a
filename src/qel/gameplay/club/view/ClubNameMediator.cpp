#include "qel/gameplay/club/view/ClubNameMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "protocol/club.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

using namespace protocol::club;

void ClubNameMediator::enterWithData() {
  auto& field = view().child<EditBox>("main.name");
  field.setText(get<ClubSystem>().getName());
  field.setMaxLength(world().config().constant("Club_NameLength").at(1).asInt());
  tellInputLimits(*this, field);
  bindWidget<CostWidget>("main.btn_ok.cost", {.id = std::string(CurrencyIdKind::kDiamond),
                                              .amount = world().config().constant("Club_RenameCost").integer()});
  onTap("main.btn_ok", [this, &field] {
    get<ClubSystem>().ask(kChangeName, {.name = field.text()}, bind([this](const ClubNow&) {
                            showTip(text("Club_Renamed"));
                            close();
                          }));
  });
}

}  // namespace qel
