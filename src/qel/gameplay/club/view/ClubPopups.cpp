/*
 * Implements the club's small popups: a player's card, the notice and its editor, the welcome
 * words, the choice of an emblem, the rules of the Seat War, the log and the renaming. Each fills
 * its view in enterWithData from the club system, the config or the record it is given, and
 * connects its taps there. The welcome words and the new name close their popup only when the
 * server has replied, while the notice editor closes at once.
 */
#include "qel/gameplay/club/view/ClubPopups.h"

#include "config/ConfigReader.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/friends/api.h"
#include "qel/utils/Audio.h"

namespace qel {

using namespace protocol::club;

// --- a player's card

void ClubMemberInfoTipMediator::enterWithData(const ClubMemberRecord& data) {
  // The taps below come after this call, so they read the id and nickname from this copy.
  _record = data;
  get<IconFactory>().showPlayer(child("main.iconpanel"), data.headImg, data.headFrame);
  setText("main.namelabel", data.nickname);
  setText("main.Text_level", text("Friend_Level", Value::map({{"level", data.level}})));
  child("main.club_lable").setVisible(data.hasUnion);
  setText("main.club_lable", data.unionName.empty()
                                 ? text("Rank_Text3")
                                 : text("Rank_Text4", Value::map({{"clubName", data.unionName}})));
  setText("main.combatBg.combatFont", GameStyle::amountText(static_cast<std::int64_t>(data.combat)));
  // Looks up the colour from a hero's id and the entry at index 3, for use as the icon's quality.
  const auto colorOf = [this](const Value& hero) {
    return get<HeroSystem>().getHeroName(hero.at(0).text(), static_cast<int>(hero.at(3).integer(1))).colorIndex;
  };
  for (const Value& hero : data.heroes.items())
    child("main.onbattlenode")
        .add(get<IconFactory>().createHeroIcon({.id = hero.at(0).text(),
                                                .quality = colorOf(hero),
                                                .level = static_cast<int>(hero.at(1).integer()),
                                                .star = static_cast<int>(hero.at(2).integer())},
                                               {.tips = false, .size = 76}));
  setText("main.desclabel", data.slogan);
  child("main.desclabel").setVisible(!data.slogan.empty());
  child("main.camp_sign").setVisible(!data.groupId.empty());
  // substr(6) drops the six characters of "Group_". It throws on a shorter string, so the test for
  // an empty id has to come first.
  if (!data.groupId.empty())  // "Group_2" has the icon "camp2"
    view().child<Sprite>("main.camp_sign").setPicture(Pictures::icon("camp" + data.groupId.substr(6), 28));

  const SystemKeeper keeper(world());
  const bool self = data.rid == world().get<Player>().getRid();
  // A button needs the record's permission, another player's card and an unlocked feature.
  child("main.Image_Report").setVisible(data.hasReport && !self && keeper.isUnlock("Report"));
  child("main.button_blacklist").setVisible(data.blacklist && !self && keeper.isUnlock("Friend_Entrance"));
  onTap("main.Image_Report",
        [this] { openLink("view://ChatReportPlayerView&viewType=popup", Value::map({{"id", _record.rid}})); });
  onTap("main.button_blacklist", [this] {
    // The flag is passed as it stands, and flips only when the friend system calls back.
    get<FriendSystem>().askAboutBlacklist(_record.rid, _record.nickname, _black, bind([this] {
                                            _black = !_black;
                                            showBlack();
                                          }));
  });
  showBlack();
}

void ClubMemberInfoTipMediator::showBlack() {
  setText("main.button_blacklist", text(_black ? "BlackList_Remove" : "BlackList_Add"));
}

// --- the notice

void ClubAnnouncementMediator::enterWithData() {
  // A reference that isn't const, because opening the notice clears manifestoM in the shared club
  // info.
  ClubInfo& info = get<ClubSystem>().getClubInfoOj();
  info.manifestoM = false;
  setText("main.Text_content", info.manifesto);
  setText("main.Text_tail", text("ClubBoard_Text4", Value::map({{"name", info.proprieterName}})));
  // The result serves as a yes or no and also carries the tip that says why the feature is locked.
  // Only a leader for whom it is locked sees that tip.
  const auto open = SystemKeeper(world()).isUnlock("Club_Announce");
  child("main.Text_locked").setVisible(info.isProprieter() && !open);
  setText("main.Text_locked", open.tip);
  onTap("main.Button_back", [this] { close(); });
}

void ClubModifiAnnouncementMediator::enterWithData() {
  const ClubInfo& info = get<ClubSystem>().getClubInfoOj();
  auto& field = view().child<EditBox>("main.exit_box");
  field.setText(info.manifesto);
  // Members who don't lead the club can read the text but not edit it.
  field.setTouchable(info.isProprieter());
  refuseBadWords(*this, field, "Input_Tip1");
  onTap("main.btn_welcome", [this] { popup(kClubWelcomeView); });
  onTap("main.btn_ok", [this, &field] {
    // The popup closes right after the request, whatever the answer will be.
    get<ClubSystem>().requestModifiAnnouncement(field.text());
    close();
  });
}

// Offers the config's ready greetings as rows, and a field for the leader's own words. A tap on a
// row sends its number, counted from 1; the button sends the text.
void ClubWelcomeMediator::enterWithData() {
  const ClubInfo& info = get<ClubSystem>().getClubInfoOj();
  const Value& words = world().config().constant("Club_WelcomeMsg");
  auto& table = view().child<TableView>("main.words");
  table.onTap("", [this](int row) { choose(Value::map({{"index", row}})); });
  // The table fills its cells later, so words and info are held by reference and must outlive it.
  // Row 1 is marked by default: index 0 without own words gives max(0, 1) = 1. With own words it
  // gives 0, which marks no row, and index 3 marks row 3.
  table.show(words.size(), [this, &words, &info](Node& cell, int row) {
    cell.child<Label>("text").setText(text(words.at(static_cast<std::size_t>(row) - 1).view()));
    cell.child("chosen").setVisible(row == std::max(info.welcomeIndex, info.selfEditWelMsg.empty() ? 1 : 0));
  });
  auto& field = view().child<EditBox>("main.own");
  field.setText(info.selfEditWelMsg);
  refuseBadWords(*this, field, "Input_Tip1");
  onTap("main.btn_ok", [this, &field] {
    // Empty words are refused with a tip, and nothing is sent.
    if (field.text().empty()) return showTip(text("ClubMailNotInput_Text"));
    choose(Value::map({{"text", field.text()}}));
  });
}

// Takes either an index or a text, and closes the popup once the reply has come.
void ClubWelcomeMediator::choose(Value params) {
  get<ClubSystem>().ask(kSetWelcome, std::move(params), bind([this](const Value&) { close(); }));
}

// --- the emblem

void ClubIconSelectTipMediator::enterWithData() {
  const Value& icons = world().config().constant("Club_Icon");
  auto& table = view().child<TableView>("main.icons");
  table.onTap("", [this, &table](int row) {
    // It shines up, and the card closes while it still does.
    constexpr float kSeen = 6;
    // Without this a second tap during the animation could start another one and close the popup
    // twice.
    table.setTouchable(false);
    Clip& light = table.cell(row)->add(std::make_unique<Clip>("zhongk_shengji"));
    light.setScale(1.02f).setZ(-1).setPosition(table.cell(row)->size().width / 2, table.cell(row)->size().height / 2);
    // The answer is the row, counted from 1. The callback is set before the clip starts to play,
    // and closes the popup at frame 6.
    light.atFrame(kSeen, [this, row] { close({row}); });
    light.playOnce();
  });
  table.show(icons.size(), [&icons](Node& cell, int row) {
    // Rows count from 1 and the list from 0, so row 1 shows the icon at index 0.
    cell.child<Sprite>("picture")
        .setPicture(Pictures::icon(icons.at(static_cast<std::size_t>(row) - 1)["id"].view(), 78));
  });
}

// --- the Seat War

void ClubCampRuleMediator::enterWithData() { onTap("main.btn_close", &ClubCampRuleMediator::leave); }

// The button and a touch beside the sheet both end here, so whoever waits for this notification
// gets it either way. It is sent before the popup closes.
void ClubCampRuleMediator::leave() {
  notifyWaiting("exit_club_camp_rule_view");
  close();
}

// --- what has happened

void ClubLogMediator::enterWithData() {
  // Hidden until the reply, so the text for an empty log doesn't appear while the lines are still
  // loading.
  child("empty").setVisible(false);
  get<ClubSystem>().ask(kLogList, Value::map(), bind([this](const Value& data) {
                          // Kept in a member because the table reads the lines whenever it fills a
                          // cell, which can be after this callback has ended.
                          _lines = data["lb"];
                          child("empty").setVisible(_lines.empty());
                          view().child<TableView>("main.lines").show(_lines.size(), [this](Node& cell, int row) {
                            const Value& line = _lines.at(static_cast<std::size_t>(row) - 1);
                            // The age is worked out when a cell is filled, from the present time.
                            const std::int64_t ago = world().get<TimeUtil>().now() - line["time"].integer();
                            cell.child<Label>("text").setText(text(line["key"].view(), line["params"]));
                            cell.child<Label>("time").setText(get<ClubSystem>().getTimeStr(ago));
                          });
                        }));
}

// --- another name

void ClubNameMediator::enterWithData() {
  auto& field = view().child<EditBox>("main.name");
  field.setText(get<ClubSystem>().getName());
  // The entry at index 1 is the limit for the field.
  field.setMaxLength(static_cast<int>(world().config().constant("Club_NameLength").at(1).integer()));
  tellInputLimits(*this, field);
  addWidget<CostWidget>(child("main.cost"), {.id = std::string(CurrencyIdKind::kDiamond),
                                             .amount = world().config().constant("Club_RenameCost").integer()});
  onTap("main.btn_ok", [this, &field] {
    // The tip and the closing wait for the reply, so until then the typed name stays in view.
    get<ClubSystem>().ask(kChangeName, Value::map({{"name", field.text()}}), bind([this](const Value&) {
                            showTip(text("Club_Renamed"));
                            close();
                          }));
  });
}

}  // namespace qel
