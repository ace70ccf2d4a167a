/*
 * Fills the smaller popups of the war: the camp's notice and its editor, the guide to the hall,
 * the prizes for ranks, and the latest fights. The texts and numbers come from the current
 * CampWarGame, the config tables and the server's answers. Prizes and fights are first gathered in
 * a vector and then drawn by a TableView, whose rows count from 1 while the vectors count from 0.
 * The vector must therefore be complete before show() is called and must stay in step with the
 * list afterwards.
 */
#include "qel/gameplay/campwar/view/CampWarPopups.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/StringChecker.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

// --- the notice

void CampWarNoticeMediator::enterWithData() {
  onTap("write", [this] { popup(kCampWarNoticeEditView); });
  mapEvent(EVT_CAMPWAR_CHANGED, &CampWarNoticeMediator::refresh);
  // Draws what the game knows already; later changes come through the event mapped above.
  refresh();
}

void CampWarNoticeMediator::refresh() {
  const CampWarGame& game = _system.getCurrentCampWarGame();
  const Value& notice = game.getGroupNotice();
  // The mode picks both the title and the words that stand in for an empty notice.
  const bool town = game.getCampWarGameModeType() == CampWarGameModeType::kCampMode;
  const std::string author = notice["releasePerson"].text(), words = notice["notice"].text();
  setText("title", text(town ? "CampWar_CampNotice_Text" : "CampWar_CampNotice_Cross_Text"));
  setText("name", text("CampWar_Notice_Name_Text",
                       Value::map({{"nickname", author.empty() ? text("CampWar_Notice_Default_Name") : author}})));
  setText("content", !words.empty() ? words
                     : text(town ? "CampWar_Notice_Default_Content" : "CampWar_Cross_Notice_Default_Content"));
  // Milliseconds become seconds here. A missing createTime gives 0, and then the present time is
  // shown.
  const std::int64_t written = notice["createTime"].integer() / 1000;
  const auto& time = world().get<TimeUtil>();
  setText("time", time.remoteDate("%Y.%m.%d", written ? written : time.now()));
  child("write").setVisible(notice["canUpdate"].boolean());
}

void CampWarNoticeEditMediator::enterWithData() {
  const Value& notice = _system.getCurrentCampWarGame().getGroupNotice();
  const auto most = static_cast<int>(world().config().constant("GB_Rules")["NoticeLetters"].integer());
  // Remembered when the editor opens, and sent along later to say which notice the player had
  // before him while writing.
  _read = notice["createTime"].integer();
  auto& words = view().child<EditBox>("words");
  words.setMaxLength(most);
  words.setText(notice["notice"].text());
  // The box reports input that is too long or forbidden, and the player gets a tip for it. The
  // words are checked once more in send().
  keep(words.events().connect([this, most](EditBox::Event event) {
    if (event == EditBox::Event::Exceeded) showTip(text("Tips_WordNumber_Limit", Value::map({{"number", most}})));
    if (event == EditBox::Event::Forbidden) showTip(text("Common_Tip1"));
  }));
  onTap("sure_btn", [this] { send(_read); });
}

// The parameter is the time of the notice to be replaced: _read for the first try, 0 when the
// player has chosen to write over somebody else's.
void CampWarNoticeEditMediator::send(std::int64_t createTime) {
  const std::string words = view().child<EditBox>("words").text();
  // Refused words end here with a tip: no request goes out, and the editor stays open.
  if (words.empty() || StringChecker(world()).isAllofCharForbidden(words)) return showTip(text("Input_Tip5"));
  _system.requestUpdateGroupNotice(words, createTime, bind([this](bool written) {
                                     if (written) return close();
                                     popup(kAlertView,
                                           {.title = text("CampWar_Notice_Conflict_Title"),
                                            .content = text("CampWar_Notice_Conflict_Text"),
                                            .okText = text("CampWar_Notice_Read"),
                                            .cancelText = text("CampWar_Notice_Cover"),
                                            .sureBtn = true,
                                            .cancelBtn = true,
                                            .notMaskClose = true},
                                           [this](const AlertAnswer& answer) {
                                             // The cancel button is labelled as the one that
                                             // covers the other notice, so it sends the same box
                                             // again with 0 instead of _read. The OK button sends
                                             // nothing and closes the editor, which gives up the
                                             // player's words.
                                             if (answer.response == AlertResponse::kCancel) return send(0);
                                             if (answer.response == AlertResponse::kOK) close();
                                           });
                                   }));
}

