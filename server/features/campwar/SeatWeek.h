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
  /// Neighbours who come after somebody's army.
  struct Follow {
    std::int64_t time = 0;
    int camp = 0, to = -1;
    std::string leader;  // the person who marched first
    bool done = false;   // remembered for an hour: so many follow, and no more
    FIELDS(time, camp, to, leader, done)
  };
  /// Something that lay under a seat, for everybody of the camp that marched this week.
  struct Found {
    int place = 0, camp = 0;
    FIELDS(place, camp)
  };
  std::int64_t monday = 0;  // when it began
  std::int64_t slot = 0;    // when neighbours march next
  int season = 1, week = 1;
  bool dark = true;  // Monday: nobody marches
  std::string seasonId, mapId;
  int rung = 0;                // bells of this week
  std::int64_t fights = 0;     // ever
  std::vector<int> owners;     // a camp for each place
  std::vector<int> linked;     // 1 for seats whose camp can walk home from them: only they earn something
  std::vector<double> points;  // of each camp, until `counted`
  std::int64_t counted = 0;
  std::map<std::string, int> sitting;            // army: place
  std::map<std::string, std::int64_t> marching;  // army: when it arrives
  std::vector<CampWarArmy> ushers;               // as strong as a coat on a chair, then by the level of a free seat
  std::vector<Found> found;
  std::vector<Follow> follows;
  FIELDS(monday, slot, season, week, dark, seasonId, mapId, rung, fights, owners, linked, points, counted, sitting,
         marching, ushers, found, follows)

  int owner(int place) const { return owners.at(static_cast<std::size_t>(place)); }
  bool isLinked(int place) const { return linked.at(static_cast<std::size_t>(place)) != 0; }
  /// How many seats it holds, its home not among them.
  int seats(int camp) const { return static_cast<int>(std::count(owners.begin(), owners.end(), camp)) - 1; }
};

/// What a camp has beside its seats.
struct SeatCamp {
  struct Notice {
    std::string releasePerson, notice;
    std::int64_t createTime = 0;
    FIELDS(releasePerson, notice, createTime)
  };
  int goal = -1;       // a place
  bool named = false;  // by a title holder: the neighbours don't choose another one
  std::vector<int> hold;
  std::vector<std::string> titles;  // who has them, the highest first
  CampWarTechnology::SharedLevels techs;
  std::string recommended;
  Notice notice;
  std::vector<std::string> company;   // this week's neighbours, as armies
  std::vector<std::int64_t> reports;  // the camp's latest fights, the newest first
  FIELDS(goal, named, hold, titles, techs, recommended, notice, company, reports)
};

/// A person's army as it stood at its last departure or visit: a fight loads nobody.
struct SeatTeam {
  Value data;  // as battlePlayerData gives it
  FIELDS(data)
};

struct SeatFight {
  ContestFight fight;
  int xy = 0;
  int usher = 0;       // CampPlayerNameType of a defender who is nobody in person
  bool taken = false;  // nobody else sat there, and the victor stayed
  int readers = 0;     // lists of reports that have it
  FIELDS(fight, xy, usher, taken, readers)
};

/// The letter of a season's end, until its reader is here: then what is left in his bag becomes Glass, too.
struct SeatFarewell {
  Value about;
  std::int64_t left = 0;  // goods that waited for him
  FIELDS(about, left)
};

/// Letters to a whole camp, the latest last: for members who have not been here since.
struct SeatPost {
  struct Letter {
    std::int64_t time = 0;  // server ms; no two have the same
    std::string author, text;
    FIELDS(time, author, text)
  };
  std::vector<Letter> letters;
  FIELDS(letters)
};

}  // namespace qel
