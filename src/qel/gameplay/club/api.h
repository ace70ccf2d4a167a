#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "qel/base/Service.h"
#include "qel/gameplay/club/model/ClubRecord.h"
#include "qel/gameplay/club/model/PlayerClub.h"

/// Clubs for other features: whether the player is in one, and the way there.
namespace qel {

/// The clubhouse; for who is in no club the street with the clubs to join.
struct ShowClub {
  // Stands first among them.
  std::string clubId;
  FIELDS(clubId)
};
inline constexpr View<ShowClub> kClubView{"ClubView"};

/// The card of a player.
inline constexpr Popup<ClubMemberRecord> kClubMemberInfoTipView{"ClubMemberInfoTipView"};

/// A letter to many: to the player's club, unless `send` says what else becomes of it.
struct GroupLetter {
  // Of the card
  std::string title;
  // Letters that may still be sent today.
  int left = 0;
  /// With a place when the letter names one, else -1. `sent` closes the card once it was.
  std::function<void(const std::string& text, int place, std::function<void()> sent)> send;
  /// Opens a map; what is tapped there is told by EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS.
  std::function<void()> choosePlace;
};
inline constexpr Popup<GroupLetter> kClubMailTipView{"ClubMailTipView"};
struct LetterPlace {
  // Its name, on one line.
  std::string pos;
  int Xy = -1;
};
inline constexpr Event<LetterPlace> EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS{"EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS"};

/// The rules of the Seat War, which a lesson waits to be closed: "exit_club_camp_rule_view".
inline constexpr Popup<> kClubCampRuleView{"ClubCampRuleView"};

/// The player has come into a club, by whatever door.
inline constexpr Event<> EVT_CLUB_ENTER_SUCC{"EVT_CLUB_ENTER_SUCC"};
/// An application of the player's was accepted.
inline constexpr Event<> EVT_CLUBAGREEENTER_SUCC{"EVT_CLUBAGREEENTER_SUCC"};
/// There may be something new in the club, or nothing any more.
inline constexpr Event<> EVT_CLUB_PUSHREDPOINT_SUCC{"EVT_CLUB_PUSHREDPOINT_SUCC"};
inline constexpr Event<> EVT_CLUBAUDIT_REFRESH_SUCC{"EVT_CLUBAUDIT_REFRESH_SUCC"};
inline constexpr Event<> EVT_CLUB_SETCLUBAUDIT_SUCC{"EVT_CLUB_SETCLUBAUDIT_SUCC"};
/// Somebody has changed the club: its notice, its name, who is in it.
inline constexpr Event<> EVT_CLUB_REFRESHCLUBINFO_SUCC{"EVT_CLUB_REFRESHCLUBINFO_SUCC"};
inline constexpr Event<> EVT_CLUB_PUSHPOSITIONCHANGE_SUCC{"EVT_CLUB_PUSHPOSITIONCHANGE_SUCC"};
/// Heroes of the club train faster, or somebody has cheered the player.
inline constexpr Event<> EVT_CLUB_TRAINCHANGE{"EVT_CLUB_TRAINCHANGE"};
struct ClubDonated {
  std::int64_t exp = 0;
  // Not all of it fitted into the hat.
  bool full = false;
};
inline constexpr Event<ClubDonated> EVT_CLUBDONATE_SUCC{"EVT_CLUBDONATE_SUCC"};
/// Somebody else has given something.
inline constexpr Event<> EVT_CLUB_GROWTH{"EVT_CLUB_GROWTH"};

/// The club's Giant is another one, or has lost health.
struct ClubBossNews {
  // "hp" when that is all.
  std::string typeStr;
};
inline constexpr Event<ClubBossNews> EVT_CLUBBOSS_GETDATA_SUCC{"EVT_CLUBBOSS_GETDATA_SUCC"};
/// The player has no team for the Giant yet.
inline constexpr Event<> EVT_CLUBBOSS_OPEN_BATTLETEAM_SUCC{"EVT_CLUBBOSS_OPEN_BATTLETEAM_SUCC"};

/// The player's club: what its screens and other features ask about it. Callbacks run after a success alone, when the
/// club and its lists hold what the server said; refusals have shown their tip.
class ClubSystem : public Actor {
 public:
  explicit ClubSystem(Client& client);
  using Done = std::function<void()>;

