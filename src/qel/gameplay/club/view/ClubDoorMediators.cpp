/*
 * Runs the club's door from three sides: answering those who have applied, inviting players, and
 * setting the terms of entry. The records live in the lists of ClubSystem; rows look them up by
 * place when they are drawn or tapped, and the screens keep no copies. Requests go through
 * ClubSystem, and their callbacks redraw from the updated lists. The popup for the terms edits its
 * own copy of the condition and hands it over on OK, and the door redraws its terms on the event
 * for that change.
 */
#include "qel/gameplay/club/view/ClubDoorMediators.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/utils/Audio.h"

namespace qel {

// Builds the text in up to two steps. With both a level and a combat power, the level text and a
// comma are passed into the power text as its beginning; with power alone that beginning is "[".
// Club_Text156 must therefore bring its own opening bracket, while the closing one is added at the
// end for either case. A closed door gives an empty string, and zeros in both fields give the text
// for no terms.
std::string clubTermsText(const Actor& screen, const ClubAuditCondition& condition) {
  if (condition.type == ClubAuditType::kClose) return {};
  std::string terms;
  if (condition.level > 0) terms = screen.text("Club_Text156", Value::map({{"level", condition.level}}));
  if (condition.combat > 0)
    terms = screen.text("Club_Text157",
                        Value::map({{"desc", terms.empty() ? "[" : terms + ","},
                                    {"combat", GameStyle::amountText(static_cast<std::int64_t>(condition.combat))}}));
  return terms.empty() ? screen.text("ClubAudit_Text2") : terms + "]";
}

// --- the door

void ClubAuditMediator::enterWithData() {
  auto& rows = view().child<TableView>("main.people.rows");
  // Looks the id up at the moment of the tap, because the list may have changed since the row was
  // drawn. A place without a record gives an empty id.
  const auto rid = [this](int row) {
    const ClubMemberRecord* record = _clubs.getAuditRecordListOj().getRecordByRank(row);
    return record ? record->rid : std::string();
  };
  // Makes a new bound callback for each request instead of sharing one.
  const auto redraw = [this] { return bind([this] { refreshView(); }); };
  rows.onTap("okbtn", [this, rid](int row) { agree(rid(row)); });
  rows.onTap("rejectbtn", [this, rid, redraw](int row) { _clubs.refuseEnterClubApply(rid(row), redraw()); });
  rows.onTap("iconpanel", [this, rid](int row) {
    dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rid(row), .showType = {}, .extraData = {}});
  });
  onTap("main.bottomnode.rejectbtn", [this, redraw] {
    if (!_clubs.getAuditRecordListOj().hasData()) return showTip(text("Club_Text174"));
    // "All" stands in the place of a single id and refuses everybody at once.
    _clubs.refuseEnterClubApply("All", redraw());
  });
  onTap("main.bottomnode.chatbtn", [this] {
    // The wait is checked here although the label shows it too, because the button stays tappable
    // during the countdown.
    if (recruitWait() > 0) return showTip(text("Club_Text165"));
    _clubs.sendRecruitMsg(bind([this] { showRecruitTime(); }));
  });
  onTap("main.bottomnode.setbtn", [this] {
    // The upper limits of the sliders come from the server system first, and the popup opens in
    // the answer.
    _clubs.getClubThresholdMax(bind([this](int level, double combat) {
      popup(kClubAuditLimitTipView, {.level = level,
                                     .combat = combat,
                                     .auditType = static_cast<int>(_clubs.getClubInfoOj().auditCondition.type)});
    }));
  });
  child("main.bottomnode.setbtn").setVisible(_clubs.getClubInfoOj().isProprieter());
  _list = &bindWidget<PagedList>(
      "main.people",
      {.ask =
           [this](int first, int last, PagedList::Came came) {
             // The records themselves don't pass through the list widget. It learns just how many
             // there are, and its fill function reads them from ClubSystem.
             _clubs.requestAuditList(
                 first, last, false, bind([this, came](bool ok) {
                   // A failed request gives no number at all, which keeps it apart from a
                   // successful one that found nobody.
                   came(ok ? std::optional(_clubs.getAuditRecordListOj().getRecordCount()) : std::nullopt);
                 }));
           },
       .fill =
           [this](Node& row, int rank) {
             if (const ClubMemberRecord* record = _clubs.getAuditRecordListOj().getRecordByRank(rank))
               fill(row, *record);
           },
       .fillOwn = {},
       .empty = {},
       .held = _clubs.getAuditRecordListOj().getRecordCount(),
       .most = ClubRecordList::kMaxCount});
  mapEvent(EVT_CLUB_SETCLUBAUDIT_SUCC, &ClubAuditMediator::showCondition);
  // Somebody has knocked, or another helper was at the door.
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, [this](const None&) {
    // Fetches the first page again, since the places of all records may have shifted. The list
    // restarts if anybody is there; otherwise refreshView() hides it.
    _clubs.requestAuditList(1, ClubRecordList::kRequestRankCountPerTime, false, bind([this](bool) {
                              if (const int count = _clubs.getAuditRecordListOj().getRecordCount(); count > 0)
                                _list->restart(count);
                              refreshView();
                            }));
  });
  // Redraws the countdown on the button, which would otherwise stand still between events.
  every(1, [this] { showRecruitTime(); });
}

