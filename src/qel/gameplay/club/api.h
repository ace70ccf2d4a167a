#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "qel/base/Service.h"
#include "qel/gameplay/club/model/ClubRecord.h"
#include "qel/gameplay/club/model/PlayerClub.h"

/// What other features need of clubs: whether the player is in one, and the views that lead there.
namespace qel {

/// The clubhouse. A player without a club sees the clubs that he can join.
struct ShowClub {
  // The club that stands first among the clubs to join; "" for none.
  std::string clubId;
  FIELDS(clubId)
};
inline constexpr View<ShowClub> kClubView{"ClubView"};

/// The card of a player.
inline constexpr Popup<ClubMemberRecord> kClubMemberInfoTipView{"ClubMemberInfoTipView"};

/// A letter to many players. Without `send` it goes to the player's club, and `title` and `left` needn't be set.
struct GroupLetter {
  // The heading of the popup in which the letter is written.
  std::string title;
  // How many letters the player can still send today.
  int left = 0;
  /// `place` is the place on the map that the text names, or -1. Once the letter is sent, `sent` closes the popup.
  std::function<void(const std::string& text, int place, std::function<void()> sent)> send;
  /// Opens a map. The place that the player chooses there comes by EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS. Empty when
  /// the letter can't name a place.
  std::function<void()> choosePlace;
};
inline constexpr Popup<GroupLetter> kClubMailTipView{"ClubMailTipView"};
/// A place on the map of the Seat War that the player has chosen for his letter.
struct LetterPlace {
  // The place's name, on one line.
  std::string pos;
  // The place's number; -1 for none.
  int Xy = -1;
};
inline constexpr Event<LetterPlace> EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS{"EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS"};

/// The rules of the Seat War. When the popup closes, it reports "exit_club_camp_rule_view", for which a lesson waits.
inline constexpr Popup<> kClubCampRuleView{"ClubCampRuleView"};

/// The player has joined or founded a club.
inline constexpr Event<> EVT_CLUB_ENTER_SUCC{"EVT_CLUB_ENTER_SUCC"};
/// A club has accepted the player's application.
inline constexpr Event<> EVT_CLUBAGREEENTER_SUCC{"EVT_CLUBAGREEENTER_SUCC"};
/// The club's data or its red points may have changed.
inline constexpr Event<> EVT_CLUB_PUSHREDPOINT_SUCC{"EVT_CLUB_PUSHREDPOINT_SUCC"};
/// The list of the club's applicants has been loaded.
inline constexpr Event<> EVT_CLUBAUDIT_REFRESH_SUCC{"EVT_CLUBAUDIT_REFRESH_SUCC"};
/// The player, who leads the club, has changed the conditions for joining it.
inline constexpr Event<> EVT_CLUB_SETCLUBAUDIT_SUCC{"EVT_CLUB_SETCLUBAUDIT_SUCC"};
/// The club's notice, name, members or conditions have changed.
inline constexpr Event<> EVT_CLUB_REFRESHCLUBINFO_SUCC{"EVT_CLUB_REFRESHCLUBINFO_SUCC"};
/// Members of the club have other positions now, see ClubPosition.
inline constexpr Event<> EVT_CLUB_PUSHPOSITIONCHANGE_SUCC{"EVT_CLUB_PUSHPOSITIONCHANGE_SUCC"};
/// Another member has cheered for the player, so the player's heroes in training have earned more exp.
inline constexpr Event<> EVT_CLUB_TRAINCHANGE{"EVT_CLUB_TRAINCHANGE"};
struct ClubDonated {
  // Exp that the donation has added to the technology point.
  std::int64_t exp = 0;
  // The club has reached its daily limit, so the donation added less exp or none.
  bool full = false;
};
/// The player has donated to a technology point.
inline constexpr Event<ClubDonated> EVT_CLUBDONATE_SUCC{"EVT_CLUBDONATE_SUCC"};
/// Another member has donated to a technology point.
inline constexpr Event<> EVT_CLUB_GROWTH{"EVT_CLUB_GROWTH"};

/// There is another club boss, or he has lost health.
struct ClubBossNews {
  // "hp" when the boss has only lost health, else "".
  std::string typeStr;
};
inline constexpr Event<ClubBossNews> EVT_CLUBBOSS_GETDATA_SUCC{"EVT_CLUBBOSS_GETDATA_SUCC"};
/// The server has refused a fight, because the player has no team for the club boss yet.
inline constexpr Event<> EVT_CLUBBOSS_OPEN_BATTLETEAM_SUCC{"EVT_CLUBBOSS_OPEN_BATTLETEAM_SUCC"};

/// The player's club: its data and its requests. Callbacks run only after a success, when the club and its lists
/// already have the answer's data. If the server refuses a request, the player reads why in a tip.
class ClubSystem : public Actor {
 public:
  explicit ClubSystem(Client& client);
  using Done = std::function<void()>;

