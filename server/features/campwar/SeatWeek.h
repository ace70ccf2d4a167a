#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/campwar/model/CampWarArmy.h"
#include "qel/gameplay/campwar/model/CampWarMember.h"
#include "qel/gameplay/campwar/model/CampWarTechnology.h"
#include "server/neighbours/Contest.h"

namespace qel {

// What the server keeps of the Seat War. Each record is as small as what changes at once: a person's request touches
// the person, their armies, and the hall only where something happens in it.

/// The one hall that the whole town shares, from Monday to Monday. Times are server milliseconds.
struct SeatWeek {
  /// A neighbour who is going to follow a real player's army.
  struct Follow {
    std::int64_t time = 0;
    int camp = 0, to = -1;
    // Role id of the real player.
    std::string leader;
    // The neighbour has left. The entry stays for an hour more, since only so many may follow in an hour.
    bool done = false;
    FIELDS(time, camp, to, leader, done)
  };
  /// A reward that a camp has found under a seat. All members who have marched in this week get it.
  struct Found {
    int place = 0, camp = 0;
    FIELDS(place, camp)
  };
  // When the week began.
  std::int64_t monday = 0;
  // When something last happened in the hall, and when neighbours march next.
  std::int64_t lastEvent = 0, nextMarch = 0;
  int season = 1, week = 1;
  // True on Mondays, when nobody marches.
  bool isRestDay = true;
  std::string seasonId, mapId;
  // How many bells have rung in this week.
  int rung = 0;
  // Counts all fights that have a report, in all weeks.
  std::int64_t fights = 0;
  // The camp that holds each seat; 0 for none.
  std::vector<int> owners;
  // 1 for seats whose camp can walk home from them: only they earn something.
  std::vector<int> linked;
  // Points of each camp until the time `counted`.
  std::vector<double> points;
  std::int64_t counted = 0;
  // {key of an army: its seat}
  std::map<std::string, int> sitting;
  // {key of an army: when it arrives}
  std::map<std::string, std::int64_t> marching;
  // Guards of seats without armies: the first for seats that a camp holds, the others by the level of a free seat.
  std::vector<CampWarArmy> guards;
  // The rewards that camps have found in this week.
  std::vector<Found> found;
  std::vector<Follow> follows;
  template <class F>
  void fields(F& f) {
    f("monday", monday), f("happened", lastEvent), f("slot", nextMarch), f("season", season), f("week", week);
    f("dark", isRestDay), f("seasonId", seasonId), f("mapId", mapId), f("rung", rung), f("fights", fights);
    f("owners", owners), f("linked", linked), f("points", points), f("counted", counted), f("sitting", sitting);
    f("marching", marching), f("ushers", guards), f("found", found), f("follows", follows);
  }

  int owner(int place) const { return owners.at(static_cast<std::size_t>(place)); }
  bool isLinked(int place) const { return linked.at(static_cast<std::size_t>(place)) != 0; }
  /// How many seats a camp holds, without its home.
  int seats(int camp) const { return static_cast<int>(std::ranges::count(owners, camp)) - 1; }
};

/// What a camp has beside its seats.
struct SeatCamp {
  struct Notice {
    std::string releasePerson, notice;
    std::int64_t createTime = 0;
    FIELDS(releasePerson, notice, createTime)
  };
  // The seat that the camp wants to take next; -1 for none.
  int goal = -1;
  // A title holder has chosen the goal, so neighbours don't choose another one.
  bool isGoalChosen = false;
  // Own seats that title holders want to be defended.
  std::vector<int> hold;
  // The role ids of members with a title, the highest title first.
  std::vector<std::string> titles;
  CampWarTechnology::SharedLevels techs;
  // Technologies of other seasons, as keepInterrupted() stores them.
  Value left;
  std::string recommended;
  Notice notice;
  // Keys of the armies of this week's neighbours.
  std::vector<std::string> neighbourArmies;
  // The camp's latest fights, the newest first.
  std::vector<std::int64_t> reports;
  template <class F>
  void fields(F& f) {
    f("goal", goal), f("named", isGoalChosen), f("hold", hold), f("titles", titles), f("techs", techs), f("left", left);
    f("recommended", recommended), f("notice", notice), f("company", neighbourArmies), f("reports", reports);
  }
};

/// A real player's army as it was at its last departure or visit, so that a fight needn't load the player's data.
struct SeatTeam {
  // The player's team for a battle, as battlePlayerData() gives it.
  Value data;
  FIELDS(data)
};

/// A fight for a seat that can be watched again.
struct SeatFight {
  ContestFight fight;
  // The seat's key on the map.
  int xy = 0;
  // CampPlayerNameType of the guard who has defended the seat; 0 if it was an army.
  int guard = 0;
  // The attacker has taken the seat with this fight.
  bool taken = false;
  // How many lists of reports have this fight. Without any it is deleted.
  int readers = 0;
  template <class F>
  void fields(F& f) {
    f("fight", fight), f("xy", xy), f("usher", guard), f("taken", taken), f("readers", readers);
  }
};

/// The letter with which a season ends, kept until the player is online.
struct SeasonLetter {
  Value about;
  // In letters of earlier versions: how many stored goods the player had left.
  std::int64_t left = 0;
  FIELDS(about, left)
};

/// Letters to a whole camp, the latest last, kept for members who have been away since.
struct CampLetters {
  struct Letter {
    // Server ms; no two have the same.
    std::int64_t time = 0;
    std::string author, text;
    FIELDS(time, author, text)
  };
  std::vector<Letter> letters;
  FIELDS(letters)
};

}  // namespace qel
