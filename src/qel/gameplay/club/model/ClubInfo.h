#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"

namespace qel {

/// The owner does everything; elite members open the door, invite and send home members.
enum class ClubPosition { kNone = 0, kProprieter = 1, kElite = 2, kMember = 3 };

/// Who may come in: whoever meets the terms, whoever asks and meets them, or only those who were invited.
enum class ClubAuditType { kFreeOpen = 1, kLimitCondition = 2, kClose = 3 };

enum class ClubAuditRedPointState { kNo, kYes };

/// What a club asks of who wants to come in; 0 asks nothing.
struct ClubAuditCondition {
  ClubAuditType type = ClubAuditType::kFreeOpen;
  int level = 0;
  double combat = 0;
  bool isMetBy(int ofLevel, double ofCombat) const { return ofLevel >= level && ofCombat >= combat; }
  FIELDS(type, level, combat)
};

/// A club as its members and others know it; protocol/club.h tells what an answer holds of it.
struct ClubInfo {
  std::string clubId, name, icon;  // the icon is an `id` of "Club_Icon"
  int level = 1;                   // of the Clubhouse
  ClubPosition position = ClubPosition::kNone;
  std::string proprieterRid, proprieterName;
  std::string proprieterHero;  // the hero whose head the owner wears
  std::string manifesto;
  ClubAuditCondition auditCondition;
  int playerCount = 0, memberLimit = 0, eliteLimit = 0;
  int paperCount = 0;            // of them neighbours, who get up for a person
  std::int64_t recruitTime = 0;  // server seconds of the last call for members
  std::string recommend;         // the point for which the owner asks gifts
  std::int64_t expToday = 0, expLimit = 0;
  bool asked = false;    // the player stands at its door
  bool invited = false;  // and comes in, however the door stands

  // The player's own.
  std::int64_t lastQuitTime = 0, lastJoinTime = 0;  // server seconds
  int joinedClubCount = 0;
  int sendMailCount = 0;
  std::string welcomeMsg, selfEditWelMsg;
  int welcomeIndex = 0;
  bool manifestoM = false;  // a notice that the player has not read
  ClubAuditRedPointState auditRedPoint = ClubAuditRedPointState::kNo;

  bool isFull() const { return playerCount - paperCount >= memberLimit; }
  bool isProprieter() const { return position == ClubPosition::kProprieter; }
  /// Opens the door, invites, sends home.
  bool mayOpenDoor() const { return isProprieter() || position == ClubPosition::kElite; }

  /// What an answer tells of the club.
  FIELDS(clubId, name, icon, level, position, proprieterRid, proprieterName, proprieterHero, manifesto, auditCondition,
         playerCount, paperCount, memberLimit, eliteLimit, recruitTime, recommend, expToday, expLimit, asked, invited)
};

}  // namespace qel