  PlayerClub& getClub() const { return _club; }
  ClubInfo& getClubInfoOj() const { return _club.getInfo(); }
  bool getHasJoinClub() const { return _club.getHasJoinClub(); }
  const std::string& getName() const { return getClubInfoOj().name; }
  int getLevel() const { return getClubInfoOj().level; }
  /// The club's level is high enough for a club boss.
  bool hasClubBoss() const;
  /// "20 min ago" for 1200 seconds.
  std::string getTimeStr(std::int64_t seconds) const;
  std::string getPositionName(ClubPosition position) const;
  /// "Ann, Bob and 3 more"
  std::string getNamesStr(const std::vector<std::string>& names, std::size_t most = 3) const;

  ClubRecordList& getMemberRecordListOj() { return _members; }
  ClubRecordList& getAuditRecordListOj() { return _audit; }
  ClubRecordList& getInviteRecordListOj() { return _invite; }
  int getMailLimitCount() const;
  /// The price of founding a club, in diamonds; 0 for the player's first club.
  std::int64_t getFoundingPrice() const;
  ClubTechPoint* getTechPoint(std::string_view techId, std::string_view pointId) const;
  int getMaxDonateCount() const { return _club.getMaxDonateCount(); }
  /// Whether the club has enough members for a donation that needs `memberLimit` of them.
  bool isDonationPointUnlock(int memberLimit) const { return getClubInfoOj().playerCount >= memberLimit; }
  /// The club has applicants, and the player may accept them.
  bool hasApplicants() const;
  void setAuditRedPoint(ClubAuditRedPointState state);
  /// Whether the player can still take today's gift in the clubhouse, as the server last told.
  bool hasDailyGift() const { return _hasDailyGift; }
  void setHasDailyGift(bool whistles);

  void requestClubInfo(Done done = {});
  void requestClubSimpleInfo();
  void requestMemberList(int first, int last, std::function<void(bool came)> done);
  /// Loads a page of the club's applicants. With `Shown` the player opens the list, so those who have applied since he
  /// last did are marked as new. With `Hidden` the marks stay.
  void requestAuditList(int first, int last, Service::Waiting waiting, std::function<void(bool came)> done);
  void agreeEnterClubApply(const std::string& rid, Done done);
  /// Refuses an applicant; with "All" in place of a role id, all applicants.
  void refuseEnterClubApply(const std::string& rid, Done done);
  void getClubThresholdMax(std::function<void(int level, double combat)> done);
  void setClubThreshold(const ClubAuditCondition& condition, Done done);
  void sendRecruitMsg(Done done);
  /// Loads players whom the club could invite, friends first; with `others`, other players than those in the list.
  void requestInviteList(Done done, bool others = false);
  void requestInviteOne(const std::string& rid, Done done = {});
  void requestInviteAll(const std::vector<std::string>& rids, Done done);
  void requestModifiAnnouncement(const std::string& text, Done done = {});
  void sendClubMail(const std::string& title, const std::string& text, Done done);
  /// Donates to a technology point. `times` is 1, or 0 for all donations that the player has left today and that the
  /// point still needs.
  void requestClubDonate(const std::string& techId, const std::string& pointId, const ClubDonation& donation,
                         int times);
  /// Sends any other request of protocol/club.h. `refused` also runs when the connection breaks.
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> done = {}, Done refused = {},
           Service::Waiting waiting = Service::Waiting::Shown) {
    const auto read = [done = std::move(done)](const Value& data) {
      if (done) done(readFields<Reply>(data));
    };
    send(ask.opcode, writePresent(params), read, waiting, std::move(refused));
  }
  /// Like ask, but the player can go on meanwhile. For data that a screen can do without at first.
  template <class Params, class Reply>
  void askQuietly(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
                  std::type_identity_t<std::function<void(const Reply&)>> done) {
    this->ask(ask, params, std::move(done), {}, Service::Waiting::Hidden);
  }

  /// Loads a member's heroes and opens his card.
  void showMember(ClubMemberRecord record);

 private:
  /// Stores the club's data from the answer before `done` runs.
  void send(int opcode, Value params, std::function<void(const Value& data)> done, Service::Waiting waiting,
            Done refused);
  /// Takes the club's data from an answer or a push, and tells the screens when the player is in another club now.
  void take(const Value& club);
  void onInvited(const ClubInfo& club);

  PlayerClub& _club;
  ClubRecordList _members{ClubRecordType::kMember}, _audit{ClubRecordType::kAudit}, _invite{ClubRecordType::kInvite};
  // The id of the player's club that the screens were last told of; "" for none.
  std::string _announcedClub;
  bool _hasDailyGift = false;
};

}  // namespace qel
