/*
 * Keeps the player's club in step with the server and carries out the requests of the club's
 * screens. Club data from pushes and from answers handled by send() goes to take(), which merges
 * it and, when the club id differs from _announcedClub, clears the old club's lists and announces
 * the new club. Several pushes only say that something changed, so their handlers fetch the
 * details with requestClubSimpleInfo(). Screens learn of the results through events or the
 * callbacks they pass in.
 */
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
    // The club that the player has at login counts as already announced. Otherwise the next take()
    // would see a change of club and dispatch EVT_CLUB_ENTER_SUCC for it.
    _announcedClub = getClubInfoOj().clubId;
    if (SystemKeeper(world()).isUnlock("Club_System")) requestClubSimpleInfo();
  });
  auto& service = get<ClubService>();
  service.onPush(kPushClubChange, [this](const ClubNow& now) {
    // This must be worked out before take(), which sets _announcedClub to the current id. With "A"
    // announced and "B" as the current id, entered is true here, but after take() both would be
    // "B".
    const bool entered = now.club && getClubInfoOj().clubId != _announcedClub;
    // No club now but an announced one before means that the player is out of his club. This check
    // also depends on the old id, so it has to stay above take().
    if (!getHasJoinClub() && !_announcedClub.empty()) showTip(text("Club_ShownOut"));
    take(now.club ? now.club->value : Value());
    // News of the club that the player was already in ends here, so the refresh event at the end
    // goes out only for a new club or a push without a club.
    if (now.club && !entered) return dispatch(EVT_CLUB_GROWTH);
    if (entered) dispatch(EVT_CLUBAGREEENTER_SUCC);
    // The server sends no club when its name, notice or conditions have changed, so they are asked for.
    if (getHasJoinClub() && !entered) requestClubSimpleInfo();
    dispatch(EVT_CLUB_REFRESHCLUBINFO_SUCC);
  });
  // The content of the push isn't used. It only prompts a request for the current state.
  service.onPush(kPushPlayerChange, [this](const MembersChange&) { requestClubSimpleInfo(); });
  service.onPush(kPushPositionChange, [this](const Positions&) {
    requestClubSimpleInfo();
    dispatch(EVT_CLUB_PUSHPOSITIONCHANGE_SUCC);
  });
  service.onPush(kPushRedPoint, [this](const NewApplication& door) {
    // A push can set the mark but not clear it. Clearing is left to take() when applyCount is 0,
    // and to requestAuditList() when the list holds no new applicants.
    if (door.apply) setAuditRedPoint(ClubAuditRedPointState::kYes);
    dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
  });
  service.onPush(kPushTrainChange, [this](const Nothing&) { dispatch(EVT_CLUB_TRAINCHANGE); });
  service.onPush(kPushRecommend, [this](const ClubNow& invitation) {
    if (invitation.club) onInvited(invitation.club->read());
  });
}

// --- what screens read

std::string ClubSystem::getTimeStr(std::int64_t seconds) const {
  // The argument is a point in time, not a duration: with 940 and a clock at 1000, timeAgo() gets
  // 60.
  return timeAgo(world(), world().get<TimeUtil>().now() - seconds);
}

std::string ClubSystem::getPositionName(ClubPosition position) const {
  return text(position == ClubPosition::kProprieter ? "Club_Leader"
              : position == ClubPosition::kElite    ? "Club_Helper"
                                                    : "Club_Member");
}

std::string ClubSystem::getNamesStr(const std::vector<std::string>& names, std::size_t most) const {
  std::string shown;
  // With the names A, B and C and most at 2, shown becomes "A, B", and the text below reports 1
  // more. If all names fit, the plain list is returned.
  for (std::size_t i = 0; i < std::min(names.size(), most); ++i) shown += (i ? ", " : "") + names[i];
  if (names.size() <= most) return shown;
  return text("Club_NamesMore", Value::map({{"names", shown}, {"num", names.size() - most}}));
}

