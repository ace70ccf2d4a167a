/*
 * Builds the technology screen from the club's current data: a card for each branch, a row for
 * each of its points, then the bell of the leader's recommendation and the bar of today's exp.
 * Events and the answer to a recommendation lead to refresh(), which rebuilds all cards, so no row
 * is ever updated alone.
 */
#include "qel/gameplay/club/view/ClubTechMediator.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "protocol/club.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

using namespace protocol::club;

void ClubTechMediator::enterWithData() {
  showTopInfo(*this, text("Club_Tech"), {CurrencyIdKind::kClub});
  mapEvent(EVT_CLUBDONATE_SUCC, [this](const ClubDonated&) { refresh(); });
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, &ClubTechMediator::refresh);
  mapEvent(EVT_CLUB_GROWTH, &ClubTechMediator::refresh);
  // On a new day donations can add exp up to the daily limit again.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { _clubs.requestClubSimpleInfo(); });
  refresh();
}

void ClubTechMediator::refresh() {
  Node& branches = child("branches");
  // The old cards have to go first, or each refresh would add a second set.
  branches.removeChildren();
  for (const auto& branch : _clubs.getClub().getTechnology().getList()) {
    Node& card = branches.add(child("branch").clone());
    card.setVisible(true).setName(branch->getId());
    card.child<Sprite>("icon").setPicture(Pictures::icon(branch->getMainTechIcon(), 44));
    card.child<Label>("name").setText(branch->getName());
    card.child<Label>("desc").setText(branch->getSystemDesc());
    card.child("locked").setVisible(_clubs.getLevel() < branch->getUnlockLevel());
    card.child<Label>("locked").setText(text("Club_TechFrom", Value::map({{"num", branch->getUnlockLevel()}})));
    for (const auto& point : branch->getTechPoints()) addPoint(card.child("points"), *branch, *point);
  }
  const ClubInfo& info = _clubs.getClubInfoOj();
  // The leader always sees the bell, the other members only while a point is recommended.
  child("bell").setVisible(info.isProprieter() || !info.recommend.empty());
  setText("bell.text", text(info.isProprieter() ? "Club_TechRing" : "Club_TechRung"));
  setText("hat.text", text("Club_HatToday"));
  setText("hat.number", GameStyle::amountText(info.expToday) + "/" + GameStyle::amountText(info.expLimit));
  // The lower bound of 1 keeps a limit of 0 from dividing by zero. With 300 of 1200 exp the bar
  // stands at 25.
  view().child<Bar>("hat.bar").setPercent(100 * static_cast<float>(info.expToday) /
                                          static_cast<float>(std::max<std::int64_t>(info.expLimit, 1)));
}

void ClubTechMediator::addPoint(Node& points, const ClubTechnology& branch, const ClubTechPoint& point) {
  Node& row = points.add(child("point").clone());
  row.setVisible(true).setName(point.getId());
  row.child<Label>("name").setText(point.getName());
  row.child<Label>("level").setText(point.isTop() ? text("Level_Max")
                                                  : text("Friend_Level", Value::map({{"level", point.getLevel()}})));
  // A point can open later than its branch, so its own level decides here.
  const int next = point.getLevel() + 1, opens = branch.getUnlockLevel(point);
  const bool open = _clubs.getLevel() >= opens;
  // If the branch opens at level 3 and the point at 5, a club of level 4 reads that the point
  // opens at 5. If both open at 3, a club of level 2 reads the effect instead, as the card already
  // names the level. A point at its top has no next level and describes the present one.
  row.child<Label>("effect").setText(
      // A point that opens together with its branch doesn't repeat the branch's level.
      !open && opens > branch.getUnlockLevel() ? text("Club_TechFrom", Value::map({{"num", opens}}))
      : point.isTop()                          ? point.getDesc(point.getLevel())
                      : text("Club_TechNext", Value::map({{"level", next}, {"effect", point.getDesc(next)}})));
  row.child<Bar>("bar").setPercent(point.getPercent());
  const ClubInfo& info = _clubs.getClubInfoOj();
  const bool asked = info.recommend == point.getId();
  row.child("asked").setVisible(asked);
  row.child("btn_give").setVisible(open && !point.isTop());
  // While the leader recommends no point, the button of the clubhouse is highlighted.
  const bool first = asked || (info.recommend.empty() && point.getId() == kClubhousePoint);
  // Without donations left the button turns gray and also loses its highlight, even on the
  // recommended point.
  const bool done = _clubs.getClub().getCurDonateCount() < 1;
  row.child<Button>("btn_give").setStyle(first && !done ? Button::Style::Main : Button::Style::Plain);
  row.child("btn_give").setGray(done);
  // Only the leader can recommend, and not the point that is already recommended, nor one that is
  // locked or at its top.
  row.child("btn_ask").setVisible(open && !asked && !point.isTop() && info.isProprieter());
  onTap(row.child("btn_give"),
        [this, data = ShowDonation{branch.getId(), point.getId()}] { popup(kClubDonationView, data); });
  onTap(row.child("btn_ask"), [this, id = point.getId()] {
    _clubs.ask(kRecommendPoint, {.pointId = id}, bind([this](const ClubNow&) { refresh(); }));
  });
  row.setOpacity(open ? 255 : 150);
}

}  // namespace qel