  PlayerClub& getClub() const { return _club; }
  ClubInfo& getClubInfoOj() const { return _club.getInfo(); }
  bool getHasJoinClub() const { return _club.getHasJoinClub(); }
  const std::string& getName() const { return getClubInfoOj().name; }
  int getLevel() const { return getClubInfoOj().level; }
  /// The club has grown enough for a Giant at its window.
  bool hasClubBoss() const;
  /// "20 min ago"
  std::string getTimeStr(std::int64_t seconds) const;
  std::string getPositionName(ClubPosition position) const;
  /// "Ann, Bob and 3 more"
  std::string getNamesStr(const std::vector<std::string>& names, std::size_t most = 3) const;

  ClubRecordList& getMemberRecordListOj() { return _members; }
  ClubRecordList& getAuditRecordListOj() { return _audit; }
  ClubRecordList& getInviteRecordListOj() { return _invite; }
  int getMailLimitCount() const;
  /// In Prisms; the first club is free.
  std::int64_t getFoundingPrice() const;
  ClubTechPoint* getTechPoint(std::string_view techId, std::string_view pointId) const;
  int getMaxDonateCount() const { return _club.getMaxDonateCount(); }
  bool isDonationPointUnlock(int memberLimit) const { return getClubInfoOj().playerCount >= memberLimit; }
  /// Somebody waits at the door whom the player may let in.
  bool hasApplicants() const;
  void setAuditRedPoint(ClubAuditRedPointState state);
  /// The kettle has something for the player, as the clubhouse said last.
  bool kettleWhistles() const { return _kettleWhistles; }
  void setKettleWhistles(bool whistles);

  void requestClubInfo(Done done = {});
  void requestClubSimpleInfo();
  void requestMemberList(int first, int last, std::function<void(bool came)> done);
  /// `Shown` is for who has just come to the list: the marks of who is new begin anew.
  void requestAuditList(int first, int last, Service::Waiting waiting, std::function<void(bool came)> done);
  void agreeEnterClubApply(const std::string& rid, Done done);
  /// "All" refuses everybody.
  void refuseEnterClubApply(const std::string& rid, Done done);
  void getClubThresholdMax(std::function<void(int level, double combat)> done);
  void setClubThreshold(const ClubAuditCondition& condition, Done done);
  void sendRecruitMsg(Done done);
  /// Friends first, or others than those that are in the list.
  void requestInviteList(Done done, bool others = false);
  void requestInviteOne(const std::string& rid, Done done = {});
  void requestInviteAll(const std::vector<std::string>& rids, Done done);
  void requestModifiAnnouncement(const std::string& text, Done done = {});
  void sendClubMail(const std::string& title, const std::string& text, Done done);
  /// `times` is 1, or 0 for all gifts that are left.
  void requestClubDonate(const std::string& techId, const std::string& pointId, const ClubDonation& donation,
                         int times);
  /// All other requests of protocol/club.h. `refused` runs also when the line broke.
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> done = {}, Done refused = {},
           Service::Waiting waiting = Service::Waiting::Shown) {
    const auto read = [done = std::move(done)](const Value& data) {
      if (done) done(readFields<Reply>(data));
    };
    send(ask.opcode, writePresent(params), read, waiting, std::move(refused));
  }
  /// The same without making the player wait: for what a screen shows besides.
  template <class Params, class Reply>
  void askQuietly(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
                  std::type_identity_t<std::function<void(const Reply&)>> done) {
    this->ask(ask, params, std::move(done), {}, Service::Waiting::Hidden);
  }

  /// Fetches the player's heroes and shows the card.
  void showMember(ClubMemberRecord record);

 private:
  /// A club in the answer is taken before `done` runs.
  void send(int opcode, Value params, std::function<void(const Value& data)> done, Service::Waiting waiting,
            Done refused);
  void take(const Value& club);
  void onInvited(const ClubInfo& club);

  PlayerClub& _club;
  ClubRecordList _members{ClubRecordType::kMember}, _audit{ClubRecordType::kAudit}, _invite{ClubRecordType::kInvite};
  // The club of which the screens were told.
  std::string _known;
  bool _kettleWhistles = false;
};

}  // namespace qel
