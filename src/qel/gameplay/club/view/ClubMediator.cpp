/*
 * Runs the club screen: the clubhouse for a member, the list of clubs for a player who is in none.
 * Events and answers lead back to refresh, which redraws the screen from the club system and other
 * models, so a handler changes the data first and refreshes afterwards. Some things come only with
 * the answer to kClubInfo, such as the derby fights left and the daily gift; takeNews stores them
 * and then refreshes. The photographs need a request of their own and are therefore loaded apart
 * from the rest.
 */
#include "qel/gameplay/club/view/ClubMediator.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/model/ClubTolvek.h"
#include "qel/gameplay/club/view/ClubBossParts.h"
#include "qel/gameplay/club/view/ClubRedPoints.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

using namespace protocol::club;

void ClubMediator::enterWithData(const ShowClub& data) {
  _data = data;
  // Must come before the first refresh, which writes the title and the currencies through _top.
  _top = &showTopInfo(*this, "");
  onTap("house.room.members", [this] { push(kClubMembersView); });
  onTap("house.room.donate", &ClubMediator::openDonation);
  onTap("house.room.training", [this] { push(kClubPracticeView); });
  onTap("house.room.trunk", [this] { push(kClubTolvekMainView); });
  onTap("house.room.giant", [this] { get<ClubBossSystem>().tryEnter(); });
  onTap("house.room.games", [this] { openLink("view://MiniGameMainView&viewType=push"); });
  onTap("house.room.derby", [this] { get<ClubArenaSystem>().tryEnter(); });
  onTap("house.room.kettle", &ClubMediator::takeDailyGift);
  onTap("house.emblem", &ClubMediator::chooseIcon);
  onTap("house.news.btn_edit", [this] {
    // The editor needs both the leader's rank and the unlocked function. Without either, the
    // announcement opens for reading.
    if (_clubs.getClubInfoOj().isProprieter() && SystemKeeper(world()).isUnlock("Club_Announce"))
      return popup(kClubModifiAnnouncementView);
    popup(kClubAnnouncementView);
  });
  onTap("house.news.btn_chat", [this] { popup(kChatMainView, {.tabType = static_cast<int>(ChatTabType::kUnion)}); });
  onTap("house.news.btn_tech", [this] { push(kClubTechView); });
  onTap("house.news.btn_shop", [this] { get<ShopSystem>().tryEnter({.shopId = "Shop4"}); });
  // The test itself is copied into the lambda, since it runs later, when the loop's variable is
  // gone.
  for (const ClubRedPoint& place : clubRedPoints())
    redPoint("house.room." + std::string(place.furniture), [this, waits = place.waits] { return waits(client()); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &ClubMediator::refresh);
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, &ClubMediator::refresh);
  mapEvent(EVT_CLUBDONATE_SUCC, [this](const ClubDonated&) { refresh(); });
  mapEvent(EVT_CLUB_GROWTH, &ClubMediator::refresh);
  mapEvent(EVT_CLUB_ENTER_SUCC, [this](const None&) { refreshAndAsk(); });
  mapEvent(EVT_CLUB_REFRESHCLUBINFO_SUCC, &ClubMediator::refresh);
  // A new day brings other news of the club, and perhaps another boss.
  mapEvent(EVT_RESET_DONE, [this](const auto&) {
    // Neither the news nor the boss concerns a player without a club.
    if (!_clubs.getHasJoinClub()) return;
    refreshAndAsk();
    get<ClubBossSystem>().requestBossIfAny();
  });
  // Donations that members made while the connection was broken were not pushed to this client.
  mapEvent(EVT_RECONNECTION_SUCC, [this](const None&) { _clubs.requestClubSimpleInfo(); });
  mapEvent(EVT_CLUBBOSS_GETDATA_SUCC, [this](const ClubBossNews&) { refresh(); });
  // Draws what the client already knows, so the player needn't wait for the two requests below.
  // Their answers refresh the screen again.
  refresh();
  get<ClubBossSystem>().requestBossIfAny();
  _clubs.ask(kClubInfo, {}, bind([this](const Clubhouse& house) { takeNews(house); }));
}

