#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/playerinfo.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/Then.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/ClubBossRules.h"
#include "qel/gameplay/club/service/ClubService.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/launch/api.h"

namespace qel {

using namespace protocol::club;

ClubSystem::ClubSystem(Client& client) : Actor(client), _club(world().get<PlayerClub>()) {
  mapEvent(EVT_ENTER_GAME, [this](const auto&) {
    _known = getClubInfoOj().clubId;
    if (SystemKeeper(world()).isUnlock("Club_System")) requestClubSimpleInfo();
  });
  auto& service = get<ClubService>();
  service.listen(kPushClubChange, [this](const Value& push) {
    const bool entered = push.has("club") && getClubInfoOj().clubId != _known;
    if (!getHasJoinClub() && !_known.empty()) showTip(text("Club_ShownOut"));
    take(push);
    if (entered) dispatch(EVT_CLUBAGREEENTER_SUCC);
    if (getHasJoinClub() && !entered) requestClubSimpleInfo();  // somebody has changed it
    dispatch(EVT_CLUB_REFRESHCLUBINFO_SUCC);
  });
  service.listen(kPushPlayerChange, [this](const Value&) { requestClubSimpleInfo(); });
  service.listen(kPushPositionChange, [this](const Value&) {
    requestClubSimpleInfo();
    dispatch(EVT_CLUB_PUSHPOSITIONCHANGE_SUCC);
  });
  service.listen(kPushRedPoint, [this](const Value& push) {
    if (push["apply"].present()) setAuditRedPoint(ClubAuditRedPointState::kYes);
    dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
  });
  service.listen(kPushTrainChange, [this](const Value&) { dispatch(EVT_CLUB_TRAINCHANGE); });
  service.listen(kPushRecommend, [this](const Value& push) { onInvited(push["club"]); });
}

// --- what screens read

std::string ClubSystem::getTimeStr(std::int64_t seconds) const {
  return timeAgo(world(), world().get<TimeUtil>().now() - seconds);
}

std::string ClubSystem::getPositionName(ClubPosition position) const {
  return text(position == ClubPosition::kProprieter ? "Club_Leader"
              : position == ClubPosition::kElite    ? "Club_Helper"
                                                    : "Club_Member");
}

std::string ClubSystem::getNamesStr(const std::vector<std::string>& names) const {
  constexpr std::size_t kMost = 3;
  std::string shown;
  for (std::size_t i = 0; i < std::min(names.size(), kMost); ++i) shown += (i ? ", " : "") + names[i];
  if (names.size() <= kMost) return shown;
  return text("Club_NamesMore", Value::map({{"names", shown}, {"num", names.size() - kMost}}));
}

bool ClubSystem::hasGiant() const { return getHasJoinClub() && getLevel() >= ClubBossRules(world()).getOpenLevel(); }

int ClubSystem::getMailLimitCount() const {
  return static_cast<int>(world().config().constant("Club_MailTimes").integer());
}

std::int64_t ClubSystem::getFoundingPrice() const {
  return getClubInfoOj().joinedClubCount == 0 ? 0 : world().config().constant("Club_CreateCost").integer();
}

ClubTechPoint* ClubSystem::getTechPoint(std::string_view techId, std::string_view pointId) const {
  const ClubTechnology* tech = _club.getTechnology().getTechById(techId);
  return tech ? tech->getPointById(pointId) : nullptr;
}

bool ClubSystem::hasApplicants() const {
  return getClubInfoOj().mayOpenDoor() && getClubInfoOj().auditRedPoint == ClubAuditRedPointState::kYes;
}

void ClubSystem::setAuditRedPoint(ClubAuditRedPointState state) {
  if (std::exchange(getClubInfoOj().auditRedPoint, state) != state) dispatch(EVT_REDPOINT_REFRESH);
}

// --- requests

void ClubSystem::send(int opcode, Value params, Told done, Service::Waiting waiting, Done refused) {
  const auto answered = bind([this, done = std::move(done), refused](const Value& answer) {
    if (!Service::succeeded(answer)) return refused ? refused() : void();
    take(answer["data"]);
    if (done) done(answer["data"]);
  });
  get<ClubService>().request(opcode, std::move(params), answered, refused ? Service::Failed(bind(refused)) : nullptr,
                             waiting);
}

void ClubSystem::ask(int opcode, Value params, Told done, Done refused) {
  send(opcode, std::move(params), std::move(done), Service::Waiting::Shown, std::move(refused));
}

void ClubSystem::askQuietly(int opcode, Value params, Told done) {
  send(opcode, std::move(params), std::move(done), Service::Waiting::Hidden);
}

void ClubSystem::take(const Value& data) {
  const Value& club = data["club"];
  ClubInfo& info = getClubInfoOj();
  if (club["clubId"].text() == info.clubId) {
    _club.synchronize(club);
    if (club.has("applyCount"))
      setAuditRedPoint(club["applyCount"].integer() > 0 ? ClubAuditRedPointState::kYes : ClubAuditRedPointState::kNo);
  }
  if (std::exchange(_known, info.clubId) == info.clubId) return;
  for (ClubRecordList* list : {&_members, &_audit, &_invite}) list->cleanUp();
  if (getHasJoinClub()) dispatch(EVT_CLUB_ENTER_SUCC);
  dispatch(EVT_REDPOINT_REFRESH);
}

namespace {
Value ranks(int first, int last) { return Value::map({{"start", first}, {"end", last}}); }
Value role(const std::string& rid) { return Value::map({{"rid", rid}}); }
}  // namespace

void ClubSystem::requestClubInfo(Done done) { send(kClubInfo, Value::map(), then(std::move(done))); }

void ClubSystem::requestClubSimpleInfo() {
  send(
      kClubSimpleInfo, Value::map(), [this](const Value&) { dispatch(EVT_CLUB_PUSHREDPOINT_SUCC); },
      Service::Waiting::Hidden);
}

void ClubSystem::requestMemberList(int first, int last, std::function<void(bool)> done) {
  send(
      kMemberList, ranks(first, last),
      [this, first, done](const Value& data) {
        if (first == 1) _members.cleanUp();
        _members.synchronize(data, world().get<TimeUtil>().now());
        done(true);
      },
      Service::Waiting::Hidden, [done] { done(false); });
}

void ClubSystem::requestAuditList(int first, int last, Service::Waiting waiting, std::function<void(bool)> done) {
  send(
      kAuditList, ranks(first, last),
      [this, first, waiting, done](const Value& data) {
        // The marks of who is new stay while somebody looks at the list.
        const bool comes = waiting == Service::Waiting::Shown;
        const std::int64_t before = comes ? _audit.getLastSyncTime() : _audit.lastQueryApplyTs;
        if (first == 1) _audit.cleanUp(), _audit.lastQueryApplyTs = before ? before : -1;
        _audit.synchronize(data, world().get<TimeUtil>().now());
        dispatch(EVT_CLUBAUDIT_REFRESH_SUCC);
        done(true);
      },
      waiting, [done] { done(false); });
}

void ClubSystem::agreeEnterClubApply(const std::string& rid, Done done) {
  send(kAgreeApply, role(rid), [this, rid, done](const Value& data) {
    if (data.has("gone")) showTip(text("Club_ApplicantGone"));
    _audit.removeByRid(rid);
    done();
  });
}

void ClubSystem::refuseEnterClubApply(const std::string& rid, Done done) {
  send(kRefuseApply, role(rid), [this, rid, done](const Value&) {
    if (rid == "All")
      _audit.cleanUp();
    else
      _audit.removeByRid(rid);
    done();
  });
}

void ClubSystem::getClubThresholdMax(std::function<void(int, double)> done) {
  send(kThresholdMax, Value::map(),
       [done](const Value& data) { done(static_cast<int>(data["level"].integer()), data["combat"].number()); });
}

void ClubSystem::setClubThreshold(const ClubAuditCondition& condition, Done done) {
  send(kSetThreshold, writeFields(condition), [this, done](const Value&) {
    dispatch(EVT_CLUB_SETCLUBAUDIT_SUCC);
    done();
  });
}

void ClubSystem::sendRecruitMsg(Done done) {
  send(kSendRecruit, Value::map(), [this, done](const Value& data) {
    getClubInfoOj().recruitTime = data["recruitTime"].integer();
    done();
  });
}

void ClubSystem::requestInviteList(Done done) {
  send(kInviteList, Value::map(), [this, done](const Value& data) {
    _invite.cleanUp();
    _invite.synchronize(data, world().get<TimeUtil>().now());
    done();
  });
}

void ClubSystem::requestInviteOne(const std::string& rid, Done done) {
  send(kInviteOne, role(rid), [this, rid, done](const Value&) {
    _invite.markInvited(rid);
    if (done) done();
  });
}

void ClubSystem::requestInviteAll(const std::vector<std::string>& rids, Done done) {
  send(kInviteAll, Value::map({{"rids", writeFields(rids)}}), [this, rids, done](const Value&) {
    for (const std::string& rid : rids) _invite.markInvited(rid);
    done();
  });
}

void ClubSystem::requestModifiAnnouncement(const std::string& text, Done done) {
  send(kModifyAnnounce, Value::map({{"text", text}}), then(std::move(done)));
}

void ClubSystem::sendClubMail(const std::string& title, const std::string& text, Done done) {
  send(kSendMail, Value::map({{"title", title}, {"text", text}}), then(std::move(done)));
}

void ClubSystem::requestClubDonate(const std::string& techId, const std::string& pointId, const ClubDonation& donation,
                                   int times) {
  send(kDonate, Value::map({{"techId", techId}, {"pointId", pointId}, {"donation", donation.id}, {"times", times}}),
       [this](const Value& data) {
         dispatch(EVT_CLUBDONATE_SUCC, {data["exp"].integer(), data["full"].present()});
         dispatch(EVT_REDPOINT_REFRESH);
       });
}

void ClubSystem::showMember(ClubMemberRecord record) {
  const std::string rid = record.rid;
  get<ClubService>().request(
      protocol::playerinfo::kPlayerInfo, Value::map({{"rid", rid}, {"showType", "common"}}),
      bind([this, record = std::move(record)](const Value& answer) mutable {
        if (!Service::succeeded(answer)) return;
        record.heroes = Value::list();
        for (const Value& hero : answer["data"]["team"].items())
          record.heroes.push(Value::list({hero["id"], hero["level"], hero["star"], hero["quality"]}));
        popup(kClubMemberInfoTipView, std::move(record));
      }));
}

/// Asks at once where nothing is disturbed; the line in the chat leads there later, too.
void ClubSystem::onInvited(const Value& club) {
  if (getHasJoinClub()) return;
  if (!mayInterrupt(client())) return showTip(text("Club_Invited", Value::map({{"club", club["name"]}})));
  const Value id = Value::map({{"clubId", club["clubId"]}});
  popup(kAlertView,
        {.content = text("Club_Invited", Value::map({{"club", club["name"]}})),
         .okText = text("Club_InvitedYes"),
         .cancelText = text("Club_InvitedNo"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, id](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK)
            ask(kAgreeInvite, id, [this](const Value&) { push(kClubView); });
          else if (answer.response == AlertResponse::kCancel)
            ask(kDenyInvite, id);
        });
}

}  // namespace qel
