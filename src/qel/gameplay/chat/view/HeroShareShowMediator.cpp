/*
 * Shows a hero as a chat message recorded it. showSharedHero finds the message, and showHeroOf
 * adds the sender to the message's params as playerInfo and opens the popup with them. There
 * enterWithData hands parts of this one record to showHero, showSouls and showPotential. Names,
 * skills and limits come from the local config, so each part also has to cope with ids and numbers
 * that don't fit it.
 */
#include "qel/gameplay/chat/view/HeroShareShowMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"

namespace qel {
namespace {

// The number of soul slots shown, whether filled or free.
constexpr int kSouls = 5;

}  // namespace

// Opens nothing when the chat has no message with this id.
void showSharedHero(Actor& screen, std::int64_t id) {
  Chat& chat = screen.get<ChatSystem>().getChat();
  const Message* message = chat.getMessageById(id);
  if (!message) return;
  showHeroOf(screen, message->getParams(), chat.getSender(message->getSenderId()));
}

// Writes playerInfo into its own parameter `hero`, which is why that isn't a const reference like
// `owner`.
void showHeroOf(Actor& screen, Value hero, const Value& owner) {
  hero.set("playerInfo", owner);
  screen.popup(kHeroShareShowView, {hero});
}

void HeroShareShowMediator::enterWithData(const SharedHero& data) {
  const Value& hero = data.record;
  const Value& sharer = hero["playerInfo"];
  setText("main.Text_nickname", sharer["nickname"].text());
  Node& place = child("main.head");
  // The sharer's picture may stand under avatar or headImg; avatar wins if both are there.
  auto& head =
      addWidget<PlayerHeadWidget>(place, {.id = (sharer.has("avatar") ? sharer["avatar"] : sharer["headImg"]).text(),
                                          .frameId = sharer["headFrame"].text(),
                                          .level = sharer["level"].asInt()});
  head.view().setPosition(place.size().width / 2, place.size().height / 2).setScale(0.75f);
  showHero(hero);
  showSouls(hero["soulMap"]);
  showPotential(hero["potential"]);
  const Value& relations = hero["relations"];
  child("main.btn_relations").setVisible(!relations.empty());
  // The captures are copies, because the tap comes after this call has returned and `data` may be
  // gone by then.
  onTap("main.btn_relations", [this, hero, relations, name = sharer["nickname"].text()] {
    // The hero's heroId is passed on as `id`, the key that the relations view reads.
    push(kHeroRelationChatView,
         {Value::map({{"viewData", Value::map({{"nickName", name},
                                               {"relations", relations},
                                               {"hero", Value::map({{"id", hero["heroId"]},
                                                                    {"quality", hero["quality"]},
                                                                    {"star", hero["star"]},
                                                                    {"level", hero["level"]},
                                                                    {"modelId", hero["modelId"]}})}})}})});
  });
}

void HeroShareShowMediator::showHero(const Value& hero) {
  const std::string id = hero["heroId"].text();
  const HeroBaseRow& row = world().config().row<HeroBaseRow>(id);
  setText("main.name", text(row.name));
  // A rarity in the record goes before the one in the config. A `rare` of 12 gives the key
  // Rarity_12, and the label is hidden if the strings have no such key.
  const std::string rarity = "Rarity_" + (hero.has("rare") ? hero["rare"].text() : std::to_string(row.rarity));
  child("main.rare").setVisible(world().strings().find(rarity).has_value());
  setText("main.rare", text(rarity));
  setText("main.Text_source", text(row.heroSource));
  setText("main.Text_combat", GameStyle::amountText(hero["combat"].integer()));
  view().child<Sprite>("main.type").setPicture(Pictures::icon(hero["heroType"].text(), 30));
  const int most = world().config().constant("Hero_Maxstar").asInt();
  showStars(child("main.star"), std::clamp(hero["star"].asInt(), 0, most), most, 24);
  // A row without an id gets no figure, though the texts above have been set.
  if (!row.id.empty()) standHero(child("main.hero"), id, 300);
}

// Slots are the keys "1" to "5" of the map, so it may have gaps. Each slot adds exactly one row,
// and one whose soul id the config doesn't know gets the "free" row, which keeps the slots in
// order.
void HeroShareShowMediator::showSouls(const Value& souls) {
  for (int slot = 1; slot <= kSouls; ++slot) {
    const Value& soul = souls[std::to_string(slot)];
    const std::string id = soul["id"].text();
    const auto* known = world().config().find<HeroSoulLibRow>(id);
    if (!known) {
      child("main.souls").add(child("free").clone());
      continue;
    }
    Node& row = child("main.souls").add(child("soul").clone());
    row.child("icon").add(get<IconFactory>().createRewardIcon(
        {.type = RewardType::kBattleSoul, .code = id, .amount = soul["level"].integer(1)},
        {.showAmount = false, .size = 54}));
    row.child<Label>("name").setText(HeroSoulItem::getName(world(), id));
    const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(known->soulSkill);
    // With a levelMax of 10, level 0 counts as 1 and level 99 as 10. std::clamp needs a levelMax
    // of at least 1.
    const int level = std::clamp(soul["level"].asInt(), 1,
                                 // The level comes from another player's record.
                                 known->levelMax);
    row.child<RichText>("effect").setText(skill.getDesc(level));
  }
}

void HeroShareShowMediator::showPotential(const Value& potential) {
  const Value& names = world().config().constant("HeroPotential_StageName");
  // Stages count from 1: with five names, index 2 shows names.at(1), while 0 and 6 hide the block.
  // A negative index becomes a huge number in this cast and so hides it too.
  const auto stage = static_cast<std::size_t>(potential["index"].integer());
  child("main.potential").setVisible(stage >= 1 && stage <= names.size());
  if (stage >= 1 && stage <= names.size()) setText("main.potential.name", text(names.at(stage - 1).text()));
  const auto row = world().config().row<"HeroPotential">(potential["id"].view());
  onTap("main.potential", [this, skill = row["LevelUpSkill"].text(), level = potential["level"].integer()] {
    // The effects are joined with line breaks between them, and a level below 1 is read as 1.
    // Without any effects there is no tip.
    std::string brings;
    for (const std::string& effect :
         world().get<PrototypeFactory>().getSkillPrototype(skill).getEffectDescs(std::max(static_cast<int>(level), 1)))
      brings += (brings.empty() ? "" : "\n") + effect;
    if (!brings.empty()) showTip(brings);
  });
}

}  // namespace qel