bool ClubSystem::hasClubBoss() const { return getHasJoinClub() && getLevel() >= ClubBossRules(world()).getOpenLevel(); }

int ClubSystem::getMailLimitCount() const { return world().config().constant("Club_MailTimes").asInt(); }

std::int64_t ClubSystem::getFoundingPrice() const {
  // Founding is free for a player who has never joined a club, since his joinedClubCount is 0.
  return getClubInfoOj().joinedClubCount == 0 ? 0 : world().config().constant("Club_CreateCost").integer();
}

ClubTechPoint* ClubSystem::getTechPoint(std::string_view techId, std::string_view pointId) const {
  const ClubTechnology* tech = _club.getTechnology().getTechById(techId);
  // Gives null for an unknown technology as well as for an unknown point, so callers must check
  // the result.
  return tech ? tech->getPointById(pointId) : nullptr;
}

bool ClubSystem::hasApplicants() const {
  // The mark alone isn't enough: a member who may not answer applicants doesn't get to see it.
  return getClubInfoOj().mayAnswerApplicants() && getClubInfoOj().auditRedPoint == ClubAuditRedPointState::kYes;
}

void ClubSystem::setAuditRedPoint(ClubAuditRedPointState state) {
  // std::exchange stores the new state and returns the old one, so the event goes out only on a
  // real change. Setting kYes twice refreshes the red points once.
  if (std::exchange(getClubInfoOj().auditRedPoint, state) != state) dispatch(EVT_REDPOINT_REFRESH);
}

void ClubSystem::setHasDailyGift(bool whistles) {
  if (std::exchange(_hasDailyGift, whistles) != whistles) dispatch(EVT_REDPOINT_REFRESH);
}

// --- requests

void ClubSystem::send(int opcode, Value params, std::function<void(const Value&)> done, Service::Waiting waiting,
                      Done refused) {
  // A screen of a club that the player has just left may still send requests in the background. The server would refuse
  // them.
  if (waiting == Service::Waiting::Hidden && !getHasJoinClub()) return refused ? refused() : void();
  // take() runs before done, so the callback already finds the answer's club data in the model.
  // done is called unchecked and must be set, while refused may be empty. A refusal inside the
  // answer and a failed request both end in refused.
  const auto answered = bind([this, done = std::move(done), refused](const Value& answer) {
    if (!Service::succeeded(answer)) return refused ? refused() : void();
    take(answer["data"]["club"]);
    done(answer["data"]);
  });
  get<ClubService>().send(opcode, std::move(params), answered, refused ? Service::Failed(bind(refused)) : nullptr,
                          waiting);
}

void ClubSystem::take(const Value& club) {
  ClubInfo& info = getClubInfoOj();
  // Data of a club other than the player's current one isn't merged, for instance when an answer
  // arrives after he has changed clubs.
  if (club["clubId"].text() == info.clubId) {
    _club.synchronize(club);
    // Without applyCount the mark stays as it is. A count of 0 clears it and a count of 3 sets it.
    if (club.has("applyCount"))
      setAuditRedPoint(club["applyCount"].integer() > 0 ? ClubAuditRedPointState::kYes : ClubAuditRedPointState::kNo);
  }
  // The id is stored and compared in one step, so each change is announced once. Going from "A" to
  // "B" clears the lists and dispatches EVT_CLUB_ENTER_SUCC, while going from "A" to no club
  // clears them and only refreshes the red points.
  if (std::exchange(_announcedClub, info.clubId) == info.clubId) return;
  for (ClubRecordList* list : {&_members, &_audit, &_invite}) list->cleanUp();
  if (getHasJoinClub()) dispatch(EVT_CLUB_ENTER_SUCC);
  dispatch(EVT_REDPOINT_REFRESH);
}

void ClubSystem::requestClubInfo(Done done) { ask(kClubInfo, {}, then(std::move(done))); }