// Brings everything on the screen in line with the number of records, including the red point,
// which goes out once the last applicant has been answered.
void ClubAuditMediator::refreshView() {
  const int count = _clubs.getAuditRecordListOj().getRecordCount();
  _clubs.setAuditRedPoint(count > 0 ? ClubAuditRedPointState::kYes : ClubAuditRedPointState::kNo);
  child("main.nothaslabel").setVisible(count == 0);
  child("main.people").setVisible(count > 0);
  _list->reload(count);
  showCondition();
  showRecruitTime();
}

void ClubAuditMediator::fill(Node& row, const ClubMemberRecord& record) {
  get<IconFactory>().showPlayer(row.child("iconpanel"), record.headImg, record.headFrame);
  row.child<Label>("clubnamelabel").setText(record.nickname);
  row.child<Label>("clublevellabel").setText(text("Friend_Level", Value::map({{"level", record.level}})));
  row.child<Label>("combatlabel").setText(GameStyle::amountText(static_cast<std::int64_t>(record.combat)));
  row.child<Label>("audittime").setText(_clubs.getTimeStr(world().get<TimeUtil>().now() - record.applyTime));
  // An application made at the very moment of the last query still counts as new.
  row.child("newImg").setVisible(record.applyTime >= _clubs.getAuditRecordListOj().lastQueryApplyTs);
}

void ClubAuditMediator::showCondition() {
  const ClubAuditCondition& door = _clubs.getClubInfoOj().auditCondition;
  // Whatever is neither free nor conditional is shown as closed. The texts stand in the same order
  // as the tabs of the popup for the terms.
  const char* type = door.type == ClubAuditType::kFreeOpen         ? "Club_Text79"
                     : door.type == ClubAuditType::kLimitCondition ? "Club_Text80"
                                                                   : "Club_Text81";
  setRichText("main.bottomnode.condition", "Club_Text155",
              Value::map({{"str1", text(type)}, {"str2", clubTermsText(*this, door)}}));
}

// What is left of the pause between two calls for members. With a pause of 600 and a call made 100
// ago it is 500; zero or less means that the next call may go out.
std::int64_t ClubAuditMediator::recruitWait() const {
  const std::int64_t since = world().get<TimeUtil>().now() - _clubs.getClubInfoOj().recruitTime;
  return world().config().constant("Club_Invite_Cd").integer() - since;
}

void ClubAuditMediator::showRecruitTime() {
  const std::int64_t wait = recruitWait();
  setText("main.bottomnode.chatbtn",
          wait > 0 ? TimeUtil::formatTime("(${MM}:${SS})", static_cast<double>(wait)) : text("Club_Text41"));
}

void ClubAuditMediator::agree(const std::string& rid) {
  // A full club is caught here, before a request is sent. The applicant stays in the list and can
  // be let in later.
  if (_clubs.getClubInfoOj().isFull()) return showTip(text("ClubAudit_Text1"));
  _clubs.agreeEnterClubApply(rid, bind([this] { refreshView(); }));
}

// --- invitations

void ClubInvitationMediator::enterWithData() {
  auto& rows = view().child<TableView>("main.parentTableView");
  const auto rid = [this](int row) {
    const ClubMemberRecord* record = _clubs.getInviteRecordListOj().getRecordByRank(row);
    return record ? record->rid : std::string();
  };
  const auto redraw = [this] { return bind([this] { refreshView(); }); };
  rows.onTap("answer.inviteBtn", [this, rid, redraw](int row) {
    if (hasChair()) _clubs.requestInviteOne(rid(row), redraw());
  });
  rows.onTap("iconpanel", [this, rid](int row) {
    get<Audio>().play("Se_Click_Open_2");
    dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rid(row), .showType = {}, .extraData = {}});
  });
  onTap("main.bottomnode.changeBtn", [this, redraw] { _clubs.requestInviteList(redraw()); });
  onTap("main.bottomnode.allInviteBtn", [this, redraw] {
    if (!hasChair()) return;
    std::vector<std::string> rids;
    // Collects the ids from the whole list, not just from the rows in sight.
    for (const auto& [place, record] : _clubs.getInviteRecordListOj().getList()) rids.push_back(record.rid);
    _clubs.requestInviteAll(rids, redraw());
  });
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, &ClubInvitationMediator::refreshView);
}

// Tells the player himself when the club is full, so callers simply stop on false.
bool ClubInvitationMediator::hasChair() {
  const bool full = _clubs.getClubInfoOj().isFull();
  if (full) showTip(text("ClubInvitation_Full1"));
  return !full;
}

