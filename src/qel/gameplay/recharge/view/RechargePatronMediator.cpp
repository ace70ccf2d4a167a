/*
 * Lists what each VIP level gives and marks the player's own level. showLevels builds the whole
 * list, first from setupView and then after a player synchronization, but only if the VIP
 * experience has changed since. Afterwards the list scrolls to the player's row.
 */
#include "qel/gameplay/recharge/view/RechargePatronMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

void RechargePatronMediator::setupView() {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &RechargePatronMediator::showLevels);
  showLevels();
}

void RechargePatronMediator::showLevels() {
  // Synchronizations can come for other reasons, and a rebuild would replace all rows each time.
  // _shown starts at -1, so the first call fills the list even with no experience.
  if (_shown == world().get<Player>().getVipExp()) return;
  _shown = world().get<Player>().getVipExp();
  const RechargeAndVipModel& model = get<RechargeAndVipSystem>().getRechargeAndVipModel();
  const auto& player = world().get<Player>();
  const int most = world().config().constant("Player_MaxVIPLevel").asInt();
  auto& list = view().child<ScrollView>("main.list");
  list.content().removeChildren();
  const Value& buys = world().config().constant("BuyStamina_Times");
  Node* own = nullptr;
  // Both ends are included: a highest level of 10 gives 11 rows. BuyStamina_Times is indexed by
  // the same level, so it needs an entry for level 0 too.
  for (int level = 0; level <= most; ++level) {
    Node& row = list.content().add(child("level").clone());
    row.setVisible(true);
    const bool here = level == player.getVipLevel();
    const Surface surface = here ? Surface::Lit : Surface::Night;
    row.child<Panel>("paper").setLook(here ? "lit flat" : "plum flat");
    const auto write = [&](const char* label, const std::string& words, const char* style) {
      row.child<Label>(label).setStyle(Skin::text(style, surface));
      row.child<Label>(label).setText(words);
    };
    write("name", text("Recharge_PatronLevel", Value::map({{"level", level}})), "heading 22 left");
    write("needed", GameStyle::amountText(model.getVipExp(level)), "number small right");
    write("gives",
          text("Recharge_PatronGives",
               Value::map({{"buys", buys.at(static_cast<std::size_t>(level)).integer()}, {"box", level}})),
          "small left");
    if (here) own = &row;
  }
  setText("main.held", text("Recharge_Patronage", Value::map({{"num", GameStyle::amountText(player.getVipExp())}})));
  // The delayed call looks the row up by this name instead of keeping a pointer, since another
  // showLevels may have replaced the rows by then.
  if (own) own->setName("own");
  after(0.1f, [&list] {
    if (Node* row = list.content().find("own")) list.reveal(*row);
  });
}

}  // namespace qel
