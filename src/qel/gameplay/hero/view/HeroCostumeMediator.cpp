#include "qel/gameplay/hero/view/HeroCostumeMediator.h"

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/hero/view/GrowthCostsWidget.h"
#include "qel/utils/Audio.h"
#include "qel/utils/GameStyle.h"

namespace qel {

using Kind = CostumeOffer::Kind;

void HeroCostumeMediator::enterWithData(const HeroCostume& data) {
  _data = data;
  if (!equip()) return after(0, [this] { close(); });
  _costs = &bindWidget<GrowthCostsWidget>("main.costs");
  onTap("main.btn_prev", [this] { turn(-1); });
  onTap("main.btn_next", [this] { turn(1); });
  onTap("main.foot.btn_up", &HeroCostumeMediator::onClickUp);
  onTap("main.foot.btn_all", &HeroCostumeMediator::onClickAll);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroCostumeMediator::refresh);
  mapEvent<EquipChanged>(EVT_EQUIP_UPLEVEL_SUCC, [this](const EquipChanged&) { onRisen(); });
  mapEvent<EquipChanged>(EVT_EQUIP_UPQUALITY_SUCC, [this](const EquipChanged&) { onRisen(); });
  refresh();
}

const HeroEquip* HeroCostumeMediator::equip() const {
  return get<EquipSystem>().getEquipByPos(_data.heroId, _data.equipIndex);
}

void HeroCostumeMediator::turn(int step) {
  constexpr int kPieces = 4;
  _data.equipIndex = (_data.equipIndex - 1 + step + kPieces) % kPieces + 1;
  refresh();
}

void HeroCostumeMediator::refresh() {
  const HeroEquip& piece = *equip();
  const CostumeOffer offer = CostumeOffer::of(world(), piece);
  Cell& cell = view().child<Cell>("main.head.item");
  cell.setPicture(Pictures::get(piece.getIcon()));
  cell.setQuality(HeroEquip::getColorIndex(piece.getQuality()));
  setText("main.head.name", piece.getName());
  GameStyle::setQualityText(label("main.head.name"), HeroEquip::getColorIndex(piece.getQuality()));
  setText("main.head.type", HeroEquip::getTypeName(world(), piece.getId()));
  setText("main.head.level",
          text("Costume_Level", Value::map({{"level", piece.getLevel()}, {"most", offer.levelCap}})));
  showGains(offer);
  _costs->show(offer.step.costs);
  _costs->setVisible(offer.kind != Kind::Done);

  const bool waits = offer.step.refusal == protocol::develop::kConditionMissing;
  child("main.hint").setVisible(waits || offer.kind == Kind::Done);
  setText("main.hint",
          waits ? text("Costume_PlayerLevel", Value::map({{"level", offer.playerLevel}})) : text("Costume_Finished"));
  child("main.foot").setVisible(offer.kind != Kind::Done && !waits);
  child("main.foot.btn_all").setVisible(offer.kind == Kind::Level);
  setText("main.foot.btn_up", text(offer.kind == Kind::Level ? "Costume_Sew" : "Costume_NewCut"));
}

void HeroCostumeMediator::showGains(const CostumeOffer& offer) {
  Node& list = child("main.gains");
  for (const auto& line : list.children()) line->setVisible(false);
  for (std::size_t i = 0; i < offer.gains.size(); ++i) {
    Node& line = i < list.children().size() ? *list.children()[i] : list.add(child("gain").clone());
    line.setVisible(true);
    const CostumeOffer::Gain& gain = offer.gains[i];
    line.child<Label>("name").setText(HeroAttrTypeConfig::getAttName(world().strings(), gain.attrType));
    line.child<Label>("now").setText(HeroAttrTypeConfig::changePercentAttrNumStr(gain.attrType, gain.now));
    const double more = gain.then - gain.now;
    line.child<Label>("more").setText(more > 0 ? "+" + HeroAttrTypeConfig::changePercentAttrNumStr(gain.attrType, more)
                                               : "");
  }
}

void HeroCostumeMediator::onClickUp() {
  const CostumeOffer offer = CostumeOffer::of(world(), *equip());
  if (offer.step.refusal || !get<BagSystem>().checkCostEnough(offer.step.costs, Shortage::Source)) return;
  if (offer.kind == Kind::Level)
    get<EquipSystem>().requestUpEquipLevel(_data.heroId, equip()->getId());
  else
    get<EquipSystem>().requestUpEquipQuality(_data.heroId, equip()->getId());
}

void HeroCostumeMediator::onClickAll() {
  const CostumeOffer offer = CostumeOffer::of(world(), *equip());
  if (!get<BagSystem>().checkCostEnough(offer.step.costs, Shortage::Source)) return;
  get<EquipSystem>().requestOnceUpEquipLevel(_data.heroId, equip()->getId());
}

void HeroCostumeMediator::onRisen() {
  refresh();
  get<Audio>().play("Se_Click_Levelup");
  Node& cell = child("main.head.item");
  cell.stopActions();
  cell.setScale(1.25f);
  cell.run(scaleTo(0.3f, 1).eased(Ease::outBack));
}

}  // namespace qel
