/*
 * Shows a shared hero with its stars and figure, and one card for each of its relations. Levels
 * and stars come from the record that is handed in, names and limits from the local config.
 * Numbers from the record are clamped to those limits, and relations that the config doesn't know
 * are left out.
 */
#include "qel/gameplay/chat/view/HeroRelationChatMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Backdrop.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/Relation.h"

namespace qel {

void HeroRelationChatMediator::enterWithData(const SharedHero& data) {
  const Value& shown = data.record["viewData"];
  const Value& hero = shown["hero"];
  showTopInfo(*this, text("ArtiLog1_2_6_Name"));
  setText("hero.owner", shown["nickName"].text());
  const std::string heroId = hero["id"].text();
  // Null for a hero that the config doesn't know. The name is then empty and the figure missing,
  // but the relations are still shown.
  const auto* known = world().config().find<HeroBaseRow>(heroId);
  setText("hero.name", known ? text(known->name) : "");
  const int most = world().config().constant("Hero_Maxstar").asInt();
  // With a Hero_Maxstar of 6, a star value of 9 counts as 6 and -1 as 0.
  showStars(child("hero.stars"), std::clamp(hero["star"].asInt(), 0, most), most, 24);
  if (known) {
    auto& place = view().child<Backdrop>("backgroundBG");
    auto& figure = place.add(fittingFigure(heroId, 360, 2.2f));
    figure.setPosition(place.podium());
    figure.play("stand", true);
  }
  int sum = 0;
  for (const Value& relation : shown["relations"].items()) {
    const auto config = world().config().row<"HeroRelation">(relation["id"].text());
    if (config.isNull()) continue;
    const int level = std::clamp(relation["level"].asInt(), 0, config["EffectLevel"].asInt());
    sum += level;
    // A closed relation has already been added to the sum and can be tapped like the others. Only
    // its card and icon look different.
    const bool closed = relation["lock"].integer() != 0;
    Node& card = child("relations").add(child(closed ? "closed" : "relation").clone());
    card.child<Sprite>("icon").setPicture(Pictures::get(config["Icon"].text()));
    GameStyle::setClosed(card.child("icon"), closed);
    card.child<Label>("title").setText(Relation::getName(world(), level, config));
    // A relation at level 0 shows the effect it would have at level 1, while its title gets the
    // real level.
    card.child<Label>("effect").setText(Relation::getShortEffectDesc(world(), std::max(level, 1), config));
    onTap(card, [this, id = relation["id"].text(), level] { popup(kRelationInfoTipView, {id, level}); });
  }
  setText("hero.level", text("HeroShare_Relations", Value::map({{"num", sum}})));
}

}  // namespace qel
