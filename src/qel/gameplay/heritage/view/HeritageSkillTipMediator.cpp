#include "qel/gameplay/heritage/view/HeritageSkillTipMediator.h"

#include <array>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/AttrIcon.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {
namespace {

using Type = HeroAttributeType;

/// Which attributes the skill of a hall raises for the whole side in battle: its arguments "CommonFactor1" to
/// "CommonFactor3" say by how much.
struct SideBonus {
  // The text key of the skill's description, which tells the skills apart.
  std::string_view description;
  std::array<std::string_view, 3> attributes;
  // The text key for the last attribute, where the attribute's own name would be misleading.
  std::string_view lastName = {};
};
constexpr SideBonus kSideBonuses[] = {
    {"HeritageDesc_DRAGON", {Type::kAttack, Type::kDefense, Type::kCtrlRate}},
    {"HeritageDesc_WOLF", {Type::kAttack, Type::kDefense, Type::kUnhurtRate}, "Heritage_FromCards"},
    {"HeritageDesc_BEAR", {Type::kAttack, Type::kDefense, Type::kCritRate}},
    {"HeritageDesc_TURTLE", {Type::kAttack, Type::kDefense, Type::kBlockRate}},
    {"HeritageDesc_DRAGON2", {Type::kHp, Type::kDefense, Type::kUnctrlRate}},
    {"HeritageDesc_WOLF2", {Type::kHp, Type::kDefense, Type::kUncritRate}},
    {"HeritageDesc_BEAR2", {Type::kHp, Type::kDefense, Type::kUnhurtRate}, "Heritage_InFront"},
    {"HeritageDesc_TURTLE2", {Type::kHp, Type::kDefense, Type::kCureRate}, "Heritage_ShieldsToo"},
};

}  // namespace

/// Shows a table with a column for each attribute that rises, and a line for each level.
void HeritageSkillTipMediator::enterWithData(const HallSlot& data) {
  const HeritageHallModel* hall = get<HeritageSystem>().getHallById(data.hallId);
  if (!hall) return after(0, [this] { close(); });
  const HeritageHallSkill& skill = hall->getSkill();
  const SkillPrototype& prototype = world().get<PrototypeFactory>().getSkillPrototype(skill.getSkillId());
  setText("main.name", skill.getName());
  const std::vector<std::string> flags = skill.getTag();
  setText("main.whom.friends",
          text("Heritage_ForFriends",
               Value::map({{"flag", flags.empty() ? "" : get<HeritageSystem>().getFlagName(flags.front())}})));

  // The first columns are for attributes that rise only for heroes with the flag.
  const std::vector<std::string> effects = prototype.getAttrEffectIds(1);
  const std::string effect = effects.empty() ? std::string() : effects.front();
  const Value& raised = world().config().row<"SkillAttrEffect">(effect)["AttrType"];
  for (const Value& type : raised.items()) addColumn(type.view());
  const std::string description = prototype.getConfig()["Desc"].text();
  for (const SideBonus& each : kSideBonuses) {
    if (each.description != description) continue;
    for (const std::string_view type : each.attributes) addColumn(type);
    if (!each.lastName.empty())
      child("main.signs").children().back()->child<Label>("name").setText(text(each.lastName));
  }

  for (int level = 1; level <= skill.getMaxLevel(); ++level) {
    Node& line = view().child<ScrollView>("main.levels").content().add(child("level").clone()).setVisible(true);
    line.child("tick").setVisible(level <= skill.getLevel());
    line.child("lock").setVisible(level > skill.getLevel());
    line.child<Label>("number").setText(text("Hero_LevelNum", Value::map({{"level", level}})));
    const auto addNumber = [&](const std::string& number) {
      line.child("gains").add(child("gain").clone()).setVisible(true).as<Label>().setText("+" + number);
    };
    for (std::size_t i = 0; i < raised.size(); ++i)
      addNumber(SkillPrototype::getAddNumByConfig(world(), effect, level, i).second);
    const Value factors = prototype.getEvalArgs(level);
    for (const char* factor : {"CommonFactor1", "CommonFactor2", "CommonFactor3"})
      addNumber(HeroAttrTypeConfig::changePercentAttrNumStr(Type::kHurtRate, factors[factor].number()));
  }
}

void HeritageSkillTipMediator::addColumn(std::string_view attrType) {
  Node& sign = child("main.signs").add(child("sign").clone()).setVisible(true);
  sign.child<Sprite>("icon").setPicture(Pictures::icon(attrIcon(attrType), 30));
  sign.child<Label>("name").setText(HeroAttrTypeConfig::getAttName(world().strings(), attrType));
}

}  // namespace qel