void ClubSystem::requestClubSimpleInfo() {
  askQuietly(kClubSimpleInfo, {}, [this](const Clubhouse& house) {
    // An answer without today's data counts as no gift.
    setHasDailyGift(house.today && house.today->kettle);
    dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
  });
}

void ClubSystem::requestMemberList(int first, int last, std::function<void(bool)> done) {
  const auto take = [this, first, done](const Rows& rows) {
    // Rows count from 1, so a request from 1 starts the list afresh. A later page, such as 21 to
    // 40, is added to the rows already there.
    if (first == 1) _members.cleanUp();
    _members.synchronize(rows, world().get<TimeUtil>().now());
    done(true);
  };
  ask(
      kMemberList, {.start = first, .end = last}, take, [done] { done(false); }, Service::Waiting::Hidden);
}

void ClubSystem::requestAuditList(int first, int last, Service::Waiting waiting, std::function<void(bool)> done) {
  const auto take = [this, first, waiting, done](const Rows& rows) {
    // Applicants stay marked as new while the player has the list open.
    const bool comes = waiting == Service::Waiting::Shown;
    // A visible request comes from the player opening the list, so applicants are measured against
    // the time of the last sync. A background request keeps the time used before. The value is
    // read ahead of cleanUp(), so clearing the list can't affect it.
    const std::int64_t before = comes ? _audit.getLastSyncTime() : _audit.lastQueryApplyTs;
    if (first == 1) {
      _audit.cleanUp();
      // A time of 0 means there was no earlier one, and -1 is stored in its place.
      _audit.lastQueryApplyTs = before ? before : -1;
    }
    _audit.synchronize(rows, world().get<TimeUtil>().now());
    // The count is read after synchronize(), so the mark matches the rows just received.
    setAuditRedPoint(_audit.hasApplyCount > 0 ? ClubAuditRedPointState::kYes : ClubAuditRedPointState::kNo);
    dispatch(EVT_CLUBAUDIT_REFRESH_SUCC);
    done(true);
  };
  ask(
      kAuditList, {.start = first, .end = last}, take, [done] { done(false); }, waiting);
}

void ClubSystem::agreeEnterClubApply(const std::string& rid, Done done) {
  ask(kAgreeApply, {.rid = rid}, [this, rid, done](const AcceptedApplicant& now) {
    // An applicant who is gone leads to a tip, but he is removed from the list and done() runs
    // just as after an acceptance.
    if (now.gone) showTip(text("Club_ApplicantGone"));
    _audit.removeByRid(rid);
    done();
  });
}

void ClubSystem::refuseEnterClubApply(const std::string& rid, Done done) {
  ask(kRefuseApply, {.rid = rid}, [this, rid, done](const ClubNow&) {
    // "All" stands in for a player's id and refuses every applicant, so the whole list is emptied.
    if (rid == "All")
      _audit.cleanUp();
    else
      _audit.removeByRid(rid);
    done();
  });
}

void ClubSystem::getClubThresholdMax(std::function<void(int, double)> done) {
  // A limit missing from the answer is passed on as 0.
  ask(kThresholdMax, {}, [done](const JoinTerms& most) { done(most.level.value_or(0), most.combat.value_or(0)); });
}

void ClubSystem::setClubThreshold(const ClubAuditCondition& condition, Done done) {
  const JoinTerms terms{static_cast<int>(condition.type), condition.level, condition.combat};
  ask(kSetThreshold, terms, [this, done](const ClubNow&) {
    dispatch(EVT_CLUB_SETCLUBAUDIT_SUCC);
    done();
  });
}

void ClubSystem::sendRecruitMsg(Done done) {
  ask(kSendRecruit, {}, [this, done](const RecruitSent& called) {
    // The time comes from the server's answer, not from the local clock.
    getClubInfoOj().recruitTime = called.recruitTime;
    done();
  });
}

