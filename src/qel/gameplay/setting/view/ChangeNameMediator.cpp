/*
 * Runs the popup for a new nickname. Registering it leaves a note that ends the red point in the
 * settings, and entering it fills in the current name and the price. A tap on OK checks the name,
 * then the diamonds, and only then sends the request. The popup closes when the success event
 * arrives.
 */
#include "qel/gameplay/setting/view/ChangeNameMediator.h"

#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/setting/model/NameChange.h"
#include "qel/gameplay/setting/model/RandomName.h"

namespace qel {

void ChangeNameMediator::onRegister() {
  auto& notes = get<CustomDataSystem>();
  if (notes.has(PrefixType::kGlobal, "ChangeName")) return;
  // SettingMediator shows its red point while this note is missing, so the note must be set before
  // the refresh is sent.
  notes.setValue(PrefixType::kGlobal, "ChangeName", true);
  dispatch(EVT_REDPOINT_REFRESH);
}

void ChangeNameMediator::enterWithData() {
  const NameChange rules(world());
  auto& field = view().child<EditBox>("main.name_input");
  field.setMaxLength(rules.longest());
  field.setText(world().get<Player>().getNickName());
  tellInputLimits(*this, field);
  treatAsSuggestion(*this, field);
  const std::int64_t price = rules.price();
  child("main.free").setVisible(price == 0);
  child("main.btn_ok.cost").setVisible(price > 0);
  bindWidget<CostWidget>("main.btn_ok.cost", {.id = std::string(CurrencyIdKind::kDiamond), .amount = price});
  // NameChange is made anew here, because the callback outlives the local `rules`. With a refused
  // name there is no price to ask about, and onClickOk() tells the reason.
  PriceGuard::cover(client(), view().child<Button>("main.btn_ok")).askOnlyIf([this, &field] {
    return NameChange(world()).refusal(field.text()).empty();
  });
  onTap("main.btn_dice", [this, &field] { field.setText(randomName(world())); });
  // The tap that ends the writing must not also press the dice, which would replace the name.
  keep(field.events().connect([this](EditBox::Event event) {
    if (event == EditBox::Event::Ended) client().stage().protect(child("main.btn_dice"));
  }));
  onTap("main.btn_ok", &ChangeNameMediator::onClickOk);
  mapEvent(EVT_CHANGENAME_SUCC, [this](const None&) { close(); });
}

void ChangeNameMediator::onClickOk() {
  const NameChange rules(world());
  auto& field = view().child<EditBox>("main.name_input");
  field.markDone();
  const std::string& name = field.text();
  // The name is checked first, so that a bad name is reported even when the diamonds are short
  // too.
  if (const std::string refused = rules.refusal(name); !refused.empty()) return showTip(text(refused));
  if (get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, rules.price(), Shortage::Tip))
    get<DevelopSystem>().requestChangePlayerName(name);
}

}  // namespace qel
