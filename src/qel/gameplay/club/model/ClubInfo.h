#pragma once

#include <cstdint>
#include <string>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// The position of a member: leader, elite member (a helper on the screen) or plain member; kNone for others. The
/// leader may do everything. Elite members may accept applicants, invite players and remove plain members.
enum class ClubPosition { kNone = 0, kProprieter = 1, kElite = 2, kMember = 3 };

/// Who may join a club: everybody who meets the conditions, only accepted applicants who meet them, or only invited
/// players.
enum class ClubAuditType { kFreeOpen = 1, kLimitCondition = 2, kClose = 3 };

/// Whether the club has applicants, who bring a red point.
enum class ClubAuditRedPointState { kNo, kYes };

/// Why a player without an invitation can't join a club: nobody can, or his level or combat is too low.
enum class JoinObstacle { kNone, kClosed, kLevel, kCombat };

/// The conditions for joining a club. With a level or combat of 0, any will do.
struct ClubAuditCondition {
  ClubAuditType type = ClubAuditType::kFreeOpen;
  int level = 0;
  double combat = 0;
  /// What keeps a player with this level and combat from joining.
  JoinObstacle obstacleFor(std::int64_t ofLevel, double ofCombat) const {
    return type == ClubAuditType::kClose ? JoinObstacle::kClosed
           : ofLevel < level             ? JoinObstacle::kLevel
           : ofCombat < combat           ? JoinObstacle::kCombat
                                         : JoinObstacle::kNone;
  }
  FIELDS(type, level, combat)
};

/// A club as the client knows it. Answers about clubs in which the player isn't a member hold less; see
/// protocol/club.h.
struct ClubInfo {
  // The icon is an `id` of "Club_Icon"
  std::string clubId, name, icon;
  // The level of the technology point kClubhousePoint, which is the club's.
  int level = 1;
  ClubPosition position = ClubPosition::kNone;
  std::string proprieterRid, proprieterName;
  // The hero in the leader's head picture, such as "Model_H001".
  std::string proprieterHero;
  // The notice on the clubhouse's board.
  std::string manifesto;
  ClubAuditCondition auditCondition;
  // The number of members, how many the club can have, and how many of them can be elite members.
  int playerCount = 0, memberLimit = 0, eliteLimit = 0;
  // Members who are neighbours, played by the server. They leave when real players need their places.
  int neighbourCount = 0;
  // Members who are online.
  int online = 0;
  // The level that half of the members have reached. Unknown for the player's own club.
  int usualLevel = 0;
  // Members who may fight in the club arena.
  int fighters = 0;
  // The Monday on which enough members may fight in the club arena, in server seconds. 0 when they are enough already,
  // or won't be for many weeks.
  std::int64_t derbyFrom = 0;
  // This is the club that the player joins when he leaves the choice to the server.
  bool best = false;
  // Server seconds when the club last called for members in the chat.
  std::int64_t recruitTime = 0;
  // The technology point that the leader recommends for donations; "" for none.
  std::string recommend;
  // Exp that donations have brought today, and can bring in a day.
  std::int64_t expToday = 0, expLimit = 0;
  // The player has applied to the club and waits for an answer.
  bool asked = false;
  // The club has invited the player, who may join whatever the conditions are.
  bool invited = false;

  // --- known only of the player's own club, or of the player himself
  // Server seconds when the player last left a club, and last joined one.
  std::int64_t lastQuitTime = 0, lastJoinTime = 0;
  // The number of clubs that the player has joined so far.
  int joinedClubCount = 0;
  // Letters to all members that were sent today.
  int sendMailCount = 0;
  // The greeting for new members: `selfEditWelMsg` has the leader's own words.
  std::string welcomeMsg, selfEditWelMsg;
  // The place of a ready greeting in "Club_WelcomeMsg", from 1; 0 for the leader's own words.
  int welcomeIndex = 0;
  // The manifesto has changed since the player last read it.
  bool hasNewManifesto = false;
  ClubAuditRedPointState auditRedPoint = ClubAuditRedPointState::kNo;

  /// Real players have all places. Neighbours don't count, since they make room.
  bool isFull() const { return playerCount - neighbourCount >= memberLimit; }
  bool isProprieter() const { return position == ClubPosition::kProprieter; }
  /// Whether the player leads the club or is an elite member: then he may accept applicants and invite players.
  bool mayAnswerApplicants() const { return isProprieter() || position == ClubPosition::kElite; }

  // The fields that the server sends.
  template <class F>
  void fields(F& f) {
    f("clubId", clubId), f("name", name), f("icon", icon), f("level", level), f("position", position),
        f("proprieterRid", proprieterRid), f("proprieterName", proprieterName), f("proprieterHero", proprieterHero),
        f("manifesto", manifesto), f("auditCondition", auditCondition), f("playerCount", playerCount),
        f("paperCount", neighbourCount), f("online", online), f("usualLevel", usualLevel), f("fighters", fighters),
        f("derbyFrom", derbyFrom), f("best", best), f("memberLimit", memberLimit), f("eliteLimit", eliteLimit),
        f("recruitTime", recruitTime), f("recommend", recommend), f("expToday", expToday), f("expLimit", expLimit),
        f("asked", asked), f("invited", invited);
  }
};

}  // namespace qel
