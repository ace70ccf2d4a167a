/*
 * Lists the club's applicants page by page and lets the player accept or refuse them, call for
 * members in the chat and open the conditions for joining. The records stay in the club system:
 * the paged list requests a range of ranks there, and rows are then filled by looking up the
 * record of a rank. After an answer to an applicant the view is redrawn through refreshView, which
 * reads the number of records anew. The list must be bound before refreshView runs, because that
 * reloads it through _list.
 */
#include "qel/gameplay/club/view/ClubAuditMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"

namespace qel {

namespace {

/// Lists a club's conditions for joining, such as "[ Level 30, power 5000]", or says that there are none.
std::string termsText(const Actor& screen, const ClubAuditCondition& condition) {
  // A closed club gets an empty text, so that it is not described as a club without conditions.
  if (condition.type == ClubAuditType::kClose) return {};
  std::string terms;
  if (condition.level > 0) terms = screen.text("Club_Text156", Value::map({{"level", condition.level}}));
  // The text so far is passed in as "desc". With a level of 30 that is the level text and a comma,
  // without a level it is just "[". The closing bracket is added once, at the end.
  if (condition.combat > 0)
    terms = screen.text("Club_Text157",
                        Value::map({{"desc", terms.empty() ? "[" : terms + ","},
                                    {"combat", GameStyle::amountText(static_cast<std::int64_t>(condition.combat))}}));
  return terms.empty() ? screen.text("ClubAudit_Text2") : terms + "]";
}

}  // namespace

void ClubAuditMediator::enterWithData() {
  auto& rows = view().child<TableView>("main.people.rows");
  // Ties a button in the rows to an action on an applicant. The row number is looked up at the
  // moment of the tap, since the records may have changed after the row was drawn. If there is no
  // record for it, nothing happens.
  const auto onTapRow = [&](const char* path, std::function<void(const std::string& rid)> act) {
    rows.onTap(path, [this, act = std::move(act)](int row) {
      if (const ClubMemberRecord* record = _clubs.getAuditRecordListOj().getRecordByRank(row)) act(record->rid);
    });
  };
  onTapRow("okbtn", [this](const std::string& rid) { agree(rid); });
  onTapRow("rejectbtn", [this](const std::string& rid) { refuse(rid); });
  onTapRow("iconpanel", [this](const std::string& rid) {
    dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rid, .showType = {}, .extraData = {}});
  });
  onTap("main.bottomnode.rejectbtn", [this] {
    // With nobody to refuse, a tip is shown and no request is sent.
    if (!_clubs.getAuditRecordListOj().hasData()) return showTip(text("Club_Text174"));
    refuse("All");
  });
  onTap("main.bottomnode.chatbtn", [this] {
    // The wait is worked out again at the tap and does not rely on the label, which is redrawn
    // once a second.
    if (recruitWait() > 0) return showTip(text("Club_Text165"));
    _clubs.sendRecruitMsg(bind([this] {
      showTip(text("Club_Called"));
      showRecruitTime();
    }));
  });
  onTap("main.bottomnode.setbtn", [this] {
    // The popup needs the level and power from this answer as its data, so it opens when they have
    // come and not at the tap.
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
           [this](int first, int last, PagedList::PageLoaded came) {
             _clubs.requestAuditList(
                 first, last, Service::Waiting::Hidden, bind([this, came](bool ok) {
                   // A failed request reports no count, which the list can tell apart from a count
                   // of 0.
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
  // New conditions change one line of text, so the rows are left alone.
  mapEvent(EVT_CLUB_SETCLUBAUDIT_SUCC, &ClubAuditMediator::showCondition);
  mapEvent(EVT_CLUBAUDIT_REFRESH_SUCC, &ClubAuditMediator::refreshView);
  // Somebody has applied, or another member has answered an applicant.
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, [this](const None&) {
    // The player may have lost his position while the list was open.
    if (!_clubs.getClubInfoOj().mayAnswerApplicants()) return;
    _clubs.requestAuditList(1, ClubRecordList::kRequestRankCountPerTime, Service::Waiting::Hidden, bind([this](bool) {
                              // The list restarts when there are applicants. With none,
                              // refreshView hides it instead. The result of the request is
                              // ignored, so the view is redrawn after a failure too.
                              if (const int count = _clubs.getAuditRecordListOj().getRecordCount(); count > 0)
                                _list->restart(count);
                              refreshView();
                            }));
  });
  every(1, [this] { showRecruitTime(); });
}

// Brings the whole view in line with the records held now. It sends no request itself.
void ClubAuditMediator::refreshView() {
  const int count = _clubs.getAuditRecordListOj().getRecordCount();
  // The button that calls for members is highlighted only while the club has no applicants.
  view().child<Button>("main.bottomnode.chatbtn").setStyle(count > 0 ? Button::Style::Quiet : Button::Style::Main);
  child("main.nothaslabel").setVisible(count == 0);
  child("main.people").setVisible(count > 0);
  _list->reload(count);
  showCondition();
  showRecruitTime();
}

void ClubAuditMediator::fill(Node& row, const ClubMemberRecord& record) {
  view().child<TableView>("main.people.rows").identify(row, record.rid);
  get<IconFactory>().showPlayer(row.child("iconpanel"), record.headImg, record.headFrame);
  row.child<Label>("clubnamelabel").setText(record.nickname);
  row.child<Label>("clublevellabel").setText(text("Friend_Level", Value::map({{"level", record.level}})));
  row.child<Label>("combatlabel").setText(GameStyle::amountText(static_cast<std::int64_t>(record.combat)));
  row.child<Label>("audittime").setText(_clubs.getTimeStr(world().get<TimeUtil>().now() - record.applyTime));
  // An application made in the very second of the last query still counts as new.
  row.child("newImg").setVisible(record.applyTime >= _clubs.getAuditRecordListOj().lastQueryApplyTs);
}

void ClubAuditMediator::showCondition() {
  const ClubAuditCondition& conditions = _clubs.getClubInfoOj().auditCondition;
  // Types other than the first two, such as kClose, fall through to the last text.
  const char* type = conditions.type == ClubAuditType::kFreeOpen         ? "Club_Text79"
                     : conditions.type == ClubAuditType::kLimitCondition ? "Club_Text80"
                                                                         : "Club_Text81";
  setRichText("main.bottomnode.condition", "Club_Text155",
              Value::map({{"str1", text(type)}, {"str2", termsText(*this, conditions)}}));
}

// Subtracts the time since the last call from the configured pause. With a pause of 300 seconds
// and a call 100 seconds ago, 200 are left; after 400 seconds the result is -100.
std::int64_t ClubAuditMediator::recruitWait() const {
  const std::int64_t since = world().get<TimeUtil>().now() - _clubs.getClubInfoOj().recruitTime;
  return world().config().constant("Club_Invite_Cd").integer() - since;
}

void ClubAuditMediator::showRecruitTime() {
  const std::int64_t wait = recruitWait();
  setText("main.bottomnode.chatbtn",
          wait > 0 ? TimeUtil::formatTime("(${MM}:${SS})", static_cast<double>(wait)) : text("Club_Text41"));
}

// A full club is noticed before the request, and the player gets a tip. Otherwise the view is
// redrawn once the request has succeeded.
void ClubAuditMediator::agree(const std::string& rid) {
  if (_clubs.getClubInfoOj().isFull()) return showTip(text("ClubAudit_Text1"));
  _clubs.agreeEnterClubApply(rid, bind([this] { refreshView(); }));
}

void ClubAuditMediator::refuse(const std::string& rid) {
  _clubs.refuseEnterClubApply(rid, bind([this] { refreshView(); }));
}

}  // namespace qel
