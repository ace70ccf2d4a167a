#include "qel/gameplay/soul/view/HeroSoulDebrisCompareMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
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
  if (soul.empty()) return after(0, [this] { close(); });
  const std::int64_t needed = piece.getPieces();
  const std::int64_t held = get<BagSystem>().getItemCount(data.id);
  const bool enough = held >= needed;

  get<IconFactory>().show(view().child<Cell>("main.item"), data.id, 0, {.tips = false});
  setText("main.name", piece.getName());
  GameStyle::setQualityText(label("main.name"), piece.getQuality());
  setText("main.count", text("Hero_Soul_UI67", Value::map({{"number1", held}, {"number2", needed}})));
  GameStyle::setCostText(label("main.count"), enough);
  view()
      .child<Bar>("main.bar")
      .setPercent(100 * static_cast<float>(std::min(held, needed)) / static_cast<float>(needed));
  const SkillPrototype& skill =
      world().get<PrototypeFactory>().getSkillPrototype(world().config().row<HeroSoulLibRow>(soul).soulSkill);
  const std::vector<std::string> effects = skill.getEffectDescs(1);
  setText("main.desc",
          text("Soul_Brings", Value::map({{"effect", effects.empty() ? skill.getDesc(1) : effects.front()}})));
  child("main.comparebtn").setVisible(enough);
  child("main.comebtn").setVisible(!enough);
  onTap("main.comparebtn", [this, soul] {
    get<HeroSoulSystem>().requesGetHeroSoul(soul, bind([this, soul] {
                                              HeroSoulSystem& souls = get<HeroSoulSystem>();
                                              close();
                                              souls.popup(kGetHeroSoulShowTipView, {soul});
                                            }));
  });
  onTap("main.comebtn",
        [this, id = data.id, needed] { popup(kSourceView, {.id = id, .needNum = needed, .hasWipeTip = true}); });
}

}  // namespace qel