void ClubInvitationMediator::refreshView() {
  const ClubRecordList& list = _clubs.getInviteRecordListOj();
  child("main.noPlayerLab").setVisible(!list.hasData());
  child("main.bottomnode.allInviteBtn").setVisible(list.hasData());
  // Another selection makes sense only if there are more candidates than one selection holds: with
  // a Club_InviteNumber of 10, the button shows from 11 candidates on.
  child("main.bottomnode.changeBtn")
      .setVisible(list.invitationTotalNum > world().config().constant("Club_InviteNumber").integer());
  view()
      .child<TableView>("main.parentTableView")
      .show(
          static_cast<std::size_t>(list.getRecordCount()),
          [this](Node& row, int place) {
            if (const ClubMemberRecord* record = _clubs.getInviteRecordListOj().getRecordByRank(place))
              fill(row, *record);
          },
          true);
}

void ClubInvitationMediator::fill(Node& row, const ClubMemberRecord& record) {
  get<IconFactory>().showPlayer(row.child("iconpanel"), record.headImg, record.headFrame);
  row.child<Label>("playerName").setText(record.nickname);
  row.child("paper").setVisible(record.paper);
  row.child<Label>("playerlevellabel").setText(text("Friend_Level", Value::map({{"level", record.level}})));
  row.child<Label>("vipLevel").setText(record.vip > 0 ? "VIP " + std::to_string(record.vip) : "");
  row.child<Label>("combatlabel").setText(GameStyle::amountText(static_cast<std::int64_t>(record.combat)));
  // A rank of 0 or less means that the player has none.
  row.child<Label>("rankLable")
      .setText(record.rank > 0 ? text("ArenaCurRank_Text", Value::map({{"rank", record.rank}})) : text("Common_None"));
  auto& state = row.child<Label>("stateLable");
  const std::int64_t away = world().get<TimeUtil>().now() - record.lastOnlineTime;
  // A last online time of 0 means that it isn't known. It gets a general text, because the
  // difference to now would be an absurdly long absence.
  state.setText(record.online           ? text("Common_Online")
                : record.lastOnlineTime ? _clubs.getTimeStr(away)
                                        : text("Friend_Away"));
  state.setStyle(Skin::text(record.online ? "small good left" : "small quiet left"));
  // The button and the mark for an invited player exclude each other, so a player can't be invited
  // twice from his row.
  row.child("answer.inviteBtn").setVisible(!record.isInvited);
  row.child("answer.Image_invited").setVisible(record.isInvited);
}

// --- the terms

void ClubAuditLimitTipMediator::enterWithData(const ClubAuditLimit& data) {
  _most = data;
  // This is a working copy. Nothing changes for the club until OK is tapped, and closing the popup
  // otherwise drops it.
  _condition = get<ClubSystem>().getClubInfoOj().auditCondition;
  // The strongest member, who set the measure, may have left.
  _condition.level = std::min(_condition.level, _most.level);
  _condition.combat = std::min(_condition.combat, _most.combat);
  // Links one slider to one field of _condition. The handler may keep a reference to the field
  // because it is a member, not a local variable. If the limit is 80, a slider at 50 percent sets
  // 40; a limit of 0 leaves the slider at 0 instead of dividing by it. The result is cast to the
  // field's own type, so one function serves both level and combat power.
  const auto slider = [this](const char* name, auto& value, double most) {
    auto& track = view().child<Slider>(name);
    track.setPercent(most > 0 ? static_cast<float>(100 * static_cast<double>(value) / most) : 0);
    keep(track.moved().connect([this, &value, most](float percent) {
      value = static_cast<std::decay_t<decltype(value)>>(floorFixed(most * static_cast<double>(percent) / 100));
      refresh();
    }));
  };
  slider("main.terms.level", _condition.level, _most.level);
  slider("main.terms.combat", _condition.combat, _most.combat);
  std::vector<TabItem> types;
  // The order is fixed by ClubAuditType: a tab's number, counted from 1, is cast straight to the
  // enum.
  for (const char* type : {"Club_Text79", "Club_Text80", "Club_Text81"})
    types.push_back({.tabText = text(type), .picture = {}, .lock = {}, .redPointFunc = {}});
  bindWidget<TabBtnWidget>("main.types", {.btnDatas = std::move(types),
                                          .onClickTab =
                                              [this](int tab) {
                                                _condition.type = static_cast<ClubAuditType>(tab);
                                                refresh();
                                              },
                                          .selected = std::clamp(data.auditType, 1, 3)});
  // The popup closes in the callback of the request, not on the tap itself.
  onTap("main.btn_ok", [this] { get<ClubSystem>().setClubThreshold(_condition, bind([this] { close(); })); });
}

void ClubAuditLimitTipMediator::refresh() {
  // A closed door has no use for terms, so the sliders go. Their values stay in _condition and
  // return when another type is chosen.
  child("main.terms").setVisible(_condition.type != ClubAuditType::kClose);
  setText("main.terms.levelNumber", std::to_string(_condition.level));
  setText("main.terms.combatNumber", GameStyle::amountText(static_cast<std::int64_t>(_condition.combat)));
}

}  // namespace qel