// The screens opened from here may have changed the club, for example by a donation, so coming
// back also loads the news again.
void ClubMediator::resumeWithData(const Payload&) { refreshAndAsk(); }

void ClubMediator::refreshAndAsk() {
  refresh();
  _clubs.askQuietly(kClubInfo, {}, bind([this](const Clubhouse& house) { takeNews(house); }));
}

void ClubMediator::takeNews(const Clubhouse& house) {
  // An answer without this part is treated like a default one, so values from an earlier answer
  // don't linger.
  const Clubhouse::Today today = house.today.value_or(Clubhouse::Today());
  _derbyFights = today.derby;
  _clubs.setHasDailyGift(today.kettle);
  // Needs both values stored above: the derby's plaque and the kettle's steam are drawn from them.
  refresh();
  // Loads the members even if their number is the same, because who is online may have changed.
  // refresh alone compares only the number.
  showPhotos();
  // Only the latest news is shown; the log has the rest.
  if (house.news && !house.news->empty()) showTip(text(house.news->back().key, house.news->back().params));
}

// Redraws the screen for the player's current state and can be repeated at will. It also notices
// when he leaves a club: _inside holds the state of the previous call, so the popups are closed
// once, at the change from inside to outside, and not at each later refresh.
void ClubMediator::refresh() {
  const bool inside = _clubs.getHasJoinClub();
  // The player is in no club any more, so popups about the club are closed.
  if (std::exchange(_inside, inside) && !inside)
    after(0, [this] {
      // Tested when the delayed call runs. If another screen lies on top by then, its popups are
      // left open.
      if (client().scene().topView() == this) client().scene().popups().closeAllPopups();
    });
  child("house").setVisible(inside);
  child("street").setVisible(!inside);
  _top->updateTitle(inside ? "" : text("Club_None_Title"));
  _top->setCurrencies(inside ? std::vector<std::string>{std::string(CurrencyIdKind::kClub)}
                             : std::vector<std::string>{});
  // The rest reads the data of the player's club, so it ends here without one. The id from
  // ShowClub goes on to the list, which puts that club first.
  if (!inside) {
    showPage("street", kClubListView, {_data.clubId});
    return;
  }
  // Takes away the list of clubs after the player has joined one.
  removePages("street");
  const ClubInfo& info = _clubs.getClubInfoOj();
  setText("house.name", info.name);
  setText("house.level.text", text("Club_LevelText", Value::map({{"num", info.level}})));
  view().child<Sprite>("house.emblem.picture").setPicture(Pictures::icon(info.icon, 48));
  setText("house.news.manifesto", info.manifesto);
  setText("house.news.btn_edit", text(info.isProprieter() ? "Club_Write" : "Club_Read"));
  const Value members = Value::map({{"num", info.playerCount}, {"max", info.memberLimit}});
  setText("house.room.members.plaque.note", text("Club_Count", members));
  // A member has joined or left since the photographs were loaded.
  if (_membersOnPhotos && *_membersOnPhotos != info.playerCount) showPhotos();
  // If the synchronized data holds no number yet, the training plaque falls back on the full
  // number from the config.
  const Value& cheers = world().get<PlayerSync>().part("playerClub")["training"]["times"]["value"];
  setText("house.room.donate.plaque.note", leftText(_clubs.getClub().getCurDonateCount()));
  const ClubTolvek trunk(world());
  // With nothing left to open there are two cases: "TolVek_Full" while getManualFinish() is false,
  // otherwise leftText(0), which reads "Club_Done".
  const bool full = trunk.getLeaveOpenCount() == 0 && !trunk.getManualFinish();
  setText("house.room.trunk.plaque.note", full ? text("TolVek_Full") : leftText(trunk.getLeaveOpenCount()));
  setText("house.room.training.plaque.note",
          leftText(cheers.integer(world().config().constant("Club_TrainBoostTimes").integer())));
  setText("house.room.games.plaque.note", leftText(world().get<ClubMiniGameList>().getPrizesLeft()));
  const int forClubArena = membersForClubArena(world());
  // The first case that fits wins. _derbyFights is tested for having a value, not for being above
  // 0: 2 fights read "2", 0 reads "Club_Done", and only without a value do the starting date and
  // then the lack of fighters count. If nothing fits, the empty text makes showIfLocked hide the
  // note.
  setText("house.room.derby.plaque.note",
          _derbyFights ? leftText(*_derbyFights)
          : info.derbyFrom
              ? text("Club_DerbyFrom", Value::map({{"date", TimeUtil::localDate(dates::kDay, info.derbyFrom)}}))
          : info.fighters < forClubArena
              ? text("Club_DerbyFew", Value::map({{"num", info.fighters}, {"min", forClubArena}}))
              : "");
  // Comes after the notes are set, because for a locked function it replaces the note with what is
  // missing.
  showIfLocked("house.room.derby", "ClubArena");
  showIfLocked("house.room.games", "Club_Game");
  child("house.room.kettle.steam").setVisible(_clubs.hasDailyGift());
  showClubBoss();
  // The red points sit on the corners of plaques, whose width depends on the texts set above.
  adjustLayoutAround(child("house"));
  refreshRedPoints();
}

