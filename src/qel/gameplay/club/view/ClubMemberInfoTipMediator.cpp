/*
 * Fills a popup card from one member record and connects its report and blacklist buttons. The
 * record is stored first, because the taps come later and read the player's id and nickname from
 * that copy. The blacklist button's caption and the question put to the friend system follow the
 * same flag, which flips when the friend system calls back.
 */
#include "qel/gameplay/club/view/ClubMemberInfoTipMediator.h"

#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/CampCrest.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

void ClubMemberInfoTipMediator::enterWithData(const ClubMemberRecord& data) {
  _record = data;
  Node& head = child("main.iconpanel");
  addWidget<PlayerHeadWidget>(head, {.id = data.headImg, .frameId = data.headFrame, .vipLevel = data.vip})
      .view()
      .setPosition(head.size().width / 2, head.size().height / 2);
  setText("main.namelabel", data.nickname);
  setText("main.Text_level", text("Friend_Level", Value::map({{"level", data.level}})));
  // hasUnion decides whether the label is seen, while the name decides its words, so a shown label
  // with an empty name reads Rank_Text3.
  child("main.club_lable").setVisible(data.hasUnion);
  setText("main.club_lable",
          data.unionName.empty() ? text("Rank_Text3") : text("Rank_Text4", Value::map({{"clubName", data.unionName}})));
  setText("main.combatBg.combatFont", GameStyle::amountText(static_cast<std::int64_t>(data.combat)));
  // Each hero is a list: 0 is the id, 1 the level, 2 the star, and 3 goes into the name lookup
  // that yields the colour.
  const auto colorOf = [this](const Value& hero) {
    return get<HeroSystem>().getHeroName(hero.at(0).text(), hero.at(3).asInt(1)).colorIndex;
  };
  for (const Value& hero : data.heroes.items())
    child("main.onbattlenode")
        .add(get<IconFactory>().createHeroIcon({.id = hero.at(0).text(),
                                                .quality = colorOf(hero),
                                                .level = hero.at(1).asInt(),
                                                .star = hero.at(2).asInt()},
                                               {.tips = false, .size = 76}));
  setText("main.desclabel", data.slogan);
  child("main.desclabel").setVisible(!data.slogan.empty());
  child("main.camp_sign").setVisible(!data.groupId.empty());
  if (!data.groupId.empty())
    view().child<Sprite>("main.camp_sign").setPicture(Pictures::icon(campCrest(data.groupId), 28));

  const SystemKeeper keeper(world());
  const bool self = data.rid == world().get<Player>().getRid();
  // Three things must hold: the record allows the button, the card isn't the player's own, and the
  // feature is unlocked.
  child("main.Image_Report").setVisible(data.hasReport && !self && keeper.isUnlock("Report"));
  child("main.button_blacklist").setVisible(data.blacklist && !self && keeper.isUnlock("Friend_Entrance"));
  onTap("main.Image_Report", [this] {
    openLink("view://ChatReportPlayerView&viewType=popup", Value::map({{"id", _record.rid}}));
  });
  onTap("main.button_blacklist", [this] {
    // The flag changes only in this callback, so the caption stays as it is until then.
    get<FriendSystem>().askAboutBlacklist(_record.rid, _record.nickname, _isBlacklisted, bind([this] {
                                            _isBlacklisted = !_isBlacklisted;
                                            showBlacklisted();
                                          }));
  });
  showBlacklisted();
}

void ClubMemberInfoTipMediator::showBlacklisted() {
  setText("main.button_blacklist", text(_isBlacklisted ? "BlackList_Remove" : "BlackList_Add"));
}

}  // namespace qel