void ClubSystem::requestInviteList(Done done, bool others) {
  ask(kInviteList, {.others = others}, [this, done](const Rows& rows) {
    // The answer replaces the whole list. Unlike the member and applicant lists, this one has no
    // pages.
    _invite.cleanUp();
    _invite.synchronize(rows, world().get<TimeUtil>().now());
    done();
  });
}

void ClubSystem::requestInviteOne(const std::string& rid, Done done) {
  ask(kInviteOne, {.rid = rid}, [this, rid, done](const ClubNow&) {
    _invite.markInvited(rid);
    if (done) done();
  });
}

void ClubSystem::requestInviteAll(const std::vector<std::string>& rids, Done done) {
  ask(kInviteAll, {.rids = rids}, [this, rids, done](const ClubNow&) {
    // The ids are copied into the callback, so exactly the players who were asked for are marked,
    // even if the list has changed since. Nobody is marked unless the request succeeds.
    for (const std::string& rid : rids) _invite.markInvited(rid);
    done();
  });
}

void ClubSystem::requestModifiAnnouncement(const std::string& text, Done done) {
  ask(kModifyAnnounce, {.text = text}, [this, done = std::move(done)](const ClubNow&) {
    dispatch(EVT_CLUB_REFRESHCLUBINFO_SUCC);
    if (done) done();
  });
}

void ClubSystem::sendClubMail(const std::string& title, const std::string& text, Done done) {
  ask(kSendMail, {.title = title, .text = text}, then(std::move(done)));
}

void ClubSystem::requestClubDonate(const std::string& techId, const std::string& pointId, const ClubDonation& donation,
                                   int times) {
  ask(kDonate, {.techId = techId, .pointId = pointId, .donation = donation.id, .times = times},
      [this](const DonationResult& given) {
        dispatch(EVT_CLUBDONATE_SUCC, {given.exp, given.full});
        dispatch(EVT_REDPOINT_REFRESH);
      });
}

void ClubSystem::showMember(ClubMemberRecord record) {
  // The id is copied first because record is moved into the callback within the same call, after
  // which its fields can't be relied on.
  const std::string rid = record.rid;
  get<ClubService>().ask(
      protocol::playerinfo::kPlayerInfo, Value::map({{"rid", rid}, {"showType", "common"}}),
      bind([this, record = std::move(record)](const Value& card) mutable {
        record.vip = card["basicInfo"]["vipLevel"].asInt();
        record.heroes = Value::list();
        // Each hero becomes a plain list in the fixed order id, level, star, quality. Readers go
        // by position, so the order must not change.
        for (const Value& hero : card["team"].items())
          record.heroes.push(Value::list({hero["id"], hero["level"], hero["star"], hero["quality"]}));
        popup(kClubMemberInfoTipView, std::move(record));
      }));
}

/// Asks the player in a popup whether he accepts an invitation to a club. While a popup would disturb him, or another
/// one is open, he only gets a tip. He can accept later, because the invitation is also in his chat.
void ClubSystem::onInvited(const ClubInfo& club) {
  if (getHasJoinClub()) return;
  if (!mayInterrupt(client()) || !isQuiet(client()))
    return showTip(text("Club_Invited", Value::map({{"club", club.name}})));
  popup(kAlertView,
        {.content = text("Club_Invited", Value::map({{"club", club.name}})),
         .okText = text("Club_InvitedYes"),
         .cancelText = text("Club_InvitedNo"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, id = club.clubId](const AlertAnswer& answer) {
          // OK and Cancel each send their own request, and any other way of closing the popup
          // sends neither, leaving the invitation unanswered. The club's id was copied into the
          // callback because the club reference is gone by the time the player answers.
          if (answer.response == AlertResponse::kOK)
            ask(kAgreeInvite, {.clubId = id}, [this](const ClubNow&) {
              // An open ClubView shows the new club by itself.
              if (client().scene().getTopViewName() != kClubView.name) push(kClubView);
            });
          else if (answer.response == AlertResponse::kCancel)
            ask(kDenyInvite, {.clubId = id});
        });
}

}  // namespace qel