// --- the first look

void CampWarGuideMediator::enterWithData() {
  // The tip and the right to close come after the first delay. After the second the popup closes
  // by itself.
  constexpr float kReadable = 2, kLongest = 15;
  // A player without a camp is shown the hall as camp 1 sees it, so the picture names below start
  // from a valid number.
  const int own = std::max(1, get<CampWarSystem>().getCurrentCampWarGame().getMyCamp());
  int camp = own;
  // The first floor gets the player's own camp and the others follow in a circle. With four camps
  // and own = 3, the floors show 3, 4, 1, 2: after 4 the remainder is 0, and adding 1 leads back
  // to camp 1.
  for (int floor = 1; floor <= SeatHall::kCamps; ++floor) {
    view().child<Sprite>("floors.floor_" + std::to_string(floor)).setPicture(Pictures::icon("seatBox" + std::to_string(camp), 96));
    camp = camp % SeatHall::kCamps + 1;
  }
  child("tiplabel").setVisible(false);
  after(kReadable, [this] {
    child("tiplabel").setVisible(true);
    _mayClose = true;
  });
  after(kLongest, [this] { close(); });
}

void CampWarGuideMediator::onTouchMaskLayer() {
  // Early taps are ignored until the tip has appeared.
  if (_mayClose) close();
}

// --- prizes

void CampWarRankRewardMediator::enterWithData(const CampWarRankReward& data) {
  const CampWarSeason& season = get<CampWarSystem>().getCurrentCampWarGame().getCampSeason();
  const Value& phase = world().config().getRecordById("GBCPhase", season.phaseId);
  // "total" passes both tests below and so gets the week's table and the honour table, each under
  // its own heading.
  const bool total = data.rewardShowType == "total", dark = phase["Type"].view() == "PEACE";
  const auto say = [this](std::string words) { _rows.push_back({.words = std::move(words)}); };
  if (total || data.rewardShowType == "score") {
    say(text("CampWar_rule32", Value::map({{"phaseName", text(phase["Name"].view())}})));
    if (dark) say(text("CampWar_Info_Ui_Text37"));
    addRanks(phase["GroupPhaseScore"]);
  }
  if (total) say(text("CampWar_rule33"));
  if (data.rewardShowType != "score") {
    say(text("CampWar_rule34"));
    // Before a season is known, the default record supplies the honour ranks.
    const std::string id = season.id.empty() ? "GBSeasonDefault" : season.id;
    addRanks(world().config().getDataByNameIdAndKey("GBCSeason", id, "PlayerHonourRank"));
  }
  auto& list = view().child<TableView>("list");
  constexpr float kWords = 42, kPlace = 84;
  // A row with words is a line of text and is lower; a row without words is a band of ranks with
  // rewards and needs the full height.
  list.setRowLength([this](int row) { return _rows[static_cast<std::size_t>(row - 1)].words.empty() ? kPlace : kWords; });
  list.show(
      _rows.size(), [this](Node& cell, int row) { fill(cell, _rows[static_cast<std::size_t>(row - 1)]); });
}

void CampWarRankRewardMediator::addRanks(const Value& ids) {
  for (const Value& id : ids.items()) {
    const Value& row = world().config().getRecordById("RankReward", id.view());
    // The first id whose record has no Rank ends the table. Rows added before it stay.
    if (!row.has("Rank")) return;
    _rows.push_back({.from = static_cast<int>(row["Rank"].at(0).integer()),
                     .to = static_cast<int>(row["Rank"].at(1).integer()),
                     .reward = row["Reward"].text()});
  }
}

