#pragma once

#include <cstdint>
#include <string>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// The owner does everything; elite members open the door, invite and send home members.
enum class ClubPosition { kNone = 0, kProprieter = 1, kElite = 2, kMember = 3 };

/// Who may come in: whoever meets the terms, whoever asks and meets them, or only those who were invited.
enum class ClubAuditType { kFreeOpen = 1, kLimitCondition = 2, kClose = 3 };

enum class ClubAuditRedPointState { kNo, kYes };

/// What keeps somebody out who was not invited.
enum class ClubDoorBar { kNone, kClosed, kLevel, kCombat };

/// What a club asks of who wants to come in; 0 asks nothing.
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

/// A club as its members and others know it; protocol/club.h tells what an answer holds of it.
struct ClubInfo {
  // The icon is an `id` of "Club_Icon"
  std::string clubId, name, icon;
  // Of the Clubhouse
  int level = 1;
  ClubPosition position = ClubPosition::kNone;
  std::string proprieterRid, proprieterName;
  // The hero whose head the owner wears.
  std::string proprieterHero;
  std::string manifesto;
  ClubAuditCondition auditCondition;
  int playerCount = 0, memberLimit = 0, eliteLimit = 0;
  // Of them neighbours, who get up for a person.
  int paperCount = 0;
  // Of all of them, who is here now.
  int online = 0;
  // Half of them have reached it; told at the door.
  int usualLevel = 0;
  // So many may fight in the Derby.
  int fighters = 0;
  // Where they are too few: the Monday on which they will be enough, in server seconds. 0 when nobody can promise one.
  std::int64_t derbyFrom = 0;
  // Where the player is taken in who leaves the choice to the server.
  bool best = false;
  // Server seconds of the last call for members.
  std::int64_t recruitTime = 0;
  // The point for which the owner asks gifts.
  std::string recommend;
  std::int64_t expToday = 0, expLimit = 0;
  // The player stands at its door.
  bool asked = false;
  // And comes in, however the door stands.
  bool invited = false;

  // The player's own.
  // Server seconds
  std::int64_t lastQuitTime = 0, lastJoinTime = 0;
  int joinedClubCount = 0;
  int sendMailCount = 0;
  std::string welcomeMsg, selfEditWelMsg;
  int welcomeIndex = 0;
  // A notice that the player has not read.
  bool manifestoM = false;
  ClubAuditRedPointState auditRedPoint = ClubAuditRedPointState::kNo;

  bool isFull() const { return playerCount - paperCount >= memberLimit; }
  bool isProprieter() const { return position == ClubPosition::kProprieter; }
  /// Opens the door, invites, sends home.
  bool mayOpenDoor() const { return isProprieter() || position == ClubPosition::kElite; }

  /// What an answer tells of the club.
  FIELDS(clubId, name, icon, level, position, proprieterRid, proprieterName, proprieterHero, manifesto, auditCondition,
         playerCount, paperCount, online, usualLevel, fighters, derbyFrom, best, memberLimit, eliteLimit, recruitTime,
         recommend, expToday, expLimit, asked, invited)
};

}  // namespace qel