std::string ClubMediator::leftText(std::int64_t count) const {
  return count > 0 ? std::to_string(count) : text("Club_Done");
}

/// Tells a player who has changed clubs from when he may fight the boss: at a time of today, or tomorrow.
std::string ClubMediator::bossWaitText() const {
  // The wait is one day from joining. Who joined yesterday at 15:00 reads today that he may fight
  // from 15:00; on the day of joining itself he read "ClubBoss_Tomorrow", because the two local
  // dates differed.
  const std::int64_t from = _clubs.getClubInfoOj().lastJoinTime + TimeUtil::kDaySeconds;
  const auto dateOf = [](std::int64_t time) { return TimeUtil::localDate(dates::kDate, time); };
  if (dateOf(from) != dateOf(world().get<TimeUtil>().now())) return text("ClubBoss_Tomorrow");
  return text("ClubBoss_From", Value::map({{"time", TimeUtil::localDate("%H:%M", from)}}));
}

/// Shows the club boss in the clubhouse's window, and below him how much health he has left or why the player can't
/// fight him.
void ClubMediator::showClubBoss() {
  const auto& bosses = get<ClubBossSystem>();
  const auto& point = bosses.getClubBoss().currPoint;
  Node& place = child("house.room.giant.hole.figure");
  // Emptied at each refresh, so figures don't pile up and a boss that is gone disappears.
  place.removeChildren();
  std::string note;
  // Without a club boss, the note names the level at which he comes. If there is one but no point
  // to challenge, the window and the note stay empty. Otherwise his figure is shown, with one of
  // three notes.
  if (!_clubs.hasClubBoss()) {
    note = text("Club_GiantAt", Value::map({{"level", bosses.rules().getOpenLevel()}}));
  } else if (bosses.hasChallengePoint()) {
    place.make<Figure>(bosses.rules().getPoint(point.id)["PointHead"].view(), 2.2f);
    // isUiLock() is true when the player may fight, contrary to what its name suggests: false
    // leads to the text about waiting. After that, used-up attempts count before the boss's
    // remaining health.
    note = !bosses.isUiLock() ? bossWaitText()
           : bosses.getChallengeTimes() < 1
               ? text("Club_DoneToday")
               : text("ClubBoss_Left", Value::map({{"pct", exactBossPercent(point.hpPct)}}));
  }
  setText("house.room.giant.plaque.note", note);
  showIfLocked("house.room.giant", "ClubStage_System");
}