// Both parts of the cell are set for either kind of row, because the same cell may have shown the
// other kind before.
void CampWarRankRewardMediator::fill(Node& cell, const Row& row) {
  cell.child("words").setVisible(!row.words.empty());
  cell.child("place").setVisible(row.words.empty());
  cell.child<Label>("words").setText(row.words);
  // A band from 4 to 10 reads "4–10"; one from 1 to 1 reads just "1".
  cell.child<Label>("place.rank")
      .setText(row.from == row.to ? std::to_string(row.from) : std::to_string(row.from) + "–" + std::to_string(row.to));
  Node& rewards = cell.child("place.rewards");
  // Icons from an earlier fill would otherwise stay beside the new ones.
  rewards.removeChildren();
  if (!row.reward.empty())
    get<IconFactory>().fill(rewards, readFields<Rewards>(world().config().getDataByNameIdAndKey("Reward", row.reward, "Content")),
                            {.size = 62});
}

// --- fights

void CampWarReportMediator::enterWithData() {
  auto& list = view().child<TableView>("main.list");
  list.onTap("btn_watch", [this](int row) { _system.watch(_reports[static_cast<std::size_t>(row - 1)].fight.reportId); });
  // Hidden until an answer has come, so that the list isn't called empty while it is still
  // loading.
  child("main.empty").setVisible(false);
  bindWidget<TabBtnWidget>("tabs", {.btnDatas = {{text("Arena_Mine")}, {text("CampWar_Reports_Camp")}},
                                    .onClickTab = [this](int tab) { showTab(tab); }});
  showTab(1);
}

void CampWarReportMediator::showTab(int tab) {
  _tab = tab;
  _system.requestReports(tab == 2, bind([this, tab](std::vector<CampWarReport> reports) {
                           // The player may have changed tabs while the request was under way. An
                           // answer for the tab he has left is dropped, or it would replace the
                           // list of the tab he now sees.
                           if (tab != _tab) return;
                           // Stored before show(), because the cells and the watch button look up
                           // their fight in _reports by row.
                           _reports = std::move(reports);
                           child("main.empty").setVisible(_reports.empty());
                           view().child<TableView>("main.list").show(_reports.size(), [this](Node& cell, int row) {
                             fill(cell, _reports[static_cast<std::size_t>(row - 1)]);
                           });
                         }));
}

void CampWarReportMediator::fill(Node& cell, const CampWarReport& report) {
  const CampWarGame& game = _system.getCurrentCampWarGame();
  const ArenaReport& fight = report.fight;
  const std::string& own = world().get<Player>().getRid();
  // On the player's own tab this tells whether he was the attacker. On the camp's tab it is always
  // true, so the defender's head is shown there.
  const bool mine = _tab == 1, attacked = mine ? fight.attacker.rid == own : true;
  const ArenaReport::Side& shown = attacked ? fight.defender : fight.attacker;
  const std::string seat = game.getGridNameByPos(game.getHall().placeOf(report.xy));
  get<IconFactory>().showPlayer(cell.child("head"), shown.headImg, shown.headFrame);
  std::string title = fight.attacker.nickname + " – " + fight.defender.nickname;
  // fight.won is the attacker's result. If the player attacked, true means he won the seat's
  // fight; if he defended, the next line turns the same true into "beaten". Fights of the camp
  // keep the title with both names.
  if (mine && attacked) title = text(fight.won ? "CampWar_Won" : "CampWar_Lost", Value::map({{"name", seat}}));
  if (mine && !attacked) title = text(fight.won ? "CampWar_Beaten" : "CampWar_Held", Value::map({{"name", text("CampWar_Yours")}}));
  cell.child<Label>("name").setText(title);
  // The player's own fights name the opponent here; the camp's fights name the seat, since their
  // title holds both players already.
  cell.child<Label>("when").setText((mine ? shown.nickname : seat) + ", " + timeAgo(world(), fight.time));
  cell.child("new").setVisible(fight.isNew);
}

}  // namespace qel
