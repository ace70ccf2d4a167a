/*
 * Lists clubs in pages for a player who is in none, and lets him search, join, apply or withdraw
 * an application. The paged list requests a range of rows through ask, which first loads the club
 * of a link if there is one; askPage then appends the answer to _found and reports through came
 * how far the rows reach. fill draws a row from _found, and onClickJoin acts on the same entry.
 * Rows count from 1, so row n is _found[n - 1], and both the drawing and the taps depend on that
 * order.
 */
#include "qel/gameplay/club/view/ClubListMediator.h"

#include <utility>

#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/base/Then.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"

namespace qel {

using namespace protocol::club;

void ClubListMediator::enterWithData(const ShowClubList& data) {
  _first = data.clubId;
  const std::int64_t price = _clubs.getFoundingPrice();
  child("cost.picture").setVisible(price > 0);
  setText("cost.text", price > 0 ? std::to_string(price) : text("Club_FoundFree"));
  onTap("btn_found", [this] { popup(kClubFoundView); });
  onTap("btn_quick", [this] { _clubs.ask(kQuickJoinClub); });
  onTap("btn_search", &ClubListMediator::search);
  auto& field = view().child<EditBox>("search");
  tellInputLimits(*this, field);
  field.onEnterKey([this] { search(); });
  view().child<TableView>("clubs.rows").onTap("btn_join", [this](int row) { onClickJoin(row); });
  _list = &bindWidget<PagedList>("clubs",
                                 {.ask = [this](int first, int last, Came came) { ask(first, last, std::move(came)); },
                                  .fill = [this](Node& cell, int row) { fill(cell, row); },
                                  .fillOwn = {},
                                  .empty = text("Club_NothingFound")});
}

void ClubListMediator::search() {
  auto& field = view().child<EditBox>("search");
  // The searched text is kept apart from the field, so pages that are loaded later still belong to
  // this search if the player has begun to type another one.
  _name = field.text();
  field.markDone();
  _list->restart();
}

/// Loads a page of clubs. The club to which a link led the player is loaded separately and comes first. If that club
/// was closed in the meantime, only the others are listed.
void ClubListMediator::ask(int first, int last, Came came) {
  // The linked club concerns only the first page of the unfiltered list. Later pages and searches
  // skip it.
  if (first > 1 || _first.empty() || !_name.empty()) return askPage(first, last, std::move(came));
  _clubs.ask(kTargetClubInfo, {.clubId = _first},
             bind([=, this](const ClubNow& linkedClub) { askPage(first, last, came, linkedClub); }), bind([=, this] {
               // Without the id, a later restart doesn't ask for this club again.
               _first.clear();
               askPage(first, last, came);
             }));
}

void ClubListMediator::askPage(int first, int last, Came came, const ClubNow& linkedClub) {
  const auto take = [=, this](const Rows& clubs) {
    // The old rows stay until the answer for row 1 is here, so they can still be drawn while the
    // request runs.
    if (first == 1) _found.clear();
    if (linkedClub.club) _found.push_back(linkedClub.club->read());
    // The linked club already stands at the front, so it is left out where it turns up again in a
    // page. A search doesn't put it in front, so there it is kept.
    for (const Value& row : clubs.lb)
      if (row["clubId"].view() != _first || !_name.empty()) _found.push_back(readFields<ClubInfo>(row));
    // The button for joining quickly shows the name of the club that it joins.
    for (const ClubInfo& club : _found)
      if (club.best) setText("btn_quick.club", club.name);
    // A page shorter than requested is the last one. If rows 1 to 20 are requested and 7 clubs
    // come, the list ends at _found.size(), which is 7, or 8 with a linked club in front that
    // isn't among the 7. A full page reports 20. The answer's size is compared, not that of
    // _found, because the linked club can add a row or take one out.
    came(clubs.lb.size() < static_cast<std::size_t>(last - first + 1) ? static_cast<int>(_found.size()) : last);
  };
  // If the request fails, came gets an empty optional, which differs from an end at row 0.
  _clubs.ask(kSearchClub, {.start = first, .end = last, .name = _name}, bind(take), [came] { came({}); });
}

void ClubListMediator::fill(Node& cell, int row) {
  // _found can shrink when a restart is answered, so a row may have no club any more.
  if (row > static_cast<int>(_found.size())) return;
  const ClubInfo& club = _found[static_cast<std::size_t>(row) - 1];
  // A full club is never lit, not even the linked one or one that has invited the player.
  const bool full = club.isFull(), lit = !full && (club.best || club.invited || club.clubId == _first);
  cell.child("lamp").setVisible(lit);
  cell.child("open").setVisible(!full);
  cell.child("shut").setVisible(full);
  cell.child("sign").setVisible(!lit);
  cell.child("signLit").setVisible(lit);
  cell.child("best").setVisible(!full && club.best);
  // Enough fighters come first, then a known starting date, then neither. If 10 were needed, a
  // club with 12 would get "Club_SignDerby", and one with 8 and a date "Club_SignDerbyFrom".
  const int forClubArena = membersForClubArena(world());
  const std::string derby = text(
      club.fighters >= forClubArena ? "Club_SignDerby"
      : club.derbyFrom              ? "Club_SignDerbyFrom"
                                    : "Club_SignNoDerby",
      Value::map(
          {{"num", club.fighters}, {"min", forClubArena}, {"date", TimeUtil::localDate(dates::kDay, club.derbyFrom)}}));
  for (const std::string sign : {"sign.about", "signLit.about"}) {
    cell.child<Sprite>(sign + ".emblem").setPicture(Pictures::icon(club.icon, 46));
    cell.child<Label>(sign + ".name").setText(club.name);
    cell.child<Label>(sign + ".level")
        .setText(text("Club_SignLevel", Value::map({{"num", club.level}, {"here", club.online}})));
    cell.child<Label>(sign + ".chairs")
        .setText(text("Club_SignChairs", Value::map({{"num", club.playerCount}, {"max", club.memberLimit}})));
    cell.child<Label>(sign + ".usual").setText(text("Club_SignUsual", Value::map({{"level", club.usualLevel}})));
    cell.child<Label>(sign + ".derby").setText(derby);
  }
  Node& leader = cell.child("open.leader");
  // A cell can be filled more than once, for example by the refresh after an application, and the
  // figures would pile up.
  leader.removeChildren();
  if (!full) {
    // Cuts off the six characters of "Model_": "Model_H005" becomes "H005". A value without that
    // prefix is replaced by "H001".
    const std::string hero = club.proprieterHero.starts_with("Model_") ? club.proprieterHero.substr(6) : "H001";
    leader.make<Figure>(hero, 0.86f).setScale({-1, 1});
  }
  const std::string whyNot = whyNotJoin(club);
  const bool asks = club.auditCondition.type == ClubAuditType::kLimitCondition && !club.invited;
  // The button and the note exclude each other. A player who has applied keeps the button even if
  // something now prevents him from joining, because he needs it to withdraw.
  cell.child("btn_join").setVisible(whyNot.empty() || club.asked);
  cell.child<Label>("btn_join.name").setText(text(withdraws(club) ? "Club_TakeBack" : asks ? "Club_Ask" : "Club_Join"));
  cell.child("note").setVisible(!whyNot.empty() && !club.asked);
  cell.child<Label>("note.text").setText(whyNot);
}

std::string ClubListMediator::whyNotJoin(const ClubInfo& club) const {
  const ClubAuditCondition& conditions = club.auditCondition;
  // The order matters: an invitation doesn't help with a full club, but it does lift the club's
  // conditions for level and combat.
  if (club.isFull()) return text("ClubAudit_Text1");
  if (club.invited) return {};
  // The player's combat is computed only if the club's conditions ask for one, because that takes a while.
  const double combat = conditions.combat > 0 ? CombatSystem(world()).topHeroesCombat() : 0;
  switch (conditions.obstacleFor(world().get<Player>().getLevel(), combat)) {
    case JoinObstacle::kNone:
      return {};
    case JoinObstacle::kClosed:
      return text("Club_Text81");
    case JoinObstacle::kLevel:
      return text("Club_DoorFromLevel", Value::map({{"level", conditions.level}}));
    case JoinObstacle::kCombat:
      return text("Club_DoorFromPower",
                  Value::map({{"combat", GameStyle::amountText(static_cast<std::int64_t>(conditions.combat))}}));
  }
  return {};
}

void ClubListMediator::onClickJoin(int row) {
  ClubInfo& club = _found[static_cast<std::size_t>(row) - 1];
  // The answer may come after _found has grown or been cleared, which makes the reference above
  // invalid. So only the row is captured, and the club is looked up again. If the player is in a
  // club by then, there is nothing left to mark.
  const auto answered = bind([this, row] {
    if (_clubs.getHasJoinClub() || row > static_cast<int>(_found.size())) return;
    ClubInfo& one = _found[static_cast<std::size_t>(row) - 1];
    // Serves both requests: an application sets the mark, a withdrawal clears it, and only the
    // first shows a tip.
    one.asked = !one.asked;
    if (one.asked) showTip(text("Club_Asked"));
    view().child<TableView>("clubs.rows").refresh(row);
  });
  if (withdraws(club)) return _clubs.ask(kCancelJoinApply, {.clubId = club.clubId}, then(answered));
  _clubs.ask(kApplyEnterClub, {.clubId = club.clubId}, then(answered));
}

}  // namespace qel