/// Dims furniture whose function is still locked, and writes on it what the player needs for the function.
void ClubMediator::showIfLocked(const std::string& furniture, std::string_view function) {
  const auto open = SystemKeeper(world()).isUnlock(function);
  // Set in both cases, so that furniture brightens again once its function is unlocked.
  child(furniture).setOpacity(open ? 255 : 150);
  auto& note = view().child<Label>(furniture + ".plaque.note");
  if (!open) note.setText(open.missing);
  // Goes by the final text, so an open function with nothing to tell shows no empty note.
  note.setVisible(!note.text().empty());
}

/// Shows photographs of the first three members, dimmed when they are offline.
void ClubMediator::showPhotos() {
  // The answer that leads here may arrive after the player has left his club.
  if (!_clubs.getHasJoinClub()) return;
  // Noted before the request, not in its answer. Otherwise each refresh in the meantime would find
  // the old number and load the members again.
  _membersOnPhotos = _clubs.getClubInfoOj().playerCount;
  _clubs.requestMemberList(1, 20, bind([this](bool) {
                             for (int place = 1; place <= 3; ++place) {
                               Node& photo = child("house.room.members.photo" + std::to_string(place));
                               const ClubMemberRecord* one = _clubs.getMemberRecordListOj().getRecordByRank(place);
                               // In a club with two members, the third photograph is hidden.
                               photo.setVisible(one != nullptr);
                               if (!one) continue;
                               get<IconFactory>().showPlayer(photo.child("head"), one->headImg);
                               photo.setOpacity(one->online ? 255 : 170);
                             }
                           }));
}

/// Opens the donation popup for the technology point that the leader recommends, else for the clubhouse. Once that is
/// at its top level, opens the popup for the point that needs the fewest donations.
void ClubMediator::openDonation() {
  const ClubTechnologyList& techs = _clubs.getClub().getTechnology();
  // A missing point counts as one that can't grow, so an absent recommendation leads on to the
  // clubhouse just like a finished one.
  const auto grows = [](const ClubTechPoint* point) { return point && !point->isTop(); };
  const ClubTechPoint* point = techs.getPointById(_clubs.getClubInfoOj().recommend);
  if (!grows(point)) point = techs.getPointById(kClubhousePoint);
  // If there is no cheapest point either, the clubhouse stays chosen although it is at its top
  // level, and the popup opens for it.
  if (const ClubTechPoint* next = techs.getCheapestPoint(); next && !grows(point)) point = next;
  popup(kClubDonationView, {techs.getTechOfPoint(point->getId())->getId(), point->getId()});
}

void ClubMediator::chooseIcon() {
  // Only the leader may change the emblem; for others the tap does nothing.
  if (!_clubs.getClubInfoOj().isProprieter()) return;
  popup(kClubIconSelectTipView, {}, [this](const ChosenClubIcon& chosen) {
    // The popup answers with a row counted from 1, so row 3 is icons.at(2) below. Anything under 1
    // names no icon, and nothing is sent.
    if (chosen.index < 1) return;
    const Value& icons = world().config().constant("Club_Icon");
    _clubs.ask(kChangeHeadImg, {.icon = icons.at(static_cast<std::size_t>(chosen.index) - 1)["id"].text()},
               bind([this](const ClubNow&) { refresh(); }));
  });
}

void ClubMediator::takeDailyGift() {
  // Copied into the callbacks below, because they run after this method has returned.
  const auto show = [this](const Written<Rewards>& rewards) {
    popup(kGetRewardView, {.rewards = rewards.read(), .title = text("Club_Kettle")});
  };
  _clubs.ask(kTakeDailyGift, {}, bind([this, show](const DailyGift& tapped) {
               show(tapped.rewards);
               // Cleared before the refresh, which draws the kettle's steam from it.
               _clubs.setHasDailyGift(false);
               refresh();
               // The further gift is requested only once the daily one has been answered, and gets
               // a popup of its own. With days at 2 nothing more is sent; at 3 or above the second
               // request follows.
               if (tapped.days >= 3)
                 _clubs.ask(kTakeThirdDayGift, {}, bind([show](const TakenRewards& got) { show(got.rewards); }));
             }));
}

}  // namespace qel
