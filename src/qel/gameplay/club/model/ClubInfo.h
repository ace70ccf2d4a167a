#pragma once

#include <cstdint>
#include <string>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// The owner may do everything; elite members may accept applicants, invite players and remove members.
enum class ClubPosition { kNone = 0, kProprieter = 1, kElite = 2, kMember = 3 };

/// Who may join: everybody who meets the conditions, only accepted applicants who meet them, or only invited players.
enum class ClubAuditType { kFreeOpen = 1, kLimitCondition = 2, kClose = 3 };

enum class ClubAuditRedPointState { kNo, kYes };

/// Why a player without an invitation can't join.
enum class ClubDoorBar { kNone, kClosed, kLevel, kCombat };

/// The conditions for joining a club. A level or combat of 0 asks nothing.
struct ClubAuditCondition {
  ClubAuditType type = ClubAuditType::kFreeOpen;
  int level = 0;
  double combat = 0;
  ClubDoorBar barFor(std::int64_t ofLevel, double ofCombat) const {
    return type == ClubAuditType::kClose ? ClubDoorBar::kClosed
           : ofLevel < level             ? ClubDoorBar::kLevel
           : ofCombat < combat           ? ClubDoorBar::kCombat
                                         : ClubDoorBar::kNone;
  }
  FIELDS(type, level, combat)
};

/// A club as the client knows it. Answers about clubs in which the player isn't a member hold less; see
/// protocol/club.h.
struct ClubInfo {
  // The icon is an `id` of "Club_Icon"
  std::string clubId, name, icon;
  // The level of the clubhouse, kClubhousePoint.
  int level = 1;
  ClubPosition position = ClubPosition::kNone;
  std::string proprieterRid, proprieterName;
  // The hero in the owner's head picture, as "Model_H001".
  std::string proprieterHero;
  std::string manifesto;
  ClubAuditCondition auditCondition;
  int playerCount = 0, memberLimit = 0, eliteLimit = 0;
  // Members who are neighbours, played by the server. They make room for people.
  int paperCount = 0;
  // Members who are online.
  int online = 0;
  // The level that half of the members have reached. Only lists of clubs tell it.
  int usualLevel = 0;
  // Members who may fight in the club arena.
  int fighters = 0;
  // If the fighters are too few: the Monday on which they will be enough, in server seconds; 0 when that is not in
  // sight.
  std::int64_t derbyFrom = 0;
  // The club that the player joins when he leaves the choice to the server.
  bool best = false;
  // Server seconds of the last recruiting message in the chat.
  std::int64_t recruitTime = 0;
  // The technology point for which the owner asks donations; "" for none.
  std::string recommend;
  // Exp that donations have brought today, and can bring in a day.
  std::int64_t expToday = 0, expLimit = 0;
  // The player has applied and waits for an answer.
  bool asked = false;
  // The player is invited and may join whatever the conditions are.
  bool invited = false;

  // --- known only of the player's own club, or of the player himself
  // Server seconds
  std::int64_t lastQuitTime = 0, lastJoinTime = 0;
  int joinedClubCount = 0;
  int sendMailCount = 0;
  std::string welcomeMsg, selfEditWelMsg;
  int welcomeIndex = 0;
  // The manifesto has changed since the player last read it.
  bool hasNewManifesto = false;
  ClubAuditRedPointState auditRedPoint = ClubAuditRedPointState::kNo;

  bool isFull() const { return playerCount - paperCount >= memberLimit; }
  bool isProprieter() const { return position == ClubPosition::kProprieter; }
  /// May accept applicants, invite players and remove members.
  bool mayOpenDoor() const { return isProprieter() || position == ClubPosition::kElite; }

  /// What an answer tells of the club.
  template <class F>
  void fields(F& f) {
    f("clubId", clubId), f("name", name), f("icon", icon), f("level", level), f("position", position),
        f("proprieterRid", proprieterRid), f("proprieterName", proprieterName), f("proprieterHero", proprieterHero),
        f("manifesto", manifesto), f("auditCondition", auditCondition), f("playerCount", playerCount),
        f("paperCount", paperCount), f("online", online), f("usualLevel", usualLevel), f("fighters", fighters),
        f("derbyFrom", derbyFrom), f("best", best), f("memberLimit", memberLimit), f("eliteLimit", eliteLimit),
        f("recruitTime", recruitTime), f("recommend", recommend), f("expToday", expToday), f("expLimit", expLimit),
        f("asked", asked), f("invited", invited);
  }
};

}  // namespace qel
