/*
 * Compares the pieces in the bag with the number that makes a soul and offers the button that
 * fits: make it, or find more. `enterWithData` takes the soul and the number from the piece once,
 * and `refresh` repeats the comparison after each player sync, so the buttons change while the
 * popup is open.
 */
#include "qel/gameplay/soul/view/HeroSoulDebrisCompareMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"

namespace qel {

void HeroSoulDebrisCompareMediator::enterWithData(const SoulPieces& data) {
  const Item piece(world(), data.id);
  const std::string soul = piece.getTargetId()["soul"].text();
  // An item that leads to no soul closes the popup, but only after this method has returned.
  // Leaving here also means that no button or event is connected for it.
  if (soul.empty()) return after(0, [this] { close(); });
  _pieceId = data.id;
  // Divisor of the bar in `refresh`, so it has to be above zero.
  _needed = piece.getPieces();

  get<IconFactory>().show(view().child<Cell>("main.item"), data.id, 0, {.tips = false});
  setText("main.name", piece.getName());
  GameStyle::setQualityText(label("main.name"), piece.getQuality());
  const SkillPrototype& skill =
      world().get<PrototypeFactory>().getSkillPrototype(world().config().row<HeroSoulLibRow>(soul).soulSkill);
  setText("main.desc", text("Soul_Brings", Value::map({{"effect", skill.getDesc(1)}})));
  onTap("main.comparebtn", [this, soul] {
    get<HeroSoulSystem>().requesGetHeroSoul(soul, bind([this, soul] {
                                              // Fetched before `close`, because the next popup is
                                              // opened through the system and not through this
                                              // closing one.
                                              HeroSoulSystem& souls = get<HeroSoulSystem>();
                                              close();
                                              souls.popup(kGetHeroSoulShowTipView, {soul});
                                            }));
  });
  onTap("main.comebtn", [this] { popup(kSourceView, {.id = _pieceId, .needNum = _needed, .hasWipeTip = true}); });
  // The player may come back here with more pieces.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroSoulDebrisCompareMediator::refresh);
  refresh();
}

void HeroSoulDebrisCompareMediator::refresh() {
  const std::int64_t held = get<BagSystem>().getItemCount(_pieceId);
  const bool enough = held >= _needed;
  setText("main.count", text("Hero_Soul_UI67", Value::map({{"number1", held}, {"number2", _needed}})));
  GameStyle::setCostText(label("main.count"), enough);
  // `min` stops the bar at 100 when there are spare pieces. With 30 needed, 12 give 40 and 45 give
  // 100.
  view()
      .child<Bar>("main.bar")
      .setPercent(100 * static_cast<float>(std::min(held, _needed)) / static_cast<float>(_needed));
  // Both buttons hang on `enough`, so exactly one of them is visible.
  child("main.comparebtn").setVisible(enough);
  child("main.comebtn").setVisible(!enough);
}

}  // namespace qel
