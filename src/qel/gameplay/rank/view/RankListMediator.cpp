/*
 * Runs a full-screen ranking: a podium for ranks 1 to 3, a paged list from rank 4 on, and the
 * player's own row. A derived class hands its rankings to showRankings, which connects the buttons
 * and tabs. Choosing a tab sets _chosen, and key() derives from it which list of the shared rank
 * model is meant. That list is emptied and paged in again; when a page arrives, podium and rows
 * are redrawn from the model. The virtual methods let derived classes change texts and bowing
 * without touching this flow.
 */
#include "qel/gameplay/rank/view/RankListMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/LayoutRules.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "legs/GameConfigs.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/rank/RankRow.h"
#include "qel/gameplay/rank/model/Worship.h"
#include "qel/gameplay/share/api.h"
#include "qel/utils/Audio.h"

namespace qel {

using namespace protocol::rank;

namespace {

// Also the offset between list rows and ranks: row 1 of the list is rank 1 + 3 = 4.
constexpr int kPodiumPlaces = 3;

}  // namespace

// Needs at least one ranking, because ranking() indexes the vector and the clamp below needs an
// upper bound of 1 or more. `selected` counts from 1: with three rankings, 0 becomes 1 and 7
// becomes 3.
void RankListMediator::showRankings(std::string_view title, std::vector<Ranking> rankings, int selected) {
  _rankings = std::move(rankings);
  showTopInfo(*this, title);
  // The record is looked up at the moment of the tap, so the handlers follow the current tab. A
  // place that nobody holds gives null, which showPlayer ignores.
  for (int rank = 1; rank <= kPodiumPlaces; ++rank)
    onTap("main.best.rank_" + std::to_string(rank),
          [this, rank] { showPlayer(_ranks.getRankModel().list(key()).getRecordByRank(rank)); });
  onTap("main.names.name_1.btn_bow", [this] {
    if (const BaseRankRecord* first = _ranks.getRankModel().list(key()).getRecordByRank(1)) bow(*first);
  });
  onTap("main.buttons.btn_poster", [this] {
    const BaseRankRecord* self = _ranks.getRankModel().list(key()).getSelfRecord();
    if (self) get<ShareSystem>().openShareView(ShareId::kCombatRank, {.number = self->getRank()});
  });
  onTap("main.buttons.btn_bow_all", [this] { _ranks.requestOnekeyWorship(bind([this] { showPodium(); })); });
  // A new day brings new bows, and new places.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { showRanking(static_cast<int>(_chosen) + 1); });
  child("main.tabs").setVisible(_rankings.size() > 1);
  view().child<TableView>("main.list.rows").onTap("", [this](int row) {
    showPlayer(_ranks.getRankModel().list(key()).getRecordByRank(row + kPodiumPlaces));
  });
  onTap("main.list.own", [this] { showPlayer(_ranks.getRankModel().list(key()).getSelfRecord()); });

  std::vector<TabItem> tabs;
  // The red point is asked for by type alone, so tabs that differ only in their subId would share
  // it.
  for (const Ranking& one : _rankings)
    tabs.push_back({.tabText = text(one.tab), .picture = {}, .lock = {}, .redPointFunc = [this, type = one.type] {
                      return _ranks.hasRedPointByRankType(type);
                    }});
  bindWidget<TabBtnWidget>("main.tabs", {.btnDatas = std::move(tabs),
                                         .onClickTab = [this](int tab) { showRanking(tab); },
                                         .selected = std::clamp(selected, 1, static_cast<int>(_rankings.size()))});
}

// Asks only for the ranks that are not held yet, up to `last`. With nothing held and last = 23 it
// requests 1 to 23; with those held and last = 43 it requests 24 to 43. If there is nothing to ask
// for, it answers true at once without a request.
void RankListMediator::askRows(int last, std::function<void(bool ok)> came) {
  const RankList& list = _ranks.getRankModel().list(key());
  const int first = list.getRecordCount() + 1;
  // getDataEnough counts only once records are held, so that a list that has just been emptied can
  // still load its first page.
  if (first > last || (first > 1 && !list.getDataEnough())) return came(true);
  if (ranking().subId.empty())
    _ranks.requestRankData(ranking().type, first, last, std::move(came));
  else
    _ranks.requestSubRankData(ranking().type, ranking().subId, first, last, std::move(came));
}

void RankListMediator::showRanking(int tab) {
  // Must change before everything below, since key(), ranking() and valueOf() depend on it. Tabs
  // count from 1, the vector from 0.
  _chosen = static_cast<std::size_t>(tab - 1);
  setText("main.list.value", text(ranking().value));
  // Loads the ranking anew, because places may have changed since the last time.
  _ranks.getRankModel().cleanUpRankDataList({key()});
  // Drawn before any answer has come, so that the leaders of the previous tab do not stay on the
  // podium while the new ranking loads.
  showPodium();
  // The list widget is bound only once. Its callbacks ask key() at each call, so the same widget
  // serves every tab after a restart.
  if (_list) return _list->restart();
  // The list begins below the podium: its first row is the fourth.
  _list = &bindWidget<PagedList>(
      "main.list",
      {.ask =
           [this](int, int last, PagedList::PageLoaded came) {
             // Converts the last row into a rank: row 20 is rank 23. The first page thus brings
             // the podium's records as well.
             askRows(last + kPodiumPlaces, bind([this, came](bool ok) {
                       showPodium();
                       // Counts list rows, not records: 23 records make 20 rows, while 2 records
                       // would make -1 and are raised to 0. A failed request answers nullopt,
                       // which keeps it distinct from an empty list.
                       const int held = _ranks.getRankModel().list(key()).getRecordCount() - kPodiumPlaces;
                       came(ok ? std::optional(std::max(held, 0)) : std::nullopt);
                     }));
           },
       .fill =
           [this](Node& cell, int row) {
             if (const BaseRankRecord* record = _ranks.getRankModel().list(key()).getRecordByRank(row + kPodiumPlaces))
               fillRow(cell.child("row"), *record);
           },
       .fillOwn =
           [this](Node& own) {
             const BaseRankRecord* self = _ranks.getRankModel().list(key()).getSelfRecord();
             if (self) fillRow(own.child("row"), *self);
             return self != nullptr;
           },
       .empty = text("Rank_NobodyElse"),
       .most = _ranks.getMaxArenaRank() - kPodiumPlaces});
}

void RankListMediator::fillRow(Node& row, const BaseRankRecord& record) {
  fillRankRow(*this, row, record, valueOf(record));
  // fillRankRow has already written the record's own subtitle into this label. subtitleOf may be
  // overridden, so its text has to be set afterwards.
  row.child<Label>("club").setText(subtitleOf(record));
  row.child("club").setVisible(!subtitleOf(record).empty());
  showHero(row.child<Label>("hero"), record);
}

// The hero info maps a hero id to an array, of which entry 1 is shown as the level, entry 2 as the
// stars, and entry 3 goes into the lookup of the name. Each member overwrites the label, so the
// last one would remain if there were several.
void RankListMediator::showHero(Label& label, const BaseRankRecord& record) const {
  label.setVisible(!record.getHeroInfo().empty());
  for (const auto& [id, grown] : record.getHeroInfo().members()) {
    const HeroName hero = get<HeroSystem>().getHeroName(id, grown.at(3).asInt());
    label.setText(ranking().subId.empty()
                      ? hero.name
                      : text("Rank_Hero", Value::map({{"level", grown.at(1)}, {"star", grown.at(2)}})));
    GameStyle::setQualityText(label, hero.colorIndex);
  }
}

std::string RankListMediator::subtitleOf(const BaseRankRecord& record) const { return record.getSubtitle(); }

std::string RankListMediator::clubOf(const BaseRankRecord& record) const {
  return record.getSubtitle().empty() ? text("Rank_Text3") : record.getSubtitle();
}

std::string RankListMediator::valueOf(const BaseRankRecord& record) const {
  const std::string& heroId = ranking().subId;
  double value = record.getScore();
  const Hero* own = heroId.empty() ? nullptr : world().get<HeroList>().getHeroById(heroId);
  // A record without a rank shows the current combat of the player's own hero instead of the
  // score, provided that the ranking has a hero as its subId and the player owns that hero.
  if (record.getRank() <= 0 && own) value = own->getCombat();
  return GameStyle::amountText(static_cast<std::int64_t>(value));
}

// Rebuilds podium and buttons completely from the model, so it can be called at any time: after a
// change of tab, a new page or a bow.
void RankListMediator::showPodium() {
  const RankList& list = _ranks.getRankModel().list(key());
  for (int rank = 1; rank <= kPodiumPlaces; ++rank) {
    const BaseRankRecord* record = list.getRecordByRank(rank);
    const std::string number = std::to_string(rank);
    Node& place = child("main.best.rank_" + number + ".figure");
    // Removed before the check for a record, so that a place which has become vacant loses its old
    // figure too.
    place.removeChildren();
    Node& name = child("main.names.name_" + number);
    for (const char* part : {"value", "change", "hero"}) name.child(part).setVisible(record != nullptr);
    if (!record) {
      name.child<Label>("name").setText(text("Rank_Free"));
      continue;
    }
    const std::string& avatar = record->getAvatarId();
    auto figure = std::make_unique<Figure>(avatar.empty() ? "H001" : avatar, rank == 1 ? 0.99f : 0.93f);
    figure->play(rank < 3 ? "win" : "stand");
    if (rank == 3) figure->setScale({-1, 1});
    place.add(std::move(figure));
    name.child<Label>("name").setText(record->getTitle());
    // Names of clubs are longer, and have room for a second line, since no hero stands below them.
    auto rules = std::make_shared<LayoutRules>(*name.child("name").layoutRules());
    rules->lines = record->getClubIcon().empty() ? 1 : 2;
    name.child("name").setLayoutRules(std::move(rules));
    name.child<Label>("value").setText(valueOf(*record));
    showRankChange(name.child<Label>("change"), record->getChangeNum());
    showHero(name.child<Label>("hero"), *record);
  }
  const BaseRankRecord* first = list.getRecordByRank(1);
  setText("main.best.rank_1.club", first ? clubOf(*first) : "");
  // Without a leader this is 0, which hides the line about the days.
  const int days = first ? first->getRetainsDay() : 0;
  child("main.best.rank_1.days").setVisible(days > 0);
  setText("main.best.rank_1.days", text("Rank_Days", Value::map({{"num", days}})));
  // The local variable hides the method of the same name, hence the explicit this->.
  const bool mayBow = first && first->getRid() != world().get<Player>().getRid() && this->mayBow(*first);
  child("main.names.name_1.btn_bow").setVisible(mayBow);
  // Grey only marks that no bow is left; the refusal itself is the tip in bow().
  child("main.names.name_1.btn_bow").setGray(mayBow && !hasBows());
  const int bows = _ranks.bowsLeft();
  // Stays hidden on screens with a single ranking, and also when just one bow is left.
  child("main.buttons.btn_bow_all").setVisible(_rankings.size() > 1 && bows > 1);
  const BaseRankRecord* self = list.getSelfRecord();
  child("main.buttons.btn_poster")
      .setVisible(ranking().type == kCombat && self && self->getRank() > 0 &&
                  !world().get<GameConfigs>().has("closeRankShareButton") &&
                  get<ShareSystem>().isOffered(ShareId::kCombatRank));
  setText("main.buttons.btn_bow_all", text("Rank_BowAll", Value::map({{"num", bows}})));
}

void RankListMediator::showPlayer(const BaseRankRecord* record) {
  if (!record) return;
  get<Audio>().play("Se_Click_Open_2");
  dispatch(EVT_SHOW_PLAYER_INFO, {.rid = record->getRid(), .showType = ranking().infoType, .extraData = {}});
}

bool RankListMediator::mayBow(const BaseRankRecord&) const { return Worship::isWorshipped(key()); }

bool RankListMediator::hasBows() const { return _ranks.getRankModel().list(key()).getLeaveWorshipNum() > 0; }

void RankListMediator::bow(const BaseRankRecord& first) {
  // Checked again at the tap, so that no request is sent without a bow left.
  if (!hasBows()) return showTip(text("Rank_BowedToday"));
  const auto done = bind([this] { showPodium(); });
  if (ranking().subId.empty())
    _ranks.requestWorship(ranking().type, first.getRid(), done);
  else
    _ranks.requestSubWorship(ranking().type, ranking().subId, first.getRid(), done);
}

}  // namespace qel
