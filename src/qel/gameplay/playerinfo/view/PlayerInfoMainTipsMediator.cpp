/*
 * Fills a player's card from one server record and answers the taps on its buttons. enterWithData
 * keeps the whole record in _data and its basicInfo in _basic, then connects the buttons and runs
 * the show methods. What can change while the card is open, such as likes, friendship and the
 * blacklist, lives in _basic and _isBlacklisted; callbacks change those first and then call the
 * show method that redraws that part. PlayerInfoButtons::of decides which buttons appear, while
 * the tap handlers repeat those checks that must answer with a tip.
 */
#include "qel/gameplay/playerinfo/view/PlayerInfoMainTipsMediator.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "protocol/playerinfo.h"
#include "qel/base/Service.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/ClubArenaThemeRow.h"
#include "qel/gameplay/common/CampCrest.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/friends/api.h"
#include "qel/gameplay/playerinfo/CombatCompareSystem.h"
#include "qel/gameplay/playerinfo/PlayerInfoSystem.h"
#include "qel/gameplay/rank/RankRow.h"
#include "qel/gameplay/rank/api.h"
#include "qel/gameplay/share/api.h"
#include "qel/utils/Audio.h"

namespace qel {

PlayerInfoButtons PlayerInfoButtons::of(const ShowPlayerInfo& data, bool self) {
  const Value& basic = data.record["basicInfo"];
  const bool robot = basic["isRobot"].present(), neighbour = basic["paper"].present();
  // Closed cards lose every button but the comparison. For a stranger's card opened from
  // kClubArena, closed is true and open false, so of all the flags below only compare can still
  // become true.
  const bool closed = data.style.hideAllBtn || data.showType == PlayerInfoShowEvn::kClubArena ||
                      data.showType == PlayerInfoShowEvn::kCrossArena || data.style.onlyShowTeam;
  const bool open = !self && !robot && !closed;
  PlayerInfoButtons buttons;
  // hideMessBtn takes away the friend button as well as the message button.
  buttons.addFriend = open && !data.style.hideMessBtn && basic["isFriend"].integer() != 1;
  // Neighbours, whom the server plays, can't read messages.
  buttons.sendMessage = open && !data.style.hideMessBtn && !neighbour;
  buttons.report = open && !neighbour;
  buttons.pk = open && !data.style.hidePkBtn;
  buttons.clubInvite = open && basic["canInvite"].integer() == 1;
  // Doesn't depend on open, so the player's own card keeps the button with its number of likes.
  // onClickLike refuses a tap there with a tip.
  buttons.like = !robot && !neighbour && !closed;
  buttons.blackList = data.btnBlackShow && open;
  // Leaves out robot and closed on purpose of the rule above: robots and contest teams can be
  // compared with too, and only the player's own card or hideCompareBtn removes it.
  buttons.compare = !self && !data.style.hideCompareBtn;
  return buttons;
}

void PlayerInfoMainTipsMediator::enterWithData(const ShowPlayerInfo& data) {
  // Kept in members because tap handlers and server answers read them after this method has
  // returned.
  _data = data;
  _basic = data.record["basicInfo"];
  _isBlacklisted = data.record["isBlack"].integer() == 1;
  onTap("main.info.btn_like", &PlayerInfoMainTipsMediator::onClickLike);
  onTap("main.info.addfriendbtn", &PlayerInfoMainTipsMediator::onClickAddFriend);
  onTap("main.info.buttons.sendmessbtn", &PlayerInfoMainTipsMediator::onClickSendMessage);
  onTap("main.info.buttons.pkbtn", &PlayerInfoMainTipsMediator::onClickPk);
  onTap("main.info.clubapplybtn", &PlayerInfoMainTipsMediator::onClickClubInvite);
  onTap("main.info.more.laheibtn", &PlayerInfoMainTipsMediator::onClickBlackList);
  onTap("main.info.more.reportbtn", &PlayerInfoMainTipsMediator::onClickReport);
  onTap("main.btn_compare", &PlayerInfoMainTipsMediator::onClickCombatCompare);
  // The player's own card has buttons to show his team to others.
  const bool self = _basic["rid"].view() == world().get<Player>().getRid();
  // On a contest card this group stays hidden even for the player himself, so the conditions of
  // the two buttons in it count only on his common card.
  child("main.info.own").setVisible(self && data.showType == PlayerInfoShowEvn::kCommon);
  child("main.info.own.btn_show").setVisible(static_cast<bool>(SystemKeeper(world()).isUnlock("Chat_System")));
  onTap("main.info.own.btn_show", [this] { showChatShare(*this, MessageType::kMainTeam); });
  child("main.info.own.btn_poster").setVisible(get<ShareSystem>().isOffered(ShareId::kHomeTeam));
  onTap("main.info.own.btn_poster", [this] { get<ShareSystem>().openShareView(ShareId::kHomeTeam); });
  // The event carries no data, so the rid of this card is used for the question that follows.
  // hasAsked is set before that question, so the button turns grey without waiting for the answer.
  mapEvent(EVT_FRIEND_ADD_SUCC, [this](const None&) {
    _basic.set("hasAsked", true);
    showAsked();
    // Whoever had asked as well is a friend at once.
    get<FriendSystem>().requestSimpleFriendInfo(_basic["rid"].text(),
                                                bind([this](const protocol::friends::Friendship& bond) {
                                                  _basic.set("isFriend", bond.isFriend);
                                                  showAsked();
                                                }));
  });
  showCard();
  showAsked();
  showTeam();
  showLikes();
  showBlackState();
}

// Draws what stays the same while the card is open. The parts that a tap can change are left to
// showLikes, showAsked and showBlackState, which can be called again on their own.
void PlayerInfoMainTipsMediator::showCard() {
  const auto buttons = PlayerInfoButtons::of(_data, _basic["rid"].view() == world().get<Player>().getRid());
  child("main.info.addfriendbtn").setVisible(buttons.addFriend);
  child("main.info.buttons.sendmessbtn").setVisible(buttons.sendMessage);
  child("main.info.buttons.pkbtn").setVisible(buttons.pk);
  child("main.info.clubapplybtn").setVisible(buttons.clubInvite);
  // While canInviteCD is 1 the button is grey but still visible. onClickClubInvite tests the same
  // field and shows a tip instead of sending an invitation.
  child("main.info.clubapplybtn").setGray(_basic["canInviteCD"].integer() == 1);
  child("main.info.more.reportbtn").setVisible(buttons.report);
  child("main.info.more.laheibtn").setVisible(buttons.blackList);
  child("main.info.btn_like").setVisible(buttons.like);
  child("main.btn_compare").setVisible(buttons.compare);

  const bool neighbour = _basic["paper"].present();
  child("main.team.flowers").setVisible(neighbour);
  child("main.team.hands").setVisible(!neighbour);
  child("main.fold").setVisible(neighbour);
  setText("main.info.name", _basic["nickname"].text());
  const std::string club = _basic["clubName"].text(), camp = _basic["groupId"].text(), slogan = _basic["slogan"].text();
  setText("main.info.club", club.empty() ? text("Rank_Text3") : club);
  // Exactly one of camp and free is visible. The crest is looked up only for a groupId that isn't
  // empty.
  child("main.info.camp").setVisible(!camp.empty());
  child("main.info.free").setVisible(camp.empty());
  if (!camp.empty()) view().child<Sprite>("main.info.camp").setPicture(Pictures::icon(campCrest(camp), 24));
  setText("main.info.slogan", slogan);
  child("main.info.slogan").setVisible(!slogan.empty());
  // In a contest counts the team that stands there, as in its rankings.
  const bool contest = _data.showType != PlayerInfoShowEvn::kCommon;
  setText("main.info.combat",
          GameStyle::amountText((contest ? _basic["combat"] : _basic["topHeroesCombat"]).integer()));
  Node& place = child("main.info.head");
  auto& head = addWidget<PlayerHeadWidget>(place, {.id = _basic["headImg"].text(),
                                                   .frameId = _basic["headFrame"].text(),
                                                   .level = _basic["level"].asInt(),
                                                   .vipLevel = _basic["vipLevel"].asInt()});
  // Puts the head in the middle of its holder: in one of 80 by 80 it stands at (40, 40).
  head.view().setPosition(place.size().width / 2, place.size().height / 2);

  showRanks();
}

// Collects pairs of a title and a place from the source that fits the show type, then writes them
// into three fixed rows. Of five pairs the last two are dropped; with one pair the second and
// third rows are hidden.
void PlayerInfoMainTipsMediator::showRanks() {
  std::vector<std::pair<std::string, std::int64_t>> places;
  const Value& game = _data.record["game"];
  if (_data.showType == PlayerInfoShowEvn::kCrossArena) {
    // A player without a grade has the grade 0.
    if (const std::int64_t grade = game["stage"].integer(); grade > 0)
      places.emplace_back(text(world().config().row<"CrossArenaRank">(std::to_string(grade))["Name"].view()),
                          game["rankInStage"].integer());
  } else if (_data.showType == PlayerInfoShowEvn::kClubArena) {
    const std::string theme = _data.extraData["themeId"].text();
    // A theme that the configuration doesn't know adds no pair, which leaves the list empty and
    // hides the whole block.
    if (const auto* known = world().config().find<ClubArenaThemeRow>(theme))
      places.emplace_back(text(known->name), game["rank"].integer());
  } else {
    // Goes in before the general ranks, so it is sure to get one of the three rows.
    if (_data.isGroupArena) places.emplace_back(text("GroupArena_Title"), game["rank"].integer());
    // Keeps the order of the record. A rank whose type matches no tab of RankSystem is left out,
    // since there would be no title for it.
    for (const Value& rank : _data.record["ranks"].items())
      for (const RankConfig& tab : RankSystem::tabs())
        if (tab.type == rank["type"].integer()) places.emplace_back(text(tab.tabText), rank["rank"].integer());
  }
  child("main.info.ranks").setVisible(!places.empty() && !_data.style.onlyShowTeam);
  for (std::size_t i = 0; i < 3; ++i) {
    const std::string row = "main.info.ranks.rank_" + std::to_string(i + 1);
    child(row).setVisible(i < places.size());
    // Continues instead of leaving the loop, so that the remaining rows are hidden too.
    if (i >= places.size()) continue;
    setText(row + ".what", places[i].first);
    setText(row + ".place", rankText(static_cast<int>(places[i].second)));
  }
}

// Places at most twelve heroes, six in the front row and six on the balcony; further members of a
// team aren't drawn. Each hero gets a figure and a separate node that takes the taps.
void PlayerInfoMainTipsMediator::showTeam() {
  constexpr std::size_t kHeroesInARow = 6;
  constexpr float kStep = 96;
  const Value& team = _data.record["team"];
  // Teams of some contests have more than six heroes. The rest of them stand on a balcony.
  const bool balcony = team.size() > kHeroesInARow;
  child("main.team.balcony").setVisible(balcony);
  const float scale = balcony ? 0.64f : 0.959f;
  // Centres the heroes on the balcony.
  const float margin = kStep / 2 * static_cast<float>(2 * kHeroesInARow - std::min(team.size(), 2 * kHeroesInARow));
  for (std::size_t i = 0; i < team.size() && i < 2 * kHeroesInARow; ++i) {
    Node& heroes = child(i < kHeroesInARow ? "main.team.heroes" : "main.team.balcony.heroes");
    const std::string id = team.at(i)["id"].text();
    // The half step puts a hero in the middle of his 96 wide column: the first stands at 48, the
    // sixth at 528. The remainder starts the count again for the balcony.
    const float x = kStep * (static_cast<float>(i % kHeroesInARow) + 0.5f) + (i < kHeroesInARow ? 0 : margin);
    Figure& figure = heroes.make<Figure>(id, scale);
    figure.setPosition(x, 0);
    // The heroes bow one after the other.
    after(0.25f * static_cast<float>(i), [&figure] { figure.play("win"); });
    Node& touch = heroes.make<Node>();
    // As wide as one step, so the tap areas of neighbours touch without overlapping. The height
    // follows the scale, about 170 for a single row and 113 with a balcony, and the anchor at the
    // bottom centre matches the figure's position.
    touch.setSize({kStep, 177 * scale}).setAnchor({0.5f, 0}).setPosition(x, 0);
    onTap(touch, [this, id] { get<PlayerInfoSystem>().showHero(id, _basic, contestType(), _data.extraData); });
  }
}

// A canPraise that is present means that the like has already been given: it turns the button grey
// here, makes onClickLike refuse, and is set after a successful like.
void PlayerInfoMainTipsMediator::showLikes() {
  setText("main.info.btn_like.likes", GameStyle::amountText(_basic["praiseNum"].integer()));
  child("main.info.btn_like").setGray(_basic["canPraise"].present());
}

// Can hide the friend button but never shows it, so it can't bring back a button that showCard has
// hidden. A pending request only makes the button grey.
void PlayerInfoMainTipsMediator::showAsked() {
  const bool asked = _basic["hasAsked"].present();
  setText("main.info.addfriendbtn", text(asked ? "Friend_Waits" : "Friend_Ask"));
  child("main.info.addfriendbtn").setGray(asked);
  if (_basic["isFriend"].integer() == 1) child("main.info.addfriendbtn").setVisible(false);
}

// The label names what a tap will do, not the present state: a blacklisted player gets the text
// for removal.
void PlayerInfoMainTipsMediator::showBlackState() {
  setText("main.info.more.laheibtn", text(_isBlacklisted ? "BlackList_Remove" : "BlackList_Add"));
}

void PlayerInfoMainTipsMediator::onClickLike() {
  const std::string rid = _basic["rid"].text();
  // Comes before the check for the own card, so a like already given is the reason shown when both
  // apply.
  if (_basic["canPraise"].present()) return showTip(text("PlayerInfo_17"));
  if (rid == world().get<Player>().getRid()) return showTip(text("PlayerInfo_18"));
  // The new number of likes is taken from the answer, not counted up here, so likes from others
  // are included if the server counts them.
  get<PlayerInfoSystem>().requestPraisePlayer(rid, bind([this](int likes) {
                                                showTip(text("PlayerInfo_16"));
                                                _basic.set("canPraise", true);
                                                _basic.set("praiseNum", likes);
                                                showLikes();
                                              }));
}

void PlayerInfoMainTipsMediator::onClickAddFriend() {
  get<Audio>().play("Se_Click_Common_1");
  if (_basic["hasAsked"].present()) return showTip(text("Friend_Asked"));
  // Opens a popup for the request and leaves hasAsked alone. The button changes only when
  // EVT_FRIEND_ADD_SUCC arrives.
  Friend one;
  one.synchronize(world(), _basic);
  popup(kFriendAddPopView, one);
}

void PlayerInfoMainTipsMediator::onClickSendMessage() {
  get<Audio>().play("Se_Click_Common_1");
  // Must come before tryEnter, which opens the recent tab, so that this player has already been
  // handed to the recent list by then.
  get<FriendSystem>().addRecentFriend(_basic);
  get<FriendSystem>().tryEnter({.tabType = kRecent, .selectFriendIndex = 1, .subTabType = 2});
  close();
}

void PlayerInfoMainTipsMediator::onClickBlackList() {
  // The callback brings no new state, so the flag is flipped here. It must therefore match the
  // state that was passed in with the question.
  get<FriendSystem>().askAboutBlacklist(_basic["rid"].text(), _basic["nickname"].text(), _isBlacklisted, bind([this] {
                                          _isBlacklisted = !_isBlacklisted;
                                          showBlackState();
                                        }));
}

void PlayerInfoMainTipsMediator::onClickClubInvite() {
  if (_basic["canInviteCD"].integer() == 1) return showTip(text("11472"));
  get<ClubSystem>().requestInviteOne(_basic["rid"].text());
  // Closes at once, without waiting for an answer to the invitation.
  close();
}

// isGroupArena wins over showType, so a group arena card is named kGroupArena whatever its show
// type. Hero details and the comparison both use this name and so look at the same contest.
std::string PlayerInfoMainTipsMediator::contestType() const {
  return _data.isGroupArena ? CombatCmpType::kGroupArena : _data.showType;
}

void PlayerInfoMainTipsMediator::onClickCombatCompare() {
  get<CombatCompareSystem>().requestCombatCmpData(contestType(), _basic["rid"].text(), _data.extraData);
}

/// Duels are fought by the main teams, so the card of a contest is replaced by the common one.
void PlayerInfoMainTipsMediator::onClickPk() {
  // A common card already holds the record that the popup needs, so no request is made. Otherwise
  // the answer is turned back into a record with writeFields, giving the popup the same kind of
  // argument either way.
  if (_data.showType == PlayerInfoShowEvn::kCommon) return popup(kFriendPkTeamView, {_data.record});
  get<Service>().ask(
      protocol::playerinfo::kPlayerInfo, {.rid = _basic["rid"].text()},
      bind([this](const protocol::playerinfo::PlayerCard& card) { popup(kFriendPkTeamView, {writeFields(card)}); }));
}

void PlayerInfoMainTipsMediator::onClickReport() {
  // Only the id comes from the player's data. The content and time being reported are those that
  // the opener of the card put into extraData.
  openLink(
      "view://ChatReportPlayerView&viewType=popup",
      Value::map({{"id", _basic["rid"]}, {"content", _data.extraData["content"]}, {"time", _data.extraData["time"]}}));
}

}  // namespace qel
